#pragma once

namespace quav {

/// The material factor of a new database.
inline constexpr float usual_material_factor = 1.15F;

/// Writes the default settings into a new database.
void QVCMAS(int& status);

/// Resets what does not outlive a run when an existing database is opened: element scope tags, number labels.
void RSTTAG(int& status);

} // namespace quav
