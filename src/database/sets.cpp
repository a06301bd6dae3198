/*
 * Keeps sets as records of one table and their objects in B-trees made of records of another.
 * DMNEW and DMADDT make an empty set, DMADDO puts objects in by way of add_object() and
 * add_entry(), and objects_of_set() goes down to the lowest leaf and reads along the ring from
 * there. The table and field numbers are shared through own_tables(), so DMDEFT and D1BDEF must
 * have filled them before the other routines run. A set holds only the address of its root, which
 * stays valid while the tree grows.
 */
#include "database/sets.h"

#include "database/fields.h"
#include "database/names.h"
#include "database/owntables.h"
#include "database/records.h"
#include "database/tables.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <span>
#include <utility>
#include <vector>

// A set is a record of the table DM. Its objects are the keys of a tree whose nodes are records of D1BTRE. A node has
// up to 22 entries in ascending order of their keys: in a leaf the objects, above it the nodes one level down, each
// with the lowest key that it had when it was made. What is lower than the first key belongs to the first entry.
//
//     +-------+---------+--------+------+--------------------+--------------------+---------+-----------+
//     | level | entries | length | type | ring of all nodes: | ring of a level:   | 22 keys | 22        |
//     | 1: a  | in use  | of a   | 0    | one before, after  | one before, after  |         | addresses |
//     | leaf  |         | key, 1 |      |                    |                    |         |           |
//     +-------+---------+--------+------+--------------------+--------------------+---------+-----------+
//
// The ring of a level has the nodes in the order of their keys. The root keeps its record.

namespace quav {
namespace {

constexpr int node_entries = 22;
constexpr int members = -1; ///< DMCMPL of a set that lists its objects, not the others
// Stands for a tree that was not made, an unused address in a node, the end of a search by name,
// and a directory that DMADDO need not compare.
constexpr int none = -1;

struct Definition {
    const char* name;
    const char* text;
    int kind = kind::integer;
};

// The order must be that of set_definitions: prepare() stores each field number at the index of
// its definition, and Record looks it up by these values.
enum SetField : std::size_t {
    set_types,
    set_type,
    set_directory,
    set_directory_2,
    set_count,
    set_complement,
    set_type_number,
    set_tree,
    set_sort_tree,
    set_sort_type,
    set_sort_keys,
    set_update_tree,
    set_update_type,
    set_name
};
constexpr std::array<Definition, 14> set_definitions{{
    {"DMNTYP", "Number of types in the set"},
    {"DMTYPS", "Object type"},
    {"DMIDIR", "Object directory"},
    {"DMIDR2", "Object directory sub-identificator"},
    {"DMNARR", "Number of objects"},
    {"DMCMPL", "Complement"},
    {"DMTYID", "Internal ident of typ/dir/dir2"},
    {"DMBTRE", "B-Tree for objects"},
    {"DMSBTR", "Sort B-tree"},
    {"DMSTYP", "Sort type variable"},
    {"DMNKEY", "Number of values in sort key"},
    {"DMUBTR", "Update B-tree"},
    {"DMUTYP", "Update type"},
    {"SET.NAM", "Name of Set.", kind::text_key},
}};

// In the order of node_definitions. node_before and node_after join the nodes of all levels, which
// delete_tree() follows; node_left and node_right join one level, along which objects_of_set()
// reads.
enum NodeField : std::size_t {
    node_level,
    node_count,
    node_key_length,
    node_type,
    node_before,
    node_after,
    node_left,
    node_right,
    node_keys,
    node_addresses
};
constexpr std::array<Definition, 10> node_definitions{{
    {"D1BLEV", "Level of the node in the tree"},
    {"D1BNUM", "Number of records in this node"},
    {"D1BLKY", "Length of the key"},
    {"D1BTYP", "B-tree type"},
    {"D1BAPR", "All-nodes two way list. Pre pointer", kind::address},
    {"D1BASU", "All-nodes two way list. Suc pointer", kind::address},
    {"D1BIPR", "Info two way list. Pre pointer", kind::address},
    {"D1BISU", "Info two way list. Suc pointer", kind::address},
    {"D1BAKY", "Array of keys", kind::integer_list},
    {"D1BAAD", "Addresses of either other nodes, or objects", kind::address_list},
}};

/// Defines a table with its fields, or finds it by its name.
template <std::size_t n>
void prepare(TextIn action, const Definition& table, int& IDTAB, std::span<const Definition, n> definitions,
             std::array<int, n>& fields) {
    // Any other action takes the way of an old database: nothing is defined, and the numbers are
    // looked up by name.
    const bool define = action == "INIT";
    IDTAB = 0;
    fields.fill(0);
    if (define) DSTAB(IDTAB, table.name, table_cleared, table.text);
    for (std::size_t i = 0; i < n; ++i) {
        const Definition& field = definitions[i];
        const bool key = field.kind == kind::text_key;
        int kind = 0;
        int status = 0;
        if (define)
            DSFLD(fields[i], field.name, field.kind, key ? 0 : JNONE, key ? 100 : JNONE, JNONE, key ? 8 : JNONE,
                  field.text);
        else
            DENMID(field.name, IDTAB, fields[i], kind, status);
    }
}

/// The integer fields of a record, by their place in its table's definitions.
class Record {
public:
    // Only a handle: it keeps no values, and the span points into the arrays of own_tables(). So
    // several handles to one record agree, and setting a field is const because it changes the
    // database and not the handle.
    Record(int table, std::span<const int> fields, int address) : table_(table), fields_(fields), address_(address) {}

