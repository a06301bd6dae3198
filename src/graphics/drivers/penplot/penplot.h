#pragma once
#include "graphics/drivers/penplot/penplotfile.h"
#include "graphics/drivers/shared/mapping.h"
#include "graphics/drivers/shared/plotfile.h"
#include "graphics/kernel/device.h"

#include <memory>

// The neutral pen-plot file as an output device. A pen can only move and draw: dashes, markers and characters become
// strokes here.
//
// Open option, integer: 1 the unit of the open file.

namespace quav {

std::unique_ptr<Device> open_penplot(const OpenOptions& options);

class PenPlot final : public MappedDevice {
public:
    explicit PenPlot(const OpenOptions& options);

    Abilities abilities() const override { return {}; }
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override { return status_.answer(file_.failed()); }
    void clear(int mode) override;
    void finish() override;

    void set_viewport(const Box& viewport) override;
    void begin_picture(int identifier) override;
    void end_picture() override {}

    void move(Point to) override;
    void draw(Point to) override;
    void begin_area(int) override {}
    void end_area() override {}
    void marker(int type) override;
    void arc(Point centre, Point end, int direction) override;

    void set_line_code(int code) override { line_code_ = code; }
    void set_colour(int index) override;
    void set_marker_size(float size) override;

    void text(std::string_view characters) override;

    /// Tool 913 sets the scale of the dashes.
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override;

private:
    struct Dashes { // where the pattern stands after the last draw
        int line_code = -1;
        int element = 0;
        float rest = 0;
    };
    void put(const Point& p, int code);
    void put_waiting();
    void draw_dashes(const Point& to);

    PenPlotFile& file_;
    float right_limit_;
    PlotFileStatus status_;

    // What the next move or draw writes first
    bool page_due_ = false;
    bool pen_due_ = true;
    int pen_ = -1;

    Point current_;
    bool move_pending_ = false;
    int line_code_ = 1;
    float dash_scale_ = 1;
    Dashes dashes_;
    float marker_size_ = 0.1F; // half of it
};

} // namespace quav
