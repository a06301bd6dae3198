/*
 * Draws the two button panels, the status line and the question window from what window_state()
 * holds. Rows stacks labels from the top of a panel down, and clickable wraps what it draws in an
 * action and a number counted from 1, by which a later click can be traced to a button, a field or
 * an answer. DRWQST also writes to the state: it rebuilds the list of answers in step with those
 * numbers and limits the scroll position. DRWSTA shows or hides the option areas according to
 * which status fields are active.
 */
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/colourtable.h"
#include "graphics/picwin/state.h"
#include "graphics/picwin/window.h"
#include "services/text/numbers.h"

#include <algorithm>
#include <array>

namespace quav {

namespace {

constexpr float rows_in_window = 35;
constexpr float text_size = 2.5F; // mm

enum Picture : int { status_picture = 2, question_picture = 4, first_panel_picture = 10, second_panel_picture = 11 };

enum class Frame { none, usual, raised, sunken }; // usual: what an empty answer takes

/// A label as rows show it: shortened, with initial capitals.
std::string label(const std::string& text, bool hyphens) {
    Text<50> shown = text;
    SPLWRD(shown, 18);
    TXTCNV(shown, "Initial");
    std::string words = shown.str();
    // Default texts keep their hyphens, since a number such as -5 would otherwise lose its sign.
    if (!hyphens) std::replace(words.begin(), words.end(), '-', ' ');
    return words;
}

/// Rows from the top of a window down.
class Rows {
public:
    // Only a reference to the panel is kept, so the panel must outlive the rows. A positive start
    // moves the rows up.
    explicit Rows(const PanelPicture& panel, float start = 0) : panel_(panel), start_(start) {}

    void row(const std::string& text, Frame frame, int colour, bool hyphens = false) {
        ++row_;
        const auto [bottom, top] = box(row_, row_);
        frame_box(bottom, top, frame);
        SELCOL(colour);
        if (frame == Frame::usual) CSHEA(0.5F);
        const float left = 5 * panel_.pixel;
        const float width = panel_.width - 10 * panel_.pixel;
        // The text begins 0.15 of the row's height above the bottom of its box.
        LINE(left + 0.01F * width + 2 * panel_.pixel, top - 0.85F * (top - bottom), 0);
        write_plain(label(text, hyphens));
        // The shear is set back here, or it would carry over to the texts that follow.
        if (frame == Frame::usual) CSHEA(0);
    }
    void heading(const std::string& text) { row(text, Frame::none, grey_text_colour); }
    void line() {
        // The groove lies just below the last row: a grey stroke with a light one 3 pixels under
        // it.
        const float y = panel_.height - static_cast<float>(row_) * pitch() + start_ - 2 * panel_.pixel;
        for (const auto& [colour, height] :
             {std::pair<int, float>{grey_text_colour, y}, {light_colour, y - 3 * panel_.pixel}}) {
            SELCOL(colour);
            LINE(0, height, 0);
            LINE(panel_.width, height, 1);
        }
        // Moves the following rows down by 5 pixels to make room for the groove, without using up
        // a row.
        start_ -= 5 * panel_.pixel;
    }
    /// All that is left below.
    void rest(Frame frame) { frame_box(2 * panel_.pixel, box(row_ + 1, row_ + 1).second, frame); }
    // Counts whole rows only; the few pixels taken by grooves are not deducted.
    std::size_t left() const {
        return static_cast<std::size_t>(std::max(rows_in_window - static_cast<float>(row_), 0.F));
    }

private:
    float pitch() const { return panel_.height / rows_in_window; }
    // Gives the bottom and top of a block of rows, counted from 1, with a tenth of the height cut
    // off at both ends. With a height of 350, pixels of 1 and no start, pitch is 10 and row 1
    // spans 341 to 349, which the gap of 0.8 narrows to 341.8 and 348.2.
    std::pair<float, float> box(int first, int last) const {
        const float top = panel_.height - panel_.pixel + start_ - static_cast<float>(first - 1) * pitch();
        const float bottom = panel_.height + panel_.pixel + start_ - static_cast<float>(last) * pitch();
        const float gap = 0.1F * (top - bottom);
        return {bottom + gap, top - gap};
    }
    void frame_box(float bottom, float top, Frame frame) const {
        const float p = panel_.pixel;
        const float left = 5 * p;
        const float right = panel_.width - 5 * p;
        // The usual answer gets two boxes: a sunken frame 2 pixels outside the normal edge and a
        // raised box inside it. Frame::none draws nothing.
        if (frame == Frame::usual) DRWBOX(left - 2 * p, right + 2 * p, top + 2 * p, bottom - 2 * p, sunken_frame);
        if (frame == Frame::usual) DRWBOX(left + p, right - p, top - p, bottom + p, raised_box);
        if (frame == Frame::raised) DRWBOX(left, right, top, bottom, raised_box);
        if (frame == Frame::sunken) DRWBOX(left, right, top, bottom, sunken_box);
    }

