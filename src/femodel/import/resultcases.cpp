/*
 * Brings the resultcases of the results file into the database and translates their numbers for
 * the other superelements. QVCRES selects a superelement, reads its list into the shared
 * `numbering`, finds or makes a record for each resultcase that has a name, then stores the parts
 * of combinations and deselects records that the file no longer has. resultcase_number relies on
 * that `numbering`, so QVCRES has to run before it; a translation is worked out when a
 * superelement is first asked for. RESNAM builds name and text from run, load case and analysis,
 * for the import and for the note on resultcases that the first superelement lacks.
 */
#include "femodel/import/import.h"

#include "database/names.h"
#include "femodel/import/records.h"
#include "femodel/resultsfile.h"
#include "model/designcodes.h"
#include "model/notes.h"
#include "model/settings/settings.h"
#include "model/tables/records.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/output/messages.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace quav {
namespace {

ResultcaseFields fields;

constexpr std::string_view from_file = " (FE-resultcase)"; ///< ends a text that the user has not changed
constexpr int users_own = -1;                              ///< number of a resultcase that the user made
constexpr int not_on_file = 0; ///< number of one that the results file does not have any more

struct Part {
    int number;
    float factor;
    float phase; ///< degrees
};

struct Resultcase {
    int number;
    int analysis;
    int complex_flag;
    std::string name; ///< without an addition that tells it from another one
    std::string text;
    std::vector<Part> parts;
    // Stays -1 until take_record has found or made a record, and also when DENREC fails.
    int record = -1;
};

// The limit state that new resultcases start with. A design code that is not found gives a message
// and "E-ULS", so the import goes on.
Text<6> usual_limit_state() {
    const Text<14> name = design_code();
    if (const DesignCode* code = find_design_code(name)) return code->usual_limit_state;
    MSGPUT("Error in QVCRES: Code > $$$$$$$ < not recognised");
    MSGFTX(name.sub(1, 3));
    MSGUSE(1);
    return "E-ULS";
}

/// A combination's parts; false when they cannot be read.
bool read_parts(Resultcase& resultcase) {
    ResultRecord record;
    int status;
    GRES73("RDRESCMB", resultcase.number, record, status);
    const auto count = status == record_read ? record.count(RDRESCMB::part_count, 3) : std::nullopt;
    if (!count) return false;
    // A part takes three places: number, factor and phase. The third part (k = 2) thus starts at
    // parts + 6. A missing factor or phase counts as 0, but a missing number or a value that is
    // not finite makes the whole combination unreadable.
    for (int k = 0; k < *count; ++k) {
        const int at = RDRESCMB::parts + 3 * k;
        const auto number = record.integer(at);
        const double factor = record.real(at + 1).value_or(0);
        const double phase = record.real(at + 2).value_or(0);
        if (!number || !std::isfinite(factor) || !std::isfinite(phase)) return false;
        // The phase comes in radians and is kept in degrees: 3.1415927 becomes 180.
        resultcase.parts.push_back({*number, static_cast<float>(factor), static_cast<float>(phase) * 360 / 6.2831855F});
    }
    return true;
}

/// What tells a superelement's resultcases apart, whatever their numbers: run, load case, analysis and complex flag.
using Identity = std::array<int, 4>;

/// The resultcases that a superelement has results for, by its own numbers.
struct ResultcaseList {
    std::map<int, Identity> entries;
    int damaged = 0;
    bool readable = true;

