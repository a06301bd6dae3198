/*
 * Keeps track of which devices are open and which one is drawn on. REQDEV only marks a slot in the
 * shared table; INIDEV then opens that device or selects it, and on the way applies new screen
 * edges and measures the text ratio. RLSSCR closes what is open and asks for the screen again, so
 * that a slot is chosen for the next INIDEV. The size queries go to whatever device the kernel has
 * selected at that moment, which after REQDEV alone is still the earlier one.
 */
#include "graphics/picwin/deviceslots.h"

#include "graphics/kernel/graphics.h"
#include "graphics/picwin/colourtable.h"
#include "graphics/picwin/picturemessages.h"
#include "graphics/picwin/state.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"

#include <algorithm>
#include <array>

namespace quav {

namespace {

// The order counts: chosen takes everything from requested upwards, so open must stay below it.
enum class Use { free, open, requested, current };

struct DeviceSlot {
    int code = -1;
    Use use = Use::free;
};

struct {
    // The screen is asked for from the start, so INIDEV works without a REQDEV before it.
    std::array<DeviceSlot, 4> slots = {{{screen_device, Use::requested}}};
    const DeviceSlot* current = nullptr;
    std::array<int, 4> edges = {30, 120, 5, 95};
    bool moved = false; // the edges, since the screen was opened
    float ratio = 1;
    int display_status = 0;
} devices;

// At most one slot is requested or current, because REQDEV takes that state from all others before
// it marks its own.
DeviceSlot* chosen() {
    const auto slot = std::find_if(devices.slots.begin(), devices.slots.end(),
                                   [](const DeviceSlot& s) { return s.use >= Use::requested; });
    return slot == devices.slots.end() ? nullptr : &*slot;
}

// Nothing is returned after MSGSYS, so that call must not come back.
DeviceSlot& chosen_for(TextIn routine) {
    if (DeviceSlot* slot = chosen()) return *slot;
    PICMSG(-1013);
    MSGSYS(routine);
}

float metres_in_unit() {
    std::array<float, 4> data{};
    DEVREA(data);
    return data[3];
}

void open(DeviceSlot& slot) {
    if (slot.code == screen_device) {
        const auto [left, right, lower, upper] = devices.edges;
        NITOPT(std::array{0, 0, left, right, lower, upper, 0, 0, 0, 15}, 10);
        const Text<21> titles[] = {TextIn(window_state().program + " " + window_state().version),
                                   TextIn(window_state().program)};
        DEVOPT({}, 0, {}, 0, titles, 2);
        // The window has just been given these edges, so the next INIDEV need not move it.
        devices.moved = false;
    }
    NITDEV(slot.code);
    ICLTAB();
    if (slot.code != screen_device) return;
    create_device_windows();
    QVDSIZ();
}

void move_screen() {
    const auto [left, right, lower, upper] = devices.edges;
    // The size is the difference of the edges: 30, 120, 5 and 95 give 90 by 90.
    RSZDWI(whole_window, right - left, upper - lower, 0);
    MOVDWI(whole_window, left, lower, 0, 1);
    devices.moved = false;
    QVDSIZ();
}

} // namespace

void place_screen(const std::array<int, 4>& edges) {
    devices.edges = edges;
    devices.moved = true;
}

void REQDEV(int code) {
    const auto find = [](auto test) { return std::find_if(devices.slots.begin(), devices.slots.end(), test); };
    const auto none = devices.slots.end();
    // Codes with the same last two digits share a slot: 172 would find the one of 72 and replace
    // its code, and an open device stays open.
    auto slot = find([&](const DeviceSlot& s) { return s.use != Use::free && s.code % 100 == code % 100; });
    // Another request that nobody has opened is out of date.
    if (slot == none) slot = find([](const DeviceSlot& s) { return s.use == Use::free || s.use == Use::requested; });
    // All four places hold open devices; the table is left as it was.
    if (slot == none) {
        PICMSG(-1012);
        return MSGUSE(4);
    }
    const bool is_open = slot->use == Use::open || slot->use == Use::current;
    for (DeviceSlot& other : devices.slots) {
        if (other.use == Use::current) other.use = Use::open;
        if (other.use == Use::requested) other = {};
    }
    *slot = {code, is_open ? Use::current : Use::requested};
}

void INIDEV() {
    DeviceSlot& slot = chosen_for("INIDEV");
    const bool compares = slot.code == picture_buffer_device && devices.current != nullptr;
    // Has to be measured before another device is opened or selected. If a unit was 0.3 metres
    // long and is 0.6 afterwards, the ratio becomes 2.
    const float before = compares ? metres_in_unit() : 1;
    if (slot.use == Use::requested) {
        open(slot);
        slot.use = Use::current;
    } else {
        SELDEV(slot.code % 100);
        if (slot.code == screen_device && devices.moved) move_screen();
    }
    devices.current = &slot;
    devices.ratio = compares ? metres_in_unit() / before : 1;
}

int IGDEV() {
    return chosen_for("IGDEV").code;
}

void RLSSCR() {
    for (DeviceSlot& slot : devices.slots) {
        // A slot that is only requested was never opened and has nothing to release.
        if (slot.use == Use::open || slot.use == Use::current) RLSDEV(slot.code % 100);
        slot = {};
    }
    // Otherwise the next INIDEV for the picture buffer would measure a device that is closed.
    devices.current = nullptr;
    REQDEV(screen_device);
}

void DEVDIM(float& width, float& height, float& metres, float& pixel_width, float& pixel_height) {
    std::array<float, 7> data{};
    DATDEV({}, 0, data, 7);
    width = data[0];
    height = data[1];
    metres = data[3];
    pixel_width = data[4];
    pixel_height = data[6];
}

void DEVREA(std::span<float, 4> data) {
    DATDEV({}, 0, data, 4);
}

float character_ratio() {
    return devices.ratio;
}

void SETDST(int status) {
    devices.display_status = status;
}

void GETDST(int& status) {
    status = devices.display_status;
}

void CLRDST() {
    devices.display_status = 0;
}

bool tell_display_failure() {
    int status = 0;
    GETDST(status);
    if (status != display_not_opened) return false;
    CLRDST();
    tell_lines(1, {"Cannot open display", "Display may be undefined or protected", "Using dummy device for display"});
    return true;
}

} // namespace quav
