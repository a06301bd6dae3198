// CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC on a whole deck: a grid of shells cut into plate fields of 8 by 4 shells, whose
// loads in ten resultcases are taken from the stresses. The time for one field must not depend on how many there are.

#include "capacity/loads/loads.h"
#include "capacity/testing.h"
#include "femodel/testing.h"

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
BENCHMARK(loads_of_a_deck)->Args({15, 25})->Args({75, 125})->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
