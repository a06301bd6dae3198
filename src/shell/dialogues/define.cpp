/*
 * Defines factors, phase angles and tolerances, and leads to the dialogues for sorting and check
 * options. For a factor or tolerance, MIRT+DEF runs twice: with GET to learn the present value,
 * which is then offered, and with DEFINE to store the answer. Both runs must name the same option
 * and type, so these arguments are built once and shared. Choices are kept in `last` between
 * calls.
 */
#include "command/alternatives.h"
#include "model/designcodes.h"
#include "services/output/messages.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

#include <array>
#include <vector>

namespace quav {

namespace {

struct Defaults {
    Word option = "LIMIT-STATE-FACTOR";
    Word tolerance = "COORDINATE";
    Word stepping = "CONSTANT";
    std::array<float, 3> angles = {0, 345, 45}; ///< first, last and step
    // Position in the table of design codes, counted from 1. It belongs with `limit_state`, which
    // has a meaning only within that code.
    int code = 1;
    int limit_state = 1;
};
Defaults last;

/// The names of design codes or limit states, as alternatives.
template <typename Named>
std::vector<Text<20>> names_of(const Named& all) {
    std::vector<Text<20>> names;
    for (const auto& each : all) names.emplace_back(each.name);
    return names;
}

void define_limit_state_factors() {
    Text<20> current;
    run_action("QUAV+GET+CODE");
    take_answer("CODE", current);
    const std::span codes = design_codes();
    const DesignCode* offered = find_design_code(current);
    // The distance from the start of the table plus 1 is the number of the code, so the first code
    // gives 1. It holds because find_design_code points into the same table; a code it does not
    // know gives 0 and no offer.
    int choice = offered == nullptr ? 0 : static_cast<int>(offered - codes.data()) + 1;
    if (!choose(choice, "Enter design code factor is associated with", names_of(codes))) return;
    const DesignCode& code = codes[static_cast<std::size_t>(choice - 1)];
    // The user is told, but the dialogue goes on and the factor can still be stored.
    if (!code.asks_limit_state) tell_lines(1, {"Limit-state factors not used by current", "HKV code (RP-K407).", " "});
    // The state used last is offered only for the same code. In another code its number would
    // stand for a different state, or for none, so the first is offered.
    int state = choice == last.code ? last.limit_state : 1;
    if (!choose(state, "Specify limit-state/condition", names_of(code.limit_states))) return;
    // Stored together once both are chosen, so the pair in `last` stays a match.
    last.code = choice;
    last.limit_state = state;

    const CodeLimitState& limit_state = code.limit_states[static_cast<std::size_t>(state - 1)];
    const Argument option{"DEFOPT", "LIMIT-STATE-FACTOR"};
    const Argument of_code{"CODE", code.name};
    const Argument of_state{"LSNAM", limit_state.name};
    run_action("MIRT+DEF", {option, {"DEFGET", "GET"}, of_code, of_state});
    std::vector<float> factors(limit_state.factors.size());
    // Number of factors that the action answered. With one known out of two, the first is offered
    // and the second must be typed.
    const auto known = static_cast<std::size_t>(take_answers("LSFACT", factors));
    for (std::size_t i = 0; i < factors.size(); ++i)
        if (!ask(factors[i], limit_state.factors[i].prompt, i < known)) return;
    run_action("MIRT+DEF", {option,
                            {"DEFGET", "DEFINE"},
                            of_code,
                            of_state,
                            {"NFACT", static_cast<int>(factors.size())},
                            {"LSFACT", std::span<const float>(factors)}});
}

void define_load_display_factor() {
    const Argument option{"DEFOPT", "LOAD-DISPLAY-FACTOR"};
    run_action("MIRT+DEF", {option, {"DEFGET", "GET"}});
    float factor = 0;
    // False when no factor was answered; the 0 above is then not offered.
    const bool known = take_answer("FACTOR", factor);
    if (ask(factor, "Specify value of load display factor", known))
        run_action("MIRT+DEF", {option, {"DEFGET", "DEFINE"}, {"FACTOR", factor}});
}

bool ask_constant_stepping(std::vector<float>& angles) {
    // A copy that the questions write into through the references below. It replaces last.angles
    // after the third answer, so leaving midway keeps the old three.
    std::array<float, 3> range = last.angles;
    auto& [first, end, step] = range;
    if (!ask(first, "First phase angle (degrees)") || !ask(end, "Last phase angle (degrees)") ||
        !ask(step, "Phase angle step (degrees)"))
        return false;
    last.angles = range;
    // Sends first, last and step as they are: 0, 1999 and 1 stay three numbers and are not spread
    // out into 2000 angles.
    angles.assign(range.begin(), range.end());
    return true;
}

/// Reads angles until END.
bool ask_angles(std::vector<float>& angles) {
    while (true) {
        // Set again in each round because choose overwrites it. END is thus the offer at each
        // question, and an empty line closes the list.
        Word word = "END";
        ALTREA();
        if (!choose(word, angles.empty() ? "First phase angle (degrees)" : "Next phase angle (degrees) or END",
                    {"END"}))
            return false;
        // END before the first angle gives false, and the caller then defines nothing.
        if (word == "END") return !angles.empty();
        // An answer other than END is an angle, and ALTGTR fetches its value.
        angles.push_back(ALTGTR());
    }
}

void define_phase_angle_stepping() {
    if (!choose(last.stepping, "Specify phase angle stepping mode", {"CONSTANT", "ARBITRARY"})) return;
    std::vector<float> angles;
    // The mode is already in `last` here, so it is offered next time even if the angles are broken
    // off.
    if (!(last.stepping == "CONSTANT" ? ask_constant_stepping(angles) : ask_angles(angles))) return;
    run_action("MIRT+DEF", {{"DEFOPT", "PHASE-ANGLE-STEPPING"},
                            {"DEFGET", "DEFINE"},
                            {"STPMOD", last.stepping},
                            {"STPDEF", std::span<const float>(angles)}});
}

void define_tolerance() {
    if (!choose(last.tolerance, "Specify tolerance type", {"COORDINATE", "ANGLE", "PARAMETER"})) return;
    const Argument option{"DEFOPT", "TOLERANCE"};
    // Goes with GET as well, because the present value asked for is that of the chosen type.
    const Argument type{"TOLTYP", last.tolerance};
    run_action("MIRT+DEF", {option, {"DEFGET", "GET"}, type});
    float value = 0;
    const bool known = take_answer("TOLVAL", value);
    if (ask(value, "Enter new tolerance value", known))
        run_action("MIRT+DEF", {option, {"DEFGET", "DEFINE"}, type, {"TOLVAL", value}});
}

const Branch<void()> options[] = {{"LIMIT-STATE-FACTOR", define_limit_state_factors},
                                  {"LOAD-DISPLAY-FACTOR", define_load_display_factor},
                                  {"PHASE-ANGLE-STEPPING", define_phase_angle_stepping},
                                  {"SORTING", DEFSRT},
                                  {"TOLERANCE", define_tolerance},
                                  {"MOMENT-CHECK-OPTION", DEFMOM},
                                  {"CODE-CHECK-OPTION", DEFCCO}};

} // namespace

void MCDEFI() {
    // The option chosen is kept, so the next define command offers it.
    follow_branch(last.option, "Define", options);
}

} // namespace quav
