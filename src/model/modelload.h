#pragma once
#include "services/text/text.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

// The load of a capacity model in a resultcase: a record of table CML.

namespace quav {

/// The values of a load, in the order in which table CML keeps them: the stresses that the code checks take, as forces
/// per width, then the auxiliary values, each of which a load may lack.
enum LoadComponent : std::size_t {
    fx1, ///< along x, at the end where y begins
    fx2, ///< and at the other
    fy1, ///< along y, at the end where x begins
    fy2,
    fxy,
    plat,  ///< lateral pressure
    Mbend, ///< the largest of the three moments
    pdfl,
    pbst,
    Mbend1, ///< bending moment at a member's first end; a positive one pulls its free edge
    Mbmid,
    Mbend2,
    CMend1, ///< what the lateral pressure has in them
    CMmid,
    CMend2,
    load_component_count
};

struct LoadComponentRow {
    LoadComponent component;
    const char* name;
    const char* text;
    std::string_view types; ///< of capacity models that have it
    bool typed = true;      ///< the user can give it

    bool belongs_to(TextIn type) const { return !type.blank() && types.find(type.trimmed()) != std::string_view::npos; }
};
// clang-format off
inline constexpr LoadComponentRow load_components[load_component_count] = {
    {fx1,    "fx1",    "Normal stress*plate thickness (x direction)", "PLT STF GIR USP OSP"},
    {fx2,    "fx2",    "Normal stress*plate thickness (x direction)", "PLT GIR"},
    {fy1,    "fy1",    "Normal stress*plate thickness (y direction)", "PLT STF GIR OSP"},
    {fy2,    "fy2",    "Normal stress*plate thickness (y direction)", "PLT STF"},
    {fxy,    "fxy",    "In-plane shear stress*plate thickness",       "PLT STF GIR OSP"},
    {plat,   "plat",   "Lateral plate load",                          "PLT STF GIR OSP"},
    {Mbend,  "Mbend",  "Maximum Beam bending moment",                 "STF GIR"},
    {pdfl,   "pdfl",   "Lateral plate deflection",                    "PLT"},
    {pbst,   "pbst",   "Plate bending stress due to lateral load",    "PLT"},
    {Mbend1, "Mbend1", "Beam bending moment at end 1",                "STF GIR"},
    {Mbmid,  "Mbmid",  "Beam bending moment at midspan",              "STF GIR"},
    {Mbend2, "Mbend2", "Beam bending moment at end 2",                "STF GIR"},
    {CMend1, "CMend1", "Correction bending moment at end 1",          "STF GIR", false},
    {CMmid,  "CMmid",  "Correction bending moment at midspan",        "STF GIR", false},
    {CMend2, "CMend2", "Correction bending moment at end 2",          "STF GIR", false},
};
// clang-format on
inline constexpr std::size_t load_stress_count = fxy + 1;
inline constexpr std::size_t auxiliary_load_count = load_component_count - load_stress_count;
static_assert(
    [] {
        for (std::size_t i = 0; i < load_component_count; ++i)
            if (load_components[i].component != i) return false;
        return true;
    }(),
    "a row for each component, in their order");

/// The components that the user can give capacity models of a type.
std::vector<LoadComponent> typed_components(TextIn type);

/// The moments at a member's first end, in its middle and at its last end, and what the lateral pressure has in them.
inline constexpr std::array member_moments = {Mbend1, Mbmid, Mbend2};
inline constexpr std::array lateral_moments = {CMend1, CMmid, CMend2};

/// Whether a load that has these components has any bending moment.
constexpr bool has_moments(const std::array<bool, load_component_count>& given) {
    return given[Mbend] || given[Mbend1] || given[Mbmid] || given[Mbend2];
}

/// A value for each component.
using LoadValues = std::array<float, load_component_count>;

/// Whether loads of a kind (0 static, 1 complex, 2 both) have a part: 0 static, 1 real, 2 imaginary.
constexpr bool has_part(int kind, std::size_t part) {
    return part == 0 ? kind != 1 : kind != 0;
}

/// A member's typed load, as far as a check must know it beside the sum that it is in. An Mbend that is none of the
/// three others may act anywhere. A pressure with which no Mbend was given bends the member, too. Moments from stresses
/// relieve that pressure, typed ones do not: so these stand here even when all have their place.
struct Unplaced {
    struct Part {
        float pressure = 0;
        float moment = 0;             ///< such an Mbend
        std::array<float, 3> given{}; ///< the moments at the first end, in the middle and at the last end
        bool operator==(const Part&) const = default;
    };
    std::array<Part, 3> parts; ///< static, real, imaginary

