#pragma once
#include "model/capacitymodel.h"
#include "model/combinations.h"
#include "model/modelload.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace quav {

/// What the loads of a combination's parts come to for a model.
struct CombinedLoad {
    std::optional<ModelLoad> sum;       ///< none when no part acts on the model, or when something stands against it
    std::vector<std::string> obstacles; ///< why there can be no sum
};
/// Adds them up, but not yet to the values that the checks take.
/// @param resultcases  all of them, in their order
CombinedLoad CMLCBN(const CapacityModel& model, const ResultCase& combination, std::span<const ResultCase> resultcases);

/// Whether a part of a combination acts on a model, and must have a load there. The user's own resultcases act where
/// they have one, combinations also where one of their parts acts, all others everywhere.
/// @param resultcases  all that the part can be
bool acts_on(TextIn model, const ResultCase::Part& part, std::span<const ResultCase> resultcases);

} // namespace quav
