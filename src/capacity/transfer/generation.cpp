/*
 * Makes the loads of capacity models from stresses in the results file and from sums of other
 * loads, and stores them in place of the former ones. create_loads picks the assemblies and
 * resultcases and hands each located assembly to CMLGEN, which finds where its models meet the
 * mesh and lets a LoadMaker go through the resultcases. Mesh points are found before any load is
 * made, as all resultcases of the assembly share them. Remarks gather in one CreationNotes object
 * and are printed at the end, also after an interruption.
 */
#include "capacity/transfer/generation.h"

#include "capacity/transfer/combination.h"
#include "capacity/transfer/outdated.h"
#include "capacity/transfer/reduction.h"
#include "capacity/transfer/sectionforces.h"
#include "capacity/transfer/unreduced.h"
#include "database/names.h"
#include "femodel/resultsfile.h"
#include "model/notes.h"
#include "model/outdatedresults.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "platform/interrupts.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <string>
#include <utility>

namespace quav {
namespace {

struct {
    NamedField name{"CMA.NAME"};
    NamedField location{"CMA.LOC"};
    NamedField loads_made{"CMA.LOAD"};
    NamedField parent{"BCM.CMA"};
    NamedField load{"CML.REF"};
} fields;

// A model with what is needed to load it. The points start empty and are filled by
// find_all_load_points, which is skipped when no stresses are wanted.
struct Model {
    CapacityModel model;
    ModelPlace place;
    LoadPoints points;
};

/// What there is to tell of the loads of many assemblies: once, when all are made.
struct CreationNotes {
    std::vector<std::string> unlocated;   ///< assemblies whose loads are typed
    std::vector<std::string> beside_mesh; ///< assemblies that get no loads from stresses
    std::vector<std::string> of_other_file;
    NamedModels without_beams;
    ModelsByTopic replaced;                         ///< typed loads that others replaced, by resultcase
    std::map<std::string, ModelsByTopic> obstacles; ///< to sums, by combination
    // Counts one for each model and combination that failed, however many obstacles there were.
    int failed_sums = 0;

