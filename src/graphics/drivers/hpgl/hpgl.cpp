/*
 * Opens a plotter on a descriptor, greets it, fits sheets and pens to the pictures and puts
 * everything away at the end. clear, set_colour and begin_picture write nothing: they set
 * page_due_, pen_due_ and setup_due_, and the next output makes the changes through
 * prepare_output. What writes outside a drawing, such as finish, calls just switch_plotter, so it
 * causes no change of sheet or pen. Once alone_ is true it stays so, and the waits and questions
 * that depend on it fall away for the rest of the device's life.
 */
#include "graphics/drivers/hpgl/hpgl.h"

#include "graphics/drivers/shared/numbers.h"

#include <algorithm>
#include <cstdlib>
#include <unistd.h>
#include <utility>

namespace quav {

namespace {

struct Plotter {
    int type;
    int model;
    int pens;
};
constexpr std::array<Plotter, 5> plotters = {{{4, 7475, 6}, {9, 7470, 2}, {18, 7580, 8}, {80, 7550, 8}, {83, 7440, 8}}};

// The search leaves out the last entry and returns it when nothing else matches, so the result
// always refers to an entry, and type 83 gets the 7440.
const Plotter& plotter_of(int type) {
    return *std::find_if(plotters.begin(), plotters.end() - 1, [&](const Plotter& p) { return p.type == type; });
}

} // namespace

template <int type>
std::unique_ptr<Device> open_hpgl(const OpenOptions& options) {
    return std::make_unique<Hpgl>(type, options);
}
// The template's body is in this file, so other files can open just the types instantiated here.
template std::unique_ptr<Device> open_hpgl<4>(const OpenOptions&);
template std::unique_ptr<Device> open_hpgl<9>(const OpenOptions&);
template std::unique_ptr<Device> open_hpgl<18>(const OpenOptions&);
template std::unique_ptr<Device> open_hpgl<80>(const OpenOptions&);
template std::unique_ptr<Device> open_hpgl<83>(const OpenOptions&);

PictureSetup hpgl_file_pictures(const PictureWishes&) {
    constexpr int asks_nothing = 1;
    constexpr int a4 = 4;
    PictureSetup setup;
    setup.options.integers = {0, 0, asks_nothing, a4};
    return setup;
}

// Initialisers read members that the header declares earlier: alone_ needs descriptor_,
// pattern_length_ needs fitted_dashes_. The descriptor is at least 1. On the terminal's line,
// answers are expected only if standard input is a terminal too. Models up to 7475 start with a
// sheet due, so their first output waits for one if somebody answers.
Hpgl::Hpgl(int type, const OpenOptions& options)
    : MappedDevice(7649), type_(type), model_(plotter_of(type).model), pens_(plotter_of(type).pens),
      descriptor_(std::max({options.integers[0], options.variant, 1})), file_(descriptor_),
      alone_(options.integers[2] != 0 || (on_terminal() && isatty(STDIN_FILENO) != 1)),
      fitted_dashes_(options.integers[5] == 0), pattern_length_(fitted_dashes_ ? 1.623F : 2),
      setup_due_(model_ <= 7475), page_due_(model_ <= 7475) {
    width_fraction_ = height_fraction_ = 0.67F;
    choose_paper(options);
    greet();
    end_burst();
}

/// What a plotter that is not asked has: its sheet, and the model of the large ones.
void Hpgl::choose_paper(const OpenOptions& options) {
    const int paper = options.integers[3];
    const int wanted = options.integers[4];
    if (type_ == 4 || type_ == 80) paper_ = std::clamp(paper, 3, 4);
    if (!alone_) return;
    if (type_ == 83) extended_ = paper == 1;
    if (type_ != 18) return;
    // -7586 is a 7586 that does not feed itself. With one of these models paper 0 is a size of its
    // own; without one it becomes 1.
    if (wanted == 7586 || wanted == -7586 || wanted == 7585 || wanted == 9001) {
        model_ = std::abs(wanted);
        paper_ = paper >= 0 ? paper : 1;
        feeds_itself_ = wanted == 7586 || wanted == 9001;
    } else {
        paper_ = paper > 0 ? paper : 1;
    }
}

void Hpgl::greet() {
    constexpr int loaded = 1;
    switch_plotter(true);
    put("\x1B.I30;;17:");
    file_.flush();
    pause(500);
    put("\x1B.N;19:\x1B.M;0;10:");
    file_.flush();
    pause(500);
    if (model_ == 7550 && !alone_) {
        put("\x1B.T;;;;1000:\x1B.L");
        // The reply itself is dropped, but an empty one sets alone_, and nothing below asks any
        // more.
        read_line();
    }
    put("DF");
    if (model_ >= 7550) put("AP7CA5");
    put("DT\aVS;");
    if (model_ == 7440 && !alone_) {
        put("OO;");
        const std::string features = read_line();
        // With single digits between commas, character 8 is the fifth value: the last 1 in
        // 0,1,0,0,1.
        extended_ = features.size() > 8 && features[8] == '1';
    }
    if (model_ == 7550) put("CV0;");
    if (model_ >= 7580 && !alone_) {
        feeds_itself_ = (ask("\x1B.O") & loaded) != 0;
        // alone_ is tested again because the question above may have gone unanswered. Then no
        // sheet is due, and take_limits falls back on paper_limits.
        page_due_ = setup_due_ = !feeds_itself_ && !alone_;
    }
    // A larger plotter with a sheet due is measured later, by next_page. The 7440 and 7470 keep
    // the initial values of sheet_.
    if (model_ >= 7475 && (model_ <= 7550 || !page_due_)) take_limits();
}

void Hpgl::put(float value) {
    put(plotter_real(value));
}

void Hpgl::switch_plotter(bool on) {
    if (on == on_) return;
    // The 7440 gets neither code, but on_ is kept for it all the same.
    const bool has_switch = model_ != 7440;
    if (has_switch && on) pause(500);
    if (has_switch) put(on ? "\x1B.(" : "\x1B.)");
    file_.flush();
    on_ = on;
}

/// On the terminal's line a plotter listens only while it is drawing.
void Hpgl::end_burst() {
    if (on_terminal())
        switch_plotter(false);
    else
        file_.flush();
}

void Hpgl::prepare_output() {
    switch_plotter(true);
    if (setup_due_) set_up();
}

void Hpgl::prepare_data() {
    if (!page_due_ || model_ < 7550) return;
    // The caller wants the size of the sheet that is due, so it is fetched now; the pen's change
    // is set aside meanwhile and stays noted.
    const bool pen_due = std::exchange(pen_due_, false);
    prepare_output();
    pen_due_ = pen_due;
    if (picture_ == 0) end_burst();
}

void Hpgl::data(std::span<int> integers, std::span<float> reals) const {
    const std::array<int, 24> whole = {0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 33, 1, draws_arcs() ? 1 : 0, 1, 0, pens_};
    // A shorter span gets as many values as it holds, an empty one none.
    std::copy_n(whole.begin(), std::min(whole.size(), integers.size()), integers.begin());
    std::copy_n(sheet_.begin(), std::min(sheet_.size(), reals.size()), reals.begin());
}

// Two calls with no output between them cost one sheet.
void Hpgl::clear(int) {
    page_due_ = setup_due_ = true;
}

void Hpgl::finish() {
    // by_hand_ is static, so a device opened later still knows that the holder has the user's pen.
    if (by_hand_) return; // the user takes it out
    switch_plotter(true);
    put("SP");
    if (model_ < 7500) {
        // SP has ended the list of steps, so go_to must not go on with a comma.
        interrupt_steps();
        go_to({}, false);
    } else if (model_ == 7550 || feeds_itself_) {
        put(model_ == 9001 ? "AH" : "PG");
    } else {
        put("NR");
    }
    put(";");
    switch_plotter(false);
}

void Hpgl::begin_picture(int identifier) {
    coordinates_ = Coordinates::absolute;
    line_code_ = 1;
    dash_scale_ = 1;
    wanted_pen_ = 1;
    setup_due_ = pen_due_ = true;
    picture_ = identifier;
}

void Hpgl::end_picture() {
    switch_plotter(true);
    put("PU;");
    pen_down_ = false;
    end_burst();
    picture_ = 0;
}

// The result is the locator's place among the tools, counted from 1: {5, 201} gives 2. It is 0 if
// 201 is not among them or nobody answers, also when the answers stop during the wait.
int Hpgl::wait(std::span<const int> tools, float) {
    constexpr int locator = 201;
    const auto found = std::find(tools.begin(), tools.end(), locator);
    if (alone_ || found == tools.end()) return 0;
    prepare_output();
    digitise();
    pending_ = Pending::move;
    coordinates_ = Coordinates::absolute;
    if (picture_ == 0) end_burst();
    return alone_ ? 0 : static_cast<int>(found - tools.begin()) + 1;
}

void Hpgl::read_tool(int tool, std::span<int> integers, std::span<float> reals, int&) {
    constexpr int locator = 201;
    constexpr int line = 921;
    if (tool == locator) {
        // On a sheet that starts at 0,0 with a shorter side of 10870, the point 5435,1087 becomes
        // 0.5,0.1.
        const Point point = map_.ndc({static_cast<float>(digitised_.x), static_cast<float>(digitised_.y), 0});
        if (!integers.empty()) integers[0] = digitised_pen_;
        if (!reals.empty()) reals[0] = point.x;
        if (reals.size() > 1) reals[1] = point.y;
    }
    if (tool == line && !integers.empty()) {
        const std::string reply = read_line();
        std::copy_n(reply.begin(), std::min(reply.size(), integers.size()), integers.begin());
    }
}

void Hpgl::write_tool(int tool, std::span<const int> integers, std::span<const float> reals) {
    constexpr int speed = 912;
    constexpr int characters = 920;
    const auto put_if_given = [&](std::size_t i) {
        if (reals.size() > i) put(static_cast<int>(reals[i]));
    };
    if (tool == speed) {
        switch_plotter(true);
        put("VS");
        put_if_given(0);
        if (model_ >= 7550) {
            put("AS");
            put_if_given(1);
        }
        put(";");
    }
    if (tool == characters && !integers.empty()) {
        switch_plotter(true);
        for (const int character : integers) put(std::string(1, static_cast<char>(character)));
        file_.flush();
        pause(1000);
    }
    end_burst();
    // The characters may have been instructions that moved the pen, so the next line first returns
    // to current_, by absolute coordinates.
    coordinates_ = Coordinates::absolute;
    pending_ = Pending::move;
}

} // namespace quav
