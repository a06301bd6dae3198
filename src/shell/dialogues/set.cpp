/*
 * Changes settings of the session: the command input file, printing, plotting, graphic input and
 * the display. MCSET reads the subject and calls its routine with the command unit, which only the
 * input file uses; the plot, print, graphic and display routines branch once more through their
 * own tables. Most settings are handed to an action with a key that names the alternative, while
 * font size and graphic input are set by direct calls. Words and file names last given are kept in
 * shared defaults.
 */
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

struct NamedFile {
    FileName prefix;
    FileName name = "QUAVERTON";
};

struct Defaults {
    Word subject = "COMMAND-INPUT-FILE";
    Word print_setting = "DESTINATION";
    Word destination = "FILE";
    Word orientation = "LANDSCAPE";
    NamedFile print;
    Word plot_setting = "FORMAT";
    NamedFile plot;
    Word graphic_setting = "INPUT";
    Word graphic_input = "ON";
    // In the order left, right, bottom, top, on which set_window relies.
    int borders[4] = {60, 120, 40, 100};
};
Defaults last;

bool ask_file(TextIn kind, NamedFile& file) {
    // Asked on a copy, so that a command ended halfway leaves both prefix and name as they were.
    NamedFile answer = file;
    ASKFIL(kind, answer.prefix, answer.name);
    if (TRMNAT()) return false;
    file = answer;
    return true;
}

