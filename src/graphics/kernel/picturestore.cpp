#include "graphics/kernel/picturestore.h"

#include <algorithm>
#include <utility>

namespace quav {

namespace {

/// In which window coordinates are NDC.
const Box unit_box = {};

} // namespace

std::size_t StoredPicture::words() const {
    std::size_t bytes = sizeof(StoredPicture) + steps.size() * sizeof(Step);
    for (const auto& list : numbers) bytes += list.size() * sizeof(int);
    for (const auto& text : texts) bytes += text.size();
    return (bytes + 3) / 4;
}

PictureStore::PictureStore(std::unique_ptr<Device> screen) : screen_(std::move(screen)) {
    if (!screen_) return;
    screen_->set_redraw([this](int window) { redraw(window); });
    screen_->set_viewport(unit_box);
    screen_->set_window(unit_box);
}

Abilities PictureStore::abilities() const {
    return screen_ ? screen_->abilities() : Abilities{Abilities::only_keeps};
}

void PictureStore::data(std::span<int> integers, std::span<float> reals) const {
    if (screen_) return screen_->data(integers, reals);
    if (integers.size() > 7) integers[7] = 1;
    if (integers.size() > 15) integers[15] = 5;
    constexpr std::array own = {1.F, 1.F, 10000.F, 1.F, 0.00001F, 1.F};
    std::copy_n(own.begin(), std::min(own.size(), reals.size()), reals.begin());
}

int PictureStore::status() {
    if (status_ == 0 && screen_) return screen_->status();
    return std::exchange(status_, 0);
}

/// Whether the device has just refused what it was told.
bool PictureStore::refused() {
    if (status_ == 0 && screen_) status_ = screen_->status();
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
    search_ = {};
    const int window = found->second->window;
    const bool seen = found->second->visible;
    if (&*found->second == open_) open_ = nullptr; // what is still drawn of it goes nowhere
    pictures_.erase(found->second);
    by_identifier_.erase(found);
    if (seen) redraw(window);
}

void PictureStore::show(int identifier, bool visible) {
    StoredPicture* picture = find(identifier);
    if (picture == nullptr || std::exchange(picture->visible, visible) == visible) return;
    redraw(picture->window);
}

void PictureStore::highlight_picture(int identifier, int colour) {
    StoredPicture* picture = find(identifier);
    if (picture == nullptr || std::exchange(picture->highlight, colour) == colour) return;
    redraw(picture->window);
}

void PictureStore::redraw(int window) {
    if (!screen_) return;
    screen_->clear_for_redraw(window);
    std::vector<const StoredPicture*> shown;
    for (const StoredPicture& picture : pictures_)
        if (picture.visible && &picture != open_ && (window == 0 || picture.window == window))
            shown.push_back(&picture);
    std::stable_sort(shown.begin(), shown.end(), [](auto* a, auto* b) { return a->priority < b->priority; });
    for (const StoredPicture* picture : shown) replay(*picture);
    screen_->select_window(window_);
    screen_->flush();
}

std::vector<int> PictureStore::pick(int window, Aperture aperture) {
    std::array<float, 7> reals{};
    data({}, reals);
    const float height = reals[6] > 0 && reals[6] < 0.99F ? reals[6] : reals[4];
    search_ = PickSearch(pictures_, window, std::move(aperture), {reals[4], height, 0});
    return search_.next();
}

std::size_t PictureStore::words_in(int buffer_number) const {
    std::size_t words = 0;
    for (const StoredPicture& picture : pictures_)
        if (picture.buffer == buffer_number) words += picture.words();
    return words;
}

// Recording

void PictureStore::set_viewport(const Box& viewport) {
    viewport_box_ = viewport;
    compute();
}

void PictureStore::set_window(const Box& window) {
    window_box_ = window;
    compute();
}

void PictureStore::compute() {
    ax_ = viewport_box_[0].extent / window_box_[0].extent;
    ay_ = viewport_box_[1].extent / window_box_[1].extent;
    bx_ = viewport_box_[0].centre - window_box_[0].centre * ax_;
    by_ = viewport_box_[1].centre - window_box_[1].centre * ay_;
}

void PictureStore::begin_picture(int identifier) {
    search_ = {};
    pictures_.push_back({.identifier = retained ? identifier : 0, .window = window_, .buffer = buffer});
    open_ = &pictures_.back();
    if (retained) by_identifier_[identifier] = std::prev(pictures_.end());
}

void PictureStore::end_picture() {
    const StoredPicture* done = std::exchange(open_, nullptr);
    if (done == nullptr || !screen_) return;
    if (done->visible) replay(*done);
}

void PictureStore::add(Do what, int value, float x, float y) {
    if (open_ != nullptr) open_->steps.push_back({what, value, x, y});
}

void PictureStore::add(Do what, Point p) {
    add(what, 0, p.x * ax_ + bx_, p.y * ay_ + by_);
}

void PictureStore::add_numbers(Do what, std::vector<int> values) {
    if (open_ == nullptr) return;
    add(what, static_cast<int>(open_->numbers.size()));
    open_->numbers.push_back(std::move(values));
}

void PictureStore::arc(Point centre, Point end, int direction) {
    add(Do::arc_centre, centre);
    add(Do::arc, direction, end.x * ax_ + bx_, end.y * ay_ + by_);
}

void PictureStore::set_colours(int first, std::span<const Rgb> colours) {
    if (screen_) screen_->set_colours(first, colours);
}

void PictureStore::define_pattern(int style, int width, int height, std::span<const int> cells) {
    std::vector<int> values = {style, width, height};
    values.insert(values.end(), cells.begin(), cells.end());
    add_numbers(Do::pattern, std::move(values));
}

void PictureStore::pixel_row(int column, int row, std::span<const int> colours) {
    std::vector<int> values = {column, row};
    values.insert(values.end(), colours.begin(), colours.end());
    add_numbers(Do::pixel_row, std::move(values));
}

void PictureStore::begin_cells(int column, int row, int columns, int rows, int width, int height) {
    add_numbers(Do::begin_cells, {column, row, columns, rows, width, height});
}

void PictureStore::begin_name(int name) {
    add(Do::begin_name, name);
    if (open_ != nullptr) open_->named = true;
}

void PictureStore::text(std::string_view characters) {
    if (open_ == nullptr) return;
    add(Do::text, static_cast<int>(open_->texts.size()));
    open_->texts.emplace_back(characters);
}

void PictureStore::set_justification(float horizontal, float vertical) {
    add(Do::justification, 0, horizontal, vertical);
}

// Drawing

void PictureStore::replay(const StoredPicture& picture) {
    Device& d = *screen_;
    d.select_window(picture.window);
    d.begin_picture(picture.identifier);
    if (picture.highlight != 0) d.highlight(true, picture.highlight);
    Point centre;
    for (const auto& [what, value, x, y] : picture.steps) {
        const Point p = {x, y, 0};
        const auto numbers = [&, at = value]() -> const std::vector<int>& {
            return picture.numbers[static_cast<std::size_t>(at)];
        };
        switch (what) {
        case Do::move:
            d.move(p);
            break;
        case Do::draw:
            d.draw(p);
            break;
        case Do::begin_area:
            d.begin_area(value);
            break;
        case Do::end_area:
            d.end_area();
            break;
        case Do::marker:
            d.marker(value);
            break;
        case Do::arc_centre:
            centre = p;
            break;
        case Do::arc:
            d.arc(centre, p, value);
            break;
        case Do::line_code:
            d.set_line_code(value);
            break;
        case Do::colour:
            d.set_colour(value);
            break;
        case Do::pen:
            d.set_pen(value);
            break;
        case Do::line_width:
            d.set_line_width(value);
            break;
        case Do::width_factor:
            d.set_width_factor(value);
            break;
        case Do::dash_scale:
            d.set_dash_scale(value);
            break;
        case Do::marker_size:
            d.set_marker_size(x);
            break;
        case Do::fill_class:
            d.set_fill_class(numbers()[0], numbers()[1]);
            break;
        case Do::hatch:
            d.define_hatch(numbers()[0], numbers()[1]);
            break;
        case Do::pattern:
            d.define_pattern(numbers()[0], numbers()[1], numbers()[2], std::span(numbers()).subspan(3));
            break;
        case Do::begin_pixels:
            d.begin_pixels();
            break;
        case Do::end_pixels:
            d.end_pixels();
            break;
        case Do::pixel_row:
            d.pixel_row(numbers()[0], numbers()[1], std::span(numbers()).subspan(2));
            break;
        case Do::span:
            d.span(numbers()[0], numbers()[1], numbers()[2]);
            break;
        case Do::begin_cells:
            d.begin_cells(numbers()[0], numbers()[1], numbers()[2], numbers()[3], numbers()[4], numbers()[5]);
            break;
        case Do::end_cells:
            d.end_cells();
            break;
        case Do::up_point:
            d.set_up_point(p);
            break;
        case Do::base_line_end:
            d.set_base_line_end(p);
            break;
        case Do::text:
            d.text(picture.texts[static_cast<std::size_t>(value)]);
            break;
        case Do::language:
            d.set_language(value);
            break;
        case Do::font:
            d.set_font(value);
            break;
        case Do::text_fractions:
            d.set_text_fractions(x, y);
            break;
        case Do::justification:
            d.set_justification(x, y);
            break;
        case Do::begin_name: // only picking asks for these
        case Do::end_name:
        case Do::sensitive:
            break;
        }
    }
    if (picture.highlight != 0) d.highlight(false, 0);
    d.end_picture();
    if (picture.window != window_) d.select_window(window_);
}

Point PictureStore::text_extent(std::string_view characters, Point base, Point up) {
    return screen_ ? screen_->text_extent(characters, base, up) : base;
}

void PictureStore::flush() {
    if (screen_) screen_->flush();
}

// The whole device and its windows

void PictureStore::forget_window(int window) {
    search_ = {};
    for (auto picture = pictures_.begin(); picture != pictures_.end();) {
        if (window != 0 && picture->window != window) {
            ++picture;
            continue;
        }
        if (picture->identifier != 0) by_identifier_.erase(picture->identifier);
        picture = pictures_.erase(picture);
    }
}

void PictureStore::clear(int mode) {
    forget_window(0);
    if (screen_) screen_->clear(mode);
}

void PictureStore::finish() {
    if (screen_) screen_->finish();
}

void PictureStore::create_window(int window, int type, int reference, const OpenOptions& options) {
    if (screen_) screen_->create_window(window, type, reference, options);
    if (!refused()) window_ = window;
}

void PictureStore::clear_window(int window) {
    if (screen_) screen_->clear_window(window);
    if (!refused()) forget_window(window);
}

void PictureStore::select_window(int window) {
    if (screen_) screen_->select_window(window);
    if (!refused()) window_ = window;
}

void PictureStore::show_window(int window, bool shown) {
    if (screen_) screen_->show_window(window, shown);
}

void PictureStore::move_window(int window, int x, int y, int unit, int corner) {
    if (screen_) screen_->move_window(window, x, y, unit, corner);
}

void PictureStore::resize_window(int window, int width, int height, int unit) {
    if (screen_) screen_->resize_window(window, width, height, unit);
}

// Input

int PictureStore::wait(std::span<const int> tools, float time_out) {
    return screen_ ? screen_->wait(tools, time_out) : 0;
}

void PictureStore::read_tool(int tool, std::span<int> integers, std::span<float> reals, int& window) {
    if (screen_) screen_->read_tool(tool, integers, reals, window);
}

void PictureStore::write_tool(int tool, std::span<const int> integers, std::span<const float> reals) {
    if (screen_) screen_->write_tool(tool, integers, reals);
}

} // namespace quav
