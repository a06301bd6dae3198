#pragma once
#include "model/capacitymodel.h"
#include "model/modelload.h"

namespace quav {

/// Makes of the stresses along the edges the five values that the code checks take.
void CMLRED(ModelLoad& load, ModelType type, const std::array<Position, 4>& corners);

} // namespace quav
