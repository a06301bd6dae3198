#pragma once
#include "graphics/kernel/device.h"

#include <list>
#include <vector>

namespace quav {

struct StoredPicture;

/// What lies under the user's finger: a polygon in NDC, and how much of a primitive must lie in it.
struct Aperture {
    enum class Mode { touched, inside, whole_name };
    std::vector<Point> corners;
    Mode mode = Mode::touched;

    static Aperture rectangle(Point middle, float width, float height);
    static Aperture polygon(std::span<const Point> corners, Point origin, Mode mode);
};

/// A search through pictures for what was picked. The one in front comes first. Only what was drawn within pick names
/// is found.
class PickSearch {
public:
    PickSearch() = default;
    /// @param window  -1 for all
    PickSearch(const std::list<StoredPicture>& pictures, int window, Aperture aperture, Point pixel);

    /// The next hit: the picture's identifier and up to 9 of the names that were open, outermost first. Empty when
    /// there is none.
    std::vector<int> next();
    /// Whether the last answer was a hit, so that there may be another.
    bool can_go_on() const { return can_go_on_; }

private:
    std::vector<int> search(const StoredPicture& picture);

    std::vector<const StoredPicture*> pictures_;
    Aperture aperture_;
    Point pixel_;
    std::size_t at_ = 0;   // of the pictures
    std::size_t step_ = 0; // to go on with
    bool can_go_on_ = false;
};

} // namespace quav
