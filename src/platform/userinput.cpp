/*
 * Keeps input in order while a paste is under way. Input goes to queue_, from which it is taken,
 * or to behind_paste_ while a pasted text is awaited; the text itself goes straight to queue_, and
 * end_paste then appends what had waited.
 */
#include "platform/userinput.h"

#include <algorithm>
#include <utility>

namespace quav {

UserInput InputQueue::take() {
    // The queue must not be empty; callers ask empty() first.
    const UserInput first = queue_.front();
    queue_.pop_front();
    return first;
}

void InputQueue::add(const UserInput& input) {
    using enum UserInput::Kind;
    if (input.kind == press || input.kind == release) {
        Button& button = buttons_[input.value == 1 ? 0 : 1];
        button.held = input.kind == press;
        // The next event of the button clears the mark, but only a release is swallowed: a new
        // press means that its own release belongs to it.
        if (std::exchange(button.dropped, false) && input.kind == release) return;
    }
    (awaits_paste_ ? behind_paste_ : queue_).push_back(input);
}

void InputQueue::drop_clicks() {
    for (std::deque<UserInput>* inputs : {&queue_, &behind_paste_})
        std::erase_if(*inputs, [](const UserInput& i) {
            return i.kind == UserInput::Kind::press || i.kind == UserInput::Kind::release;
        });
    // A button that is up has no release to come, so nothing more of it is dropped.
    for (Button& button : buttons_) button.dropped = button.held;
}

bool InputQueue::take_interrupt() {
    constexpr int control_c = 3;
    const auto typed = std::find_if(queue_.rbegin(), queue_.rend(), [](const UserInput& i) {
        return i.kind == UserInput::Kind::character && i.value == control_c;
    });
    if (typed == queue_.rend()) return false;
    // base() points just behind the last Ctrl-C, so that goes too, while later input stays.
    queue_.erase(queue_.begin(), typed.base());
    return true;
}

void InputQueue::await_paste(Clock::time_point now) {
    // Asking again during a wait does not start the second anew.
    if (!std::exchange(awaits_paste_, true)) paste_began_ = now;
}

void InputQueue::paste(const UserInput& at, std::string_view latin1) {
    for (std::size_t i = 0; i < latin1.size(); ++i) {
        char c = latin1[i];
        // The \r before it has already stood for this line's end.
        if (c == '\n' && i > 0 && latin1[i - 1] == '\r') continue;
        if (c == '\n') c = '\r';
        UserInput typed = at;
        typed.kind = UserInput::Kind::character;
        typed.value = static_cast<unsigned char>(c);
        queue_.push_back(typed);
    }
    end_paste();
}

void InputQueue::end_late_paste(Clock::time_point now) {
    if (awaits_paste_ && now - paste_began_ >= std::chrono::seconds(1)) end_paste();
}

void InputQueue::end_paste() {
    awaits_paste_ = false;
    queue_.insert(queue_.end(), behind_paste_.begin(), behind_paste_.end());
    behind_paste_.clear();
}

} // namespace quav
