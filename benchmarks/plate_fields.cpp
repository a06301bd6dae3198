// A whole ship by hand: plate fields of ten capacity models each, made one after the other, then loaded field by field.
// The time for one field must not depend on how many there are.

#include "capacity/loads/loads.h"
#include "capacity/testing.h"
#include "model/settings/settings.h"

#include <benchmark/benchmark.h>

namespace {

using namespace quav;

/// F100000, F100001, ...: no name is the beginning of another.
std::string name_of(int i) {
    return "F" + std::to_string(100000 + i);
}

void create_fields(int count) {
    testing::Panel panel;
    panel.stiffeners = {{1, 1, 1, 1, 1}}; // 4 stiffeners, 5 plates and, under the API code, the panel
    for (int i = 0; i < count; ++i) {
        panel.name = name_of(i);
        if (!panel.create()) std::abort();
    }
}

void load_fields(int count) {
    const std::vector<Text<8>> names = {"fx1", "fy1", "fy2", "fxy", "plat"};
    for (int i = 0; i < count; ++i) {
        int stored = 0;
        int status = 0;
        testing::Arguments()
            .text("WMODE", "CREATE")
            .text("BCMNAM", name_of(i) + "*")
            .text("RESNAM", "LC1")
            .integer("CMLCPX", 0)
            .reals("CMLSVA", {-3E6F, -3E5F, -3E5F, 4.5E5F, 2E4F})
            .reals("CMLRVA", {0, 0, 0, 0, 0})
            .reals("CMLIVA", {0, 0, 0, 0, 0});
        XSPTVC("CMLCMP", names, 5, stored, status);
        CRECML("WRITE");
    }
    if (records_in("CML") != 10 * count) std::abort();
}

void plate_fields(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    for (auto _ : state) {
        state.PauseTiming();
        {
            testing::ModelDatabase database;
            int status = 0;
            CURCOD(Access::store, "API", status);
            MANRES("CREATE", "LC1", "HAND LOAD 1", 0, "STORM", 0, status);
            testing::create_material_and_section();
            state.ResumeTiming();
            create_fields(count);
            load_fields(count);
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * count);
}

BENCHMARK(plate_fields)->Arg(100)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace

BENCHMARK_MAIN();
