/*
 * Builds the mesh in one pass over the superelements of SUP.HIE: the database tells which nodes
 * and elements there are, and the results file gives their coordinates, types and node lists. Two
 * walks through NOD and ELE advance alongside the superelements, so the records of both must be
 * grouped by superelement in the order of SUP.HIE; a walk stands still until the superelement of
 * its record has its turn. A superelement is selected before its nodes and elements are read,
 * because these are then asked for by internal number alone.
 */
#include "femodel/meshreading.h"

#include "database/fields.h"
#include "database/records.h"
#include "femodel/import/records.h"
#include "femodel/meshelements.h"
#include "femodel/resultsfile.h"
#include "model/tables/fields.h"
#include "resultfile/records/elementtypes.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/opening.h"
#include "resultfile/records/reading.h"
#include "services/math/vectors.h"

#include <cmath>

namespace quav {
namespace {

/// Walks through ELE or NOD, whose records stand in the order of the file.
class NumberWalk {
public:
    // The walk begins at -1, from where next_record leads to the first record; -1 also marks the
    // end, so next() belongs only behind a check of at_end().
    NumberWalk(const char* external, const char* internal) : external_(external), internal_(internal) { next(); }

    bool at_end() const { return record_ == -1; }
    int record() const { return record_; }
    int superelement() const { return numbers_[0]; }
    int internal() const { return numbers_[1]; }
    // Read only on demand, while next() fetches the internal pair at each step: read_mesh needs
    // that pair to see where a superelement ends.
    int external() {
        std::array<int, 2> external{};
        int n = 0;
        DSXIA(JGET, external_.table(), record_, external_.number(), external, 2, n);
        return external[1];
    }
    void next() {
        DSADAD(internal_.table(), next_record, record_);
        int n = 0;
        // At the end the numbers of the last record stay, so at_end() has to be asked before
        // superelement().
        if (record_ != -1) DSXIA(JGET, internal_.table(), record_, internal_.number(), numbers_, 2, n);
    }

private:
    NamedField external_;
    NamedField internal_;
    int record_ = -1;
    std::array<int, 2> numbers_{};
};

/// Takes the superelement's place in the model out of the inverse that the file holds; false when it is damaged.
bool read_placement(Mesh::Superelement& superelement) {
    ResultRecord record;
    int status;
    GRES73("RSUPTRAN", 1, record, status);
    if (status > 0 && !has_record(status)) return true; // it stands where it was made
    // A status that is not positive and brings no record is a failed read, not a missing
    // transformation.
    if (!has_record(status)) return false;
    std::array<float, 16> from_global;
    for (int i = 0; i < 16; ++i) {
        const auto value = record.real(RSUPTRAN::matrix + i);
        if (!value || !std::isfinite(*value)) return false;
        from_global[static_cast<std::size_t>(i)] = static_cast<float>(*value);
    }
    std::array<float, 24> work;
    std::array<int, 4> pivots;
    MATINV(from_global, 4, superelement.to_global, work, pivots, status);
    const std::span axes(superelement.to_global);
    // The axes begin at numbers 0, 4 and 8 of the inverted matrix. Mirrored ones pass, but a
    // matrix that can be inverted and yet stretches or skews counts as damaged.
    return status == matrix_ok && are_unit_axes(axes.first(3), axes.subspan(4, 3), axes.subspan(8, 3));
}

bool read_node(int node, ResultRecord& record, MeshPoint& at) {
    int status;
    GRES73("GCOORD", node, record, status);
    if (!has_record(status)) return false;
    for (int i = 0; i < 3; ++i) {
        const auto value = record.real(GCOORD::x + i);
        // Tested as a float, because a finite double such as 1e39 becomes infinite when it is
        // narrowed.
        if (!value || !std::isfinite(static_cast<float>(*value))) return false;
        at[static_cast<std::size_t>(i)] = static_cast<float>(*value);
    }
    return true;
}

/// Reads an element's type and nodes; no nodes when the type has no shape. False when it is damaged.
bool read_element(int element, ResultRecord& record, int& type, std::vector<int>& nodes) {
    int status;
    nodes.clear();
    GRES73("GELMNT1", element, record, status);
    const auto its_type = record.integer(GELMNT1::type);
    if (!has_record(status) || !its_type) return false;
    type = *its_type;
    int count;
    ELTNND(type, count, status);
    // A type unknown to ELTNND fails here, whereas a known one with a count of 0 goes on and
    // returns true with no nodes.
    if (status != 0) return false;
    for (int i = 0; i < count; ++i) {
        const auto node = record.integer(GELMNT1::nodes + i);
        if (!node) return false;
        nodes.push_back(*node);
    }
    return true;
}

} // namespace

Mesh read_mesh() {
    Mesh mesh;
    if (current_results_file() == 0) return mesh;
    static NamedField reference("SUP.HIE");
    static NamedField type_and_index("SUP.IDX");
    NumberWalk nodes("NOD.EXT", "NOD.INT");
    NumberWalk elements("ELE.EXT", "ELE.INT");
    ResultRecord record;
    std::vector<int> its_nodes;
    int damaged = 0;
    for (const int superelement_record : reference.records()) {
        // Without exactly two numbers the superelement keeps its default type and index.
        const std::vector<int> index = type_and_index.integers(superelement_record);
        Mesh::Superelement superelement;
        superelement.reference = reference.integer(superelement_record);
        if (index.size() == 2) {
            superelement.type = index[0];
            superelement.index = index[1];
        }
        int status;
        SELSUP(superelement.reference, status);
        const bool placed = status == 0 && read_placement(superelement);
        // The loops below run for a superelement without a place, too: the walks must pass its
        // records to reach the next one. Its elements all count as damaged, its nodes are skipped
        // without a count.
        if (!placed) tell_left_out(1, "RSUPTRAN");
        // add_node and add_element are not told the superelement, so it has to be added before
        // them.
        mesh.add(superelement);
        for (; !nodes.at_end() && nodes.superelement() == superelement.reference; nodes.next()) {
            MeshPoint at{};
            if (placed && read_node(nodes.internal(), record, at))
                mesh.add_node(nodes.internal(), nodes.external(), at);
        }
        for (; !elements.at_end() && elements.superelement() == superelement.reference; elements.next()) {
            int type = 0;
            const bool sound = placed && read_element(elements.internal(), record, type, its_nodes);
            if (sound && its_nodes.empty()) continue; // a type without a shape
            // An element that add_element refuses is counted together with those that could not be
            // read.
            if (!sound ||
                !mesh.add_element(elements.record(), elements.internal(), elements.external(), type, its_nodes))
                ++damaged;
        }
    }
    tell_left_out(damaged, "elements");
    int status;
    SELSUP(0, status);
    return mesh;
}

} // namespace quav
