#include "capacity/assemblies/changes.h"

#include "capacity/assemblies/deletions.h"
#include "command/alternatives.h"
#include "database/keys.h"
#include "database/names.h"
#include "database/records.h"
#include "model/materials.h"
#include "model/sections/dimensions.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "model/tables/nomenclature.h"
#include "services/math/integers.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <deque>
#include <set>
#include <string>

namespace quav {
namespace {

using Word = Text<30>;

/// A group of parameters as the user sees it: an array of the database.
struct Group {
    Word title;
    const char* field_name;
    NamedField field = NamedField(field_name);
};

struct {
    NamedField name{"BCM.NAME"};
    NamedField type{"BCM.TYP"};
    NamedField selected{"BCM.TAG"};
    NamedField stiffener{"BCM.STF"};
    NamedField girder{"BCM.GIR"};
    std::array<Group, 6> groups{{
        {"MATERIAL", "BCM.MAT"},
        {"PLATE-GEOMETRY", "BCM.PAN"},
        {"PLATE-PARAMETERS", "BCM.PDA"},
        {"STIFFENER-PARAMETERS", "BCM.SDA"},
        {"GIRDER-PARAMETERS", "BCM.GDA"},
        {"MOMENT-CORRECTION", "BCM.ACM"},
    }};
    NamedField material{"MAT.NAME"};
    NamedField resultcase{"RES.NAME"};
    NamedField basic_cases{"RES.CNB"};
    NamedField load_updates{"CML.UPD"};
} fields;

/// All models that pass a test, in the order in which they were made.
template <typename Test>
std::vector<int> models_if(Test test) {
    std::vector<int> models;
    int record = -1;
    for (DSADAD(fields.name.table(), next_record, record); record != -1;
         DSADAD(fields.name.table(), next_record, record))
        if (test(record)) models.push_back(record);
    return models;
}

/// The models of a pattern whose names begin with the same characters: they stand together in the order of the names.
std::vector<int> models_like(const std::string& pattern, const std::string& beginning) {
    const int table = fields.name.table();
    const int key = fields.name.number();
    std::set<int> found;
    int record = -1;
    int position = 0;
    const int last = records_in("BCM");
    for (DSFNDC(table, key, beginning, position, record); position <= last; ++position) {
        DSADIX(table, key, JNONE, position, record);
        const std::string name = fields.name.text<16>(record).str();
        if (!name.starts_with(beginning)) break;
        if (StrWildMatch(pattern, name, true)) found.insert(record);
    }
    if (found.empty()) return {};

    // The first of them decides what the user is asked for, so they must come in the order in which they were made.
    // Models of one assembly were made one after the other: search from one of them in both directions.
    std::deque<int> in_order = {*found.begin()};
    int before = in_order.front();
    int after = before;
    while (in_order.size() < found.size()) {
        if (before != -1) DSADAD(table, previous_record, before);
        if (before != -1 && found.contains(before)) in_order.push_front(before);
        if (after != -1) DSADAD(table, next_record, after);
        if (after != -1 && found.contains(after)) in_order.push_back(after);
    }
    return {in_order.begin(), in_order.end()};
}

struct Entries {
    std::vector<Word> names;
    std::vector<Text<1>> kinds;
    std::vector<Text<72>> texts;
};

/// The groups of a type of model, or the parameters in one of them.
Entries entries_of(TextIn type, TextIn field, TextIn kinds) {
    constexpr int all = 41;
    Entries every{std::vector<Word>(all), std::vector<Text<1>>(all), std::vector<Text<72>>(all)};
    int count = 0;
    int status = 0;
    BCMNOM(type, field, all, count, every.names, every.texts, every.kinds, status);
    if (status < 0) MSGSYS("BCMALT");
    Entries entries;
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        if (kinds.view().find(every.kinds[i].at(1)) == std::string_view::npos) continue;
        entries.names.push_back(every.names[i]);
        entries.kinds.push_back(every.kinds[i]);
        entries.texts.push_back(every.texts[i]);
    }
    return entries;
}

Entries headings_of(TextIn type) {
    Entries headings = entries_of(type, "ALL", "GHMS");
    for (std::size_t i = 0; i < headings.names.size(); ++i) {
        std::string title = headings.texts[i].str();
        std::ranges::replace(title, ' ', '-');
        headings.names[i] = title;
        UPCASE(headings.names[i]);
    }
    return headings;
}

Group& group_of(TextIn title) {
    const auto found = std::ranges::find(fields.groups, Word(title), &Group::title);
    if (found == fields.groups.end()) MSGSYS("BCMALT");
    return *found;
}

/// Words that stand for a number, and the reals that one of them carries elsewhere in the array.
struct Choice {
    std::vector<Word> words;
    int first_number = 0;  ///< of the first word
    std::size_t unset = 0; ///< the word of a number that is none of them
    Word with_reals = "-";
    std::size_t reals = 0;      ///< how many
    std::size_t first_real = 0; ///< from 0
};

const Choice& choice_of(TextIn parameter) {
    static const Choice shape{{"ENVELOPE", "FIXED-FIXED", "NONE", "PINNED-PINNED", "USERSPEC"}, 1, 2, "USERSPEC", 3, 2};
    static const Choice combination{{"SCALED", "UNSCALED"}, 1, 1, "SCALED", 2, 5};
    static const Choice end{{"CONTINOUS", "SNIPED"}};
    return parameter == "SHAPE" ? shape : parameter == "COMBINATION" ? combination : end;
}

struct Value {
    float real = 0;
    int integer = 0;
    Word word;
    int count = 0; ///< of the reals that belong to the word
    std::array<float, 3> reals{};
};

/// A parameter of one model.
class Parameter {
public:
    Parameter(int record, TextIn group, TextIn name) : record_(record), group_(group_of(group)), name_(name) {
        const Entries entries = entries_of(fields.type.text<3>(record), group_.field_name, "CIR");
        position_ = static_cast<std::size_t>(std::ranges::find(entries.names, name_) - entries.names.begin());
        values_ = group_.field.reals(record);
        if (position_ < std::min(entries.names.size(), values_.size())) kind_ = entries.kinds[position_].at(1);
    }

