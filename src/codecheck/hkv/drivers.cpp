/*
 * Connects the general checks with the HKV formulas. Each check function copies a model's data and
 * the options into an input once and returns a function that holds this copy. That function fills
 * the load into a fresh copy at each call, so that no load leaves a trace in the next. When the
 * formulas give no result, the check gives none either.
 */
#include "codecheck/drivers.h"
#include "codecheck/hkv/girder.h"
#include "codecheck/hkv/plate.h"
#include "codecheck/hkv/stiffener.h"

namespace quav {

namespace {

// The material factor comes from the options, the rest from the model.
hkv::Material material(const CapacityModel& model, const CheckOptions& options) {
    const ModelMaterial& m = model.material;
    return {m.fy, m.E, m.ny, options.material_factor};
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

Check HKVPLT(const CapacityModel& model, const CheckOptions& options) {
    hkv::PlateInput plate;
    plate.lx = model.length, plate.ly = model.width, plate.t = model.thickness;
    plate.material = material(model, options);
    return [plate, method2 = options.method2](Loads loads, const LimitState&) -> std::optional<Finding> {
        // `loads` is taken by value, so zeroing changes nothing for the caller. It must come
        // before `has_stress()`, which then judges the load without its transverse stresses.
        if (method2) loads.sigy1 = loads.sigy2 = 0;
        hkv::PlateInput in = plate;
        in.sigx1 = loads.sigx1, in.sigx2 = loads.sigx2, in.sigy1 = loads.sigy1, in.sigy2 = loads.sigy2;
        // A load without a pressure is checked with 0.
        in.tau = loads.tau, in.p = loads.pressure.value_or(0);
        const auto results = hkv::HKVPLTC(in);
        if (!results) return {};
        Finding found(*results, status_prefix(results->UCmax) + std::string("PB"));
        found.nothing_to_check = !loads.has_stress(); // UClat counts beside the other angles of a wave
        return found;
    };
}

Check HKVSTF(const CapacityModel& model, const CheckOptions& options) {
    hkv::StiffenerInput stiffener;
    // Here the model's length runs along x and the panel width along y; for a girder the two
    // change places.
    stiffener.lx = model.length, stiffener.ly1 = model.spacing_before, stiffener.ly2 = model.spacing_after;
    stiffener.t1 = model.thickness_before, stiffener.t2 = model.thickness_after;
    stiffener.profile = model.stiffener;
    stiffener.pls = model.stiffener.plate_E, stiffener.pfy = model.stiffener.plate_fy;
    stiffener.Ly = model.panel_width, stiffener.Ltx = model.lateral_support;
    stiffener.ks0 = model.buckling_factor, stiffener.ksp = model.buckling_factor_p;
    stiffener.sniped = model.end_condition == EndCondition::sniped;
    stiffener.material = material(model, options);
    // Method 2 is handed to the formulas here, while `HKVPLT` applies it to the loads itself.
    stiffener.method2 = options.method2, stiffener.tension_field = options.tension_field;
    stiffener.variant = variant(options);
    return [stiffener](const Loads& loads, const LimitState&) {
        hkv::StiffenerInput in = stiffener;
        in.sigx = loads.sigx1, in.sigy1 = loads.sigy1, in.sigy2 = loads.sigy2, in.tau = loads.tau;
        in.psd = loads.pressure.value_or(0), in.moments = loads.moments;
        return finding(hkv::HKVSTFC(in));
    };
}

Check HKVGIR(const CapacityModel& model, const CheckOptions& options) {
    hkv::GirderInput girder;
    girder.Ly = model.length, girder.lx1 = model.spacing_before, girder.lx2 = model.spacing_after;
    girder.t1 = model.thickness_before, girder.t2 = model.thickness_after;
    girder.lya = model.stiffener_spacing;
    const Profile& stiffener = model.stiffener;
    // Of the stiffener only web and flange dimensions take part; the last two values are set to 0.
    girder.stiffener = {stiffener.hw, stiffener.tw, stiffener.bf, stiffener.tf, 0, 0};
    girder.profile = model.girder, girder.pfy = model.girder.plate_fy;
    // The two cannot both hold; an end condition that is neither sniped nor continuous leaves both
    // false.
    girder.sniped = model.end_condition == EndCondition::sniped,
    girder.fixed_ends = model.end_condition == EndCondition::continuous;
    girder.Lty = model.lateral_support, girder.kg = model.buckling_factor, girder.Lx = model.panel_width;
    girder.material = material(model, options);
    girder.method2 = options.method2, girder.variant = variant(options);
    return [girder](const Loads& loads, const LimitState&) {
        hkv::GirderInput in = girder;
        // Both longitudinal stresses go in because they vary along the girder; of the transverse
        // ones only the first does.
        in.sigx1 = loads.sigx1, in.sigx2 = loads.sigx2, in.sigy = loads.sigy1, in.tau = loads.tau;
        in.psd = loads.pressure.value_or(0), in.moments = loads.moments;
        return finding(hkv::HKVGIRC(in));
    };
}

} // namespace quav
