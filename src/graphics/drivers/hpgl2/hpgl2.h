#pragma once
#include "graphics/drivers/shared/mapping.h"
#include "graphics/drivers/shared/plotfile.h"
#include "graphics/kernel/device.h"

#include <array>
#include <memory>
#include <string_view>

// HP-GL/2, as a job for a PCL printer or as it is. Instructions of two letters follow each other without a blank;
// coordinates are 0.025 mm. Lines are lists of steps, PE, in the digits of `put_step`:
//
//     ESC E ESC &l26a1o1h0E ...      the printer's page, then into HP-GL/2
//     IN NP256 TR0AC; DT BEL PC...   pens and colours
//     SP1 LT PW.2 PA100,200 PE7...;  pen, line type and width, where the line begins, its steps
//     ESC %0A FF ESC %0B             the next page
//
// Open options, integers: 1 the file's descriptor; 2 set feeds the paper by hand; 3 set leaves the PCL job out; 4 the
// paper (10, 1, 2, 3, else A4); 5 the colours (0 greys, 1 colours, 2 eight pens, 3 colours that look like greys to the
// application); 6 and 7 another paper width and height in mm; 8 above 0 turns the picture.

namespace quav {

std::unique_ptr<Device> open_hpgl2(const OpenOptions& options);

class Hpgl2 final : public MappedDevice {
public:
    explicit Hpgl2(const OpenOptions& options);

    Abilities abilities() const override;
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override { return file_.status(); }
    void clear(int mode) override;
    void flush() override { file_.flush(); }
    void finish() override;

    void begin_picture(int identifier) override;
    void end_picture() override;

    void move(Point to) override;
    void draw(Point to) override;
    void begin_area(int style) override;
    void end_area() override;
    void marker(int type) override;
    void arc(Point centre, Point end, int direction) override;

    void set_line_code(int code) override;
    void set_colour(int index) override;
    void set_width_factor(int tenths) override;
    void set_dash_scale(int tenths) override;
    void set_marker_size(float size) override;
    void set_colours(int first, std::span<const Rgb> colours) override;
    void define_pattern(int style, int width, int height, std::span<const int> cells) override;

    void text(std::string_view characters) override;
    void set_font(int font) override;

    /// Tool 920 sends characters to the printer.
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override;

private:
    enum class Colours { greys, colours, eight_pens, colours_as_greys };
    struct Paper { // in plotter units
        int width;
        int height;
    };
    struct Place {
        int x = 0;
        int y = 0;
        bool operator==(const Place&) const = default;
    };
    enum class Pending { nothing, after_text, move };
    enum class Fill { none = 0, solid = 1, shading = 10, pattern = 11 };

    static Paper paper_of(const OpenOptions& options, Colours colours);
    static Place truncated(const Point& p) { return {static_cast<int>(p.x), static_cast<int>(p.y)}; }
    bool has_colours() const { return colours_ == Colours::colours || colours_ == Colours::colours_as_greys; }

    // hpgl2.cpp
    void put(std::string_view text) { file_.put(text); }
    void put(int value) { file_.put(std::to_string(value)); }
    void put(float value);
    void put_step(int distance);
    void begin_job(bool by_hand);
    void end_page(bool last);

    // drawing.cpp
    void go_to(Place to, bool draw);
    void end_steps();
    void write_attributes();
    void write_line_type();

    // text.cpp
    void write_font();
    void write_lettering(const TextBox& box, float count);

    Colours colours_;
    Paper paper_;
    bool turned_;
    bool framed_; // as a PCL job
    PlotFile file_;
    int highest_pen_;
    std::array<int, 256> greys_{}; // by colour index, in percent of black

    Point current_;
    Place last_; // where the steps written so far have led
    Pending pending_ = Pending::nothing;
    bool absolute_ = false; // the pen may be anywhere: the next point is written as it is
    bool in_steps_ = false;
    bool pen_down_ = false;

    // Attributes, as the file has them and as they are wanted
    struct Attributes {
        int pen = 1;
        int line_code = 1;
        float dash_scale = 1;
        float width = 0.2F; // in mm
    };
    static constexpr Attributes unknown = {-1, -1, -1, -1};
    Attributes wanted_;
    Attributes written_ = unknown;
    float marker_size_ = 0;

    Fill fill_ = Fill::none;
    int fill_colour_ = 1;
    int written_fill_ = -1;
    int line_pen_ = -1; // to be taken again after an area, -1 for none

    struct Font {
        int symbols = -1;
        int typeface = -1;
        int weight = -1;
        int posture = -1;
        bool operator==(const Font&) const = default;
    };
    Font written_font_;
    struct Lettering {
        float width = 0;
        float height = 0;
        float run = -1;
        float rise = -1;
        float spacing = 0;
        float slant = 0;
    };
    Lettering lettering_; // as the file has it
};

} // namespace quav
