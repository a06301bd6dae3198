/*
 * Prints blocks of "name = value" pairs beside the ordinary fields of a table. PTBINI forgets the
 * blocks, the first PTBDEF ties them to one table, and PTBPAR adds names and widens the table's
 * first line by pairs of fields while the device has room. PTBRVA and PTBCVA then print a block
 * with numbers or texts through the shared print_block, and PTBFIT asks for the lines that several
 * blocks need. All blocks share the same pairs of fields, so the names must be in before values
 * are printed.
 */
#include "reports/printer/printer.h"
#include "reports/printer/state.h"

#include <algorithm>

namespace quav {

namespace {

constexpr int name_width = 9; // "  UCint ="
constexpr int longest_name = 7;
constexpr int value_width = 10;
constexpr std::size_t maximum_parameters = 100;
constexpr int maximum_sequence = 36;

// Block numbers count from 1; any number outside the list gives a null pointer, which the callers
// test.
ParameterBlock* block_of(int number) {
    auto& blocks = printer().blocks.blocks;
    return number >= 1 && number <= static_cast<int>(blocks.size()) ? &blocks[static_cast<std::size_t>(number - 1)]
                                                                    : nullptr;
}

// Sets a name flush right in 9 characters. UCint becomes "UCint =" with two blanks before it; a
// name of 8 characters gives up the blank before "="; a longer one is cut to 7. The text thus
// never exceeds name_width, and the unsigned subtraction cannot wrap.
std::string name_cell(TextIn name) {
    std::string text = name.str();
    const bool fills_cell = text.size() == longest_name + 1;
    text = fills_cell ? text + "=" : text.substr(0, longest_name) + " =";
    return std::string(static_cast<std::size_t>(name_width) - text.size(), ' ') + text;
}

/// Prints a block's title and its pairs; `put_value` puts the value of a place in the block into a field.
template <typename PutValue>
void print_block(int number, int count, int& status, PutValue put_value) {
    const ParameterBlocks& blocks = printer().blocks;
    const ParameterBlock* block = block_of(number);
    status = printer_ok;
    if (block == nullptr || blocks.pairs == 0) return;
    const int table = blocks.table;
    const int first = blocks.first_field;
    // Ends the current record. A true PTPEND stops the block without an error, so status may still
    // be printer_ok when the caller returns.
    const auto send = [&] {
        if (status == printer_ok) PTPREC(table, status);
        return !PTPEND() && status == printer_ok;
    };
    if (!TextIn(block->title).blank()) {
        const Table* described = printer().table(table);
        PTPLNS(table, 2, described != nullptr && described->heads_on ? 1 : 0, status); // no title without its pairs
        PTPFTX(table, 1, first, block->title, 2, status);
        if (!send()) return;
    }
    count = std::clamp(count, 0, static_cast<int>(block->names.size()));
    // A line is sent only when the next one begins. With 5 parameters and 2 pairs, places 0-1, 2-3
    // and 4 form three lines, and the last is sent after the loop.
    for (int i = 0; i < count; ++i) {
        const int pair = i % blocks.pairs;
        if (pair == 0 && i > 0 && !send()) return;
        PTPCVA(table, 1, first + 2 * pair, block->names[static_cast<std::size_t>(i)], status);
        if (status == printer_ok) put_value(table, first + 2 * pair + 1, i);
        if (status != printer_ok) return;
    }
    if (count > 0 && !send()) return;
    PTPTXT(table, " ", status);
    PTPEND();
}

} // namespace

void PTBINI() {
    printer().blocks = {};
}

// Only the first block chooses the table; later calls leave `number` unused. If that first call
// fails, no block is added and the next call sets up again.
void PTBDEF(int number, TextIn title, int& block, int& status) {
    ParameterBlocks& blocks = printer().blocks;
    if (blocks.blocks.empty()) {
        PTDCFM(number, name_width, status);
        if (status != printer_ok) return;
        const Table& table = *printer().table(number);
        // The pairs are put at columns worked out here, which needs a table whose fields have
        // columns of their own.
        if (table.mode != TableMode::absolute) {
            status = columns_are_placed;
            return;
        }
        blocks.table = number;
        blocks.first_field = static_cast<int>(table.row.front().size()) + 1;
        blocks.free_column = 1;
        if (!table.row.front().empty()) {
            const TableField& last = table.row.front().back();
            const int width = std::max(last.width, static_cast<int>(last.name.size()));
            // One blank stays free: a last field at column 1 with width 8 gives column 10.
            blocks.free_column = last.column + width + 1;
        }
    }
    blocks.blocks.push_back({Text<72>(title).str(), {}});
    block = static_cast<int>(blocks.blocks.size());
    status = printer_ok;
}

void PTBPAR(int number, TextIn name, TextIn, TextIn type, int& status) {
    ParameterBlocks& blocks = printer().blocks;
    ParameterBlock* block = block_of(number);
    status = block != nullptr ? printer_ok : no_record_open;
    // Names beyond the limit are dropped with status printer_ok.
    if (block == nullptr || block->names.size() >= maximum_parameters) return;
    block->names.push_back(name_cell(name));

    // The pairs that fit beside each other are defined as far as parameters need them.
    const Printer& state = printer();
    if (state.current_device == 0) return;
    const int device_width = state.devices[static_cast<std::size_t>(state.current_device - 1)].width;
    const int sequence = blocks.first_field + 2 * blocks.pairs;
    // One pair takes 9 + 1 + 10 characters and a blank behind it. From column 10 on a device of
    // width 131 the pairs start at 10, 31, 52, 73 and 94; a sixth would lead to 136 and is not
    // defined.
    const int next_column = blocks.free_column + name_width + value_width + 2;
    if (next_column > device_width || sequence >= maximum_sequence) return;

    const auto define = [&](int field, TextIn head, TextIn field_type, int width, int column) {
        if (status == printer_ok) PTDFLD(blocks.table, 1, field, head, "", field_type, status);
        if (status == printer_ok) PTFFMT(blocks.table, 1, field, width, 0, status);
        if (status == printer_ok) PTFPOS(blocks.table, 1, field, column, status);
    };
    define(sequence, "Parameter", "A", name_width, blocks.free_column);
    // The value field keeps the type of the parameter whose call defined the pair, also for later
    // names that land in it.
    define(sequence + 1, "Value", type, value_width, blocks.free_column + name_width + 1);
    if (status != printer_ok) return;
    blocks.free_column = next_column;
    ++blocks.pairs;
}

// Each block with parameters needs its lines of pairs, a title and a blank line. For 5 parameters
// in 2 pairs that is 4 / 2 + 3 = 5 lines. Empty blocks add nothing.
void PTBFIT(int lines, int count, std::span<const int> parameter_counts, int& status) {
    const ParameterBlocks& blocks = printer().blocks;
    for (int i = 0; i < count && i < static_cast<int>(parameter_counts.size()); ++i)
        if (const int n = parameter_counts[static_cast<std::size_t>(i)]; n > 0)
            lines += (n - 1) / std::max(blocks.pairs, 1) + 3;
    PTPLNS(blocks.table, std::max(lines, 1), 0, status);
}

void PTBRVA(int block, int count, std::span<const float> values, int& status) {
    print_block(block, std::min(count, static_cast<int>(values.size())), status, [&](int table, int field, int i) {
        PTPRVA(table, 1, field, values[static_cast<std::size_t>(i)], status);
    });
}

void PTBCVA(int block, int count, TextsIn values, int& status) {
    print_block(block, std::min(count, static_cast<int>(values.size())), status, [&](int table, int field, int i) {
        PTPFTX(table, 1, field, values[static_cast<std::size_t>(i)], 1, status);
    });
}

} // namespace quav
