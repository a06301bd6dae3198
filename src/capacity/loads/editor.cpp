/*
 * Turns typed answers into a factor and a term for each component and part of a load. EDTCML lets
 * the user choose a component, then calls edit for each part that the load's kind has. edit
 * changes the pair inside LoadChange directly, so answers for a component chosen twice build on
 * each other. What was answered before the command ended is still returned.
 */
#include "capacity/loads/editor.h"

#include "command/alternatives.h"
#include "command/journal.h"
#include "command/values.h"
#include "model/modelload.h"

#include <algorithm>

namespace quav {
namespace {

/// Asks for a new value of one part of a component; nothing changes when the command has ended, or when the user only
/// accepts what is offered.
/// @param differs  among the models: the old value is that of the first one
void edit(float old, float& factor, float& term, bool create, bool differs, TextIn prompt) {
    constexpr std::array<Text<8>, 3> ways = {"ADD", "MULTIPLY", "PICK"};
    const float value = factor * old + term;
    int way = 3;
    if (!create) {
        ALTREA();
        ALTDFR(value);
        NXTALT(way, differs ? 1 : 0, prompt, ways, 3);
        if (TRMNAT()) return;
    }
    float answer = 0;
    if (way == 3 && differs) NXTNDF();
    if (way == 0)
        answer = ALTGTR();
    else if (way == 1)
        NXTREA(answer, 0, "<New_value> = <Old_value> + <Add_value>, Enter <Add_value>");
    else if (way == 2)
        NXTREA(answer, 1, "<New_value> = <Old_value> * <factor>, Enter <factor>");
    else
        NXTREA(answer, value, prompt);
    // The number of way 0 came with the menu, after which the end of the command was already
    // checked.
    if (way != 0 && TRMNAT()) return;
    if (way == 1) {
        term += answer;
    } else if (way == 2) {
        // Both are scaled, as the answer multiplies the value edited so far: after ADD 2, MULTIPLY
        // 4 gives factor 4 and term 8, so an old 1 becomes 12.
        factor *= answer;
        term *= answer;
    } else if (create || differs || answer != value) {
        // Factor 0 drops the old value, so models with different values all get the answer.
        factor = 0;
        term = answer;
    }
}

} // namespace

LoadChange EDTCML(TextIn mode, int kind, TextsIn component_names, const std::array<std::span<const float>, 3>& values,
                  std::span<const int> differs) {
    const std::size_t n = component_names.size();
    std::vector<Text<8>> alternatives;
    for (std::size_t i = 0; i < n; ++i) alternatives.emplace_back(component_names[i]);
    alternatives.emplace_back("END");
    std::vector<bool> edited(n + 1, false); // never END
    constexpr const char* part_names[] = {"STATIC", "REAL", "IMAGINARY"};
    LoadChange change;
    // Factor 1 and term 0 leave alone what is not asked for.
    change.factors.fill(std::vector<float>(n, 1));
    change.terms.fill(std::vector<float>(n, 0));
    while (true) {
        // The extra last entry stays false, so the search still succeeds when all components are
        // edited, and END is offered.
        const auto next = std::ranges::find(edited, false) - edited.begin();
        int choice = 0;
        NXTALT(choice, static_cast<int>(next) + 1, "Select load component or END", alternatives,
               static_cast<int>(alternatives.size()));
        if (TRMNAT()) return change;
        const std::size_t i = static_cast<std::size_t>(choice) - 1;
        if (i == n) return change;
        for (std::size_t p = 0; p < values.size(); ++p) {
            if (!has_part(kind, p)) continue;
            edit(values[p][i], change.factors[p][i], change.terms[p][i], mode == "CREATE", differs[i] != 0,
                 "Enter value of " + alternatives[i].str() + " (" + part_names[p] + " part)");
            if (TRMNAT()) return change;
        }
        edited[i] = true;
    }
}

} // namespace quav
