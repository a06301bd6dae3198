/*
 * Records drawing calls between begin_picture and end_picture and replays them on the screen
 * device, which is always left at the unit viewport and window. Points are therefore converted
 * once, by ndc(), when they are recorded. Hiding, highlighting or removing a visible picture
 * replays its window. Picking fills a queue of hits, which next_hit() empties and which new or
 * removed pictures make void.
 */
#include "graphics/kernel/picturestore.h"

#include <algorithm>
#include <utility>

namespace quav {

namespace {

/// In which window coordinates are NDC.
const Box unit_box = {};

} // namespace

PictureStore::PictureStore(std::unique_ptr<Device> screen) : screen_(std::move(screen)) {
    // The callback holds this object's address, so the store must stay where it is as long as the
    // screen lives.
    screen_->set_redraw([this](int window) { redraw(window); });
    screen_->set_viewport(unit_box);
    screen_->set_window(unit_box);
}

int PictureStore::status() {
    return status_ != 0 ? std::exchange(status_, 0) : screen_->status();
}

/// Whether the device has just refused what it was told.
bool PictureStore::refused() {
    // Reading the screen's status may clear it, so it is kept here until status() hands it on,
    // once.
    if (status_ == 0) status_ = screen_->status();
    return status_ != 0;
}

// What the kernel says of pictures

StoredPicture* PictureStore::find(int identifier) {
    const auto found = by_identifier_.find(identifier);
    return found == by_identifier_.end() ? nullptr : &*found->second;
}

void PictureStore::remove(int identifier) {
    const auto found = by_identifier_.find(identifier);
    if (found == by_identifier_.end()) return;
    hits_.clear();
    // Copied now, because the picture is gone once it has been erased. The redraw comes last, so
    // that it no longer finds it.
    const int window = found->second->window;
    const bool seen = found->second->visible;
    if (&*found->second == open_) open_ = nullptr; // what is still drawn of it goes nowhere
    pictures_.erase(found->second);
    by_identifier_.erase(found);
    if (seen) redraw(window);
}

void PictureStore::show(int identifier, bool visible) {
    StoredPicture* picture = find(identifier);
    // The exchange stores the new value and yields the old one, so setting the same value again
    // costs no redraw.
    if (picture == nullptr || std::exchange(picture->visible, visible) == visible) return;
    redraw(picture->window);
}

void PictureStore::highlight_picture(int identifier, int colour) {
    StoredPicture* picture = find(identifier);
    if (picture == nullptr || std::exchange(picture->highlight, colour) == colour) return;
    redraw(picture->window);
}

std::size_t PictureStore::words_in(int buffer_number) const {
    std::size_t bytes = 0;
    for (const StoredPicture& picture : pictures_)
        if (picture.buffer == buffer_number)
            bytes += sizeof(picture) + picture.calls.size() * sizeof(picture.calls.front());
    return bytes / 4;
}

// Drawing

void PictureStore::begin_picture(int identifier) {
    hits_.clear();
    // The window is fixed here: selecting another one later does not move the picture. List nodes
    // stay in place, so open_ and the iterators in the map outlive changes to other pictures.
    pictures_.push_back({.identifier = retained ? identifier : 0, .window = window_, .buffer = buffer});
    open_ = &pictures_.back();
    if (retained) by_identifier_[identifier] = std::prev(pictures_.end());
}

void PictureStore::end_picture() {
    // Null when the picture was removed while open; then nothing is drawn.
    const StoredPicture* done = std::exchange(open_, nullptr);
    if (done != nullptr && done->visible) draw(*done);
}

Point PictureStore::ndc(Point p) const {
    const auto convert = [](float value, const Axis& window, const Axis& viewport) {
        // With a window from 0 to 10 and a viewport from 0 to 1 the scale is 0.1, and 2 becomes 2
        // * 0.1 + (0.5 - 5 * 0.1) = 0.2. The window's extent must not be zero.
        const float scale = viewport.extent / window.extent;
        return value * scale + (viewport.centre - window.centre * scale);
    };
    return {convert(p.x, window_box_[0], viewport_box_[0]), convert(p.y, window_box_[1], viewport_box_[1]), 0};
}

void PictureStore::draw(const StoredPicture& picture) {
    screen_->select_window(picture.window);
    screen_->begin_picture(picture.identifier);
    if (picture.highlight != 0) screen_->highlight(true, picture.highlight);
    picture.draw_on(*screen_);
    if (picture.highlight != 0) screen_->highlight(false, 0);
    screen_->end_picture();
    // Replaying must not change which window the application has selected.
    if (picture.window != window_) screen_->select_window(window_);
}

void PictureStore::redraw(int window) {
    screen_->clear_for_redraw(window);
    // The open picture is left out, as its list is incomplete; end_picture draws it.
    std::vector<const StoredPicture*> shown;
    for (const StoredPicture& picture : pictures_)
        if (picture.visible && &picture != open_ && (window == 0 || picture.window == window))
            shown.push_back(&picture);
    // Low priorities go first and so end up behind. Equal ones keep the order in which they were
    // drawn: priorities 0, 5, 0 are drawn first, third, second.
    std::stable_sort(shown.begin(), shown.end(), [](auto* a, auto* b) { return a->priority < b->priority; });
    for (const StoredPicture* picture : shown) draw(*picture);
    screen_->select_window(window_);
    screen_->flush();
}

// Picking

Hit PictureStore::pick(int window, const Aperture& aperture) {
    std::array<float, 7> reals{};
    data({}, reals);
    // The height falls back on the width unless it lies between 0 and 0.99: reals[4] = 0.001 with
    // reals[6] = 0 gives 0.001 for both.
    const Point pixel = {reals[4], reals[6] > 0 && reals[6] < 0.99F ? reals[6] : reals[4], 0};
    std::vector<const StoredPicture*> pictures;
    for (const StoredPicture& picture : pictures_)
        if (picture.visible && picture.sensitive && (window == -1 || picture.window == window))
            pictures.push_back(&picture);
    // The reverse of drawing, highest priority first, but here the lower identifier wins a tie.
    std::stable_sort(pictures.begin(), pictures.end(), [](auto* a, auto* b) {
        return a->priority != b->priority ? a->priority > b->priority : a->identifier < b->identifier;
    });
    hits_.clear();
    for (const StoredPicture* picture : pictures)
        std::ranges::move(hits(*picture, aperture, pixel), std::back_inserter(hits_));
    // An empty hit ends the queue, so next_hit() has a value here even when nothing was found.
    hits_.emplace_back();
    return *next_hit();
}

std::optional<Hit> PictureStore::next_hit() {
    if (hits_.empty()) return {};
    Hit hit = std::move(hits_.front());
    hits_.pop_front();
    return hit;
}

// The whole device and its windows

void PictureStore::forget_window(int window) {
    hits_.clear();
    for (auto picture = pictures_.begin(); picture != pictures_.end();) {
        if (window != 0 && picture->window != window) {
            ++picture;
            continue;
        }
        // The map entry goes first, while the picture can still tell its identifier.
        if (picture->identifier != 0) by_identifier_.erase(picture->identifier);
        picture = pictures_.erase(picture);
    }
}

void PictureStore::clear(int mode) {
    forget_window(0);
    screen_->clear(mode);
}

void PictureStore::create_window(int window, int type, int reference, const OpenOptions& options) {
    screen_->create_window(window, type, reference, options);
    // After a refusal the old window stays selected, so that later pictures do not go to one that
    // does not exist.
    if (!refused()) window_ = window;
}

void PictureStore::clear_window(int window) {
    screen_->clear_window(window);
    if (!refused()) forget_window(window);
}

void PictureStore::select_window(int window) {
    screen_->select_window(window);
    if (!refused()) window_ = window;
}

} // namespace quav
