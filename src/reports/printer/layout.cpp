/*
 * Works out at which columns the values and names of a table row are printed. Each field first
 * gets a slot wide enough for both its value and its name, and the table mode then decides where
 * the slots start. lay_out folds lines that are too wide for the device, places each value in its
 * slot and finally builds the heads from the finished positions. Columns count from 1, and
 * neighbouring slots keep one column free between them.
 */
#include "reports/printer/layout.h"

#include <algorithm>

namespace quav {

namespace {

int length(const std::string& text) {
    return static_cast<int>(text.size());
}

/// The room of a field: its value and its name stand in it.
struct Slot {
    int start;
    int width;
    // The last column is included: start 10 and width 5 end at 14.
    int end() const { return start + width - 1; }
};

using Slots = std::vector<std::vector<Slot>>;

Slots slots_of(const TableRow& row) {
    Slots slots;
    for (const auto& line : row) {
        slots.emplace_back();
        // A value of width 6 under a name of 9 letters gets a slot of 9. The start of 1 holds for
        // the first field of a packed line and is replaced in the other modes.
        for (const TableField& field : line) slots.back().push_back({1, std::max(field.width, length(field.name))});
    }
    return slots;
}

LayoutError place_absolute(const TableRow& row, Slots& slots) {
    for (std::size_t i = 0; i < row.size(); ++i) {
        // Fields must be given from left to right. After a slot in columns 1 to 8 the next may
        // start at 10 at the earliest, which leaves column 9 blank.
        int free = 1;
        for (std::size_t j = 0; j < row[i].size(); ++j) {
            if (row[i][j].column == 0) return LayoutError::no_column;
            slots[i][j].start = row[i][j].column;
            if (slots[i][j].start < free) return LayoutError::overlap;
            free = slots[i][j].end() + 2;
        }
    }
    return LayoutError::none;
}

/// Each slot centred in its column. A line with fewer fields than another fills the last columns.
void place_in_columns(Slots& slots) {
    std::size_t count = 0;
    for (const auto& line : slots) count = std::max(count, line.size());
    std::vector<int> widths(count);
    for (const auto& line : slots)
        for (std::size_t j = 0; j < line.size(); ++j) {
            // Counted from the right: with 3 columns, the fields of a line of two belong to
            // columns 1 and 2 (from 0), and column 0 stays empty.
            int& width = widths[count - line.size() + j];
            width = std::max(width, line[j].width);
        }
    for (auto& line : slots) {
        int start = 1;
        for (std::size_t k = 0; k < count; ++k) {
            // Written as a sum because the numbers are unsigned; count - line.size() is never
            // subtracted from a smaller k.
            if (k + line.size() >= count) {
                Slot& slot = line[k + line.size() - count];
                // An odd rest goes to the right: a slot of 7 in a column of 10 has 1 blank before
                // it and 2 behind.
                slot.start = start + (widths[k] - slot.width) / 2;
            }
            start += widths[k] + 1;
        }
    }
}

void place_packed(Slots& slots, bool end_together) {
    int end = 0;
    for (auto& line : slots) {
        for (std::size_t j = 1; j < line.size(); ++j) line[j].start = line[j - 1].end() + 2;
        end = std::max(end, line.empty() ? 0 : line.back().end());
    }
    // The relative mode stops here with its lines flush left; the packed mode moves each line
    // right until all end with the longest.
    if (!end_together) return;
    for (auto& line : slots) {
        const int shift = line.empty() ? 0 : end - line.back().end();
        for (Slot& slot : line) slot.start += shift;
    }
}

LayoutError place(const TableRow& row, TableMode mode, Slots& slots) {
    // Only this mode can fail, since the others choose the columns themselves.
    if (mode == TableMode::absolute) return place_absolute(row, slots);
    if (mode == TableMode::columns)
        place_in_columns(slots);
    else
        place_packed(slots, mode == TableMode::packed);
    return LayoutError::none;
}

PlacedField place_value(const TableField& field, const Slot& slot, TableMode mode) {
    // For a value of width 6 in a slot of 9 from column 1, the absolute mode gives column 1, the
    // columns mode 2 and the other two 4. Line and sequence are filled in by lay_out.
    int column = slot.start;
    if (mode == TableMode::columns)
        column += (slot.width - field.width) / 2;
    else if (mode != TableMode::absolute)
        column += slot.width - field.width;
    return {0, 0, column, field.width, slot.end()};
}

/// Where a field's name begins: it ends with an integer, stands in the middle of a real and begins with a text.
int name_column(const TableField& field, const PlacedField& place) {
    // With width 10 from column 1 and a name of 4 letters, spare is 6: a text's name starts at 1,
    // an integer's at 7 and a real's at 4.
    const int spare = place.width - length(field.name);
    if (spare < 0) return place.slot_end - length(field.name) + 1; // it takes all the room of the field
    if (field.type == FieldType::character) return place.column;
    return place.column + (field.type == FieldType::integer ? spare : spare / 2);
}

void write(std::string& line, int column, std::string_view text) {
    if (text.empty()) return;
    const auto begin = static_cast<std::size_t>(column - 1);
    // Grows the line with blanks only as far as needed; what already stands to the right of the
    // text is kept.
    if (line.size() < begin + text.size()) line.resize(begin + text.size(), ' ');
    line.replace(begin, text.size(), text);
}

std::vector<std::string> column_heads(const TableRow& row, const TableLayout& layout, char separator) {
    std::vector<std::string> heads;
    int first = layout.width;
    int last = 0;
    for (const auto& line : layout.lines) {
        std::string head;
        for (const PlacedField& place : line) {
            const TableField& field =
                row[static_cast<std::size_t>(place.line)][static_cast<std::size_t>(place.sequence)];
            write(head, name_column(field, place), field.name);
            // The separator uses the free column behind the slot. The last field of a line is told
            // by its address, so `place` must stay a reference.
            if (separator != 0 && &place != &line.back()) write(head, place.slot_end + 1, {&separator, 1});
            first = std::min(first, place.column);
            last = std::max(last, place.column + place.width - 1);
        }
        last = std::max(last, length(head));
        heads.push_back(head);
    }
    std::string rule;
    write(rule, first, std::string(static_cast<std::size_t>(std::max(last - first + 1, 0)), '-'));
    heads.push_back(rule);
    return heads;
}

} // namespace

TableLayout lay_out(const TableRow& row, TableMode mode, int device_width, char separator) {
    TableLayout layout;
    Slots slots = slots_of(row);
    layout.error = place(row, mode, slots);
    if (layout.error != LayoutError::none) return layout;
    for (const auto& line : slots)
        for (const Slot& slot : line) {
            layout.width = std::max(layout.width, slot.end());
            // Folding moves whole slots, so a single slot wider than the device cannot be helped
            // by it.
            if (device_width > 0 && slot.width > device_width) layout.error = LayoutError::wider_than_device;
        }
    if (layout.error != LayoutError::none) return layout;

    layout.folded = device_width > 0 && layout.width > device_width;
    std::vector<std::size_t> continuations;
    int widest = 0;
    for (std::size_t i = 0; i < row.size(); ++i) {
        layout.lines.emplace_back();
        int shift = 0;
        for (std::size_t j = 0; j < row[i].size(); ++j) {
            Slot slot = slots[i][j];
            // With a device of 20 and slots at 1-8, 10-17 and 19-26, the third ends beyond 20. It
            // gets a shift of 18 and starts a continuation at column 1.
            if (layout.folded && slot.end() - shift > device_width) {
                shift = slot.start - 1;
                // If the first field of a line is already out of reach, the printed line is still
                // empty and is used for it, so no blank line arises.
                if (!layout.lines.back().empty()) {
                    // Indices are kept because adding lines may move the earlier ones in memory.
                    continuations.push_back(layout.lines.size());
                    layout.lines.emplace_back();
                }
            }
            slot.start -= shift;
            PlacedField place = place_value(row[i][j], slot, mode);
            place.line = static_cast<int>(i);
            place.sequence = static_cast<int>(j);
            layout.lines.back().push_back(place);
            widest = std::max(widest, slot.end());
        }
    }
    // What is continued ends where the widest line ends.
    for (const std::size_t i : continuations) {
        // In the example above the widest line ends at 17, so the continuation moves by 9 to
        // 10-17. It never passes the device's width, as no placed slot ends beyond it.
        const int shift = widest - layout.lines[i].back().slot_end;
        for (PlacedField& place : layout.lines[i]) {
            place.column += shift;
            place.slot_end += shift;
        }
    }
    // Comes last, because the heads must follow the columns after folding and shifting.
    layout.heads = column_heads(row, layout, separator);
    return layout;
}

} // namespace quav
