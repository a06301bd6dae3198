/*
 * Reports errors as a block of lines on the output unit, one number to a line, and ends the run
 * when the error is grave enough. A code packs number and severity into one integer; G1ERR takes
 * it apart, prints both with the call, routine and argument noted in the kernel state, and closes
 * the devices before a stop. The block gives no explanation in words; error_text looks that up
 * separately in the catalogue.
 */
#include "graphics/kernel/errors.h"

#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/state.h"
#include "services/output/fatal.h"
#include "services/system/units.h"

#include <array>
#include <cstdio>

namespace quav {

namespace {

constexpr int version = 9408;

// Set by G1ERR on error_writing and cleared nowhere. It stands outside the kernel state, so a
// fresh start of the kernel leaves it set.
bool output_is_lost = false;

// An entry begins with its number; lines that go on with it are indented.
constexpr std::string_view catalogue = R"(
001 End of medium - buffer limit exceeded.
002 Buffer not initialized or buffer already initialized.
003 No current buffer.
004 No device.
    Graphical output generated but no device is "current".
005 Undefined device facility requested.
    Driver cannot fulfil request.
006 Segment reference not allowed for this device.
007 Picture segment open.
    The previous picture segment should be closed.
008 No picture segment open.
    Graphical output generated but no picture segment is open.
009 Picture segment does not exist.
    This is not a pseudo or retained segment.
010 Picture segment already exist.
    Identifier is used before.
011 Illegal value of argument.
    Argument outside allowable range.
012 Illegal area - argument indicates illegal area.
013 Illegal device number, unknown or not usable
014 No background device has been selected.
015 Undefined arithmetic operation.
    Error in floating data.
016 Stack error - too many nested levels or unmatched calls.
017 String error - illegal character or control command.
018 Too large array.
019 System error. Contact system people.
020 Illegal routine call. NITBUF and ALOBUF may not be mixed.
021 System resources exceeded - some table has overflowed.
022 Recursive picture segment reference in pseudo picture.
023 Driver error. Contact system people.
024 Unmatched calls - end before begin.
025 Illegal command. Something is rotten in device independant
    picture code.
026 Inconsistend end of picture segment. Error when fetching
    picture segment from buffer or file. May be buffer crash
    or overwritten buffer. Contact system people.
027 Buffer inconsistency.
    Buffer area crashed, overwritten etc.
030 Library not initialized.
    Attempt to use library file without NITLIB.
031 Library already initialized.
    Attempt to NITLIB a library twice.
032 Too many libraries open
    Max 4 library files allowed open.
033 No current library.
034 File access error.
    I/O on file that is not opened, or illegal access
    (read/write not permitted).
035 Unexpected I/O error - contact system people.
036 Library not properly closed.
    May be inconsistency in the library file because it was not
    closed in last run.
037 Segment table full, cannot store more segments.
038 Writing past end-of-file.
039 Library file not compatible with current VELK-F version.
040 No tool active - infinite wait.
041 Illegal class number - input tool does not exist.
042 Too many tools enabled for event input.
044 Tool enabled for event input.
    Tool used in request or sample mode, or tool to be enabled
    is already set to event mode.
045 Tool not enabled for event input.
    Tool to be disabled from event mode was not enabled.
046 Current event report is of illegal type.
    Data in current event report is not of the requested type.
047 No current event.
    Event report data requested, but no current event.
050 Singular transformation matrix.
    Cannot invert the matrix.
051 Too many vertices in hatched or patterned polygon.
    Too 'large' polygon, polygon is closed.
052 Degenerate polygon.
    Cannot compute the polygon plane normal.
053 Too complex polygon.
    Cannot hold all intersections between line through the
    polygon and vertices. Internal table overflow.
054 Internal error when scanconverting the polygon.
061 Missing definition of axis.
    Both axes must be defined before drawing the axis
    or plotting data.
062 Illegal area dimensioning.
    Illegal length of axis, page etc.
063 No current axis.
    Drawing axis, title, ticks, grids etc. without SELAX.
064 No previous axis defined when drawing axis
    "next to previous".
065 Illegal angle for axis title. Axis title must be either
    parallel or perpendicular (normal) to the axis.
066 Pie chart not defined. PIEDEF must be called before using
067 Too many blanked areas.
    Internal storage in the blanking system has overflowed.
    Either too many points or too many areas added.
068 Illegal option name.
    The text string given to select an option did not match
    any of the legal choises.
069 One axis must be discrete.
    Some of the bar plotting routines requires a discrete axis.
071 Too small working array.
    Working array supplied to KALDREMIS must be extended.
072 No viewing transformation present.
073 Illegal subarea - area or subarea have min length 2.
074 No 3-D surface present.
    Adding features without drawing a surface.
075 Singular matrix for inversion.
    Transformation matrix (VELK-F + KALDREMIS) is singular.
076 Undefined points mismatch.
    The same points must be undefined in two surfaces.
090 HLHS module has not been initiated.
091 Too many polygons added to HLHS module.
092 Too many vertices added to HLHS module.
093 Too many vertices in polygon  added to HLHS module.
094 Too complex polygon in HLHS module.
    Cannot hold all intersections between two polygons.
095 Internal error when splitting HLHS polygon.
096 Too many lines added to HLHS module.
100 Device Window does not exist.
101 Device Window already exists.
102 Illegal Device Window. Attempt to close Device Window 1,
    or a window not created by VELK-F.
103 Parent Device Window does not exist.
104 Illegal reparent command.
    A top-level window may not be reparented.
105 Illegal Device Window identifier.
106 Illegal operation for this type of Device Window.
107 Referenced Device Window does not exist.
)";

} // namespace

