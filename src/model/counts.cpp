#include "model/counts.h"

#include "services/output/messages.h"

#include <string>

namespace quav {

void put_counts(TextIn line, std::initializer_list<int> counts) {
    std::string text = line.str();
    std::size_t field = 0;
    for (const int count : counts) {
        field = text.find('$', field);
        if (field == std::string::npos) break;
        const std::size_t width = std::min(text.find_first_not_of('$', field), text.size()) - field;
        std::string number = std::to_string(count);
        if (number.size() < width) number.insert(0, width - number.size(), ' ');
        text.replace(field, width, number);
        field += number.size();
    }
    MSGPUT(text);
}

void NamedCount::add(const std::string& name) {
    constexpr int most_named = 10;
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

void NamedCount::warn(TextIn one, TextIn many, std::initializer_list<TextIn> lines) const {
    if (count_ == 0) return;
    MSGPUT("WARNING: " + std::to_string(count_) + " " + (count_ == 1 ? one : many).str());
    for (const TextIn line : lines) MSGPUT(line);
    put_names();
    MSGUSE(1);
}

} // namespace quav
