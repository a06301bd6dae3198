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

int& scope_state() {
    static int state = -1;
    return state;
}

} // namespace quav
