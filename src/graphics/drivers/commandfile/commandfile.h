#pragma once
#include "graphics/drivers/shared/plotfile.h"
#include "graphics/kernel/device.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>

// The command file: all that the kernel tells a device, in the words of its commands, for programs that draw it later.
// Records of 280 words of 32 bits, in the frame of sequential files:
//
//     "MVLK"  command data ...  command data ...      commands run on from record to record
//
// A command word is class + 16 * function + 256 * extra. The file ends with the final clear, 65352, and zeros. Points
// have two coordinates and 1024 in their command word; with all three they have not.
//
// Open options: integer 3 set to 1 keeps the points' third coordinate; text 1 is the file's name.

namespace quav {

std::unique_ptr<Device> open_commandfile(const OpenOptions& options);
PictureSetup commandfile_pictures(const PictureWishes& wishes);

class PictureCommandFile final : public Device {
public:
    explicit PictureCommandFile(const OpenOptions& options);

    Abilities abilities() const override {
        return {Abilities::takes_once, 0, Abilities::colour_table | Abilities::patterns};
    }
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override;
    void clear(int mode) override { put(8, 4, mode); }
    void finish() override;

    void set_viewport(const Box& viewport) override { put_box(9, viewport); }
    void set_window(const Box& window) override { put_box(11, window); }
    void begin_picture(int identifier) override { put_value(10, identifier); }
    void end_picture() override { put_value(10, 0); }

    void move(Point to) override { put_point(1, to); }
    void draw(Point to) override { put_point(3, to); }
    void begin_area(int style) override { put(8, 11, style); }
    void end_area() override { put(8, 11, 0); }
    void marker(int type) override { put(8, 0, type); }
    void arc(Point centre, Point end, int direction) override;

    void set_line_code(int code) override { put(8, 1, code); }
    void set_colour(int index) override { put_data(11, 0, std::array{index}); }
    void set_line_width(int index) override { put(8, 2, index); }
    void set_width_factor(int tenths) override { put(12, 2, tenths); }
    void set_dash_scale(int tenths) override { put(12, 3, tenths); }
    void set_marker_size(float size) override { put_reals(4, 6, {size}); }
    void set_colours(int first, std::span<const Rgb> colours) override;
    void set_fill_class(int fill_class, int bank) override { put(12, 1, fill_class + 4 * bank); }
    void define_hatch(int style, int angle) override { put_data(11, 3, std::array{style, angle}); }
    void define_pattern(int style, int width, int height, std::span<const int> cells) override;

    void begin_pixels() override { put(12, 0, 1); }
    void end_pixels() override { put(12, 0, 0); }
    void pixel_row(int column, int row, std::span<const int> colours) override;
    void span(int first, int last, int row) override { put_data(11, 8, std::array{first, last, row}); }
    void begin_cells(int column, int row, int columns, int rows, int cell_width, int cell_height) override {
        put_data(11, 4, std::array{column, row, columns, rows, cell_width, cell_height});
    }
    void end_cells() override { put(11, 5, 0); }

    void set_up_point(Point tip) override { put_point(9, tip); }
    void set_base_line_end(Point end) override { put_point(5, end); }
    void text(std::string_view characters) override;
    void set_language(int language) override { put(8, 12, language); }
    void set_font(int font) override { put(8, 13, font); }
    void set_text_fractions(float width, float height) override { put_reals(4, 7, {width, height}); }
    void set_justification(float horizontal, float vertical) override { put_reals(4, 4, {horizontal, vertical}); }

    void begin_name(int name) override { put_value(3, name); }
    void end_name() override { put_value(3, 0); }
    void set_sensitive(bool on) override { put(8, 7, on ? 1 : 0); }

private:
    std::string name_;
    void put_word(std::int32_t word);
    void put(int command_class, int function, int extra);
    /// A command of the classes whose value takes the place of function and extra.
    void put_value(int command_class, int value) { put_word(command_class + 16 * value); }
    /// Its extra is the number of data words.
    void put_data(int command_class, int function, std::span<const int> data);
    void put_reals(int command_class, int function, std::initializer_list<float> reals);
    void put_box(int function, const Box& box);
    void put_point(int function, const Point& point);

    bool all_coordinates_;
    bool is_open_ = false;
    int opening_status_ = 0;
    bool lost_ = false; // when the file was closed
    PlotFileStatus status_;
    std::array<std::int32_t, 280> record_{};
    std::size_t filled_ = 1;
};

} // namespace quav
