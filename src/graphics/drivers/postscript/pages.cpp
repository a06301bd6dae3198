#include "graphics/drivers/postscript/postscript.h"
#include "graphics/drivers/postscript/prolog.h"

namespace quav {

void Postscript::write_prolog() {
    put("%!PS-Adobe-2.0 EPSF-1.2\n"
        "%%Title: VELK-F PostScript file\n"
        "%%Creator: MIRTO(VELK-F)\n"
        "%%CreationDate: " +
        date_and_time() +
        "\n"
        "%%For: ?\n"
        "%%Pages: (atend)\n"
        "%%BoundingBox: (atend)\n"
        "%%EndComments\n"
        "save/Vk$Ps exch def/Vk$Sta{Vk$Dict begin}def\n"
        "/Vk$Dict 52 dict def Vk$Dict begin/Vk$End{end}def\n"
        "/PgSta{/vkag save def ");
    put(page_.left_margin);
    put(page_.landscape ? page_.width + page_.bottom_margin : page_.bottom_margin);
    put(page_.landscape ? "translate -90 rotate\n" : "translate\n");
    put("0.24 dup scale}def/PgEnd{vkag restore");
    put(shown_ ? " showpage}def\n" : "}def\n");

    const char other_mode = coloured_ ? 'G' : 'C';
    std::string_view rest = postscript_prolog.substr(1);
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
    const auto points = [](float units) { return static_cast<int>(0.24F * units); };
    const int left = page_.left_margin;
    const int bottom = page_.bottom_margin;
    put("%%Trailer\nVk$End Vk$Ps restore\n%%BoundingBox: ");
    if (page_.landscape) {
        const int top = bottom + page_.width;
        put(left + points(drawn_.y_min));
        put(top - points(drawn_.x_max) - 1);
        put(left + points(drawn_.y_max) + 1);
        put(top - points(drawn_.x_min) + 1);
    } else {
        put(left + points(drawn_.x_min));
        put(bottom + points(drawn_.y_min));
        put(left + points(drawn_.x_max) + 1);
        put(bottom + points(drawn_.y_max) + 1);
    }
    put("\n%%Pages: ");
    put(pages_);
    put("\n");
}

} // namespace quav
