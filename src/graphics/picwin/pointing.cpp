#include "graphics/kernel/graphics.h"
#include "graphics/picwin/colourtable.h"
#include "graphics/picwin/deviceslots.h"
#include "graphics/picwin/state.h"
#include "graphics/picwin/window.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

// Answers from the picture: the names of what lies under the pointer are shown, and clicks choose among them.

namespace quav {

namespace {

constexpr int lit_picture = 100;

bool is_asked_for(const StatusField& field) {
    const bool answers = field.text_kind == 1 || field.text_kind == 2;
    return field.active && field.entities && answers;
}

/// The field whose entities are asked for and can be picked; nullptr for none.
const StatusField* asked_for() {
    const auto& fields = window_state().fields;
    const auto field =
        std::find_if(fields.begin(), fields.end(), [](auto& f) { return is_asked_for(f) && f.pickable; });
    return field == fields.end() ? nullptr : &*field;
}

void report_moves(bool on) {
    constexpr int moves = 31;
    ECHTOL(locator, std::array{moves, on ? 1 : 0}, 2, {}, 0);
}

std::string joined(const std::vector<std::string>& names) {
    std::string all;
    for (const std::string& name : names) all += (all.empty() ? "" : " ") + name;
    return all;
}

/// Draws over the picture what has a name, and the name beside the pointer.
void draw_lit(const StatusField& field, const std::string& name, float x, float y) {
    const PanelPicture panel(picture_window, lit_picture, false);
    SELCOL(light_colour);
    for (const PickableEntities::Line& line : field.entities->outlines(name)) {
        int code = 0;
        for (const auto& [px, py] : line) LINE(px, py, std::exchange(code, 1));
    }
    TXTSIZ(3);
    SELCOL(field.colour);
    float length = 0;
    int lines = 0;
    DATCXC(plain(name), length, lines);
    const float beside = 8 * panel.pixel;
    LINE(x + beside + length < panel.width ? x + beside : std::max(x - beside - length, 0.F), y + beside, 0);
    write_plain(name);
}

} // namespace

Pointer::Pointer() {
    // The user may switch a field on that was off when the question came.
    const auto& fields = window_state().fields;
    if (std::any_of(fields.begin(), fields.end(), is_asked_for)) report_moves(true);
}

Pointer::~Pointer() {
    window_state().hover_text.clear();
    if (!window_state().on) return;
    put_out();
    report_moves(false);
}

bool Pointer::move(int window, float x, float y) {
    const StatusField* field = asked_for();
    float width = 0, height = 0, metres = 0, pixel_width = 0, pixel_height = 0;
    DEVDIM(width, height, metres, pixel_width, pixel_height);
    const bool in_picture = field != nullptr && window == picture_window;
    constexpr float still = 5.5F; // pixels: a hand moves by 5 of them when it clicks
    if (in_picture == is_there_ && std::abs(x - x_) < still * pixel_width && std::abs(y - y_) < still * pixel_height)
        return false;
    put_out();
    is_there_ = in_picture;
    x_ = x;
    y_ = y;
    constexpr float near = 0.0015F; // metres
    names_ = in_picture ? field->entities->near(x, y, near / metres) : std::vector<std::string>();
    std::string text = joined(names_);
    std::swap(text, window_state().hover_text);
    return text != window_state().hover_text;
}

void Pointer::light_next() {
    const StatusField* field = asked_for();
    const std::size_t next = lit_ == names_.size() ? 1 : lit_ + 1;
    put_out();
    if (field == nullptr || names_.empty()) return;
    lit_ = next;
    draw_lit(*field, names_[lit_ - 1], x_, y_);
}

std::string Pointer::chosen() const {
    return names_.empty() ? "" : names_[std::max<std::size_t>(lit_, 1) - 1];
}

void Pointer::put_out() {
    if (std::exchange(lit_, 0) != 0) DELPIC(lit_picture);
}

} // namespace quav
