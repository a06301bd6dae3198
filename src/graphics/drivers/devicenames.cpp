/*
 * Answers questions about output devices from the kernel's driver table, filtered afresh for each
 * question to the drivers that open something and have a name. DEVLST passes a keyword on to one
 * of three helpers, and DEVCOD translates between name and code. The two default codes are the
 * state that lasts between calls: give_default changes them and give_list reads them.
 */
#include "graphics/drivers/devicenames.h"

#include "graphics/kernel/device.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

namespace quav {

namespace {

struct {
    int display = 0; // 0: the first of the list
    int hard_copy = 0;
} defaults;

std::vector<Driver> offered(DeviceList list) {
    std::vector<Driver> devices;
    std::copy_if(drivers().begin(), drivers().end(), std::back_inserter(devices), [&](const Driver& device) {
        return device.list == list && device.open != nullptr && !device.name.empty();
    });
    return devices;
}

const Driver* find(const std::vector<Driver>& list, int code) {
    const auto found = std::find_if(list.begin(), list.end(), [&](const Driver& d) { return d.code == code; });
    return found == list.end() ? nullptr : &*found;
}

void give_list(const std::vector<Driver>& list, int default_code, TextsOut names, std::span<int> codes, int capacity,
               int& count, int& index) {
    // A negative capacity counts as 0, and neither output is written past its end.
    const std::size_t room = std::min({static_cast<std::size_t>(std::max(capacity, 0)), names.size(), codes.size()});
    const std::size_t given = std::min(room, list.size());
    for (std::size_t i = 0; i < given; ++i) {
        names[i] = list[i].name;
        codes[i] = list[i].code;
    }
    count = static_cast<int>(given);
    const Driver* usual = find(list, default_code);
    // Positions count from 1. With the codes 90, 6, 335 and default 335 it is 3. A default that a
    // complete list does not have gives 1, the first device.
    index = given < list.size() ? -1 : usual == nullptr ? 1 : static_cast<int>(usual - list.data()) + 1;
}

void give_default(const std::vector<Driver>& list, int& default_code, TextOut name, int& code, int& index) {
    // The code is kept even if the list does not have it; the answer is then -2, and code stays as
    // it came.
    if (code > 0) default_code = code;
    // The first device is stored as the default, so it remains the default when other drivers
    // later appear ahead of it.
    if (default_code == 0 && !list.empty()) default_code = list.front().code;
    const Driver* usual = find(list, default_code);
    name = usual == nullptr ? "UNKNOWN" : usual->name;
    if (usual != nullptr) code = usual->code;
    index = usual == nullptr ? -2 : 0;
}

void give_name(int code, TextOut name, int& index) {
    name = "UNKNOWN";
    index = -3;
    for (const auto& [list, answer] : {std::pair(DeviceList::displays, 1), {DeviceList::hard_copies, 2}}) {
        // This has to be a variable, because device points into it.
        const std::vector<Driver> devices = offered(list);
        const Driver* device = find(devices, code);
        if (device == nullptr) continue;
        name = device->name;
        index = answer;
        return;
    }
}

} // namespace

// Only the two list keywords set count. The keywords for defaults and names use the first name and
// code, which must exist.
void DEVLST(TextIn keyword, TextsOut names, std::span<int> codes, int capacity, int& count, int& index) {
    if (keyword == "DISPLAY-LIST")
        give_list(offered(DeviceList::displays), defaults.display, names, codes, capacity, count, index);
    else if (keyword == "HARDCOPY-LIST")
        give_list(offered(DeviceList::hard_copies), defaults.hard_copy, names, codes, capacity, count, index);
    else if (keyword == "DISPLAY-DEFAULT")
        give_default(offered(DeviceList::displays), defaults.display, names[0], codes[0], index);
    else if (keyword == "HARDCOPY-DEFAULT")
        give_default(offered(DeviceList::hard_copies), defaults.hard_copy, names[0], codes[0], index);
    else if (keyword == "DEVICE-NAME")
        give_name(codes[0], names[0], index);
    else
        index = -99;
}

void DEVCOD(int mode, TextByMode name, ByMode<int> code, int& status) {
    constexpr int name_to_code = 1;
    for (const DeviceList list : {DeviceList::displays, DeviceList::hard_copies})
        for (const Driver& device : offered(list)) {
            // Any mode but 1 looks for the code. Displays are searched first, so they win over a
            // hard copy that matches too.
            if (mode == name_to_code ? name.get() != device.name : code.get() != device.code) continue;
            // A text that is too short ends the search with -1 and stays as it was: POSTSCRIPT
            // needs 10 characters.
            const bool fits = mode == name_to_code || name.out().length() >= TextIn(device.name).length();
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
