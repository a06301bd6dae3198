#pragma once
#include "codecheck/checkoptions.h"
#include "codecheck/loads.h"
#include "model/capacitymodel.h"
#include "model/tables/dictionary.h"
#include "services/text/text.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

// A check is the formulas of a design code for one type of capacity model. To add one, write
//   - its formulas, which know nothing of this program,
//   - the struct of their results with its function `list` (resultlist.h),
//   - a function here that gives the formulas a model's data and loads, and its row in the table of run.cpp,
//   - the type in the code's row in model/designcodes.cpp.

namespace quav {

/// What a check finds at one phase angle: the values and texts of its result record.
struct Finding {
    static constexpr std::size_t most_values = 80;
    std::array<float, most_values> values{};
    std::size_t count = 0;
    std::size_t UClat = 0; ///< its place among the values, 0 for none: the usage factor that UCmax leaves out
    std::string CCstat;
    std::string LBstat;
    bool nothing_to_check = true; ///< the load has no stress that asks for a result
    bool reduced = false;         ///< the web is busy with shear, the section is reduced

    Finding() = default;
    template <typename Results>
    Finding(const Results& results, std::string CCstat_, std::string LBstat_ = "", bool reduced_ = false)
        : CCstat(std::move(CCstat_)), LBstat(std::move(LBstat_)), nothing_to_check(false), reduced(reduced_) {
        static_assert(sizeof(Results) / sizeof(Results::UCmax) <= most_values, "raise most_values");
        for (const auto& result : Results::list()) {
            if constexpr (requires { &Results::UClat; })
                if (result.value == &Results::UClat) UClat = count;
            values.at(count++) = static_cast<float>(results.*result.value);
        }
    }
    float UCmax() const { return values[0]; }
    bool is_finite() const {
        return std::ranges::all_of(values, [](float x) { return std::isfinite(x); });
    }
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