    /// The numbers of equal ones, in their order.
    std::map<Identity, std::vector<int>> numbers() const {
        // The entries are walked by ascending number, so the numbers of one identity ascend too: 3
        // and 7 give {3, 7}. own_numbers pairs them by these positions.
        std::map<Identity, std::vector<int>> all;
        for (const auto& [number, identity] : entries) all[identity].push_back(number);
        return all;
    }
};

/// The list of the selected superelement.
ResultcaseList read_list() {
    ResultcaseList list;
    std::array<int, 3> largest{};
    int count;
    int references;
    int status;
    GNRC73("RDRESREF", count, largest, references, status);
    // Without the group the list is empty but readable, which own_numbers tells apart from a read
    // error.
    if (lacks_group(status)) return list;
    list.readable = status == record_read;
    ResultRecord record;
    for (int i = 1; i <= largest[0] && list.readable; ++i) {
        GRES73("RDRESREF", i, record, status);
        // The numbers may have gaps; an empty place is not damage.
        if (status == record_none) continue;
        const auto run = record.integer(RDRESREF::run);
        const auto load_case = record.integer(RDRESREF::load_case);
        const auto analysis = record.integer(RDRESREF::analysis);
        const auto complex_flag = record.integer(RDRESREF::complex);
        // A read error ends the loop and makes the list unreadable. A destroyed record goes on to
        // the test of its fields instead, so that it can be counted as damaged without giving up
        // the rest.
        if (status < 0 && status != record_destroyed)
            list.readable = false;
        else if (run && load_case && analysis && complex_flag)
            list.entries[i] = {*run, *load_case, *analysis, *complex_flag};
        else
            ++list.damaged;
    }
    return list;
}

/// The database numbers resultcases as the first superelement does. Others may list them in another order.
struct {
    ResultcaseList first;
    // Without a value, the superelement numbers as the first one does. An empty map means that no
    // number could be matched, and resultcase_number then answers 0.
    std::map<int, std::optional<std::map<int, int>>> numbers; ///< by superelement, where it has its own
} numbering;

/// The numbers that the selected superelement gives to the resultcases of the first one; none when it has the same, or
/// no list.
std::optional<std::map<int, int>> own_numbers() {
    const ResultcaseList& first = numbering.first;
    const ResultcaseList list = read_list();
    std::map<int, int> own;
    // An empty map, not nullopt: nullopt would make resultcase_number pass on the first
    // superelement's numbers unchanged, though nothing shows that they fit.
    if (!list.readable) return own;
    // Equal lists need no translation. An empty list counts as equal only without damage, since
    // damaged records show that the superelement does have resultcases of its own.
    if (list.entries == first.entries || (list.entries.empty() && list.damaged == 0)) return std::nullopt;
    const bool complete = list.damaged == 0 && first.damaged == 0;
    const auto numbers = list.numbers();
    for (const auto& [identity, of_first] : first.numbers()) {
        const auto found = numbers.find(identity);
        if (found == numbers.end()) continue;
        const std::vector<int>& here = found->second;
        // When the first list has {3, 7} for an identity and this one only {4}, a damaged record
        // may be the partner of either, so neither 3 nor 7 gets a number. An identity that occurs
        // once in both lists is still matched.
        if (!complete && std::max(of_first.size(), here.size()) > 1) continue; // which of them is damaged?
        // With {3, 7} in the first list and {2, 5} here, 3 leads to 2 and 7 to 5. If one list is
        // longer, its surplus numbers get no partner.
        for (std::size_t k = 0; k < std::min(of_first.size(), here.size()); ++k) own[of_first[k]] = here[k];
    }
    return own;
}

/// Makes resultcases of the list of the selected superelement.
std::vector<Resultcase> read_resultcases(const ResultcaseList& list) {
    std::vector<Resultcase> resultcases;
    for (const auto& [number, identity] : list.entries) {
        const auto [run, load_case, kind, complex_flag] = identity;
        // Kinds from RDRESREF::combination on are combinations. The offset is taken off below,
        // because RESNAM accepts plain analysis types from 0 to 9.
        const bool combination = kind >= RDRESREF::combination;
        Resultcase resultcase{.number = number,
                              .analysis = combination ? kind - RDRESREF::combination : kind,
                              .complex_flag = complex_flag,
                              .name = {},
                              .text = {},
                              .parts = {}};
        // A combination without readable parts is left out but does not stop the import. Another
        // combination that has it as a part gets an empty name in that place, see store_parts.
        if (combination && !read_parts(resultcase)) {
            put_counts("Resultcase $$$$$$, run $$$ ignored", {load_case, run});
            MSGPUT("Combination data not found");
            MSGUSE(1);
            continue;
        }
        Text<8> name;
        Text<72> text;
        int status;
        RESNAM(run, load_case, resultcase.analysis, name, text, status);
        // RESNAM has already printed the reason. Without a name there is nothing to find or make a
        // record by.
        if (status != 0) continue;
        resultcase.name = name.str();
        resultcase.text = text.str() + std::string(from_file);
        resultcases.push_back(resultcase);
    }
    tell_left_out(list.damaged, "RDRESREF");
    return resultcases;
}

/// Finds the resultcase's record by name, or makes one. A record of this name that is the user's own, or that this
/// import has taken already, leads to the next name.
/// @return whether it is a new one
bool take_record(Resultcase& resultcase, const std::set<int>& taken) {
    // For the name "1A" the tries are "1A", "1A.2", "1A.3" and so on; "1234567" is shortened to
    // "123456.2". Two resultcases of the same run and load case but different analyses have the
    // same name, and this keeps them in separate records.
    for (int counter = 1;; ++counter) {
        const std::string name =
            counter == 1 ? resultcase.name : name_ending_in(resultcase.name, "." + std::to_string(counter));
        resultcase.record = fields.name.find(name);
        if (resultcase.record == -1) {
            int status = 0;
            // When this fails, the function still returns true with the record at -1, so the
            // caller has to look at the record before it uses the answer.
            DENREC(fields.name.table(), resultcase.record, status);
            if (status != 0) resultcase.record = -1;
            if (status == 0) fields.name.put(resultcase.record, name);
            return true;
        }
        // A record with the number not_on_file passes this test, so a resultcase that comes back
        // to the file gets its old record again.
        if (fields.number.integer(resultcase.record) != users_own && !taken.contains(resultcase.record)) return false;
    }
}

// Stores names, factors and phases as three parallel lists. A part without a record gets an empty
// name instead of being dropped, which keeps the lists in step with each other and with the count.
void store_parts(const Resultcase& resultcase, const std::map<int, int>& records) {
    std::vector<Text<8>> names;
    std::vector<float> factors;
    std::vector<float> phases;
    for (const Part& part : resultcase.parts) {
        const auto found = records.find(part.number);
        names.push_back(found == records.end() ? Text<8>() : fields.name.text<8>(found->second));
        factors.push_back(part.factor);
        phases.push_back(part.phase);
    }
    fields.basic_cases.put(resultcase.record, static_cast<int>(names.size()));
    // Resultcases without parts need no lists. If the record still holds factors, because it was a
    // combination before, the empty lists have to overwrite them.
    if (names.empty() && fields.factors.reals(resultcase.record).empty()) return;
    fields.basic_names.put(resultcase.record, names);
    fields.factors.put(resultcase.record, factors);
    fields.phases.put(resultcase.record, phases);
}

/// Resultcases that the file does not have any more keep their place in the table, without a number and deselected.
void give_up_absent(const std::set<int>& taken) {
    for (const int record : fields.name.records()) {
        const int number = fields.number.integer(record);
        // Records that are at not_on_file already are passed over, so the warning comes when a
        // resultcase disappears and not again at later imports.
        if (number == users_own || number == not_on_file || taken.contains(record)) continue;
        fields.number.put(record, not_on_file);
        fields.selected.put(record, 0);
        MSGPUT("WARNING: Resultcase $$$$$$$$ is not on the results file: deselected.");
        MSGFTX(fields.name.text<8>(record));
        MSGUSE(1);
    }
}

/// Names the resultcases that only other superelements have: the database has no numbers for them.
Note note_of_left_out(std::span<const int> superelements) {
    const auto first = numbering.first.numbers();
    std::set<Identity> left_out;
    for (const int superelement : superelements) {
        int status;
        SELSUP(superelement, status);
        if (status != 0) continue;
        // Identities are compared and not numbers, since another superelement may list the same
        // resultcase under a different number.
        for (const auto& [number, identity] : read_list().entries)
            if (!first.contains(identity)) left_out.insert(identity);
    }
    std::vector<std::string> names;
    for (const auto& [run, load_case, kind, complex_flag] : left_out) {
        Text<8> name;
        Text<72> text;
        int status;
        // The remainder takes the offset of a combination off again, as RESNAM would refuse it as
        // an analysis type.
        RESNAM(run, load_case, kind % RDRESREF::combination, name, text, status);
        if (status == 0) names.push_back(name.str());
    }
    return note_about("The first superelement lacks resultcases that others have:", lines_of_names(names),
                      {"They are left out, and nothing is checked under them."});
}

} // namespace

