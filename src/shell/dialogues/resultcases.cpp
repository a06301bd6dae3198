/*
 * Creates resultcases and changes existing ones. Both dialogues check the name by running a read
 * action, collect the other answers, and run the storing action last, so a command that is ended
 * halfway stores nothing. Because each action resets the parameter store, what the read action
 * answered must be taken before limit_states runs its own action. Limit states are handled as
 * numbers from 1 into a word list that depends on the current design code.
 */
#include "command/alternatives.h"
#include "model/designcodes.h"
#include "services/output/messages.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <vector>

namespace quav {

namespace {

/// What a resultcase can stand for under the current design code.
struct LimitStates {
    std::vector<Text<10>> words;
    bool unused = false; ///< the code's checks do not look at them; the last word is "NONE"
    // Also the number of the last word, as choices count from 1; it is the one of "NONE" when the
    // list is unused.
    int last() const { return static_cast<int>(words.size()); }
};

LimitStates limit_states() {
    run_action("QUAV+GET+CODE");
    Text<16> name;
    take_answer("CODE", name);
    const DesignCode* code = find_design_code(name);
    LimitStates states;
    // Without a known code, "NONE" is the single choice and unused stays false, so no note is
    // shown about it.
    if (code == nullptr) return {{"NONE"}};
    for (const CodeLimitState& state : code->limit_states) states.words.emplace_back(state.name);
    states.unused = !code->asks_limit_state;
    if (states.unused) states.words.emplace_back("NONE");
    return states;
}

/// Reads a limit state; the user is told when it will have no effect.
bool ask_limit_state(int& choice, TextIn prompt, const LimitStates& states) {
    if (!choose(choice, prompt, states.words)) return false;
    // With two states and "NONE" added, last() is 3: choosing 3 passes silently, while 1 or 2
    // brings the note and is accepted all the same.
    if (!states.unused || choice == states.last()) return true;
    tell_lines(1, {"Limit-state kind not used by current", "HKV code (RP-K407).", " "});
    return true;
}

/// Looks for a resultcase; what is known of it can then be taken as the action's answer.
bool exists(TextIn name) {
    // Starts as a failure, so a read action that leaves no RESERR counts as not found.
    int status = -1;
    run_action("QUAV+READ+RES", {{"NAMRES", name}});
    take_answer("RESERR", status);
    return status == 0;
}

// Three lists in step: entry i of each belongs to the same basic resultcase, so they must grow
// together.
struct Combination {
    std::vector<Text<8>> names;
    std::vector<float> factors;
    std::vector<float> phases;
};

/// Reads basic resultcases with their factors until END. False also when there is nothing to combine.
bool ask_combination(std::size_t maximum, Combination& parts) {
    while (true) {
        Word word;
        Text<8> name;
        const auto next_name = [&] {
            // Set anew for each try, since the question changes it. END is offered only once there
            // is a part, so an empty answer cannot finish an empty combination.
            word = parts.names.empty() ? "" : "END";
            return choose_or_name(word, name, "Name of basic resultcase or END", {"END"}, "RES.NAME");
        };
        // END is tested first and is never looked up as a resultcase.
        if (!ask_until(next_name, [&] { return word == "END" || exists(name) || refuse("Resultcase does not exist"); }))
            return false;
        if (word == "END") return !parts.names.empty();
        float factor = 1;
        float phase = 0;
        if (!ask(factor, "Basic resultcase factor") || !ask(phase, "Basic resultcase phase angle (degrees)"))
            return false;
        // With a maximum of 500, the 501st name is refused after its factor and phase were read.
        // The false result makes the caller drop the whole combination.
        if (parts.names.size() == maximum) {
            MSGPUT("ERROR: max number of resultcases is $$$$$$");
            MSGFIN(static_cast<int>(maximum));
            MSGUSE(2);
            return false;
        }
        parts.names.push_back(name);
        parts.factors.push_back(factor);
        parts.phases.push_back(phase);
    }
}

} // namespace

void create_resultcase() {
    struct Defaults {
        Word type = "STATIC";
        int limit_state = 1;
        Word composition = "BASIC";
    };
    // Lives as long as the program. The questions write straight into it, so an answer is offered
    // next time even if the command is ended later on.
    static Defaults last;

    Text<8> name;
    if (!ask_until([&] { return ask_new_name(name, "Enter resultcase name "); },
                   [&] { return !exists(name) || refuse("Resultcase already exists"); }))
        return;
    Text<60> text;
    if (!ask_new(text, "Enter resultcase description ")) return;
    if (!choose(last.type, "Enter resultcase type", {"STATIC", "COMPLEX", "SCAN"})) return;
    const LimitStates states = limit_states();
    // "NONE" is offered whenever the code does not use limit states, whatever was chosen last.
    if (states.unused) last.limit_state = states.last();
    // The number may stem from a code with a longer list: 4 is no position among three states, so
    // the first is offered.
    if (last.limit_state > states.last()) last.limit_state = 1;
    if (!ask_limit_state(last.limit_state, "Enter resultcase limit-state kind", states)) return;
    if (!choose(last.composition, "BASIC or COMBINATION resultcase", {"BASIC", "COMBINATION"})) return;
    Combination parts;
    if (last.composition == "COMBINATION" && !ask_combination(500, parts)) return;

    // For a BASIC resultcase the parts are empty: NBCRES is 0 and the three lists are not put into
    // the store.
    run_action("QUAV+CREA+RES", {{"NAMRES", name},
                                 {"TXTRES", text},
                                 {"CPXRES", last.type},
                                 {"LIMRES", states.words[static_cast<std::size_t>(last.limit_state - 1)]},
                                 {"NBCRES", static_cast<int>(parts.names.size())},
                                 {"BRNAMS", parts.names},
                                 {"BRFACT", std::span<const float>(parts.factors)},
                                 {"BRPHAS", std::span<const float>(parts.phases)}});
}

void change_resultcase() {
    static Text<8> last;
    Text<8> name;
    const auto ask_name = [&] {
        // Each try offers the last accepted name again, not the one just refused.
        name = last;
        return ask(name, "Enter resultcase name ", true);
    };
    if (!ask_until(ask_name, [&] { return exists(name) || refuse("Resultcase does not exist"); })) return;
    last = name;
    Text<72> text;
    Text<10> limit_state;
    // These answers come from the read action in exists and must be taken before limit_states
    // resets the store.
    take_answer("TXTRES", text);
    take_answer("LIMRES", limit_state);
    if (!ask(text, "Enter new resultcase description ", true)) return;
    const LimitStates states = limit_states();
    // A stored limit state that matches no word gives a number below 1; raising it to 1 keeps the
    // index further down valid.
    int choice = std::max(MATALT(limit_state, states.words, states.last()), 1);
    if (!ask_limit_state(choice, "Enter new resultcase limit-state kind", states)) return;
    run_action("QUAV+CHNG+RES",
               {{"NAMRES", name}, {"TXTRES", text}, {"LIMRES", states.words[static_cast<std::size_t>(choice - 1)]}});
}

} // namespace quav
