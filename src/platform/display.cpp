/*
 * Puts the Desktop interface on a real X display, with FLTK for windows and boxes and Xlib where
 * FLTK has no suitable call. Picture windows paint an image that their owner supplies and turn
 * mouse and keyboard events into entries of the desktop's input queue. Text windows only collect
 * added text; it is taken in when events are handled, a box opens or the selection is read.
 * RealDesktop keeps both sorts by number, and its handle_events drives everything: waiting text
 * first, then FLTK's events, then changed sizes. open_display must have connected FLTK to the
 * display before a RealDesktop is made.
 */
#include "platform/characters.h"
#include "platform/interrupts.h"
#include "platform/memorydesktop.h"

#include <FL/Fl.H>
#include <FL/Fl_Button.H>
#include <FL/Fl_Double_Window.H>
#include <FL/Fl_Text_Display.H>
#include <FL/fl_ask.H>
#include <FL/fl_draw.H>
#include <FL/x.H>

#include <cstdlib>
#include <map>
#include <utility>

// Windows on a real display. Nothing else knows the library that draws them.

#ifdef __SANITIZE_ADDRESS__
// The library of fonts keeps what it has read until the end.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libX11\n";
}
#endif

namespace quav {

namespace {

// Xlib's handler receives nothing but the display, so the function to call is kept here.
// open_display sets it before it installs the handler, which calls it without a test for null.
void (*display_lost)() = nullptr;

// The memory desktop is in place before display_lost runs, so whatever that does through desktop()
// no longer reaches for the dead connection. The old desktop is released, not destroyed, and the
// static pointer keeps it reachable for a leak checker.
int on_lost_display(Display*) {
    // To take the windows down would need the display, and somebody may be busy with them.
    [[maybe_unused]] static const Desktop* lost = use_desktop(std::make_unique<MemoryDesktop>()).release();
    display_lost();
    std::_Exit(1); // back in the library nothing would work
}

// Reads FLTK's record of the current event, so it must be called while that event is being
// handled. Positions count from the window's upper left corner.
UserInput input_in(int window, UserInput::Kind kind, int value) {
    return {.kind = kind,
            .window = window,
            .x = Fl::event_x(),
            .y = Fl::event_y(),
            .value = value,
            .shift = Fl::event_state(FL_SHIFT) != 0,
            .caps_lock = Fl::event_state(FL_CAPS_LOCK) != 0,
            .control = Fl::event_state(FL_CTRL) != 0,
            .alt = Fl::event_state(FL_ALT) != 0};
}

// Gives 0 for a key that is not in the list, which tells the caller to treat it as typed text; no
// code in the list may therefore be 0.
int code_of(int key) {
    constexpr std::pair<int, int> keys[] = {{FL_Page_Up, page_up},  {FL_Page_Down, page_down}, {FL_End, end_key},
                                            {FL_Home, home},        {FL_Left, left_key},       {FL_Up, up_key},
                                            {FL_Right, right_key},  {FL_Down, down_key},       {FL_Insert, insert},
                                            {FL_Delete, delete_key}};
    for (const auto& [there, here] : keys)
        if (there == key) return here;
    return 0;
}

/// Shows a picture that its owner keeps.
class PictureWindow final : public Fl_Window {
public:
    // The base class reads position and size from the request before request_ takes it over. The
    // callback replaces FLTK's own, which would hide the window: here only the owner is told, and
    // the window stays until the owner acts.
    PictureWindow(Desktop& desktop, int number, WindowRequest request)
        : Fl_Window(request.left, request.top, request.size.width, request.size.height), desktop_(desktop),
          number_(number), request_(std::move(request)) {
        end();
        copy_label(to_utf8(request_.title).c_str());
        resizable(this);
        callback([](Fl_Widget* widget, void*) { static_cast<PictureWindow*>(widget)->request_.closed(); });
    }

    /// Tells the owner of a new size, once for all the steps of a drag.
    void settle_size() {
        const Size now = {w(), h()};
        if (now == told_ || !shown()) return;
        // Noted before the call, so that event handling started from resized() does not report the
        // same size again. While the window is hidden nothing is noted, and a change is reported
        // once it is shown.
        told_ = now;
        request_.resized();
    }
    void resize(int x, int y, int width, int height) override {
        Fl_Window::resize(x, y, width, height);
        redraw();
    }

