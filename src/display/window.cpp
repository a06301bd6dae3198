/*
 * Lets the prompts and buttons of the picture window share one device with the model's picture.
 * PGSWAP carries out the program's requests, and `current` remembers whose settings are in force.
 * On the way to the panels the model's settings are saved in `of_model`; on the way back they are
 * restored. BTNVEW and BTNDSP define buttons that stand for typed commands.
 */
#include "display/window.h"

#include "display/devices.h"
#include "display/meshpicture.h"
#include "display/view.h"
#include "femodel/view.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/buttons.h"
#include "graphics/picwin/picwin.h"
#include "platform/desktop.h"

#include <array>
#include <utility>

namespace quav {

namespace {

constexpr int picture_area = 3; // of the device windows
constexpr char panel_escape = '@';
constexpr char picture_escape = '*';

enum class Drawing { none, panels, model };
Drawing current = Drawing::none;

/// What the model's picture was drawn with.
struct Settings {
    // These three hold what DATVP, DATWIN and DATCHR report, in the order in which they report it;
    // draw_model takes the first and fourth of the letters.
    std::array<float, 6> viewport{};
    std::array<float, 6> window{};
    std::array<int, 4> letters{};
    std::array<float, 2> letter_sizes{};
};
Settings of_model;

void open_window() {
    if (picture_window_on() || !desktop().attended()) return;
    int& display = picture_devices().display;
    // The picture's own window gives way to the picture window. Turning the sign keeps the device
    // number, but a later call will not release it twice.
    if (display > 0) {
        RLSDEV(display);
        display = -display;
    }
    PICWIN(1);
    current = Drawing::none;
}

void draw_panels() {
    // A second call in a row must not save, or the panels' settings would replace those of the
    // model.
    if (std::exchange(current, Drawing::panels) == Drawing::panels) return;
    DATVP(of_model.viewport);
    DATWIN(of_model.window);
    DATCHR(of_model.letters, 4, of_model.letter_sizes, 2);
    SELDEV(device_type::screen);
    SELDWI(picture_area);
    SOFCHA(1);
    CFONT(1);
    CESCAP(panel_escape);
}

void draw_model() {
    // Settings are restored only when coming from the panels. After opening or closing the window
    // nothing has been saved for it yet, so the kernel's settings stay as they are.
    if (std::exchange(current, Drawing::model) != Drawing::panels) return;
    SELDEV(device_type::screen);
    SELDWI(picture_area);
    VPORT3(of_model.viewport);
    WINDW3(of_model.window);
    SOFCHA(of_model.letters[0]);
    CFONT(of_model.letters[3]);
    CSIZES(of_model.letter_sizes[0], of_model.letter_sizes[1]);
    CSIZEL(0.7F, 0.6F);
    // Texts in the model's picture begin a line with "*N", so the asterisk has to be the escape
    // again before they are drawn.
    CESCAP(picture_escape);
}

void close_window() {
    if (picture_window_on()) draw_model(); // the next picture is drawn elsewhere, but in the same way
    PICWIN(0);
    current = Drawing::none;
}

void add_view_button(const char* name, const char* command) {
    const Text<80> line[] = {command};
    ADDBUT(name, line, 1);
}

constexpr std::pair<const char*, const char*> label_buttons[] = {
    {"ELEM NO", "ELEMENT-NUMBER"}, {"ELEM TYP", "ELEMENT-TYPE"}, {"NODE NO", "NODE-NUMBER"}};

/// The user may have typed LABEL, and the database may come from another run.
void show_labels_in_force() {
    for (const auto& [name, label] : label_buttons) show_toggle(name, label_is_on(label));
}

// The second command draws the mesh again, as the label setting alone would not show. The toggle
// starts as off; show_labels_in_force corrects that at each swap to the panels.
void add_toggle(const char* name, const std::string& label) {
    const Text<80> on[] = {"LABEL " + label + " ON", "DISPLAY MESH"};
    const Text<80> off[] = {"LABEL " + label + " OFF", "DISPLAY MESH"};
    ADDTGL(name, on, 2, name, off, 2, false);
}

} // namespace

void BTNVEW() {
    add_view_button("PAN", "VIEW PAN");
    add_view_button("ROTATE", "VIEW ROTATE");
    add_view_button("X AXIS", "VIEW POSITION 1.0 0.0 0.0");
    add_view_button("Y AXIS", "VIEW POSITION 0.0 1.0 0.0");
    add_view_button("Z AXIS", "VIEW POSITION 0.0 0.0 1.0");
    // A viewer's position, unlike the view of set_first_view, which turns by -20 degrees about two
    // axes.
    add_view_button("DEFAULT", "VIEW POSITION 0.5 -1.0 0.5");
    add_view_button("ZOOM IN", "VIEW ZOOM IN");
    add_view_button("ZOOM OU", "VIEW ZOOM OUT");
    add_view_button("ZOOM FR", "VIEW FRAME");
}

void BTNDSP() {
    constexpr int line = 1;
    constexpr int heading_below_line = 2;
    constexpr int heading = 3;
    ADDSEP("Display:", heading);
    const Text<80> mesh[] = {"DISPLAY MESH"};
    ADDCMD("MESH", mesh, 1);
    const Text<80> models[] = {"DISPLAY CAPACITY-MODELS"};
    ADDCMD("CMs", models, 1);
    ADDSEP("Label:", heading_below_line);
    for (const auto& [name, label] : label_buttons) add_toggle(name, label);
    ADDSEP(" ", line);
}

void PGSWAP(TextIn command, bool& status) {
    if (command == "SET-PICT") open_window();
    if (command == "CLOSE-PICT") close_window();
    // Asked after opening and closing, so that the caller learns the outcome. Without a window the
    // remaining commands do nothing.
    status = picture_window_on();
    if (!status) return;
    if (command == "SWAP-TO-PICT") {
        draw_panels();
        show_labels_in_force();
    }
    if (command == "SWAP-TO-GRAPH") draw_model();
    if (command == "CLEAR-GRAPH") CLRDWI(picture_area);
    if (command == "ROTATE-GRAPH" && !view().chosen) set_first_view();
}

} // namespace quav
