#pragma once
#include "model/capacitymodel.h"
#include "model/designcodes.h"
#include "model/modelload.h"
#include "services/text/text.h"

#include <optional>
#include <span>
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
    int number = 0; ///< in the results file; below 1 for one that the user made or that the file does not have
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

/// Names what is selected for a code's check but has no load: the loads of combinations that were not made, or deleted
/// when one of their parts changed, and the capacity models that lack all others.
void warn_of_missing_loads(const DesignCode& code);

/// Adds up the loads of a combination's parts for a model, but not yet to the values that the checks take. None, after
/// a message, when that cannot be done.
std::optional<ModelLoad> CMLCBN(const CapacityModel& model, const ResultCase& combination,
                                std::span<const ResultCase> resultcases);

} // namespace quav
