#pragma once
#include "graphics/drivers/shared/painting.h"
#include "platform/desktop.h"

#include <array>
#include <functional>
#include <optional>

// The screen. Its device windows have numbers from 1 to 30; each keeps its picture in memory. Window 1 and others of
// kind 1 are windows of the desktop, those of kind 2 lie in another device window and are painted with it.
//
// Open options, integers: 1 not 0: hidden at first; 2 colour of the background; 3 and 4 left and right edge, 5 and 6
// lower and upper edge in the parent, in per cent of its smaller side, or in pixels when 7 does not end with 0. Text 1
// is the title.

namespace quav {

std::unique_ptr<Device> open_screen(const OpenOptions& options);
PictureSetup screen_pictures(const PictureWishes& wishes);

class Screen final : public PaintingDevice {
public:
    explicit Screen(const OpenOptions& options);
    Screen(const Screen&) = delete;
    Screen& operator=(const Screen&) = delete;
    ~Screen() override { finish(); }

    Abilities abilities() const override {
        return {Abilities::redraws, Abilities::highlights | Abilities::measures_text,
                Abilities::colour_table | Abilities::pixels | Abilities::fills};
    }
    void data(std::span<int> integers, std::span<float> reals) const override;
    int status() override;
    void set_redraw(std::function<void(int window)> redraw) override { redraw_ = std::move(redraw); }
    void clear(int mode) override;
    void flush() override;
    void finish() override;
    void begin_picture(int identifier) override;

    void create_window(int window, int type, int reference, const OpenOptions& options) override;
    void clear_window(int window) override;
    void select_window(int window) override;
    void show_window(int window, bool shown) override;
    void move_window(int window, int x, int y, int unit, int corner) override;
    void resize_window(int window, int width, int height, int unit) override;
    void clear_for_redraw(int window) override;

    bool has_locator() const override { return desktop().attended(); }
    int wait(std::span<const int> tools, float time_out) override;
    void read_tool(int tool, std::span<int> integers, std::span<float> reals, int& window) override;
    void write_tool(int tool, std::span<const int> integers, std::span<const float> reals) override;

private:
    static constexpr int most_windows = 30;
    enum Kind { none, on_desktop, in_window };
    struct Window {
        Kind kind = none;
        int parent = 0;
        int left = 0; // in the parent, in pixels from its upper left corner
        int top = 0;
        bool shown = true;
        int background = 0;
        Image picture;
        int desktop_window = 0;
        bool put_away = false; // by the user
        bool resized = false;  // by the user, and not yet told
        bool closed = false;
        int cursor = 0;
    };
    struct Place { // of a device window's picture in its desktop window
        int desktop_window;
        int left;
        int top;
        bool visible;
    };

    // windows.cpp
    Window* window(int number);     // nullptr with a status when there is none
    Size size_of(int number) const; // 0: the desktop
    Place place_of(int number) const;
    void open_window(int number, Kind kind, int parent, const OpenOptions& options);
    void change_size(int number, Size size);
    void changed(int number);
    const Image& composed(int number);
    void resized_by_user(int number);
    void closed_by_user(int number);

    std::array<Window, most_windows + 1> windows_;
    int current_ = 1;
    int status_ = 0;
    std::function<void(int window)> redraw_;
    Image composed_;

    // input.cpp
    struct Pointer {
        int window = 0; // 0: in none
        float x = 0;    // in NDC
        float y = 0;
    };
    struct Event {
        int code = 0;
        int kind = 0;
        int modifiers = 0;
        int extra = 0;
        Pointer pointer;
        Pointer second; // where a band began
    };
    struct RubberBand { // drawn while a button is held
        Pointer from;
        Pointer to;
    };
    int window_at(int desktop_window, int x, int y) const;
    void point_at(const UserInput& input);
    void show_cursor(int number);
    Pointer pointer_in(int number, const UserInput& input) const;
    bool take(const UserInput& input);
    bool draw_band(const UserInput& input);
    void put_band_into(Image& picture) const;
    void tell_of_window(int tool, std::span<int> integers, std::span<float> reals);
    void fix_pick(bool on, int number, std::span<const float> reals);
    void set_aperture(int echo, std::span<const float> reals);
    bool takes_input(int number) const;
    void set_input_window(int number, bool on);
    float side_in_mm(int number) const;

    Event event_;
    Pointer pointer_;
    std::optional<Pointer> fixed_; // where picks are made instead
    bool sample_ = false;          // the next read gives the present state
    bool reports_moves_ = false;
    bool reports_presses_ = false;
    bool reports_windows_ = false;   // while somebody waits
    bool asks_for_windows_ = false;  // somebody has done so
    std::vector<int> input_windows_; // none: the current one
    std::optional<std::array<float, 2>> aperture_;
    bool has_polygon_ = false; // to pick with
    std::array<bool, 2> pressed_{};
    int asked_window_ = 1;
    int band_kind_ = 0;
    bool band_from_place_ = false;
    std::array<float, 2> place_ = {0.5F, 0.5F}; // where the next band begins
    std::optional<RubberBand> band_;
};

} // namespace quav
