#include "capacity/transfer/generation.h"

#include "capacity/assemblies/automatic.h"
#include "capacity/transfer/combination.h"
#include "capacity/transfer/outdated.h"
#include "capacity/transfer/pressure.h"
#include "capacity/transfer/reduction.h"
#include "capacity/transfer/sectionforces.h"
#include "capacity/transfer/sections.h"
#include "capacity/transfer/unreduced.h"
#include "database/names.h"
#include "femodel/resultsfile.h"
#include "model/counts.h"
#include "model/outdatedresults.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "platform/interrupts.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <cmath>
#include <map>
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

struct Model {
    CapacityModel model;
    ModelPlace place;
    LoadPoints points;
    std::vector<Text<8>> combined_loads; ///< resultcases of those that the model had
};

Model read_model(int record, std::span<const ResultCase> resultcases) {
    Model m{CapacityModel::read(record), ModelPlace::read(record), {}, {}};
    for (const ResultCase& resultcase : resultcases)
        if (resultcase.combined && has_pair("CML", m.model.name, resultcase.name))
            m.combined_loads.push_back(resultcase.name);
    return m;
}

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
    return any(MemberSide::above) && !any(MemberSide::below);
}

/// Beams outside the scope are missing in all loads that they are part of: whole panels are crossed by all members,
/// girders by stiffeners.
void refuse_crossed_by_missing_beams(std::vector<Model>& models) {
    const auto lacking = [&](ModelType type) {
        return std::ranges::any_of(models,
                                   [&](const Model& m) { return m.model.type == type && m.points.lacks_beams; });
    };
    const bool stiffeners = lacking(ModelType::STF);
    const bool girders = lacking(ModelType::GIR);
    for (Model& m : models) {
        const bool crossed =
            is_panel(m.model.type) ? stiffeners || girders : m.model.type == ModelType::GIR && stiffeners;
        if (crossed && m.points.complete) refuse_without_beams(m.points, m.model.name);
    }
}

/// Finds where the models meet the mesh; false when the assembly can have no loads from stresses.
bool find_all_load_points(int assembly, std::vector<Model>& models, CreationNotes& notes) {
    const Mesh& mesh = current_mesh();
    if (mesh.elements().empty()) {
        tell_lines(1, {"WARNING: No Finite Elements exist.", "         Cannot create intersection points."});
        return false;
    }
    tell_heading(
        {"Transformations from FE stresses to CM loads, i.e.", "intersection points between mesh & Capacity Models"});
    const bool turned_over = are_turned_over(models);
    SectionAreas areas;
    bool touched = false;
    for (Model& m : models) {
        MSGPUT("Creating CM load points for : $$$$$$$$$$$$$$$$ (type $$$)");
        MSGFTX(m.model.name);
        MSGFTX(name_of(m.model.type));
        MSGUSE(0);
        m.points = find_load_points(mesh, m.model, m.place, turned_over, areas);
        touched = touched || m.points.touched;
    }
    refuse_crossed_by_missing_beams(models);
    if (!touched) notes.beside_mesh.push_back(fields.name.text<8>(assembly).str());
    return touched;
}

/// Whether the user described any of these members.
bool any_typed(const std::vector<Member>& members) {
    return std::ranges::any_of(members, [](const Member& m) { return m.moment[0] == 0; });
}
bool has_typed(const Assembly& assembly) {
    return any_typed(assembly.girders) ||
           std::ranges::any_of(assembly.fields, [](const GirderField& f) { return any_typed(f.stiffeners); });
}

/// Whether the user described members of an assembly though the mesh has some in their plating.
bool has_typed_in_place_of_found(const Assembly& assembly) {
    const auto middle = [](const auto& part) { return (part.start + part.end) / 2; };
    const std::vector<GirderField>& parts = assembly.fields;
    if (any_typed(assembly.girders) && has_members(true, assembly.corners, middle(parts.front()), middle(parts.back())))
        return true;
    return std::ranges::any_of(parts, [&](const GirderField& f) {
        const Corners field = {assembly.at(f.start, -1), assembly.at(f.end, -1), assembly.at(f.end, 1),
                               assembly.at(f.start, 1)};
        return any_typed(f.stiffeners) && has_members(false, field, middle(f.plates.front()), middle(f.plates.back()));
    });
}

