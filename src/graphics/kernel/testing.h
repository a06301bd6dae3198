/*
 * Lets tests watch what the kernel tells a device. enter() puts the Recorder into the table of
 * drivers, the kernel opens it from there, and each noted instruction becomes a line of text in a
 * log that take() hands over and empties. Since the kernel creates the object itself, tests reach
 * it through static members: presets for its answers on one side, the log on the other.
 * give_driver() redirects an entry of the table instead.
 */
#pragma once
#include "graphics/kernel/device.h"

#include <algorithm>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

namespace quav::testing {

/// Gives a device of the table the driver of another one: the null device, or one that a test has entered.
inline void give_driver(int code, int from = 1) {
    // Returns a reference, so that the assignment below changes the table itself. Both codes must
    // be in the table, because the result of the search is dereferenced unchecked.
    const auto row = [](int wanted) -> Driver& {
        return *std::find_if(drivers().begin(), drivers().end(), [&](const Driver& d) { return d.code == wanted; });
    };
    row(code).open = row(from).open;
}

/// A device for tests: writes down what it is told, one line an instruction.
class Recorder final : public Device {
public:
    static constexpr int type = 2;
    /// What the next recorder answers when it is opened, and what every one has been told since the last `take`.
    static inline Abilities answer;
    // Given by data() from the front; values beyond its length stay as the caller preset them.
    static inline std::vector<float> data_reals;
    // Handed out once by status(). Until then select_window acts as refused.
    static inline int pending_status = 0;
    static inline std::vector<std::string> log;
    // The options of the recorder opened last.
    static inline OpenOptions opened_with;
    static inline void (*finished)() = [] {}; // called when a recorder has been completed
    /// Where the user points, one place for each wait, in NDC. After the last one the user breaks the wait off.
    static inline std::vector<Point> places;
    static inline bool locator = false;
    static inline float aperture = 0.01F; // around a place that is picked

    /// Enters it in the table of devices, as if no recorder had been there before.
    static void enter() {
        // Static members outlive a test, so what an earlier one set has to go.
        answer = {};
        data_reals.clear();
        pending_status = 0;
        finished = [] {};
        log.clear();
        places.clear();
        locator = false;
        aperture = 0.01F;
        // The table lives on between tests as well, so a second call must not add the same code
        // again.
        for (const Driver& driver : drivers())
            if (driver.code == type) return;
        drivers().push_back({type, [](const OpenOptions& options) -> std::unique_ptr<Device> {
                                 // The driver needs no captures, as everything it passes on is
                                 // static.
                                 opened_with = options;
                                 return std::make_unique<Recorder>();
                             }});
    }
    static std::vector<std::string> take() { return std::exchange(log, {}); }

