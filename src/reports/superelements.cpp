/*
 * Lists super elements, a row for each given record, with type, index and description. PRTSUP
 * reads them through the shared fields, stops when the report has ended, and returns false in that
 * case.
 */
#include "reports/listings.h"

#include "model/tables/fields.h"
#include "reports/printer/report.h"

#include <vector>

namespace quav {
namespace {

struct {
    NamedField type_and_index{"SUP.IDX"};
    NamedField text{"SUP.TEXT"};
} fields;

const TableForm form{.routine = "PRTSUP",
                     .name = "SUP",
                     .headers = {"Super elements"},
                     .fields = {{"Type ", "Super element type", "I", 6},
                                {"Index", "Super element index", "I", 6},
                                {"Description", "description of the super element", "A", 50}}};

} // namespace

bool PRTSUP(std::span<const int> records) {
    Report report;
    report.open(form);
    report.begin_list();
    for (const int record : records) {
        if (report.ended()) break;
        const std::vector<int> type_and_index = fields.type_and_index.integers(record);
        // Type and index are two integers of one field, so their position in it gives the column:
        // item 0 goes to column 1.
        for (std::size_t i = 0; i < type_and_index.size(); ++i) report.put(static_cast<int>(i) + 1, type_and_index[i]);
        report.row_with_text(3, fields.text.text<72>(record));
    }
    report.line();
    return !report.ended();
}

} // namespace quav
