#pragma once
#include "resultfile/testing.h"

#include <filesystem>

namespace quav::testing {

/// Writes a results file with the finite-element model of a hull: a flat plate of square shells, row by row.
inline void write_plate(const std::filesystem::path& path, int columns, int rows, double side) {
    ResultsFileWriter file;
    file.result_set(1);
    const int line = columns + 1;
    const int nodes = line * (rows + 1);
    file.group("GNODE", 31);
    for (int n = 1; n <= nodes; ++n) file.record({1.0 * n, 1.0 * n, 6, 123456});
    file.group("GCOORD", 21);
    for (int n = 0; n < nodes; ++n) file.record({n + 1.0, side * (n % line), side * (n / line), 0});
    file.group("GELMNT1", 31);
    for (int e = 0; e < columns * rows; ++e) {
        const double first = e / columns * line + e % columns + 1;
        file.record({e + 1.0, e + 1.0, 24, 0, first, first + 1, first + line + 1, first + line});
    }
    file.save(path);
}

} // namespace quav::testing
