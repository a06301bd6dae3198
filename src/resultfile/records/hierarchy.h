#pragma once
#include <vector>

namespace quav {

constexpr int hierarchy_not_walkable = -1; ///< a superelement stands twice in the hierarchy
/// Lists the superelements with an own model, walking the hierarchy from one of them, parents first. A file without a
/// hierarchy has the one superelement that is selected. The status is that of the record that could not be read.
void GESLST(int ISTART, std::vector<int>& LIST, int& NLIST, int& IERR);

} // namespace quav