    bool is_pressure() const;
    bool is_moment() const;
    bool operator==(const Unplaced&) const = default;
};

/// Stresses along the four edges, which run round the model from corner to corner: across edges 1 and 3 is y, across 2
/// and 4 x. Points follow each other in pairs, one for each element that the edge crosses.
using EdgeValues = std::array<std::vector<float>, 4>;

struct ModelLoad {
    int kind = 0; ///< 0 static, 1 complex, 2 both
    /// Number of the stresses or of the loads that it was made of (capacity/transfer/outdated.h). Typed ones have none.
    int origin = 0;
    int changes = 0; ///< by hand; to type a load is the first
    /// Components that the load has: all stresses, and some auxiliary values.
    std::array<bool, load_component_count> given = [] {
        std::array<bool, load_component_count> stresses{};
        std::fill_n(stresses.begin(), load_stress_count, true);
        return stresses;
    }();
    EdgeValues parameters; ///< places of the points along their edge, 0 to 1
    struct Part {
        LoadValues values{};
        EdgeValues normal;
        EdgeValues shear;
        bool operator==(const Part&) const = default;
    };
    std::array<Part, 3> parts; ///< static, real, imaginary
    /// Of a member's sum: those among the loads that it was made of. Other loads have none, their values tell it.
    std::optional<std::vector<Unplaced>> kept_apart;

    bool is_typed() const { return is_by_hand() && origin == 0; }
    /// Typed, or made of others and changed since.
    bool is_by_hand() const { return changes > 0; }
    /// Whether the edges tell what the values are.
    bool has_edges() const { return !is_by_hand(); }
    /// What a check must know beside the values: `kept_apart`, or the load itself when it is such a one.
    std::vector<Unplaced> unplaced() const;

    /// The values as they act at a phase angle in degrees; 0 for those that are not given.
    LoadValues at(float angle) const;

    static ModelLoad read(int record);
    /// All but the stresses along the edges, for many loads at a time.
    static ModelLoad read_values(int record);
    /// Puts all but the record's key.
    void write(int record) const;
    bool operator==(const ModelLoad&) const = default;
};

/// Makes it the load of a model in a resultcase. False when the database is full: then all is as before.
bool store_load(TextIn model, TextIn resultcase, const ModelLoad& load);

/// A load at a phase angle, from its static value and the two parts of its complex one.
class AtPhase {
public:
    /// @param kind   of the load
    /// @param angle  degrees
    AtPhase(int kind, float angle);
    float operator()(float fixed, float real, float imaginary) const;

private:
    int kind_;
    float cosine_, sine_;
};

/// A load's values at any phase angle. It is small, since a run over all models keeps thousands of them.
struct PhasedLoad {
    int kind = 0;
    std::array<bool, load_component_count> given{};
    std::array<LoadValues, 3> parts{}; ///< static, real, imaginary
    std::vector<Unplaced> unplaced;
    std::array<float, 3> largest_moments{}; ///< that have a place, where a wave comes with static loads
    bool typed = false;                     ///< any of its moments

    PhasedLoad(const ModelLoad& load);
    LoadValues at(const AtPhase& phase) const;
};

/// Whether a load's moments bend the member. An analysis that does not bend it under a pressure p gives moments of 0
/// with their rounding: up to 3E-4 p s l² where the pressure is small. Clamped members have 1/24 of it and more.
/// @param q  s l²
bool is_bent(const PhasedLoad& load, float q);

/// The normal stresses at the beginning and the end of an edge (from 0) that belong to a load's values.
std::array<float, 2> stresses_at_ends(const LoadValues& values, std::size_t edge);
/// Makes Mbend the largest of the moments at the three places, in the static and in the complex part.
void select_largest_moment(ModelLoad& load);
/// Gives the edges two points each, with the stresses that belong to the values.
void spread_over_edges(ModelLoad& load);

/// Load values of a CML record as they act at a phase angle.
/// @param angle            degrees
/// @param complex_flag     0 static, 1 complex, 2 both
/// @param reduced_count    stresses wanted
/// @param auxiliary_count  auxiliary values and flags wanted; a value whose flag is not 1 is 0
void CMLVAL(int record, float angle, int& complex_flag, int reduced_count, int auxiliary_count, std::span<int> flags,
            std::span<float> reduced, std::span<float> auxiliary);

} // namespace quav
