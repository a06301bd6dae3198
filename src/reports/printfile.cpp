/*
 * Binds the table printer's two devices to output units and steers which of them reports go to.
 * set_up_printing must run first, as it defines both devices and leaves the screen selected;
 * set_print then changes one setting at a time from the parameter store. The print file sits on a
 * fixed unit, by which the name of the open file is looked up for messages.
 */
#include "reports/printfile.h"

#include "reports/printer/printer.h"
#include "reports/printer/report.h"
#include "services/output/pages.h"
#include "services/run/program.h"
#include "services/store/parameters.h"
#include "services/system/files.h"
#include "services/system/units.h"

namespace quav {
namespace {

constexpr const char* print_file = "PPFILE"; // the table printer's devices
constexpr const char* screen = "PPSCRE";
constexpr int print_file_unit = 13;
constexpr int portrait = 79; // columns of a page
constexpr int landscape = 131;

int print_file_device() {
    int number = 0;
    int exists = 0;
    PTDDEV(print_file, 0, device_file, number, exists);
    return number;
}

void choose_print_file() {
    const FileName prefix = stored_text<FileName::length()>("PRTPFX");
    const FileName name = stored_text<FileName::length()>("PRTNAM");
    int status = 0;
    // Read before the switch: a failed close concerns the file that was open until now, not the
    // new name.
    const std::string old_file = unit_file(print_file_unit);
    PTDFIL(print_file, prefix, name, status);
    if (status == 0) return;
    // A blank name is reported without a file and is not tried again.
    tell_print_file_error(status, name.blank() ? TextIn() : TextIn(old_file));
    // A file that could not be closed properly is closed all the same: the new one takes its place.
    if (!name.blank()) PTDFIL(print_file, prefix, name, status);
}

} // namespace

void set_up_printing(TextIn prefix, TextIn name) {
    constexpr int dump_unit = 8;
    constexpr int screen_unit = 6;
    int device = 0;
    int ignored = 0;
    INIPRT();
    PTINIT(dump_unit, ignored);
    PTHEAD("MIRTO", program.name, program.title, program.version, " ", " ", program.release_date, 0, {}, ignored);
    PTDDEV(print_file, print_file_unit, device_file, device, ignored);
    PTDFIL(print_file, prefix, name, ignored);
    // Must stand before the screen is defined: until then device holds the number of the print
    // file.
    PTDSIZ(device, 0, portrait, ignored);
    PTDDEV(screen, screen_unit, device_screen, device, ignored);
    PTSDEV(screen, device, ignored);
}

void set_print() {
    int ignored = 0;
    const auto setting = stored_text<40>("PRTALT");
    if (setting == "DESTINATION") {
        int number = 0;
        PTSDEV(stored_text<40>("PRTDES") == "FILE" ? print_file : screen, number, ignored);
    } else if (setting == "FILE") {
        choose_print_file();
    } else if (setting == "PAGE-ORIENTATION") {
        const auto orientation = stored_text<40>("PRTPAG");
        const int width = orientation == "PORTRAIT" ? portrait : orientation == "LANDSCAPE" ? landscape : 0;
        PTDSIZ(print_file_device(), 0, width, ignored); // 0 changes nothing
    }
}

void close_print_file() {
    // Read while the file is still open, since the message after the close needs the name.
    const std::string file = unit_file(print_file_unit);
    int status = 0;
    PTCLOS(false, print_file_device(), status);
    if (status != 0) tell_print_file_error(status, file);
}

} // namespace quav
