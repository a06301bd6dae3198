/*
 * Draws capacity models as polygons or lines, each with its name and an optional second line of
 * text. PLOBCM is called in steps: once to begin the picture, once for each record, once to end
 * it. The begin step sets the window and notes whether the picture is monochrome, which the draw
 * steps then use. For each record, draw() finds the style of its type, reads the corners from the
 * tables, draws the shape and puts the label where it fits.
 */
#include "display/models.h"

#include "display/frame.h"
#include "display/hardcopy.h"
#include "display/polygons.h"
#include "display/texts.h"
#include "femodel/displaywindow.h"
#include "graphics/kernel/graphics.h"
#include "model/capacitymodel.h"
#include "model/tables/fields.h"
#include "services/math/geometry.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <string>

namespace quav {

namespace {

struct {
    NamedField name{"BCM.NAME"};
    NamedField corners{"BCM.XYZ"};
} fields;

/// How a type of models is drawn.
struct Style {
    ModelType type;
    bool area; // else a line from corner 1 to 2
    int colour;
    int line_code;
};
constexpr Style styles[] = {
    {ModelType::PLT, true, 3, 0}, {ModelType::STF, false, 5, 4}, {ModelType::GIR, false, 2, 1},
    {ModelType::USP, true, 7, 0}, {ModelType::OSP, true, 7, 0},
};

// Set by the begin step and kept for the draw steps that follow.
bool monochrome = false; // the current picture

using Corners = std::array<float, 12>;

using Place = std::array<float, 3>;

/// Beside the middle of a plate, clear of the names of the stiffeners at its edges.
Place plate_name(const Corners& c) {
    // The mean of the four corners, shifted by a share of their extent along the axis. For a plate
    // with x from 0 to 10 and y from 0 to 4 the name stands at (3.5, 2.2).
    const auto at = [&](std::size_t axis, float shift) {
        const std::array v = {c[axis], c[axis + 3], c[axis + 6], c[axis + 9]};
        const auto [low, high] = std::minmax_element(v.begin(), v.end());
        return (v[0] + v[1] + v[2] + v[3]) / 4 + shift * (*high - *low);
    };
    return {at(0, -0.15F), at(1, 0.05F), at(2, 0)};
}

Place line_name(const Corners& c, bool girder) {
    // The shares differ by axis, and the 0.02 for girders is a fixed length, not a share of the
    // line.
    return {c[0] + 0.45F * (c[3] - c[0]) + (girder ? 0.02F : 0), c[1] + 0.475F * (c[4] - c[1]),
            c[2] + 0.5F * (c[5] - c[2])};
}

void draw(int record, TextIn value) {
    if (!is_selected_model(record)) return;
    const ModelType type = type_of_model(record);
    const auto style =
        std::find_if(std::begin(styles), std::end(styles), [&](const Style& s) { return type == s.type; });
    // Types without a style are passed over without a message.
    if (style == std::end(styles)) return;
    Corners c = fields.corners.first_reals<12>(record);
    // A line needs two corners, so unusable values in the other two do not keep it from being
    // drawn.
    const auto used = std::span(c).first(style->area ? 12 : 6);
    if (!std::all_of(used.begin(), used.end(), [](float x) { return std::isfinite(x); })) return;

    const int colour = monochrome ? 1 : style->colour;
    // Corner 3, where the name of an area other than a plate stays.
    Place name{c[6], c[7], c[8]};
    if (style->area) {
        if (type == ModelType::PLT) {
            PLYSHR(c, 4, 0.9F);
            // Comes after PLYSHR, so that the name is placed by the corners that are drawn.
            name = plate_name(c);
        }
        PLTPOL(4, std::array{1, 2, 3, 4}, std::array{colour, colour, colour, colour}, c, 0, 1);
    } else {
        COTIND(colour);
        LINE3(c[0], c[1], c[2], 0);
        LINE3(c[3], c[4], c[5], style->line_code);
        name = line_name(c, type == ModelType::GIR);
    }
    const std::string text = as_written(fields.name.text<16>(record));
    // "*N" parts the name from the second line.
    const std::string label = value.length() == 0 ? text : text + "*N" + as_written(value);
    // The shape is drawn by now; without room it just stays without a label.
    if (!move_into_picture(label, name)) return;
    LINE3(name[0], name[1], name[2], 0);
    PLTTXT(label);
}

} // namespace

void PLOBCM(int mode, int record, TextIn value, int& status) {
    // Stays 0 for a record that draw() passes over; it tells of an unknown mode alone.
    status = 0;
    switch (mode) {
    case begin_picture:
        CALWIN(window_of_models, 0);
        NEWPIC(PictureKind::model);
        monochrome = monochrome_picture();
        BGNPIC(1);
        HIDBEG();
        break;
    case draw_model:
        draw(record, value);
        break;
    case end_picture:
        HIDDRW();
        ENDPIC();
        break;
    default:
        status = -1;
    }
}

} // namespace quav
