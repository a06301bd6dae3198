#pragma once
#include "model/capacitymodel.h"
#include "model/sections/dimensions.h"
#include "services/text/text.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

namespace quav {

/// Corners in their order round a field: x runs from the first to the second, y from the first to the last.
using Corners = std::array<Position, 4>;

Corners corners_from(std::span<const float> coordinates);
std::vector<float> coordinates_of(std::span<const Position> points);
float distance(const Position& a, const Position& b);

/// Mean lengths of a field along x and y.
struct Lengths {
    float x;
    float y;
};
Lengths mean_lengths(const Corners& corners);

/// The point of a field at the natural coordinates xi along x and eta along y. They are -1 and 1 at the edges; other
/// values lead outside the field.
Position CMAGEO(const Corners& corners, float xi, float eta);

/// A girder or a stiffener of an assembly.
struct Member {
    MemberSection section;
    ModelMaterial material;
    /// Where the FE model tells its bending moment: kind of element, then the sections at start, middle and end.
    std::array<int, 4> moment{};
    /// Sections in the FE shells at its start, in its middle looking along and against it, and at its end; -1 for none.
    std::array<int, 4> refined{};
};

/// The plating between two stiffeners. `start` and `end` are natural coordinates along y.
struct PlateField {
    float width = 0;
    float start = 0;
    float end = 0;
    float thickness = 0;
    ModelMaterial material;
    DesignParameters parameters;
};

/// The plating between two girders. `start` and `end` are natural coordinates along x.
struct GirderField {
    float width = 0;
    float start = 0;
    float end = 0;
    std::vector<PlateField> plates;
    std::vector<Member> stiffeners; ///< one between each two plate fields
};

/// An assembly with all its members, as the database keeps it.
struct Assembly {
    Text<8> name;
    Corners corners{};
    float Lx = 0;
    float Ly = 0;
    std::vector<GirderField> fields;
    std::vector<Member> girders; ///< one between each two girder fields

    Position at(float xi, float eta) const { return CMAGEO(corners, xi, eta); }
};

/// Reads an assembly; none when its members are not complete.
std::optional<Assembly> read_assembly(TextIn name);

} // namespace quav
