/*
 * Labels the selected capacity models with a value from a code check and draws them as one
 * picture. PLOCCR() settles every reason to refuse first, then opens the picture, writes the
 * heading, and draws each model for which a label is found. Values finds a single number for a
 * model and a resultcase; worst() asks it for each selected resultcase and keeps the largest.
 * Calls to PLOBCM must run in the order begin, draw, end.
 */
#include "display/results.h"

#include "database/names.h"
#include "database/records.h"
#include "display/frame.h"
#include "display/models.h"
#include "display/texts.h"
#include "model/designcodes.h"
#include "model/tables/dictionary.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"
#include "services/text/copying.h"
#include "services/text/helpers.h"

#include <cmath>
#include <optional>
#include <string>
#include <vector>

namespace quav {

namespace {

struct {
    NamedField model{"BCM.NAME"};
    NamedField model_selected{"BCM.TAG"};
    NamedField resultcase{"RES.NAME"};
    NamedField resultcase_selected{"RES.TAG"};
} fields;

/// The values of one parameter among the results of a design code.
class Values {
public:
    // The members are set in the order of their declaration, so the name strings must stay
    // declared before the two fields that are built from their c_str(). A table "CCH" gives
    // "CCH.CCT" and "CCH.REA".
    Values(const std::string& table, TextIn parameter)
        : table_(table), parameter_(parameter.trimmed()), check_name_(table + ".CCT"), reals_name_(table + ".REA"),
          check_(check_name_.c_str()), reals_(reals_name_.c_str()) {}

    /// Nothing when the pair has no result, or its check no such parameter.
    std::optional<float> of(TextIn model, TextIn resultcase) {
        int record = -1;
        FNDPAR(table_, model, resultcase, record);
        if (record == -1) return {};
        const Text<8> check = check_.text<8>(record);
        // The place of the parameter differs from check to check, so it is looked up again when
        // the check changes. Runs of records with the same check reuse it, also when the answer
        // was that there is no such parameter.
        if (check != last_check_) {
            last_check_ = check;
            const std::vector<CheckParameter> parameters = check_parameters(check);
            // Counted from 1; anything below means that the check does not have the parameter.
            const int position = position_of(parameter_, parameters);
            place_.reset();
            if (position > 0) place_ = parameters[static_cast<std::size_t>(position - 1)];
        }
        return place_ ? real_value(*place_, reals_.reals(record)) : std::nullopt;
    }

private:
    std::string table_;
    std::string parameter_;
    std::string check_name_;
    std::string reals_name_;
    NamedField check_;
    NamedField reals_;
    Text<8> last_check_;
    std::optional<CheckParameter> place_; // in results of that check
};

/// The selected records of a table in the order of their names.
std::vector<int> selected_records(NamedField& name, NamedField& selected) {
    std::vector<int> records;
    int count = 0;
    DSNREC(name.table(), count);
    for (int index = 1; index <= count; ++index) {
        int record = -1;
        // The index runs through the names in sorted order, which need not be the order of the
        // records.
        DSADIX(name.table(), name.number(), JNONE, index, record);
        if (selected.integer(record) == 1) records.push_back(record);
    }
    return records;
}

/// A value with two digits. A usage factor just above 1 has more: a member that fails must not read 1.0.
Text<24> value_text(float value) {
    Text<24> text;
    int digits = 2;
    // Adds a digit until the text differs from 1.0: a value of 1.004 ends as "1.004", whereas
    // 0.996 may read "1.0" because it does not exceed 1.
    do REATXT(value, digits++, text);
    while (std::abs(value) > 1 && (text == "1.0" || text == "-1.0"));
    return text;
}

/// The largest value above 0 with the resultcase that gives it: "0.73 (LC1)". Nothing when the model has no result; a
/// result without a number counts as the largest.
/// @param by_size  the sign only tells a side
std::optional<Text<40>> worst(Values& values, TextIn model, const std::vector<Text<8>>& resultcases, bool by_size) {
    std::optional<Text<40>> label;
    float largest = 0;
    for (const Text<8>& resultcase : resultcases) {
        std::optional<float> value = values.of(model, resultcase);
        if (!value) continue;
        // An empty label differs from none: the model has a result, though none above 0, and is
        // still drawn with its name.
        if (!label) label = Text<40>();
        // Infinity beats every number, and the comparison below would not work with a value that
        // is not a number.
        if (!std::isfinite(*value)) value = INFINITY;
        const float size = by_size ? std::abs(*value) : *value;
        // Equal values keep the earlier resultcase: 0.734 under both LC2 and LC3 is labelled "0.73
        // (LC2)".
        if (size <= largest) continue;
        largest = size;
        // Written with its sign even when chosen by size, so -2.01 against 0.17 gives "-2.0".
        label = value_text(*value).str() + " (" + resultcase.str() + ")";
    }
    return label;
}

void write_heading(TextIn code, TextIn resultcase, TextIn parameter) {
    // as_written() keeps a star in a name such as L*1 from being taken for a control like the *N
    // that ends the line.
    const auto line = [](const char* what, TextIn value) { return what + as_written(Text<8>(value)) + "*N"; };
    const std::string text = "Code Check Results*N" + line("Code Check: ", code) + line("Resultcase: ", resultcase) +
                             line("Parameter : ", parameter);
    const PicturePlace place = place_for_text(text, {0.75F, 0.975F});
    MOVPIC(2, place.x, place.y, 0);
    PLTTXT(text);
}

} // namespace

void PLOCCR(TextIn code, TextIn resultcase, TextIn parameter, int& status) {
    status = 0;
    const std::string table = result_table(code).str();
    if (table.empty()) {
        status = -1;
        return;
    }
    if (records_in(table) == 0) {
        tell_lines(2, {"No $$$ results exist, use RUN CODE-CHECK."}, code.sub(1, 3));
        status = -2;
        return;
    }
    // Only the first seven characters of WORST-R count, so WORST-RC matches; a plain WORST is
    // looked up as a name.
    const bool worst_case = resultcase == "ALL" || resultcase == "CURRENT" || resultcase.sub(1, 7) == "WORST-R";
    // The status stays 0 here, since the user has been told.
    if (!worst_case && fields.resultcase.find(resultcase) == -1) return tell(1, "No such Resultcase");
    std::vector<Text<8>> resultcases;
    if (worst_case)
        for (const int record : selected_records(fields.resultcase, fields.resultcase_selected))
            resultcases.push_back(fields.resultcase.text<8>(record));

    int ignored = 0;
    // Nothing between here and end_picture returns early, so a picture that is begun is also
    // ended.
    PLOBCM(begin_picture, -1, {}, ignored);
    write_heading(code, worst_case ? "WORST-RC" : resultcase, parameter);
    Values values(table, parameter);
    const bool signed_by_side = StrEqualNoCase(parameter.trimmed(), "UClat"); // of the plate, under pressure
    bool any = false;
    for (const int record : selected_records(fields.model, fields.model_selected)) {
        const Text<16> model = fields.model.text<16>(record);
        std::optional<Text<40>> label;
        if (worst_case)
            label = worst(values, model, resultcases, signed_by_side);
        else if (const auto value = values.of(model, resultcase))
            label = value_text(*value);
        // A model without a result is left out of the picture, not drawn without a label.
        if (!label) continue;
        PLOBCM(draw_model, record, *label, ignored);
        any = true;
    }
    PLOBCM(end_picture, -1, {}, ignored);
    // The picture with its heading is already complete at this point; the message comes in
    // addition.
    if (!any) tell(1, "No selected Capacity Model has such a result.");
}

} // namespace quav
