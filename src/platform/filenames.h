#pragma once
#include <string>
#include <string_view>

namespace quav {

/// The name under which the system knows a file that the program spells `name`. Every name that is opened, renamed
/// or looked for goes through here. Trailing blanks are dropped and `\` stands for `/`. Part by part the exact
/// spelling counts first, else the only existing name that differs just in the case of A to Z (typed names arrive in
/// capitals), else the part as spelled. Nothing is cut.
std::string real_name(std::string_view name);

/// A name ending in "XXXXXX" in the folder for temporary files, TMPDIR or else /tmp, of which `mkstemp` and `mkdtemp`
/// make one that nobody can guess.
std::string scratch_template();
/// Creates a file there that has no name and goes when it is closed: its descriptor, or -1 with `errno`.
int open_scratch_file();

/// Where a configuration or profile file of this name lies: in `$XDG_CONFIG_HOME` (else `~/.config`), else in `/etc`;
/// empty when there is none.
std::string configuration_file(std::string_view name);

} // namespace quav
