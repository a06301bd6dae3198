#pragma once
#include "femodel/fieldnumbers.h"
#include "model/counts.h"

#include <set>
#include <string>
#include <vector>

// After a new analysis, assemblies and loads may still be those of the former one. Each assembly of which something was
// found in the finite-element model keeps in CMA.LOAD the number of the elements in its field, each load from stresses
// in CML.UPD minus the number of the stresses in its model. Those of the open results file are compared with them
// whenever somebody relies on them, so that nothing needs to be noted when a file comes or goes.

namespace quav {

/// Names the loads that are out of date, or the assemblies that are those of another file.
Note note_of_outdated_loads();

/// Notes the open results file with a new assembly whose members are complete.
void keep_file_of_assembly(int assembly);

enum class FileMatch {
    same,
    moved_corners, ///< the nodes at its corners lie elsewhere: it gets the loads of the place where it was made
    other          ///< what was found for it is not what the file has there: it gets no loads
};
/// How an assembly meets the open results file.
FileMatch match_with_file(int assembly);

/// The first value of CML.UPD for loads from stresses of the open results file, in the models of an assembly.
class LoadOrigins {
public:
    explicit LoadOrigins(int assembly);
    int of(int model, int resultcase) const;

private:
    float height_; ///< of the assembly's members
};
/// The same for a combination, from those of the loads that it was made of; 0 when one of them is not known.
int origin_of_combination(std::span<const NumberedPart> parts);

/// Takes assemblies and loads of earlier versions, which know no file, for those of the open one; the note says so.
Note take_over_unknown();
/// Names assemblies that are not those of the open results file, with the cause and what to do.
/// @param consequence  goes on with the heading: "and get no loads"
Note note_of_other_assemblies(const std::vector<std::string>& names, TextIn consequence = "");
/// Opens the results file again when it has changed. The notes tell which assemblies and loads are not those of it, and
/// what to do. For all who rely on them.
/// @param unselected  gets the resultcases that are not selected whose loads are not those of it, or not all
std::vector<Note> notes_about_results_file(std::set<std::string>* unselected = nullptr);

/// Names the combinations that contain loads of resultcases which the open results file does not have any more.
Note note_of_former_loads();
/// Names such resultcases that are selected again themselves.
Note note_of_former_resultcases();

} // namespace quav
