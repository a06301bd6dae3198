/*
 * Runs the rows of `code_checks()` on random models and loads and compares results with each
 * other, not with stored numbers. Cases draws the input, `fault` follows one load as it grows, and
 * other tests change one thing between two runs and compare what comes out. The last test works
 * without random input: from one fixed model and a table of single changes, each naming a result
 * that must move and one that must not. A test makes its own Cases and so starts from the same
 * seed, whatever ran before it.
 */
#include "codecheck/drivers.h"

#include <cmath>
#include <gtest/gtest.h>
#include <random>
#include <string>

// What holds for every check, whatever its formulas: over many sizes and directions of load, a result is always there
// and finite, a plate beyond yield is never good, and a model that has failed does not become good under more load.

using namespace quav;

namespace {

// Draws follow one another from a single generator, so a draw that is added, removed or moved
// changes all cases after it, and a case number in a failure message then means another model.
class Cases {
public:
    float between(float low, float high) { return std::uniform_real_distribution<float>(low, high)(random_); }
    bool chance(float part) { return between(0, 1) < part; }
    /// A number from 1 to ten to the given power, of any magnitude.
    float power(float largest) { return std::pow(10.0F, between(0, largest)); }
    // Both ends are included: `code(2)` gives 0, 1 or 2.
    int code(int last) { return std::uniform_int_distribution(0, last)(random_); }

    /// A model of any type: the members that its type does not have are not read.
    CapacityModel model(ModelType type) {
        // The length follows from the spacing, to keep the proportions within reach of real
        // panels: a spacing of 0.8 gives lengths from 0.4 to 6.4.
        const float s = between(0.4F, 1.2F), l = s * between(0.5F, 8), t = between(0.006F, 0.03F);
        const float fy = between(2.35e8F, 4.2e8F);
        CapacityModel m;
        m.type = type;
        m.material = {fy, 0.6F * fy, 2.1e11F, 0.3F};
        m.stiffener = section(between(0.08F, 0.35F), fy);
        m.girder = section(between(0.4F, 0.8F), fy);
        m.thickness = m.thickness_before = m.thickness_after = t;
        m.stiffener_spacing = s, m.girder_spacing = l;
        // With s = 0.5 and l = 2 a girder is 3 long, a panel 6 and the rest 2; the width is 0.5
        // for a plate and 3 for the others.
        m.length = type == ModelType::GIR ? 6 * s : is_panel(type) ? 3 * l : l;
        m.width = type == ModelType::PLT ? s : 6 * s;
        m.spacing_before = m.spacing_after = type == ModelType::GIR ? l : s;
        m.plate_type = code(2), m.stiffener_failure = code(1), m.deformation = code(1);
        m.elastic_deflection = m.plastic_deflection = -1;
        m.member_type = code(3), m.end_condition = chance(0.3F) ? EndCondition::sniped : EndCondition::continuous;
        m.panel_width = 6 * s, m.lateral_support = l * between(0.3F, 1);
        m.buckling_factor = 1, m.moment_factor = 8, m.buckling_factor_p = 0.6F, m.moment_factor_p = 16;
        return m;
    }

