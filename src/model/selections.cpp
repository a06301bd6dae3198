/*
 * Switches capacity models and result cases on or off for later work by writing 1 or 0 into a mark
 * on their records. SLCMAI reads the request from the parameter store and passes it to SLCBCM for
 * models, to SLCRES for result cases or to CURCOD for the code. Both selecting routines choose the
 * records by mode, write the marks and report the number. Most modes then end with a count of
 * everything selected so far, since a selection adds to earlier ones rather than replacing them.
 */
#include "model/selections.h"

#include "database/names.h"
#include "model/capacitymodel.h"
#include "model/notes.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/text/copying.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <string>

namespace quav {
namespace {

// Opened by name and shared by all the routines here. The two marks hold the selection itself, the
// other fields serve to pick records.
struct {
    NamedField model_name{"BCM.NAME"};
    NamedField assembly{"BCM.CMA"};
    NamedField model_mark{"BCM.TAG"};
    NamedField case_name{"RES.NAME"};
    NamedField basic_cases{"RES.CNB"};
    NamedField case_mark{"RES.TAG"};
} fields;

/// Marks the records of a table that a test picks and tells how many there were.
int mark(NamedField& field, int value, const std::function<bool(int)>& picked) {
    int count = 0;
    for (const int record : field.records()) {
        if (!picked(record)) continue;
        field.put(record, value);
        ++count;
    }
    return count;
}

// Counts the marks that are exactly 1, so any other value in a record counts as not selected.
void tell_selected(NamedField& mark, TextIn line) {
    int selected = 0;
    const std::vector<int> records = mark.records();
    for (const int record : records) selected += mark.integer(record) == 1 ? 1 : 0;
    put_counts(line, {selected, static_cast<int>(records.size())});
    MSGUSE(0);
}

/// "5 Result cases selected ON"
void tell_count(int blanks, int count, TextIn what, TextIn on_off) {
    MSGPUT(" ");
    MSGAIN(blanks, count);
    MSGAPP(1, what);
    MSGAPP(1, on_off);
    MSGUSE(0);
}

void tell_all(TextIn line, int count, TextIn on_off) {
    put_counts(line, {count});
    MSGFTX(on_off);
    MSGUSE(0);
}

/// Who switches off what is not there has nothing to do.
void warn_missing(TextIn line, TextIn name, TextIn consequence, TextIn on_off) {
    put_name(line, name);
    tell_lines(on_off == "ON" ? 2 : 1, {consequence});
}

void warn_mode(TextIn mode, TextIn routine) {
    tell_lines(1,
               {"WARNING: Selection mode not implemented :", "       > $$$$$$$$$$$$$$$$$$$$$$$$$$$ ",
                "         Routine " + routine.str() + "."},
               mode);
}

/// Whether a resultcase has as its name one of the numbers first, first + step, ... up to last.
bool in_group(TextIn name, std::span<const int> range) {
    int number = 0;
    // Names that are no number are passed over without a message.
    if (!StrToInt(name.trimmed(), number) || number < range[0] || number > range[1]) return false;
    Text<24> written;
    INTTXT(number, written);
    // The number is written out again and compared, so a name spelled in another way than INTTXT
    // does is not taken. The difference is formed in 64 bits because two ints far apart, such as
    // 2000000000 and -2000000000, would overflow.
    return name == written && (std::int64_t{number} - range[0]) % range[2] == 0;
}

} // namespace

// The status is 0 on every path; a missing name or an unknown mode is told by message only. Paths
// that return early after a warning have changed no mark.
void SLCBCM(TextIn mode, TextIn name, TextIn on_off, int& status) {
    status = 0;
    // Any word other than ON switches off.
    const int value = on_off == "ON" ? 1 : 0;
    constexpr const char* unchanged = "CM selection is not changed.";

    if (mode == "ALL") {
        // Every record gets the same mark, so the count told here is also the total and no closing
        // line follows.
        const int count = mark(fields.model_mark, value, [](int) { return true; });
        return tell_all("ALL ( $$$ ) CM(s) selected $$$", count, on_off);
    }
    if (mode == "ASSEMBLY") {
        int count = 0;
        // A longer name cannot be an assembly. It skips the search, and the count of 0 leads to
        // the warning below.
        if (TRIMLN(name) <= 8) {
            int table = 0, index = 1, record = -1;
            // The same table, index and record go into each call so that the search moves on; a
            // record of -1 ends it. An assembly may hold several models, hence the loop.
            for (DENXTK("BCM.CMA", name, table, index, record); record != -1;
                 DENXTK("BCM.CMA", name, table, index, record)) {
                fields.model_mark.put(record, value);
                ++count;
            }
        }
        if (count == 0) return warn_missing("WARNING: CM Assembly $$$$$$$$ does not exist.", name, unchanged, on_off);
        tell(0, {"All the", std::to_string(count), "Capacity Models in assembly", name, "selected", on_off});
    } else if (mode == "SINGLE" && !is_pattern(name)) {
        // Names over 16 characters are treated as missing without a search.
        const int record = TRIMLN(name) <= 16 ? fields.model_name.find(name) : -1;
        if (record == -1) return warn_missing("WARNING: CM $$$$$$$$$$$$$$$$ does not exist.", name, unchanged, on_off);
        fields.model_mark.put(record, value);
        MSGPUT("CM $$$$$$$$$$$$$$$$ selected $$$");
        MSGFTX(name);
        MSGFTX(on_off);
        MSGUSE(0);
    } else if (mode == "SINGLE") {
        // A pattern may pick many models. Only when it picks none is it reported like a missing
        // name.
        const int count = mark(fields.model_mark, value,
                               [&](int record) { return matches(fields.model_name.text<16>(record), name); });
        if (count == 0) return warn_missing("WARNING: CM $$$$$$$$$$$$$$$$ does not exist.", name, unchanged, on_off);
        tell_count(1, count, "Capacity Models selected", on_off);
    } else {
        struct Selection {
            const char* mode;
            ModelType type;
            const char* told;
        };
        constexpr Selection types[] = {{"ALL-STIFFENERS", ModelType::STF, "STIFFENER"},
                                       {"ALL-GIRDERS", ModelType::GIR, "GIRDER"},
                                       {"ALL-PLATES", ModelType::PLT, "PLATE"}};
        // The mode has to match a table entry exactly; otherwise nothing is marked and the mode is
        // reported.
        const auto* type = std::ranges::find_if(types, [&](const Selection& s) { return mode == s.mode; });
        if (type == std::end(types)) return warn_mode(mode, "SLCBCM");
        const int count =
            mark(fields.model_mark, value, [&](int record) { return type_of_model(record) == type->type; });
        // A file for many panels goes on where one has no such parts.
        if (count == 0) return tell_lines(1, {"WARNING: CM $$$$$$$$$$$$$$$$ does not exist.", unchanged}, " ");
        tell(0, {"All the", std::to_string(count), type->told, "Capacity Models selected", on_off});
    }
    tell_selected(fields.model_mark, "Currently selected : $$$$ of $$$$ CM(s)");
}

// Works like SLCBCM, with groups of numbered cases in addition. The range matters for GROUP only
// and the name for SINGLE only.
void SLCRES(TextIn mode, TextIn name, std::span<const int> range, TextIn on_off, int& status) {
    status = 0;
    const int value = on_off == "ON" ? 1 : 0;
    constexpr const char* no_case = "WARNING: Resultcase $$$$$$$$ does not exist.";
    constexpr const char* unchanged = "Resultcase selection is not changed.";

    if (mode == "ALL") {
        const int count = mark(fields.case_mark, value, [](int) { return true; });
        return tell_all("ALL ( $$$ ) Resultcase(s) selected $$$", count, on_off);
    }
    // Only the first eight characters are compared, so longer spellings of this mode are accepted
    // as well. Plain ALL has already returned above.
    if (mode.sub(1, 8) == "ALL-COMB") {
        // A case counts as a combination when its number of basic cases is above 0. Finding none
        // is no warning here, just a count of 0.
        const int count =
            mark(fields.case_mark, value, [](int record) { return fields.basic_cases.integer(record) > 0; });
        tell_count(0, count, "Combination Resultcase(s) selected", on_off);
    } else if (mode == "GROUP") {
        // Must come before in_group, which reads three numbers and divides by the step.
        if (range.size() < 3 || range[2] < 1)
            return tell(1, "WARNING: Step must be above 0, resultcase selection is not changed.");
        const int count = mark(fields.case_mark, value,
                               [&](int record) { return in_group(fields.case_name.text<8>(record), range); });
        tell_count(0, count, " Resultcases selected", on_off);
    } else if (mode == "SINGLE" && !is_pattern(name)) {
        // Result case names have at most 8 characters, against 16 for models.
        const int record = TRIMLN(name) <= 8 ? fields.case_name.find(name) : -1;
        if (record == -1) return warn_missing(no_case, name, unchanged, on_off);
        fields.case_mark.put(record, value);
        tell(0, {"Resultcase", name, "selected", on_off});
    } else if (mode == "SINGLE") {
        const int count =
            mark(fields.case_mark, value, [&](int record) { return matches(fields.case_name.text<8>(record), name); });
        if (count == 0) return warn_missing(no_case, name, unchanged, on_off);
        tell_count(1, count, "Result cases selected", on_off);
    } else {
        return warn_mode(mode, "SLCRES");
    }
    tell_selected(fields.case_mark, "Currently selected : $$$$ of $$$$ resultcase(s)");
}

// Fetches only what the chosen type and mode need, so the store need not hold a name for the ALL
// modes or a range for single names.
void SLCMAI() {
    const auto type = stored_text<40>("SELTYP");
    int status = 0;
    const bool resultcases = type == "RESULTCASE";
    if (resultcases || type == "CAPACITY-MODEL") {
        // Starts as zeros. If the store gives no GROUP, the step stays 0 and SLCRES refuses it
        // with a warning.
        std::array<int, 3> range{};
        int given = 0;
        // Wider than any stored name, so that an overlong one arrives with its full length and is
        // reported missing instead of being cut to a name that exists.
        Text<80> name;
        // GROUP is a mode of result cases only. For capacity models it takes the path with a name
        // and ends in SLCBCM's warning about the mode.
        const auto mode = stored_text<40>("SELMOD");
        if (resultcases && mode == "GROUP")
            XSGIVC("GROUP", range, 3, given, status);
        else if (mode.sub(1, 3) != "ALL")
            name = stored_text<80>("NAME");
        const auto on_off = stored_text<40>("ON-OFF");
        if (resultcases)
            SLCRES(mode, name, range, on_off, status);
        else
            SLCBCM(mode, name, on_off, status);
    } else if (type == "CODE") {
        Text<40> code;
        XSGTXT("CODE", code, status);
        // Without a code in the store the current one remains.
        if (status == store_ok) CURCOD(Access::store, code, status);
    } else {
        tell_lines(1, {"WARNING: Selection type not implemented :", "       > " + type.str() + " <",
                       "         Routine SLCMAI."});
    }
}

} // namespace quav
