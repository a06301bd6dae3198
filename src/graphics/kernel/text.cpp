/*
 * Draws text that carries escape commands, starting at the user's current point, and works out the
 * width and line count of such a text. CHARC and DATCXC loop over a Segments object in the same
 * way: CHARC passes each segment to G1STXT for stroke fonts or to G1HTXT for the device, while
 * DATCXC only adds up lengths. Sizes, font and the settings still due to the device are shared
 * through kernel().text. Both drawing routines may switch the kernel's clipping flag off for a
 * while and have to put it back.
 */
#include "graphics/kernel/frame.h"
#include "graphics/kernel/glyphs.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/lines.h"
#include "graphics/kernel/transformations.h"

#include <algorithm>
#include <cmath>
#include <utility>

// A text is cut into segments at everything that moves the pen; each is drawn at once, by strokes of the kernel or by
// the device.

namespace quav {

namespace {

// A longer line arrives in pieces: 100 plain characters come as 80 and then 20.
constexpr std::size_t longest_segment = 80;
constexpr float font_capital_width = 0.7F; // of a cell, in the stroke fonts 1 to 7
constexpr float grid = 21;                 // height of a capital in their units

enum class SegmentEnd { full, end_of_text, line_start, new_line, error };

// Position, case mode and the count of zero bytes carry over from one call of next to the
// following one. The escape and shift flags can be local, because no segment ends between a prefix
// and the character it applies to.
class Segments {
public:
    explicit Segments(std::string_view text) : text_(text) {}

