/*
 * Looks element types up in one fixed table and derives names, node counts, dimensions, shapes and
 * the nodes of each side from it. The queries share `find_type`, which also maps the whole range
 * of solids from 100 to 163 to a single entry. `ELBNSD` builds on the others: the dimension
 * decides whether a side comes from the face lists of solids or from the node order of a surface.
 * Tables that need building are built at first use and not changed afterwards.
 */
#include "resultfile/records/elementtypes.h"

#include "services/text/numbers.h"

#include <array>
#include <bit>
#include <map>
#include <numeric>

namespace quav {
namespace {

// The 64 types from here to `solid_family_end` are one solid in variants: the offset from 100 is a
// set of six bits, one for each optional node beyond the 21 of the table.
constexpr int solid_family = 100;
constexpr int solid_family_end = 163;
// Follows directly on `general_matrix`, the highest type with a place of its own, so the lookup
// table stays short. It is an index, not a type: `find_type` refuses 71.
constexpr int solid_family_index = 71;
constexpr int general_matrix = 70;

// `nodes` is the base count for the solid family and -1 for the general matrix, whose count is not
// fixed. `shape` 0 means that no shape is given.
struct ElementType {
    int type;
    std::string_view name;
    int nodes;
    int dimension;
    int shape;
};

// Marks entries that have data but no name. `ELTNAM` answers it with status -2, the same as for a
// type it does not know.
constexpr std::string_view unnamed = "*UNDEFINED";

// Each type here must be at most 70 or be `solid_family`, because the number serves as index in
// `find_type`. A type entered twice would hide its first entry.
constexpr ElementType element_types[] = {
    {2, unnamed, 2, 1, 0},
    {3, "MEMBRANE-3NODES", 3, 2, 1},
    {5, unnamed, 4, 2, 0},
    {6, "MEMBRANE-6NODES", 6, 2, 1},
    {8, "MEMBRANE-8NODES", 8, 2, 1},
    {9, "MEMBRANE-4NODES", 4, 2, 1},
    {10, "TRUSS-2NODES", 2, 1, 0},
    {11, "MASS-1NODE", 1, 0, 0},
    {12, "MASS-2NODES", 2, 1, 0},
    {13, "DAMPER-2NODES", 2, 1, 0},
    {15, "BEAM-2NODES", 2, 1, 0},
    {16, "AXIAL-SPRING-2NODES", 2, 1, 0},
    {17, "AXIAL-DAMPER-2NODES", 2, 1, 0},
    {18, "SPRING-TO-GROUND", 1, 0, 0},
    {19, "DAMPER-TO-GROUND", 1, 0, 0},
    {20, "SOLID-20NODES", 20, 3, 6},
    {21, "SOLID-8NODES", 8, 3, 6},
    {22, unnamed, 0, 3, 0},
    {23, "BEAM-3NODES", 3, 1, 0},
    {24, "SHELL-4NODES", 4, 2, 3},
    {25, "SHELL-3NODES", 3, 2, 3},
    {26, "SHELL-6NODES", 6, 2, 3},
    {27, "SANDWICH-6NODES", 6, 2, 3},
    {28, "SHELL-8NODES", 8, 2, 3},
    {29, "SANDWICH-8NODES", 8, 2, 3},
    {30, "SOLID-15NODES", 15, 3, 5},
    {31, "SOLID-10NODES", 10, 3, 4},
    {32, "SOLID-6NODES", 6, 3, 5},
    {33, "SOLID-4NODES", 4, 3, 4},
    {34, "COMPOSITE-6NODES", 6, 2, 3},
    {35, "COMPOSITE-8NODES", 8, 2, 3},
    {36, "TRANSITION-18NODES", 18, 3, 6},
    {37, "TRANSITION-15NODES", 15, 3, 6},
    {38, "TRANSITION-12NODES", 12, 3, 6},
    {40, "SPRING-2NODES", 2, 1, 0},
    {41, "AXISYMMETRIC-3NODES", 3, 2, 0},
    {42, "AXISYMMETRIC-4NODES", 4, 2, 0},
    {43, "AXISYMMETRIC-6NODES", 6, 2, 0},
    {44, "AXISYMMETRIC-8NODES", 8, 2, 0},
    {45, "PILE-SOIL-1NODE", 1, 1, 0},
    {46, unnamed, 2, 1, 0},
    {47, unnamed, 1, 1, 0},
    {51, "CONTACT-1+1NODE", 2, 1, 0},
    {52, "CONTACT-2+2NODES", 4, 1, 0},
    {55, "AXISYMMETRIC-CONTACT-3+3NODES", 6, 1, 0},
    {56, "CONTACT-4+4NODES", 8, 2, 2},
    {57, "CONTACT-8+8NODES", 16, 2, 2},
    {58, "CONTACT-9+9NODES", 18, 2, 2},
    {59, "SHELL-DRILLING-3NODES", 3, 2, 3},
    {60, "SHELL-DRILLING-4NODES", 4, 2, 3},
    {61, "SHELL-9NODES", 9, 2, 3},
    {general_matrix, "GENERAL-MATRIX-ELEMENT", -1, -1, 0},
    {solid_family, "SOLID-21-T0-27-NODES", 21, 3, 6},
};
/// Types that have a name and nothing else.
constexpr ElementType only_named[] = {
    {53, "AXISYMMETRIC-CONTACT-2+2NODES", 0, 0, 0},
    {54, "CONTACT-3+3NODES", 0, 0, 0},
};

// Returns nullptr for numbers outside the ranges and for gaps such as 4 or 39, whose places in the
// table stay empty. The entries have static storage, so the pointers remain valid.
const ElementType* find_type(int type) {
    static const auto by_index = [] {
        std::array<const ElementType*, solid_family_index + 1> table{};
        for (const ElementType& known : element_types)
            table[static_cast<std::size_t>(known.type == solid_family ? solid_family_index : known.type)] = &known;
        return table;
    }();
    if (type >= solid_family && type <= solid_family_end) return by_index[solid_family_index];
    return type >= 1 && type <= general_matrix ? by_index[static_cast<std::size_t>(type)] : nullptr;
}

/// Name, and the type it means: 0 for a type that is not defined.
struct NamedType {
    std::string_view name;
    int type;
};
// Entries without a type stay in the list with 0, so that a match on them ends as undefined in
// `ELTNAM`. Types 53 and 54 come in by name alone; `find_type` does not know them.
std::vector<NamedType> named_types() {
    std::vector<NamedType> names;
    for (const ElementType& known : element_types)
        names.push_back({known.name, known.name == unnamed ? 0 : known.type});
    for (const ElementType& known : only_named) names.push_back({known.name, 0});
    return names;
}

using Faces = std::vector<std::vector<int>>;
// A side's number is its position in the list, counted from 1, and the nodes of a side are listed
// in order round it.
const Faces* faces_of(int type) {
    static const std::map<int, Faces> faces = {
        {20,
         {{7, 8, 1, 9, 13, 20, 19, 12},
          {5, 11, 17, 16, 15, 10, 3, 4},
          {1, 2, 3, 10, 15, 14, 13, 9},
          {7, 12, 19, 18, 17, 11, 5, 6},
          {7, 6, 5, 4, 3, 2, 1, 8},
          {19, 20, 13, 14, 15, 16, 17, 18}}},
        {21, {{5, 6, 7, 8}, {1, 2, 6, 5}, {2, 3, 7, 6}, {3, 4, 8, 7}, {4, 1, 5, 8}, {1, 4, 3, 2}}},
        {30,
         {{3, 4, 5, 9, 14, 13, 12, 8},
          {5, 6, 1, 7, 10, 15, 14, 9},
          {1, 2, 3, 8, 12, 11, 10, 7},
          {1, 6, 5, 4, 3, 2},
          {10, 11, 12, 13, 14, 15}}},
        {31, {{3, 4, 5, 9, 10, 8}, {5, 6, 1, 7, 10, 9}, {1, 2, 3, 8, 10, 7}, {1, 6, 5, 4, 3, 2}}},
        {32, {{2, 3, 6, 5}, {3, 1, 4, 6}, {1, 2, 5, 4}, {1, 3, 2}, {6, 4, 5}}},
        {33, {{3, 2, 4}, {1, 3, 4}, {2, 1, 4}, {1, 2, 3}}},
        {36,
         {{1, 8, 12, 18, 17, 11, 6, 7},
          {4, 10, 15, 14, 9, 3},
          {1, 2, 9, 13, 12, 8},
          {4, 5, 6, 11, 17, 16, 15, 10},
          {1, 7, 6, 5, 4, 3, 9, 2},
          {9, 14, 15, 16, 17, 18, 12, 13}}},
        {37,
         {{1, 6, 11, 15, 14, 10, 4, 5},
          {11, 12, 7, 8, 9, 13, 14, 15},
          {1, 2, 7, 12, 11, 6},
          {4, 10, 14, 13, 9, 3},
          {4, 3, 9, 8, 7, 2, 1, 5}}},
        {38, {{1, 4, 10, 12, 9, 3}, {5, 2, 1, 3, 9, 8, 7, 6}, {1, 2, 5, 11, 10, 4}, {10, 11, 5, 6, 7, 8, 9, 12}}},
    };
    // The solid family shares the faces of type 20, so its nodes above 20 do not show up in a
    // side.
    const auto found = faces.find(type == solid_family ? 20 : type);
    return found == faces.end() ? nullptr : &found->second;
}

/// The side nodes of a surface: numbered round it, or corners first and then the nodes between them.
std::vector<int> nodes_round(int type, int side, int nodes) {
    // Stays empty for types not listed below, which `ELBNSD` reports with status 1.
    std::vector<int> round;
    switch (type) {
    case 3:
    case 9:
    case 24:
    case 25:
    case 28:
    case 29:
    case 35:
    case 41:
    case 42:
    case 59:
    case 60:
    case 61:
        if (type == 61) --nodes; // without the node in the middle
        round.resize(static_cast<std::size_t>(nodes));
        std::iota(round.begin(), round.end(), 1);
        break;
    case 6:
    case 8:
    case 26:
    case 27:
    case 34:
    case 43:
    case 44:
        // Puts each middle node behind its corner: 6 nodes give 1, 4, 2, 5, 3, 6.
        for (int i = 1; i <= nodes / 2; ++i) round.insert(round.end(), {i, nodes / 2 + i});
        break;
    case 56:
    case 57:
    case 58: // two faces that touch
        // The first half of the nodes belongs to side 1, the second half to any other side number.
        // Type 58 leaves out the last node of each half: 1 to 8, or 10 to 17.
        for (int i = 1; i <= nodes / 2 - (type == 58 ? 1 : 0); ++i) round.push_back(side == 1 ? i : nodes / 2 + i);
        break;
    default:
        break;
    }
    return round;
}

} // namespace

// Gives a dense index for tables by type: the type itself up to 70, 71 for all of the solid
// family, and 0 with status -1 for an unknown type.
void ELTIDX(int type, int& index, int& status) {
    status = find_type(type) != nullptr ? 0 : -1;
    index = status != 0 ? 0 : type >= solid_family ? solid_family_index : type;
}

void ELTCHK(int type, int& status) {
    int index;
    ELTIDX(type, index, status);
}

// Mode 1 turns a type into its name, mode 2 a name or its abbreviation into a type; another mode
// changes neither and leaves -1.
void ELTNAM(int mode, ByMode<int> type, TextByMode name, int& status) {
    status = -1;
    if (mode == 1) {
        const ElementType* const known = find_type(type.get());
        const bool named = known != nullptr && known->name != unnamed;
        name.set(named ? known->name : unnamed);
        status = named ? 0 : -2;
    } else if (mode == 2) {
        static const std::vector<NamedType> types = named_types();
        // Same order as `types`, since the place found by `ABBMAT`, counted from 1, picks the type
        // there. The longest name has 29 characters and fits.
        std::vector<Text<30>> names;
        for (const NamedType& known : types) names.emplace_back(known.name);
        const int place = ABBMAT(name.get(), names, static_cast<int>(names.size()));
        const int found = place > 0 ? types[static_cast<std::size_t>(place - 1)].type : 0;
        type.set(found);
        // Status 1 tells that the name stands for the whole solid family: 100 is its first type,
        // and the number of nodes is still open.
        status = found == 0 ? -3 : found == solid_family ? 1 : 0;
    }
}

void ELTNND(int type, int& nodes, int& status) {
    const ElementType* const known = find_type(type);
    status = known != nullptr ? 0 : -1;
    nodes = known != nullptr ? known->nodes : 0;
    // Each set bit adds a node: type 105 has offset 5, two bits, hence 23 nodes; type 163 reaches
    // 27.
    if (type >= solid_family && known != nullptr) nodes += std::popcount(static_cast<unsigned>(type - solid_family));
}

void ELTDIM(int type, int& dimension, int& status) {
    const ElementType* const known = find_type(type);
    status = known != nullptr ? 0 : -1;
    dimension = known != nullptr ? known->dimension : 0;
}

// For solids the answer equals the number of sides in `faces_of`. Types 37 and 38 have 5 and 4
// there but 6 in the table, hence the exceptions. Surfaces give 1 or 2, everything else 0.
void ELTSHP(int type, int& shape) {
    const ElementType* const known = find_type(type);
    shape = 0;
    if (known == nullptr) return;
    if (known->dimension == 2) shape = known->shape == 2 ? 2 : 1;
    if (known->dimension == 3) shape = type == 37 ? 5 : type == 38 ? 4 : known->shape;
}

// Gives the table's shape unchanged, unlike `ELTSHP`: type 37 yields 6 here. A known type without
// a shape gets -2, an unknown one -1.
void ELTSHT(int type, int& shape, int& status) {
    const ElementType* const known = find_type(type);
    shape = known != nullptr ? known->shape : 0;
    status = known == nullptr ? -1 : shape == 0 ? -2 : 0;
}

// Unknown types pass through unchanged; checking them is left to the caller.
void ELTMAP(int type, int& mapped) {
    mapped = type >= solid_family && type <= solid_family_end ? solid_family : type;
}

void ELBNSD(int type, int side, int& count, std::vector<int>& nodes, int& status) {
    count = 0;
    nodes.clear();
    int dimension;
    ELTDIM(type, dimension, status);
    // A general matrix has no sides: it leaves with status 0 and no nodes.
    if (status != 0 || type == general_matrix) return;
    if (dimension == 3) {
        int mapped;
        ELTMAP(type, mapped);
        const Faces* const faces = faces_of(mapped);
        // Also catches type 22, a solid for which no faces are listed, whatever the side.
        if (faces == nullptr || side < 1 || side > static_cast<int>(faces->size())) {
            status = -4;
            return;
        }
        nodes = (*faces)[static_cast<std::size_t>(side - 1)];
    } else {
        int all;
        ELTNND(type, all, status);
        // `side` matters just for the contact types 56 to 58; it is not checked for other
        // surfaces.
        nodes = nodes_round(type, side, all);
        if (nodes.empty()) status = 1;
    }
    count = static_cast<int>(nodes.size());
}

} // namespace quav
