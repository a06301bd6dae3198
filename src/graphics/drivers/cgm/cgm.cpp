/*
 * Writes the frame of a metafile: header and defaults, then pictures, then the end. The
 * constructor settles size, encoding and colours from the open options and starts the first
 * picture; clear closes a picture and opens the next, and finish closes the file. Line points are
 * collected in memory, so write_line has to run before a picture ends or the file is flushed. The
 * wanted attributes are kept apart from written_, which records what a reader already knows, so
 * that an attribute is written only when it changes.
 */
#include "graphics/drivers/cgm/cgm.h"

#include "graphics/drivers/shared/plotfile.h"
#include "graphics/drivers/shared/tables.h"
#include "services/text/editing.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace quav {

namespace {

constexpr int national_characters = 2; // with which the kernel opens its devices

using cgm::Encoding;

// The open option goes before the device code's variant. A value outside 2 to 4 is passed over,
// and if both are, characters are used.
Encoding encoding_of(const OpenOptions& options) {
    for (const int wanted : {options.integers[2], options.variant})
        if (wanted >= 2 && wanted <= 4) return static_cast<Encoding>(wanted);
    return Encoding::characters;
}

std::array<float, 2> size_of(const OpenOptions& options, bool metric) {
    // In centimetres a negative size still counts by its absolute value, as its sign only leaves
    // out the extent. Otherwise the option is in hundredths, so 1000 gives 10, and 0 or less gives
    // the usual size.
    const auto side = [&](std::size_t option, float usual) {
        const auto given = static_cast<float>(options.integers[option]);
        if (metric) return given == 0 ? usual : std::abs(given);
        return given > 0 ? given / 100 : usual;
    };
    return {side(5, metric ? 27 : 1.42F), side(6, metric ? 19 : 1)};
}

std::array<int, 2> pixels_of(const OpenOptions& options) {
    const int across = options.integers[3] > 0 ? options.integers[3] : 512;
    // The number up follows the number across when it is not given: 800 and 0 give 800 by 800, 0
    // and 0 give 512 by 512.
    return {across, options.integers[4] > 0 ? options.integers[4] : across};
}

} // namespace

std::unique_ptr<Device> open_cgm(const OpenOptions& options) {
    return std::make_unique<Cgm>(options);
}

PictureSetup cgm_pictures(const PictureWishes&) {
    constexpr int in_centimetres = 1;
    constexpr int white_behind = 1;
    PictureSetup setup;
    // The third option is 0, which leaves the encoding to the device code's variant.
    setup.options.integers = {0, in_centimetres, 0, 0, 0, 19, 27, white_behind};
    return setup;
}

// The members are initialised in the order of their declaration, and later ones use earlier ones:
// the size needs metric_, the encoder encoding_, and the pixel size both size_ and pixels_. Both
// pixel sizes divide the shorter side, so 10 by 12 with 10 by 20 pixels gives 1 and 0.5.
Cgm::Cgm(const OpenOptions& options)
    : metric_(options.integers[1] > 0), size_(size_of(options, metric_)), pixels_(pixels_of(options)),
      extent_declared_(!metric_ || (options.integers[5] >= 0 && options.integers[6] >= 0)),
      encoding_(encoding_of(options)), file_(cgm::encoder(encoding_, std::max(options.integers[0], 1))),
      pixel_size_{std::min(size_[0], size_[1]) / static_cast<float>(pixels_[0]),
                  std::min(size_[0], size_[1]) / static_cast<float>(pixels_[1])} {
    map_ = DeviceMapping(std::min(size_[0], size_[1]));
    std::copy_n(first_colours.begin(), default_colours_.size(), default_colours_.begin());
    // Colour 0 is the background, so the swap exchanges it with colour 1.
    if (options.integers[7] == 0) std::swap(default_colours_[0], default_colours_[1]);
    // The header has to come first: its defaults set the colour table and with it background_,
    // which start_picture writes.
    write_header();
    start_picture();
}

void Cgm::data(std::span<int> integers, std::span<float> reals) const {
    constexpr std::array<int, 24> whole = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 33, 1, 1, 4, 0, 255, 1, 2, 8, 0, 1, 0};
    const float side = map_.scale();
    const std::array<float, 7> real = {size_[0] / side,
                                       size_[1] / side,
                                       10000,
                                       metric_ ? side / 100 : side,
                                       1 / (static_cast<float>(pixels_[0]) + 0.1F),
                                       10,
                                       1 / (static_cast<float>(pixels_[1]) + 0.1F)};
    // Shorter spans get the first values only, and longer ones keep what they held behind them.
    std::copy_n(whole.begin(), std::min(whole.size(), integers.size()), integers.begin());
    std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
}

