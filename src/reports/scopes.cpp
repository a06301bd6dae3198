/*
 * Lists finite element scopes: the name and text of each, the type and index of its superelement,
 * and its element numbers in as many columns as fit. `PRTGRP` first reads all records into `Scope`
 * objects, because the column width depends on the largest element number among them.
 * `ElementColumns` turns that width into the table's form and the number of columns, and both must
 * come from the same object for the numbers to land in existing fields. Rows are filled by field
 * number and sent with `row`, so values put earlier appear on the next row sent.
 */
#include "reports/listings.h"

#include "database/fields.h"
#include "database/keys.h"
#include "model/tables/fields.h"
#include "reports/printer/report.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

namespace quav {
namespace {

struct {
    NamedField name{"GRP.NAME"};
    NamedField text{"GRP.TEXT"};
    NamedField superelement{"GRP.SUP"};
    NamedField elements{"GRP.ELE"};
    NamedField hierarchy{"SUP.HIE"};
    NamedField type_and_index{"SUP.IDX"};
    NamedField internal_number{"ELE.INT"};
    NamedField external_number{"ELE.EXT"};
} fields;

/// One record: the elements that a scope has in one superelement.
struct Scope {
    Text<8> name;
    Text<72> text;
    int superelement = 0;
    std::vector<int> type_and_index;
    std::vector<int> elements; ///< with the numbers that the user knows
};

// Finds the element by the pair of superelement and internal number, then returns the second of
// the two integers in its external number field. The result is 0 when the element is not found,
// which `read` takes as no number.
int external_number(int superelement, int internal_number) {
    int position = 0;
    int element = -1;
    DSKIA1(fields.internal_number.table(), fields.internal_number.number(), JNONE,
           std::array{superelement, internal_number}, 2, position, element);
    if (element == -1) return 0;
    std::array<int, 2> number{};
    int count = 2;
    DSXIA(JGET, fields.external_number.table(), element, fields.external_number.number(), number, 2, count);
    return number[1];
}

Scope read(int record) {
    Scope scope{fields.name.text<8>(record), fields.text.text<72>(record), 0, {}, {}};
    const std::vector<int> reference = fields.superelement.integers(record);
    // Without a superelement the elements cannot be looked up, so the scope keeps just its name
    // and text.
    if (reference.empty()) return scope;
    scope.superelement = reference.front();
    int position = 0;
    int superelement = -1;
    DSFNDI(fields.hierarchy.table(), fields.hierarchy.number(), scope.superelement, position, superelement);
    // An unknown superelement leaves the type and index empty, and their fields are then not
    // filled.
    if (superelement != -1) scope.type_and_index = fields.type_and_index.integers(superelement);
    for (const int internal : fields.elements.integers(record))
        if (const int number = external_number(scope.superelement, internal); number != 0)
            scope.elements.push_back(number);
    return scope;
}

/// Element numbers stand beside each other on what the first fields leave of a page.
class ElementColumns {
public:
    explicit ElementColumns(const std::vector<Scope>& scopes) {
        int largest = 0;
        for (const Scope& scope : scopes)
            for (const int number : scope.elements) largest = std::max(largest, number);
        // At least 6 wide, more when the largest number needs it: 1234567 gives 7.
        width_ = std::max(6, static_cast<int>(std::to_string(largest).size()));
    }
    // One position separates the columns: width 6 gives 56 / 7 = 8 columns, width 9 gives 56 / 10
    // = 5.
    int count() const { return room / (width_ + 1); }
    TableForm form() const {
        TableForm form{.routine = "PRTTBG",
                       .name = "GRP",
                       .headers = {"Finite Element Scopes"},
                       .fields = {{"Name", "Scope Name", "A", 8},
                                  {"Type", "Superelement type", "I", 6},
                                  {"Index", "Superelement index", "I", 6},
                                  {"Element", "", "I", std::max(width_, 7)},
                                  {"number", "", "I", width_}},
                       .nomenclature = {"Name        Scope Name", "Type        Superelement type",
                                        "Index       Superelement index"}};
        while (static_cast<int>(form.fields.size()) < first + count() - 1) form.fields.push_back({"", "", "I", width_});
        return form;
    }
    // Field number of the first element column, after name, type and index; it must follow any
    // change to the fields before it.
    static constexpr int first = 4;

private:
    static constexpr int room = 56;
    int width_;
};

// With 8 columns, 20 numbers give rows of 8, 8 and 4. The last `row` sends an unfinished row only,
// so 16 numbers give two rows and no empty third, and a scope without elements gives none.
void print_elements(Report& report, const Scope& scope, int columns) {
    int column = 0;
    for (const int number : scope.elements) {
        report.put(ElementColumns::first + column, number);
        if (++column < columns) continue;
        report.row();
        column = 0;
    }
    if (column > 0) report.row();
}

} // namespace

bool PRTGRP(std::span<const int> records) {
    std::vector<Scope> scopes;
    for (const int record : records) scopes.push_back(read(record));
    const ElementColumns columns(scopes);
    Report report;
    report.open(columns.form());
    report.begin_list(false, true);
    // Points into `scopes`, which must not grow during the loop.
    const Scope* previous = nullptr;
    for (const Scope& scope : scopes) {
        if (report.ended()) break;
        // Records that follow each other with the same name share one name row, so a scope over
        // several superelements is headed once.
        const bool new_name = previous == nullptr || previous->name != scope.name;
        if (new_name) {
            report.keep(2, true);
            report.put(1, scope.name);
            report.row_with_text(ElementColumns::first, scope.text, true);
        }
        // Type and index go to fields 2 and 3 of the first row of elements. They are skipped for a
        // scope without elements, which sends no row of its own and would leave them waiting for
        // the next one. `new_name` is tested first because `previous` is null for the first scope.
        if (!scope.elements.empty() && (new_name || previous->superelement != scope.superelement))
            for (std::size_t i = 0; i < scope.type_and_index.size(); ++i)
                report.put(2 + static_cast<int>(i), scope.type_and_index[i]);
        print_elements(report, scope, columns.count());
        report.line();
        previous = &scope;
    }
    // False tells the caller that the report was ended.
    return !report.ended();
}

} // namespace quav
