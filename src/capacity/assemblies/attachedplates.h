#pragma once

#include <span>

// Stiffeners, girders and panels keep data of the plates that they are welded to. These routines are for whoever
// changes plates.

namespace quav {

/// Gives stiffeners and girders the least E and fy of the plates beside them as they are now, and deletes the results
/// of those that had others. No command changes these values, so they must follow the plates.
/// @param changed  models that got another material; those that are no plates do not count
void update_attached_materials(std::span<const int> changed);

/// Tells the user which stiffeners, girders and panels have another plate thickness than the plates beside them. It is
/// a parameter of each, which he changes himself.
/// @param changed  models that got another thickness; those that are no plates do not count
void warn_of_attached_thickness(std::span<const int> changed);

} // namespace quav
