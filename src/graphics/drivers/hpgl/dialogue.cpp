#include "graphics/drivers/hpgl/hpgl.h"

#include "platform/interrupts.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

// What a plotter is asked, and the waits for its sheets and pens.

namespace quav {

namespace {

constexpr int point_ready = 4; // bits of a status
constexpr int polling_time = 500;

} // namespace

/// A line from the plotter. An empty one means that nobody answers, and nobody is asked any more.
std::string Hpgl::read_line() {
    constexpr int longest = 80;
    file_.flush();
    if (!alone_ && on_terminal()) alone_ = !wait_for_terminal();
    std::array<std::int32_t, longest> characters{};
    const int count = alone_ ? 0 : FDREAD(descriptor_, characters, longest);
    if (count == 0) alone_ = true;
    std::string line;
    for (int i = 0; i < count; ++i) line += static_cast<char>(characters[static_cast<std::size_t>(i)] & 127);
    return line;
}

/// Takes a line of numbers: three are a point that was pointed at, four the sheet's limits, others a status, which is
/// the result. A number has its sign only with something behind it.
int Hpgl::read_reply() {
    constexpr char acknowledged = 6;
    const std::string line = read_line();
    if (line.empty() || line[0] == acknowledged) return 0;
    constexpr int most = 1000000;
    std::array<int, 4> numbers{};
    std::size_t n = 0;
    int sign = 1;
    for (const char c : line) {
        if (c == '-') {
            sign = -1;
        } else if (c >= '0' && c <= '9') {
            if (n < numbers.size()) numbers[n] = std::min(numbers[n] * 10 + (c - '0'), most);
        } else {
            if (n < numbers.size()) numbers[n] *= std::exchange(sign, 1);
            ++n;
        }
    }
    if (n == 2) {
        digitised_ = {numbers[0], numbers[1]};
        digitised_pen_ = numbers[2];
        pen_down_ = digitised_pen_ != 0;
    }
    if (n == 3) limits_ = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return n >= 1 && n <= 3 ? 0 : numbers[0];
}

int Hpgl::ask(std::string_view question) {
    put(question);
    return read_reply();
}

void Hpgl::pause(int milliseconds) const {
    if (!alone_) pass_time(milliseconds);
}

/// Waits until a point is entered at the plotter; also how its user tells that a sheet or a pen is changed.
void Hpgl::digitise() {
    if (pen_down_) put("PU");
    pen_down_ = false;
    put("DP;");
    file_.flush();
    do pause(polling_time);
    while ((ask("OS;") & point_ready) == 0 && !alone_);
    if (!alone_) ask("OD;");
}

/// The limits of the sheets that a plotter which is not asked may have.
Hpgl::Limits Hpgl::paper_limits() const {
    if (model_ == 7475) return paper_ == 3 ? Limits{0, 0, 16158, 11040} : Limits{0, 0, 11040, 7721};
    if (model_ == 7550) return paper_ == 3 ? Limits{0, 0, 15970, 10870} : Limits{0, 0, 10870, 7600};
    const auto around = [](int x, int y) { return Limits{-x, -y, x, y}; };
    switch (paper_) {
    case 0:
        return around(22790, 16340);
    case 1:
        return around(15720, 11360);
    case 2:
        return model_ == 7580 ? around(10880, 7860) : around(7475, 11385);
    case 3:
        return around(7380, 5430);
    case 4:
        return around(3300, 5430);
    default: // half the width and height in units of 5 mm, in two digits each
        constexpr int largest = 9999;
        const int sizes = std::clamp(paper_, -largest, largest);
        return around(200 * (sizes / 100), 200 * (sizes % 100));
    }
}

/// Takes over the size of the sheet that is in the plotter.
void Hpgl::take_limits() {
    constexpr int busy = 16 | 32;
    constexpr int ready = 8;
    if (!alone_ && model_ >= 7550) {
        ask("\x1B.L");
        for (int status = ask("\x1B.O"); !alone_ && ((status & busy) != 0 || (status & ready) == 0);
             status = ask("\x1B.O"))
            pause(polling_time);
    }
    if (!alone_) ask("OH;");
    if (alone_ && limits_ == Limits{}) limits_ = paper_limits();

    const auto width = static_cast<float>(std::abs(limits_.x1 - limits_.x2));
    const auto height = static_cast<float>(std::abs(limits_.y1 - limits_.y2));
    const float side = std::max(1.0F, std::min(width, height));
    if (model_ >= 7580)
        map_.set_paper(side, static_cast<float>(std::min(limits_.x1, limits_.x2)),
                       static_cast<float>(std::min(limits_.y1, limits_.y2)));
    else
        map_.set_paper(side, 0, 0);
    const float metres = side * (model_ == 7475 ? 2.4875622e-5F : 2.5e-5F);
    sheet_ = {width / side, height / side, 10000, metres, 1 / side, 0.6F};
    coordinates_ = Coordinates::absolute;
    if (!fitted_dashes_) return;
    written_line_code_ = -1;
    const auto usable = [&](float sides) { return sides * 100 * metres - 3; }; // in centimetres
    pattern_length_ = model_ > 7550         ? 50 / std::hypot(usable(sheet_[0]), usable(sheet_[1]))
                      : limits_.y2 <= 10000 ? 1.623F
                                            : 1.099F;
}

/// Changes the sheet and the pen before something is drawn.
void Hpgl::set_up() {
    setup_due_ = false;
    if (model_ >= 7550 && pen_down_) {
        put("PU");
        interrupt_steps();
        pen_down_ = false;
    }
    if (std::exchange(page_due_, false)) next_page();
    if (std::exchange(pen_due_, false) && wanted_pen_ != pen_) {
        pen_ = wanted_pen_;
        select_pen();
    }
}

void Hpgl::next_page() {
    if (model_ <= 7475) {
        if (alone_) return;
        pen_ = -1;
        go_to({}, false);
        coordinates_ = Coordinates::absolute;
        digitise();
        return;
    }
    if (model_ == 7550)
        put("PG1;");
    else if (feeds_itself_)
        put(model_ == 9001 ? "AH;" : "PG;");
    else
        put("NR;");
    file_.flush();
    if (feeds_itself_) {
        while (!alone_) {
            pause(polling_time);
            if ((ask("\x1B.O") & point_ready) != 0) break;
        }
    }
    take_limits();
}

void Hpgl::select_pen() {
    if (model_ == 7470) {
        go_to({0, 3820}, false);
        exchange_pen();
        pending_ = Pending::move;
        return;
    }
    if (model_ <= 7475) go_to({}, false);
    put("SP" + std::to_string(wanted_pen_));
    interrupt_steps();
    if (model_ <= 7475) pending_ = Pending::move;
}

/// The 7470 holds two pens; all others its user puts in and takes out.
void Hpgl::exchange_pen() {
    if (by_hand_) {
        coordinates_ = Coordinates::absolute;
        digitise();
        by_hand_ = wanted_pen_ > pens_;
        if (by_hand_) return;
    }
    put("SP");
    if (wanted_pen_ <= pens_) {
        put(wanted_pen_);
        interrupt_steps();
        return;
    }
    coordinates_ = Coordinates::absolute;
    digitise();
    by_hand_ = true;
}

} // namespace quav
