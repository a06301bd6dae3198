// DISPLAY MESH and PLOT of a ship's finite-element model of 300,000 shells, whole, and narrowed to 3,000 of them by a
// scope or a zoom.

#include "display/devices.h"
#include "display/pictures.h"
#include "femodel/testing.h"
#include "femodel/view.h"
#include "graphics/kernel/graphics.h"
#include "plate.h"

#include <benchmark/benchmark.h>

namespace {

using namespace quav;

/// Shells of 1 x 1 m, of which 3,000 in 5 of 500 rows are tagged.
class Ship {
public:
    Ship() {
        VELK();
        int status = 0;
        QVCMON(14, status);
        quav::testing::write_plate("SHIP.VQN", 600, 500, 1);
        database_.read("SHIP");
        NamedField tag("ELE.TAG");
        for (int e = 0; e < 3000; ++e) tag.put(current_mesh().element(e).record, 1);
        DSPFLG(1);
        DSPMAI(Picture::mesh);
    }

private:
    quav::testing::ReadModel database_;
};

enum Part { whole, scope, zoomed };

void show(Part part) {
    scope_state() = part == scope ? 1 : -1;
    if (part != zoomed) return;
    DisplayWindow& window = display_window(); // 55 x 55 of the shells remain
    window.zoom = 14.2F;
    IDEN();
    XLAT3(window.middle[0], window.middle[1], window.middle[2]);
    SCAL(window.zoom, 0);
    XLAT3(-window.middle[0], -window.middle[1], -window.middle[2]);
}

void display_mesh(benchmark::State& state, Part part) {
    const Ship ship;
    show(part);
    for (auto _ : state) DSPMAI(Picture::none);
    show(whole);
}

void plot_mesh(benchmark::State& state, Part part) {
    const Ship ship;
    show(part);
    for (auto _ : state) plot_last_picture();
    show(whole);
}

BENCHMARK_CAPTURE(display_mesh, whole, whole)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(display_mesh, scope, scope)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(display_mesh, zoomed, zoomed)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(plot_mesh, whole, whole)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(plot_mesh, scope, scope)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(plot_mesh, zoomed, zoomed)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
