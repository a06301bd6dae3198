#pragma once
#include "graphics/kernel/device.h"

#include <cmath>

namespace quav {

/// From window coordinates through the viewport to a device's own units, `scale` of them to the NDC unit.
class DeviceMapping {
public:
    explicit DeviceMapping(float scale) : scale_(scale) { compute(); }
    void set_viewport(const Box& viewport) {
        viewport_ = viewport;
        compute();
    }
    void set_window(const Box& window) {
        window_ = window;
        compute();
    }
    /// The paper's size has changed: its units to the NDC unit, and where the NDC origin lies.
    void set_paper(float scale, float x_origin, float y_origin) {
        scale_ = scale;
        x_origin_ = x_origin;
        y_origin_ = y_origin;
        compute();
    }
    float scale() const { return scale_; }
    Point ndc(const Point& p) const { return {(p.x - x_origin_) / scale_, (p.y - y_origin_) / scale_, 0}; }
    Point operator()(const Point& p) const { return {bounded(ax_ * p.x + bx_), bounded(ay_ * p.y + by_), 0}; }

private:
    /// Whatever a picture holds, the device gets a number that fits into its integers.
    static float bounded(float value) {
        constexpr float far = 1e8F;
        return value > far ? far : value > -far ? value : -far;
    }
    void compute() {
        ax_ = viewport_[0].extent / window_[0].extent * scale_;
        ay_ = viewport_[1].extent / window_[1].extent * scale_;
        bx_ = x_origin_ + viewport_[0].centre * scale_ - window_[0].centre * ax_;
        by_ = y_origin_ + viewport_[1].centre * scale_ - window_[1].centre * ay_;
    }
    float scale_;
    float x_origin_ = 0;
    float y_origin_ = 0;
    Box viewport_{};
    Box window_{};
    float ax_ = 0;
    float ay_ = 0;
    float bx_ = 0;
    float by_ = 0;
};

/// A device with units of its own, in which it is given points and the place of a text.
class MappedDevice : public Device {
public:
    void set_viewport(const Box& viewport) override { map_.set_viewport(viewport); }
    void set_window(const Box& window) override { map_.set_window(window); }
    void set_up_point(Point tip) override { up_point_ = map_(tip); }
    void set_base_line_end(Point end) override { base_line_end_ = map_(end); }
    void set_language(int language) override { language_ = language; }
    void set_font(int font) override { font_ = font; }
    void set_text_fractions(float width, float height) override {
        width_fraction_ = width;
        height_fraction_ = height;
    }

protected:
    explicit MappedDevice(float scale = 1) : map_(scale) {}

    /// The box of a text: from its start along its base line, and up.
    struct TextBox {
        Point base;
        Point up;
        float length; // of the base line
        float area;
        float height() const { return area / length; }
        float slant() const { return (base.x * up.x + base.y * up.y) / area; }
    };
    TextBox text_box(const Point& start) const {
        const Point base = {base_line_end_.x - start.x, base_line_end_.y - start.y, 0};
        const Point up = {up_point_.x - start.x, up_point_.y - start.y, 0};
        return {base, up, std::hypot(base.x, base.y), base.x * up.y - base.y * up.x};
    }

    DeviceMapping map_;
    Point up_point_;
    Point base_line_end_; // where a text begins, the driver knows
    int language_ = 2;
    int font_ = 0;
    float width_fraction_ = 0.7F; // parts of its cell that a character takes
    float height_fraction_ = 0.5F;
};

} // namespace quav
