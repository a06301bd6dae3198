#pragma once
#include "database/pool.h"

#include <array>
#include <memory>
#include <vector>

// The numbers of the tables that the database keeps for itself, and what is worth remembering of their content. It
// belongs to one opening of a directory and goes with it.

namespace quav {

struct OwnTables {
    /// The dictionary: a record for each name, with its key and its numbers.
    struct {
        int table = 0;
        int key = 0;
        int numbers = 0;
    } names;

    struct DynamicField {
        int field;
        int kind;
    };
    struct TableFields {
        int first = -1; ///< the dictionary's record of the table's first field
        std::vector<DynamicField> dynamic;
    };
    std::vector<TableFields> fields; ///< by table, read from the dictionary when first asked for

    /// The values of dynamic fields: a block of each kind, and the next block of the list.
    struct {
        int table = 0;
        int next = 0;
        int integers = 0;
        int reals = 0;
        int doubles = 0;
        int characters = 0;
    } values;

    int sets = 0;
    std::array<int, 14> set_fields{};
    int nodes = 0;
    std::array<int, 10> node_fields{};
};

/// Those of the current directory.
inline OwnTables& own_tables() {
    Directory& current = directory();
    if (current.own_tables == nullptr) current.own_tables = std::make_shared<OwnTables>();
    return *current.own_tables;
}

} // namespace quav
