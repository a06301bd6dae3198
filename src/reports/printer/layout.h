#pragma once
#include <string>
#include <vector>

// Where the fields of a table stand. The columns follow from the fields alone; a device that is too narrow for them
// folds the lines of a row into several printed lines.

namespace quav {

enum class FieldType { integer, real, character, double_real };

struct TableField {
    std::string name; ///< column head
    std::string text; ///< its meaning, for the nomenclature
    FieldType type = FieldType::character;
    bool exponent_form = false;
    int column = 0; ///< where the field is put in a mode 1 table
    int width = 0;
    int decimals = 0;
    int scale = 1; ///< digits before the point of the exponent form
    int exponent_digits = 2;
};
using TableRow = std::vector<std::vector<TableField>>; ///< the fields of each line

enum class TableMode { absolute = 1, relative = 2, columns = 3, packed = 4 };

enum class LayoutError { none, no_column, overlap, wider_than_device };

struct PlacedField {
    int line; ///< place in the row, from 0
    int sequence;
    int column; ///< where its value begins
    int width;
    int slot_end; ///< last column that it may use; the next one is free
};

struct TableLayout {
    LayoutError error = LayoutError::none;
    int width = 0;
    std::vector<std::vector<PlacedField>> lines; ///< the printed lines of a row
    std::vector<std::string> heads;              ///< the names above them, and a line of "-"
    bool folded = false;
};

/// Places the fields of a row.
/// @param device_width  0: as wide as needed
/// @param separator     written between the names; 0: none
TableLayout lay_out(const TableRow& row, TableMode mode, int device_width, char separator = 0);

} // namespace quav
