#pragma once
#include "graphics/drivers/shared/mapping.h"
#include "graphics/drivers/shared/plotfile.h"
#include "graphics/drivers/shared/tables.h"
#include "graphics/kernel/device.h"

#include <array>
#include <string>
#include <vector>

// PostScript plot files. A page is a list of calls of the procedures in prolog.h; coordinates are 1/300 inch.
//
//     %!PS-Adobe-2.0 EPSF-1.2      header, prolog
//     %%Page: ? 1                  a page: PgSta ... PgEnd
//     %%Trailer                    bounding box of what was drawn, and number of pages
//
// Open options, integers: 1 the file's descriptor; 2 set to 1 keeps the pages from being shown; 3 set to 1 gives
// colours instead of greys; 4 the paper (0 A4 and 2 A3 landscape, 1 A4 and 3 A3 portrait); 5 dots per inch for
// patterns; 6 and 7 another paper width and height in mm; 8 and 9 the left and bottom margin in mm. Reals 1 to 4: where
// the pictures will be, in NDC: x min, x max, y min, y max.

namespace quav {

std::unique_ptr<Device> open_postscript(const OpenOptions& options);
PictureSetup postscript_pictures(const PictureWishes& wishes);

/// Paper and margins in points (1/72 inch).
struct PostscriptPage {
    explicit PostscriptPage(const OpenOptions& options);
    bool landscape;
    int left_margin;
    int bottom_margin;
    int width;
    int height;
    int side; // of the square that the NDC unit square fills, in output units
};

class Postscript final : public MappedDevice {
public:
    explicit Postscript(const OpenOptions& options);

    Abilities abilities() const override {
        constexpr int pixels_too = Abilities::colour_table | Abilities::pixels | Abilities::fills;
        return {Abilities::takes_once, 0, pixels_too | Abilities::patterns_to(7)};
    }
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override { return file_.status(); }
    void clear(int mode) override;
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
    void define_pattern(int style, int width, int height, std::span<const int> cells) override;

    void pixel_row(int column, int row, std::span<const int> colours) override;
    void begin_cells(int column, int row, int columns, int rows, int cell_width, int cell_height) override;
    void end_cells() override;

    void text(std::string_view characters) override;
    void set_language(int language) override;
    void set_font(int font) override;
    void set_justification(float horizontal, float vertical) override;

    /// Tool 931 sets the line cap, 932 the line join and the miter limit.
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override;

private:
    struct Extent {
        float x_min, x_max, y_min, y_max;
        void widen(const Point& p);
    };
    enum class Pen {
        continuing, // the next draw continues the polyline
        after_text, // the next text continues the last one
        moved       // a new path begins
    };
    enum class Path {
        none,
        fresh,
        continued, // goes on from the end of the path that is written but not stroked
        moved,     // the same after a move
        area,      // a new polygon
        area_rest  // the rest of one
    };
    struct Pattern {
        int width = 0;
        int height = 0;
        std::vector<int> cells;
        bool defined = false; // on this page
    };

    // postscript.cpp: numbers are followed by a blank
    void put(std::string_view text) { file_.put_lines(text); }
    void put(int value);
    void put(float value, int decimals);
    void finish_output();
    Extent nothing() const;
    Rgb colour(int index) const;
    int grey(int index) const; // 0 to 25500

    // pages.cpp
    Extent expected(const OpenOptions& options) const;
    void write_prolog(const OpenOptions& options);
    void start_page();
    void write_trailer();
    std::string bounding_box(const Extent& extent) const;

    // paths.cpp
    void add_to_area(const Point& to);
    void add_to_lines(const Point& to);
    void write_path(bool stroke);
    void widen_short_segment();
    void write_colour();
    void write_dash();
    void write_width();

    // areas.cpp
    void write_area();
    void put_bitmaps(int style);

    // text.cpp
    void define_font();
    void select_font(float width, float height, float slant);
    void put_string(std::string_view characters);

    // images.cpp
    void put_cells(std::span<const int> colours);
    void put_grey_cells(std::span<const int> colours);
    void put_coloured_cells(std::span<const int> colours);
    void put_byte(int value);
    void put_pattern(int style);

    PostscriptPage page_;
    bool coloured_;
    bool shown_;
    float resolution_; // output units to the device pixel
    PlotFile file_;
    std::array<Rgb, 256> colours_{}; // black from 16 on
    int pages_ = 0;
    Extent drawn_{};

    Point pen_point_;
    Pen pen_ = Pen::moved;

    // The path that waits to be written, its points rounded to a tenth
    std::vector<Point> path_;
    Path path_kind_ = Path::none;
    Point path_end_; // of the last one written
    int unstroked_ = 0;
    bool stroke_pending_ = false; // an arc was written

    // Attributes, as the file has them and as they are wanted
    struct Attributes {
        int colour = 1;
        int line_type = 1;
        float dash_scale = 1;
        float width = 1.5F;
    };
    Attributes wanted_;
    Attributes written_;
    int line_cap_ = 0;
    int line_join_ = 0;
    float miter_limit_ = 2.613F;
    float marker_size_ = 0;

    int fill_style_ = 0; // of the open area, 0 for none
    int fill_bank_ = 0;
    Extent area_{};
    std::array<Pattern, 8> patterns_; // 3 to 7

    struct Cells {
        bool open = false;
        int row_length = 0;
        int written = 0; // in the current row
    };
    Cells image_;
    bool pixels_open_ = false;
    int pixels_written_ = 0;

    std::array<bool, 20> font_defined_{};
    struct Selected {
        int font = -1;
        float width = 0;
        float height = 0;
        float slant = 0;
    };
    Selected selected_; // on this page
    float justification_ = 0;
    float text_angle_ = 0;
};

} // namespace quav
