/*
 * Puts metafile elements into one of three encodings behind a common interface. A caller begins an
 * element, puts its parameters in order and ends it; `encoder` chooses the class that does the
 * work. `Characters` passes bytes to its file as they come, `Binary` holds the parameters until
 * the end because their length stands before them, and `ClearText` gathers whole lines and writes
 * them in large blocks. The base class breaks points, lines and cells down into single numbers,
 * and a class overrides those steps where its form differs.
 */
#include "graphics/drivers/cgm/encodings.h"

#include "graphics/drivers/shared/plotfile.h"
#include "services/system/units.h"
#include "services/text/editing.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>
#include <initializer_list>
#include <string>

namespace quav::cgm {

namespace {

char byte(int value) {
    // Keeps the low eight bits, so negative numbers come out in two's complement: -1 gives 0xFF.
    return static_cast<char>(value & 255);
}

/// Numbers in the lower six bits of printable characters. Reals are whole numbers of 1/65536; the points of a line
/// are steps from the point before.
class Characters final : public Encoder {
public:
    explicit Characters(int descriptor) : file_(descriptor) {}
    int status() override { return file_.status(); }
    void flush() override { file_.flush(); }

    void begin(const Element& element) override {
        put_opcode(element.group, element.id);
        if (element.group == 0 && element.id == 1) file_.put("\x1B\\");
    }
    using Encoder::put;
    void put(int value) override { put_groups(value < 0, std::min(std::abs(value), 32767)); }
    void put(float value) override {
        constexpr double most = 34359738367; // seven groups
        // The fraction is cut, not rounded: 1.5 gives 98304. The product no longer fits 32 bits
        // from 32768 on, hence the 64-bit type.
        put_groups(value < 0, static_cast<std::int64_t>(std::min(std::abs(static_cast<double>(value)) * 65536, most)));
    }
    void put(const Rgb& colour) override {
        // Each byte takes two bits of every colour, the higher ones first, so four bytes hold
        // eight bits of each. Pure red, 255, 0, 0, gives 0x64 four times.
        for (int high = 7; high > 0; high -= 2) {
            const auto bits = [&](int bit) {
                return (colour.red >> bit & 1) << 2 | (colour.green >> bit & 1) << 1 | (colour.blue >> bit & 1);
            };
            put_byte(0x40 + (bits(high) << 3 | bits(high - 1)));
        }
    }
    void put(std::string_view text) override {
        file_.put("\x1BX");
        file_.put(text);
        file_.put("\x1B\\");
    }
    void put_line(std::span<const Point> points) override {
        Point last;
        for (const Point& p : points) {
            // The qualified call splits the step into x and y, which go through this class's own
            // `put(float)`. After (5, 5) the point (7, 4) is written as 2, -1.
            Encoder::put(Point{p.x - last.x, p.y - last.y, 0});
            last = p;
        }
    }
    void end() override { file_.put("\n"); }
    void begin_defaults() override { file_.put("\x31\x2B"); }
    void end_defaults() override { file_.put("\x31\x2C\n"); }

private:
    void put_byte(int value) { file_.put(std::string(1, byte(value))); }
    void put_opcode(int group, int id) {
        if (group == 4 && id <= 11) return put_byte(0x1F + id);
        put_byte(group == 5 && id > 20 ? 0x36 : 0x30 + group);
        // The defaults take two opcodes for the one id 12, 0x2B to begin and 0x2C to end, so later
        // ids move up by one.
        if (group == 1)
            put_byte((id > 12 ? 0x20 : 0x1F) + id);
        else if (group == 4)
            put_byte(0x14 + id);
        else if (group == 5)
            put_byte((id <= 8 ? 0x1F : id <= 20 ? 0x27 : id <= 33 ? 0x0B : 0x0E) + id);
        else
            put_byte(0x1F + id);
    }
    /// Groups of five bits, the highest first and with room for the sign.
    void put_groups(bool negative, std::int64_t magnitude) {
        // The highest group has only four bits for the number, as 0x10 is the sign; 0x20 says that
        // more groups follow. So 5 is 0x45, -5 is 0x55, and 20 needs two bytes, 0x60 0x54.
        int groups = 1;
        while (magnitude >> (5 * groups - 1) != 0) ++groups;
        for (int i = groups - 1; i >= 0; --i)
            put_byte(0x40 + static_cast<int>(magnitude >> (5 * i) & 31) + (negative && i == groups - 1 ? 0x10 : 0) +
                     (i > 0 ? 0x20 : 0));
    }
    PlotFile file_;
};

/// An element is a head of two bytes and its parameters; from 31 bytes on their number follows the head. Reals have 16
/// bits before the point and 16 behind it.
class Binary final : public Encoder {
public:
    explicit Binary(int descriptor) : file_(descriptor) {}
    int status() override { return file_.status(); }
    void flush() override { file_.flush(); }

