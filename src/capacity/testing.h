/*
 * Lets tests run the program's actions as a user would, by putting arguments under their keys and
 * then calling the action that reads them. The arguments are shared by the whole program, and each
 * new Arguments object starts a fresh set, so everything for one action must be put between that
 * object's creation and the call. Panel builds an assembly through a fixed series of such calls
 * and stops at the first refusal. Material and sections that it names have to be made before it.
 */
#pragma once
#include "capacity/assemblies/creation.h"
#include "capacity/loads/loads.h"
#include "database/records.h"
#include "model/materials.h"
#include "model/resultcases.h"
#include "model/sections/sections.h"
#include "model/testing.h"
#include "services/store/parameters.h"

#include <array>
#include <string>
#include <vector>

namespace quav::testing {

/// Runs an action with these arguments: a text, an integer, or a list of integers or reals for each key.
class Arguments {
public:
    // Runs before anything is put, so a chain begins without the arguments of the action before
    // it.
    Arguments() { TBRSET(); }
    Arguments& text(TextIn key, TextIn value) {
        XSPTXT(key, value, status_);
        return *this;
    }
    Arguments& integer(TextIn key, int value) {
        XSPINT(key, value, status_);
        return *this;
    }
    Arguments& integers(TextIn key, const std::vector<int>& values) {
        XSPIVC(key, values, static_cast<int>(values.size()), stored_, status_);
        return *this;
    }
    Arguments& reals(TextIn key, const std::vector<float>& values) {
        XSPRVC(key, values, static_cast<int>(values.size()), stored_, status_);
        return *this;
    }

private:
    int status_ = 0;
    int stored_ = 0;
};

/// Types a load of one or several models: a new one ("CREATE"), or other values for what it has ("CHANGE").
/// @param imaginary  of a complex load
inline void type_load(const char* mode, const char* models, const char* resultcase, const std::vector<Text<8>>& names,
                      const std::vector<float>& values, const std::vector<float>& imaginary = {}) {
    // The imaginary list alone decides the kind. For a complex load whose imaginary values are all
    // 0, pass a list of zeros rather than leaving it out.
    const bool complex = !imaginary.empty();
    // One zero for each name, so that the lists of the other kind are as long as the names.
    const std::vector<float> none(names.size());
    int stored = 0;
    int status = 0;
    Arguments()
        .text("WMODE", mode)
        .text("BCMNAM", models)
        .text("RESNAM", resultcase)
        .integer("CMLCPX", complex ? 1 : 0)
        .reals("CMLSVA", complex ? none : values)
        .reals("CMLRVA", complex ? values : none)
        .reals("CMLIVA", complex ? imaginary : none);
    // Must follow the chain above, as creating an Arguments object resets what was put before.
    // Arguments has no method for a list of texts.
    XSPTVC("CMLCMP", names, static_cast<int>(names.size()), stored, status);
    CRECML("WRITE");
}

/// Material S355 and section L250, as an engineer makes them first.
inline void create_material_and_section() {
    // These are the names that Panel uses by default, so call this before Panel::create unless the
    // test makes others.
    int status = 0;
    MANMAT("CREATE", "S355", "PPLIMEL", 4, 4, std::array{2.1E11F, 0.3F, 3.55E8F, 2.13E8F}, status);
    MANSEC("CREATE", "L250", "GLSEC", 8, 8, std::array{0.25F, 0.012F, 0.09F, 0.015F, 1.0F, 1.0F, 0.0F, 0.0F}, status);
}

/// An assembly as a user describes it. `create` takes the steps of the dialogue; false when one of them was refused.
struct Panel {
    std::string name = "PANEL";
    std::vector<float> lengths = {3.2F, 2.8F};
    std::vector<float> corners; ///< in place of the lengths
    std::vector<int> nodes;     ///< or these: superelement and internal number of each corner; all members are found
    // One entry for each girder field, so n entries mean n - 1 girders. The single entry here
    // gives a panel without any.
    std::vector<float> girders = {1};
    // A field with n spacings has n plates and n - 1 stiffeners. The default gives 4 plates and 3
    // stiffeners.
    std::vector<std::vector<float>> stiffeners = {{1, 1, 1, 1}}; ///< spacings in each girder field
    bool constant = false;                                       ///< all girder fields are as the first
    std::vector<float> thicknesses;                              ///< 0.015 when there are none
    std::string girder_section = "L250";
    std::string stiffener_section = "L250";
    std::string last_stiffener_section; ///< blank: as the others
    std::string material = "S355";      ///< blank: all have those of the mesh
    std::string girder_material;        ///< blank: as the others

