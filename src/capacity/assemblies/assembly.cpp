#include "capacity/assemblies/assembly.h"

#include "model/tables/fields.h"
#include "services/math/vectors.h"
#include "services/output/fatal.h"

#include <algorithm>

namespace quav {
namespace {

struct MemberFields {
    NamedField section;
    NamedField material;
    NamedField moment;
    NamedField refined;
};

struct {
    NamedField name{"CMA.NAME"};
    NamedField corners{"CMA.LOC.XYZ"};
    NamedField lengths{"CMA.LOC.LXY"};
    NamedField girder_spacings{"CMA.GIR.GSP"};
    NamedField stiffener_counts{"CMA.STF.NSS"};
    NamedField stiffener_spacings{"CMA.STF.SSP"};
    NamedField thicknesses{"CMA.PLT"};
    NamedField plate_data{"CMA.PDA"};
    NamedField plate_materials{"CMA.PLT.MAT"};
    MemberFields girders{NamedField("CMA.GIR.SEC"), NamedField("CMA.GIR.MAT"), NamedField("CMA.GIR.MOM"),
                         NamedField("CMA.GIR.VRS")};
    MemberFields stiffeners{NamedField("CMA.STF.SEC"), NamedField("CMA.STF.MAT"), NamedField("CMA.STF.MOM"),
                            NamedField("CMA.STF.VRS")};
} fields;

/// A list of the database that holds so many values for each member.
template <typename T>
class Lists {
public:
    Lists(std::vector<T> values, std::size_t each) : values_(std::move(values)), each_(each) {}
    std::size_t count() const { return values_.size() / each_; }
    template <std::size_t N>
    void copy(std::size_t member, std::array<T, N>& to) const {
        std::copy_n(values_.begin() + static_cast<std::ptrdiff_t>(member * each_), each_, to.begin());
    }

private:
    std::vector<T> values_;
    std::size_t each_;
};

/// Reads the members of a kind; fewer when a list is too short.
std::vector<Member> read_members(MemberFields& of, int record, std::size_t section_values) {
    const Lists sections(of.section.reals(record), section_values);
    const Lists materials(of.material.reals(record), 4);
    const Lists moments(of.moment.integers(record), 4);
    const Lists refined(of.refined.integers(record), 4);
    std::vector<Member> members(std::min({sections.count(), materials.count(), moments.count(), refined.count()}));
    for (std::size_t i = 0; i < members.size(); ++i) {
        sections.copy(i, members[i].section);
        materials.copy(i, members[i].material);
        moments.copy(i, members[i].moment);
        refined.copy(i, members[i].refined);
    }
    return members;
}

} // namespace

Corners corners_from(std::span<const float> coordinates) {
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
    return {(distance(P[1], P[0]) + distance(P[2], P[3])) / 2, (distance(P[3], P[0]) + distance(P[2], P[1])) / 2};
}

Position CMAGEO(const Corners& corners, float xi, float eta) {
    Position point{};
    for (std::size_t i = 0; i < 3; ++i) {
        const float V1 = corners[0][i], V2 = corners[1][i], V3 = corners[2][i], V4 = corners[3][i];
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
    const std::vector<int> counts = fields.stiffener_counts.integers(record);
    const std::vector<float> stiffener_spacings = fields.stiffener_spacings.reals(record);
    const std::vector<float> thicknesses = fields.thicknesses.reals(record);
    const Lists plate_data(fields.plate_data.reals(record), 5);
    const Lists plate_materials(fields.plate_materials.reals(record), 4);
    const std::size_t plates =
        std::min({stiffener_spacings.size(), thicknesses.size(), plate_data.count(), plate_materials.count()});
    const std::vector<Member> stiffeners = read_members(fields.stiffeners, record, 14);

    Assembly assembly{name, corners_from(fields.corners.reals(record)), lengths[0], lengths[1], {}, {}};
    assembly.girders = read_members(fields.girders, record, 12);
    // The first count is the total of the others.
    if (girder_spacings.empty() || counts.size() != girder_spacings.size() + 1 ||
        assembly.girders.size() != girder_spacings.size() - 1)
        return {};

    std::size_t next_plate = 0;
    std::size_t next_stiffener = 0;
    float start = -1;
    for (std::size_t f = 0; f < girder_spacings.size(); ++f) {
        const auto n = static_cast<std::size_t>(std::max(counts[f + 1], 0));
        if (n == 0 || n > plates - next_plate || n - 1 > stiffeners.size() - next_stiffener) return {};
        GirderField field{girder_spacings[f], start, start + 2 * girder_spacings[f] / assembly.Lx, {}, {}};
        const auto first = stiffeners.begin() + static_cast<std::ptrdiff_t>(next_stiffener);
        field.stiffeners.assign(first, first + static_cast<std::ptrdiff_t>(n) - 1);
        next_stiffener += n - 1;
        float plate_start = -1;
        for (std::size_t k = 0; k < n; ++k, ++next_plate) {
            PlateField plate;
            plate.width = stiffener_spacings[next_plate];
            plate.start = plate_start;
            plate.end = plate_start + 2 * plate.width / assembly.Ly;
            plate.thickness = thicknesses[next_plate];
            plate_materials.copy(next_plate, plate.material);
            plate_data.copy(next_plate, plate.data);
            plate_start = plate.end;
            field.plates.push_back(plate);
        }
        start = field.end;
        assembly.fields.push_back(std::move(field));
    }
    return assembly;
}

} // namespace quav