    // Compression is negative. With `most_tension` 0 no stress is above 0, and that holds for the
    // shear too, as it is drawn the same way.
    Loads loads(float most_tension = 1.2e8F) {
        // Three in ten are exactly 0, so that loads with components left out come up often.
        const auto stress = [&] { return chance(0.3F) ? 0 : between(-1.5e8F, most_tension); };
        Loads out;
        // Half of the loads are equal at both edges, which independent draws would hardly ever
        // give.
        out.sigx1 = stress(), out.sigx2 = chance(0.5F) ? out.sigx1 : stress();
        out.sigy1 = stress(), out.sigy2 = chance(0.5F) ? out.sigy1 : stress();
        out.tau = chance(0.5F) ? 0 : stress();
        // Otherwise the pressure stays unset, which is a different input from a pressure of 0.
        if (chance(0.5F)) out.pressure = between(-1e5F, 1e5F);
        if (chance(0.3F)) out.moments.end1 = between(-1e5F, 1e5F);
        if (chance(0.3F)) out.moments.mid = between(-1e5F, 1e5F);
        out.moments.replace_pressure = chance(0.3F);
        return out;
    }

private:
    ModelSection section(float hw, float fy) {
        ModelSection s;
        s.hw = hw, s.tw = between(0.008F, 0.02F);
        // Width and thickness of the flange are set together or not at all, so no section has one
        // without the other.
        if (chance(0.6F)) s.bf = between(0.06F, 0.25F), s.tf = between(0.008F, 0.025F);
        s.plate_E = 2.1e11F, s.plate_fy = fy;
        return s;
    }
    // The fixed seed makes a failure repeatable. The standard fixes the engine's numbers but not
    // those of the distributions, so the cases may differ between standard libraries.
    std::mt19937 random_{20260101};
};

// Scales stresses, moments and pressure by the same factor, so that only the size of the load
// changes and not its direction. A pressure that is not set stays so. The factor must not be
// negative, or `least` and `most` of a moment would change places.
Loads scaled(const Loads& loads, float k) {
    Loads out = loads;
    for (float* x : {&out.sigx1, &out.sigx2, &out.sigy1, &out.sigy2, &out.tau}) *x *= k;
    for (MomentRange* M : {&out.moments.end1, &out.moments.mid, &out.moments.end2}) M->least *= k, M->most *= k;
    if (out.pressure) *out.pressure *= k;
    return out;
}

/// Raises the loads in steps until far beyond yield; empty when all is as it should be.
std::string fault(const Check& check, const CapacityModel& model, const Loads& loads, const LimitState& limit_state) {
    bool failed = false;
    // Takes 39 steps, from 0.05 to about 51 times the load. A step of a fifth is small enough to
    // catch a result that turns good again for a while.
    for (float k = 0.05F; k < 60; k *= 1.2F) {
        const Loads now = scaled(loads, k);
        const auto finding = check(now, limit_state);
        if (!finding) return "refused";
        // Ends the whole case without a fault, whatever the larger factors would give.
        if (finding->nothing_to_check) return "";
        const std::string what = finding->CCstat + " " + std::to_string(finding->UCmax());
        // Must come before the comparisons below: a NaN is never below 1 and would pass for a
        // plain failure.
        if (!finding->is_finite()) return "not finite: " + what;
        const bool good = finding->UCmax() < 1;
        // Taken from the load by itself, not from the check's results, which makes it an
        // independent measure. Only plates are held to it.
        const bool yields = yield_usage(model.material.fy, now.sigx1, now.sigx2, now.sigy1, now.sigy2, now.tau) >= 1;
        if (good && yields && model.type == ModelType::PLT) return "good beyond yield: " + what;
        if (good && failed) return "good again: " + what;
        // Once true it stays true, since the first good result after it returns.
        failed = !good;
    }
    return "";
}

} // namespace

TEST(EveryCheck, FailsUnderMoreLoadAndBeyondYield) {
    Cases cases;
    CheckOptions options;
    const LimitState limit_state{.name = "", .factors = {1.25F, 1.5F}};
    for (const CodeCheck& row : code_checks()) {
        // A row's name is three letters of the code followed by three of the model type: "APIPLT"
        // gives "PLT".
        const ModelType type = model_type(Text<3>(row.name + 3));
        for (int i = 0; i < 300; ++i) {
            const CapacityModel model = cases.model(type);
            // Types other than plates get no tension here, so a growing load has no tensile part
            // that could relieve the rest.
            Loads loads = type == ModelType::PLT ? cases.loads() : cases.loads(0);
            // The last 100 of the 300 cases use the second method. It is set in each case because
            // `options` outlives the rows, and the next row has to begin with the first method
            // again.
            options.method2 = i >= 200;
            // `yield_usage` counts these stresses whatever the method, so a plate whose check
            // leaves them out could seem good beyond yield.
            if (options.method2 && type == ModelType::PLT) loads.sigy1 = loads.sigy2 = 0; // left out
            const std::string found = fault(row.prepare(model, options), model, loads, limit_state);
            EXPECT_EQ(found, "") << row.name << ", case " << i;
            // One report for a row is enough; the next row goes on with the draws that follow.
            if (!found.empty()) break;
        }
    }
}

