#pragma once

// Pictures of the model. One picture is a frame segment, then one segment with what is shown; both are drawn on the
// display, and PLOT draws the last one again on the hard copy.

namespace quav {

enum class Picture { none, mesh, capacity_models, load, check_results };

/// Action: draws a picture of what the parameter store names; `none` repeats the last picture.
void DSPMAI(Picture kind);

/// Action: repeats the last picture on the hard copy.
void plot_last_picture();

/// Whether the display shows the model, so that one can point at it and add to it.
bool model_is_displayed();

/// Whether it is the finite-element mesh that the display shows.
bool mesh_is_displayed();

/// Whether pictures are drawn when asked for.
bool pictures_are_on();

/// Action: pictures are drawn (1) or not (0).
void DSPFLG(int on);

} // namespace quav
