#pragma once
#include <span>

// Filled polygons of pictures. With hidden lines off they are outlines, drawn at once. With hidden lines on they wait
// until the picture is complete and are then drawn from the farthest to the nearest, so that each covers what is
// behind.

namespace quav {

/// Action: hidden lines on (1) or off (0).
void HIDFLG(int on);

/// Begins and draws the waiting polygons of a picture.
void HIDBEG();
void HIDDRW();

/// A polygon.
/// @param n             corners
/// @param corners       which of `points` they are, counted from 1
/// @param edge_colours  of the edge from each corner to the next; negative: the edge is not drawn
/// @param points        x, y, z of each point, in user coordinates
/// @param colour        of the area
/// @param area_style    how a polygon that hides others is filled
void PLTPOL(int n, std::span<const int> corners, std::span<const int> edge_colours, std::span<const float> points,
            int colour, int area_style);

} // namespace quav
