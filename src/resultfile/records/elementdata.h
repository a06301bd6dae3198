#pragma once
#include "resultfile/records/record.h"
#include "services/text/text.h"

#include <span>
#include <vector>

// What importers ask about the elements and results of the selected result set.

namespace quav {

/// Reads data of an element. OPTION: MATNO, ADDNO, INTNO, MINTNO, STRANO, STRENO, STREPONO (one value), GEONO, FIXNO,
/// ECCNO, TRANSNO (none, one, or one for each node); abbreviations do. Status 0; -1 no record; -2 option; -3 no element
/// yet; -4, -5 the element's nodes are not known; -7 the record has no number there; 1 more than MXVAL values, which
/// are cut.
/// @param IELNO  the element; 0: that of the call before
void VQFGF1(TextIn OPTION, int IELNO, int MXVAL, int& NVAL, std::span<int> IVAL, int& IERR);

/// Component codes of a result type (RDNODRES, RDSTRESS, RDSTRAIN, RDFORCES); none when one of them cannot be read.
/// @param IREF  reference of the type's record; 0: the first one, whose reference is answered
void GRDCMP(TextIn IDGR, int& IREF, std::vector<int>& ICOMP, int& NCOMP, int& IERR);

/// Finds the first record of a data group whose values IPOS are the integers IVAL.
void SRCREC(TextIn IDGR, std::span<const int> IPOS, std::span<const int> IVAL, ResultRecord& record, int& IERR);

/// The result points in an element's corners, out of a grid of NI by NJ by NK point numbers whose first two extents are
/// declared as LD1 and LD2; NCORN is -1 for an element without such corners.
void CRNRPT(int ITYP, std::span<const int> IPT, int LD2, int LD1, int NK, int NJ, int NI, std::span<int> ICORN,
            int& NCORN);

} // namespace quav
