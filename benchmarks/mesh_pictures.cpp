// DISPLAY MESH and PLOT of a ship's finite-element model of 300,000 shells, whole, and narrowed to 3,000 of them by a
// scope or a zoom.

#include "database/records.h"
#include "display/devices.h"
#include "display/pictures.h"
#include "femodel/displaywindow.h"
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "femodel/view.h"
#include "graphics/kernel/graphics.h"
#include "model/testing.h"

#include <benchmark/benchmark.h>

namespace {

using namespace quav;

constexpr int columns = 600;
constexpr int rows = 500;

/// Shells of 1 x 1 m; the first ten columns and their like are tagged: 3,000 shells in 5 of 500 rows.
class Ship {
public:
    Ship() {
        VELK();
        int status = 0;
        QVCMON(14, status);
        bool open = true;
        VALVQN("SET", open);
        NamedField tag("ELE.TAG");
        Mesh mesh;
        mesh.add({.reference = 1, .type = 1, .index = 1});
        const auto node = [](int column, int row) { return 1 + row * (columns + 1) + column; };
        for (int row = 0; row <= rows; ++row)
            for (int column = 0; column <= columns; ++column)
                mesh.add_node(node(column, row), node(column, row),
                              {static_cast<float>(column), static_cast<float>(row), 0});
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) {
                const int number = 1 + row * columns + column;
                int record = -1;
                DSRECN(tag.table(), record, status);
                if (row < 5) tag.put(record, 1);
                mesh.add_element(record, number, number, 24,
                                 std::array{node(column, row), node(column + 1, row), node(column + 1, row + 1),
                                            node(column, row + 1)});
            }
        set_current_mesh(std::move(mesh));
        CALWIN(window_of_scope, -1);
        DSPFLG(1);
        DSPMAI(Picture::mesh);
    }

private:
    quav::testing::ModelDatabase database_;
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