    void begin(const Element& element) override {
        // Group in the top four bits, id in the next seven, and the low five left free for the
        // length: a polyline gives 0x4020.
        head_ = element.group * 4096 + element.id * 32;
        parameters_.clear();
    }
    using Encoder::put;
    void put(int value) override { put_word(parameters_, value); }
    void put(float value) override {
        // Rounding down keeps the fraction positive for negative values too: -1.25 is written as
        // -2 and 49152, which is -2 + 0.75.
        const float whole = std::floor(std::clamp(value, -32768.0F, 32767.0F));
        put(static_cast<int>(whole));
        put(static_cast<int>((std::clamp(value, -32768.0F, 32767.0F) - whole) * 65536));
    }
    void put(const Rgb& colour) override {
        for (const int part : {colour.red, colour.green, colour.blue}) parameters_ += byte(part);
    }
    void put(std::string_view text) override {
        // The length has a single byte, so the text must not be longer than that can tell;
        // `Cgm::text` cuts at 254 characters before its conversion.
        parameters_ += byte(static_cast<int>(text.size()));
        parameters_ += text;
    }
    void put_scale(float factor) override {
        // The scale goes out as the bits of the float itself, high word first, not as 16 bits
        // before and behind the point: 1.0 gives 0x3F80 0x0000.
        const auto bits = std::bit_cast<std::int32_t>(factor);
        put(bits >> 16);
        put(bits);
    }
    void end() override {
        std::string element;
        write_element(element);
        if (in_defaults_)
            defaults_ += element;
        else
            file_.put(element);
    }
    void begin_defaults() override { in_defaults_ = true; }
    void end_defaults() override {
        // Must come before `end`, which would otherwise add the finished block to `defaults_`
        // instead of the file. `begin` clears the parameters, so they are filled after it.
        in_defaults_ = false;
        begin({1, 12, ""});
        parameters_ = std::move(defaults_);
        end();
    }

private:
    static void put_word(std::string& to, int value) {
        to += byte(value >> 8);
        to += byte(value);
    }
    void write_element(std::string& element) const {
        constexpr std::size_t longest_short = 30;
        constexpr std::size_t longest_part = 32766;
        constexpr int long_form = 31;
        constexpr int more_parts = 0x8000;
        if (parameters_.size() <= longest_short) {
            put_word(element, 0); // an element that does nothing fills the place of a long head
            put_word(element, head_ | static_cast<int>(parameters_.size()));
            element += parameters_;
        } else {
            put_word(element, head_ | long_form);
            // The top bit of a length says that another part follows. 40000 bytes go out as 32766
            // with that bit set and then 7234. The part size is even, so every length word starts
            // at an even place.
            for (std::size_t from = 0; from < parameters_.size(); from += longest_part) {
                const std::size_t size = std::min(longest_part, parameters_.size() - from);
                put_word(element, static_cast<int>(size) | (from + size < parameters_.size() ? more_parts : 0));
                element.append(parameters_, from, size);
            }
        }
        // Elements start at even places. The filler is not counted in this element's own length.
        if (element.size() % 2 != 0) element += '\0';
    }
    PlotFile file_;
    int head_ = 0;
    std::string parameters_;
    bool in_defaults_ = false;
    std::string defaults_;
};

/// A line for the element's name, one for each parameter, and one that ends it.
class ClearText final : public Encoder {
public:
    explicit ClearText(int unit) : unit_(unit) {}
    // Lines still in `waiting_` have not been tried yet, so a caller needs `flush` before the
    // answer covers them. Nothing here flushes on destruction either.
    int status() override { return status_.answer(write_failure(unit_) != 0); }

