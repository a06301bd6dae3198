/*
 * Works out the kind, areas and section properties of a profile with its plating, and the strength
 * left after column buckling. The functions keep no state and depend on each other only through
 * their arguments: the kind goes into the areas, and the areas of web and flange into the section
 * properties.
 */
#include "codecheck/profiles.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {
constexpr float square(float x) {
    return x * x;
}
constexpr float cube(float x) {
    return x * x * x;
}
} // namespace

ProfileKind PRFTYP(const Profile& p) {
    if (p.a > 0) return ProfileKind::box;
    if (p.ef == 0) return p.bf == 0 ? ProfileKind::flat_bar : ProfileKind::tee;
    return p.ef > 0 ? ProfileKind::angle : ProfileKind::other;
}

ProfileAreas PRFARE(ProfileKind kind, const Plating& s, const Profile& p) {
    const float nw = kind == ProfileKind::box ? 2.0F : 1.0F;
    ProfileAreas out;
    out.Aw = nw * p.hw * p.tw;
    out.Af = p.bf * p.tf;
    out.A = (s.b1 * s.t1 + s.b2 * s.t2) * 0.5F + out.Aw + out.Af;
    out.Iz = kind == ProfileKind::flat_bar ? p.hw * cube(p.tw) / 12
                                           : out.Af * square(p.bf) / 12 + square(p.ef) * out.Af / (out.Af / out.Aw + 1);
    return out;
}

ProfileSection PRFPRP(const Plating& s, float hw, float tf, float Aw, float Af) {
    const float Ap = (s.b1 * s.t1 + s.b2 * s.t2) * 0.5F;
    ProfileSection out;
    out.A = Ap + Aw + Af;
    // Moments of area about the free face of the flange, so the plate's middle lies at `tf + hw`
    // plus half its thickness. The total area must not be 0.
    out.z = ((s.b1 * s.t1 * (tf + hw + 0.5F * s.t1) + Af * tf + s.b2 * s.t2 * (tf + hw + 0.5F * s.t2)) * 0.5F +
             (tf + 0.5F * hw) * Aw) /
            out.A;
    out.zp = 0.5F * std::max(s.t1, s.t2) + hw + tf - out.z;
    out.I = Af * square(out.z - 0.5F * tf) + Aw * square(out.z - tf - 0.5F * hw) +
            (Af * square(tf) + Aw * square(hw) + (cube(s.t1) * s.b1 + cube(s.t2) * s.b2) * 0.5F) / 12 +
            Ap * square(out.zp);
    out.Wp = out.I / out.zp;
    out.Wf = out.I / out.z;
    out.r = std::sqrt(out.I / out.A);
    return out;
}

bool BCKSTR(float f, float mu, float lambda, float x, float x0, float& fk) {
    if (x0 >= x) {
        fk = f;
        return true;
    }
    // With `mu` 0.2 and `lambda` 1, D is 4.84 - 4 = 0.84 and `fk` becomes 2 f / (2.2 + 0.917),
    // about 0.64 f.
    const float D = square(1 + mu + square(lambda)) - 4 * square(lambda);
    if (D < 0) return false;
    // f (1 + mu + lambda2 - root) / (2 lambda2), which loses all digits where lambda is small
    fk = 2 * f / (1 + mu + square(lambda) + std::sqrt(D));
    return true;
}

} // namespace quav
