/*
 * Holds the question loop behind the typed readers, with helpers for prompts, lists and refusals.
 * ask reads an item and passes it to the callbacks of the Question until one settles it, the
 * command is aborted or max_tries is reached.
 */
#include "command/reading.h"

#include "command/alternatives.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/state.h"
#include "services/text/helpers.h"

#include <algorithm>

namespace quav {

bool ask(const Question& question) {
    CommandLanguage& s = command_language();
    bool answered = false;
    for (int tries = 1; !answered;) {
        bool help = false;
        GETPAR(question.prompt, help);
        if (!s.going_on) break;
        const std::string item(ITEM().view());
        // A quoted blank has a blank item but leaves its quotes in the accepted text, so only that
        // text tells it from an empty answer.
        const bool given = question.blank_is_answer ? !s.accepted.back().text.empty() : !TextIn(item).blank();
        std::vector<std::string> refusal;
        if (given && !help) {
            refusal = question.take(item);
            answered = refusal.empty();
        } else if (!given && question.take_default) {
            question.take_default();
            answered = true;
        } else if (help || tries < s.max_tries) {
            // A command file ends here, and nothing that it shows tells what was asked.
            if (!help && !INTRAC())
                MSGLIN("   NO DEFAULT FOR: " + question.prompt.substr(0, question.prompt.find('?')));
            question.explain(help ? std::optional(item.substr(0, item.size() - 1)) : std::nullopt);
        }
        if (answered) break;
        leave_out_of_lesson();
        // Requests for help are free; only failed answers count. With max_tries 3 the third
        // failure clears going_on, which ends the command.
        if (!help && tries == s.max_tries) {
            drop_item();
            s.going_on = false;
            break;
        }
        if (!help) ++tries;
        for (const std::string& line : refusal) MSGLIN(line);
        NEWTRY(1);
        s.ready = true;
    }
    // The next reader goes on in the same line and offers its default again. Callers must
    // therefore read default_on before they call ask.
    s.new_line = false;
    s.default_on = true;
    if (!answered) MSGLIN(std::string(static_cast<std::size_t>(question.end_indent), ' ') + "END COMMAND");
    return answered;
}

std::string prompt_text(std::string_view prompt, std::string_view default_text, bool default_on) {
    std::string text = TextIn(prompt).str() + "? ";
    if (!default_on) return text;
    return text + "/" + std::string(without_leading_blanks(TextIn(default_text).trimmed())) + "/ ";
}

int count_of(TextsIn words, int n) {
    return std::clamp(n, 0, static_cast<int>(words.size()));
}

// An empty beginning lists every word. n is not limited here, so it must not exceed the size of
// the list.
bool list_words(TextsIn words, int n, std::string_view beginning, int indent) {
    bool any = false;
    for (int i = 0; i < n; ++i) {
        const TextIn word = words[static_cast<std::size_t>(i)];
        if (!beginning.empty() && !ABBCHK(beginning, word)) continue;
        MSGLIN(std::string(static_cast<std::size_t>(indent), ' ') + word.str());
        any = true;
    }
    return any;
}

std::string refused(std::string_view item, std::string_view text) {
    return "   ?" + std::string(item) + "?  " + std::string(text);
}

} // namespace quav
