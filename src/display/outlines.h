#pragma once
#include <vector>

namespace quav {

/// How the elements of a type are drawn: closed lines through some of their nodes, or one double line.
struct Outline {
    bool line = false;
    std::vector<std::vector<int>> paths; ///< positions from 0 in the element's list of nodes
};
/// Of an unknown type nothing is drawn.
const Outline& outline_of(int type);

} // namespace quav
