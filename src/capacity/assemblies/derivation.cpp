/*
 * Reads an assembly and calls the creators for its girders, stiffeners and plate fields in turn,
 * then for the whole panel if the design code checks such models. An assembly that cannot be read
 * gives status -1 and no models.
 */
#include "capacity/assemblies/derivation.h"

#include "capacity/assemblies/creators.h"
#include "database/records.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "services/output/messages.h"

#include <algorithm>

namespace quav {

void BCMGEN(TextIn name, int& status) {
    tell_lines(0, {" ", "Creation of Basic Capacity Models", "================================="});
    const std::optional<Assembly> assembly = read_assembly(name);
    status = assembly ? 0 : -1;
    if (!assembly) {
        tell_lines(2, {"ERROR: The members of Capacity Model Assembly $$$$$$$$ are not complete."}, name);
        return;
    }

    const int girders = static_cast<int>(assembly->girders.size());
    // Numbers start at 1, as the creators expect. The loops stop once the database is full, but
    // the status stays 0.
    for (int g = 1; g <= girders && !database_full(); ++g) BCMGIR(*assembly, g);
    int f = 0;
    for (const GirderField& field : assembly->fields) {
        ++f;
        for (int k = 1; k <= static_cast<int>(field.stiffeners.size()) && !database_full(); ++k)
            BCMSTF(*assembly, f, k);
    }
    f = 0;
    for (const GirderField& field : assembly->fields) {
        ++f;
        for (int k = 1; k <= static_cast<int>(field.plates.size()) && !database_full(); ++k) BCMPLT(*assembly, f, k);
    }

    const bool stiffened =
        std::ranges::any_of(assembly->fields, [](const GirderField& field) { return !field.stiffeners.empty(); });
    const DesignCode* code = find_design_code(design_code());
    if (database_full() || code == nullptr || !code->checks(ModelType::OSP)) return;
    // Girders with stiffeners in any field make an OSP and one kind alone a USP; a panel with
    // neither gets no model of the whole.
    if (girders > 0 && stiffened)
        BCMOSP(*assembly);
    else if (girders > 0 || stiffened)
        BCMUSP(*assembly);
}

} // namespace quav
