/*
 * Brings the superelements, elements and nodes of the results file into the tables SUP, ELE and
 * NOD. import_structure reads everything into a Structure first and compares it with the tables,
 * so an unchanged file leaves the tables, the element sets and the scope alone. If something
 * differs, it gives up the sets and the scope and then fills elements, nodes and superelements in
 * this order. A read error leaves the tables untouched, while a failure during filling can leave
 * them partly rewritten.
 */
#include "femodel/import/import.h"

#include "database/fields.h"
#include "database/keys.h"
#include "database/records.h"
#include "database/sets.h"
#include "femodel/import/records.h"
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "model/notes.h"
#include "model/tables/fields.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/output/messages.h"
#include "services/text/editing.h"

#include <algorithm>
#include <array>
#include <string>

namespace quav {
namespace {

/// A node or an element by its two keys: superelement and number.
struct Numbers {
    std::array<int, 2> external;
    std::array<int, 2> internal;
    bool operator==(const Numbers&) const = default;
};

struct Superelement {
    int reference = 0;
    // Type 1 and index 1 hold for a file without the group HIERARCH. An index of 0 means that
    // there is none yet, and impose_indices gives one.
    int type = 1;
    int index = 1;
    std::string text;
};

/// How many indices a type of superelements got.
struct ImposedIndices {
    int count;
    int type;
};

struct Structure {
    std::vector<Superelement> superelements;
    std::vector<ImposedIndices> imposed;
    std::vector<Numbers> elements;
    std::vector<Numbers> nodes;
    bool layered = false;
};

struct {
    NamedField superelement{"SUP.HIE"};
    NamedField type_and_index{"SUP.IDX"};
    NamedField text{"SUP.TEXT"};
} fields;

/// Reads type and index; false when the superelement is none of the model. The status tells of a read error.
bool read_hierarchy(Superelement& superelement, int& status) {
    ResultRecord record;
    GRES73("HIERARCH", superelement.reference, record, status);
    if (status == record_no_group) { // a file of one superelement
        status = 0;
        return true;
    }
    // read_structure stops on each status but record_read, so a superelement that lacks its record
    // in an existing group ends the import.
    if (status != record_read) return false;
    // A missing type becomes 0 and so counts as illegal. The status is still record_read then,
    // which lets the import go on without this superelement. A missing index becomes 0 and is
    // imposed later.
    superelement.type = record.integer(HIERARCH::type).value_or(0);
    superelement.index = record.integer(HIERARCH::index).value_or(0);
    if (superelement.type >= 1) return true;
    put_counts("WARNING: Illegal superelement type $$$$$$, index $$ is ignored.",
               {superelement.type, superelement.index});
    MSGUSE(1);
    return false;
}

/// Reads the numbers of all nodes or elements of the selected superelement. Damaged records are left out.
/// @param types  receives the elements' types
bool read_numbers(TextIn group, int superelement, std::vector<Numbers>& numbers, std::vector<int>* types) {
    std::array<int, 3> largest{};
    int count;
    int references;
    int status;
    GNRC73(group, count, largest, references, status);
    // A superelement without nodes or elements is not an error; it adds nothing to the numbers.
    if (lacks_group(status)) return true;
    if (status != record_read) return false;
    ResultRecord record;
    int damaged = 0;
    numbers.reserve(numbers.size() + static_cast<std::size_t>(count));
    // The loop goes up to the largest number and not to the count, since numbers may be unused;
    // the count only reserves space.
    for (int k = 1; k <= largest[0]; ++k) {
        GRES73(group, k, record, status);
        if (status == record_none) continue;
        if (status < 0 && status != record_destroyed) return false;
        const auto external = record.integer(GELMNT1::external); // nodes have both at the same places
        const auto internal = record.integer(GELMNT1::internal);
        // For nodes this holds the value 0, which still counts as present in the test below. That
        // test is about missing values, not about zeros.
        const auto type = types != nullptr ? record.integer(GELMNT1::type) : 0;
        if (!external || !internal || !type) {
            ++damaged;
            continue;
        }
        numbers.push_back({{superelement, *external}, {superelement, *internal}});
        if (types != nullptr) types->push_back(*type);
    }
    tell_left_out(damaged, group);
    return true;
}

/// Gives an index to the superelements that follow one without, type by type.
void impose_indices(Structure& structure) {
    std::vector<Superelement>& superelements = structure.superelements;
    for (std::size_t i = 0; i < superelements.size(); ++i) {
        // One pass numbers all superelements of the type from here on, including those that have
        // an index: 0, 5, 0 become 1, 2, 3. The later ones are then no longer 0, so a type gets a
        // single entry in `imposed`, here with the count 3.
        if (superelements[i].index != 0) continue;
        int index = 0;
        for (std::size_t k = i; k < superelements.size(); ++k)
            if (superelements[k].type == superelements[i].type) superelements[k].index = ++index;
        structure.imposed.push_back({index, superelements[i].type});
    }
}

void tell_imposed(const Structure& structure) {
    for (const auto& [count, type] : structure.imposed) {
        put_counts(count == 1 ? "NOTE:  $ new superelement index   was  imposed for s.el. type: $$$$$$"
                              : "NOTE: $$ new superelement indices were imposed for s.el. type: $$$$$$",
                   {count, type});
        MSGUSE(1);
    }
}

/// A count in four columns, or as many as it needs.
std::string count_text(std::size_t count) {
    return edit_integer(static_cast<std::int64_t>(count), count > 9999 ? 0 : 4);
}

bool is_layered(int type) {
    return type == 27 || type == 29 || type == 34 || type == 35;
}

// Returns 0, or -1 as soon as something cannot be read. The indices are imposed after all
// superelements are read, because they depend on the order within a type.
int read_structure(std::span<const int> list, Structure& structure) {
    tell(0, "Reading superelement hierarchy");
    for (const int reference : list) {
        Superelement superelement;
        superelement.reference = reference;
        int status;
        if (read_hierarchy(superelement, status)) structure.superelements.push_back(superelement);
        if (status != record_read) return -1;
    }
    std::vector<int> types;
    for (Superelement& superelement : structure.superelements) {
        // The lists go on over all superelements, so the sizes from before are subtracted: 500
        // elements before and 620 after give 120 for this one.
        const std::size_t elements = structure.elements.size();
        const std::size_t nodes = structure.nodes.size();
        int status;
        SELSUP(superelement.reference, status);
        if (status != 0 || !read_numbers("GELMNT1", superelement.reference, structure.elements, &types) ||
            !read_numbers("GNODE", superelement.reference, structure.nodes, nullptr))
            return -1;
        superelement.text = "Elements: " + count_text(structure.elements.size() - elements) +
                            ",    Nodes: " + count_text(structure.nodes.size() - nodes);
    }
    impose_indices(structure);
    // A single element of a layered type is enough.
    structure.layered = std::any_of(types.begin(), types.end(), is_layered);
    return 0;
}

/// One of the tables ELE and NOD.
class NumberTable {
public:
    NumberTable(const char* external, const char* internal, const char* tag, int first_tag)
        : external_(external), internal_(internal), tag_(tag), first_tag_(first_tag) {}

