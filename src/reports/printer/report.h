#pragma once
#include "model/notes.h"
#include "services/text/text.h"

#include <span>
#include <string>
#include <vector>

// How a report reaches the table printer: it describes a table by a form, opens it and prints rows and lines. Errors
// are told here, and once a table cannot be printed or the user wants no more, every further call does nothing.

namespace quav {

struct FormField {
    std::string name;
    std::string text; ///< its meaning, for the nomenclature
    std::string type; ///< "I", "F", "E" or "A"
    int width = 0;    ///< 0: as the table printer has it
    int decimals = 0;
    int column = 0; ///< where it begins, in a table of mode 1
    int line = 1;
};

/// "name = value" pairs, as many beside each other as fit.
struct FormBlock {
    std::string title;
    std::string type; ///< "E": reals, "A": texts
    std::vector<std::string> names = {};
};

struct TableForm {
    std::string routine = {}; ///< named when the form is wrong
    std::string name;
    int mode = 3; ///< 1: fields at their columns; 3: centred in columns
    std::vector<std::string> headers = {};
    std::vector<FormField> fields = {};
    std::vector<std::string> nomenclature = {}; ///< further lines of it
    std::vector<FormBlock> blocks = {};         ///< behind the fields, in a table of mode 1
    bool repeat_heads = true;                   ///< column heads on every page
};

class Report {
public:
    /// Begins a report on the current device: its first table begins a page, the others follow on.
    Report();
    /// Ends it: its tables are forgotten, and a print file that could not be written is told.
    ~Report();
    Report(const Report&) = delete;
    Report& operator=(const Report&) = delete;

    /// Defines a table and makes it the one that is printed.
    void open(const TableForm& form);
    /// True when nothing more will be printed: the user chose to end, or the table printer refused something.
    bool ended() const { return ended_; }

    /// Put a value into a field of the row.
    void put(int field, int value, int line = 1);
    void put(int field, float value, int line = 1);
    void put(int field, TextIn value, int line = 1);
    /// Puts a text at the place of any field; it may run on to the end of the line.
    void put_text(int field, TextIn text, bool run_on = false, int line = 1);
    void row();
    /// Puts a text of any length and sends the row: what its field has no room for goes on in rows below.
    /// @param run_on  it may use the places of the fields behind it
    void row_with_text(int field, TextIn text, bool run_on = false);
    /// Prints one free line.
    void line(TextIn text = " ");

    void nomenclature(bool fields = true, bool texts = true);
    /// Writes the column heads here.
    void heads();
    /// How most lists begin: nomenclature, an empty line, column heads.
    void begin_list(bool fields = true, bool texts = true);
    void begin_page();
    /// Keeps so many lines together; a page that this begins has column heads when they are wanted.
    void keep(int lines, bool heads = false);
    /// Keeps so many lines together with the column heads and a row below them.
    void keep_section(int lines);
    /// Keeps so many lines and the blocks together.
    void keep_with_blocks(int lines);

    /// Prints the values of a block, counted from 1.
    void block(int number, std::span<const float> values);
    void block(int number, TextsIn values);

    /// Prints a note below the table, behind "NOTE!!  ".
    void note(const Note& note);

private:
    template <typename Routine, typename... Arguments>
    void call(Routine routine, Arguments&&... arguments);
    void define(const TableForm& form, int& status);
    void check(int status);

    std::string routine_;
    std::vector<std::string> tables_;
    std::vector<int> blocks_;
    std::vector<int> block_sizes_;
    int table_ = 0;
    bool ended_ = false;
    bool row_filled_ = false;
    bool after_free_line_ = false;
};

/// Tells the user why a print file cannot be used.
/// @param status  of the table printer
void tell_print_file_error(int status, TextIn file);

} // namespace quav
