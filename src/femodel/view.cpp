/*
 * Holds the run's one display window and one view, each created at its first use.
 */
#include "femodel/view.h"

namespace quav {

DisplayWindow& display_window() {
    static DisplayWindow window;
    return window;
}

View& view() {
    static View now;
    return now;
}

} // namespace quav