    // Walks the records and the expected numbers side by side, so the order has to agree as well
    // as the values. DSADAD starts at the first record when given -1 and gives -1 after the last.
    // The step after the loop finds records that the table has beyond the expected ones.
    bool holds(std::span<const Numbers> numbers) {
        int record = -1;
        for (const Numbers& expected : numbers) {
            DSADAD(external_.table(), next_record, record);
            if (record == -1) return false;
            Numbers held;
            int n = 0;
            DSXIA(JGET, external_.table(), record, external_.number(), held.external, 2, n);
            DSXIA(JGET, external_.table(), record, internal_.number(), held.internal, 2, n);
            if (held != expected) return false;
        }
        DSADAD(external_.table(), next_record, record);
        return record == -1;
    }

    /// Makes the table hold these numbers and nothing else.
    bool fill(std::span<const Numbers> numbers) {
        const int table = external_.table();
        // Sorting by both keys stops while the records are rewritten. It is taken up again at the
        // end even if a record could not be made, since the loop is left with a break and not a
        // return.
        for (NamedField* key : {&external_, &internal_}) DSSORT(table, key->number(), JNONE, stop_sorting);
        int record = -1;
        DSADAD(table, next_record, record);
        int status = 0;
        for (const Numbers& its : numbers) {
            // Records that exist are used again from the first one on; new ones are made when
            // these run out, and `record` stays -1 from then on.
            int current = record;
            if (current == -1) {
                DSRECN(table, current, status);
                if (status != 0) break;
            } else {
                // Moves on before the current record is written, so `record` is the first one not
                // used yet, where the deletion below begins.
                DSADAD(table, next_record, record);
            }
            DSXIA(JPUT, table, current, external_.number(), its.external, 2, 2);
            DSXIA(JPUT, table, current, internal_.number(), its.internal, 2, 2);
            // A record that is used again gets its first tag back, so the tag of its earlier
            // element or node does not carry over.
            DSXI(JPUT, table, current, tag_.number(), first_tag_);
        }
        while (status == 0 && record != -1) {
            const int surplus = record;
            // The next record is looked up before the surplus one is deleted, as the walk goes on
            // from it. With 5 records and 3 numbers, the last two are deleted.
            DSADAD(table, next_record, record);
            DSRECD(table, surplus);
        }
        for (NamedField* key : {&external_, &internal_}) DSSORT(table, key->number(), JNONE, sort_and_keep);
        return status == 0;
    }

private:
    NamedField external_;
    NamedField internal_;
    NamedField tag_;
    int first_tag_;
};

// Whether SUP has exactly these superelements in this order. std::equal with both ends given also
// compares the lengths. The text is compared too, and it holds the counts of elements and nodes.
bool holds(std::span<const Superelement> superelements) {
    const std::vector<int> records = fields.superelement.records();
    return std::equal(records.begin(), records.end(), superelements.begin(), superelements.end(),
                      [](int record, const Superelement& s) {
                          return fields.superelement.integer(record) == s.reference &&
                                 fields.type_and_index.integers(record) == std::vector{s.type, s.index} &&
                                 fields.text.text<72>(record) == s.text;
                      });
}

// Deletes all records and makes new ones, so nothing else that a record of SUP held survives;
// false when a record cannot be made.
bool fill(std::span<const Superelement> superelements) {
    const int table = fields.superelement.table();
    for (const int record : fields.superelement.records()) DSRECD(table, record);
    for (const Superelement& s : superelements) {
        int record = -1;
        int status = 0;
        DSRECN(table, record, status);
        if (status != 0) return false;
        fields.superelement.put(record, s.reference);
        fields.type_and_index.put(record, std::array{s.type, s.index});
        fields.text.put(record, s.text);
    }
    return true;
}

/// Element sets and the scope stand on element records that now belong to other elements.
void give_up_selections() {
    static NamedField name("SET.NAM");
    // The sets would otherwise point to records that NumberTable::fill uses again for other
    // elements. They come back when QVCSET runs after this.
    for (const int set : name.records()) delete_set(set);
    scope_state() = -1;
}

} // namespace

// The status is 0, -1 when the file cannot be read or -2 when a table cannot be filled. `layered`
// is set also when the tables are left as they are.
ImportedStructure import_structure(std::span<const int> list) {
    ImportedStructure result;
    Structure structure;
    result.status = read_structure(list, structure);
    if (result.status != 0) return result;
    result.layered = structure.layered;

    static NumberTable elements("ELE.EXT", "ELE.INT", "ELE.TAG", 0);
    static NumberTable nodes("NOD.EXT", "NOD.INT", "NOD.TAG", -1);
    if (holds(structure.superelements) && elements.holds(structure.elements) && nodes.holds(structure.nodes))
        return result;
    // The imposed indices are told only here, so importing an unchanged file does not repeat the
    // notes.
    tell_imposed(structure);
    // Whether a model was there before, which has to be asked before SUP is filled below. At a
    // first import SUP is empty and this is false.
    result.changed = records_in("SUP") > 0;
    give_up_selections();
    tell(0, "Reading element definitions");
    bool filled = elements.fill(structure.elements);
    tell(0, "Reading node definitions");
    // After a failure the remaining tables are not filled.
    filled = filled && nodes.fill(structure.nodes) && fill(structure.superelements);
    if (!filled) result.status = -2;
    return result;
}

} // namespace quav
