/*
 * Lists the given materials in one table, with a row for each parameter. PRTMAT pairs two parallel
 * lists of a record, values and names, and puts the material's name and type on its first row
 * only.
 */
#include "reports/listings.h"

#include "model/tables/records.h"
#include "reports/printer/report.h"

#include <algorithm>
#include <vector>

namespace quav {
namespace {

MaterialFields fields;

const TableForm form{.routine = "PRTMAT",
                     .name = "MAT",
                     .headers = {"Material data"},
                     .fields = {{"Name", "Material name", "A", 9},
                                {"Type", "Material type", "A", 16},
                                {"Parameter", "Material parameter", "A", 21},
                                {"Value", "Value of material parameter", "E"}}};

// Two types are shown under another word; the rest pass through unchanged.
TextIn type_word(TextIn type) {
    return type == "MISOSEL" ? "ELASTIC" : type == "PPLIMEL" ? "LIMITED-ELASTIC" : type;
}

} // namespace

// The result is false once the report has ended, which tells the caller to print no more.
bool PRTMAT(std::span<const int> records) {
    Report report;
    report.open(form);
    report.begin_list();
    for (const int record : records) {
        if (report.ended()) break;
        const std::vector<float> values = fields.parameters.reals(record);
        const std::vector<Text<20>> names = fields.parameter_names.texts<20>(record);
        for (std::size_t i = 0; i < std::min(values.size(), names.size()); ++i) {
            // The first undefined name ends the list, so a material that begins with one gets no
            // row, only the blank line.
            if (names[i] == "<UNDEFINED>") break;
            if (i == 0) {
                report.put(1, fields.name.text<8>(record));
                report.put(2, type_word(fields.type.text<8>(record)));
            }
            report.put(3, names[i]);
            report.put(4, values[i]);
            report.row();
        }
        report.line();
    }
    return !report.ended();
}

} // namespace quav
