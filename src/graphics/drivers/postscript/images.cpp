/*
 * Writes pixel rows, cell images and fill patterns as hexadecimal strings, each followed by the
 * name of a procedure. Rows enter through pixel_row, which takes them as cells of an image between
 * begin_cells and end_cells, and otherwise as rows placed one by one in a pixel block. These ways
 * and put_pattern share the run encoding behind put_cells. The counts of cells and pixels stay in
 * the object, so an image row or a block can span several calls.
 */
#include "graphics/drivers/postscript/postscript.h"

namespace quav {

namespace {

constexpr int repeated = 128; // added to the length of a run
constexpr int longest_run = 127;

} // namespace

void Postscript::pixel_row(int column, int row, std::span<const int> colours) {
    if (image_.open) {
        // An image row may come in several pieces: the string opens with the first and closes once
        // row_length cells are in.
        if (image_.written == 0) put("<");
        put_cells(colours);
        image_.written += static_cast<int>(colours.size());
        if (image_.written >= image_.row_length) {
            put("> PhP\n");
            image_.written = 0;
        }
        return;
    }
    // The count is tested before a row is written, so a block can pass this number by the length
    // of its last row.
    constexpr int most_pixels = 10000; // of one block
    if (!pixels_open_) {
        finish_output();
        put("PsS\n");
        pixels_open_ = true;
        pixels_written_ = 0;
    } else if (pixels_written_ > most_pixels) {
        put("PxE PsS\n");
        pixels_written_ = 0;
    }
    put(static_cast<float>(column) * resolution_, 1);
    put(static_cast<float>(row) * resolution_, 1);
    put("<");
    put_cells(colours);
    put("> ");
    put(static_cast<int>(colours.size()));
    put("PxW\n");
    pixels_written_ += static_cast<int>(colours.size());
}

void Postscript::begin_cells(int column, int row, int columns, int rows, int cell_width, int cell_height) {
    finish_output();
    const float width = static_cast<float>(columns * cell_width) * resolution_;
    const float height = static_cast<float>(cell_height) * resolution_;
    const float left = static_cast<float>(column) * resolution_;
    const float bottom = static_cast<float>(row) * resolution_;
    const float top = bottom + static_cast<float>(rows) * height;
    const int x = static_cast<int>(left + 0.5F);
    put(width, 3);
    put(height, 3);
    put(x);
    // This is the lower edge of the top row: 4 rows 10 units high from bottom 100 have their top
    // at 140 and give 130.
    put(static_cast<int>(top - height + 0.5F));
    put(columns);
    put("PhS\n");
    image_ = {true, columns, 0};
    drawn_.widen({static_cast<float>(x), bottom, 0});
    drawn_.widen({static_cast<float>(x) + width, top, 0});
}

void Postscript::end_cells() {
    put("PxE\n");
    image_.open = false;
    pen_ = Pen::moved;
}

void Postscript::put_pattern(int style) {
    Pattern& pattern = patterns_[static_cast<std::size_t>(style)];
    put(style - 3);
    put("<");
    put_cells(pattern.cells);
    put("> ");
    put(static_cast<int>(pattern.cells.size()));
    put("UdP\n");
    // Holds until start_page clears it, because the restore at the end of a page drops the
    // definition.
    pattern.defined = true;
}

// Cells go into a string of hexadecimal bytes, 0 to 127 a level, above it a run of the level before.
void Postscript::put_cells(std::span<const int> colours) {
    if (coloured_)
        put_coloured_cells(colours);
    else
        put_grey_cells(colours);
}

void Postscript::put_byte(int value) {
    constexpr std::string_view digits = "0123456789abcdef";
    const char text[] = {digits[static_cast<std::size_t>(value / 16 % 16)],
                         digits[static_cast<std::size_t>(value % 16)]};
    put(std::string_view(text, 2));
}

// A new level is written once and the equal cells after it are counted. Three white cells give
// 25500 / 200 = 127 and then a run of 2, thus 7f82.
void Postscript::put_grey_cells(std::span<const int> colours) {
    int previous = -1;
    int run = 0;
    const auto end_run = [&] {
        if (run > 0) put_byte(repeated + run);
        run = 0;
    };
    for (const int index : colours) {
        const int level = grey(index) / 200;
        if (level == previous) {
            // 128 + 127 = 255 is the most a byte holds. The previous level stays, so the next
            // equal cell starts another run.
            if (++run == longest_run) end_run();
        } else {
            end_run();
            put_byte(level);
            previous = level;
        }
        if (file_.column() > 70) put("\n");
    }
    end_run();
}

// The three channels share one string but have separate runs, so a run is written, by looking
// ahead, at the cell where it starts. That channel then stays silent while covered counts down.
// Three cells of 255, 0, 0 give 7f0000 and then 828282.
void Postscript::put_coloured_cells(std::span<const int> colours) {
    struct Channel {
        int Rgb::*part;
        int previous = -1;
        int covered = 0; // cells that the last run still stands for
    };
    std::array<Channel, 3> channels = {{{&Rgb::red}, {&Rgb::green}, {&Rgb::blue}}};
    for (std::size_t i = 0; i < colours.size(); ++i) {
        for (Channel& channel : channels) {
            const auto level = [&](std::size_t cell) { return colour(colours[cell]).*channel.part / 2; };
            if (channel.covered > 0) {
                --channel.covered;
            } else if (level(i) == channel.previous) {
                int run = 1;
                while (run < longest_run && i + static_cast<std::size_t>(run) < colours.size() &&
                       level(i + static_cast<std::size_t>(run)) == channel.previous)
                    ++run;
                put_byte(repeated + run);
                channel.covered = run - 1;
            } else {
                channel.previous = level(i);
                put_byte(channel.previous);
            }
        }
        if (file_.column() > 70) put("\n");
    }
}

} // namespace quav
