#pragma once
#include "model/capacitymodel.h"
#include "services/text/text.h"

#include <span>
#include <vector>

// The design codes: what the program knows of each beside its formulas. A new one begins with its row in
// designcodes.cpp.

namespace quav {

/// A factor that the checks take for a limit state.
struct CodeFactor {
    float usual; ///< in a new database
    const char* prompt;
};
struct CodeLimitState {
    const char* name;
    std::vector<CodeFactor> factors;
};

struct DesignCode {
    const char* name;                         ///< three letters
    const char* variant;                      ///< another way to apply it, into the same table; null: none
    const char* written;                      ///< its name in the texts of its result table
    const char* results;                      ///< this table
    std::vector<ModelType> types;             ///< of the capacity models that it checks
    bool asks_limit_state;                    ///< its checks look at that of the resultcase
    std::vector<CodeLimitState> limit_states; ///< that a resultcase can have; the first is offered
    const char* usual_limit_state;            ///< of resultcases that come from an analysis
    /// Where it says that the check of the stiffeners covers the plates beside them; null: nowhere.
    const char* stiffeners_cover_plates;
    std::vector<const char*> references; ///< its documents, line by line

    bool checks(ModelType type) const;
};

/// All codes in the order in which the user is asked.
std::span<const DesignCode> design_codes();
/// The code of a name or of its variant's; the first three letters tell. Null: none has them.
const DesignCode* find_design_code(TextIn name);

/// Table of the results of a design code: "CCA", "CCH" or "CCN"; blank for a code that does not exist.
Text<3> result_table(TextIn code);

/// HKV without the usage of half the shear resistance in the largest usage factor.
inline constexpr const char* HKV_without_half_shear = "HKV-wo-UCSHR05";

} // namespace quav
