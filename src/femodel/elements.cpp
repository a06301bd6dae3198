/*
 * Works on ELE records in two ways: in key order, by superelement and internal number, to tag a
 * range, and one after the other to hand out elements with a tag. The two iterators keep their
 * place in the caller's cursor, so nothing is stored between calls. The node lookup takes its
 * input from stored integers and leaves its answer the same way.
 */
#include "femodel/elements.h"

#include "database/fields.h"
#include "database/keys.h"
#include "database/names.h"
#include "database/records.h"
#include "femodel/mesh.h"
#include "model/notes.h"
#include "model/tables/fields.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <array>
#include <limits>

namespace quav {
namespace {

struct {
    NamedField external{"ELE.EXT"};
    NamedField internal{"ELE.INT"};
    NamedField tag{"ELE.TAG"};
    NamedField hierarchy{"SUP.HIE"};
    NamedField node{"NOD.INT"};
} fields;

// Reads a field of two integers. Callers take the first as the superelement and the second as the
// number within it.
std::array<int, 2> numbers_in(NamedField& field, int record) {
    std::array<int, 2> numbers{};
    int n = 0;
    DSXIA(JGET, field.table(), record, field.number(), numbers, 2, n);
    return numbers;
}

} // namespace

void ELETAG(int superelement, int first, int last, int tag, int& status) {
    status = 0;
    const int table = fields.internal.table();
    const int key = fields.internal.number();
    // With the largest int as the end, `number > last` can't become true, and only the
    // superelement ends the run.
    if (last == -1) last = std::numeric_limits<int>::max();
    int position = 0;
    int record = -1;
    // The search gives the position in key order at which the loop begins.
    DSKIA1(table, key, JNONE, std::array{superelement, first}, 2, position, record);
    for (const int records = records_in("ELE"); position <= records; ++position) {
        DSADIX(table, key, JNONE, position, record);
        const auto [its_superelement, number] = numbers_in(fields.internal, record);
        // Keys are in order, so the first one beyond the range ends the run: for superelement 3
        // and last 20, that is (3, 21) or (4, 1).
        if (its_superelement != superelement || number > last) break;
        DSXI(JPUT, table, record, fields.tag.number(), tag);
    }
}

void ELETGI(int& cursor, int tag, int& superelement, int& external, int& internal, int& status) {
    status = 0;
    superelement = external = internal = 0;
    if (cursor == 0) cursor = -1;
    const int table = fields.internal.table();
    do {
        DSADAD(table, next_record, cursor);
        if (cursor == -1) return;
    } while (tag != -1 && fields.tag.integer(cursor) != tag);
    const auto its_internal = numbers_in(fields.internal, cursor);
    superelement = its_internal[0];
    internal = its_internal[1];
    external = numbers_in(fields.external, cursor)[1];
}

// The cursor here is a place in the mesh, not a record as in ELETGI, so the two can't continue
// each other's walk.
void ELENXT(int& cursor, int tag, int& superelement, int& internal, int& status) {
    status = 0;
    superelement = internal = 0;
    const Mesh& mesh = current_mesh();
    const int count = static_cast<int>(mesh.elements().size());
    for (int e = std::max(cursor, 0); e < count; ++e) {
        const Mesh::Element& element = mesh.element(e);
        if (tag != -1 && fields.tag.integer(element.record) != tag) continue;
        superelement = mesh.superelement(element.superelement).reference;
        internal = element.internal;
        // Stores the place behind the found one: element 0 leaves 1, as 0 means a beginning.
        cursor = e + 1;
        return;
    }
    cursor = -1;
}

void NODINT() {
    const int type = stored_integer("ITYPE");
    const int index = stored_integer("INDEX");
    const int node = stored_integer("IENOD");
    // Both stay -1 unless found. When only the node is missing, "IHREF" still gets the
    // superelement's number.
    int reference = -1;
    int internal = -1;
    int status = 0;
    const int superelement = DEFNDR("SUP.IDX", 2, std::array{type, index}, " ", status);
    if (superelement == -1) {
        put_counts("ERROR: Superelement type $$$$$$, index $$$ does not exist.", {type, index});
        MSGUSE(2);
    } else {
        reference = fields.hierarchy.integer(superelement);
        const int record = DEFNDR("NOD.EXT", 2, std::array{reference, node}, " ", status);
        if (record == -1) {
            put_counts("ERROR: Node $$$$$$ does not exist in that superelement.", {node});
            MSGUSE(2);
        } else {
            internal = numbers_in(fields.node, record)[1];
        }
    }
    TBRSET();
    XSPINT("IHREF", reference, status);
    XSPINT("IINOD", internal, status);
}

} // namespace quav