    void tell() const {
        for (const std::string& line : lines_of_names(unlocated, "UNLOCATED, their loads are typed", 1))
            quav::tell(0, line);
        warn(note_about("Loads made by hand were replaced by computed ones:", replaced.lines(),
                        {"Give them again, and deselect their resultcases before the next CREATE LOAD."}));
        warn(note_about("No elements of the current scope lie at the edges of these assemblies:",
                        lines_of_names(beside_mesh), {"They get no loads from stresses."}),
             2);
        warn(note_about(
                 "Beams of these Capacity Models are missing at their edges:", lines_of_names(without_beams.names()),
                 {"They get no new loads from stresses. Are the beams in the current scope?"}),
             2);
        warn(note_of_other_assemblies(of_other_file), 2);
        std::vector<std::string> reasons;
        for (const auto& [obstacle, models] : obstacles) {
            // The bound is checked before a reason is added, so a reason is never cut off from its
            // names.
            if (reasons.size() >= 3 * most_lines_of_names) {
                reasons.emplace_back("...");
                break;
            }
            reasons.push_back(obstacle);
            std::ranges::move(models.lines(1), std::back_inserter(reasons));
        }
        const std::string loads = failed_sums == 1 ? " combined load" : " combined loads";
        warn(note_about(std::to_string(failed_sums) + loads + " COULD NOT BE CREATED.", reasons), 2);
    }
};

// Prints the lines after a blank one and underlines them to the length of the longest: "Creating
// Capacity Model loads" gets 29 signs.
void tell_heading(std::initializer_list<TextIn> lines) {
    MSGPUT(" ");
    std::size_t longest = 0;
    for (const TextIn line : lines) {
        MSGPUT(line);
        longest = std::max(longest, line.str().size());
    }
    MSGPUT(std::string(longest, '='));
    MSGUSE(0);
}

/// Whether the members of an assembly stand on the side to which its models' z points, and none on the other one.
bool are_turned_over(std::span<const Model> models) {
    const auto any = [&](MemberSide side) {
        return std::ranges::any_of(models, [&](const Model& m) { return side_of_member(m.place) == side; });
    };
    // Members whose side is unknown count for neither, so an assembly with no other members is not
    // turned over.
    return any(MemberSide::above) && !any(MemberSide::below);
}

/// Beams outside the scope are missing in all loads that they are part of: whole panels are crossed by all members,
/// girders by stiffeners.
void refuse_without_beams(std::vector<Model>& models, NamedModels& refused) {
    const auto lacking = [&](ModelType type) {
        return std::ranges::any_of(models,
                                   [&](const Model& m) { return m.model.type == type && m.points.lacks_beams; });
    };
    // Both answers come from the search itself, before the loop below sets the same flag on
    // further models.
    const bool stiffeners = lacking(ModelType::STF);
    const bool girders = lacking(ModelType::GIR);
    for (Model& m : models) {
        const bool crossed =
            is_panel(m.model.type) ? stiffeners || girders : m.model.type == ModelType::GIR && stiffeners;
        // A model that is incomplete for another reason keeps its flag as it is, so that its
        // failure is still told by itself and not put down to missing beams.
        if (crossed && m.points.complete) {
            m.points.lacks_beams = true;
            m.points.complete = false;
        }
        // Models that lack nothing are shown as well, with false, for the comparison within their
        // assembly.
        refused.look_at(m.model.name.str(), m.model.assembly.str(), m.points.lacks_beams);
    }
}

/// Finds where the models meet the mesh; false when the assembly can have no loads from stresses.
bool find_all_load_points(int assembly, std::vector<Model>& models, CreationNotes& notes) {
    const Mesh& mesh = current_mesh();
    // Without elements the assembly is not noted as lying beside the mesh, since there is no mesh
    // to lie beside.
    if (mesh.elements().empty()) {
        tell_lines(1, {"WARNING: No Finite Elements exist.", "         Cannot create intersection points."});
        return false;
    }
    tell_heading(
        {"Transformations from FE stresses to CM loads, i.e.", "intersection points between mesh & Capacity Models"});
    // Needs all models at once: the members decide the side, and the panels then take their
    // pressure with that sign.
    const bool turned_over = are_turned_over(models);
    // Shared by all models of the assembly, so that the area of a beam section is looked up once
    // and not at each edge that it crosses.
    SectionAreas areas;
    bool touched = false;
    for (Model& m : models) {
        MSGPUT("Creating CM load points for : $$$$$$$$$$$$$$$$ (type $$$)");
        MSGFTX(m.model.name);
        MSGFTX(name_of(m.model.type));
        MSGUSE(0);
        m.points = find_load_points(mesh, m.model, m.place, turned_over, areas);
        // One model that meets an element is enough for the assembly to go on; the others then
        // fail one by one.
        touched = touched || m.points.touched;
    }
    // Has to wait until all models are searched, as beams missing in one model make others
    // incomplete.
    refuse_without_beams(models, notes.without_beams);
    if (!touched) notes.beside_mesh.push_back(fields.name.text<8>(assembly).str());
    return touched;
}

/// Whether all values are numbers: huge results or factors come to none.
bool has_numbers(const ModelLoad& load) {
    return std::ranges::all_of(load.parts, [](const ModelLoad::Part& part) {
        return std::ranges::all_of(part.values, [](float value) { return std::isfinite(value); });
    });
}

void tell_failure(TextIn model, TextIn resultcase) {
    MSGPUT("CM: $$$$$$$$$$$$$$$$, Resultcase $$$$$$$$, LOAD COULD NOT BE CREATED.");
    MSGFTX(model);
    MSGFTX(resultcase);
    MSGUSE(2);
}

// Prints nothing for a count of zero, so a resultcase shows only what happened in it.
void tell_count(int count, TextIn what, TextIn resultcase) {
    if (count == 0) return;
    MSGPUT(" ");
    MSGPUT(std::to_string(count) + what.str());
    MSGAPP(1, "for Resultcase");
    MSGAPP(1, resultcase);
    MSGUSE(0);
}

/// Makes the loads of an assembly's models.
class LoadMaker {
public:
    // Keeps references to the models and the notes, and pointers to single models while it sums.
    // The caller must keep them alive and must not add models meanwhile.
    LoadMaker(int assembly, const std::vector<Model>& models, std::span<const ResultCase> resultcases,
              CreationNotes& notes)
        : field_(field_of(assembly)), models_(models), resultcases_(resultcases), notes_(notes) {}

