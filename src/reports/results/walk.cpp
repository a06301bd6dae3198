/*
 * Runs through the stored results of the current design code, decides for each one whether it is
 * printed or counted as left out, and calls the listing's callbacks at the right moments.
 * `print_results` checks that there are results and starts a `Walk`, which keeps the state of one
 * run: the lines printed, the counts by reason, the models already printed and the largest
 * UCshr05. For a listing by model the line and left-out counts start again with each table, while
 * the printed models and the largest UCshr05 hold for the whole run. Notes and the last counts
 * come after the loop.
 */
#include "reports/results/walk.h"

#include "capacity/transfer/outdated.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "reports/sortingchoice.h"
#include "services/output/messages.h"
#include "services/text/editing.h"

#include <algorithm>
#include <array>
#include <limits>
#include <optional>
#include <set>

namespace quav {

namespace {

using Unit = ResultListing::Unit;

/// Which results the user wants to see.
struct Limits {
    std::optional<int> entries;
    std::optional<float> maximum;
    std::optional<float> minimum;
    bool only_worst = SortingChoice("WORST-RES").word == "WORST-RES";

    Limits() {
        if (const SortingChoice choice("MAX-ENTRIES"); choice.is_number()) entries = choice.integer;
        if (const SortingChoice choice("MAX-VALUE"); choice.is_number()) maximum = choice.real;
        if (const SortingChoice choice("MIN-VALUE"); choice.is_number()) minimum = choice.real;
    }
};

/// Results left out, by reason.
class LeftOut {
public:
    void add(Left reason) { ++counts_.at(static_cast<std::size_t>(reason)); }
    /// "      Ignored:      3 Instances referenced INACTIVE CM's.", for each count above 0.
    std::vector<std::string> lines(const std::vector<Left>& order) const {
        // Indexed by the value of `Left`, so the texts must stand in the order of its enumerators,
        // and `counts_` needs one place for each.
        static constexpr const char* texts[] = {
            "Instances did not contain the SORT PARAMETER", "Instances had sort parameter VALUE ABOVE MAX",
            "Instances had sort parameter VALUE BELOW MIN", "Instances referenced INACTIVE CM's.",
            "Instances referenced INACTIVE RESULTCASES.",   "Ignored for the print of worst loadcase.",
        };
        std::vector<std::string> lines;
        for (const Left reason : order) {
            const auto i = static_cast<std::size_t>(reason);
            if (counts_[i] > 0) lines.push_back("      Ignored: " + edit_integer(counts_[i], 6) + " " + texts[i]);
        }
        return lines;
    }

private:
    std::array<int, 6> counts_{};
};

class Walk {
public:
    Walk(const ResultListing& table, const std::string& records, TextIn code)
        : table_(table), code_(code), count_(records_in(records)), records_(records, code) {}

    void run() {
        const bool for_models = table_.unit == Unit::model;
        for (int i = 1; i <= count_; ++i) {
            // A full table ends the walk, except in a listing by model, where the next model
            // starts again from zero lines.
            if (report_.ended() || (full() && !for_models)) break;
            const Result result = records_.read(i, table_.order);
            const std::optional<Left> left = left_out(result);
            // The table is opened before the result is counted, because `open` clears the counts
            // of a model's table. A result that is itself left out can therefore open a table and
            // be the first one counted under it.
            if (begins_table(result, left)) open(result);
            if (left)
                left_out_.add(*left);
            else if (!full())
                print(result);
        }
        // No result has the value: the report says so.
        if (!begun_ && !full() && table_.unit == Unit::report) open(records_.read(1, table_.order));
        if (!begun_) return tell_nothing_printed();
        // Counts belong to the last model's table and so come before the notes; in the other
        // listings they follow the notes.
        if (for_models) print_left_out();
        print_notes();
        if (!for_models) print_left_out();
        report_.note(note_of_outdated_loads());
    }

private:
    bool full() const { return limits_.entries && printed_ >= *limits_.entries; }

    // Both limits are inclusive: with MAX-VALUE 1.0 a value of 1.0 is kept and 1.2 is left out. A
    // result without a value becomes NaN, for which both comparisons are false, so only
    // `no_parameter` can catch a missing sort parameter.
    bool fails(Left test, const Result& result) const {
        constexpr float none = std::numeric_limits<float>::quiet_NaN(); // is on neither side of a limit
        const float value =
            result.sort_parameter != nullptr ? result.value(*result.sort_parameter).value_or(none) : none;
        switch (test) {
        case Left::no_parameter:
            return result.sort_parameter == nullptr;
        case Left::above_maximum:
            return limits_.maximum && value > *limits_.maximum;
        case Left::below_minimum:
            return limits_.minimum && value < *limits_.minimum;
        case Left::inactive_model:
            return !result.model_selected;
        case Left::inactive_case:
            return !result.resultcase_selected;
        case Left::not_worst:
            // The first printed result of a model counts as its worst, so the choice rests on the
            // order of the records. A result that fails another test does not use up its model,
            // since only `print` adds to the set.
            return limits_.only_worst && printed_models_.contains(result.model_record);
        }
        return false;
    }

