/*
 * Prints the loads of the chosen capacity models, one table for each model. PRTCML wraps both
 * selections in a Choice and stops when a plain name cannot be used. chosen_sections then gathers
 * the loads by model, and print_section derives the columns from the loads it is about to print.
 * That one list of columns shapes the table form and steers the rows, so headings and values have
 * the same field and line numbers.
 */
#include "reports/listings.h"

#include "database/records.h"
#include "model/modelload.h"
#include "model/notes.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "reports/printer/report.h"
#include "services/output/messages.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace quav {
namespace {

struct {
    NamedField reference{"CML.REF"};
    NamedField model{"CML.BCM"};
    NamedField model_name{"BCM.NAME"};
    NamedField model_type{"BCM.TYP"};
} fields;

/// What the user wants to see of the capacity models, or of the resultcases.
class Choice {
public:
    /// @param subject  how messages name one of them
    Choice(const char* subject, TextIn word, const char* name_field, const char* tag_field)
        : subject_(subject), word_(word), name_(name_field), tag_(tag_field) {}

    bool all() const { return word_ == "ALL"; }
    bool current() const { return word_ == "CURRENT"; }
    bool pattern() const { return is_pattern(word_); }
    bool named() const { return !all() && !current() && !pattern(); }

    // A name without a record counts as not selected, so callers need no separate check that it
    // exists.
    bool selected(TextIn name) {
        const int record = name_.find(name);
        return record != -1 && tag_.integer(record) == 1;
    }
    bool takes(TextIn name) {
        if (current()) return selected(name);
        if (pattern()) return matches(name, word_);
        return all() || name == word_;
    }
    /// A name must exist and be selected; otherwise the user is told.
    bool usable() {
        // Only a plain name can fail here. ALL, CURRENT and a pattern pass without a lookup, and
        // PRTCML tells the user if they turn out to fit nothing.
        if (!named() || selected(word_)) return true;
        const bool exists = name_.find(word_) != -1;
        put_name(std::string(subject_) + (exists ? " is not selected." : " does not exist."), word_);
        MSGUSE(1);
        return false;
    }

private:
    // Only the pointer is kept, so the text must outlive the object; PRTCML passes literals.
    const char* subject_;
    TextIn word_;
    NamedField name_;
    NamedField tag_;
};

struct Load {
    int record = -1;
    Text<8> resultcase;
};

/// The loads of one capacity model, those that are to be printed.
struct Section {
    Text<16> model;
    Text<3> type;
    // A model can be taken by name pattern or ALL without being selected. Its section then stays
    // in the list but gets no loads.
    bool selected = false;
    std::vector<Load> loads;
};

/// A section for each model that has chosen loads; what is not selected is not printed.
std::vector<Section> chosen_sections(Choice& models, Choice& resultcases) {
    std::vector<Section> sections;
    const int count = records_in("CML");
    // Index positions run from 1 up to and including the count. The walk goes by the index of
    // CML.BCM, because the comparison with the last section below needs the loads of one model to
    // follow each other.
    for (int i = 1; i <= count; ++i) {
        Load load;
        DSADIX(fields.model.table(), fields.model.number(), JNONE, i, load.record);
        const Text<16> model = fields.model.text<16>(load.record);
        if (!models.takes(model)) continue;
        // The resultcase is not read from a field of its own: CONCBR takes it out of the load's
        // reference key, where it stands with the model's name.
        const Text<24> key = fields.reference.text<24>(load.record);
        CONCBR(2, model, load.resultcase, key);
        if (!resultcases.takes(load.resultcase)) continue;
        // A new section begins only when the model changes. A load whose model has no BCM record
        // is skipped, and so is each later load of that model, since no section was added for it.
        if (sections.empty() || sections.back().model != model) {
            const int model_record = fields.model_name.find(model);
            if (model_record == -1) continue;
            sections.push_back({model, fields.model_type.text<3>(model_record), models.selected(model), {}});
        }
        // The section already exists at this point, so a model whose loads are all left out here
        // is still printed with its title and headings, but without rows.
        if (sections.back().selected && resultcases.selected(load.resultcase)) sections.back().loads.push_back(load);
    }
    return sections;
}

/// A place in the rows of a section: a load component, or nothing.
struct Column {
    std::optional<LoadComponent> component;
    int line = 1;
    int field = 0;
};

/// The components that have a column, by line. An auxiliary one has it when one of the loads has its value.
std::array<std::vector<LoadComponent>, 2> components_by_line(const Section& section) {
    // A plate has this fixed layout whatever values its loads have. The second line is two
    // components shorter than the first, and columns_of fills it up.
    if (section.type == "PLT") return {{{fx1, fy1, fxy, plat}, {fx2, fy2}}}; // fx2 and fy2 stand below fx1 and fy1
    std::array<bool, load_component_count> shown{};
    // Relies on fx1 to plat being the first components of the enumeration; these count as shown
    // even when no load gives them.
    std::fill_n(shown.begin(), plat + 1, true); // also where a section has no load
    for (const Load& load : section.loads)
        std::ranges::transform(shown, ModelLoad::read_values(load.record).given, shown.begin(), std::logical_or());
    std::array<std::vector<LoadComponent>, 2> lines;
    // A component needs both: to be shown and to belong to the type. Those from Mbend1 on go to
    // the second line, so the order of the enumeration decides the line.
    for (const LoadComponentRow& row : load_components)
        if (shown[row.component] && row.belongs_to(section.type))
            lines[row.component < Mbend1 ? 0 : 1].push_back(row.component);
    return lines;
}

std::vector<Column> columns_of(const Section& section) {
    const auto lines = components_by_line(section);
    const std::size_t longest = std::max(lines[0].size(), lines[1].size());
    std::vector<Column> columns;
    for (std::size_t line = 0; line < lines.size(); ++line) {
        if (lines[line].empty()) continue;
        // Fields stand below each other when all lines have as many.
        for (std::size_t i = 0; i < longest; ++i)
            columns.push_back({i < lines[line].size() ? std::optional(lines[line][i]) : std::nullopt,
                               static_cast<int>(line) + 1, static_cast<int>(i) + 3});
    }
    return columns;
}

TableForm form_of(const std::vector<Column>& columns) {
    TableForm form{
        .routine = "PRTTBL",
        .name = "CMLOAD",
        .headers = {"Capacity Model Loads"},
        .fields = {{"Res-Name", "Resultcase name", "A", 8}, {"Typ", "Static or real/imaginary load component", "A", 3}},
        .nomenclature = {"Res-Name  Resultcase name", "Typ       Static or real/imaginary load component"}};
    for (const Column& column : columns) {
        // The second line needs two blank fields of the same widths, 8 and 3, under the resultcase
        // and the part. Without them its first component would be field 1 instead of 3.
        if (column.line == 2 && column.field == 3)
            for (const int width : {8, 3}) form.fields.push_back({"", "", "A", width, 0, 0, 2});
        if (column.component) {
            const LoadComponentRow& row = load_components[*column.component];
            form.fields.push_back({row.name, row.text, "E", 0, 0, 0, column.line});
        } else {
            // A blank field holds the place of a missing component, so the form has one field for
            // each column.
            form.fields.push_back({"", "", "A", 9, 0, 0, column.line});
        }
    }
    return form;
}

// Prints one row for each part that the load's kind has: static, real or imaginary. The resultcase
// is put once, before the first part.
void print_load(Report& report, const Load& load, const std::vector<Column>& columns) {
    constexpr const char* part_names[] = {"S", "R", "I"};
    const ModelLoad values = ModelLoad::read_values(load.record);
    report.put(1, load.resultcase);
    for (std::size_t p = 0; p < values.parts.size(); ++p) {
        if (!has_part(values.kind, p)) continue;
        report.put(2, part_names[p]);
        for (const auto& [component, line, field] : columns) {
            if (!component) continue;
            // Whether a value is given is known for the load as a whole, not for each part. Of the
            // values not given, only plat is marked with dashes; the others get nothing.
            if (values.given[*component])
                report.put(field, values.parts[p].values[*component], line);
            else if (component == plat)
                report.put_text(field, "   ----", false, line);
        }
        report.row();
    }
}

void print_section(Report& report, const Section& section, bool first) {
    // The columns must be known before the table is opened, as its form depends on which
    // components these loads have.
    const std::vector<Column> columns = columns_of(section);
    report.open(form_of(columns));
    if (first) report.nomenclature();
    report.keep(11);
    report.line();
    report.line();
    report.line("Capacity Model: " + section.model.str());
    report.line("Type          : " + section.type.str());
    report.line();
    report.heads();
    for (const Load& load : section.loads) print_load(report, load, columns);
}

} // namespace

void PRTCML(TextIn models, TextIn resultcases) {
    Choice model("CM $$$$$$$$$$$$$$$$", models, "BCM.NAME", "BCM.TAG");
    Choice resultcase("Resultcase $$$$$$$$", resultcases, "RES.NAME", "RES.TAG");
    // The second check runs only if the first succeeds, so with two wrong names the user is told
    // about the model only.
    if (!model.usable() || !resultcase.usable()) return;
    const std::vector<Section> sections = chosen_sections(model, resultcase);
    if (sections.empty()) return tell(1, "CM load(s) specified does not exist");
    Report report;
    for (const Section& section : sections) {
        if (report.ended()) break;
        // Comparing addresses finds the first section, the only one that prints the nomenclature.
        print_section(report, section, &section == &sections.front());
    }
}

} // namespace quav