    void draw() override {
        const Image& picture = request_.picture();
        const Size size = picture.size();
        // The picture is drawn at its own size, never stretched. Where it is too small in either
        // direction, say 640 by 480 in a window of 800 by 480, black goes down first, or old
        // contents would remain beside it.
        if (size.width < w() || size.height < h()) {
            fl_color(FL_BLACK);
            fl_rectf(0, 0, w(), h());
        }
        // An empty picture has no first row to point to. FLTK steps sizeof(Pixel) bytes from one
        // red to the next and takes the rows to follow each other without gaps.
        if (size.width > 0 && size.height > 0)
            fl_draw_image(&picture.row(0).data()->red, 0, 0, size.width, size.height, sizeof(Pixel));
    }

    int handle(int event) override {
        using enum UserInput::Kind;
        const auto note = [this](UserInput::Kind kind, int value) {
            desktop_.input.add(input_in(number_, kind, value));
            return 1;
        };
        // Any button but the left one counts as 2.
        const int button = Fl::event_button() == FL_LEFT_MOUSE ? 1 : 2;
        switch (event) {
        // FLTK sends moves only to a widget that accepted the enter event, and keys only to one
        // that accepted the focus.
        case FL_ENTER:
        case FL_FOCUS:
        case FL_UNFOCUS:
            return 1;
        case FL_PUSH:
            return note(press, button);
        case FL_RELEASE:
            return note(release, button);
        case FL_MOVE:
        case FL_DRAG:
            return note(UserInput::Kind::move, 0);
        case FL_MOUSEWHEEL:
            return note(wheel, Fl::event_dy());
        // The answer to Fl::paste in key(). The text may come later than the key press, so the
        // queue gets it by a call of its own, as Latin-1 like typed text.
        case FL_PASTE:
            desktop_.input.paste(input_in(number_, character, 0),
                                 to_latin1({Fl::event_text(), static_cast<std::size_t>(Fl::event_length())}));
            return 1;
        case FL_KEYBOARD:
            return key(Fl::event_key()) ? 1 : 0;
        default:
            return Fl_Window::handle(event);
        }
    }

private:
    // The order of the tests matters: function keys (F3 gives 3) and the keys of code_of come
    // before the text, so that characters FLTK may supply with them are not entered too. Every key
    // counts as used, even one that adds nothing.
    bool key(int code) {
        using enum UserInput::Kind;
        // 'v' is the 22nd letter, and Ctrl+V arrives as the character 22.
        constexpr char paste = 'v' - 'a' + 1;
        const auto note = [this](UserInput::Kind kind, int value) {
            desktop_.input.add(input_in(number_, kind, value));
        };
        const std::string typed = to_latin1({Fl::event_text(), static_cast<std::size_t>(Fl::event_length())});
        if (code > FL_F && code <= FL_F + 16)
            note(function_key, code - FL_F);
        else if (const int other = code_of(code); other != 0)
            note(UserInput::Kind::other_key, other);
        else if (!typed.empty() && typed.front() == paste) {
            // The queue must know first, because FLTK can deliver the text from within Fl::paste
            // when this program itself owns the clipboard. The 1 chooses the clipboard, not the
            // selection made with the mouse.
            desktop_.input.await_paste();
            Fl::paste(*this, 1);
        } else
            for (const char c : typed) note(character, static_cast<unsigned char>(c));
        return true;
    }

    Desktop& desktop_;
    int number_;
    WindowRequest request_;
    // Starts at the opening size, so that opening a window does not count as a resize.
    Size told_ = {w(), h()};
};

/// A text that can be read, scrolled and selected, above a row of buttons.
class TextWindow final : public Fl_Double_Window {
public:
    TextWindow(TextWindowRequest request, int dots_per_inch)
        : Fl_Double_Window(0, 0, 10, 10), request_(std::move(request)),
          button_size_(pixels(Fl::h() > 1024 ? 9 : 8, dots_per_inch)), text_(0, 0, 10, 10) {
        // On a tall screen at 120 dots per inch the text takes 7 points, 11 pixels, instead of 8
        // points, 13 pixels.
        const bool small = Fl::h() > 1024 && dots_per_inch == 120;
        const int size = pixels(small ? 7 : 8, dots_per_inch);
        text_.buffer(&buffer_);
        text_.textfont(FL_COURIER);
        text_.textsize(size);
        text_.color(fl_rgb_color(192, 192, 192));
        // fl_width and fl_height measure the font set last, so this must come before the size is
        // worked out.
        fl_font(FL_COURIER, size);
        const int width = request_.columns * static_cast<int>(fl_width('x') + 0.5) + 2 * scroll_bar;
        const int height = request_.rows * fl_height() + 2 * scroll_bar;
        // FLTK keeps the pointers to label, explanation and function without copying what they
        // point to. They lead into request_.buttons, which must not change while the window lives.
        for (const auto& button : request_.buttons) {
            auto* shown = new Fl_Button(0, 0, 10, 10, button.label.c_str()); // belongs to the window
            shown->tooltip(button.explanation.c_str());
            shown->labelsize(button_size_);
            shown->clear_visible_focus(); // what is typed into the window presses none
            shown->callback([](Fl_Widget*, void* pressed) { (*static_cast<std::function<void()>*>(pressed))(); },
                            const_cast<std::function<void()>*>(&button.pressed));
            buttons_.push_back(shown);
        }
        end();
        copy_label(to_utf8(request_.title).c_str());
        callback([](Fl_Widget* widget, void*) { static_cast<TextWindow*>(widget)->put_away(); });
        resizable(text_); // else the first size would stay the only one
        // On a screen 1080 high with windows of 400, place 0 begins at 1080 - 424 = 656 and place
        // 1 at 232; place 2 would be above the screen and is held at 0.
        resize(0, std::max(Fl::h() - (height + title_bar) * (request_.place + 1), 0), width, height);
    }
    ~TextWindow() override { text_.buffer(nullptr); }

