#include "graphics/kernel/graphics.h"
#include "graphics/picwin/deviceslots.h"
#include "graphics/picwin/picwin.h"
#include "graphics/picwin/state.h"
#include "platform/desktop.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>

// The picture window as a source of command lines: typed in it, or given by a button or an answer that was clicked.

namespace quav {

namespace {

enum Tool : int { pick_tool = 3, cursor = 901, window_events = 911 };
enum Shape : int { cross = 1, up_arrow = 3, hourglass = 5, text_beam = 8 };
enum Key : int { control_a = 1, control_b, control_c, backspace = 8, line_feed = 10, carriage_return = 13, del = 127 };

constexpr int left_button = 1;
constexpr int last_with_cursor = second_panel;

struct Event {
    enum Kind { none, button = 1, character, function_key, other_key, moved, wheel, resized = 11, exposed, closed };
    int kind = none;
    int code = 0;
    bool press = false;
    int window = 0;
    float x = 0;
    float y = 0;
};

void set_cursors(bool waiting) {
    constexpr std::array shapes = {cross, text_beam, cross, up_arrow, up_arrow, up_arrow, up_arrow};
    for (int window = 1; window <= last_with_cursor; ++window)
        ECHTOL(cursor, std::array<int, 2>{window, waiting ? shapes[static_cast<std::size_t>(window - 1)] : hourglass},
               2, {}, 0);
}

/// What the user does next in the window; `none` when a line was typed at the terminal.
Event next_event() {
    WRITOL(window_events, std::array{1}, 1, {}, 0);
    std::array<int, 4> event{};
    std::array<float, 2> place{};
    const int tool = INWAIT(-1, std::array<int, 2>{locator, -1}, event, 4, place, 2);
    WRITOL(window_events, std::array{0}, 1, {}, 0);
    if (tool == 0) return {};
    Event result{event[1], event[0], event[3] == 1, 0, place[0], place[1]};
    READWI(result.window);
    return result;
}

/// What lies under the pointer in a device window: no more than the pixel that the user sees there.
std::vector<int> picked(int window) {
    constexpr int aperture = 5;
    float width = 0, height = 0, metres = 0, pixel_width = 0, pixel_height = 0;
    SELDWI(window);
    DEVDIM(width, height, metres, pixel_width, pixel_height);
    SELDWI(picture_window);
    ECHTOL(pick_tool, std::array{aperture, 1}, 2, std::array{pixel_width, pixel_height}, 2);
    std::array<int, 8> names{};
    int tool = pick_tool;
    int count = 0;
    SMPHIT(tool, 8, names, count);
    return {names.begin(), names.begin() + std::max(count, 0)};
}

/// A text as one answer.
std::string as_item(const std::string& text) {
    if (text.find_first_of(" ,;'%!?$\t") == std::string::npos) return text;
    std::string item = "'";
    for (const char c : text) item.append(c == '\'' ? 2 : 1, c);
    return item + "'";
}

/// What an empty line answers to the question that is shown, so that it stays the same when the default has changed;
/// empty when there is no default.
std::string default_as_typed() {
    const WindowQuestion& question = window_state().question;
    if (question.default_index < 0) return "";
    std::string text = question.default_text;
    if (question.default_index > 0)
        text = question.alternatives[static_cast<std::size_t>(question.default_index - 1)];
    else if (text != StrUpperDup(text)) // a button's lines are read in capitals: another name than this one
        return ",";
    if (text.empty()) return "' '";
    return text.front() == '\'' ? text : as_item(text);
}

/// Ends, begins or goes on with what a button learns.
class Lesson {
public:
    static void begin(const std::string& name) {
        PictureWindow& w = window_state();
        w.recording = true;
        w.learned_name = name.substr(0, 8);
        w.learned = {""};
        show_recording();
    }
    static void end() {
        PictureWindow& w = window_state();
        if (!w.learned.empty() && w.learned.back().empty()) w.learned.pop_back();
        if (!w.learned.empty()) w.buttons.push_back({ButtonKind::learned, w.learned_name, std::move(w.learned)});
        w.learned.clear();
        w.recording = false;
        show_recording();
    }
    /// A main command and its answers stand on one line.
    static void begin_line() {
        PictureWindow& w = window_state();
        if (w.recording && w.prompt == "#" && !w.learned.back().empty()) w.learned.emplace_back();
    }
    static void add(const std::string& line) {
        PictureWindow& w = window_state();
        if (!w.recording) return;
        w.learned_before = w.learned.back();
        append(TextIn(line).blank() ? default_as_typed() : TextIn(line).str());
    }
    static void replace_last(const std::string& line) {
        PictureWindow& w = window_state();
        if (!w.recording) return;
        w.learned.back() = w.learned_before;
        append(TextIn(line).str());
    }

private:
    static void append(const std::string& answer) {
        std::string& learned = window_state().learned.back();
        if (answer.empty()) return;
        // A comma takes a default at the end of a line; in front of another answer two do.
        const bool after_default = learned.ends_with(',') && answer != ",";
        learned += (learned.empty() ? "" : after_default ? ", " : " ") + answer;
    }
    static void show_recording() {
        for (Button& button : window_state().buttons)
            if (button.kind == ButtonKind::learn) button.pressed = window_state().recording;
    }
};

/// One question from the window: it ends with a line.
class Request {
public:
    explicit Request(std::size_t longest) : longest_(longest) {}

