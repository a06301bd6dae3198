/*
 * Builds a program's opening banner as lines in memory, then writes them to a unit, or through
 * WINLIN when that is the output unit. BANNER picks a format from the header word and the batch
 * flag, has the narrow or wide heading placed and framed, and adds identification, notes, the rest
 * of the title and site addresses below. The line to go on with is passed from block to block, so
 * lower blocks move down as upper ones grow. Upper case and the cut to the page width are applied
 * at the very end.
 */
#include "services/run/banner.h"

#include "services/output/boxes.h"
#include "services/output/fatal.h"
#include "services/run/blockletters.h"
#include "services/system/identity.h"
#include "services/system/settings.h"
#include "services/system/units.h"
#include "services/text/dates.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

namespace quav {
namespace {

constexpr int wide_columns = 131;
constexpr int narrow_columns = 79;

// clang-format off
/// The family's name, with three blanks between the letters.
constexpr std::array<std::string_view, 10> family_letters = {
    "**         **   ******   ***********    ************    ********** ",
    "***       ***   ******   ************   ************   ************",
    "****     ****     **     **        **        **        **        **",
    "** **   ** **     **     **        **        **        **        **",
    "**  ** **  **     **     ************        **        **        **",
    "**   ***   **     **     ***********         **        **        **",
    "**    *    **     **     **     **           **        **        **",
    "**         **     **     **      **          **        **        **",
    "**         **   ******   **       **         **        ************",
    "**         **   ******   **        **        **         ********** ",
};
// clang-format on
constexpr std::size_t first_letter_columns = 13;

struct Format {
    bool spaced = false; ///< more blank lines, and a page control in front
    bool narrow = true;  ///< 79 columns
    bool small = false;  ///< no big family letters
};

// A known word wins over the batch flag: SHORT stays short in a batch run. An unknown word gives
// the wide form in batch and the short one otherwise.
Format format_of(TextIn header, bool batch) {
    if (header == "SHORT") return {};
    if (header == "SHORT/SMALL") return {false, true, true};
    if (header == "NARROW" || header == "NARR") return {true, true, false};
    if (header == "NARROW/SMALL") return {true, true, true};
    if (header == "LONG" || header == "WIDE" || batch) return {true, false, false};
    return {};
}

/// The lines of a banner; the page grows with what is put on it.
class BannerPage {
public:
    // Replaces just the columns that the text covers, so several pieces can share a line. A column
    // below 1, which centre can compute for a long text, becomes 1.
    void put(int line, int column, TextIn text) {
        column = std::max(column, 1);
        at(line).sub(column, column + text.length() - 1) = text;
    }
    /// Also blanks what stands behind.
    void put_to_end(int line, int column, const std::string& text) { at(line).sub(column, wide_columns) = text; }
    // Half the length, rounded down, goes to the left of the column: 10 characters at column 65
    // take 60 to 69.
    void centre(int line, int column, TextIn text) {
        const std::string_view trimmed = text.trimmed();
        put(line, column - static_cast<int>(trimmed.size()) / 2, trimmed);
    }
    /// A frame with sides and edges of a thickness.
    void frame(int top, int bottom, int left, int right, int thickness) {
        // Contents too wide for a frame give a left edge below 1, and the banner then goes without
        // one.
        if (left < 1) return;
        // The smallest distance to the four edges decides: with thickness 2, cells at distance 0
        // or 1 get a star and the inside stays as written.
        for (int line = top; line <= bottom; ++line)
            for (int column = left; column <= right; ++column)
                if (std::min({line - top, bottom - line, column - left, right - column}) < thickness)
                    at(line).put(column, '*');
    }
    // Lines count from 1 and are added on demand, so asking for a line is enough to create it. The
    // result refers into the vector, and a later call that adds lines may move its storage, so it
    // has to be used before that.
    TextOut at(int line) {
        if (static_cast<std::size_t>(line) > lines_.size()) lines_.resize(static_cast<std::size_t>(line));
        return lines_[static_cast<std::size_t>(line - 1)];
    }

private:
    std::vector<Text<wide_columns>> lines_;
};

/// Family, name and title for 131 columns; the result is the line to go on with.
int put_wide_heading(BannerPage& page, TextIn name, TextIn title) {
    constexpr int centre = 65;
    for (std::size_t row = 0; row < family_letters.size(); ++row)
        page.put(7 + static_cast<int>(row), 32, family_letters[row]);

    std::array<Text<wide_columns>, 7> letters;
    int width = 0;
    BLKLET(name, '*', letters, width, wide_columns);
    for (std::size_t row = 0; row < letters.size(); ++row)
        page.put(24 + static_cast<int>(row), centre - width / 2, letters[row].trimmed());
    // The frame first fits the name and is widened for a longer title. A name 40 columns wide
    // gives the edges 38 and 92; a title of 60 characters asks for 101 on the right, so they
    // become 28 and 102.
    int left = 58 - width / 2;
    int right = 72 + width - width / 2;

    const int length = TRIMLN(title);
    page.centre(33, centre, title);
    if (right < 71 + length - length / 2) {
        left = 58 - length / 2;
        right = 72 + length - length / 2;
    }
    page.frame(20, 37, left, right, 2);
    return 40;
}

/// The same for 79 columns.
int put_narrow_heading(BannerPage& page, const Format& format, TextIn name, TextIn title) {
    constexpr int centre = 40;
    const int step = format.small && format.spaced ? 3 : 2;
    int top = 3;
    int name_line;
    // With both edges at the centre, the test on the name below holds for any length, so the large
    // form gets its frame from the name.
    int left = centre;
    int right = centre;
    if (format.small) {
        page.put(top + step, 33, "M  I  R  T  O");
        name_line = top + 2 * step;
        left = 28;
        right = 51;
    } else {
        // One of the three blanks behind the first letter is dropped, which brings the rows to 66
        // columns and places them at 7 to 72 of 79.
        for (std::size_t row = 0; row < family_letters.size(); ++row)
            page.put(4 + static_cast<int>(row), 7, std::string(family_letters[row]).erase(first_letter_columns, 1));
        top = format.spaced ? 20 : 16;
        name_line = top + 2;
    }

    std::string spaced_name;
    // At most 30 characters are taken, and the blank after each doubles the width. Starting as
    // many columns before the centre as the name has characters balances it: 8 characters fill
    // columns 32 to 47 in a frame from 27 to 52.
    for (const char c : name.trimmed().substr(0, 30)) spaced_name += {c, ' '};
    const int name_length = TRIMLN(name);
    page.put(name_line, centre - name_length, spaced_name);
    if (right < name_length + 44) {
        left = 35 - name_length;
        right = name_length + 44;
    }

    const int title_line = name_line + step;
    const int length = TRIMLN(title);
    page.centre(title_line, centre, title);
    if (right < 45 + length - length / 2) {
        left = 35 - length / 2;
        right = 45 + length - length / 2;
    }
    const int bottom = title_line + step;
    page.frame(top, bottom, left, right, 1);
    return bottom + (format.spaced ? 4 : 2);
}

/// Program on the left, machine and site on the right, in five lines from `line` on.
void put_identification(BannerPage& page, int line, int left, int right, TextIn program_id, TextIn release_date,
                        TextIn implementation_update, TextIn user) {
    Text<11> date;
    Text<8> time;
    DATTXT(date);
    TIMTXT(time);
    Text<25> installation;
    Text<25> processor;
    Text<25> system;
    bool capitals = false;
    SYSIDT(installation, processor, system, capitals);
    // The left column has to go first, because put_to_end blanks the rest of the line and would
    // erase the right column. A left text that is too long is overwritten where the right column
    // begins.
    page.put_to_end(line, left, "Program id   : " + program_id.str());
    page.put_to_end(line + 1, left, "Release date : " + release_date.str());
    page.put_to_end(line + 2, left, "Access time  : " + date.str() + " " + time.str());
    if (!user.blank()) page.put_to_end(line + 3, left, "User id      : " + user.str());
    page.put_to_end(line, right, "Computer         : " + processor.str());
    page.put_to_end(line + 1, right, "Impl. update     : " + implementation_update.str());
    page.put_to_end(line + 2, right, "Operating system : " + system.str());
    page.put_to_end(line + 4, right, "Installation     : " + installation.str());
}

} // namespace

void BANNER(int unit, TextIn name, TextIn title, TextIn program_id, TextIn implementation_update, TextIn special_notes,
            TextIn release_date, TextIn header) {
    if (header == "NONE") return;
    Text<20> user;
    bool batch = false;
    USRMOD(user, batch);
    const Format format = format_of(header, batch);
    const int columns = format.narrow ? narrow_columns : wide_columns;
    const int left = format.narrow ? 3 : 16;

    BannerPage page;
    if (format.spaced) page.put(1, 1, "1");
    int line = format.narrow ? put_narrow_heading(page, format, name, title.sub(1, 80))
                             : put_wide_heading(page, name, title.sub(1, 80));
    // The title is used in three parts: characters 1 to 80 stand in the frame, 81 to 160 centred
    // below it, and 161 to 255 at the left margin after the notes.
    if (const TextIn second = title.sub(81, 160); !second.blank()) {
        page.centre(line, format.narrow ? 40 : 65, second);
        line += format.narrow && format.spaced ? 3 : 2;
    }

    line += format.spaced ? 4 : 2;
    put_identification(page, line, left, format.narrow ? 43 : 80, program_id, release_date, implementation_update,
                       user);
    // The identification takes five lines. From here on last follows the lowest line in use, which
    // decides how many lines are written.
    int last = line + 4;
    if (!special_notes.blank()) {
        last = line + (format.spaced ? 7 : 6);
        page.put(last, left, "Special notes for this program version :");
        // Notes of 120 characters give three lines, which start at characters 1, 51 and 101.
        constexpr int piece = 50;
        for (int i = 1; i <= TRIMLN(special_notes); i += piece)
            page.put(++last, left + 3, special_notes.sub(i, i + piece - 1));
    }

    line = last + (format.spaced ? 3 : 2);
    if (const TextIn third = title.sub(161, 255); !third.blank()) {
        page.put(line, left, third);
        last = line;
    }
    std::array<Text<50>, 5> addresses;
    int count = 0;
    SITCFG("GET", "LOCAL-ADDRESSES", addresses, static_cast<int>(addresses.size()), count);
    // Addresses start one line below the place of the third title part, whether or not that part
    // is there.
    for (int i = 0; i < count; ++i) page.put(last = line + i + 1, left + 3, addresses[static_cast<std::size_t>(i)]);

    int output = 0;
    WLKUNI(2, 0, output);
    // Runs two lines past the last one; at() supplies them as blank lines.
    for (int i = 1; i <= last + 2; ++i) {
        // At least one column is kept, so a blank line is written as a single blank. The text is a
        // part of the page itself, so UPCASE changes it in place.
        const TextOut text = page.at(i).sub(1, std::clamp(TRIMLN(page.at(i)), 1, columns));
        if (LETCAS()) UPCASE(text);
        if (unit == output)
            WINLIN(0, text);
        else
            write_line(unit, text);
    }
    if (unit == output) WINLIN(1, " ");
}

} // namespace quav
