#pragma once

namespace quav {

/// Turns the view by three angles in degrees: about the screen's axes (mode 1), or about the model's (mode 0). The
/// middle of the picture stays where it is.
void SETVIE(int mode, float ax, float ay, float az);

/// The view with which every display begins.
void set_first_view();
/// Centres the view on a new display window; the user's rotation stays.
void look_at_window();

/// Action: VIEW ROTATE and VIEW POSITION, by "ROTAOPT" of the parameter store.
void VIEROT();
/// Action: VIEW FRAME, ZOOM and PAN, by "ZOOMOPT" of the parameter store.
void VIEZOM();

} // namespace quav
