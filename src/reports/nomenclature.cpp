/*
 * Prints the parameter names of the five model types with their descriptions, either those of the
 * capacity model or those of the code check results. PRTNOM settles the kind first and then takes
 * the types in turn, all in one report. A type with nothing to list is left out, because its page
 * is opened only after its parameters have been found.
 */
#include "reports/listings.h"

#include "command/alternatives.h"
#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "model/tables/nomenclature.h"
#include "reports/printer/report.h"
#include "services/output/messages.h"

#include <array>
#include <string>
#include <vector>

namespace quav {
namespace {

constexpr const char* types[] = {"GIR", "STF", "PLT", "USP", "OSP"};

/// Begins a page for the parameters of one type.
void open_table(Report& report, const std::string& title) {
    report.open({.routine = "PRTTBN",
                 .name = "PRTTBN",
                 .headers = {title + ", Nomenclature"},
                 .fields = {{"Parameter", title + ", Parameter name", "A", 10},
                            {title + ", Parameter description", "Description", "A", 65}}});
    report.begin_page();
}

void print_parameter(Report& report, TextIn name, TextIn description) {
    report.put(1, name);
    report.put(2, description);
    report.row();
}

void print_capacity_model(Report& report, const std::string& type) {
    constexpr int most = 100;
    std::array<Text<8>, most> names;
    std::array<Text<72>, most> texts;
    std::array<Text<1>, most> kinds;
    int count = 0;
    int status = 0;
    BCMNOM(type, "ALL", most, count, names, texts, kinds, status);
    // Returning before open_table avoids a page that has a title but no parameters.
    if (status != 0) return;
    open_table(report, "(" + type + ") Capacity Model");
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        // A name of six dashes is not a parameter but marks a heading: its text is printed as a
        // line of its own after an empty row.
        if (names[i] == "------") {
            report.keep(3, true);
            report.row();
            report.line(texts[i]);
        } else {
            print_parameter(report, names[i], texts[i]);
        }
    }
    report.row();
}

void print_code_check(Report& report, const std::string& type, const std::string& code) {
    // The parameters are looked up under the design code followed directly by the type.
    const std::vector<CheckParameter> parameters = check_parameters(code + type);
    if (parameters.empty()) return;
    open_table(report, "(" + type + ") " + code + " Code Check Results");
    // Parameters that are not real are passed over.
    for (const CheckParameter& parameter : parameters)
        if (parameter.real) print_parameter(report, parameter.name, parameter.text);
    report.row();
}

} // namespace

void PRTNOM(TextIn parameters) {
    // The order matters: MATALT's result counts from 1, and the loop below takes 1 for the code
    // check results.
    static constexpr std::array<Text<18>, 2> kinds{Text<18>("CODE-CHECK-RESULTS"), Text<18>("CAPACITY-MODEL")};
    const int kind = MATALT(parameters, kinds, 2);
    // A result below 1 means that no alternative was matched, and no report is begun.
    if (kind < 1) {
        tell_lines(2, {"ERROR from PRTNOM, Unknown nomenclature mode:", parameters});
        return;
    }
    const Text<3> code = design_code();
    Report report;
    for (const char* type : types) {
        if (kind == 1)
            print_code_check(report, type, code.str());
        else
            print_capacity_model(report, type);
    }
}

} // namespace quav
