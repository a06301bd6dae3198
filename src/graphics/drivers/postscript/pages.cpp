/*
 * Writes the frame of the plot file: header and prolog, the start of each page, and the trailer.
 * The header's bounding box is an estimate from the options, while the trailer's comes from the
 * extent gathered during drawing. Both go through bounding_box, which must agree with the
 * translation and rotation that write_prolog puts into PgSta.
 */
#include "graphics/drivers/postscript/postscript.h"
#include "graphics/drivers/postscript/prolog.h"

namespace quav {

namespace {

constexpr float points_in_unit = 0.24F; // 72 to 300

} // namespace

/// Programs that take a page into a document read the box in the header, before anything is drawn.
Postscript::Extent Postscript::expected(const OpenOptions& options) const {
    const auto& place = options.reals;
    const float side = map_.scale();
    // A place counts only if its x max exceeds its x min; otherwise the box is the page inside its
    // margins, turned from points into output units.
    if (place[1] > place[0]) return {place[0] * side, place[1] * side, place[2] * side, place[3] * side};
    const auto units = [](int points) { return static_cast<float>(points) / points_in_unit; };
    return {0, units(page_.width), 0, units(page_.height)};
}

void Postscript::write_prolog(const OpenOptions& options) {
    put("%!PS-Adobe-2.0 EPSF-1.2\n"
        "%%Title: VELK-F PostScript file\n"
        "%%Creator: MIRTO(VELK-F)\n"
        "%%CreationDate: " +
        date_and_time() +
        "\n"
        "%%For: ?\n"
        "%%Pages: (atend)\n");
    put("%%BoundingBox: " + bounding_box(expected(options)) +
        "\n"
        "%%EndComments\n"
        "save/Vk$Ps exch def/Vk$Sta{Vk$Dict begin}def\n"
        "/Vk$Dict 52 dict def Vk$Dict begin/Vk$End{end}def\n"
        "/PgSta{/vkag save def ");
    put(page_.left_margin);
    // On a landscape page x runs down the paper after the rotation, so the origin moves up by the
    // page width.
    put(page_.landscape ? page_.width + page_.bottom_margin : page_.bottom_margin);
    put(page_.landscape ? "translate -90 rotate\n" : "translate\n");
    put("0.24 dup scale}def/PgEnd{vkag restore");
    put(shown_ ? " showpage}def\n" : "}def\n");

    const char other_mode = coloured_ ? 'G' : 'C';
    std::string_view rest = postscript_prolog.substr(1);
    // The first character of a prolog line is a mark: G or C limits the line to grey or colour
    // output, and it is cut off before writing. An @ becomes the dots per inch, so a resolution_
    // of 2 gives 150. The text must end with a line break, since lines are cut there.
    while (!rest.empty()) {
        std::string line(rest.substr(0, rest.find('\n') + 1));
        rest.remove_prefix(line.size());
        if (line[0] == other_mode) continue;
        if (const std::size_t place = line.find('@'); place != std::string::npos)
            line.replace(place, 1, std::to_string(static_cast<int>(300 / resolution_ + 0.5F)));
        put(std::string_view(line).substr(1));
    }
}

void Postscript::start_page() {
    ++pages_;
    put("%%Page: ? ");
    put(pages_);
    put("\nPgSta\n");
    // The restore in PgEnd undoes these three settings, and begin_picture doesn't send them, so
    // they are repeated here.
    put(line_cap_);
    put("SlC ");
    put(line_join_);
    put("SlJ ");
    put(miter_limit_, 3);
    put("SmL\n");
    // The page begins with the printer's attributes and without fonts and patterns of the page before.
    written_ = {-1, 999, -1, -1};
    for (Pattern& pattern : patterns_) pattern.defined = false;
    font_defined_.fill(false);
    selected_ = {};
    file_.flush();
}

void Postscript::write_trailer() {
    put("%%Trailer\nVk$End Vk$Ps restore\n%%BoundingBox: " + bounding_box(drawn_) + " \n%%Pages: ");
    put(pages_);
    put("\n");
}

// Upper limits get one point more because points() cuts off fractions: with a left margin of 20, x
// from 0 to 1010 gives 20 and 20 + 242 + 1 = 263.
std::string Postscript::bounding_box(const Extent& extent) const {
    const auto points = [](float units) { return static_cast<int>(points_in_unit * units); };
    const auto box = [](int left, int lower, int right, int upper) {
        return std::to_string(left) + " " + std::to_string(lower) + " " + std::to_string(right) + " " +
               std::to_string(upper);
    };
    const int left = page_.left_margin;
    const int bottom = page_.bottom_margin;
    const int top = bottom + page_.width; // of a page that lies on its side
    if (page_.landscape)
        return box(left + points(extent.y_min), top - points(extent.x_max) - 1, left + points(extent.y_max) + 1,
                   top - points(extent.x_min) + 1);
    return box(left + points(extent.x_min), bottom + points(extent.y_min), left + points(extent.x_max) + 1,
               bottom + points(extent.y_max) + 1);
}

} // namespace quav
