#pragma once
#include "services/text/text.h"

#include <vector>

namespace quav {

/// Action: tells the parameters of capacity models and changes them, as "CHGOPT" says; arguments and results pass
/// through the parameter store. What was computed from the old values is deleted.
void CHGBCM();

/// Records of the capacity models that a selection names, in the order in which they were made.
/// @param selection  "ALL", "CURRENT" or blank (the selected ones), "ALL-GIRDERS", "ALL-STIFFENERS", "ALL-PLATES",
///                   "ALL-OSP", "ALL-USP", a name, or a pattern: "*" stands for any characters, "&" for one
std::vector<int> models_named(TextIn selection);

} // namespace quav