    /// Makes them in a resultcase; false when the user or a full database ends it.
    bool make(const ResultCase& resultcase) {
        // Tells which stresses a load came from. Sums have none and get 0.
        const int origin = resultcase.combined ? 0 : origin_of_stresses(field_, resultcase.number);
        counts_ = {};
        sums_.clear();
        for (const Model& m : models_) {
            // Asked between two models, so a load is either finished or not begun, and the
            // finished ones stay.
            if (abort_requested()) return false;
            if (!make(m, resultcase, origin)) {
                tell(2, {"ERROR: The database is full. The loads end before", m.model.name, "under", resultcase.name});
                // Leaves before the counts and obstacles of this resultcase are told.
                return false;
            }
        }
        tell_count(counts_.added, " New Capacity Model Loads created", resultcase.name);
        tell_count(counts_.superseded, " Capacity Model Loads superseded", resultcase.name);
        tell_count(counts_.kept, " Capacity Model Loads kept as they were", resultcase.name);
        tell_count(counts_.deleted, " outdated Capacity Model Loads deleted", resultcase.name);
        note_obstacles(resultcase);
        return true;
    }

private:
    /// Makes the load of a model in place of the one that it has. False: there is no room for it.
    /// @param origin  of loads from stresses
    bool make(const Model& m, const ResultCase& resultcase, int origin) {
        int record = -1;
        FNDPAR("CML", m.model.name, resultcase.name, record);
        const bool existed = record != -1;
        // Read before the new load is stored, since afterwards nobody could tell whether it was
        // made by hand.
        const ModelLoad former = existed ? ModelLoad::read_values(record) : ModelLoad();
        // A typed load takes precedence over a sum but not over stresses: under a resultcase from
        // the file it is replaced, and noted as such.
        if (resultcase.combined && former.is_typed()) {
            ++counts_.kept;
            return true;
        }
        const std::optional<ModelLoad> load = new_load(m, resultcase, origin);
        if (load) {
            if (!store_load(m.model.name, resultcase.name, *load)) return false;
            ++(existed ? counts_.superseded : counts_.added);
            if (former.is_by_hand()) notes_.replaced.look_at(resultcase.name.str(), m.model.name.str(), {}, true);
        } else {
            // The other failures are told elsewhere: obstacles to sums by combination, and missing
            // beams in a note for all assemblies.
            if (!resultcase.combined && !m.points.lacks_beams) tell_failure(m.model.name, resultcase.name);
            if (!existed) return true;
            // With no new load, the former one stays if it was made by hand or comes from the same
            // stresses. A computed sum, or a load from stresses of another origin, no longer
            // matches anything and is deleted.
            if (former.is_by_hand() || (!resultcase.combined && former.origin == origin)) {
                ++counts_.kept;
                return true;
            }
            DEDREC(fields.load.table(), record);
            ++counts_.deleted;
        }
        // Reached only when the former load was replaced or deleted; results that were found with
        // it are then outdated. Where it was kept, the method has returned before this.
        if (existed) delete_outdated_results(m.model.name, resultcase.name);
        return true;
    }

    /// None when it cannot be made.
    std::optional<ModelLoad> new_load(const Model& m, const ResultCase& resultcase, int origin) {
        CombinedLoad sum;
        std::optional<ModelLoad> load;
        if (resultcase.combined) {
            // Gives the sum together with what stands against it. Only the sum is moved out, so
            // the obstacles remain for the list below.
            sum = CMLCBN(m.model, resultcase, resultcases_);
            load = std::move(sum.sum);
        } else {
            load = CMLUNR(current_mesh(), m.model, m.place, m.points, resultcase);
            if (load) load->origin = origin;
        }
        // Comes before the check of the numbers, which therefore covers the values as they will be
        // stored.
        if (load) CMLRED(*load, m.model.type, m.place.corners);
        if (load && !has_numbers(*load)) {
            // Turns the load into a failure, so that no infinite value reaches the database. For a
            // sum the obstacle is noted; for stresses the caller prints the failure.
            load.reset();
            sum.obstacles.emplace_back("Their values are too large:");
        }
        // Models with neither a load nor an obstacle are left out, so that they do not count as
        // models that succeeded.
        if (resultcase.combined && (load || !sum.obstacles.empty()))
            sums_.emplace_back(&m.model, std::move(sum.obstacles));
        return load;
    }

    // Runs once all models of the assembly have been tried in the combination. The obstacles are
    // united first, then each is held against every model in the list, so that those without it
    // are known too.
    void note_obstacles(const ResultCase& combination) {
        std::set<std::string> all;
        for (const auto& [model, obstacles] : sums_) {
            all.insert(obstacles.begin(), obstacles.end());
            if (!obstacles.empty()) ++notes_.failed_sums;
        }
        for (const std::string& obstacle : all)
            for (const auto& [model, obstacles] : sums_)
                notes_.obstacles[obstacle].look_at(combination.name.str(), model->name.str(), model->assembly.str(),
                                                   std::ranges::count(obstacles, obstacle) > 0);
    }

