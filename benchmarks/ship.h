#pragma once
#include "femodel/samples.h"

#include <algorithm>
#include <array>
#include <map>
#include <vector>

// A ship for measurements: three decks and two sides of shells, with girders of shells across it. The stiffeners along
// it are beams in the decks, flat bars of shells in the sides.

namespace quav::testing {

struct Ship {
    SampleModel model;
    std::vector<std::array<int, 4>> fields; ///< corner nodes, counted from 1: by X from the first to the second
};

/// @param sections  along the ship: each has 10 plate fields and about 75,000 elements
inline Ship sample_ship(int sections, int resultcases) {
    constexpr double cell = 0.1;
    constexpr int field = 72;           // cells along each edge
    constexpr int height = 2 * field;   // of the ship, and its breadth
    constexpr int between_girders = 18; // three girders in a field
    constexpr int between_stiffeners = 9;
    constexpr int web = 4;
    constexpr int bar = 2;
    const int length = sections * field;

    using Cell = std::array<int, 3>;
    Ship ship;
    SampleModel& m = ship.model;
    std::map<Cell, int> nodes;
    const auto node = [&](const Cell& at) {
        const auto [place, fresh] = nodes.try_emplace(at, static_cast<int>(m.nodes.size()));
        if (fresh) m.nodes.push_back({cell * at[0], cell * at[1], cell * at[2]});
        return place->second;
    };
    const auto shell = [&](const Cell& a, const Cell& b, const Cell& c, const Cell& d, int geometry) {
        m.elements.push_back({24, {node(a), node(b), node(c), node(d)}, geometry});
    };

    // A plating runs along the ship and `across` it. `at` is the place of its cell (x, t), so far below it.
    struct Plating {
        int position;
        bool is_deck;
        int inwards; ///< 1 or -1: where the members stand
        Cell at(int x, int t, int below = 0) const {
            const int off = position + inwards * below;
            return is_deck ? Cell{x, t, off} : Cell{x, off, t};
        }
    };
    constexpr std::array<Plating, 5> platings = {
        {{0, true, 1}, {field, true, -1}, {height, true, -1}, {0, false, 1}, {height, false, -1}}};
    for (const Plating& p : platings) {
        for (int x = 0; x < length; ++x)
            for (int t = 0; t < height; ++t) shell(p.at(x, t), p.at(x + 1, t), p.at(x + 1, t + 1), p.at(x, t + 1), 1);
        for (int x = between_girders; x < length; x += between_girders)
            for (int t = 0; t < height; ++t) {
                // Where a deck meets a side their webs are one.
                const bool in_corner = !p.is_deck && (t < web || t >= height - web || (t < field && t >= field - web));
                for (int h = 0; h < web && !in_corner; ++h)
                    shell(p.at(x, t, h), p.at(x, t + 1, h), p.at(x, t + 1, h + 1), p.at(x, t, h + 1), 2);
                for (const int side : {-1, 0})
                    shell(p.at(x + side, t, web), p.at(x + side + 1, t, web), p.at(x + side + 1, t + 1, web),
                          p.at(x + side, t + 1, web), 3);
            }
    }
    for (const Plating& p : platings)
        for (int t = between_stiffeners; t < height; t += between_stiffeners)
            for (int x = 0; x < length && t != field; ++x) {
                if (p.is_deck) m.elements.push_back({15, {node(p.at(x, t)), node(p.at(x + 1, t))}, 101});
                for (int h = 0; h < bar && !p.is_deck; ++h)
                    shell(p.at(x, t, h), p.at(x + 1, t, h), p.at(x + 1, t, h + 1), p.at(x, t, h + 1), 2);
            }
    for (int s = 0; s < sections; ++s)
        for (const Plating& p : platings)
            for (const int t : {0, field}) {
                const int x = s * field;
                std::array<int, 4> corners = {node(p.at(x, t)) + 1, node(p.at(x + field, t)) + 1,
                                              node(p.at(x + field, t + field)) + 1, node(p.at(x, t + field)) + 1};
                // Counterclockwise as seen from the side without members.
                if (p.is_deck == (p.inwards == 1)) corners = {corners[1], corners[0], corners[3], corners[2]};
                ship.fields.push_back(corners);
            }

    m.thicknesses = {0.012, 0.01, 0.02};
    m.sections = sample_panel().sections;
    for (int i = 1; i <= resultcases; ++i)
        m.loads.push_back(
            {.load_case = i,
             .stress =
                 [i](const Vector& v) {
                     return std::array{
                         -40e6 - 1e6 * i * v[2], -20e6 - 1e5 * v[0], -10e6 + 1e6 * v[1], 1e6 * i, 2e6, 3e6};
                 },
             .bending = 1e6,
             .beam_moment = 1e3 * i,
             .pressure = 1e4 * i});
    return ship;
}

} // namespace quav::testing
