/*
 * Lists the values in a model's arrays as three parallel outputs: names, kinds and descriptions.
 * The type and the field are matched first; then each array that the type uses gives a title entry
 * followed by its values.
 */
#include "model/tables/nomenclature.h"

#include "command/alternatives.h"
#include "model/modelvalues.h"

#include <vector>

namespace quav {

void BCMNOM(TextIn type, TextIn field, int capacity, int& count, TextsOut names, TextsOut descriptions, TextsOut kinds,
            int& status) {
    std::vector<Text<3>> types;
    for (const ModelType each : model_types) types.push_back(name_of(each));
    // "ALL" comes first, so field number 1 means all arrays below.
    std::vector<Text<7>> fields = {"ALL"};
    for (const ModelArray& array : model_arrays()) fields.push_back(array.field);
    const int type_number = MATALT(type, types, static_cast<int>(types.size()));
    // A result below 1 also covers an abbreviation that fits several names, such as "BCM.G". On
    // this and the next error count and arrays stay untouched.
    if (type_number < 1) {
        status = -1;
        return;
    }
    const int field_number = MATALT(field, fields, static_cast<int>(fields.size()));
    if (field_number < 1) {
        status = -2;
        return;
    }
    const auto put = [&](int entry, const char* name, const char* kind, const char* text) {
        names[static_cast<std::size_t>(entry)] = name;
        kinds[static_cast<std::size_t>(entry)] = kind;
        descriptions[static_cast<std::size_t>(entry)] = text;
    };
    status = 0;
    count = 0;
    for (const ModelArray& array : model_arrays()) {
        if (field_number != 1 && fields[static_cast<std::size_t>(field_number) - 1] != array.field) continue;
        const ModelValues list = array.listed(model_types[static_cast<std::size_t>(type_number) - 1]);
        if (list.empty()) continue;
        if (count >= capacity) {
            status = -3;
            return;
        }
        put(count++, "------", array.kind, array.title);
        // A group's values go in together or not at all. Its title is already there and counted
        // when they do not fit.
        if (count + static_cast<int>(list.size()) > capacity) {
            status = -3;
            return;
        }
        for (const ModelValue& value : list) put(count++, value.name, value.kind(), value.text);
    }
    if (count > 0) return;
    status = 1;
    // The first entry is blanked, but count stays 0.
    put(0, "", "", "");
}

} // namespace quav
