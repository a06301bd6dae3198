/*
 * Asks for a file's prefix and then its name, offering the caller's values as defaults, and leaves
 * the name alone if the command ends in between.
 */
#include "command/alternatives.h"
#include "command/journal.h"
#include "command/values.h"
#include "shell/dialogues/dialogues.h"

#include <string>

namespace quav {

void ASKFIL(TextIn kind, TextOut prefix, TextOut name) {
    const auto ask = [&kind](TextOut value, const char* what) {
        int length = 0;
        if (TextIn(value) == "DFLOFF") NXTNDF();
        NXTTXT(value, length, value, kind.str() + what);
    };
    ask(prefix, " prefix ");
    if (TRMNAT()) return;
    ask(name, " name ");
}

} // namespace quav
