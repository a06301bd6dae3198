#pragma once
#include "graphics/kernel/device.h"
#include "graphics/kernel/picking.h"

#include <deque>
#include <list>
#include <map>
#include <memory>

// Stands before a device that shows windows: keeps every picture as the list of calls that drew it, and draws the
// windows again from these lists. So nothing is ever erased by painting over it.

namespace quav {

struct StoredPicture {
    int identifier = 0; // 0: it lives until its window is cleared
    int window = 1;
    int buffer = 0;
    int priority = 0;
    bool visible = true;
    bool sensitive = true;                            // can be picked
    int highlight = 0;                                // the colour in which it is shown, 0 for its own
    std::deque<std::function<void(Device&)>> calls{}; // with points in NDC

    void draw_on(Device& device) const {
        for (const auto& call : calls) call(device);
    }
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
    std::size_t words_in(int buffer_number) const; // of 4 bytes

    /// Looks what was drawn within pick names under an aperture, in the pictures of a window or in all (-1). The first
    /// hit is the one in front; empty when there is none.
    Hit pick(int window, const Aperture& aperture);
    /// The next one; none when the last answer was empty, or the pictures have changed since.
    std::optional<Hit> next_hit();

    // Device
    Abilities abilities() const override { return screen_->abilities(); }
    void data(std::span<int> integers, std::span<float> reals) const override { screen_->data(integers, reals); }
    int status() override;
    void clear(int mode) override;
    void flush() override { screen_->flush(); }
    void finish() override { screen_->finish(); }
    void set_viewport(const Box& viewport) override { viewport_box_ = viewport; }
    void set_window(const Box& window) override { window_box_ = window; }
    void begin_picture(int identifier) override;
    void end_picture() override;

    void move(Point p) override { keep<&Device::move>(ndc(p)); }
    void draw(Point p) override { keep<&Device::draw>(ndc(p)); }
    void begin_area(int style) override { keep<&Device::begin_area>(style); }
    void end_area() override { keep<&Device::end_area>(); }
    void marker(int type) override { keep<&Device::marker>(type); }
    void arc(Point centre, Point end, int direction) override { keep<&Device::arc>(ndc(centre), ndc(end), direction); }
    void set_line_code(int code) override { keep<&Device::set_line_code>(code); }
    void set_colour(int index) override { keep<&Device::set_colour>(index); }
    void set_pen(int code) override { keep<&Device::set_pen>(code); }
    void set_line_width(int index) override { keep<&Device::set_line_width>(index); }
    void set_width_factor(int tenths) override { keep<&Device::set_width_factor>(tenths); }
    void set_dash_scale(int tenths) override { keep<&Device::set_dash_scale>(tenths); }
    void set_marker_size(float size) override { keep<&Device::set_marker_size>(size); }
    void set_colours(int first, std::span<const Rgb> colours) override { screen_->set_colours(first, colours); }
    void set_fill_class(int fill_class, int bank) override { keep<&Device::set_fill_class>(fill_class, bank); }
    void define_hatch(int style, int angle) override { keep<&Device::define_hatch>(style, angle); }
    void define_pattern(int style, int width, int height, std::span<const int> cells) override {
        keep<&Device::define_pattern>(style, width, height, std::vector(cells.begin(), cells.end()));
    }
    void begin_pixels() override { keep<&Device::begin_pixels>(); }
    void end_pixels() override { keep<&Device::end_pixels>(); }
    void pixel_row(int column, int row, std::span<const int> colours) override {
        keep<&Device::pixel_row>(column, row, std::vector(colours.begin(), colours.end()));
    }
    void span(int first, int last, int row) override { keep<&Device::span>(first, last, row); }
    void begin_cells(int column, int row, int columns, int rows, int width, int height) override {
        keep<&Device::begin_cells>(column, row, columns, rows, width, height);
    }
    void end_cells() override { keep<&Device::end_cells>(); }
    void set_up_point(Point p) override { keep<&Device::set_up_point>(ndc(p)); }
    void set_base_line_end(Point p) override { keep<&Device::set_base_line_end>(ndc(p)); }
    void text(std::string_view characters) override { keep<&Device::text>(std::string(characters)); }
    void set_language(int language) override { keep<&Device::set_language>(language); }
    void set_font(int font) override { keep<&Device::set_font>(font); }
    void set_text_fractions(float width, float height) override { keep<&Device::set_text_fractions>(width, height); }
    void set_justification(float horizontal, float vertical) override {
        keep<&Device::set_justification>(horizontal, vertical);
    }
    Point text_extent(std::string_view characters, Point base, Point up) override {
        return screen_->text_extent(characters, base, up);
    }
    void begin_name(int name) override { keep<&Device::begin_name>(name); }
    void end_name() override { keep<&Device::end_name>(); }
    void set_sensitive(bool on) override { keep<&Device::set_sensitive>(on); }

    void create_window(int window, int type, int reference, const OpenOptions& options) override;
    void clear_window(int window) override;
    void select_window(int window) override;
    void show_window(int window, bool shown) override { screen_->show_window(window, shown); }
    void redraw_window(int window) override { redraw(window); }
    void move_window(int window, int x, int y, int unit, int corner) override {
        screen_->move_window(window, x, y, unit, corner);
    }
    void resize_window(int window, int width, int height, int unit) override {
        screen_->resize_window(window, width, height, unit);
    }

    bool has_locator() const override { return screen_->has_locator(); }
    int wait(std::span<const int> tools, float time_out) override { return screen_->wait(tools, time_out); }
    void read_tool(int tool, std::span<int> integers, std::span<float> reals, int& window) override {
        screen_->read_tool(tool, integers, reals, window);
    }
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override {
        screen_->write_tool(tool, integers, reals);
    }

private:
    /// Keeps a call of the open picture.
    template <auto call, typename... Values>
    void keep(Values... values) {
        if (open_ != nullptr) open_->calls.push_back([=](Device& device) { (device.*call)(values...); });
    }
    Point ndc(Point p) const;
    void draw(const StoredPicture& picture);
    void forget_window(int window);
    bool refused();

    std::unique_ptr<Device> screen_;
    std::list<StoredPicture> pictures_; // in the order in which they were drawn
    std::map<int, std::list<StoredPicture>::iterator> by_identifier_;
    StoredPicture* open_ = nullptr;
    std::deque<Hit> hits_; // not yet given; the last one is empty
    int window_ = 1;       // selected by the application
    int status_ = 0;       // of a command that the device has refused
    Box viewport_box_{};
    Box window_box_{};
};

} // namespace quav
