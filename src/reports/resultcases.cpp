/*
 * Lists resultcases as a table, a row for each record, with the parts of a combination below it
 * where there are some. The values come from the model's tables through one shared set of fields,
 * are turned into texts here and go to the report column by column.
 */
#include "reports/listings.h"

#include "model/tables/records.h"
#include "reports/printer/report.h"
#include "services/text/copying.h"

#include <algorithm>
#include <string>
#include <vector>

namespace quav {
namespace {

ResultcaseFields fields;

const TableForm form{.routine = "PRTRES",
                     .name = "RES",
                     .headers = {"Resultcases"},
                     .fields = {{"Res-Name", "Resultcase name", "A", 8},
                                {"Type", "Resultcase type", "A", 7},
                                {"L-stat", "Resultcase Limit-state", "A", 6},
                                {"Sel", "Resultcase Selection flag", "A", 3},
                                {"Description", "Resultcase descriptive text", "A", 45}}};
// The position of the last field in the form, counted from 1; it has to move when a field is added
// in front.
constexpr int description = 5;

TextIn type_word(int complex_flag) {
    // Other flags leave the column blank.
    return complex_flag == 0 ? "Static" : complex_flag == 1 ? "Complex" : complex_flag == 2 ? "Scan" : "";
}

std::string number(float value, int digits) {
    Text<16> text;
    REATXT(value, digits, text);
    return text.str();
}

/// The parts of a combination, "   LC1 * 0.5 (Phase=90.0 degrees)".
std::vector<std::string> parts(int record) {
    std::vector<std::string> lines;
    const int count = fields.basic_cases.integer(record);
    if (count < 1) return lines;
    const std::vector<Text<8>> names = fields.basic_names.texts<8>(record);
    const std::vector<float> factors = fields.factors.reals(record);
    const std::vector<float> phases = fields.phases.reals(record);
    // The count and the three lists are read separately, so the shortest decides: a count of 4
    // with 3 factors gives 3 parts.
    const std::size_t n = std::min({static_cast<std::size_t>(count), names.size(), factors.size(), phases.size()});
    for (std::size_t i = 0; i < n; ++i)
        lines.push_back("   " + names[i].str() + " * " + number(factors[i], 0) + " (Phase=" + number(phases[i], 3) +
                        " degrees)");
    return lines;
}

} // namespace

bool PRTRES(std::span<const int> records) {
    Report report;
    report.open(form);
    report.begin_list();
    for (const int record : records) {
        // Once the report has ended, the remaining records are not read, and the caller learns of
        // it by the result false.
        if (report.ended()) break;
        report.put(1, fields.name.text<8>(record));
        report.put(2, type_word(fields.complex_flag.integer(record)));
        report.put(3, fields.limit_state.text<6>(record));
        report.put(4, fields.selected.integer(record) != 0 ? "ON" : "OFF");
        // This also puts out the row filled above, so no row() follows. The text can have 72
        // characters, the column has 45.
        report.row_with_text(description, fields.text.text<72>(record));
        const std::vector<std::string> lines = parts(record);
        if (lines.empty()) continue;
        // Two rows: the heading and the first part, which is sure to exist here.
        report.keep(2, true);
        report.put(description, "Combination definition:");
        report.row();
        for (const std::string& line : lines) report.row_with_text(description, line);
    }
    return !report.ended();
}

} // namespace quav
