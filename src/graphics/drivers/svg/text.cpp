/*
 * Writes strings as SVG text elements, each in a group whose transform carries position, rotation,
 * slant and horizontal stretch. set_font picks a row in a table of font proportions; text derives
 * the lettering from the string's box and either appends to the element still open or closes it
 * and has open_text write a new start. lettering_ describes the open element and pending_ tells
 * whether the next string may continue it, so both must agree with what has been written.
 */
#include "graphics/drivers/shared/numbers.h"
#include "graphics/drivers/svg/svg.h"
#include "graphics/kernel/glyphs.h"

#include <cmath>

namespace quav {

namespace {

enum class Style { plain, bold, italic };

// Proportions that fit a viewer's font to the box planned for the text. A character 20 high in
// Arial gets the size 1.3997 * 20 = 27.994, which open_text writes as 28.
struct Font {
    std::string_view family;
    float size;  // of the font to a character's height
    float width; // of its characters to the kernel's
    Style style = Style::plain;
    float spacing = 1.1F;
    bool outline = false;
};
constexpr std::string_view arial = "Arial, Helvetica";
constexpr std::string_view times = "Times New Roman, Times";
constexpr std::string_view palatino = "Palatino Linotype";
// The index is the font number, 0 to 19, so a row must keep its place. Rows that leave fields out
// get plain style, spacing 1.1 and no outline.
constexpr std::array<Font, 20> fonts = {{
    {"Courier New, Courier", 1.63997F, 0.99F, Style::plain, 1.43F},
    {arial, 1.3997F, 0.791F},
    {times, 1.5103F, 0.782F},
    {times, 1.5103F, 0.782F, Style::italic, 1.05F},
    {arial, 1.3997F, 0.791F, Style::bold},
    {"Garamond", 1.60183F, 0.78F},
    {times, 1.5103F, 0.782F, Style::bold},
    {arial, 1.3997F, 0.791F, Style::bold, 1.1F, true},
    {"Verdana", 1.38444F, 0.882F, Style::plain, 1.15F},
    {"Georgia", 1.43936F, 0.816F},
    {palatino, 1.46072F, 0.757F},
    {"Garamond", 1.60183F, 0.78F, Style::bold, 1.18F},
    {"Verdana", 1.38444F, 0.993F, Style::bold, 1.3F},
    {"Georgia", 1.43936F, 0.921F, Style::bold, 1.21F},
    {palatino, 1.46072F, 0.757F, Style::bold},
    {"Georgia", 1.43936F, 0.921F, Style::bold, 1.21F, true},
    {times, 1.5103F, 0.782F, Style::bold, 1.1F, true},
    {"Verdana", 1.38444F, 0.993F, Style::bold, 1.3F, true},
    {"Monotype Corsiva", 1.75439F, 0.791F},
    {"Wingdings", 1.33486F, 1.15F, Style::plain, 1.5F},
}};

// Has no range check of its own and relies on set_font to keep the number inside the table.
const Font& font_of(int number) {
    return fonts[static_cast<std::size_t>(number)];
}

// Serves twice: as the ratio of width to height at which text needs no scaling, and as the part of
// the advance at which it needs no letter spacing.
constexpr float usual_width = 0.7F; // of a character, in its cell

} // namespace

void Svg::set_font(int font) {
    font_ = font >= 0 && font < static_cast<int>(fonts.size()) ? font : 0;
}

// Scales the base line by the font's width factor alone, whatever the characters are: a base x of
// 0.5 in Arial gives 0.5 * 0.791 = 0.3955.
Point Svg::text_extent(std::string_view, Point base, Point) {
    return {base.x * font_of(font_).width, base.y * font_of(font_).width, 0};
}

void Svg::text(std::string_view characters) {
    // Without characters the advance below would be a division by zero.
    if (characters.empty()) return;
    constexpr float degrees = 57.29578F;
    const TextBox box = text_box(pen_point_);
    const float advance = box.length / static_cast<float>(characters.size());
    const float width = width_fraction_ * advance;
    const float height = box.height() * height_fraction_;
    if (width >= 1 && height >= 1) { // else too small to be seen
        const Lettering wanted = {.angle = direction(box.base.x, box.base.y),
                                  .slant = std::atan(box.slant()) * degrees,
                                  .scale = width / height / usual_width,
                                  .font = font_,
                                  .size = font_of(font_).size * height,
                                  .width_fraction = width_fraction_};
        const Lettering& last = lettering_;
        // The comparison is with the lettering that opened the element, not with the previous
        // string's, so small differences in scale or size cannot add up over many strings.
        const bool goes_on = text_open_ && pending_ == Pending::after_text && wanted.angle == last.angle &&
                             wanted.slant == last.slant && std::abs(wanted.scale - last.scale) <= 0.01F &&
                             wanted.font == last.font && std::abs(wanted.size - last.size) <= 0.1F &&
                             wanted.width_fraction == last.width_fraction;
        if (!goes_on) {
            // The old element has to end before the new one starts, and open_text reads
            // lettering_, so that must be set before the call.
            close_element();
            lettering_ = wanted;
            open_text(box, advance);
        }
        for (const char character : characters) {
            // Where char is signed, codes from 128 on would be negative without this cast.
            const int code = static_cast<unsigned char>(character);
            const int shown = national_code(code, language_);
            const bool markup = character == '"' || character == '&' || character == '<' || character == '>';
            put(code > 128 || shown != code || markup ? "&#" + std::to_string(shown) + ";" : std::string(1, character));
        }
        text_open_ = true;
        // Justified text is placed by its own box and anchor, so nothing may be appended to it
        // later.
        if (justification_ != 0) end_arc_or_text();
    }
    pending_ = justification_ == 0 ? Pending::after_text : Pending::move;
    // The next string starts at the end of this base line, even when this one was too small to be
    // written.
    pen_point_ = base_line_end_;
}

void Svg::open_text(const TextBox& box, float advance) {
    const Font& font = font_of(font_);
    const bool scaled = std::abs(lettering_.scale - 1) > 0.01F;
    // The part of the box that characters of this font leave free goes to the sides by the justification.
    const float extent = (box.length - advance + width_fraction_ * advance) / box.length;
    const float free = extent * (1 - font.width);
    const char* anchor = "";
    float along = 0;
    // The anchor's place is a fraction of the base line. With extent 0.97 in Arial, free is 0.97 *
    // 0.209 = 0.203; justification 1 puts the end at 0.97, 0.5 the middle at 0.485, and 0.2 the
    // start at 0.041.
    if (justification_ > 0.75F) {
        anchor = "end";
        along = extent - free * (1 - justification_);
    } else if (justification_ >= 0.25F) {
        anchor = "middle";
        along = extent / 2 + free * (justification_ - 0.5F);
    } else {
        along = free * justification_;
    }
    const Point at = {pen_point_.x + along * box.base.x, pen_point_.y + along * box.base.y, 0};
    const Place place = justification_ == 0 ? rounded(at) : Place{static_cast<int>(at.x), static_cast<int>(at.y)};

    // Each optional transform begins with the bracket that closes the one before, so any of them
    // can be left out. SVG applies them to the glyphs from the last to the first, hence the
    // stretch must stay last.
    put("<g transform=\"translate(" + std::to_string(place.x) + "," + std::to_string(upside(place.y)));
    // The sign changes because SVG's y axis points down, where positive angles turn clockwise.
    if (lettering_.angle > 0.1F) put(") rotate(" + plain_real(-lettering_.angle, 1));
    if (std::abs(lettering_.slant) > 0.1F) put(") skewX(" + plain_real(-lettering_.slant, 1));
    if (scaled) put(") scale(" + plain_real(lettering_.scale, 3) + ",1");
    put(")\" >\n<text x=\"0\" y=\"0\" font-family=\"" + std::string(font.family) + "\"\nfont-size=\"");
    put(static_cast<int>(lettering_.size + 0.5F));
    // As with the brackets above, each optional attribute first closes the quote that the previous
    // value left open.
    if (font.style != Style::plain) put(font.style == Style::bold ? "\" font-weight=\"bold" : "\" font-style=\"italic");
    if (std::abs(usual_width - width_fraction_) > 0.01F) {
        put("\" letter-spacing=\"");
        // Divided by the scale because the group stretches the spacing too. With width fraction
        // 0.9, spacing 1.1, advance 20 and scale 1 it is -0.2 * 1.1 * 20 = -4.4, which moves the
        // letters together.
        put((usual_width - width_fraction_) * font.spacing * advance / lettering_.scale, 2);
    }
    if (*anchor != '\0') put(std::string("\" text-anchor=\"") + anchor);
    put("\"\nfill=");
    // Stretched text is filled even in an outline font; a stroke inside the scaled group would be
    // stretched sideways as well.
    if (font.outline && !scaled) {
        put("\"none\" stroke-width=\"");
        put(written_.width / lettering_.scale, 1);
        put("\" stroke=");
    }
    // The colour completes whichever attribute was left open, fill or stroke.
    put(colour_text(written_.colour) + " >\n");
}

} // namespace quav
