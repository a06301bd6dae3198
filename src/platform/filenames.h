#pragma once
#include <string>
#include <string_view>

namespace quav {

/// The name under which the system knows a file that the program spells `name`. Every name that is opened, renamed
/// or looked for goes through here. Trailing blanks are dropped and `\` stands for `/`. Part by part the exact
/// spelling counts first, else the only existing name that differs just in the case of A to Z (typed names arrive in
/// capitals), else the part as spelled. Nothing is cut.
std::string real_name(std::string_view name);

} // namespace quav
