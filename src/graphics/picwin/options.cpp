/*
 * Keeps the status fields and the option areas, which list values to click on, and draws these
 * areas. OPTFLD and OPTVAL fill an area, and DRWOPT gives it a window once it has values, but
 * draws it only while it is marked as shown. The names that are put around rows and scroll
 * controls come back in a pick, from which OPTPCK returns the chosen value or scrolls the list. A
 * status field must be switched on by STAFLD before answer_from_picture can attach entities to it.
 * Fields and areas are both held in window_state().
 */
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/colourtable.h"
#include "graphics/picwin/deviceslots.h"
#include "graphics/picwin/picwin.h"
#include "graphics/picwin/state.h"
#include "graphics/picwin/window.h"

#include <algorithm>
#include <array>

namespace quav {

namespace {

constexpr std::size_t rows = 10;
constexpr int options_picture = 9; // and one more for each area
// These lie beyond the last row, so a single pick number tells a row (1 to 10) from a control.
enum Control : int { scroll_bar = 100, up, down };

// The largest first row that still fills the area: 25 values give 15, ten or fewer give 0.
std::size_t last_first(const OptionArea& area) {
    return area.values.size() > rows ? area.values.size() - rows : 0;
}

void create(std::size_t number) {
    OptionArea& area = window_state().options[number];
    const Text<8> name[] = {TextIn(area.name)};
    DEVOPT(std::array{1, COLIDX(face_colour), 0, 100, 0, 160, 10}, 7, {}, 0, name, 1);
    const int window = first_option_window + static_cast<int>(number);
    NITDWI(window, 2, question_window);
    place_option_area(window);
    // The window stays hidden until SHWOPA shows it, which it does only for areas marked as
    // created.
    VISDWI(window, 0);
    area.created = true;
}

void draw_triangle(float x, float tip, float base, float half) {
    SELCOL(face_colour);
    POLY(std::array{x, x - half, x + half}, std::array{tip, base, base}, 3, 1);
    SELCOL(light_colour);
    LINE(x + half, base, 0);
    LINE(x, tip, 1);
    LINE(x - half, base, 1);
    SELCOL(grey_text_colour);
    LINE(x + half, base, 1);
}

void draw_scroll_column(const PanelPicture& panel, const OptionArea& area) {
    const float p = panel.pixel;
    const float h = panel.height;
    const float x = panel.width - 12 * p;
    BGNNAM(scroll_bar);
    DRWBOX(x - 8 * p, x + 8 * p, h - 5 * p, 5 * p, sunken_frame);
    DRWBOX(x - 7 * p, x + 7 * p, h - 26 * p, 26 * p, flat_box);
    // Maps a row to the track between the arrows. With 25 values and first at 10, the slider
    // reaches from 10/24 to 19/24 of the way down. The divisor cannot be 0, since draw comes here
    // only with more than 10 values.
    const auto at = [&](std::size_t row) {
        const float part = static_cast<float>(row) / static_cast<float>(area.values.size() - 1);
        return h - 22 * p - part * (h - 44 * p);
    };
    DRWBOX(x - 6 * p, x + 6 * p, at(area.first), at(area.first + rows - 1), raised_box);
    ENDNAM();
    BGNNAM(up);
    draw_triangle(x, h - 8 * p, h - 21 * p, 6 * p);
    ENDNAM();
    BGNNAM(down);
    draw_triangle(x, 8 * p, 21 * p, 6 * p);
    ENDNAM();
}

void draw(std::size_t number) {
    const OptionArea& area = window_state().options[number];
    const PanelPicture panel(first_option_window + static_cast<int>(number),
                             options_picture + 3 + static_cast<int>(number));
    const float p = panel.pixel;
    TXTSIZ(2.5F);
    DRWBOX(0, panel.width, panel.height, 0, raised_frame);
    const float pitch = (panel.height - 4 * p) / rows;
    // OPTPCK relies on this nesting: it finds the area number, counted from 1, at index 2 of a
    // pick and the row or control at index 3.
    BGNNAM(choose_option);
    BGNNAM(static_cast<int>(number) + 1);
    const std::size_t end = std::min(area.first + rows, area.values.size());
    for (std::size_t i = area.first; i < end; ++i) {
        const int row = static_cast<int>(i - area.first) + 1;
        // With a height of 1 and p of 0.005, pitch is 0.098: row 1 reaches from 0.97 down to 0.922
        // and row 2 begins at 0.872, which leaves 10 pixels between them.
        const float top = panel.height + pitch - 6 * p - static_cast<float>(row) * pitch;
        const float bottom = top - (pitch - 10 * p);
        BGNNAM(row);
        DRWBOX(3 * p, panel.width - 27 * p, top, bottom, raised_box);
        SELCOL(text_colour);
        LINE(5 * p, bottom + 2 * p, 0);
        write_plain(area.values[i]);
        ENDNAM();
    }
    if (area.values.size() > rows) draw_scroll_column(panel, area);
    ENDNAM();
    ENDNAM();
}

OptionArea* find(TextIn name) {
    for (OptionArea& area : window_state().options)
        if (name == TextIn(area.name)) return &area;
    return nullptr;
}

} // namespace

void DEFSTA(int identifier, TextIn text, int colour, int text_kind) {
    auto& fields = window_state().fields;
    const auto known = std::find_if(fields.begin(), fields.end(), [&](auto& f) { return f.identifier == identifier; });
    // A known identifier is redefined in place, so it never gets a second field here. Either way
    // the field is inactive until STAFLD switches it on.
    StatusField& field = known == fields.end() ? fields.emplace_back() : *known;
    field.identifier = identifier;
    field.text = text.sub(1, std::min(text.length(), 20)).str();
    field.colour = colour;
    field.text_kind = text_kind;
    field.active = false;
}

void STAFLD(int identifier, bool active) {
    for (StatusField& field : window_state().fields) {
        if (field.identifier != identifier) continue;
        field.active = active;
        // Dropped when the field is switched on as well as off, so entities have to be handed over
        // after this call.
        field.entities.reset();
    }
}

// Without an active field for the identifier, the entities are destroyed on return.
void answer_from_picture(int identifier, std::unique_ptr<PickableEntities> entities) {
    for (StatusField& field : window_state().fields)
        if (field.identifier == identifier && field.active) field.entities = std::move(entities);
}

void OPTFLD(TextIn name, int, int identifier) {
    OptionArea* area = find(name);
    if (area == nullptr) {
        window_state().options.push_back({.name = name.str(), .identifier = identifier});
        return;
    }
    // A known area keeps its window and whether it is shown; only its contents start afresh.
    area->identifier = identifier;
    area->values.clear();
    area->first = 0;
}

void OPTVAL(TextIn name, TextIn value, int length) {
    OptionArea* area = find(name);
    if (area == nullptr) return;
    const std::string text = value.sub(1, std::clamp(length, 0, std::min(value.length(), 8))).str();
    // The search needs a sorted list, and inserting at the place found keeps it sorted. Values
    // that agree in their first 8 characters count as one.
    const auto place = std::lower_bound(area->values.begin(), area->values.end(), text);
    if (place == area->values.end() || *place != text) area->values.insert(place, text);
}

void DRWOPT(int number) {
    PictureWindow& w = window_state();
    if (!w.on) return;
    for (std::size_t i = 0; i < w.options.size(); ++i) {
        if ((number != 0 && number != static_cast<int>(i) + 1) || w.options[i].values.empty()) continue;
        if (!w.options[i].created) create(i);
        if (w.options[i].shown) draw(i);
    }
    SELDWI(picture_window);
}

std::string OPTPCK(std::span<const int> pick, float y) {
    PictureWindow& w = window_state();
    const std::size_t number = static_cast<std::size_t>(pick[2] - 1);
    if (number >= w.options.size() || pick.size() < 4) return {};
    OptionArea& area = w.options[number];
    const std::size_t chosen = static_cast<std::size_t>(std::max(pick[3], 1));
    // With first at 10, row 3 gives index 12, the 13th value. A row past the end gives an empty
    // text, just as scrolling does.
    if (chosen <= rows) return area.first + chosen <= area.values.size() ? area.values[area.first + chosen - 1] : "";
    if (chosen == up && area.first > 0) --area.first;
    if (chosen == down) ++area.first;
    if (chosen == scroll_bar) {
        SELDWI(first_option_window + static_cast<int>(number));
        float width = 0, height = 0, metres = 0, pixel = 0, pixel_height = 0;
        DEVDIM(width, height, metres, pixel, pixel_height);
        const float part = 1 - (y - 22 * pixel) / (height - 44 * pixel);
        // A click halfway down a list of 25 gives 12.5 and so a first row of 7, which brings the
        // clicked place near the middle of the page.
        const float at = static_cast<float>(area.values.size()) * std::clamp(part, 0.F, 1.F);
        area.first = at >= 5 ? static_cast<std::size_t>(at) - 5 : 0;
    }
    // Holds a step down or a click near the bottom at the last full page.
    area.first = std::min(area.first, last_first(area));
    DRWOPT(pick[2]);
    return {};
}

} // namespace quav