    const PanelPicture& panel_;
    float start_;
    int row_ = 0;
};

/// What is drawn in it does something when it is clicked.
template <typename Draw>
void clickable(int action, std::size_t number, Draw draw) {
    // The action is the outer name and the number the inner one; both must be closed after
    // drawing, or later drawing would fall under them too.
    BGNNAM(action);
    BGNNAM(static_cast<int>(number));
    draw();
    ENDNAM();
    ENDNAM();
}

void draw_frame(const PanelPicture& panel) {
    DRWBOX(0, panel.width, panel.height, 0, raised_frame);
    // The rows of a small window have no room for the usual letters.
    const float room = 0.6F * panel.height / rows_in_window;
    // The room is turned into mm by way of the panel's metres. With a height of 1 and metres of
    // 0.1, a row leaves 100 * 0.6 / 35 = 1.7 mm, so the letters shrink from 2.5 to 1.7.
    TXTSIZ(std::min(text_size, 1000 * panel.metres * room));
}

void draw_button(Rows& rows, std::size_t number) {
    const PictureWindow& w = window_state();
    const Button& button = w.buttons[number];
    // While a place is asked for, only buttons that end the command count as ready. Otherwise a
    // learned button is ready only at the prompt #. This decides the colour alone: a grey button
    // keeps its click names.
    const bool ready = w.asks_for_place
                           ? ends_command(button)
                           : !waits_for_main_prompt(button) && (button.kind != ButtonKind::learned || w.prompt == "#");
    const int action = button.kind == ButtonKind::learn    ? press_learn
                       : button.kind == ButtonKind::toggle ? press_toggle
                                                           : press_button;
    clickable(action, number + 1, [&] {
        rows.row(button.name, button.pressed ? Frame::sunken : Frame::raised, ready ? text_colour : grey_text_colour);
    });
}

void draw_first_panel() {
    const PictureWindow& w = window_state();
    const PanelPicture panel(first_panel, first_panel_picture);
    draw_frame(panel);
    Rows rows(panel, panel.pixel);
    rows.heading("View:");
    // The buttons are grouped by kind here, whatever their order in the list, but each is still
    // numbered by its index in the whole list.
    for (const ButtonKind kind : {ButtonKind::view, ButtonKind::learn, ButtonKind::misc})
        for (std::size_t i = 0; i < w.buttons.size(); ++i) {
            if (w.buttons[i].kind != kind) continue;
            // The learn button opens the second group, so the groove and the heading are drawn
            // just before it.
            if (kind == ButtonKind::learn) {
                rows.line();
                rows.heading("Misc:");
            }
            draw_button(rows, i);
        }
    if (w.fields.empty()) return;
    rows.line();
    rows.heading("Select:");
    for (std::size_t i = 0; i < w.fields.size(); ++i)
        clickable(choose_status_field, i + 1, [&] {
            // The two states are shown apart: the frame tells whether the field is pickable, the
            // colour whether it is active.
            rows.row(w.fields[i].text, w.fields[i].pickable ? Frame::sunken : Frame::raised,
                     w.fields[i].active ? text_colour : grey_text_colour);
        });
}

void draw_second_panel() {
    const PictureWindow& w = window_state();
    const PanelPicture panel(second_panel, second_panel_picture);
    draw_frame(panel);
    Rows rows(panel, panel.pixel);
    // Here the order of the list is the order on the panel, so headings and lines stand where they
    // were put among the buttons. The kinds that belong to the first panel are passed over.
    for (std::size_t i = 0; i < w.buttons.size(); ++i) {
        const Button& button = w.buttons[i];
        switch (button.kind) {
        case ButtonKind::command:
        case ButtonKind::learned:
            draw_button(rows, i);
            break;
        case ButtonKind::toggle:
            if (button.shown) draw_button(rows, i);
            break;
        case ButtonKind::heading_below_line:
            rows.line();
            [[fallthrough]];
        case ButtonKind::heading:
            rows.heading(button.name);
            break;
        case ButtonKind::line:
            rows.line();
            break;
        default:
            break;
        }
    }
}

struct TextBox { // corners, from the lower left one around
    std::array<float, 4> xs{};
    std::array<float, 4> ys{};
};

/// What a text covers that is written from (0, y).
TextBox box_of(const std::string& text, float y) {
    float length = 0;
    int lines = 0;
    DATCXC(plain(text), length, lines);
    TextBox box;
    float x_end = 0;
    float y_end = 0;
    // For the callers, xs[1] is the right end of the text, ys[0] its lower edge and ys[2] its
    // upper edge. The result depends on the text size in force, so that has to be set before.
    DATCBX(0, y, length, 1, x_end, y_end, box.xs, box.ys);
    return box;
}

/// A text behind a prompt, without so much of its beginning that the end is in the window: there the user types.
std::string with_end_in(const PanelPicture& panel, const std::string& prompt, const std::string& text) {
    constexpr std::size_t step = 10;
    std::string shown = prompt + text;
    // Each round cuts 10 more characters from the beginning if the text is still too long. Of 35
    // characters, 25, 15 and at last 5 remain, behind the whole prompt and three dots. The last
    // cut is not measured again, and a text of up to 10 characters is never cut.
    for (std::size_t left_out = step; left_out < text.size(); left_out += step) {
        if (box_of(shown, 0).xs[1] < panel.width - 8 * panel.pixel) break;
        shown = prompt + "... " + text.substr(left_out);
    }
    return shown;
}

/// A field for what is typed, behind the prompt that has just been written from (0, y).
void draw_input_field(const PanelPicture& panel, const std::string& prompt, float y) {
    const auto [xs, ys] = box_of(prompt, y);
    const float left = xs[1] + 4 * panel.pixel;
    // The field ends where the hover text begins. Behind a prompt that reaches further, it shrinks
    // to no width instead of running backwards.
    const float right = std::max(0.75F * panel.width, left);
    SELCOL(grey_text_colour);
    LINE(left, ys[2], 0);
    LINE(left, ys[0], 1);
    LINE(right, ys[0], 1);
    SELCOL(light_colour);
    LINE(right, ys[2], 1);
    LINE(left, ys[2], 1);
}

/// Writes words over the right quarter of the status line, as many as there is room for.
void HOVTXT(const PanelPicture& panel, const std::string& words) {
    const float left = 0.75F * panel.width;
    const float margin = 4 * panel.pixel;
    DRWBOX(left + 2 * panel.pixel, panel.width, panel.height, 0, flat_box);
    std::string shown = words;
    // Drops one word after another from the end until the rest fits: "a b c" becomes "a b ..." and
    // then "a ...". A text without a blank is kept whole.
    for (std::size_t end = words.rfind(' ');
         end != std::string::npos && box_of(shown, 0).xs[1] > panel.width - left - 2 * margin;
         end = words.rfind(' ', end - 1))
        shown = words.substr(0, end) + " ...";
    SELCOL(text_colour);
    LINE(left + margin, 0.55F * panel.height, 0);
    write_plain(shown);
}

/// @param field  where nothing is typed yet, whether there is one for it
void draw_status(const std::string& title, const std::string& prompt, const std::string& typed, bool field = true) {
    const PanelPicture panel(status_window, status_picture);
    TXTSIZ(text_size);
    std::array<float, 2> sizes{};
    // Read after TXTSIZ, since the height in sizes[1] sets the distance from the title to the
    // prompt below it.
    DATCHR({}, 0, sizes, 2);
    const float margin = 4 * panel.pixel;
    const float y = 0.55F * panel.height;
    SELCOL(text_colour);
    LINE(margin, y, 0);
    write_plain(with_end_in(panel, "", title));
    LINE(margin, y - sizes[1], 0);
    write_plain(typed.empty() ? prompt : with_end_in(panel, prompt + " ", typed));
    // The same blank is added to the prompt as in front of typed text, so the field begins where
    // typing will appear.
    if (typed.empty() && field) draw_input_field(panel, prompt + " ", y - sizes[1]);
    // Comes last because its flat box has to cover the end of a long title.
    if (!window_state().hover_text.empty()) HOVTXT(panel, window_state().hover_text);
}

/// The alternatives in the order in which they are shown: what ends or deletes stands last.
std::vector<std::size_t> order_of(const WindowQuestion& question) {
    // Indices are sorted instead of words, because default_index refers to the order in which the
    // alternatives were given.
    std::vector<std::size_t> order(question.alternatives.size());
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
    // Ordinary words rank 0 and the four special ones 1 to 4. So EXIT, B, END, A comes out as A,
    // B, END, EXIT.
    const auto rank = [&](std::size_t i) {
        constexpr std::array<std::string_view, 4> last = {"END", "#", "DELETE", "EXIT"};
        const auto place = std::find(last.begin(), last.end(), question.alternatives[i]);
        return place == last.end() ? 0 : place - last.begin() + 1;
    };
    if (question.sorted)
        std::stable_sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) {
            if (rank(a) != rank(b)) return rank(a) < rank(b);
            // Ordinary words are sorted by the alphabet. Equal special words compare as equal, and
            // the stable sort leaves them in their given order.
            return rank(a) == 0 && question.alternatives[a] < question.alternatives[b];
        });
    return order;
}

} // namespace

