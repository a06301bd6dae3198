#pragma once
#include "model/capacitymodel.h"
#include "model/tables/places.h"

// The values of a capacity model: where its record keeps each of them, and how engineers know it. All who read, write,
// ask for, change or print them walk these rows.

namespace quav {

/// A word for a number that the database keeps.
struct CodedWord {
    int code;
    const char* typed; ///< by the user
    const char* shown; ///< in reports
    bool usual;        ///< also holds for a value that was never set

    template <typename Code>
    constexpr CodedWord(Code code_, const char* typed_, const char* shown_, bool usual_ = false)
        : code(static_cast<int>(code_)), typed(typed_), shown(shown_), usual(usual_) {}
};
using CodedWords = std::span<const CodedWord>;

struct ModelValue {
    ArrayPlace<CapacityModel> place;
    const char* name;
    const char* text;      ///< explains the name; of a factor, asks for it
    CodedWords words = {}; ///< when the value is a code
    const char* with = ""; ///< of a factor: the typed word that it belongs to
    float offered = 0;     ///< of a factor: when the model has none

    /// R real, I integer, C code.
    const char* kind() const { return !words.empty() ? "C" : place.whole ? "I" : "R"; }
    /// The word for what a model has; nullptr when there is none.
    const CodedWord* word(float value) const;
    const CodedWord& usual_word() const;
};
using ModelValues = std::span<const ModelValue>;

/// An array of the model's record.
struct ModelArray {
    /// The values in their order. Lists for the user end before those that he does not choose by their names.
    struct Layout {
        ModelValues values;
        std::size_t listed;
        template <std::size_t N>
        constexpr Layout(const ModelValue (&values_)[N], std::size_t listed_ = N) : values(values_), listed(listed_) {}
        constexpr Layout() : listed(0) {}
    };
    const char* field;
    const char* title;
    const char* kind; ///< M material, S stiffener section, G girder section, H other
    std::array<Layout, model_types.size()> of_type;

    /// Empty when models of the type do not have the array.
    ModelValues values(ModelType type) const;
    ModelValues listed(ModelType type) const;
    /// Places in the record, as many as the type with most values needs.
    std::size_t length() const;
};
std::span<const ModelArray> model_arrays();

/// No type lists more values under a field.
inline constexpr std::size_t most_model_values = 10;
/// What models of a type list under a field such as "BCM.SDA".
ModelValues listed_values(ModelType type, TextIn field);
/// A value by its name; nullptr when no type has it.
const ModelValue* model_value(TextIn name);
/// The factors that the user gives together with a word.
std::vector<const ModelValue*> factors_with(TextIn typed_word);

} // namespace quav
