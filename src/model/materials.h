#pragma once
#include "database/fields.h"
#include "model/capacitymodel.h"
#include "services/text/text.h"

#include <array>
#include <optional>
#include <span>

namespace quav {

/// Superelement and number of a material in the results file; -1 when there is none.
using MaterialReference = std::array<int, 2>;

/// The values of a material; none when there is no such material.
std::optional<ModelMaterial> material_values(TextIn name);
/// The same for a material of the results file; `name` answers its name.
std::optional<ModelMaterial> material_values(const MaterialReference& reference, TextOut name);

/// The four material values that a capacity model uses: fy, fp, E, ny.
/// @param mode       1 get by name, 2 get by reference, 3 store fy and fp of a material that the user made
/// @param reference  two integers, the material's number in the results file; 0 and 0 for a user's material
/// @param status     -1 when there is no such material
void MATPAR(int mode, TextByMode name, std::span<int> reference, int& count, ArrayByMode<float> values, TextOut type,
            int& status);

/// The table of materials.
/// @param mode    "CREATE" or "READ"; "READ" with the name "ALL" only asks whether there is any material
/// @param count   parameters given or found; 0 before a reading asks for all, up to `maximum`
/// @param status  0 done, -1 exists already, -2 missing, -3 no room in the database
void MANMAT(TextIn mode, TextIn name, TextByMode type, int maximum, ByMode<int> count, ArrayByMode<float> values,
            int& status);

/// Action: "CREATE" makes a material, "READ" fetches one; arguments and results pass through the parameter store.
void CREMTR(TextIn mode);

/// Action: asks for a new yield strength or proportional limit of the material "NAME".
void CHGMTR();

/// Notes that capacity models, when there are some, do not change with a "material" or "section".
void tell_models_keep(TextIn what);

/// Gives the capacity model at a BCM record the values of a material.
void BCMMAT(int record, TextIn material);

} // namespace quav
