#include "capacity/assemblies/parameters.h"

#include "model/capacitymodel.h"
#include "model/tables/nomenclature.h"
#include "services/math/integers.h"
#include "services/output/fatal.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <limits>
#include <string>
#include <utility>

namespace quav {
namespace {

using Word = Text<30>;

const char* array_of(TextIn group) {
    constexpr const char* arrays[][2] = {
        {"MATERIAL", "BCM.MAT"},          {"PLATE-GEOMETRY", "BCM.PAN"},       {"PLATE-PARAMETERS", "BCM.PDA"},
        {"GIRDER-PARAMETERS", "BCM.GDA"}, {"STIFFENER-PARAMETERS", "BCM.SDA"}, {"MOMENT-CORRECTION", "BCM.ACM"},
    };
    for (const auto& [title, array] : arrays)
        if (group == title) return array;
    MSGSYS("BCMALT");
}

/// The entries of these kinds in one array, or in all.
ParameterList entries_of(TextIn type, TextIn array, std::string_view kinds) {
    constexpr int most = 41;
    ParameterList every{std::vector<Word>(most), std::vector<Text<1>>(most), std::vector<Text<72>>(most)};
    int count = 0;
    int status = 0;
    BCMNOM(type, array, most, count, every.names, every.texts, every.kinds, status);
    if (status < 0) MSGSYS("BCMALT");
    ParameterList entries;
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        if (kinds.find(every.kinds[i].at(1)) == std::string_view::npos) continue;
        entries.names.push_back(every.names[i]);
        entries.kinds.push_back(every.kinds[i]);
        entries.texts.push_back(every.texts[i]);
    }
    return entries;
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

/// Whether the plates of a model are thinner than all its other lengths.
bool plates_are_thin(const CapacityModel& m) {
    float thickest = 0;
    float shortest = std::numeric_limits<float>::max();
    for (const float t : {m.thickness, m.thickness_before, m.thickness_after}) thickest = std::max(thickest, t);
    for (const float l : {m.length, m.width, m.spacing_before, m.spacing_after, m.stiffener_spacing, m.girder_spacing})
        if (l != 0) shortest = std::min(shortest, l); // 0 is none that the type has
    return thickest < shortest;
}

} // namespace

ParameterList groups_of(TextIn type) {
    ParameterList groups = entries_of(type, "ALL", "GHMS");
    for (std::size_t i = 0; i < groups.names.size(); ++i) {
        std::string title = groups.texts[i].str();
        std::ranges::replace(title, ' ', '-');
        groups.names[i] = title;
        UPCASE(groups.names[i]);
    }
    return groups;
}

ParameterList parameters_of(TextIn type, TextIn group) {
    return entries_of(type, array_of(group), "CIR");
}

ModelParameter::ModelParameter(int record, TextIn group, TextIn name)
    : record_(record), name_(name), array_(array_of(group)), length_(group == "PLATE-GEOMETRY") {
    const ParameterList list = parameters_of(name_of(type_of_model(record)), group);
    position_ = static_cast<std::size_t>(std::ranges::find(list.names, name_) - list.names.begin());
    values_ = array_.reals(record);
    if (position_ < std::min(list.names.size(), values_.size())) kind_ = list.kinds[position_].at(1);
}

ParameterValue ModelParameter::get() const {
    const float stored = values_[position_];
    ParameterValue value;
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

bool ModelParameter::put(const ParameterValue& value) {
    if (kind_ == 'R') {
        if (length_ && !(value.real > 0)) return false;
        const bool were_thin = plates_are_thin(CapacityModel::read(record_));
        const float former = std::exchange(values_[position_], value.real);
        array_.put(record_, values_);
        if (length_ && were_thin && !plates_are_thin(CapacityModel::read(record_))) {
            values_[position_] = former;
            array_.put(record_, values_);
            return false;
        }
        return true;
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
    array_.put(record_, values_);
    return true;
}

} // namespace quav
