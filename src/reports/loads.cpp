#include "reports/listings.h"

#include "database/keys.h"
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
constexpr int first_end_moment = 10;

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
    bool pattern() const { return word_.trimmed().find_first_of("&*") != std::string_view::npos; }
    bool named() const { return !all() && !current() && !pattern(); }

    bool selected(TextIn name) {
        const int record = name_.find(name);
        return record != -1 && tag_.integer(record) == 1;
    }
    bool takes(TextIn name) {
        if (current()) return selected(name);
        if (pattern()) return WLDMAT(name, TRIMLN(name), word_, TRIMLN(word_));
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

/// Where the load components of a section stand in its rows.
class Columns {
public:
    explicit Columns(const Section& section) {
        int count = 0;
        CMLTXT(1, section.type, count, names_, texts_);
        std::array<bool, load_components> has_value{};
        for (const Load& load : section.loads) {
            const std::vector<int> flags = fields.flags.integers(load.record);
            for (std::size_t i = 0; i < std::min<std::size_t>(flags.size(), load_components - reduced_count); ++i)
                has_value[i + reduced_count] = has_value[i + reduced_count] || flags[i] >= 1;
        }
        const bool plate = section.type == "PLT";
        if (plate) {
            place(1, {1, 3, 5, 6});
            place(2, {2, 4});
        } else {
            for (int i = 1; i <= load_components; ++i) {
                const bool always = i <= reduced_count + 1;
                if (names_[index(i)].blank() || !(always || has_value[index(i)])) continue;
                place(i < first_end_moment ? 1 : 2, {i});
            }
        }
        if (lines_[1].empty()) return;
        // Both lines have as many fields, so that these stand below each other.
        const std::size_t n = std::max(lines_[0].size(), lines_[1].size());
        for (auto& line : lines_) line.resize(n, 0);
    }

    TableForm form() const {
        TableForm form{
            .routine = "PRTTBL",
            .name = "CMLOAD",
            .headers = {"Capacity Model Loads"},
            .nomenclature = {"Res-Name  Resultcase name", "Typ       Static or real/imaginary load component"}};
        for (int line = 1; line <= 2; ++line) {
            const std::vector<int>& components = lines_[index(line)];
            if (line == 2 && components.empty()) break;
            const bool first = line == 1;
            form.fields.push_back({first ? "Res-Name" : "", first ? "Resultcase name" : "", "A", 8, 0, 0, line});
            form.fields.push_back(
                {first ? "Typ" : "", first ? "Static or real/imaginary load component" : "", "A", 3, 0, 0, line});
            for (const int component : components) {
                if (component == 0)
                    form.fields.push_back({"", "", "A", 9, 0, 0, line});
                else
                    form.fields.push_back(
                        {names_[index(component)].str(), texts_[index(component)].str(), "E", 0, 0, 0, line});
            }
        }
        return form;
    }

    /// Calls a routine with the component, field and line of each value.
    template <typename Use>
    void each(Use use) const {
        for (int line = 1; line <= 2; ++line) {
            int field = 3;
            for (const int component : lines_[index(line)]) {
                if (component != 0) use(component, field, line);
                ++field;
            }
        }
    }

private:
    static std::size_t index(int position) { return static_cast<std::size_t>(position - 1); }
    void place(int line, std::initializer_list<int> components) {
        lines_[index(line)].insert(lines_[index(line)].end(), components);
    }

    std::array<Text<9>, load_components> names_;
    std::array<Text<72>, load_components> texts_;
    std::array<std::vector<int>, 2> lines_; ///< components by line; 0 leaves a field empty
};

struct Part {
    const char* name;
    NamedField reduced;
    NamedField auxiliary;
    bool complex;
};
std::array<Part, 3> parts{{{"S", NamedField("CML.RED"), NamedField("CML.AUX.VAL"), false},
                           {"R", NamedField("CML.REDR"), NamedField("CML.AUX.VALR"), true},
                           {"I", NamedField("CML.REDI"), NamedField("CML.AUX.VALI"), true}}};

void print_load(Report& report, const Load& load, const Columns& columns) {
    constexpr int lateral_load = 6;
    const int complex_flag = fields.complex_flag.integer(load.record);
    const std::vector<int> flags = fields.flags.integers(load.record);
    report.put(1, load.resultcase);
    for (Part& part : parts) {
        if (complex_flag != 2 && part.complex != (complex_flag == 1)) continue;
        const std::vector<float> reduced = part.reduced.reals(load.record);
        const std::vector<float> auxiliary = part.auxiliary.reals(load.record);
        report.put(2, part.name);
        columns.each([&](int component, int field, int line) {
            const auto i = static_cast<std::size_t>(component - 1);
            if (component <= reduced_count)
                report.put(field, reduced.at(i), line);
            else if (flags.at(i - reduced_count) == 1)
                report.put(field, auxiliary.at(i - reduced_count), line);
            else if (component == lateral_load)
                report.put_text(field, "   ----", false, line);
        });
        report.row();
    }
}

void print_section(Report& report, const Section& section, bool first) {
    const Columns columns(section);
    report.open(columns.form());
    if (first)
        report.nomenclature();
    else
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
    if (sections.empty()) {
        MSGPUT("CM load(s) specified does not exist");
        MSGUSE(1);
        return;
    }
    Report report;
    for (const Section& section : sections) {
        if (report.ended()) break;
        print_section(report, section, &section == &sections.front());
    }
}

} // namespace quav
