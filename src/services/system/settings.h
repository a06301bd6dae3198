#pragma once
#include "services/text/text.h"

#include <string>

// Two small stores of texts: the run's settings, and the site configuration, read-only lines "KEY word word ..." from
// the file mirto.cfg. A line that begins with a blank continues the one above it.

namespace quav {

/// Stores ("PUT") or returns ("GET") a setting of the run; a name never stored reads as blank. At most 100 names.
void SETTNG(TextIn mode, TextIn name, TextByMode value);

/// Reads the site configuration from `$XDG_CONFIG_HOME` (else `~/.config`), else `/etc`; no file, no lines.
void load_site_configuration();
/// Looks a key up: "GET" returns its words, "GET-TAIL" the value behind "KEY:", "IDENTS" the first words of all lines
/// that begin with the key. A line of the result that stays empty becomes ",".
void SITCFG(TextIn mode, TextIn key, TextsOut lines, int max_lines, int& count);
/// The words of a key with a blank between them; empty when the site does not configure it.
std::string site_text(TextIn key);

/// Mode "GET": the word that follows the first `n` words of a list; blank when there is none. A leading blank counts
/// as the end of an empty first word.
void WRDLST(TextIn mode, TextIn list, int n, TextOut word);
/// True when the site wants banners and identifications in capitals.
bool LETCAS();
/// The size that the site configures for a named work buffer of this program on this computer; 0 when none.
void MEMSIZ(TextIn buffer_name, int& size);

/// Empties both stores: a test's fresh start.
void forget_settings();

/// The value of an environment variable; blank when it is not set.
void ENVVAL(TextIn name, TextOut value);

} // namespace quav
