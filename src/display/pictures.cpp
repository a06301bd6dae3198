#include "display/pictures.h"

#include "display/devices.h"
#include "display/frame.h"
#include "display/hardcopy.h"
#include "display/models.h"
#include "display/results.h"
#include "femodel/displaywindow.h"
#include "graphics/kernel/graphics.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

namespace quav {

namespace {

/// The last picture, and what each kind showed last.
struct {
    bool drawn = false; // pictures are, when asked for
    Picture picture = Picture::none;
    Text<16> model;
    Text<8> resultcase;
    Text<10> parameter;
} last;

NamedField models("BCM.NAME");

constexpr const char* nothing_displayed = "Please use the DISPLAY command first.";
constexpr int any_scope = 0;

template <std::size_t N>
bool get(TextIn key, Text<N>& value) {
    int status = 0;
    XSGTXT(key, value, status);
    return status == 0;
}

/// What a new picture shows. What is missing in the parameter store stays as it was.
void take_choice() {
    Text<16> model;
    Text<8> resultcase;
    Text<10> parameter;
    if (last.picture == Picture::capacity_models && get("BCMNAM", model)) last.model = model;
    if (last.picture == Picture::check_results && get("RESNAM", resultcase) && get("PARNAM", parameter)) {
        last.resultcase = resultcase;
        last.parameter = parameter;
    }
}

void draw_capacity_models() {
    const bool all = last.model == "ALL";
    int record = all ? -1 : models.find(last.model);
    if (!all && record == -1) return tell(1, "No such Capacity Model");
    int ignored = 0;
    PLOBCM(begin_picture, -1, {}, ignored);
    if (!all) PLOBCM(draw_model, record, {}, ignored);
    if (all)
        for (const int one : models.records()) PLOBCM(draw_model, one, {}, ignored);
    PLOBCM(end_picture, -1, {}, ignored);
    CALWIN(window_of_models, any_scope);
}

void draw_check_results() {
    int status = 0;
    PLOCCR(Text<3>(design_code()), last.resultcase, last.parameter, status);
    CALWIN(window_of_models, any_scope);
}

} // namespace

void DSPMAI(Picture picture) {
    if (picture != Picture::none) {
        last.picture = picture;
        take_choice();
    }
    if (last.picture == Picture::none) return tell(1, nothing_displayed);
    if (!last.drawn) return;
    if (last.picture == Picture::capacity_models) draw_capacity_models();
    if (last.picture == Picture::check_results) draw_check_results();
}

void plot_last_picture() {
    if (last.picture == Picture::none || !last.drawn) return tell(1, nothing_displayed);
    const std::array<float, 4> on_display = picture_box();
    picture_devices().plotting = true;
    DSPMAI(Picture::none);
    end_plot();
    // Who points at the display means its picture.
    if (on_display[0] < on_display[1]) VPORT(picture_box() = on_display);
}

void DSPFLG(int on) {
    last.drawn = on == 1;
}

} // namespace quav