    void flush() override {
        if (waiting_.empty()) return;
        // Each gathered line ends in a newline; without the last one the block has newlines only
        // between its lines. The check above keeps `pop_back` off an empty string.
        waiting_.pop_back();
        write_line(unit_, waiting_); // a failure is remembered for `status`
        waiting_.clear();
    }

    void begin(const Element& element) override { write({" ", element.name}); }
    using Encoder::put;
    void put(int value) override { write({"    ", edit_integer(value, 6)}); }
    void put(float value) override { write({"    ", real(value)}); }
    void put(const Rgb& colour) override {
        write({"    ", edit_integer(colour.red, 3), ",", edit_integer(colour.green, 3), ",",
               edit_integer(colour.blue, 3)});
    }
    void put(std::string_view text) override {
        std::string quoted = "    \"";
        // A quote inside the text is doubled, so that it does not end the string.
        for (const char c : text) quoted += c == '"' ? std::string("\"\"") : std::string(1, c);
        write({quoted, "\""});
    }
    void put(int, std::string_view name) override { write({"    ", name}); }
    void put(const Point& point) override { write({"    (", real(point.x), ",", real(point.y), ")"}); }
    void put_cells(std::span<const int> values) override {
        constexpr std::size_t on_a_line = 8;
        // Eight values to a line; 20 values make lines of 8, 8 and 4. Taking the smaller size
        // keeps the last step inside the span.
        for (; !values.empty(); values = values.subspan(std::min(on_a_line, values.size()))) {
            std::string line = "  ";
            for (const int value : values.first(std::min(on_a_line, values.size())))
                line += "  " + edit_integer(value, 6);
            write({line});
        }
    }
    void end() override { write({" ;"}); }
    void begin_defaults() override { write({" BegMF_Defaults ;"}); }
    void end_defaults() override {
        write({" EndMF_Defaults"});
        end();
    }

private:
    /// Five digits and four blanks. Coordinates, the most of a file, are made of whole numbers, which is much faster.
    static std::string real(float value) {
        constexpr int highest = 99999;
        const double magnitude = std::abs(static_cast<double>(value));
        // The fast way leaves out zero, small values, those from -1 to 0, which would need a sign
        // where the leading 0 stands, and very large ones. The test is negated so that a NaN goes
        // to `edit_general` as well.
        if (!((value >= 0.1F || magnitude >= 1) && magnitude < highest)) return edit_general(value, 11, 5);
        std::size_t decimals = 5;
        double scale = 100000;
        // Drops decimals until the rounded number has at most five digits. 123.456 ends with two
        // and gives 123.46; 0.999999 would round up to six digits, so it gets four and gives
        // 1.0000.
        while (magnitude * scale + 0.5 >= highest + 1) {
            scale /= 10;
            --decimals;
        }
        std::string field(11, ' ');
        auto digits = static_cast<int>(magnitude * scale + 0.5);
        for (std::size_t column = 6; column > 0; --column) {
            const bool point = column == 6 - decimals;
            field[column] = point ? '.' : static_cast<char>('0' + digits % 10);
            if (!point) digits /= 10;
        }
        // With five decimals the point is in column 1, so this column holds the zero before it:
        // 0.25 gives 0.25000.
        field[0] = decimals == 5 ? '0' : value < 0 ? '-' : ' ';
        return field;
    }
    void write(std::initializer_list<std::string_view> pieces) {
        constexpr std::size_t enough = 65536;
        for (const std::string_view piece : pieces) waiting_ += piece;
        waiting_ += '\n';
        // Checked after the newline, so a block never breaks inside a line.
        if (waiting_.size() >= enough) flush();
    }
    int unit_;
    std::string waiting_;
    PlotFileStatus status_;
};

} // namespace

void Encoder::put(const Point& point) {
    // Calls the virtual `put(float)`, so each encoding writes the coordinates in its own form of a
    // real.
    put(point.x);
    put(point.y);
}

void Encoder::put_line(std::span<const Point> points) {
    for (const Point& point : points) put(point);
}

void Encoder::put_cells(std::span<const int> values) {
    for (const int value : values) put(value);
}

std::unique_ptr<Encoder> encoder(Encoding encoding, int channel) {
    if (encoding == Encoding::binary) return std::make_unique<Binary>(channel);
    if (encoding == Encoding::clear_text) return std::make_unique<ClearText>(channel);
    // Any value other than the two above ends here too.
    return std::make_unique<Characters>(channel);
}

} // namespace quav::cgm
