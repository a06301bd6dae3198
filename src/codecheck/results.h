#pragma once
#include "services/text/text.h"

namespace quav {

/// A design code's table of results, "CCA", "CCH" or "CCN", with the numbers of its fields.
struct ResultTable {
    explicit ResultTable(TextIn name);

    Text<3> name;
    int IDTAB = 0;
    int CCT = 0;                   ///< name of the check
    int RSK = 0, RCK = 0, RRK = 0; ///< sort keys: of all results, by capacity model, by resultcase
    int KID = 0;                   ///< parameter that gave the sort keys
    int PHS = 0;                   ///< phase angle
    int REA = 0, CHR = 0;          ///< values and texts
};

} // namespace quav
