#include "reports/listings.h"

#include "femodel/tolerances.h"
#include "model/settings/settings.h"
#include "reports/printer/report.h"
#include "reports/sortingchoice.h"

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
        if (!choice.is_number())
            report.put_text(first_value, choice.word);
        else if (TextIn(setting) == "MAX-ENTRIES")
            report.put_text(first_value, std::to_string(choice.integer));
        else
            report.put(first_value, choice.real);
        report.row();
    }
}

struct Factor {
    const char* label;
    const char* limit_state;
    std::size_t place; ///< in the limit state's list
};
struct FactorRow {
    const char* code;
    const char* name;
    std::array<Factor, 2> factors;
};
constexpr FactorRow factor_rows[] = {
    {"API", "API NORMAL", {{{"  FS-SLS =", "NORMAL", 0}, {"  FS-ULS =", "NORMAL", 1}}}},
    {"API", "    STORM", {{{"  FS-SLS =", "STORM", 0}, {"  FS-ULS =", "STORM", 1}}}},
    {"HKV", "HKV", {{{"   E-ULS =", "E-ULS", 0}, {"   F-ULS =", "F-ULS", 0}}}},
    {"HKV", "", {{{"     PLS =", "PLS", 0}, {"     SLS =", "SLS", 0}}}},
    {"NPD", "NPD", {{{"     ULS =", "ULS", 0}, {"     SLS =", "SLS", 0}}}},
    {"NPD", "", {{{"     PLS =", "PLS", 0}, {"     FLS =", "FLS", 0}}}},
};

void print_limit_state_factors(Report& report) {
    const Text<14> code = design_code();
    int status = 0;
    bool first = true;
    for (const FactorRow& row : factor_rows) {
        if (code != row.code) continue;
        if (first) report.put(1, "Limit State Factor");
        first = false;
        report.put(2, row.name);
        int field = first_value;
        for (const Factor& factor : row.factors) {
            std::array<float, 2> values{};
            int count = 0;
            LIMFAC(Access::fetch, code, factor.limit_state, count, values, status);
            report.put_text(field++, factor.label);
            if (status == 0 && static_cast<int>(factor.place) < count) report.put(field, values[factor.place]);
            ++field;
        }
        report.row();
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
