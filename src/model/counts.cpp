/*
 * Turns findings about models into lines of text and sends them as messages. A Note travels as a
 * plain vector of lines: the first is its heading, lines that begin with two blanks carry names,
 * the rest is advice, and an empty note means silence. The collecting classes are fed model by
 * model and asked for their lines at the end. These lines keep an indent, by which the shortening
 * functions later recognise and drop them.
 */
#include "model/counts.h"

#include "services/output/messages.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <string>
#include <utility>

namespace quav {
namespace {

bool has_names(const std::string& line) {
    return line.starts_with("  ");
}

// Needs a note with at least one line. The colon would announce lines that are left out, so "Loads
// are missing:" becomes "Loads are missing.".
std::string heading_alone(const Note& note) {
    std::string heading = note.front();
    if (heading.ends_with(':')) heading.back() = '.';
    return heading;
}

} // namespace

void warn(const Note& note, int severity) {
    constexpr std::size_t lines_in_message = 24;
    for (std::size_t i = 0; i < note.size(); ++i) {
        MSGPUT(i == 0 ? "WARNING: " + note[i] : note[i]);
        // A message goes out when it is full or the note ends: 61 lines make messages of 24, 24
        // and 13, and 48 lines make two with no empty third. An empty note never enters the loop
        // and sends nothing.
        if ((i + 1) % lines_in_message != 0 && i + 1 != note.size()) continue;
        MSGUSE(severity);
        severity = 0; // what follows belongs to the same warning
    }
}

void warn_of_each(const std::vector<Note>& notes, TextIn where) {
    constexpr std::size_t few_lines = 12;
    for (const Note& note : notes) {
        if (where.blank() || note.size() <= few_lines) {
            warn(note);
            continue;
        }
        Note in_short = {heading_alone(note)};
        // More than twelve lines are certain here, so there is a heading to skip. Advice stays
        // because it is not indented.
        std::ranges::copy_if(note.begin() + 1, note.end(), std::back_inserter(in_short), std::not_fn(has_names));
        in_short.push_back(where.str());
        warn(in_short);
    }
}

void warn_in_short(const std::vector<Note>& notes, TextIn where) {
    Note told;
    bool any_names = false;
    for (const Note& note : notes) {
        // An empty note lands in the other branch and adds nothing, so heading_alone has a line to
        // work on. Here the advice of a note goes with its names, unlike in warn_of_each.
        if (std::ranges::any_of(note, has_names)) {
            any_names = true;
            told.push_back(heading_alone(note));
        } else {
            told.insert(told.end(), note.begin(), note.end());
        }
    }
    if (any_names) told.push_back(where.str());
    warn(told);
}

void inform(const Note& note) {
    for (const std::string& line : note) tell(0, line);
}

Note note_about(const std::string& heading, const std::vector<std::string>& lines,
                const std::vector<std::string>& advice) {
    if (lines.empty()) return {};
    Note note{heading};
    note.insert(note.end(), lines.begin(), lines.end());
    note.insert(note.end(), advice.begin(), advice.end());
    return note;
}

std::string counted(int count, TextIn one, TextIn many) {
    return std::to_string(count) + " " + (count == 1 ? one : many).str();
}

std::vector<std::string> lines_of_names(const std::vector<std::string>& names, const std::string& topic,
                                        std::size_t most) {
    constexpr int most_in_line = 8;
    constexpr std::size_t width = 73; // of a screen, behind the indent of messages
    std::vector<std::string> lines;
    if (names.empty()) return lines;
    // Each name brings its own blank, so two blanks are enough where no topic stands, and names
    // end up indented by three.
    lines.push_back(topic.empty() ? "  " : "   " + topic + ":");
    int in_line = 0;
    for (std::size_t i = 0; i < names.size(); ++i) {
        const std::string& name = names[i];
        if (in_line == most_in_line || lines.back().size() + 1 + name.size() > width) {
            // The name at i is the first one left out: of 20 names, eight in a line and most = 2,
            // i is 16 and 4 are left.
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

void put_counts(TextIn line, std::initializer_list<int> counts) {
    std::string text = line.str();
    std::size_t field = 0;
    for (const int count : counts) {
        field = text.find('$', field);
        if (field == std::string::npos) break;
        const std::size_t width = std::min(text.find_first_not_of('$', field), text.size()) - field;
        std::string number = std::to_string(count);
        // Aligns to the right: 12 in "$$$$" becomes two blanks and 12, while 12345 replaces the
        // four signs and shifts the rest by one.
        if (number.size() < width) number.insert(0, width - number.size(), ' ');
        text.replace(field, width, number);
        // Going on behind the number keeps the position right when the text has grown. Fields
        // without a count keep their signs; counts without a field are dropped.
        field += number.size();
    }
    MSGPUT(text);
}

void NamedCount::add(const std::string& name) {
    constexpr int most_named = 10;
    // Counting goes on after the tenth name, and lines() sees from the difference that names were
    // left out. A name added twice counts twice.
    if (++count_ <= most_named) names_.push_back(name);
}

std::vector<std::string> NamedCount::lines() const {
    std::vector<std::string> lines;
    for (const std::string& name : names_) lines.push_back("   " + name);
    if (count_ > static_cast<int>(names_.size())) lines.emplace_back("   ...");
    return lines;
}

void NamedCount::put_names() const {
    for (const std::string& line : lines()) MSGPUT(line);
}

Note NamedCount::note(TextIn one, TextIn many, std::initializer_list<TextIn> lines) const {
    if (count_ == 0) return {};
    Note note{counted(count_, one, many)};
    for (const TextIn line : lines) note.push_back(line.str());
    const std::vector<std::string> names = this->lines();
    note.insert(note.end(), names.begin(), names.end());
    return note;
}

void NamedCount::warn(TextIn one, TextIn many, std::initializer_list<TextIn> lines) const {
    quav::warn(note(one, many, lines));
}

void NamedModels::look_at(const std::string& model, const std::string& assembly, bool meant) {
    // The map holds positions, not pointers, because assemblies_ may move its elements when it
    // grows. size() is the position that the push_back below gives a new assembly, so both steps
    // belong together.
    const auto [place, fresh] = places_.try_emplace(assembly, assemblies_.size());
    if (fresh) assemblies_.push_back({assembly, {}});
    Assembly& found = assemblies_[place->second];
    // One model that is not meant spoils the assembly for good, also for models that come later.
    // Without such calls names() would take a part for the whole.
    if (!meant) {
        found.whole = false;
        return;
    }
    found.meant.push_back(model);
    ++count_;
}

std::vector<std::string> NamedModels::names() const {
    std::vector<std::string> names;
    for (const Assembly& assembly : assemblies_) {
        // A single model is named itself, and models with an empty assembly name have nothing that
        // could stand for them.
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
    if (fresh) topics_.push_back({topic, {}, {}});
    Topic& found = topics_[place->second];
    // NamedModels does not look for duplicates itself. What the first call says about meant
    // stands, even when a later one for the same model differs.
    if (found.seen.insert(model).second) found.models.look_at(model, assembly, meant);
}

std::vector<std::string> ModelsByTopic::lines(std::size_t most) const {
    std::vector<std::pair<std::vector<std::string>, std::vector<std::string>>> groups; // topics, models
    for (const auto& [topic, models, seen] : topics_) {
        const std::vector<std::string> names = models.names();
        if (names.empty()) continue;
        const auto same = std::ranges::find(groups, names, &decltype(groups)::value_type::second);
        if (same != groups.end())
            same->first.push_back(topic);
        else
            groups.push_back({{topic}, names});
    }
    std::vector<std::string> lines;
    for (auto& [topics, names] : groups) {
        std::vector<std::string> before = lines_of_names(topics);
        // A group has at least one topic, so there is a last line. Less its three blanks it
        // becomes the topic of the names, which then follow on the same line.
        const std::string last = before.back().substr(3);
        before.pop_back();
        std::ranges::move(before, std::back_inserter(lines));
        std::ranges::move(lines_of_names(names, last, most), std::back_inserter(lines));
    }
    // Exactly most + 1 lines stay, since putting dots in place of one line would save nothing. The
    // first test keeps most + 1 from wrapping round to 0.
    if (most != any_number_of_lines && lines.size() > most + 1) {
        lines.resize(most);
        lines.emplace_back("   ...");
    }
    return lines;
}

int ModelsByTopic::count() const {
    int count = 0;
    for (const Topic& topic : topics_) count += topic.models.count();
    return count;
}

std::vector<std::string> ModelsByTopic::lines_of_pairs() const {
    std::vector<std::string> lines;
    for (const Topic& topic : topics_)
        for (const std::string& name : topic.models.names()) lines.push_back("   " + name + " under " + topic.name);
    constexpr std::size_t few = 10;
    return lines.size() <= few ? lines : this->lines();
}

} // namespace quav
