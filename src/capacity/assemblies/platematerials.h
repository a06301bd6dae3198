#pragma once
#include <span>

namespace quav {

/// Gives stiffeners and girders the least E and fy of the plates beside them as they are now, and deletes the results
/// of those that had others. No command changes these values, so they must follow the plates.
/// @param changed  records of capacity models, the plates among which have another material
void update_plate_materials(std::span<const int> changed);

} // namespace quav
