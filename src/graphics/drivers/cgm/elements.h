/*
 * Gives the metafile elements as constants that the drawing code names and the encoders translate.
 * Each encoder takes what it needs from the same constant: the binary form packs group and id into
 * a head, the character form derives one or two opcode bytes from them, and clear text writes just
 * the name. A changed number or name therefore alters the output of some encodings and not of
 * others.
 */
#pragma once
#include <string_view>

// The elements that a metafile is made of, by the class and number that the standard gives them, and their names in
// clear text.

namespace quav::cgm {

// The binary head leaves seven bits for `id`, so it must stay below 128. `name` is a view and
// needs text that outlives it, such as a literal.
struct Element {
    int group;
    int id;
    std::string_view name;
};

constexpr Element begin_metafile = {0, 1, "Beg_MF"};
constexpr Element end_metafile = {0, 2, "End_MF"};
constexpr Element begin_picture = {0, 3, "BegPic"};
constexpr Element begin_picture_body = {0, 4, "BegPicBody"};
constexpr Element end_picture = {0, 5, "EndPic"};

constexpr Element metafile_version = {1, 1, "MF_Version"};
constexpr Element metafile_description = {1, 2, "MF_Desc"};
constexpr Element vdc_type = {1, 3, "VDC_Type"};
constexpr Element integer_precision = {1, 4, "INTEGER_Prec"};
constexpr Element real_precision = {1, 5, "REAL_Prec"};
constexpr Element index_precision = {1, 6, "INDEX_Prec"};
constexpr Element colour_precision = {1, 7, "ColrPrec"};
constexpr Element colour_index_precision = {1, 8, "ColrIndexPrec"};
constexpr Element maximum_colour_index = {1, 9, "MaxColrIndex"};
constexpr Element colour_value_extent = {1, 10, "ColrValueExt"};
constexpr Element metafile_element_list = {1, 11, "MF_ElemList"};
// Group 1 ids above 12 are shifted by one in the character encoding: 14 becomes the byte 0x2E, not
// 0x2D.
constexpr Element character_set_list = {1, 14, "CharSetList"};

constexpr Element scaling_mode = {2, 1, "ScaleMode"};
constexpr Element marker_size_mode = {2, 4, "MarkerSizeMode"};
constexpr Element vdc_extent = {2, 6, "VDC_Ext"};
constexpr Element background_colour = {2, 7, "BackColr"};
constexpr Element vdc_real_precision = {3, 2, "VDC_RealPrec"};

// In the character encoding ids up to 11 of this group take one byte, so a polyline is 0x20;
// circle and arc take two, 0x34 first.
constexpr Element polyline = {4, 1, "Line"};
constexpr Element polymarker = {4, 3, "Marker"};
constexpr Element text = {4, 4, "Text"};
constexpr Element polygon = {4, 7, "Polygon"};
constexpr Element cell_array = {4, 9, "CellArray"};
constexpr Element circle = {4, 12, "Circle"};
constexpr Element arc_centre = {4, 15, "ArcCtr"};

constexpr Element line_type = {5, 2, "LineType"};
constexpr Element line_width = {5, 3, "LineWidth"};
constexpr Element line_colour = {5, 4, "LineColr"};
constexpr Element marker_type = {5, 6, "MarkerType"};
constexpr Element marker_size = {5, 7, "MarkerSize"};
constexpr Element marker_colour = {5, 8, "MarkerColr"};
constexpr Element text_font = {5, 10, "TextFontIndex"};
constexpr Element text_precision = {5, 11, "TextPrec"};
constexpr Element character_expansion = {5, 12, "CharExpan"};
constexpr Element character_spacing = {5, 13, "CharSpace"};
constexpr Element text_colour = {5, 14, "TextColr"};
constexpr Element character_height = {5, 15, "CharHeight"};
constexpr Element character_orientation = {5, 16, "CharOri"};
constexpr Element character_set = {5, 19, "CharSetIndex"};
// From here on the character encoding opens with 0x36 instead of 0x35: this element is 0x36 0x21.
constexpr Element interior_style = {5, 22, "IntStyle"};
constexpr Element fill_colour = {5, 23, "FillColr"};
constexpr Element hatch_index = {5, 24, "HatchIndex"};
constexpr Element pattern_index = {5, 25, "PatIndex"};
constexpr Element pattern_table = {5, 32, "PatTable"};
constexpr Element pattern_size = {5, 33, "PatSize"};
constexpr Element colour_table = {5, 34, "ColrTable"};

} // namespace quav::cgm
