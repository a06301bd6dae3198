#pragma once
#include "services/text/text.h"

#include <cstdint>
#include <span>

// The catalogue of a directory: its tables, and the typed fields of each table. Tables and fields are known by
// numbers (IDTAB, IDFLD) that the definition calls hand out; a field's number is unique in the directory.

namespace quav {

/// The value of an argument that a kind of field, key or call does not have.
inline constexpr int JNONE = -2;

/// INIST of a table whose new records are cleared; every table of the application is one.
inline constexpr int table_cleared = 21;

/// Most characters in a text key.
inline constexpr int longest_text_key = 80;

/// The kinds of fields (KDFLD). An `address` names a record and is -1 in a new one; a `list` gets its length when the
/// record is made; a `key` keeps the records of its table in order.
namespace kind {
enum FieldKind : int {
    integer = 101,
    integer_array,
    integer_list,
    integer_dynamic,
    integer_key,
    integer_array_key,
    integer_two_way_key, ///< ordered from the first value and also from the last
    address,
    address_array,
    address_list,
    address_dynamic,
    address_key,
    address_array_key,
    address_two_way_key,
    real,
    real_array,
    real_list,
    real_dynamic,
    dble,
    dble_array,
    dble_list,
    dble_dynamic,
    text,
    string, ///< one text whose length the record has
    text_array,
    text_list,
    text_key,
    text_dynamic, ///< only as the kind of a dynamic field
};
} // namespace kind

/// Defines a table, or declares a stored one again, which may change its text only. It becomes the current table.
/// @param IDTAB  0 asks for the number that belongs to the name
/// @param INIST  `table_cleared`, or JNONE for a table whose new records are not cleared
void DSTAB(int& IDTAB, TextIn NMTAB, int INIST, TextIn TEXT);

/// Defines a field of the current table, or declares a stored one again. What the kind does not have is JNONE.
/// @param IDFLD  0 asks for the number that belongs to the name
/// @param IKTAB  table of a key's index, 0 to have one made
/// @param LBLCK  entries in a block of a key's index, at least 2
/// @param LAFLD  values of an array
/// @param LSFLD  characters of a text
void DSFLD(int& IDFLD, TextIn NMFLD, int KDFLD, ByMode<int> IKTAB, int LBLCK, int LAFLD, int LSFLD, TextIn TEXT);

/// Defines a dynamic field: an array of 6 integers that describes values of open length.
/// @param VKIND  kind::integer_dynamic, real_dynamic, dble_dynamic or text_dynamic
void DEFDYN(int& IDFLD, TextIn NMFLD, int VKIND, TextIn TEXT);

/// Largest number of fields in a directory that holds dynamic fields.
inline constexpr int max_dynamic_fields = 576;
/// The kind that DEFDYN noted for a field since the last clearing, -1 for every other field.
int dynamic_kind(int IDFLD);
void clear_dynamic_kinds();

/// Lengths of one field of one record, JNONE where there is none: values an array has room for and holds, characters
/// a text has room for and holds.
void DSFLDL(int IDTAB, int IAREC, int IDFLD, int& array_room, int& array_used, int& text_room, int& text_used);

/// The words of a field's value where they lie in the record, for work in place; of a list, all that it has room for.
/// They stay there until the next call of a database routine. Who writes to them says so with Directory::changed.
std::span<std::int32_t> DSFLDA(int IDTAB, int IAREC, int IDFLD);

/// Length of a text key; ISTAT -1 when the field is none.
void DSKLEN(int IDFLD, int& LSFLD, int& ISTAT);

/// What DSICTB and DSICFL expect of a number.
enum class Expect { in_use = 1, declared = 2, in_range = 3, undeclared = 4 };

/// Checks of arguments. Each reports what it finds wrong and leaves its number in ISTAT.
void DSICTB(Expect mode, int IDTAB, int& ISTAT);
void DSICFL(Expect mode, int IDFLD, int& ISTAT);
void DSICAD(int IDTAB, int IAREC, int& ISTAT);
/// @param JTYPE   0 any key, 1 integer key, 2 text key, 3 integer array key
/// @param LSORT   the key must be kept sorted
/// @param LENGTH  characters or values that the caller has
void DSICKY(int IDTAB, int IDFLD, int JTYPE, bool LSORT, int LENGTH, int& ISTAT);

} // namespace quav
