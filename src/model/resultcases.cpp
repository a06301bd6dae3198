/*
 * Keeps the table of resultcases. MANRES works on one record, found by name, and CRERES stands in
 * front of it for callers that pass values through the parameter store. On a creation CRERES
 * checks the type and collects the parts of the combination, MANRES then makes the record, and
 * CRERES last puts the lists of parts into it. Both use the same `fields`, so the lists must wait
 * until the record exists.
 */
#include "model/resultcases.h"

#include "database/names.h"
#include "model/tables/records.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>

namespace quav {
namespace {

ResultcaseFields fields;

constexpr int exists = -1;
constexpr int missing = -2;
constexpr int not_stored = -3;
constexpr int no_results_file = -1; ///< number and calculation type of a resultcase that the user made
// A wanted count is clamped to this before the lists are allocated: 5000 gives room for 2000, and
// -4 for none.
constexpr int most_basic_cases = 2000;

// Three parallel lists: entry i of each belongs to the same basic case, so they must keep equal
// lengths.
struct Combination {
    std::vector<Text<8>> names;
    std::vector<float> factors;
    std::vector<float> phases;
};

/// The parts of a combination from the parameter store, as many as have all three values.
Combination combination(int wanted) {
    // The clamp comes before the cast, since a negative count would turn into a huge size.
    const auto n = static_cast<std::size_t>(std::clamp(wanted, 0, most_basic_cases));
    Combination c{std::vector<Text<8>>(n), std::vector<float>(n), std::vector<float>(n)};
    if (n == 0) return c;
    int names = 0, factors = 0, phases = 0, status = 0;
    XSGTVC("BRNAMS", c.names, static_cast<int>(n), names, status);
    XSGRVC("BRFACT", c.factors, static_cast<int>(n), factors, status);
    XSGRVC("BRPHAS", c.phases, static_cast<int>(n), phases, status);
    // Names 3, factors 3 and phases 2 leave two parts; the third has no phase and is dropped from
    // all the lists.
    const auto complete = static_cast<std::size_t>(std::max(std::min({names, factors, phases}), 0));
    c.names.resize(complete);
    c.factors.resize(complete);
    c.phases.resize(complete);
    return c;
}

} // namespace

// CREATE and CHANGE share the last two puts, and CHANGE writes nothing else, so type and parts of
// a resultcase stay as they were created.
void MANRES(TextIn mode, TextIn name, TextByMode text, ByMode<int> complex_flag, TextByMode limit_state,
            ByMode<int> basic_cases, int& status) {
    const bool create = mode == "CREATE";
    if (!create && mode != "READ" && mode != "CHANGE") MSGSYS("MANRES");
    status = 0;
    int record = fields.name.find(name);
    if (create && record != -1) {
        status = exists;
        tell(1, "Resultcase already exist, cannot create.");
        return;
    }
    if (!create && record == -1) {
        status = missing;
        return;
    }
    if (mode == "READ") {
        text.set(fields.text.text<72>(record));
        limit_state.set(fields.limit_state.text<6>(record));
        basic_cases.set(fields.basic_cases.integer(record));
        complex_flag.set(fields.complex_flag.integer(record));
        return;
    }
    if (create) {
        DENREC(fields.name.table(), record, status);
        // This check stands before the puts, so that without room no field is written and no new
        // resultcase is announced.
        if (!stored_whole(fields.name, record, name)) {
            status = not_stored;
            return;
        }
        fields.name.put(record, name);
        fields.number.put(record, no_results_file);
        fields.calculation.put(record, no_results_file);
        fields.complex_flag.put(record, complex_flag.get());
        fields.selected.put(record, 1);
        // The number of parts alone; CRERES adds the lists afterwards.
        fields.basic_cases.put(record, basic_cases.get());
        tell_lines(0, {"New user-defined resultcase created : $$$$$$$$"}, name);
    }
    fields.text.put(record, text.get());
    fields.limit_state.put(record, limit_state.get());
}

void CRERES(TextIn mode) {
    const auto name = stored_text<8>("NAMRES");
    int complex_flag = 0;
    int basic_cases = 0;
    int status = 0;
    if (mode == "READ") {
        Text<72> text;
        Text<8> limit_state;
        int found = 0;
        MANRES("READ", name, text, complex_flag, limit_state, basic_cases, found);
        TBRSET();
        XSPINT("RESERR", found, status);
        XSPTXT("TXTRES", text, status);
        XSPTXT("LIMRES", limit_state, status);
        return;
    }
    if (mode != "CREATE" && mode != "CHANGE") MSGSYS("CRERES");
    const auto text = stored_text<72>("TXTRES");
    const auto limit_state = stored_text<8>("LIMRES");
    if (mode == "CHANGE") {
        // The zeros in `complex_flag` and `basic_cases` do no harm here, as MANRES does not store
        // them on a change.
        MANRES("CHANGE", name, text, complex_flag, limit_state, basic_cases, status);
        return;
    }

    const auto type = stored_text<8>("CPXRES");
    // The position in this list is the number that is stored, so the order must stay: "SCAN" gives
    // 2.
    constexpr const char* types[] = {"STATIC", "COMPLEX", "SCAN"};
    const auto* found = std::find_if(std::begin(types), std::end(types), [&](const char* t) { return type == t; });
    if (found == std::end(types)) {
        tell_lines(2, {"Loadcase type not recognised:", type, "Loadcase was not created."});
        return;
    }
    complex_flag = static_cast<int>(found - std::begin(types));
    const Combination parts = combination(stored_integer("NBCRES"));
    // Passes the count of complete parts, not the wanted one, so that the stored number agrees
    // with the lists.
    MANRES("CREATE", name, text, complex_flag, limit_state, static_cast<int>(parts.names.size()), status);
    // Without this return a second CREATE of the same name would put its parts into the resultcase
    // that exists already.
    if (status != 0 || parts.names.empty()) return;
    // MANRES does not hand back the record it made, so it is looked up again.
    const int record = fields.name.find(name);
    fields.basic_names.put(record, parts.names);
    fields.factors.put(record, parts.factors);
    fields.phases.put(record, parts.phases);
    // The record may have fitted while its lists did not, hence a second check after the last put;
    // a resultcase with incomplete lists is not kept.
    stored_whole(fields.name, record, name);
}

} // namespace quav
