/*
 * Connects the capacity models with the API checks. Each public function copies what stays the
 * same for a model into an input and returns a closure that owns it. For a set of loads and a
 * limit state the closure copies that input again, adds stresses, pressure and safety factors,
 * runs the check and wraps its results as a finding. Since the stored input is never changed, one
 * closure can serve many resultcases in any order. A check that refuses its input yields no
 * finding.
 */
#include "codecheck/drivers.h"
#include "codecheck/api/member.h"
#include "codecheck/api/panel.h"
#include "codecheck/api/plate.h"

namespace quav {

namespace {

api::Material material(const CapacityModel& model) {
    // The names bind by position, so their order must be that of the model's material. Capping fp
    // at fy keeps the ratio zeta in the member checks at 1 or below; above 1 the factor 1 - zeta
    // would turn negative and raise the buckling strength beyond yield.
    const auto& [fy, fp, E, ny] = model.material;
    return {fy, std::min(fp, fy), E, ny}; // what yields is not proportional any more, whatever was typed
}

api::SafetyFactors factors(const LimitState& limit_state) {
    return {limit_state.factors[0], limit_state.factors[1]};
}

/// Web and flange; the code does not look at what else a profile may have.
Profile web_and_flange(const Profile& p) {
    return {p.hw, p.tw, p.bf, p.tf, 0, 0};
}

/// A largest deflection that is given.
std::optional<float> allowed(float deflection) {
    // A negative value stands for no limit, while 0 is kept as a real one.
    return deflection >= 0 ? std::optional(deflection) : std::nullopt;
}

// Fills in what does not depend on the loads. The factors k and m are left to the caller, and the
// member checks refuse an input where either is not positive.
void set_member(const CapacityModel& model, const ModelSection& section, api::Member& in) {
    in.l = model.length, in.b1 = model.spacing_before, in.b2 = model.spacing_after;
    in.t1 = model.thickness_before, in.t2 = model.thickness_after;
    in.profile = web_and_flange(section);
    // A stiffener that fails leaves less plating acting in compression: at a beta of 2, 1 / beta
    // gives 0.5 of the width instead of 0.75.
    in.type = model.member_type, in.fails = model.stiffener_failure != 0;
    in.Lt = model.lateral_support, in.material = material(model);
}

void set_loads(const Loads& loads, const LimitState& limit_state, api::Member& in) {
    // Pressure that is not given counts as 0, so it adds no moment of its own.
    in.tau = loads.tau, in.p = loads.pressure.value_or(0), in.moments = loads.moments;
    in.factors = factors(limit_state);
}

template <typename Checked>
std::optional<Finding> finding(const std::optional<api::MemberCheck<Checked>>& check) {
    if (!check) return {};
    return Finding(check->results, check->CCstat, check->LBstat);
}

} // namespace

Check APIPLT(const CapacityModel& model, const CheckOptions& options) {
    api::PlateInput plate;
    plate.lx = model.length, plate.ly = model.width, plate.t = model.thickness;
    plate.clamped = model.plate_type == 1;
    plate.stiffener_fails = model.stiffener_failure != 0;
    plate.clamped_deflection = model.deformation == 1;
    plate.wa = allowed(model.elastic_deflection), plate.wp = allowed(model.plastic_deflection);
    plate.material = material(model), plate.limit_states = options.plates;
    // The input is captured by value, so the closure does not depend on the model or the options
    // living on.
    return [plate](const Loads& loads, const LimitState& limit_state) -> std::optional<Finding> {
        api::PlateInput in = plate;
        in.sigx1 = loads.sigx1, in.sigx2 = loads.sigx2, in.sigy1 = loads.sigy1, in.sigy2 = loads.sigy2;
        in.tau = loads.tau, in.p = loads.pressure.value_or(0);
        in.deflection = loads.plate_deflection, in.bending_stress = loads.plate_bending;
        in.factors = factors(limit_state);
        const auto check = api::APIPLTC(in);
        if (!check) return {};
        return Finding(check->results, check->CCstat);
    };
}

Check APISTF(const CapacityModel& model, const CheckOptions&) {
    api::StiffenerInput stiffener;
    set_member(model, model.stiffener, stiffener);
    return [stiffener, model](const Loads& loads, const LimitState& limit_state) {
        api::StiffenerInput in = stiffener;
        set_loads(loads, limit_state, in);
        in.sig = loads.sigx1, in.sigy1 = loads.sigy1, in.sigy2 = loads.sigy2;
        // What counts is whether a pressure is given, not its size: a given pressure of 0 also
        // selects the factors for lateral load. Sniped ends keep the plain factors in either case.
        // The choice depends on the loads, which is why the model is captured too.
        const bool lateral = loads.pressure && model.end_condition != EndCondition::sniped;
        in.k = lateral ? model.buckling_factor_p : model.buckling_factor;
        in.m = lateral ? model.moment_factor_p : model.moment_factor;
        return finding(api::APISTFC(in));
    };
}

Check APIGIR(const CapacityModel& model, const CheckOptions&) {
    api::GirderInput girder;
    set_member(model, model.girder, girder);
    girder.k = model.buckling_factor, girder.m = model.moment_factor;
    girder.lya = model.stiffener_spacing, girder.stiffener = web_and_flange(model.stiffener);
    return [girder](const Loads& loads, const LimitState& limit_state) {
        api::GirderInput in = girder;
        set_loads(loads, limit_state, in);
        // The girder runs along y, so sigy1 is its axial stress, and the two x stresses act across
        // it. For a stiffener it is the other way round.
        in.sigx1 = loads.sigx1, in.sigx2 = loads.sigx2, in.sig = loads.sigy1;
        return finding(api::APIGIRC(in));
    };
}

namespace {

void set_panel(const CapacityModel& model, api::StiffenedPanelInput& in) {
    in.Lx = model.length, in.Ly = model.width, in.lya = model.stiffener_spacing, in.t = model.thickness;
    in.stiffener = web_and_flange(model.stiffener), in.material = material(model);
}

} // namespace

Check APIUSP(const CapacityModel& model, const CheckOptions& options) {
    api::StiffenedPanelInput panel;
    set_panel(model, panel);
    panel.limit_states = options.stiffened_panels;
    return [panel](const Loads& loads, const LimitState& limit_state) -> std::optional<Finding> {
        api::StiffenedPanelInput in = panel;
        // This check takes the stress along x and the safety factors; the other loads are not
        // passed on.
        in.sigx = loads.sigx1, in.factors = factors(limit_state);
        const auto check = api::APIUSPC(in);
        if (!check) return {};
        return Finding(check->results, check->CCstat);
    };
}

Check APIOSP(const CapacityModel& model, const CheckOptions& options) {
    api::GriddedPanelInput panel;
    // Fills the fields shared with the stiffened panel; girder, its spacing and the limit states
    // follow below.
    set_panel(model, panel);
    panel.lxa = model.girder_spacing, panel.girder = web_and_flange(model.girder);
    panel.limit_states = options.gridded_panels;
    return [panel](const Loads& loads, const LimitState& limit_state) -> std::optional<Finding> {
        api::GriddedPanelInput in = panel;
        in.sigx = loads.sigx1, in.sigy = loads.sigy1, in.tauxy = loads.tau, in.p = loads.pressure.value_or(0);
        in.factors = factors(limit_state);
        const auto check = api::APIOSPC(in);
        if (!check) return {};
        return Finding(check->results, check->CCstat);
    };
}

} // namespace quav