TEST(EveryCheck, OfAMemberIsNoBetterWithMomentsBesideThePressureOrFewerSupports) {
    Cases cases;
    const CheckOptions options;
    const LimitState limit_state{.name = "", .factors = {1.25F, 1.5F}};
    for (const CodeCheck& row : code_checks()) {
        const ModelType type = model_type(Text<3>(row.name + 3));
        if (!is_member(type)) continue;
        // HasFailure looks at the whole test, so the first failure also ends the rows that come
        // after.
        for (int i = 0; i < 2000 && !testing::Test::HasFailure(); ++i) {
            const CapacityModel model = cases.model(type);
            Loads loads = row.name[0] == 'H' ? cases.loads(0) : cases.loads(); // by HKV tension relieves bending
            // Clears the drawn moments, so that the one added below is the only difference between
            // the two runs.
            loads.moments = {};
            const auto usage = [&](const CapacityModel& m, const Loads& l) {
                return row.prepare(m, options)(l, limit_state)->UCmax();
            };
            // Allows for rounding and stops at 1: from 0.5 the other run must reach 0.499995, from
            // 1.4 only 0.99999.
            const float before = std::min(usage(model, loads), 1.0F) * 0.99999F; // what has failed may fail otherwise

            // The power spreads the moments evenly over magnitudes up to 1e5, so small ones, which
            // hardly add to the pressure, are tried as often as large ones.
            Loads bent = loads;
            (cases.chance(0.5F) ? bent.moments.mid : bent.moments.end2) = cases.between(-1, 1) * cases.power(5);
            EXPECT_GE(usage(model, bent), before) << row.name << ", a moment, case " << i;

            // NPD counts less of the shear where the flange tips; by HKV a pressure shortens the buckling length of
            // stiffeners, and less so between close supports.
            if (row.name[0] == 'N' || (row.prepare == HKVSTF && loads.pressure)) continue;
            // Only the distance between supports grows, to at most four times; the span and the
            // loads stay the same.
            CapacityModel longer = model;
            longer.lateral_support *= cases.between(1, 4);
            EXPECT_GE(usage(longer, loads), before) << row.name << ", fewer supports, case " << i;
        }
    }
}

TEST(EveryCheck, OfAMemberIsTheSameOnWhicheverSideItsFlangeIs) {
    Cases cases;
    const CheckOptions options;
    for (const CodeCheck& row : code_checks()) {
        const ModelType type = model_type(Text<3>(row.name + 3));
        if (!is_member(type)) continue;
        CapacityModel model = cases.model(type);
        ModelSection& section = type == ModelType::GIR ? model.girder : model.stiffener;
        // The eccentricity must not be 0, or turning it round would change nothing. PRFTYP does
        // tell the sides apart, as `angle` above 0 and `other` below, so a check that passed the
        // sign on to it could differ here.
        section.bf = 0.2F, section.tf = 0.01F, section.ef = 0.08F;
        const Loads loads = cases.loads();
        const auto one = row.prepare(model, options)(loads, {});
        section.ef = -section.ef;
        const auto other = row.prepare(model, options)(loads, {});
        // Compared without tolerance: the sign of the eccentricity may not even change the
        // rounding.
        EXPECT_EQ(one->values, other->values) << row.name;
        EXPECT_EQ(one->LBstat, other->LBstat) << row.name;
    }
}

TEST(EveryCheck, OfAMemberTellsTheLocalBucklingThatItsResultShows) {
    Cases cases;
    const CheckOptions options;
    for (const CodeCheck& row : code_checks()) {
        const ModelType type = model_type(Text<3>(row.name + 3));
        if (!is_member(type) || row.name[0] == 'N') continue; // NPD tells that of the lateral load
        const auto names = row.results();
        for (int i = 0; i < 2000 && !testing::Test::HasFailure(); ++i) {
            const auto finding = row.prepare(cases.model(type), options)(cases.loads(), {});
            // Names and values share their index. A value whose name begins with "LB" and that
            // reaches 1 requires an LBstat beginning with "**-"; for the others there is nothing
            // to meet.
            for (std::size_t k = 0; k < names.size(); ++k)
                EXPECT_TRUE(!std::string(names[k].name).starts_with("LB") || finding->values[k] < 1 ||
                            finding->LBstat.starts_with("**-"))
                    << row.name << " " << names[k].name << ", case " << i;
        }
    }
}