/// The devices that the program offers.
struct Devices {
    // Both lists start with room for the 20 entries that DEVLST may fill. Names are then cut to
    // the number found, so that the empty ones are not offered as words.
    explicit Devices(TextIn list) : names(20), codes(20) {
        int count = 0;
        DEVLST(list, names, codes, 20, count, usual);
        names.resize(static_cast<std::size_t>(count));
    }
    /// The position of a name, else of the usual device.
    int position(TextIn name) const {
        const auto found = std::find(names.begin(), names.end(), name);
        // Counts from 1, as choose does: a name found at index 2 gives 3.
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
    // Called before the file question, so it applies even when that question ends the command.
    leave_out_of_journal();
    NamedFile file{{}, "DFLOFF"};
    if (!ask_file("Command input file", file)) return;
    const std::string name = command_file_name(file.name, ".JNL");
    const std::string shown = file.prefix.str() + name;
    // The sign tells the caller whether the file is open: unit 5 or -5 becomes 5 when it was
    // opened and -5 when it was not.
    unit = std::abs(unit);
    int iostat = 0;
    const CommandFile answer = open_command_file(unit, file.prefix, name, " ", true, iostat);
    // The journal that this run is writing is refused as input and reported with a reason of its
    // own.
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
    // Shown after success and failure alike, with the prefix and the completed name.
    MSGPUT("Command input file:");
    MSGAPP(1, shown);
    MSGPUT(" ");
    MSGUSE(0);
}

// PRTALT names the one setting that an entry changes; only the values for that setting go along.
const Branch<void()> print_settings[] = {
    {"DESTINATION",
     [] {
         if (choose(last.destination, "Destination FILE or SCREEN", {"FILE", "SCREEN"}))
             run_action("MIRT+SET+PRT", {{"PRTALT", "DESTINATION"}, {"PRTDES", last.destination}});
     }},
    {"FILE",
     [] {
         if (ask_file("Print file", last.print))
             run_action("MIRT+SET+PRT",
                        {{"PRTALT", "FILE"}, {"PRTPFX", last.print.prefix}, {"PRTNAM", last.print.name}});
     }},
    {"PAGE-ORIENTATION", [] {
         if (choose(last.orientation, "LANDSCAPE or PORTRAIT", {"LANDSCAPE", "PORTRAIT"}))
             run_action("MIRT+SET+PRT", {{"PRTALT", "PAGE-ORIENTATION"}, {"PRTPAG", last.orientation}});
     }}};

void set_plot_format() {
    const Devices formats("HARDCOPY-LIST");
    // Offers the format in use, or the usual one if that is not in the list.
    int chosen = formats.position(current_plot_setting("PLOT-FORMAT"));
    if (choose(chosen, "Select plot file format", formats.names))
        run_action("MIRT+SET+PLO",
                   {{"PLOALT", "FORMAT"}, {"PLOFRM", formats.names[static_cast<std::size_t>(chosen - 1)]}});
}

void set_plot_colour() {
    // Anything but OFF counts as ON, including a setting that is blank.
    Word state = current_plot_setting("PLOT-COLOUR") == "OFF" ? "OFF" : "ON";
    if (choose(state, "Select plot colour option", {"ON", "OFF"}))
        run_action("MIRT+SET+PLO", {{"PLOALT", "COLOUR"}, {"PLOCOL", state}});
}

const Branch<void()> plot_settings[] = {
    {"FORMAT", set_plot_format},
    {"FILE",
     [] {
         if (ask_file("Plot file", last.plot))
             run_action("MIRT+SET+PLO", {{"PLOALT", "FILE"}, {"PLOPFX", last.plot.prefix}, {"PLONAM", last.plot.name}});
     }},
    {"COLOUR", set_plot_colour}};

void set_font_size() {
    Word size = "RELATIVE";
    if (!choose(size, "Font Size: ", {"RELATIVE"})) return;
    Text<24> text;
    int integer = 0;
    float factor = 1;
    int status = 0;
    MASOPS(Access::fetch, "REL-FONT-SIZE", text, integer, factor, status);
    // If the stored factor cannot be fetched, the offer is 1, which means no scaling.
    if (status != 0) factor = 1;
    float wanted = factor;
    for (int tries = 1;; ++tries) {
        // Offers the stored factor again after a refusal, not the refused number.
        wanted = factor;
        if (!ask(wanted, " Relative font size scaling factor: ")) return;
        // Both limits are allowed, so 0.01 and 100 pass.
        if (wanted >= 0.01F && wanted <= 100) break;
        NEWTRY(1);
        // The second refusal ends the command, for a person too, unlike in ask_until: 0 brings
        // another try, and 200 after it gives up.
        if (tries == 2) {
            end_command();
            refuse(" Invalid scaling factor. Command ignored.");
            return;
        }
        tell_lines(0, {" Invalid scaling factor. Try again.", " "});
    }
    // A difference of up to 0.001 is no change: with 1 stored, 1.0005 is not written.
    if (std::abs(wanted - factor) <= 0.001F) {
        MSGPUT(" No update of scaling factor.");
    } else {
        MASOPS(Access::store, "REL-FONT-SIZE", text, integer, wanted, status);
        MSGPUT(" Scaling factor updated.");
        MSGPUT(" ");
    }
    MSGUSE(0);
}

void set_graphic_input() {
    if (!choose(last.graphic_input, "SET GRAPHIC INPUT", {"ON", "OFF"})) return;
    const bool on = last.graphic_input == "ON";
    bool window = false;
    PGSWAP(on ? "SET-PICT" : "CLOSE-PICT", window);
    // Only switching on needs a window; OFF passes without a message when there is none.
    if (on && !window) tell(1, "There is no display to point at.");
}

const Branch<void()> graphic_settings[] = {{"INPUT", set_graphic_input}, {"FONT-SIZE", set_font_size}};

void set_device() {
    const Devices displays("DISPLAY-LIST");
    int chosen = displays.usual;
    // Lets a device number be typed instead of a name, so it must come before the question.
    ALTINT();
    if (!choose(chosen, "SET DISPLAY DEVICE", displays.names)) return;
    // A choice of 0 means that a number was typed, which ALTGTI returns. Otherwise choice 2 takes
    // codes[1], the code beside the second name.
    const int number = chosen == 0 ? ALTGTI() : displays.codes[static_cast<std::size_t>(chosen - 1)];
    run_action("MIRT+SET+DIS", {{"DISPLAY", "DEVICE"}, {"DEVICE-NUMBER", number}});
}

void set_window() {
    // References into the defaults: each border answered is kept, even if a later question ends
    // the command. The action needs all four.
    auto& [left, right, bottom, top] = last.borders;
    if (ask(left, "X-coordinate of LEFT window border [0,120]") &&
        ask(right, "X-coordinate of RIGHT window border [0,120]") &&
        ask(bottom, "Y-coordinate of BOTTOM window border [0,100]") &&
        ask(top, "Y-coordinate of TOP window border [0,100]"))
        run_action(
            "MIRT+SET+DIS",
            {{"DISPLAY", "WORKSTATION-WINDOW"}, {"LEFT", left}, {"RIGHT", right}, {"BOTTOM", bottom}, {"TOP", top}});
}

// Takes the command unit only to fit the table of subjects. DEVICE is offered each time, as the
// word is not remembered.
void set_display(int&) {
    static const Branch<void()> settings[] = {{"DEVICE", set_device}, {"WORKSTATION-WINDOW", set_window}};
    Word setting = "DEVICE";
    follow_branch(setting, "SET DISPLAY", settings);
}

const Branch<void(int&)> subjects[] = {
    {"COMMAND-INPUT-FILE", open_input_file},
    {"DISPLAY", set_display},
    {"GRAPHIC", [](int&) { follow_branch(last.graphic_setting, "SET GRAPHIC", graphic_settings); }},
    {"PLOT", [](int&) { follow_branch(last.plot_setting, "Set plot", plot_settings); }},
    {"PRINT", [](int&) { follow_branch(last.print_setting, "Set print", print_settings); }}};

} // namespace

void MCSET(int& command_unit) {
    // The row is null when the command was ended, and then the unit stays as it is.
    if (const auto* subject = choose_row(last.subject, "Set", subjects)) subject->routine(command_unit);
}

} // namespace quav
