#pragma once
#include "graphics/drivers/shared/canvas.h"
#include "graphics/drivers/shared/mapping.h"
#include "graphics/kernel/device.h"
#include "platform/image.h"

#include <array>
#include <vector>

namespace quav {

/// A device that draws its pictures into memory: what the screen and the printer have in common. One NDC unit is the
/// smaller side of the picture.
class PaintingDevice : public MappedDevice {
public:
    void begin_picture(int identifier) override;
    void end_picture() override {}

    void move(Point to) override;
    void draw(Point to) override;
    void begin_area(int style) override;
    void end_area() override;
    void marker(int type) override;
    void arc(Point centre, Point end, int direction) override;

    void set_line_code(int code) override;
    void set_colour(int index) override;
    void set_line_width(int index) override;
    void set_width_factor(int tenths) override;
    void set_marker_size(float size) override { marker_size_ = size; }
    void set_colours(int first, std::span<const Rgb> colours) override;
    void pixel_row(int column, int row, std::span<const int> colours) override;

    void text(std::string_view characters) override;

    void highlight(bool on, int colour) override { forced_colour_ = on ? colour : -1; }

protected:
    /// @param line_unit  the width of the thinnest line in pixels
    explicit PaintingDevice(float line_unit) : line_unit_(line_unit) {}
    /// What is drawn from now on goes here; nullptr: nowhere.
    void paint_on(Image* image, float pixels_in_mm);
    Pixel colour(int index) const;
    float side() const { return map_.scale(); } // of the NDC unit square, in pixels

    std::array<Pixel, 256> colours_{};

private:
    Pixel pen_colour() const { return colour(forced_colour_ >= 0 ? forced_colour_ : colour_); }
    void line(Point from, Point to);
    void dashes(Point from, Point to, std::span<const float> pattern);

    Image* image_ = nullptr;
    float line_unit_;
    float pixels_in_mm_ = 1;

    Point pen_;
    std::vector<Point> area_;
    int area_style_ = 0; // of the open area, 0 for none
    int colour_ = 1;
    int forced_colour_ = -1;
    int line_style_ = 1;
    int line_width_ = 1;   // in units
    float dash_along_ = 0; // how far the pattern has gone on this line
    float marker_size_ = 0;
};

} // namespace quav
