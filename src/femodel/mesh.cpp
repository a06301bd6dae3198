/*
 * Builds the mesh in memory and answers searches in it. Nodes and elements of all superelements go
 * into shared vectors; add notes where each superelement's runs start, and the lookups by number
 * search only that run, relying on ascending numbers. Searches by place use a tree of element
 * boxes, made at the first search and dropped when an element is added. One mesh is kept for the
 * whole program until forget_current_mesh discards it.
 */
#include "femodel/mesh.h"

#include "femodel/meshreading.h"
#include "model/tables/fields.h"

#include <cstdint>

namespace quav {

namespace {

/// Position of a number among those from `first` to `last`, which ascend and mostly have no gaps.
template <typename Item>
int find_number(const std::vector<Item>& items, std::size_t first, std::size_t last, int internal) {
    // An empty run has no first item to read, so this test comes first. Smaller numbers leave here
    // because the difference below must not be negative.
    if (first == last || internal < items[first].internal) return -1;
    // Taken in 64 bits, since the difference of two ints can overflow.
    const std::size_t guess = first + static_cast<std::size_t>(std::int64_t{internal} - items[first].internal);
    if (guess < last && items[guess].internal == internal) return static_cast<int>(guess);
    const auto begin = items.begin() + static_cast<std::ptrdiff_t>(first);
    const auto end = items.begin() + static_cast<std::ptrdiff_t>(last);
    // Gaps make the guess too high: with numbers 1, 4, 7 the number 4 guesses position 3, but
    // stands at 1.
    const auto found = std::lower_bound(begin, end, internal, [](const Item& i, int n) { return i.internal < n; });
    return found == end || found->internal != internal ? -1 : static_cast<int>(found - items.begin());
}

std::optional<Mesh>& stored_mesh() {
    static std::optional<Mesh> mesh;
    return mesh;
}

} // namespace

std::span<const int> Mesh::nodes_of(int e) const {
    const auto i = static_cast<std::size_t>(e);
    // The extra entry at the end of first_node_ makes i + 1 valid for the last element too. The
    // span points into element_nodes_, so adding elements may invalidate it.
    return std::span(element_nodes_).subspan(first_node_[i], first_node_[i + 1] - first_node_[i]);
}

int Mesh::find_superelement(int reference) const {
    const auto found = std::find_if(superelements_.begin(), superelements_.end(),
                                    [&](const Superelement& s) { return s.reference == reference; });
    return found == superelements_.end() ? -1 : static_cast<int>(found - superelements_.begin());
}

int Mesh::find_node(int superelement, int internal) const {
    const auto s = static_cast<std::size_t>(superelement);
    return find_number(nodes_, starts_[s].node, s + 1 < starts_.size() ? starts_[s + 1].node : nodes_.size(), internal);
}

int Mesh::find_element(int superelement, int internal) const {
    const auto s = static_cast<std::size_t>(superelement);
    return find_number(elements_, starts_[s].element,
                       s + 1 < starts_.size() ? starts_[s + 1].element : elements_.size(), internal);
}

const BoxTree& Mesh::places() const {
    if (!places_) {
        std::vector<MeshBox> boxes(elements_.size());
        // One box per element, in element order, so that positions in the tree are element
        // positions.
        for (std::size_t e = 0; e < boxes.size(); ++e)
            for (const int n : nodes_of(static_cast<int>(e))) boxes[e].widen(node(n).at);
        places_.emplace(boxes);
    }
    return *places_;
}

std::vector<int> Mesh::elements_near_box(const MeshBox& box, float distance) const {
    return places().find([&](const MeshBox& place) { return near_box(place, box, distance); });
}

std::vector<int> Mesh::elements_near_plane(std::span<const float, 4> plane, float distance) const {
    return places().find([&](const MeshBox& place) { return near_plane(place, plane, distance); });
}

std::vector<int> Mesh::elements_near_line(const MeshPoint& a, const MeshPoint& b, float distance) const {
    return places().find([&](const MeshBox& place) { return near_line(place, a, b, distance); });
}

void Mesh::add(const Superelement& superelement) {
    superelements_.push_back(superelement);
    starts_.push_back({nodes_.size(), elements_.size()});
}

void Mesh::add_node(int internal, int external, const MeshPoint& at) {
    // There must be a superelement already, as back() of an empty vector is undefined.
    const std::array<float, 16>& m = superelements_.back().to_global;
    MeshPoint global;
    for (std::size_t i = 0; i < 3; ++i)
        global[i] =
            static_cast<float>(double{m[i]} * at[0] + double{m[i + 4]} * at[1] + double{m[i + 8]} * at[2] + m[i + 12]);
    nodes_.push_back({internal, external, global});
}

bool Mesh::add_element(int record, int internal, int external, int type, std::span<const int> nodes) {
    const int superelement = static_cast<int>(superelements_.size()) - 1;
    for (const int number : nodes) {
        const int n = find_node(superelement, number);
        if (n == -1) {
            // Takes back the nodes already appended for this element; otherwise they would become
            // the first nodes of the next one.
            element_nodes_.resize(first_node_.back());
            return false;
        }
        element_nodes_.push_back(n);
    }
    elements_.push_back({record, superelement, internal, external, type});
    first_node_.push_back(element_nodes_.size());
    // The old tree does not know the new element.
    places_.reset();
    return true;
}

int& scope_state() {
    static int state = -1;
    return state;
}

bool in_scope(int record) {
    static NamedField tag("ELE.TAG");
    return scope_state() == -1 || tag.integer(record) == scope_state();
}

const Mesh& current_mesh() {
    // The reference handed out holds until forget_current_mesh is called.
    if (!stored_mesh()) stored_mesh() = read_mesh();
    return *stored_mesh();
}

void forget_current_mesh() {
    stored_mesh().reset();
}

} // namespace quav
