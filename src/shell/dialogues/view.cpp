/*
 * Asks how the picture is to be viewed and runs the matching zoom or rotation action. MCVIEW picks
 * a row of the options table and calls its routine, which asks for what it needs, runs its action
 * and returns true. Only then is the current picture displayed again. The answers stay in "last"
 * as defaults for the next call.
 */
#include "graphics/picwin/picwin.h"
#include "services/output/messages.h"
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

#include <array>

namespace quav {

namespace {

struct Defaults {
    Word option = "ROTATE";
    Word rotation = "TO";
    Word zoom = "IN";
    std::array<float, 3> position = {10, 5, 5};
    std::array<float, 3> angles = {90, 0, 0}; ///< about the axes of the screen
    float screen_angle = 0;                   ///< about one axis, as the next one
    float model_angle = 0;
};
Defaults last;

// Stops at the first question that fails, so the later prompts do not appear.
bool ask_each(std::array<float, 3>& values, const std::array<TextIn, 3>& prompts) {
    return ask(values[0], prompts[0]) && ask(values[1], prompts[1]) && ask(values[2], prompts[2]);
}

// Each of these is false when the picture stays as it is.

/// Shows what lies between two points that the user clicks at.
bool zoom_between(TextIn message, TextIn option) {
    tell(0, message);
    std::array<float, 2> x{};
    std::array<float, 2> y{};
    // Each pass asks for one point, and the answers are taken before the next pick can replace
    // them. If either coordinate is missing, nothing is zoomed.
    for (std::size_t i = 0; i < 2; ++i) {
        ask_for_place(message.str() + (i == 0 ? "" : "  (the second one)"));
        run_action("MIRT+PICK+NDC");
        if (!take_answer("XNDC", x[i]) || !take_answer("YNDC", y[i])) return false;
    }
    run_action("QUAV+VIEW+ZOOM",
               {{"ZOOMOPT", option}, {"XNDC1", x[0]}, {"YNDC1", y[0]}, {"XNDC2", x[1]}, {"YNDC2", y[1]}});
    return true;
}

bool look_from_position() {
    // These names refer to the stored values, so after the questions they hold the new answers.
    auto& [x, y, z] = last.position;
    if (!ask_each(last.position, {"Enter viewing x-position in model coordinate system",
                                  "Enter viewing Y-position in model coordinate system",
                                  "Enter viewing Z-position in model coordinate system"}))
        return false;
    run_action("QUAV+VIEW+ROTA", {{"ROTAOPT", "POSITION"}, {"XMODEL", x}, {"YMODEL", y}, {"ZMODEL", z}});
    return true;
}

bool rotate_view() {
    if (!choose(last.rotation, "Select ROTATE option",
                {"TO", "UP", "DOWN", "LEFT", "RIGHT", "CLOCKWISE", "X-AXIS", "Y-AXIS", "Z-AXIS"}))
        return false;
    const Argument option{"ROTAOPT", last.rotation};
    if (last.rotation == "TO") {
        auto& [x, y, z] = last.angles;
        if (!ask_each(last.angles, {"Asolute rotation around screen X-axis", "Asolute rotation around screen Y-axis",
                                    "Asolute rotation around screen Z-axis"}))
            return false;
        run_action("QUAV+VIEW+ROTA", {option, {"RX", x}, {"RY", y}, {"RZ", z}});
        return true;
    }
    // Characters 2 to 6, counted from 1: "X-AXIS" gives "-AXIS" and turns about the model, while
    // "CLOCKWISE" gives "LOCKW" and turns about the screen.
    const bool about_model = last.rotation.sub(2, 6) == "-AXIS";
    // A reference, so that the answer is kept for its own kind of axis and the other default stays
    // as it was.
    float& angle = about_model ? last.model_angle : last.screen_angle;
    if (!ask(angle, about_model ? "Relative angle around model axis" : "Relative angle around screen axis"))
        return false;
    run_action("QUAV+VIEW+ROTA", {option, {"ANGLE", angle}});
    return true;
}

// Has nothing to ask, so it always returns true and the picture is displayed again.
bool show_whole_window() {
    run_action("QUAV+VIEW+ZOOM", {{"ZOOMOPT", "FRAME"}});
    return true;
}

bool zoom() {
    // The direction must be chosen first, because zoom_between sends it along as the zoom option.
    return choose(last.zoom, "Zoom IN or OUT", {"IN", "OUT"}) &&
           zoom_between("Point to the two points defining the ZOOM rectangle", last.zoom);
}

const Branch<bool()> options[] = {{"FRAME", show_whole_window},
                                  {"PAN", [] { return zoom_between("Point to the FROM and TO positions.", "PAN"); }},
                                  {"POSITION", look_from_position},
                                  {"ROTATE", rotate_view},
                                  {"ZOOM", zoom}};

} // namespace

void MCVIEW() {
    const auto* option = choose_row(last.option, "Select VIEW option", options);
    if (option != nullptr && option->routine()) APMAIN("QUAV+DISP+CURR");
}

} // namespace quav