    int address() const { return address_; }
    int get(std::size_t field) const {
        int value = 0;
        DSXI(JGET, table_, address_, fields_[field], value);
        return value;
    }
    void set(std::size_t field, int value) const { DSXI(JPUT, table_, address_, fields_[field], value); }
    // Gives 22 values however many are in use; entries_of() cuts them down to the node's count.
    std::vector<int> list(std::size_t field) const {
        std::vector<int> values(node_entries);
        int count = 0;
        DSXIA(JGET, table_, address_, fields_[field], values, node_entries, count);
        return values;
    }
    void set_list(std::size_t field, const std::vector<int>& values) const {
        DSXIA(JPUT, table_, address_, fields_[field], values, node_entries, node_entries);
    }

private:
    int table_;
    std::span<const int> fields_;
    int address_;
};

Record set_at(int ISET) {
    return {own_tables().sets, own_tables().set_fields, ISET};
}

Record node_at(int address) {
    return {own_tables().nodes, own_tables().node_fields, address};
}

Record new_node(int level) {
    const OwnTables& own = own_tables();
    int address = none;
    int status = 0;
    DSRECV(own.nodes, 2, std::array{node_entries, node_entries},
           std::array{own.node_fields[node_keys], own.node_fields[node_addresses]}, address, status);
    if (status != 0) MSGSYS("D1BPUT");
    const Record node = node_at(address);
    node.set(node_level, level);
    node.set(node_key_length, 1);
    // A new node is a ring of its own in both lists, so link_behind() needs no special case for a
    // single node.
    for (const std::size_t link : {node_before, node_after, node_left, node_right}) node.set(link, address);
    return node;
}

struct Entry {
    int key;
    int address;
};

std::vector<Entry> entries_of(const Record& node) {
    const int count = node.get(node_count);
    // A count outside 0 to 22 means a damaged record, and the loop below would read past the
    // lists.
    if (count < 0 || count > node_entries) MSGSYS("D1BPUT");
    const std::vector<int> keys = node.list(node_keys);
    const std::vector<int> addresses = node.list(node_addresses);
    std::vector<Entry> entries(static_cast<std::size_t>(count));
    for (std::size_t i = 0; i < entries.size(); ++i) entries[i] = {keys[i], addresses[i]};
    return entries;
}

// Takes at most 22 entries, since the lists have no more room; add_entry() splits before it comes
// here. The slots behind them are cleared to key 0 and address none.
void set_entries(const Record& node, std::span<const Entry> entries) {
    std::vector<int> keys(node_entries);
    std::vector<int> addresses(node_entries, none);
    std::ranges::transform(entries, keys.begin(), &Entry::key);
    std::ranges::transform(entries, addresses.begin(), &Entry::address);
    node.set(node_count, static_cast<int>(entries.size()));
    node.set_list(node_keys, keys);
    node.set_list(node_addresses, addresses);
}

/// Enters a new node into a ring, behind another one.
void link_behind(const Record& node, const Record& added, NodeField before, NodeField after) {
    // Must be read before the links change. If A is alone, the next node is A itself, and the four
    // writes leave A and the added node pointing at each other both ways.
    const Record next = node_at(node.get(after));
    added.set(before, node.address());
    added.set(after, next.address());
    next.set(before, added.address());
    node.set(after, added.address());
}

/// Adds an entry to the last node of a path from the root. A full node gives half of its entries to a new one.
void add_entry(std::vector<Record> path, Entry entry) {
    const Record node = path.back();
    path.pop_back();
    std::vector<Entry> entries = entries_of(node);
    // The list in memory may have 23 entries for a moment; the record is written only after the
    // size is checked.
    entries.insert(std::ranges::upper_bound(entries, entry.key, {}, &Entry::key), entry);
    if (entries.size() <= node_entries) return set_entries(node, entries);

    const std::span<const Entry> all = entries;
    // Always 23 entries here, so the lower 11 stay on the left and the upper 12 go to the new
    // node.
    const std::size_t half = all.size() / 2;
    const int level = node.get(node_level);
    const Record right = new_node(level);
    set_entries(right, all.subspan(half));
    const Entry right_entry{all[half].key, right.address()};
    link_behind(node, right, node_before, node_after);
    if (!path.empty()) {
        // The node keeps its record and its lower half, so the parent's entry for it still holds.
        // The parent only needs an entry for the right node, and if that makes it overflow, it is
        // split in the same way.
        set_entries(node, all.first(half));
        link_behind(node, right, node_left, node_right);
        return add_entry(std::move(path), right_entry);
    }
    // The root has no parent to take a second entry, so both halves move to new nodes and the root
    // rises one level above them. A full root leaf becomes a node of level 2 with two entries, for
    // leaves of 11 and 12 objects. It stays alone in its own level ring, so only the two halves
    // are linked there.
    const Record left = new_node(level);
    set_entries(left, all.first(half));
    link_behind(node, left, node_before, node_after);
    link_behind(left, right, node_left, node_right);
    node.set(node_level, level + 1);
    set_entries(node, std::array{Entry{all[0].key, left.address()}, right_entry});
}

/// Adds an object to a tree; false when it was there.
bool add_object(int root, int object) {
    // Collects the nodes from the root down to the leaf, because a split has to go back up the
    // same way.
    std::vector<Record> path{node_at(root)};
    for (int level = path.back().get(node_level); level > 1; --level) {
        std::vector<Entry> entries = entries_of(path.back());
        if (entries.empty()) MSGSYS("D1BPUT");
        if (object < entries[0].key) {
            // Without this lower key no entry would stand at or before the object, and std::prev
            // below would leave the list. With keys 10 and 50, object 3 turns the 10 into 3 and
            // goes to the first node.
            entries[0].key = object;
            set_entries(path.back(), entries);
        }
        // The last entry whose key is not greater leads to the object: with keys 10, 50 and 90,
        // object 60 goes to the node of 50.
        const auto behind = std::ranges::upper_bound(entries, object, {}, &Entry::key);
        path.push_back(node_at(std::prev(behind)->address));
        // Each step must go down exactly one level, or the tree is damaged.
        if (path.back().get(node_level) != level - 1) MSGSYS("D1BPUT");
    }
    if (std::ranges::binary_search(entries_of(path.back()), object, {}, &Entry::key)) return false;
    // A leaf needs no address, only the key counts.
    add_entry(std::move(path), {object, 0});
    return true;
}

void delete_tree(int root) {
    if (root == none) return;
    int address = node_at(root).get(node_after);
    while (address != root) {
        // Read before the record is deleted, as its links go with it. The root goes last because
        // its address ends the loop.
        const int next = node_at(address).get(node_after);
        DSRECD(own_tables().nodes, address);
        address = next;
    }
    DSRECD(own_tables().nodes, root);
}

} // namespace

void DMDEFT(TextIn ACTION) {
    OwnTables& own = own_tables();
    prepare(ACTION, {"DM", "DS implementation of set"}, own.sets, std::span(set_definitions), own.set_fields);
}

void D1BDEF(TextIn ACTION) {
    OwnTables& own = own_tables();
    prepare(ACTION, {"D1BTRE", "B-Tree for key sort"}, own.nodes, std::span(node_definitions), own.node_fields);
}

void DMNEW(int& ISET) {
    int ISTAT = 0;
    DSRECN(own_tables().sets, ISET, ISTAT);
    // A set without a type has none of its other fields filled by DMADDT yet. The other routines
    // therefore test this count before they rely on them.
    if (ISTAT == 0) set_at(ISET).set(set_types, 0);
}

void DMADDT(int ISET, int IDIR, int IDIR2, int ITYPE) {
    const Record set = set_at(ISET);
    if (set.get(set_types) > 0) {
        MSGPUT("DS SET MODULE HANDLES ONLY ONE DATATYPE IN THE SET");
        MSGSYS("DMADDT");
    }
    set.set(set_types, 1);
    set.set(set_type, ITYPE);
    set.set(set_directory, IDIR);
    set.set(set_directory_2, IDIR2);
    set.set(set_count, 0);
    set.set(set_complement, members);
    set.set(set_type_number, 1);
    set.set(set_sort_keys, 0);
    set.set(set_sort_type, 0);
    set.set(set_update_type, 0);
    // No tree yet: DMADDO makes the first node with the first object.
    for (const std::size_t tree : {set_tree, set_sort_tree, set_update_tree}) set.set(tree, none);
}

void DMFIND(TextIn NAME, int ITYPE, int& ISET, int& IFOUND) {
    IFOUND = 0;
    int count = 0;
    DSNREC(own_tables().sets, count);
    // With no sets at all, ISET keeps the value that the caller gave it.
    if (count == 0) return;
    // Without the type, ISET still tells whether there is a set of that name.
    int IDTAB = 0;
    int INDEX = 1;
    // INDEX is handed on from call to call, so that the loop below can go on behind a set of the
    // right name but another type.
    DENXTK(set_definitions[set_name].name, NAME, IDTAB, INDEX, ISET);
    for (int set = ISET; set != none; DENXTK(set_definitions[set_name].name, NAME, IDTAB, INDEX, set)) {
        if (set_at(set).get(set_types) < 1 || set_at(set).get(set_type) != ITYPE) continue;
        ISET = set;
        IFOUND = -1;
        return;
    }
}

void DMADDO(int ISET, int IDIR, int IDIR2, int ITYPE, int IOBJ) {
    const Record set = set_at(ISET);
    // An object of another type is left out without a message.
    if (set.get(set_types) < 1 || set.get(set_type) != ITYPE) return;
    if (IDIR != none && (set.get(set_directory) != IDIR || set.get(set_directory_2) != IDIR2))
        DMADDT(ISET, IDIR, IDIR2, ITYPE); // a second type, which stops the run
    if (set.get(set_complement) != members) MSGSYS("DMADDO");

    const int count = set.get(set_count);
    if (count == 0) {
        // An empty set starts with a fresh leaf, and a tree that is still entered from before must
        // not be left behind.
        delete_tree(set.get(set_tree));
        set.set(set_tree, new_node(1).address());
    }
    // An object that was there already changes neither the count nor the sort trees.
    if (!add_object(set.get(set_tree), IOBJ)) return;
    set.set(set_count, count + 1);
    if (set.get(set_sort_type) == 0) return;
    // The sort and update trees do not have the new object. They are deleted before their
    // addresses are overwritten, since those are the only way to them.
    delete_tree(set.get(set_sort_tree));
    delete_tree(set.get(set_update_tree));
    set.set(set_sort_tree, none);
    set.set(set_update_tree, none);
    set.set(set_sort_type, 0);
    set.set(set_update_type, 0);
}

std::vector<int> objects_of_set(int ISET) {
    std::vector<int> objects;
    const Record set = set_at(ISET);
    if (set.get(set_types) < 1 || set.get(set_count) < 1 || set.get(set_tree) == none) return objects;
    Record node = node_at(set.get(set_tree));
    while (node.get(node_level) > 1) {
        const std::vector<Entry> entries = entries_of(node);
        if (entries.empty()) MSGSYS("D1BPUT");
        // The first entry leads to the lowest keys, so this ends at the first leaf, where the
        // ascending order begins.
        const Record below = node_at(entries[0].address);
        if (below.get(node_level) != node.get(node_level) - 1) MSGSYS("D1BPUT");
        node = below;
    }
    const int first = node.address();
    const auto count = static_cast<std::size_t>(set.get(set_count));
    do {
        for (const Entry& entry : entries_of(node)) objects.push_back(entry.key);
        // The ring closes, so reading stops on coming back to the first leaf, or sooner when the
        // set's count is reached.
        node = node_at(node.get(node_right));
    } while (node.address() != first && objects.size() < count);
    return objects;
}

void delete_set(int ISET) {
    const Record set = set_at(ISET);
    // Without a type the tree fields were never set, so there is nothing to follow.
    if (set.get(set_types) > 0)
        for (const std::size_t tree : {set_tree, set_sort_tree, set_update_tree}) delete_tree(set.get(tree));
    DSRECD(own_tables().sets, ISET);
}

} // namespace quav