    Abilities abilities() const override { return answer; }
    void data(std::span<int> integers, std::span<float> reals) const override {
        // Recognisable values, 11, 12 and 13, for the first three at most.
        for (std::size_t i = 0; i < integers.size() && i < 3; ++i) integers[i] = static_cast<int>(i) + 11;
        for (std::size_t i = 0; i < reals.size() && i < data_reals.size(); ++i) reals[i] = data_reals[i];
    }
    int status() override { return std::exchange(pending_status, 0); }
    void clear(int mode) override { note("clear", mode); }
    void flush() override { note("flush"); }
    void finish() override {
        note("finish");
        // Called without a test for null, so a test that sets it must give a real function.
        finished();
    }
    void set_viewport(const Box& box) override { note_box("viewport", box); }
    void set_window(const Box& box) override { note_box("window", box); }
    void begin_picture(int identifier) override { note("picture", identifier); }
    void end_picture() override { note("end picture"); }
    void move(Point p) override { note("move", p.x, p.y, p.z); }
    void draw(Point p) override { note("draw", p.x, p.y, p.z); }
    void begin_area(int style) override { note("area", style); }
    void end_area() override { note("end area"); }
    void marker(int marker_type) override { note("marker", marker_type); }
    void set_line_code(int code) override { note("line code", code); }
    void set_colour(int index) override { note("colour", index); }
    void set_pen(int code) override { note("pen", code); }
    void set_marker_size(float size) override { note("marker size", size); }
    void set_colours(int first, std::span<const Rgb> colours) override {
        // Only the number of colours and the first of them are written down, so the span must not
        // be empty.
        note("colours", first, colours.size(), colours[0].red, colours[0].green, colours[0].blue);
    }
    void set_fill_class(int fill_class, int) override { note("fill class", fill_class); }
    void define_hatch(int style, int angle) override { note("define hatch", style, angle); }
    void define_pattern(int style, int width, int height, std::span<const int> cells) override {
        // The cells run together without spaces: 1, 0, 2 is logged as 102.
        note("define pattern", style, width, height, digits(cells));
    }
    void begin_pixels() override { note("pixels"); }
    void end_pixels() override { note("end pixels"); }
    void pixel_row(int column, int row, std::span<const int> colours) override {
        note("row", column, row, digits(colours));
    }
    void span(int first, int last, int row) override { note("span", first, last, row); }
    void set_up_point(Point p) override { note("up", p.x, p.y); }
    void set_base_line_end(Point p) override { note("base line", p.x, p.y); }
    void text(std::string_view characters) override { note("text", characters); }
    void set_language(int language) override { note("language", language); }
    void set_font(int font) override { note("font", font); }
    void set_text_fractions(float width, float height) override { note("fractions", width, height); }
    void set_justification(float horizontal, float vertical) override { note("justify", horizontal, vertical); }
    // Leaves selected_ alone, so the first drawing in a new window still logs a "select".
    void create_window(int number, int, int, const OpenOptions&) override { note("create", number); }
    void clear_window(int number) override { note("clear", number); }
    void select_window(int number) override {
        // The status is left pending, so that the caller can read why nothing happened.
        if (pending_status != 0) return; // refused
        // Selecting the same window again leaves no line, which keeps the store's repeated
        // selections out of the log.
        if (number != selected_) note("select", number);
        selected_ = number;
    }
    // Logged just like clear and clear_window; in the log only the number and the context tell
    // them apart.
    void clear_for_redraw(int number) override { note("clear", number); }
    // Written as 1 or 0; the colour is not logged.
    void highlight(bool on, int) override { note("highlight", on); }
    bool has_locator() const override { return locator; }
    int wait(std::span<const int> tools, float) override {
        note("wait", digits(tools));
        // Only looks whether a place is left; read_tool is what uses it up.
        return places.empty() ? -1 : 1;
    }
    void read_tool(int tool, std::span<int> integers, std::span<float> reals, int& window) override {
        note("read tool", tool);
        // Recognisable values from 21 upwards, which tool 3 replaces by -1 when there is a place.
        for (std::size_t i = 0; i < integers.size(); ++i) integers[i] = static_cast<int>(i) + 21;
        // Without a place the reals and the window keep what the caller put there.
        if (places.empty()) return;
        if (reals.size() > 1) {
            reals[0] = places.front().x;
            reals[1] = places.front().y;
        }
        // The same aperture serves for both directions.
        if (reals.size() > 3) reals[2] = reals[3] = aperture;
        if (tool == 3) { // the kernel looks what is there
            std::fill(integers.begin(), integers.end(), -1);
            window = 1;
            // Drops all places, not just the first, so a wait that follows is broken off.
            places.clear();
            return;
        }
        // One place is used up by each reading, so a list of three serves three waits.
        places.erase(places.begin());
        window = 3;
    }
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override {
        // Integers are written out, reals only counted: tool 2 with 5 and 7 and three reals gives
        // "tool 2 5 7 3".
        std::string values;
        for (const int value : integers) values += " " + std::to_string(value);
        note("tool", std::to_string(tool) + values, reals.size());
    }
    /// Characters a quarter wider than the kernel's.
    Point text_extent(std::string_view, Point base, Point) override { return {base.x * 1.25F, base.y * 1.25F, 0}; }

private:
    // Starts at 1 like the store's own window, so drawing in the first window logs no selection.
    int selected_ = 1;
    template <typename... Values>
    void note(std::string_view what, Values... values) {
        std::ostringstream line;
        // Five significant digits hide the rounding of floats, so that 0.2F reads "0.2" and tests
        // can compare text.
        line.precision(5);
        line << what;
        ((line << ' ' << values), ...);
        log.push_back(line.str());
    }
    void note_box(std::string_view what, const Box& b) {
        // Extent before centre, for x, y and z in turn.
        note(what, b[0].extent, b[0].centre, b[1].extent, b[1].centre, b[2].extent, b[2].centre);
    }
    static std::string digits(std::span<const int> values) {
        std::string text;
        // No separator, so values above 9 become ambiguous: 1, 23 and 12, 3 both give 123.
        for (const int value : values) text += std::to_string(value);
        return text;
    }
};

} // namespace quav::testing
