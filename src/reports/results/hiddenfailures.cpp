/*
 * Reads the results of the current design code in model order and notes each selected one that
 * carries a failure its status does not show. The note is a list of lines under a counted heading,
 * empty when there is nothing to tell, and the warning puts the same lines out as messages.
 */
#include "model/counts.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "reports/results/records.h"
#include "reports/results/results.h"
#include "services/output/messages.h"

namespace quav {

std::vector<std::string> note_of_hidden_failures() {
    const Text<14> code = design_code();
    const std::string table = result_table(code).str();
    const int count = table.empty() ? 0 : records_in(table);
    if (count == 0) return {};
    ResultRecords records(table, code);
    NamedCount hidden;
    for (int i = 1; i <= count; ++i) {
        const Result result = records.read(i, ResultRecords::Order::by_model);
        // Both the model and the resultcase must be selected; a result whose model or resultcase
        // is not found by name reads as not selected and is passed over too.
        if (!result.model_selected || !result.resultcase_selected) continue;
        if (const std::string failure = result.hidden_failure(); !failure.empty())
            hidden.add(result.model.str() + " under " + result.resultcase.str() + ": " + failure);
    }
    if (hidden.count() == 0) return {};
    std::vector<std::string> lines = hidden.lines();
    lines.insert(lines.begin(), "NOTE!!  " + std::to_string(hidden.count()) +
                                    (hidden.count() == 1 ? " selected result reads" : " selected results read") +
                                    " \"OK-\" beside a failure:");
    return lines;
}

void warn_of_hidden_failures() {
    const std::vector<std::string> lines = note_of_hidden_failures();
    if (lines.empty()) return;
    for (const std::string& line : lines) MSGPUT(line);
    MSGUSE(1);
}

} // namespace quav
