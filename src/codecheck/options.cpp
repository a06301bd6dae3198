/*
 * Carries out the commands that define or read settings: keys in the parameter store say what is
 * asked, and replies go back the same way. UTDFNE reads the option's name and the word that tells
 * fetching from storing, then hands over to the function for that group of options. Each function
 * that replies calls TBRSET before it writes its first value. Phase angles are checked in full
 * before PHSSTP replaces the old ones, so a refused list changes nothing.
 */
#include "codecheck/options.h"

#include "codecheck/checkoptions.h"
#include "codecheck/sorting.h"
#include "femodel/tolerances.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <array>
#include <vector>

namespace quav {

namespace {

constexpr int most_angles = 2000;
constexpr int most_parameters = 250;

/// The angles first, first + step, ... up to `last`, which always ends the list.
std::vector<float> stepped_angles(float first, float last, float step) {
    std::vector<float> angles;
    const double tolerance = 1e-4 * step;
    // The bound ends the loop for a tiny step; up to 2001 angles and the last one then come out,
    // enough for the caller to refuse the list.
    for (int k = 0; k <= most_angles; ++k) {
        // Multiplying by k keeps rounding errors from adding up. From 0 to 360 by 30 the loop
        // gives 0 to 330, and 360 comes from the line after it.
        const double angle = first + static_cast<double>(k) * step;
        // An angle within a ten-thousandth of a step from `last` is left out, or the list would
        // end with the same angle twice.
        if (angle >= last - tolerance) break;
        angles.push_back(static_cast<float>(angle));
    }
    angles.push_back(last);
    return angles;
}

void define_phase_angles() {
    // One place more than allowed, so that a list that is too long shows by its size below.
    std::vector<float> values(most_angles + 1);
    int count = 0;
    int status = 0;
    XSGRVC("STPDEF", values, static_cast<int>(values.size()), count, status);
    values.resize(static_cast<std::size_t>(std::max(count, 0)));
    if (stored_text<72>("STPMOD") == "CONSTANT") {
        if (count < 3) return;
        const float first = values[0], last = values[1], step = values[2];
        if (!(step > 0)) return tell(2, "The phase angle step must be greater than 0. Nothing is changed.");
        if (last < first) return tell(2, "The last phase angle is below the first. Nothing is changed.");
        values = stepped_angles(first, last, step);
    }
    if (values.size() > most_angles) return tell(2, "More than 2000 phase angles. Nothing is changed.");
    if (values.empty()) return;
    int done = 0;
    PHSSTP(ListAccess::replace, 1, static_cast<int>(values.size()), values, done, status);
}

/// Reads a setting's text, integer and real under the three keys and stores them with `store`.
template <typename Store>
void define_setting(Store store, TextIn name, TextIn text_key, TextIn integer_key, TextIn real_key) {
    int ignored = 0;
    store(Access::store, name, stored_text<72>(text_key), stored_integer(integer_key), stored_real(real_key), ignored);
}

void sorting(Access access) {
    int status = 0;
    if (access == Access::fetch) {
        std::vector<Text<8>> names(most_parameters);
        int count = 0;
        CCTPAR(most_parameters, names, count, status);
        TBRSET();
        int stored = 0;
        XSPTVC("PARNAM", names, count, stored, status);
        return;
    }
    const auto setting = stored_text<72>("SRTOP");
    define_setting(MASOPL, setting, "CVASRT", "IVASRT", "RVASRT");
    // These two settings also call SRTPAR at once; others are only stored.
    if (setting == "PARAMETER" || setting == "ORDER") SRTPAR(status);
}

void load_display_factor(Access access) {
    if (access == Access::store) return LDSFAC(Access::store, stored_real("FACTOR"));
    float factor = 0;
    int ignored = 0;
    LDSFAC(Access::fetch, factor);
    TBRSET();
    XSPREA("FACTOR", factor, ignored);
}

/// The option of the code check that a setting keeps, if it is one.
const CheckOptionUse* kept_in(TextIn setting) {
    for (const CheckOptionUse& use : check_option_uses())
        if (setting == use.setting) return &use;
    return nullptr;
}

void define_check_option(const CheckOptionUse& use) {
    if (use.is_number())
        put_setting(use.setting, stored_real("COEFF"));
    else
        put_setting(use.setting, stored_text<24>("CVAOPT"));
}

} // namespace

void UTDFNE() {
    const auto option = stored_text<72>("DEFOPT");
    const auto word = stored_text<8>("DEFGET");
    // Any word but GET means storing, a blank one too.
    const Access access = word == "GET" ? Access::fetch : Access::store;

    if (option == "TOLERANCE") {
        DEFTOL(access);
    } else if (option == "PHASE-ANGLE-STEPPING") {
        define_phase_angles();
    } else if (option == "SORTING") {
        sorting(access);
    } else if (option == "LIMIT-STATE-FACTOR") {
        LSFVAL(access);
    } else if (option == "LOAD-DISPLAY-FACTOR") {
        load_display_factor(access);
    } else if (option == "MOMENT-CHECK-OPTION") {
        if (access == Access::store) define_setting(MASOPS, option, "CVAMOM", "IVAMOM", "RVAMOM");
    } else if (const CheckOptionUse* use = kept_in(option)) {
        // A new entry in check_option_uses() is reached here without a branch of its own. GET
        // sends no reply for these options.
        if (access == Access::store) define_check_option(*use);
        if (option == "CODE-CHECK-OPT-ALPHA")
            tell_lines(1, {"The HKV Alpha Coefficient is not used", "in current version of HKV code (RP-K407)", " "});
    } else {
        tell_lines(2, {"Error in UTDFNE: Option(s) not recognised", word, option});
    }
}

void DEFTOL(Access access) {
    // Kept between calls: a TOLTYP that starts with none of the three letters means the tolerance
    // chosen last, at first that of coordinates.
    static float ModelTolerances::*chosen = &ModelTolerances::coordinate;
    const auto type = stored_text<20>("TOLTYP");
    int status = 0;
    if (type.at(1) == 'C') chosen = &ModelTolerances::coordinate;
    if (type.at(1) == 'A') chosen = &ModelTolerances::angle;
    if (type.at(1) == 'P') chosen = &ModelTolerances::parameter;
    // A reference into the model's tolerances, so the assignment further down takes effect at
    // once.
    float& tolerance = model_tolerances().*chosen;
    if (access == Access::fetch) {
        TBRSET();
        XSPREA("TOLVAL", tolerance, status);
        return;
    }
    float value = 0;
    XSGREA("TOLVAL", value, status);
    if (status != 0) return;
    tolerance = value;
    // Of the three, the coordinate tolerance alone has its source marked as the user's.
    if (chosen == &ModelTolerances::coordinate) model_tolerances().source = ModelTolerances::Source::user;
}

void LSFVAL(Access access) {
    const auto code = stored_text<20>("CODE");
    const auto limit_state = stored_text<20>("LSNAM");
    std::array<float, 10> factors{};
    int count = 0;
    int status = 0;
    // Done before storing too: places of the array that the new values do not reach then hold the
    // old factors.
    LIMFAC(Access::fetch, code, limit_state, count, factors, status);
    if (access == Access::store) {
        // Keeps the request within the array: 0 becomes 1 and 25 becomes 10.
        const int wanted = std::clamp(stored_integer("NFACT"), 1, static_cast<int>(factors.size()));
        XSGRVC("LSFACT", factors, wanted, count, status);
        LIMFAC(Access::store, code, limit_state, count, factors, status);
        return;
    }
    if (status != 0) {
        tell_lines(2, {"Error from LIMFAC in LSFVAL:", "Could not find limit state factor"});
        // The reply is then an empty list.
        count = 0;
    }
    TBRSET();
    int stored = 0;
    XSPRVC("LSFACT", factors, std::min(count, static_cast<int>(factors.size())), stored, status);
}

// Collects the names of the current code's real parameters, each once, in the order of the code's
// model types. Without a design code the status is -1 and the list is empty.
void CCTPAR(int maximum, TextsOut names, int& count, int& status) {
    count = 0;
    const DesignCode* code = find_design_code(design_code());
    status = code == nullptr ? -1 : 0;
    if (code == nullptr) return;
    const int room = std::min(maximum, static_cast<int>(names.size()));
    for (const ModelType type : code->types) {
        for (const CheckParameter& parameter : check_parameters(code->name + name_of(type).str())) {
            if (!parameter.real || parameter.name.blank()) continue;
            bool known = false;
            for (int i = 0; i < count && !known; ++i)
                known = TextIn(names[static_cast<std::size_t>(i)]) == parameter.name;
            if (known) continue;
            // A full list ends here with status 0 and its last place unused: room for 250 gives at
            // most 249 names. Names already listed are skipped before this test, so they do not
            // end the search.
            if (count >= room - 1) return;
            names[static_cast<std::size_t>(count++)] = parameter.name;
        }
    }
}

void GETCOD() {
    const Text<10> code = design_code();
    int ignored = 0;
    TBRSET();
    XSPTXT("CODE", code, ignored);
}

} // namespace quav
