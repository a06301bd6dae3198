/*
 * Turns lists of names into short message lines and hands them to MSGPUT. NamedModels collects
 * models by assembly and puts one name in place of a complete assembly; ModelsByTopic keeps one
 * such collection for each topic and joins topics with equal results. Both must have seen all
 * candidates, also those not meant, before their names or lines are asked for. lines_of_names does
 * the wrapping and limits the length.
 */
#include "model/notes.h"

#include "services/output/messages.h"

#include <algorithm>
#include <iterator>

namespace quav {
namespace {

/// "A0 A2 A4 and 17 more".
std::string in_short(const std::vector<std::string>& names) {
    // Six names show four "and 2 more", so the ending never stands for a single name that could
    // have been shown itself. The list must not be empty, as its first name is read at once.
    constexpr std::size_t few = 5;
    const std::size_t shown = names.size() <= few ? names.size() : few - 1;
    std::string text = names.front();
    for (std::size_t i = 1; i < shown; ++i) text += " " + names[i];
    return shown == names.size() ? text : text + " and " + std::to_string(names.size() - shown) + " more";
}

} // namespace

void warn(const Note& note, int severity) {
    // Compares addresses rather than texts, so a later line that repeats the first gets no second
    // "WARNING: ".
    for (const std::string& line : note) MSGPUT(&line == &note.front() ? "WARNING: " + line : line);
    MSGUSE(severity);
}

Note note_about(const std::string& heading, const std::vector<std::string>& lines,
                const std::vector<std::string>& advice) {
    // Advice alone makes no note: without lines the result is empty, whatever the heading says.
    if (lines.empty()) return {};
    Note note{heading};
    note.insert(note.end(), lines.begin(), lines.end());
    note.insert(note.end(), advice.begin(), advice.end());
    return note;
}

std::vector<std::string> lines_of_names(const std::vector<std::string>& names, const std::string& topic,
                                        std::size_t most) {
    constexpr int most_in_line = 8;
    constexpr std::size_t width = 73; // of a screen, behind the indent of messages
    std::vector<std::string> lines;
    if (names.empty()) return lines;
    lines.push_back(topic.empty() ? "  " : "   " + topic + ":");
    int in_line = 0;
    for (std::size_t i = 0; i < names.size(); ++i) {
        const std::string& name = names[i];
        // The 1 is the blank before the name. A name too long for any line still gets one of its
        // own and exceeds the width.
        if (in_line == most_in_line || lines.back().size() + 1 + name.size() > width) {
            // Tested only when another line is needed, so names that exactly fill `most` lines get
            // no ending. The ending comes on top, which makes `most` + 1 lines at the most: 44
            // short names fill five lines with 40, and the sixth says "and 4 more".
            if (lines.size() == most) {
                lines.push_back("   and " + std::to_string(names.size() - i) + " more");
                break;
            }
            lines.emplace_back("  ");
            in_line = 0;
        }
        lines.back() += " " + name;
        ++in_line;
    }
    return lines;
}

// "$$$$ of $$" with 12345 and 7 becomes "12345 of  7": short numbers are padded on the left, long
// ones push the rest of the line back. Counts without a field are dropped.
void put_counts(TextIn line, std::initializer_list<int> counts) {
    std::string text = line.str();
    std::size_t field = 0;
    for (const int count : counts) {
        field = text.find('$', field);
        if (field == std::string::npos) break;
        // The minimum covers a field at the end of the line, where find_first_not_of gives npos.
        const std::size_t width = std::min(text.find_first_not_of('$', field), text.size()) - field;
        std::string number = std::to_string(count);
        if (number.size() < width) number.insert(0, width - number.size(), ' ');
        text.replace(field, width, number);
        field += number.size();
    }
    MSGPUT(text);
}

// The line must contain a "$". All from the first to the last one counts as a single field, and a
// shorter name is filled up with blanks on the right.
void put_name(TextIn line, TextIn name) {
    std::string text = line.str();
    const std::size_t field = text.find('$');
    const std::size_t width = text.rfind('$') + 1 - field;
    std::string shown = name.str();
    shown.resize(std::max(shown.size(), width), ' ');
    MSGPUT(text.replace(field, width, shown));
}

// One call with `meant` false is enough to keep the assembly from being named as a whole, in
// whatever order the calls come.
void NamedModels::look_at(const std::string& model, const std::string& assembly, bool meant) {
    // Stores an index, not a pointer, since the vector may move its elements when it grows.
    const auto [place, fresh] = places_.try_emplace(assembly, assemblies_.size());
    if (fresh) assemblies_.push_back({assembly, {}});
    Assembly& found = assemblies_[place->second];
    if (meant)
        found.meant.push_back(model);
    else
        found.whole = false;
}

std::vector<std::string> NamedModels::names() const {
    std::vector<std::string> names;
    for (const Assembly& assembly : assemblies_) {
        // An assembly with a single model shows the model's name, and models without an assembly
        // name are listed one by one.
        if (assembly.whole && assembly.meant.size() > 1 && !assembly.name.empty())
            names.push_back(assembly.name);
        else
            names.insert(names.end(), assembly.meant.begin(), assembly.meant.end());
    }
    return names;
}

void ModelsByTopic::look_at(const std::string& topic, const std::string& model, const std::string& assembly,
                            bool meant) {
    const auto [place, fresh] = places_.try_emplace(topic, topics_.size());
    if (fresh) topics_.push_back({topic, {}});
    // Models that are not meant are passed on too; without them a partly affected assembly would
    // look whole under this topic.
    topics_[place->second].second.look_at(model, assembly, meant);
}

std::vector<std::string> ModelsByTopic::lines(std::size_t most) const {
    std::vector<std::pair<std::vector<std::string>, std::vector<std::string>>> groups; // topics, models
    for (const auto& [topic, models] : topics_) {
        const std::vector<std::string> names = models.names();
        if (names.empty()) continue;
        // The lists must agree in order as well as in names for topics to share a line. The group
        // keeps the place of its first topic.
        const auto same = std::ranges::find(groups, names, &decltype(groups)::value_type::second);
        if (same != groups.end())
            same->first.push_back(topic);
        else
            groups.push_back({{topic}, names});
    }
    std::vector<std::string> lines;
    for (const auto& [topics, names] : groups) {
        // The test is for at least `most`, as the ending of a group can take the count one beyond
        // it. It also keeps the remainder passed below at 1 or more; lines_of_names already holds
        // one line when it compares, so a limit of 0 would never stop it.
        if (lines.size() >= most) {
            lines.emplace_back("   ...");
            break;
        }
        std::ranges::move(lines_of_names(names, in_short(topics), most - lines.size()), std::back_inserter(lines));
    }
    return lines;
}

} // namespace quav
