#include "codecheck/sorting.h"

#include "codecheck/results.h"
#include "database/keys.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "model/tables/fields.h"
#include "services/math/vectors.h"
#include "services/output/messages.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <vector>

// Sort keys: the smallest value of the parameter stands for 0 and the largest for 1,000,000 (increasing), or the
// largest for -1,000,000 and the smallest for 0 (decreasing), so that ascending keys give the requested order.

namespace quav {

namespace {

struct Result {
    int record = 0;
    int position = 0;  ///< in the order in which the results were made
    int parameter = 0; ///< position in the check's dictionary, 0 for none
    float value = 0;
    int key = 0;
};

/// The parameter of one check by which results are sorted.
struct Place {
    Text<8> check;
    int parameter = 0; ///< position in the dictionary
    int index = 0;     ///< position among the record's reals
};

Place find_parameter(TextIn check, TextIn name) {
    const auto parameters = check_parameters(check);
    const int position = position_of(name, parameters);
    if (position == 0) return {check};
    const CheckParameter& found = parameters[static_cast<std::size_t>(position - 1)];
    return found.real ? Place{check, position, found.index} : Place{check};
}

/// Stops or takes up the upkeep of the three sort keys, in all their orders.
void switch_upkeep(const std::string& table, int what) {
    const auto switch_key = [&](const char* name, int order) {
        NamedField field(table + name);
        DSSORT(field.table(), field.number(), order, what);
    };
    for (const char* name : {".RRK", ".RCK"})
        for (const int order : {from_first, from_last}) switch_key(name, order);
    switch_key(".RSK", JNONE);
}

/// The value of the parameter in each result.
std::vector<Result> read_results(const ResultTable& fields, TextIn name) {
    const int IDTAB = fields.IDTAB;
    std::vector<Result> results;
    std::vector<Place> places; // one for each check that the table holds
    std::array<float, 100> reals{};
    for (const int record : NamedField(fields.name.str() + ".CCT").records()) {
        Text<8> check;
        int length = 0;
        DSXC(JGET, IDTAB, record, fields.CCT, check, length);
        auto place = std::find_if(places.begin(), places.end(), [&](const Place& p) { return p.check == check; });
        if (place == places.end()) place = places.insert(place, find_parameter(check, name));
        Result result{record, static_cast<int>(results.size()), place->parameter};
        if (place->index > 0) {
            int held = 0;
            DSXRA(JGET, IDTAB, record, fields.REA, reals, static_cast<int>(reals.size()), held);
            const auto i = static_cast<std::size_t>(place->index);
            if (i <= reals.size() && place->index <= held && std::isfinite(reals[i - 1]))
                result.value = reals[i - 1];
            else
                result.parameter = 0;
        }
        results.push_back(result);
    }
    return results;
}

/// Puts the results into the order of their values and gives them their keys.
void order_results(std::vector<Result>& results, bool increasing) {
    const auto has_value = [](const Result& r) { return r.parameter > 0; };
    float min = 0, max = 0;
    if (const auto first = std::find_if(results.begin(), results.end(), has_value); first != results.end()) {
        min = max = first->value;
        for (const Result& r : results)
            if (has_value(r)) min = std::min(min, r.value), max = std::max(max, r.value);
    }
    float slope, intercept;
    LINFIT(0, 1e6F, min, max, slope, intercept);
    for (Result& r : results) {
        if (!has_value(r)) r.value = increasing ? max : min; // comes last in either order
        const int key = static_cast<int>(std::round(std::clamp(r.value * slope + intercept, 0.0F, 1e6F)));
        r.key = increasing ? key : -key;
    }
    // Values that lie closer than a key can tell still keep their order, but not those that differ by rounding alone:
    // they count as equal, and stand as they were made.
    std::stable_sort(results.begin(), results.end(), [&](const Result& a, const Result& b) {
        return increasing ? a.value < b.value : a.value > b.value;
    });
    for (auto group = results.begin(); group != results.end();) {
        const auto end = std::find_if(group, results.end(), [&](const Result& r) {
            return r.value != group->value && std::abs(r.value - group->value) >= 1e-5F * std::abs(group->value);
        });
        const int key = group == results.begin() ? group->key : std::max(group->key, (group - 1)->key + 1);
        std::sort(group, end, [](const Result& a, const Result& b) { return a.position < b.position; });
        for (; group != end; ++group) group->key = key;
    }
}

void write_keys(const ResultTable& fields, const std::vector<Result>& results) {
    const int IDTAB = fields.IDTAB;
    for (const Result& r : results) {
        std::array<int, 2> by_model{}, by_resultcase{};
        int held = 0;
        DSXIA2(JGET, IDTAB, r.record, fields.RCK, by_model, 2, held, fields.RRK, by_resultcase, 2, held);
        by_model[1] = by_resultcase[1] = r.key;
        DSXIA2(JPUT, IDTAB, r.record, fields.RCK, by_model, 2, 2, fields.RRK, by_resultcase, 2, 2);
        DSXI2(JPUT, IDTAB, r.record, fields.RSK, r.key, fields.KID, r.parameter);
    }
}

} // namespace

void stop_sort_keys(const char* result_table) {
    switch_upkeep(result_table, stop_sorting);
}

void SRTPAR(int& status) {
    status = 0;
    const Text<14> code = design_code();
    const std::string table = result_table(code).str();
    if (table.empty()) {
        MSGPUT("ERROR from SRTPAR, Unknown code: $$$$$$$$");
        MSGFTX(code);
        MSGUSE(2);
        status = -1;
        return;
    }
    if (records_in(table) == 0) {
        status = -2;
        return;
    }

    Text<8> name;
    Text<72> order;
    int integer = 0;
    float real = 0;
    MASOPL(Access::fetch, "PARAMETER", name, integer, real, status);
    MASOPL(Access::fetch, "ORDER", order, integer, real, status);
    status = 0;

    switch_upkeep(table, stop_sorting);
    tell(0, "Sorting PASS 1 of 3");
    const ResultTable fields(table);
    std::vector<Result> results = read_results(fields, name);
    tell(0, "Sorting PASS 2 of 3");
    order_results(results, order == "INCREASING");
    write_keys(fields, results);
    tell(0, "Sorting PASS 3 of 3");
    switch_upkeep(table, sort_and_keep);
}

} // namespace quav
