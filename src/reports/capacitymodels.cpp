/*
 * Prints the dimensions of each capacity model whose BCM.TAG is 1: title, corners, the parameter
 * groups that have names for its type and, for members, the factors that go with the user's words.
 * PRTBCM leads one Report through the records and opens the form anew for each model, because the
 * parameter names depend on the type. form_of declares the blocks and print_group fills them by
 * number, so both follow the order of the same table. A report that has ended stops the loop and
 * makes the result false.
 */
#include "reports/listings.h"

#include "model/modelvalues.h"
#include "model/tables/fields.h"
#include "reports/corners.h"
#include "reports/modeltexts.h"
#include "reports/printer/report.h"
#include "services/text/editing.h"

#include <algorithm>
#include <string>
#include <vector>

namespace quav {
namespace {

struct {
    NamedField name{"BCM.NAME"};
    NamedField type{"BCM.TYP"};
    NamedField tag{"BCM.TAG"};
    NamedField corners{"BCM.XYZ"};
} fields;

struct Group {
    const char* title;
    const char* field;
    bool coded; ///< with values that are shown as words
};
// The position in this table, counted from 1, is the block number given to the report. Titles and
// values stay together only while form_of adds one block per entry in this order.
constexpr Group groups[] = {
    {"Material parameters", "BCM.MAT", false}, {"Plate geometry", "BCM.PAN", false},
    {"Plate parameters", "BCM.PDA", true},     {"Stiffener section", "BCM.STF", false},
    {"Stiffener parameters", "BCM.SDA", true}, {"Girder section", "BCM.GIR", false},
    {"Girder parameters", "BCM.GDA", true},    {"Correction moment parameters", "BCM.ACM", true}};

TableForm form_of(TextIn type) {
    TableForm form{.routine = "PRTTBB",
                   .name = "BCMDIM",
                   .mode = 1,
                   .headers = {"Basic Capacity Model Dimensions"},
                   .repeat_heads = false};
    for (const Group& group : groups) {
        FormBlock block{group.title, group.coded ? "A" : "E"};
        for (const Text<11>& name : value_names(type, group.field)) block.names.push_back(shown_name(name).str());
        // A group without names for the type gets its block too, otherwise the numbers of the
        // later groups would shift.
        form.blocks.push_back(block);
    }
    return form;
}

void print_corners(Report& report, const std::vector<float>& corners, std::size_t count) {
    report.line("Corner coordinates");
    // The stored numbers limit the rows as well: 6 of them give 2 corners even if 4 are asked for.
    for (std::size_t corner = 1; corner <= std::min(count, corners.size() / 3); ++corner) {
        put_corner(report, 1, "     ", corner, corners);
        report.row();
    }
    report.line();
}

void print_group(Report& report, int number, int record, TextIn type) {
    const Group& group = groups[number - 1];
    const std::vector<Text<11>> names = value_names(type, group.field);
    if (names.empty()) return;
    const std::vector<float> values = NamedField(group.field).reals(record);
    if (!group.coded) return report.block(number, values);
    std::vector<Text<10>> texts(names.size());
    BCMOTX(static_cast<int>(names.size()), names, values, texts);
    report.block(number, texts);
}

/// The factors that the user has typed with a word of the moment correction.
void print_user_factors(Report& report, const CapacityModel& model, TextIn name, TextIn title) {
    const ModelValue& value = *model_value(name);
    const CodedWord* word = value.word(value.place.get(model));
    if (word == nullptr || factors_with(word->typed).empty()) return;
    std::string line;
    for (const ModelValue* factor : factors_with(word->typed)) {
        const std::string factor_name = factor->name;
        if (!line.empty()) line += ' ';
        // Right-justifies the name in 7 columns, so "SFem" follows 3 blanks. The subtraction is
        // unsigned, which means a name must not exceed 7 characters.
        line += std::string(7 - factor_name.size(), ' ') + factor_name + " = " +
                edit_fixed(factor->place.get(model), 10, 3);
    }
    report.line(title);
    report.line(line);
    if (name == "SHAPE") report.line();
}

} // namespace

bool PRTBCM(std::span<const int> records) {
    Report report;
    for (const int record : records) {
        if (fields.tag.integer(record) != 1) continue;
        const Text<3> type = fields.type.text<3>(record);
        const bool member = is_member(model_type(type));
        const std::size_t corner_count = member ? 2 : 4;
        const std::string title = "Capacity Model: " + fields.name.text<16>(record).str();

        report.open(form_of(type));
        // Seven lines stand around the corners: two blank ones, title, type, dashes, the corner
        // heading and the blank after the corners. That makes 9 for a member and 11 for other
        // models.
        report.keep_with_blocks(static_cast<int>(corner_count) + 7);
        report.line();
        report.line(title);
        report.line("Type          : " + type.str());
        report.line(std::string(title.size(), '-'));
        report.line();
        print_corners(report, fields.corners.reals(record), corner_count);
        for (int i = 1; i <= static_cast<int>(std::size(groups)); ++i) print_group(report, i, record, type);
        if (member) {
            const CapacityModel model = CapacityModel::read(record);
            print_user_factors(report, model, "COMBINATION", "Combination scaling factors:");
            print_user_factors(report, model, "SHAPE", "Userspecified moment shape factors:");
        }
        if (report.ended()) break;
    }
    return !report.ended();
}

} // namespace quav