    void resize(int x, int y, int width, int height) override {
        int ignored = 0;
        // Must be asked before the resize, while the old layout still tells whether the end of the
        // text was in view. A user who has scrolled back keeps that place.
        const bool at_end = height != h() && text_.position_to_xy(buffer_.length(), &ignored, &ignored) != 0;
        Fl_Double_Window::resize(x, y, width, height);
        constexpr int margin = 4;
        const int row = button_size_ + 12;
        // Buttons appear only if more than four times their letter size is left for the text. With
        // 10 pixels the row is 22, so a height of 71 has them and 70 does not; then the text takes
        // the whole height.
        const bool room = !buttons_.empty() && height - row - 2 * margin > 4 * button_size_;
        text_.resize(0, 0, width, room ? height - row - 2 * margin : height);
        int left = margin;
        fl_font(FL_HELVETICA, button_size_);
        for (Fl_Button* button : buttons_) {
            const int wide = static_cast<int>(fl_width(button->label())) + 10;
            button->resize(left, height - row - margin, wide, row);
            room ? button->show() : button->hide();
            left += wide + margin;
        }
        if (at_end) text_.show_insert_position(); // the newest lines stay in view
    }
    int handle(int event) override {
        // Only now may the window have the keyboard again: had to_end allowed it before mapping,
        // the window manager could have given it the focus. Raising undoes the lowering in to_end.
        if (event == FL_SHOW && std::exchange(returns_, false)) { // the window manager has placed it
            take_keys(true);
            if (request_.comes_up) XRaiseWindow(fl_display, fl_xid(this));
        }
        return Fl_Double_Window::handle(event);
    }
    void set(const std::string& text) {
        // Lines still waiting belong to the text that is being replaced; settle would otherwise
        // append them to the new one.
        added_.clear();
        buffer_.text(text.c_str());
        to_end();
    }
    /// The window takes lines in together: each time costs as much as the text is long.
    void add(const std::string& text) { added_ += text; }
    void settle() {
        if (added_.empty()) return;
        buffer_.append(std::exchange(added_, {}).c_str());
        to_end();
        // The first added text brings the window to the front, later ones leave the order alone. A
        // window on its way back is left to handle(), which raises it when it has been mapped.
        if (std::exchange(untouched_, false) && request_.comes_up && !returns_) show(); // in front of others
    }
    std::string selected() {
        settle();
        // FLTK hands over a copy made with malloc, empty when nothing is selected, and the caller
        // must free it.
        char* text = buffer_.selection_text();
        std::string copy = text;
        std::free(text);
        return copy;
    }

private:
    static constexpr int scroll_bar = 16;
    static constexpr int title_bar = 24;
    // Fractions are dropped: 8 points at 96 dots per inch are 768 / 72, which gives 10.
    static int pixels(int points, int dots_per_inch) { return points * dots_per_inch / 72; }
    /// Until the next text, which brings it back behind the others. They keep the keyboard.
    void put_away() {
        // The hint is set before the window goes, so it already holds when to_end maps the window
        // again. hide() would destroy the X window; withdrawing keeps it, and FLTK still takes it
        // for shown.
        take_keys(false);
        XWithdrawWindow(fl_display, fl_xid(this), fl_screen);
        away_ = true;
    }
    /// Whether the window manager may give it the keyboard.
    void take_keys(bool on) {
        XWMHints hints{};
        hints.flags = InputHint;
        hints.input = on ? True : False;
        XSetWMHints(fl_display, fl_xid(this), &hints);
    }
    void to_end() {
        // Maps the window once, however many texts follow. The rest of the return waits in
        // handle() for FL_SHOW.
        if (std::exchange(away_, false)) {
            XMapWindow(fl_display, fl_xid(this));
            XLowerWindow(fl_display, fl_xid(this));
            returns_ = true;
        }
        text_.insert_position(buffer_.length());
        text_.show_insert_position();
    }

