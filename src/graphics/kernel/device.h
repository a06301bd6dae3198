#pragma once
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The interface between the graphics kernel and an output format or a screen. The kernel transforms and clips,
// draws itself what a device cannot do, and hands everything else to the current device, call by call.

namespace quav {

struct Point { // window coordinates, already clipped
    float x = 0;
    float y = 0;
    float z = 0;
    bool operator==(const Point&) const = default;
};
struct Axis {
    float extent = 1;
    float centre = 0.5F;
};
using Box = std::array<Axis, 3>; // x, y, z
struct Rgb {                     // 0 to 255 each
    int red = 0;
    int green = 0;
    int blue = 0;
};

/// What an application wants of a device before it opens it (NITOPT, DEVOPT); `variant` is the hundreds of its code.
struct OpenOptions {
    int variant = 0;
    std::array<int, 20> integers{};
    std::array<float, 20> reals{};
    std::array<std::string, 10> texts;
};

/// A device's answer to its opening.
struct Abilities {
    int kind = takes_once;
    int features = 0;
    int capabilities = colour_table;

    // kinds
    static constexpr int takes_once = 0;
    static constexpr int only_keeps = 1; // the picture store alone
    static constexpr int redraws = 4;    // shows or prints stored pictures, again when it must
    // features
    static constexpr int highlights = 128;
    static constexpr int measures_text = 256;
    // capabilities
    static constexpr int colour_table = 1;
    static constexpr int pixels = 2; // fills with patterns get there row by row
    static constexpr int spans = 4;
    static constexpr int patterns = 8;
    static constexpr int hatches = 16;
    static constexpr int fills = 32;
    /// Patterns of the device's own, up to a fill style.
    static constexpr int patterns_to(int style) { return patterns | (style - 2) << 7; }
    /// The highest fill style that the device draws with its own patterns or as spans, and the highest it hatches.
    constexpr int highest_pattern() const { return highest_style(capabilities >> 7); }
    constexpr int highest_hatch() const { return highest_style(capabilities >> 11); }

private:
    static constexpr int highest_style(int field) {
        field &= 15;
        return field == 0 || field == 15 ? 127 : field + 2;
    }
};

/// An output device. The kernel calls it only while it is the current device. What a device cannot do it leaves to
/// the empty default.
class Device {
public:
    virtual ~Device() = default;

    // The device as a whole
    virtual Abilities abilities() const = 0; // by these the kernel chooses what it draws itself
    /// Their data are asked next: a plotter takes its next sheet, which may have another size.
    virtual void prepare_data() {}
    /// Device data as DATDEV gives them; preset to 0 and 1, and what the device does not know it leaves.
    virtual void data(std::span<int> integers, std::span<float> reals) const = 0;
    /// The pending error code, number * 10 + severity, which is then cleared; asked after the opening too.
    virtual int status() { return 0; }
    virtual void clear(int mode) = 0; // CLRDEV: a new page; mode 0 to 254
    virtual void flush() {}
    virtual void finish() = 0; // completes the file, also at a fatal stop; nothing follows

    // Pictures
    virtual void set_viewport(const Box&) = 0; // before a picture
    virtual void set_window(const Box&) = 0;   // before a picture, and by WINDW inside one
    virtual void begin_picture(int identifier) = 0;
    virtual void end_picture() = 0;

    // Lines and areas
    virtual void move(Point) = 0;
    virtual void draw(Point) = 0;
    virtual void begin_area(int style) = 0; // 1 filled, 2 outline, from 3 the device's hatches and patterns
    virtual void end_area() = 0;
    virtual void marker(int type) = 0; // at the last point
    /// From the last point to `end`, clockwise when `direction` is not 0; a whole circle when both are the same.
    virtual void arc(Point /*centre*/, Point /*end*/, int /*direction*/) {}

    // Attributes
    virtual void set_line_code(int code) = 0;
    virtual void set_colour(int index) = 0;
    virtual void set_pen(int /*code*/) {}         // instead of a colour, on devices without a colour table
    virtual void set_line_width(int /*index*/) {} // 0 to 255
    virtual void set_width_factor(int /*tenths*/) {}
    virtual void set_dash_scale(int /*tenths*/) {}
    virtual void set_marker_size(float /*size*/) {} // in NDC; 0 gives the device's usual size
    virtual void set_colours(int /*first index*/, std::span<const Rgb>) {}
    /// Announces an area of a style from 3 on: 1 hatched, 2 filled with a pattern.
    virtual void set_fill_class(int /*fill_class*/, int /*bank*/) {}
    virtual void define_hatch(int /*style*/, int /*angle*/) {} // in hundredths of a radian
    virtual void define_pattern(int /*style*/, int /*width*/, int /*height*/, std::span<const int> /*cells*/) {}

