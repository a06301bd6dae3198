#pragma once
#include "services/text/text.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace quav {

/// A question that a reader asks until it has an answer, at most `max_tries` times.
struct Question {
    std::string prompt; ///< as shown, with the default
    /// Takes the default for an empty answer; not set when none is offered.
    std::function<void()> take_default;
    /// Says what is wanted; `help` holds the characters in front of the "?" when help was asked for.
    std::function<void(const std::optional<std::string>& help)> explain;
    /// Takes an answer, or says why not. Lines are shown below each other, the first behind the answer.
    std::function<std::vector<std::string>(const std::string& item)> take;
    bool blank_is_answer = false; ///< a quoted blank is an answer, too
    int end_indent = 5;           ///< of "END COMMAND"
};

/// True when an answer was taken; otherwise the command has ended.
bool ask(const Question& question);

/// A prompt with its default: "Name? /default/ ", or "Name? " without one.
std::string prompt_text(std::string_view prompt, std::string_view default_text, bool default_on);

/// The text that stands for the accepted value of a real in the journal: as it is shown, with more digits when the
/// same value would not come back from that.
std::string journal_real(float value);

/// The number of words that a list really has.
int count_of(TextsIn words, int n);
/// Lists the words that begin as the user typed; false when there is none.
bool list_words(TextsIn words, int n, std::string_view beginning, int indent);

/// "   ?item?  text"
std::string refused(std::string_view item, std::string_view text);

} // namespace quav
