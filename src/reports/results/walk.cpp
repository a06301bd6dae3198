#include "reports/results/walk.h"

#include "codecheck/options.h"
#include "database/keys.h"
#include "database/records.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "reports/results/box.h"
#include "services/math/integers.h"
#include "services/output/messages.h"
#include "services/text/editing.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <set>

namespace quav {

namespace {

using Unit = ResultTable::Unit;

constexpr TextIn variant = "HKV-wo-UCSHR05";

/// A choice of DEFINE SORTING: a word, or a number when the word is "VALUE".
struct SortingChoice {
    Text<10> word;
    int integer = 0;
    float real = 0;

    explicit SortingChoice(TextIn setting) {
        int status = 0;
        MASOPL(2, setting, word, integer, real, status);
    }
    bool is_number() const { return word == "VALUE"; }
};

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

/// The result records of a design code.
class Results {
public:
    Results(const std::string& table, TextIn code)
        : names_{table + ".REF", table + ".BCM", table + ".CCT", table + ".RSK", table + ".RCK",
                 table + ".KID", table + ".PHS", table + ".REA", table + ".CHR"},
          code_(code) {}

    struct Selected {
        Result result;
        bool model = false;
        bool resultcase = false;
    };

    /// The result at a position of the order, and whether what it belongs to is selected.
    Selected read(int position, ResultTable::Order order) {
        const bool by_value = order == ResultTable::Order::by_value;
        NamedField& key = by_value ? by_value_ : by_model_;
        int record = -1;
        DSADIX(key.table(), key.number(), by_value ? JNONE : from_first, position, record);

        Selected read;
        Result& result = read.result;
        result.code = code_;
        const Check& check = checks_.try_emplace(check_.text<8>(record).str(), check_.text<8>(record)).first->second;
        result.check = &check.result_check;
        result.phase = phase_.real(record);
        result.values = reals_.reals(record);
        const CheckParameter* parameter = check.real_at(parameter_.integer(record));
        if (parameter != nullptr && result.value(*parameter)) result.sort_parameter = parameter;
        std::vector<Text<8>> texts = texts_.texts<8>(record);
        texts.resize(3);
        result.status = texts[0];
        result.limit_state = texts[1];
        result.local_buckling = texts[2];

        // By their names: what stands in a file about records may be wrong.
        result.model = model_.text<16>(record);
        result.model_record = model_name_.find(result.model);
        if (result.model_record != -1) {
            result.type = model_type_.text<3>(result.model_record);
            read.model = model_mark_.integer(result.model_record) == 1;
        }
        CONCBR(2, result.model, result.resultcase, reference_.text<24>(record));
        if (const int resultcase = case_name_.find(result.resultcase); resultcase != -1) {
            result.complex = case_complex_.integer(resultcase) != 0;
            read.resultcase = case_mark_.integer(resultcase) == 1;
        }
        return read;
    }

private:
    /// A check's dictionary, read once.
    struct Check {
        explicit Check(TextIn name) {
            for (const CheckParameter& parameter : check_parameters(name)) {
                positions.push_back(parameter.real ? static_cast<int>(result_check.reals.size()) : -1);
                if (!parameter.real) continue;
                result_check.reals.push_back(parameter);
                if (is_usage_factor(parameter.name)) result_check.usage_factors.push_back(parameter);
            }
        }
        /// The real parameter at a position of the dictionary, from 1.
        const CheckParameter* real_at(int position) const {
            if (position < 1 || position > static_cast<int>(positions.size())) return nullptr;
            const int i = positions[static_cast<std::size_t>(position - 1)];
            return i < 0 ? nullptr : &result_check.reals[static_cast<std::size_t>(i)];
        }
        ResultCheck result_check;
        std::vector<int> positions; ///< among the reals, -1 for a text
    };

    std::array<std::string, 9> names_;
    Text<14> code_;
    std::map<std::string, Check> checks_;
    NamedField reference_{names_[0].c_str()}, model_{names_[1].c_str()}, check_{names_[2].c_str()},
        by_value_{names_[3].c_str()}, by_model_{names_[4].c_str()}, parameter_{names_[5].c_str()},
        phase_{names_[6].c_str()}, reals_{names_[7].c_str()}, texts_{names_[8].c_str()};
    NamedField model_name_{"BCM.NAME"}, model_type_{"BCM.TYP"}, model_mark_{"BCM.TAG"};
    NamedField case_name_{"RES.NAME"}, case_complex_{"RES.CPLX"}, case_mark_{"RES.TAG"};
};

class Walk {
public:
    Walk(const ResultTable& table, const std::string& records, TextIn code)
        : table_(table), code_(code), records_(records_in(records)), results_(records, code) {}

    void run() {
        const bool for_models = table_.unit == Unit::model;
        for (int i = 1; i <= records_ && !report_.ended(); ++i) {
            if (full() && !for_models) break;
            const auto read = results_.read(i, table_.order);
            const Result& result = read.result;
            const std::optional<Left> left = left_out(read);
            if (begins_table(result, left)) open(result);
            if (left)
                left_out_.add(*left);
            else if (!full())
                print(result);
        }
        if (!begun_) return tell_nothing_printed();
        if (for_models) print_left_out();
        print_notes();
        if (!for_models) print_left_out();
    }

private:
    bool full() const { return limits_.entries && printed_ >= *limits_.entries; }