    /// Whether models of this type have the parameter.
    bool exists() const { return kind_ != ' '; }

    Value get() const {
        const float stored = values_[position_];
        Value value;
        if (kind_ == 'R') {
            value.real = stored;
            value.count = 1;
        } else if (kind_ == 'I') {
            value.integer = nearest_integer(stored).value_or(0);
        } else {
            const Choice& choice = choice_of(name_);
            const auto number = static_cast<std::size_t>(nearest_integer(stored).value_or(-1) - choice.first_number);
            value.word = choice.words[number < choice.words.size() ? number : choice.unset];
            if (value.word != choice.with_reals) return value;
            value.count = static_cast<int>(choice.reals);
            std::copy_n(values_.begin() + static_cast<std::ptrdiff_t>(choice.first_real), choice.reals,
                        value.reals.begin());
        }
        return value;
    }

    /// False when the value is none that the parameter can have.
    bool put(const Value& value) {
        if (kind_ == 'R') {
            if (group_.title == "PLATE-GEOMETRY" && !(value.real > 0)) return false;
            values_[position_] = value.real;
        } else if (kind_ == 'I') {
            values_[position_] = static_cast<float>(value.integer);
        } else {
            const Choice& choice = choice_of(name_);
            const auto word = std::ranges::find(choice.words, value.word);
            if (word == choice.words.end()) return false;
            values_[position_] = static_cast<float>(word - choice.words.begin() + choice.first_number);
            if (*word == choice.with_reals)
                std::copy_n(value.reals.begin(), choice.reals,
                            values_.begin() + static_cast<std::ptrdiff_t>(choice.first_real));
        }
        group_.field.put(record_, values_);
        return true;
    }

private:
    int record_;
    Group& group_;
    Word name_;
    std::size_t position_ = 0;
    char kind_ = ' ';
    std::vector<float> values_;
};

/// One message of several parts with a blank between them.
void tell(std::initializer_list<TextIn> parts) {
    MSGPUT(*parts.begin());
    for (const TextIn part : std::span(parts.begin(), parts.size()).subspan(1)) MSGAPP(1, part);
    MSGUSE(0);
}

template <std::size_t N>
Text<N> stored_text(TextIn key) {
    Text<N> text;
    int status = 0;
    XSGTXT(key, text, status);
    return text;
}

/// The loads of combinations were computed with the old moment correction. Loads typed by hand were not.
void delete_combined_loads(TextIn model) {
    bool deleted = false;
    int record = -1;
    for (DSADAD(fields.resultcase.table(), next_record, record); record != -1;
         DSADAD(fields.resultcase.table(), next_record, record)) {
        if (fields.basic_cases.integer(record) < 1) continue;
        int load = -1;
        FNDPAR("CML", model, fields.resultcase.text<8>(record), load);
        if (load == -1 || fields.load_updates.integers(load)[0] > 0) continue;
        DEDREC(fields.load_updates.table(), load);
        deleted = true;
    }
    if (deleted) tell({"Capacity Model Load combinations deleted for", model});
}

/// Gives stiffeners or girders of a model another section. What the plates beside them add to the array stays.
/// @param member  1 stiffener, 2 girder
bool change_section(int record, int member, std::span<const float> dimensions) {
    const Text<3> type = fields.type.text<3>(record);
    const bool stiffener = member == 1;
    if (type != "GIR" && type != "OSP" && !(stiffener && (type == "STF" || type == "USP"))) {
        MSGPUT(stiffener ? "STIFFENER section can only be changed for" : "GIRDER section can only be changed for");
        MSGPUT(stiffener ? "Capacity Models of type STF,GIR,USP or OSP." : "Capacity Models of type GIR or OSP");
        MSGUSE(1);
        return false;
    }
    NamedField& field = stiffener ? fields.stiffener : fields.girder;
    std::vector<float> values = field.reals(record);
    std::ranges::copy(dimensions, values.begin());
    field.put(record, values);
    tell({stiffener ? "STIFFENER section data has been changed" : "GIRDER section data has been changed"});
    return true;
}

/// Deletes what was computed for a model before it was changed; false when there are no results at all.
bool delete_results(TextIn model) {
    int status = 0;
    delete_outdated_results(model, "ALL", status);
    return status == 0;
}

/// Puts the value that the dialogue asked for into each model that has the parameter.
bool put_parameter(std::span<const int> models, bool moment) {
    const Word group = stored_text<30>("PHEAD");
    const Word name = stored_text<30>("PNAM");
    Value value;
    int status = 0;
    value.word = stored_text<30>("CVALUE");
    XSGINT("IVALUE", value.integer, status);
    if (!moment)
        XSGREA("RVALUE", value.real, status);
    else if (value.integer > 0)
        XSGRVC("RVECTOR", value.reals, 3, value.count, status);

    bool results_deleted = false;
    for (const int record : models) {
        const Text<16> model = fields.name.text<16>(record);
        Parameter parameter(record, group, name);
        if (!parameter.exists()) continue;
        if (!parameter.put(value)) {
            MSGPUT("Parameter");
            MSGAPP(1, name);
            MSGAPP(1, "was not modified for CM");
            MSGAPP(1, model);
            MSGAPP(0, ". Value not accepted");
            MSGUSE(1);
            continue;
        }
        if (moment) {
            tell({"Moment correction", name, "changed to", value.word, "for", model});
            delete_combined_loads(model);
        } else {
            tell({"Parameter", name, "changed for CM", model});
        }
        if (delete_results(model)) results_deleted = true;
    }
    return results_deleted;
}

/// Gives the models another section, of a stiffener (1) or of a girder (2).
bool put_section(std::span<const int> models, int member) {
    Text<8> name = stored_text<80>("NAME");
    UPCASE(name);
    std::array<int, 3> reference{};
    std::array<float, 14> values{};
    int count = 0;
    int status = 0;
    SECDIM(1, member, name, reference, count, values, status);
    if (status != 0) {
        MSGPUT("Section $$$$$$$$ does not exist or has no web.");
        MSGPUT("Capacity Model was not changed");
        MSGFTX(name);
        MSGUSE(1);
        return false;
    }
    bool results_deleted = false;
    for (const int record : models)
        if (change_section(record, member, std::span(values).first(6)) && delete_results(fields.name.text<16>(record)))
            results_deleted = true;
    return results_deleted;
}

bool put_material(std::span<const int> models) {
    const Text<8> name = stored_text<80>("NAME");
    if (fields.material.find(name) == -1) {
        BCMMAT(models.front(), name); // tells that there is none
        return false;
    }
    bool results_deleted = false;
    for (const int record : models) {
        BCMMAT(record, name);
        if (delete_results(fields.name.text<16>(record))) results_deleted = true;
    }
    return results_deleted;
}

void give_entries(const Entries& entries, std::size_t most, TextIn names, TextIn kinds, TextIn texts) {
    const int n = static_cast<int>(std::min(entries.names.size(), most));
    int count = 0;
    int status = 0;
    XSPTVC(names, entries.names, n, count, status);
    XSPTVC(kinds, entries.kinds, n, count, status);
    if (!texts.blank()) XSPTVC(texts, entries.texts, n, count, status);
}

/// Tells the dialogue the present value of a parameter.
void give_value(int record, bool moment) {
    const Parameter parameter(record, stored_text<30>("PHEAD"), stored_text<30>("PNAM"));
    const Value value = parameter.exists() ? parameter.get() : Value();
    int count = 0;
    int status = 0;
    XSPTXT("CVALUE", value.word, status);
    XSPINT("IVALUE", moment ? value.count : value.integer, status);
    if (!moment)
        XSPREA("RVALUE", value.real, status);
    else if (value.count > 0)
        XSPRVC("RVECTOR", value.reals, 3, count, status);
}

enum ChangeStatus { done = 0, unknown_option = -1, no_model = -2 };

int change(TextIn option, TextIn selection) {
    enum { none, GHEADS, GPNAMS, GPVALS, PPVALS, PGSCT, PSSCT, PMAT, GACM, PACM };
    constexpr std::array<Text<8>, 9> options = {"GHEADS", "GPNAMS", "GPVALS", "PPVALS", "PGSCT",
                                                "PSSCT",  "PMAT",   "GACM",   "PACM"};
    const int chosen = MATALT(option, options, static_cast<int>(options.size()));
    if (chosen <= none) {
        MSGPUT("ERROR: Unknown change option:");
        MSGAPP(1, option);
        MSGUSE(2);
        return unknown_option;
    }
    const std::vector<int> models = models_named(selection);
    if (models.empty()) {
        MSGPUT("The specified Capacity Model,");
        MSGAPP(1, selection);
        MSGAPP(0, ", does not exist.");
        MSGUSE(1);
        return no_model;
    }

    const Text<3> type = fields.type.text<3>(models.front());
    bool results_deleted = false;
    if (chosen == GHEADS)
        give_entries(headings_of(type), 10, "HEADS", "HTYPS", "");
    else if (chosen == GPNAMS)
        give_entries(entries_of(type, group_of(stored_text<30>("PHEAD")).field_name, "CIR"), 20, "PNAMS", "PTYPS",
                     "PTXTS");
    else if (chosen == GPVALS || chosen == GACM)
        give_value(models.front(), chosen == GACM);
    else if (chosen == PPVALS || chosen == PACM)
        results_deleted = put_parameter(models, chosen == PACM);
    else if (chosen == PMAT)
        results_deleted = put_material(models);
    else
        results_deleted = put_section(models, chosen == PSSCT ? 1 : 2);
    if (results_deleted) tell({"Code Check Results deleted for", selection});
    return done;
}

} // namespace