// The status is 0 on success, -1 when the list cannot be read and -2 when a record cannot be made.
// With -1 the table is untouched; with -2 the resultcases handled so far stay written, without
// their parts and without the step that deselects absent ones.
void QVCRES(std::span<const int> superelements, int& status) {
    for (const int superelement : superelements) {
        SELSUP(superelement, status);
        if (status == 0) break;
    }
    // This also empties the translations of the other superelements, which were worked out against
    // the previous list.
    numbering = {read_list(), {}};
    status = numbering.first.readable ? 0 : -1;
    if (status != 0) return;
    std::vector<Resultcase> resultcases = read_resultcases(numbering.first);

    const Text<6> limit_state = usual_limit_state();
    std::set<int> taken;
    std::map<int, int> records;
    int transferred = 0;
    for (Resultcase& resultcase : resultcases) {
        const bool is_new = take_record(resultcase, taken);
        const int record = resultcase.record;
        if (record == -1) {
            status = -2;
            return;
        }
        // A record that was found keeps the limit state it has, so a repeated import does not undo
        // a change to it.
        if (is_new) {
            ++transferred;
            fields.limit_state.put(record, limit_state);
        }
        // A text without the import's ending is the user's and stays as it is.
        if (is_new || fields.text.text<72>(record).trimmed().ends_with(from_file))
            fields.text.put(record, resultcase.text);
        // A found record that was on the file before keeps its selection. The test has to come
        // before the number is stored on the next line, which overwrites not_on_file.
        if (is_new || fields.number.integer(record) == not_on_file) fields.selected.put(record, 1);
        fields.number.put(record, resultcase.number);
        fields.calculation.put(record, resultcase.analysis);
        fields.complex_flag.put(record, resultcase.complex_flag);
        taken.insert(record);
        records[resultcase.number] = record;
    }
    // A combination may have a part that comes later in the list, so the parts wait until
    // `records` is complete.
    for (const Resultcase& resultcase : resultcases) store_parts(resultcase, records);
    give_up_absent(taken);

    tell_transferred(transferred, "resultcase");
    if (numbering.first.damaged == 0) warn(note_of_left_out(superelements)); // a damaged one may be any of them
}

