#pragma once
#include "graphics/kernel/device.h"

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

} // namespace quav
