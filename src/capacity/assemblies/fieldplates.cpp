/*
 * Gives the plate fields of an assembly their thickness, and its girders, stiffeners and plates
 * their material, as typed by the user or as found in the FE model. Both entry points work on
 * lists stored under the record of the assembly. The stiffener spacings must be stored first,
 * since each thickness is compared with the width of its plate field. An automatic run over the
 * thicknesses also stores the material references of the plates, which the automatic run over the
 * materials uses where they are valid.
 */
#include "capacity/assemblies/automatic.h"
#include "capacity/assemblies/fieldparts.h"
#include "capacity/assemblies/fields.h"
#include "model/assemblylists.h"
#include "model/materials.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

// The plates of an assembly, and the materials of all its members.

namespace quav {
namespace {

AssemblyFields fields;

/// The thickness of each plate field in the FE model, and its material.
int add_found_plates(int record, std::vector<float>& thicknesses) {
    std::vector<MaterialReference> materials;
    for (const auto& [girder_field, number, corners] : plate_fields(record)) {
        const FoundPlate plate = AUTPLT(corners);
        thicknesses.push_back(plate.thickness);
        materials.push_back(plate.material);
        MSGPUT("GIR spacing");
        MSGAIN(1, girder_field);
        MSGAPP(0, ", STF spacing");
        MSGAIN(1, number);
        MSGAPP(0, ", Plate Thickness :");
        MSGARE(1, plate.thickness, "Pretty", 0);
        MSGUSE(0);
        // The thickness is already in the list, so its size is the number of this plate, from 1.
        // The negated test also stops at NaN.
        if (!(plate.thickness > 0)) return refuse_without("thickness", "Plate", thicknesses.size(), corners);
    }
    // Stored only after the loop, so a refused plate leaves the former references in place.
    fields.plates.material.reference.put(record, materials);
    return 0;
}

/// Gives all members the materials that they have in the FE model: that of their own elements, or of those in their
/// field.
int add_found_materials(int record) {
    struct Kind {
        const char* name;
        const char* report;
        MaterialLists* lists;
        std::vector<Corners> places{};
    };
    Kind kinds[] = {{"Girder", "Girder    $$$, using material $$$$$$$$", &fields.girders.material},
                    {"Stiffener", "Stiffener $$$, using material $$$$$$$$", &fields.stiffeners.material},
                    {"Plate", "Plate     $$$, using material $$$$$$$$", &fields.plates.material}};
    const std::vector<Corners> between_girders = girder_fields(record);
    // Starts at 1, since n girder fields have n - 1 girders between them.
    for (std::size_t g = 1; g < between_girders.size(); ++g) kinds[0].places.push_back(corners_of(record));
    for (const auto& [girder_field, number, corners] : plate_fields(record)) {
        // Each plate field but the first of a girder field has a stiffener before it: girder
        // fields of 3 and 2 plates give 2 + 1 = 3 stiffeners.
        if (number > 1) kinds[1].places.push_back(between_girders[static_cast<std::size_t>(girder_field - 1)]);
        kinds[2].places.push_back(corners);
    }

    tell(0, "--------- MATERIALS ----------------------");
    for (std::size_t kind = 0; kind < 3; ++kind) {
        const std::vector<MaterialReference> references = kinds[kind].lists->reference.read(record);
        const std::vector<Corners>& places = kinds[kind].places;
        std::vector<MaterialReference> found;
        for (std::size_t i = 0; i < places.size(); ++i) {
            std::optional<MaterialReference> reference;
            // A stored reference counts only when all its numbers are at least 1, so the {-1, -1}
            // of a described member leads to the search in the FE model.
            if (i < references.size() && std::ranges::min(references[i]) >= 1) reference = references[i];
            // Only girders and stiffeners get this first search; plates, at index 2, go on to the
            // next one.
            if (!reference && kind != 2) reference = AUTMAT(1, places[i]);
            if (!reference) reference = AUTMAT(2, places[i]);
            if (!reference) return refuse_without("material", kinds[kind].name, i + 1, places[i]);
            Text<8> name;
            const std::optional<ModelMaterial> material = material_values(*reference, name);
            if (!material) return refuse_member(kinds[kind].name, i + 1, "has a material that was not read.");
            kinds[kind].lists->values.add(record, *material);
            found.push_back(*reference);
            MSGPUT(kinds[kind].report);
            MSGFIN(static_cast<int>(i) + 1);
            MSGFTX(name);
            MSGUSE(0);
        }
        if (!found.empty()) kinds[kind].lists->reference.put(record, found);
    }
    return 0;
}

} // namespace

// Checks all thicknesses before it stores any. The comparison with the spacings goes pair by pair
// and also fails when the counts differ: 12 beside a width of 0.7 is refused.
void CMAP3P(TextIn assembly, TextIn method, int& status) {
    const int record = assembly_record(assembly, "CMAP3P");
    status = refused;
    if (!method_possible(method)) return;
    if (method != "AUTOMATIC" && method != "MANUAL") MSGSYS("CMAP3P");
    std::vector<float> thicknesses;
    if (method == "MANUAL")
        thicknesses = stored_reals("P3NPL", "P3PTH");
    else if (add_found_plates(record, thicknesses) != 0)
        return;
    if (!std::ranges::all_of(thicknesses, is_length)) {
        status = refuse("ERROR: Plate thicknesses must be above 0.");
        return;
    }
    // Thicknesses in mm between lengths in m would let every check pass.
    if (!std::ranges::equal(thicknesses, fields.stiffener_spacings.reals(record), std::ranges::less())) {
        status = refuse("ERROR: Plates must be thinner than wide. All lengths have the same unit.");
        return;
    }
    constexpr int stands_alone = 2;
    const DesignParameters parameters{
        .plate_type = thicknesses.size() == 1 ? stands_alone : 0, .elastic_deflection = -1, .plastic_deflection = -1};
    PlateLists& plates = fields.plates;
    plates.thickness.put(record, thicknesses);
    plates.parameters.put(record, std::vector(thicknesses.size(), parameters));
    // Replaces references of an earlier automatic run, so that CMAP3M does not take them for the
    // typed plates.
    if (method == "MANUAL")
        plates.material.reference.put(record, std::vector(thicknesses.size(), MaterialReference{-1, -1}));
    status = 0;
}

void CMAP3M(TextIn assembly, TextIn method, int& status) {
    const int record = assembly_record(assembly, "CMAP3M");
    status = refused;
    if (!method_possible(method)) return;
    if (method == "AUTOMATIC") {
        status = add_found_materials(record);
        return;
    }
    const int kind = stored_integer("P3MOPT");
    // Checked here because kind - 1 is an index below: 1 is girders, 2 stiffeners, 3 plates.
    if (method != "MANUAL" || kind < 1 || kind > 3) MSGSYS("CMAP3M");
    const auto material = stored_text<8>("P3MAT");
    const std::optional<ModelMaterial> values = material_values(material);
    if (!values) {
        status = refuse("ERROR: Material $$$$$$$$ does not exist.", material);
        return;
    }
    MaterialLists* const lists[] = {&fields.girders.material, &fields.stiffeners.material, &fields.plates.material};
    // Adds the values of one member per call, so the members of a kind must be given in their
    // order.
    lists[kind - 1]->values.add(record, *values);
    status = 0;
}

} // namespace quav
