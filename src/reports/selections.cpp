/*
 * Prints what is currently selected: the design code with its references, the basic capacity
 * models or the resultcases. PRTREF picks the printer by the word it is given, and each printer
 * opens a report of its own. The two lists of names share their form and layout and find their
 * records through for_selected.
 */
#include "reports/listings.h"

#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "reports/printer/report.h"
#include "reports/printer/wrapping.h"
#include "services/output/messages.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

namespace quav {
namespace {

// ---- the design code ----

void print_code() {
    constexpr int code_width = 8;
    const Text<14> code = design_code();
    // An unknown code gives null, and the table then shows one general reference.
    const DesignCode* known = find_design_code(code);
    const std::vector<const char*> lines =
        known != nullptr ? known->references : std::vector{"See QUAVERTON Theoretical Manual, Chapter 7"};

    Report report;
    report.open({.routine = "PRTTBD",
                 .name = "PRTTBD",
                 .headers = {"Currently selected Design code"},
                 .fields = {{"Code", "Name of currently selected design code", "A", code_width},
                            {"Code References", "Reference documentation", "A", 50}}});
    report.begin_list();
    std::vector<std::string> name = wrapped(code.trimmed(), code_width); // "HKV-wo-", "UCSHR05"
    // Name and references fill their columns independently, so the shorter one must not end the
    // table. Two pieces of name beside three references make three rows, the last with an empty
    // name.
    name.resize(std::max(name.size(), lines.size()));
    for (std::size_t i = 0; i < name.size(); ++i) {
        report.put(1, name[i]);
        if (i < lines.size()) report.put(2, lines[i]);
        report.row();
    }
}

// ---- capacity models and resultcases ----

TableForm form_of_names(const char* header, const char* name, int width, int columns, const char* meaning) {
    // The same field is repeated for each column, so the number of columns here must match the one
    // given to print_names.
    TableForm form{.routine = "PRTTBC", .name = "PRTTBC", .headers = {header}, .nomenclature = {meaning}};
    for (int i = 0; i < columns; ++i) form.fields.push_back({name, "", "A", width});
    return form;
}

// Fills the rows from left to right. Five names in four columns give a full row and a second row
// with one name; the last test writes that partial row and adds none when the names came out even
// or there were none.
void print_names(Report& report, const std::vector<Text<16>>& names, int columns) {
    int column = 0;
    for (const Text<16>& name : names) {
        report.put(++column, name);
        if (column < columns) continue;
        report.row();
        column = 0;
    }
    if (column > 0) report.row();
}

// A tag of 1 marks a record as selected; any other value passes it over.
template <typename Use>
void for_selected(NamedField& tag, Use use) {
    for (const int record : tag.records())
        if (tag.integer(record) == 1) use(record);
}

void print_capacity_models() {
    constexpr int columns = 4;
    struct Group {
        const char* type;
        const char* heading;
        std::vector<Text<16>> names = {};
    };
    std::array<Group, 5> groups{{{"GIR", "Girders:"},
                                 {"STF", "Stiffeners:"},
                                 {"PLT", "Plates:"},
                                 {"USP", "Uniaxially Stiffened Panels:"},
                                 {"OSP", "Orthogonally Stiffened Panels:"}}};
    NamedField name{"BCM.NAME"};
    NamedField type{"BCM.TYP"};
    NamedField tag{"BCM.TAG"};
    // One pass sorts the selected models into their groups, keeping the order of the records
    // within each. A model whose type matches no group is not listed.
    for_selected(tag, [&](int record) {
        for (Group& group : groups)
            if (type.text<3>(record) == group.type) group.names.push_back(name.text<16>(record));
    });

    Report report;
    report.open(form_of_names("Currently selected Basic Capacity Models", "CM-Name", 16, columns,
                              "CM-Name     Basic Capacity Model name"));
    report.begin_list(false, true);
    for (const Group& group : groups) {
        if (group.names.empty()) continue;
        // Three lines are the empty row, the heading and the first row of names.
        report.keep(3, true);
        report.row();
        report.line(group.heading);
        print_names(report, group.names, columns);
    }
}

void print_resultcases() {
    constexpr int columns = 8;
    NamedField name{"RES.NAME"};
    NamedField tag{"RES.TAG"};
    std::vector<Text<16>> names;
    for_selected(tag, [&](int record) { names.push_back(name.text<16>(record)); });

    Report report;
    report.open(form_of_names("Currently selected Resultcases", "Res-Name", 8, columns, "Res-Name    Resultcase name"));
    report.begin_list(false, true);
    print_names(report, names, columns);
}

} // namespace

void PRTREF(TextIn selection) {
    if (selection == "CODE") return print_code();
    if (selection == "CAPACITY-MODEL") return print_capacity_models();
    if (selection == "RESULTCASE") return print_resultcases();
    tell_lines(1, {"Print option is not implemented:", selection});
}

} // namespace quav
