/*
 * Serves a dialogue that reads and changes parameters, sections and materials of capacity models,
 * with the parameter store as the channel in both directions. CHGBCM fetches the option and the
 * selection, change() turns them into a handler and a list of model records, and the handlers
 * fetch their further arguments from the store themselves. Handlers that read put their answer
 * back into the store; those that write return whether check results were deleted, so that this is
 * reported once for the whole selection. A value or section that one model refuses does not stop
 * the change for the others.
 */
#include "capacity/assemblies/changes.h"

#include "capacity/assemblies/parameters.h"
#include "capacity/assemblies/platematerials.h"
#include "capacity/assemblies/selection.h"
#include "capacity/transfer/pressure.h"
#include "command/alternatives.h"
#include "database/names.h"
#include "model/capacitymodel.h"
#include "model/materials.h"
#include "model/modelload.h"
#include "model/modelvalues.h"
#include "model/notes.h"
#include "model/outdatedresults.h"
#include "model/sections/dimensions.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <vector>

namespace quav {
namespace {

struct {
    NamedField name{"BCM.NAME"};
    NamedField type{"BCM.TYP"};
    NamedField material{"MAT.NAME"};
    NamedField resultcase{"RES.NAME"};
    NamedField basic_cases{"RES.CNB"};
    NamedField load{"CML.REF"};
} fields;

/// The loads of a model that were not typed: sums, or those from stresses.
std::vector<int> computed_loads(TextIn model, bool sums) {
    std::vector<int> loads;
    for (const int record : fields.resultcase.records()) {
        // A result case made of at least one basic case is a sum: a count of 2 passes when sums is
        // true, a count of 0 when it is false.
        if ((fields.basic_cases.integer(record) > 0) != sums) continue;
        // Reset for each result case, so that -1 after the search means that the model has no load
        // for it.
        int load = -1;
        FNDPAR("CML", model, fields.resultcase.text<8>(record), load);
        if (load != -1 && !ModelLoad::read_values(load).is_typed()) loads.push_back(load);
    }
    return loads;
}

/// Deletes the sums of a model: a moment correction decides what their moments are.
void DELCMB(TextIn model) {
    // The records are collected in full before the first is deleted, so no search runs while the
    // table shrinks.
    const std::vector<int> loads = computed_loads(model, true);
    for (const int load : loads) DEDREC(fields.load.table(), load);
    if (!loads.empty()) tell(0, {"Capacity Model Load combinations deleted for", model});
}

/// What new loads from stresses would make of a pressure of 1, and, as the imaginary part, of moments of 1.
ThreeMoments corrected_moments(const CapacityModel& model) {
    // The unit input makes the answer depend on the model alone, so two states of a model can be
    // compared without any load. A model that is no member, or whose correction has no lateral
    // moments, returns the start values and so compares equal.
    ThreeMoments moments{{{0, 0, 0}, {1, 1, 1}}};
    if (is_member(model.type) && has_lateral_moments(model.correction)) LATMOM(model, {1, 0}, moments);
    return moments;
}

// Only a load from stresses that has both a pressure and bending moments counts; typed loads and
// sums are left out by computed_loads.
bool has_bending_pressure(TextIn model) {
    return std::ranges::any_of(computed_loads(model, false), [](int record) {
        const ModelLoad load = ModelLoad::read_values(record);
        return load.given[plat] && load.given[Mbend];
    });
}

enum class Member { stiffener, girder };

/// Gives stiffeners or girders of a model another section. What the plates beside them add to the array stays.
/// @param misfits  gets the model when the plates beside the web are too narrow for it
bool change_section(int record, Member member, const Profile& profile, std::vector<std::string>& misfits) {
    CapacityModel model = CapacityModel::read(record);
    const bool stiffener = member == Member::stiffener;
    // An empty listing means that the type has no such members. Plates caught by a pattern such as
    // A* end here with a message and stay unchanged.
    if (listed_values(model.type, stiffener ? "BCM.STF" : "BCM.GIR").empty()) {
        tell_lines(1,
                   {stiffener ? "STIFFENER section can only be changed for" : "GIRDER section can only be changed for",
                    stiffener ? "Capacity Models of type STF,GIR,USP or OSP." : "Capacity Models of type GIR or OSP"});
        return false;
    }
    // A model of the member itself knows the plate width on each side of its web, and both are
    // tested. Other types, such as a GIR whose stiffeners change, have only the mean spacing,
    // which is passed for both sides.
    const bool is_member = model.type == (stiffener ? ModelType::STF : ModelType::GIR);
    const float on_average = stiffener ? model.stiffener_spacing : model.girder_spacing;
    if (!web_fits(profile, is_member ? std::array{model.spacing_before, model.spacing_after}
                                     : std::array{on_average, on_average})) {
        misfits.push_back(model.name.str());
        return false;
    }
    // The cast limits the assignment to the Profile part; whatever the member holds beyond it
    // keeps its value.
    static_cast<Profile&>(stiffener ? model.stiffener : model.girder) = profile;
    model.write();
    tell(0, stiffener ? "STIFFENER section data has been changed" : "GIRDER section data has been changed");
    return true;
}

/// Puts the value that the dialogue asked for into each model that has the parameter.
bool put_parameter(std::span<const int> models, bool moment) {
    const Text<30> group = stored_text<30>("PHEAD");
    const Text<30> name = stored_text<30>("PNAM");
    ParameterValue value;
    int status = 0;
    value.word = stored_text<30>("CVALUE");
    // For a moment correction this is the number of factors in RVECTOR, of which three at most
    // fit; at 0 no vector is read.
    value.integer = stored_integer("IVALUE");
    if (!moment)
        value.real = stored_real("RVALUE");
    else if (value.integer > 0)
        XSGRVC("RVECTOR", value.reals, 3, value.count, status);

    bool results_deleted = false;
    bool keep_moments = false;
    bool keep_thickness = false;
    for (const int record : models) {
        const Text<16> model = fields.name.text<16>(record);
        ModelParameter parameter(record, group, name);
        // A selection may mix types, so a model without the parameter is passed over without a
        // message.
        if (!parameter.exists()) continue;
        // A copy taken before put(), because the notes below compare the model before and after
        // the change.
        const CapacityModel former = parameter.model();
        if (!parameter.put(value)) {
            MSGPUT("Parameter");
            MSGAPP(1, name);
            MSGAPP(1, "was not modified for CM");
            MSGAPP(1, model);
            MSGAPP(0, ". Value not accepted");
            MSGUSE(2);
            continue;
        }
        if (moment) {
            tell(0, {"Moment correction", name, "changed to", value.word, "for", model});
            DELCMB(model);
        } else {
            tell(0, {"Parameter", name, "changed for CM", model});
        }
        // Both conditions must hold for the same model: the unit pressure now gives other moments,
        // and there is a load from stresses in which that matters.
        keep_moments = keep_moments || (corrected_moments(former) != corrected_moments(parameter.model()) &&
                                        has_bending_pressure(model));
        keep_thickness =
            keep_thickness || (former.type == ModelType::PLT && former.thickness != parameter.model().thickness);
        // The call stands in the condition so that it runs for every changed model; behind
        // "results_deleted ||" it would be skipped after the first hit.
        if (delete_outdated_results(model, "ALL")) results_deleted = true;
    }
    if (keep_moments) tell(1, "Loads from stresses keep the former moments of their pressure.");
    if (keep_thickness) tell(1, "NOTE: Stiffeners and girders keep the former thickness (T1, T2).");
    if (group == "MATERIAL") update_plate_materials(models);
    return results_deleted;
}

/// Gives the stiffeners or girders of the models the section that the dialogue asked for.
bool put_section(std::span<const int> models, Member member) {
    Text<8> name = stored_text<80>("NAME");
    // Lets a typed "flat" find the section FLAT.
    UPCASE(name);
    std::array<int, 3> reference{};
    MemberSection section;
    int status = 0;
    SECDIM(SectionLookup::by_name, name, reference, section, status);
    if (status != 0) {
        tell_lines(2, {"Section $$$$$$$$ does not exist or has no web.", "Capacity Model was not changed"}, name);
        return false;
    }
    bool results_deleted = false;
    std::vector<std::string> misfits;
    // The order of the two calls matters: results are deleted only for a model whose section was
    // really changed.
    for (const int record : models)
        if (change_section(record, member, section, misfits) &&
            delete_outdated_results(fields.name.text<16>(record), "ALL"))
            results_deleted = true;
    if (!misfits.empty()) {
        MSGPUT("The web of section $$$$$$$$ is thicker than its plates are wide.");
        MSGPUT("All lengths have the same unit. These Capacity Models were not changed:");
        for (const std::string& line : lines_of_names(misfits)) MSGPUT(line);
        MSGFTX(name);
        MSGUSE(2);
    }
    return results_deleted;
}

// The name is looked up once before the loop, so an unknown material is reported for the first
// model only. The list must not be empty, which change() ensures.
bool put_material(std::span<const int> models) {
    const Text<8> name = stored_text<80>("NAME");
    if (fields.material.find(name) == -1) {
        BCMMAT(models.front(), name); // tells that there is none
        return false;
    }
    bool results_deleted = false;
    for (const int record : models) {
        BCMMAT(record, name);
        if (delete_outdated_results(fields.name.text<16>(record), "ALL")) results_deleted = true;
    }
    // Follows the loop, so that members beside several changed plates are updated when all the
    // plates have their new material.
    update_plate_materials(models);
    return results_deleted;
}

// Puts the columns of a list into the store with one common length, cut to the given maximum: of
// 12 names with a maximum of 10, the first 10 arrive. Blank texts leave that column out.
void give_list(const ParameterList& list, std::size_t most, TextIn names, TextIn kinds, TextIn texts) {
    const int n = static_cast<int>(std::min(list.names.size(), most));
    int count = 0;
    int status = 0;
    XSPTVC(names, list.names, n, count, status);
    XSPTVC(kinds, list.kinds, n, count, status);
    if (!texts.blank()) XSPTVC(texts, list.texts, n, count, status);
}

/// Tells the dialogue the value that a parameter has in the first model, and whether it has another one elsewhere.
void give_value(std::span<const int> models, bool moment) {
    const Text<30> group = stored_text<30>("PHEAD");
    const Text<30> name = stored_text<30>("PNAM");
    const auto value_in = [&](int record) {
        const ModelParameter parameter(record, group, name);
        return parameter.exists() ? std::optional(parameter.get()) : std::nullopt;
    };
    // If the first model lacks the parameter, a default value is told instead.
    const ParameterValue value = value_in(models.front()).value_or(ParameterValue());
    // A model without the parameter is compared as if it had the first one's value, so it never
    // causes a difference.
    const bool differs =
        std::ranges::any_of(models, [&](int record) { return value_in(record).value_or(value) != value; });
    int count = 0;
    int status = 0;
    XSPINT("DIFFER", differs ? 1 : 0, status);
    XSPTXT("CVALUE", value.word, status);
    // For a moment correction this is the number of factors. The dialogue has to read it before
    // RVECTOR, which is not put when it is 0.
    XSPINT("IVALUE", moment ? value.count : value.integer, status);
    if (!moment)
        XSPREA("RVALUE", value.real, status);
    else if (value.count > 0)
        XSPRVC("RVECTOR", value.reals, 3, count, status);
}

// Reaches the dialogue as ISTAT. A value refused inside a handler still ends as done and shows
// only in the messages.
enum ChangeStatus { done = 0, unknown_option = -1, no_model = -2 };

int change(TextIn option, TextIn selection) {
    // The enumerators must keep the order of the options, as the answer of MATALT is compared with
    // them: 1 is GHEADS, 9 is PACM.
    enum { none, GHEADS, GPNAMS, GPVALS, PPVALS, PGSCT, PSSCT, PMAT, GACM, PACM };
    constexpr std::array<Text<8>, 9> options = {"GHEADS", "GPNAMS", "GPVALS", "PPVALS", "PGSCT",
                                                "PSSCT",  "PMAT",   "GACM",   "PACM"};
    const int chosen = MATALT(option, options, static_cast<int>(options.size()));
    if (chosen <= none) {
        tell(2, {"ERROR: Unknown change option:", option});
        return unknown_option;
    }
    const std::vector<int> models = models_named(selection);
    // Past this check the list has at least one record, which front() relies on here and in the
    // handlers.
    if (models.empty()) {
        MSGPUT("The specified Capacity Model,");
        MSGAPP(1, selection);
        MSGAPP(0, ", does not exist.");
        MSGUSE(2);
        return no_model;
    }

    // Groups and parameters are listed for the type of the first model, even if the selection
    // mixes types.
    const Text<3> type = fields.type.text<3>(models.front());
    bool results_deleted = false;
    if (chosen == GHEADS)
        give_list(groups_of(type), 10, "HEADS", "HTYPS", "");
    else if (chosen == GPNAMS)
        give_list(parameters_of(type, stored_text<30>("PHEAD")), 20, "PNAMS", "PTYPS", "PTXTS");
    else if (chosen == GPVALS || chosen == GACM)
        give_value(models, chosen == GACM);
    else if (chosen == PPVALS || chosen == PACM)
        results_deleted = put_parameter(models, chosen == PACM);
    else if (chosen == PMAT)
        results_deleted = put_material(models);
    else
        results_deleted = put_section(models, chosen == PSSCT ? Member::stiffener : Member::girder);
    if (results_deleted) tell(0, {"Code Check Results deleted for", selection});
    return done;
}

} // namespace

void CHGBCM() {
    const Text<8> option = stored_text<8>("CHGOPT");
    const Text<16> selection = stored_text<16>("BCMNAM");
    int status = 0;
    XSPINT("ISTAT", change(option, selection), status);
}

} // namespace quav
