#pragma once
#include <chrono>
#include <deque>
#include <string_view>

namespace quav {

/// What the user did in a window with a picture.
struct UserInput {
    enum class Kind { press, release, move, wheel, character, function_key, other_key };
    Kind kind = Kind::move;
    int window = 0;
    int x = 0; // the pointer, in pixels from the window's upper left corner
    int y = 0;
    /// Button 1 left, 2 right; character in Latin-1; function key from 1; other key by the codes of `Key`; steps of the
    /// wheel, down is positive.
    int value = 0;
    bool shift = false;
    bool caps_lock = false;
    bool control = false;
    bool alt = false;
};

enum Key : int {
    page_up = 33,
    page_down,
    end_key,
    home,
    left_key,
    up_key,
    right_key,
    down_key,
    insert = 45,
    delete_key
};

/// What the user did and nobody has taken yet, the oldest first.
class InputQueue {
public:
    using Clock = std::chrono::steady_clock;

    bool empty() const { return queue_.empty(); }
    UserInput take();
    void clear() { queue_.clear(); }
    void add(const UserInput& input);

    /// Forgets clicks that were made until now, also one whose button is still held: what they were meant for may not
    /// be there any more.
    void drop_clicks();
    /// Whether Ctrl-C was typed, which also drops what came before it.
    bool take_interrupt();

    /// The user pastes. The text comes later; what is done until then belongs behind it, and waits for a second.
    void await_paste(Clock::time_point now = Clock::now());
    /// The pasted text is typed where `at` says. Each end of a line is the return key.
    void paste(const UserInput& at, std::string_view latin1);
    /// To be called now and then: ends the wait for a text that does not come.
    void end_late_paste(Clock::time_point now = Clock::now());

private:
    void end_paste();

    std::deque<UserInput> queue_;
    std::deque<UserInput> behind_paste_;
    bool awaits_paste_ = false;
    Clock::time_point paste_began_;
    struct Button {
        bool held = false;
        bool dropped = false; // its press; the release then goes the same way
    };
    Button buttons_[2];
};

} // namespace quav