    TextWindowRequest request_;
    int button_size_;
    // No added text has been taken in yet; set() leaves this as it is.
    bool untouched_ = true;
    // The user has closed the window, and no text has come since.
    bool away_ = false;
    // Mapped again by to_end, but FL_SHOW has not arrived yet.
    bool returns_ = false;
    std::string added_; // and not yet taken in
    // Stands before text_, which displays it, and so is destroyed after it.
    Fl_Text_Buffer buffer_;
    Fl_Text_Display text_;
    std::vector<Fl_Button*> buttons_;
};

// arrow and forbidden have no case of their own and get the default cursor.
Fl_Cursor shape(Cursor cursor) {
    switch (cursor) {
    case Cursor::cross:
        return FL_CURSOR_CROSS;
    case Cursor::up_arrow:
        return FL_CURSOR_HAND;
    case Cursor::text:
        return FL_CURSOR_INSERT;
    case Cursor::busy:
        return FL_CURSOR_WAIT;
    case Cursor::question:
        return FL_CURSOR_HELP;
    case Cursor::diagonal_up:
        return FL_CURSOR_NESW;
    case Cursor::diagonal_down:
        return FL_CURSOR_NWSE;
    case Cursor::move:
        return FL_CURSOR_MOVE;
    case Cursor::height:
        return FL_CURSOR_NS;
    case Cursor::width:
        return FL_CURSOR_WE;
    default:
        return FL_CURSOR_DEFAULT;
    }
}

/// A text for the library's boxes, where @ would begin a symbol.
std::string plain(const std::string& latin1) {
    // "a@b" becomes "a@@b", which FLTK draws with a single @. Percent signs need no such care,
    // since the callers pass the result as an argument of "%s".
    std::string text;
    for (const char c : to_utf8(latin1)) text.append(c == '@' ? 2 : 1, c);
    return text;
}

/// Closes the box that stands open while it lives, as "No" or "OK" do, when the run is asked to end: nobody may be
/// there to answer.
class BoxEnd {
public:
    // The box runs an event loop of its own, in which this timeout fires. look() sets it again
    // each time, and the destructor takes it away once the box has returned.
    BoxEnd() { Fl::add_timeout(pause, look); }
    BoxEnd(const BoxEnd&) = delete;
    BoxEnd& operator=(const BoxEnd&) = delete;
    ~BoxEnd() { Fl::remove_timeout(look); }

private:
    static constexpr double pause = 0.1; // seconds
    static void look(void*) {
        // The timeout can also fire when no box is open, hence the test. Hiding the box ends its
        // loop, and fl_choice then returns 0, which is "No".
        if (end_requested() && Fl::modal() != nullptr) Fl::modal()->hide();
        Fl::repeat_timeout(pause, look);
    }
};

class RealDesktop final : public Desktop {
public:
    RealDesktop() {
        instance = this;
        // FLTK takes a plain function here, which cannot capture this, hence instance. It sees
        // events before any window does, and 1 ends them. Shift+Esc must be tested first, or a
        // picture window would swallow it as a plain Esc; in other windows Esc goes on to FLTK's
        // usual handling.
        Fl::event_dispatch([](int event, Fl_Window* window) {
            if (event == FL_KEYBOARD && Fl::event_key() == FL_Escape && Fl::event_state(FL_SHIFT) != 0) {
                instance->abort_key = true;
                return 1;
            }
            // The library would close the window, and with the picture window the run ends.
            if (event == FL_KEYBOARD && Fl::event_key() == FL_Escape && dynamic_cast<PictureWindow*>(window) != nullptr)
                return 1;
            return Fl::handle_(event, window);
        });
    }
    bool attended() const override { return true; }
    Size size() const override { return {Fl::w(), Fl::h()}; }
    int dots_per_inch() const override {
        const char* chosen = XGetDefault(fl_display, "Xft", "dpi");
        // A missing or unreadable setting counts as 0 and, like anything outside 48 to 960, gives
        // way to 96.
        const int dots = chosen == nullptr ? 0 : std::atoi(chosen);
        return dots >= 48 && dots <= 960 ? dots : 96;
    }

