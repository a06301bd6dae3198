/*
 * Translates between the arrays of a capacity model and the named groups and values that its user
 * sees. Group names are derived from the array titles and found again by deriving them once more.
 * A parameter reads its model once: get answers from that copy, while put tries the value on a
 * second copy, which it writes and keeps only when the value is accepted. Both need exists() to be
 * true.
 */
#include "capacity/assemblies/parameters.h"

#include "services/math/integers.h"
#include "services/output/fatal.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <limits>
#include <string>

namespace quav {
namespace {

/// "PLATE-GEOMETRY".
Text<30> group_name(const ModelArray& array) {
    std::string title = array.title;
    std::ranges::replace(title, ' ', '-');
    Text<30> name = title;
    UPCASE(name);
    return name;
}

ModelValues values_of(ModelType type, TextIn group) {
    // Compares with the same derived name that groups_of hands out. MSGSYS must not return, as no
    // result follows it.
    for (const ModelArray& array : model_arrays())
        if (group == group_name(array)) return array.listed(type);
    MSGSYS("BCMALT");
}

/// Whether the plates of a model are thinner than all its other lengths.
bool plates_are_thin(const CapacityModel& m) {
    float thickest = 0;
    float shortest = std::numeric_limits<float>::max();
    for (const float t : {m.thickness, m.thickness_before, m.thickness_after}) thickest = std::max(thickest, t);
    for (const float l : {m.length, m.width, m.spacing_before, m.spacing_after, m.stiffener_spacing, m.girder_spacing})
        if (l != 0) shortest = std::min(shortest, l); // 0 is none that the type has
    // With a thickest plate of 20 and lengths 0, 800 and 3000, 20 is compared with 800. Without
    // any length the plates count as thin.
    return thickest < shortest;
}

} // namespace

ParameterList groups_of(TextIn type) {
    ParameterList groups;
    for (const ModelArray& array : model_arrays()) {
        if (array.listed(model_type(type)).empty()) continue;
        groups.names.push_back(group_name(array));
        groups.kinds.push_back(array.kind);
        groups.texts.push_back(array.title);
    }
    return groups;
}

ParameterList parameters_of(TextIn type, TextIn group) {
    ParameterList parameters;
    for (const ModelValue& value : values_of(model_type(type), group)) {
        parameters.names.push_back(value.name);
        parameters.kinds.push_back(value.kind());
        parameters.texts.push_back(value.text);
    }
    return parameters;
}

ModelParameter::ModelParameter(int record, TextIn group, TextIn name)
    : model_(CapacityModel::read(record)), length_(group == "PLATE-GEOMETRY") {
    for (const ModelValue& value : values_of(model_.type, group))
        if (name == value.name) value_ = &value;
}

ParameterValue ModelParameter::get() const {
    const float held = value_->place.get(model_);
    ParameterValue value;
    if (!value_->words.empty()) {
        const CodedWord* word = value_->word(held);
        // A code that matches no word reads as the usual word, and the factors are then those of
        // that word.
        value.word = (word == nullptr ? value_->usual_word() : *word).typed;
        for (const ModelValue* factor : factors_with(value.word))
            value.reals[static_cast<std::size_t>(value.count++)] = factor->place.get(model_);
    } else if (value_->place.whole) {
        value.integer = nearest_integer(held).value_or(0);
    } else {
        value.real = held;
        value.count = 1;
    }
    return value;
}

bool ModelParameter::put(const ParameterValue& value) {
    CapacityModel changed = model_;
    if (!value_->words.empty()) {
        const auto word =
            std::ranges::find_if(value_->words, [&](const CodedWord& each) { return value.word == each.typed; });
        if (word == value_->words.end()) return false;
        value_->place.put(changed, static_cast<float>(word->code));
        std::size_t next = 0;
        // The reals are taken in the order of factors_with, the one in which get fills them.
        for (const ModelValue* factor : factors_with(value.word)) factor->place.put(changed, value.reals[next++]);
    } else if (value_->place.whole) {
        value_->place.put(changed, static_cast<float>(value.integer));
    } else {
        value_->place.put(changed, value.real);
        // The negated comparison refuses NaN too. A thickness of 900 beside a shortest length of
        // 800 is refused only if the plates were thin before, so a model already out of proportion
        // can still be changed.
        if (length_ && (!(value.real > 0) || (plates_are_thin(model_) && !plates_are_thin(changed)))) return false;
    }
    changed.write();
    model_ = changed;
    return true;
}

} // namespace quav
