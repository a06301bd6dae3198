#include "reports/listings.h"

#include "database/records.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "reports/modeltexts.h"
#include "reports/printer/report.h"
#include "services/output/messages.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

namespace quav {
namespace {

constexpr int reduced_count = 5; // components 1 to 5, the others are auxiliary
constexpr int lateral_load = 6;
constexpr int first_end_moment = 10;

using Names = std::array<Text<9>, load_components>;

struct {
    NamedField reference{"CML.REF"};
    NamedField model{"CML.BCM"};
    NamedField complex_flag{"CML.CPX"};
    NamedField flags{"CML.AUX.FLG"};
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
        if (!named() || selected(word_)) return true;
        const bool exists = name_.find(word_) != -1;
        MSGPUT(std::string(subject_) + (exists ? " is not selected." : " does not exist."));
        MSGFTX(word_);
        MSGUSE(1);
        return false;
    }

private:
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
    bool selected = false;
    std::vector<Load> loads;
};

/// A section for each model that has chosen loads; what is not selected is not printed.
std::vector<Section> chosen_sections(Choice& models, Choice& resultcases) {
    std::vector<Section> sections;
    const int count = records_in("CML");
    for (int i = 1; i <= count; ++i) {
        Load load;
        DSADIX(fields.model.table(), fields.model.number(), JNONE, i, load.record);
        const Text<16> model = fields.model.text<16>(load.record);
        if (!models.takes(model)) continue;
        const Text<24> key = fields.reference.text<24>(load.record);
        CONCBR(2, model, load.resultcase, key);
        if (!resultcases.takes(load.resultcase)) continue;
        if (sections.empty() || sections.back().model != model) {
            const int model_record = fields.model_name.find(model);
            if (model_record == -1) continue;
            sections.push_back({model, fields.model_type.text<3>(model_record), models.selected(model), {}});
        }
        if (sections.back().selected && resultcases.selected(load.resultcase)) sections.back().loads.push_back(load);
    }
    return sections;
}

/// A load component in the rows of a section. Component 0 leaves its place empty.
struct Column {
    int component = 0;
    int line = 1;
    int field = 0;
    std::string name = {};
    std::string text = {};
};

/// The components that have a column, by line. An auxiliary one has it when one of the loads has its value.
std::array<std::vector<int>, 2> components_by_line(const Section& section, const Names& names) {
    if (section.type == "PLT") return {{{1, 3, 5, 6}, {2, 4}}}; // fx2 and fy2 stand below fx1 and fy1
    std::array<bool, load_components> shown{};
    std::fill_n(shown.begin(), lateral_load, true);
    for (const Load& load : section.loads) {
        std::size_t i = reduced_count;
        for (const int flag : fields.flags.integers(load.record)) {
            if (i < shown.size() && flag >= 1) shown[i] = true;
            ++i;
        }
    }
    std::array<std::vector<int>, 2> lines;
    for (std::size_t i = 0; i < shown.size(); ++i) {
        const int component = static_cast<int>(i) + 1;
        if (shown[i] && !names[i].blank()) lines[component < first_end_moment ? 0 : 1].push_back(component);
    }
    return lines;
}

std::vector<Column> columns_of(const Section& section) {
    Names names;
    std::array<Text<72>, load_components> texts;
    int count = 0;
    CMLTXT(1, section.type, count, names, texts);
    auto lines = components_by_line(section, names);
    const std::size_t longest = std::max(lines[0].size(), lines[1].size());
    std::vector<Column> columns;
    for (std::size_t line = 0; line < lines.size(); ++line) {
        if (lines[line].empty()) continue;
        lines[line].resize(longest, 0); // fields stand below each other when all lines have as many
        for (int field = 3; const int component : lines[line]) {
            Column column{component, static_cast<int>(line) + 1, field++};
            if (component > 0) {
                column.name = names[static_cast<std::size_t>(component - 1)].str();
                column.text = texts[static_cast<std::size_t>(component - 1)].str();
            }
            columns.push_back(column);
        }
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
        if (column.line == 2 && column.field == 3)
            for (const int width : {8, 3}) form.fields.push_back({"", "", "A", width, 0, 0, 2});
        if (column.component > 0)
            form.fields.push_back({column.name, column.text, "E", 0, 0, 0, column.line});
        else
            form.fields.push_back({"", "", "A", 9, 0, 0, column.line});
    }
    return form;
}

struct Part {
    const char* name;
    NamedField reduced;
    NamedField auxiliary;
    bool complex;
};
std::array<Part, 3> parts{{{"S", NamedField("CML.RED"), NamedField("CML.AUX.VAL"), false},
                           {"R", NamedField("CML.REDR"), NamedField("CML.AUX.VALR"), true},
                           {"I", NamedField("CML.REDI"), NamedField("CML.AUX.VALI"), true}}};

void print_load(Report& report, const Load& load, const std::vector<Column>& columns) {
    const int complex_flag = fields.complex_flag.integer(load.record);
    std::vector<int> flags = fields.flags.integers(load.record);
    flags.resize(load_components - reduced_count);
    report.put(1, load.resultcase);
    for (Part& part : parts) {
        if (complex_flag != 2 && part.complex != (complex_flag == 1)) continue;
        std::vector<float> values = part.reduced.reals(load.record);
        values.resize(reduced_count);
        const std::vector<float> auxiliary = part.auxiliary.reals(load.record);
        values.insert(values.end(), auxiliary.begin(), auxiliary.end());
        values.resize(load_components);
        report.put(2, part.name);
        for (const Column& column : columns) {
            if (column.component == 0) continue;
            const auto i = static_cast<std::size_t>(column.component - 1);
            if (column.component <= reduced_count || flags[i - reduced_count] == 1)
                report.put(column.field, values[i], column.line);
            else if (column.component == lateral_load)
                report.put_text(column.field, "   ----", false, column.line);
        }
        report.row();
    }
}

void print_section(Report& report, const Section& section, bool first) {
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
    if (!model.usable() || !resultcase.usable()) return;
    const std::vector<Section> sections = chosen_sections(model, resultcase);
    if (sections.empty()) return tell(1, "CM load(s) specified does not exist");
    Report report;
    for (const Section& section : sections) {
        if (report.ended()) break;
        print_section(report, section, &section == &sections.front());
    }
}

} // namespace quav
