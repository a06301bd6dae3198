/*
 * Chooses the part of space that the display shows and keeps it in the settings, so that it
 * outlasts a single display. CALWIN takes the stored box or works one out from models or elements,
 * stores it and passes it to `show`, which fills the shared DisplayWindow. Its `changed` flag
 * tells look_at_window to centre the view anew, and the view's `reset` flag lets VIEW FRAME return
 * to the user's last absolute view.
 */
#include "femodel/displaywindow.h"

#include "femodel/mesh.h"
#include "femodel/view.h"
#include "model/capacitymodel.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <span>

namespace quav {

namespace {

constexpr int whole_model = 1;

struct Box {
    std::array<float, 3> low;
    std::array<float, 3> high;

    void widen(std::span<const float> point) {
        for (std::size_t i = 0; i < 3; ++i) {
            low[i] = std::min(low[i], point[i]);
            high[i] = std::max(high[i], point[i]);
        }
    }
    bool holds(std::span<const float> point) const {
        // Written so that a coordinate that is not a number counts as outside.
        for (std::size_t i = 0; i < 3; ++i)
            if (!(low[i] <= point[i] && point[i] <= high[i])) return false;
        return true;
    }
    bool operator==(const Box&) const = default;
};
constexpr Box first_window = {{-50, -50, -50}, {50, 50, 50}};

struct {
    NamedField corners{"BCM.XYZ"};
    NamedField assembly_corners{"CMA.LOC.XYZ"};
    NamedField element_tag{"ELE.TAG"};
} fields;

// The setting holds low and high in turn for x, y and z. Anything but six finite numbers in proper
// order counts as no box, and the caller falls back on another one.
std::optional<Box> stored_box(TextIn name) {
    const std::vector<float> v = reals_setting(name);
    if (v.size() != 6) return {};
    for (std::size_t i = 0; i < 6; i += 2)
        if (!(v[i] <= v[i + 1]) || !std::isfinite(v[i]) || !std::isfinite(v[i + 1])) return {};
    return Box{{v[0], v[2], v[4]}, {v[1], v[3], v[5]}};
}

void store_box(TextIn name, const Box& b) {
    const std::array v = {b.low[0], b.high[0], b.low[1], b.high[1], b.low[2], b.high[2]};
    put_setting(name, v);
}

/// The box around all selected capacity models, grown from `start`; without one it is that of the models alone.
std::optional<Box> box_of_models(std::optional<Box> start) {
    std::optional<Box> box = start;
    for (const int record : fields.corners.records()) {
        if (!is_selected_model(record)) continue;
        const auto corners = fields.corners.first_reals<12>(record);
        // A member has two corners, that is 6 numbers; other models have four.
        const auto used = std::span(corners).first(is_member(type_of_model(record)) ? 6 : 12);
        // A model with a corner that is not finite is left out whole, since it would spoil the
        // box.
        if (!std::all_of(used.begin(), used.end(), [](float x) { return std::isfinite(x); })) continue;
        for (std::size_t i = 0; i < used.size(); i += 3) {
            const auto corner = used.subspan(i, 3);
            // Without a start the box begins as the first corner, not at the origin, which may be
            // far from the model.
            if (!box) box = Box{{corner[0], corner[1], corner[2]}, {corner[0], corner[1], corner[2]}};
            box->widen(corner);
        }
    }
    return box;
}

/// Whether a box holds all assemblies, and with them their models.
bool holds_assemblies(const Box& box) {
    const std::vector<int> assemblies = fields.assembly_corners.records();
    // Without assemblies the answer is no, and the caller has to look at the models themselves.
    return !assemblies.empty() && std::all_of(assemblies.begin(), assemblies.end(), [&](int record) {
        const auto corners = fields.assembly_corners.first_reals<12>(record);
        const std::span all(corners);
        return box.holds(all.subspan(0, 3)) && box.holds(all.subspan(3, 3)) && box.holds(all.subspan(6, 3)) &&
               box.holds(all.subspan(9, 3));
    });
}

/// The box around the nodes of a scope's elements.
std::optional<Box> box_of_elements(int scope) {
    const Mesh& mesh = current_mesh();
    MeshBox box;
    bool any = false;
    for (std::size_t e = 0; e < mesh.elements().size(); ++e) {
        // Scope -1 takes the elements of the whole mesh.
        if (scope != -1 && fields.element_tag.integer(mesh.elements()[e].record) != scope) continue;
        any = true;
        for (const int n : mesh.nodes_of(static_cast<int>(e))) box.widen(mesh.node(n).at);
    }
    // Without this an empty scope would hand on the reversed limits of a new MeshBox.
    return any ? std::optional(Box{box.low, box.high}) : std::nullopt;
}

// Compares the extent and twice the middle along each axis. Boxes from 0 to 2 and from 0.0004 to
// 2.0004 count as the same: the extents agree and the sums differ by 0.0008.
bool differ(const Box& a, const Box& b) {
    const auto far = [](float x, float y) { return std::abs(x - y) >= 0.001F; };
    for (std::size_t i = 0; i < 3; ++i)
        if (far(a.high[i] - a.low[i], b.high[i] - b.low[i]) || far(a.high[i] + a.low[i], b.high[i] + b.low[i]))
            return true;
    return false;
}

void show(const Box& b, int mode) {
    DisplayWindow& window = display_window();
    float square = 0;
    for (std::size_t i = 0; i < 3; ++i) square += (b.high[i] - b.low[i]) * (b.high[i] - b.low[i]);
    // Half the diagonal, so that the box stays within the window however it is turned. A box of 3
    // by 4 by 0 gets a cube of side 5.
    const float half = std::sqrt(square) / 2;
    for (std::size_t i = 0; i < 3; ++i) {
        window.middle[i] = (b.low[i] + b.high[i]) / 2;
        window.box[2 * i] = window.middle[i] - half;
        window.box[2 * i + 1] = window.middle[i] + half;
    }
    if (mode == window_of_scope || mode == window_of_models || window.of_models) view().reset = true;
    // The same mesh window shown again keeps the user's zoom and centre, unless the models' window
    // was there in between.
    if (mode != window_of_mesh || window.of_models) {
        window.centre = window.middle;
        window.zoom = 1;
        window.changed = true;
    }
    // Must follow the tests above, which ask what was shown until now.
    if (mode == window_of_scope || mode == window_of_mesh) window.of_models = false;
}

void show_models(const Box& b) {
    const std::optional<Box> last = stored_box("VELK-BCMW");
    const bool same = last && !differ(*last, b);
    DisplayWindow& window = display_window();
    // The same models are on display already, so the user's zoom stays. If another window was
    // shown since, the box is the same but has to be shown again.
    if (same && window.of_models) return;
    if (!same) store_box("VELK-BCMW", b);
    window.of_models = true;
    show(b, window_of_models);
}

} // namespace

void CALWIN(int mode, int scope) {
    const std::optional<Box> stored = stored_box("VELK-WINDOW");
    const Box usual = stored.value_or(first_window);
    Box box = usual;
    switch (mode) {
    case window_of_start:
        return show(usual, mode);
    case window_of_models:
        return show_models(box_of_models({}).value_or(usual));
    case window_grown_by_models: {
        // Spares the walk through the models in the usual case that their assemblies lie inside.
        if (stored && holds_assemblies(*stored)) return;
        const std::optional<Box> grown = box_of_models(stored);
        // Nothing is selected, or the models add nothing: the window and the user's zoom stay.
        if (!grown || grown == stored) return;
        box = *grown;
        break;
    }
    case whole_model:
    case window_of_mesh:
        // Elements are gone through only as long as no box is stored.
        if (stored) return show(usual, mode);
        if (mode == whole_model) {
            tell(0, "Calculating display window");
        }
        box = box_of_elements(scope).value_or(usual);
        break;
    case window_of_scope: {
        // The whole model's box was kept under its own name, so it can be had back after a scope
        // has replaced the window, without going through the elements.
        const std::optional<Box> whole = scope == -1 ? stored_box("VELK-VQNW") : std::nullopt;
        box = whole ? *whole : box_of_elements(scope).value_or(usual);
        break;
    }
    default:
        return;
    }
    store_box("VELK-WINDOW", box);
    if (mode == whole_model) store_box("VELK-VQNW", box);
    show(box, mode);
}

} // namespace quav
