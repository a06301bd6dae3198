// RUN CODE-CHECK-ANALYSIS on a whole ship: the formulas alone, and a run over all capacity models under ten
// resultcases, static ones and waves, with its records and sorting. The time for one check must not depend on how many
// there are.

#include "capacity/loads/loads.h"
#include "capacity/testing.h"
#include "codecheck/hkv/girder.h"
#include "codecheck/hkv/stiffener.h"
#include "codecheck/run.h"
#include "codecheck/testing.h"
#include "model/designcodes.h"
#include "model/selections.h"
#include "model/settings/settings.h"

#include <benchmark/benchmark.h>

namespace {

using namespace quav;

// A field's eleven models less the one deselected. The run divides its model count by this, so
// 1000 models make 100 fields; a count that is no multiple of ten would fail the comparison of
// records at the end of the run.
constexpr int models_of_a_field = 10;
constexpr int resultcases = 10;

/// L 250x90x12/15 on a 15 mm plate, steel of 355 MPa.
constexpr Profile L250{0.235F, 0.012F, 0.09F, 0.015F, 0, 0.039F};
constexpr hkv::Material S355{3.55e8, 2.1e11, 0.3, 1.15F};

void plate_formulas(benchmark::State& state) {
    hkv::PlateInput in{3.2, 0.7, 0.015, S355, -70e6, -60e6, -20e6, -20e6, 30e6, 2e4};
    for (auto _ : state) {
        // Makes the compiler take the input as changed in every pass, so that it cannot work out
        // the formulas once and reuse the answer. The next line keeps a result that nobody reads
        // from being dropped together with its calculation.
        benchmark::DoNotOptimize(in);
        benchmark::DoNotOptimize(hkv::HKVPLTC(in));
    }
    state.SetItemsProcessed(state.iterations());
}

void stiffener_formulas(benchmark::State& state) {
    hkv::StiffenerInput in;
    in.lx = in.Ltx = 3.2, in.ly1 = in.ly2 = 0.7, in.t1 = in.t2 = 0.015, in.Ly = 2.8;
    in.profile = L250, in.pls = S355.E, in.pfy = S355.fy, in.material = S355;
    in.sigx = -100e6, in.sigy1 = in.sigy2 = -20e6, in.tau = 30e6, in.psd = 2e4;
    for (auto _ : state) {
        benchmark::DoNotOptimize(in);
        benchmark::DoNotOptimize(hkv::HKVSTFC(in));
    }
    state.SetItemsProcessed(state.iterations());
}

void girder_formulas(benchmark::State& state) {
    hkv::GirderInput in;
    // The lengths fit the panel: 8.4 is twelve widths of 0.7, and 9.6 is three lengths of 3.2.
    in.Ly = 8.4, in.lx1 = in.lx2 = 3.2, in.t1 = in.t2 = 0.015, in.lya = 0.7, in.Lty = 3.2, in.Lx = 9.6;
    in.stiffener = L250, in.profile = {0.6F, 0.025F, 0.3F, 0.025F, 0, 0}, in.pfy = S355.fy, in.material = S355;
    in.sigx1 = in.sigx2 = -50e6, in.sigy = -60e6, in.tau = 20e6, in.psd = 2e4;
    for (auto _ : state) {
        benchmark::DoNotOptimize(in);
        benchmark::DoNotOptimize(hkv::HKVGIRC(in));
    }
    state.SetItemsProcessed(state.iterations());
}

/// F100000, F100001, ...: no name is the beginning of another.
std::string name_of(int field) {
    // Starting at 100000 keeps the digits at six for up to 900,000 fields. This matters because
    // load_models adds a star to the name: with plain numbers, F1* would also take in F10.
    return "F" + std::to_string(100000 + field);
}

/// Plate fields of a girder, four stiffeners and six plates; all but one plate are selected.
void create_models(int fields) {
    testing::Panel panel;
    panel.lengths = {6.4F, 2.1F};
    panel.girders = {1, 1};
    // Three spacings in each of the two bays: two stiffeners and three plates a bay.
    panel.stiffeners = {{1, 1, 1}, {1, 1, 1}};
    int status = 0;
    for (int i = 0; i < fields; ++i) {
        panel.name = name_of(i);
        if (!panel.create()) std::abort();
    }
    // One call after the loop, as the leading star lets the pattern reach the plate P2.3 of every
    // field.
    SLCBCM("SINGLE", "*P2.3", "OFF", status);
}

/// @param kind  0 static loads, 1 waves
void load_models(int fields, int kind, TextIn limit_state) {
    const std::vector<Text<8>> names = {"fx1", "fx2", "fy1", "fy2", "fxy", "plat"};
    for (int r = 0; r < resultcases; ++r) {
        const std::string resultcase = "LC" + std::to_string(r);
        int status = 0;
        MANRES("CREATE", resultcase, "HAND LOAD", kind, limit_state, 0, status);
        NamedField("RES.TAG").put(NamedField("RES.NAME").find(resultcase), 1);
        for (int i = 0; i < fields; ++i) {
            // Differs for each field and resultcase: from 0.5 for the first field of LC0 to 1.4999
            // for field 999 of LC9. The thousand steps within a resultcase end just below the next
            // one's start, 0.5999 before 0.6, so up to 1000 fields no two loadings are alike.
            const float level = 0.5F + 0.1F * static_cast<float>(r) + 1e-4F * static_cast<float>(i % 1000);
            int stored = 0;
            testing::Arguments()
                .text("WMODE", "CREATE")
                .text("BCMNAM", name_of(i) + "*")
                .text("RESNAM", resultcase)
                .integer("CMLCPX", kind)
                .reals("CMLSVA", {-1.5E6F * level, -1.5E6F * level, -3E5F, -3E5F, 4.5E5F, 2E4F})
                .reals("CMLRVA", {-1.5E6F * level, -1.5E6F * level, -3E5F, -3E5F, 4.5E5F, 2E4F})
                .reals("CMLIVA", {0, 0, 0, 0, 0, 0});
            XSPTVC("CMLCMP", names, 6, stored, status);
            // Gets only the mode; the names and values must have been set as arguments before.
            // With the star in the name, one call serves a whole field, so 10,000 models under ten
            // resultcases take 10,000 calls.
            CRECML("WRITE");
        }
    }
}

/// Counts checks: of a wave, one for each phase.
void code_check_run(benchmark::State& state, TextIn code, TextIn limit_state) {
    // Only RUNCCK is timed. The inner block makes the database go while the clock stands, so
    // neither building nor removing the model counts.
    const int models = static_cast<int>(state.range(0));
    const int phases = static_cast<int>(state.range(1));
    for (auto _ : state) {
        state.PauseTiming();
        {
            testing::CheckDatabase database;
            testing::create_material_and_section();
            create_models(models / models_of_a_field);
            load_models(models / models_of_a_field, phases > 1 ? 1 : 0, limit_state);
            std::vector<float> angles;
            // Spreads the phases evenly over the circle without repeating 0 as 360: 24 phases give
            // 0, 15, ... 345 degrees, and a single one gives 0.
            for (int i = 0; i < phases; ++i)
                angles.push_back(360.0F * static_cast<float>(i) / static_cast<float>(phases));
            int done = 0, status = 0;
            CURCOD(Access::store, code, status);
            PHSSTP(ListAccess::replace, 1, phases, angles, done, status);
            state.ResumeTiming();
            RUNCCK();
            state.PauseTiming();
            // One record for each model and resultcase, whatever the number of phases: 10,000
            // models with 24 phases leave 100,000 records from 2,400,000 checks. Another number
            // means that the run did something else than was to be measured, so its messages are
            // printed and the program ends.
            if (records_in(result_table(code)) != models * resultcases) {
                std::puts(database.messages().c_str());
                std::abort();
            }
        }
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * models * resultcases * phases);
}

BENCHMARK(plate_formulas);
BENCHMARK(stiffener_formulas);
BENCHMARK(girder_formulas);
// The first two sizes differ only in the number of models, so their rates show whether the time
// for a check stays the same; the third goes from static loads to waves. One iteration is enough
// for so long a run, and real time includes waiting for files.
BENCHMARK_CAPTURE(code_check_run, HKV, "HKV", "ULS")
    ->Args({1000, 1})
    ->Args({10000, 1})
    ->Args({10000, 24})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1)
    ->UseRealTime();
BENCHMARK_CAPTURE(code_check_run, API, "API", "NORMAL")
    ->Args({10000, 24})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1)
    ->UseRealTime();
BENCHMARK_CAPTURE(code_check_run, NPD, "NPD", "ULS")
    ->Args({10000, 24})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1)
    ->UseRealTime();

} // namespace

BENCHMARK_MAIN();
