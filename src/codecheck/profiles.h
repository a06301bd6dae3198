#pragma once
#include "model/capacitymodel.h"

// Section formulas that the stiffener, girder and panel checks of every code share. Single precision throughout.

namespace quav {

/// Kind of a stiffener's or girder's profile; `other` where none applies.
enum class ProfileKind { other, box, flat_bar, tee, angle };

/// The plating on both sides of a profile: widths and thicknesses. Half of each side acts with the profile.
struct Plating {
    float b1 = 0, b2 = 0;
    float t1 = 0, t2 = 0;
};

struct ProfileAreas {
    float Aw = 0; ///< all webs
    float Af = 0; ///< flange
    float A = 0;  ///< profile and plating
    float Iz = 0; ///< second moment of area of the flange about the web's plane
};

/// Properties of a profile with its plating.
struct ProfileSection {
    float A = 0;
    float z = 0;  ///< neutral axis to the free face of the flange
    float zp = 0; ///< neutral axis to the middle of the plate
    float I = 0;
    float r = 0;  ///< radius of gyration
    float Wf = 0; ///< section modulus, flange side
    float Wp = 0; ///< section modulus, plate side
};

/// The kind of a profile, told from its flange width, flange eccentricity and distance between webs alone.
ProfileKind PRFTYP(const Profile& profile);

/// Areas of web, flange and the whole, and the flange's second moment of area about the web's plane.
ProfileAreas PRFARE(ProfileKind kind, const Plating& plating, const Profile& profile);

/// Section properties of a profile of web area `Aw` and flange area `Af` with strips of plating.
ProfileSection PRFPRP(const Plating& plating, float hw, float tf, float Aw, float Af);

/// Reduces the strength `f` for column buckling with the imperfection `mu` and the slenderness `lambda`, when `x`
/// is above the limit `x0`. False, and `fk` untouched, when the formula has no real root.
[[nodiscard]] bool BCKSTR(float f, float mu, float lambda, float x, float x0, float& fk);

} // namespace quav