// Searches for the number together with the line feed before it and the blank after it, so digits
// inside a text cannot match. That is why the catalogue opens with an empty line: without it entry
// 001 would not be found. For 4 the key is line feed, 004, blank, and the answer has two lines,
// each with its line feed.
std::string error_text(int number) {
    std::array<char, 8> start{};
    std::snprintf(start.data(), start.size(), "\n%03d ", number);
    const std::size_t entry = catalogue.find(start.data());
    if (number < 1 || entry == std::string_view::npos) return {};
    std::string text;
    // The first line starts with a digit and is let through by its position; later ones belong to
    // the entry as long as they start with a blank. After entry 107 the position equals the
    // catalogue's size, where substr gives an empty view and the loop ends.
    for (std::size_t line = entry + 1; line == entry + 1 || catalogue.substr(line, 1) == " ";) {
        const std::size_t end = catalogue.find('\n', line);
        // Skips four characters, either number and blank or the indent, and keeps the line feed: a
        // line that starts at 0 and ends at 20 gives 20 - 0 - 3 = 17 characters, places 4 to 20.
        text.append(catalogue.substr(line + 4, end - line - 3));
        line = end + 1;
    }
    return text;
}

void write_error_line(std::string_view text, int value) {
    int input_unit = 0;
    int output_unit = 0;
    WLKUNI(2, input_unit, output_unit);
    // The lowest 32-bit int takes 11 characters, one more than the column width, and the final
    // zero makes 12.
    std::array<char, 12> number{};
    std::snprintf(number.data(), number.size(), "%10d", value);
    std::string line = " ";
    line.append(text).append(" ").append(number.data());
    write_line(output_unit, line);
}

// Code 113 is number 11 with severity 3, which stops the run; code 82 is number 8 with severity 2,
// which comes back. Callers that pass a code ending in 3 go on without a test of their own and
// count on not getting control back.
void G1ERR(int code, int value) {
    const Kernel& k = kernel();
    const int severity = code % 10;
    if (code == error_writing) output_is_lost = true;
    // The user sees what was drawn up to the error.
    if (k.picture > 0 && k.current >= 0) slot().device->flush();
    // The labels are all 15 characters long, which puts the numbers under each other.
    write_error_line("**VELK ERROR   ", code / 10);
    write_error_line("* SEVERITY     ", severity);
    write_error_line("* CALL NO.     ", k.call.number);
    write_error_line("* ROUTINE NO.  ", k.call.routine);
    write_error_line("* ARGUMENT NO. ", k.call.argument);
    write_error_line("* VALUE        ", value);
    write_error_line("**VELK VERSION ", version);
    if (severity < 3) return;
    // G1CLOS lowers the initialised flag before it touches a device, so a grave error raised while
    // closing passes straight through here to EXITST.
    G1CLOS();
    EXITST(1);
}

bool output_lost() {
    return output_is_lost;
}

// G1ENTR has to come first: on the first call it replaces the whole kernel state and would wipe
// out a unit stored before it. Zero and numbers below -1 change nothing.
void SETFNU(int, int unit) {
    G1ENTR("SETFNU", Needs::nothing);
    if (unit > 0) kernel().error_unit = unit;
    // A fresh Kernel supplies the starting value, so the default stands in one place.
    if (unit == -1) kernel().error_unit = Kernel().error_unit;
}

} // namespace quav
