/*
 * Holds constant tables that tie values of a CapacityModel to their place, name, explanation and,
 * for codes, their words. `arrays` arranges these tables by record field and model type; layout_of
 * picks one cell, from which values() and listed() hand out spans. listed_values, model_value and
 * factors_with search the same rows by field, name or typed word. The spans and pointers they
 * return refer to these constants and stay valid while the program runs, so a row added or moved
 * here changes what all of them give.
 */
#include "model/modelvalues.h"

#include <algorithm>

namespace quav {
namespace {

using M = CapacityModel;
using Material = ModelMaterial;
using S = ModelSection;
using C = MomentCorrection;

/// @param path  a member of the model; or a part of it, then the part's member
template <auto... path>
constexpr ArrayPlace<M> at = value_at<M, path...>;

// Shared by SDA and GDA. The entry marked usual also stands for a stored 0, so a code that was
// never set reads as continuous.
constexpr CodedWord ends[] = {{EndCondition::continuous, "CONTINOUS", "Continous", true},
                              {EndCondition::sniped, "SNIPED", "Sniped"}};
// "SCALED" is also the `with` word of two factors in ACM. Both spellings must change together, or
// factors_with finds nothing for the word that the user types.
constexpr CodedWord combinations[] = {{MomentCombination::scaled, "SCALED", "Scaled"},
                                      {MomentCombination::unscaled, "UNSCALED", "Unscaled", true}};
// "USERSPEC" is tied in the same way to the three moment factors of ACM.
constexpr CodedWord shapes[] = {{MomentShape::envelope, "ENVELOPE", "Envelope"},
                                {MomentShape::fixed_fixed, "FIXED-FIXED", "Fix-Fix"},
                                {MomentShape::none, "NONE", "None", true},
                                {MomentShape::pinned_pinned, "PINNED-PINNED", "Pin-Pin"},
                                {MomentShape::user_specified, "USERSPEC", "Userspec"}};

// clang-format off
constexpr ModelValue MAT[] = {
    {at<&M::material, &Material::fy>, "fy", "Yield stress"},
    {at<&M::material, &Material::fp>, "fp", "Proportionality limit stress"},
    {at<&M::material, &Material::E>,  "E",  "Young's modulus"},
    {at<&M::material, &Material::ny>, "ny", "Poisson's ratio"},
};
// One of five layouts for BCM.PAN. The types reuse members of the model under different names, so
// a row has its meaning only together with its type.
constexpr ModelValue PAN_of_PLT[] = {
    {at<&M::length>,    "lx", "Length of plate, x direction"},
    {at<&M::width>,     "ly", "Length of plate, y direction"},
    {at<&M::thickness>, "t",  "Plate thickness"},
};
constexpr ModelValue PAN_of_STF[] = {
    {at<&M::length>,           "lx",  "length of stiffener, x direction"},
    {at<&M::spacing_before>,   "ly1", "Stiffener spacing BEFORE stiffener"},
    {at<&M::spacing_after>,    "ly2", "Stiffener spacing AFTER stiffener"},
    {at<&M::thickness_before>, "t1",  "Plate thickness BEFORE stiffener"},
    {at<&M::thickness_after>,  "t2",  "Plate thickness AFTER stiffener"},
};
// Takes the same before and after members as PAN_of_STF, but calls the spacings lx1 and lx2,
// because a girder's length lies along y. With six rows it is the longest layout of BCM.PAN and so
// decides length() for that array.
constexpr ModelValue PAN_of_GIR[] = {
    {at<&M::length>,            "Ly",  "Length of girder, y direction"},
    {at<&M::spacing_before>,    "lx1", "Girder spacing BEFORE girder"},
    {at<&M::spacing_after>,     "lx2", "Girder spacing AFTER girder"},
    {at<&M::thickness_before>,  "t1",  "Plate thickness BEFORE girder"},
    {at<&M::thickness_after>,   "t2",  "Plate thickness AFTER girder"},
    {at<&M::stiffener_spacing>, "lya", "Average stiffener spacing, y direction"},
};
// `Ly` is the member `width` here, while the same name means `length` in PAN_of_GIR and
// `panel_width` in SDA.
constexpr ModelValue PAN_of_USP[] = {
    {at<&M::length>,            "Lx",  "Length of panel, x direction"},
    {at<&M::width>,             "Ly",  "Length of panel, y direction"},
    {at<&M::stiffener_spacing>, "lya", "Average stiffener spacing, y direction"},
    {at<&M::thickness>,         "t",   "Plate thickness"},
};
// The girder spacing stands third, so the stiffener spacing and the thickness come one position
// later than in PAN_of_USP.
constexpr ModelValue PAN_of_OSP[] = {
    {at<&M::length>,            "Lx",  "Length of panel, x direction"},
    {at<&M::width>,             "Ly",  "Length of panel, y direction"},
    {at<&M::girder_spacing>,    "lxa", "Average girder spacing, x direction"},
    {at<&M::stiffener_spacing>, "lya", "Average stiffener spacing, y direction"},
    {at<&M::thickness>,         "t",   "Plate thickness"},
};
constexpr ModelValue PDA[] = {
    {at<&M::plate_type>,         "PTYP", "Plate type"},
    {at<&M::stiffener_failure>,  "PSTF", "Stiffener failure parameter"},
    {at<&M::deformation>,        "PDEF", "Deformation parameter"},
    {at<&M::elastic_deflection>, "wa",   "Max allowable elastic deformation"},
    {at<&M::plastic_deflection>, "wp",   "Max allowable plastic deformation"},
};
// The first four rows must remain the web and flange sizes: panels list only the first `of_panel`
// rows, and a row inserted among them would push the flange thickness out of their list.
constexpr ModelValue STF[] = {
    {at<&M::stiffener, &S::hw>,       "hws", "Stiffener web height"},
    {at<&M::stiffener, &S::tw>,       "tws", "Stiffener web thickness"},
    {at<&M::stiffener, &S::bf>,       "bfs", "Stiffener flange width"},
    {at<&M::stiffener, &S::tf>,       "tfs", "Stiffener flange thickness"},
    {at<&M::stiffener, &S::a>,        "afs", "Distance between webs (=0.0 if one web)"},
    {at<&M::stiffener, &S::ef>,       "efs", "Flange eccentricity"},
    {at<&M::stiffener, &S::plate_E>,  "pls", "Attached plate min. Young Modulus"},
    {at<&M::stiffener, &S::plate_fy>, "pfy", "Attached plate min. Yield stress"},
};
// SSTF is the same member, `stiffener_failure`, that PDA calls PSTF and GDA calls GSTF.
constexpr ModelValue SDA[] = {
    {at<&M::panel_width>,       "Ly",   "Length of girder, y direction"},
    {at<&M::lateral_support>,   "Ltx",  "Distance between lateral supports"},
    {at<&M::buckling_factor>,   "ks0",  "Buckling length factor, without lateral load"},
    {at<&M::moment_factor>,     "ms0",  "Bending moment factor , without lateral load"},
    {at<&M::buckling_factor_p>, "ksp",  "Buckling length factor, including lateral load"},
    {at<&M::moment_factor_p>,   "msp",  "Bending moment factor , including lateral load"},
    {at<&M::end_condition>,     "SEND", "End condition", ends},
    {at<&M::member_type>,       "STYP", "Stiffener Type"},
    {at<&M::stiffener_failure>, "SSTF", "Stiffener Failure parameter"},
};
// Has the section members of STF in the same order, read from the girder instead. Its first four
// rows are bound by `of_panel` as well.
constexpr ModelValue GIR[] = {
    {at<&M::girder, &S::hw>,       "hwg", "Girder web height"},
    {at<&M::girder, &S::tw>,       "twg", "Girder web thickness"},
    {at<&M::girder, &S::bf>,       "bfg", "Girder flange width"},
    {at<&M::girder, &S::tf>,       "tfg", "Girder flange thickness"},
    {at<&M::girder, &S::a>,        "afg", "Distance between webs (=0.0 if one web)"},
    {at<&M::girder, &S::ef>,       "efg", "Flange eccentricity"},
    {at<&M::girder, &S::plate_E>,  "pls", "Attached plate min. Young Modulus"},
    {at<&M::girder, &S::plate_fy>, "pfy", "Minimum Yield stress from adjacent plates"},
};
// Its seven members all occur in SDA too, but in another order and without the two factors for
// lateral load. A position in one table therefore says nothing about the other.
constexpr ModelValue GDA[] = {
    {at<&M::lateral_support>,   "Lty",  "Distance between lateral supports"},
    {at<&M::buckling_factor>,   "kg",   "Buckling length factor"},
    {at<&M::moment_factor>,     "mg",   "Bending moment factor"},
    {at<&M::member_type>,       "GTYP", "Girder Type"},
    {at<&M::stiffener_failure>, "GSTF", "Stiffener Failure parameter"},
    {at<&M::panel_width>,       "Lx",   "Panel width in x-direction"},
    {at<&M::end_condition>,     "SEND", "End condition", ends},
};
// The two coded rows must stay in front, because `words` cuts the listed part off behind them. The
// factors after them are reached by their `with` word: SHAPE typed as USERSPEC brings FEnd1, FMid
// and FEnd2, and COMBINATION typed as SCALED brings SFem and SCorr. The last number in a factor's
// row is what is offered when the model has none.
constexpr ModelValue ACM[] = {
    {at<&M::correction, &C::combination>,       "COMBINATION", "Combination Option Correction Moment", combinations},
    {at<&M::correction, &C::shape>,             "SHAPE",       "Shape of Correction Moment", shapes},
    {at<&M::correction, &C::end1>,              "FEnd1",       "Moment Factor End 1 : ",     {}, "USERSPEC", -0.025F},
    {at<&M::correction, &C::middle>,            "FMid",        "Moment Factor Midspan : ",   {}, "USERSPEC", 0.1F},
    {at<&M::correction, &C::end2>,              "FEnd2",       "Moment Factor End 2 : ",     {}, "USERSPEC", -0.025F},
    {at<&M::correction, &C::fe_factor>,         "SFem",        "Factor for FE Moment: ",     {}, "SCALED", 1},
    {at<&M::correction, &C::correction_factor>, "SCorr",       "Factor Correction Moment: ", {}, "SCALED", 1},
};

constexpr std::size_t of_panel = 4; ///< a panel's sections are a web and a flange
constexpr std::size_t words = 2;    ///< the factors behind them come with these

// The columns must follow the numbers of ModelType, since layout_of uses the type as an index. An
// empty pair of braces means that the type does not have the array; a table without a count is
// listed in full.
constexpr ModelArray arrays[] = {
    //                                          PLT         STF           GIR           USP              OSP
    {"BCM.MAT", "Material", "M",              {{MAT,        MAT,          MAT,          MAT,             MAT}}},
    {"BCM.PAN", "Plate geometry", "H",        {{PAN_of_PLT, PAN_of_STF,   PAN_of_GIR,   PAN_of_USP,      PAN_of_OSP}}},
    {"BCM.PDA", "Plate parameters", "H",      {{PDA,        {},           {},           {},              {}}}},
    {"BCM.STF", "Stiffener section", "S",     {{{},         STF,          STF,          {STF, of_panel}, {STF, of_panel}}}},
    {"BCM.SDA", "Stiffener parameters", "H",  {{{},         SDA,          {},           {},              {}}}},
    {"BCM.GIR", "Girder section", "G",        {{{},         {},           GIR,          {},              {GIR, of_panel}}}},
    {"BCM.GDA", "Girder parameters", "H",     {{{},         {},           GDA,          {},              {}}}},
    {"BCM.ACM", "Moment Correction", "H",     {{{},         {ACM, words}, {ACM, words}, {},              {}}}},
};
// clang-format on
static_assert(std::ranges::all_of(arrays,
                                  [](const ModelArray& array) {
                                      // Checks the listed rows, not all rows, at compile time. SDA
                                      // comes closest to the limit of 10 with its nine.
                                      return std::ranges::all_of(array.of_type, [](const ModelArray::Layout& layout) {
                                          return layout.listed <= most_model_values;
                                      });
                                  }),
              "raise most_model_values");

// Unknown is turned away before the cast, as it has no column in `of_type`. Callers take nullptr
// as an empty layout.
const ModelArray::Layout* layout_of(const ModelArray& array, ModelType type) {
    return type == ModelType::unknown ? nullptr : &array.of_type[static_cast<std::size_t>(type)];
}

} // namespace

// Gives nullptr when nearest_integer finds no integer or when no word has the code, as for a value
// without words.
const CodedWord* ModelValue::word(float value) const {
    const std::optional<int> code = nearest_integer(value);
    // An empty optional equals neither a code nor 0, so it matches nothing. A 0 matches the usual
    // word even if that word's own code differs; the first match in table order wins.
    const auto found = std::ranges::find_if(
        words, [&](const CodedWord& word) { return word.code == code || (code == 0 && word.usual); });
    return found == words.end() ? nullptr : &*found;
}

// Only for values that have words, one of them marked usual: the result of the search is
// dereferenced without a test. Each of the three word tables above marks exactly one.
const CodedWord& ModelValue::usual_word() const {
    return *std::ranges::find(words, true, &CodedWord::usual);
}

ModelValues ModelArray::values(ModelType type) const {
    const Layout* layout = layout_of(*this, type);
    return layout == nullptr ? ModelValues() : layout->values;
}

// For a USP panel, BCM.STF lists four rows while values() gives all eight. The rest are still kept
// in the record, so code that reads or writes the array needs values().
ModelValues ModelArray::listed(ModelType type) const {
    const Layout* layout = layout_of(*this, type);
    return layout == nullptr ? ModelValues() : layout->values.first(layout->listed);
}

std::size_t ModelArray::length() const {
    // Measures whole layouts, not the listed part: BCM.ACM needs 7 places although it lists 2, and
    // BCM.PAN needs 6, the largest of 3, 5, 6, 4 and 5.
    return std::ranges::max(of_type, {}, [](const Layout& layout) { return layout.values.size(); }).values.size();
}

std::span<const ModelArray> model_arrays() {
    return arrays;
}

// An unknown field, an unknown type and a type without the array all give the same empty span, so
// the caller cannot tell them apart.
ModelValues listed_values(ModelType type, TextIn field) {
    const auto array = std::ranges::find_if(arrays, [&](const ModelArray& a) { return field == a.field; });
    return array == std::end(arrays) ? ModelValues() : array->listed(type);
}

// Searches by array, then type, then row, and returns the first match. Names are not unique: "pls"
// gives the row for the stiffener, as BCM.STF stands before BCM.GIR. Where the exact place
// matters, the type and field are needed too, as in listed_values.
const ModelValue* model_value(TextIn name) {
    for (const ModelArray& array : arrays)
        for (const ModelArray::Layout& layout : array.of_type)
            for (const ModelValue& value : layout.values)
                if (name == value.name) return &value;
    return nullptr;
}

// Keeps the order of ACM, so "USERSPEC" gives end 1, midspan, end 2. A word that no factor belongs
// to gives an empty vector.
std::vector<const ModelValue*> factors_with(TextIn typed_word) {
    std::vector<const ModelValue*> factors;
    // Rows with words are the choices themselves, not factors, and are passed over whatever was
    // typed.
    for (const ModelValue& value : ACM)
        if (value.words.empty() && typed_word == value.with) factors.push_back(&value);
    return factors;
}

} // namespace quav