void Cgm::write_header() {
    constexpr std::size_t longest_name = 64;
    constexpr std::string_view description = "VELK-F: CGM driver 1994-06";
    constexpr std::string_view character_sets = "B`GKfAYZL`H";
    const bool text = encoding_ == Encoding::clear_text;
    const bool characters = encoding_ == Encoding::characters;
    write(cgm::begin_metafile, std::string_view(("CGM " + date_and_time()).substr(0, longest_name)));
    write(cgm::metafile_version, 1);
    write(cgm::metafile_description, description);
    // An enumerated value goes to the encoder as a number together with its word, which the write
    // template cannot pass on, as it puts its values one by one.
    file_->begin(cgm::vdc_type);
    file_->put(1, "REAL");
    file_->end();
    // Clear text states a precision as a range of values, the other encodings as a number of bits.
    if (text)
        write(cgm::integer_precision, -32767, 32767);
    else
        write(cgm::integer_precision, 16);
    write_real_precision(cgm::real_precision);
    if (text)
        write(cgm::index_precision, -8191, 8191);
    else
        write(cgm::index_precision, characters ? 14 : 16);
    write(cgm::colour_precision, text ? 255 : 8);
    write(cgm::colour_index_precision, text ? 32767 : 16);
    write(cgm::maximum_colour_index, 32767);
    write(cgm::colour_value_extent, Rgb{0, 0, 0}, Rgb{255, 255, 255});
    if (text)
        write(cgm::metafile_element_list, std::string_view("DRAWINGPLUS"));
    else if (characters)
        write(cgm::metafile_element_list, std::string_view("A"));
    else
        write(cgm::metafile_element_list, 1, -1, 1);
    file_->begin(cgm::character_set_list);
    for (std::size_t i = 0; i < character_sets.size(); ++i) {
        file_->put(0, "STD94");
        file_->put(character_sets.substr(i, 1));
    }
    file_->end();
    write_defaults();
}

/// Reals are numbers of 1/65536, or have five digits in clear text.
void Cgm::write_real_precision(const cgm::Element& element) {
    // In binary 16 bits stand before the point and 16 behind it: 3.5 becomes 00038000, as half of
    // 65536 is 8000 in hexadecimal.
    if (encoding_ == Encoding::clear_text)
        write(element, -32767.0F, 32767.0F, 5);
    else if (encoding_ == Encoding::characters)
        write(element, 16, -16, -16, 1);
    else
        write(element, 1, 16, 16);
}

void Cgm::write_defaults() {
    file_->begin_defaults();
    write_real_precision(cgm::vdc_real_precision);
    file_->begin(cgm::marker_size_mode);
    file_->put(0, "ABSOLUTE");
    file_->end();
    if (extent_declared_) write(cgm::vdc_extent, Point{}, Point{size_[0], size_[1], 0});
    file_->begin(cgm::text_precision);
    file_->put(2, "STROKE");
    file_->end();
    write(cgm::character_set, national_characters);
    set_colours(0, default_colours_);
    file_->end_defaults();
}

void Cgm::start_picture() {
    // A reader returns to the defaults at each picture, so the record of what it knows must too.
    // Otherwise an attribute unchanged since the last picture would be left out and drawn with its
    // default.
    written_ = {.character_set = national_characters};
    ++pictures_;
    write(cgm::begin_picture, std::string_view("PICTURE " + edit_integer(pictures_, 3, 3)));
    write(cgm::background_colour, background_);
    if (metric_) {
        file_->begin(cgm::scaling_mode);
        file_->put(1, "METRIC");
        // The scale is in millimetres for one unit, so 10 makes the unit a centimetre.
        file_->put_scale(10);
        file_->end();
    }
    write(cgm::begin_picture_body);
}

void Cgm::clear(int) {
    // The collected line belongs to the picture that is about to end.
    write_line();
    write(cgm::end_picture);
    start_picture();
}

void Cgm::flush() {
    write_line();
    file_->flush();
}

void Cgm::finish() {
    write_line();
    write(cgm::end_picture);
    write(cgm::end_metafile);
    file_->flush();
}

void Cgm::begin_picture(int) {
    // Only the wanted values start over. written_ stays, because the file's picture goes on and
    // its reader still has the earlier attributes.
    line_code_ = line_type_ = colour_ = 1;
    width_ = 1;
}

void Cgm::end_picture() {
    flush();
}

void Cgm::write_changed(const cgm::Element& element, int value, int& written) {
    if (value == written) return;
    write(element, value);
    written = value;
}

void Cgm::write_changed(const cgm::Element& element, float value, float& written, float tolerance) {
    // The comparison is with the value last written, so small steps add up: with a tolerance of
    // 0.01 after 1, a width of 1.006 is skipped and 1.012 is written.
    if (std::abs(value - written) <= tolerance) return;
    write(element, value);
    written = value;
}

void Cgm::set_colours(int first, std::span<const Rgb> colours) {
    if (first < 0 || first > highest_colour || colours.empty()) return;
    file_->begin(cgm::colour_table);
    file_->put(first);
    // Colours beyond the table's end are dropped: from index 254 there is room for two.
    const auto room = static_cast<std::size_t>(highest_colour + 1 - first);
    for (const Rgb& colour : colours.first(std::min(colours.size(), room))) file_->put(colour);
    file_->end();
    // The current picture has already stated its background, so a new one shows from the next
    // picture on.
    if (first == 0) background_ = colours.front();
}

} // namespace quav
