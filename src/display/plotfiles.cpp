/*
 * Applies the plot settings from the parameter store and closes the output at the end. Both paths
 * share the display number in picture_devices(): positive while the device is open, negative when
 * it is chosen but closed, so that the next picture opens it again.
 */
#include "display/plotfiles.h"

#include "display/devices.h"
#include "display/hardcopy.h"
#include "graphics/kernel/graphics.h"
#include "reports/printfile.h"
#include "services/store/parameters.h"
#include "services/system/files.h"

#include <cstdlib>

namespace quav {
namespace {

void set_plot() {
    int status = 0;
    const auto setting = stored_text<40>("PLOALT");
    if (setting == "FORMAT") CURPLO(Access::store, "PLOT-FORMAT", stored_text<40>("PLOFRM"), status);
    if (setting == "COLOUR") CURPLO(Access::store, "PLOT-COLOUR", stored_text<40>("PLOCOL"), status);
    if (setting != "FILE") return;
    const FileName prefix = stored_text<FileName::length()>("PLOPFX");
    const FileName name = stored_text<FileName::length()>("PLONAM");
    // Fetched before the new prefix is stored, since it is needed to go back if the name is
    // refused.
    Text<72> old_prefix;
    CURPLO(Access::fetch, "PLOT-PREFIX", old_prefix, status);
    CURPLO(Access::store, "PLOT-PREFIX", prefix, status);
    if (status != 0) return;
    CURPLO(Access::store, "PLOT-NAME", name, status);
    // Half a change would lead to a file that nobody named.
    if (status != 0) return CURPLO(Access::store, "PLOT-PREFIX", old_prefix, status);
    int& display = picture_devices().display;
    // A closed display or one that writes no file has nothing to end.
    if (display < 0 || picture_setup(display).file.empty()) return;
    RLSDEV(display); // its next picture begins a file of the new name
    display = -display;
}

} // namespace

void SETPLO(TextIn what) {
    if (what == "PRINT") set_print();
    if (what == "PLOT") set_plot();
}

void CLSPLO() {
    int& display = picture_devices().display;
    if (display > 0) RLSDEV(display);
    // Leaves 0 and negative numbers as they are, so a second call releases nothing twice.
    display = -std::abs(display);
    close_hard_copy();
    close_print_file();
}

} // namespace quav
