#pragma once
#include <string>

namespace quav {

/// A real with at most so many decimals, 1 to 3, without trailing zeros: 2.5, 3, -0.
std::string plain_real(float value, int decimals);
/// A real as pen plotters read it, with one to three decimals and no zero before the point: .2, 5.0, -.3.
std::string plotter_real(float value);

} // namespace quav
