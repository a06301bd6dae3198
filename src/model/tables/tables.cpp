/*
 * Lays out the application's database: which tables there are, and which fields in which order
 * make up their records. The layout stands in constant arrays of Field, written with one small
 * helper for each kind of field. QVDTAB goes through them and hands each table and field to the
 * database routines. The result tables share one list, which is used once for each design code.
 * Other modules reach the fields by the names given here, so a name changed here must be changed
 * there too.
 */
#include "model/tables/tables.h"

#include "database/tables.h"
#include "model/designcodes.h"
#include "model/modelload.h"
#include "model/modelvalues.h"

#include <algorithm>
#include <span>
#include <string>
#include <string_view>

namespace quav {
namespace {

// Every field with what its kind needs: the block length of a key, the number of values, the number of characters.
// The order of the fields is that of the record.
struct Field {
    const char* name;
    // Decides which of the next three values count and which routine define_field calls.
    int kind;
    // JNONE for a field that is no key; define_field tells keys from other fields by this.
    int block;
    // JNONE also for lists and dynamic fields, whose length is a matter of each record.
    int length;
    // For texts only: the longest text that fits, or the length of each text in an array or list.
    int characters;
    const char* text;
};

constexpr Field integer(const char* name, const char* text) {
    return {name, kind::integer, JNONE, JNONE, JNONE, text};
}
// Each record has the same number of values, fixed here.
constexpr Field integers(const char* name, int length, const char* text) {
    return {name, kind::integer_array, JNONE, length, JNONE, text};
}
// No length is given here: it belongs to the record and is set when that is made, as add_pair does
// for the result tables.
constexpr Field integer_list(const char* name, const char* text) {
    return {name, kind::integer_list, JNONE, JNONE, JNONE, text};
}
// The list can be replaced by a longer one or extended after the record was made, which
// NamedField::add needs.
constexpr Field dynamic_integers(const char* name, const char* text) {
    return {name, kind::integer_dynamic, JNONE, JNONE, JNONE, text};
}
// A key lets records be found by value, and takes a block length in addition.
constexpr Field integer_key(const char* name, int block, const char* text) {
    return {name, kind::integer_key, block, JNONE, JNONE, text};
}
// The values form the key together, as the superelement and the number do in MAT.REF.
constexpr Field integers_key(const char* name, int block, int length, const char* text) {
    return {name, kind::integer_array_key, block, length, JNONE, text};
}
// Takes the same values as integers_key and differs from it in the kind alone.
constexpr Field two_way_key(const char* name, int block, int length, const char* text) {
    return {name, kind::integer_two_way_key, block, length, JNONE, text};
}
constexpr Field real(const char* name, const char* text) {
    return {name, kind::real, JNONE, JNONE, JNONE, text};
}
constexpr Field reals(const char* name, int length, const char* text) {
    return {name, kind::real_array, JNONE, length, JNONE, text};
}
// As with integer_list, each record has its own length.
constexpr Field real_list(const char* name, const char* text) {
    return {name, kind::real_list, JNONE, JNONE, JNONE, text};
}
// As with dynamic_integers, the length may change during the life of a record.
constexpr Field dynamic_reals(const char* name, const char* text) {
    return {name, kind::real_dynamic, JNONE, JNONE, JNONE, text};
}
constexpr Field text(const char* name, int characters, const char* text) {
    return {name, kind::text, JNONE, JNONE, characters, text};
}
// The length counts the texts, characters is the size of each: 30 and 20 make room for 30 names of
// 20 characters.
constexpr Field texts(const char* name, int length, int characters, const char* text) {
    return {name, kind::text_array, JNONE, length, characters, text};
}
// The size of a text is fixed for all records, the number of texts is not.
constexpr Field text_list(const char* name, int characters, const char* text) {
    return {name, kind::text_list, JNONE, JNONE, characters, text};
}
// Names that differ only behind the given number of characters share a key. The keys of resultcase
// and model can do so, and FNDPAR allows for it.
constexpr Field text_key(const char* name, int block, int characters, const char* text) {
    return {name, kind::text_key, block, JNONE, characters, text};
}
// No text size is given, since DEFDYN takes none.
constexpr Field dynamic_texts(const char* name, const char* text) {
    return {name, kind::text_dynamic, JNONE, JNONE, JNONE, text};
}
/// An array of a capacity model's values, whose rows stand in modelvalues.cpp.
Field model_values(const char* name, const char* text) {
    // The name must be one of the fields in model_arrays(), for the row found is used at once. The
    // length comes from that row, so the record has a place for each value listed there.
    const auto array = std::ranges::find(model_arrays(), std::string_view(name), &ModelArray::field);
    return reals(name, static_cast<int>(array->length()), text);
}

// Not constexpr like the other lists, because model_values asks model_arrays() for the lengths.
// BCM.CMA has the 8 characters of CMA.NAME and holds the parent's name whole; the two lengths
// belong together.
const Field BCM[] = {
    text_key("BCM.NAME", 100, 16, "BCM (Basic Capacity Model), Name"),
    text_key("BCM.CMA", 100, 8, "BCM, Parent CMA"),
    text("BCM.TYP", 3, "BCM, Type of Capacity Model"),
    integer("BCM.TAG", "BCM, Selection tag"),
    reals("BCM.XYZ", 12, "BCM, location coordinates"),
    reals("BCM.CRN", 12, "BCM, corner coordinates"),
    reals("BCM.TRN", 9, "BCM, Local transformation"),
    model_values("BCM.MAT", "BCM, material"),
    model_values("BCM.PAN", "BCM, Panel geometry"),
    model_values("BCM.PDA", "BCM, Plate data"),
    model_values("BCM.STF", "BCM, stiffener dimensions"),
    model_values("BCM.SDA", "BCM, stiffener data"),
    model_values("BCM.GIR", "BCM, girder dimensions"),
    model_values("BCM.GDA", "BCM, girder data"),
    integers("BCM.MOM", 4, "BCM, bending moment reference"),
    dynamic_integers("BCM.VRS", "BCM, VRS edge forces"),
    model_values("BCM.ACM", "BCM, Additional Correction Moment Data"),
    integer("BCM.RST", "BCM, Selection tag"),
};

// The result tables of all design codes; each field gets its table's name in front, each text its code's name.
constexpr Field CCR[] = {
    text_key(".REF", 1000, 24, " results, main key reference"),
    text_key(".BCM", 1000, 16, " results, Parent BCM"),
    text_key(".CCT", 1000, 8, " results, reference to CCT table"),
    integer_key(".RSK", 1000, " results, single value sort key"),
    two_way_key(".RCK", 1000, 2, " results, Combined BCM & result value key"),
    two_way_key(".RRK", 1000, 2, " results, Combined RES & result value key"),
    integer(".KID", " results, Sort key identification"),
    real(".PHS", " results, Phase angle (degrees)"),
    integer_list(".INT", " INTEGER results"),
    real_list(".REA", " REAL results"),
    text_list(".CHR", 8, " CHARACTER results"),
};

// One record describes one check. Entries at the same position in the names, texts, types and
// indices belong to one parameter. The sizes 8 and 72 are those of the texts in CheckParameter.
constexpr Field CCT[] = {
    text_key("CCT.NAME", 1000, 8, "Code Check Text object name (key)"),
    integer("CCT.NPA", "Number of Code Check parameters"),
    text_list("CCT.PAR.NAM", 8, "CCT, parameter names"),
    text_list("CCT.PAR.TXT", 72, "CCT, parameter description"),
    text_list("CCT.PAR.TYP", 8, "CCT, parameter type"),
    integer_list("CCT.PAR.IDX", "CCT, parameter storage indices"),
    integers("CCT.PAR.KEY", 3, "CCT, parameter sort key identification"),
};

// What runs along girders, stiffeners or plates is dynamic, because its number differs from
// assembly to assembly. The location has the same size in each record and uses plain arrays.
constexpr Field CMA[] = {
    text_key("CMA.NAME", 100, 8, "CMA (Capacity Model Assembly), Name"),
    text("CMA.TEXT", 72, "CMA, Descriptive text"),
    text("CMA.REF", 8, "CMA, Reference CMA"),
    text("CMA.LOC", 16, "CMA, Location type"),
    integers("CMA.LOC.NOD", 8, "CMA, Corner nodes (Finite Element Model)"),
    reals("CMA.LOC.XYZ", 12, "CMA, Corner coordinates"),
    reals("CMA.LOC.LXY", 2, "CMA, X and Y dimensions"),
    integer("CMA.GIR.NGS", "CMA, Number of girder spacings"),
    dynamic_reals("CMA.GIR.GSP", "CMA, Girder spacings"),
    dynamic_integers("CMA.GIR.REF", "CMA, Girder cross section references"),
    dynamic_integers("CMA.GIR.MOM", "CMA, Girder bending moment references"),
    dynamic_integers("CMA.GIR.VRS", "CMA, Girder VRS edge force references"),
    dynamic_reals("CMA.GIR.SEC", "CMA, Girder cross sections"),
    dynamic_integers("CMA.GIR.MRF", "CMA, Girder material references"),
    dynamic_reals("CMA.GIR.MAT", "CMA, Girder material"),
    dynamic_integers("CMA.STF.NSS", "CMA, No of stiffener spacings in each girder spacing"),
    dynamic_reals("CMA.STF.SSP", "CMA, Stiffener spacings"),
    dynamic_integers("CMA.STF.REF", "CMA, Stiffener cross section references"),
    dynamic_integers("CMA.STF.MOM", "CMA, Stiffener bending moment references"),
    dynamic_integers("CMA.STF.VRS", "CMA, Stiffener VRS edge force references"),
    dynamic_reals("CMA.STF.SEC", "CMA, Stiffener cross sections"),
    dynamic_integers("CMA.STF.MRF", "CMA, Stiffener material references"),
    dynamic_reals("CMA.STF.MAT", "CMA, Stiffener material"),
    dynamic_reals("CMA.PLT", "CMA, Plate thicknesses"),
    dynamic_reals("CMA.PDA", "CMA, Plate data"),
    dynamic_integers("CMA.PLT.MRF", "CMA, Plate material references"),
    dynamic_reals("CMA.PLT.MAT", "CMA, Plate material"),
    integer("CMA.LOAD", "CMA, Number of Load Calculations"),
    dynamic_reals("CMA.STF.PLM", "CMA, Attached Plate Stiffener material"),
};

// CML.REF holds the pair key, which may be cut, and CML.BCM the whole model name that tells equal
// keys apart. The static, real and imaginary arrays of a group have equal lengths, so a place
// means the same load in all three. There is no list field here, so add_pair can make a record
// without giving lengths.
constexpr Field CML[] = {
    text_key("CML.REF", 10240, 24, "CM Loads, KEY reference"),
    text_key("CML.BCM", 1000, 16, "CM Loads, Parent BCM"),
    integers("CML.UPD", 2, "CM loads, manual update control data"),
    integer("CML.CPX", "CM loads, complex flag"),
    integers("CML.UNR.INT", 5, "CML Unreduced loads, Integer control data"),
    dynamic_reals("CML.UNR.PAR", "CML Unreduced loads, Edge parameters"),
    dynamic_reals("CML.UNR.SIG", "CML Unreduced loads, Normal stresses (STATIC)"),
    dynamic_reals("CML.UNR.SIGR", "CML Unreduced loads, Normal stress (REAL part)"),
    dynamic_reals("CML.UNR.SIGI", "CML Unreduced loads, Normal stresses (IMAG. part)"),
    dynamic_reals("CML.UNR.TAU", "CML Unreduced loads, Shear stresses (STATIC)"),
    dynamic_reals("CML.UNR.TAUR", "CML Unreduced loads, Shear stress (REAL part)"),
    dynamic_reals("CML.UNR.TAUI", "CML Unreduced loads, Shear stress (IMAG. part)"),
    reals("CML.RED", load_stress_count, "CML Reduced loads, STATIC values"),
    reals("CML.REDR", load_stress_count, "CML Reduced loads, COMPLEX values (REAL part)"),
    reals("CML.REDI", load_stress_count, "CML Reduced loads, COMPLEX values (IMAGINARY part)"),
    integers("CML.AUX.FLG", auxiliary_load_count, "CML Auxiliary load flags"),
    reals("CML.AUX.VAL", auxiliary_load_count, "CML Auxiliary load values (STATIC)"),
    reals("CML.AUX.VALR", auxiliary_load_count, "CML Auxiliary load values (REAL)"),
    reals("CML.AUX.VALI", auxiliary_load_count, "CML Auxiliary load values (IMAGINARY)"),
};

// Both numbers are keys, so an element can be found by either of them.
constexpr Field ELE[] = {
    integers_key("ELE.EXT", 1000, 2, "External element number"),
    integers_key("ELE.INT", 1000, 2, "Internal element number"),
    integer("ELE.TAG", "Element tag"),
};

// GRP.ELE is a list and not dynamic: NamedField::put stores no more elements than the record was
// made for.
constexpr Field GRP[] = {
    text_key("GRP.NAME", 1000, 8, "Subset_name"),
    integers_key("GRP.SUP", 1000, 2, "Subset_superelement_number"),
    integer_list("GRP.ELE", "Subset_element_definition"),
    text("GRP.TEXT", 72, "Subset_user_description"),
};

// LAT.BCM is as long as BCM.NAME, so a model's name is not cut here.
constexpr Field LAT[] = {
    text_key("LAT.BCM", 1000, 16, "LAT, BCM name (key)"),
    integers("LAT.ELE", 20, "LAT, Finite Element references"),
    reals("LAT.ITP", 10, "LAT, Interpolation data"),
};

// The points are not stored in the line itself: LIN.PNT refers to records of table PNT.
constexpr Field LIN[] = {
    text_key("LIN.NAME", 1000, 8, "LIN, Line name (key)"),
    integer("LIN.NPT", "LIN, Number of line points"),
    reals("LIN.BEG", 3, "LIN, Line start point"),
    reals("LIN.END", 3, "LIN, Line end point"),
    real("LIN.TCK", "LIN, Line thickness"),
    dynamic_reals("LIN.PAR", "LIN, line point parameters"),
    dynamic_integers("LIN.PNT", "LIN, PNT references"),
};

// The key names only the model; the edge and the point that a record is about stand in the fields
// behind it. The last three fields are built like the first three of PNT.
constexpr Field LTR[] = {
    text_key("LTR.BCM", 1000, 16, "LTR, BCM name (key)"),
    integer("LTR.IEDG", "LTR, Edge number"),
    integer("LTR.IEDG.PNT", "LTR, Point number within CM edge"),
    real("LTR.IEDG.PAR", "LTR, Edge parameter of edge point"),
    real("LTR.IEDG.TCK", "LTR, Result value factor"),
    dynamic_integers("LTR.IDAT", "LTR, result point integer control data"),
    dynamic_reals("LTR.STRN", "LTR, Stress transformation matrices"),
    dynamic_reals("LTR.EXTR", "LTR, Stress extrapolation parameters"),
};

// A name has room for a value of each kind side by side. The length of the key comes from
// setting_name_length, so names of settings fit.
constexpr Field MAS[] = {
    text_key("MAS.NAME", 100, setting_name_length, "MAS name field (key)"),
    integer("MAS.INTEGER", "MAS integer field"),
    real("MAS.REAL", "MAS real field"),
    text("MAS.CHARACTER", 80, "MAS character field"),
    dynamic_reals("MAS.RARR", "MAS Real array field"),
};

// The parameters can grow, but their names are a fixed array: NamedField::put drops names beyond
// the thirtieth.
constexpr Field MAT[] = {
    text_key("MAT.NAME", 1000, 8, "MAT, Material name (key)"),
    integers_key("MAT.REF", 1000, 2, "MAT, Material references (key array)"),
    text("MAT.TYP", 8, "MAT, Material type"),
    dynamic_reals("MAT.PAR", "MAT, Material parameters (VQF)"),
    texts("MAT.PAR.NAM", 30, 20, "MAT, Material parameters names"),
};

// Built like ELE, with a key for each of the two numberings.
constexpr Field NOD[] = {
    integers_key("NOD.EXT", 1000, 2, "External node id"),
    integers_key("NOD.INT", 1000, 2, "Internal node id"),
    integer("NOD.TAG", "Node tag"),
};

// Has no key: a record is reached by its number, as LIN.PNT keeps it.
constexpr Field PNT[] = {
    dynamic_integers("PNT.IDAT", "PNT, result point integer control data"),
    dynamic_reals("PNT.STRN", "PNT, Stress transformation matrices"),
    dynamic_reals("PNT.EXTR", "PNT, Stress extrapolation parameters"),
    real("PNT.RFAC", "PNT, Result value factor"),
};

// A name of 8 characters leaves 24 - 8 - 1 = 15 in the pair key for the model. The last three
// fields are dynamic, because the number of basic cases in a combination varies.
constexpr Field RES[] = {
    text_key("RES.NAME", 100, 8, "Resultcase name"),
    text("RES.TEXT", 72, "Resultcase descriptive text"),
    integer_key("RES.IRES", 1000, "MIRTO Internal resultcase reference number"),
    integer("RES.CALC", "MIRTO calculation type"),
    integer("RES.CPLX", "Complex flag"),
    integer("RES.TAG", "Resultcase tag"),
    text("RES.LIM", 6, "Resultcase limit state"),
    integer("RES.CNB", "Combination: Number of basic resultcases"),
    dynamic_texts("RES.CNM", "Combination: Basic resultcase names"),
    dynamic_reals("RES.CFC", "Combination: Basic resultcase factors"),
    dynamic_reals("RES.CPH", "Combination: Basic resultcase phase angles"),
};

// The general parameters have the same 17 places for all sections; the specific ones are dynamic,
// since each kind has its own dimensions.
constexpr Field SEC[] = {
    text_key("SEC.NAME", 1000, 8, "SEC, Section name (key)"),
    integers_key("SEC.REF", 1000, 2, "SEC, Section references (key array)"),
    text("SEC.TYP", 8, "SEC, Section type"),
    reals("SEC.PAR1", 17, "SEC, General section paramaters"),
    dynamic_reals("SEC.PAR2", "SEC, Specific section parameters"),
};

constexpr Field SUP[] = {
    integers_key("SUP.IDX", 1000, 2, ""),
    integer_key("SUP.HIE", 1000, ""),
    text("SUP.TEXT", 72, "Superelement descriptive text"),
};

// Without a key, like PNT. It has two fixed places for lines, where VRS has a list that can grow.
constexpr Field SRS[] = {
    reals("SRS.STR", 3, "SRS, Section start point"), reals("SRS.STP", 3, "SRS, Section stop point"),
    real("SRS.GZ0", "SRS, Centre of gravity"),       real("SRS.ECC", "SRS, beam eccentricity"),
    integers("SRS.LIN", 2, "SRS, Plate lines"),      integer("SRS.PNT", "SRS, beam point"),
};

// VRS.LIN holds numbers of LIN records, so the lines must be made before they can be entered here.
constexpr Field VRS[] = {
    reals("VRS.STR", 3, "VRS, Section start point"),     reals("VRS.STP", 3, "VRS, Section stop point"),
    real("VRS.GZ0", "VRS, Centre of gravity"),           reals("VRS.ARE", 4, "VRS, section sub-areas"),
    integer("VRS.NLI", "VRS, Number of straight lines"), dynamic_integers("VRS.LIN", "VRS, References to LIN records"),
    integer("VRS.PNT", "VRS, References to PNT record"),
};

constexpr Field SET[] = {
    text_key("SET.NAME", 1000, 8, "SET, Set name (key)"),
};

// The table number is dropped: later users look it up by name.
void define_table(TextIn name, TextIn title) {
    int table = 0;
    DSTAB(table, name, table_cleared, title);
}

void define_field(const Field& field, TextIn name, TextIn text) {
    int number = 0;
    // The three dynamic kinds have a routine of their own, which takes just name, kind and text.
    // For the others the value after the kind is 0 for a key and JNONE for the rest. A further
    // dynamic kind would have to be added to this test.
    if (field.kind == kind::integer_dynamic || field.kind == kind::real_dynamic || field.kind == kind::text_dynamic)
        DEFDYN(number, name, field.kind, text);
    else
        DSFLD(number, name, field.kind, field.block == JNONE ? JNONE : 0, field.block, field.length, field.characters,
              text);
}

struct Table {
    const char* name;
    const char* title;
    // Only refers to one of the arrays above, which last for the whole run.
    std::span<const Field> fields;
};
// Stands apart from the array below because the result tables are defined between the two.
constexpr Table models = {"BCM", "Basic Capacity Models", BCM};
// QVDTAB defines the tables in this order. A new table needs its list of fields and a row here.
constexpr Table tables[] = {
    {"CCT", "Code Check Text", CCT},
    {"CMA", "Capacity Model Assemblies", CMA},
    {"CML", "Capacity Model Loads", CML},
    {"ELE", "Global_element_tag_table", ELE},
    {"GRP", "Group table", GRP},
    {"LAT", "Lateral load calculation (LAT), FEM to Capacity Model", LAT},
    {"LIN", "Line table", LIN},
    {"LTR", "Load Transfomations (LTR), FEM to Capacity Model", LTR},
    {"MAS", "", MAS},
    {"MAT", "Material table", MAT},
    {"NOD", "Global_node_tag_table", NOD},
    {"PNT", "PNT, FEM reference points", PNT},
    {"RES", "Resultcases", RES},
    {"SEC", "Section Parameter (SEC), Section Parameters on CM", SEC},
    {"SUP", "", SUP},
    {"SRS", "Simply Refined Section table", SRS},
    {"VRS", "Very Refined Section table", VRS},
    {"SET", "Set table", SET},
};

void define(const Table& table) {
    // The table comes first, then its fields in the order of their list.
    define_table(table.name, table.title);
    for (const Field& field : table.fields) define_field(field, field.name, field.text);
}

void define_results(const DesignCode& code) {
    const std::string written = code.written;
    const std::string name = code.results;
    define_table(name, written + " Code Check results");
    // For a code whose results are in CCH, ".REF" becomes the field "CCH.REF", and the code's
    // written name goes in front of " results, main key reference".
    for (const Field& field : CCR) define_field(field, name + field.name, written + field.text);
}

} // namespace

void QVDTAB() {
    define(models);
    // A further design code gets its table without a change here. pair_table goes through the same
    // codes, so it knows each result table that is defined.
    for (const DesignCode& code : design_codes()) define_results(code);
    for (const Table& table : tables) define(table);
}

} // namespace quav
