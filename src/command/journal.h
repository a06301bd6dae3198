#pragma once
#include "services/text/text.h"

#include <optional>
#include <string>

// The journal, command files and the end of a command.

namespace quav {

/// The journal is open on the unit; nothing is written before `LOGON`.
void JNLSET(int unit);
void LOGON();
void LOGOFF();
/// Switches logging off for the present command, which a replay must leave out. What the journal holds of it already is
/// ended there.
void leave_out_of_journal();
/// Forgets the journal.
void LOGCLS();
/// Gives the journal what was accepted so far, or drops it while logging is off.
void LOGCOM();
/// Ends the journal's lines of a command and writes them. A run that breaks off leaves only whole commands in the
/// journal, as it does in the database.
void log_whole_command();
/// Tells that the journal could not be written, and forgets it.
void give_up_journal(int iostat);

struct StartFile {
    std::string name;
    bool for_keyboard; ///< it stands for the keyboard for the whole run
};
/// The file that the options name. INPUT comes before COMMAND-FILE, but is not looked at alone. The suffix is added to
/// the name of a command file without it.
std::optional<StartFile> start_file(TextIn suffix);
/// Opens that file.
void CMFOPN(int unit, TextIn suffix);
/// The name with the suffix behind it, unless it ends so already.
std::string command_file_name(TextIn name, TextIn suffix);
/// The next n main commands come from the unit.
void CMFSTA(int unit, int n);
/// Lines come from the keyboard again.
void CMFEND();
/// True when no command file is being read.
bool INTRAC();

/// True when the current command has ended: aborted, refused, or at the end of the input. Every read is followed
/// by it, and a dialogue that sees true returns at once.
bool TRMNAT();
/// Ends the current command for its dialogue, which refused too many answers.
void end_command();

/// The forced-exit setting, after "ON" or "OFF" was applied; a blank only asks.
bool FRCEXT(TextIn value);

enum class CommandFile { opened, not_opened, own_journal };
/// Opens a file of main commands on a unit, in place of the one that is open there.
/// @param trusted  false refuses its "!" lines; those of a file opened by such a file are refused too
/// @param iostat   input error number when it could not be opened
CommandFile open_command_file(int unit, TextIn prefix, TextIn name, TextIn suffix, bool trusted, int& iostat);

/// True when the command file named at the start was not found, or was left because of an error or an abort.
bool command_file_failed();

/// True when a person can answer a question: input is interactive, from a terminal or the picture window.
bool person_answers();

} // namespace quav
