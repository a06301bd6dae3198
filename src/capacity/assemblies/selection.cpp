#include "capacity/assemblies/selection.h"

#include "database/keys.h"
#include "database/records.h"
#include "model/capacitymodel.h"
#include "model/tables/fields.h"
#include "services/text/helpers.h"

#include <deque>
#include <set>
#include <string>

namespace quav {
namespace {

NamedField model_name("BCM.NAME");

/// All models that pass a test, in the order in which they were made.
template <typename Test>
std::vector<int> models_if(Test test) {
    std::vector<int> models;
    for (const int record : model_name.records())
        if (test(record)) models.push_back(record);
    return models;
}

/// The models of a pattern whose names begin with the same characters: they stand together in the order of the names.
std::vector<int> models_like(const std::string& pattern, const std::string& beginning) {
    const int table = model_name.table();
    const int key = model_name.number();
    std::set<int> found;
    int record = -1;
    int position = 0;
    const int last = records_in("BCM");
    for (DSFNDC(table, key, beginning, position, record); position <= last; ++position) {
        DSADIX(table, key, JNONE, position, record);
        const std::string name = model_name.text<16>(record).str();
        if (!name.starts_with(beginning)) break;
        if (StrWildMatch(pattern, name, true)) found.insert(record);
    }
    if (found.empty()) return {};

    // The first of them decides what the user is asked for, so they must come in the order in which they were made.
    // Models of one assembly were made one after the other: search from one of them in both directions.
    std::deque<int> in_order = {*found.begin()};
    int before = in_order.front();
    int after = before;
    while (in_order.size() < found.size()) {
        if (before != -1) DSADAD(table, previous_record, before);
        if (before != -1 && found.contains(before)) in_order.push_front(before);
        if (after != -1) DSADAD(table, next_record, after);
        if (after != -1 && found.contains(after)) in_order.push_back(after);
    }
    return {in_order.begin(), in_order.end()};
}

} // namespace

std::vector<int> models_named(TextIn selection) {
    const std::string text = selection.str();
    if (text == "ALL") return models_if([](int) { return true; });
    if (text.empty() || text == "CURRENT") return models_if(is_selected_model);
    constexpr std::pair<const char*, ModelType> types[] = {{"ALL-GIR", ModelType::GIR},
                                                           {"ALL-ST", ModelType::STF},
                                                           {"ALL-PL", ModelType::PLT},
                                                           {"ALL-OSP", ModelType::OSP},
                                                           {"ALL-USP", ModelType::USP}};
    for (const auto& [word, type] : types)
        if (text.starts_with(word)) return models_if([type](int record) { return type_of_model(record) == type; });

    const std::size_t wildcard = text.find_first_of("*&");
    if (wildcard == std::string::npos) {
        const int record = text.size() <= 16 ? model_name.find(text) : -1;
        return record == -1 ? std::vector<int>() : std::vector{record};
    }
    if (wildcard > 0) return models_like(text, text.substr(0, wildcard));
    return models_if([&](int record) { return StrWildMatch(text, model_name.text<16>(record).str(), true); });
}

} // namespace quav
