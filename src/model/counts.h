#pragma once
#include "services/text/text.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace quav {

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
    /// Warns of them, when there are any: "WARNING: 2 " with `one` or `many`, further lines, and the names.
    void warn(TextIn one, TextIn many, std::initializer_list<TextIn> lines = {}) const;

private:
    int count_ = 0;
    std::vector<std::string> names_;
};

} // namespace quav
