#include "command/input.h"
#include "command/state.h"
#include "services/text/helpers.h"

// What was accepted, as the journal will hold it: full words, and texts that are read as one item again.

namespace quav {

namespace {

/// The longest journal line that other programs of the family read.
constexpr std::size_t journal_line_length = 512;

} // namespace

void keep_journal_lines_short() {
    if (accepted_text().size() > journal_line_length) log_beginning(1);
}

std::string journal_form(std::string_view value) {
    if (TextIn(value).blank()) return "' '";
    const bool plain = value.find_first_of(" ,;'?$") == std::string_view::npos && value.front() != '%' &&
                       value.front() != '!' && value.find(abort_command) == std::string_view::npos;
    if (plain) return std::string(value);
    std::string quoted = "'";
    for (const char c : value) quoted.append(c == '\'' ? 2 : 1, c);
    return quoted + "'";
}

void log_full(std::string text) {
    CommandLanguage& s = command_language();
    if (s.accepted.empty()) s.accepted.emplace_back();
    s.accepted.back().text = std::move(text);
    keep_journal_lines_short();
}

void log_default(std::string_view value) {
    CommandLanguage& s = command_language();
    const bool small_letters = StrUpperDup(value) != value;
    // A line read in capitals cannot hold this text: the replay takes the default again.
    log_full(small_letters && s.upper_case ? "" : journal_form(value));
    AcceptedItem& item = s.accepted.back();
    if (item.text.empty()) item.separator = ',';
    item.starts_line = small_letters && !s.upper_case;
}

void FULLOG(TextIn text) {
    const std::string_view word = without_leading_blanks(text.trimmed());
    // A quoted text is one item already, unless a single quote stands inside.
    bool one_item = word.size() >= 2 && word.front() == '\'' && word.back() == '\'';
    for (std::size_t i = 1; one_item && i + 1 < word.size(); ++i) {
        if (word[i] == '\'') one_item = ++i + 1 < word.size() && word[i] == '\'';
    }
    log_full(one_item ? std::string(word) : journal_form(word));
}

void PUTTXT(TextIn text) {
    const std::string_view word = without_leading_blanks(text.trimmed());
    if (word.empty()) return;
    CommandLanguage& s = command_language();
    s.accepted.push_back({' ', journal_form(word.substr(0, word.find(' '))), false});
    s.may_take_back = true;
    keep_journal_lines_short();
}

void drop_item() {
    CommandLanguage& s = command_language();
    if (!s.accepted.empty()) s.accepted.pop_back();
}

} // namespace quav