/// Whether a pressure bends a member by more than its loads tell: the analysis does not bend it within an element, nor
/// beams that have an area alone.
bool lacks_moments_of_pressure(const Model& m, std::span<const ResultCase> resultcases) {
    if (!is_member(m.model.type) || m.place.moment[0] <= 0 || has_lateral_moments(m.model.correction)) return false;
    return std::ranges::any_of(resultcases, [&](const ResultCase& resultcase) {
        int record = -1;
        if (resultcase.selected && !resultcase.combined) FNDPAR("CML", m.model.name, resultcase.name, record);
        if (record == -1) return false;
        const ModelLoad load = ModelLoad::read_values(record);
        return !load.is_typed() && load.given[plat] && load.given[Mbend] && load.acts(plat) &&
               (!is_bent(load, m.model.moment_of_pressure()) || is_one_element_long(m.place.moment));
    });
}

/// Whether a member that was found in the mesh has a flange as wide as its plating, which the next deck is.
bool has_deck_as_flange(const Model& m) {
    if (!is_member(m.model.type) || m.place.moment[0] != member_of::shells) return false;
    const ModelSection& section = m.model.type == ModelType::GIR ? m.model.girder : m.model.stiffener;
    constexpr float nearly_half = 0.495F; // of the plating between two members belongs to each
    return section.bf > nearly_half * std::min(m.model.spacing_before, m.model.spacing_after);
}

/// Whether all values are numbers: huge results or factors come to none.
bool has_numbers(const ModelLoad& load) {
    return std::ranges::all_of(load.parts, [](const ModelLoad::Part& part) {
        return std::ranges::all_of(part.values, [](float value) { return std::isfinite(value); });
    });
}

enum class Outcome {
    added,
    superseded,
    replaced, ///< what somebody had typed or changed
    kept,
    none,
    failed,
    no_room
};

/// Makes the load of a model in a resultcase, in place of the one that it has.
/// @param combined  of a combination: tells why there is none, and what it lacks
Outcome make_load(const LoadOrigins& origins, const Model& m, const ResultCase& resultcase,
                  std::span<const ResultCase> resultcases, CombinedLoad& combined) {
    int record = -1;
    FNDPAR("CML", m.model.name, resultcase.name, record);
    const bool existed = record != -1;
    const std::array<int, 2> updates = existed ? ModelLoad::read_values(record).updates : std::array<int, 2>{};
    const bool typed = updates[0] > 0;
    if (typed && resultcase.combined) return Outcome::kept;

    std::optional<ModelLoad> load;
    if (resultcase.combined) {
        combined = CMLCBN(m.model, resultcase, resultcases);
        load = std::move(combined.sum);
    } else {
        load = CMLUNR(current_mesh(), m.model, m.place, m.points, resultcase);
    }
    if (load) CMLRED(*load, m.model.type, m.place.corners);
    if (load && !has_numbers(*load)) {
        load.reset();
        if (resultcase.combined) combined.obstacles.emplace_back("Their values are too large:");
    }
    if (load && !resultcase.combined) load->updates[0] = origins.of(m.model.record, resultcase.number);
    if (!load && typed) return Outcome::failed;
    if (load) {
        if (!store_load(m.model.name, resultcase.name, *load)) return Outcome::no_room;
    } else if (existed) {
        DEDREC(fields.load.table(), record);
    }
    if (existed) delete_outdated_results(m.model.name, resultcase.name);
    if (!load) return resultcase.combined && combined.obstacles.empty() ? Outcome::none : Outcome::failed;
    if (!existed) return Outcome::added;
    return typed || updates[1] > 0 ? Outcome::replaced : Outcome::superseded;
}

