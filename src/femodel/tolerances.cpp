#include "femodel/tolerances.h"

#include "femodel/view.h"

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
}

void GETTOL(float& coordinate, float& angle, float& parameter) {
    const ModelTolerances& now = model_tolerances();
    coordinate = now.coordinate;
    angle = now.angle;
    parameter = now.parameter;
}

} // namespace quav
