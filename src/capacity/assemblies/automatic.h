#pragma once
#include "capacity/assemblies/assembly.h"
#include "model/materials.h"

#include <array>
#include <optional>
#include <vector>

// Finds in the finite-element model what an assembly consists of: girders, stiffeners, plates and materials, among the
// elements of the current scope. Fields are given by their corners, counterclockwise as seen from the side of the
// plating on which no webs of shells stand.

namespace quav {

struct FoundMember {
    std::array<int, 3> section{}; ///< for SECDIM: reference and free flange
    MaterialReference material{};
    std::array<int, 4> moment{}; ///< kind of element, then the sections at start, middle and end
    std::array<int, 4> refined{-1, -1, -1,
                               -1}; ///< at the start, in the middle along and against the member, at the end
};
/// What the members that were found in a field, or in several, leave out.
struct LeftOut {
    int cut_short = 0; ///< they do not go from edge to edge
    int strays = 0;    ///< beams and webs that belong to none
    int outside_scope = 0;
    std::vector<float> walls{}; ///< on the plating, by their places across the field
    std::vector<float> members_above{};

    void add(const LeftOut& other);
    void tell(bool girders) const;
};
struct FoundMembers {
    std::vector<float> widths; ///< of the fields between the members, as parts of the whole
    std::vector<FoundMember> members;
    LeftOut left_out;
};
/// Finds the stiffeners (along x) or girders (along y) that cross a field from edge to edge. Beams may stand on either
/// side of the plating, as their eccentricity tells.
/// @param assembly  the whole of which it is a part
FoundMembers AUTSEC(bool girders, const Corners& field, const Corners& assembly);

struct FoundPlate {
    float thickness = 0; ///< 0: no plating was found
    MaterialReference material{-1, -1};
};
/// A plate is as its first shell.
FoundPlate AUTPLT(const Corners& field);

/// Whether any shell lies in a field, and whether only the current scope lacks them.
enum class Shells { none, outside_scope, present };
Shells shells_in(const Corners& field);

/// The material of the beams (dimension 1) or shells (2) in a field.
std::optional<MaterialReference> AUTMAT(int dimension, const Corners& field);

} // namespace quav
