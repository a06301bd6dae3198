/*
 * Reads integers, reals and texts, and converts between numbers and their written form. Each NXT
 * reader notes whether a default is on offer, shows the question to the picture window, fills a
 * Question with callbacks and hands it to ask. The callbacks capture local variables by reference,
 * which works because ask runs them before the reader returns. Numbers go through TXTNUM, and its
 * callers add the limits of their type.
 */
#include "command/values.h"

#include "command/input.h"
#include "command/reading.h"
#include "command/state.h"
#include "graphics/picwin/picwin.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/text/editing.h"
#include "services/text/helpers.h"
#include "services/text/numbers.h"

#include <cmath>
#include <limits>

namespace quav {

namespace {

/// A real with so many digits, without the zeros that say nothing.
std::string show_real(float value, int digits) {
    const std::string edited = edit_general(value, 0, digits);
    const std::size_t begin = edited.find_first_not_of(' ');
    const std::size_t end = std::min(edited.find_first_of(" E", begin), edited.size());
    std::string number = edited.substr(begin, end - begin);
    // Zeros are taken only from the digits before a blank or E, so an exponent keeps its own:
    // 0.1500000E+10 becomes 0.15E+10. One digit stays behind the point, as in 1.0.
    const std::size_t point = number.find('.');
    while (number.size() > point + 2 && number.back() == '0') number.pop_back();
    return number + TextIn(edited).str().substr(std::min(end, TextIn(edited).trimmed().size()));
}

std::string quoted_text(const std::string& value) {
    // Leaves room for two outer quotes and for every character doubled: 3 characters get 8 places.
    std::string quoted(2 * value.size() + 2, ' ');
    QUOTXT(value, TextOut(quoted.data(), quoted.size()));
    return TextIn(quoted).str();
}

/// Tells the picture window what is asked for.
void show_question(TextIn prompt, TextIn default_text, TextIn kind) {
    const CommandLanguage& s = command_language();
    // Has to run before ask, which switches default_on back to true and adds to the accepted text.
    STALIN(prompt, "?", accepted_text());
    QSTTXT(s.input_unit, default_text, s.default_on ? 0 : -1, kind);
}

} // namespace

std::string journal_real(float value) {
    const std::string shown = show_real(value, 7);
    int status = 0;
    // Nine digits are enough to bring back any IEEE single. 16777218 needs them, because seven
    // digits would give 16777220.
    return TXTRVL(shown, status) == value ? shown : show_real(value, 9);
}

void REASHW(TextOut result, float value) {
    result = show_real(value, 7);
}

double TXTNUM(TextIn text, int& status) {
    return TXTDBL(text, status);
}

float TXTRVL(TextIn text, int& status) {
    const double value = TXTNUM(text, status);
    // The range is checked before the cast, as converting a double beyond the float range is
    // undefined. The comparison is also false for a NaN, which ends as a bad number.
    if (std::abs(value) <= std::numeric_limits<float>::max()) return static_cast<float>(value);
    status = io_bad_number;
    return 0;
}

int TXTIVL(TextIn text, int& status) {
    const int limit = command_language().max_int;
    const double value = TXTNUM(text, status);
    if (status != 0) return 0;
    // Written as a negation so that a NaN is caught too, before the cast to int. With the limit
    // 999999, 2000000 returns 999999 and a status; 2.5 passes here and returns 2 with the fraction
    // status.
    if (!(std::abs(value) <= limit)) {
        status = text_number_too_large;
        return value < 0 ? -limit : limit;
    }
    const int whole = static_cast<int>(value);
    if (whole != value) status = text_number_has_fraction;
    return whole;
}

void TXTCAS(TextIn option) {
    const std::string word = StrUpperDup(option.view());
    const bool upper = TextIn(word) == "UPPER";
    if (!upper && TextIn(word) != "INPUT") {
        MSGPUT("Illegal case option: $$$$$");
        MSGFTX(option);
        MSGSYS("TXTCAS");
    }
    command_language().upper_case = upper;
}

void take_typed(TextOut field, TextIn typed) {
    field = typed;
    // The comparison comes after the assignment because it is the field that may have cut the
    // text.
    if (TextIn(field) != typed) tell(1, {typed, "is taken as", field});
}

void NXTINT(int& value, int default_value, TextIn prompt) {
    const bool default_on = command_language().default_on;
    const std::string default_text = default_on ? std::to_string(default_value) : "?";
    show_question(prompt, default_text, "Integer");
    Question question;
    question.prompt = prompt_text(prompt.view(), default_text, default_on);
    question.end_indent = 3;
    int answer = 0;
    if (default_on) {
        question.take_default = [&] {
            answer = default_value;
            // An empty answer is journalled as the value itself, so a replay does not depend on
            // the default of that moment.
            log_full(default_text);
        };
    }
    question.explain = [](const std::optional<std::string>&) {
        MSGLIN("   GIVE");
        MSGLIN("       <INTEGER>");
    };
    question.take = [&](const std::string& item) -> std::vector<std::string> {
        int status = 0;
        answer = TXTIVL(item, status);
        if (status == 0) return {};
        return {refused(item, status == text_number_too_large      ? "TOO LARGE <INTEGER>"
                              : status == text_number_has_fraction ? "IS <REAL>, NOT <INTEGER>"
                                                                   : "ILLEGAL <INTEGER>")};
    };
    // answer may hold the rest of a refused try, such as 2 from "2.5", so it is copied only on
    // success.
    if (ask(question)) value = answer;
}

void NXTREA(float& value, float default_value, TextIn prompt) {
    const bool default_on = command_language().default_on;
    const std::string default_text = default_on ? show_real(default_value, 7) : "?";
    show_question(prompt, default_text, "Real");
    Question question;
    question.prompt = prompt_text(prompt.view(), default_text, default_on);
    float answer = 0;
    if (default_on) {
        question.take_default = [&] {
            answer = default_value;
            log_full(journal_real(default_value));
        };
    }
    question.explain = [](const std::optional<std::string>&) {
        MSGLIN("   GIVE");
        MSGLIN("       <REAL>");
    };
    question.take = [&](const std::string& item) -> std::vector<std::string> {
        int status = 0;
        answer = TXTRVL(item, status);
        if (status != 0) return {refused(item, "ILLEGAL <REAL>")};
        // The journal gets the accepted value instead of the typed spelling: "235" becomes 235.0.
        log_full(journal_real(answer));
        return {};
    };
    if (ask(question)) value = answer;
}

void NXTTXT(TextOut text, int& n, TextIn default_text, TextIn prompt) {
    const bool default_on = command_language().default_on;
    const std::string value(default_text.trimmed()); // a copy: both texts may be the same variable
    const std::string shown = default_on ? quoted_text(value) : "?";
    show_question(prompt, shown, "Text");
    Question question;
    question.prompt = prompt_text(prompt.view(), shown, default_on);
    question.blank_is_answer = true;
    if (default_on) {
        question.take_default = [&] {
            text = value;
            n = static_cast<int>(value.size());
            // Unlike the numbers, a text may need quotes to be read back as one item, so log_full
            // would not do.
            log_default(value);
        };
    }
    question.explain = [](const std::optional<std::string>&) {
        MSGLIN("   GIVE");
        MSGLIN("       TEXT");
    };
    question.take = [&](const std::string& item) -> std::vector<std::string> {
        take_typed(text, item);
        // Counts the characters given, even when the field holds fewer.
        n = static_cast<int>(item.size());
        return {};
    };
    // The result is not needed: the callbacks write to the caller's variables directly, and only
    // when an answer is taken.
    ask(question);
}

} // namespace quav
