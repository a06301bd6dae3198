#pragma once
#include "graphics/drivers/shared/mapping.h"
#include "graphics/drivers/shared/plotfile.h"
#include "graphics/kernel/device.h"

#include <array>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <vector>

// SVG 1.1 documents, one a page. The paper's shorter side is 8191 units; y runs downwards:
//
//     <?xml ...  <svg width="150mm" height="150mm" ...  <title>...  <rect ... the background
//     <g id="1" stroke-width="10.9">                  a picture
//     <path fill="none" stroke="#000000" d="M0 8191h500v-300m-900 0h300" />    lines of one kind
//     </g>
//     </svg>
//
// Open options, integers: 1 a file's descriptor; 2 the colour behind the picture, negative for none; 5 the size of a
// hatch in tenths of a millimetre; 6 and 7 the paper's width and height in mm. Texts: 1 the file's name without ".svg";
// its last character counts the pages on, each in a file of its own; 2 the title. Without a name the documents follow
// each other on the descriptor.

namespace quav {

std::unique_ptr<Device> open_svg(const OpenOptions& options);
/// Each picture in a file of its own, from "NAME1.svg" on.
PictureSetup svg_pictures(const PictureWishes& wishes);

class Svg final : public MappedDevice {
public:
    explicit Svg(const OpenOptions& options);

    Abilities abilities() const override {
        return {Abilities::takes_once, 0, Abilities::colour_table | Abilities::fills};
    }
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override;
    void clear(int) override { page_due_ = true; }
    void flush() override;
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
    void set_line_width(int index) override;
    void set_width_factor(int tenths) override;
    void set_dash_scale(int tenths) override;
    void set_marker_size(float size) override;
    void set_colours(int first, std::span<const Rgb> colours) override;
    void set_fill_class(int, int bank) override { fill_bank_ = bank; }

    void text(std::string_view characters) override;
    void set_font(int font) override;
    void set_justification(float horizontal, float) override { justification_ = horizontal; }
    Point text_extent(std::string_view characters, Point base, Point up) override;

    /// Tool 931 sets the line cap, 932 the line join and the miter limit.
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override;

private:
    struct Place {
        int x = 0;
        int y = 0;
        bool operator==(const Place&) const = default;
    };
    enum class Path {
        none,
        open,        // the next points continue its line
        new_line,    // they begin another one in it
        area,        // opened; its corners are still to come
        area_corners // some are written
    };
    enum class Pending { nothing, after_text, move };

    // svg.cpp
    void put(std::string_view text);
    void put(int value) { put(std::to_string(value)); }
    void put(float value, int decimals);
    void put_pair(int x, int y);
    void put_list(std::initializer_list<int> values);
    /// A colour in quotes.
    std::string colour_text(int index) const;
    void break_line(int column = 60);
    static Place rounded(const Point& p) { return {static_cast<int>(p.x + 0.5F), static_cast<int>(p.y + 0.5F)}; }
    int upside(int y) const { return height_ - y; }
    void open_file();
    void close_file();
    void start_page();
    void end_page();
    /// Completes the element that is open, so that attributes may change or others follow.
    void close_element();

    // paths.cpp
    void write_path(bool close);
    void open_path(int dot);
    void write_segments(int dot);
    int dot_length() const;
    bool element_is_full() const;
    void end_arc_or_text();

    // areas.cpp
    std::string gradient(int style);
    std::string hatch(int style);

    // text.cpp
    void open_text(const TextBox& box, float advance);

    std::array<int, 2> paper_; // in mm
    float millimetre_;
    int width_;
    int height_;
    float hatch_size_;
    int background_;
    std::string name_;
    std::string title_;
    PlotFile file_;
    int descriptor_ = 0; // of a file of the driver's own, 0 for none
    int uncounted_ = 0;  // what the line breaks count besides the characters of the line
    bool lost_ = false;
    PlotFileStatus status_;
    std::array<Rgb, 256> colours_{};
    bool page_due_ = true;
    bool page_open_ = false;

    Point pen_point_;
    Pending pending_ = Pending::nothing;

    std::vector<Place> points_; // not written yet
    Path path_ = Path::none;
    int points_in_path_ = 0;
    Place last_written_;
    bool arc_open_ = false;  // the path ends with an arc
    bool text_open_ = false; // a text that the next one may continue

    struct Attributes {
        int colour = 1;
        int line_type = 1;
        float dash_scale = 1;
        float width = 0;
    };
    Attributes wanted_;
    Attributes written_;
    int line_cap_ = 0;
    int line_join_ = 0;
    float miter_limit_ = 4;
    float marker_size_ = 0;

    int fill_ = 0; // of the open area, 0 for none
    int fill_bank_ = 0;
    std::map<std::string, std::string> defined_; // the names of this document's gradients and hatches

    struct Lettering { // of the last text
        float angle = 0;
        float slant = 0;
        float scale = 1;
        int font = 0;
        float size = 0;
        float width_fraction = 0;
    };
    Lettering lettering_;
    float justification_ = 0;
};

} // namespace quav
