/*
 * Writes the whole state of the printer as plain text to a file, for someone who looks into a
 * wrong report. PTDUMP opens the file on the unit given to PTINIT, writes counts, devices, tables,
 * fields and texts in that order, and closes it. The tables are walked once for each section, so
 * what belongs together stands together. The state of the printer is only read.
 */
#include "reports/printer/printer.h"
#include "reports/printer/state.h"

#include "services/run/program.h"
#include "services/system/files.h"
#include "services/system/units.h"

#include <sstream>

namespace quav {

namespace {

/// Lines of the dump: texts and numbers in a row, a blank between them.
class Dump {
public:
    // Takes anything that a stream can write. Blanks go between the parts only, so line("Device",
    // true, 7) gives "Device 1 7", and a flag shows as 1 or 0.
    template <typename... Parts>
    void line(const Parts&... parts) {
        std::ostringstream text;
        int count = 0;
        ((text << (count++ > 0 ? " " : "") << parts), ...);
        write_line(printer().dump_unit, text.str());
    }
};

void dump_table(Dump& dump, int number, const Table& table) {
    dump.line(" Table number ", number, ", with the following specification:");
    dump.line("Number of lines in record        :", table.row.size());
    dump.line("Pointer to default integer size  :", table.integer_width);
    dump.line("Pointer to default real size     :", table.real.width);
    dump.line("Pointer to default character size:", table.text_width);
    // The 2 here and the 0 for groups are constants, not read from the table.
    dump.line("Wrap mode for lines (l/r):", 2);
    dump.line("Number of defined groups:", 0);
    dump.line(" Table number:", number, ", is defined by", table.row.size(), " lines with fields");
    // The number runs on from line to line, as the fields of a row are counted through. Lines with
    // 2 and 3 fields give "Fields: 1 2" and "Fields: 3 4 5".
    int field = 0;
    for (const auto& line : table.row) {
        std::string fields;
        for (std::size_t i = 0; i < line.size(); ++i) fields += " " + std::to_string(++field);
        dump.line("Fields:" + fields);
    }
}

} // namespace

void PTDUMP() {
    const Printer& state = printer();
    NOPDMP();
    int iostat = 0;
    FILOPN(state.dump_unit, "", "PTDUMP", ".DMP", "NEW", "FORMATTED", iostat);
    // If the file cannot be opened the dump is left out, and the caller is not told.
    if (iostat != 0) return;

    // Passes over empty places and hands out the number that the rest of the printer uses, the
    // index plus 1.
    const auto each_table = [&](auto&& routine) {
        for (int i = 0; i < Printer::maximum_tables; ++i)
            if (const auto& table = state.tables[static_cast<std::size_t>(i)]) routine(i + 1, *table);
    };
    int tables = 0;
    each_table([&](int, const Table&) { ++tables; });
    const PrinterUsage used = printer_usage();
    Dump dump;
    dump.line("");
    dump.line(" Number of tables                         :", tables);
    dump.line(" Number of defined logical devices        :", state.devices.size());
    dump.line(" Table being defined at the moment        :", state.open_table);
    dump.line(" Number of fields used in field buffer    :", used.fields);
    dump.line(" Number of names used in name buffer      :", used.names);
    dump.line(" Last table used in common block          :", state.last_chosen);
    dump.line(" Number of lines in program heading print :", state.heading.lines.size());
    dump.line(" Number of lines in text buffer           :", used.text_lines);

    dump.line(" The following devices have been defined:");
    for (const PrintDevice& device : state.devices)
        dump.line("Device", device.opened, device.unit, device.type, device.width, device.lines);

    dump.line(" The following table names have been specified:");
    each_table([&](int number, const Table& table) {
        // TableMode and FieldType are scoped enums, which a stream does not take without a cast.
        dump.line(" Table number:", number, " with data:", table.name, static_cast<int>(table.mode), 2);
        dump.line(" Table number:", number, " with the following table header lines");
        for (const std::string& line : table.headers) dump.line(line);
        dump.line(" Table nomenclature:", number, " with the following additional text");
        for (const std::string& line : table.nomenclature) dump.line(line);
    });
    each_table([&](int number, const Table& table) { dump_table(dump, number, table); });

    // Gathered while the fields are listed and written afterwards, so that the texts form a
    // section of their own in the order of the fields.
    std::vector<std::string> texts;
    dump.line(" The following fields have been defined:");
    each_table([&](int number, const Table& table) {
        for (const auto& line : table.row)
            for (const TableField& field : line) {
                dump.line(" Fld", number, field.name, static_cast<int>(field.type), field.exponent_form, field.column,
                          field.width, field.decimals, field.scale, field.exponent_digits);
                if (!field.text.empty()) texts.push_back(field.text);
            }
    });
    dump.line(" The following text strings have been specified:");
    for (const std::string& text : texts) dump.line(text);
    FILCLS(state.dump_unit, iostat);
}

} // namespace quav
