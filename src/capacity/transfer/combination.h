#pragma once
#include "model/capacitymodel.h"
#include "model/counts.h"
#include "model/designcodes.h"
#include "model/modelload.h"
#include "services/text/text.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace quav {

/// A resultcase as the load transfer needs it.
struct ResultCase {
    struct Part {
        Text<8> name;
        float factor = 0;
        float phase = 0; ///< degrees
    };

    Text<8> name;
    int number = 0; ///< in the results file; 0 when that does not have it any more, below 0 for the user's own
    int kind = 0;   ///< 0 static, 1 complex, 2 both
    bool selected = false;
    bool combined = false;
    std::vector<Part> parts; ///< of a combination
};
/// All resultcases: first the basic ones, then the combinations, each behind those that it consists of.
std::vector<ResultCase> all_resultcases();

/// Names of the combinations that contain a resultcase, also through another combination.
std::vector<Text<8>> combinations_with(TextIn resultcase, std::span<const ResultCase> resultcases);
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

/// Names the combinations that contain loads of resultcases which the open results file does not have any more.
Note note_of_former_loads();

} // namespace quav
