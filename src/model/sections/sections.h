#pragma once
#include "database/fields.h"
#include "services/text/text.h"

namespace quav {

/// The table of beam sections.
/// @param mode    "CREATE", "READ" (the section's own dimensions) or "READ-G" (its general properties)
/// @param name    "ALL" with a reading mode only asks whether there is any section
/// @param type    GBEAMG, GBOX, GBARM, GIORH or GLSEC to create; any kind when read
/// @param count   values given or found; 0 before a reading asks for all, up to `maximum`
/// @param status  0 done, -1 exists already, -2 missing, -3 a kind that cannot be created, -4 values that give no
///                section, -5 no room in the database
void MANSEC(TextIn mode, TextIn name, TextByMode type, int maximum, ByMode<int> count, ArrayByMode<float> values,
            int& status);

/// Action: "CREATE" makes a section, "READ" fetches one; arguments and results pass through the parameter store.
void UTSECT(TextIn mode);

} // namespace quav
