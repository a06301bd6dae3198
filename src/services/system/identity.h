#pragma once
#include "services/text/text.h"

#include <optional>
#include <string>
#include <string_view>

// What the program knows of itself, its user and the machine. The texts are asked for once and kept for the run.

namespace quav {

/// Installation, processor and operating-system texts (50 characters each); `letter_case` is true for capitals only.
void SYSIDT(TextOut installation, TextOut processor, TextOut operating_system, bool& letter_case);
/// The user's login name.
void USRNAM(TextOut name);
/// The computer's name.
void CMPNAM(TextOut name);
/// The processor's type, "x86_64".
void CPUTXT(TextOut text);
/// The operating system and its version, "Linux 6.1 [112]".
void OSVTXT(TextOut text);
/// The process id.
void SYSPID(int& id);

/// "PUT" stores the program's name (20 characters) unless it is blank; any other mode returns it.
void PRGNAM(TextIn mode, TextByMode name);
/// True in a batch run; the options are looked at once.
bool BATCHM();
/// The user's login name and the batch flag.
void USRMOD(TextOut user_id, bool& batch);

/// Forgets the program's name and everything kept: a test's fresh start.
void forget_identity();

/// Renames a file, replacing an existing one in one step: 0, 1 when there is no old file, -1 failed, -2 a name too
/// long for the system.
void SYSREN(TextIn old_name, TextIn new_name, int& status);

/// The system's message for an error number, at most `n` characters.
void ErrnoText(int number, TextOut text, int n);
std::optional<std::string> CurrentDir();
/// True when the path exists with the access asked for: "r" or "x" read, "w" write.
bool FileAccess(std::string_view path, std::string_view letters);
/// The path up to and including its last separator.
std::optional<std::string> DirOfPath(std::string_view path);
/// A key's value in a profile file; a file name without folder is looked for where the site configuration lies.
std::optional<std::string> IniLookup(std::string_view section, std::string_view key, std::string_view file);
/// The home folder of the program family, and its folder of programs.
std::optional<std::string> HomeFolder();
std::optional<std::string> HomeBinFolder();
/// A companion program: named by the variable MIRTO_name, beside this program, or in the family's home.
std::optional<std::string> FindProgram(bool use_environment, std::string_view name);
/// Starts a program with one argument, without a shell. Flag 0 waits for its end and returns its exit code; otherwise
/// the result is 0, or -1 when it could not be started. Title and `unused` have no effect.
int RunProgram(std::string_view title, std::string_view path, std::string_view argument, int unused, int flag);
int SpawnQuoted(std::string_view path, std::string_view argument, int flag);
/// Starts a command line in the system's shell and returns at once; false when there is no shell.
bool start_shell(std::string_view command);

} // namespace quav
