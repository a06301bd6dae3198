#pragma once
#include "services/text/text.h"

#include <map>
#include <span>
#include <string>
#include <vector>

// What a results file brings into the database. Each routine takes the superelements of the open file in the order of
// their hierarchy, and can be repeated: what the database has already stays, what the file now tells otherwise is
// changed. Status 0: done; negative: the file could not be read.

namespace quav {

struct ImportedStructure {
    int status = 0;
    bool changed = false; ///< the database had a model, and it was another one
    bool layered = false; ///< there are sandwich or composite shells
};
/// Superelements, elements and nodes: tables SUP, ELE and NOD. When they are not those of the file they are filled
/// anew, and what stood on them is given up: element sets and the scope.
ImportedStructure import_structure(std::span<const int> superelements);

/// Resultcases: table RES. They are found again by their names.
void QVCRES(std::span<const int> superelements, int& status);
/// The number that a superelement's own results have in a resultcase of the database; 0 when it lacks that one.
int resultcase_number(int superelement, int resultcase);
/// Name and text of a resultcase: load case 12 of run 2 is "12A". Status -1 analysis type, -2 load case number, -3 run
/// number; the user has then been told.
void RESNAM(int run, int load_case, int analysis, TextOut name, TextOut text, int& status);

/// Beam sections (SEC), materials (MAT) and named element sets (SET).
void QVCSEC(std::span<const int> superelements, int& status);
void QVCMAT(std::span<const int> superelements, int& status);
void QVCSET(std::span<const int> superelements, int& status);

/// The element sets of the database by their names, as sets of ELE records.
std::map<std::string, int> element_sets();
/// Offers the names of the element sets in the picture window, for dialogues that ask for one.
void offer_element_sets();
constexpr int element_set_field = 170; // of the picture window

/// What the open file tells of a material (E, ny, fy) and of a beam section, whatever the user has changed; nothing
/// when it does not have them.
std::vector<float> material_on_file(int superelement, int number);
std::vector<float> section_on_file(int superelement, int geometry);

} // namespace quav
