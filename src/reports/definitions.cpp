/*
 * Prints the user's definitions as one table, in which field 1 names the option, field 2 the
 * sub-option and fields 3 to 6 hold the values. PRTDEF opens the form once and passes the same
 * Report to four functions that each fetch their own settings and end their own rows. The option
 * name is put only before the first row of a section, so the rows below it leave field 1 empty.
 */
#include "reports/listings.h"

#include "femodel/tolerances.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "reports/printer/report.h"
#include "reports/sortingchoice.h"
#include "services/text/numbers.h"

#include <array>
#include <string>

namespace quav {
namespace {

constexpr int first_value = 3; // fields 3 to 6 take a number or a word

const TableForm form{.routine = "PRTDEF",
                     .name = "DEFTBL",
                     .headers = {"Definitions"},
                     .fields = {{"Define option", "Main define option", "A", 20},
                                {"", "Sub-option", "A", 11},
                                {"Value", "Values", "E"},
                                {"", "", "E"},
                                {"", "", "E"},
                                {"", "", "E"}}};

void print_sorting(Report& report) {
    constexpr const char* options[][2] = {{"Parameter", "PARAMETER"},
                                          {"Order", "ORDER"},
                                          {"Max entries", "MAX-ENTRIES"},
                                          {"Max Value", "MAX-VALUE"},
                                          {"Min Value", "MIN-VALUE"}};
    report.put(1, "Sorting");
    for (const auto& [name, setting] : options) {
        const SortingChoice choice(setting);
        report.put(2, name);
        // Words go in as text. The number of entries does too, so that 25 is not printed as
        // 2.500E+01 like the other numbers.
        if (!choice.is_number())
            report.put_text(first_value, choice.word);
        else if (TextIn(setting) == "MAX-ENTRIES")
            report.put_text(first_value, std::to_string(choice.integer));
        else
            report.put(first_value, choice.real);
        report.row();
    }
}

/// Two factors a row: those of a limit state, or the only ones of two.
void print_limit_state_factors(Report& report) {
    static constexpr const char* labels[] = {"FS-SLS", "FS-ULS"};
    const Text<14> name = design_code();
    const DesignCode* code = find_design_code(name);
    // A code that was found under another name than the current one prints no factors.
    if (code == nullptr || name != code->name) return;
    report.put(1, "Limit State Factor");
    int printed = 0;
    for (const CodeLimitState& state : code->limit_states) {
        // A state with two factors fills a row of its own. States with a single factor share rows
        // in pairs and serve as their own labels.
        const bool has_row = state.factors.size() == 2;
        std::array<float, 2> values{};
        int count = 0;
        int status = 0;
        LIMFAC(Access::fetch, name, state.name, count, values, status);
        for (std::size_t i = 0; i < state.factors.size(); ++i) {
            // Each factor takes a label field and a value field: the first of a row uses 3 and 4,
            // the second 5 and 6.
            const int field = first_value + 2 * (printed % 2);
            if (field == first_value) {
                // Only the first row names the code. Later rows of two-factor states get three
                // blanks instead, which keeps the state names aligned under a three-letter code.
                const std::string of_code = printed == 0 ? code->name : has_row ? "   " : "";
                report.put(2, has_row ? of_code + " " + state.name : of_code);
            }
            Text<8> label = has_row ? labels[i] : state.name;
            TXTCNV(label, "Right");
            report.put_text(field, label.str() + " =");
            // Without a fetched value the label stands alone.
            if (status == 0 && static_cast<int>(i) < count) report.put(field + 1, values[i]);
            if (++printed % 2 == 0) report.row();
        }
    }
}

void print_tolerances(Report& report) {
    float coordinate = 0;
    float angle = 0;
    float parameter = 0;
    GETTOL(coordinate, angle, parameter);
    report.put(1, "Tolerance");
    const auto row = [&](const char* name, float value) {
        report.put(2, name);
        report.put(first_value, value);
        report.row();
    };
    row("Coordinate", coordinate);
    row("Angle", angle);
    row("Parameter", parameter);
}

void print_phase_angles(Report& report) {
    constexpr int columns = 4;
    constexpr int no_list = -1;
    report.put(1, "Phase Angle Stepping");
    int status = 0;
    // Fetches up to four angles at a time and moves start on by the number received. The row of
    // the fetch that sets a status other than 0 is still printed before the loop ends.
    for (int start = 1; status == 0 && !report.ended();) {
        std::array<float, columns> angles{};
        int count = 0;
        PHSSTP(ListAccess::fetch, start, columns, angles, count, status);
        if (status == no_list) report.put_text(first_value, "No phase angle stepping specified", true);
        for (int i = 0; i < count; ++i) report.put(first_value + i, angles[static_cast<std::size_t>(i)]);
        report.row();
        start += count;
    }
}

} // namespace

void PRTDEF() {
    Report report;
    report.open(form);
    report.line();
    report.heads();
    print_sorting(report);
    report.line();
    print_limit_state_factors(report);
    report.line();
    print_tolerances(report);
    report.line();
    print_phase_angles(report);
}

} // namespace quav