// Gives the number under which a superelement has a resultcase of the first one, or 0 when it has
// none or this cannot be told. The first question about a superelement selects it on the results
// file, so a caller cannot count on its own selection afterwards.
int resultcase_number(int superelement, int resultcase) {
    const auto [place, is_new] = numbering.numbers.try_emplace(superelement);
    std::optional<std::map<int, int>>& own = place->second;
    if (is_new) {
        int status = 0;
        SELSUP(superelement, status);
        // A superelement that cannot be selected gets an empty map. It is not tried again until
        // QVCRES starts a new numbering.
        own = status == 0 ? own_numbers() : std::map<int, int>();
    }
    if (!own) return resultcase;
    const auto found = own->find(resultcase);
    return found == own->end() ? 0 : found->second;
}

// The name is the load case followed by letters for the run. The status is 0, or -1 for an unknown
// analysis, -2 for too large a load case and -3 for too large a run. The name stays empty on
// failure, but with -2 and -3 the text is already set.
void RESNAM(int run, int load_case, int analysis, TextOut name, TextOut text, int& status) {
    static constexpr std::array<const char*, 10> analyses = {
        "LINEAR ANALYSIS",     "FREE HARMONIC",        "FORCED HARMONIC",     "LINEAR ARBITRARY",
        "NON-LINEAR ANALYSIS", "NON-LINEAR ARBITRARY", "QUASI-STATIC LINEAR", "LINEAR FREQUENCY-DOM",
        "AXISYMMETRY",         "LINEAR BUCKLING"};
    name = "";
    text = "";
    status = 0;
    if (analysis < 0 || analysis >= static_cast<int>(analyses.size())) {
        MSGPUT(" ERROR IN S/R RESNAM: INVALID ANALYSIS TYPE.");
        put_counts(" EXTERNAL LOADCASE: $$$$$$ ", {load_case});
        put_counts(" LOAD STEP        : $$$$$$ ", {0});
        put_counts(" RETRACK NUMBER   : $$$$$$ ", {run});
        put_counts(" ANALYSIS TYPE    : $$$$$$ ", {analysis});
        MSGUSE(2);
        status = -1;
        return;
    }
    text = analyses[static_cast<std::size_t>(analysis)];
    // This keeps names within 8 characters: run 1 has no letter and may use six digits, while
    // later runs add up to two letters to at most five digits.
    if ((run == 1 && load_case > 999999) || (run > 1 && load_case > 99999)) {
        MSGPUT("ERROR IN S/R RESNAM: TOO BIG LOAD CASE NUMBER");
        put_counts("LOADCASE      : $$$$$$$$$$$$ ", {load_case});
        put_counts("RETRACK NUMBER: $$$$$$$$$$$$ ", {run});
        MSGUSE(2);
        status = -2;
        return;
    }
    constexpr int letters = 26;
    constexpr int last_run = letters * letters;
    if (run > last_run) {
        put_counts("ERROR HANDLING RESULTCASE RUN NUMBER: $$$$$$$$$$$$$$$$ ", {run});
        MSGPUT("PLEASE CONTACT YOUR MIRTO AGENT");
        MSGUSE(2);
        status = -3;
        return;
    }
    // Positions count from 1, so 1 gives A and 26 gives Z.
    const auto letter = [](int position) { return static_cast<char>('A' + position - 1); };
    std::string built = std::to_string(load_case);
    if (run > letters + 1) built += letter((run - 1) / letters);
    // Load case 12 is named "12" in run 1, "12A" in run 2 and "12Z" in run 27. From run 28 on
    // there are two letters: 27 / 26 = 1 gives A and 27 % 26 + 1 = 2 gives B, thus "12AB". Run
    // 676, the last one allowed, ends in YZ.
    if (run > 1) built += run <= letters + 1 ? letter(run - 1) : letter((run - 1) % letters + 1);
    name = built;
}

} // namespace quav
