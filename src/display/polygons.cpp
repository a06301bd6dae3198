/*
 * Draws polygons at once or collects them for drawing in order of depth. The switch and the
 * waiting list are shared by all calls: HIDBEG() empties the list, PLTPOL() adds to it, and
 * HIDDRW() sorts and draws it. HIDDRW() does not empty the list, so each picture has to begin with
 * HIDBEG().
 */
#include "display/polygons.h"

#include "graphics/kernel/graphics.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace quav {

namespace {

struct Polygon {
    std::vector<float> x; // in user coordinates, or in window coordinates when it waits
    std::vector<float> y;
    std::vector<float> z;
    std::vector<int> edge_colours;
    int colour = 0;
    int area_style = 0;
    int depth = 0; // in millionths of the picture's
};

struct {
    bool on = false;
    std::vector<Polygon> waiting;
} hidden;

int depth_of(const Polygon& p) {
    const auto mean = [](const std::vector<float>& values) {
        float sum = 0;
        for (const float value : values) sum += value;
        return sum / static_cast<float>(values.size());
    };
    float x = 0;
    float y = 0;
    float z = 0;
    WINNDC(mean(p.x), mean(p.y), mean(p.z), x, y, z);
    // The limits keep the product within an int: 1000 becomes 1,000,000,000, and 0.25 becomes
    // 250,000.
    return static_cast<int>(std::lround(std::clamp(z, -1000.0F, 1000.0F) * 1e6F));
}

void draw(const Polygon& p) {
    COTIND(p.colour);
    const std::size_t n = p.x.size();
    if (n > 2) POLY3(p.x, p.y, p.z, static_cast<int>(n), p.area_style);
    for (std::size_t i = 0; i < n; ++i) {
        if (p.edge_colours[i] < 0) continue;
        // The last corner leads back to the first: with four corners, i = 3 gives (3 + 1) % 4 = 0.
        const std::size_t next = (i + 1) % n;
        COTIND(p.edge_colours[i]);
        LINE3(p.x[i], p.y[i], p.z[i], 0);
        LINE3(p.x[next], p.y[next], p.z[next], 1);
    }
}

} // namespace

void HIDFLG(int on) {
    hidden.on = on == 1;
}

void HIDBEG() {
    hidden.waiting.clear();
}

void HIDDRW() {
    if (!hidden.on) return;
    // A smaller depth is farther away and goes first. Polygons of equal depth keep the order in
    // which they were handed over, which a plain sort would not ensure.
    std::stable_sort(hidden.waiting.begin(), hidden.waiting.end(),
                     [](const Polygon& a, const Polygon& b) { return a.depth < b.depth; });
    BGNTRN();
    // The points are in window coordinates already, so the user's transformation must not act on
    // them again.
    IDEN();
    for (const Polygon& polygon : hidden.waiting) draw(polygon);
    ENDTRN();
}

void PLTPOL(int n, std::span<const int> corners, std::span<const int> edge_colours, std::span<const float> points,
            int colour, int area_style) {
    Polygon p;
    for (const int corner : corners.first(static_cast<std::size_t>(n))) {
        // Corners count from 1, three values a point: corner 3 starts at 3 x (3 - 1) = 6.
        const auto point = points.subspan(static_cast<std::size_t>(3 * (corner - 1)), 3);
        float x = point[0];
        float y = point[1];
        float z = point[2];
        // Converted now, because the transformation may have changed by the time HIDDRW() draws.
        if (hidden.on) USRWIN(x, y, z, x, y, z);
        p.x.push_back(x);
        p.y.push_back(y);
        p.z.push_back(z);
    }
    if (hidden.on) {
        p.edge_colours.assign(edge_colours.begin(), edge_colours.begin() + n);
        p.colour = colour;
        p.area_style = area_style;
        p.depth = depth_of(p);
        hidden.waiting.push_back(std::move(p));
        return;
    }
    constexpr int outline = 2;
    // The last positive edge colour wins; with none, the area colour is used for the outline.
    for (const int edge : edge_colours.first(static_cast<std::size_t>(n)))
        if (edge > 0) colour = edge;
    COTIND(colour);
    POLY3(p.x, p.y, p.z, n, outline);
}

} // namespace quav
