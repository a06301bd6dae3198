#pragma once
#include "services/text/text.h"

#include <optional>
#include <string>
#include <string_view>
#include <variant>

// Routines that other parts of the program call by a name. A registered routine keeps its signature: a call that
// does not match it is status 1, like a name that is not registered.

namespace quav {

using PlainRoutine = void (*)();
using TextRoutine = void (*)(TextOut);
using TextValueRoutine = void (*)(TextOut, int&);
using TextTwoValuesRoutine = void (*)(TextOut, int&, int&);
/// A version routine: program, subtitle, version, implementation update, a further text, date.
using SixTextsRoutine = void (*)(TextOut, TextOut, TextOut, TextOut, TextOut, TextOut);
using RegisteredRoutine =
    std::variant<std::monostate, PlainRoutine, TextRoutine, TextValueRoutine, TextTwoValuesRoutine, SixTextsRoutine>;

/// Registers a routine, or replaces the one of that name: 0, or 1 for an empty name. Names match in any case.
void CBREG(RegisteredRoutine routine, TextIn name, int& status);
/// Registers a routine under the next free version name: "VERSION_0", "VERSION_1" ...
void CBRVER(RegisteredRoutine routine);
/// The routine of a name, and 0; or none, and 1.
void CBFIND(TextIn name, RegisteredRoutine& routine, int& status);

// Each call leaves its status with CBSTAT: 0 called, 1 not registered or of another signature.
void CBCALL(TextIn name);
void CBCTXT(TextIn name, TextOut text);
void CBCTV1(TextIn name, TextOut text, int& value);
void CBCTV2(TextIn name, TextOut text, int& value1, int& value2);
/// Blanks the six texts when there is no such routine.
void CBCTX6(TextIn name, TextOut t1, TextOut t2, TextOut t3, TextOut t4, TextOut t5, TextOut t6);
/// Mode 1 returns the status of the last call, mode 2 sets it.
void CBSTAT(int mode, int& status);

/// A text of a version routine, by the key's first letter: Program, Subtitle, Version, Implementation update,
/// Remaining text, Date.
void GETVRS(TextIn name, TextIn key, TextOut text);
/// The same as a string without trailing blanks; none when nothing is registered under the name.
std::optional<std::string> CbGetVersionText(std::string_view name, std::string_view key);

/// Runs a command line of the user's through the system's shell and waits for its end.
void SHLCMD(TextIn command);
/// The same; an asynchronous command is not waited for.
void ShellCommand(std::string_view command, bool asynchronous);

} // namespace quav
