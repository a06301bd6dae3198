#pragma once
#include "model/counts.h"
#include "model/designcodes.h"

#include <vector>

namespace quav {

/// Parts keep the section and the material that they were given, also when these change. The notes name the selected
/// ones whose values no section or material has any more, until they are given them again.
std::vector<Note> notes_of_former_values(const DesignCode& code);

} // namespace quav
