/*
 * Checks names for new objects and asks for file names. NAMCHK reports a refusal on the screen and
 * leaves the repeated question to its caller.
 */
#include "command/alternatives.h"
#include "command/journal.h"
#include "command/values.h"
#include "services/output/messages.h"
#include "shell/dialogues/dialogues.h"

namespace quav {

void NAMCHK(TextIn name, int& status) {
    static const Text<20> reserved[] = {"ALL", "ASSEMBLY"};
    // Refusal is assumed; only the last branch sets 0, and it returns before the request to
    // specify again.
    status = -1;
    if (name.blank()) {
        tell(1, "Zero length <NAME> specified.");
    } else if (MATALT(name, reserved, 2) > 0) {
        tell_lines(1, {"Illegal or ambiguous <NAME> specification.", "NAME must not be one of:"});
        for (const Text<20>& word : reserved) {
            tell(0, "      " + word.str());
        }
    } else {
        status = 0;
        return;
    }
    tell(0, "Please re-specify <NAME>.");
}

void ASKFIL(TextIn kind, TextOut prefix, TextOut name) {
    const auto ask = [&kind](TextOut value, const char* what) {
        int length = 0;
        // Must come before NXTTXT, or DFLOFF itself would be offered as the default.
        if (TextIn(value) == "DFLOFF") NXTNDF();
        NXTTXT(value, length, value, kind.str() + what);
    };
    ask(prefix, " prefix ");
    if (TRMNAT()) return;
    ask(name, " name ");
}

} // namespace quav
