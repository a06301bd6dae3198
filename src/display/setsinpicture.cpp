/*
 * Answers the question for an element set from the place of the pointer in the picture.
 * offer_sets_in_picture hands a SetsInPicture to answer_from_picture; near names the sets at a
 * place, and outlines gives the lines of one set's elements. Both work on node places, elements,
 * boxes and sets that the first call of near collects, so outlines has nothing to return before
 * it. What was collected stays fixed for the life of the object, and a change of the scope or the
 * view needs a new one.
 */
#include "display/setsinpicture.h"

#include "database/sets.h"
#include "display/meshpicture.h"
#include "display/outlines.h"
#include "display/pictures.h"
#include "display/window.h"
#include "femodel/boxtree.h"
#include "femodel/import/import.h"
#include "femodel/mesh.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/picwin.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace quav {

namespace {

using Place = std::array<float, 2>; // in NDC

/// From a to b, both included.
float distance_to_line(Place p, Place a, Place b) {
    const float dx = b[0] - a[0], dy = b[1] - a[1];
    const float squared = dx * dx + dy * dy;
    // Points a and b may coincide; part is then 0 and the distance is that to a, without a
    // division by zero.
    const float part = squared > 0 ? ((p[0] - a[0]) * dx + (p[1] - a[1]) * dy) / squared : 0;
    // Keeps the nearest point between the ends. With a = (0, 0), b = (2, 0) and p = (3, 0), part
    // is 1.5, t becomes 1 and the distance is 1.
    const float t = std::clamp(part, 0.0F, 1.0F);
    return std::hypot(a[0] + t * dx - p[0], a[1] + t * dy - p[1]);
}

/// Whether a line is closed and goes around a place.
bool encloses(const PickableEntities::Line& line, Place p) {
    // Comparing exactly is enough, since a path that returns to its first node gets the same
    // stored place twice.
    if (line.empty() || line.front() != line.back()) return false;
    bool inside = false;
    for (std::size_t i = 1; i < line.size(); ++i) {
        const Place a = line[i - 1], b = line[i];
        // Each edge that crosses the height of p to its right turns the answer over, so an odd
        // number of crossings means inside. Using > for both ends counts a shared corner once and
        // leaves out level edges, for which the division would fail.
        if ((a[1] > p[1]) != (b[1] > p[1]) && p[0] < a[0] + (p[1] - a[1]) * (b[0] - a[0]) / (b[1] - a[1]))
            inside = !inside;
    }
    return inside;
}

/// Whether a line comes within a distance of a place.
bool passes(const PickableEntities::Line& line, Place p, float distance) {
    for (std::size_t i = 1; i < line.size(); ++i)
        if (distance_to_line(p, line[i - 1], line[i]) <= distance) return true;
    return false;
}

// The set must be in ascending order for the binary search; the records may come in any order.
bool holds_any(const std::vector<int>& set, const std::vector<int>& records) {
    return std::any_of(records.begin(), records.end(),
                       [&](int r) { return std::binary_search(set.begin(), set.end(), r); });
}

/// The elements of the scope as the picture shows them, and the sets that hold them.
class SetsInPicture final : public PickableEntities {
public:
    /// The sets of the elements around the place come first.
    std::vector<std::string> near(float x, float y, float distance) override {
        if (!boxes_) look_at_picture();
        const MeshBox at{{x, y, 0}, {x, y, 0}};
        std::vector<int> around; // records
        std::vector<int> beside;
        // The boxes only narrow the choice; the outlines decide below. The tree returns positions
        // in its list of boxes, which match those in elements_.
        for (const int found : boxes_->find([&](const MeshBox& box) { return near_box(box, at, distance); })) {
            const int e = elements_[static_cast<std::size_t>(found)];
            const std::vector<Line> lines = lines_of(e);
            // An element counts as around the place if one of its closed lines encloses it. Open
            // lines can only put it beside.
            const auto any = [&](auto test) { return std::any_of(lines.begin(), lines.end(), test); };
            if (any([&](const Line& line) { return encloses(line, {x, y}); }))
                around.push_back(current_mesh().element(e).record);
            else if (any([&](const Line& line) { return passes(line, {x, y}, distance); }))
                beside.push_back(current_mesh().element(e).record);
        }
        std::vector<std::string> names;
        // Sets of enclosing elements come before those of elements merely close by. Within each
        // part the map's order by name holds, and a set found in both is listed once.
        for (const std::vector<int>& records : {around, beside})
            for (const auto& [name, members] : sets_)
                if (std::find(names.begin(), names.end(), name) == names.end() && holds_any(members, records))
                    names.push_back(name);
        return names;
    }

    std::vector<Line> outlines(const std::string& name) override {
        std::vector<Line> all;
        // An unknown name gets an empty set here and therefore no lines.
        const std::vector<int>& members = sets_[name];
        for (const int e : elements_)
            if (holds_any(members, {current_mesh().element(e).record}))
                for (Line& line : lines_of(e)) all.push_back(std::move(line));
        return all;
    }

private:
    /// Once a question: it takes longer than a move of the pointer.
    void look_at_picture() {
        const Mesh& mesh = current_mesh();
        bool ignored = false;
        // The places are converted between the two swaps, and the second one returns to the
        // picture window. A return in between would leave the wrong one active.
        PGSWAP("SWAP-TO-GRAPH", ignored);
        const ShownMesh shown(mesh);
        places_.resize(mesh.nodes().size());
        for (std::size_t n = 0; n < places_.size(); ++n) {
            const MeshPoint& p = shown.at(static_cast<int>(n));
            float depth = 0;
            WINNDC(p[0], p[1], p[2], places_[n][0], places_[n][1], depth);
        }
        PGSWAP("SWAP-TO-PICT", ignored);
        std::vector<MeshBox> boxes;
        for (int e = 0; e < static_cast<int>(mesh.elements().size()); ++e) {
            if (!shown.in_picture(e) || !in_scope(mesh.element(e).record)) continue;
            // The element and its box are added in the same step, which keeps both lists parallel
            // as near needs.
            elements_.push_back(e);
            MeshBox& box = boxes.emplace_back();
            for (const int n : mesh.nodes_of(e)) {
                const Place& p = places_[static_cast<std::size_t>(n)];
                // Boxes are flat, with depth 0 like the box of the pointer, so elements behind
                // each other are all found.
                box.widen(MeshPoint{p[0], p[1], 0});
            }
        }
        boxes_.emplace(boxes);
        for (const auto& [name, set] : element_sets()) sets_[name] = objects_of_set(set);
    }

    std::vector<Line> lines_of(int e) const {
        const std::span<const int> nodes = current_mesh().nodes_of(e);
        std::vector<Line> lines;
        for (const std::vector<int>& path : outline_of(current_mesh().element(e).type).paths) {
            Line& line = lines.emplace_back();
            // The numbers of a path are positions in the element's own node list; those beyond its
            // end are left out.
            for (const int i : path)
                if (static_cast<std::size_t>(i) < nodes.size())
                    line.push_back(places_[static_cast<std::size_t>(nodes[static_cast<std::size_t>(i)])]);
        }
        return lines;
    }

    std::vector<Place> places_; // of the mesh's nodes
    std::vector<int> elements_; // that the picture shows
    std::optional<BoxTree> boxes_;
    std::map<std::string, std::vector<int>> sets_; // records of the ELE table
};

} // namespace

void offer_sets_in_picture() {
    // A fresh object for each question makes it look at the mesh, scope and picture of that
    // moment.
    if (picture_window_on() && mesh_is_displayed())
        answer_from_picture(element_set_field, std::make_unique<SetsInPicture>());
}

} // namespace quav
