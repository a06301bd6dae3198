#pragma once
#include "graphics/kernel/device.h"
#include "graphics/kernel/picking.h"

#include <cstdint>
#include <list>
#include <map>
#include <memory>

// Stands before a device that shows windows: keeps every picture as the list of what was drawn, in NDC, and draws the
// windows again from these lists. So nothing is ever erased by painting over it. Without a device it only keeps.

namespace quav {

struct StoredPicture {
    /// What one step does with its values; a long one keeps them in `numbers` or `texts`, and `value` tells where.
    enum class Do : std::uint8_t {
        move,
        draw,
        begin_area,
        end_area,
        marker,
        arc_centre,
        arc,
        line_code,
        colour,
        pen,
        line_width,
        width_factor,
        dash_scale,
        marker_size,
        fill_class,
        hatch,
        pattern,
        begin_pixels,
        end_pixels,
        pixel_row,
        span,
        begin_cells,
        end_cells,
        up_point,
        base_line_end,
        text,
        language,
        font,
        text_fractions,
        justification,
        begin_name,
        end_name,
        sensitive
    };
    struct Step {
        Do what;
        int value = 0;
        float x = 0;
        float y = 0;
    };

    int identifier = 0; // 0: it lives until its window is cleared
    int window = 1;
    int buffer = 0;
    int priority = 0;
    bool visible = true;
    bool sensitive = true; // can be picked
    bool named = false;    // has pick names
    int highlight = 0;     // the colour in which it is shown, 0 for its own
    std::vector<Step> steps{};
    std::vector<std::vector<int>> numbers{};
    std::vector<std::string> texts{};

    std::size_t words() const; // of 4 bytes
};

class PictureStore final : public Device {
public:
    explicit PictureStore(std::unique_ptr<Device> screen);

    // What the kernel says of pictures
    bool retained = false; // the next picture keeps its identifier
    int buffer = 0;        // where it belongs
    StoredPicture* find(int identifier);
    void remove(int identifier);
    void show(int identifier, bool visible);
    void highlight_picture(int identifier, int colour);
    int window() const { return window_; } // the selected one
    /// Draws a window's pictures again, or all (0).
    void redraw(int window);
    std::size_t words_in(int buffer_number) const;
    /// What lies under an aperture; see `PickSearch`.
    std::vector<int> pick(int window, Aperture aperture);
    std::vector<int> pick_on() { return search_.next(); }
    bool can_pick_on() const { return search_.can_go_on(); }

    // Device
    Abilities abilities() const override;
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override;
    void clear(int mode) override;
    void flush() override;
    void finish() override;
    void set_viewport(const Box& viewport) override;
    void set_window(const Box& window) override;
    void begin_picture(int identifier) override;
    void end_picture() override;

    void move(Point p) override { add(Do::move, p); }
    void draw(Point p) override { add(Do::draw, p); }
    void begin_area(int style) override { add(Do::begin_area, style); }
    void end_area() override { add(Do::end_area, 0); }
    void marker(int type) override { add(Do::marker, type); }
    void arc(Point centre, Point end, int direction) override;
    void set_line_code(int code) override { add(Do::line_code, code); }
    void set_colour(int index) override { add(Do::colour, index); }
    void set_pen(int code) override { add(Do::pen, code); }
    void set_line_width(int index) override { add(Do::line_width, index); }
    void set_width_factor(int tenths) override { add(Do::width_factor, tenths); }
    void set_dash_scale(int tenths) override { add(Do::dash_scale, tenths); }
    void set_marker_size(float size) override { add(Do::marker_size, 0, size); }
    void set_colours(int first, std::span<const Rgb> colours) override;
    void set_fill_class(int fill_class, int bank) override { add_numbers(Do::fill_class, {fill_class, bank}); }
    void define_hatch(int style, int angle) override { add_numbers(Do::hatch, {style, angle}); }
    void define_pattern(int style, int width, int height, std::span<const int> cells) override;
    void begin_pixels() override { add(Do::begin_pixels, 0); }
    void end_pixels() override { add(Do::end_pixels, 0); }
    void pixel_row(int column, int row, std::span<const int> colours) override;
    void span(int first, int last, int row) override { add_numbers(Do::span, {first, last, row}); }
    void begin_cells(int column, int row, int columns, int rows, int width, int height) override;
    void end_cells() override { add(Do::end_cells, 0); }
    void set_up_point(Point p) override { add(Do::up_point, p); }
    void set_base_line_end(Point p) override { add(Do::base_line_end, p); }
    void text(std::string_view characters) override;
    void set_language(int language) override { add(Do::language, language); }
    void set_font(int font) override { add(Do::font, font); }
    void set_text_fractions(float width, float height) override { add(Do::text_fractions, 0, width, height); }
    void set_justification(float horizontal, float vertical) override;
    Point text_extent(std::string_view characters, Point base, Point up) override;
    void begin_name(int name) override;
    void end_name() override { add(Do::end_name, 0); }
    void set_sensitive(bool on) override { add(Do::sensitive, on ? 1 : 0); }

    void create_window(int window, int type, int reference, const OpenOptions& options) override;
    void clear_window(int window) override;
    void select_window(int window) override;
    void show_window(int window, bool shown) override;
    void redraw_window(int window) override { redraw(window); }
    void move_window(int window, int x, int y, int unit, int corner) override;
    void resize_window(int window, int width, int height, int unit) override;

    bool has_locator() const override { return screen_ && screen_->has_locator(); }
    int wait(std::span<const int> tools, float time_out) override;
    void read_tool(int tool, std::span<int> integers, std::span<float> reals, int& window) override;
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override;

private:
    using Do = StoredPicture::Do;
    void add(Do what, int value, float x = 0, float y = 0);
    void add(Do what, Point p);
    void add_numbers(Do what, std::vector<int> values);
    void replay(const StoredPicture& picture);
    void forget_window(int window);
    bool refused();
    void compute();

    std::unique_ptr<Device> screen_;
    std::list<StoredPicture> pictures_; // in the order in which they were drawn
    std::map<int, std::list<StoredPicture>::iterator> by_identifier_;
    StoredPicture* open_ = nullptr;
    PickSearch search_; // over when the pictures change
    int window_ = 1;    // selected by the application
    int status_ = 0;    // of a command that the device has refused
    Box viewport_box_{};
    Box window_box_{};
    float ax_ = 1; // from window coordinates to NDC
    float bx_ = 0;
    float ay_ = 1;
    float by_ = 0;
};

} // namespace quav
