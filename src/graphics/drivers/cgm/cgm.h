#pragma once
#include "graphics/drivers/cgm/encodings.h"
#include "graphics/drivers/shared/mapping.h"
#include "graphics/kernel/device.h"

#include <array>
#include <memory>
#include <vector>

// Computer graphics metafiles (ISO 8632) in one of three encodings. A file is a list of elements:
//
//     BEGIN METAFILE, its version and precisions, defaults with the colour table
//     BEGIN PICTURE "PICTURE 001", BACKGROUND COLOUR, BEGIN PICTURE BODY
//     attributes where they change; lines, areas, markers and texts
//     END PICTURE ... END METAFILE
//
// Open options, integers: 1 the file's descriptor, or its unit for clear text; 2 above 0 gives a size in centimetres
// with options 6 and 7, else they are hundredths of a unit; 3 the encoding (2 characters, 3 binary, 4 clear text), else
// the device code's variant; 4 and 5 the number of pixels across and up; 6 and 7 the picture's size, negative to leave
// its extent out; 8 set gives a white background.

namespace quav {

std::unique_ptr<Device> open_cgm(const OpenOptions& options);
PictureSetup cgm_pictures(const PictureWishes&);

class Cgm final : public MappedDevice {
public:
    explicit Cgm(const OpenOptions& options);

    Abilities abilities() const override {
        constexpr int pixels_too = Abilities::colour_table | Abilities::pixels | Abilities::fills;
        return {Abilities::takes_once, 0, pixels_too | Abilities::patterns_to(10)};
    }
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override { return file_->status(); }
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
    void set_colour(int index) override { colour_ = index > highest_colour ? 1 : index; }
    void set_line_width(int index) override;
    void set_width_factor(int tenths) override;
    void set_marker_size(float size) override;
    void set_colours(int first, std::span<const Rgb> colours) override;
    void set_fill_class(int fill_class, int bank) override;
    void define_pattern(int style, int width, int height, std::span<const int> cells) override;

    void pixel_row(int column, int row, std::span<const int> colours) override;

    void text(std::string_view characters) override;

private:
    static constexpr int highest_colour = 255;
    enum Interior { hollow = 1, solid = 2, pattern = 3, hatch = 4 };
    struct Size {
        int columns = -1;
        int rows = -1;
        bool operator==(const Size&) const = default;
    };

    template <typename... Values>
    void write(const cgm::Element& element, const Values&... values) {
        file_->begin(element);
        (file_->put(values), ...);
        file_->end();
    }
    /// Writes an attribute that has changed.
    void write_changed(const cgm::Element& element, int value, int& written);
    void write_changed(const cgm::Element& element, float value, float& written, float tolerance);

    // cgm.cpp
    void write_header();
    void write_real_precision(const cgm::Element& element);
    void write_defaults();
    void start_picture();

    // drawing.cpp
    void write_line();
    void write_text_attributes(const TextBox& box, float count);

    // patterns.cpp
    Interior choose_interior(int style);
    void use_pattern(int index, Size size);
    int generated_pattern(int code);
    void write_pattern(int index, Size size, std::span<const int> cells);

    bool metric_;
    std::array<float, 2> size_;
    std::array<int, 2> pixels_;
    bool extent_declared_;
    cgm::Encoding encoding_;
    std::unique_ptr<cgm::Encoder> file_;
    std::array<float, 2> pixel_size_;
    std::array<Rgb, 8> default_colours_;
    Rgb background_;
    int pictures_ = 0;

    Point pen_point_;
    std::vector<Point> line_;
    bool move_pending_ = false;
    bool in_area_ = false;
    Point area_start_;

    // What is wanted
    int line_code_ = 1;
    int line_type_ = 1;
    int colour_ = 1;
    float width_ = 1;
    float marker_size_ = 0;
    int fill_class_ = 0;
    int fill_bank_ = 0;

    struct Written { // what a reader of the picture has; it begins with the standard's defaults
        int line_type = 1;
        float line_width = 1;
        int line_colour = 1;
        int marker_type = 3;
        float marker_size = -1;
        int marker_colour = 1;
        int font = 1;
        int character_set = 2;
        int text_colour = 1;
        float character_height = -1;
        float character_spacing = 0;
        float character_expansion = 1;
        std::array<float, 4> orientation = {0, 1, 1, 0}; // up, along
        int interior = hollow;
        int fill_colour = 1;
        int hatch = 1;
        int pattern = 1;
    };
    Written written_;

    std::array<Size, 11> pattern_sizes_; // by fill style
    Size declared_size_;
    std::array<int, 24> generated_{}; // the pair of colours in each generated pattern
};

} // namespace quav
