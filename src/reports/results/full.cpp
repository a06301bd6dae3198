/*
 * Prints a table for each code check result, in a medium form or in a full one that ends with all
 * values. loads_of and add_dimensions set the beginnings of three lists, and add_options then
 * appends to them, so it has to come last. print runs over the row numbers and puts the lists and
 * the usage factors side by side, two fields for each. The lists differ in length; one that has
 * run out leaves its fields empty.
 */
#include "reports/results/results.h"

#include "model/designcodes.h"
#include "model/modelload.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "reports/modeltexts.h"
#include "reports/results/common.h"
#include "reports/results/intermediate.h"
#include "reports/results/walk.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <string>
#include <utility>
#include <variant>
#include <vector>

// Four lists run down beside each other: the dimensions of the capacity model, its material, its loads and the usage
// factors. The first three go on with further lists, each below a heading.

namespace quav {

namespace {

/// A name and what stands beside it.
struct Entry {
    Text<9> name;
    // The type decides how it is printed: a number in the format of its field, a text as it
    // stands.
    std::variant<std::string, float> value;
    bool heading = false; ///< of what stands below it
};
using List = std::vector<Entry>;

void add(List& list, const char* heading, const char* second, const List& entries) {
    // Without entries there is no heading either, so callers need not check. Otherwise a free row
    // and the heading come first: 3 entries make the list 5 rows longer.
    if (entries.empty()) return;
    list.push_back({});
    list.push_back({heading, second, true});
    list.insert(list.end(), entries.begin(), entries.end());
}

// ---- the capacity model ----

/// Adds dimensions and material.
void add_dimensions(const Result& result, List& dimensions, List& material) {
    struct Group {
        std::array<Text<9>, most_model_values> names;
        std::array<float, most_model_values> values{};
        // The count must not exceed most_model_values, the size of both arrays.
        List entries(int count) const {
            List list;
            for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) list.push_back({names[i], values[i]});
            return list;
        }
    };
    // Groups 0 and 1 are the dimensions and the material; 2 to 4 belong to the three headings
    // below, in the same order.
    std::array<Group, 5> g;
    std::array<int, 5> counts{};
    int status = 0;
    BCMGNM(2, result.type, counts, g[0].names, g[1].names, g[2].names, g[3].names, g[4].names);
    BCMGVL(result.type, result.model_record, g[0].values, g[1].values, g[2].values, g[3].values, g[4].values, status);
    // Replaces what the lists held, so nothing may be added to them before this.
    dimensions = g[0].entries(counts[0]);
    material = g[1].entries(counts[1]);

