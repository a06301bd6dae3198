#include "command/alternatives.h"
#include "command/input.h"
#include "command/journal.h"
#include "display/hardcopy.h"
#include "display/window.h"
#include "graphics/drivers/devicenames.h"
#include "model/settings/settings.h"
#include "services/output/messages.h"
#include "services/system/files.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

namespace quav {

namespace {

enum PrintSetting { destination = 1, print_file, page_orientation };
const Text<20> print_settings[] = {"DESTINATION", "FILE", "PAGE-ORIENTATION"};
const Text<20> destinations[] = {"FILE", "SCREEN"};
const Text<20> orientations[] = {"LANDSCAPE", "PORTRAIT"};

enum PlotSetting { plot_format = 1, plot_file, plot_colour };
const Text<20> plot_settings[] = {"FORMAT", "FILE", "COLOUR"};

enum GraphicSetting { graphic_input = 1, font_size };
const Text<20> graphic_settings[] = {"INPUT", "FONT-SIZE"};
const Text<20> on_off[] = {"ON", "OFF"};
const Text<20> font_sizes[] = {"RELATIVE"};

enum DisplaySetting { device = 1, workstation_window };
const Text<20> display_settings[] = {"DEVICE", "WORKSTATION-WINDOW"};

struct NamedFile {
    FileName prefix;
    FileName name = "QUAVERTON";
};

struct Defaults {
    int subject = 1;
    int print_setting = destination;
    int print_destination = 1;
    int page_orientation = 1;
    NamedFile print;
    int plot_setting = plot_format;
    NamedFile plot;
    int graphic_setting = graphic_input;
    int graphic_on = 1;
    int borders[4] = {60, 120, 40, 100};
};
Defaults last;

bool ask_file(TextIn kind, NamedFile& file) {
    NamedFile answer = file;
    ASKFIL(kind, answer.prefix, answer.name);
    if (TRMNAT()) return false;
    file = answer;
    return true;
}

/// The devices that the program offers.
struct Devices {
    explicit Devices(TextIn list) : names(20), codes(20) {
        int count = 0;
        DEVLST(list, names, codes, 20, count, usual);
        names.resize(static_cast<std::size_t>(count));
    }
    /// The position of a name, else of the usual device.
    int position(TextIn name) const {
        const auto found = std::find(names.begin(), names.end(), name);
        return found == names.end() ? usual : static_cast<int>(found - names.begin()) + 1;
    }
    std::vector<Text<20>> names;
    std::vector<int> codes;
    int usual = 1;
};

Text<72> current_plot_setting(TextIn name) {
    Text<72> value;
    int ignored = 0;
    CURPLO(Access::fetch, name, value, ignored);
    return value;
}

void open_input_file(int& unit) {
    leave_out_of_journal();
    NamedFile file{{}, "DFLOFF"};
    if (!ask_file("Command input file", file)) return;
    const std::string name = command_file_name(file.name, ".JNL");
    const std::string shown = file.prefix.str() + name;
    unit = std::abs(unit);
    int iostat = 0;
    const CommandFile answer = open_command_file(unit, file.prefix, name, " ", true, iostat);
    if (answer == CommandFile::own_journal) {
        MSGPUT("COMMAND INPUT FILE NOT FOUND:");
        MSGAPP(1, shown);
        MSGPUT("This run writes its own journal there.");
        MSGUSE(2);
    } else if (answer == CommandFile::not_opened) {
        MSGOPR(iostat);
        MSGUSE(2);
    }
    if (answer != CommandFile::opened) unit = -unit;
    LOGCOM();
    MSGPUT("Command input file:");
    MSGAPP(1, shown);
    MSGPUT(" ");
    MSGUSE(0);
}

void set_print() {
    if (!choose(last.print_setting, "Set print", print_settings)) return;
    const Argument setting{"PRTALT", print_settings[last.print_setting - 1]};
    switch (last.print_setting) {
    case destination:
        if (choose(last.print_destination, "Destination FILE or SCREEN", destinations))
            run_action("MIRT+SET+PRT", {setting, {"PRTDES", destinations[last.print_destination - 1]}});
        return;
    case print_file:
        if (ask_file("Print file", last.print))
            run_action("MIRT+SET+PRT", {setting, {"PRTPFX", last.print.prefix}, {"PRTNAM", last.print.name}});
        return;
    case page_orientation:
        if (choose(last.page_orientation, "LANDSCAPE or PORTRAIT", orientations))
            run_action("MIRT+SET+PRT", {setting, {"PRTPAG", orientations[last.page_orientation - 1]}});
        return;
    }
}

void set_plot_format(const Argument& setting) {
    const Devices formats("HARDCOPY-LIST");
    int chosen = formats.position(current_plot_setting("PLOT-FORMAT"));
    if (choose(chosen, "Select plot file format", formats.names))
        run_action("MIRT+SET+PLO", {setting, {"PLOFRM", formats.names[static_cast<std::size_t>(chosen - 1)]}});
}

void set_plot_colour(const Argument& setting) {
    int chosen = current_plot_setting("PLOT-COLOUR") == "OFF" ? 2 : 1;
    if (choose(chosen, "Select plot colour option", on_off))
        run_action("MIRT+SET+PLO", {setting, {"PLOCOL", on_off[chosen - 1]}});
}

void set_plot() {
    if (!choose(last.plot_setting, "Set plot", plot_settings)) return;
    const Argument setting{"PLOALT", plot_settings[last.plot_setting - 1]};
    switch (last.plot_setting) {
    case plot_format:
        return set_plot_format(setting);
    case plot_file:
        if (ask_file("Plot file", last.plot))
            run_action("MIRT+SET+PLO", {setting, {"PLOPFX", last.plot.prefix}, {"PLONAM", last.plot.name}});
        return;
    case plot_colour:
        return set_plot_colour(setting);
    }
}

void set_font_size() {
    int word = 1;
    if (!choose(word, "Font Size: ", font_sizes)) return;
    Text<24> text;
    int integer = 0;
    float factor = 1;
    int status = 0;
    MASOPS(Access::fetch, "REL-FONT-SIZE", text, integer, factor, status);
    if (status != 0) factor = 1;
    float wanted = factor;
    for (int tries = 1;; ++tries) {
        wanted = factor;
        if (!ask(wanted, " Relative font size scaling factor: ")) return;
        if (wanted >= 0.01F && wanted <= 100) break;
        NEWTRY(1);
        if (tries == 2) {
            end_command();
            refuse(" Invalid scaling factor. Command ignored.");
            return;
        }
        tell_lines(0, {" Invalid scaling factor. Try again.", " "});
    }
    if (std::abs(wanted - factor) <= 0.001F) {
        MSGPUT(" No update of scaling factor.");
    } else {
        MASOPS(Access::store, "REL-FONT-SIZE", text, integer, wanted, status);
        MSGPUT(" Scaling factor updated.");
        MSGPUT(" ");
    }
    MSGUSE(0);
}

void set_graphic() {
    if (!choose(last.graphic_setting, "SET GRAPHIC", graphic_settings)) return;
    if (last.graphic_setting == font_size) {
        set_font_size();
        return;
    }
    if (!choose(last.graphic_on, "SET GRAPHIC INPUT", on_off)) return;
    const bool on = last.graphic_on == 1;
    bool window = false;
    PGSWAP(on ? "SET-PICT" : "CLOSE-PICT", window);
    if (on && !window) tell(1, "There is no display to point at.");
}

void set_display() {
    int setting = device;
    if (!choose(setting, "SET DISPLAY", display_settings)) return;
    const Argument what{"DISPLAY", display_settings[setting - 1]};
    if (setting == device) {
        const Devices displays("DISPLAY-LIST");
        int chosen = displays.usual;
        ALTINT();
        if (!choose(chosen, "SET DISPLAY DEVICE", displays.names)) return;
        const int number = chosen == 0 ? ALTGTI() : displays.codes[static_cast<std::size_t>(chosen - 1)];
        return run_action("MIRT+SET+DIS", {what, {"DEVICE-NUMBER", number}});
    }
    auto& [left, right, bottom, top] = last.borders;
    if (ask(left, "X-coordinate of LEFT window border [0,120]") &&
        ask(right, "X-coordinate of RIGHT window border [0,120]") &&
        ask(bottom, "Y-coordinate of BOTTOM window border [0,100]") &&
        ask(top, "Y-coordinate of TOP window border [0,100]"))
        run_action("MIRT+SET+DIS", {what, {"LEFT", left}, {"RIGHT", right}, {"BOTTOM", bottom}, {"TOP", top}});
}

const Branch<void(int&)> subjects[] = {{"COMMAND-INPUT-FILE", open_input_file},
                                       {"DISPLAY", [](int&) { set_display(); }},
                                       {"GRAPHIC", [](int&) { set_graphic(); }},
                                       {"PLOT", [](int&) { set_plot(); }},
                                       {"PRINT", [](int&) { set_print(); }}};

} // namespace

void MCSET(int& command_unit) {
    if (const auto set = choose_branch(last.subject, "Set", subjects)) set(command_unit);
}

} // namespace quav
