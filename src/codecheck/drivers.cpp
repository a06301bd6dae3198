#include "codecheck/drivers.h"

#include "database/fields.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <cmath>
#include <initializer_list>

namespace quav {

namespace {

/// Loads typed by hand may hold only some of the moments, and none may be lost: the dimensioning moment is the largest
/// of those along the member, and alone it stands for all of them.
void complete_moments(Loads& loads) {
    const std::array along = {end1_moment, mid_moment, end2_moment};
    const auto given = [&](Auxiliary i) { return loads.flags[i] == 1; };
    if (std::none_of(along.begin(), along.end(), given)) {
        for (const Auxiliary i : along)
            loads.flags[i] = loads.flags[dimensioning_moment], loads.AUX[i] = loads.AUX[dimensioning_moment];
    } else if (!given(dimensioning_moment)) {
        loads.flags[dimensioning_moment] = 1;
        for (const Auxiliary i : along)
            if (std::abs(loads.AUX[i]) > std::abs(loads.AUX[dimensioning_moment]))
                loads.AUX[dimensioning_moment] = loads.AUX[i];
    }
}

/// Stores the results of a pair that has none yet. Its sort keys wait for the sorting.
bool store(const CheckedModel& model, const CheckedResultcase& resultcase, float angle, const Finding& finding,
           const ResultTable& table, TextIn name) {
    int record = -1;
    int status = 0;
    const int n = static_cast<int>(finding.count);
    add_pair(table.name, model.name, resultcase.name, n, 3, record, status);
    if (status != 0) return false;
    const std::array<Text<8>, 3> texts{finding.CCstat, "NA", finding.LBstat};
    DSXC(JPUT, table.IDTAB, record, table.CCT, name, 8);
    DSXI2(JPUT, table.IDTAB, record, table.RSK, 0, table.KID, 0);
    DSXIA2(JPUT, table.IDTAB, record, table.RCK, {model.record, 0}, 2, 2, table.RRK, {resultcase.record, 0}, 2, 2);
    DSXR(JPUT, table.IDTAB, record, table.PHS, angle);
    DSXRA(JPUT, table.IDTAB, record, table.REA, std::span(finding.values).first(finding.count), n, n);
    DSXCA(JPUT, table.IDTAB, record, table.CHR, texts, 3, 3, 8);
    return true;
}

} // namespace

CheckOptions CheckOptions::current(TextIn code) {
    CheckOptions out;
    Text<24> word;
    int status = 0;
    int integer = 0;
    float real = 0;
    MASOPS(2, "MOMENT-CHECK-OPTION", out.moments, integer, real, status);
    MASCHR(2, "CODE-CHECK-OPT-METHOD", word, status);
    out.method2 = word == "METHOD-2";
    MASCHR(2, "CODE-CHECK-OPT-TENSION", word, status);
    out.tension_field = word == "ON";
    MASREA(1, "CODE-CHECK-OPT-MATERIAL", real, status);
    if (status == 0) out.material_factor = real;
    out.half_shear_counts = code == "HKV";

    constexpr int piece = 100;
    std::array<float, piece> angles{};
    for (int start = 1;; start += piece) {
        int done = 0;
        PHSSTP(2, start, piece, angles, done, status);
        if (status < 0 || done <= 0) break;
        out.angles.insert(out.angles.end(), angles.begin(), angles.begin() + done);
    }
    return out;
}

bool Finding::is_finite() const {
    return std::all_of(values.begin(), values.end(), [](float x) { return std::isfinite(x); });
}

CheckedModel CheckedModel::read(int record) {
    static NamedField NAME("BCM.NAME"), PAN("BCM.PAN"), STF("BCM.STF"), GIR("BCM.GIR"), SDA("BCM.SDA"), GDA("BCM.GDA"),
        MAT("BCM.MAT");
    CheckedModel out;
    out.record = record;
    out.name = NAME.text<16>(record);
    int held = 0;
    DSXRA6(JGET, PAN.table(), record, PAN.number(), out.PAN, 6, held, STF.number(), out.STF, 8, held, GIR.number(),
           out.GIR, 8, held, SDA.number(), out.SDA, 9, held, GDA.number(), out.GDA, 7, held, MAT.number(), out.MAT, 4,
           held);
    return out;
}

Loads Loads::at(int record, float angle) {
    Loads out;
    int complex = 0;
    CMLVAL(record, angle, complex, 5, 10, out.flags, out.RED, out.AUX);
    complete_moments(out);
    return out;
}

void filter_moments(Loads& loads, TextIn option) {
    const auto clear = [&](std::initializer_list<Auxiliary> which) {
        for (const Auxiliary i : which) loads.flags[i] = 0;
    };
    if (option == "ONLY-MIDSPAN") clear({dimensioning_moment, end1_moment, end2_moment});
    if (option == "ONLY-BOTH-ENDS") clear({dimensioning_moment, mid_moment});
    if (option == "ONLY-END1") clear({dimensioning_moment, mid_moment, end2_moment});
    if (option == "ONLY-END2") clear({dimensioning_moment, end1_moment, mid_moment});
    if (option == "ONLY-DIM-MOMENT") clear({end1_moment, mid_moment, end2_moment});
    for (const Auxiliary i : {dimensioning_moment, end1_moment, mid_moment, end2_moment}) {
        if (option == "ONLY-POSITIVE" && loads.AUX[i] < 0) loads.flags[i] = 0;
        if (option == "ONLY-NEGATIVE" && loads.AUX[i] > 0) loads.flags[i] = 0;
    }
}

void CCPREP(TextIn type, std::span<const float> panel, std::span<const float> stiffener, std::span<const float> girder,
            float& rx, float& ry, float& rt, int& status) {
    const bool whole_panel = type == "USP" || type == "OSP";
    const bool stiffened = type == "STF" || type == "GIR" || whole_panel;
    const bool with_girder = type == "GIR" || type == "OSP";
    status = !stiffened && !(type == "PLT")       ? -1
             : panel.size() != 6                  ? -2
             : stiffened && stiffener.size() != 8 ? -3
             : with_girder && girder.size() != 8  ? -4
                                                  : 0;
    if (status != 0) return;

    const auto fields = [](float length, float spacing) { return std::round(length / spacing) - 1; };
    const auto area = [&](std::span<const float> p) {
        const float webs = p[4] > 0 && !whole_panel ? 2.0F : 1.0F;
        return webs * p[0] * p[1] + p[2] * p[3];
    };
    float L1 = panel[0], L2 = panel[1], t = panel[2], ns = 0, ng = 0;
    if (type == "STF") {
        L2 = (panel[1] + panel[2]) * 0.5F, t = (panel[3] + panel[4]) * 0.5F, ns = 1;
    } else if (type == "GIR") {
        L1 = (panel[1] + panel[2]) * 0.5F, L2 = panel[0], t = (panel[3] + panel[4]) * 0.5F;
        ns = fields(panel[0], panel[5]), ng = 1;
    } else if (type == "USP") {
        t = panel[3], ns = fields(panel[1], panel[2]);
    } else if (type == "OSP") {
        t = panel[4], ns = fields(panel[1], panel[3]), ng = fields(panel[0], panel[2]);
    }
    const float As = stiffened ? area(stiffener) : 0;
    const float Ag = with_girder ? area(girder) : 0;
    rx = L2 / (t * L2 + As * ns);
    ry = L1 / (t * L1 + Ag * ng);
    rt = 1 / t;
}

Outcome check_pair(const CheckedModel& model, const CheckedResultcase& resultcase, int loads, const Check& check,
                   const CheckOptions& options, const ResultTable& table, TextIn name) {
    static constexpr float at_rest = 0;
    std::optional<Finding> governing;
    float governing_angle = 0;
    bool reduced = false;
    for (const float angle : resultcase.complex ? std::span(options.angles) : std::span(&at_rest, 1)) {
        std::optional<Finding> finding = check(Loads::at(loads, angle));
        if (!finding || !finding->is_finite()) return Outcome::refused;
        reduced = reduced || finding->reduced;
        if (governing && !(finding->UCmax() > governing->UCmax())) continue;
        governing = std::move(finding);
        governing_angle = angle;
    }
    if (!governing || !store(model, resultcase, governing_angle, *governing, table, name)) return Outcome::not_stored;
    return reduced ? Outcome::stored_with_reduced_section : Outcome::stored;
}

} // namespace quav
