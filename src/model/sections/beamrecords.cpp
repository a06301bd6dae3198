/*
 * Describes the records of the beam section kinds as constant tables, one per kind, and answers
 * questions about them. SECDSC gives the names and texts of the fields, SECFLD their kinds and
 * defaults. Both look up the kind with `find` and then let `fields_that_fit` decide whether the
 * caller's lists are long enough, so they agree on count and status. Entry i of one routine
 * belongs to entry i of the other.
 */
#include "model/sections/beamrecords.h"

#include <algorithm>
#include <cstddef>

namespace quav {
namespace {

using enum BeamField;

// One value of a section record. Its place in the table is its place in the record, so a field
// must not be moved, added or left out without regard to code that reads values by position, such
// as SECKND.
struct Field {
    const char* name;
    BeamField kind;
    // Counts from 1, so that 0 can mean no default. As it points backwards, one pass from the
    // first field to the last can fill in the defaults, even where a default was itself a default.
    int default_field; ///< the earlier field, from 1, that gives the default value
    const char* text;
};

// Ties a kind to its table. The span refers to a constant array and owns nothing; its size is the
// number of fields, which is therefore stated nowhere else.
struct Section {
    const char* kind;
    const char* short_name;
    const char* text;
    std::span<const Field> fields;
};

// clang-format off
constexpr Field GBARM[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"BT", dimension, 0, "Width of bar at top"},
    {"BB", dimension, 2, "Width of bar at bottom"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area  Z-direction"},
    {"NLOBY", integration, 0, "Number of integration points, Y-direction"},
    {"NLOBZ", integration, 0, "Number of integration points, Z-direction"},
};

// The void first entry holds the place of the leading 0 in the general properties, so AREA is
// position 2 and IY position 4, as SECKND reads them. It counts as a field, which makes 15 in all,
// the longest table here.
constexpr Field GBEAMG[] = {
    {"-void-", unused, 0, "** Not defined"},
    {"AREA", general, 0, "Cross section area"},
    {"IX", general, 0, "Torsional moment of inertia about shear centre"},
    {"IY", general, 0, "Moment of inertia about Y-axis"},
    {"IZ", general, 0, "Moment of inertia about Z-axis"},
    {"IYZ", general, 0, "Product of inertia about Y and Z axes"},
    {"WXMIN", general, 0, "Min. torsional section modulus about shear centre"},
    {"WYMIN", general, 0, "Min. section modulus about Y-axis"},
    {"WZMIN", general, 0, "Min. section modulus about Z-axis"},
    {"SHARY", general, 0, "Shear area in direction of Y-axis"},
    {"SHARZ", general, 0, "Shear area in direction of Z-axis"},
    {"SHCENY", general, 0, "Shear centre location from centroid, Y-component"},
    {"SHCENZ", general, 0, "Shear centre location from centroid, Z-component"},
    {"SY", general, 0, "Static area moment about Y-axis"},
    {"SZ", general, 0, "Static area moment about Z-axis"},
};

// The bottom flange comes before the top one, unlike in GDOBO and GIORH. TT falls back on field 3,
// the thickness TB, and BY on field 1, the height, so a box given without a width is square.
constexpr Field GBOX[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of each web"},
    {"TB", dimension, 0, "Thickness of bottom flange"},
    {"TT", dimension, 3, "Thickness of top flange"},
    {"BY", dimension, 1, "Width of beam"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"NLOBY", integration, 0, "Number of integr. points in each horizontal wall"},
    {"NLOBZ", integration, 0, "Number of integr. points in each vertical wall"},
};

// The void entry at position 7 keeps K at 8 and the integration points at 9 and 10. It is listed
// and counted like the others; its kind `unused` lets a caller pass over it.
constexpr Field GCHAN[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BY", dimension, 0, "Width of top and bottom flange"},
    {"TZ", dimension, 0, "Thickness of top and bottom flange"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"-void-", unused, 0, "** Not defined"},
    {"K", orientation, 0, "Web orientation"},
    {"NLOBY", integration, 0, "Number of integr. points in each flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in web"},
};

// As GCHAN up to K; the radius at position 9 moves the integration points to 10 and 11. SECKND has
// no case of its own for this kind and takes an equivalent bar from the general properties.
constexpr Field GCHANR[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BY", dimension, 0, "Width of top and bottom flange"},
    {"TZ", dimension, 0, "Thickness of top and bottom flange"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"-void-", unused, 0, "** Not defined"},
    {"K", orientation, 0, "Web orientation"},
    {"R", dimension, 0, "Radius of inside curvature"},
    {"NLOBY", integration, 0, "Number of integr. points in each flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in web"},
};

// One width, BY, serves both plates, and the top thickness comes first: TT is 4 and TB is 5, the
// reverse of GBOX. No field has a default.
constexpr Field GDOBO[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BY", dimension, 0, "Effective width of plates"},
    {"TT", dimension, 0, "Thickness of top plate"},
    {"TB", dimension, 0, "Thickness of bottom plate"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"NLOBY", integration, 0, "Number of integr. points in each flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in web"},
};

// The bottom flange falls back on the top one, BB on field 3 (BT) and TB on field 4 (TT). With BT
// 0.2 and TT 0.01 alone the section is symmetrical.
constexpr Field GIORH[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BT", dimension, 0, "Width of top flange"},
    {"TT", dimension, 0, "Thickness of top flange"},
    {"BB", dimension, 3, "Width of bottom flange"},
    {"TB", dimension, 4, "Thickness of bottom flange"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"NLOBYT", integration, 0, "Number of integr. points in top flange"},
    {"NLOBYB", integration, 0, "Number of integr. points in bottom flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in web"},
};

// The radii stand after the shear factors, so that positions 1 to 8 and the defaults 3 and 4 are
// the same as in GIORH; the integration points start at 11 instead of 9.
constexpr Field GIORHR[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BT", dimension, 0, "Width of top flange"},
    {"TT", dimension, 0, "Thickness of top flange"},
    {"BB", dimension, 3, "Width of bottom flange"},
    {"TB", dimension, 4, "Thickness of bottom flange"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"RT", dimension, 0, "Radius of inside curvature (top)"},
    {"RB", dimension, 0, "Radius of inside curvature (bottom)"},
    {"NLOBYT", integration, 0, "Number of integr. points in top flange"},
    {"NLOBYB", integration, 0, "Number of integr. points in bottom flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in web"},
};

// There is no void entry as in GCHAN, so K is at 7 here, not at 8.
constexpr Field GLSEC[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BY", dimension, 0, "Width of flange"},
    {"TZ", dimension, 0, "Thickness of flange"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"K", orientation, 0, "Web orientation"},
    {"NLOBY", integration, 0, "Number of integr. points in top flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in bottom flange"},
};

// The radius follows K and moves the integration points from 8 and 9 to 9 and 10; the positions
// before it are those of GLSEC.
constexpr Field GLSECR[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BY", dimension, 0, "Width of flange"},
    {"TZ", dimension, 0, "Thickness of flange"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"K", orientation, 0, "Web orientation"},
    {"R", dimension, 0, "Radius of inside curvature"},
    {"NLOBY", integration, 0, "Number of integr. points in top flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in bottom flange"},
};

// T is marked `general`, so a caller that picks out the dimensions by kind gets the two diameters
// without the thickness.
constexpr Field GPIPE[] = {
    {"DI", dimension, 0, "Inner diameter of tube"},
    {"DY", dimension, 0, "Outer diameter of tube"},
    {"T", general, 0, "Thickness of tube"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"NCIR", integration, 0, "Number of integr. points in circumferential dir."},
    {"NRAD", integration, 0, "Number of integr. points in radial dir."},
};

// Fields 5 and 6 describe the plate, not a bottom flange, and have no defaults. SECKND takes TP
// off the height of the web and does not use BP.
constexpr Field GTONP[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BT", dimension, 0, "Width of top flange"},
    {"TT", dimension, 0, "Thickness of top flange"},
    {"BP", dimension, 0, "Effective width of plate"},
    {"TP", dimension, 0, "Thickness of plate"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"NLOBYT", integration, 0, "Number of integr. points in top flange"},
    {"NLOBYB", integration, 0, "Number of integr. points in bottom flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in web"},
};

// The half widths B1 and B2 move the later fields along, so the defaults differ from GIORH: BB
// takes field 3 (BT), B2 field 4 (B1) and TB field 5 (TT). A half width that is not half of the
// full width puts the flange off the web's centre, which SECKND turns into an eccentricity.
constexpr Field GUSYI[] = {
    {"HZ", dimension, 0, "Height of beam"},
    {"TY", dimension, 0, "Thickness of web"},
    {"BT", dimension, 0, "Width of top flange"},
    {"B1", dimension, 0, "Half width of top flange in positive Y dir."},
    {"TT", dimension, 0, "Thickness of top flange"},
    {"BB", dimension, 3, "Width of bottom flange"},
    {"B2", dimension, 4, "Half width of bottom flange in positive Y dir."},
    {"TB", dimension, 5, "Thickness of bottom flange"},
    {"SFY", shear_factor, 0, "Factor modifying shear area, Y-direction"},
    {"SFZ", shear_factor, 0, "Factor modifying shear area, Z-direction"},
    {"NLOBYT", integration, 0, "Number of integr. points in top flange"},
    {"NLOBYB", integration, 0, "Number of integr. points in bottom flange"},
    {"NLOBZ", integration, 0, "Number of integr. points in web"},
};

// A new kind needs its table above and a row here; `find` then knows it. The table must not be
// longer than `most_section_fields`, which callers may use as the size of their lists.
constexpr Section sections[] = {
    {"GBARM", "BAR", "Massive Bar section", GBARM},
    {"GBEAMG", "GENERAL", "General section", GBEAMG},
    {"GBOX", "BOX", "Box section", GBOX},
    {"GCHAN", "CHANNEL", "Channel section", GCHAN},
    {"GCHANR", "CURVED-CHANNEL", "Channel section with inside curvature", GCHANR},
    {"GDOBO", "DOUBLE-BOTTOM", "Double Bottom section", GDOBO},
    {"GIORH", "I", "I or H section", GIORH},
    {"GIORHR", "CURVED-I", "I or H section with inside curvature", GIORHR},
    {"GLSEC", "L", "L section", GLSEC},
    {"GLSECR", "CURVED-L", "L section with inside curvature", GLSECR},
    {"GPIPE", "PIPE", "Pipe section", GPIPE},
    {"GTONP", "T-ON-PLATE", "T on Plate section", GTONP},
    {"GUSYI", "UNSYMMETRICAL-I", "Unsymmetrical I section", GUSYI},
};
// clang-format on

const Section* find(TextIn kind) {
    // Compares with the kind, not with the short name, so "I" is not found but "GIORH" is, also
    // with blanks behind it.
    const auto* section =
        std::find_if(std::begin(sections), std::end(sections), [&](const Section& s) { return kind == s.kind; });
    // The result points into the constant table, so it stays valid and nobody has to free it; an
    // unknown kind gives a null pointer, which both callers test first.
    return section == std::end(sections) ? nullptr : section;
}

/// The fields to list, none when they do not fit; sets the count and the status of both routines.
std::span<const Field> fields_that_fit(const Section& section, int capacity, int& count, int& status) {
    // The count is set before the fit is judged, so a caller whose lists are too short learns the
    // size it needs: GPIPE with room for 6 gives count 7 and status -2.
    count = static_cast<int>(section.fields.size());
    status = capacity < count ? -2 : 0;
    // An empty span makes the caller's loop run zero times, which is how the lists stay untouched;
    // part of a table is never handed out.
    return status == 0 ? section.fields : std::span<const Field>();
}

} // namespace

// The names and texts come in the order of the record. With an unknown kind `count` and the texts
// keep what they held, so the status has to be looked at first.
void SECDSC(TextIn kind, int capacity, TextOut short_name, TextOut text, TextsOut names, TextsOut texts, int& count,
            int& status) {
    // Stands for an unknown kind until `fields_that_fit` replaces it with 0 or -2.
    status = -1;
    const Section* section = find(kind);
    if (section == nullptr) return;
    // The two texts of the section are set before the fit is judged, so they are also given with
    // status -2.
    short_name = section->short_name;
    text = section->text;
    std::size_t i = 0;
    for (const Field& field : fields_that_fit(*section, capacity, count, status)) {
        names[i] = field.name;
        texts[i] = field.text;
        ++i;
    }
}

void SECFLD(TextIn kind, int capacity, std::span<BeamField> kinds, std::span<int> defaults, int& count, int& status) {
    status = -1;
    const Section* section = find(kind);
    if (section == nullptr) return;
    // The capacity stated by the caller is cut to the shorter of the two spans, so that the loop
    // cannot write past either: 30 with spans of 13 counts as 13. One that is too short then ends
    // in status -2 rather than in a partial list.
    capacity = std::min({capacity, static_cast<int>(kinds.size()), static_cast<int>(defaults.size())});
    std::size_t i = 0;
    for (const Field& field : fields_that_fit(*section, capacity, count, status)) {
        kinds[i] = field.kind;
        defaults[i] = field.default_field;
        ++i;
    }
}

} // namespace quav
