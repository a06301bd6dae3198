#pragma once

namespace quav {

/// What a display window is computed for (CALWIN).
enum WindowOf {
    window_of_start = 2,        ///< the window that the database keeps, else a cube of 100
    window_grown_by_models = 3, ///< grows by the selected capacity models
    window_of_scope = 4,        ///< the elements of a scope
    window_of_models = 5,       ///< the selected capacity models; the user's zoom stays while they are the same
    window_of_mesh = 6          ///< the window that the database keeps, else the elements of a scope
};

/// Computes the display window, and centres the view on it.
/// @param scope  the scope state whose elements count
void CALWIN(int mode, int scope);

} // namespace quav
