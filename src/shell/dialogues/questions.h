#pragma once
#include "services/text/text.h"

#include <array>
#include <functional>
#include <span>
#include <variant>
#include <vector>

// What the dialogues share: questions that offer the last answer again, and actions that are run with their arguments.
// Every question is false when the command was ended; the answer is then unchanged, and the dialogue returns.

namespace quav {

/// Reads one of some words.
/// @param choice  its number; what it holds before is offered, nothing when it is below 1
bool choose(int& choice, TextIn prompt, TextsIn words);

/// A word of a command, and the routine that goes on with it.
template <typename Routine>
struct Branch {
    const char* word;
    Routine* routine;
};

/// Reads one of the words; none when the command was ended.
/// @param choice  as for `choose`
template <typename Routine, std::size_t N>
Routine* choose_branch(int& choice, TextIn prompt, const Branch<Routine> (&branches)[N]) {
    std::array<Text<40>, N> words;
    for (std::size_t i = 0; i < N; ++i) words[i] = branches[i].word;
    return choose(choice, prompt, words) ? branches[choice - 1].routine : nullptr;
}

/// The same, and goes on.
template <std::size_t N>
void follow_branch(int& choice, TextIn prompt, const Branch<void()> (&branches)[N]) {
    if (const auto routine = choose_branch(choice, prompt, branches)) routine();
}

/// Reads a name, or one of some words that stand for several objects. A word may be abbreviated, but an object with
/// exactly the typed name comes first, and a text that is longer than the word is a name.
/// @param choice  as for `choose`; 0 for a name
/// @param answer  the word or the name
/// @param key     the names in the database, such as "RES.NAME"
bool choose_or_name(int& choice, TextOut answer, TextIn prompt, TextsIn words, const char* key);

/// Read a value and offer the one that the variable holds, unless that is no good offer.
bool ask(TextOut text, TextIn prompt, bool offer_blank = false);
bool ask(int& value, TextIn prompt, bool offered = true);
bool ask(float& value, TextIn prompt, bool offered = true);

/// Read a value without offering any.
bool ask_new(TextOut text, TextIn prompt);
bool ask_new(int& value, TextIn prompt);
bool ask_new(float& value, TextIn prompt);

/// Asks until an answer is accepted. A refused one is taken back, and a person at a terminal is asked again as often as
/// it takes. From a pipe the third ends the command, as wrong words do, and in a command file the first.
/// @param accepts  tells the user why not
/// @param items    what the question reads
bool ask_until(const std::function<bool()>& question, const std::function<bool()>& accepts, int items = 1);

/// Reads a value until it is accepted.
bool ask_until(float& value, TextIn prompt, const std::function<bool(float)>& accepts, bool offered = true);

/// Tells the user something; false, for `ask_until`.
bool refuse(TextIn reason);
/// For `ask_until`, about an answer that the action would refuse and with it all that was answered before: a person
/// gives another one. Where nobody can, it is left to the action.
bool check_early(const std::function<bool()>& is_good, TextIn reason);

/// Whether a results file was read; if not, the user is told to do so.
bool results_file_there();

/// A value that an action finds in the parameter store.
struct Argument {
    TextIn key;
    std::variant<TextIn, int, float, std::span<const int>, std::span<const float>, TextsIn> value;
};

/// Runs an action with these arguments and no others; a list without values is left out.
void run_action(TextIn name, const std::vector<Argument>& arguments = {});

/// Take what an action answered under a key. False, and the value stays, when it left no answer.
bool take_answer(TextIn key, int& value);
bool take_answer(TextIn key, float& value);
bool take_answer(TextIn key, TextOut text);
/// The same for several values; the result is their number.
int take_answers(TextIn key, std::span<int> values);
int take_answers(TextIn key, std::span<float> values);
int take_answers(TextIn key, TextsOut texts);

} // namespace quav
