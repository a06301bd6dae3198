#pragma once
#include "graphics/picwin/picwin.h"
#include "services/text/text.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

// What the files of the picture window share. Nobody else includes this.
//
//     +---------------------------------------------+
//     | 3 picture           | 4 panel   | 5 answers |
//     |                     | 6   | 7   |           |
//     +---------------------------------------------+
//     | 2 status line                               |
//     +---------------------------------------------+

namespace quav {

enum DeviceWindow : int {
    whole_window = 1,
    status_window,
    picture_window,
    panel_window,
    question_window,
    first_panel,
    second_panel,
    first_option_window
};

constexpr int locator = 211; // the pointer and the keyboard

/// Logical colours.
enum : int { picked_colour = 17, text_colour = 21, grey_text_colour, face_colour, light_colour };

/// What a click on a part of the window does: the outer one of two pick names. The inner one is a number.
enum Action : int {
    scroll_list = 4080,
    choose_status_field = 4081,
    press_toggle = 4085,
    press_learn = 4086,
    choose_option = 4091,
    press_button = 4093,
    choose_alternative = 4094
};

enum class ButtonKind { view, learn, misc, command, toggle, heading, heading_below_line, line, learned };

struct Button {
    ButtonKind kind;
    std::string name;
    std::vector<std::string> lines; // the commands that it gives
    std::size_t partner = 0;        // of a toggle: the button that comes in its place
    bool shown = true;              // the one of a pair
    bool pressed = false;           // looks so
};

struct StatusField { // a kind of entities that a dialogue may ask for
    int identifier = 0;
    std::string text{};
    int colour = text_colour;
    int text_kind = 0;
    bool active = false;  // it is being asked for
    bool pickable = true; // in the picture, if the user wants it
    std::unique_ptr<PickableEntities> entities{};
};

struct OptionArea { // a list of names in a window of its own
    std::string name;
    int identifier;       // of its status field, -1 for every one
    bool created = false; // its device window
    bool shown = false;
    std::vector<std::string> values{}; // sorted
    std::size_t first = 0;             // the value in the first row
};

struct WindowQuestion {
    enum class Kind { none, alternatives, value } kind = Kind::none;
    std::vector<std::string> alternatives{};
    std::string default_text{};
    std::string value_kind{};
    int default_index = -1; // 0: the default text, -1: none
    bool show_default = false;
    bool sorted = false;
};

struct PictureWindow {
    std::string program;
    std::string version;
    bool on = false;
    bool asks_for_place = false; // in the picture; of the buttons only ".." counts
    int dialogue = 0;            // the unit whose questions it answers

    std::string prompt;
    std::string status_line;
    std::string hover_text; // at the end of the status line; what lies under the pointer
    WindowQuestion question;
    std::vector<std::string> answers; // that the list offers, by pick number from 1
    std::size_t first_row = 0;        // of the list, when it is longer than the window
    std::size_t end_row = 0;          // behind the last one that is shown
    std::size_t rows = 0;             // that it has

    std::vector<Button> buttons;
    std::vector<std::string> lines_to_come; // of the last button
    std::vector<StatusField> fields;
    std::vector<OptionArea> options;

    bool recording = false;
    std::string learned_name;
    std::vector<std::string> learned;
    std::string learned_before; // the last of them, without the answer that came last
};

PictureWindow& window_state();

/// What the user points at in the picture, while a question asks for it.
class Pointer {
public:
    Pointer();
    Pointer(const Pointer&) = delete;
    Pointer& operator=(const Pointer&) = delete;
    ~Pointer();

    /// The pointer is at a place of a device window now. True when the hover text has changed.
    bool move(int window, float x, float y);
    /// Lights up what is there, one after the other.
    void light_next();
    /// The name of what is lit, or of the first one there; empty for none.
    std::string chosen() const;

private:
    void put_out();

    bool is_there_ = false; // in the picture
    float x_ = 0;
    float y_ = 0;
    std::vector<std::string> names_; // of what lies there
    std::size_t lit_ = 0;            // which of them, from 1
};

/// Whether a button gives "..", which also ends the wait for a place in the picture.
bool ends_command(const Button& button);
/// Whether its lines are main commands and none is asked for now: such a button is grey.
bool waits_for_main_prompt(const Button& button);

/// Draws into a device window, in NDC of that window. The application's transformation stays as it is.
class PanelPicture {
public:
    /// @param clears  whether what the window showed goes
    PanelPicture(int window, int identifier, bool clears = true);
    PanelPicture(const PanelPicture&) = delete;
    PanelPicture& operator=(const PanelPicture&) = delete;
    ~PanelPicture();
    float width;
    float height;
    float pixel;
    float metres; // in a unit

private:
    int identifier_;
};

// layout.cpp
void create_device_windows();
/// Lays the device windows out by the size of the whole window.
void QVDSIZ();
/// Whether the whole window has another size than when it was laid out.
bool has_new_size();
/// Places an option area below the answers.
void place_option_area(int window);
/// Shows the option areas of a status field, or hides all.
void SHWOPA(int identifier);
void HIDOPA();

// panels.cpp
void DRWPAN();
void DRWSTA(const std::string& typed);
void DRWASK(const std::string& title, const std::string& prompt, const std::string& typed);
/// The status line while the user is asked to point at the picture.
void draw_request_for_place();
void DRWQST();

// options.cpp
/// What was clicked in an option area; blank when it only scrolled.
std::string OPTPCK(std::span<const int> pick, float y);

} // namespace quav
