#include "model/counts.h"

#include "services/output/messages.h"

#include <string>

namespace quav {

void put_counts(TextIn line, std::initializer_list<int> counts) {
    std::string text = line.str();
    std::size_t field = 0;
    for (const int count : counts) {
        field = text.find('$', field);
        if (field == std::string::npos) break;
        const std::size_t width = std::min(text.find_first_not_of('$', field), text.size()) - field;
        std::string number = std::to_string(count);
        if (number.size() < width) number.insert(0, width - number.size(), ' ');
        text.replace(field, width, number);
        field += number.size();
    }
    MSGPUT(text);
}

} // namespace quav
