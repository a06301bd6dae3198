#include "capacity/transfer/reduction.h"

#include "services/math/vectors.h"

#include <cmath>

namespace quav {
namespace {

/// What the stresses along an edge come to: their mean, and their moment about the middle of the edge.
struct Resultant {
    float force = 0;
    float moment = 0;

    /// Adds a piece of the edge, along which the stress runs straight from s1 to s2.
    void SEGINT(float t1, float t2, float s1, float s2) {
        const float L = std::abs(t2 - t1);
        const float mean = (s1 + s2) / 2;
        force += mean * L;
        moment += mean * L * ((t1 + t2) / 2 - 0.5F) + L * (s2 - s1) / 2 * (t2 - t1) / 6;
    }
};

Resultant resultant(const std::vector<float>& t, const std::vector<float>& s) {
    Resultant sum;
    for (std::size_t i = 0; i + 1 < t.size() && i + 1 < s.size(); i += 2) sum.SEGINT(t[i], t[i + 1], s[i], s[i + 1]);
    return sum;
}

/// The straight distribution with the same resultant and moment, from its beginning to its end.
struct Distribution {
    float a = 0;
    float b = 0;

    explicit Distribution(const Resultant& r, bool uniform)
        : a(uniform ? r.force : r.force - 6 * r.moment), b(uniform ? r.force : r.force + 6 * r.moment) {}
};

/// What decides which of two opposite edges counts more: how strong the mean stress is, be it tension or compression,
/// or how strong it gets in a wave.
float compared_mean(const ModelLoad& load, std::size_t p, std::size_t edge) {
    const auto mean = [&](std::size_t part) {
        return resultant(load.parameters[edge - 1], load.parts[part].normal[edge - 1]).force;
    };
    return p == 0 ? std::abs(mean(0)) : std::hypot(mean(1), mean(2));
}

} // namespace

void CMLRED(ModelLoad& load, ModelType type, const std::array<Position, 4>& corners) {
    const bool uniform_y = type == ModelType::GIR || is_panel(type);
    const bool uniform_x = type == ModelType::STF || is_panel(type);
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        if (!has_part(load.kind, p)) continue;
        ModelLoad::Part& part = load.parts[p];
        const auto edge = [&](std::size_t k, bool uniform) {
            return Distribution(resultant(load.parameters[k - 1], part.normal[k - 1]), uniform);
        };
        const Distribution e1 = edge(1, uniform_y);
        const Distribution e2 = edge(2, uniform_x);
        const Distribution e3 = edge(3, uniform_y);
        const Distribution e4 = edge(4, uniform_x);

        const float v = compared_mean(load, p, 2) < compared_mean(load, p, 4) ? 0.6F : 0.4F;
        const float w = compared_mean(load, p, 1) < compared_mean(load, p, 3) ? 0.6F : 0.4F;
        part.values[fx1] = (1 - v) * e2.a + v * e4.b;
        part.values[fx2] = (1 - v) * e2.b + v * e4.a;
        part.values[fy1] = (1 - w) * e1.a + w * e3.b;
        part.values[fy2] = (1 - w) * e1.b + w * e3.a;
        float shear = 0;
        float round = 0;
        for (std::size_t k = 0; k < 4; ++k) {
            const float L = VDIST(3, corners[k], corners[(k + 1) % 4]);
            shear += resultant(load.parameters[k], part.shear[k]).force * L;
            round += L;
        }
        part.values[fxy] = round > 0 ? shear / round : 0;
        if (type == ModelType::USP) part.values[fy1] = part.values[fy2] = part.values[fxy] = 0;
    }
}

} // namespace quav
