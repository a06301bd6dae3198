/*
 * Writes texts as PostScript: a font is defined when first needed, made current in a size, and
 * followed by the string and an operator that places it. The choice of operator depends on the pen
 * state that the previous text left, so a text that follows on needs no position. The remembered
 * fonts, size, angle and pen state must agree with what the page has been told, or later texts
 * come out wrong.
 */
#include "graphics/drivers/postscript/postscript.h"
#include "graphics/drivers/shared/numbers.h"
#include "graphics/kernel/glyphs.h"

#include <cmath>
#include <utility>

namespace quav {

namespace {

struct Font {
    std::string_view names; // the printer's font and the name under which the file knows it
    // Font size for letters of height 1; a height of 10 in Courier gives 17.15.
    float size;
    // Used only to work out the extra letter spacing.
    float width;
    // Number of the font whose outlines this one is made from, or -1 for a font of its own.
    int outline_of = -1;
};
constexpr int first_symbols = 18; // these have characters of their own and are used as they are
constexpr std::array<Font, 20> fonts = {{
    {"/Courier /GfA ", 1.71526F, 0.87F},
    {"/Helvetica /GfB ", 1.37174F, 0.80F},
    {"/Times-Roman /GfC ", 1.51057F, 0.72F},
    {"/Times-Italic /GfD ", 1.51515F, 0.72F},
    {"/Helvetica-Bold /GfE ", 1.37174F, 0.80F},
    {"/Bookman-Light /GfF ", 1.46843F, 0.89F},
    {"/Times-Bold /GfG ", 1.46843F, 0.72F},
    {"/GfH ", 1.37174F, 0.80F, 4},
    {"/AvantGarde-Book /GfI ", 1.35318F, 0.80F},
    {"/NewCenturySchlbk-Roman /GfJ ", 1.38504F, 0.80F},
    {"/Palatino-Roman /GfK ", 1.44092F, 0.72F},
    {"/Bookman-Demi /GfL ", 1.46843F, 0.94F},
    {"/AvantGarde-Demi /GfM ", 1.35318F, 0.80F},
    {"/NewCenturySchlbk-Bold /GfN ", 1.38504F, 0.81F},
    {"/Palatino-Bold /GfO ", 1.46413F, 0.72F},
    {"/GfP ", 1.46843F, 0.94F, 11},
    {"/GfQ ", 1.35318F, 0.80F, 12},
    {"/ZapfChancery-MediumItalic /GfR ", 1.70358F, 0.63F},
    {"/Symbol", 1.48588F, 0.71F},
    {"/ZapfDingbats", 1.33511F, 1.15F},
}};

const Font& font_of(int number) {
    // Does not check the number; set_font keeps it within the table by turning unknown fonts into
    // 0.
    return fonts[static_cast<std::size_t>(number)];
}

std::string octal(int code) {
    // For codes up to 255: 233 gives 3, 5 and 1, written \351.
    return {'\\', static_cast<char>('0' + code / 64), static_cast<char>('0' + code / 8 % 8),
            static_cast<char>('0' + code % 8)};
}

} // namespace

void Postscript::set_language(int language) {
    language_ = std::min(language, 11);
}

void Postscript::set_font(int font) {
    font_ = font >= 0 && font < static_cast<int>(fonts.size()) ? font : 0;
}

void Postscript::set_justification(float horizontal, float) {
    justification_ = horizontal;
}

/// Tells the page of the font, once.
void Postscript::define_font() {
    const auto defined = [&](int number) -> bool& { return font_defined_[static_cast<std::size_t>(number)]; };
    if (std::exchange(defined(font_), true)) return;
    // The base font has to be defined before the one derived from it. Font 7 writes font 4 first,
    // unless the page has it already.
    const int base = font_of(font_).outline_of;
    if (base >= 0) {
        if (!std::exchange(defined(base), true)) {
            put(font_of(base).names);
            put(base);
            put("Cfont ");
        }
        put(font_of(font_).names);
        put(font_);
        put(base);
        put("MfO\n");
    } else if (font_ < first_symbols) {
        put(font_of(font_).names);
        put(font_);
        put("Cfont\n");
    }
}

/// Makes the font current in the size and slant that a text needs.
void Postscript::select_font(float width, float height, float slant) {
    // Compares with the size last written, not last asked for, so small changes cannot add up
    // unnoticed.
    if (selected_.font == font_ && std::abs(width - selected_.width) < 0.1F &&
        std::abs(height - selected_.height) < 0.1F && std::abs(slant - selected_.slant) < 0.01F)
        return;
    selected_ = {font_, width, height, slant};
    const Font& font = font_of(font_);
    if (font_ >= first_symbols) {
        put(font.names);
        put(" findfont ");
    }
    put("[");
    // At a width of 0.7 times the height the division makes both scales equal, and the letters
    // keep their natural proportions.
    put(width * font.size / 0.7F, 2);
    put("0 ");
    put(font.size * height * slant, 2);
    put(font.size * height, 2);
    put("0 0] ");
    if (font_ < first_symbols) {
        put(font_);
        put("Sfont\n");
    } else {
        put("makefont setfont\n");
    }
}

/// A PostScript string, broken where a line becomes too long.
void Postscript::put_string(std::string_view characters) {
    // A string that would end beyond column 60 starts on a new line.
    if (file_.column() > 60 - static_cast<int>(characters.size())) put("\n");
    put("(");
    for (const char character : characters) {
        // PostScript drops a backslash and the line end after it, so the break does not become
        // part of the text.
        if (file_.column() > 70) put("\\\n");
        const int code = static_cast<unsigned char>(character);
        const int shown = font_ < first_symbols ? national_code(code, language_) : code;
        if (code > 128 || shown != code) {
            put(octal(shown));
        } else {
            if (character == '(' || character == ')' || character == '\\') put("\\");
            put(std::string_view(&character, 1));
        }
    }
    put(") ");
    if (file_.column() > 44) put("\n");
}

void Postscript::text(std::string_view characters) {
    // Also keeps the division by the number of characters below from meeting zero.
    if (characters.empty()) return;
    finish_output();
    define_font();

    const Point start = pen_point_;
    const TextBox box = text_box(start);
    const float count = static_cast<float>(characters.size());
    const float advance = box.length / count;
    const float width = width_fraction_ * advance;
    const float height = box.height() * height_fraction_;
    const float angle = direction(box.base.x, box.base.y);
    const bool visible = width >= 1 && height >= 1;
    if (visible) {
        select_font(width, height, box.slant());
        const bool spaced = std::abs(0.7F - width_fraction_) > 0.01F;
        const Font& font = font_of(font_);
        // The fonts are scaled for letters that take 0.7 of the advance; other fractions need the
        // difference added between letters. In Courier a fraction of 0.5 and an advance of 10 give
        // 0.2 * 10 * 1.71526 * 0.87 = 2.98.
        const float spacing = (0.7F - width_fraction_) * advance * font.size * font.width;
        if (spaced) put(spacing, 2);
        put_string(characters);
        // The printer's current point is already right here, so only the turn from the previous
        // angle is written.
        if (pen_ == Pen::after_text) {
            put(angle - text_angle_, 2);
            put(text_angle_, 2);
            put(spaced ? "Gax2\n" : "Gtx2\n");
        } else if (justification_ == 0) {
            put(angle, 1);
            put(start.x, 1);
            put(start.y, 1);
            put(spaced ? "GaX\n" : "GtX\n");
        } else {
            put(angle, 1);
            if (spaced) put((count - 1) * spacing, 1);
            put(justification_, 2);
            // The gap after the last letter does not count as text. One letter with an advance of
            // 10 and a width of 7, centred, gives 0.5 * 7 / 10 = 0.35, which is 3.5 along the base
            // line.
            const float anchor = justification_ * ((box.length - advance + width) / box.length);
            put(start.x + anchor * box.base.x, 1);
            put(start.y + anchor * box.base.y, 1);
            put(spaced ? "GaxJ\n" : "GtxJ\n");
        }
        drawn_.widen(base_line_end_);
        drawn_.widen(up_point_);
        drawn_.widen({base_line_end_.x + box.up.x, base_line_end_.y + box.up.y, 0});
    }
    // The pen moves on even if nothing was visible.
    pen_point_ = base_line_end_;
    text_angle_ = angle;
    // After a justified or invisible text the printer's point is not at the pen, so the next text
    // must give its position.
    pen_ = visible && justification_ == 0 ? Pen::after_text : Pen::moved;
}

} // namespace quav