    // The first further group goes on below the dimensions, the second below the material.
    constexpr std::array<std::array<const char*, 2>, 3> headings{
        {{"    Plate", "dimension"}, {"Stiffener", "section"}, {"   Girder", "section"}}};
    List* below = &dimensions;
    for (std::size_t i = 0; i < headings.size(); ++i) {
        // An empty group does not use up the place below the dimensions. Without a plate the
        // stiffener goes there and the girder below the material; with all three, stiffener and
        // girder both stand below the material.
        if (counts[i + 2] == 0) continue;
        add(*below, headings[i][0], headings[i][1], g[i + 2].entries(counts[i + 2]));
        below = &material;
    }
}

/// Adds the parameters that steer the check.
void add_options(const Result& result, List& dimensions, List& material, List& loads) {
    struct Group {
        const char* field;
        List* list;
        const char* heading;
        std::array<Text<9>, most_model_values> shown = {};
        std::array<Text<12>, most_model_values> names = {};
    };
    // Each group has its fixed list here, whatever the others hold. The order matters only for the
    // dimensions, where "Mom. Corr" comes below "Plate".
    std::array<Group, 4> g{{{"BCM.PDA", &dimensions, "    Plate"},
                            {"BCM.SDA", &material, "Stiffener"},
                            {"BCM.GDA", &loads, "   Girder"},
                            {"BCM.ACM", &dimensions, "Mom. Corr"}}};
    std::array<int, 4> counts{};
    // The names are fetched in two forms: the nine characters that are printed, and the twelve by
    // which BCMOTX is given the parameters. Both calls fill the same counts.
    BCMPNM(2, result.type, counts, g[0].shown, g[1].shown, g[2].shown, g[3].shown);
    BCMPNM(1, result.type, counts, g[0].names, g[1].names, g[2].names, g[3].names);
    for (std::size_t i = 0; i < g.size(); ++i) {
        if (counts[i] == 0) continue;
        std::vector<float> values = NamedField(g[i].field).reals(result.model_record);
        // Brings the values to the length of the arrays; what the record does not hold becomes 0.
        values.resize(most_model_values);
        std::array<Text<10>, most_model_values> texts;
        BCMOTX(counts[i], g[i].names, values, texts);
        List list;
        for (std::size_t j = 0; j < static_cast<std::size_t>(counts[i]); ++j)
            list.push_back({g[i].shown[j], std::string(texts[j].view())});
        add(*g[i].list, g[i].heading, "parameter", list);
    }
}

// ---- its loads ----

struct Loads {
    List list;
    bool complex = false;
};

Loads loads_of(const Result& result) {
    // Stays -1 when the model has no load for this resultcase. Then the load is empty, and the
    // names are still listed, each with dashes.
    int record = -1;
    FNDPAR("CML", result.model, result.resultcase, record);
    std::optional<ModelLoad> load;
    if (record != -1) load = ModelLoad::read_values(record);
    // The default values only fill the gap: without a load none of them is printed.
    const LoadValues values = load ? load->at(result.phase) : LoadValues{};
    int count = 0;
    std::array<Text<9>, load_component_count> names;
    std::array<Text<72>, load_component_count> descriptions;
    CMLTXT(2, result.type, count, names, descriptions);

    Loads loads{{}, load && load->kind != 0};
    for (std::size_t i = 0; i < names.size(); ++i) {
        // Skipped by its name and not by shortening the arrays, because the index also selects the
        // value and the given flag.
        if (names[i].blank()) continue;
        // A load that was not given shows dashes, so it cannot be mistaken for a load of 0.
        if (load && load->given[i])
            loads.list.push_back({names[i], values[i]});
        else
            loads.list.push_back({names[i], " ----"});
    }
    return loads;
}

// ---- the table ----

TableForm form_for(const Result& result, const char* title) {
    struct Names {
        const char* type;
        const char* first;
        const char* text;
        const char* second;
    };
    static constexpr Names all[] = {{"GIR", "Girder", "Girder parameter name", "section"},
                                    {"STF", "Stiffener", "Stiffener parameter name", "section"},
                                    {"PLT", "Plate", "Plate parameter name", "dimension"},
                                    {"USP", "Panel", "Panel parameter name", "dimension"},
                                    {"OSP", "Panel", "Panel parameter name", "dimension"},
                                    {"", "Geometry", "Geometry parameter name", "Dimension"}};
    // The search stops before the last entry and returns it when no type matches. "PLT" gives
    // "Plate" and "dimension", an unlisted type gives "Geometry" and "Dimension".
    const Names* names = std::find_if(std::begin(all), std::end(all) - 1,
                                      [&](const Names& candidate) { return result.type == candidate.type; });
    return {.routine = "CCRTBF",
            .name = "FULL",
            .headers = {result_heading(result), title},
            .fields = {{names->first, names->text, "A", 9},
                       {names->second, "Geometric dimension value", "E"},
                       {"Material", "Capacity Model material parameter", "A", 9},
                       {"Mat-Value", "Material parameter value", "E"},
                       {"CM-Load", "Capacity Model load", "A", 9},
                       {"Load-Value", "Load value", "E"},
                       {"UC-Factor", "Unity Criterion factor", "A", 9},
                       {"UC-Val", "Unity Criterion factor value", "F", 6, 2}}};
}

enum class Level { medium, full };

// The level is a template parameter, so that both forms are plain functions with the signature
// print_results calls.
template <Level level>
void print(Report& report, const Result& result, bool begins_report) {
    Loads loads = loads_of(result);
    std::array<List, 3> lists;
    // Only the list is moved out; the complex flag of loads is still needed for the box.
    lists[2] = std::move(loads.list);
    add_dimensions(result, lists[0], lists[1]);
    add_options(result, lists[0], lists[1], lists[2]);
    const std::vector<CheckParameter>& factors = result.check->usage_factors;
    // The longest of the four columns sets the number of rows. All lists must be complete by now,
    // with their headings and free rows.
    std::size_t rows = factors.size();
    for (const List& list : lists) rows = std::max(rows, list.size());

    report.open(form_for(result, level == Level::full ? "Full Table" : "Medium Table"));
    // The nomenclature and the sorting box come once, although each result opens its own table.
    if (begins_report) {
        report.nomenclature();
        SRTHDR(report);
        report.line();
    }
    report.keep(level == Level::full ? 0 : 22); // a full result begins a page
    // A code that is not found gives a null pointer, and the box then leaves out the limit state.
    const DesignCode* code = find_design_code(result.code);
    print_result_box(report, result, loads.complex, code != nullptr && code->asks_limit_state);
    report.heads();

    // A free row ends the table.
    for (std::size_t row = 0; row <= rows; ++row) {
        // A heading in one of the lists is enough: the row is kept with the next one, so that the
        // heading does not stand alone at the foot of a page.
        if (std::ranges::any_of(lists, [&](const List& list) { return row < list.size() && list[row].heading; }))
            report.keep(2, true);
        int field = 1;
        for (const List& list : lists) {
            if (row < list.size()) {
                const Entry& entry = list[row];
                report.put(field, entry.name);
                if (const float* number = std::get_if<float>(&entry.value))
                    report.put(field + 1, *number);
                else
                    report.put_text(field + 1, std::get<std::string>(entry.value));
            }
            // Goes on even when the list has run out, so the lists keep fields 1, 3 and 5 and the
            // usage factors 7 and 8.
            field += 2;
        }
        if (row < factors.size()) {
            const std::string label = factors[row].name.str() + " =";
            // Moves the label to the right edge of its nine characters: "UCmax =" has seven and
            // gets two blanks. The minimum keeps the unsigned difference from wrapping when a
            // label is longer.
            report.put_text(field, std::string(9 - std::min<std::size_t>(label.size(), 9), ' ') + label);
            put_value(report, field + 1, factors[row], result);
        }
        report.row();
    }
    if (level == Level::full) print_all_values(report, result);
}

} // namespace

void CCRFUL(bool full) {
    // No open function is given, unlike in the brief table: print opens the report itself, because
    // heads and rows depend on the single result.
    print_results({
        .order = ResultRecords::Order::by_value,
        .unit = ResultListing::Unit::result,
        .print = full ? print<Level::full> : print<Level::medium>,
        .note_in_variant = true,
        .variant_note = {"NOTE!! If HKV-wo-UCSHR05 code check option is selected,",
                         "UCshr05 is not included in UCmax."},
    });
}

} // namespace quav
