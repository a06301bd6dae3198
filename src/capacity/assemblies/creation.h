#pragma once
#include "capacity/assemblies/assembly.h"
#include "services/text/text.h"

#include <span>

// An assembly is a flat, rectangular field of plating. The user gives it a name and a place, then its girders,
// stiffeners, plates and materials; its capacity models are derived from it at the end.

namespace quav {

/// Action: one step of creating an assembly, "PHASE1" (name), "PHASE2" (place) or "PHASE3" (members, one property a
/// call, the models last). Arguments pass through the parameter store; "IASTAT" tells 0 or -1.
void CRECMA(TextIn phase);

/// What a test of four corners finds; below 0 they are no rectangle.
enum RectangleStatus {
    rectangle_ok = 0,
    rectangle_distorted = 1,
    rectangle_degenerate = -1,
    rectangle_not_plane = -2,
    rectangle_crossed = -3
};
/// Tests whether four corners are nearly a rectangle.
/// @param degrees          largest deviation of a corner from a right angle that counts as none
/// @param angle_tolerance  below it, in radians, two edges are parallel
void TSTXYZ(const Corners& corners, float degrees, float length_tolerance, float angle_tolerance, TextOut message,
            int& status);

} // namespace quav
