#pragma once
#include "model/counts.h"

namespace quav {

/// Names the selected capacity models that read "OK-" though something fails that their largest usage factor leaves
/// out: local buckling by API and NPD ("LBstat"), the pressure on a plate by HKV ("UClat"), shear in results of HKV's
/// variant when HKV itself is selected ("UCshr05"). For the results of the current design code; the run and each report
/// of them end with it.
Note note_of_hidden_failures();

} // namespace quav
