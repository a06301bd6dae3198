#pragma once
#include "codecheck/stresses.h"
#include "model/settings/defaults.h"
#include "model/settings/momentoptions.h"
#include "services/text/text.h"

#include <array>
#include <optional>
#include <span>
#include <string_view>
#include <variant>
#include <vector>

// What the user can change of the checks, as they read it. Each option has one row in checkoptions.cpp.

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
    Text<24> moments = all_moments; ///< which of the given moments count
    std::vector<float> angles;      ///< phase angles of complex resultcases, in degrees
    float material_factor = usual_material_factor;
    bool method2 = false; ///< leaves out the transverse stresses
    bool tension_field = false;
    LimitStates plates, stiffened_panels, gridded_panels; ///< API and NPD: what is checked of each
    bool half_shear_counts = true;                        ///< the usage of half the shear resistance enters the maximum

    /// Reads them from the database; `code` is the current design code.
    static CheckOptions current(TextIn code);
};

/// An option of DEFINE.
struct CheckOptionUse {
    using TakeWord = void (*)(CheckOptions& options, TextIn word);
    using Number = float CheckOptions::*; ///< above 0

    std::string_view setting; ///< that keeps it in the database; before it is defined, `CheckOptions` has the usual
    std::variant<TakeWord, Number> kept_as;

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

} // namespace quav