TEST(EveryCheck, IsTheSameWhereRoundingMakesALittleCompressionOfNoneAcrossIt) {
    Cases cases;
    for (const CodeCheck& row : code_checks()) {
        const ModelType type = model_type(Text<3>(row.name + 3));
        for (int i = 0; i < 500 && !testing::Test::HasFailure(); ++i) {
            const CheckOptions options;
            const CapacityModel model = cases.model(type);
            Loads loads = cases.loads();
            // Equal at both edges and nothing across, so that the tiny stress set below is the
            // only difference.
            loads.sigx2 = loads.sigx1, loads.sigy1 = loads.sigy2 = 0;
            Loads rounded = loads;
            // Some 1e-12 of the stresses drawn, far below what single precision can resolve beside
            // them. A branch that only asks whether there is compression would still take it.
            rounded.sigy1 = rounded.sigy2 = -1e-4F;
            // Girders run across the stiffeners, so their loads are turned to keep the large
            // stress along them; types that are not members are turned in three of ten cases. Both
            // loads must be turned alike.
            if (type == ModelType::GIR || (!is_member(type) && cases.chance(0.3F)))
                for (Loads* turned : {&loads, &rounded})
                    std::swap(turned->sigx1, turned->sigy1), std::swap(turned->sigx2, turned->sigy2);
            const auto without = row.prepare(model, options)(loads, {});
            const auto with = row.prepare(model, options)(rounded, {});
            if (!without || without->nothing_to_check) continue;
            // The constant part covers usages near 0, where a relative tolerance alone would
            // vanish. At a usage of 0.5 the results may differ by 5.1e-5.
            EXPECT_NEAR(with->UCmax(), without->UCmax(), 1e-6F + 1e-4F * without->UCmax())
                << row.name << ", case " << i;
        }
    }
}

