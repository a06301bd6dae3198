#pragma once
#include "graphics/kernel/device.h"

#include <array>
#include <memory>
#include <vector>

// What the files of the kernel share. Every public routine begins with its entry check (frame.h).

namespace quav {

/// A point that the modelling transformation has passed, not yet divided by its w.
struct Homogeneous {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;
};

/// 4 by 4, column by column: row i, column j stands at 4 * (j - 1) + i - 1. Points are columns, the last column moves.
using Matrix = std::array<float, 16>;
constexpr Matrix identity = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

class PictureStore;

/// One of the devices that can be open at a time.
struct Slot {
    std::unique_ptr<Device> device; // none: the slot is free
    PictureStore* store = nullptr;  // the same, when it keeps its pictures
    int type = 0;
    Abilities abilities;
    std::array<int, 8> pens = {100, 0, 60, 30, 20, 50, 10, 40}; // by colour index, without a colour table
    std::array<bool, 11> hatch_defined{};                       // by style, 3 to 10
    std::array<bool, 11> pattern_defined{};
};

struct Limits { // of one axis
    float low = 0;
    float high = 1;
};

struct Transformation {
    Matrix matrix = identity;
    bool active = false; // false: the matrix is the identity and is skipped
    int mode = 0;        // a new transformation acts before (0) or after (1) the matrix
};

struct Lettering {
    int escape = '*';
    float advance = 0.0125F; // from character to character
    float pitch = 0.025F;    // from line to line
    bool size_set = false;   // by CSIZES; until then WINDW derives the two
    float width = 0.7F;      // parts of the two that a capital letter takes
    float height = 0.5F;
    float shear = 0;
    bool software = true; // the kernel strokes the characters
    int requested_font = 0;
    int font = 0; // stroke font
    int requested_language = 2;
    int language = 2;
    std::array<float, 2> justification{};
    // What the device must be told before its next text
    bool size_due = false;
    bool font_due = false;
    bool justification_due = false;
};

/// The call that an error report names.
struct Call {
    int number = 0; // calls since the start
    int routine = 0;
    int argument = 0; // the one being checked, 0 for none
};

struct Kernel {
    bool initialised = false;
    Call call;
    int error_unit = 12;

    // Devices
    std::array<Slot, 4> slots;
    int current = -1; // index into the slots, -1 for none
    OpenOptions options;

    // The open picture, 0 for none
    int picture = 0;
    bool told_no_picture = false;
    bool marker_size_due = false;

    // Window (dimension 2 or 3; 0, never set, counts as 3) and viewport
    int window_dimension = 0;
    std::array<Limits, 3> limits;
    Box window;
    int viewport_dimension = 0;
    Box viewport;

    // Modelling transformation
    Transformation model;
    std::vector<Transformation> kept; // by BGNTRN
    Matrix inverse = identity;        // by WINUSR

    // Current point
    Point user;                // in user coordinates
    Homogeneous transformed;   // its image
    bool move_pending = false; // the device's pen is not there
    int line_code = 1;         // last sent to the device
    bool clipping = false;

    Lettering text;

    // Stored pictures
    struct BufferSize {
        int size;
        int extension;
    };
    bool retain = false;                  // the next pictures keep their identifiers
    std::vector<BufferSize> buffer_sizes; // as asked for, by buffer number
    int buffer = 0;                       // the current one, 0 for none

    // Input
    int names = 0;        // open pick names
    int input_window = 0; // of the last input that was read
    bool (*ends_request)(std::span<const int> names) = nullptr;
    std::vector<Point> hit_polygon; // around the place that the user points at
};

Kernel& kernel();

/// The device that drawing goes to. There must be one: an open picture and the entry check see to that.
Device& device();
/// The slot of an open device by its type, -1 for none.
int find_open(int type);
/// Its data, preset and completed as DATDEV gives them.
void device_data(std::span<int> integers, std::span<float> reals);
inline Slot& slot() {
    return kernel().slots[static_cast<std::size_t>(kernel().current)];
}

} // namespace quav
