/*
 * Writes drawing calls as command words into a record of 280 words, which goes to a sequential
 * file whenever it is full. The put functions build the words and pass them on to put_word; finish
 * adds the final clear, pads the record with zeros and closes the file. A file that cannot be
 * opened stops no call: the commands are dropped, and the caller learns of it from status.
 */
#include "graphics/drivers/commandfile/commandfile.h"

#include "graphics/kernel/errors.h"
#include "services/output/messages.h"
#include "services/system/files.h"
#include "services/system/units.h"

#include <algorithm>
#include <bit>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

namespace quav {

namespace {

constexpr int command_unit = 98; // no other file has it

// M is in the lowest byte, so a machine that stores the low byte first puts the letters into the
// file in reading order.
constexpr std::int32_t tag = 'M' | 'V' << 8 | 'L' << 16 | 'K' << 24;

std::string asked_name() {
    constexpr int standard_input = 5;
    constexpr int standard_output = 6;
    write_line(standard_output, " Name of file where VELK-F commands are to be stored:");
    std::string name;
    read_line(standard_input, name);
    return name;
}

} // namespace

std::unique_ptr<Device> open_commandfile(const OpenOptions& options) {
    return std::make_unique<PictureCommandFile>(options);
}

PictureSetup commandfile_pictures(const PictureWishes& wishes) {
    std::filesystem::path file = wishes.plot_file;
    std::error_code ignored;
    // Tries plot.CMF, plot2.CMF, plot3.CMF and so on, each built from the wished name, until one
    // is free. If the file system cannot answer, the name counts as free.
    for (int i = 2; std::filesystem::exists(file, ignored); ++i)
        file.replace_filename(std::filesystem::path(wishes.plot_file).stem().string() + std::to_string(i) +
                              file.extension().string());
    PictureSetup setup{.file = file.string()};
    setup.options.texts = {setup.file};
    return setup;
}

PictureCommandFile::PictureCommandFile(const OpenOptions& options) : all_coordinates_(options.integers[2] == 1) {
    constexpr int standard_output = 6;
    record_[0] = tag;
    name_ = TextIn(options.texts[0]).str();
    if (name_.empty()) name_ = asked_name();
    int status = 0;
    FILOPN(command_unit, "", name_, "", "NEW", "UNFORMATTED", status);
    is_open_ = status == 0;
    if (is_open_) return;
    write_line(standard_output, " Error when opening file");
    opening_status_ = error_illegal_device;
}

void PictureCommandFile::data(std::span<int>, std::span<float> reals) const {
    constexpr std::array<float, 6> real = {1, 1, 1, 1, 0.0019565641F, 0.001F};
    std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
}

int PictureCommandFile::status() {
    // The error of opening is told once, then 0. While the file is open, or after closing it
    // failed, the state of the writes decides.
    if (!is_open_ && !lost_) return std::exchange(opening_status_, 0);
    return status_.answer(lost_ || write_failure(command_unit) != 0);
}

void PictureCommandFile::finish() {
    constexpr int final_clear = 255;
    put(8, 4, final_clear);
    // The last record has its full length too. If the final clear just filled a record, one more
    // follows with zeros alone after the tag.
    std::fill(record_.begin() + static_cast<std::ptrdiff_t>(filled_), record_.end(), 0);
    if (!is_open_) return;
    write_record(command_unit, std::as_bytes(std::span(record_)));
    is_open_ = false;
    lost_ = close_unit(command_unit) != 0;
    if (lost_) tell(2, {"The plot file is not complete:", name_});
}

void PictureCommandFile::put_word(std::int32_t word) {
    record_[filled_++] = word;
    if (filled_ < record_.size()) return;
    if (is_open_) write_record(command_unit, std::as_bytes(std::span(record_))); // a failure is remembered
    // Word 0 keeps the tag for the next record. Without an open file the record is still reused,
    // so that filled_ stays in range.
    filled_ = 1;
}

void PictureCommandFile::put(int command_class, int function, int extra) {
    put_word(command_class + 16 * function + 256 * extra);
}

void PictureCommandFile::put_data(int command_class, int function, std::span<const int> data) {
    put(command_class, function, static_cast<int>(data.size()));
    for (const int word : data) put_word(word);
}

void PictureCommandFile::put_reals(int command_class, int function, std::initializer_list<float> reals) {
    put(command_class, function, static_cast<int>(reals.size()));
    for (const float real : reals) put_word(std::bit_cast<std::int32_t>(real));
}

void PictureCommandFile::put_box(int function, const Box& box) {
    const auto& [x, y, z] = box;
    put_reals(4, function, {x.extent, x.centre, y.extent, y.centre, z.extent, z.centre});
}

void PictureCommandFile::put_point(int function, const Point& point) {
    constexpr int two_coordinates = 4;
    // The extra tells which coordinates follow and is no count of words: a move is 5 + 16 + 1024 =
    // 1045 with two coordinates and 21 with three.
    put(5, function, all_coordinates_ ? 0 : two_coordinates);
    for (const float coordinate : {point.x, point.y}) put_word(std::bit_cast<std::int32_t>(coordinate));
    if (all_coordinates_) put_word(std::bit_cast<std::int32_t>(point.z));
}

void PictureCommandFile::arc(Point centre, Point end, int direction) {
    // These are the same commands as for set_up_point and set_base_line_end. Only the last one
    // makes an arc of them, so the points must come first.
    put_point(9, centre);
    put_point(5, end);
    put(8, 8, direction);
}

void PictureCommandFile::set_colours(int first, std::span<const Rgb> colours) {
    std::vector<int> words = {first};
    // The number of colours follows from the extra: two colours make 7 words, the first index and
    // 3 for each.
    for (const Rgb& colour : colours) words.insert(words.end(), {colour.red, colour.green, colour.blue});
    put_data(11, 1, words);
}

void PictureCommandFile::define_pattern(int style, int width, int height, std::span<const int> cells) {
    std::vector<int> words = {style, width, height};
    words.insert(words.end(), cells.begin(), cells.end());
    put_data(11, 2, words);
}

void PictureCommandFile::pixel_row(int column, int row, std::span<const int> colours) {
    std::vector<int> words = {column, row};
    words.insert(words.end(), colours.begin(), colours.end());
    put_data(11, 6, words);
}

/// Two characters to a word, the first in the higher byte.
void PictureCommandFile::text(std::string_view characters) {
    if (characters.empty()) return;
    // Characters are counted here, not words: 3 characters take 2 words, the second with a low
    // byte of 0.
    put(7, 1, static_cast<int>(characters.size()));
    const auto code = [&](std::size_t i) {
        // Without the cast to unsigned, a character above 127 could be negative and spoil the
        // higher byte.
        return i < characters.size() ? static_cast<int>(static_cast<unsigned char>(characters[i])) : 0;
    };
    for (std::size_t i = 0; i < characters.size(); i += 2) put_word(code(i) << 8 | code(i + 1));
}

} // namespace quav
