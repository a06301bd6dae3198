// READ of an analysed hull: 300,000 four-node shells with the stresses of two resultcases, 2.1 million records in
// 143 MB. Reading each record may take at most four times as long as reading the file's bytes in blocks of 8 KB, and
// the time for a record must not depend on how many there are.

#include "platform/testing.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/records/opening.h"
#include "resultfile/records/reading.h"
#include "resultfile/testing.h"
#include "services/output/pages.h"
#include "services/system/blockfile.h"

#include <array>
#include <benchmark/benchmark.h>

namespace {

using namespace quav;

constexpr int resultcases = 2;

/// A results file of so many elements, each with a node of its own, in a folder that goes with the program.
const std::string& hull(int elements) {
    static testing::TemporaryFolder folder;
    static std::map<int, std::string> names;
    std::string& name = names[elements];
    if (!name.empty()) return name;
    name = "HULL" + std::to_string(elements) + ".VQN";
    testing::ResultsFileWriter file;
    file.result_set(1);
    const auto group = [&](const char* type, int kind, std::size_t length) {
        file.group(type, kind);
        std::vector<double> record(length);
        for (int n = 1; n <= elements; ++n) {
            record[0] = record[1] = n;
            file.record(record);
        }
    };
    group("GNODE", 31, 4);
    group("GCOORD", 21, 4);
    group("BNBCD", 21, 8);
    group("GELMNT1", 31, 8);
    group("GELREF1", 21, 15);
    file.group("RVSTRESS", 22);
    std::vector<double> stresses(36);
    for (int resultcase = 1; resultcase <= resultcases; ++resultcase)
        for (int n = 1; n <= elements; ++n) {
            stresses[0] = resultcase;
            stresses[1] = n;
            file.record(stresses);
        }
    file.save(name);
    return name;
}

void records_of_a_hull(benchmark::State& state) {
    const int elements = static_cast<int>(state.range(0));
    Text<7> status = "READ";
    OPEN73(1, "", hull(elements), "", status);
    int set = 1;
    int error;
    CSEL73(set, error);
    if (status != "RESULTS" || error != 0) return state.SkipWithError("cannot open the file");
    ResultRecord record;
    for (auto _ : state) {
        std::int64_t values = 0;
        for (const char* group : {"GNODE", "GCOORD", "BNBCD", "GELMNT1", "GELREF1"})
            for (int n = 1; n <= elements; ++n) {
                GRES73(group, n, record, error);
                values += record.size();
            }
        for (int resultcase = 1; resultcase <= resultcases; ++resultcase)
            for (int n = 1; n <= elements; ++n) {
                GRES73("RVSTRESS", {resultcase, n}, record, error);
                values += record.size();
            }
        if (values != std::int64_t{elements} * (5 + 5 + 9 + 9 + 16 + 2 * 37))
            state.SkipWithError("records are missing");
    }
    state.SetItemsProcessed(state.iterations() * 7 * elements);
}

void bytes_of_a_hull(benchmark::State& state) {
    BlockFile file;
    std::int64_t size;
    if (file.open(hull(static_cast<int>(state.range(0))), BlockFile::Mode::read_only) != 0 || file.size(size) != 0)
        return state.SkipWithError("cannot open the file");
    std::array<std::byte, 8192> block;
    for (auto _ : state)
        for (std::int64_t at = 0; at + 8192 <= size; at += 8192) {
            file.read(at, block);
            benchmark::DoNotOptimize(block);
        }
    state.SetBytesProcessed(state.iterations() * size);
}

} // namespace

BENCHMARK(bytes_of_a_hull)->Arg(300000)->Unit(benchmark::kMillisecond);
BENCHMARK(records_of_a_hull)->Arg(3000)->Arg(30000)->Arg(300000)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    INIPRT();
    int slots = 99;
    int error;
    VQFTOL(6, -1, slots, std::array{11, 12}, 1, std::array{10}, error);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
