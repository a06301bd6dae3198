#include "codecheck/drivers.h"

#include "model/designcodes.h"
#include "model/settings/settings.h"

#include <cmath>

namespace quav {

namespace {

/// What a setting has checked; without the setting both limit states.
LimitStates limit_states(TextIn setting) {
    Text<24> word;
    int status = 0;
    MASCHR(Access::fetch, setting, word, status);
    const bool both = status != 0 || word == "SLS-AND-ULS-CHECK";
    return {both || word == "SLS-CHECK-ONLY", both || word == "ULS-CHECK-ONLY"};
}

} // namespace

CheckOptions CheckOptions::current(TextIn code) {
    CheckOptions out;
    Text<24> word;
    int status = 0;
    int integer = 0;
    float real = 0;
    MASOPS(Access::fetch, "MOMENT-CHECK-OPTION", out.moments, integer, real, status);
    MASCHR(Access::fetch, "CODE-CHECK-OPT-METHOD", word, status);
    out.method2 = word == "METHOD-2";
    MASCHR(Access::fetch, "CODE-CHECK-OPT-TENSION", word, status);
    out.tension_field = word == "ON";
    MASREA(Access::fetch, "CODE-CHECK-OPT-MATERIAL", real, status);
    if (status == 0) out.material_factor = real;
    out.plates = limit_states("CODE-CHECK-OPT-PLT");
    out.stiffened_panels = limit_states("CODE-CHECK-OPT-USP");
    out.gridded_panels = limit_states("CODE-CHECK-OPT-OSP");
    out.half_shear_counts = code != HKV_without_half_shear;

    constexpr int piece = 100;
    std::array<float, piece> angles{};
    for (int start = 1;; start += piece) {
        int done = 0;
        PHSSTP(ListAccess::fetch, start, piece, angles, done, status);
        if (status < 0) out.angles.clear(); // a part of them would hide the worst one
        if (status < 0 || done <= 0) break;
        out.angles.insert(out.angles.end(), angles.begin(), angles.begin() + done);
    }
    return out;
}

bool Finding::is_finite() const {
    return std::all_of(values.begin(), values.end(), [](float x) { return std::isfinite(x); });
}

} // namespace quav
