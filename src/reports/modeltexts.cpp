/*
 * Supplies reports with the names and values of a capacity model's groups, and with the names of
 * its load components. Two constant tables give, for each type, the database field behind each
 * group, and fields_of picks the entry. BCMGNM and BCMGVL use the same entry in the same group
 * order, so a name and its value have the same group and position. BCMOTX turns values into text
 * by their plain names, and CMLTXT works from the table of load components instead.
 */
#include "reports/modeltexts.h"

#include "model/modelload.h"
#include "model/tables/fields.h"
#include "services/math/integers.h"
#include "services/text/editing.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

namespace quav {
namespace {

constexpr int display_form = 2;
constexpr std::size_t display_width = 9;

/// The fields of a type that make a report's groups; nullptr where the type has none.
template <std::size_t N>
struct TypeFields {
    const char* type;
    std::array<const char*, N> fields;
};

// clang-format off
constexpr TypeFields<5> dimensions[] = {
    //       main       material   plating    stiffener  girder
    {"PLT", {"BCM.PAN", "BCM.MAT", nullptr,   nullptr,   nullptr}},
    {"STF", {"BCM.STF", "BCM.MAT", "BCM.PAN", nullptr,   nullptr}},
    {"GIR", {"BCM.GIR", "BCM.MAT", "BCM.PAN", "BCM.STF", nullptr}},
    {"USP", {"BCM.PAN", "BCM.MAT", nullptr,   "BCM.STF", nullptr}},
    {"OSP", {"BCM.PAN", "BCM.MAT", nullptr,   "BCM.STF", "BCM.GIR"}},
};
// USP and OSP have no entry, so BCMPNM gives them a count of 0 in each group.
constexpr TypeFields<4> check_parameters_of[] = {
    //       plate      stiffener  girder     correction moment
    {"PLT", {"BCM.PDA", nullptr,   nullptr,   nullptr}},
    {"STF", {nullptr,   "BCM.SDA", nullptr,   "BCM.ACM"}},
    {"GIR", {nullptr,   nullptr,   "BCM.GDA", "BCM.ACM"}},
};

// clang-format on

template <std::size_t N>
std::array<const char*, N> fields_of(std::span<const TypeFields<N>> list, TextIn type) {
    for (const TypeFields<N>& entry : list)
        if (type == entry.type) return entry.fields;
    // The empty braces make each pointer null, so an unknown type is treated as one that has none
    // of the groups.
    return {};
}

// Right-justifies the name with its equals sign: "lya =" has 5 characters and gets 4 blanks.
// Taking the smaller size first keeps the unsigned subtraction from wrapping; a longer text gets
// no blanks and is not cut here.
std::string displayed(TextIn name) {
    const std::string text = name.str() + " =";
    return std::string(display_width - std::min(text.size(), display_width), ' ') + text;
}

/// Puts the names of a field's values; the result is how many they are.
int put_names(int mode, TextIn type, const char* field, TextsOut names) {
    if (field == nullptr) return 0;
    std::size_t count = 0;
    for (const Text<11>& plain : value_names(type, field)) {
        // Only the display form shortens COMBINATION, which would not fit in its 9 characters; the
        // plain name stays whole.
        if (mode == display_form)
            names[count] = displayed(shown_name(plain));
        else
            names[count] = plain;
        ++count;
    }
    return static_cast<int>(count);
}

std::string shown(TextIn name, float value) {
    // Names that begin with COMB are looked up as COMBINATION, so the short form COMBI finds its
    // coded words too.
    const ModelValue* known = model_value(name.sub(1, 4) == "COMB" ? "COMBINATION" : name);
    if (known != nullptr && !known->words.empty()) {
        const CodedWord* word = known->word(value);
        return std::string(" ") + (word == nullptr ? "Unknown" : word->shown);
    }
    constexpr int no_code = -1; // of a value that is none
    // A whole-number parameter is rounded, so 2.9 shows as 3; a value without a nearest integer
    // shows as -1.
    if (known != nullptr && known->place.whole) return " " + std::to_string(nearest_integer(value).value_or(no_code));
    const std::string fixed = edit_fixed(value, 10, 3);
    // A leading asterisk means that the number does not fit. 1000000.000 needs 11 characters, so
    // 1e6 is shown as 1.000E+06.
    return fixed.front() == '*' ? edit_exponent(value, 10, 3, 1) : fixed;
}

} // namespace

std::vector<Text<11>> value_names(TextIn type, TextIn field) {
    std::vector<Text<11>> names;
    for (const ModelValue& value : listed_values(model_type(type), field)) names.push_back(value.name);
    return names;
}

TextIn shown_name(TextIn name) {
    return name == "COMBINATION" ? "COMBI" : name;
}

void BCMGNM(int mode, TextIn type, std::span<int> counts, TextsOut main, TextsOut material, TextsOut plating,
            TextsOut stiffener, TextsOut girder) {
    const auto fields = fields_of<5>(dimensions, type);
    // The order must be that of the columns in the dimensions table, and counts needs room for
    // five numbers.
    const TextsOut names[] = {main, material, plating, stiffener, girder};
    for (std::size_t i = 0; i < fields.size(); ++i) counts[i] = put_names(mode, type, fields[i], names[i]);
}

void BCMGVL(TextIn type, int record, std::span<float> main, std::span<float> material, std::span<float> plating,
            std::span<float> stiffener, std::span<float> girder, int& status) {
    // Without a valid record only the status is set; the value lists are not touched.
    status = record > 0 ? 0 : -1;
    if (status != 0) return;
    const auto fields = fields_of<5>(dimensions, type);
    const std::span<float> groups[] = {main, material, plating, stiffener, girder};
    for (std::size_t i = 0; i < fields.size(); ++i) {
        if (fields[i] == nullptr) continue;
        const std::vector<float> values = NamedField(fields[i]).reals(record);
        // Copies no more than the shorter of the two holds; places beyond the stored values keep
        // what the caller had there.
        std::copy_n(values.begin(), std::min(values.size(), groups[i].size()), groups[i].begin());
    }
}

void BCMPNM(int mode, TextIn type, std::span<int> counts, TextsOut plate, TextsOut stiffener, TextsOut girder,
            TextsOut correction_moment) {
    const auto fields = fields_of<4>(check_parameters_of, type);
    const TextsOut names[] = {plate, stiffener, girder, correction_moment};
    for (std::size_t i = 0; i < fields.size(); ++i) counts[i] = put_names(mode, type, fields[i], names[i]);
}

void BCMOTX(int count, TextsIn names, std::span<const float> values, TextsOut texts) {
    // A negative count is taken as 0 before the conversion, which would otherwise turn it into a
    // huge number. The texts do not limit n, so the caller must give room for them.
    const std::size_t n = std::min({static_cast<std::size_t>(std::max(count, 0)), values.size(), names.size()});
    for (std::size_t i = 0; i < n; ++i) texts[i] = shown(names[i], values[i]);
}

void CMLTXT(int mode, TextIn type, int& count, TextsOut names, TextsOut descriptions) {
    constexpr int all = 3;
    const auto belongs = [&](const LoadComponentRow& row) { return mode == all || row.belongs_to(type); };
    const auto n = std::ranges::count_if(load_components, belongs);
    // With no component for the type, the count and the names keep their old values, but the loop
    // below still fills in the descriptions.
    if (n > 0) count = static_cast<int>(n);
    for (const LoadComponentRow& row : load_components) {
        descriptions[row.component] = row.text;
        if (n == 0) continue;
        const TextIn name = mode == all && row.component == Mbend ? "Maxbend" : row.name;
        // Names are placed by component, not packed together, so one that the type lacks leaves a
        // blank and the others keep their positions.
        if (!belongs(row))
            names[row.component] = "";
        else if (mode == display_form)
            names[row.component] = displayed(name);
        else
            names[row.component] = name;
    }
}

} // namespace quav
