#pragma once
#include "services/text/text.h"

#include <cstddef>
#include <initializer_list>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace quav {

/// A message that names something: its lines, or nothing when all is well.
using Note = std::vector<std::string>;
/// Tells a note as a warning.
void warn(const Note& note, int severity = 1);
/// A heading and what it is about; empty when there is nothing.
Note note_about(const std::string& heading, const std::vector<std::string>& lines,
                const std::vector<std::string>& advice = {});

/// A ship has hundreds of assemblies. Who mends the first ones is told of the others.
constexpr std::size_t most_lines_of_names = 5;
/// Names as lines of a message, eight in a line when there is room for them. One more tells how many are left.
/// @param topic  stands before the first: "   TANK: A0 A2"
std::vector<std::string> lines_of_names(const std::vector<std::string>& names, const std::string& topic = "",
                                        std::size_t most = most_lines_of_names);

/// Starts a message line and fills its first "$" fields with numbers. Unlike MSGFIN it makes a field longer that is too
/// short for its number: a large ship has more than 9999 capacity models.
void put_counts(TextIn line, std::initializer_list<int> counts);
/// Starts a message line and fills its "$" field with a name that was typed, also when that is longer.
void put_name(TextIn line, TextIn name);

/// Names capacity models in few words: where a message means all of an assembly that it could mean, the assembly's name
/// stands for them.
class NamedModels {
public:
    /// To be called for each model that the message could mean, once.
    void look_at(const std::string& model, const std::string& assembly, bool meant);
    /// In the order in which their assemblies came.
    std::vector<std::string> names() const;

private:
    struct Assembly {
        std::string name;
        std::vector<std::string> meant;
        bool whole = true;
    };
    std::vector<Assembly> assemblies_;
    std::map<std::string, std::size_t> places_;
};

/// Capacity models by what they have in common, such as a resultcase.
class ModelsByTopic {
public:
    /// To be called for each model that the topic could hold for, once.
    void look_at(const std::string& topic, const std::string& model, const std::string& assembly, bool meant);
    /// "TANK: A0 A2 A8", as `lines_of_names`. What holds for the same models shares a line.
    std::vector<std::string> lines(std::size_t most = most_lines_of_names) const;

private:
    std::vector<std::pair<std::string, NamedModels>> topics_;
    std::map<std::string, std::size_t> places_;
};

} // namespace quav
