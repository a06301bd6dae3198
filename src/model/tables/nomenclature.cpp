#include "model/tables/nomenclature.h"

#include "command/alternatives.h"

#include <array>
#include <span>

namespace quav {
namespace {

// The entry at place j of a list names the value j of the field's array.
struct Parameter {
    const char* name;
    const char* kind;
    const char* text;
};

// clang-format off
constexpr Parameter material[] = {
    {"fy", "R", "Yield stress"},
    {"fp", "R", "Proportionality limit stress"},
    {"E", "R", "Young's modulus"},
    {"ny", "R", "Poisson's ratio"},
};
constexpr Parameter plate_field[] = {
    {"lx", "R", "Length of plate, x direction"},
    {"ly", "R", "Length of plate, y direction"},
    {"t", "R", "Plate thickness"},
};
constexpr Parameter stiffener_field[] = {
    {"lx", "R", "length of stiffener, x direction"},
    {"ly1", "R", "Stiffener spacing BEFORE stiffener"},
    {"ly2", "R", "Stiffener spacing AFTER stiffener"},
    {"t1", "R", "Plate thickness BEFORE stiffener"},
    {"t2", "R", "Plate thickness AFTER stiffener"},
};
constexpr Parameter girder_field[] = {
    {"Ly", "R", "Length of girder, y direction"},
    {"lx1", "R", "Girder spacing BEFORE girder"},
    {"lx2", "R", "Girder spacing AFTER girder"},
    {"t1", "R", "Plate thickness BEFORE girder"},
    {"t2", "R", "Plate thickness AFTER girder"},
    {"lya", "R", "Average stiffener spacing, y direction"},
};
constexpr Parameter uniaxial_panel[] = {
    {"Lx", "R", "Length of panel, x direction"},
    {"Ly", "R", "Length of panel, y direction"},
    {"lya", "R", "Average stiffener spacing, y direction"},
    {"t", "R", "Plate thickness"},
};
constexpr Parameter orthogonal_panel[] = {
    {"Lx", "R", "Length of panel, x direction"},
    {"Ly", "R", "Length of panel, y direction"},
    {"lxa", "R", "Average girder spacing, x direction"},
    {"lya", "R", "Average stiffener spacing, y direction"},
    {"t", "R", "Plate thickness"},
};
constexpr Parameter plate_data[] = {
    {"PTYP", "I", "Plate type"},
    {"PSTF", "I", "Stiffener failure parameter"},
    {"PDEF", "I", "Deformation parameter"},
    {"wa", "R", "Max allowable elastic deformation"},
    {"wp", "R", "Max allowable plastic deformation"},
};
constexpr Parameter stiffener[] = {
    {"hws", "R", "Stiffener web height"},
    {"tws", "R", "Stiffener web thickness"},
    {"bfs", "R", "Stiffener flange width"},
    {"tfs", "R", "Stiffener flange thickness"},
    {"afs", "R", "Distance between webs (=0.0 if one web)"},
    {"efs", "R", "Flange eccentricity"},
    {"pls", "R", "Attached plate min. Young Modulus"},
    {"pfy", "R", "Attached plate min. Yield stress"},
};
constexpr Parameter stiffener_data[] = {
    {"Ly", "R", "Length of girder, y direction"},
    {"Ltx", "R", "Distance between lateral supports"},
    {"ks0", "R", "Buckling length factor, without lateral load"},
    {"ms0", "R", "Bending moment factor , without lateral load"},
    {"ksp", "R", "Buckling length factor, including lateral load"},
    {"msp", "R", "Bending moment factor , including lateral load"},
    {"SEND", "C", "End condition"},
    {"STYP", "I", "Stiffener Type"},
    {"SSTF", "I", "Stiffener Failure parameter"},
};
constexpr Parameter girder[] = {
    {"hwg", "R", "Girder web height"},
    {"twg", "R", "Girder web thickness"},
    {"bfg", "R", "Girder flange width"},
    {"tfg", "R", "Girder flange thickness"},
    {"afg", "R", "Distance between webs (=0.0 if one web)"},
    {"efg", "R", "Flange eccentricity"},
    {"pls", "R", "Minimum Yield stress from adjacent plates"},
    {"pfy", "R", "Minimum Yield stress from adjacent plates"},
};
constexpr Parameter girder_data[] = {
    {"Lty", "R", "Distance between lateral supports"},
    {"kg", "R", "Buckling length factor"},
    {"mg", "R", "Bending moment factor"},
    {"GTYP", "I", "Girder Type"},
    {"GSTF", "I", "Stiffener Failure parameter"},
    {"Lx", "R", "Panel width in x-direction"},
    {"SEND", "C", "End condition"},
};
constexpr Parameter correction_moment[] = {
    {"COMBINATION", "C", "Combination Option Correction Moment"},
    {"SHAPE", "C", "Shape of Correction Moment"},
};

constexpr std::array<Text<3>, 5> types = {"PLT", "STF", "GIR", "USP", "OSP"};

using List = std::span<const Parameter>;
constexpr List panel_stiffener(stiffener, 4);
constexpr List panel_girder(girder, 4);

struct Group {
    const char* field;
    const char* title;
    const char* kind;
    std::array<List, types.size()> of_type;
};

constexpr Group groups[] = {
    //                                         PLT          STF                GIR                USP              OSP
    {"BCM.MAT", "Material", "M",             {{material,    material,          material,          material,        material}}},
    {"BCM.PAN", "Plate geometry", "H",       {{plate_field, stiffener_field,   girder_field,      uniaxial_panel,  orthogonal_panel}}},
    {"BCM.PDA", "Plate parameters", "H",     {{plate_data,  {},                {},                {},              {}}}},
    {"BCM.STF", "Stiffener section", "S",    {{{},          stiffener,         stiffener,         panel_stiffener, panel_stiffener}}},
    {"BCM.SDA", "Stiffener parameters", "H", {{{},          stiffener_data,    {},                {},              {}}}},
    {"BCM.GIR", "Girder section", "G",       {{{},          {},                girder,            {},              panel_girder}}},
    {"BCM.GDA", "Girder parameters", "H",    {{{},          {},                girder_data,       {},              {}}}},
    {"BCM.ACM", "Moment Correction", "H",    {{{},          correction_moment, correction_moment, {},              {}}}},
};
// clang-format on

constexpr std::array<Text<7>, 9> field_words = {"ALL",     "BCM.MAT", "BCM.PAN", "BCM.PDA", "BCM.STF",
                                                "BCM.SDA", "BCM.GIR", "BCM.GDA", "BCM.ACM"};

} // namespace

void BCMNOM(TextIn type, TextIn field, int capacity, int& count, TextsOut names, TextsOut descriptions, TextsOut kinds,
            int& status) {
    const int type_number = MATALT(type, types, static_cast<int>(types.size()));
    if (type_number < 1) {
        status = -1;
        return;
    }
    const int field_number = MATALT(field, field_words, static_cast<int>(field_words.size()));
    if (field_number < 1) {
        status = -2;
        return;
    }
    const auto put = [&](int entry, const char* name, const char* kind, const char* text) {
        names[static_cast<std::size_t>(entry)] = name;
        kinds[static_cast<std::size_t>(entry)] = kind;
        descriptions[static_cast<std::size_t>(entry)] = text;
    };
    status = 0;
    count = 0;
    for (std::size_t g = 0; g < std::size(groups); ++g) {
        if (field_number != 1 && field_number != static_cast<int>(g) + 2) continue;
        const Group& group = groups[g];
        const List list = group.of_type[static_cast<std::size_t>(type_number) - 1];
        if (list.empty()) continue;
        if (count >= capacity) {
            status = -3;
            return;
        }
        put(count++, "------", group.kind, group.title);
        if (count + static_cast<int>(list.size()) > capacity) {
            status = -3;
            return;
        }
        for (const Parameter& parameter : list) put(count++, parameter.name, parameter.kind, parameter.text);
    }
    if (count > 0) return;
    status = 1;
    put(0, "", "", "");
}

} // namespace quav
