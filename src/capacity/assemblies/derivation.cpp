#include "capacity/assemblies/derivation.h"

#include "capacity/assemblies/creators.h"
#include "database/records.h"
#include "model/counts.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>

namespace quav {
namespace {

/// Girders hold the stiffeners, which count as long as girders are apart. Lower ones do not: they are small bars across
/// the stiffeners, or the corners begin at another edge, and girders and stiffeners have changed places.
void warn_of_low_girders(const Assembly& assembly) {
    const auto lowest = [](const std::vector<Member>& members) {
        float height = HUGE_VALF;
        for (const Member& member : members) height = std::min(height, member.section.hw);
        return height;
    };
    float stiffeners = HUGE_VALF;
    for (const GirderField& field : assembly.fields) stiffeners = std::min(stiffeners, lowest(field.stiffeners));
    constexpr float clearly = 0.9F; // webs of members that are equally high differ by their flanges
    if (stiffeners < HUGE_VALF && lowest(assembly.girders) < clearly * stiffeners)
        warn({assembly.name.str() + " has girders that are lower than its stiffeners.",
              "         Is each a girder? Does the first edge run along the stiffeners?"});
}

/// Where the corners begin at the wrong edge of a field without girders, its stiffeners are taken for girders and seem
/// to carry more. Girders that hold no stiffeners are higher than far apart, or so far apart that plating without
/// stiffeners is too thin for it.
void warn_of_stiffeners_as_girders(const Assembly& assembly) {
    constexpr float slender = 150;
    const float spacing = assembly.Lx / static_cast<float>(assembly.fields.size());
    const float thickness = assembly.fields.front().plates.front().thickness;
    const auto seems_to_be_stiffener = [&](const Member& girder) {
        const bool found = girder.moment[0] != 0; // in the finite-element model, not typed
        return found && girder.section.hw < spacing && spacing < slender * thickness;
    };
    if (std::ranges::any_of(assembly.girders, seems_to_be_stiffener))
        warn({assembly.name.str() + " has girders, but no stiffeners.",
              "         Are these stiffeners? The first edge must run along them."});
}

} // namespace

void BCMGEN(TextIn name, int& status) {
    tell_lines(0, {" ", "Creation of Basic Capacity Models", "================================="});
    const std::optional<Assembly> assembly = read_assembly(name);
    status = assembly ? 0 : -1;
    if (!assembly) {
        tell_lines(2, {"ERROR: The members of Capacity Model Assembly $$$$$$$$ are not complete."}, name);
        return;
    }

    const int girders = static_cast<int>(assembly->girders.size());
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

    warn_of_low_girders(*assembly);
    const bool stiffened =
        std::ranges::any_of(assembly->fields, [](const GirderField& field) { return !field.stiffeners.empty(); });
    if (!stiffened) warn_of_stiffeners_as_girders(*assembly);
    const DesignCode* code = find_design_code(design_code());
    if (database_full() || code == nullptr || !code->checks(ModelType::OSP)) return;
    if (girders > 0 && stiffened)
        BCMOSP(*assembly);
    else if (girders > 0 || stiffened)
        BCMUSP(*assembly);
}

} // namespace quav
