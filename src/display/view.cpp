/*
 * Turns, zooms and pans the picture by changing the graphics kernel's current transformation, and
 * keeps the shared view() and display_window() in step with it. VIEROT and VIEZOM read the user's
 * choice from the parameter store and hand it to the helpers. Absolute views begin with
 * start_afresh; relative turns, zooms and pans build on the transformation in force.
 * look_at_window carries the rotation over to a new display window.
 */
#include "display/view.h"

#include "command/alternatives.h"
#include "femodel/view.h"
#include "graphics/kernel/graphics.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace quav {

namespace {

using Vector = std::array<float, 3>;

void move_by(const Vector& v) {
    XLAT3(v[0], v[1], v[2]);
}

void move_back(const Vector& v) {
    XLAT3(-v[0], -v[1], -v[2]);
}

/// What follows builds a view of its own: the whole window, not turned.
void start_afresh() {
    DisplayWindow& window = display_window();
    IDEN();
    window.centre = window.middle;
    window.zoom = 1;
    window.changed = false;
    view().chosen = true;
}

// The order counts: the azimuth turns about the screen's y axis, which is the model's z axis only
// until the elevation tips it, so the elevation comes last.
void look_from_position() {
    start_afresh();
    SETVIE(1, 90, 0, 0); // the model's z axis points up
    SETVIE(1, 0, view().azimuth, 0);
    SETVIE(1, view().elevation, 0, 0);
}

void look_rotated(const Vector& angles) {
    start_afresh();
    SETVIE(1, angles[0], angles[1], angles[2]);
}

// For (0, -1, 0) the direction is -90, made 270, and the azimuth 360, which is no turn; for (5, 0,
// 0) it is 90. Straight above, as at (0, 0, 3), the azimuth stays 0 and the elevation becomes -90.
void look_from(float x, float y, float z) {
    constexpr float degrees = 57.295776F;
    View& v = view();
    v.azimuth = 0;
    if (x != 0 || y != 0) {
        const float direction = std::atan2(y, x) * degrees;
        v.azimuth = (direction < 0 ? direction + 360 : direction) + 90;
    }
    const float distance = std::sqrt(x * x + y * y);
    v.elevation = z == 0 && distance == 0 ? 0 : -std::atan2(z, distance) * degrees;
    v.from_position = true;
    look_from_position();
}

/// The user's point that the picture shows at a place in NDC, as deep as the middle of the view.
Vector user_point(float x, float y) {
    const Vector& c = display_window().centre;
    Vector p{};
    // The centre is taken to NDC for its depth, which a place on the flat picture lacks.
    USRWIN(c[0], c[1], c[2], p[0], p[1], p[2]);
    WINNDC(p[0], p[1], p[2], p[0], p[1], p[2]);
    NDCWIN(x, y, p[2], p[0], p[1], p[2]);
    WINUSR(1, p[0], p[1], p[2], p[0], p[1], p[2]);
    return p;
}

void zoom(bool in) {
    const auto [x_min, x_max] = std::minmax({stored_real("XNDC1"), stored_real("XNDC2")});
    const auto [y_min, y_max] = std::minmax({stored_real("YNDC1"), stored_real("YNDC2")});
    const float side = std::max(x_max - x_min, y_max - y_min);
    if (!(side > 0)) return;
    const Vector middle = user_point((x_min + x_max) / 2, (y_min + y_max) / 2);
    DisplayWindow& window = display_window();
    constexpr float most = 1e5F; // the places of nodes have no more digits
    // A frame 0.5 wide and 0.25 high doubles the size for IN and halves it for OUT. The limits
    // allow for the zoom so far, so that the product stays between 1 / most and most.
    const float factor = std::clamp(in ? 1 / side : side, 1 / most / window.zoom, most / window.zoom);
    // These act from the last call to the first: the frame's middle goes to the origin, is scaled
    // there and lands where the old centre was.
    move_by(window.centre);
    SCAL(factor, 0);
    move_back(middle);
    window.centre = middle;
    window.zoom *= factor;
}

void pan() {
    const Vector from = user_point(stored_real("XNDC1"), stored_real("YNDC1"));
    const Vector to = user_point(stored_real("XNDC2"), stored_real("YNDC2"));
    Vector way{};
    for (std::size_t i = 0; i < 3; ++i) way[i] = to[i] - from[i];
    move_by(way);
    // The model has moved by `way`, so the point now in the picture's middle lies as far the other
    // way.
    for (std::size_t i = 0; i < 3; ++i) display_window().centre[i] -= way[i];
}

void show_whole_window() {
    display_window().changed = true;
    look_at_window();
    if (!view().reset) return;
    view().reset = false;
    if (view().from_position)
        look_from_position();
    else
        look_rotated(view().rotation);
}

} // namespace