    struct {
        int added = 0, superseded = 0, kept = 0, deleted = 0;
    } counts_;
    /// The models that have loads in a combination, with what stands against their sums.
    std::vector<std::pair<const CapacityModel*, std::vector<std::string>>> sums_;
    FieldPlace field_;
    const std::vector<Model>& models_;
    std::span<const ResultCase> resultcases_;
    CreationNotes& notes_;
};

void tell_no_models() {
    tell_lines(2, {"WARNING: No Basic Capacity Models exist.", "         Cannot create CM loads.",
                   "   Hint: Capacity Models are created by use", "         of CREATE ASSEMBLY-OF-CAPACITY-MODELS."});
}

// What CMLGEN reports to create_loads, where only an interruption ends the run; after the other
// two the next assembly follows.
enum LoadCreationStatus {
    loads_created = 0,
    loads_not_possible = -1,
    load_creation_interrupted = 1 ///< by Ctrl-C or a full database; what was finished stays
};

/// Makes the loads of an assembly's models in all selected resultcases.
/// @param records  of the models
void CMLGEN(int assembly, std::span<const int> records, std::span<const ResultCase> resultcases, CreationNotes& notes,
            int& status) {
    // Holds for the early returns below, where there is nothing to load or nothing to load it
    // with.
    status = loads_not_possible;
    if (records.empty()) return tell_no_models();
    if (resultcases.empty()) {
        tell_lines(2, {"WARNING: No resultcases exist.", "         Cannot create CM loads.",
                       "   Hint: See CREATE RESULTCASE", "         or  READ VQN-DIRECT-ACCESS."});
        return;
    }
    // An assembly of another file gets no loads but counts as done, so that those after it still
    // have their turn.
    status = loads_created;
    if (is_of_other_file(assembly)) {
        notes.of_other_file.push_back(fields.name.text<8>(assembly).str());
        return;
    }
    std::vector<Model> models;
    for (const int record : records) models.push_back({CapacityModel::read(record), ModelPlace::read(record), {}});

    const auto from_stresses = [](const ResultCase& r) { return r.selected && r.is_on_file(); };
    // The search of the mesh is spared when no selected resultcase takes its stresses from the
    // file, or when no file is open.
    const bool any = results_file_open() && std::ranges::any_of(resultcases, from_stresses);
    const bool has_stresses = any && find_all_load_points(assembly, models, notes);

    tell_heading({"Creating Capacity Model loads"});
    LoadMaker loads(assembly, models, resultcases, notes);
    for (const ResultCase& resultcase : resultcases) {
        // Selected combinations are always tried. Resultcases on the file are tried only when the
        // assembly touches the mesh; otherwise their former loads stay untouched.
        if (!(resultcase.selected && resultcase.combined) && !(has_stresses && from_stresses(resultcase))) continue;
        if (loads.make(resultcase)) continue;
        status = load_creation_interrupted;
        return;
    }
    // Marks the assembly only after a full run with stresses. Sums alone do not set it, an
    // interrupted run has returned before, and a value other than 0 is left as it is.
    if (has_stresses && fields.loads_made.integer(assembly) == 0) fields.loads_made.put(assembly, 1);
}

} // namespace

void create_loads() {
    std::vector<int> assemblies;
    // A single assembly is looked up by name, and a name that is not found ends the command before
    // anything is changed.
    if (stored_text<16>("METHOD") == "SINGLE") {
        const Text<8> name = stored_text<8>("CMANAM");
        assemblies = {fields.name.find(name)};
        if (assemblies.front() == -1) {
            MSGPUT("No such CMA : $$$$$$$$ ");
            MSGFTX(name);
            MSGUSE(2);
            return;
        }
    } else {
        assemblies = fields.name.records();
        if (assemblies.empty()) return tell_no_models();
    }
    follow_results_file();
    const std::vector<ResultCase> resultcases = all_resultcases();
    // An empty list passes here, because CMLGEN has its own message for it.
    if (!resultcases.empty() && std::ranges::none_of(resultcases, &ResultCase::selected))
        return tell(2, "WARNING: No resultcase is selected, use SELECT RESULTCASE.");
    if (!results_file_open()) {
        // Without the file only sums can be made, so at least one selected combination is needed
        // to go on.
        if (std::ranges::none_of(resultcases, [](const ResultCase& r) { return r.selected && r.combined; }))
            return NOVQN();
        if (std::ranges::any_of(resultcases, [](const ResultCase& r) { return r.selected && r.is_on_file(); }))
            tell(2, "WARNING: The results file is not available. Only combinations are made.");
    }

    CreationNotes notes;
    std::map<std::string, std::vector<int>> models;
    // Groups the models by the name of their assembly in one pass, instead of going through all
    // records again for each assembly.
    for (const int record : fields.parent.records()) models[fields.parent.text<8>(record).str()].push_back(record);
    forget_results();
    for (const int assembly : assemblies) {
        const std::string name = fields.name.text<8>(assembly).str();
        if (fields.location.text<16>(assembly) == "UNLOCATED") {
            // Loads of such an assembly are typed, so it is only noted and nothing of it is
            // computed.
            notes.unlocated.push_back(name);
            continue;
        }
        int status = 0;
        // A name without models yields an empty list here, which CMLGEN answers with a warning.
        CMLGEN(assembly, models[name], resultcases, notes, status);
        forget_sections();
        // Leaves the loop but not the function, so that the notes gathered so far are still told.
        if (status == load_creation_interrupted) break;
    }
    forget_results();
    notes.tell();
}

} // namespace quav
