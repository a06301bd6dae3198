#pragma once
#include "services/text/text.h"

#include <span>
#include <vector>

// What the combinations among the resultcases consist of.

namespace quav {

/// A resultcase and what it consists of.
struct ResultCase {
    struct Part {
        Text<8> name;
        float factor = 0;
        float phase = 0; ///< degrees
    };

    Text<8> name;
    int number = 0; ///< in the results file; 0 when that does not have it any more, below 0 for the user's own
    int kind = 0;   ///< 0 static, 1 complex, 2 both
    bool selected = false;
    bool combined = false;
    std::vector<Part> parts; ///< of a combination

    /// Whether its loads come from the stresses of the open results file.
    bool is_on_file() const { return !combined && number > 0; }
    /// Whether a results file had it, and the open one does not have it any more.
    bool is_former() const { return number == 0; }
};
/// All resultcases: first the basic ones, then the combinations, each behind those that it consists of.
std::vector<ResultCase> all_resultcases();

/// One of them by its name; nullptr when there is none.
const ResultCase* find_resultcase(TextIn name, std::span<const ResultCase> resultcases);
/// The resultcases in front of one of them: all that it can consist of.
std::span<const ResultCase> those_before(const ResultCase& resultcase, std::span<const ResultCase> resultcases);

} // namespace quav
