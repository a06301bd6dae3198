/*
 * Keeps a dictionary of the results each check delivers, one record of the table CCT per check.
 * QVCCCT writes name, text, type and index of the results as four lists of equal length, in which
 * the same place belongs to the same result. check_parameters joins the lists again, position_of
 * finds a result in them by name, and real_value uses its index to pick the number out of a
 * check's reals.
 */
#include "model/tables/dictionary.h"

#include "database/records.h"
#include "model/tables/fields.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <span>

namespace quav {
namespace {

struct {
    NamedField name{"CCT.NAME"};
    NamedField count{"CCT.NPA"};
    NamedField names{"CCT.PAR.NAM"};
    NamedField texts{"CCT.PAR.TXT"};
    NamedField types{"CCT.PAR.TYP"};
    NamedField indices{"CCT.PAR.IDX"};
} fields;

} // namespace

void QVCCCT(std::span<const CheckResults> checks, int& status) {
    status = 0;
    const std::array lists = {fields.names.number(), fields.texts.number(), fields.types.number(),
                              fields.indices.number()};
    for (const CheckResults& check : checks) {
        std::vector<Text<8>> names;
        std::vector<Text<72>> texts;
        std::vector<Text<8>> types;
        std::vector<int> indices;
        const auto add = [&](const ResultText& result, const char* type, int index) {
            names.emplace_back(result.name);
            texts.emplace_back(result.text);
            types.emplace_back(type);
            indices.push_back(index);
        };
        // The size before adding, plus 1, is the place of the number among the reals, counted from
        // 1.
        for (const ResultText& result : check.reals) add(result, "REA", static_cast<int>(names.size()) + 1);
        // The indices of texts point into another array than those of reals, so they start afresh
        // and do not continue the count.
        add({"CCstat", "Code Check status"}, "CHR", result_text::verdict + 1);
        add(check.limit_state, "CHR", result_text::limit_state + 1);
        add({"LBstat", "Local Buckling status"}, "CHR", result_text::local_buckling + 1);

        const int count = static_cast<int>(names.size());
        int record = -1;
        // The record is made with room for `count` entries in each list before they are filled.
        // When that fails, the checks written so far stay.
        DSRECV(fields.name.table(), 4, std::array{count, count, count, count}, lists, record, status);
        if (status != 0) {
            status = -1;
            return;
        }
        fields.name.put(record, TextIn(check.check));
        fields.count.put(record, count);
        fields.names.put(record, names);
        fields.texts.put(record, texts);
        fields.types.put(record, types);
        fields.indices.put(record, indices);
    }
}

std::vector<CheckParameter> check_parameters(TextIn check) {
    const int record = fields.name.find(check);
    if (record == -1) return {};
    const auto names = fields.names.texts<8>(record);
    const auto texts = fields.texts.texts<72>(record);
    const auto types = fields.types.texts<8>(record);
    const auto indices = fields.indices.integers(record);
    // A negative count has to become 0 before the conversion, which would turn it into a huge
    // number.
    const auto count = static_cast<std::size_t>(std::max(fields.count.integer(record), 0));
    // The shortest list sets the length, so lists of unequal length are not read past their end.
    std::vector<CheckParameter> parameters(std::min({count, names.size(), texts.size(), types.size(), indices.size()}));
    for (std::size_t i = 0; i < parameters.size(); ++i)
        parameters[i] = {names[i], texts[i], types[i] == "REA", std::max(indices[i], 0)};
    return parameters;
}

// Gives a place counted from 1, or 0 for none. An exact match wins over one that differs in case;
// among the latter the first wins, because the walk runs backwards. With "abc" and "ABC", "ABC"
// gives 2 and "Abc" gives 1.
int position_of(TextIn name, std::span<const CheckParameter> parameters) {
    int position = 0;
    for (std::size_t i = parameters.size(); i > 0; --i) {
        const TextIn other = parameters[i - 1].name;
        if (other == name) return static_cast<int>(i);
        if (StrEqualNoCase(other.trimmed(), name.trimmed())) position = static_cast<int>(i);
    }
    return position;
}

std::optional<float> real_value(const CheckParameter& parameter, std::span<const float> reals) {
    const auto index = static_cast<std::size_t>(parameter.index);
    // Index 0, which also stands for a negative one in the record, gives nothing, as does an index
    // beyond the reals.
    if (!parameter.real || index < 1 || index > reals.size()) return std::nullopt;
    return reals[index - 1];
}

} // namespace quav
