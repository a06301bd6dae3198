#pragma once
#include "services/text/text.h"

#include <optional>
#include <string>
#include <vector>

// What the files of the command language share. Nobody else includes this.

namespace quav {

// Special keys that the journal must not hold by accident.
inline constexpr char abort_line = '$';
inline constexpr std::string_view abort_command = "..";

/// One accepted item as the journal will hold it.
struct AcceptedItem {
    char separator = ' ';     ///< the blank or comma in front
    std::string text;         ///< the full word, or what was typed, with its quotes
    bool starts_line = false; ///< in the journal: on the line before, its small letters would be lost
};

/// What the next `NXTALT` takes beside its alternatives, and what was typed last instead of one.
struct TypedAnswer {
    bool integer_allowed = false;
    bool real_allowed = false;
    bool text_allowed = false;
    int integer = 0;
    float real = 0;
    std::string text;
    int text_length = 0; ///< -1 after a number
};

struct CommandLanguage {
    // Limits and units from the start.
    int max_tries = 3;
    int max_int = 999999;
    int input_unit = 5;
    int output_unit = 6;

    // The input line. `next` is the first character not read yet; `before_next` is the separator that stands before
    // it (blank, ',' or ';', the last one unread) or 0 when the line is used up.
    std::string line;
    std::string line_as_typed; ///< the same before it was turned into capitals
    std::size_t next = 0;
    char before_next = 0;
    std::size_t item_begin = 0;
    char separator = ' '; ///< in front of the next item, for the journal
    bool new_line = true; ///< the rest of the line is dropped
    bool line_kept_small_letters = false;
    bool upper_case = true;

    std::string item;
    std::string item_as_typed;
    std::vector<AcceptedItem> accepted; ///< since the journal was last written
    bool command_continues = false;     ///< the journal holds the beginning of the present command already
    int errors_before = 0;              ///< that were told in this run before the present command

    bool going_on = true;       ///< false once the command was aborted or the input ended
    bool ready = true;          ///< an item may be read
    bool may_take_back = false; ///< an item was read since the last NEWTRY
    bool end_of_input = false;
    bool main_prompt = false; ///< a main command is being read
    bool default_on = true;   ///< the next read offers its default
    TypedAnswer typed;

    int journal = -1; ///< unit, -1 when there is none
    bool logging = false;
    std::vector<std::string> journal_lines; ///< of the present command

    // Where lines come from. `commands_left` counts main commands; -1 when input is interactive.
    int line_unit = 5;
    int commands_left = -1;
    bool file_trusted = true;     ///< "!" lines of the command file may run
    bool file_from_start = false; ///< it was named at the start of the run
    bool file_failed = false;
    std::optional<bool> forced_exit; ///< none before the option was looked up

    std::vector<Text<60>> help_items;
    Text<60> last_help_item;
};

CommandLanguage& command_language();

/// Whether somebody types the lines of the unit.
bool is_terminal(int unit);

/// A value written so that it is read as one item with this value again.
std::string journal_form(std::string_view value);
/// Replaces the current item by a text that needs no quotes.
void log_full(std::string text);
/// Replaces the current item by a default text that was accepted.
void log_default(std::string_view value);
/// Gives the journal what was accepted before the current item when its line would become too long.
void keep_journal_lines_short();
/// Takes the current item out of what the journal will receive.
void drop_item();
/// Tells the user which items of the line the finished command had no use for: 2,1E11 may have been meant as one value.
void tell_unused_input();
/// Keeps a button that is being learned from repeating the current item, which is refused, and the rest of its line.
void leave_out_of_lesson();
/// The accepted input as one text.
std::string accepted_text();
/// Gives the journal the beginning of a command that goes on; all but the last `keep` items.
void log_beginning(std::size_t keep);
/// Leaves a command file before its end; the keyboard takes over.
void break_off_command_file();
/// The same, and the user is told.
void give_up_command_file();
/// True when the HELP menu has items.
bool help_menu_has_items();
/// Tells the user of an abort request and acts on it. True when there was one.
bool report_abort_request();

} // namespace quav