void tell_failure(TextIn model, TextIn resultcase) {
    MSGPUT("CM: $$$$$$$$$$$$$$$$, Resultcase $$$$$$$$, LOAD COULD NOT BE CREATED.");
    MSGFTX(model);
    MSGFTX(resultcase);
    MSGUSE(2);
}

void tell_count(int count, TextIn what, TextIn resultcase) {
    if (count == 0) return;
    MSGPUT(" ");
    MSGPUT(std::to_string(count) + what.str());
    MSGAPP(1, "for Resultcase");
    MSGAPP(1, resultcase);
    MSGUSE(0);
}

/// The loads of an assembly's models.
class LoadMaker {
public:
    LoadMaker(int assembly, const std::vector<Model>& models, std::span<const ResultCase> resultcases,
              CreationNotes& notes)
        : assembly_(fields.name.text<8>(assembly)), origins_(assembly), models_(models), resultcases_(resultcases),
          notes_(notes) {}

    /// Makes them in a resultcase; false when the user or a full database ends it.
    bool make(const ResultCase& resultcase) {
        const std::vector<Text<8>> older =
            resultcase.combined ? std::vector<Text<8>>() : combinations_with(resultcase.name, resultcases_);
        // Those that are made anew in this run were deleted with the loads that they contain.
        const auto had_load = [&](const Model& m) {
            return std::ranges::find(m.combined_loads, resultcase.name) != m.combined_loads.end();
        };
        int added = 0;
        int superseded = 0;
        int kept = 0;
        std::vector<CombinationResult> results;
        for (const Model& m : models_) {
            if (abort_requested()) return false;
            CombinedLoad combined;
            const Outcome outcome = make_load(origins_, m, resultcase, resultcases_, combined);
            if (outcome == Outcome::no_room) {
                tell(2, {"ERROR: The database is full. The loads end before", m.model.name, "under", resultcase.name});
                return false;
            }
            if (outcome != Outcome::kept) delete_computed_loads(m.model.name, older);
            const bool replaced = outcome == Outcome::replaced;
            const bool made = outcome == Outcome::added || outcome == Outcome::superseded || replaced;
            if (made) ++(outcome != Outcome::added || had_load(m) ? superseded : added);
            if (replaced) notes_.made_by_hand.look_at(resultcase.name.str(), m.model.name.str(), {}, true);
            if (outcome == Outcome::kept) ++kept;
            // Stiffened panels take forces along x alone. Most loads have none, and RUN names those that lack one.
            if (m.model.type == ModelType::USP) combined.untyped.clear();
            if (resultcase.combined)
                results.push_back(
                    {m.model.name.str(), made, std::move(combined.obstacles), std::move(combined.untyped)});
            else if (outcome == Outcome::failed)
                tell_failure(m.model.name, resultcase.name);
        }
        tell_count(added, " New Capacity Model Loads created", resultcase.name);
        tell_count(superseded, " Capacity Model Loads superseded", resultcase.name);
        tell_count(kept, " typed Capacity Model Loads kept", resultcase.name);
        if (resultcase.combined) notes_.add(resultcase, assembly_, results);
        return true;
    }

private:
    Text<8> assembly_;
    LoadOrigins origins_;
    const std::vector<Model>& models_;
    std::span<const ResultCase> resultcases_;
    CreationNotes& notes_;
};

void tell_no_models() {
    tell_lines(severity_refused + 1,
               {"WARNING: No Basic Capacity Models exist.", "         Cannot create CM loads.",
                "   Hint: Capacity Models are created by use", "         of CREATE ASSEMBLY-OF-CAPACITY-MODELS."});
}

} // namespace