TEST(EveryCheck, TakesEachValueFromItsPlace) {
    using Change = void (*)(CapacityModel&, Loads&, CheckOptions&);
    // A plain function pointer is enough because the lambdas below capture nothing, and it gives
    // their `auto` parameters their types.
    const struct {
        const char* check;
        const char* what;
        Change change;
        const char* moves; ///< a result that must change
        const char* stays; ///< and one that must not
    } cases[] = {
        {"APIPLT", "plate type", [](auto& m, auto&, auto&) { m.plate_type = 1; }, "fxb", "We"},
        {"APIPLT", "deformation", [](auto& m, auto&, auto&) { m.deformation = 1; }, "We", "fxb"},
        {"APIPLT", "failure", [](auto& m, auto&, auto&) { m.stiffener_failure = 1; }, "fxu", "We"},
        {"APIPLT", "elastic", [](auto& m, auto&, auto&) { m.elastic_deflection = 0.05F; }, "Wa", "Wp"},
        {"APIPLT", "plastic", [](auto& m, auto&, auto&) { m.plastic_deflection = 0.05F; }, "Wp", "Wa"},
        {"APIPLT", "pdfl", [](auto&, auto& l, auto&) { l.plate_deflection = 0.01F; }, "We", "fxb"},
        {"APIPLT", "pbst", [](auto&, auto& l, auto&) { l.plate_bending = 1e7F; }, "fxb", "We"},
        {"APISTF", "type", [](auto& m, auto&, auto&) { m.member_type = 2; }, "P", "RLb"},
        {"APISTF", "failure", [](auto& m, auto&, auto&) { m.stiffener_failure = 1; }, "Cx1", "RLb"},
        {"APISTF", "support", [](auto& m, auto&, auto&) { m.lateral_support = 1; }, "RLb", "lambda"},
        {"APISTF", "moment", [](auto& m, auto&, auto&) { m.moment_factor = 12; }, "ms", "lambda"},
        {"APISTF", "pressure", [](auto&, auto& l, auto&) { l.pressure = 2e4F; }, "ms", "RLb"},
        {"APISTF", "pressure between sniped ends",
         [](auto& m, auto& l, auto&) { m.end_condition = EndCondition::sniped, l.pressure = 2e4F; }, "Mbend", "ms"},
        {"APIGIR", "support", [](auto& m, auto&, auto&) { m.lateral_support = 1; }, "RLb", "lambda"},
        {"APIGIR", "factor", [](auto& m, auto&, auto&) { m.buckling_factor = 2; }, "lambda", "Mbend"},
        {"APIGIR", "moment", [](auto& m, auto&, auto&) { m.moment_factor = 12; }, "Mbend", "lambda"},
        {"HKVGIR", "ends", [](auto& m, auto&, auto&) { m.end_condition = EndCondition::sniped; }, "Z*", "fE"},
        {"HKVGIR", "ends", [](auto& m, auto&, auto&) { m.end_condition = EndCondition::sniped; }, "taucrg", "fE"},
        {"HKVGIR", "factor", [](auto& m, auto&, auto&) { m.buckling_factor = 0.8F; }, "fE", "taucrg"},
        {"HKVGIR", "width", [](auto& m, auto&, auto&) { m.panel_width = 9; }, "taucrg", "fE"},
        {"HKVSTF", "plating", [](auto& m, auto&, auto&) { m.stiffener.plate_E = 1e11F; }, "Ctors", "taucrl"},
        {"HKVSTF", "plating", [](auto& m, auto&, auto&) { m.stiffener.plate_fy = 2e8F; }, "Mprd", "taucrl"},
        {"HKVGIR", "plating", [](auto& m, auto&, auto&) { m.girder.plate_fy = 2e8F; }, "Mprd", "Iz"},
        {"HKVSTF", "factor", [](auto& m, auto&, auto&) { m.buckling_factor = 0.8F; }, "lk", "Ctors"},
        {"HKVSTF", "method", [](auto&, auto&, auto& o) { o.method2 = true; }, "sigy1", "lk"},
        {"HKVPLT", "edge", [](auto&, auto& l, auto&) { l.sigx1 = -6e7F; }, "sigx1", "sigx2"},
        {"HKVPLT", "edge", [](auto&, auto& l, auto&) { l.sigy1 = -3e7F; }, "sigy1", "sigy2"},
        {"HKVSTF", "edge", [](auto&, auto& l, auto&) { l.sigy1 = -3e7F; }, "sigy1", "sigy2"},
        {"HKVGIR", "edge", [](auto&, auto& l, auto&) { l.sigx1 = -6e7F; }, "sigx1", "sigx2"},
        {"HKVPLT", "method", [](auto&, auto&, auto& o) { o.method2 = true; }, "UCpby", "UCpbx"},
        {"NPDPLT", "limit state", [](auto&, auto&, auto& o) { o.plates.serviceability = false; }, "UCpbs", "UCpbu"},
        {"NPDSTF", "factor", [](auto& m, auto&, auto&) { m.buckling_factor = 0.9F; }, "ks", "ms"},
        {"NPDSTF", "moment", [](auto& m, auto&, auto&) { m.moment_factor = 12; }, "ms", "ks"},
        {"NPDSTF", "width", [](auto& m, auto&, auto&) { m.panel_width = 1.5F; }, "taucrg", "taucrl"},
        {"NPDSTF", "support", [](auto& m, auto&, auto&) { m.lateral_support = 1; }, "fTi", "taucrg"},
        {"NPDGIR", "support", [](auto& m, auto&, auto&) { m.lateral_support = 1; }, "fTi", "P0"},
        {"NPDGIR", "spacing", [](auto& m, auto&, auto&) { m.stiffener_spacing = 0.5F; }, "P0", "fTi"},
        {"NPDGIR", "factor", [](auto& m, auto&, auto&) { m.buckling_factor = 2; }, "fe", "Mbend"},
        {"NPDGIR", "moment", [](auto& m, auto&, auto&) { m.moment_factor = 12; }, "Mbend", "fe"},
    };
    // The values that the table changes must differ from those set here, or a row could not show
    // any effect.
    CapacityModel model;
    model.material = {3.55e8F, 2.13e8F, 2.1e11F, 0.3F};
    model.stiffener = {{0.235F, 0.012F, 0.09F, 0.015F, 0, 0}, 2.1e11F, 3.55e8F};
    model.girder = {{0.6F, 0.025F, 0.3F, 0.025F, 0, 0}, 2.1e11F, 3.55e8F};
    model.length = 3.2F, model.width = 0.7F, model.thickness = 0.015F;
    model.thickness_before = model.thickness_after = 0.015F;
    model.spacing_before = model.spacing_after = model.stiffener_spacing = 0.7F;
    model.elastic_deflection = model.plastic_deflection = -1;
    model.panel_width = 2.8F, model.lateral_support = 3.2F;
    model.buckling_factor = 1, model.moment_factor = 8, model.buckling_factor_p = 0.6F, model.moment_factor_p = 16;
    Loads loads;
    loads.sigx1 = -5e7F, loads.sigx2 = -4e7F, loads.sigy1 = -2e7F, loads.sigy2 = -1e7F, loads.tau = 3e7F;

    const CheckOptions options;
    CapacityModel highest = model, too_high = model;
    // A `fp` above `fy` must count as `fy`: 7.1e8 has to give the same results as 3.55e8.
    highest.material.fp = model.material.fy, too_high.material.fp = 2 * model.material.fy;
    EXPECT_EQ(APIPLT(too_high, options)(loads, {})->values, APIPLT(highest, options)(loads, {})->values);

    for (const auto& [check, what, change, moves, stays] : cases) {
        // The lookup is by name and its result is used unchecked, so each check in the table must
        // be a row of `code_checks()`.
        const auto row =
            std::ranges::find_if(code_checks(), [&](const CodeCheck& c) { return Text<6>(c.name) == check; });
        const auto result = [&](const CapacityModel& m, const Loads& l, const CheckOptions& o, const char* name) {
            const auto names = row->results();
            const auto at =
                std::ranges::find_if(names, [&](const ResultText& r) { return std::string(r.name) == name; });
            return row->prepare(m, o)(l, {})->values.at(static_cast<std::size_t>(at - names.begin()));
        };
        CapacityModel changed = model;
        Loads changed_loads = loads;
        if (row->prepare == APIPLT || row->prepare == APIGIR) changed_loads.pressure = 2e4F;
        // Copied after the pressure is added and before the change is made, so that both runs
        // share the pressure and differ in the change alone.
        const Loads usual = changed_loads;
        CheckOptions changed_options = options;
        change(changed, changed_loads, changed_options);
        const auto before = [&](const char* name) { return result(model, usual, options, name); };
        const auto after = [&](const char* name) { return result(changed, changed_loads, changed_options, name); };
        // Exact comparisons on both sides: a value read from a neighbouring field would leave
        // `moves` alone or disturb `stays`.
        EXPECT_NE(after(moves), before(moves)) << check << " " << what;
        EXPECT_EQ(after(stays), before(stays)) << check << " " << what;
    }

    // Half the shear resistance counts under one code alone, and thin plating may carry shear in a tension field.
    CheckOptions whole_shear = options, tension_field = options;
    whole_shear.half_shear_counts = false, tension_field.tension_field = true;
    // The pressure is high to bring the shear in the girder's web up to where the option matters.
    Loads pressed = loads;
    pressed.pressure = 1e6F;
    EXPECT_LT(HKVGIR(model, whole_shear)(pressed, {})->UCmax(), HKVGIR(model, options)(pressed, {})->UCmax());
    // Alters the shared model and loads, so this has to stay behind the table and the girder
    // check. The plating gets thin and the shear high, with no stress across, for the tension
    // field to make a difference.
    model.thickness_before = model.thickness_after = 0.006F;
    loads.sigy1 = loads.sigy2 = 0, loads.tau = 1e8F;
    EXPECT_LT(HKVSTF(model, tension_field)(loads, {})->UCmax(), HKVSTF(model, options)(loads, {})->UCmax());
}
