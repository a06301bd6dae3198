/*
 * Turns nodes that the user has named into positions in the current mesh, lays a plane through
 * them and collects the elements in it. find_nodes() comes first, and its positions feed
 * plane_through() and elements_in_trapezoid(); the latter narrows down what elements_in_plane()
 * returns. PLN3ND() runs the first two steps on the parameter store. The positions refer to
 * current_mesh(), so they must be used while that mesh is still the current one.
 */
#include "display/planes.h"

#include "database/keys.h"
#include "femodel/elementgeometry.h"
#include "femodel/tolerances.h"
#include "model/tables/fields.h"
#include "services/math/geometry.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <array>
#include <string>

namespace quav {

namespace {

struct {
    NamedField external{"NOD.EXT"};
    NamedField internal{"NOD.INT"};
} fields;

// Looks up the record by the pair of superelement and external number; the second integer of its
// NOD.INT field is the result. Gives -1 when there is no record or the field does not hold exactly
// two integers.
int internal_number(int superelement, int external) {
    int position = 0;
    int record = -1;
    DSKIA1(fields.external.table(), fields.external.number(), JNONE, std::array{superelement, external}, 2, position,
           record);
    const std::vector<int> numbers = record == -1 ? std::vector<int>() : fields.internal.integers(record);
    return numbers.size() == 2 ? numbers[1] : -1;
}

/// Whether a point lies in a plane. A damaged one does not.
bool in_plane(const Plane& plane, const MeshPoint& p, float tolerance) {
    const float distance = plane[0] * p[0] + plane[1] * p[1] + plane[2] * p[2] - plane[3];
    // A coordinate that is not a number makes the distance one too, and this comparison is then
    // false. Written as !(distance > tolerance) it would let such a point in.
    return std::abs(distance) <= tolerance;
}

} // namespace

std::vector<int> find_nodes(const NamedNodes& nodes, const char* severity) {
    const Mesh& mesh = current_mesh();
    std::vector<int> found;
    for (std::size_t i = 0; i < nodes.IHREF.size(); ++i) {
        const auto named = [&](const Mesh::Superelement& s) {
            return nodes.IHREF[i] < 1 ? s.type == nodes.ITYPE[i] && s.index == nodes.INDEX[i]
                                      : s.reference == nodes.IHREF[i];
        };
        const auto at = std::find_if(mesh.superelements().begin(), mesh.superelements().end(), named);
        if (at == mesh.superelements().end()) {
            // The MSGFIN calls fill the $ fields from left to right, so their order must follow
            // the text.
            MSGPUT(std::string(severity) + ": Superelement type $$$$$$, index $$$ does not exist.");
            MSGFIN(nodes.ITYPE[i]);
            MSGFIN(nodes.INDEX[i]);
            MSGUSE(2);
            // One missing node empties the whole list, so a list that is not empty has a position
            // for every named node, in the same order.
            return {};
        }
        const int internal = nodes.IINOD[i] < 1 ? internal_number(at->reference, nodes.IENOD[i]) : nodes.IINOD[i];
        // find_node() takes the place of the superelement in the mesh's list, while
        // internal_number() takes its reference; the two must not be mixed up.
        const int node = mesh.find_node(static_cast<int>(at - mesh.superelements().begin()), internal);
        if (node == -1) {
            MSGPUT(std::string(severity) + ": Node $$$$$$ does not exist.");
            MSGFIN(nodes.IENOD[i]);
            MSGUSE(2);
            return {};
        }
        found.push_back(node);
    }
    return found;
}

std::optional<Plane> plane_through(std::span<const int> nodes) {
    const Mesh& mesh = current_mesh();
    Plane plane{};
    bool found = false;
    // Reads three nodes without a check, so the caller must pass at least three valid positions.
    PLN3PT(mesh.node(nodes[0]).at, mesh.node(nodes[1]).at, mesh.node(nodes[2]).at, 0.01F, 0.01F, found, plane);
    return found ? std::optional(plane) : std::nullopt;
}

std::vector<int> elements_in_plane(const Plane& plane) {
    const Mesh& mesh = current_mesh();
    // This first choice uses the tolerance of the whole model; the step below tests every node
    // again with the tolerance of its own element. One node off the plane drops the element.
    std::vector<int> found = mesh.elements_near_plane(plane, model_tolerances().coordinate);
    std::erase_if(found, [&](int e) {
        const float tolerance = coordinate_tolerance(mesh, e);
        return !std::ranges::all_of(mesh.nodes_of(e),
                                    [&](int n) { return in_plane(plane, mesh.node(n).at, tolerance); });
    });
    return found;
}

std::vector<int> elements_in_trapezoid(std::span<const int> corners) {
    const Mesh& mesh = current_mesh();
    const ModelTolerances& tolerances = model_tolerances();
    const auto plane = plane_through(corners);
    if (!plane) {
        tell(1, "Plane definition not unique; command aborted.");
        return {};
    }
    std::vector<MeshPoint> trapezoid;
    for (const int n : corners) trapezoid.push_back(mesh.node(n).at);
    int status = 0;
    std::vector<int> found;
    std::vector<MeshPoint> points;
    std::vector<LocalPoint> places;
    // Called without points, this only checks the corners, so a bad trapezoid is reported once and
    // before any element is looked at.
    ICO4ND(trapezoid, points, tolerances.coordinate, tolerances.angle, -tolerances.parameter, places, status);
    if (status != 0) {
        tell(1, "Trapezoid not defined properly.");
        return {};
    }
    for (const int e : elements_in_plane(*plane)) {
        // Place 0 is kept for the middle and starts at zero, because the sums below are built up
        // in it.
        points.assign(1, {});
        for (const int n : mesh.nodes_of(e)) points.push_back(mesh.node(n).at);
        for (std::size_t i = 0; i < 3; ++i) {
            for (std::size_t n = 1; n < points.size(); ++n) points[0][i] += points[n][i];
            // Place 0 is not a node, hence the - 1: four nodes with x = 0, 2, 2, 0 make five
            // points and a middle of 4 / 4 = 1.
            points[0][i] /= static_cast<float>(points.size() - 1); // the middle
        }
        places.assign(points.size(), {});
        ICO4ND(trapezoid, points, tolerances.coordinate, tolerances.angle, -tolerances.parameter, places, status);
        // One point inside is enough. The middle finds an element that is larger than the
        // trapezoid and has all its nodes outside.
        if (status == 0 && std::ranges::any_of(places, &LocalPoint::inside)) found.push_back(e);
    }
    return found;
}

void PLN3ND() {
    NamedNodes nodes;
    for (const char* key : {"NODE1", "NODE2", "NODE3"}) {
        // A value that is not filled in stays -1, which find_nodes() reads as "not given" for the
        // reference and the internal number.
        std::array<int, 5> node = {-1, -1, -1, -1, -1};
        int count = 0;
        int status = 0;
        XSGIVC(key, node, 5, count, status);
        nodes.IHREF.push_back(node[0]), nodes.ITYPE.push_back(node[1]), nodes.INDEX.push_back(node[2]);
        nodes.IINOD.push_back(node[3]), nodes.IENOD.push_back(node[4]);
    }
    const std::vector<int> found = find_nodes(nodes, "ERROR");
    std::optional<Plane> plane;
    if (!found.empty()) {
        plane = plane_through(found);
        if (!plane) tell(2, "ERROR: Plane could not be calculated");
    }
    int stored = 0;
    int status = 0;
    TBRSET();
    // Stored in every case, so ABCD never keeps an older plane; a normal of zeros cannot belong to
    // a real one.
    XSPRVC("ABCD", plane.value_or(Plane{}), 4, stored, status);
}

} // namespace quav
