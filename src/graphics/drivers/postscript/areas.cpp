/*
 * Fills areas by writing the outline as a path and either painting it or clipping a row of tiles
 * to it. `begin_area` accepts a style and opens an empty area, and `end_area` writes what was
 * gathered in `path_` and `area_`. Styles are solid, user patterns 3 to 7, or bitmaps from 128 on.
 * A nonzero `fill_style_` marks an open area, so it must be reset at the end.
 */
#include "graphics/drivers/postscript/postscript.h"

#include <cmath>

namespace quav {

namespace {

constexpr int bitmap_styles = 128; // from here on the prolog's bitmaps, in pairs of colours
constexpr int bitmaps = 24;        // the second half is the first one inverted
constexpr int no_pixels = 24;
constexpr int all_pixels = 25;

struct Channels {
    bool red, green, blue;
};

/// The colours of a coloured bitmap's set and unset pixels, by the number of the pair.
std::pair<Channels, Channels> colour_pair(int pair) {
    constexpr std::array<Channels, 8> colours = {{{true, true, true},    // white
                                                  {false, false, false}, // black
                                                  {true, false, false},
                                                  {false, true, false},
                                                  {false, false, true},
                                                  {false, true, true},
                                                  {true, false, true},
                                                  {true, true, false}}};
    std::size_t unset = 1;
    for (; pair >= static_cast<int>(unset) && unset < 7; ++unset) pair -= static_cast<int>(unset);
    return {colours[static_cast<std::size_t>(pair) % colours.size()], colours[unset]};
}

int bitmap_of(bool set, bool unset, int bitmap) {
    if (set && unset) return all_pixels;
    if (!set && !unset) return no_pixels;
    // Where just the unset pixels have this channel, the inverted bitmap is used: 3 becomes 15,
    // and 15 becomes 3.
    return set ? bitmap : (bitmap + bitmaps / 2) % bitmaps;
}

} // namespace

void Postscript::begin_area(int style) {
    if (fill_style_ > 0) end_area();
    if (style >= bitmap_styles) {
        style += bitmap_styles * fill_bank_;
        // Styles end below 128 + 24 = 152 without colour and below 128 + 24 * 28 = 800 with it;
        // others open no area.
        if (style >= bitmap_styles + bitmaps * (coloured_ ? 28 : 1)) return;
    } else if (style != 1 && (style < 3 || style > 7)) {
        return; // an outline: its lines are lines like any other
    }
    finish_output();
    fill_style_ = style;
    path_kind_ = Path::area;
    area_ = nothing();
    // A pattern is sent when it is first needed, not when it is defined.
    if (style >= 3 && style <= 7 && !patterns_[static_cast<std::size_t>(style)].defined) put_pattern(style);
}

void Postscript::end_area() {
    if (fill_style_ == 0) return;
    if (path_.size() > 2 || path_kind_ == Path::area_rest) write_area();
    fill_style_ = 0;
    path_.clear();
    pen_ = Pen::moved;
}

void Postscript::write_area() {
    if (fill_style_ == 1) {
        write_path(true);
        return;
    }
    // A row of tiles that covers the area, cut to it.
    const bool bitmap = fill_style_ >= bitmap_styles;
    const Pattern& pattern = patterns_[bitmap ? 0 : static_cast<std::size_t>(fill_style_)];
    const float tile_width = resolution_ * static_cast<float>(bitmap ? 8 : pattern.width);
    const float tile_height = resolution_ * static_cast<float>(bitmap ? 8 : pattern.height);
    // Starting at a multiple of the tile's width keeps the tiles of neighbouring areas in line.
    // With tiles of 32, an area from 100 to 200 starts at 96 and needs four.
    const float left = tile_width * std::trunc(area_.x_min / tile_width);
    const int count = static_cast<int>((area_.x_max + 1 - left) / tile_width) + 1;
    // Bitmaps start at or below the area's bottom and their rows count upwards; patterns start
    // above its top and count down.
    const float y = tile_height * std::trunc(bitmap ? area_.y_min / tile_height : area_.y_max / tile_height + 1);
    const int rows = static_cast<int>((bitmap ? area_.y_max + 1 - y : y - area_.y_min) / resolution_) + 1;

    write_path(false);
    put("ClP ");
    put(count);
    put(left, 1);
    put(y, 1);
    if (bitmap) {
        put_bitmaps(fill_style_ - bitmap_styles);
        put(rows);
        put("Fpdf\n");
    } else {
        put(fill_style_ - 3);
        put(pattern.width);
        put(rows);
        put("Fudf\n");
    }
}

void Postscript::put_bitmaps(int bitmap) {
    if (!coloured_) {
        put(bitmap);
        return;
    }
    // Number 27 is pair 1, white on red, with bitmap 3. Red is on in both colours and gives 25,
    // all pixels; green and blue give 3.
    const auto [set, unset] = colour_pair(bitmap / bitmaps);
    bitmap %= bitmaps;
    put(bitmap_of(set.red, unset.red, bitmap));
    put(bitmap_of(set.green, unset.green, bitmap));
    put(bitmap_of(set.blue, unset.blue, bitmap));
}

void Postscript::define_pattern(int style, int width, int height, std::span<const int> cells) {
    constexpr int most_cells = 1024;
    if (style < 3 || style > 7 || width < 1 || height < 1) return;
    Pattern& pattern = patterns_[static_cast<std::size_t>(style)];
    pattern.width = std::min(width, most_cells);
    // The width is cut first, then the height to what still fits: 100 by 20 becomes 100 by 10.
    // Missing cells become 0, surplus ones are dropped.
    pattern.height = std::min(height, most_cells / pattern.width);
    pattern.cells.assign(cells.begin(), cells.end());
    pattern.cells.resize(static_cast<std::size_t>(pattern.width * pattern.height), 0);
    // Makes the next area of this style send the new cells.
    pattern.defined = false;
}

} // namespace quav
