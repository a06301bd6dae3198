#pragma once

namespace quav {

/// Which of the given bending moments a check counts.
enum class MomentOption { all, midspan, both_ends, end1, end2, positive, negative, dimensioning };

/// The value of the setting "MOMENT-CHECK-OPTION" in a new database.
inline constexpr const char* all_moments = "ALL-MOMENTS";

/// Its values, in the order in which the user is asked.
inline constexpr struct {
    const char* word;
    MomentOption option;
} moment_options[] = {
    {all_moments, MomentOption::all},
    {"ONLY-MIDSPAN", MomentOption::midspan},
    {"ONLY-BOTH-ENDS", MomentOption::both_ends},
    {"ONLY-END1", MomentOption::end1},
    {"ONLY-END2", MomentOption::end2},
    {"ONLY-POSITIVE", MomentOption::positive},
    {"ONLY-NEGATIVE", MomentOption::negative},
    {"ONLY-DIM-MOMENT", MomentOption::dimensioning},
};

} // namespace quav
