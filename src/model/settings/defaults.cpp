/*
 * Fills the settings of a new database and, for an existing one, clears those that belong to a
 * single run. QVCMAS stores through the routines of settings.h, so the defaults are found under
 * the same names and in the same fields that later fetches use. RSTTAG touches just the element
 * tags and the number labels.
 */
#include "model/settings/defaults.h"

#include "database/names.h"
#include "graphics/drivers/devicenames.h"
#include "model/designcodes.h"
#include "model/settings/momentoptions.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"

#include <array>
#include <vector>

namespace quav {
namespace {

struct {
    NamedField element_tag{"ELE.TAG"};
} fields;

// DEVLST gets room for one code and a limit of 1, since only the name is wanted.
Text<20> default_device(TextIn keyword) {
    Text<20> name;
    int code = 0;
    int count = 0;
    int index = 0;
    DEVLST(keyword, name, std::span(&code, 1), 1, count, index);
    return name;
}

} // namespace

void QVCMAS(int& status) {
    status = 0;
    put_setting("DEVICE-NAME", default_device("DISPLAY-DEFAULT"));
    put_setting("PLOT-FORMAT", default_device("HARDCOPY-DEFAULT"));
    constexpr const char* texts[][2] = {
        {"CODE", "HKV"},        {"PLOT-PREFIX", " "},  {"PLOT-NAME", "QUAVERTON"},           {"PLOT-SUFFIX", ".PLO"},
        {"PLOT-STATUS", "NEW"}, {"PLOT-COLOUR", "ON"}, {"MOMENT-CHECK-OPTION", all_moments},
    };
    for (const auto& [name, value] : texts) put_setting(name, TextIn(value));

    put_setting("LBL-ELE-EDG", 1);
    for (const char* name : {"LBL-ELE-NOS", "LBL-ELE-TYP", "LBL-NOD-NOS"}) put_setting(name, 0);

    // "UNLIMITED" is held as text; the integer and the real beside it are stored as 0.
    constexpr const char* sorting[][2] = {
        {"MAX-ENTRIES", "UNLIMITED"}, {"MAX-VALUE", "UNLIMITED"}, {"MIN-VALUE", "UNLIMITED"},
        {"PARAMETER", "UCMAX"},       {"ORDER", "DECREASING"},    {"WORST-RES", "ALL-RESULTS"},
    };
    int ignored = 0;
    for (const auto& [name, value] : sorting) MASOPL(Access::store, name, value, 0, 0.0F, ignored);

    put_setting("REL-FONT-SIZE", 1.0F);
    // Each pair of code and limit state gets its own list, for example 1.67 and 2 for API and
    // NORMAL.
    for (const DesignCode& code : design_codes())
        for (const CodeLimitState& state : code.limit_states) {
            std::vector<float> factors;
            for (const CodeFactor& factor : state.factors) factors.push_back(factor.usual);
            LIMFAC(Access::store, code.name, state.name, static_cast<int>(factors.size()), factors, ignored);
        }
    LDSFAC(Access::store, 1.0F);
    MASREA(Access::store, "CODE-CHECK-OPT-MATERIAL", usual_material_factor, ignored);

    // The angles run from 0 to 350; 360 would repeat 0.
    std::array<float, 36> angles{}; // a wave in steps of 10 degrees
    for (std::size_t i = 0; i < angles.size(); ++i) angles[i] = 10 * static_cast<float>(i);
    int stored = 0;
    // Appending suits a database that has no list yet: on a filled one it would make 72 angles out
    // of 36.
    PHSSTP(ListAccess::append, 1, static_cast<int>(angles.size()), angles, stored, ignored);
}

void RSTTAG(int& status) {
    status = 0;
    if (records_in("ELE") > 0) DESETI(fields.element_tag.table(), fields.element_tag.number(), 0);
    // LBL-ELE-EDG is left out on purpose of this list, so the user's choice of edges stays.
    for (const char* name : {"LBL-ELE-NOS", "LBL-ELE-TYP", "LBL-NOD-NOS"}) put_setting(name, 0);
}

} // namespace quav
