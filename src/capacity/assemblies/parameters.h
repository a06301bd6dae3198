#pragma once
#include "model/modelvalues.h"
#include "services/text/text.h"

#include <array>
#include <vector>

// The parameters of a capacity model as its user sees them: groups of named values. A group is an array of the
// database.

namespace quav {

struct ParameterList {
    std::vector<Text<30>> names;
    std::vector<Text<1>> kinds; ///< R real, I integer, C word; of a group M material, S and G sections, H other
    std::vector<Text<72>> texts;
};

/// The groups that models of a type ("PLT", "STF", ...) have.
ParameterList groups_of(TextIn type);
/// The parameters of a group such as "PLATE-GEOMETRY"; an unknown one stops the run.
ParameterList parameters_of(TextIn type, TextIn group);

struct ParameterValue {
    float real = 0;
    int integer = 0;
    Text<30> word;
    int count = 0; ///< of the reals that belong to the word
    std::array<float, 3> reals{};

    bool operator==(const ParameterValue&) const = default;
};

/// A parameter of one model.
class ModelParameter {
public:
    ModelParameter(int record, TextIn group, TextIn name);

    /// Whether models of this type have the parameter.
    bool exists() const { return value_ != nullptr; }
    ParameterValue get() const;
    const CapacityModel& model() const { return model_; }
    /// False when the value is none that the parameter can have.
    bool put(const ParameterValue& value);

private:
    CapacityModel model_;
    const ModelValue* value_ = nullptr;
    bool length_; ///< a length or thickness
};

} // namespace quav