std::vector<int> models_named(TextIn selection) {
    const std::string text = selection.str();
    if (text == "ALL") return models_if([](int) { return true; });
    if (text.empty() || text == "CURRENT")
        return models_if([](int record) { return fields.selected.integer(record) == 1; });
    constexpr const char* types[][2] = {
        {"ALL-GIR", "GIR"}, {"ALL-ST", "STF"}, {"ALL-PL", "PLT"}, {"ALL-OSP", "OSP"}, {"ALL-USP", "USP"}};
    for (const auto& [word, type] : types)
        if (text.starts_with(word)) return models_if([&](int record) { return fields.type.text<3>(record) == type; });

    const std::size_t wildcard = text.find_first_of("*&");
    if (wildcard == std::string::npos) {
        const int record = text.size() <= 16 ? fields.name.find(text) : -1;
        return record == -1 ? std::vector<int>() : std::vector{record};
    }
    if (wildcard > 0) return models_like(text, text.substr(0, wildcard));
    return models_if([&](int record) { return StrWildMatch(text, fields.name.text<16>(record).str(), true); });
}

void CHGBCM() {
    const Text<8> option = stored_text<8>("CHGOPT");
    const Text<16> selection = stored_text<16>("BCMNAM");
    int status = 0;
    XSPINT("ISTAT", change(option, selection), status);
}

} // namespace quav