void SETVIE(int mode, float ax, float ay, float az) {
    const Vector& middle = display_window().middle;
    MODTRN(mode == 0 ? 0 : 1);
    if (mode == 0) {
        Vector p = middle;
        WINUSR(1, p[0], p[1], p[2], p[0], p[1], p[2]);
        move_by(p);
        ROTAD(ax, 1);
        ROTAD(ay, 2);
        ROTAD(az, 3);
        move_back(p);
    } else {
        // Here the calls act after the transformation in force, in the order written. The angles
        // are negated because the viewer turns, not the model.
        move_back(middle);
        ROTAD(-ax, 1);
        ROTAD(-ay, 2);
        ROTAD(-az, 3);
        move_by(middle);
    }
    // zoom and pan set no mode themselves and need their steps to act on the model's side.
    MODTRN(0);
}

void set_first_view() {
    look_rotated({-20, -20, 0});
}

void look_at_window() {
    if (!view().chosen) return set_first_view();
    DisplayWindow& window = display_window();
    if (!window.changed) return;
    std::array<float, 16> turn{};
    // Saved before start_afresh clears it. Dividing by the length of the first three values takes
    // out the zoom, and the zeros take out the shift, so that the rotation alone is put back,
    // about the new middle.
    SAVTRN(turn);
    const float scale = std::hypot(turn[0], turn[1], turn[2]);
    for (std::size_t i = 0; i < 12; ++i) turn[i] /= scale;
    std::fill_n(turn.begin() + 12, 3, 0.0F);
    start_afresh();
    MODTRN(1);
    move_back(window.middle);
    COMP(turn);
    move_by(window.middle);
    MODTRN(0);
}

void VIEROT() {
    const auto option = stored_text<20>("ROTAOPT");
    if (option == "TO") {
        view().rotation = {stored_real("RX"), stored_real("RY"), stored_real("RZ")};
        view().from_position = false;
        return look_rotated(view().rotation);
    }
    if (option == "POSITION") return look_from(stored_real("XMODEL"), stored_real("YMODEL"), stored_real("ZMODEL"));
    const float angle = stored_real("ANGLE");
    if (option == "X-AXIS") return SETVIE(0, angle, 0, 0);
    if (option == "Y-AXIS") return SETVIE(0, 0, angle, 0);
    if (option == "Z-AXIS") return SETVIE(0, 0, 0, angle);
    static const Text<10> directions[] = {"UP", "DOWN", "LEFT", "RIGHT", "CLOCKWISE"};
    const Vector turns[] = {{-angle, 0, 0}, {angle, 0, 0}, {0, -angle, 0}, {0, angle, 0}, {0, 0, -angle}};
    const int direction = MATALT(option, directions, 5);
    if (direction < 1) return;
    const auto& [x, y, z] = turns[direction - 1];
    SETVIE(1, x, y, z);
}

void VIEZOM() {
    static const Text<5> options[] = {"IN", "OUT", "FRAME", "PAN"};
    const int chosen = MATALT(stored_text<5>("ZOOMOPT"), options, 4);
    if (chosen == 1 || chosen == 2) zoom(chosen == 1);
    if (chosen == 3) show_whole_window();
    if (chosen == 4) pan();
}

} // namespace quav
