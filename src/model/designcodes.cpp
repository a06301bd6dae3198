/*
 * Keeps one table of the design codes with their result tables, model types, limit states, factors
 * and references, and looks things up in it. find_design_code leads from a name to a row,
 * result_table goes through it, and checks answers from the row itself. Loops over design_codes()
 * see the rows in the order written here, so a new row takes part in them without further code.
 */
#include "model/designcodes.h"

#include <algorithm>

namespace quav {

// The array is built at the first call and lives to the end of the program, so spans and pointers
// to its rows stay valid and may be kept. The fields of a row must stand in the order of
// DesignCode, as designated initializers require. The usual limit state need not be the first: API
// lists NORMAL first, but takes STORM for resultcases from an analysis. API has two factors for a
// limit state, HKV and NPD have one.
std::span<const DesignCode> design_codes() {
    using enum ModelType;
    // clang-format off
    static const DesignCode codes[] = {
        {.name = "API", .variant = nullptr, .written = "API", .results = "CCA",
         .types = {PLT, STF, GIR, USP, OSP},
         .asks_limit_state = true,
         .limit_states = {{"NORMAL", {{1.67F, "API Factor of Safety, NORMAL condition (SLS)"},
                                      {2.00F, "API Factor of Safety, NORMAL condition (ULS)"}}},
                          {"STORM",  {{1.25F, "API Factor of Safety, STORM  condition (SLS)"},
                                      {1.50F, "API Factor of Safety, STORM  condition (ULS)"}}}},
         .usual_limit_state = "STORM",
         .stiffeners_cover_plates = nullptr,
         .references = {"American Petroleum Directorate",
                        "",
                        "a) \"Bulletin on Design of Flat Plate Structures\"",
                        "    API Bulletin 2V (BUL 2V).",
                        "    First Edition, May 1, 1987",
                        "",
                        "b) \"Recommended Practice for Planning, Designing,",
                        "    and Constructing Tension Leg Platforms\"",
                        "    API Recommended Practice 2T (RP 2T).",
                        "    First Edition, April 1, 1987"}},

        {.name = "HKV", .variant = HKV_without_half_shear, .written = "HkV", .results = "CCH",
         .types = {PLT, STF, GIR},
         .asks_limit_state = false,
         .limit_states = {{"E-ULS", {{0.8F, "HKV Basic Usage Factor, (E-ULS)"}}},
                          {"F-ULS", {{0.6F, "HKV Basic Usage Factor, (F-ULS)"}}},
                          {"PLS",   {{1.0F, "HKV Usage Factor, (PLS)"}}},
                          {"SLS",   {{1.0F, "HKV Usage Factor, (SLS)"}}}},
         .usual_limit_state = "E-ULS",
         .stiffeners_cover_plates = "Section 6.1, HKV RP-K407",
         .references = {"HKV rules and recommended practice",
                        "",
                        "a) Rules for the classification of fixed offshore",
                        "    installations, July 1989",
                        "",
                        "b) Rules for the classification of mobile offshore",
                        "    units, July 1989",
                        "",
                        "c) Rules for the classification of mobile offshore",
                        "    units, with HKV-RP-K407,",
                        "    July 1989"}},

        {.name = "NPD", .variant = nullptr, .written = "NPD", .results = "CCN",
         .types = {PLT, STF, GIR},
         .asks_limit_state = true,
         .limit_states = {{"ULS", {{1.15F, "NPD Material Coefficient, (ULS)"}}},
                          {"SLS", {{1.00F, "NPD Material Coefficient, (SLS)"}}},
                          {"PLS", {{1.00F, "NPD Material Coefficient, (PLS)"}}},
                          {"FLS", {{1.00F, "NPD Material Coefficient, (FLS)"}}}},
         .usual_limit_state = "ULS",
         .stiffeners_cover_plates = nullptr,
         .references = {"Norwegian Petroleum Directorate",
                        "",
                        "a) \"Regulations for structural design of load-",
                        "    bearing structures intended for exploitation",
                        "    of petroleum resources.\"",
                        "    Norwegian Petroleum Directorate, 1984",
                        "",
                        "b) \"Guidelines for design of steel structures\"",
                        "    Norwegian Petroleum Directorate, 1989"}},
    };
    // clang-format on
    return codes;
}

// Positions in sub count from 1, so "HKV-wo-UCSHR05" is cut to "HKV" and finds that row. The first
// match wins, hence no two rows may share a name. Callers have to test for null.
const DesignCode* find_design_code(TextIn name) {
    for (const DesignCode& code : design_codes())
        if (name.sub(1, 3) == code.name) return &code;
    return nullptr;
}

// A code and its variant lead to the same table: "HKV" and "HKV-wo-UCSHR05" both give "CCH".
Text<3> result_table(TextIn code) {
    const DesignCode* found = find_design_code(code);
    return found == nullptr ? "" : found->results;
}

// A linear search of the row's short list. USP and OSP stand in the row of API alone, so HKV and
// NPD answer false for them.
bool DesignCode::checks(ModelType type) const {
    return std::ranges::find(types, type) != types.end();
}

} // namespace quav
