#pragma once
#include "services/text/text.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

// The data groups of the selected result sets, with the place of their tables.
//
// A group's type word is 100 P + 10 IREC + NREF. NREF is the number of reference values of a record. IREC is the kind
// of record: 3 with the reference in value 3, 4 texts, 5 chains of records with the same references. P is 2 or more
// when the records are 8-byte reals, else they are 4-byte items.

namespace quav {

struct DataGroup {
    Text<8> name;
    int file = 0;
    int set = -1; ///< reference of the result set
    std::int64_t type = 0;
    std::int64_t header = 0;         ///< address of the group's header in the file
    std::int64_t header_room = 0;    ///< integers that the header can take there
    std::int64_t place = 0;          ///< address at which the set's block gives that; 0: not yet
    std::int64_t area = 0;           ///< CD area that holds the table; 0: it stands in the file
    std::int64_t BASE = 0;           ///< address of the table; slot i stands at BASE + i
    bool room_taken_here = false;    ///< the room of the table was taken since the file was opened
    std::array<std::int64_t, 3> M{}; ///< largest reference in use
    std::array<std::int64_t, 3> N{}; ///< room in the table; a first one of -1 marks a temporary table (tables.h)

    // Where reading stands
    std::array<std::int64_t, 3> last{};   ///< references used last
    int order = 1;                        ///< walk order
    std::int64_t chain = 0;               ///< address of the next record in the chain; 0: none
    int usual_length = 1;                 ///< of the record read last; most in a group are alike
    std::vector<std::int64_t> chain_read; ///< addresses of the chain's records so far, in ascending order
    int destroyed = 0;                    ///< destroyed records met so far
    bool unreadable = false;              ///< the file has the group, but what leads to its records is damaged

    int NREF() const { return static_cast<int>(type % 10); }
    int IREC() const { return static_cast<int>(type % 100 / 10); }
    bool wide() const { return type >= 200; }
    /// Whether its table is the list of records in a CD area of its own that tables.h tells of.
    bool is_temporary() const { return N[0] == -1 && area > 0; }
    /// Slots that the table has room for.
    std::int64_t slots() const;
    /// Address of the table's slot for these reference values; nothing when the table has none.
    std::optional<std::int64_t> slot(std::span<const std::int64_t> references) const;
    /// Notes that the group is unreadable. It is held all the same: nobody shall take it for one that is not there.
    void destroy();
    /// Puts reading back to the first record.
    void rewind();
};

enum GroupStatus { group_found = 0, group_absent = 7309, group_undefined = 7331 };
/// Finds a data group of the current file, else of the file that is written; nothing when there is none.
/// @param IERR  `group_absent` for a name that the library knows, which has NREF and IREC all the same
DataGroup* FDGR73(TextIn IDGR, int& NREF, int& IREC, int& IERR);
/// The group that `FDGR73` finds, for those who need nothing else.
DataGroup* group_in_use(TextIn IDGR);
/// The number by which traces name a group's header.
int header_index(const DataGroup& group);
/// Traces what a look-up has found.
void trace_group(TextIn IDGR, const DataGroup* group, int NREF, int IREC, int found);

/// Adds a group; nothing when 200 are held. Pointers to groups hold until groups are dropped.
DataGroup* add_group(const DataGroup& group);
/// Drops a file's groups and the memory that their tables take; those that all its result sets share stay when `all` is
/// false.
void drop_groups(int file, bool all);
/// Gives back what the table of a group takes in memory: its part of a CD area, or all of a temporary table's area.
void release_memory(const DataGroup& group);
/// All groups that are held.
std::span<DataGroup> held_groups();

/// The walk order that new groups get.
int& default_walk_order();
/// Type word of a group that the library knows by name; nothing for other names.
std::optional<int> predefined_type(TextIn IDGR);

} // namespace quav
