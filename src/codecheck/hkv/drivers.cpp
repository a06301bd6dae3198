#include "codecheck/drivers.h"
#include "codecheck/hkv/girder.h"
#include "codecheck/hkv/plate.h"
#include "codecheck/hkv/stiffener.h"

#include <cmath>

namespace quav {

namespace {

hkv::Material material(const CheckedModel& model, const CheckOptions& options) {
    const auto& [fy, fp, E, ny] = model.MAT;
    return {fy, fp, E, ny, options.material_factor};
}

Profile profile(const std::array<float, 8>& section) {
    return {section[0], section[1], section[2], section[3], section[4], section[5]};
}

/// The given moments take part as long as the dimensioning moment counts.
hkv::Moments moments(Loads loads, const CheckOptions& options) {
    filter_moments(loads, options.moments);
    return {loads.flags[dimensioning_moment] == 1, loads.AUX[end1_moment], loads.AUX[mid_moment],
            loads.AUX[end2_moment]};
}

hkv::Variant variant(const CheckOptions& options) {
    return options.half_shear_counts ? hkv::Variant::hkv : hkv::Variant::without_UCshr05;
}

template <typename Results>
std::optional<Finding> finding(const std::optional<hkv::MemberCheck<Results>>& check) {
    if (!check) return {};
    return Finding(check->results, check->CCstat, check->LBstat, check->reduced);
}

} // namespace

Check HKVPLT(const CheckedModel& model, const CheckOptions& options) {
    float rx = 0, ry = 0, rt = 0;
    int status = 0;
    CCPREP("PLT", model.PAN, {}, {}, rx, ry, rt, status);
    if (status != 0) return {};
    if (options.method2) ry = 0;
    hkv::PlateInput in;
    in.lx = model.PAN[0], in.ly = model.PAN[1], in.t = model.PAN[2];
    in.material = material(model, options);
    return [=](const Loads& loads) mutable -> std::optional<Finding> {
        const auto& RED = loads.RED;
        in.sigx1 = RED[0] * rx, in.sigx2 = RED[1] * rx, in.sigy1 = RED[2] * ry, in.sigy2 = RED[3] * ry;
        in.tau = RED[4] * rt, in.p = loads.AUX[pressure];
        const auto results = hkv::HKVPLTC(in);
        if (!results) return {};
        return Finding(*results, status_prefix(results->UCmax) + std::string("PB"), "", false);
    };
}

Check HKVSTF(const CheckedModel& model, const CheckOptions& options) {
    float rx = 0, ry = 0, rt = 0;
    int status = 0;
    CCPREP("STF", model.PAN, model.STF, {}, rx, ry, rt, status);
    if (status != 0) return {};
    const auto& [Ly, Ltx, ks0, ms0, ksp, msp, SEND, STYP, SSTF] = model.SDA;
    hkv::StiffenerInput in;
    in.lx = model.PAN[0], in.ly1 = model.PAN[1], in.ly2 = model.PAN[2], in.t1 = model.PAN[3], in.t2 = model.PAN[4];
    in.profile = profile(model.STF), in.pls = model.STF[6], in.pfy = model.STF[7];
    in.Ly = Ly, in.Ltx = Ltx, in.ks0 = ks0, in.ksp = ksp;
    in.sniped = std::round(SEND) == 1;
    in.material = material(model, options);
    in.method2 = options.method2, in.tension_field = options.tension_field, in.variant = variant(options);
    return [=, &options](const Loads& loads) mutable {
        const auto& RED = loads.RED;
        in.sigx = RED[0] * rx, in.sigy1 = RED[2] * ry, in.sigy2 = RED[3] * ry, in.tau = RED[4] * rt;
        in.psd = loads.AUX[pressure], in.moments = moments(loads, options);
        return finding(hkv::HKVSTFC(in));
    };
}

Check HKVGIR(const CheckedModel& model, const CheckOptions& options) {
    float rx = 0, ry = 0, rt = 0;
    int status = 0;
    CCPREP("GIR", model.PAN, model.STF, model.GIR, rx, ry, rt, status);
    if (status != 0) return {};
    const auto& [Lty, kg, mg, GTYP, GSTF, Lx, SEND] = model.GDA;
    hkv::GirderInput in;
    in.Ly = model.PAN[0], in.lx1 = model.PAN[1], in.lx2 = model.PAN[2], in.t1 = model.PAN[3], in.t2 = model.PAN[4];
    in.lya = model.PAN[5];
    in.stiffener = {model.STF[0], model.STF[1], model.STF[2], model.STF[3], 0, 0};
    in.profile = profile(model.GIR), in.pfy = model.GIR[7];
    in.sniped = std::round(SEND) == 1, in.fixed_ends = std::round(SEND) == 0;
    in.Lty = Lty, in.kg = kg, in.Lx = Lx;
    in.material = material(model, options);
    in.method2 = options.method2, in.variant = variant(options);
    return [=, &options](const Loads& loads) mutable {
        const auto& RED = loads.RED;
        in.sigx1 = RED[0] * rx, in.sigx2 = RED[1] * rx, in.sigy = RED[2] * ry, in.tau = RED[4] * rt;
        in.psd = loads.AUX[pressure], in.moments = moments(loads, options);
        return finding(hkv::HKVGIRC(in));
    };
}

} // namespace quav
