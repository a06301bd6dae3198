/*
 * Reads the resultcases from their table and puts them in an order in which each combination
 * follows its parts, as far as no ring prevents it. all_resultcases builds that list, and
 * find_resultcase and those_before work on it or on a stretch of it.
 */
#include "model/combinations.h"

#include "model/tables/records.h"

#include <algorithm>
#include <utility>

namespace quav {
namespace {

ResultcaseFields fields;

ResultCase read_resultcase(int record) {
    ResultCase found{fields.name.text<8>(record),
                     fields.number.integer(record),
                     fields.complex_flag.integer(record),
                     fields.selected.integer(record) == 1,
                     fields.basic_cases.integer(record) > 0,
                     {}};
    // A basic case leaves with no parts.
    if (!found.combined) return found;
    const std::vector<Text<8>> names = fields.basic_names.texts<8>(record);
    const std::vector<float> factors = fields.factors.reals(record);
    const std::vector<float> phases = fields.phases.reals(record);
    // The shortest list sets the number of parts: three names with two factors give two.
    for (std::size_t i = 0; i < std::min({names.size(), factors.size(), phases.size()}); ++i)
        found.parts.push_back({names[i], factors[i], phases[i]});
    return found;
}

} // namespace

std::vector<ResultCase> all_resultcases() {
    std::vector<ResultCase> basic;
    std::vector<ResultCase> waiting;
    for (const int record : fields.name.records()) {
        ResultCase found = read_resultcase(record);
        (found.combined ? waiting : basic).push_back(std::move(found));
    }
    // A combination can be taken when none of its parts still waits. In a ring of combinations the first one is.
    while (!waiting.empty()) {
        // A part that names no resultcase does not wait, so it holds nothing up. A combination
        // that names itself counts as a ring.
        const auto waits = [&](const ResultCase::Part& p) { return find_resultcase(p.name, waiting) != nullptr; };
        auto next =
            std::ranges::find_if(waiting, [&](const ResultCase& r) { return std::ranges::none_of(r.parts, waits); });
        // Each pass takes one out, even in a ring, so the loop ends.
        if (next == waiting.end()) next = waiting.begin();
        basic.push_back(std::move(*next));
        waiting.erase(next);
    }
    return basic;
}

const ResultCase* find_resultcase(TextIn name, std::span<const ResultCase> resultcases) {
    const auto found = std::ranges::find_if(resultcases, [&](const ResultCase& r) { return r.name == name; });
    return found == resultcases.end() ? nullptr : &*found;
}

// Works by address: the resultcase must be an element of this very span, not a copy. The element
// at index 3 gives the first three.
std::span<const ResultCase> those_before(const ResultCase& resultcase, std::span<const ResultCase> resultcases) {
    return resultcases.first(static_cast<std::size_t>(&resultcase - resultcases.data()));
}

} // namespace quav
