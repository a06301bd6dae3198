/*
 * Turns capacity models into input for the NPD checks of plates, stiffeners and girders. Each
 * driver fills in geometry and material once and returns a function that holds this input by
 * value. Each call copies it, adds the stresses, pressure and material factor, and runs the check,
 * so calls leave nothing behind for one another. An empty optional means that the check refused
 * the input.
 */
#include "codecheck/drivers.h"
#include "codecheck/npd/member.h"
#include "codecheck/npd/plate.h"

namespace quav {

namespace {

npd::Material material(const CapacityModel& model) {
    const auto& [fy, fp, E, ny] = model.material;
    // The factor of 1 only holds the place until a call sets that of its limit state; fp is not
    // used.
    return {fy, E, ny, 1};
}

void set_member(const CapacityModel& model, const ModelSection& section, npd::Member& in) {
    in.l = model.length, in.b1 = model.spacing_before, in.b2 = model.spacing_after;
    in.t1 = model.thickness_before, in.t2 = model.thickness_after;
    in.profile = section;
    in.Lt = model.lateral_support, in.material = material(model);
}

/// The material factor.
float gammam(const LimitState& limit_state) {
    return limit_state.factors[0];
}

void set_loads(const Loads& loads, const LimitState& limit_state, npd::Member& in) {
    // A missing pressure counts as 0, which leaves only given moments to bend the member.
    in.tau = loads.tau, in.p = loads.pressure.value_or(0), in.moments = loads.moments;
    in.material.gammam = gammam(limit_state);
}

template <typename Results>
std::optional<Finding> finding(const std::optional<npd::MemberCheck<Results>>& check) {
    if (!check) return {};
    return Finding(check->results, check->CCstat, check->LBstat);
}

} // namespace

Check NPDPLT(const CapacityModel& model, const CheckOptions& options) {
    npd::PlateInput plate;
    plate.lx = model.length, plate.ly = model.width, plate.t = model.thickness;
    plate.material = material(model), plate.limit_states = options.plates;
    return [plate](const Loads& loads, const LimitState& limit_state) -> std::optional<Finding> {
        // Without stress the answer is a default Finding, not an empty optional, which would mean
        // a refusal.
        if (!loads.has_stress()) return Finding();
        npd::PlateInput in = plate;
        in.sigx1 = loads.sigx1, in.sigx2 = loads.sigx2, in.sigy1 = loads.sigy1, in.sigy2 = loads.sigy2;
        in.tau = loads.tau, in.p = loads.pressure.value_or(0);
        in.material.gammam = gammam(limit_state);
        const auto check = npd::NPDPLTC(in);
        if (!check) return {};
        return Finding(check->results, check->CCstat);
    };
}

Check NPDSTF(const CapacityModel& model, const CheckOptions&) {
    npd::StiffenerInput stiffener;
    set_member(model, model.stiffener, stiffener);
    // For a sniped stiffener the check puts its own buckling length factor of 0.8 in place of ks0
    // and ksp, and uses ms0 throughout.
    stiffener.Ly = model.panel_width, stiffener.sniped = model.end_condition == EndCondition::sniped;
    stiffener.ks0 = model.buckling_factor, stiffener.ms0 = model.moment_factor;
    stiffener.ksp = model.buckling_factor_p, stiffener.msp = model.moment_factor_p;
    return [stiffener](const Loads& loads, const LimitState& limit_state) {
        npd::StiffenerInput in = stiffener;
        set_loads(loads, limit_state, in);
        // Only sigx1 is passed on, so a change of stress along x does not reach the stiffener
        // check.
        in.sigx = loads.sigx1, in.sigy1 = loads.sigy1, in.sigy2 = loads.sigy2;
        return finding(npd::NPDSTFC(in));
    };
}

Check NPDGIR(const CapacityModel& model, const CheckOptions&) {
    npd::GirderInput girder;
    set_member(model, model.girder, girder);
    // The check smears this stiffener over its spacing: one of 150 x 12 every 400 adds 4.5 to the
    // plate thickness.
    girder.lya = model.stiffener_spacing, girder.stiffener = model.stiffener;
    girder.kg = model.buckling_factor, girder.mg = model.moment_factor;
    return [girder](const Loads& loads, const LimitState& limit_state) {
        npd::GirderInput in = girder;
        set_loads(loads, limit_state, in);
        // The girder's axial stress is sigy; compression in sigx1 and sigx2 acts on it as a
        // lateral load, by their mean.
        in.sigx1 = loads.sigx1, in.sigx2 = loads.sigx2, in.sigy = loads.sigy1;
        return finding(npd::NPDGIRC(in));
    };
}

} // namespace quav
