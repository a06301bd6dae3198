/*
 * Turns device calls into strokes and areas on a Canvas over the image that paint_on() has set.
 * Points are mapped to pixels as they arrive, so the pen and the collected corners are already in
 * pixels. Outside an area draw() goes through line(), which picks the line style; between
 * begin_area() and end_area() it only collects corners, and end_area() paints them. Without an
 * image nothing is painted, but the pen still follows the calls that move it.
 */
#include "graphics/drivers/shared/painting.h"

#include "graphics/drivers/shared/tables.h"
#include "graphics/kernel/glyphs.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

constexpr int solid = 1;
constexpr int filled = 1;
constexpr int highest_style = 10;
constexpr float capital_height = 21; // of a glyph

// Drawn and left out in turn, in line widths.
constexpr std::array dotted = {3.F, 3.F};
// Even places are drawn and odd ones are gaps, which dashes() tells by the index, so a pattern
// needs an even number of parts.
constexpr std::array dashed = {18.F, 6.F};
constexpr std::array dash_dotted = {9.F, 6.F, 3.F, 6.F};

float length(const Point& p) {
    return std::hypot(p.x, p.y);
}

} // namespace

void PaintingDevice::paint_on(Image* image, float pixels_in_mm) {
    // Only the pointer is kept: the image must outlive the drawing or be replaced here first.
    image_ = image;
    pixels_in_mm_ = pixels_in_mm;
    const Size size = image == nullptr ? Size{2, 2} : image->size();
    // One less than the pixels, because positions are pixel middles: with 1001 pixels NDC 1 falls
    // on pixel 1000. At least 1, since the mapping divides by it.
    const float smaller = static_cast<float>(std::max(std::min(size.width, size.height) - 1, 1));
    // A new mapping starts with the default viewport and window, so the ones already set survive
    // only while the scale stays the same.
    if (smaller == map_.scale()) return;
    map_ = DeviceMapping(smaller);
}

Pixel PaintingDevice::colour(int index) const {
    // An index outside the table, such as -1 or 256, gives colour 1.
    return colours_[index >= 0 && index < static_cast<int>(colours_.size()) ? static_cast<std::size_t>(index) : 1];
}

void PaintingDevice::begin_picture(int) {
    line_style_ = solid;
    line_width_ = 1;
    colour_ = 1;
    area_style_ = 0;
}

void PaintingDevice::move(Point to) {
    pen_ = map_(to);
    dash_along_ = 0;
    // Only the first move gives a corner; later ones in the same area move the pen alone.
    if (area_style_ != 0 && area_.empty()) area_.push_back(pen_);
}

void PaintingDevice::draw(Point to) {
    const Point end = map_(to);
    if (area_style_ != 0)
        area_.push_back(end);
    else
        line(pen_, end);
    pen_ = end;
}

void PaintingDevice::line(Point from, Point to) {
    if (image_ == nullptr) return;
    constexpr int invisible = 0;
    constexpr int dot = 2;
    const float width = static_cast<float>(line_width_) * line_unit_;
    switch (line_style_) {
    case invisible:
        return;
    case dot:
        // A line without length becomes a square of the line's width, here at the end of the
        // stroke.
        return Canvas(*image_).line(to, to, width, pen_colour());
    case 3:
        return dashes(from, to, dotted);
    case 4:
        return dashes(from, to, dashed);
    case 5:
        return dashes(from, to, dash_dotted);
    default:
        return Canvas(*image_).line(from, to, width, pen_colour());
    }
}

void PaintingDevice::dashes(Point from, Point to, std::span<const float> pattern) {
    const Point step{to.x - from.x, to.y - from.y, 0};
    const float whole = length(step);
    const float width = static_cast<float>(line_width_) * line_unit_;
    constexpr float too_long = 1e5F; // to be seen
    // Mapped points may be up to 1e8 away; this bounds the number of dashes and avoids dividing by
    // a length of zero.
    if (whole == 0 || whole > too_long) return;
    float period = 0;
    for (const float part : pattern) period += part * width;
    const auto at = [&](float distance) {
        return Point{from.x + step.x * distance / whole, from.y + step.y * distance / whole, 0};
    };
    // Starts before the line by what the pattern has already used. With dashes of 18 and gaps of
    // 6, after 10 pixels it begins at -10, and the first dash ends at 8.
    float begin = -std::fmod(dash_along_, period);
    for (std::size_t i = 0; begin < whole; i = (i + 1) % pattern.size()) {
        const float end = begin + pattern[i] * width;
        // The drawn end is one pixel short because a line includes the pixels at both ends: a dash
        // of 3 fills 0 to 2.
        if (i % 2 == 0 && end > 0)
            Canvas(*image_).line(at(std::max(begin, 0.F)), at(std::min(end - 1, whole)), width, pen_colour());
        begin = end;
    }
    dash_along_ += whole;
}

void PaintingDevice::begin_area(int style) {
    area_style_ = style;
    area_.clear();
}

void PaintingDevice::end_area() {
    constexpr int outline = 2;
    // The outline goes through line() and so takes the current line style; it joins only the
    // corners given.
    if (image_ != nullptr && area_style_ == outline)
        for (std::size_t i = 1; i < area_.size(); ++i) line(area_[i - 1], area_[i]);
    else if (image_ != nullptr && area_style_ != 0)
        Canvas(*image_).area(area_, pen_colour());
    // Reset even without an image, or later draws would go on collecting corners.
    area_style_ = 0;
    area_.clear();
}

