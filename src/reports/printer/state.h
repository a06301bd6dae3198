#pragma once
#include "reports/printer/layout.h"
#include "services/text/text.h"

#include <array>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// What the table printer's routines share.

namespace quav {

/// Statuses of the printer that its routines give; `PTMTXT` has the texts of all.
enum PrinterStatus : int {
    printer_ok = 0,
    wrong_field_integer = -2, ///< a field that is not on any printed line, by the kind of value
    wrong_field_real = -4,
    wrong_field_text = -6,
    row_interrupted = -8,
    wrong_field_free_text = -9,
    too_many_devices = 1,
    no_such_device_number = 2,
    too_many_program_lines = 3,
    bad_table_name = 4,
    bad_mode = 5,
    blank_name = 6,
    other_table_open = 7,
    no_table_open = 8,
    too_many_header_lines = 9,
    text_too_long = 10,
    too_many_nomenclature_lines = 14,
    no_such_table_number = 15,
    text_buffer_full = 16,
    not_the_open_table = 17,
    bad_field_type = 26,
    record_open = 28,
    record_exists = 29,
    bad_line_count = 30,
    bad_integer_width = 31,
    bad_real_format = 32,
    bad_real_width = 33,
    bad_text_width = 34,
    no_record_open = 35,
    no_such_line = 39,
    sequence_too_large = 40,
    sequence_below_one = 41,
    field_exists = 42,
    field_not_next = 43,
    field_buffer_full = 44,
    no_such_field = 45,
    field_name_too_long = 47,
    name_buffer_full = 49,
    field_text_too_long = 53,
    line_without_fields = 55,
    bad_device_type = 62,
    field_without_column = 64,
    fields_overlap = 65,
    too_many_decimals = 67,
    bad_column = 69,
    columns_are_placed = 70,
    record_not_finished = 74,
    empty_nomenclature_line = 83,
    blank_nomenclature_line = 84,
    blank_header_line = 87,
    no_such_table = 88,
    no_such_device = 89,
    field_wider_than_device = 90,
    no_device_name = 92,
    device_name_too_long = 93,
    device_exists = 95,
    bad_answer = 100,
    table_not_active = 101,
    lead_too_long = 102,
    text_not_wrapped = 103,
    field_not_integer = 107,
    field_not_real = 113,
    field_not_text = 114,
    no_current_device = 116,
    no_file_name = 117,
    device_is_no_file = 118,
    file_not_closed = 119,
    file_not_opened = 120,
    no_table_of_that_name = 121,
};

struct PrintDevice {
    std::string name;
    int unit = 0;
    int type = 0;
    int width = 0;
    int lines = 0;
    std::string prefix = "[]";
    std::string file = "LUDRAX";
    std::string suffix = ".LIS";
    bool opened = false;
    bool on_screen() const { return type == 1; }
    char separator() const { return type == 2 ? ';' : '\0'; }
    std::string full_name() const { return prefix + file + suffix; }
};

struct Table {
    std::string name;
    TableMode mode = TableMode::columns;
    std::vector<std::string> headers;
    std::vector<std::string> nomenclature;
    TableRow row;
    bool row_open = false;
    int width = 0;
    int integer_width = 8;
    int text_width = 8;
    TableField real{"", "", FieldType::real, true, 0, 10, 3, 1, 2}; ///< default format of reals
    bool heads_on = true;
    bool list_fields = true;
    bool list_nomenclature = true;
};

struct ProgramHeading {
    std::vector<std::string> lines;
    std::string family, program, title, version, text5, text6, date;
};

struct FreeLines {
    int count = 0;
    int heads = 0; ///< 1 when a page that they begin has column heads
};

/// The table that is being printed.
struct ActiveTable {
    int number = 0; ///< 0: none
    int device = 0;
    bool started = false; ///< its first output is done
    TableLayout layout;
    std::vector<std::string> images; ///< the lines of the row being filled
    FreeLines waiting;               ///< for what follows them on the next page
};

/// What the user answered at the end of a screen.
struct Answer {
    bool ended = false;       ///< nothing more is wanted of this report
    bool skipped = false;     ///< nor of this table
    bool interrupted = false; ///< `PTPEND` has not been called since
    bool quiet() const { return ended || skipped; }
};

struct ParameterBlock {
    std::string title;
    std::vector<std::string> names;
};
struct ParameterBlocks {
    int table = 0;
    int first_field = 0; ///< sequence number of the first pair's name field
    int free_column = 0;
    int pairs = 0; ///< beside each other on a line
    std::vector<ParameterBlock> blocks;
};

struct Printer {
    static constexpr int maximum_devices = 5;
    static constexpr int maximum_tables = 5;

    int dump_unit = 0;
    std::vector<PrintDevice> devices;
    int current_device = 0; ///< 0: none
    ProgramHeading heading;
    std::array<std::optional<Table>, maximum_tables> tables;
    int last_chosen = 0;
    int open_table = 0; ///< under definition; 0: none
    ActiveTable active;
    Answer answer;
    ParameterBlocks blocks;
    int page_mode = 0; ///< of `PTSHDP`
    bool restart_sub_pages = false;
    int page_top = 0; ///< lines that the headings of the current page take
    /// Print files that were closed complete, and when they were written last.
    std::vector<std::pair<std::string, std::filesystem::file_time_type>> complete_files;
    bool file_lost = false;
    int open_failure = 0; ///< I/O status of the last print file that could not be opened

    /// The table of a number; none when it does not exist.
    Table* table(int number);
    int find_table(TextIn name) const; ///< 0: none
    int find_device(TextIn name) const;
};
Printer& printer();
/// The device that the active table is printed on.
PrintDevice& active_device();

/// How much of the room that all tables share is taken.
struct PrinterUsage {
    int fields = 0;
    int names = 0;
    int text_lines = 0;
};
PrinterUsage printer_usage();

/// Opens the device's print file and writes its banner page, behind what this run printed there before.
/// @param banner  form of the banner: "NARROW", "LONG", or the first four letters of these
void open_print_file(PrintDevice& device, TextIn banner, int& status);

} // namespace quav
