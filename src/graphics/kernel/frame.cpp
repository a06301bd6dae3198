#include "graphics/kernel/frame.h"

#include "graphics/kernel/graphics.h"
#include "graphics/kernel/state.h"
#include "services/output/fatal.h"
#include "services/system/units.h"

#include <algorithm>
#include <cstdio>

namespace quav {

namespace {

constexpr int version = 9408;

void report(int number, int severity, int value) {
    write_error_line("**VELK ERROR   ", number);
    write_error_line("* SEVERITY     ", severity);
    write_error_line("* CALL NO.     ", kernel().calls);
    write_error_line("* ROUTINE NO.  ", kernel().routine);
    write_error_line("* ARGUMENT NO. ", kernel().argument);
    write_error_line("* VALUE        ", value);
    write_error_line("**VELK VERSION ", version);
}

} // namespace

Kernel& kernel() {
    static Kernel state;
    return state;
}

void write_error_line(std::string_view text, int value) {
    int input_unit = 0;
    int output_unit = 0;
    WLKUNI(2, input_unit, output_unit);
    std::array<char, 12> number{};
    std::snprintf(number.data(), number.size(), "%10d", value);
    std::string line = " ";
    line.append(text).append(" ").append(number.data());
    write_line(output_unit, line);
}

bool G1ENTR(Routine routine, Needs needs) {
    Kernel& k = kernel();
    if (!k.initialised) {
        k = {};
        k.initialised = true;
        finish_at_stop(G1CLOS);
    }
    ++k.calls;
    k.routine = static_cast<int>(routine);
    k.argument = 0;
    switch (needs) {
    case Needs::nothing:
        return true;
    case Needs::picture:
        if (k.picture > 0) return true;
        if (!k.told_no_picture) G1ERR(error_no_picture, 0);
        k.told_no_picture = true;
        return false;
    case Needs::device:
    case Needs::device_without_picture:
        if (k.current < 0) G1ERR(error_no_device, 0);
        if (needs == Needs::device) return true;
        break;
    case Needs::no_picture:
        break;
    }
    if (k.picture > 0) {
        G1ERR(error_picture_open, k.picture);
        G1EPIC();
    }
    return true;
}

int G1RNGE(int argument, int value, int low, int high) {
    kernel().argument = argument;
    if (value < low || value > high) G1ERR(error_illegal_argument, value);
    return value;
}

int check_count(int argument, int count, int low, int high, std::size_t there) {
    G1RNGE(argument, count, low, high);
    if (count > 0 && static_cast<std::size_t>(count) > there) G1ERR(error_too_large_array, count);
    return count;
}

void G1ERR(int code, int value) {
    const int severity = code % 10;
    // The user sees what was drawn up to the error.
    if (kernel().picture > 0 && kernel().current >= 0) slot().device->flush();
    report(code / 10, severity, value);
    if (severity < 3) return;
    G1CLOS();
    EXITST(1);
}

void G1CLOS() {
    Kernel& k = kernel();
    if (!k.initialised) return;
    k.initialised = false; // a device that fails now must not come back here
    if (k.picture > 0 && k.current >= 0) device().end_picture();
    k.picture = 0;
    for (Slot& slot : k.slots) {
        if (slot.device) slot.device->finish();
        slot = {};
    }
    k.current = -1;
}

void SETFNU(int, int unit) {
    G1ENTR(Routine::SETFNU, Needs::nothing);
    if (unit > 0) kernel().error_unit = unit;
    if (unit == -1) kernel().error_unit = Kernel().error_unit;
}

void VELK() {
    kernel().initialised = false;
    G1ENTR(Routine::VELK, Needs::nothing);
}

} // namespace quav