void PaintingDevice::marker(int type) {
    if (image_ == nullptr) return;
    constexpr float usual_size = 2.5F; // mm
    constexpr float smallest = 0.5F;
    // From the NDC size to millimetres; below half a millimetre the usual size is taken. A marker
    // is 4 steps wide: 2.5 mm at 4 pixels each gives steps of 2.5 pixels.
    const float size = marker_size_ * side() / pixels_in_mm_;
    const float step = (size < smallest ? usual_size : size) * pixels_in_mm_ / 4;
    Point last = pen_;
    for (const MarkerStroke& stroke : marker_strokes(std::clamp(type, 0, 8))) {
        const Point next = {pen_.x + static_cast<float>(stroke.x - 2) * step,
                            pen_.y + static_cast<float>(stroke.y - 2) * step, 0};
        if (stroke.draw) Canvas(*image_).line(last, next, line_unit_, pen_colour());
        last = next;
    }
}

/// Arcs are not seen here.
void PaintingDevice::arc(Point, Point end, int) {
    // The pen still goes to the end, where the next draw() starts.
    pen_ = map_(end);
    dash_along_ = 0;
}

void PaintingDevice::set_line_code(int code) {
    // Codes above 10 become solid here; 6 to 10 are kept, but line() draws them solid too.
    line_style_ = code <= highest_style ? code : solid;
}

void PaintingDevice::set_colour(int index) {
    colour_ = index;
}

void PaintingDevice::set_line_width(int index) {
    // Steps of 25.5: an index up to 140 gives 1, and 141 to 166 give 2.
    line_width_ = std::max(static_cast<int>((static_cast<float>(index) - 115.25F) / 25.5F) + 1, 1);
}

void PaintingDevice::set_width_factor(int tenths) {
    line_width_ = std::clamp(tenths / 10, 1, 6);
}

void PaintingDevice::set_colours(int first, std::span<const Rgb> colours) {
    const auto byte = [](int value) { return static_cast<std::uint8_t>(std::clamp(value, 0, 255)); };
    for (std::size_t i = 0; i < colours.size(); ++i) {
        // A negative start counts as 0, and entries beyond the table are dropped.
        const std::size_t index = static_cast<std::size_t>(std::max(first, 0)) + i;
        if (index < colours_.size())
            colours_[index] = {byte(colours[i].red), byte(colours[i].green), byte(colours[i].blue)};
    }
}

void PaintingDevice::pixel_row(int column, int row, std::span<const int> colours) {
    if (image_ == nullptr) return;
    // Takes colour() rather than pen_colour(), so highlighting does not change pixel rows.
    for (const int index : colours) Canvas(*image_).pixel(column++, row, colour(index));
}

/// Faces 0 to 15: typewriter, plain and twice with serifs; from 4 on bold, from 8 on slanted, from 12 on both. Their
/// characters fill equal cells along the base line.
void PaintingDevice::text(std::string_view characters) {
    constexpr std::array fonts = {1, 2, 3, 3};
    constexpr int bold = 4;
    constexpr int slanted = 8;
    // Face 13, for example, has font 2 from 13 % 4 = 1, and both the bold and the slanted bit.
    const int face = font_ >= 0 && font_ < 16 ? font_ : 0;
    const int font = fonts[static_cast<std::size_t>(face % 4)];
    const float width = (face & bold) != 0 ? 2 * line_unit_ : line_unit_;
    const float slant = (face & slanted) != 0 ? 0.25F : 0;
    TextBox box = text_box(pen_);
    // Keeps the divisions below from zero when the base line ends where it starts.
    box.length = std::max(box.length, 1.F);
    const auto& [base, up, base_length, area] = box;
    const float height = box.height() * height_fraction_;
    // A height of at least 1 also means a positive area, so length(up) cannot be zero below.
    if (image_ != nullptr && !characters.empty() && height >= 1) {
        const float cell = base_length / static_cast<float>(characters.size());
        const Point along = {base.x / base_length, base.y / base_length, 0};
        const Point upwards = {up.x / length(up), up.y / length(up), 0};
        const float x_unit = cell * width_fraction_ / cell_width;
        // Characters rise along the up vector, so a leaning one needs longer strokes for the same
        // height: base (100, 0) and up (30, 40) give a factor of 50 * 100 / 4000 = 1.25.
        const float y_unit = height * length(up) * base_length / area / capital_height;
        float start = 0;
        for (const char c : characters) {
            Point last = pen_;
            const int code = national_code(static_cast<unsigned char>(c), language_);
            for (const Glyph::Stroke& stroke : glyph_in_cell(font, code).strokes) {
                const float y = stroke.y * y_unit;
                const float x = start + stroke.x * x_unit + slant * y;
                const Point next = {pen_.x + along.x * x + upwards.x * y, pen_.y + along.y * x + upwards.y * y, 0};
                if (stroke.draw) Canvas(*image_).line(last, next, width, pen_colour());
                last = next;
            }
            start += cell;
        }
    }
    // Also when nothing was drawn, so the pen's place does not depend on the image or the size.
    pen_ = base_line_end_;
}

} // namespace quav
