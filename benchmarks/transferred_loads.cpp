// CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC on a whole deck: a grid of shells cut into plate fields of 8 by 4 shells,
// whose loads in ten resultcases are taken from the stresses; and on a whole ship with its members. The time for one
// field must not depend on how many there are.

#include "capacity/loads/loads.h"
#include "capacity/testing.h"
#include "femodel/testing.h"
#include "ship.h"

#include <benchmark/benchmark.h>

namespace {

using namespace quav;

constexpr int resultcases = 10;
constexpr int columns_of_a_field = 8;
constexpr int rows_of_a_field = 4;

testing::SampleModel deck(int columns, int rows) {
    testing::SampleModel model = testing::sample_panel({.columns = columns, .rows = rows});
    model.elements.resize(static_cast<std::size_t>(columns) * static_cast<std::size_t>(rows)); // the shells alone
    const testing::SampleModel::Load load = model.loads[2];
    model.loads.clear();
    for (int i = 1; i <= resultcases; ++i) {
        model.loads.push_back(load);
        model.loads.back().load_case = i;
    }
    return model;
}

/// @param state  fields along and across the deck
void loads_of_a_deck(benchmark::State& state) {
    const int along = static_cast<int>(state.range(0));
    const int across = static_cast<int>(state.range(1));
    testing::ReadModel database(deck(along * columns_of_a_field, across * rows_of_a_field));
    testing::create_material_and_section();
    const float length = 3.2F / static_cast<float>(along);
    const float width = 2.8F / static_cast<float>(across);
    for (int field = 0; field < along * across; ++field) {
        const float x = length * static_cast<float>(field % along);
        const float y = width * static_cast<float>(field / along);
        testing::Panel panel;
        panel.name = "F" + std::to_string(100000 + field);
        panel.corners = {x, y, 0, x + length, y, 0, x + length, y + width, 0, x, y + width, 0};
        panel.stiffeners = {{1}};
        panel.create();
    }
    for (auto _ : state) {
        testing::Arguments().text("METHOD", "ALL");
        CRECML("CREATE");
    }
    if (records_in("CML") != along * across * resultcases) state.SkipWithError("not all loads were made");
    state.SetItemsProcessed(state.iterations() * along * across);
}
/// Fields of 8 by 16 shells with three stiffeners each, which are found in the model.
void loads_of_stiffeners(benchmark::State& state) {
    const int along = static_cast<int>(state.range(0));
    const int across = static_cast<int>(state.range(1));
    const int columns = along * 8;
    testing::SampleModel model =
        testing::sample_panel({.columns = columns, .rows = across * 16, .stiffeners = across * 4 - 1});
    const testing::SampleModel::Load load = model.loads[2];
    model.loads.assign(resultcases, load);
    for (int i = 0; i < resultcases; ++i) model.loads[static_cast<std::size_t>(i)].load_case = i + 1;
    testing::ReadModel database(model);
    const auto node = [&](int column, int row) { return row * (columns + 1) + column + 1; };
    for (int field = 0; field < along * across; ++field) {
        const int column = field % along * 8;
        const int row = field / along * 16;
        testing::Panel panel;
        panel.name = "F" + std::to_string(100000 + field);
        panel.nodes = {1, node(column, row),          1, node(column + 8, row),
                       1, node(column + 8, row + 16), 1, node(column, row + 16)};
        if (!panel.create()) state.SkipWithError("a field was not made");
    }
    for (auto _ : state) {
        testing::Arguments().text("METHOD", "ALL");
        CRECML("CREATE");
    }
    if (records_in("CML") != along * across * 7 * resultcases) state.SkipWithError("not all loads were made");
    state.SetItemsProcessed(state.iterations() * along * across * 7);
}
BENCHMARK(loads_of_stiffeners)->Args({10, 10})->Args({30, 20})->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(loads_of_a_deck)->Args({15, 25})->Args({75, 125})->Iterations(1)->Unit(benchmark::kMillisecond);

/// The ship's fields of 5,000 shells and more, with three girders and 28 stiffeners each.
/// @param state  sections of the ship: six have 450,000 elements and 60 fields
void loads_of_a_ship(benchmark::State& state) {
    take_default_room(); // as the program does
    const testing::Ship ship = testing::sample_ship(static_cast<int>(state.range(0)), 4);
    testing::ReadModel database(ship.model);
    for (std::size_t i = 0; i < ship.fields.size(); ++i) {
        testing::Panel panel;
        panel.name = "F" + std::to_string(100 + i);
        for (const int node : ship.fields[i]) panel.nodes.insert(panel.nodes.end(), {1, node});
        if (!panel.create()) state.SkipWithError("a field was not made");
    }
    for (auto _ : state) {
        testing::Arguments().text("METHOD", "ALL");
        CRECML("CREATE");
    }
    const auto models = static_cast<std::int64_t>(records_in("BCM"));
    if (records_in("CML") != 4 * models) state.SkipWithError("not all loads were made");
    state.SetItemsProcessed(state.iterations() * models);
}
BENCHMARK(loads_of_a_ship)->Arg(3)->Arg(6)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
