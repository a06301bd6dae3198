#include "capacity/loads/loads.h"

#include "capacity/assemblies/creators.h"
#include "capacity/assemblies/selection.h"
#include "capacity/transfer/generation.h"
#include "model/modelload.h"
#include "model/outdatedresults.h"
#include "model/resultcases.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <array>
#include <optional>
#include <utility>
#include <vector>

namespace quav {
namespace {

struct {
    NamedField model_name{"BCM.NAME"};
    NamedField model_type{"BCM.TYP"};
    NamedField assembly{"BCM.CMA"};
} fields;

enum LoadStatus {
    load_stored = 0,
    load_exists = -1,
    load_missing = -3,
    load_not_created = -4,
    load_of_other_kind = -5,
    load_without_room = -6
};

/// Stores a load that the user gave.
LoadStatus store_typed(TextIn model, TextIn resultcase, ModelLoad& load) {
    for (std::size_t c = load_stress_count; c < load_component_count; ++c) {
        load.given[c] = false;
        for (std::size_t p = 0; p < load.parts.size(); ++p)
            if (has_part(load.kind, p) && load.parts[p].values[c] != 0) load.given[c] = true;
    }
    // The moments of a sum may come to 0.
    for (const Unplaced& one : load.kept_apart.value_or(std::vector<Unplaced>())) {
        if (one.is_moment()) load.given[Mbend] = true;
        for (const Unplaced::Part& part : one.parts)
            for (std::size_t i = 0; i < member_moments.size(); ++i)
                if (part.given[i] != 0) load.given[member_moments[i]] = true;
    }
    if (load.is_typed()) spread_over_edges(load);
    return store_load(model, resultcase, load) ? load_stored : load_without_room;
}

/// What the user gave for the components of a load: a new value is `factor` * old + `term`.
struct Edited {
    struct Step {
        float factor = 1, term = 0;
        bool operator==(const Step&) const = default;
    };
    using Steps = std::array<Step, 3>; ///< static, real and imaginary part

    int kind = 0;
    std::array<std::optional<Steps>, load_component_count> steps{}; ///< none for a component that he was not asked for

    Step step(LoadComponent component, std::size_t part) const {
        return steps[component] ? (*steps[component])[part] : Step();
    }
    bool changes(LoadComponent component) const { return steps[component] && *steps[component] != Steps(); }
};
constexpr const char* value_keys[] = {"CMLSVA", "CMLRVA", "CMLIVA"};
constexpr const char* factor_keys[] = {"CMLSFA", "CMLRFA", "CMLIFA"};

/// What a sum keeps apart changes with its pressure and its Mbend. What the user adds to them has no place, either.
void change_apart(const Edited& edited, const ModelLoad& former, ModelLoad& load) {
    if (!former.kept_apart || (!edited.changes(plat) && !edited.changes(Mbend))) return;
    const bool bent = !former.given[Mbend] || std::ranges::any_of(former.unplaced(), &Unplaced::is_pressure);
    bool replaced = true; // the user gave one Mbend for all
    Unplaced added;
    load.kept_apart = former.unplaced();
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        if (!has_part(load.kind, p)) continue;
        const auto [pressure_factor, pressure_term] = edited.step(plat, p);
        const auto [factor, term] = edited.step(Mbend, p);
        replaced = replaced && factor == 0;
        float placed = former.parts[p].values[Mbend];
        for (Unplaced& one : *load.kept_apart) {
            Unplaced::Part& part = one.parts[p];
            placed -= part.moment;
            part.moment *= factor;
            if (bent) part.pressure *= pressure_factor;
        }
        added.parts[p].moment = factor == 0 ? term : (factor - 1) * placed + term;
        if (bent) added.parts[p].pressure = pressure_term;
    }
    if (replaced)
        load.kept_apart->clear();
    else if (added != Unplaced())
        load.kept_apart->push_back(added);
}

/// Puts what the user gave into a load of a model.
void take_values(const Edited& edited, TextIn type, ModelLoad& load) {
    const std::vector<LoadComponent> own = typed_components(type);
    const auto asked_for = [&](LoadComponent c) { return std::ranges::find(own, c) != own.end(); };
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        LoadValues& values = load.parts[p].values;
        const auto change = [&](LoadComponent c, LoadComponent as) {
            const auto [factor, term] = edited.step(as, p);
            values[c] = factor * values[c] + term;
        };
        for (const LoadComponentRow& row : load_components) change(row.component, row.component);
        // The components are those of the first model of a selection: this one may have another side that the user was
        // not asked for. It changes as the side that he gave.
        if (asked_for(fx2) && !edited.steps[fx2]) change(fx2, fx1);
        if (asked_for(fy2) && !edited.steps[fy2]) change(fy2, fy1);
        // Models with one value for both sides keep it twice, but for whole panels along y.
        if (edited.steps[fx1] && !asked_for(fx2)) values[fx2] = values[fx1];
        if (edited.steps[fy1] && type == "GIR") values[fy2] = values[fy1];
    }
}

