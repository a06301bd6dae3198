#include "model/settings/defaults.h"

#include "database/names.h"
#include "graphics/drivers/devicenames.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"

#include <array>

namespace quav {
namespace {

struct {
    NamedField element_tag{"ELE.TAG"};
} fields;

Text<20> default_device(TextIn keyword) {
    Text<20> name;
    int code = 0;
    int count = 0;
    int index = 0;
    DEVLST(keyword, name, std::span(&code, 1), 1, count, index);
    return name;
}

struct LimitState {
    const char* code;
    const char* name;
    std::array<float, 2> factors;
    int count;
};

constexpr LimitState limit_states[] = {
    {"API", "NORMAL", {1.67F, 2}, 2}, {"API", "STORM", {1.25F, 1.5F}, 2},
    {"HKV", "E-ULS", {0.8F}, 1},      {"HKV", "F-ULS", {0.6F}, 1},
    {"HKV", "PLS", {1}, 1},           {"HKV", "SLS", {1}, 1},
    {"NPD", "ULS", {1.15F}, 1},       {"NPD", "SLS", {1}, 1},
    {"NPD", "PLS", {1}, 1},           {"NPD", "FLS", {1}, 1},
};

} // namespace

void QVCMAS(int& status) {
    status = 0;
    put_setting("DEVICE-NAME", default_device("DISPLAY-DEFAULT"));
    put_setting("PLOT-FORMAT", default_device("HARDCOPY-DEFAULT"));
    constexpr const char* texts[][2] = {
        {"CODE", "HKV"},
        {"PLOT-PREFIX", " "},
        {"PLOT-NAME", "QUAVERTON"},
        {"PLOT-SUFFIX", ".PLO"},
        {"PLOT-STATUS", "NEW"},
        {"PLOT-COLOUR", "ON"},
        {"MOMENT-CHECK-OPTION", "ALL-MOMENTS"},
    };
    for (const auto& [name, value] : texts) put_setting(name, TextIn(value));

    put_setting("LBL-ELE-EDG", 1);
    for (const char* name : {"LBL-ELE-NOS", "LBL-ELE-TYP", "LBL-NOD-NOS"}) put_setting(name, 0);

    constexpr const char* sorting[][2] = {
        {"MAX-ENTRIES", "UNLIMITED"}, {"MAX-VALUE", "UNLIMITED"}, {"MIN-VALUE", "UNLIMITED"},
        {"PARAMETER", "UCMAX"},       {"ORDER", "DECREASING"},    {"WORST-RES", "ALL-RESULTS"},
    };
    int ignored = 0;
    for (const auto& [name, value] : sorting) MASOPL(Access::store, name, value, 0, 0.0F, ignored);

    put_setting("REL-FONT-SIZE", 1.0F);
    for (const LimitState& limit : limit_states)
        LIMFAC(Access::store, limit.code, limit.name, limit.count, limit.factors, ignored);
    LDSFAC(Access::store, 1.0F);
    MASREA(Access::store, "CODE-CHECK-OPT-MATERIAL", 1.15F, ignored);

    std::array<float, 36> angles{};
    for (std::size_t i = 0; i < angles.size(); ++i) angles[i] = 10 * static_cast<float>(i);
    int stored = 0;
    PHSSTP(ListAccess::append, 1, 36, angles, stored, ignored);
}

void RSTTAG(int& status) {
    status = 0;
    if (records_in("ELE") > 0) DESETI(fields.element_tag.table(), fields.element_tag.number(), 0);
    for (const char* name : {"LBL-ELE-NOS", "LBL-ELE-TYP", "LBL-NOD-NOS"}) put_setting(name, 0);
}

} // namespace quav
