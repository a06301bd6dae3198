/*
 * Keeps one set of tolerances for the run and fits the coordinate tolerance to the model's size or
 * to a single element. MODTOL takes the size from the display window, so the window's box must be
 * up to date before the call.
 */
#include "femodel/tolerances.h"

#include "femodel/elementgeometry.h"
#include "femodel/mesh.h"
#include "femodel/view.h"
#include "services/math/points.h"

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
    // The box holds pairs of minimum and maximum. Sides of 3, 4 and 12 give a diagonal of 13 and a
    // tolerance of 0.013.
    for (std::size_t i = 0; i < box.size(); i += 2) square += (box[i + 1] - box[i]) * (box[i + 1] - box[i]);
    // This puts the angle and parameter back to their defaults and drops a coordinate tolerance
    // that the user gave.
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
    std::vector<std::size_t> corners = corner_positions(mesh.element(element).type);
    if (corners.empty()) corners = {0, nodes.size() - 1}; // of a beam
    // Stays infinite if no side has a length, and then the minimum in coordinate_tolerance leaves
    // the model's tolerance as it is.
    float shortest = HUGE_VALF;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const MeshPoint& next = mesh.node(nodes[corners[(i + 1) % corners.size()]]).at;
        const float side = length(next - mesh.node(nodes[corners[i]]).at);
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