    std::optional<Left> left_out(const Result& result) const {
        for (const Left test : table_.tests)
            if (fails(test, result)) return test;
        return std::nullopt;
    }

    // Models are told apart by a change from the previous table's record, so the results of one
    // model must follow each other to share a table. A listing by result never opens one here; its
    // `print` callback gets the flag for the start of the report instead.
    bool begins_table(const Result& result, std::optional<Left> left) const {
        if (left == Left::no_parameter) return false; // the value heads a column
        if (table_.unit == Unit::report) return !begun_;
        return table_.unit == Unit::model && result.model_record != model_ && left != Left::inactive_model;
    }

    void open(const Result& first) {
        if (table_.unit == Unit::model) {
            // The previous model's counts must be printed before they are cleared for the new
            // table.
            if (begun_) print_left_out();
            left_out_ = {};
            printed_ = 0;
        }
        table_.open(report_, first, !begun_);
        // Set after the callback, which needs to know whether anything came before it.
        begun_ = true;
        model_ = first.model_record;
    }

    void print(const Result& result) {
        table_.print(report_, result, !begun_);
        begun_ = true;
        ++printed_;
        printed_models_.insert(result.model_record);
        // Only printed results count towards the shear note, whatever value the listing is sorted
        // on.
        for (const CheckParameter& factor : result.check->usage_factors)
            if (factor.name == "UCshr05")
                largest_shear_ = std::max(largest_shear_, result.value(factor).value_or(0.0F));
    }

    void print_left_out() {
        const std::vector<std::string> lines = left_out_.lines(table_.told);
        // The listing for the whole report gets its free line even when nothing was left out, a
        // model's table only when there are counts to print.
        if (table_.unit == Unit::report || (table_.unit == Unit::model && !lines.empty())) report_.line();
        for (const std::string& line : lines) report_.line(line);
    }

    void print_notes() {
        // The shear note needs a printed UCshr05 above 1; the variant's note depends on the code
        // alone. With that code both can appear if `note_in_variant` is set, the shear note first.
        if (largest_shear_ > 1 && (table_.note_in_variant || code_ != HKV_without_half_shear)) print_note(table_.note);
        if (code_ == HKV_without_half_shear) print_note(table_.variant_note);
    }

    void print_note(const std::vector<std::string>& lines) {
        if (lines.empty()) return;
        constexpr std::ptrdiff_t shortest = 6;
        const auto free_lines = std::ranges::count(lines, "");
        // Asks for at least 6 lines: a note of three lines asks for 6, and so does `shear_note`
        // with its six.
        report_.keep(static_cast<int>(std::max(std::ssize(lines) - free_lines, shortest)));
        if (table_.unit != Unit::result) report_.line(); // a result that is a table of its own ends with a free line
        for (const std::string& line : lines)
            report_.line(line.ends_with('=') ? line + edit_exponent(largest_shear_, 10, 3, 1) : line);
        if (table_.unit == Unit::model) report_.line();
    }

    // All six reasons are told here, whatever the listing has in `told`. The counts cover the
    // whole run, since no table was opened to clear them.
    void tell_nothing_printed() const {
        MSGPUT("No Code Check results in current selections.");
        for (const std::string& line : left_out_.lines({Left::no_parameter, Left::above_maximum, Left::below_minimum,
                                                        Left::inactive_model, Left::inactive_case, Left::not_worst}))
            MSGPUT(line);
        MSGUSE(1);
    }

    const ResultListing& table_;
    Text<14> code_;
    int count_;
    ResultRecords records_;
    Limits limits_;
    Report report_;
    LeftOut left_out_;
    int printed_ = 0; ///< in the report, or in the table of a model
    bool begun_ = false;
    int model_ = -1;
    std::set<int> printed_models_;
    float largest_shear_ = 0;
};

} // namespace

// `print_note` finds the place for the number by the "=" at the very end of the first line; even a
// space after it would leave the number out.
const std::vector<std::string> shear_note{
    "NOTE!!  Maximum UCshr05 =",
    "UCshr05 > 1.0 indicates that the structure is too shear stiff. This means that",
    "the interaction equations (HKV-RP-K407 Sec 7.7) forming UCint are strictly not",
    "valid. The stiffener's effective shear area need to be reduced to account for",
    "the interaction of the shear with the moment and axial force in the stiffener.",
    "This may be achieved by e.g. reducing the stiffener's web height.",
};

void print_results(const ResultListing& table) {
    const Text<14> code = design_code();
    const std::string records = result_table(code).str();
    // Past this check there is at least one record, which `Walk::run` needs when it reads record 1
    // for a table without lines.
    if (records.empty() || records_in(records) == 0) {
        MSGPUT("No $$$ results exist, use RUN CODE-CHECK.");
        MSGFTX(Text<3>(code));
        MSGUSE(2);
        return;
    }
    Walk(table, records, code).run();
}

} // namespace quav
