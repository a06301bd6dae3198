/*
 * Gathers the load of one capacity model in one resultcase from the results: stresses along the
 * edges, lateral pressure and member moments. The edges are read first, then the section moments,
 * then the pressure, because the lateral moments are worked out from both of the latter. The kind
 * of the load decides where values go: part 0 for a real resultcase, parts 1 and 2 for the real
 * and imaginary halves of a complex one. A missing edge result or an unreadable pressure leaves no
 * load at all, while missing section moments cost a warning and the work goes on.
 */
#include "capacity/transfer/unreduced.h"

#include "capacity/transfer/pressure.h"
#include "capacity/transfer/sectionforces.h"
#include "services/output/messages.h"

namespace quav {
namespace {

/// Normal and shear stress at a point of an edge, real and imaginary.
struct EdgeStresses {
    ComplexValue normal{};
    ComplexValue shear{};
};

// A point in a section gets its normal stress as factor times force, without shear. A point with
// section -1 takes the stress across the edge, yy for an edge along x and xx otherwise, and the
// shear xy.
std::optional<EdgeStresses> STREDG(const EdgePoint& edge_point, bool along_x, int resultcase, bool complex) {
    using namespace in_plane;
    if (edge_point.section != -1) {
        const std::optional<ComplexForces> forces = IFMVRS(edge_point.section, resultcase, complex);
        if (!forces) return std::nullopt;
        return EdgeStresses{{edge_point.factor * (*forces)[0].force, edge_point.factor * (*forces)[1].force}, {}};
    }
    const std::optional<PointResults> r = STRPNT(edge_point.point, ResultKind::forces, resultcase, complex);
    if (!r) return std::nullopt;
    const std::size_t across = along_x ? yy : xx;
    return EdgeStresses{{r->real[across], r->imaginary[across]}, {r->real[xy], r->imaginary[xy]}};
}

// The kind of the load must be set before, since it picks the part. For a real load the imaginary
// value is dropped.
void put(ModelLoad& load, LoadComponent component, const ComplexValue& value) {
    const std::size_t first = load.kind == 0 ? 0 : 1;
    load.parts[first].values[component] = value[0];
    if (load.kind != 0) load.parts[2].values[component] = value[1];
    load.given[component] = true;
}

void put(ModelLoad& load, const std::array<LoadComponent, 3>& places, const ThreeMoments& moments) {
    for (std::size_t i = 0; i < places.size(); ++i) put(load, places[i], ComplexValue{moments[0][i], moments[1][i]});
}

} // namespace

std::optional<ModelLoad> CMLUNR(const Mesh& mesh, const CapacityModel& model, const ModelPlace& place,
                                const LoadPoints& points, const ResultCase& resultcase) {
    if (!points.complete) return std::nullopt;
    const bool complex = resultcase.kind != 0;
    ModelLoad load;
    load.kind = complex ? 1 : 0;
    for (std::size_t k = 0; k < points.edges.size(); ++k) {
        std::optional<EdgeStresses> stresses;
        // Reset for each edge, so that its first point always fetches stresses and never takes
        // those of the edge before.
        int section = -1;
        for (const EdgePoint& point : points.edges[k]) {
            // On both sides of a section it has the same force.
            if (point.section == -1 || point.section != section)
                stresses = STREDG(point, k % 2 == 0, resultcase.number, complex);
            if (!stresses) return std::nullopt;
            section = point.section;
            load.parameters[k].push_back(point.parameter);
            const std::size_t first = complex ? 1 : 0;
            for (std::size_t p = 0; p < (complex ? 2U : 1U); ++p) {
                load.parts[first + p].normal[k].push_back(stresses->normal[p]);
                load.parts[first + p].shear[k].push_back(stresses->shear[p]);
            }
        }
    }

    std::optional<ThreeMoments> moments;
    const bool has_moments = is_member(model.type) && place.moment[0] > 0 && !is_made_of_trusses(place.moment);
    if (has_moments) moments = MOMSEC(place.moment, resultcase.number, complex);
    if (has_moments && !moments) {
        MSGPUT("WARNING: Capacity Model $$$$$$$$$$$$$$$$, Resultcase $$$$$$$$");
        MSGFTX(model.name);
        MSGFTX(resultcase.name);
        MSGPUT("         has no bending moments: the results file lacks them.");
        MSGUSE(2);
    }
    int status = 0;
    const auto pressure = LATPRS(mesh, model.name, points.pressure, resultcase.number, status);
    if (status != pressure_known) {
        MSGPUT("WARNING: Capacity Model $$$$$$$$$$$$$$$$, Resultcase $$$$$$$$");
        MSGFTX(model.name);
        MSGFTX(resultcase.name);
        MSGPUT("         has pressures on the results file that cannot be read.");
        MSGUSE(2);
        return std::nullopt;
    }
    if (pressure) put(load, plat, *pressure);
    if (is_member(model.type) && place.moment[0] > 0 && pressure && has_lateral_moments(model.correction)) {
        ThreeMoments of_sections = moments.value_or(ThreeMoments{});
        put(load, lateral_moments, LATMOM(model, *pressure, of_sections));
        // If section moments were expected but missing, moments stays empty here. Otherwise the
        // zeros that of_sections began with could pass for results.
        if (moments || !has_moments) moments = of_sections; // trusses have none of their own
    }
    if (moments) {
        put(load, member_moments, *moments);
        select_largest_moment(load);
        load.given[Mbend] = true;
    }
    return load;
}

} // namespace quav
