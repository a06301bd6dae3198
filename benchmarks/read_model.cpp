// Reading the finite-element model of a hull into a new database, the save included; beginning the next run with it;
// and finding the elements near one panel. The model is a plate of up to 600 x 500 shells.

#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "model/testing.h"
#include "plate.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/records/opening.h"
#include "services/output/pages.h"

#include <benchmark/benchmark.h>

#include <array>
#include <cstdlib>
#include <memory>

namespace {

using namespace quav;

constexpr int rows = 500;

/// A failure is no measurement.
void require(bool done) {
    if (!done) std::abort();
}

/// A new database, and the plate beside it.
struct Run {
    explicit Run(int columns) {
        connect_unit(6, "screen", UnitAccess::unknown, UnitForm::text);
        INIPRT();
        SETRIN(true);
        int slots = 99;
        int status;
        VQFTOL(6, -1, slots, std::array{11, 12}, 1, std::array{10}, status);
        require(status == 0);
        testing::write_plate("PLATE.VQN", columns, rows, 0.5);
        elements = columns * rows;
    }
    ~Run() {
        close_results_file(1);
        forget_current_mesh();
        bool no = false;
        VALVQN("SET", no);
    }
    void check() const {
        bool available = false;
        VALVQN("INQUIRE", available);
        require(available && records_in("ELE") == elements);
    }
    void read() {
        int status;
        TBRSET();
        XSPTXT("VQNPRE", "", status);
        XSPTXT("VQNNAM", "PLATE", status);
        UTVQNF("OPEN");
        DSSAVE(status);
        require(status == 0);
        check();
    }

    testing::ModelDatabase database;
    int elements = 0;
};

void read_results_file(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto run = std::make_unique<Run>(static_cast<int>(state.range(0)));
        state.ResumeTiming();
        run->read();
        state.PauseTiming();
        run.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(read_results_file)->Arg(150)->Arg(300)->Arg(600)->Unit(benchmark::kMillisecond)->UseRealTime();

void begin_the_next_run(benchmark::State& state) {
    Run run(static_cast<int>(state.range(0)));
    run.read();
    for (auto _ : state) {
        state.PauseTiming();
        close_results_file(1);
        state.ResumeTiming();
        run.database.reopen();
        reopen_results_file();
        run.check();
    }
}
BENCHMARK(begin_the_next_run)->Arg(600)->Unit(benchmark::kMillisecond)->UseRealTime();

void find_the_elements_of_a_panel(benchmark::State& state) {
    Run run(600);
    run.read();
    const MeshBox panel{{100, 100, 0}, {103.2F, 102.8F, 0}};
    require(!current_mesh().elements_near_box(panel, 0.01F).empty()); // the first search sorts the elements
    for (auto _ : state) benchmark::DoNotOptimize(current_mesh().elements_near_box(panel, 0.01F));
}
BENCHMARK(find_the_elements_of_a_panel)->Unit(benchmark::kMicrosecond);

} // namespace

BENCHMARK_MAIN();
