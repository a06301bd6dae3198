#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace quav {

enum class OptionKind { toggle = 1, keyword = 2, text = 3, free_text = 4, integer = 5, real = 6 };

/// An option whose value is checked when it is given.
struct KnownOption {
    std::string_view name;
    bool negation; ///< may be typed with "NO" in front
    OptionKind kind;
    std::vector<std::string_view> values = {}; ///< the words of a keyword
};
const std::vector<KnownOption>& known_options();

/// The names an option can be typed by: those of the table, then "NO" with those that can be negated.
struct OptionNames {
    std::vector<std::string> texts;
    std::vector<int> rows;              ///< of the table, for each name
    std::vector<std::string_view> list; ///< the texts, as `StrListResolve` takes them
};
const OptionNames& option_names();

/// Whether some part of the program asks for an option that is not in the table.
bool is_asked_for(std::string_view name);

} // namespace quav