    bool fails(Left test, const Results::Selected& read) const {
        const Result& result = read.result;
        const std::optional<float> value =
            result.sort_parameter != nullptr ? result.value(*result.sort_parameter) : std::nullopt;
        switch (test) {
        case Left::no_parameter:
            return result.sort_parameter == nullptr;
        case Left::above_maximum:
            return limits_.maximum && value && *value > *limits_.maximum;
        case Left::below_minimum:
            return limits_.minimum && value && *value < *limits_.minimum;
        case Left::inactive_model:
            return !read.model;
        case Left::inactive_case:
            return !read.resultcase;
        case Left::not_worst:
            return limits_.only_worst && printed_models_.contains(result.model_record);
        }
        return false;
    }

    std::optional<Left> left_out(const Results::Selected& read) const {
        for (const Left test : table_.tests)
            if (fails(test, read)) return test;
        return std::nullopt;
    }

    bool begins_table(const Result& result, std::optional<Left> left) const {
        switch (table_.unit) {
        case Unit::report:
            return !begun_;
        case Unit::model:
            return result.model_record != model_ && left != Left::inactive_model && left != Left::no_parameter;
        case Unit::result:
            return false;
        }
        return false;
    }

    void open(const Result& first) {
        if (table_.unit == Unit::model) {
            if (begun_) print_left_out();
            left_out_ = {};
            printed_ = 0;
        }
        table_.open(report_, first, !begun_);
        begun_ = true;
        model_ = first.model_record;
    }

    void print(const Result& result) {
        table_.print(report_, result, !begun_);
        begun_ = true;
        ++printed_;
        printed_models_.insert(result.model_record);
        for (const CheckParameter& factor : result.check->usage_factors)
            if (factor.name == "UCshr05")
                largest_shear_ = std::max(largest_shear_, result.value(factor).value_or(0.0F));
    }

    void print_left_out() {
        const std::vector<std::string> lines = left_out_.lines(table_.told);
        if (!lines.empty()) leave_line();
        for (const std::string& line : lines) report_.line(line);
    }

    void print_notes() {
        if (largest_shear_ > 1 && (table_.note_in_variant || code_ != variant)) print_note(table_.note);
        if (code_ == variant) print_note(table_.variant_note);
    }

    /// What is printed of a single result ends with a free line.
    void leave_line() {
        if (table_.unit != Unit::result) report_.line();
    }

    void print_note(const std::vector<std::string>& lines) {
        if (lines.empty()) return;
        report_.keep(static_cast<int>(lines.size()) + 1);
        leave_line();
        for (const std::string& line : lines)
            report_.line(line.ends_with('=') ? line + edit_exponent(largest_shear_, 10, 3, 1) : line);
    }

    void tell_nothing_printed() const {
        MSGPUT("No Code Check results in current selections.");
        for (const std::string& line : left_out_.lines({Left::no_parameter, Left::above_maximum, Left::below_minimum,
                                                        Left::inactive_model, Left::inactive_case, Left::not_worst}))
            MSGPUT(line);
        MSGUSE(1);
    }

    const ResultTable& table_;
    Text<14> code_;
    int records_;
    Results results_;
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

const std::vector<std::string> shear_note{
    "NOTE!!  Maximum UCshr05 =",
    "UCshr05 > 1.0 indicates that the structure is too shear stiff. This means that",
    "the interaction equations (HKV-RP-K407 Sec 7.7) forming UCint are strictly not",
    "valid. The stiffener's effective shear area need to be reduced to account for",
    "the interaction of the shear with the moment and axial force in the stiffener.",
    "This may be achieved by e.g. reducing the stiffener's web height.",
};

void print_results(const ResultTable& table) {
    Text<14> code;
    int status = 0;
    CURCOD(1, code, status);
    const std::string records = result_table(code).str();
    if (records.empty() || records_in(records) == 0) {
        MSGPUT("No $$$ results exist, use RUN CODE-CHECK.");
        MSGFTX(Text<3>(code));
        MSGUSE(1);
        return;
    }
    Walk(table, records, code).run();
}

void SRTHDR(Report& report) {
    const auto number = [](const SortingChoice& choice, const std::string& shown) {
        return choice.is_number() ? shown : choice.word.str();
    };
    const SortingChoice entries("MAX-ENTRIES"), maximum("MAX-VALUE"), minimum("MIN-VALUE");
    const Box box{.columns = 63, .right = 35};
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

bool is_usage_factor(TextIn name) {
    return name.view().starts_with("UC");
}

void put_value(Report& report, int field, const CheckParameter& parameter, const Result& result) {
    const std::optional<float> held = result.value(parameter);
    if (!held) return report.put_text(field, "  ----");
    const float value = *held;
    if (!is_usage_factor(parameter.name)) return report.put(field, value);
    // Where a resistance is almost nothing, the factor is large: its order matters, not its decimals.
    constexpr int width = 6;
    for (const int decimals : {2, 1, 0})
        if (const std::string text = edit_fixed(value, width, decimals); !text.starts_with('*'))
            return report.put_text(field, text);
    report.put_text(field, value > 0 ? ">99999" : "<-9999");
}

void put_phase(Report& report, int field, const Result& result) {
    if (result.complex) report.put(field, nearest_integer(result.phase).value_or(0));
}

} // namespace quav
