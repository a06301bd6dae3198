#pragma once
#include "services/text/text.h"

#include <cstddef>
#include <initializer_list>
#include <limits>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace quav {

/// What somebody found and the user must know: lines, the first of which can stand alone. Empty when all is well. Who
/// finds it tells nothing: a report prints it below its table, a command tells it as a warning.
using Note = std::vector<std::string>;
/// Tells a note as a warning, in several messages when one has no room for all its lines.
void warn(const Note& note, int severity = 1);
/// @param where  says where the names of long notes are, which are told without them
void warn_of_each(const std::vector<Note>& notes, TextIn where = {});
/// Tells notes in one message, of those that name something the first lines alone.
/// @param where  says where the names are
void warn_in_short(const std::vector<Note>& notes, TextIn where);
/// Tells a note as information.
void inform(const Note& note);

/// A heading and what it is about; empty when there is nothing.
Note note_about(const std::string& heading, const std::vector<std::string>& lines,
                const std::vector<std::string>& advice = {});
/// "1 load is" or "2 loads are".
std::string counted(int count, TextIn one, TextIn many);

constexpr std::size_t any_number_of_lines = std::numeric_limits<std::size_t>::max();
/// Names as lines of a message, eight in a line when there is room for them.
/// @param topic  stands before the first: "   TANK: A0 A2"
/// @param most   lines; one more tells how many names are left
std::vector<std::string> lines_of_names(const std::vector<std::string>& names, const std::string& topic = "",
                                        std::size_t most = any_number_of_lines);

/// Starts a message line and fills its first "$" fields with numbers. Unlike MSGFIN it makes a field longer that is too
/// short for its number: a large ship has more than 9999 capacity models.
void put_counts(TextIn line, std::initializer_list<int> counts);

/// What a message counts, with the names of the first ten.
class NamedCount {
public:
    void add(const std::string& name);
    int count() const { return count_; }
    /// A line for each of the names.
    std::vector<std::string> lines() const;
    /// Adds them to the message.
    void put_names() const;
    /// Tells of them, when there are any: "2 " with `one` or `many`, further lines, and the names.
    Note note(TextIn one, TextIn many, std::initializer_list<TextIn> lines = {}) const;
    void warn(TextIn one, TextIn many, std::initializer_list<TextIn> lines = {}) const;

private:
    int count_ = 0;
    std::vector<std::string> names_;
};

/// Names capacity models in few words: where a message means all of an assembly that it could mean, the assembly's name
/// stands for them.
class NamedModels {
public:
    /// To be called for each model that the message could mean, once.
    void look_at(const std::string& model, const std::string& assembly, bool meant);
    /// How many models are meant.
    int count() const { return count_; }
    /// In the order in which their assemblies came.
    std::vector<std::string> names() const;

private:
    struct Assembly {
        std::string name;
        std::vector<std::string> meant;
        bool whole = true;
    };
    int count_ = 0;
    std::vector<Assembly> assemblies_;
    std::map<std::string, std::size_t> places_;
};

/// Capacity models by what they have in common, such as a resultcase.
class ModelsByTopic {
public:
    /// To be called for each model that the topic could hold for; only the first time counts.
    void look_at(const std::string& topic, const std::string& model, const std::string& assembly, bool meant);
    /// For how many models the topics hold, each counted with each topic.
    int count() const;
    /// "TANK: A0 A2 A8". What holds for the same models shares a line.
    /// @param most  lines; one more tells that there are others
    std::vector<std::string> lines(std::size_t most = any_number_of_lines) const;
    /// "A0 under TANK", a line for each while they are few; many stand as above.
    std::vector<std::string> lines_of_pairs() const;

private:
    struct Topic {
        std::string name;
        NamedModels models;
        std::set<std::string> seen;
    };
    std::vector<Topic> topics_;
    std::map<std::string, std::size_t> places_;
};

} // namespace quav
