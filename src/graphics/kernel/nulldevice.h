/*
 * Answers the drawing calls of Device with empty bodies, so that a derived device, such as the
 * Finger in picking.cpp, overrides just the calls it needs.
 */
#pragma once
#include "graphics/kernel/device.h"

namespace quav {

/// Takes everything and shows nothing.
class NullDevice : public Device {
public:
    Abilities abilities() const override { return {}; }
    // Writes nothing, so the caller's arrays keep what they held.
    void data(std::span<int>, std::span<float>) const override {}
    void clear(int) override {}
    void finish() override {}
    void set_viewport(const Box&) override {}
    void set_window(const Box&) override {}
    void begin_picture(int) override {}
    void end_picture() override {}
    void move(Point) override {}
    void draw(Point) override {}
    void begin_area(int) override {}
    void end_area() override {}
    void marker(int) override {}
    void set_line_code(int) override {}
    void set_colour(int) override {}
};

} // namespace quav
