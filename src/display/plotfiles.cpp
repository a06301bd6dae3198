#include "display/plotfiles.h"

#include "display/devices.h"
#include "display/hardcopy.h"
#include "graphics/kernel/graphics.h"
#include "reports/printer/printer.h"
#include "reports/printer/report.h"
#include "services/store/parameters.h"
#include "services/system/files.h"
#include "services/system/units.h"

#include <cstdlib>
#include <string>

namespace quav {
namespace {

constexpr const char* print_file = "PPFILE"; // the table printer's devices
constexpr const char* screen = "PPSCRE";
constexpr int print_file_unit = 13;

struct {
    int page_width = 0; ///< 0: the user has not chosen one
} chosen;

int print_file_device() {
    int number = 0;
    int exists = 0;
    PTDDEV(print_file, 0, device_file, number, exists);
    return number;
}

void set_print_file() {
    const FileName prefix = stored_text<FileName::length()>("PRTPFX");
    const FileName name = stored_text<FileName::length()>("PRTNAM");
    int status = 0;
    const std::string old_file = unit_file(print_file_unit);
    PTDFIL(print_file, prefix, name, status);
    if (status == 0) return;
    tell_print_file_error(status, name.blank() ? TextIn() : TextIn(old_file));
    // A file that could not be closed properly is closed all the same: the new one takes its place.
    if (!name.blank()) PTDFIL(print_file, prefix, name, status);
}

void set_page_orientation(TextIn word) {
    if (word == "LANDSCAPE") chosen.page_width = 131;
    if (word == "PORTRAIT") chosen.page_width = 79;
    int ignored = 0;
    PTDSIZ(print_file_device(), 0, chosen.page_width, ignored);
}

Text<40> word(TextIn key) {
    return stored_text<40>(key);
}

void set_print() {
    int number = 0;
    int ignored = 0;
    const Text<40> setting = word("PRTALT");
    if (setting == "DESTINATION")
        PTSDEV(word("PRTDES") == "FILE" ? print_file : screen, number, ignored);
    else if (setting == "FILE")
        set_print_file();
    else if (setting == "PAGE-ORIENTATION")
        set_page_orientation(word("PRTPAG"));
}

void set_plot() {
    int status = 0;
    const Text<40> setting = word("PLOALT");
    if (setting == "FORMAT") CURPLO(2, "PLOT-FORMAT", word("PLOFRM"), status);
    if (setting == "COLOUR") CURPLO(2, "PLOT-COLOUR", word("PLOCOL"), status);
    if (setting != "FILE") return;
    const FileName prefix = stored_text<FileName::length()>("PLOPFX");
    const FileName name = stored_text<FileName::length()>("PLONAM");
    Text<72> old_prefix;
    CURPLO(1, "PLOT-PREFIX", old_prefix, status);
    CURPLO(2, "PLOT-PREFIX", prefix, status);
    if (status != 0) return;
    CURPLO(2, "PLOT-NAME", name, status);
    // Half a change would lead to a file that nobody named.
    if (status != 0) CURPLO(2, "PLOT-PREFIX", old_prefix, status);
}

} // namespace

void SETPLO(TextIn what) {
    if (what == "PRINT") set_print();
    if (what == "PLOT") set_plot();
}

void CLSPLO() {
    int& display = picture_devices().display;
    if (display > 0) RLSDEV(display);
    display = -std::abs(display);
    close_hard_copy();
    const std::string file = unit_file(print_file_unit);
    int status = 0;
    PTCLOS(false, print_file_device(), status);
    if (status != 0) tell_print_file_error(status, file);
}

} // namespace quav
