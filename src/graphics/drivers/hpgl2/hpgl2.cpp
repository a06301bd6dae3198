/*
 * Opens the plot, starts and ends its pages and keeps its colours and patterns. The constructor
 * reads the options, fixes the paper and writes the job's beginning; pictures then run from
 * begin_picture to end_picture, clear goes to a new page and finish ends the job. A new page makes
 * the written attributes unknown, so that drawing sends them again. Output goes through the put
 * functions into one plot file, which is flushed at the ends of pages and pictures.
 */
#include "graphics/drivers/hpgl2/hpgl2.h"

#include "graphics/drivers/shared/numbers.h"
#include "graphics/drivers/shared/tables.h"

#include <algorithm>

namespace quav {

namespace {

constexpr int highest_pattern = 10;

// Numbers count from 1, as in the list of open options, while the array starts at 0.
bool option(const OpenOptions& options, int number) {
    return options.integers[static_cast<std::size_t>(number - 1)] != 0;
}

} // namespace

std::unique_ptr<Device> open_hpgl2(const OpenOptions& options) {
    return std::make_unique<Hpgl2>(options);
}

// The order of the members matters: paper_of and has_colours need colours_, and begin_job needs
// paper, turning and frame. Colour modes outside 0 to 3 count as greys. The file takes the largest
// of descriptor, variant and 1.
Hpgl2::Hpgl2(const OpenOptions& options)
    : colours_(options.integers[4] >= 0 && options.integers[4] <= 3 ? static_cast<Colours>(options.integers[4])
                                                                    : Colours::greys),
      paper_(paper_of(options, colours_)), turned_(options.integers[7] > 0), framed_(!option(options, 3)),
      file_(std::max({options.integers[0], options.variant, 1})), highest_pen_(has_colours()                     ? 255
                                                                               : colours_ == Colours::eight_pens ? 7
                                                                                                                 : 1) {
    // The shorter side is the unit of the mapping, which data also uses.
    map_ = DeviceMapping(static_cast<float>(std::min(paper_.width, paper_.height)));
    begin_job(option(options, 2));
    file_.flush();
}

Hpgl2::Paper Hpgl2::paper_of(const OpenOptions& options, Colours colours) {
    constexpr int largest = 10000; // mm
    const int width = std::min(options.integers[5], largest);
    const int height = std::min(options.integers[6], largest);
    // There are 40 units in a millimetre, and 600 units, or 15 mm, are taken off each side: 100 by
    // 215 mm gives 3400 by 8000. Both sides must be given, or the paper number decides. The limit
    // above keeps the product small, and sides of 15 mm or less become one unit.
    if (width >= 1 && height >= 1) return {std::max(40 * width - 600, 1), std::max(40 * height - 600, 1)};
    const bool eight_pens = colours == Colours::eight_pens;
    switch (options.integers[3]) {
    case 10:
        return {46080, 33200};
    case 1:
        return {32160, 22280};
    case 2:
        return {23320, 15320};
    case 3:
        return eight_pens ? Paper{15320, 11440} : Paper{16000, 11200};
    default:
        return eight_pens ? Paper{10440, 7800} : Paper{11200, 7800};
    }
}

Abilities Hpgl2::abilities() const {
    const int own_patterns = colours_ == Colours::eight_pens ? 0 : Abilities::patterns_to(highest_pattern);
    return {Abilities::takes_once, 0, Abilities::colour_table | own_patterns};
}

void Hpgl2::data(std::span<int> integers, std::span<float> reals) const {
    const int colour_class = colours_ == Colours::eight_pens ? 1 : 3;
    // The fourth mode still prints in colour, but tells the application of greys.
    const int grey = colours_ == Colours::greys || colours_ == Colours::colours_as_greys ? 1 : 0;
    const int defined = colours_ == Colours::eight_pens ? 0 : 1;
    const std::array<int, 24> whole = {
        0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1, 33, 8, 1, colour_class, grey, highest_pen_, defined, 1, 8, 0, 0, 0};
    const float side = map_.scale();
    std::array<float, 6> real = {static_cast<float>(paper_.width) / side,
                                 static_cast<float>(paper_.height) / side,
                                 10000,
                                 side / 40000,
                                 1 / side,
                                 5};
    // Only the proportions change with turning; the shorter side and the values made from it stay.
    if (turned_) std::swap(real[0], real[1]);
    // Shorter or empty spans are allowed and get just the first values.
    std::copy_n(whole.begin(), std::min(whole.size(), integers.size()), integers.begin());
    std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
}

void Hpgl2::begin_job(bool by_hand) {
    if (framed_) {
        const int width = turned_ ? paper_.height : paper_.width;
        const int height = turned_ ? paper_.width : paper_.height;
        // The string is split because E is a hexadecimal digit and would otherwise become part of
        // the escape.
        put("\x1B"
            "E\x1B&l26a");
        put(turned_ ? "0o" : "1o");
        put(by_hand ? "2h0E" : "1h0E");
        put("\x1B*p0x0Y\x1B*c"); // then the picture's frame in 1/720 inch
        // A unit of 0.025 mm is 0.709 of 1/720 inch, and 180 adds a quarter of an inch: 11200
        // units become 7941 + 180 = 8121.
        put(static_cast<int>(static_cast<float>(width) * 0.709F + 0.5F) + 180);
        put("x");
        put(static_cast<int>(static_cast<float>(height) * 0.709F + 0.5F) + 180);
        put("y0T\x1B%0B");
    }
    // Has to be first of the plotter's instructions, as it sets everything back to defaults.
    put("IN");
    // In a PCL job the page orientation has already turned the picture.
    if (!framed_ && turned_) put("RO90;IP;");
    if (has_colours()) put("NP256");
    // TR0 makes white cover what lies below, and AC sets the patterns' origin back.
    put(colours_ == Colours::eight_pens ? "NP8;" : "TR0AC;");
    // Makes BEL the end of labels, so a text can hold other control characters without being cut
    // off there.
    put("DT\a");
    // After NP, because the pens must exist before PC gives them colours. With greys this only
    // fills the table.
    set_colours(0, std::span(first_colours).first<8>());
}

void Hpgl2::end_page(bool last) {
    if (framed_) {
        put("\x1B%0A");
        put(last ? "\x1B"
                   "E"
                 : "\f\x1B%0B");
    } else {
        // The semicolon below closes whichever go_to has written, a position or a step, and
        // in_steps_ is put right by hand.
        go_to({}, false);
        put(";");
        in_steps_ = false;
        if (last) put("SP");
        put("PG;");
    }
    put("\r\n");
    // Pen, line type, width and fill are all sent again on the next page.
    written_ = unknown;
    written_fill_ = -1;
    file_.flush();
}

void Hpgl2::clear(int) {
    end_page(false);
}

void Hpgl2::finish() {
    end_page(true);
}

void Hpgl2::begin_picture(int) {
    // Only the wished attributes go back to their defaults. The written ones stay, so nothing is
    // repeated that the file already has.
    wanted_ = {};
    fill_colour_ = 1;
    // The first point of a picture does not rely on where the last one left the pen.
    absolute_ = true;
}

void Hpgl2::end_picture() {
    end_steps();
    if (pen_down_) put("PU;");
    pen_down_ = false;
    file_.flush();
}

void Hpgl2::set_colours(int first, std::span<const Rgb> colours) {
    if (colours_ == Colours::eight_pens) return;
    const int highest = colours_ == Colours::greys ? static_cast<int>(greys_.size()) - 1 : highest_pen_;
    if (first < 0 || first > highest) return;
    if (has_colours()) end_steps();
    // Entries past the highest index are dropped: two colours from index 255 on set just one.
    for (const Rgb& c : colours.first(std::min(colours.size(), static_cast<std::size_t>(highest - first + 1)))) {
        if (has_colours())
            put("PC" + std::to_string(first) + "," + std::to_string(c.red) + "," + std::to_string(c.green) + "," +
                std::to_string(c.blue));
        else
            greys_[static_cast<std::size_t>(first)] = 100 - (30 * c.red + 59 * c.green + 11 * c.blue) / 255;
        ++first;
    }
}

void Hpgl2::define_pattern(int style, int width, int height, std::span<const int> cells) {
    constexpr int longest_side = 64;
    if (colours_ == Colours::eight_pens || style < 3 || style > highest_pattern) return;
    end_steps();
    put("RF" + std::to_string(style - 2) + "," + std::to_string(std::min(width, longest_side)) + "," +
        std::to_string(std::min(height, longest_side)));
    for (const int pen : cells) {
        put(",");
        // Pens that do not exist become pen 1, as in set_colour.
        put(pen > highest_pen_ ? 1 : pen);
    }
    put(";");
}

// Tools other than 920 send no characters, but the position still counts as unknown afterwards,
// since characters sent to the printer may move the pen.
void Hpgl2::write_tool(int tool, std::span<const int> integers, std::span<const float>) {
    constexpr int characters = 920;
    write_attributes();
    end_steps();
    if (tool == characters) {
        for (const int character : integers) file_.put(std::string(1, static_cast<char>(character)));
        file_.flush();
    }
    pending_ = Pending::move;
    absolute_ = true;
}

void Hpgl2::put(float value) {
    put(plotter_real(value));
}

/// A distance in the digits of a list of steps: the sign in the lowest bit, five bits a digit, the lowest first; the
/// last digit has another range.
void Hpgl2::put_step(int distance) {
    constexpr int digit = 63;
    constexpr int last_digit = 95;
    int rest = distance >= 0 ? 2 * distance : 2 * -distance + 1;
    std::string digits;
    // Digits before the last lie from 63 to 94 and the last from 95 to 126, so a number shows its
    // own end and needs no separator. A distance of 93 is 186 = 5 * 32 + 26 and gives "Yd"; -1 is
    // 3 and gives "b", 0 gives "_".
    for (; rest >= 32; rest /= 32) digits += static_cast<char>(rest % 32 + digit);
    digits += static_cast<char>(rest + last_digit);
    put(digits);
}

} // namespace quav
