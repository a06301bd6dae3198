#include "command/alternatives.h"
#include "command/journal.h"
#include "command/values.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"

#include <array>

namespace quav {

namespace {

enum Option { frame = 1, pan, position, rotate, zoom };
const Text<10> options[] = {"FRAME", "PAN", "POSITION", "ROTATE", "ZOOM"};
const Text<10> rotations[] = {"TO", "UP", "DOWN", "LEFT", "RIGHT", "CLOCKWISE", "X-AXIS", "Y-AXIS", "Z-AXIS"};
constexpr int rotate_to = 1;
constexpr int first_model_axis = 7;
const Text<10> zooms[] = {"IN", "OUT"};

struct Defaults {
    int option = rotate;
    int rotation = rotate_to;
    int zoom = 1;
    std::array<float, 3> position = {10, 5, 5};
    std::array<float, 3> rotation_to = {90, 0, 0};
    float angle = 0;
};
Defaults last;

void put(TextIn key, float value) {
    int ignored = 0;
    XSPREA(key, value, ignored);
}

void put(TextIn key, TextIn value) {
    int ignored = 0;
    XSPTXT(key, value, ignored);
}

/// Reads three values; false when the command was ended.
bool ask(std::array<float, 3>& values, const std::array<TextIn, 3>& prompts) {
    for (std::size_t i = 0; i < 3; ++i) {
        NXTREA(values[i], values[i], prompts[i]);
        if (TRMNAT()) return false;
    }
    return true;
}

struct Point {
    float x = 0;
    float y = 0;
};

/// Two points that the user clicks at in the picture; false when they could not be had.
bool pick(TextIn message, std::array<Point, 2>& points) {
    MSGPUT(message);
    MSGUSE(0);
    for (Point& point : points) {
        TBRSET();
        APMAIN("MIRT+PICK+NDC");
        int x_status = 0;
        int y_status = 0;
        XSGREA("XNDC", point.x, x_status);
        XSGREA("YNDC", point.y, y_status);
        if (x_status != 0 || y_status != 0) return false;
    }
    return true;
}

bool zoom_between(TextIn message, TextIn option) {
    std::array<Point, 2> points;
    if (!pick(message, points)) return false;
    TBRSET();
    put("ZOOMOPT", option);
    put("XNDC1", points[0].x);
    put("YNDC1", points[0].y);
    put("XNDC2", points[1].x);
    put("YNDC2", points[1].y);
    return true;
}

bool ask_position() {
    if (!ask(last.position, {"Enter viewing x-position in model coordinate system",
                             "Enter viewing Y-position in model coordinate system",
                             "Enter viewing Z-position in model coordinate system"}))
        return false;
    TBRSET();
    put("ROTAOPT", "POSITION");
    put("XMODEL", last.position[0]);
    put("YMODEL", last.position[1]);
    put("ZMODEL", last.position[2]);
    return true;
}

bool ask_rotation() {
    NXTALT(last.rotation, last.rotation, "Select ROTATE option", rotations, 9);
    if (TRMNAT()) return false;
    if (last.rotation == rotate_to) {
        if (!ask(last.rotation_to, {"Asolute rotation around screen X-axis", "Asolute rotation around screen Y-axis",
                                    "Asolute rotation around screen Z-axis"}))
            return false;
    } else {
        NXTREA(last.angle, last.angle,
               last.rotation >= first_model_axis ? "Relative angle around model axis"
                                                 : "Relative angle around screen axis");
        if (TRMNAT()) return false;
    }
    TBRSET();
    put("ROTAOPT", rotations[last.rotation - 1]);
    if (last.rotation == rotate_to) {
        put("RX", last.rotation_to[0]);
        put("RY", last.rotation_to[1]);
        put("RZ", last.rotation_to[2]);
    } else {
        put("ANGLE", last.angle);
    }
    return true;
}

} // namespace

void MCVIEW() {
    NXTALT(last.option, last.option, "Select VIEW option", options, 5);
    if (TRMNAT()) return;
    bool given = true;
    switch (last.option) {
    case frame:
        TBRSET();
        put("ZOOMOPT", "FRAME");
        break;
    case pan:
        given = zoom_between("Point to the FROM and TO positions.", "PAN");
        break;
    case position:
        given = ask_position();
        break;
    case rotate:
        given = ask_rotation();
        break;
    case zoom:
        NXTALT(last.zoom, last.zoom, "Zoom IN or OUT", zooms, 2);
        if (TRMNAT()) return;
        given = zoom_between("Point to the two points defining the ZOOM rectangle", zooms[last.zoom - 1]);
        break;
    }
    if (!given) return;
    APMAIN(last.option == position || last.option == rotate ? "QUAV+VIEW+ROTA" : "QUAV+VIEW+ZOOM");
    APMAIN("QUAV+DISP+CURR");
}

} // namespace quav