/// The x of a whole panel of girders alone runs along them: what was typed for models whose y does belongs there.
Edited along_girders(Edited edited) {
    if (edited.steps[fx1] && edited.steps[fy1]) std::swap(edited.steps[fx1], edited.steps[fy1]);
    return edited;
}

bool runs_along_girders(int model) {
    if (type_of_model(model) != ModelType::USP) return false;
    return fields.model_name.find(BCMNMG(fields.assembly.text<8>(model), 'G', 1)) != -1;
}

LoadStatus create_load(TextIn model, TextIn type, TextIn resultcase, const Edited& edited) {
    int record = -1;
    int status = 0;
    FNDPAR("CML", model, resultcase, record);
    if (record != -1) return load_exists;
    int kind = 0;
    Text<72> text;
    Text<8> limit_state;
    int basic_cases = 0;
    MANRES("READ", resultcase, text, kind, limit_state, basic_cases, status);
    if (status != 0) return load_not_created;
    if (kind != edited.kind) return load_of_other_kind;
    ModelLoad load;
    load.kind = kind;
    load.changes = 1;
    take_values(edited, type, load);
    return store_typed(model, resultcase, load);
}

LoadStatus change_load(TextIn model, TextIn type, TextIn resultcase, const Edited& edited) {
    int record = -1;
    FNDPAR("CML", model, resultcase, record);
    if (record == -1) return load_missing;
    ModelLoad load = ModelLoad::read(record);
    if (load.kind != edited.kind) return load_of_other_kind;
    if (delete_outdated_results(model, resultcase)) tell(0, "Results deleted for this CM and resultcase");
    // The largest moment of a load from stresses follows the others, until the user gives another one.
    const bool follows = !load.is_typed() && load.given[Mbend] &&
                         std::ranges::none_of(load.unplaced(), &Unplaced::is_moment) && !edited.changes(Mbend);
    const ModelLoad former = load;
    take_values(edited, type, load);
    change_apart(edited, former, load);
    if (follows) select_largest_moment(load);
    ++load.changes;
    return store_typed(model, resultcase, load);
}

/// Marks the components that other models of a selection have otherwise than a load of the first one.
void mark_differences(const ModelLoad& first, TextIn other, TextIn resultcase, std::span<const LoadComponent> own,
                      std::span<int> differs) {
    int record = -1;
    FNDPAR("CML", other, resultcase, record);
    if (record == -1) return;
    const ModelLoad load = ModelLoad::read_values(record);
    const auto differ = [&](std::size_t c) {
        const auto value = [&](const ModelLoad::Part& part) { return part.values[c]; };
        return !std::ranges::equal(load.parts, first.parts, {}, value, value);
    };
    for (std::size_t i = 0; i < own.size(); ++i) {
        const bool has_other_side = own[i] == fx1 || own[i] == fy1; // which may change with it
        if (differ(own[i]) || (has_other_side && differ(own[i] + 1))) differs[i] = 1;
    }
}

/// Gives the dialogue the components of a load, or of a new one of zeros.
void read_for_dialogue() {
    const Text<16> resultcase = stored_text<16>("RESNAM");
    const std::vector<int> models = models_named(stored_text<16>("BCMNAM"));
    if (models.empty()) return tell(2, "BCM does not exist");
    int status = 0;
    ModelLoad load;
    const bool is_new = stored_text<16>("RMODE") == "CREATE";
    if (is_new) {
        Text<72> text;
        Text<8> limit_state;
        int basic_cases = 0;
        MANRES("READ", resultcase, text, load.kind, limit_state, basic_cases, status);
        if (status != 0) return tell(2, "Resultcase does not exist");
    } else {
        int record = -1;
        FNDPAR("CML", fields.model_name.text<16>(models.front()), resultcase, record);
        if (record == -1) return tell(2, "CM load does not exist");
        load = ModelLoad::read(record);
    }

    const std::vector<LoadComponent> own = typed_components(fields.model_type.text<3>(models.front()));
    const int n = static_cast<int>(own.size());
    std::vector<Text<8>> own_names;
    for (const LoadComponent c : own) own_names.emplace_back(load_components[c].name);
    std::vector<int> differs(own.size());
    if (!is_new)
        for (const int model : models)
            mark_differences(load, fields.model_name.text<16>(model), resultcase, own, differs);
    int count = 0;
    TBRSET();
    XSPINT("CMLCPX", load.kind, status);
    XSPIVC("CMLDIF", differs, n, count, status);
    XSPTVC("CMLCMP", own_names, n, count, status);
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        std::vector<float> values;
        for (const LoadComponent c : own) values.push_back(load.parts[p].values[c]);
        XSPRVC(value_keys[p], values, n, count, status);
    }
}

