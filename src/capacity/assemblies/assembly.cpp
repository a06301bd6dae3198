/*
 * Rebuilds an assembly of plating, girders and stiffeners from the lists in its database record,
 * and does the geometry of its four-cornered field. The record keeps plates and stiffeners in flat
 * lists for the whole assembly, and read_assembly deals them out to the girder fields in order,
 * using the number of plates in each. Widths become natural coordinates from -1 to 1 on the way,
 * which CMAGEO turns back into points in space.
 */
#include "capacity/assemblies/assembly.h"

#include "model/assemblylists.h"
#include "services/math/vectors.h"
#include "services/output/fatal.h"

#include <algorithm>

namespace quav {
namespace {

AssemblyFields fields;

/// Reads the members of a kind; fewer when a list is too short.
std::vector<Member> read_members(MemberLists& lists, int record) {
    const auto sections = lists.section.read(record);
    const auto materials = lists.material.values.read(record);
    const auto moments = lists.moment.read(record);
    const auto refined = lists.refined.read(record);
    // The shortest of the four lists sets the count, so the loop stays within each of them. The
    // shortfall shows later, when read_assembly compares the number of members with the number of
    // fields.
    std::vector<Member> members(std::min({sections.size(), materials.size(), moments.size(), refined.size()}));
    for (std::size_t i = 0; i < members.size(); ++i) members[i] = {sections[i], materials[i], moments[i], refined[i]};
    return members;
}

} // namespace

Corners corners_from(std::span<const float> coordinates) {
    // Three values make a corner: number 7, counted from 0, goes to corner 2, coordinate 1. Values
    // after the twelfth are ignored, and coordinates that are not given stay 0.
    Corners corners{};
    for (std::size_t i = 0; i < std::min<std::size_t>(coordinates.size(), 12); ++i)
        corners[i / 3][i % 3] = coordinates[i];
    return corners;
}

std::vector<float> coordinates_of(std::span<const Position> points) {
    std::vector<float> coordinates;
    for (const Position& point : points) coordinates.insert(coordinates.end(), point.begin(), point.end());
    return coordinates;
}

float distance(const Position& a, const Position& b) {
    return VDIST(3, a, b);
}

Lengths mean_lengths(const Corners& P) {
    // Opposite edges are averaged, so a field with edges of 4 and 6 along x has the mean length 5.
    return {(distance(P[1], P[0]) + distance(P[2], P[3])) / 2, (distance(P[3], P[0]) + distance(P[2], P[1])) / 2};
}

Position CMAGEO(const Corners& corners, float xi, float eta) {
    Position point{};
    for (std::size_t i = 0; i < 3; ++i) {
        const float V1 = corners[0][i], V2 = corners[1][i], V3 = corners[2][i], V4 = corners[3][i];
        // Bilinear interpolation: c4 is the mean of the corners, c2 and c3 are the slopes along x
        // and y, and c1 is the twist. At xi = eta = -1 the sum is c1 - c2 - c3 + c4, which leaves
        // V1 alone.
        const float c1 = (V1 - V2 + V3 - V4) / 4;
        const float c2 = (-V1 + V2 + V3 - V4) / 4;
        const float c3 = (-V1 - V2 + V3 + V4) / 4;
        const float c4 = (V1 + V2 + V3 + V4) / 4;
        point[i] = c1 * xi * eta + c2 * xi + c3 * eta + c4;
    }
    return point;
}

std::optional<Assembly> read_assembly(TextIn name) {
    const int record = fields.name.find(name);
    if (record == -1) MSGSYS("BCMGEN");
    const std::vector<float> lengths = fields.lengths.reals(record);
    const std::vector<float> girder_spacings = fields.girder_spacings.reals(record);
    const std::vector<int> counts = fields.plate_counts(record);
    const std::vector<float> stiffener_spacings = fields.stiffener_spacings.reals(record);
    const std::vector<float> thicknesses = fields.plates.thickness.reals(record);
    const std::vector<DesignParameters> parameters = fields.plates.parameters.read(record);
    const std::vector<ModelMaterial> materials = fields.plates.material.values.read(record);
    const std::size_t plates =
        std::min({stiffener_spacings.size(), thicknesses.size(), parameters.size(), materials.size()});
    const std::vector<Member> stiffeners = read_members(fields.stiffeners, record);

    Assembly assembly{name, corners_from(fields.corners.reals(record)), lengths[0], lengths[1], {}, {}};
    assembly.girders = read_members(fields.girders, record);
    // Girders stand only between fields, so three girder fields need three plate counts and two
    // girders.
    if (girder_spacings.empty() || counts.size() != girder_spacings.size() ||
        assembly.girders.size() != girder_spacings.size() - 1)
        return {};

    std::size_t next_plate = 0;
    std::size_t next_stiffener = 0;
    float start = -1;
    for (std::size_t f = 0; f < girder_spacings.size(); ++f) {
        const auto n = static_cast<std::size_t>(std::max(counts[f], 0));
        // A field of n plates takes n - 1 stiffeners. Testing n == 0 first keeps the unsigned n -
        // 1 from wrapping round, and refusing more than what is left keeps both differences from
        // doing so in the next field.
        if (n == 0 || n > plates - next_plate || n - 1 > stiffeners.size() - next_stiffener) return {};
        // The natural coordinate covers 2 over the whole length: with Lx = 8 a first field of
        // width 2 runs from -1 to -0.5, and the next one starts there.
        GirderField field{girder_spacings[f], start, start + 2 * girder_spacings[f] / assembly.Lx, {}, {}};
        const auto first = stiffeners.begin() + static_cast<std::ptrdiff_t>(next_stiffener);
        field.stiffeners.assign(first, first + static_cast<std::ptrdiff_t>(n - 1));
        next_stiffener += n - 1;
        // Each girder field spans the whole breadth, so its plates start at -1 again, while
        // next_plate runs on through the flat lists.
        float plate_start = -1;
        for (std::size_t k = 0; k < n; ++k, ++next_plate) {
            PlateField plate;
            plate.width = stiffener_spacings[next_plate];
            plate.start = plate_start;
            plate.end = plate_start + 2 * plate.width / assembly.Ly;
            plate.thickness = thicknesses[next_plate];
            plate.material = materials[next_plate];
            plate.parameters = parameters[next_plate];
            plate_start = plate.end;
            field.plates.push_back(plate);
        }
        start = field.end;
        assembly.fields.push_back(std::move(field));
    }
    return assembly;
}

} // namespace quav
