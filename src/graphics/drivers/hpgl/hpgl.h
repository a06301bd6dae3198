#pragma once
#include "graphics/drivers/shared/mapping.h"
#include "graphics/drivers/shared/plotfile.h"
#include "graphics/kernel/device.h"
#include "services/system/lowfiles.h"

#include <array>
#include <memory>
#include <string_view>

// HP-GL pen plotters, on a line or by a file. Instructions of two letters follow each other; coordinates are 0.025 mm.
// What begins with ESC is for the plotter's line: on and off, how it holds up a sender, its status.
//
//     ESC .( ESC .I30;;17: ...    on, and how it holds up
//     DF DT BEL VS;               its defaults
//     PG1; SP1 LT PU PA22,22 PD PR7555,0,0,7555 ...
//     SP PG; ESC .)               pen and sheet away, off
//
// A plotter on a line is asked for its status and its sheet's size, and waits for its sheets and pens are made at the
// plotter. Who does not answer is asked no more. On the terminal's line answers are typed or come from the plotter, and
// Ctrl-C ends the wait for them; commands from a pipe or a file are no answers, so that nothing is asked.
//
// Open options, integers: 1 the descriptor, 1 for the terminal's line; 3 set asks and waits for nothing; with it 4 is
// the paper (or for the 7440 that it draws arcs) and 5 the model of the 7580 family; 6 set gives dashes a fixed length.

namespace quav {

/// A plotter by its type of device, 4, 9, 18, 80 or 83.
template <int type>
std::unique_ptr<Device> open_hpgl(const OpenOptions& options);
/// A file asks the plotter nothing.
PictureSetup hpgl_file_pictures(const PictureWishes&);

class Hpgl final : public MappedDevice {
public:
    Hpgl(int type, const OpenOptions& options);

    Abilities abilities() const override { return {}; }
    void prepare_data() override;
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override { return file_.status(); }
    void clear(int mode) override;
    void flush() override { end_burst(); }
    void finish() override;

    void begin_picture(int identifier) override;
    void end_picture() override;

    void move(Point to) override;
    void draw(Point to) override;
    void begin_area(int) override {}
    void end_area() override {}
    void marker(int type) override;
    void arc(Point centre, Point end, int direction) override;

    void set_line_code(int code) override { line_code_ = code; }
    void set_colour(int index) override;
    void set_dash_scale(int tenths) override;
    void set_marker_size(float size) override;

    void set_up_point(Point tip) override;
    void set_base_line_end(Point end) override;
    void text(std::string_view characters) override;
    void set_text_fractions(float width, float height) override;

    /// Tool 201 is a point that is pointed at on the sheet.
    int wait(std::span<const int> tools, float time_out) override;
    /// Tool 201 gives it and whether the pen was down; 921 a line that the plotter sends.
    void read_tool(int tool, std::span<int> integers, std::span<float> reals, int& window) override;
    /// Tool 912 sets the pen's speed and force, 920 sends characters.
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override;

    /// How the driver gives a plotter time, in milliseconds.
    static inline void (*pass_time)(int) = SLEEPM;

private:
    struct Place {
        int x = 0;
        int y = 0;
    };
    struct Limits { // of the sheet, in plotter units
        int x1 = 0, y1 = 0, x2 = 0, y2 = 0;
        bool operator==(const Limits&) const = default;
    };
    enum class Coordinates { absolute, relative, continuing }; // of the next point
    enum class Pending { nothing, after_text, move };
    bool on_terminal() const { return descriptor_ == 1; }
    static Place truncated(const Point& p) { return {static_cast<int>(p.x), static_cast<int>(p.y)}; }

    // hpgl.cpp
    void choose_paper(const OpenOptions& options);
    void greet();
    void put(std::string_view text) { file_.put(text); }
    void put(int value) { file_.put(std::to_string(value)); }
    void put(float value);
    void switch_plotter(bool on);
    void end_burst();
    void prepare_output();

    // dialogue.cpp
    std::string read_line();
    int read_reply();
    int ask(std::string_view question);
    void pause(int milliseconds) const;
    void digitise();
    Limits paper_limits() const;
    void take_limits();
    void set_up();
    void next_page();
    void select_pen();
    void exchange_pen();

    // drawing.cpp
    bool draws_arcs() const { return model_ >= 7475 || extended_; }
    void go_to(Place to, bool draw);
    void interrupt_steps();
    void write_line_type();

    // text.cpp
    void write_symbol(int type);
    void write_size(float width, float height);
    void write_lettering(const TextBox& box, float count);
    std::string own_characters(std::string_view characters) const;

    int type_;
    int model_;
    int pens_;
    int descriptor_;
    PlotFile file_;
    bool alone_;                // nobody answers
    bool extended_ = false;     // a 7440 that draws arcs
    bool feeds_itself_ = false; // a 7580 or larger that changes its sheets
    bool fitted_dashes_;
    int paper_ = 4;
    bool on_ = false;

    Limits limits_;
    std::array<float, 6> sheet_ = {1.424F, 1, 10000, 0.19125F, 0.0001307F, 0.6F}; // the reals of `data`
    float pattern_length_;

    // What must happen before the next output
    bool setup_due_;
    bool page_due_;
    bool pen_due_ = false;

    int picture_ = 0;
    Point current_;
    Place last_;
    Coordinates coordinates_ = Coordinates::absolute;
    Pending pending_ = Pending::nothing;
    bool pen_down_ = false;
    int wanted_pen_ = 1;
    int pen_ = -1;
    static inline bool by_hand_ = false; // the 7470 holds a pen of the user's

    int line_code_ = 1;
    int written_line_code_ = -1;
    float dash_scale_ = 1;
    float written_dash_scale_ = 1;

    float marker_size_ = 80;
    struct Lettering { // as the plotter has it
        int characters = -1;
        bool symbols = false;
        float width = 0;
        float height = 0;
        float run = -1;
        float rise = -1;
        float space = 0;
        float line_space = 0;
        float slant = 0;
    };
    Lettering lettering_;

    Place digitised_;
    int digitised_pen_ = 0;
};

} // namespace quav
