#pragma once
#include "capacity/transfer/creationnotes.h"

#include <span>
#include <vector>

namespace quav {

enum LoadCreationStatus {
    loads_created = 0,
    loads_not_possible = -1,
    load_creation_interrupted = 1 ///< by Ctrl-C or a full database; what was finished stays
};
/// Makes the loads of an assembly's models in all selected resultcases: from the FE stresses when a results file is
/// open, and the combinations of loads that there are.
/// @param models  records of the assembly's models
/// @param notes   gets what there is to tell when the loads of all assemblies are made
void CMLGEN(int assembly, std::span<const int> models, std::span<const ResultCase> resultcases, CreationNotes& notes,
            int& status);

/// Makes the loads of one assembly, or of all that stand somewhere in the ship ("METHOD", "CMANAM" in the parameter
/// store).
void create_loads();

} // namespace quav
