#include "command/alternatives.h"
#include "command/journal.h"
#include "command/values.h"
#include "services/output/messages.h"
#include "shell/dialogues/dialogues.h"

namespace quav {

void NAMCHK(TextIn name, int& status) {
    static const Text<20> reserved[] = {"ALL", "ASSEMBLY"};
    status = -1;
    if (name.blank()) {
        MSGPUT("Zero length <NAME> specified.");
        MSGUSE(1);
    } else if (MATALT(name, reserved, 2) > 0) {
        MSGPUT("Illegal or ambiguous <NAME> specification.");
        MSGPUT("NAME must not be one of:");
        MSGUSE(1);
        for (const Text<20>& word : reserved) {
            MSGPUT("      " + word.str());
            MSGUSE(0);
        }
    } else {
        status = 0;
        return;
    }
    MSGPUT("Please re-specify <NAME>.");
    MSGUSE(0);
}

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