    // Corner nodes take precedence over everything typed. Otherwise the steps run in the order
    // written, each needing the one before, and the first refusal skips the rest. The comma puts
    // the arguments of the last step before running it.
    bool create() const {
        Arguments().text("CMANAM", name).text("CMAREF", "NONE");
        if (!nodes.empty()) return find_members();
        return step("PHASE1") && locate() && add_girders() && add_stiffeners() && add_plates() && add_materials() &&
               (phase3("CREBCM", ""), step("PHASE3"));
    }

private:
    // An action that refuses leaves IASTAT defined among the arguments, which is all that is
    // looked at here.
    static bool step(const char* phase) {
        CRECMA(phase);
        return !TbIsDefined("IASTAT");
    }
    // The returned object may be dropped, since the arguments are stored outside it. It serves
    // only to chain further ones, and step must follow before another chain begins.
    Arguments phase3(const char* property, const char* method) const {
        return Arguments().text("CMANAM", name).text("CMAPRP", property).text("METHOD", method);
    }
    // The first step uses the arguments that create has put. After the corners are known, each
    // property is found in turn, and the capacity models are asked for last.
    bool find_members() const {
        if (!step("PHASE1")) return false;
        Arguments().text("CMANAM", name).text("CMALOC", "NODES").integers("P2CN", nodes);
        if (!step("PHASE2")) return false;
        for (const char* property : {"GIRDERS", "GIRDSEC", "STIFFENERS", "STFSEC", "PLATES", "MATERIALS"}) {
            phase3(property, "AUTOMATIC");
            if (!step("PHASE3")) return false;
        }
        phase3("CREBCM", "");
        return step("PHASE3");
    }
    // Corners win when both are given, and the lengths are then ignored.
    bool locate() const {
        if (corners.empty())
            Arguments().text("CMANAM", name).text("CMALOC", "UNLOCATED").reals("P2LXY", lengths);
        else
            Arguments().text("CMANAM", name).text("CMALOC", "ARBITRARY").reals("P2CXYZ", corners);
        return step("PHASE2");
    }
    bool add_girders() const {
        phase3("GIRDERS", "MANUAL").integer("P3NGS", static_cast<int>(girders.size())).reals("P3GSP", girders);
        if (!step("PHASE3")) return false;
        // Starts at 1 because there is one girder fewer than fields: three fields ask for a
        // section twice, a single field not at all.
        for (std::size_t g = 1; g < girders.size(); ++g) {
            phase3("GIRDSEC", "MANUAL").text("P3GSC", girder_section);
            if (!step("PHASE3")) return false;
        }
        return true;
    }
    // The number of plates in each girder field. When all fields are constant the first one's
    // number is repeated, so two fields of 4 give 4, 4.
    std::vector<int> counts() const {
        std::vector<int> result;
        for (std::size_t f = 0; f < girders.size(); ++f)
            result.push_back(static_cast<int>(stiffeners[constant ? 0 : f].size()));
        return result;
    }
    bool add_stiffeners() const {
        // The spacings of all fields in one list, told apart by the counts put beside it. A
        // constant panel repeats the first field's spacings for each field.
        std::vector<float> spacings;
        for (std::size_t f = 0; f < girders.size(); ++f) {
            const std::vector<float>& field = stiffeners[constant ? 0 : f];
            spacings.insert(spacings.end(), field.begin(), field.end());
        }
        phase3("STIFFENERS", "MANUAL")
            .integer("P3NGS", static_cast<int>(girders.size()))
            .integers("P3NSS", counts())
            .integer("P3LSP", static_cast<int>(spacings.size()))
            .reals("P3SSP", spacings);
        if (!step("PHASE3")) return false;
        // Each section step serves one stiffener. Constant fields need those of a single field;
        // otherwise every field has one stiffener fewer than spacings, so fields of 4 and 3 need 7
        // - 2 = 5.
        const std::size_t typed = constant ? stiffeners[0].size() - 1 : spacings.size() - girders.size();
        for (std::size_t s = 0; s < typed; ++s) {
            // Only the last step can take the other section. With constant fields that is the last
            // stiffener of the one field typed.
            const bool other = s + 1 == typed && !last_stiffener_section.empty();
            phase3("STFSEC", constant ? "CONSTANT" : "MANUAL")
                .text("P3SSC", other ? last_stiffener_section : stiffener_section);
            if (!step("PHASE3")) return false;
        }
        return true;
    }
    int plates() const {
        int total = 0;
        for (const int n : counts()) total += n;
        return total;
    }
    // Thicknesses that a test gives must be one for each plate, in number as plates() counts them
    // over all fields.
    bool add_plates() const {
        phase3("PLATES", "MANUAL")
            .integer("P3NPL", plates())
            .reals("P3PTH",
                   thicknesses.empty() ? std::vector<float>(static_cast<std::size_t>(plates()), 0.015F) : thicknesses);
        return step("PHASE3");
    }
    bool add_materials() const {
        if (material.empty()) {
            phase3("MATERIALS", "AUTOMATIC");
            return step("PHASE3");
        }
        const int girder_count = static_cast<int>(girders.size()) - 1;
        // Girders, stiffeners and plates, one step for each. The stiffeners are the plates less
        // the number of fields: two fields of 4 plates give 1, 8 - 1 - 1 = 6 and 8, thus 15 steps.
        const int members[] = {girder_count, plates() - girder_count - 1, plates()};
        for (int kind = 1; kind <= 3; ++kind)
            for (int i = 0; i < members[kind - 1]; ++i) {
                const bool other = kind == 1 && !girder_material.empty();
                phase3("MATERIALS", "MANUAL").text("P3MAT", other ? girder_material : material).integer("P3MOPT", kind);
                if (!step("PHASE3")) return false;
            }
        return true;
    }
};

} // namespace quav::testing
