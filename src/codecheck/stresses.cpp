/*
 * Stateless helpers that reduce stresses, usage factors and dimensions to one result each.
 */
#include "codecheck/stresses.h"

#include <algorithm>

namespace quav {

double yield_usage(double fy, double sigx1, double sigx2, double sigy1, double sigy2, double tau) {
    double sigj2 = 0;
    for (const auto& [sigx, sigy] : stress_points(sigx1, sigx2, sigy1, sigy2))
        sigj2 = std::max(sigj2, sigx * sigx - sigx * sigy + sigy * sigy + 3 * tau * tau);
    // No root is taken: an equivalent stress of 300 against fy 400 gives 0.5625, not 0.75.
    return sigj2 / (fy * fy);
}

const char* status_prefix(double UCmax) {
    // NaN compares false and so gets "**-".
    return UCmax < 1 ? "OK-" : "**-";
}

bool all_positive(std::initializer_list<double> values) {
    // NaN fails too; an empty list passes.
    return std::all_of(values.begin(), values.end(), [](double x) { return x > 0; });
}

} // namespace quav
