/*
 * Carries out the print command: UTPRNT finds the option in one of two tables and starts its
 * report. Options that print records of a table share print_records, which reads the user's
 * selection from the parameter store and chooses the records; their entries hold only the fields,
 * messages and report function. Other options have a function of their own that reads what it
 * needs from the store. An option in neither table gives an error message.
 */
#include "reports/print.h"

#include "database/names.h"
#include "model/tables/fields.h"
#include "reports/listings.h"
#include "reports/results/results.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <string>
#include <vector>

namespace quav {

namespace {

/// Records that the user prints all or by name.
struct RecordOption {
    const char* option;
    const char* key;   ///< of the parameter store: which ones
    const char* field; ///< their name
    const char* none;  ///< told when the table is empty
    const char* one;   ///< what they are: stands before a name that is not found
    // Takes a list of records; a false result makes print_each stop.
    RecordReport print;
    // An entry with a mark also needs none_marked, which is told without a check when no record is
    // marked.
    const char* mark = nullptr;          ///< field that marks those of "CURRENT"
    const char* none_marked = nullptr;   ///< told when there is none
    const char* none_matching = nullptr; ///< told when none fits a pattern; without it a name cannot be one
    bool one_table = false;              ///< those that fit a pattern stand in one table
};

constexpr RecordOption record_options[] = {
    {.option = "SCOPE",
     .key = "GRPNAM",
     .field = "GRP.NAME",
     .none = "No element scopes exist.",
     .one = "SCOPE",
     .print = PRTGRP},
    {.option = "RESUL",
     .key = "RESNAM",
     .field = "RES.NAME",
     .none = "No resultcases exist.",
     .one = "Resultcase",
     .print = PRTRES,
     .mark = "RES.TAG",
     .none_marked = "No Resultcases in current set.",
     .none_matching = "No Results fit the wildcard selection given:",
     .one_table = true},
    {.option = "SECT",
     .key = "SCTNAM",
     .field = "SEC.NAME",
     .none = "No sections exist.",
     .one = "Section",
     .print = PRTSEC,
     .none_matching = "No Sections fit the wildcard selection given:"},
    {.option = "MAT",
     .key = "MATNAM",
     .field = "MAT.NAME",
     .none = "No materials exist.",
     .one = "Material",
     .print = PRTMAT,
     .none_matching = "No Materials fit the wildcard selection given:",
     .one_table = true},
    {.option = "CM",
     .key = "CMNAM",
     .field = "BCM.NAME",
     .none = "No Capacity Models exist.",
     .one = "Capacity Model",
     .print = PRTBCM,
     .mark = "BCM.TAG",
     .none_marked = "No Capacity Models in current set.",
     .none_matching = "No Capacity Models in current selection."},
    {.option = "CMA",
     .key = "CMANAM",
     .field = "CMA.NAME",
     .none = "No Capacity Model Assemblies exist.",
     .one = "Assembly",
     .print = PRTCMA},
};

// Keeps the order in which the field lists its records, so a selection is printed in the same
// order as ALL.
template <typename Test>
std::vector<int> records_where(NamedField& field, Test picked) {
    std::vector<int> records;
    for (const int record : field.records())
        if (picked(record)) records.push_back(record);
    return records;
}

/// A report that takes its choices from the parameter store.
struct Option {
    const char* option;
    void (*print)();
};

// Works for both kinds of table, as it needs only a member called option. The result points into
// the table, so nothing is to be freed, and it is null when there is no such option.
template <typename Entry, std::size_t N>
const Entry* find_option(const Entry (&entries)[N], TextIn option) {
    const Entry* found = std::find_if(std::begin(entries), std::end(entries),
                                      [&](const Entry& entry) { return option == entry.option; });
    return found != std::end(entries) ? found : nullptr;
}

void print_results_at(TextIn level) {
    // MEDIUM and FULL are the same report with a different argument.
    static constexpr Option levels[] = {{"SUMMARY", CCRSUM},
                                        {"BRIEF", CCRBRF},
                                        {"INTERMEDIATE", CCRMED},
                                        {"MEDIUM", [] { CCRFUL(false); }},
                                        {"FULL", [] { CCRFUL(true); }}};
    const Option* found = find_option(levels, level);
    if (found == nullptr) return tell(1, "Not implemented");
    found->print();
}

constexpr Option options[] = {
    {"SUPER",
     [] {
         const std::vector<int> superelements = NamedField("SUP.IDX").records();
         if (superelements.empty()) return tell(1, "No superelements exist.");
         if (stored_text<72>("SUPER") != "ALL") return tell(2, "Print of single superelement not implemented");
         PRTSUP(superelements);
     }},
    {"CML",
     [] {
         // An empty table is told here, so PRTCML need only deal with selections that fit nothing.
         if (records_in("CML") == 0) return tell(1, "No Capacity Model loads exist.");
         // RESNAM is also the key of the RESUL option, so both prints read their resultcase
         // selection from the same place.
         PRTCML(stored_text<80>("BCMNAM"), stored_text<80>("RESNAM"));
     }},
    {"CCR", [] { print_results_at(stored_text<72>("CCRMOD")); }},
    {"SLCT", [] { PRTREF(stored_text<72>("SLCTYP")); }},
    {"NOMEN", [] { PRTNOM(stored_text<72>("NOMALT")); }},
    {"DEFIN", PRTDEF},
};

/// All records of one name: an element scope has one for each superelement.
std::vector<int> records_named(const char* field, TextIn name) {
    std::vector<int> records;
    int table = 0;
    int index = 1;
    int record = -1;
    // The table, index and record carry the position of the search from call to call, so they must
    // not be reset inside the loop. It ends when no positive record comes back.
    for (DENXTK(field, name, table, index, record); record > 0; DENXTK(field, name, table, index, record))
        records.push_back(record);
    return records;
}

void print_each(const RecordOption& option, const std::vector<int>& records) {
    // Each record is passed as a list of one, so it gets a call of its own; the span is valid only
    // during that call. The first false result ends the whole print.
    for (const int record : records)
        if (!option.print({&record, 1})) return;
}

void print_records(const RecordOption& option) {
    NamedField name_field(option.field);
    // Checked before the selection is read, so an empty table gives the same message whatever the
    // user asked for.
    if (name_field.records().empty()) return tell(1, option.none);

    const Text<80> name = stored_text<80>(option.key);
    if (name == "ALL") {
        // All records go to the report in one call, also for options whose patterns are printed
        // record by record.
        option.print(name_field.records());
    } else if (option.mark != nullptr && name == "CURRENT") {
        // An option without a mark does not get here: for SECT, CURRENT is looked up below as the
        // name of a section.
        NamedField mark(option.mark);
        const std::vector<int> marked =
            records_where(name_field, [&](int record) { return mark.integer(record) == 1; });
        if (marked.empty()) return tell(1, option.none_marked);
        print_each(option, marked);
    } else if (option.none_matching != nullptr && is_pattern(name)) {
        // SCOPE and CMA have no message for patterns, so for them a pattern is searched as a plain
        // name.
        const std::vector<int> fitting =
            records_where(name_field, [&](int record) { return matches(name_field.text<16>(record), name); });
        if (fitting.empty()) {
            MSGPUT(option.none_matching);
            // A message that ends in a colon is followed by the pattern; that of CM ends in a full
            // stop and stands alone.
            if (std::string_view(option.none_matching).ends_with(':')) MSGAPP(1, name);
            MSGUSE(1);
        } else if (option.one_table) {
            option.print(fitting);
        } else {
            print_each(option, fitting);
        }
    } else {
        // The stored text can have 80 characters, but only the first 16 are used to find the name,
        // and the message shows the same 16.
        const TextIn key = name.sub(1, 16);
        const std::vector<int> found = records_named(option.field, key);
        if (found.empty()) return tell(1, std::string(option.one) + " " + key.str() + " not found.");
        // One name can have several records, and they are printed together in one call.
        option.print(found);
    }
}

} // namespace

void UTPRNT(TextIn option) {
    // Record options are searched first; the second table is looked at only when none of them
    // fits.
    if (const RecordOption* records = find_option(record_options, option)) return print_records(*records);
    const Option* other = find_option(options, option);
    if (other == nullptr) {
        MSGPUT("ERROR in UTPRNT: Unknown option : $$$$$$$$$$$$$$");
        MSGFTX(option);
        MSGUSE(2);
    } else {
        other->print();
    }
}

} // namespace quav
