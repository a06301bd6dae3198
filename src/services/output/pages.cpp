/*
 * Lays out text as numbered pages on a print unit, or as plain lines in the print window. One
 * shared state holds the page size, the three heading blocks and the count of used lines, which
 * put_line and put_screen_line raise and the page change routines compare with the page length.
 * INIPRT has to run first: while the unit is 0, the routines that set the layout, define headings
 * or write stop the run through PAGERR. A printed page opens with a control character and its
 * headings, a screen page at most with the table heading.
 */
#include "services/output/pages.h"

#include "services/output/boxes.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/system/options.h"
#include "services/system/units.h"
#include "services/text/dates.h"
#include "services/text/editing.h"
#include "services/text/numbers.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

namespace quav {

namespace {

constexpr int endless = 100000;  // lines of a page when there is no paging
constexpr int shortest_page = 2; // a shorter one has no room for a line feed
constexpr int normal_width = 132;
// One column less than a normal line, because put_line sets a carriage-control blank in front: 1 +
// 131 = 132.
constexpr int printed_width = 131; // of a normal line, and of every main and sub heading
constexpr int narrow_width = 79;   // selects the narrow heading layout

struct Heading {
    std::vector<std::string> lines;
    int page = 0; // number of the current page
    int count() const { return static_cast<int>(lines.size()); }
};

struct Pages {
    int unit = 0; // 0: not set up
    int length = 60;
    int width = normal_width;
    int spacing = 1;
    // Starts as high as the longest page, so that the first line written finds the page full and
    // begins one, even without paging.
    int used = endless;
    int width_class = 2;
    char page_change = '\f';
    Heading main;
    Heading sub;
    Heading table;
    int heading_lines() const { return main.count() + sub.count() + table.count(); }
};
Pages state;

void check_set_up(TextIn routine) {
    if (state.unit == 0) PAGERR(routine, "IMPERMISSIBLE FORTRAN UNIT NO.", 0);
}

// ---- headings ----

int heading_width() {
    // Class 3 pages may be wider than 132 columns, but the heading lines are built in a text of
    // 132, so they stay at 131.
    return state.width_class == 3 ? printed_width : state.width;
}

struct Columns {
    int first;
    int last;
    int count() const { return std::max(last - first + 1, 0); }
};

// The text stands between date and time on the left and the page number on the right. At width 132
// it has columns 36 to 117, which is 82 characters, and the page label begins at 121.
Columns main_text_columns() {
    return heading_width() == narrow_width ? Columns{19, 66} : Columns{36, heading_width() - 15};
}

// Ends four columns before the main text, because the label of the sub page is four characters
// longer.
Columns sub_text_columns() {
    return heading_width() == narrow_width ? Columns{19, 62} : Columns{36, heading_width() - 19};
}

// The heading is a part of the state, so heading_lines() already counts the new lines when the
// total is compared with the page length. At least one line must be left for text.
void define(Heading& heading, TextIn routine, TextsIn texts, int n, int most, TextIn too_many) {
    if (n > most) PAGERR(routine, too_many, n);
    heading.lines.clear();
    for (int i = 0; i < n; ++i) heading.lines.push_back(texts[static_cast<std::size_t>(i)].str());
    if (state.heading_lines() >= state.length)
        PAGERR(routine, "PAGE SIZE LESS THAN HEADING SIZE", state.heading_lines());
}

// The number, six columns wide, overwrites the trailing blank of the label. At width 79 the label
// "PAGE: " takes columns 68 to 73 and the number 73 to 78.
void put_page_number(TextOut line, TextIn label, int number) {
    const int w = heading_width();
    line.sub(w - 5 - label.length(), w - 6) = label;
    line.sub(w - 6, w - 1) = edit_integer(number, 6);
}

std::string main_heading_line(int i) {
    Text<normal_width> line;
    line.sub(main_text_columns().first, main_text_columns().last) = state.main.lines[static_cast<std::size_t>(i)];
    if (i == 0) {
        Text<11> date;
        Text<8> time;
        DATTXT(date);
        TIMTXT(time);
        if (heading_width() == narrow_width) {
            line.sub(1, 11) = date;
            // Five columns hold hours and minutes; the seconds are cut.
            line.sub(13, 17) = time;
        } else {
            line.sub(1, 17) = "DATE: " + date.str();
            line.sub(19, 32) = "TIME: " + time.str();
        }
        put_page_number(line, "PAGE: ", state.main.page);
    }
    return std::string(line.view());
}

std::string sub_heading_line(int i) {
    Text<normal_width> line;
    line.sub(sub_text_columns().first, sub_text_columns().last) = state.sub.lines[static_cast<std::size_t>(i)];
    if (i == state.sub.count() - 1) put_page_number(line, "SUB PAGE: ", state.sub.page);
    return std::string(line.view());
}

// ---- writing ----

/// The part of a text that has room in so many columns; at least one character.
TextIn cut(TextIn text, int columns) {
    return text.sub(1, std::max(columns, 1));
}

/// One counted line on the print unit, behind the carriage-control column.
void put_line(TextIn line) {
    write_line(state.unit, " " + std::string(line.view()));
    ++state.used;
}

void put_screen_line(TextIn line) {
    PRTWNL(line, std::max(line.length(), 1));
    ++state.used;
}

int line_columns() {
    return state.width_class == 3 ? state.width : std::min(state.width, printed_width);
}

void put_table_heading() {
    for (const std::string& line : state.table.lines) put_line(cut(line, line_columns()));
}

void put_screen_table_heading(int columns) {
    for (const std::string& line : state.table.lines) put_screen_line(cut(line, columns));
}

// Lines that would exactly fill the page already cause a change: of 60 lines with single spacing,
// 54 used and 5 wanted stay, 55 used and 5 wanted do not. The sum has 64 bits because callers
// choose both n and the used count, and an int could overflow.
bool page_change_due(int n) {
    return n == 0 || state.used + std::int64_t{state.spacing} * n >= state.length;
}

// The control character gets a line of its own that is not counted. Page numbers rise before the
// headings are built, which is why a reset to 0 gives page 1; a heading without lines keeps its
// number.
void begin_page() {
    state.used = 0;
    write_line(state.unit, std::string_view(&state.page_change, 1));
    if (state.main.count() > 0) ++state.main.page;
    if (state.sub.count() > 0) ++state.sub.page;
}

} // namespace

// Drops headings, page numbers and layout as well, so a unit set by INIUNI has to be set again
// afterwards.
void INIPRT() {
    state = {};
    state.unit = 6;
    int status = 0;
    int lines = 0;
    OPTINT("PRINT-PAGESIZE", lines, status);
    if (status == option_found) state.length = lines < 1 ? endless : std::max(lines, shortest_page);
    if (status == option_no_number) tell(1, "The option PRINT-PAGESIZE is no number of lines. Pages have 60.");
    Text<10> form_feed;
    OPTTXT("PRINT-FORMFEED", form_feed, status);
    TXTCNV(form_feed, "Upper");
    if (status == option_found && TextIn(form_feed) == "FORTRAN") state.page_change = '1';
}

void INIUNI(int unit) {
    check_set_up("INIUNI");
    if (unit < 1 || unit > 99) PAGERR("INIUNI", "IMPERMISSIBLE FORTRAN UNIT NO.", unit);
    state.unit = unit;
}

// The checks count the headings defined so far: with 6 heading lines and a length of 60, spacing
// may be 1 to 53. A width above 132 needs SETPGM(3) beforehand. Heading texts are not measured
// again for the new width.
void INIPAG(int length, int width, int spacing, bool) {
    check_set_up("INIPAG");
    if (state.width_class < 1 || state.width_class > 3) state.width_class = 2;
    if (length <= state.heading_lines()) PAGERR("INIPAG", "PAGE SIZE LESS THAN HEADING SIZE", state.heading_lines());
    if (width > normal_width && state.width_class < 3) PAGERR("INIPAG", "TOO MANY CHARACTERS PER LINE", width);
    if (spacing < 1 || spacing >= length - state.heading_lines())
        PAGERR("INIPAG", "IMPERMISSIBLE NO. OF LINFEEDS", spacing);
    state.length = length;
    state.width = width;
    state.spacing = spacing;
}

void MAIHDG(TextsIn texts, int n, bool reset) {
    check_set_up("MAIHDG");
    define(state.main, "MAIHDG", texts, n, 5, "TOO MANY LINES IN MAIN HEADING");
    for (const std::string& line : state.main.lines)
        if (TextIn(line).length() > main_text_columns().count())
            PAGERR("MAIHDG", "MAIN HEADING LINE TOO LONG", TextIn(line).length());
    if (reset) state.main.page = 0;
}

void SUBHDG(TextsIn texts, int n, bool reset) {
    check_set_up("SUBHDG");
    // Its lines hold names that a user gave: what has no room is cut when the page is written.
    define(state.sub, "SUBHDG", texts, n, 5, "TOO MANY LINES IN SUB HEADING");
    if (reset) state.sub.page = 0;
}

void TABHDG(TextsIn texts, int n) {
    check_set_up("TABHDG");
    define(state.table, "TABHDG", texts, n, 15, "TOO MANY LINES IN TABLE HEADING");
    for (const std::string& line : state.table.lines)
        if (TextIn(line).length() > state.width) PAGERR("TABHDG", "TABLE HEADING LINE TOO LONG", TextIn(line).length());
}

int GETPGL() {
    return state.length;
}

int GETLNU() {
    return state.used;
}

// A count that reaches the page length makes the next WRLINE or WRSCR begin a page.
void SETLNU(int lines) {
    state.used = lines;
}

void SETPGM(int width_class) {
    state.width_class = width_class;
}

void WRLINE(TextIn text) {
    check_set_up("WRLINE");
    const TextIn line = text.trimmed();
    if (line.length() > state.width) {
        // The loop below writes five lines without looking at the page length, so room for them is
        // asked for beforehand.
        CHGPAG(5);
        for (const std::string& warning :
             {std::string(), std::string(), std::string(), std::string("  ***WARNING*** FROM PRINT MODULE. "),
              " NEXT LINE HAS " + edit_integer(line.length(), 4) + " CHARACTERS - TRUNCATED TO" +
                  edit_integer(state.width, 4)}) {
            write_line(state.unit, warning);
            ++state.used;
        }
    }
    if (state.used >= state.length) CHGPAG(0);
    put_line(line.sub(1, line_columns()));
    // These blank lines may run past the page length; the next call then finds the page full.
    for (int i = 1; i < state.spacing; ++i) put_line("");
}

void CHGPAG(int n) {
    check_set_up("CHGPAG");
    if (!page_change_due(n)) return;
    begin_page();
    const int columns = std::min(state.width, printed_width);
    for (int i = 0; i < state.main.count(); ++i) put_line(cut(main_heading_line(i), columns));
    for (int i = 0; i < state.sub.count(); ++i) put_line(cut(sub_heading_line(i), columns));
    put_table_heading();
}

// Unlike CHGPAG, it sets a blank line after the main and the sub heading, and the mode decides on
// the table heading. Mode 2 repeats that heading even when the page goes on.
void NEWPAG(int n, int table_mode) {
    check_set_up("NEWPAG");
    if (!page_change_due(n)) {
        if (table_mode == 2) put_table_heading();
        return;
    }
    begin_page();
    const int columns = std::min(heading_width(), printed_width);
    for (int i = 0; i < state.main.count(); ++i) put_line(cut(TextIn(main_heading_line(i)).trimmed(), columns));
    if (state.main.count() > 0) put_line("");
    for (int i = 0; i < state.sub.count(); ++i) put_line(cut(TextIn(sub_heading_line(i)).trimmed(), columns));
    if (state.sub.count() > 0) put_line("");
    if (table_mode > 0) put_table_heading();
}

void WRSCR(TextIn text) {
    check_set_up("WRSCR");
    const TextIn line = text.trimmed();
    if (line.length() > state.width) {
        CHGSCR(5);
        // The one warning line counts as five, the number asked of CHGSCR.
        state.used += 5;
        PRTWNL("** Print WARNING: Next line truncated", 37);
    }
    if (state.used >= state.length) CHGSCR(0);
    put_screen_line(line.sub(1, state.width));
    for (int i = 1; i < state.spacing; ++i) put_screen_line(" ");
}

void CHGSCR(int n) {
    check_set_up("CHGSCR");
    if (!page_change_due(n)) return;
    state.used = 0;
    put_screen_table_heading(std::min(state.width, normal_width));
}

void NEWSCR(int n, int table_mode) {
    check_set_up("NEWSCR");
    const bool due = page_change_due(n);
    if (due) state.used = 0;
    if ((due && table_mode > 0) || table_mode == 2) put_screen_table_heading(state.width);
}

// Asks WLKUNI for the unit to report on, since the print unit may not be set up. Callers have no
// code for a failed check, so control must not come back from here.
void PAGERR(TextIn routine, TextIn message, int value) {
    int output = 0;
    WLKUNI(2, 0, output);
    write_line(output, "***** ILLEGAL USE OF \"LUDRAS\" MODULE *****");
    write_line(output, "      SUBROUTINE: " + routine.str());
    write_line(output, "     " + message.str() + " " + std::to_string(value));
    WINDUP();
    WALK();
    EXITST(1);
}

} // namespace quav
