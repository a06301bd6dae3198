/*
 * Finds the alternative that a possibly abbreviated word means. match grades one pair without
 * regard to case, and MATALT ranks the grades over the list; ABBCHK accepts any grade but none.
 */
#include "command/alternatives.h"
#include "command/reading.h"
#include "services/text/helpers.h"

namespace quav {

namespace {

enum class Match { none, weak, strong, exact };

/// Compares a word with an alternative part by part; the parts stand between hyphens.
Match match(TextIn word, TextIn alternative) {
    // "D-N" fits "DO-NEXT-FROM-FILE": at the hyphen of the word the rest of "DO" is skipped, then
    // N meets N and the word is used up, which is a strong match.
    const TextIn w = word.trimmed();
    const TextIn a = alternative.trimmed();
    bool shortened = false;
    int i = 1;
    int j = 1;
    while (true) {
        if (UPCHAR(w.at(i)) == UPCHAR(a.at(j))) {
            if (i >= w.length() || j >= a.length()) break;
            ++i;
            ++j;
        } else if (w.at(i) == '-') {
            while (a.at(j) != '-' && a.at(j) != ' ') ++j;
            if (a.at(j) != '-') return Match::none;
            shortened = true;
            ++i;
            ++j;
        } else {
            return Match::none;
        }
    }
    // Equal length alone is not enough: "D-FILES" and "DO-FILE" both have seven characters, but a
    // part was shortened.
    if (a.length() == w.length() && !shortened) return Match::exact;
    return a.length() < w.length() ? Match::weak : Match::strong;
}

} // namespace

int MATALT(TextIn word, TextsIn alternatives, int n) {
    int exact = 0;
    int candidates = 0;
    int strong = 0;
    int last = 0;
    int last_strong = 0;
    for (int i = 1; i <= count_of(alternatives, n); ++i) {
        const TextIn alternative = alternatives[static_cast<std::size_t>(i - 1)];
        if (!word.blank() && word == alternative) return i; // "ie" and "Ie" are two results
        const Match m = match(word, alternative);
        if (m == Match::exact && exact == 0) exact = i;
        if (m == Match::none) continue;
        ++candidates;
        last = i;
        if (m == Match::strong) {
            ++strong;
            last_strong = i;
        }
    }
    // "SE" fits both SELECT and SET and gives -2; no candidate gives 0.
    if (exact > 0) return exact;
    if (candidates == 1) return last;
    return strong == 1 ? last_strong : -candidates;
}

bool ABBCHK(TextIn word, TextIn alternative) {
    return match(word, alternative) != Match::none;
}

} // namespace quav
