#pragma once
#include "command/alternatives.h"
#include "command/help.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/values.h"
#include "platform/testing.h"
#include "services/output/messages.h"
#include "services/system/options.h"
#include "services/system/units.h"

#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace quav::testing {

/// One run of the command language in a folder of its own: the lines typed are in "typed", what the user sees in
/// "screen", the journal is "run.JNL".
class Session {
public:
    explicit Session(const std::string& typed) {
        write_file("typed", typed);
        connect_unit(5, "typed", UnitAccess::read_only, UnitForm::text);
        connect_unit(6, "screen", UnitAccess::unknown, UnitForm::text);
        MESSAG(6, 5, 2);
        ArgParseOne("/NOFORCED-EXIT");
        CMDINI(3, 999999, 5, 6);
        connect_unit(80, "run.JNL", UnitAccess::unknown, UnitForm::text);
        JNLSET(80);
        LOGON();
    }
    /// The user types these lines next.
    void type(const std::string& typed) {
        write_file("typed", typed);
        connect_unit(5, "typed", UnitAccess::read_only, UnitForm::text);
    }
    std::string screen() {
        flush_unit(6);
        return content("screen");
    }
    std::string journal() {
        LOGCOM();
        LOGCLS();
        return content("run.JNL");
    }

private:
    TemporaryFolder folder_;
};

/// Whether a text holds another one; a failed test prints it.
inline ::testing::AssertionResult shows(const std::string& text, const std::string& part) {
    if (text.find(part) != std::string::npos) return ::testing::AssertionSuccess();
    return ::testing::AssertionFailure() << "\"" << part << "\" is not in:\n" << text;
}

/// How often a text holds another one.
inline int count(const std::string& text, const std::string& part) {
    int n = 0;
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) ++n;
    return n;
}

using Answers = std::vector<std::string>;

/// A small program with the prompts of a real one: its answers are what a replayed journal must give again.
inline Answers run_commands() {
    static const Text<20> commands[] = {"CREATE", "DEFINE", "DELETE", "SELECT", "SET", "VIEW", "EXIT"};
    static const Text<20> kinds[] = {"MATERIAL", "SECTION"};
    static const Text<20> which[] = {"ALL", "LAST"};
    Answers answers;
    static int kind;
    static float yield;
    kind = 1;
    yield = 235;
    while (true) {
        LOGON();
        int command = 0;
        NXTCOM(command, "#", commands, 7);
        if (command == -1) break;
        if (TRMNAT()) continue;
        std::string answer = commands[command - 1].str();
        if (answer == "EXIT") break;
        if (answer == "CREATE") {
            NXTALT(kind, kind, "Create", kinds, 2);
            if (TRMNAT()) continue;
            Text<40> name;
            int n = 0;
            NXTNDF();
            NXTTXT(name, n, name, "Name");
            if (TRMNAT()) continue;
            Text<40> note = "no note";
            TXTCAS("INPUT");
            NXTTXT(note, n, note, "Note");
            TXTCAS("UPPER");
            if (TRMNAT()) continue;
            NXTREA(yield, yield, "Yield stress");
            if (TRMNAT()) continue;
            int count = 0;
            NXTINT(count, 4, "Count");
            if (TRMNAT()) continue;
            answer += ":" + kinds[kind - 1].str() + ":" + name.str() + ":" + note.str() + ":" + std::to_string(yield) +
                      ":" + std::to_string(count);
        } else if (answer == "DELETE") {
            int chosen = 0;
            ALTTXT();
            NXTALT(chosen, 1, "Delete", which, 2);
            if (TRMNAT()) continue;
            Text<40> name = chosen > 0 ? which[chosen - 1].str() : "";
            int n = 0;
            if (chosen == 0) ALTGTT(name, n);
            answer += ":" + name.str();
        }
        answers.push_back(answer);
    }
    LOGOFF();
    LOGCOM();
    return answers;
}

} // namespace quav::testing
