#include "femodel/tolerances.h"

#include "femodel/mesh.h"
#include "femodel/view.h"
#include "resultfile/records/elementtypes.h"
#include "services/math/vectors.h"

#include <algorithm>
#include <cmath>

namespace quav {

ModelTolerances& model_tolerances() {
    static ModelTolerances tolerances;
    return tolerances;
}

void MODTOL() {
    const std::array<float, 6>& box = display_window().box;
    float square = 0;
    for (std::size_t i = 0; i < box.size(); i += 2) square += (box[i + 1] - box[i]) * (box[i + 1] - box[i]);
    model_tolerances() = {};
    model_tolerances().coordinate = 0.001F * std::sqrt(square);
    model_tolerances().source = ModelTolerances::Source::model;
}

void GETTOL(float& coordinate, float& angle, float& parameter) {
    const ModelTolerances& now = model_tolerances();
    coordinate = now.coordinate;
    angle = now.angle;
    parameter = now.parameter;
}

float shortest_side(const Mesh& mesh, int element) {
    const std::span<const int> nodes = mesh.nodes_of(element);
    const int type = mesh.element(element).type;
    int dimension = 0;
    int count = 0;
    int status = 0;
    std::vector<int> ring;
    ELTDIM(type, dimension, status);
    if (dimension == 2) ELBNSD(type, 1, count, ring, status);
    const int step = count < 6 ? 1 : 2; // over the nodes within sides
    std::vector<int> corners;
    corners.reserve(nodes.size());
    for (int i = 0; i < count; i += step)
        corners.push_back(nodes[static_cast<std::size_t>(ring[static_cast<std::size_t>(i)] - 1)]);
    if (corners.empty() && !nodes.empty()) corners = {nodes.front(), nodes.back()};

    float shortest = HUGE_VALF;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const float side = VDIST(3, mesh.node(corners[i]).at, mesh.node(corners[(i + 1) % corners.size()]).at);
        if (side > 0) shortest = std::min(shortest, side);
    }
    return shortest;
}

float coordinate_tolerance(const Mesh& mesh, int element) {
    const ModelTolerances& now = model_tolerances();
    if (now.source == ModelTolerances::Source::user) return now.coordinate;
    return std::min(now.coordinate, shortest_side(mesh, element) / 2);
}

} // namespace quav