    /// The next characters to draw, and what ended them.
    SegmentEnd next(std::string& characters) {
        const Lettering& lettering = kernel().text;
        characters.clear();
        bool escaped = false;
        bool shifted = false;
        for (; position_ < text_.size();) {
            int code = static_cast<unsigned char>(text_[position_++]);
            // Counts zero bytes in a row as they stand in the text, before any shift. The first
            // two can still become blanks; the third ends the text.
            nuls_ = code == 0 ? nuls_ + 1 : 0;
            if (std::exchange(shifted, false)) {
                // Swaps the two halves of the code table, so 65 becomes 193 and 193 becomes 65. A
                // shifted character is never taken for the escape character or a command.
                code = (code + 128) & 255;
            } else if (!escaped && code == lettering.escape) {
                escaped = true;
                // A doubled escape character passes both tests and is drawn once as itself; any
                // other character behind an escape is a command.
                continue;
            } else if (std::exchange(escaped, false) && code != lettering.escape) {
                switch (code) {
                case 'C':
                    return SegmentEnd::line_start;
                case 'N':
                    return SegmentEnd::new_line;
                case 'L':
                    lower_case_ = true;
                    continue;
                case 'U':
                    lower_case_ = false;
                    continue;
                case 'P':
                    continue;
                case 'S':
                    shifted = true;
                    continue;
                case '.':
                    return SegmentEnd::end_of_text;
                default:
                    G1ERR(error_string, 0);
                    return SegmentEnd::error;
                }
            }
            if (nuls_ == 3) { // no text any more, but memory that was never written
                G1ERR(error_string, 0);
                return SegmentEnd::error;
            }
            // Besides the letters this moves the brackets: 'A' (65) becomes 97, '[' (91) becomes
            // 123 and ']' (93) becomes 125.
            if (lower_case_ && code >= 'A' && code <= ']') code += 32;
            // Codes that have no picture turn into blanks instead of being dropped, so they still
            // take up room. These are the codes below 32 and a gap in the upper half, which is 176
            // to 223 in stroke font 6 and 128 to 159 elsewhere.
            const bool shown = code >= 32 && (lettering.software && lettering.font == 6 ? code < 176 || code > 223
                                                                                        : code < 128 || code > 159);
            characters.push_back(shown ? static_cast<char>(code) : ' ');
            if (characters.size() == longest_segment) return SegmentEnd::full;
        }
        // A text of exactly 80 characters first gives a full segment and then an empty one that
        // ends here, so callers must cope with an empty string.
        return SegmentEnd::end_of_text;
    }

private:
    // Only a view: the caller's text has to outlive this object.
    std::string_view text_;
    std::size_t position_ = 0;
    int nuls_ = 0;
    bool lower_case_ = false;
};

int code_of(char character) {
    return national_code(static_cast<unsigned char>(character), kernel().text.language);
}

/// Characters of the stroke fonts 1 to 7 are as wide as they need to be, all others fill equal cells.
bool proportional() {
    return kernel().text.software && kernel().text.font != 0;
}

// A glyph 14 units wide in a proportional font moves the pen by 14 / 21, or two thirds, of the
// nominal advance.
float advance_of(char character) {
    const Lettering& t = kernel().text;
    return proportional() ? t.advance * stroke_glyph(t.font, code_of(character)).width / grid : t.advance;
}

float length_of(std::string_view characters) {
    const Lettering& t = kernel().text;
    if (!proportional()) return static_cast<float>(characters.size()) * t.advance;
    float length = 0;
    for (const char c : characters) length += advance_of(c);
    return length;
}

enum class Visibility { whole, part, none };

/// How much of the box of a text that begins at the user's current point lies in the window.
Visibility visibility(float offset, float length, float up_x, float up_y) {
    const Point& user = kernel().user;
    const float x = user.x + offset;
    // Each corner gives one bit for each side of the window it lies beyond. No bit in any corner
    // means the box is inside; a bit common to all four means it lies wholly beyond one side.
    // Codes 1 and 5 share bit 1 and give none, whereas 1 and 4 share nothing and give part, even
    // if the box only passes a corner of the window.
    int any = 0;
    int common = 63;
    for (const Point& corner :
         {Point{x, user.y, user.z}, Point{x + length, user.y, user.z}, Point{x + up_x, user.y + up_y, user.z},
          Point{x + length + up_x, user.y + up_y, user.z}}) {
        const int outcode = G1TPNT(corner);
        any |= outcode;
        common &= outcode;
    }
    return any == 0 ? Visibility::whole : common != 0 ? Visibility::none : Visibility::part;
}

// The box is one pitch high and leans with the shear. Without clipping everything counts as whole,
// which spares the test.
Visibility segment_visibility(float length) {
    const Lettering& t = kernel().text;
    return kernel().clipping ? visibility(0, length, t.shear * t.pitch, t.pitch) : Visibility::whole;
}

void step(float dx, float dy) {
    G1PLOT(dx, dy, 0, PointKind::relative);
}

/// What the device has not been told since the picture began.
void send_font() {
    Lettering& t = kernel().text;
    // The flag is cleared as it is read, so the device hears of a change once, just before it
    // matters.
    if (!std::exchange(t.font_due, false)) return;
    device().set_language(t.requested_language);
    device().set_font(t.requested_font);
}

void send_sizes() {
    Lettering& t = kernel().text;
    if (std::exchange(t.size_due, false)) device().set_text_fractions(t.width, t.height);
    if (std::exchange(t.justification_due, false)) device().set_justification(t.justification[0], t.justification[1]);
}

/// The device draws the characters; those that the window cuts are left out.
void G1HTXT(std::string_view characters) {
    const Lettering& t = kernel().text;
    const float length = length_of(characters);
    Visibility seen = segment_visibility(length);
    // The window has been dealt with for the segment as a whole, so the pen moves below must not
    // be clipped again. The visibility tests do not look at this flag.
    const bool clipping = std::exchange(kernel().clipping, false);
    std::size_t first = 0;
    std::size_t end = characters.size();
    if (seen == Visibility::part) {
        // Tests the body of one character without the gap to its neighbour. Offsets count from the
        // user's current point, so all these tests have to be done before the first step. Equal
        // cells can be assumed, since only stroke fonts are proportional.
        const auto whole = [&](std::size_t i) {
            return visibility(static_cast<float>(i) * t.advance, t.width * t.advance, t.height * t.shear * t.pitch,
                              t.height * t.pitch) == Visibility::whole;
        };
        while (first < end && !whole(first)) ++first;
        if (first == end) seen = Visibility::none;
        // Lowering the end also stops the loop, so one unbroken run remains. Of ten characters
        // with 0, 1, 8 and 9 cut, first is 2 and end is 8: six are drawn, with a step of two cells
        // before them and two behind.
        for (std::size_t i = first; i < end; ++i)
            if (!whole(i)) end = i;
    }
    if (seen == Visibility::none) {
        // Text that is not seen still moves the pen, or whatever follows would land in the wrong
        // place.
        step(length, 0);
    } else {
        const std::string_view run = characters.substr(first, end - first);
        const std::size_t after = characters.size() - end;
        if (first > 0) step(static_cast<float>(first) * t.advance, 0);
        send_font();
        G1VECT(t.shear * t.pitch, t.pitch, 1, PointKind::up_point);
        G1PLOT(length_of(run), 0, 1, PointKind::base_line_end);
        send_sizes();
        device().text(run);
        if (after > 0) step(static_cast<float>(after) * t.advance, 0);
    }
    kernel().clipping = clipping;
}

/// Strokes one character from the pen's place and moves on to the next one's.
void stroke(const Glyph& glyph, float x_unit, float y_unit, float advance) {
    // Glyph coordinates count from the character's origin, but the pen takes relative moves, so
    // the last place is remembered. Shear pushes a point sideways in proportion to its height: at
    // 0.5, a point 4 up shifts by 2.
    float x = 0;
    float y = 0;
    for (const Glyph::Stroke& s : glyph.strokes) {
        const float next_y = s.y * y_unit;
        const float next_x = s.x * x_unit + kernel().text.shear * next_y;
        G1VECT(next_x - x, next_y - y, s.draw ? 1 : 0, PointKind::relative);
        x = next_x;
        y = next_y;
    }
    // Goes back to the base line with the pen up, to exactly one advance from the start, wherever
    // the last stroke ended.
    G1VECT(advance - x, -y, 0, PointKind::relative);
}

void G1STXT(std::string_view characters) {
    const Lettering& t = kernel().text;
    const float length = length_of(characters);
    const Visibility seen = segment_visibility(length);
    // Only font 0 is skipped when out of sight; the other fonts are still stroked, with clipping
    // left on.
    if (seen == Visibility::none && t.font == 0) {
        step(length, 0);
        return;
    }
    // A text wholly inside needs no clipping stroke by stroke.
    const bool clipping = kernel().clipping;
    if (seen == Visibility::whole) kernel().clipping = false;
    // In fonts 1 to 7, 21 * 0.7 = 14.7 units fill the width fraction of an advance. With a width
    // of 0.7 one unit is thus 1/21 of the advance, which agrees with advance_of.
    const float x_unit = t.width * t.advance / (t.font == 0 ? cell_width : grid * font_capital_width);
    for (const char c : characters)
        stroke(stroke_glyph(t.font, code_of(c)), x_unit, t.height * t.pitch / grid, advance_of(c));
    kernel().user.x += length;
    kernel().clipping = clipping;
}

/// The length that the device gives the characters. The routines called here do not count as calls.
float measured_length(std::string_view characters) {
    const Lettering& t = kernel().text;
    // The conversions below enter the kernel like calls from the user and would replace this
    // record.
    const Call call = kernel().call;
    const auto to_ndc = [](float x, float y) {
        Point p;
        USRWIN(x, y, 0, p.x, p.y, p.z);
        WINNDC(p.x, p.y, p.z, p.x, p.y, p.z);
        return p;
    };
    // Differences from the image of the origin drop any shift, leaving pure directions for the
    // base line and the up vector.
    const Point origin = to_ndc(0, 0);
    const auto vector = [&](float x, float y) {
        const Point p = to_ndc(x, y);
        return Point{p.x - origin.x, p.y - origin.y, 0};
    };
    const Point extent =
        device().text_extent(characters, vector(length_of(characters), 0), vector(t.shear * t.pitch, t.pitch));
    // The extent is added to the origin again before it is taken back to user units. The user's
    // origin is zero, so the distance of the end point from it is the length, even when the text
    // is rotated.
    Point end;
    NDCWIN(origin.x + extent.x, origin.y + extent.y, origin.z, end.x, end.y, end.z);
    WINUSR(1, end.x, end.y, end.z, end.x, end.y, end.z);
    kernel().call = call;
    return std::sqrt(end.x * end.x + end.y * end.y + end.z * end.z);
}

} // namespace

void CHARC(TextIn text) {
    if (!G1ENTR("CHARC", Needs::picture)) return;
    Segments segments(text.view());
    std::string characters;
    float to_line_start = 0;
    for (SegmentEnd end = SegmentEnd::end_of_text;;) {
        // A line may span several segments, and the way back has to cover them all. With an
        // advance of 2, pieces of 80 and 20 characters add up to -200; only a segment that ended
        // the line starts the sum afresh.
        if (end != SegmentEnd::full) to_line_start = 0;
        end = segments.next(characters);
        if (!characters.empty()) {
            to_line_start -= length_of(characters);
            if (kernel().text.software)
                G1STXT(characters);
            else
                G1HTXT(characters);
        }
        if (end == SegmentEnd::line_start)
            step(to_line_start, 0);
        else if (end == SegmentEnd::new_line)
            step(to_line_start, -kernel().text.pitch);
        else if (end != SegmentEnd::full)
            return;
    }
}

void DATCXC(TextIn text, float& width, int& lines) {
    G1ENTR("DATCXC", Needs::nothing);
    Kernel& k = kernel();
    // The device is asked only if it would draw the text itself, a picture is open and it can
    // measure.
    const bool measured =
        k.picture > 0 && !k.text.software && (slot().abilities.features & Abilities::measures_text) != 0;
    // The device must know the present font and sizes before it measures.
    if (measured) {
        send_font();
        send_sizes();
    }
    // The gap behind a line's last character does not count.
    const float gap = measured ? 0 : (1 - (proportional() ? k.text.width / font_capital_width : k.text.width));
    Segments segments(text.view());
    std::string characters;
    float length = 0;
    width = 0;
    lines = 1;
    for (;;) {
        const SegmentEnd end = segments.next(characters);
        if (!characters.empty()) length += measured ? measured_length(characters) : length_of(characters);
        if (end == SegmentEnd::full) continue;
        // The unfinished line is not counted; width keeps the widest line completed before it.
        if (end == SegmentEnd::error) return;
        // An empty line would come out negative by the gap, but the maximum with the starting 0
        // prevents that. A return to the line start closes a width without adding a line.
        width = std::max(width, length - gap * k.text.advance);
        length = 0;
        if (end == SegmentEnd::end_of_text) return;
        if (end == SegmentEnd::new_line) ++lines;
    }
}

} // namespace quav
