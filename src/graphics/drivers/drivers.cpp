#include "graphics/drivers/drivers.h"

#include "graphics/drivers/cgm/cgm.h"
#include "graphics/drivers/commandfile/commandfile.h"
#include "graphics/drivers/hpgl/hpgl.h"
#include "graphics/drivers/hpgl2/hpgl2.h"
#include "graphics/drivers/penplot/penplot.h"
#include "graphics/drivers/postscript/postscript.h"
#include "graphics/drivers/printer/printer.h"
#include "graphics/drivers/screen/screen.h"
#include "graphics/drivers/svg/svg.h"

#include <algorithm>

namespace quav {

namespace {

constexpr auto displays = DeviceList::displays;
constexpr auto hard_copies = DeviceList::hard_copies;
constexpr auto unlisted = DeviceList::none;

// A new output format is a folder and a row here. A row that opens nothing keeps the place of a device that the program
// does not have yet.
constexpr Driver devices[] = {
    {72, open_screen, displays, "WINDOWS", "", "", screen_pictures},
    {13, open_penplot, hard_copies, "MIRTO-NEUTRAL", ".PLO", "UNFORMATTED"},
    {90, open_postscript, hard_copies, "POSTSCRIPT", ".PS", "", postscript_pictures},
    {80, open_hpgl<80>, hard_copies, "HPGL-7550", ".HP70", "", hpgl_file_pictures},
    {6, open_printer, hard_copies, "WINDOWS-PRINTER"},
    {93, open_hpgl2, hard_copies, "HPGL-2", ".HPG2"},
    {87, nullptr, hard_copies, "LN03-PLUS", ".LN03"},
    {235, open_cgm, unlisted, "", ".CGMC", "", cgm_pictures},
    {335, open_cgm, hard_copies, "CGM-BINARY", ".CGM", "", cgm_pictures},
    {435, open_cgm, unlisted, "", ".CGMT", "FORMATTED", cgm_pictures},
    {9, open_hpgl<9>, unlisted, "HPGL-7470", ".HP74"},
    {4, open_hpgl<4>},
    {18, open_hpgl<18>},
    {83, open_hpgl<83>},
    {95, open_svg, displays, "", ".svg", "", svg_pictures},
    {8, open_commandfile, displays, "", ".CMF", "", commandfile_pictures},
    // Hard copies as the display. Of a type one device can be open, and the plot file beside it may be of the same
    // kind.
    {196, open_printer},
    {197, open_hpgl<80>},
    {198, open_postscript},
    {199, open_hpgl2},
};

} // namespace

void enter_drivers() {
    std::vector<Driver>& known = drivers();
    const auto is_new = [&](const Driver& device) {
        return std::none_of(known.begin(), known.end(), [&](const Driver& k) { return k.code == device.code; });
    };
    // What is there already, the null device, is offered last.
    std::vector<Driver> all;
    std::copy_if(std::begin(devices), std::end(devices), std::back_inserter(all), is_new);
    known.insert(known.begin(), all.begin(), all.end());
}

} // namespace quav