/// What the dialogue left in the parameter store.
Edited edited_in_dialogue() {
    int status = 0;
    int n = 0;
    Edited edited;
    edited.kind = stored_integer("CMLCPX");
    std::vector<Text<8>> names(load_component_count);
    XSGTVC("CMLCMP", names, load_component_count, n, status);
    names.resize(static_cast<std::size_t>(n));
    const auto fetched = [&](TextIn key) {
        std::vector<float> values(names.size());
        int count = 0;
        if (!values.empty()) XSGRVC(key, values, n, count, status);
        return values;
    };
    for (std::size_t p = 0; p < std::size(value_keys); ++p) {
        const std::vector<float> terms = fetched(value_keys[p]);
        const std::vector<float> factors = fetched(factor_keys[p]); // without them the terms are the new values
        for (std::size_t i = 0; i < names.size(); ++i) {
            const auto row = std::ranges::find_if(
                load_components, [&](const LoadComponentRow& r) { return r.typed && names[i] == r.name; });
            if (row == std::end(load_components)) continue;
            std::optional<Edited::Steps>& steps = edited.steps[row->component];
            if (!steps) steps.emplace();
            (*steps)[p] = {factors[i], terms[i]};
        }
    }
    return edited;
}

/// What became of the loads of several models.
struct Outcome {
    int stored = 0;
    Text<16> last_stored;
    int failures = 0;
    LoadStatus status = load_stored; ///< of the last failure
    Text<16> last_failure;

    void add(const Text<16>& model, LoadStatus found) {
        if (found == load_stored) {
            ++stored;
            last_stored = model;
        } else {
            ++failures;
            status = found;
            last_failure = model;
        }
    }
    void tell() const {
        if (stored > 0) {
            put_count("CM load values stored for", stored, last_stored);
            MSGUSE(0);
        }
        if (status == load_without_room)
            return quav::tell(
                2, {"ERROR: The database is full. No load was stored for", last_failure, "and what follows it."});
        if (failures == 0 && stored > 0) return;
        if (stored == 0)
            MSGPUT("CM load values could not be stored");
        else
            put_count("CM load values could not be stored for", failures, last_failure);
        MSGPUT("Error flag : $$$$$");
        MSGFIN(status);
        if (status == load_exists) MSGPUT("There is a load already. CHANGE LOAD-ON-CAPACITY-MODEL alters it.");
        if (status == load_missing) MSGPUT("There is no load yet. CREATE LOAD-ON-CAPACITY-MODEL makes one.");
        MSGUSE(2);
    }

private:
    /// Begins a message: "CM load values stored for 3 Basic Capacity Models"; the name in place of a single one.
    static void put_count(TextIn text, int count, TextIn last) {
        MSGPUT(text);
        if (count == 1) return MSGAPP(1, last);
        MSGAIN(1, count);
        MSGAPP(1, "Basic Capacity Models");
    }
};

/// Stores what the user gave in the dialogue as the load of each model.
void write_from_dialogue() {
    const bool is_new = stored_text<16>("WMODE") == "CREATE";
    const Text<16> resultcase = stored_text<16>("RESNAM");
    const Edited edited = edited_in_dialogue();
    const Edited turned = along_girders(edited);
    Outcome outcome;
    for (const int model : models_named(stored_text<16>("BCMNAM"))) {
        const Text<16> name = fields.model_name.text<16>(model);
        const Text<3> type = fields.model_type.text<3>(model);
        const Edited& given = runs_along_girders(model) ? turned : edited;
        const LoadStatus status =
            is_new ? create_load(name, type, resultcase, given) : change_load(name, type, resultcase, given);
        outcome.add(name, status);
        if (status == load_without_room) break;
    }
    outcome.tell();
}

} // namespace

void CRECML(TextIn action) {
    if (action == "CREATE")
        create_loads();
    else if (action == "READ")
        read_for_dialogue();
    else if (action == "WRITE")
        write_from_dialogue();
    else
        MSGSYS("CRECML");
}

} // namespace quav
