#include "graphics/drivers/devicenames.h"

#include "graphics/kernel/graphics.h"

#include <algorithm>
#include <array>
#include <vector>

namespace quav {

namespace {

struct NamedDevice {
    TextIn name;
    int code; // type + 100 * variant
};

constexpr NamedDevice displays[] = {{"WINDOWS", 72}, {"DUMMY", 1}};
constexpr NamedDevice hard_copies[] = {{"MIRTO-NEUTRAL", 13},  {"POSTSCRIPT", 90}, {"HPGL-7550", 80},
                                       {"WINDOWS-PRINTER", 6}, {"HPGL-2", 93},     {"LN03-PLUS", 87},
                                       {"CGM-BINARY", 335}};

struct {
    int display = 0; // 0: the first of the list
    int hard_copy = 0;
} defaults;

std::vector<NamedDevice> offered(std::span<const NamedDevice> table) {
    std::vector<NamedDevice> list;
    for (const NamedDevice& device : table) {
        int driver = 0;
        INQDRV(device.code % 100, driver);
        if (driver == 1) list.push_back(device);
    }
    return list;
}

const NamedDevice* find(const std::vector<NamedDevice>& list, int code) {
    const auto found = std::find_if(list.begin(), list.end(), [&](const NamedDevice& d) { return d.code == code; });
    return found == list.end() ? nullptr : &*found;
}

void give_list(const std::vector<NamedDevice>& list, int default_code, TextsOut names, std::span<int> codes,
               int capacity, int& count, int& index) {
    const std::size_t room = std::min({static_cast<std::size_t>(std::max(capacity, 0)), names.size(), codes.size()});
    const std::size_t given = std::min(room, list.size());
    for (std::size_t i = 0; i < given; ++i) {
        names[i] = list[i].name;
        codes[i] = list[i].code;
    }
    count = static_cast<int>(given);
    const NamedDevice* usual = find(list, default_code);
    index = given < list.size() ? -1 : usual == nullptr ? 1 : static_cast<int>(usual - list.data()) + 1;
}

void give_default(const std::vector<NamedDevice>& list, int& default_code, TextOut name, int& code, int& index) {
    if (code > 0) default_code = code;
    if (default_code == 0 && !list.empty()) default_code = list.front().code;
    const NamedDevice* usual = find(list, default_code);
    name = usual == nullptr ? "UNKNOWN" : usual->name;
    if (usual != nullptr) code = usual->code;
    index = usual == nullptr ? -2 : 0;
}

void give_name(int code, TextOut name, int& index) {
    constexpr std::array<std::span<const NamedDevice>, 2> tables = {displays, hard_copies};
    name = "UNKNOWN";
    index = -3;
    for (const int list : {2, 1}) {
        const std::vector<NamedDevice> devices = offered(tables[static_cast<std::size_t>(list - 1)]);
        const NamedDevice* device = find(devices, code);
        if (device == nullptr) continue;
        name = device->name;
        index = list;
    }
}

} // namespace

void DEVLST(TextIn keyword, TextsOut names, std::span<int> codes, int capacity, int& count, int& index) {
    if (keyword == "DISPLAY-LIST")
        give_list(offered(displays), defaults.display, names, codes, capacity, count, index);
    else if (keyword == "HARDCOPY-LIST")
        give_list(offered(hard_copies), defaults.hard_copy, names, codes, capacity, count, index);
    else if (keyword == "DISPLAY-DEFAULT")
        give_default(offered(displays), defaults.display, names[0], codes[0], index);
    else if (keyword == "HARDCOPY-DEFAULT")
        give_default(offered(hard_copies), defaults.hard_copy, names[0], codes[0], index);
    else if (keyword == "DEVICE-NAME")
        give_name(codes[0], names[0], index);
    else
        index = -99;
}

void DEVCOD(int mode, TextByMode name, ByMode<int> code, int& status) {
    constexpr int name_to_code = 1;
    for (const std::span<const NamedDevice> table : {std::span<const NamedDevice>(displays), {hard_copies}})
        for (const NamedDevice& device : offered(table)) {
            if (mode == name_to_code ? name.get() != device.name : code.get() != device.code) continue;
            const bool fits = mode == name_to_code || name.out().length() >= device.name.length();
            status = fits ? 0 : -1;
            if (mode == name_to_code)
                code.set(device.code);
            else if (fits)
                name.set(device.name);
            return;
        }
    status = -2;
}

} // namespace quav
