/*
 * Puts one question whose answer is a word from a fixed list or, if the caller allowed it
 * beforehand, an integer, a real or a text. ALTINT, ALTREA and ALTTXT set flags in the shared
 * command-language state, NXTALT turns them into a Question with callbacks for default, help and
 * typed item, and ask runs the dialogue. A typed value stays in that state, where ALTGTI, ALTGTR
 * and ALTGTT fetch it after NXTALT has answered 0. The flags hold for one question, so they must
 * be set again before each NXTALT that needs them.
 */
#include "command/alternatives.h"

#include "command/input.h"
#include "command/reading.h"
#include "command/state.h"
#include "command/values.h"
#include "graphics/picwin/picwin.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/text/numbers.h"

#include <algorithm>

namespace quav {

namespace {

/// The value given last, which is offered when no word is.
std::string last_value(const TypedAnswer& typed) {
    if (typed.integer_allowed) return std::to_string(typed.integer);
    if (!typed.real_allowed) return typed.text_allowed ? typed.text : "";
    Text<24> shown;
    REASHW(shown, typed.real);
    return shown.str();
}

/// Takes an item that selects no word. Otherwise the result says why it is no number either, when one is allowed.
std::optional<std::string> take_value(TypedAnswer& typed, const std::string& item) {
    // An empty result means the item was taken. A returned string means it was refused, and that
    // string is itself empty when no number was allowed.
    int status = 0;
    std::string reason;
    if (typed.integer_allowed) {
        const int value = TXTIVL(item, status);
        if (status == 0) {
            typed.integer = value;
            typed.text_length = -1;
            return {};
        }
        // With integers allowed, "1.5" ends here with the fraction status and is told as a real,
        // not as an illegal integer.
        reason = status == text_number_too_large      ? "OR TOO LARGE <INTEGER>"
                 : status == text_number_has_fraction ? "OR <REAL>, NOT <INTEGER>"
                                                      : "OR ILLEGAL <INTEGER>";
    } else if (typed.real_allowed) {
        const float value = TXTRVL(item, status);
        if (status == 0) {
            typed.real = value;
            // Marks the answer as a number, which ALTGTT reports as length -1.
            typed.text_length = -1;
            // The journal gets the value in its normal form instead of the typed one: "1e3" is
            // kept as 1000.0.
            log_full(journal_real(value));
            return {};
        }
        reason = "OR ILLEGAL <REAL>";
    }
    // A failed number may still pass as a text, because ALTINT and ALTREA leave an earlier ALTTXT
    // in force.
    if (!typed.text_allowed) return reason;
    typed.text = item;
    typed.text_length = static_cast<int>(item.size());
    return {};
}

} // namespace

void PRMTXT(TextOut out, int& length, TextIn prompt, TextIn default_text, bool default_on) {
    const std::string text = prompt_text(prompt.view(), default_text.view(), default_on);
    out = text;
    // The length never exceeds the room in out: a prompt of 30 characters in a text of 20 gives
    // 20.
    length = std::min(static_cast<int>(text.size()), out.length());
}

void ALTINT() {
    TypedAnswer& typed = command_language().typed;
    typed.integer_allowed = true;
    typed.real_allowed = false;
}

void ALTREA() {
    TypedAnswer& typed = command_language().typed;
    typed.real_allowed = true;
    typed.integer_allowed = false;
}

void ALTTXT() {
    TypedAnswer& typed = command_language().typed;
    typed.text_allowed = true;
    typed.integer_allowed = false;
    typed.real_allowed = false;
}

int ALTGTI() {
    return command_language().typed.integer;
}

float ALTGTR() {
    return command_language().typed.real;
}

void ALTGTT(TextOut text, int& n) {
    TypedAnswer& typed = command_language().typed;
    take_typed(text, typed.text);
    n = typed.text_length;
}

void ALTDFR(float value) {
    command_language().typed.real = value;
}

void NXTNDF() {
    command_language().default_on = false;
}

void NXTSDF() {
    command_language().default_on = true;
}

void NXTALT(int& ialt, int idef, TextIn prompt, TextsIn alternatives, int n) {
    CommandLanguage& s = command_language();
    TypedAnswer& typed = s.typed;
    const int count = count_of(alternatives, n);
    // An index outside the list is pulled to its nearest end: with three words 9 becomes 3, and -2
    // becomes 0, which stands for the last value.
    const int default_index = std::clamp(idef, 0, count);
    const bool value_allowed = typed.integer_allowed || typed.real_allowed || typed.text_allowed;
    const std::string value = last_value(typed);
    // Default 0 offers the last value, so it needs a kind of value that may be typed.
    if (s.default_on && default_index == 0 && !value_allowed) {
        MSGPUT("NUMERIC DEFAULT ILLEGAL");
        MSGSYS("NXTALT");
    }
    const auto word = [&](int number) { return alternatives[static_cast<std::size_t>(number - 1)]; };
    const std::string default_text = default_index > 0 ? word(default_index).str() : value;
    STALIN(prompt, "?", accepted_text());
    QSTALT(s.input_unit, alternatives, count, value, s.default_on ? default_index : -1, value_allowed, true);

    Question question;
    question.prompt = prompt_text(prompt.view(), default_text, s.default_on);
    int answer = 0;
    if (s.default_on) {
        question.take_default = [&] {
            answer = default_index;
            if (default_index > 0) {
                FULLOG(default_text);
            } else if (typed.real_allowed) {
                log_full(journal_real(typed.real));
            } else {
                log_default(value);
            }
        };
    }
    question.explain = [&](const std::optional<std::string>& help) {
        MSGLIN("   GIVE");
        if (value_allowed) {
            MSGLIN(typed.integer_allowed ? "       <INTEGER>" : typed.real_allowed ? "       <REAL>" : "       <TEXT>");
        }
        if (!help || !list_words(alternatives, count, *help, 7)) MSGLIN("       <ALTERNATIVE>");
    };
    question.take = [&](const std::string& item) -> std::vector<std::string> {
        // Matches the item as typed, not in capitals, so that "ie" can select "ie" where the list
        // also holds "Ie". A negative result, several candidates, counts as no word here.
        answer = std::max(MATALT(s.item_as_typed, alternatives, count), 0);
        if (answer > 0) {
            FULLOG(word(answer));
            return {};
        }
        const auto no_number = take_value(typed, item);
        if (!no_number) return {};
        const bool ambiguous = MATALT(item, alternatives, count) < 0;
        std::vector<std::string> refusal = {
            refused(item, ambiguous ? "NOT UNIQUE ALTERNATIVE" : "ILLEGAL ALTERNATIVE")};
        // Seven blanks cover the three in front of the item, its two question marks and the two
        // behind it, so the second reason stands under the first: for "1.5" it begins after 10
        // blanks.
        if (!no_number->empty()) refusal.push_back(std::string(item.size() + 7, ' ') + *no_number);
        return refusal;
    };
    const bool answered = ask(question);
    typed.integer_allowed = typed.real_allowed = typed.text_allowed = false;
    // Left alone when the command was ended, so the caller's value survives.
    if (answered) ialt = answer;
}

} // namespace quav
