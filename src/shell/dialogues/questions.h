#pragma once
#include "services/text/text.h"

#include <algorithm>
#include <functional>
#include <span>
#include <variant>
#include <vector>

// What the dialogues share: questions that offer the last answer again, and actions that are run with their arguments.
// Every question is false when the command was ended; the answer is then unchanged, and the dialogue returns.

namespace quav {

/// A word of a command.
using Word = Text<40>;

/// Reads one of some words and offers the one that the variable holds. Blank offers none, and stands for a name or a
/// number that was typed in place of a word.
bool choose(Word& word, TextIn prompt, const std::vector<Word>& words);
/// The same by the word's number, for a list that is made at run time; below 1 offers none.
bool choose(int& choice, TextIn prompt, TextsIn words);

/// The words of a table.
template <typename Rows>
std::vector<Word> words_of(const Rows& rows) {
    std::vector<Word> words;
    for (const auto& row : rows) words.emplace_back(row.word);
    return words;
}

/// Reads the word of a table's row; null when the command was ended.
template <typename Row, std::size_t N>
const Row* choose_row(Word& word, TextIn prompt, const Row (&rows)[N]) {
    if (!choose(word, prompt, words_of(rows))) return nullptr;
    return std::ranges::find_if(rows, [&word](const Row& row) { return word == row.word; });
}

/// A word of a command, and the routine that goes on with it.
template <typename Routine>
struct Branch {
    const char* word;
    Routine* routine;
};

/// Reads one of the words and goes on.
template <std::size_t N>
void follow_branch(Word& word, TextIn prompt, const Branch<void()> (&branches)[N]) {
    if (const auto* branch = choose_row(word, prompt, branches)) branch->routine();
}

/// Reads a name, or one of some words that stand for several objects. A word may be abbreviated, but an object with
/// exactly the typed name comes first, and a text that is longer than the word is a name.
/// @param word    as for `choose`
/// @param answer  the word or the name
/// @param key     the names in the database, such as "RES.NAME"
bool choose_or_name(Word& word, TextOut answer, TextIn prompt, const std::vector<Word>& words, const char* key);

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
