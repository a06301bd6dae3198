#pragma once
#include "services/text/text.h"

#include <array>
#include <vector>

// A capacity model is what a code checks as one: a plate, a stiffener or girder with the plating on both sides of it,
// or a whole panel. How its record keeps its values, and what they are called, tells model/modelvalues.h. x runs along
// the stiffeners, y along the girders.

namespace quav {

/// In the database and in reports these names stand for the types.
enum class ModelType {
    PLT, ///< plate between two stiffeners and two girders
    STF, ///< stiffener
    GIR, ///< girder
    USP, ///< panel with members in one direction
    OSP, ///< panel with stiffeners and girders
    unknown
};
inline constexpr std::array model_types = {ModelType::PLT, ModelType::STF, ModelType::GIR, ModelType::USP,
                                           ModelType::OSP};
ModelType model_type(TextIn name);
/// "PLT", "STF", ...; blank for `unknown`.
Text<3> name_of(ModelType type);
/// Whether models of the type are lines: stiffeners and girders.
constexpr bool is_member(ModelType type) {
    return type == ModelType::STF || type == ModelType::GIR;
}
constexpr bool is_panel(ModelType type) {
    return type == ModelType::USP || type == ModelType::OSP;
}

using Position = std::array<float, 3>;

struct ModelMaterial {
    float fy = 0; ///< yield stress
    float fp = 0; ///< proportionality limit
    float E = 0;
    float ny = 0;
    bool operator==(const ModelMaterial&) const = default;
};

/// The profile of a stiffener or girder, without plating.
struct Profile {
    float hw = 0; ///< web height
    float tw = 0; ///< web thickness
    float bf = 0; ///< flange width
    float tf = 0; ///< flange thickness
    float a = 0;  ///< distance between the webs, 0 for one web
    float ef = 0; ///< eccentricity of the flange

    float area() const { return (a > 0 ? 2.0F : 1.0F) * hw * tw + bf * tf; }
    bool operator==(const Profile&) const = default;
};
struct ModelSection : Profile {
    float plate_E = 0;  ///< of a model's own member: the least of the plates beside it
    float plate_fy = 0; ///< the same
};

enum class EndCondition { continuous = 0, sniped = 1 };
/// An unset combination is unscaled, an unset shape is none.
enum class MomentCombination { unset = 0, scaled = 1, unscaled = 2 };
enum class MomentShape { unset = 0, envelope = 1, fixed_fixed = 2, none = 3, pinned_pinned = 4, user_specified = 5 };

/// How the bending moment of a member is corrected when loads are combined.
struct MomentCorrection {
    MomentCombination combination = MomentCombination::unset;
    MomentShape shape = MomentShape::unset;
    float end1 = 0, middle = 0, end2 = 0;       ///< of a user's shape
    float fe_factor = 1, correction_factor = 1; ///< of a scaled combination
};

/// What steers the check of a plate or member. A type has those whose comments name it; all others are 0.
struct DesignParameters {
    int plate_type = 0;                                    ///< PLT
    int deformation = 0;                                   ///< PLT
    float elastic_deflection = 0;                          ///< PLT: largest allowed one, below 0 for none
    float plastic_deflection = 0;                          ///< PLT: the same
    int stiffener_failure = 0;                             ///< PLT, STF, GIR
    int member_type = 0;                                   ///< STF, GIR
    EndCondition end_condition = EndCondition::continuous; ///< STF, GIR
    float buckling_factor = 0;   ///< STF, GIR: of the buckling length; of a STF without lateral load
    float moment_factor = 0;     ///< STF, GIR: the same for the bending moment
    float buckling_factor_p = 0; ///< STF: with lateral load
    float moment_factor_p = 0;   ///< STF: with lateral load
};

/// A type has the members whose comments name it; all others are 0.
struct CapacityModel : DesignParameters {
    int record = -1;
    Text<16> name;
    Text<8> assembly;
    ModelType type = ModelType::unknown;

    ModelMaterial material;

    // Plate geometry
    float length = 0;            ///< of a member along itself; of PLT, USP and OSP in x
    float width = 0;             ///< PLT, USP, OSP: in y
    float thickness = 0;         ///< PLT, USP, OSP: of the plate
    float spacing_before = 0;    ///< STF, GIR: width of the plating on the side of the first neighbour
    float spacing_after = 0;     ///< STF, GIR
    float thickness_before = 0;  ///< STF, GIR
    float thickness_after = 0;   ///< STF, GIR
    float stiffener_spacing = 0; ///< GIR, USP, OSP: on average
    float girder_spacing = 0;    ///< OSP: on average

    ModelSection stiffener; ///< all but PLT; of a GIR the stiffeners that it supports
    ModelSection girder;    ///< GIR, OSP

    float panel_width = 0;     ///< STF, GIR: of the whole field, across the member
    float lateral_support = 0; ///< STF, GIR: distance between lateral supports

    MomentCorrection correction; ///< STF, GIR

    /// STF, GIR: s l², which times a pressure and a factor of the method is a bending moment.
    float moment_of_pressure() const { return (spacing_before + spacing_after) / 2 * length * length; }

    /// The dimensions, materials and parameters of a model. Its place is read apart.
    static CapacityModel read(int record);
    /// Puts them into the model's record, assembly and type too.
    void write() const;
};

/// Where a model is, and what the FE model tells about its edges.
struct ModelPlace {
    /// A member: its first end, its last end and a point beside it; else the four corners.
    std::array<Position, 4> location{};
    /// The plating that belongs to the model.
    std::array<Position, 4> corners{};
    /// Unit vectors of x, y and z.
    std::array<Position, 3> axes{};
    /// Where the FE model tells a member's bending moment: kind of element, then sections at start, middle and end.
    std::array<int, 4> moment{};
    /// The refined sections along each edge, edges in the order of the corners.
    std::array<std::vector<int>, 4> edges;

    static ModelPlace read(int record);
    void write(int record) const;
};

/// The types, marks and places that a walk over all models looks at first.
ModelType type_of_model(int record);
bool is_selected_model(int record);

} // namespace quav
