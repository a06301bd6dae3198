// The results of a whole ship, printed to a file at each level.

#include "codecheck/sorting.h"
#include "model/resultcases.h"
#include "model/tables/loadkey.h"
#include "reports/results/results.h"
#include "reports/testing.h"

#include <array>
#include <benchmark/benchmark.h>

namespace {

using namespace quav;

/// Plates under two resultcases, with their loads.
void add_results(int count) {
    int status = 0;
    for (const char* name : {"LC1", "LC2"}) {
        MANRES("CREATE", name, "Test", 0, "ULS", 0, status);
        NamedField("RES.TAG").put(NamedField("RES.NAME").find(name), 1);
    }
    NamedField type("BCM.TYP"), mark("BCM.TAG"), panel("BCM.PAN"), check("CCH.CCT"), key("CCH.RCK"), reals("CCH.REA");
    // The first value is replaced for each record below; those after the third stay zero.
    std::array<float, 19> values{0.5F, 0.1F, 0.5F};
    // Two resultcases for each plate, so half as many plates as results: 3000 results need 1500
    // plates.
    for (int i = 0; i < count / 2; ++i) {
        const std::string name = "P" + std::to_string(i);
        const int model = testing::new_record("BCM.NAME", name);
        type.put(model, TextIn("PLT"));
        mark.put(model, 1);
        panel.put(model, std::array{3.2F, 0.7F, 0.015F});
        for (const char* resultcase : {"LC1", "LC2"}) {
            int record = -1;
            FOCPAR("CML", name, resultcase, 0, 0, record, status);
            // Overwrites the record number of the load just made, so all that follows goes into
            // the check. The load itself is only needed to exist.
            FOCPAR("CCH", name, resultcase, 19, 3, record, status);
            check.put(record, TextIn("HKVPLT"));
            key.put(record, std::array{model, 0});
            // Runs from 0 to 0.999 and begins again after a thousand plates, so that the results
            // differ in what they are sorted and printed by.
            values[0] = static_cast<float>(i % 1000) / 1000;
            reals.put(record, values);
            NamedField("CCH.CHR").put(record, std::array<Text<8>, 3>{"OK-PB", "NA", ""});
        }
    }
    // Once, after the last record is in, and before any table is printed.
    SRTPAR(status);
}

// The results are made before the loop, so only the printing is timed.
void result_tables(benchmark::State& state, void (*print)()) {
    testing::PrintedDatabase database;
    add_results(static_cast<int>(state.range(0)));
    for (auto _ : state) print();
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

// Gives CCRFUL, which needs an argument, the form without arguments that result_tables calls.
void print_medium() {
    CCRFUL(false);
}

BENCHMARK_CAPTURE(result_tables, summary, CCRSUM)->Arg(3000)->Arg(30000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(result_tables, brief, CCRBRF)->Arg(3000)->Arg(30000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(result_tables, medium, print_medium)->Arg(3000)->Arg(30000)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
