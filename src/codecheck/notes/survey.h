#pragma once
#include "model/capacitymodel.h"
#include "model/combinations.h"
#include "model/designcodes.h"

#include <cstddef>
#include <string>
#include <vector>

// What the notes beside the verdicts are about, read from the database once for all of them: a ship has tens of
// thousands of capacity models, each with many loads and results.

namespace quav {

/// A capacity model under a resultcase. Where there is neither a load nor a result, nor one is missing, there is none.
struct SurveyedPair {
    std::size_t resultcase = 0; ///< its position
    int load = -1;              ///< record; -1: none
    bool typed = false;         ///< the load
    bool pressed = false;       ///< by it, when it was typed

    bool lacks_sum = false;     ///< a combination has no load, though what it adds up has
    bool lacks_force = false;   ///< it has no load, though a force in the plane was typed for the rest of the field
    bool needs_no_load = false; ///< it takes forces along x alone, and its field has others
    /// A plate has no load, none for a part of a combination, or none of the pressure that acts on a member beside it,
    /// and would fail under that.
    bool lacks_pressure = false;
    bool at_one_edge = false;   ///< a typed force is 0 at the other one
    bool less_than_sum = false; ///< typed for a combination, and less than what its parts come to now
    bool too_small = false;     ///< a typed force along a member lacks the share of the member's own section

    /// The load was typed, or all that it adds up, and its "OK" does not hold with the stresses and the pressure of the
    /// parts beside it; or it is missing, and the model would fail under that pressure.
    bool lacks_load_beside = false;

    bool has_result = false; ///< of the current design code
    bool fails = false;
    const char* hidden_failure = nullptr; ///< the value that fails beside a verdict of "OK-"; null: none does
    bool other_options = false;           ///< the result was made with other ones than those of now
    bool other_limit_state = false;       ///< the resultcase had another one
    bool lacks_bending = false;           ///< the analysis leaves out that of the pressure, under which it would fail
    bool fails_at_supports = false;       ///< under its pressure alone, of which the code leaves out what it does there
    bool needs_first_stiffener = false;   ///< a girder, which would fail with the smallest one beside it
    bool changes_anew = false;            ///< an earlier version made it, which saw another bending in the load

    bool has_load() const { return load != -1; }
};

/// What is less counts as no stress: a part of the yield strength.
inline constexpr float negligible_stress = 0.01F;

enum class Acting { nothing, pressure, force }; ///< or a moment
/// The most that a load has: a pressure alone is none for some checks of plates.
Acting what_acts(const SurveyedPair& pair);

struct SurveyedModel {
    int record = -1;
    std::string name;
    std::string assembly;
    ModelType type = ModelType::unknown;
    bool selected = false;
    bool checked = false;            ///< the code has a check for its type
    std::vector<SurveyedPair> pairs; ///< by resultcase

    /// Null: there is none.
    const SurveyedPair* find(std::size_t resultcase) const;
    bool has_load(std::size_t resultcase) const {
        const SurveyedPair* pair = find(resultcase);
        return pair != nullptr && pair->has_load();
    }
    /// Makes it when there is none.
    SurveyedPair& under(std::size_t resultcase);
};

struct SurveyedCase : ResultCase {
    Text<6> limit_state;
    bool known = true;               ///< to the code: the limit state
    bool in_use = false;             ///< the check needs its loads: it is selected, or a part of a selected combination
    bool loaded = false;             ///< some model has a load there
    std::vector<std::size_t> summed; ///< positions of what a combination adds up
    bool given_up = false;           ///< the open results file lacks it, or what it adds up
};

struct Survey {
    /// Reads all that belongs to a design code.
    explicit Survey(const DesignCode& code);

    const DesignCode& code;
    std::vector<SurveyedModel> models;
    std::vector<SurveyedCase> resultcases; ///< combinations stand behind what they add up
};

} // namespace quav
