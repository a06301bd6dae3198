#pragma once
#include "femodel/boxtree.h"

#include <optional>

namespace quav {

/// The finite-element model in memory: what loads, sections and pictures ask of elements and nodes. Superelements,
/// nodes and elements are named by their positions from 0; elements stand in the order of the ELE table.
///
///     for (const int e : mesh.elements_near_box(box_of_panel, tolerance)) {
///         const Mesh::Element& element = mesh.element(e);
///         if (!in_scope(element.record)) continue;
///         for (const int n : mesh.nodes_of(e)) ... mesh.node(n).at
class Mesh {
public:
    struct Superelement {
        int reference = 0; ///< in the hierarchy of the results file; what SELSUP selects
        int type = 0;
        int index = 0;
        /// 4 by 4, column by column: takes a point from the superelement's axes to the global ones.
        std::array<float, 16> to_global{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    };
    struct Node {
        int internal = 0; ///< number within the superelement
        int external = 0; ///< the user's number
        MeshPoint at{};   ///< in global axes
    };
    struct Element {
        int record = 0; ///< in the ELE table
        int superelement = 0;
        int internal = 0;
        int external = 0;
        int type = 0;
    };

    const std::vector<Superelement>& superelements() const { return superelements_; }
    const std::vector<Node>& nodes() const { return nodes_; }
    const std::vector<Element>& elements() const { return elements_; }
    const Superelement& superelement(int s) const { return superelements_[static_cast<std::size_t>(s)]; }
    const Node& node(int n) const { return nodes_[static_cast<std::size_t>(n)]; }
    const Element& element(int e) const { return elements_[static_cast<std::size_t>(e)]; }
    /// The element's nodes, in the order of its type.
    std::span<const int> nodes_of(int e) const;

    /// Position of a superelement, or of a node or an element by its internal number there; -1 when there is none.
    int find_superelement(int reference) const;
    int find_node(int superelement, int internal) const;
    int find_element(int superelement, int internal) const;

    /// The elements whose box comes within a distance of a box, a plane (unit normal and constant, as PLN3PT gives it)
    /// or the line from a to b, in table order. The time grows with what is found, not with the mesh.
    std::vector<int> elements_near_box(const MeshBox& box, float distance) const;
    std::vector<int> elements_near_plane(std::span<const float, 4> plane, float distance) const;
    std::vector<int> elements_near_line(const MeshPoint& a, const MeshPoint& b, float distance) const;

    /// Begins a superelement; nodes and then elements that follow belong to it, each in ascending internal numbers.
    void add(const Superelement& superelement);
    /// @param at  in the superelement's axes
    void add_node(int internal, int external, const MeshPoint& at);
    /// @param nodes  their internal numbers; false, and no element, when one of them does not exist
    bool add_element(int record, int internal, int external, int type, std::span<const int> nodes);

private:
    struct Start {
        std::size_t node;
        std::size_t element;
    };
    const BoxTree& places() const;

    std::vector<Superelement> superelements_;
    std::vector<Start> starts_; // of each superelement's nodes and elements
    std::vector<Node> nodes_;
    std::vector<Element> elements_;
    std::vector<int> element_nodes_;         // of all elements, one after the other
    std::vector<std::size_t> first_node_{0}; // of each element there, and the end
    mutable std::optional<BoxTree> places_;  // made by the first search
};

/// Which elements count: all (-1), those tagged 1 (1) or the others (0). It lasts for the run.
int& scope_state();
/// Whether an element, given by its record in the ELE table, belongs to the current scope.
bool in_scope(int record);

/// The mesh of the open results file, read when it is first asked for; one without elements when there is none.
const Mesh& current_mesh();
/// Another file is open, or none.
void forget_current_mesh();

} // namespace quav
