/*
 * Puts the dialogues' questions to the user and carries arguments and answers between them and the
 * actions through the parameter store. A question passes its variable as both the offer and the
 * place for the answer, then asks TRMNAT whether the command was ended. The routines that repeat a
 * question work on top of these and take a callback that judges the answer. An action's answers
 * have to be taken before the next run_action, which resets the store.
 */
#include "shell/dialogues/questions.h"

#include "command/alternatives.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/values.h"
#include "femodel/resultsfile.h"
#include "model/tables/fields.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "shell/actions.h"

namespace quav {

namespace {

/// Puts values of every type into the parameter store.
struct Put {
    // The overload is picked by the type that the argument's variant holds, so an int goes to
    // XSPINT and a span of floats to XSPRVC.
    TextIn key;
    int status = 0;

    void operator()(TextIn text) { XSPTXT(key, text, status); }
    void operator()(int value) { XSPINT(key, value, status); }
    void operator()(float value) { XSPREA(key, value, status); }
    void operator()(std::span<const int> values) { put(XSPIVC, values); }
    void operator()(std::span<const float> values) { put(XSPRVC, values); }
    void operator()(TextsIn texts) { put(XSPTVC, texts); }

private:
    template <typename Values>
    void put(void (*routine)(TextIn, Values, int, int&, int&), Values values) {
        int stored = 0;
        if (values.size() > 0) routine(key, values, static_cast<int>(values.size()), stored, status);
    }
};

/// Whether the item that selected a word is a name all the same.
bool is_name(TextIn item, TextIn word, const char* key) {
    const std::size_t length = item.trimmed().size();
    // An empty item means that the offered word was accepted. An item as long as the word is the
    // word typed in full.
    if (length == 0 || length == word.trimmed().size()) return false;
    // For the word GROUP, the item GROUP1 is longer and so a name, while GR is a name only if the
    // database has exactly GR under this key.
    return length > word.trimmed().size() || NamedField(key).find(item) != -1;
}

} // namespace

bool choose(Word& word, TextIn prompt, const std::vector<Word>& words) {
    int choice = 0;
    if (!word.blank()) {
        // Turns the word into its number counted from 1: OFF in {ON, OFF} gives 2. A word that is
        // not in the list gives one more than the size, here 3, which the next check catches.
        choice = static_cast<int>(std::find(words.begin(), words.end(), word) - words.begin()) + 1;
        if (choice > static_cast<int>(words.size())) {
            MSGPUT("Not in its list: " + word.str());
            MSGSYS("choose");
        }
    }
    if (!choose(choice, prompt, words)) return false;
    // A choice of 0 means that something other than a listed word was typed, which callers see as
    // a blank word.
    word = choice > 0 ? words[static_cast<std::size_t>(choice - 1)] : "";
    return true;
}

bool choose(int& choice, TextIn prompt, TextsIn words) {
    if (choice < 1) NXTNDF();
    NXTALT(choice, choice, prompt, words, static_cast<int>(words.size()));
    return !TRMNAT();
}

bool choose_or_name(Word& word, TextOut answer, TextIn prompt, const std::vector<Word>& words, const char* key) {
    // Has to precede the question, as it lets a text be typed where a word is expected; ALTGTT
    // fetches that text below.
    ALTTXT();
    if (!choose(word, prompt, words)) return false;
    if (word.blank()) {
        int ignored = 0;
        ALTGTT(answer, ignored);
    } else if (is_name(ITEM(), word, key)) {
        // Blanking the word makes this case look to callers like a name that matched no word at
        // all.
        word = "";
        take_typed(answer, ITEM());
        FULLOG(ITEM());
    } else {
        // The answer is filled here too, so a caller that needs only the text need not look at the
        // word.
        answer = word;
    }
    return true;
}

bool ask(TextOut text, TextIn prompt, bool offer_blank) {
    int ignored = 0;
    if (text.blank() && !offer_blank) NXTNDF();
    NXTTXT(text, ignored, text, prompt);
    return !TRMNAT();
}

bool ask(int& value, TextIn prompt, bool offered) {
    if (!offered) NXTNDF();
    NXTINT(value, value, prompt);
    return !TRMNAT();
}

bool ask(float& value, TextIn prompt, bool offered) {
    if (!offered) NXTNDF();
    NXTREA(value, value, prompt);
    return !TRMNAT();
}

bool ask_new(TextOut text, TextIn prompt) {
    // Needed although ask does the same for a blank text: a text that already holds something
    // would otherwise be offered.
    NXTNDF();
    return ask(text, prompt);
}

bool ask_new(int& value, TextIn prompt) {
    return ask(value, prompt, false);
}

bool ask_new(float& value, TextIn prompt) {
    return ask(value, prompt, false);
}

bool ask_until(const std::function<bool()>& question, const std::function<bool()>& accepts, int items) {
    constexpr int most_tries = 3;
    // A question that returns false ends the loop without calling accepts.
    for (int tries = 1; question(); ++tries) {
        if (accepts()) return true;
        NEWTRY(items);
        // Without a person, refusals 1 and 2 lead to another try and refusal 3 ends the command.
        if (tries < most_tries || person_answers()) continue;
        end_command();
        MSGLIN("     END COMMAND");
        break;
    }
    return false;
}

bool ask_until(float& value, TextIn prompt, const std::function<bool(float)>& accepts, bool offered) {
    float answer = value;
    const auto question = [&] {
        // Set back before each try, so that a refused number is not offered the next time.
        answer = value;
        return ask(answer, prompt, offered);
    };
    if (!ask_until(question, [&] { return accepts(answer); })) return false;
    value = answer;
    return true;
}

bool refuse(TextIn reason) {
    tell(1, reason);
    return false;
}

bool check_early(const std::function<bool()>& is_good, TextIn reason) {
    // The order matters: is_good is not called when no person answers, and the reason is told only
    // after it fails.
    return !person_answers() || is_good() || refuse(reason);
}

bool results_file_there() {
    follow_results_file();
    if (!results_file_open()) NOVQN();
    return results_file_open();
}

void run_action(TextIn name, const std::vector<Argument>& arguments) {
    // Comes before the arguments are stored; afterwards it would wipe them out.
    TBRSET();
    for (const Argument& argument : arguments) std::visit(Put{argument.key}, argument.value);
    APMAIN(name);
}

bool take_answer(TextIn key, int& value) {
    // Read into a local first, so that the caller's value survives a failed fetch.
    int answer = 0;
    int status = 0;
    XSGINT(key, answer, status);
    if (status == store_ok) value = answer;
    return status == store_ok;
}

bool take_answer(TextIn key, float& value) {
    float answer = 0;
    int status = 0;
    XSGREA(key, answer, status);
    if (status == store_ok) value = answer;
    return status == store_ok;
}

bool take_answer(TextIn key, TextOut text) {
    // The text is fetched straight into the caller's variable, so a missing key is sorted out
    // beforehand.
    if (!TbIsDefined(key)) return false;
    int status = 0;
    XSGTXT(key, text, status);
    return status == store_ok;
}

int take_answers(TextIn key, std::span<int> values) {
    int count = 0;
    int status = 0;
    // The size of the span is passed as the most values that there is room for.
    XSGIVC(key, values, static_cast<int>(values.size()), count, status);
    return count;
}

int take_answers(TextIn key, std::span<float> values) {
    int count = 0;
    int status = 0;
    XSGRVC(key, values, static_cast<int>(values.size()), count, status);
    return count;
}

int take_answers(TextIn key, TextsOut texts) {
    int count = 0;
    int status = 0;
    XSGTVC(key, texts, static_cast<int>(texts.size()), count, status);
    return count;
}

} // namespace quav
