/*
 * Finds out which design codes hold stored results that a changed option may concern, and warns of
 * them. Each search goes through codes_where, which puts a test to all codes and returns pointers
 * to the rows that pass; warn_of_kept_results takes such a list. The tests read the result table
 * of each code by field names put together at run time. Results are only read here, not changed.
 */
#include "model/keptresults.h"

#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"

#include <algorithm>
#include <string>
#include <vector>

namespace quav {

namespace {

/// A field of a code's result table.
NamedField result_field(const DesignCode& code, const char* name) {
    // The name brings its own dot: "CCH" and ".REF" give "CCH.REF".
    return NamedField(std::string(code.results) + name);
}

// The pointers lead into the static table behind design_codes(), so the list may outlive the call.
template <typename Test>
DesignCodes codes_where(Test test) {
    DesignCodes codes;
    for (const DesignCode& code : design_codes())
        if (test(code)) codes.push_back(&code);
    return codes;
}

Text<8> resultcase_of(TextIn model, TextIn key) {
    Text<8> resultcase;
    CONCBR(2, model, resultcase, key);
    return resultcase;
}

/// The limit state that a result was made for.
Text<8> limit_state_of(NamedField& texts, int record) {
    const std::vector<Text<8>> held = texts.texts<8>(record);
    // A record with too few texts yields a blank, which codes_with_other_limit_state takes for a
    // different limit state and so reports.
    return held.size() > result_text::limit_state ? held[result_text::limit_state] : Text<8>();
}

// HKV lists limit states, but its checks do not ask for them. For "PLS", which HKV and NPD both
// list, only NPD answers true.
bool knows(const DesignCode& code, TextIn limit_state) {
    return code.asks_limit_state && std::ranges::any_of(code.limit_states, [&](const CodeLimitState& known) {
               return limit_state == known.name;
           });
}

} // namespace

DesignCodes codes_with_results(std::string_view checks) {
    return codes_where([checks](const DesignCode& code) {
        NamedField check = result_field(code, ".CCT");
        return std::ranges::any_of(code.types, [&](ModelType type) {
            const std::string name = code.name + name_of(type).str();
            // The request is looked at first, so the table is searched just for the checks asked
            // about.
            return checks.find(name) != std::string_view::npos && check.find(name) != -1;
        });
    });
}

DesignCodes codes_with_waves() {
    static NamedField name("RES.NAME"), complex("RES.CPLX");
    return codes_where([](const DesignCode& code) {
        NamedField key = result_field(code, ".REF"), model = result_field(code, ".BCM");
        return std::ranges::any_of(key.records(), [&](int record) {
            const int found = name.find(resultcase_of(model.text<16>(record), key.text<24>(record)));
            // The resultcase of a result may not be found; the first test keeps -1 from being used
            // as a record.
            return found != -1 && complex.integer(found) > 0;
        });
    });
}

DesignCodes codes_with_limit_state(TextIn name, TextIn limit_state) {
    return codes_where([&](const DesignCode& code) {
        // Compares the whole name, so at most one code passes, and the name of a variant passes
        // none.
        if (name != code.name || !code.asks_limit_state) return false;
        NamedField texts = result_field(code, ".CHR");
        return std::ranges::any_of(texts.records(),
                                   [&](int record) { return limit_state_of(texts, record) == limit_state; });
    });
}

DesignCodes codes_with_other_limit_state(TextIn resultcase, TextIn limit_state) {
    return codes_where([&](const DesignCode& code) {
        // For "STORM" only the results of API are looked at, since no other code knows it.
        if (!knows(code, limit_state)) return false;
        NamedField key = result_field(code, ".REF"), model = result_field(code, ".BCM"),
                   texts = result_field(code, ".CHR");
        return std::ranges::any_of(key.records(), [&](int record) {
            return resultcase_of(model.text<16>(record), key.text<24>(record)) == resultcase &&
                   limit_state_of(texts, record) != limit_state;
        });
    });
}

void warn_of_kept_results(const DesignCodes& codes) {
    if (codes.empty()) return;
    std::string names;
    for (const DesignCode* code : codes) names += (names.empty() ? "" : ", ") + std::string(code->name);
    tell_lines(1, {"WARNING: Results made before this change stay as they are: " + names + ".",
                   "   Hint: DELETE CODE-CHECK-RESULTS deletes those of the selected code."});
}

} // namespace quav
