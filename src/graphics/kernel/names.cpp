/*
 * Opens and closes pick names on the device and answers which of them the user has pointed at.
 * SMPHIT reads the pick tool and gives the first hit, either the device's own or one searched for
 * in the picture store. NXTHIT continues that search in the store, and HITPOL sets the polygon
 * that SMPHIT can search with.
 */
#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/picturestore.h"
#include "graphics/kernel/state.h"
#include "graphics/kernel/tools.h"

#include <algorithm>
#include <array>

// Pick names around what is drawn tell later what the user has pointed at.

namespace quav {

namespace {

constexpr int pick_tool = 3;
constexpr int most_hits = 10;

void give_hit(const Hit& hit, int n, std::span<int> names, int& count) {
    const std::size_t room = std::min(names.size(), static_cast<std::size_t>(n));
    // A 0 ends the list, as names start at 1. With 5, 12, 3, 0 and n = 2, count is 2.
    const auto end = std::find(hit.begin(), hit.end(), 0);
    count = static_cast<int>(std::min<std::size_t>(room, static_cast<std::size_t>(end - hit.begin())));
    std::copy_n(hit.begin(), count, names.begin());
}

Aperture aperture(std::span<const float, 4> reals, const std::vector<Point>& polygon) {
    const Point place = {reals[0], reals[1], 0};
    const float width = reals[2];
    // Widths below -10 select the polygon and its mode: -15 means touched, -25 inside, -35
    // whole_name.
    if (width >= -10) return Aperture::rectangle(place, width, reals[3]);
    using enum Aperture::Mode;
    return Aperture::polygon(polygon, place, width >= -20 ? touched : width >= -30 ? inside : whole_name);
}

} // namespace

void BGNNAM(int name) {
    if (!G1ENTR("BGNNAM", Needs::picture)) return;
    constexpr int most_names = 10;
    Kernel& k = kernel();
    // Returning before the count goes up leaves it in step with the names open on the device.
    if (k.names == most_names) return G1ERR(error_table_full, k.names);
    ++k.names;
    device().begin_name(G1RNGE(1, name, 1, 4095));
}

void ENDNAM() {
    if (!G1ENTR("ENDNAM", Needs::picture)) return;
    Kernel& k = kernel();
    if (k.names == 0) return G1ERR(error_names, 0);
    --k.names;
    device().end_name();
}

void SMPHIT(int& tool, int n, std::span<int> names, int& count) {
    tool = G1TCHK("SMPHIT", tool, {pick_tool, pick_tool});
    G1RNGE(2, n, 1, most_hits);
    std::array<int, most_hits> answer{};
    std::array<float, 4> reals{};
    sample_tool(tool, answer, reals);
    PictureStore* store = slot().store;
    // With -1 the device leaves the search to the store; other answers are passed on as they
    // stand.
    if (answer[0] != -1 || store == nullptr) return give_hit({answer.begin(), answer.end()}, n, names, count);
    give_hit(store->pick(kernel().input_window, aperture(reals, kernel().hit_polygon)), n, names, count);
}

void NXTHIT(int n, std::span<int> names, int& count) {
    G1ENTR("NXTHIT", Needs::device);
    G1RNGE(1, n, 1, most_hits);
    // Stays -1, with names untouched, when there is no store or no further hit.
    count = -1;
    if (slot().store == nullptr) return;
    if (const std::optional<Hit> hit = slot().store->next_hit()) give_hit(*hit, n, names, count);
}

void HITPOL(std::span<const float> x, std::span<const float> y, int n) {
    G1ENTR("HITPOL", Needs::device);
    check_count(3, n, 3, 10000, std::min(x.size(), y.size()));
    std::vector<Point>& polygon = kernel().hit_polygon;
    polygon.clear();
    // Corners are offsets from the place pointed at: (0.1, 0) at place (0.5, 0.5) lies at (0.6,
    // 0.5).
    for (std::size_t i = 0; i < static_cast<std::size_t>(n); ++i) polygon.push_back({x[i], y[i], 0});
    device().write_tool(pick_tool, std::array{-3}, {});
}

} // namespace quav
