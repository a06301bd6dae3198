/*
 * Public routines for stored pictures and their buffers. Those that change a picture check their
 * arguments, look it up in the current device's store and then either call the store, which
 * redraws, or set a value that matters only at the next redraw or pick. Buffers hold no pictures
 * themselves: the kernel notes their sizes, and DATBUF works out their use from what the stores
 * contain.
 */
#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/picturestore.h"
#include "graphics/kernel/state.h"

#include <algorithm>

// Pictures that stay: on devices with windows they can be shown, hidden, moved to the front and picked by their
// identifiers.

namespace quav {

namespace {

constexpr int highest_identifier = 268435455;
constexpr int highest_value = 32767;

/// The current device's store, when it has the picture.
PictureStore* store_with(int identifier) {
    // slot() indexes by the current device, so the caller's entry check for a device has to come
    // first. A device without a store gets the same error as an unknown picture.
    PictureStore* store = slot().store;
    if (store != nullptr && store->find(identifier) != nullptr) return store;
    G1ERR(error_no_such_picture, identifier);
    return nullptr;
}

/// Entry check of a routine that gives a picture a value.
void check(Routine routine, int identifier, int value, int highest) {
    G1ENTR(routine, Needs::device);
    G1RNGE(1, identifier, 1, highest_identifier);
    G1RNGE(2, value, 0, highest);
}

} // namespace

void RETAIN(int on) {
    G1ENTR("RETAIN", Needs::no_picture);
    // Stays in force for all following pictures until it is called again; BGNPIC reads it.
    kernel().retain = G1RNGE(1, on, 0, 1) == 1;
}

void DELPIC(int identifier) {
    G1ENTR("DELPIC", Needs::device);
    G1RNGE(1, identifier, 1, highest_identifier);
    // A picture may be open here, even the one to be deleted.
    if (PictureStore* store = store_with(identifier)) store->remove(identifier);
}

void VISPIC(int identifier, int visible) {
    check("VISPIC", identifier, visible, 1);
    if (PictureStore* store = store_with(identifier)) store->show(identifier, visible == 1);
}

void LPSPIC(int identifier, int sensitive) {
    check("LPSPIC", identifier, sensitive, 1);
    // Only picking looks at this value, so nothing is redrawn. The second find cannot fail, as
    // store_with has just found the picture.
    if (PictureStore* store = store_with(identifier)) store->find(identifier)->sensitive = sensitive == 1;
}

void PRIPIC(int identifier, int priority) {
    check("PRIPIC", identifier, priority, highest_value);
    if (PictureStore* store = store_with(identifier)) store->find(identifier)->priority = priority;
}

void HGHPIC(int identifier, int colour) {
    check("HGHPIC", identifier, colour, highest_value);
    // Without highlighting the call is passed over before the lookup, so an unknown identifier is
    // not reported either.
    if (slot().store == nullptr || (slot().abilities.features & Abilities::highlights) == 0) return;
    if (PictureStore* store = store_with(identifier)) store->highlight_picture(identifier, colour);
}

void LPSCTL(int sensitive) {
    if (G1ENTR("LPSCTL", Needs::picture)) device().set_sensitive(G1RNGE(1, sensitive, 0, 1) == 1);
}

void INSCOL(int on) {
    G1ENTR("INSCOL", Needs::nothing);
    G1RNGE(1, on, 0, 1);
}

void REDRAW() {
    G1ENTR("REDRAW", Needs::device);
    if (PictureStore* store = slot().store) store->redraw(0);
    // The store has flushed its screen already; this serves devices without one.
    device().flush();
}

void BACDRW() {
    G1ENTR("BACDRW", Needs::device_without_picture);
    G1ERR(error_no_background, 0);
}

// Buffers

void ALOBUF(int size, int extension_size, int most_extensions, int& identifier) {
    G1ENTR("ALOBUF", Needs::no_picture);
    constexpr int smallest = 500;
    constexpr int any = 0x7fffffff;
    G1RNGE(1, size, smallest, any);
    // The extension size counts only when extensions are allowed: 500, 0, 0 is accepted.
    if (G1RNGE(3, most_extensions, 0, any) > 0) G1RNGE(2, extension_size, smallest, any);
    Kernel& k = kernel();
    k.buffer_sizes.push_back({size, extension_size});
    // Numbers start at 1, as 0 stands for no buffer. The new buffer is at once the current one.
    k.buffer = identifier = static_cast<int>(k.buffer_sizes.size());
}

void SELBUF(int identifier) {
    G1ENTR("SELBUF", Needs::no_picture);
    Kernel& k = kernel();
    if (identifier < 1 || identifier > static_cast<int>(k.buffer_sizes.size())) return G1ERR(error_no_such_buffer, 0);
    k.buffer = identifier;
}

void DATBUF(std::span<int> values, int n) {
    G1ENTR("DATBUF", Needs::no_picture);
    if (n < 1) return G1ERR(error_buffer_values, n);
    Kernel& k = kernel();
    if (k.buffer == 0) return G1ERR(error_no_buffer, 0);
    const auto& [size, extension_size] = k.buffer_sizes[static_cast<std::size_t>(k.buffer - 1)];
    // One buffer can serve several devices. Each share is capped at 2^28, so four slots add up to
    // 2^30 at most and fit an int.
    int used = 0;
    for (const Slot& s : k.slots)
        if (s.store != nullptr) used += static_cast<int>(std::min<std::size_t>(s.store->words_in(k.buffer), 1 << 28));
    const int beyond = std::max(used - size, 0);
    // Rounds up. With size and extension 500 and 1200 words used, 700 are beyond, (700 + 499) /
    // 500 gives 2 extensions, and 500 + 1000 - 1200 leaves 300 free.
    const int extensions = extension_size > 0 ? (beyond + extension_size - 1) / extension_size : 0;
    const int free = std::max(size + extensions * extension_size - used, 0);
    const std::array data = {free, free, size, extensions};
    // A shorter request gets the leading values; a longer one leaves its rest untouched.
    std::copy_n(data.begin(), std::min({static_cast<std::size_t>(n), data.size(), values.size()}), values.begin());
}

} // namespace quav