void CMLGEN(int assembly, std::span<const int> records, std::span<const ResultCase> resultcases, CreationNotes& notes,
            int& status) {
    status = loads_not_possible;
    if (records.empty()) return tell_no_models();
    if (resultcases.empty()) {
        tell_lines(severity_refused + 1, {"WARNING: No resultcases exist.", "         Cannot create CM loads.",
                                          "   Hint: See CREATE RESULTCASE", "         or  READ VQN-DIRECT-ACCESS."});
        return;
    }
    const Text<8> name = fields.name.text<8>(assembly);
    const FileMatch match = results_file_open() ? match_with_file(assembly) : FileMatch::same;
    if (match == FileMatch::moved_corners) notes.moved_corners.push_back(name.str());
    if (match == FileMatch::other) {
        notes.of_other_file.push_back(name.str());
        status = loads_created;
        return;
    }
    std::vector<Model> models;
    for (const int record : records) models.push_back(read_model(record, resultcases));

    const auto from_stresses = [](const ResultCase& r) { return r.selected && r.is_on_file(); };
    const bool any = results_file_open() && std::ranges::any_of(resultcases, from_stresses);
    const bool has_stresses = any && find_all_load_points(assembly, models, notes);
    const std::optional<Assembly> members = has_stresses ? read_assembly(name) : std::nullopt;
    if (members && has_typed(*members))
        (has_typed_in_place_of_found(*members) ? notes.typed_members : notes.plating_alone).push_back(name.str());

    tell_heading({"Creating Capacity Model loads"});
    LoadMaker loads(assembly, models, resultcases, notes);
    for (const ResultCase& resultcase : resultcases) {
        if (!(resultcase.selected && resultcase.combined) && !(has_stresses && from_stresses(resultcase))) continue;
        if (loads.make(resultcase)) continue;
        status = load_creation_interrupted;
        return;
    }
    if (has_stresses && std::ranges::any_of(models, has_deck_as_flange)) notes.on_next_deck.push_back(name.str());
    const auto coarse = std::ranges::find_if(
        models, [&](const Model& m) { return has_stresses && lacks_moments_of_pressure(m, resultcases); });
    if (coarse != models.end()) {
        if (notes.too_coarse.empty())
            notes.coarse_members = name.str() + (coarse->model.type == ModelType::GIR ? "G*" : "S*");
        notes.too_coarse.push_back(name.str());
    }
    if (has_stresses && fields.loads_made.integer(assembly) == 0) fields.loads_made.put(assembly, 1);
    status = loads_created;
}

void create_loads() {
    std::vector<int> assemblies;
    if (stored_text<16>("METHOD") == "SINGLE") {
        const Text<8> name = stored_text<8>("CMANAM");
        assemblies = {fields.name.find(name)};
        if (assemblies.front() == -1) {
            MSGPUT("No such CMA : $$$$$$$$ ");
            MSGFTX(name);
            MSGUSE(severity_refused + 1);
            return;
        }
    } else {
        assemblies = fields.name.records();
        if (assemblies.empty()) return tell_no_models();
    }
    const bool followed = follow_results_file();
    const std::vector<ResultCase> resultcases = all_resultcases();
    if (!resultcases.empty() && std::ranges::none_of(resultcases, &ResultCase::selected))
        return tell(severity_refused + 1, "WARNING: No resultcase is selected, use SELECT RESULTCASE.");
    const auto combined = [](const ResultCase& r) { return r.selected && r.combined; };
    if (!results_file_open() && std::ranges::none_of(resultcases, combined)) return NOVQN();
    CreationNotes notes;
    if (!followed)
        notes.about_file = {"The results file cannot be read. Combinations are made of",
                            "the loads from stresses that there are: the old ones."};
    warn(take_over_unknown());

    std::map<std::string, std::vector<int>> models;
    for (const int record : fields.parent.records()) models[fields.parent.text<8>(record).str()].push_back(record);
    forget_results();
    for (const int assembly : assemblies) {
        const std::string name = fields.name.text<8>(assembly).str();
        if (fields.location.text<16>(assembly) == "UNLOCATED") {
            notes.unlocated.push_back(name);
            continue;
        }
        int status = 0;
        CMLGEN(assembly, models[name], resultcases, notes, status);
        forget_sections();
        if (status == load_creation_interrupted) break;
    }
    forget_results();
    notes.tell(resultcases);
}

} // namespace quav
