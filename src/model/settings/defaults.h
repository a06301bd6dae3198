#pragma once

#include <cstddef>

namespace quav {

/// How many phase angles a new database has: a wave in steps of 10 degrees.
inline constexpr std::size_t usual_phase_angles = 36;
/// The material factor of a new database.
inline constexpr float usual_material_factor = 1.15F;

/// Writes the default settings into a new database.
void QVCMAS(int& status);

/// Resets what does not outlive a run when an existing database is opened: element scope tags, number labels.
void RSTTAG(int& status);

} // namespace quav
