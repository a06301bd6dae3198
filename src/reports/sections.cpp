/*
 * Prints for each given record a beam section's own dimensions and then its general properties.
 * PRTSEC drives one report: it takes the section's name from the record, has read collect the
 * values together with their names and texts, and hands the result to print_values. The report
 * must be opened with the form and its page begun before rows are put.
 */
#include "reports/listings.h"

#include "model/sections/beamrecords.h"
#include "model/sections/sections.h"
#include "model/tables/fields.h"
#include "reports/printer/report.h"

#include <algorithm>
#include <array>

namespace quav {
namespace {

NamedField name_field{"SEC.NAME"};

const TableForm form{.routine = "PRTSEC",
                     .name = "SEC",
                     .headers = {"Cross section data"},
                     .fields = {{"Name", "Section or parameter name", "A", 8},
                                {"Description", "Section or parameter description", "A", 50},
                                {"Value", "Parameter value", "E", 10, 3}}};

constexpr TextIn general_kind = "GBEAMG";

/// Values of a section, with what its kind says of them.
struct Values {
    Text<8> kind;
    Text<16> kind_name;
    Text<72> kind_text;
    std::array<Text<8>, most_section_fields> names;
    std::array<Text<72>, most_section_fields> texts;
    std::array<BeamField, most_section_fields> uses{};
    std::array<float, most_section_fields> values{};
    std::size_t count = 0;
};

/// @param action  "READ": its own dimensions; "READ-G": its general properties
Values read(TextIn action, TextIn section) {
    // The count stays 0 when a call fails, so the caller prints no values for that section.
    Values v;
    int count = 0;
    int described = 0;
    int status = 0;
    MANSEC(action, section, v.kind, most_section_fields, count, v.values, status);
    if (status != 0) return v;
    // General properties are described by the general kind, whatever kind the section itself has.
    const TextIn kind = action == "READ-G" ? general_kind : TextIn(v.kind);
    std::array<int, most_section_fields> defaults{};
    SECDSC(kind, most_section_fields, v.kind_name, v.kind_text, v.names, v.texts, described, status);
    SECFLD(kind, most_section_fields, v.uses, defaults, described, status);
    // Values and descriptions are paired by position, so the smaller count rules: 12 values with
    // 10 descriptions give 10. The clamp keeps the count within the arrays.
    if (status == 0) v.count = static_cast<std::size_t>(std::clamp(std::min(count, described), 0, most_section_fields));
    return v;
}

void print_values(Report& report, const Values& v) {
    for (std::size_t i = 0; i < v.count; ++i) {
        if (v.uses[i] == BeamField::unused || v.uses[i] == BeamField::integration) continue;
        report.put(1, v.names[i]);
        report.put(3, v.values[i]);
        report.row_with_text(2, v.texts[i]);
    }
    report.row();
}

} // namespace

bool PRTSEC(std::span<const int> records) {
    constexpr int lines_beside_own_values = 19; // the section's name and its general properties
    Report report;
    report.open(form);
    report.begin_page();
    for (const int record : records) {
        if (report.ended()) break;
        const Text<8> name = name_field.text<8>(record);
        const Values own = read("READ", name);
        report.keep(static_cast<int>(own.count) + lines_beside_own_values, true);
        report.row();
        report.put(1, name);
        // Without values the kind's bare code stands in for its name and text.
        report.row_with_text(2,
                             own.count > 0 ? own.kind_name.str() + " (" + own.kind_text.str() + ")" : own.kind.str());
        report.row();
        print_values(report, own);
        // A section of the general kind has already shown these properties as its own.
        if (own.kind != general_kind) print_values(report, read("READ-G", name));
    }
    return !report.ended();
}

} // namespace quav
