#pragma once
#include <array>

// How the model is looked at. All of it lasts for the run.

namespace quav {

/// The part of the model that pictures show: a cube in which the model fits however the view is turned.
struct DisplayWindow {
    std::array<float, 6> box{};    // x min, x max, y min, y max, z min, z max
    std::array<float, 3> middle{}; // of the box
    std::array<float, 3> centre{}; // the point of the model that the picture's middle shows
    float zoom = 1;
    bool changed = false;   // the view still looks at the last window's middle
    bool of_models = false; // it was computed for capacity models
};
DisplayWindow& display_window();

/// The view to which VIEW FRAME returns after a new window, whatever turns were added to it: from a position of the
/// viewer, or turned about the screen's axes. Angles are in degrees.
struct View {
    bool from_position = false;
    float azimuth = 116.565F;
    float elevation = -24.09484F;
    std::array<float, 3> rotation = {-20, -20, 0};
    bool reset = false;  // there was a new window
    bool chosen = false; // by the first picture or the user
};
View& view();

} // namespace quav
