#pragma once

namespace quav {

/// Lets the user point at the mesh for the element set that a dialogue asks for now. Nothing when the picture window
/// does not show the mesh.
void offer_sets_in_picture();

} // namespace quav
