/*
 * Decides which picture is drawn and remembers it, so that it can be drawn again. DSPMAI is the
 * centre: given a kind, it takes the choice of model, result case and the like from the parameter
 * store into one shared record, then calls the drawing function of that kind. Given none, it
 * repeats the last picture from that record without reading the store. Plotting uses this to draw
 * the same picture on another device and, if the view has changed, once more on the display.
 * DSPFLG must have switched pictures on before anything is drawn.
 */
#include "display/pictures.h"

#include "display/devices.h"
#include "display/frame.h"
#include "display/hardcopy.h"
#include "display/loadsketch.h"
#include "display/meshpicture.h"
#include "display/models.h"
#include "display/results.h"
#include "display/window.h"
#include "femodel/displaywindow.h"
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "graphics/kernel/graphics.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <array>
#include <utility>

namespace quav {

namespace {

/// The last picture, and what each kind showed last.
struct {
    bool drawn = false; // pictures are, when asked for
    Picture picture = Picture::none;
    Text<16> model;
    Text<8> resultcase;
    Text<10> parameter;
    int component = 1;
    float phase_angle = 0;
} last;

NamedField models("BCM.NAME");

constexpr const char* nothing_displayed = "Please use the DISPLAY command first.";

// Leaves it to the caller to keep the old value when this returns false.
template <std::size_t N>
bool get(TextIn key, Text<N>& value) {
    int status = 0;
    XSGTXT(key, value, status);
    return status == 0;
}

/// What a new picture shows. What is missing in the parameter store stays as it was.
void take_choice() {
    // Read into locals first, so that a choice found in part does not mix with the last one.
    Text<16> model;
    Text<8> resultcase;
    Text<10> parameter;
    if (last.picture == Picture::capacity_models && get("BCMNAM", model)) last.model = model;
    // A load needs model, result case, component and angle together. If one is missing, all four
    // stay as they were.
    if (last.picture == Picture::load && get("BCMNAM", model) && get("RESNAM", resultcase)) {
        int no_component = 0;
        int no_angle = 0;
        int component = 0;
        float angle = 0;
        XSGINT("CMLCMP", component, no_component);
        XSGREA("CMLANG", angle, no_angle);
        if (no_component != 0 || no_angle != 0) return;
        last.model = model;
        last.resultcase = resultcase;
        // Components count from 1, so 0 or less becomes 1.
        last.component = std::max(1, component);
        last.phase_angle = angle;
    }
    if (last.picture == Picture::check_results && get("RESNAM", resultcase) && get("PARNAM", parameter)) {
        last.resultcase = resultcase;
        last.parameter = parameter;
    }
}

void draw_mesh() {
    if (!results_file_open()) return NOVQN();
    // The window has to be set before PLOMSH, which reads it to place the nodes.
    CALWIN(window_of_mesh, scope_state());
    NEWPIC(PictureKind::model);
    PLOMSH();
}

void draw_capacity_models() {
    // "ALL" is not looked up as a name; every record of the table is offered to PLOBCM instead.
    const bool all = last.model == "ALL";
    int record = all ? -1 : models.find(last.model);
    // Checked before the picture is begun, so that an unknown name leaves the present picture
    // alone.
    if (!all && record == -1) return tell(1, "No such Capacity Model");
    int ignored = 0;
    PLOBCM(begin_picture, -1, {}, ignored);
    if (!all) PLOBCM(draw_model, record, {}, ignored);
    if (all)
        for (const int one : models.records()) PLOBCM(draw_model, one, {}, ignored);
    PLOBCM(end_picture, -1, {}, ignored);
}

void draw_load() {
    int record = -1;
    FNDPAR("CML", last.model, last.resultcase, record);
    if (record == -1) return tell(1, "No such Capacity Model load");
    PLOCML(record, last.component, last.phase_angle);
}

void draw_check_results() {
    int status = 0;
    PLOCCR(Text<3>(design_code()), last.resultcase, last.parameter, status);
}

/// Where the picture shows the model's points: its window, and how the model is turned.
std::pair<std::array<float, 6>, std::array<float, 16>> view_of_model() {
    std::array<float, 6> window{};
    std::array<float, 16> turn{};
    DATWIN(window);
    SAVTRN(turn);
    return {window, turn};
}

} // namespace

void DSPMAI(Picture picture) {
    if (picture != Picture::none) {
        // Remembered even if nothing can be drawn below, so that a later call with none shows this
        // choice.
        last.picture = picture;
        take_choice();
    }
    if (last.picture == Picture::none) return tell(1, nothing_displayed);
    // Plotting goes on without a display that can open; otherwise one is needed.
    if (!last.drawn || (!picture_devices().plotting && !display_can_open())) return;
    if (last.picture == Picture::mesh) draw_mesh();
    if (last.picture == Picture::capacity_models) draw_capacity_models();
    if (last.picture == Picture::load) draw_load();
    if (last.picture == Picture::check_results) draw_check_results();
}

void plot_last_picture() {
    if (last.picture == Picture::none || !last.drawn) return tell(1, nothing_displayed);
    // Box and view are noted before the plot, which goes through the same window and view.
    const std::array<float, 4> on_display = picture_box();
    const auto seen = view_of_model();
    picture_devices().plotting = true;
    // None repeats the last picture, so new values in the parameter store do not get into the
    // plot.
    DSPMAI(Picture::none);
    end_plot();
    // Who points at the display means its picture. After a change of scope or selection that is the plotted one now.
    if (on_display[0] < on_display[1]) VPORT(picture_box() = on_display);
    // With the same window and turn as before, places on the display still match the model, and it
    // need not be drawn again. The comparison is exact.
    if (!model_is_displayed() || view_of_model() == seen) return;
    bool in_window = false;
    PGSWAP("SWAP-TO-PICT", in_window); // the picture window does not know yet that another device was drawn on
    DSPMAI(Picture::none);
}

bool model_is_displayed() {
    return last.drawn && display_shows_model();
}

bool mesh_is_displayed() {
    // The kind alone is not enough, since it is remembered even when nothing was drawn.
    return last.picture == Picture::mesh && model_is_displayed();
}

bool pictures_are_on() {
    return last.drawn;
}

void DSPFLG(int on) {
    // Values other than 1 switch pictures off. The last choice is kept, so the picture can be
    // asked for again once they are on.
    last.drawn = on == 1;
}

} // namespace quav
