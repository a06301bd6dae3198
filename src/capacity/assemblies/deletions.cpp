/*
 * Deletes capacity model assemblies with their models, loads and results, or code-check results
 * alone. UTDELE reads the user's choice from stored parameters and passes it to DELCMA or DELCCR.
 * DELCMA works in phases that must run in order: the first resets the count kept in the shared
 * state, the second deletes one assembly and may be repeated, and the third removes sections that
 * the remaining assemblies do not refer to and reports the count.
 */
#include "capacity/assemblies/deletions.h"

#include "capacity/transfer/sections.h"
#include "database/names.h"
#include "database/records.h"
#include "model/assemblylists.h"
#include "model/designcodes.h"
#include "model/modelload.h"
#include "model/notes.h"
#include "model/outdatedresults.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/text/helpers.h"

#include <string>
#include <unordered_set>

namespace quav {
namespace {

// The field handles are shared by the routines below; the count carries over from one call of
// DELCMA to the next.
struct {
    NamedField assembly{"CMA.NAME"};
    NamedField model{"BCM.NAME"};
    NamedField parent{"BCM.CMA"};
    NamedField load_owner{"CML.BCM"};
    NamedField load_key{"CML.REF"};
    NamedField resultcase{"RES.NAME"};
    NamedField basic_cases{"RES.CNB"};

    int deleted_assemblies = 0; ///< since phase 1 of DELCMA
} state;

/// Whether a load of a model was taken at points of the mesh: it was not typed, and is no sum.
bool is_from_stresses(TextIn model, int load) {
    Text<8> resultcase;
    CONCBR(2, model, resultcase, state.load_key.text<24>(load));
    const int found = state.resultcase.find(resultcase);
    return found != -1 && state.basic_cases.integer(found) <= 0 && !ModelLoad::read_values(load).is_typed();
}

// The name is read first because results and loads are found by it, and the model's own record
// goes last.
void delete_model(int record) {
    const Text<16> model = state.model.text<16>(record);
    if (delete_outdated_results(model, "ALL")) tell_lines(0, {"Deleted CM results for : $$$$$$$$$$$$$$$$"}, model);
    bool loads = false;
    bool load_points = false;
    // Each deletion takes away the load just found, so searching again from the start reaches the
    // next one until none is left.
    for (int load = state.load_owner.find(model); load != -1; load = state.load_owner.find(model)) {
        loads = true;
        // Must come before the deletion, since it reads the load's key and values. Once one load
        // qualifies, the others are not examined.
        load_points = load_points || is_from_stresses(model, load);
        DEDREC(state.load_owner.table(), load);
    }
    if (loads) tell_lines(0, {"Deleted CM loads for   : $$$$$$$$$$$$$$$$"}, model);
    if (load_points) tell_lines(0, {"Deleted load points for: $$$$$$$$$$$$$$$$"}, model);
    DEDREC(state.model.table(), record);
    tell_lines(0, {"Deleted Capacity Model : $$$$$$$$$$$$$$$$"}, model);
}

/// Deletes the sections across the members of deleted assemblies: those that no assembly has any more.
void delete_unused_sections() {
    // Gathers the references of girders and stiffeners in the assemblies still stored, so it must
    // run after the assembly records are gone. A section shared with a remaining assembly is
    // thereby kept.
    static AssemblyFields fields;
    std::unordered_set<int> used;
    for (const int assembly : fields.name.records())
        for (MemberLists* const members : {&fields.girders, &fields.stiffeners})
            for (NumberList<4>* const list : {&members->moment, &members->refined})
                for (const std::array<int, 4>& sections : list->read(assembly))
                    used.insert(sections.begin(), sections.end());
    delete_other_sections(std::move(used));
}

/// Deletes the results of all models and resultcases that match; false when there are none.
bool delete_matching_results(const std::string& table, TextIn models, TextIn resultcases) {
    NamedField owner(table + ".BCM"), key(table + ".REF");
    // ALL is tested apart because it is a word, not a pattern. A plain name may stand beside a
    // pattern: D*2 with LC1 takes only the LC1 results of matching models.
    const auto is_meant = [](TextIn name, TextIn pattern) { return pattern == "ALL" || matches(name, pattern); };
    bool any = false;
    for (const int record : owner.records()) {
        const Text<16> model = owner.text<16>(record);
        Text<8> resultcase;
        CONCBR(2, model, resultcase, key.text<24>(record));
        if (!is_meant(model, models) || !is_meant(resultcase, resultcases)) continue;
        DEDREC(owner.table(), record);
        any = true;
    }
    return any;
}

} // namespace

void UTDELE(TextIn mode) {
    int status = 0;
    if (mode == "CMA") {
        const int table = state.assembly.table();
        // DEITER gets DELCMA as its routine for the walk; for a single assembly the three phases
        // are called by hand below.
        if (stored_text<8>("DELMOD") == "ALL") return DEITER(table, JNONE, JNONE, next_record, DELCMA, status);
        int record = state.assembly.find(stored_text<8>("CMANAM"));
        if (record == -1) return tell(1, "Capacity Model Assembly does not exist.");
        // DELCMA takes the record by reference, so the phases without an assembly get a variable
        // of their own and the record found stays intact for phase 2.
        int none = -1;
        DELCMA(1, table, none, status);
        DELCMA(2, table, record, status);
        DELCMA(3, table, none, status);
    } else if (mode == "CCR") {
        DELCCR(stored_text<16>("BCMNAM"), stored_text<8>("RESNAM"), status);
    } else {
        tell_lines(2, {"ERROR in UTDELE: Unknown option : $$$$$$$$$$$$$$"}, mode);
    }
}

void DELCMA(int phase, int table, int& record, int& status) {
    status = 0;
    if (phase == 1) {
        state.deleted_assemblies = 0;
        if (records_in("CMA") > 0) return;
        tell(1, "No Capacity Model Assemblies exist");
    } else if (phase == 2) {
        const Text<8> name = state.assembly.text<8>(record);
        // Models are sought by the name of their assembly, and each pass deletes the one found,
        // which ends the loop.
        for (int model = state.parent.find(name); model != -1; model = state.parent.find(name)) delete_model(model);
        DEDREC(table, record);
        record = -1;
        ++state.deleted_assemblies;
        tell_lines(0, {"Deleted Capacity Model Assembly : $$$$$$$$"}, name);
    } else if (phase == 3) {
        // Runs even when the count is 0; only the closing message depends on it.
        delete_unused_sections();
        if (state.deleted_assemblies == 0) return;
        put_counts("$$$ Capacity Model Assemblies deleted.", {state.deleted_assemblies});
        MSGUSE(0);
    } else {
        status = -1;
    }
}

void DELCCR(TextIn model, TextIn resultcase, int& status) {
    // The table follows from the current design code, so results of other codes stay. Deleting an
    // assembly differs: its models lose the results of those codes too.
    const Text<3> table = result_table(design_code());
    constexpr int no_table = -1;
    constexpr int no_results = -2;
    if (table.blank()) {
        status = no_table;
        return;
    }
    // One pattern is enough to send both arguments through the matching, which compares record by
    // record.
    const bool patterns = is_pattern(model) || is_pattern(resultcase);
    const bool deleted =
        patterns ? delete_matching_results(table.str(), model, resultcase) : delete_results(table, model, resultcase);
    status = deleted ? 0 : no_results;
}

} // namespace quav
