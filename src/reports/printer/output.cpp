/*
 * Turns the values a report hands over into printed lines of the active table. Activation lays out
 * the row for the current device, opens the print file when needed and sets page size and
 * headings. Values are then edited into images, one for each device line, and reach the page when
 * the row is sent. Sending rows, free lines and page changes rely on make_room to find the place
 * on the page. The state they share is that of printer(): the active table with its layout and
 * images, and the user's last answer.
 */
#include "reports/printer/paging.h"
#include "reports/printer/printer.h"
#include "reports/printer/state.h"
#include "reports/printer/wrapping.h"

#include "services/output/pages.h"
#include "services/system/units.h"
#include "services/text/editing.h"

#include <algorithm>
#include <utility>

namespace quav {

namespace {

constexpr int sub_heading_lines = 5;
constexpr int column_head_lines = 15;
constexpr int nomenclature_gap = 5;

/// Whether the table can be written to; sets the status.
bool is_active(int table, int& status) {
    const Printer& state = printer();
    // An interruption is reported before a wrong table number, and holds until PTPEND clears it.
    // Number 0 means that no table is active, so it is tested by itself; otherwise a call with
    // table 0 would match.
    status = state.answer.interrupted                                   ? row_interrupted
             : state.active.number == 0 || table != state.active.number ? table_not_active
                                                                        : printer_ok;
    return status == printer_ok;
}

int to_int(std::size_t n) {
    return static_cast<int>(n);
}

void activate(TextIn name, bool on_page_of_previous, int& table_number, int& status) {
    Printer& state = printer();
    const int number = state.find_table(name);
    // The first condition that holds gives the status. The device has to be tested before the code
    // below uses its number as an index.
    status = state.open_table != 0                        ? other_table_open
             : name.blank() || name.trimmed().size() > 10 ? bad_table_name
             : number == 0                                ? no_such_table
             : state.current_device == 0                  ? no_current_device
                                                          : printer_ok;
    if (status != printer_ok) return;
    const Table& table = *state.table(number);
    PrintDevice& device = state.devices[static_cast<std::size_t>(state.current_device - 1)];
    // The layout is made before the state is touched, so a refused layout leaves the table that
    // was active as it is.
    TableLayout layout = lay_out(table.row, table.mode, device.width, device.separator());
    if (layout.error != LayoutError::none) {
        status = field_wider_than_device;
        return;
    }
    // From here on the former table is gone: when the print file cannot be opened, no table is
    // active.
    state.active = {};
    state.answer = {};
    // A file that was opened and whose unit is still open is continued, without a new banner.
    const bool new_file = !device.on_screen() && !(device.opened && unit_is_open(device.unit));
    if (new_file) {
        const std::string_view banner = device.width == 79 ? "NARROW" : "LONG";
        open_print_file(device, banner, status);
        if (status != printer_ok) return;
    }

    bool started = on_page_of_previous;
    if (!on_page_of_previous) {
        // Setting started keeps make_room from beginning a page at the first output. Modes 2 and 3
        // serve one activation: 2 leaves started false and becomes 1, so later tables go on
        // without a page; 3 sets it and becomes 0, so later ones begin a page. PTACTS leaves the
        // mode alone.
        started = state.page_mode == 1 || state.page_mode == 3;
        if (state.page_mode >= 2) state.page_mode = state.page_mode == 2 ? 1 : 0;
    }
    state.active = {number, state.current_device, started, std::move(layout), {}, {}};
    // One image for each line on the device, so a row line that was folded in two has two images.
    state.active.images.resize(state.active.layout.lines.size());

    // The headings of the table before would count against this page.
    INIUNI(device.unit);
    MAIHDG({}, 0, false);
    SUBHDG({}, 0, false);
    TABHDG({}, 0);
    const std::vector<Text<60>> main(state.heading.lines.begin(), state.heading.lines.end());
    std::vector<Text<132>> sub(table.headers.begin(), table.headers.end());
    // Headings beyond the limit are dropped without a status; the column heads below are treated
    // alike.
    sub.resize(std::min<std::size_t>(sub.size(), sub_heading_lines));
    std::vector<Text<1310>> heads(state.active.layout.heads.begin(), state.active.layout.heads.end());
    heads.resize(std::min<std::size_t>(heads.size(), column_head_lines));
    // The shortest page has its headings, a free line behind the first two of them, and a row.
    const int shortest = to_int((device.on_screen() ? 0 : main.size() + sub.size() + 2) + heads.size() + 1);
    INIPAG(std::max(device.lines, shortest), device.width, 1, false);
    if (!device.on_screen()) {
        MAIHDG(main, to_int(main.size()), new_file);
        SUBHDG(sub, to_int(sub.size()), state.restart_sub_pages || on_page_of_previous);
        // The request to restart the sub pages is used up by the first activation on a file; one
        // on a screen leaves it pending.
        state.restart_sub_pages = false;
    }
    TABHDG(heads, to_int(heads.size()));
    table_number = number;
}

// ---- values ----

struct Place {
    // Null when the field was not found; the callers test this and leave the status as find_field
    // set it.
    const TableField* field = nullptr;
    PlacedField placed{};
    // Points into the images of the active table, so a Place must not be kept beyond the next
    // activation.
    std::string* image = nullptr;
    int line_end = 0;
};

/// Finds a field of the row; sets the status.
Place find_field(int table, int line, int sequence, int not_placed, int& status) {
    if (!is_active(table, status)) return {};
    ActiveTable& active = printer().active;
    const TableRow& row = printer().table(table)->row;
    // Lines and sequences count from 1 for the caller but from 0 in the row and the layout, hence
    // the subtractions below.
    if (line < 1 || line > to_int(row.size())) {
        status = no_such_line;
        return {};
    }
    const auto& fields = row[static_cast<std::size_t>(line - 1)];
    if (sequence < 1 || sequence > to_int(fields.size())) {
        status = no_such_field;
        return {};
    }
    for (std::size_t i = 0; i < active.layout.lines.size(); ++i)
        for (const PlacedField& placed : active.layout.lines[i])
            if (placed.line == line - 1 && placed.sequence == sequence - 1)
                return {&fields[static_cast<std::size_t>(sequence - 1)], placed, &active.images[i],
                        active.layout.lines[i].back().slot_end};
    // The caller chooses this status, so that the message fits the kind of value it was putting.
    status = not_placed;
    return {};
}

void put(const Place& place, TextIn value, int width) {
    // A negative width is raised to 0, since as an unsigned length it would let the whole text
    // through.
    const std::string_view text = value.trimmed().substr(0, static_cast<std::size_t>(std::max(width, 0)));
    // A blank value leaves the image untouched, so a row of blank values still counts as a free
    // line in PTPREC.
    if (text.empty()) return;
    const auto begin = static_cast<std::size_t>(place.placed.column - 1);
    // The image grows only as far as the text reaches: "12" at column 10 makes it 11 long.
    if (place.image->size() < begin + text.size()) place.image->resize(begin + text.size(), ' ');
    place.image->replace(begin, text.size(), text);
}

std::string separated(std::string line, const std::vector<PlacedField>& fields, char separator) {
    if (separator == 0 || fields.empty()) return line;
    line.resize(std::max(line.size(), static_cast<std::size_t>(fields.back().slot_end)), ' ');
    // slot_end counts from 1, so as an index from 0 it means the column behind the slot: 8 gives
    // column 9, the blank between two fields. The last field gets no separator. The padding above
    // makes sure that these places exist in a short line.
    for (std::size_t i = 0; i + 1 < fields.size(); ++i) line[static_cast<std::size_t>(fields[i].slot_end)] = separator;
    return line;
}

} // namespace

void PTSHDP(int mode) {
    printer().page_mode = mode;
}

void PTSFLG(int number, bool on, int& status) {
    Table* table = printer().table(number);
    status = table != nullptr ? printer_ok : no_such_table_number;
    if (table != nullptr) table->heads_on = on;
}

void PTNOPT(int number, bool fields, bool texts, int& status) {
    Table* table = printer().table(number);
    status = table != nullptr ? printer_ok : no_such_table_number;
    if (table == nullptr) return;
    table->list_fields = fields;
    table->list_nomenclature = texts;
}

void PTACTV(TextIn name, int& table, int& status) {
    activate(name, false, table, status);
}

void PTACTS(TextIn name, int& table, int& status) {
    activate(name, true, table, status);
}

void PTPIVA(int table, int line, int sequence, int value, int& status) {
    const Place place = find_field(table, line, sequence, wrong_field_integer, status);
    if (place.field == nullptr) return;
    if (place.field->type == FieldType::integer)
        put(place, edit_integer(value, place.field->width), place.field->width);
    else
        status = field_not_integer;
}

void PTPRVA(int table, int line, int sequence, float value, int& status) {
    const Place place = find_field(table, line, sequence, wrong_field_real, status);
    if (place.field == nullptr) return;
    const TableField& field = *place.field;
    if (field.type != FieldType::real)
        status = field_not_real;
    else if (field.exponent_form)
        put(place, edit_exponent(value, field.width, field.decimals, field.scale, field.exponent_digits), field.width);
    else
        put(place, edit_fixed(value, field.width, field.decimals), field.width);
}

void PTPCVA(int table, int line, int sequence, TextIn value, int& status) {
    const Place place = find_field(table, line, sequence, wrong_field_text, status);
    if (place.field == nullptr) return;
    if (place.field->type == FieldType::character)
        put(place, value, place.field->width);
    else
        status = field_not_text;
}

void PTPFTX(int table, int line, int sequence, TextIn text, int extent, int& status) {
    const Place place = find_field(table, line, sequence, wrong_field_free_text, status);
    if (place.field == nullptr) return;
    // Extent 2 allows the columns from the field to the end of its device line: from 10 to 24
    // these are 15. The field's type is not checked here.
    put(place, text, extent == 2 ? place.line_end - place.placed.column + 1 : place.placed.width);
}

void PTPREC(int table, int& status) {
    if (!is_active(table, status)) return;
    ActiveTable& active = printer().active;
    const int heads = printer().table(table)->heads_on ? 1 : 0;
    const int lines = to_int(active.images.size());
    // A row without any text is a free line and may wait for what follows it. Its images are empty
    // already, so nothing has to be cleared.
    if (std::ranges::all_of(active.images, &std::string::empty) && wait_at_page_end(lines, heads)) return;
    // Room is asked for once for the whole row, so that its folded lines stay together on a page
    // that can hold them.
    const bool writes = make_room(lines, heads);
    for (std::size_t i = 0; i < active.images.size(); ++i) {
        if (writes) write_page_line(separated(active.images[i], active.layout.lines[i], active_device().separator()));
        // Cleared even when nothing was written, otherwise the values would show up in the next
        // row.
        active.images[i].clear();
    }
}

bool PTPEND() {
    // Only the interruption ends here, so that the next row is accepted; the wish to end stays set
    // and is returned again.
    printer().answer.interrupted = false;
    return printer().answer.ended;
}

void PTPTXT(int table, TextIn text, int& status) {
    if (!is_active(table, status) || printer().answer.quiet()) return;
    if (text.blank() && wait_at_page_end(1, 0)) return;
    if (make_room(1, 0)) write_page_line(text.trimmed());
}

void PTPNEW(int table, int mode, int& status) {
    if (!is_active(table, status) || printer().answer.quiet()) return;
    const bool heads_on = printer().table(table)->heads_on;
    const bool begins = mode == 1 || mode > 2;
    if (!heads_on && !begins) return;
    // With heads switched on, modes 0 and 2 pass as they are, and 2 tells make_room to write the
    // heads here. A new page takes them as 1.
    const int heads = !heads_on ? 0 : begins ? 1 : mode;
    const TableLayout& layout = printer().active.layout;
    make_room(begins ? 0 : to_int(layout.heads.size() + layout.lines.size()), heads); // the heads and a row below them
}

void PTPLNS(int table, int lines, int heads, int& status) {
    if (!is_active(table, status) || printer().answer.quiet()) return;
    // The limit of 1 keeps the heads to a new page; a 2 would make make_room write them at this
    // place.
    make_room(lines, std::min(heads, 1));
}

void PTPNOM(int number, int& status) {
    if (!is_active(number, status) || printer().answer.quiet() || active_device().on_screen()) return;
    const Table& table = *printer().table(number);
    // Five lines cover two free ones, the title, the free line that begins a list and its first
    // entry, so the title does not stand alone at the foot of a page.
    make_room(5, 0);
    for (const char* line : {"", "", "NOMENCLATURE:"}) write_page_line(line);

    std::vector<std::string> lines;
    const int width = active_device().width;
    if (table.list_fields) {
        lines.emplace_back();
        std::size_t longest = 0;
        for (const auto& line : table.row)
            for (const TableField& field : line) longest = std::max(longest, field.name.size());
        // The texts begin 5 columns behind the longest name, but no further than half the width:
        // on 79 columns a longest name of 6 gives 11, one of 40 gives 39.
        const int column = std::min(to_int(longest) + nomenclature_gap, width / 2);
        for (const auto& line : table.row)
            for (const TableField& field : line) {
                if (field.name.empty()) continue;
                // A failure does not stop the list: the entry's status is kept and the next one is
                // tried, so the caller sees the last failure.
                if (to_int(field.name.size()) > width)
                    status = lead_too_long;
                else if (!wrap_text(field.name, field.text, width, column, lines))
                    status = text_not_wrapped;
            }
    }
    if (table.list_nomenclature && !table.nomenclature.empty()) {
        lines.emplace_back();
        for (const std::string& line : table.nomenclature)
            if (!wrap_text("", line, width, 1, lines)) status = text_not_wrapped;
    }
    // Each line asks for its own room, so a long list runs over several pages, without column
    // heads.
    for (const std::string& line : lines)
        if (make_room(1, 0)) write_page_line(line);
}

} // namespace quav
