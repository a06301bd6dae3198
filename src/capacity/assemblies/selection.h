#pragma once
#include "services/text/text.h"

#include <vector>

namespace quav {

/// Records of the capacity models that a selection names, in the order in which they were made.
/// @param selection  "ALL", "CURRENT" or blank (the selected ones), "ALL-GIRDERS", "ALL-STIFFENERS", "ALL-PLATES",
///                   "ALL-OSP", "ALL-USP", a name, or a pattern: "*" stands for any characters, "&" for one
std::vector<int> models_named(TextIn selection);

} // namespace quav
