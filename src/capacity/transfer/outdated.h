#pragma once
#include "femodel/fieldnumbers.h"
#include "model/combinations.h"
#include "model/modelload.h"
#include "model/notes.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

// After a new analysis, assemblies and loads may still be those of the former one. Each assembly of which something was
// found in the finite-element model keeps in CMA.LOAD the number of the elements in its field (femodel/fieldnumbers.h).
// Each load that was not typed keeps the number of what it was made of (`ModelLoad::origin`): the results in the
// assembly's field, or the loads in a sum. It is compared whenever somebody relies on them, so that nothing needs to be
// noted when a file comes or goes, or when a part of a sum changes.

namespace quav {

/// Names the loads of selected models in selected resultcases that are out of date, and the assemblies that are not
/// those of the open results file. Opens that again when it has changed.
Note note_of_outdated_loads();

/// Notes the open results file with a new assembly, of which something was found there.
void keep_file_of_assembly(int assembly);
/// Whether the part of the mesh in which members, thicknesses or materials of an assembly were found has changed.
bool is_of_other_file(int assembly);
Note note_of_other_assemblies(const std::vector<std::string>& names);

/// The origin of loads from stresses of the open results file, in the models of an assembly.
int origin_of_stresses(const FieldPlace& field, int resultcase);
FieldPlace field_of(int assembly);

/// A load in a sum.
struct NumberedPart {
    const ResultCase::Part* part = nullptr;
    std::uint64_t values = 0; ///< see `digest_of`
};
std::uint64_t digest_of(const ModelLoad& load);
/// The origin of the sum.
int origin_of_sum(std::span<const NumberedPart> parts);

} // namespace quav