    /// 1: `line` is there; 0: one was typed at the terminal; -1: the window was closed.
    int answer() {
        draw_all();
        while (true) {
            const Event event = next_event();
            switch (event.kind) {
            case Event::none:
                return 0;
            case Event::closed:
                return -1;
            case Event::resized:
                QVDSIZ();
                draw_all();
                break;
            case Event::character:
                if (type(event)) return 1;
                break;
            case Event::wheel:
                if (event.window == question_window) scroll(event.code);
                break;
            case Event::moved:
                if (pointer_.move(event.window, event.x, event.y)) draw_status();
                break;
            case Event::button:
                if (!event.press && click(event)) return 1;
                break;
            default:
                break;
            }
        }
    }
    std::string line;

private:
    void draw_all() {
        DRWPAN();
        draw_status();
        DRWQST();
        DRWOPT(0);
    }
    void draw_status() {
        if (naming_)
            DRWASK("Learn - Name - Sequence of commands - Learn", "Give button name", typed_);
        else
            DRWSTA(typed_);
    }

    bool type(const Event& event) {
        switch (event.code) {
        case control_a: // the left and the right button of the mouse, which would throw away what is typed
        case control_b:
            return (naming_ || typed_.empty()) && click(event);
        case line_feed:
            return false;
        case control_c:
            if (typed_.empty() && !naming_) {
                line = "..";
                return true;
            }
            typed_.clear();
            naming_ = false;
            break;
        case carriage_return:
            if (!naming_) {
                line = typed_;
                return true;
            }
            begin_lesson();
            return false;
        case backspace:
        case del:
            if (!typed_.empty()) typed_.pop_back();
            break;
        default:
            if (event.code >= ' ' || event.code == '\t') {
                if (typed_.size() < longest_) typed_ += event.code == '\t' ? ' ' : static_cast<char>(event.code);
            }
        }
        draw_status();
        return false;
    }

    void begin_lesson() {
        Lesson::begin(typed_);
        typed_.clear();
        naming_ = false;
        draw_all();
    }

    void scroll(int steps) {
        PictureWindow& w = window_state();
        const int first = static_cast<int>(w.first_row) + 3 * steps;
        w.first_row = static_cast<std::size_t>(std::clamp(first, 0, static_cast<int>(w.rows)));
        DRWQST();
    }

    /// Whether a click gives a line.
    bool click(const Event& event) {
        if (!naming_) {
            if (event.window == picture_window) return choose_in_picture(event);
            return event.window != 0 && choose_in_panel(event);
        }
        if (event.code == left_button) {
            begin_lesson();
        } else {
            typed_.clear();
            draw_status();
        }
        return false;
    }

    /// Whether the user has chosen something there, whose name is the line.
    bool choose_in_picture(const Event& event) {
        if (pointer_.move(event.window, event.x, event.y)) draw_status();
        if (event.code != left_button) {
            pointer_.light_next();
            return false;
        }
        const std::string name = pointer_.chosen();
        line = as_item(name);
        return !name.empty();
    }

    /// Whether what was clicked gives a line. What was typed so far is dropped.
    bool choose_in_panel(const Event& event) {
        PictureWindow& w = window_state();
        const std::vector<int> pick = picked(event.window);
        if (pick.size() < 3) return false;
        const auto number = static_cast<std::size_t>(pick[2] - 1);
        if ((pick[1] == press_button || pick[1] == press_toggle) && waits_for_main_prompt(w.buttons[number]))
            return false;
        typed_.clear();
        switch (pick[1]) {
        case choose_alternative:
            line = w.answers[number].empty() ? "" : as_item(w.answers[number]);
            return true;
        case press_button:
        case press_toggle:
            press(number);
            return true;
        case press_learn:
            if (w.recording)
                Lesson::end();
            else
                naming_ = true;
            break;
        case choose_status_field:
            w.fields[number].pickable = !w.fields[number].pickable;
            break;
        case choose_option:
            line = as_item(OPTPCK(pick, event.y));
            return !line.empty() &&
                   std::any_of(w.fields.begin(), w.fields.end(), [](auto& field) { return field.active; });
        case scroll_list:
            w.first_row = w.end_row < w.rows ? w.end_row : 0;
            DRWQST();
            return false;
        default:
            return false;
        }
        draw_all();
        return false;
    }

    void press(std::size_t number) {
        PictureWindow& w = window_state();
        Button& button = w.buttons[number];
        line = button.lines.empty() ? "" : button.lines.front();
        if (button.lines.size() > 1) w.lines_to_come.assign(button.lines.begin() + 1, button.lines.end());
        if (button.kind != ButtonKind::toggle) return;
        button.shown = false;
        w.buttons[button.partner].shown = true;
    }

    std::size_t longest_;
    Pointer pointer_;
    std::string typed_;
    bool naming_ = false; // what is typed is the name of a learned button
};

} // namespace

void PICCOM(int dialogue, std::string& line, int& answer) {
    PictureWindow& w = window_state();
    answer = 0;
    if (!w.on || dialogue != w.dialogue) return;
    Lesson::begin_line();
    if (!w.lines_to_come.empty()) {
        line = w.lines_to_come.front();
        w.lines_to_come.erase(w.lines_to_come.begin());
        answer = 1;
    } else {
        constexpr std::size_t longest = 512;
        desktop().drop_clicks();
        set_cursors(true);
        Request request(longest);
        answer = request.answer();
        line = request.line;
        set_cursors(false);
    }
    if (answer == 1) Lesson::add(line);
}

void line_was_typed(int unit, const std::string& line) {
    if (window_state().on && unit == window_state().dialogue) Lesson::add(line);
}

void line_was_refused(const std::string& used) {
    Lesson::replace_last(used);
}

void drop_button_lines() {
    window_state().lines_to_come.clear();
}

} // namespace quav
