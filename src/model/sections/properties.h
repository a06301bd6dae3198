#pragma once
#include <span>

// General properties of a beam section from its dimensions. The 16 results are AREA, IX, IY, IZ, IYZ, WXMIN, WYMIN,
// WZMIN, SHARY, SHARZ, SHCENY, SHCENZ, SY, SZ, the distance to the outer edge in y and the centroid's height.
// Nothing is checked: dimensions that give no section give results that are not finite or not positive.

namespace quav {

/// L section: HZ, TY, BY, TZ, SFY, SFZ, K, R.
void SPLSEC(std::span<const float> dimensions, std::span<float> properties);
/// I or H section: HZ, TY, BT, TT, BB, TB, SFY, SFZ.
void SPIORH(std::span<const float> dimensions, std::span<float> properties);
/// Massive bar, also with sloping sides: HZ, BT, BB, SFY, SFZ.
void SPBARM(std::span<const float> dimensions, std::span<float> properties);
/// Box with two webs: HZ, TY, TB, TT, BY, SFY, SFZ.
void SPBOX(std::span<const float> dimensions, std::span<float> properties);

} // namespace quav