void DRWPAN() {
    draw_first_panel();
    draw_second_panel();
}

void DRWSTA(const std::string& typed) {
    const PictureWindow& w = window_state();
    draw_status(w.status_line, w.prompt, typed);
    const bool active = std::any_of(w.fields.begin(), w.fields.end(), [](auto& field) { return field.active; });
    // Without an active field no option area has anything to answer, so all of them are hidden.
    if (!active) return HIDOPA();
    for (const StatusField& field : w.fields)
        if (field.active) SHWOPA(field.identifier);
}

void DRWASK(const std::string& title, const std::string& prompt, const std::string& typed) {
    draw_status(title, prompt, typed);
}

void draw_request_for_place() {
    // Only a click is expected here, so there is no input field, and the option areas are hidden.
    draw_status(window_state().status_line, "Click in the picture, or on .. to end", "", false);
    HIDOPA();
}

void DRWQST() {
    PictureWindow& w = window_state();
    const WindowQuestion& question = w.question;
    // Emptied before the test for a missing question, so the answers of the last one do not stay
    // behind.
    w.answers.clear();
    const PanelPicture panel(question_window, question_picture);
    if (question.kind == WindowQuestion::Kind::none) return;
    draw_frame(panel);
    Rows rows(panel);
    // An empty line takes the default whole, however long it is.
    const auto answer = [&](const std::string& given, const std::string& shown, Frame frame, bool hyphens) {
        // The answer is stored first, so the size of the list is its number, counted from 1. What
        // is given may differ from what is shown: the default gives an empty line.
        w.answers.push_back(given);
        clickable(choose_alternative, w.answers.size(), [&] { rows.row(shown, frame, text_colour, hyphens); });
    };
    if (question.kind == WindowQuestion::Kind::value) {
        rows.row("Give " + question.value_kind, Frame::none, text_colour);
        if (question.default_index == 0)
            answer("", question.default_text.empty() ? "' '" : question.default_text, Frame::usual, true);
    } else {
        // Only default index 0 means that an empty line takes this text. With another index the
        // text is offered as a plain answer and has to be given in full.
        if (question.show_default && !question.default_text.empty())
            answer(question.default_index == 0 ? "" : question.default_text, question.default_text,
                   question.default_index == 0 ? Frame::usual : Frame::raised, true);
        const std::vector<std::size_t> order = order_of(question);
        // One row is set aside for the area at the bottom. Without a default row above, 34 of the
        // 35 are left.
        const std::size_t room = rows.left() - 1;
        const bool longer = order.size() > room;
        w.rows = order.size();
        // A long list gives up one more row to the scroll button. With 50 alternatives and room
        // for 34, 33 are shown at a time: first rows 0 to 32, and the position is limited to 50 -
        // 34 + 1 = 17, which shows 17 to 49. A list that fits starts at 0 again.
        w.first_row = longer ? std::min(w.first_row, order.size() - room + 1) : 0;
        w.end_row = longer ? std::min(w.first_row + room - 1, order.size()) : order.size();
        for (std::size_t i = w.first_row; i < w.end_row; ++i) {
            // The default index counts from 1 in the given order, so it is compared with the
            // original index and not with the row.
            const bool usual = static_cast<int>(order[i]) + 1 == question.default_index;
            const std::string& word = question.alternatives[order[i]];
            answer(usual ? "" : word, word, usual ? Frame::usual : Frame::raised, false);
        }
        if (longer)
            clickable(scroll_list, 1, [&] {
                rows.row(w.end_row < order.size() ? "More below" : "Back to top", Frame::raised, grey_text_colour);
            });
    }
    // If an empty line would take a default, all the space left below becomes a button for it.
    // Otherwise the same box is drawn without click names.
    const bool takes_default = question.default_index > 0 || (question.default_index == 0 && question.show_default);
    if (takes_default) {
        w.answers.emplace_back();
        clickable(choose_alternative, w.answers.size(), [&] { rows.rest(Frame::raised); });
    } else {
        rows.rest(Frame::raised);
    }
}

} // namespace quav
