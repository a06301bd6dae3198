#pragma once
#include "codecheck/loads.h"
#include "codecheck/results.h"
#include "codecheck/stresses.h"
#include "model/capacitymodel.h"
#include "model/settings/defaults.h"
#include "model/tables/dictionary.h"
#include "services/text/text.h"

#include <algorithm>
#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// A check is the formulas of a design code for one type of capacity model. To add one, write
//   - its formulas, which know nothing of this program,
//   - the struct of their results with its function `list` (resultlist.h),
//   - a function here that gives the formulas a model's data and loads, and its row in the table of run.cpp,
//   - its name beside the options that it reads, in drivers.cpp,
//   - the type in the code's row in model/designcodes.cpp.

namespace quav {

struct DesignCode;

/// What the user can have checked of plates and panels, in the order in which he is asked.
inline constexpr struct {
    const char* word;
    LimitStates checked;
} limit_state_choices[] = {
    {"SLS-AND-ULS-CHECK", {true, true}}, {"SLS-CHECK-ONLY", {true, false}}, {"ULS-CHECK-ONLY", {false, true}}};

/// The settings that steer a run, read once.
struct CheckOptions {
    Text<24> moments;          ///< which of the given moments count
    std::vector<float> angles; ///< phase angles of complex resultcases, in degrees
    float material_factor = usual_material_factor;
    bool method2 = false; ///< leaves out the transverse stresses
    bool tension_field = false;
    LimitStates plates, stiffened_panels, gridded_panels; ///< API and NPD: what is checked of each
    bool half_shear_counts = true;                        ///< the usage of half the shear resistance enters the maximum

    /// Reads them from the database; `code` is the current design code.
    static CheckOptions current(TextIn code);
};

/// A setting's number as messages show it.
std::string written(float value);

/// An option of DEFINE: what keeps it, and who reads it.
struct CheckOptionUse {
    using TakeWord = void (*)(CheckOptions& options, TextIn word);
    using Number = float CheckOptions::*; ///< above 0

    const char* name;
    std::string_view setting; ///< that keeps it in the database; before it is defined, `CheckOptions` has the usual
    std::variant<TakeWord, Number> kept_as;
    std::string_view checks; ///< that read it: "HKVSTF HKVGIR"
    std::string (*value)(const CheckOptions& options);
    const char* when_changed = ""; ///< what another value than that of a new database leaves out

    constexpr bool is_number() const { return std::holds_alternative<Number>(kept_as); }
};
std::span<const CheckOptionUse> check_option_uses();

/// The limit state that a resultcase is checked in.
struct LimitState {
    Text<8> name = "NA";                ///< as the result record keeps it
    std::array<float, 2> factors{1, 1}; ///< the code's, in the order of its row in model/designcodes.cpp

    /// With the factors that the database holds; none when the code does not know it.
    static std::optional<LimitState> current(const DesignCode& code, TextIn name);
};

/// What a check finds at one phase angle: the values and texts of its result record. Without values there was nothing
/// to check.
struct Finding {
    static constexpr std::size_t most_values = 80;
    std::array<float, most_values> values{};
    std::size_t count = 0;
    std::string CCstat;
    std::string LBstat;
    bool reduced = false;    ///< the web is busy with shear, the section is reduced
    std::size_t lateral = 0; ///< place of UClat, a plate's usage by pressure that UCmax leaves out; 0: it has none

    Finding() = default;
    template <typename Results>
    Finding(const Results& results, std::string CCstat_, std::string LBstat_ = "", bool reduced_ = false)
        : CCstat(std::move(CCstat_)), LBstat(std::move(LBstat_)), reduced(reduced_) {
        static_assert(sizeof(Results) / sizeof(Results::UCmax) <= most_values, "raise most_values");
        for (const auto& result : Results::list()) {
            if constexpr (requires { &Results::UClat; })
                if (result.value == &Results::UClat) lateral = count;
            values.at(count++) = static_cast<float>(results.*result.value);
        }
    }
    bool nothing_to_check() const { return count == 0; }
    float UCmax() const { return values[0]; }
    float UClat() const { return lateral == 0 ? 0 : values[lateral]; }
    bool buckles_locally() const { return LBstat.starts_with("**"); }
    bool is_finite() const;
};

/// The check of one capacity model. No value: it refuses the model's data or loads.
using Check = std::function<std::optional<Finding>(const Loads& loads, const LimitState& limit_state)>;

/// Prepares the check of a model; empty when its data allow none. The options must outlive it.
using PrepareCheck = Check(const CapacityModel& model, const CheckOptions& options);
PrepareCheck HKVPLT, HKVSTF, HKVGIR;
PrepareCheck APIPLT, APISTF, APIGIR, APIUSP, APIOSP;
PrepareCheck NPDPLT, NPDSTF, NPDGIR;

/// A row of the table of checks.
struct CodeCheck {
    const char* name; ///< the code's first three letters and the type of capacity model
    PrepareCheck* prepare;
    std::vector<ResultText> (*results)(); ///< `result_texts` of its results
    ResultText limit_state;               ///< of its result records
};
std::span<const CodeCheck> code_checks();
/// What the result records of all checks hold: a new database describes it in its parameter dictionary.
std::vector<CheckResults> check_results();

} // namespace quav
