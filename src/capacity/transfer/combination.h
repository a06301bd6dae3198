#pragma once
#include "model/capacitymodel.h"
#include "model/combinations.h"
#include "model/counts.h"
#include "model/modelload.h"
#include "services/text/text.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace quav {

/// Deletes a model's computed loads of some resultcases, with their check results, and answers how many there were.
/// Typed ones stay.
int delete_computed_loads(TextIn model, std::span<const Text<8>> resultcases);

/// What the loads of a combination's parts come to for a model.
struct CombinedLoad {
    std::optional<ModelLoad> sum;       ///< none when no part acts on the model, or when something stands against it
    std::vector<std::string> obstacles; ///< why there can be no sum
    std::vector<Text<8>> untyped;       ///< resultcases among the parts where nothing was typed for the model
};
/// Adds them up, but not yet to the values that the checks take.
/// @param resultcases  all of them, in their order
CombinedLoad CMLCBN(const CapacityModel& model, const ResultCase& combination, std::span<const ResultCase> resultcases);

/// Names sums that an earlier version made of loads whose bending has no place: they may lack moments.
Note note_of_older_sums();

} // namespace quav
