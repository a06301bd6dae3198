/*
 * Builds the definitions of tables in the shared Printer state. PTDTAB opens a table, PTDREC its
 * record; fields, formats and columns may then be given until PTEREC fills in the defaults and
 * checks the layout, and PTETAB closes the table. Only one table is under definition at a time,
 * and calls that carry another number are refused. Failures are reported through status alone. The
 * room that the tables share is counted anew from the tables themselves whenever something is to
 * be added.
 */
#include "reports/printer/printer.h"
#include "reports/printer/state.h"

#include <algorithm>

namespace quav {

namespace {

// Room that all tables share.
constexpr int maximum_fields = 200; // each table takes four for its default formats
constexpr int default_formats = 4;
constexpr int maximum_names = 220;
constexpr int maximum_text_lines = 600;
constexpr int text_line_length = 131;

// Ten text lines of 131 characters.
constexpr int maximum_text = 1310;
constexpr int maximum_field_name = 60;
constexpr int maximum_sequence = 36;
constexpr int maximum_table_lines = 10; // of the heading, and of the nomenclature

// Rounds up: an empty text takes no line, 131 characters take one, 132 take two.
int text_lines(std::string_view text) {
    return (static_cast<int>(text.size()) + text_line_length - 1) / text_line_length;
}

/// The table being defined, when that is the one asked for.
Table* open_table(int number, int& status) {
    Printer& state = printer();
    // Callers may rely on status being set here on every path. PTDTAB sets open_table together
    // with the place it fills, and PTDELT clears both, so the number leads to an existing table.
    status = state.open_table == 0 ? no_table_open : number != state.open_table ? not_the_open_table : printer_ok;
    return status == printer_ok ? state.table(number) : nullptr;
}

Table* open_row(int number, int& status) {
    Table* table = open_table(number, status);
    if (table != nullptr && !table->row_open) {
        status = no_record_open;
        return nullptr;
    }
    return table;
}

// Lines count from 1. The pointer leads into the table's row and must not be kept across PTRLIN,
// whose resize can move the lines.
std::vector<TableField>* open_line(int number, int line, int& status) {
    Table* table = open_row(number, status);
    if (table == nullptr) return nullptr;
    if (line < 1 || line > static_cast<int>(table->row.size())) {
        status = no_such_line;
        return nullptr;
    }
    return &table->row[static_cast<std::size_t>(line - 1)];
}

TableField* open_field(int number, int line, int sequence, int& status) {
    std::vector<TableField>* fields = open_line(number, line, status);
    if (fields == nullptr) return nullptr;
    if (sequence < 1 || sequence > static_cast<int>(fields->size())) {
        status = no_such_field;
        return nullptr;
    }
    return &(*fields)[static_cast<std::size_t>(sequence - 1)];
}

// Gives a status instead of setting one, since PTFFMT passes it on and PTDRFM only asks whether it
// is good. Widths run from 7 to 20 with an exponent and from 3 to 20 without.
int check_real_format(bool exponent_form, int width) {
    return width < (exponent_form ? 7 : 3) || width > 20 ? bad_real_width : printer_ok;
}

// The first test that fails decides, so an eleventh line is refused whatever it holds. A text
// without length and one that has a length but an empty str() get different statuses.
void add_line(int number, TextIn text, bool nomenclature, int& status) {
    Table* table = open_table(number, status);
    if (table == nullptr) return;
    std::vector<std::string>& lines = nomenclature ? table->nomenclature : table->headers;
    const std::string line = text.str();
    if (lines.size() >= maximum_table_lines)
        status = nomenclature ? too_many_nomenclature_lines : too_many_header_lines;
    else if (text.length() == 0)
        status = nomenclature ? empty_nomenclature_line : blank_name;
    else if (line.empty())
        status = nomenclature ? blank_nomenclature_line : blank_header_line;
    else if (line.size() > maximum_text)
        status = text_too_long;
    else if (printer_usage().text_lines + text_lines(line) > maximum_text_lines)
        status = text_buffer_full;
    else
        lines.push_back(line);
}

} // namespace

// Counting from scratch means that deleted or replaced tables give their room back without any
// bookkeeping. Unnamed fields take no name and empty texts no line.
PrinterUsage printer_usage() {
    PrinterUsage used;
    for (const auto& table : printer().tables) {
        if (!table) continue;
        used.fields += default_formats;
        for (const auto& lines : {table->headers, table->nomenclature})
            for (const std::string& line : lines) used.text_lines += text_lines(line);
        for (const auto& line : table->row)
            for (const TableField& field : line) {
                ++used.fields;
                used.names += field.name.empty() ? 0 : 1;
                used.text_lines += text_lines(field.text);
            }
    }
    return used;
}

void PTDTAB(TextIn name, int mode, int& number, bool& exists, int& status) {
    Printer& state = printer();
    exists = false;
    status = state.open_table != 0                                    ? other_table_open
             : name.length() == 0 || name.trimmed().size() > 10       ? bad_table_name
             : mode < 1 || mode > static_cast<int>(TableMode::packed) ? bad_mode
             : name.blank()                                           ? blank_name
                                                                      : printer_ok;
    if (status != printer_ok) return;
    // A known name is no error: the caller gets its number, but the table is not opened again, so
    // a caller must look at exists before defining anything.
    if (const int existing = state.find_table(name); existing != 0) {
        number = existing;
        exists = true;
        return;
    }
    const auto free = std::find(state.tables.begin(), state.tables.end(), std::nullopt);
    if (free != state.tables.end()) {
        state.last_chosen = static_cast<int>(free - state.tables.begin()) + 1;
    } else {
        // With all places taken the tables are replaced in turn: after place 5 comes 5 % 5 + 1 =
        // 1, then 2.
        state.last_chosen = state.last_chosen % Printer::maximum_tables + 1;
        // A copy, because PTDELT destroys the table that owns the name.
        const std::string replaced = state.table(state.last_chosen)->name;
        PTDELT(replaced, status);
    }
    // Counted after the replacement, so the fields of the deleted table are free again. At most
    // 196 may be in use for the four defaults to fit.
    if (printer_usage().fields + default_formats > maximum_fields) {
        status = field_buffer_full;
        return;
    }
    number = state.open_table = state.last_chosen;
    Table& table = state.tables[static_cast<std::size_t>(number - 1)].emplace();
    table.name = name.str();
    table.mode = static_cast<TableMode>(mode);
    PTBINI();
}

void PTDELT(TextIn name, int& status) {
    Printer& state = printer();
    const int number = state.find_table(name);
    status = number != 0 ? printer_ok : no_table_of_that_name;
    if (number == 0) return;
    // Nothing may go on pointing at the emptied place: a table being printed stops being active,
    // and one being defined stops being open.
    if (state.active.number == number) state.active = {};
    if (state.open_table == number) state.open_table = 0;
    state.tables[static_cast<std::size_t>(number - 1)].reset();
}

void PTTTXT(int table, TextIn text, int& status) {
    add_line(table, text, false, status);
}

void PTNTXT(int table, TextIn text, int& status) {
    add_line(table, text, true, status);
}

void PTDREC(int number, int& status) {
    Table* table = open_table(number, status);
    if (table == nullptr) return;
    // An empty row means no record yet, row_open one being defined, and a filled row that is not
    // open a finished one. A table has one record, so a second is refused.
    status = table->row_open ? record_open : !table->row.empty() ? record_exists : printer_ok;
    if (status != printer_ok) return;
    table->row_open = true;
    table->row.resize(1);
}

// Shrinking drops the last lines with their fields. Growing adds empty lines, and PTEREC refuses
// the record while one of them has no field.
void PTRLIN(int number, int lines, int& status) {
    Table* table = open_row(number, status);
    if (table == nullptr) return;
    if (lines < 1 || lines > 8)
        status = bad_line_count;
    else
        table->row.resize(static_cast<std::size_t>(lines));
}

void PTDFLD(int table, int line, int sequence, TextIn name, TextIn text, TextIn type, int& status) {
    std::vector<TableField>* fields = open_line(table, line, status);
    if (fields == nullptr) return;
    const int count = static_cast<int>(fields->size());
    TableField field{name.str(), text.str()};
    // 0 stands for "not given" until PTEREC.
    field.width = field.decimals = field.scale = field.exponent_digits = 0; // taken from the defaults
    if (type == "I")
        field.type = FieldType::integer;
    else if (type == "A")
        field.type = FieldType::character;
    else if (type == "F" || type == "E")
        field.type = FieldType::real;
    else if (type == "DF" || type == "DE")
        field.type = FieldType::double_real;
    else
        status = bad_field_type;
    field.exponent_form = type == "E" || type == "DE";

    const PrinterUsage used = printer_usage();
    // Fields must come in order: with 2 on the line only 3 is accepted, 2 exists already and 4 is
    // not next. These tests come before the one on status, so a wrong sequence number hides a
    // wrong type. The line is changed only when all tests pass.
    if (sequence > maximum_sequence)
        status = sequence_too_large;
    else if (sequence < 1)
        status = sequence_below_one;
    else if (sequence <= count)
        status = field_exists;
    else if (sequence != count + 1)
        status = field_not_next;
    else if (status != printer_ok)
        return;
    else if (used.fields >= maximum_fields)
        status = field_buffer_full;
    else if (field.name.size() > maximum_field_name)
        status = field_name_too_long;
    else if (!field.name.empty() && used.names >= maximum_names)
        status = name_buffer_full;
    else if (field.text.size() > maximum_text)
        status = field_text_too_long;
    else if (used.text_lines + text_lines(field.text) > maximum_text_lines)
        status = text_buffer_full;
    else
        fields->push_back(field);
}

void PTFFMT(int table, int line, int sequence, int width, int decimals, int& status) {
    TableField* field = open_field(table, line, sequence, status);
    if (field == nullptr) return;
    if (field->type == FieldType::integer) {
        if (width < 1 || width > 20) status = bad_integer_width;
    } else if (field->type == FieldType::character) {
        if (width < 1 || width > 72) status = bad_text_width;
    } else {
        status = check_real_format(field->exponent_form, width);
        // The point and at least one more place must remain beside the decimals: width 10 takes 8
        // decimals, not 9.
        if (status == printer_ok && !field->exponent_form && width <= decimals + 1) status = too_many_decimals;
        if (status == printer_ok) field->decimals = decimals;
    }
    if (status == printer_ok) field->width = width;
}

void PTFPOS(int number, int line, int sequence, int column, int& status) {
    const Table* table = open_row(number, status);
    if (table == nullptr) return;
    // In the other modes lay_out() places the fields, so a column given by the caller is refused.
    if (table->mode != TableMode::absolute) {
        status = columns_are_placed;
        return;
    }
    TableField* field = open_field(number, line, sequence, status);
    if (field == nullptr) return;
    if (column < 1)
        status = bad_column;
    else
        field->column = column;
}

// The width is looked up in PTEREC, so it also reaches integer fields defined before this call, as
// long as they have no width of their own.
void PTDIFM(int number, int width, int& status) {
    Table* table = open_row(number, status);
    if (table == nullptr) return;
    if (width < 1 || width > 20)
        status = bad_integer_width;
    else
        table->integer_width = width;
}

void PTDRFM(int number, int width, int decimals, TextIn format, int scale, int& status) {
    Table* table = open_row(number, status);
    if (table == nullptr) return;
    const bool exponent_form = format == "E";
    // A negative scale counts as 0. With an exponent, decimals + 6 + scale must fit into the
    // width: 3 decimals and scale 1 need exactly 10.
    scale = std::max(scale, 0);
    if (!exponent_form && !(format == "F"))
        status = bad_real_format;
    else if (check_real_format(exponent_form, width) != printer_ok ||
             (exponent_form ? decimals + 6 + scale > width : decimals >= width))
        status = bad_real_width;
    else {
        table->real.exponent_form = exponent_form;
        table->real.width = width;
        table->real.decimals = decimals;
        table->real.scale = scale;
    }
}

void PTDCFM(int number, int width, int& status) {
    Table* table = open_row(number, status);
    if (table == nullptr) return;
    if (width < 1 || width > 72)
        status = bad_text_width;
    else
        table->text_width = width;
}

void PTEREC(int number, int& status) {
    Table* table = open_row(number, status);
    if (table == nullptr) return;
    // Works on a copy. When a line is empty or the layout fails, the table keeps its fields with
    // their zeros and its record stays open, so the definition can be corrected and ended again.
    TableRow row = table->row;
    for (auto& line : row) {
        if (line.empty()) {
            status = line_without_fields;
            return;
        }
        for (TableField& field : line) {
            // Attributes that PTFFMT has set to something other than 0 win over the table's
            // defaults.
            const auto set = [](int& attribute, int value) {
                if (attribute == 0) attribute = value;
            };
            if (field.type == FieldType::integer)
                set(field.width, table->integer_width);
            else if (field.type == FieldType::character)
                set(field.width, table->text_width);
            else {
                set(field.width, table->real.width);
                set(field.decimals, table->real.decimals);
                set(field.scale, table->real.scale);
                set(field.exponent_digits, table->real.exponent_digits);
            }
        }
    }
    const TableLayout layout = lay_out(row, table->mode, 0);
    if (layout.error != LayoutError::none) {
        status = layout.error == LayoutError::no_column ? field_without_column : fields_overlap;
        return;
    }
    table->row = std::move(row);
    table->width = layout.width;
    // From here on open_row() refuses further changes to fields and default formats.
    table->row_open = false;
}

void PTETAB(int number, int& status) {
    const Table* table = open_table(number, status);
    if (table == nullptr) return;
    // Refused both without a record and with one still open. Until this call succeeds, or the
    // table is deleted, PTDTAB accepts no other table.
    if (table->row.empty() || table->row_open)
        status = record_not_finished;
    else
        printer().open_table = 0;
}

} // namespace quav