    // Pixels, counted from the lower left corner in the pixel size that the device data give
    virtual void begin_pixels() {}
    virtual void end_pixels() {}
    virtual void pixel_row(int /*column*/, int /*row*/, std::span<const int> /*colours*/) {}
    virtual void span(int /*first column*/, int /*last column*/, int /*row*/) {}
    /// Rows of cells follow as pixel rows from the top; `cell` sizes are in pixels.
    virtual void begin_cells(int /*column*/, int /*row*/, int /*columns*/, int /*rows*/, int /*cell width*/,
                             int /*cell height*/) {}
    virtual void end_cells() {}

    // Text that the device draws itself, between the last point and the end of its base line
    virtual void set_up_point(Point) {} // the tip of the text's up vector, sent before its base line
    virtual void set_base_line_end(Point) {}
    virtual void text(std::string_view /*characters, ISO-Latin-1*/) {}
    virtual void set_language(int) {}
    virtual void set_font(int) {}
    virtual void set_text_fractions(float /*width*/, float /*height*/) {} // parts of the character cell that are drawn
    virtual void set_justification(float /*horizontal*/, float /*vertical*/) {}
    /// The vector from a text's start to its end; all three are in NDC.
    virtual Point text_extent(std::string_view /*characters*/, Point base, Point /*up*/) { return base; }

    // Windows and stored pictures, for devices that have them
    /// What the device calls when it needs the pictures of a window again.
    virtual void set_redraw(std::function<void(int /*window*/)>) {}
    virtual void create_window(int /*window*/, int /*type*/, int /*reference*/, const OpenOptions&) {}
    virtual void clear_window(int /*window*/) {}
    virtual void select_window(int /*window*/) {}
    virtual void show_window(int /*window*/, bool) {}
    virtual void redraw_window(int /*window*/) {}
    virtual void move_window(int /*window*/, int /*x*/, int /*y*/, int /*unit*/, int /*corner*/) {}
    virtual void resize_window(int /*window*/, int /*width*/, int /*height*/, int /*unit*/) {}
    virtual void begin_name(int) {} // pick names
    virtual void end_name() {}
    virtual void set_sensitive(bool) {} // whether what follows can be picked
    virtual void clear_for_redraw(int /*window, 0 for all*/) {}
    virtual void highlight(bool, int /*colour*/) {} // everything between on and off has this colour

    // Input
    /// Whether the user can point at the device's pictures.
    virtual bool has_locator() const { return false; }
    /// Waits for one of the tools: its position from 1, 0 when there is nothing to wait for, -1 when the wait ended
    /// without input: after the time-out, or because the user broke it off.
    virtual int wait(std::span<const int> /*tools*/, float /*time_out*/) { return 0; }
    /// Gets a tool's input; `window` is the device window in which it happened.
    virtual void read_tool(int /*tool*/, std::span<int>, std::span<float>, int& /*window*/) {}
    /// Sets a tool, or what only this device has, such as line caps. The integer -2 alone asks for a sample: the next
    /// read gives the present state instead of the last input.
    virtual void write_tool(int /*tool*/, std::span<const int>, std::span<const float>) {}
};

/// What the user has chosen that a device must know before it opens.
struct PictureWishes {
    bool upright = false;         // the paper
    std::array<int, 4> borders{}; // of a window on the screen: left, right, bottom, top
    std::string plot_file;        // as the device's row would have it called
};

/// How the program's pictures go to a device: what it is told before it opens, and where it shows them.
struct PictureSetup {
    OpenOptions options{}; // without integer 1, the file that the program has opened for it
    /// In NDC: x min, x max, y min, y max. None: where displays, or all plots on this size of paper, have it.
    std::optional<std::array<float, 4>> place{};
    bool black_lines = false; // when the user wants no colours
    std::string file{};       // the first that the device opens itself
};

/// What a device is for, and where users find it when it has a name. By its number a hard copy can be the display, too.
enum class DeviceList { none, displays, hard_copies };

/// An output format or a screen: all that the program knows of it outside its driver.
struct Driver {
    int code = 0; // its type and 100 times the variant
    /// Never returns null: the new device's status tells whether it can be used. Without it the program does not have
    /// the device yet, and users are not offered it.
    std::unique_ptr<Device> (*open)(const OpenOptions&) = nullptr;
    DeviceList list = DeviceList::none;
    std::string_view name = {};
    std::string_view suffix = {}; // of its files; none: it needs no file
    std::string_view form = {};   // of files written by records (UNFORMATTED) or lines (FORMATTED), not by a descriptor
    PictureSetup (*setup)(const PictureWishes&) = [](const PictureWishes&) { return PictureSetup{}; };
    int type() const { return code % 100; }
};
/// All devices of the program, filled at start-up, in the order in which users are offered them. The null device,
/// type 1, is always there.
std::vector<Driver>& drivers();

} // namespace quav
