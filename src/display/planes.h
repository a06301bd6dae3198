#pragma once
#include "femodel/mesh.h"

#include <optional>
#include <span>
#include <vector>

// Choosing elements by the nodes of a plane.

namespace quav {

/// Nodes as the user has named or picked them, a value each.
struct NamedNodes {
    std::vector<int> IHREF; ///< superelement references; below 1: by type and index
    std::vector<int> ITYPE;
    std::vector<int> INDEX;
    std::vector<int> IINOD; ///< internal numbers; below 1: by the external one
    std::vector<int> IENOD;
};
/// Their positions in the mesh. When one does not exist the user is told, in a message that begins with `severity`, and
/// there are none.
std::vector<int> find_nodes(const NamedNodes& nodes, const char* severity);

using Plane = std::array<float, 4>;
/// The plane through the first three nodes; none when they do not span one.
std::optional<Plane> plane_through(std::span<const int> nodes);

/// Elements that lie in a plane.
std::vector<int> elements_in_plane(const Plane& plane);
/// Elements of the plane through four corners that lie inside them, with a node or with their middle. When the corners
/// are none the user is told.
std::vector<int> elements_in_trapezoid(std::span<const int> corners);

/// Action: the plane through "NODE1", "NODE2" and "NODE3" of the parameter store, as "ABCD"; zeros when there is none.
void PLN3ND();

} // namespace quav
