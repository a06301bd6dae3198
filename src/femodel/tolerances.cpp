#include "femodel/tolerances.h"

namespace quav {

ModelTolerances& model_tolerances() {
    static ModelTolerances tolerances;
    return tolerances;
}

void GETTOL(float& coordinate, float& angle, float& parameter) {
    const ModelTolerances& now = model_tolerances();
    coordinate = now.coordinate;
    angle = now.angle;
    parameter = now.parameter;
}

} // namespace quav
