#include "codecheck/drivers.h"

#include "codecheck/hkv/girder.h"
#include "codecheck/hkv/plate.h"
#include "codecheck/hkv/stiffener.h"
#include "database/fields.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <optional>

namespace quav {

namespace {

/// Loads at one phase angle. RED: forces per unit width; AUX: pressure and moments, with flags for those present.
struct Loads {
    std::array<float, 5> RED{};
    std::array<int, 10> flags{};
    std::array<float, 10> AUX{};
};
enum Auxiliary : std::size_t {
    pressure = 0,
    dimensioning_moment = 1,
    end1_moment = 4,
    mid_moment = 5,
    end2_moment = 6
};

/// What a check finds at one phase angle.
template <std::size_t n>
struct Finding {
    std::array<double, n> values{};
    std::string CCstat;
    std::string LBstat;
    bool reduced = false;
};

/// Model data as the database keeps them.
struct ModelData {
    std::array<float, 6> PAN{};
    std::array<float, 8> STF{};
    std::array<float, 8> GIR{};
    std::array<float, 4> MAT{};
};

ModelData model_data(int record) {
    static NamedField PAN("BCM.PAN"), STF("BCM.STF"), GIR("BCM.GIR"), MAT("BCM.MAT");
    ModelData out;
    int held = 0;
    DSXRA4(JGET, PAN.table(), record, PAN.number(), out.PAN, 6, held, STF.number(), out.STF, 8, held, GIR.number(),
           out.GIR, 8, held, MAT.number(), out.MAT, 4, held);
    return out;
}

template <std::size_t n>
std::array<float, n> reals(NamedField& field, int record) {
    std::array<float, n> out{};
    int held = 0;
    DSXRA(JGET, field.table(), record, field.number(), out, static_cast<int>(n), held);
    return out;
}

Profile profile(std::span<const float> values) {
    return {values[0], values[1], values[2], values[3], values[4], values[5]};
}

hkv::Material material(const ModelData& data, const CheckOptions& options) {
    return {data.MAT[0], 0, data.MAT[2], data.MAT[3], options.material_factor};
}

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

/// The moment option clears the flags of the moments that do not count.
void filter_moments(TextIn option, Loads& loads) {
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

hkv::Moments moments(const Loads& loads) {
    return {loads.flags[dimensioning_moment] == 1, loads.AUX[end1_moment], loads.AUX[mid_moment],
            loads.AUX[end2_moment]};
}

/// Stores the result record of a pair.
template <std::size_t n>
bool store(const CheckedPair& pair, TextIn check, float angle, const Finding<n>& finding) {
    static NamedField CCT("CCH.CCT"), RSK("CCH.RSK"), KID("CCH.KID"), RCK("CCH.RCK"), RRK("CCH.RRK"), PHS("CCH.PHS"),
        REA("CCH.REA"), CHR("CCH.CHR");
    int record = -1;
    int status = 0;
    FOCPAR("CCH", pair.model, pair.resultcase->name, static_cast<int>(n), 3, record, status);
    if (status == -1) return false;
    const int IDTAB = CCT.table();
    std::array<float, n> values;
    for (std::size_t i = 0; i < n; ++i) values[i] = static_cast<float>(finding.values[i]);
    const std::array<Text<8>, 3> texts{finding.CCstat, "NA", finding.LBstat};
    DSXC(JPUT, IDTAB, record, CCT.number(), check, 8);
    DSXI2(JPUT, IDTAB, record, RSK.number(), 0, KID.number(), 0);
    DSXIA2(JPUT, IDTAB, record, RCK.number(), {pair.model_record, 0}, 2, 2, RRK.number(), {pair.resultcase->record, 0},
           2, 2);
    DSXR(JPUT, IDTAB, record, PHS.number(), angle);
    DSXRA(JPUT, IDTAB, record, REA.number(), values, static_cast<int>(n), static_cast<int>(n));
    DSXCA(JPUT, IDTAB, record, CHR.number(), texts, 3, 3, 8);
    return true;
}

bool is_finite(double value) {
    return std::isfinite(value);
}

/// Checks a pair at every phase angle and stores what governs. `check` answers for one set of loads.
template <std::size_t n, typename Check>
int govern(const CheckedPair& pair, const CheckOptions& options, TextIn name, int refused, Check check) {
    static constexpr float at_rest = 0;
    const std::span<const float> angles =
        pair.resultcase->complex ? std::span<const float>(options.angles) : std::span(&at_rest, 1);
    std::optional<Finding<n>> governing;
    float largest = -1;
    float governing_angle = 0;
    bool reduced = false;
    for (const float angle : angles) {
        Loads loads;
        int complex = 0;
        CMLVAL(pair.load_record, angle, complex, 5, 10, loads.flags, loads.RED, loads.AUX);
        complete_moments(loads);
        filter_moments(options.moments, loads);
        std::optional<Finding<n>> finding = check(loads);
        if (!finding || !std::all_of(finding->values.begin(), finding->values.end(), is_finite)) return refused;
        reduced = reduced || finding->reduced;
        const float UCmax = static_cast<float>(finding->values[0]);
        if (!(UCmax > largest)) continue;
        largest = UCmax;
        governing_angle = angle;
        governing = std::move(finding);
    }
    if (!governing || !store(pair, name, governing_angle, *governing)) return no_record;
    return reduced ? shear_reduced : check_done;
}

template <std::size_t n, typename Results>
std::optional<Finding<n>> finding(std::optional<hkv::MemberCheck<Results>>&& check) {
    if (!check) return {};
    return Finding<n>{std::bit_cast<std::array<double, n>>(check->results), std::move(check->CCstat),
                      std::move(check->LBstat), check->reduced};
}

hkv::Variant variant(const CheckOptions& options) {
    return options.half_shear_counts ? hkv::Variant::hkv : hkv::Variant::without_UCshr05;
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

int HKVPLT(const CheckedPair& pair, const CheckOptions& options) {
    const ModelData data = model_data(pair.model_record);
    float rx = 0, ry = 0, rt = 0;
    int status = 0;
    CCPREP("PLT", data.PAN, {}, {}, rx, ry, rt, status);
    if (status != 0) return no_record;
    hkv::PlateInput in;
    in.lx = data.PAN[0], in.ly = data.PAN[1], in.t = data.PAN[2];
    in.material = material(data, options);
    return govern<19>(pair, options, "HKVPLT", plate_refused, [&](const Loads& loads) -> std::optional<Finding<19>> {
        const auto& RED = loads.RED;
        in.sigx1 = RED[0] * rx, in.sigx2 = RED[1] * rx;
        in.sigy1 = options.method2 ? 0 : RED[2] * ry, in.sigy2 = options.method2 ? 0 : RED[3] * ry;
        in.tau = RED[4] * rt, in.p = loads.AUX[pressure];
        const auto results = hkv::HKVPLTC(in);
        if (!results) return {};
        return Finding<19>{std::bit_cast<std::array<double, 19>>(*results),
                           hkv::status_prefix(results->UCmax) + std::string("PB"), "", false};
    });
}

int HKVSTF(const CheckedPair& pair, const CheckOptions& options) {
    static NamedField stiffener_data("BCM.SDA");
    const ModelData data = model_data(pair.model_record);
    const auto SDA = reals<9>(stiffener_data, pair.model_record);
    float rx = 0, ry = 0, rt = 0;
    int status = 0;
    CCPREP("STF", data.PAN, data.STF, {}, rx, ry, rt, status);
    if (status != 0) return no_record;
    hkv::StiffenerInput in;
    in.lx = data.PAN[0], in.ly1 = data.PAN[1], in.ly2 = data.PAN[2], in.t1 = data.PAN[3], in.t2 = data.PAN[4];
    in.profile = profile(data.STF);
    in.pls = data.STF[6], in.pfy = data.STF[7];
    in.Ly = SDA[0], in.Ltx = SDA[1], in.ks0 = SDA[2], in.ksp = SDA[4];
    in.sniped = std::lround(SDA[6]) == 1;
    in.material = material(data, options);
    in.method2 = options.method2, in.tension_field = options.tension_field, in.variant = variant(options);
    return govern<60>(pair, options, "HKVSTF", member_refused, [&](const Loads& loads) {
        const auto& RED = loads.RED;
        in.sigx = RED[0] * rx, in.sigy1 = RED[2] * ry, in.sigy2 = RED[3] * ry, in.tau = RED[4] * rt;
        in.psd = loads.AUX[pressure], in.moments = moments(loads);
        return finding<60>(hkv::HKVSTFC(in));
    });
}

int HKVGIR(const CheckedPair& pair, const CheckOptions& options) {
    static NamedField girder_data("BCM.GDA");
    const ModelData data = model_data(pair.model_record);
    const auto GDA = reals<7>(girder_data, pair.model_record);
    float rx = 0, ry = 0, rt = 0;
    int status = 0;
    CCPREP("GIR", data.PAN, data.STF, data.GIR, rx, ry, rt, status);
    if (status != 0) return no_record;
    hkv::GirderInput in;
    in.Ly = data.PAN[0], in.lx1 = data.PAN[1], in.lx2 = data.PAN[2], in.t1 = data.PAN[3], in.t2 = data.PAN[4];
    in.lya = data.PAN[5];
    in.stiffener = {data.STF[0], data.STF[1], data.STF[2], data.STF[3], 0, 0};
    in.profile = profile(data.GIR);
    in.pfy = data.GIR[7];
    const long ends = std::lround(GDA[6]);
    in.sniped = ends == 1, in.fixed_ends = ends == 0;
    in.Lty = GDA[0], in.kg = GDA[1], in.Lx = GDA[5];
    in.material = material(data, options);
    in.method2 = options.method2, in.variant = variant(options);
    return govern<56>(pair, options, "HKVGIR", member_refused, [&](const Loads& loads) {
        const auto& RED = loads.RED;
        in.sigx1 = RED[0] * rx, in.sigx2 = RED[1] * rx, in.sigy = RED[2] * ry, in.tau = RED[4] * rt;
        in.psd = loads.AUX[pressure], in.moments = moments(loads);
        return finding<56>(hkv::HKVGIRC(in));
    });
}

} // namespace quav
