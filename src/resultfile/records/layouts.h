#pragma once

// Where the values of the model and result records stand. A record is asked by these names:
//
//     GRES73("GELMNT1", element, record, status);
//     record.integer(GELMNT1::type)
//
// Value 1 is always the record's length. Names in the plural begin a list. Nodes and elements are referred to by their
// internal numbers within the superelement.

namespace quav {

/// By superelement reference.
struct HIERARCH {
    static constexpr int type = 3;
    static constexpr int index = 4;  ///< 0: none is given
    static constexpr int listed = 5; ///< 1: it has a model of its own
    static constexpr int child_count = 8;
    static constexpr int children = 9; ///< their references; 0: none
};
/// Reference 1. The inverse of the matrix takes points of the superelement to global axes; without it they are global.
struct RSUPTRAN {
    static constexpr int matrix = 3; ///< 4 by 4, column by column
};

/// By internal node number.
struct GNODE {
    static constexpr int external = 2;
    static constexpr int internal = 3;
};
struct GCOORD {
    static constexpr int x = 3; ///< and y, z behind it, in the superelement's axes
};
/// By internal element number.
struct GELMNT1 {
    static constexpr int external = 2;
    static constexpr int internal = 3;
    static constexpr int type = 4;
    static constexpr int nodes = 6;
};
/// By internal element number; read through VQFGF1, which knows the lists of an element with numbers for each node.
struct GELREF1 {
    static constexpr int material = 3;
    static constexpr int geometry = 10; ///< -1: one for each node, 0: none
    static constexpr int fixation = 11;
    static constexpr int eccentricity = 12;
    static constexpr int unit_vector = 13;
    static constexpr int node_numbers = 14;
};
/// By geometry number.
struct GELTH {
    static constexpr int thickness = 3;
};
/// By eccentricity number: from the node to the beam's axis, in the superelement's axes.
struct GECCEN {
    static constexpr int vector = 3;
};
/// By unit-vector number: the beam's local axis.
struct GUNIVEC {
    static constexpr int vector = 3;
};

/// Beam sections: GBEAMG and one record of the section's own kind (GLSEC, GIORH, ...).
struct GBEAMG {
    static constexpr int geometry = 2;
    static constexpr int properties = 3; ///< the first is not defined
    static constexpr int area = 4;
    static constexpr int IY = 6;
};
struct SectionKind {
    static constexpr int geometry = 2;
    static constexpr int dimensions = 3;
};
struct GBARM {
    static constexpr int height = 3;
    static constexpr int top_width = 4;
    static constexpr int bottom_width = 5;
};

/// Layered shells, by geometry number.
struct GSLAYER {
    static constexpr int layer_count = 3;
    static constexpr int layers = 4;
};
/// By layer.
struct GSLPLATE {
    static constexpr int count = 5;
    static constexpr int thickness_behind_count = 7; ///< at count + 7: the thickness record's number
};
struct GSLSTIFF {
    static constexpr int count = 5;
    static constexpr int second_count_behind = 6; ///< at count + 6
    static constexpr int section_behind = 7;      ///< at count + 7: the stiffener's geometry number
    static constexpr int spacing_behind = 7;      ///< at count + second count + 7: the spacing record's number
};
struct GSEPSPEC {
    static constexpr int count = 3;
    static constexpr int spacing_behind_count = 6; ///< at count + 6
};

struct MISOSEL {
    static constexpr int material = 2;
    static constexpr int E = 3;
    static constexpr int ny = 4;
    static constexpr int has_yield = 8; ///< 1: the yield strength is given
    static constexpr int yield = 9;
};
struct GSETMEMB {
    static constexpr int set = 2;
    static constexpr int type = 4; ///< 2: a set of elements
    static constexpr int members = 6;
    static constexpr int type_elements = 2;
};

/// By internal resultcase number. Each superelement has numbers of its own: readers of its results ask for them by
/// `resultcase_number` (femodel/import/import.h).
struct RDRESREF {
    static constexpr int run = 3;
    static constexpr int load_case = 4;
    static constexpr int analysis = 5; ///< 100 more for a combination
    static constexpr int complex = 6;
    static constexpr int combination = 100;
};
/// A combination's parts, three values each.
struct RDRESCMB {
    static constexpr int part_count = 4;
    static constexpr int parts = 5; ///< internal resultcase number, factor, phase in radians
};
struct RBLODCMB {
    static constexpr int part_count = 4;
    static constexpr int parts = 5; ///< load case number, factor, a third value
    static constexpr int values_each = 3;
};
/// By load case and element; more of them may follow in a chain.
struct BEUSLO {
    static constexpr int kind = 3;
    static constexpr int normal_pressure = 1;
    static constexpr int complex = 4;
    static constexpr int pressures = 10; ///< one for each node, then the imaginary parts
};

/// By set of result points and element.
struct RDPOINTS {
    static constexpr int coordinates = 4; ///< reference of the RDIELCOR record
    static constexpr int type = 5;
    static constexpr int point_count = 6;
    static constexpr int grid_code = 7; ///< 10000 layers + 100 rows + columns
    static constexpr int matrices = 8;  ///< 0, 1 for all points, or one for each
    /// Layer by layer, row by row: a point's number and three values, or 0 for no point. Behind them stand the
    /// matrices, 3 by 3 and column by column; the columns are the point's axes in those of the superelement.
    static constexpr int grid = 10;
    static constexpr int values_behind_number = 3;
};
struct RDIELCOR {
    static constexpr int coordinates = 4; ///< of the layers, the rows and the columns
};
/// RDSTRESS, RDFORCES, RDSTRAIN and RDNODRES: which components the results of a type have. Read through GRDCMP.
struct ResultType {
    static constexpr int reference = 2;
    static constexpr int component_count = 3;
    static constexpr int components = 4;
};
/// RVSTRESS and RVFORCES, by internal resultcase number and element.
struct ResultValues {
    static constexpr int point_set = 4;
    static constexpr int type = 5; ///< reference of the RDSTRESS or RDFORCES record
    static constexpr int values = 6;
};

} // namespace quav