    int open_window(WindowRequest request) override {
        // Read here because the request is moved away before the window is shown.
        const bool at_once = request.shown;
        const int number = ++last_;
        auto& window = windows_[number];
        window = std::make_unique<PictureWindow>(*this, number, std::move(request));
        if (at_once) window->show();
        return number;
    }
    void close_window(int number) override { windows_.erase(number); }
    void show_window(int number, bool shown) override {
        if (PictureWindow* w = window(number)) shown ? w->show() : w->hide();
    }
    void place_window(int number, int left, int top, Size size) override {
        if (PictureWindow* w = window(number)) w->resize(left, top, size.width, size.height);
    }
    Size window_size(int number) const override {
        const PictureWindow* w = window(number);
        return w == nullptr ? Size{} : Size{w->w(), w->h()};
    }
    void repaint_window(int number) override {
        if (PictureWindow* w = window(number)) w->redraw();
    }
    void set_cursor(int number, Cursor cursor) override {
        PictureWindow* w = window(number);
        // A cursor belongs to an X window, which exists only once the window is shown; an earlier
        // request is dropped. The flush makes the cursor change at once, even if the program now
        // computes for long without handling events.
        if (w == nullptr || !w->shown()) return;
        w->cursor(shape(cursor));
        XFlush(fl_display);
    }

    int open_text_window(TextWindowRequest request) override {
        text_windows_[++last_] = std::make_unique<TextWindow>(std::move(request), dots_per_inch());
        text_windows_[last_]->show();
        return last_;
    }
    void set_title(int number, const std::string& title) override {
        if (const auto w = text_windows_.find(number); w != text_windows_.end())
            w->second->copy_label(to_utf8(title).c_str());
    }
    void set_text(int number, const std::string& text) override {
        if (const auto w = text_windows_.find(number); w != text_windows_.end()) w->second->set(text);
    }
    void add_text(int number, const std::string& text) override {
        // Nothing is visible yet: the text waits until the window settles, so many short additions
        // cost one update.
        if (const auto w = text_windows_.find(number); w != text_windows_.end()) w->second->add(text);
    }
    std::string selected_text(int number) const override {
        const auto w = text_windows_.find(number);
        return w == text_windows_.end() ? std::string() : w->second->selected();
    }

    void show_box(BoxIcon icon, const std::string& caption, const std::string& text) override {
        show_added_text();
        const BoxEnd end;
        fl_message_title(to_utf8(caption).c_str());
        if (icon == BoxIcon::warning || icon == BoxIcon::error)
            fl_alert("%s", plain(text).c_str());
        else
            fl_message("%s", plain(text).c_str());
    }
    bool ask_yes_or_no(const std::string& caption, const std::string& question) override {
        show_added_text();
        const BoxEnd end;
        fl_message_title(to_utf8(caption).c_str());
        // The buttons count from 0, "No" first, so only a press of "Yes" gives true.
        return fl_choice("%s", "No", "Yes", nullptr, plain(question).c_str()) == 1;
    }
    void beep() override { fl_beep(); }

    void handle_events() override {
        show_added_text();
        do Fl::check();
        while (XEventsQueued(fl_display, QueuedAlready) > 0);
        input.end_late_paste();
        bool settled = false;
        for (const auto& [number, window] : windows_) {
            window->settle_size();
            settled = true;
        }
        // Happens whenever there is a picture window, resized or not, so that what resized() asked
        // to have painted appears now and not at the next call.
        if (settled) Fl::flush();
    }
    void drop_clicks() override {
        // Clicks still on their way from the display are taken in first; otherwise they would
        // arrive after the dropping and answer the new question.
        handle_events();
        Desktop::drop_clicks();
    }
    int connection() const override { return ConnectionNumber(fl_display); }

private:
    static inline RealDesktop* instance = nullptr;
    /// Also before a box: what it speaks of may stand there.
    void show_added_text() {
        for (const auto& [number, window] : text_windows_) window->settle();
    }
    PictureWindow* window(int number) const {
        const auto found = windows_.find(number);
        return found == windows_.end() ? nullptr : found->second.get();
    }

    std::map<int, std::unique_ptr<PictureWindow>> windows_;
    std::map<int, std::unique_ptr<TextWindow>> text_windows_;
    // Both sorts of window draw on this counter, so a number is never used twice; the first is 1.
    int last_ = 0;
};

} // namespace

std::unique_ptr<Desktop> open_display(void (*lost)()) {
    // The library would end the program when the display does not answer.
    Display* display = XOpenDisplay(nullptr);
    if (display == nullptr) return nullptr;
    display_lost = lost;
    fl_open_display(display);
    XSetIOErrorHandler(on_lost_display);
    return std::make_unique<RealDesktop>();
}

} // namespace quav
