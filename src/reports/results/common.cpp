/*
 * Holds what the brief and the longer tables of results share: two boxes of texts and the way
 * single values go into a field. Box lays its lines out by fixed column positions, whereas
 * put_value looks for a form of the number that fits. The functions write straight to the report
 * they are given, so the caller decides where the output stands.
 */
#include "reports/results/common.h"

#include "reports/sortingchoice.h"
#include "services/math/integers.h"
#include "services/text/editing.h"

namespace quav {

namespace {

/// A box around lines of two texts:
///
///     +--------------------------+
///     ! Left          ! Right    !
///     +--------------------------+
struct Box {
    std::size_t columns; ///< of the whole box
    std::size_t right;   ///< where the right text begins

    // Needs at least two columns, since the subtraction is unsigned.
    std::string border() const { return "+" + std::string(columns - 2, '-') + "+"; }
    std::string line(std::string left, const std::string& text) const {
        // Fills up or cuts the left text. With right 35 and columns 63 it takes 34 characters, the
        // right text begins at 35 and the closing mark is the 63rd.
        left.resize(right - 1, ' ');
        left += text;
        left.resize(columns - 1, ' ');
        return left + "!";
    }
};

} // namespace

void SRTHDR(Report& report) {
    // A choice can hold a word in place of a number; then the word is shown and the edited number
    // is dropped.
    const auto number = [](const SortingChoice& choice, const std::string& shown) {
        return choice.is_number() ? shown : choice.word.str();
    };
    const SortingChoice entries("MAX-ENTRIES"), maximum("MAX-VALUE"), minimum("MIN-VALUE");
    const Box box{.columns = 63, .right = 35};
    // Covers the seven lines printed below, from the empty one before the box to the empty one
    // after it.
    report.keep(7);
    report.line();
    report.line(box.border());
    report.line(box.line("! Sorting Parameter: " + SortingChoice("PARAMETER").word.str(),
                         "! Max Entries: " + number(entries, edit_integer(entries.integer, 10))));
    report.line(box.line("! Sorting Order    : " + SortingChoice("ORDER").word.str(),
                         "! Max Value  : " + number(maximum, edit_exponent(maximum.real, 10, 3, 1))));
    report.line(box.line("!", "! Min Value  : " + number(minimum, edit_exponent(minimum.real, 10, 3, 1))));
    report.line(box.border());
    report.line();
}

void print_result_box(Report& report, const Result& result, bool complex, bool with_limit_state) {
    const Box box{.columns = 64, .right = 41};
    // A phase without a nearest integer is shown as 0.
    const int phase = nearest_integer(result.phase).value_or(0);
    report.line(box.border());
    report.line(box.line("! Capacity Model   : " + result.model.str(), "! Type       : " + result.type.str()));
    report.line(box.line("! Resultcase Name  : " + result.resultcase.str(),
                         with_limit_state ? "! Limit-State: " + result.limit_state.str() : "!"));
    report.line(box.line("! Code Check Status: " + result.status.str(),
                         complex ? "! Phase angle: " + edit_integer(phase, 4) : "!"));
    report.line(box.border());
    report.line();
}

std::string result_heading(const Result& result) {
    return Text<3>(result.code).str() + " Code Check Results";
}

void put_value(Report& report, int field, const CheckParameter& parameter, const Result& result) {
    const std::optional<float> held = result.value(parameter);
    if (!held) return report.put_text(field, "  ----");
    const float value = *held;
    if (!is_usage_factor(parameter.name)) return report.put(field, value);
    // Where a resistance is almost nothing, the factor is large: its order matters, not its decimals.
    constexpr int width = 6;
    // Takes the most decimals that fit; stars mean that the text is too long. 1234.56 needs seven
    // characters with two decimals, so it goes out as 1234.6.
    for (const int decimals : {2, 1, 0})
        if (const std::string text = edit_fixed(value, width, decimals); !text.starts_with('*'))
            return report.put_text(field, text);
    // Does not fit even without decimals, so only the side on which it lies is told.
    report.put_text(field, value > 0 ? ">99999" : "<-9999");
}

void put_phase(Report& report, int field, const Result& result) {
    // For other results the field stays empty, which keeps them apart from a phase of 0.
    if (result.complex) report.put(field, nearest_integer(result.phase).value_or(0));
}

} // namespace quav
