/*
 * Turns fill styles into the interiors of a CGM metafile, and writes pattern tables and rows of
 * pixels. choose_interior combines the style with the class and bank set before, and a generated
 * pattern goes into the table ahead of the index that selects it. Pattern indices 1 to 8 belong to
 * styles 3 to 10, whose cells and sizes come through define_pattern; 9 to 32 belong to the
 * generated patterns. The object remembers the size, the indices and the generated patterns it
 * wrote, so that they are written again just when they change.
 */
#include "graphics/drivers/cgm/cgm.h"

#include <algorithm>

namespace quav {

namespace {

constexpr int first_generated = 128; // fill styles from here on are two colours in one of these patterns
constexpr int generated_patterns = 24;

/// Eight rows of eight pixels, the leftmost in the highest bit. The second dozen has the two colours exchanged.
constexpr std::array<std::array<int, 8>, 12> bitmaps = {{
    {0x88, 0x50, 0x22, 0x50, 0x88, 0x00, 0x22, 0x00},
    {0xF8, 0x88, 0x88, 0x88, 0xF8, 0x00, 0x02, 0x00},
    {0x10, 0x28, 0x44, 0x92, 0x44, 0x28, 0x10, 0x01},
    {0x8F, 0x50, 0x20, 0x50, 0x8F, 0x88, 0x88, 0x88},
    {0x08, 0x08, 0x3E, 0x22, 0xE3, 0x22, 0x3E, 0x08},
    {0x1C, 0x22, 0x41, 0x80, 0x80, 0x80, 0x41, 0x22},
    {0x18, 0x24, 0x42, 0x81, 0x18, 0x24, 0x42, 0x81},
    {0x88, 0x44, 0x22, 0x11, 0x11, 0x22, 0x44, 0x88},
    {0x1F, 0x11, 0x11, 0x11, 0xF1, 0x11, 0x11, 0x11},
    {0xFF, 0x80, 0x80, 0x80, 0xFF, 0x08, 0x08, 0x08},
    {0x88, 0x50, 0x20, 0x10, 0x08, 0x04, 0x02, 0x05},
    {0x11, 0x0A, 0x04, 0x08, 0x10, 0x20, 0x40, 0xA0},
}};

} // namespace

void Cgm::set_fill_class(int fill_class, int bank) {
    fill_class_ = fill_class;
    fill_bank_ = bank;
}

Cgm::Interior Cgm::choose_interior(int style) {
    constexpr int hatched = 1;
    constexpr int highest_defined = 10;
    if (style <= 2) return style == 1 ? solid : hollow;
    // Each bank lies 128 codes further on: style 130 in bank 2 is code 386. Styles below 128 are
    // the same in every bank.
    const int code = style >= first_generated ? style + first_generated * fill_bank_ : style;
    if (fill_class_ == hatched) {
        if (code < first_generated) return hollow;
        write_changed(cgm::hatch_index, code - 127, written_.hatch);
        return hatch;
    }
    // Codes 11 to 127 have neither defined cells nor a generated pattern and stay hollow.
    if (code <= highest_defined)
        use_pattern(code - 2, pattern_sizes_[static_cast<std::size_t>(code)]);
    else if (code < first_generated)
        return hollow;
    else
        use_pattern(generated_pattern(code), {8, 8});
    return pattern;
}

void Cgm::use_pattern(int index, Size size) {
    if (size != declared_size_) {
        declared_size_ = size;
        write(cgm::pattern_size, 0.0F, static_cast<float>(size.rows) * pixel_size_[1],
              static_cast<float>(size.columns) * pixel_size_[0], 0.0F);
    }
    write_changed(cgm::pattern_index, index, written_.pattern);
}

/// The pattern's index. A code is a bitmap and a pair of colours: (1, 0), (2, 0), (2, 1), (3, 0) ...
int Cgm::generated_pattern(int code) {
    constexpr int highest = 671;
    const int number = code - first_generated > highest ? 0 : code - first_generated;
    const int slot = number % generated_patterns;
    const int index = slot + 9;
    // Code 386 is number 258: slot 18 and pair 10. The loop takes 1, 2, 3 and 4 from 10, which
    // leaves the colours (5, 0). The highest number, 671, gives (7, 6).
    int set = 1;
    int unset = number / generated_patterns;
    while (unset >= set) unset -= set++;
    // A slot holds one pair of colours at a time, and a new pair overwrites its table entry. The
    // set colour is at least 1, so a held 0 matches no pair.
    int& held = generated_[static_cast<std::size_t>(slot)];
    if (held == set + 8 * unset) return index;
    held = set + 8 * unset;

    const auto& rows = bitmaps[static_cast<std::size_t>(slot) % bitmaps.size()];
    // The slot alone decides the exchange, so the pair is noted above as it was before: slot 18
    // draws bitmap 6 with colour 0 for its set bits and 5 for the others.
    if (slot >= static_cast<int>(bitmaps.size())) std::swap(set, unset);
    std::vector<int> cells;
    for (const int row : rows)
        for (int bit = 7; bit >= 0; --bit) cells.push_back((row >> bit & 1) != 0 ? set : unset);
    write_pattern(index, {8, 8}, cells);
    return index;
}

void Cgm::write_pattern(int index, Size size, std::span<const int> cells) {
    write_line();
    file_->begin(cgm::pattern_table);
    for (const int value : {index, size.columns, size.rows, 0}) file_->put(value);
    if (encoding_ == cgm::Encoding::characters) file_->put(0);
    file_->put_cells(cells);
    file_->end();
}

void Cgm::define_pattern(int style, int width, int height, std::span<const int> cells) {
    // Style 3 has index 1, as choose_interior expects. Styles outside the table of sizes are
    // ignored.
    if (style < 3 || style >= static_cast<int>(pattern_sizes_.size())) return;
    pattern_sizes_[static_cast<std::size_t>(style)] = {width, height};
    write_pattern(style - 2, {width, height}, cells);
}

void Cgm::pixel_row(int column, int row, std::span<const int> colours) {
    write_line();
    const auto corner = [&](std::size_t x, int y) {
        return Point{static_cast<float>(column + static_cast<int>(x)) * pixel_size_[0],
                     static_cast<float>(y) * pixel_size_[1], 0};
    };
    file_->begin(cgm::cell_array);
    // Two opposite corners, then a third: three colours at column 10, row 5 give (10, 5), (13, 4)
    // and (13, 5), counted in pixels. The cells run from the first corner towards the third.
    for (const Point& p : {corner(0, row), corner(colours.size(), row - 1), corner(colours.size(), row)}) file_->put(p);
    for (const int value : {static_cast<int>(colours.size()), 1, 0}) file_->put(value);
    constexpr int packed = 1;
    if (encoding_ != cgm::Encoding::clear_text) file_->put(encoding_ == cgm::Encoding::binary ? packed : 0);
    file_->put_cells(colours);
    file_->end();
}

} // namespace quav
