#pragma once
#include "model/modelvalues.h"
#include "services/text/text.h"

#include <span>
#include <vector>

// Names and texts with which reports show the values of capacity models and their loads. None of these lists is longer
// than `most_model_values`.
//
// A mode of 2 gives names in display form, right-justified in 9 characters: "    lya =".

namespace quav {

/// Names of the values that a type keeps in a field such as "BCM.SDA", in their order; none when it has none there.
std::vector<Text<11>> value_names(TextIn type, TextIn field);
/// The name as reports show it: COMBINATION is COMBI.
TextIn shown_name(TextIn name);

/// Names of a type's dimensions, in five groups: the main one, material, plating beside a member, stiffener and girder
/// section. The main group of PLT, USP and OSP is the plate or panel, that of STF and GIR the member's own section.
/// @param counts  names in each group; 0 for one that the type does not have
void BCMGNM(int mode, TextIn type, std::span<int> counts, TextsOut main, TextsOut material, TextsOut plating,
            TextsOut stiffener, TextsOut girder);
/// Their values in a BCM record; the values of a group that the type does not have stay as they are.
/// @param status  0, or -1 when there is no such record
void BCMGVL(TextIn type, int record, std::span<float> main, std::span<float> material, std::span<float> plating,
            std::span<float> stiffener, std::span<float> girder, int& status);

/// Names of a type's check parameters: fields PDA, SDA, GDA and ACM. In display form COMBINATION is COMBI.
void BCMPNM(int mode, TextIn type, std::span<int> counts, TextsOut plate, TextsOut stiffener, TextsOut girder,
            TextsOut correction_moment);
/// Shows parameters in 10 characters: a coded one as a word, another as a number.
/// @param names  plain, not in display form
void BCMOTX(int count, TextsIn names, std::span<const float> values, TextsOut texts);

/// The components of a capacity-model load, in the order of their record.
/// @param mode   3: all names; 1 or 2: a component that the type does not have is blank
/// @param count  components that the type has; unchanged, as the names are, for an unknown type
void CMLTXT(int mode, TextIn type, int& count, TextsOut names, TextsOut descriptions);

} // namespace quav
