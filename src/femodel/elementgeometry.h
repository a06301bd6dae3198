#pragma once
#include "femodel/boxtree.h"

#include <span>
#include <vector>

// Where points and lines lie in a single element. An element is given by its type and its nodes in their order.
//
// Places in a quadrilateral are told by xi and eta, both -1 to 1: its corners are (-1, -1), (1, -1), (1, 1), (-1, 1).
// In a triangle the corners are (-1, -1), (1, -1), (0, 1).

namespace quav {

/// Where the corners of a surface element, 3 or 4, stand among its nodes, from 0; none of another element.
std::vector<std::size_t> corner_positions(int type);
/// These corners themselves.
std::vector<MeshPoint> ELECRN(int type, std::span<const MeshPoint> nodes);
/// The unit normal of a surface element: from where it points, the nodes run counterclockwise. Status -1: no surface.
void ELENRM(int type, std::span<const MeshPoint> nodes, MeshPoint& normal, int& status);

/// A place in an element.
struct LocalPoint {
    float xi = 0;
    float eta = 0;
    bool inside = false;
};
/// Where points lie in a quadrilateral. Status -1: the corners span none.
/// @param scale_limit       a diagonal below it is not scaled
/// @param plane_tolerance   smallest sine between two sides
/// @param inside_tolerance  how far xi and eta may lie beyond -1 and 1; below 0 the edges are outside
void ICO4ND(std::span<const MeshPoint> corners, std::span<const MeshPoint> points, float scale_limit,
            float plane_tolerance, float inside_tolerance, std::span<LocalPoint> places, int& status);
/// The same in a triangle. Status -1, -2, -4: the corners span none.
void TRILOC(std::span<const MeshPoint> corners, std::span<const MeshPoint> points, float plane_tolerance,
            float inside_tolerance, std::span<LocalPoint> places, int& status);

/// Where the line from `start` to `end` meets an element: two parameters from 0 (start) to 1 (end), or none. A surface
/// is met from its entry to its exit, a beam in a window of 0.02 around it. Along a common side, and at a beam's end,
/// only the element counts that lies where `direction` points.
/// @param point_tolerance   distance within which a node is taken to lie on the line, up to a tenth of the element
/// @param length_tolerance  part of the line's length; shorter pieces of a surface beyond its ends do not count
std::vector<float> EDGISC(const MeshPoint& start, const MeshPoint& end, const MeshPoint& direction, int type,
                          std::span<const MeshPoint> nodes, float point_tolerance, float length_tolerance);

} // namespace quav
