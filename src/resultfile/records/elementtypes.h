#pragma once
#include "services/text/text.h"

#include <vector>

// The types of finite elements: how many nodes, which dimension, which nodes go round a side or a face. Status 0 is
// success; an unknown type is answered with a status, never with a stop.

namespace quav {

/// Place of a type in the table: 1 to 70 as is, 71 for the family 100 to 163; status -1 for an undefined type.
void ELTIDX(int type, int& index, int& status);
void ELTCHK(int type, int& status);
/// Mode 1: type to name, -2 when it has none. Mode 2: name or its abbreviation to type, -3 when nothing fits.
void ELTNAM(int mode, ByMode<int> type, TextByMode name, int& status);
/// Number of nodes; -1 for the general matrix element.
void ELTNND(int type, int& nodes, int& status);
/// 0 point, 1 line, 2 surface, 3 solid, -1 none.
void ELTDIM(int type, int& dimension, int& status);
/// Shape class: surfaces 1, contact surfaces 2, solids 4 tetrahedron, 5 wedge, 6 hexahedron; 0 none.
void ELTSHP(int type, int& shape);
/// The shape as the table has it; status -2 when it has none.
void ELTSHT(int type, int& shape, int& status);
void ELTMAP(int type, int& mapped);
/// The nodes round a side of a surface element or a face of a solid, as positions in the element's list of nodes.
/// Status -4 for a face that the type does not have.
void ELBNSD(int type, int side, int& count, std::vector<int>& nodes, int& status);

} // namespace quav
