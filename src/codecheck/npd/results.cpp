#include "codecheck/npd/member.h"
#include "codecheck/npd/plate.h"

// The names that the results have in the parameter dictionary, in its order.

namespace quav::npd {

std::span<const NamedResult<PlateResults>> PlateResults::list() {
    using R = PlateResults;
    static constexpr NamedResult<R> all[] = {
        {"UCmax", &R::UCmax},     {"UCpbs", &R::UCpbs},   {"UCpbu", &R::UCpbu}, {"UCplat", &R::UCplat},
        {"gammam", &R::gammam},   {"sigx1", &R::sigx1},   {"sigx2", &R::sigx2}, {"sigy1", &R::sigy1},
        {"sigy2", &R::sigy2},     {"tauxy", &R::tauxy},   {"sigex", &R::sigex}, {"sigey", &R::sigey},
        {"taue", &R::taue},       {"kx", &R::kx},         {"ky", &R::ky},       {"ktau", &R::ktau},
        {"VonMise", &R::VonMise}, {"lambda", &R::lambda}, {"sigke", &R::sigke}, {"sigku", &R::sigku},
        {"sigked", &R::sigked},   {"sigkud", &R::sigkud}, {"platd", &R::platd}};
    return all;
}

std::span<const NamedResult<StiffenerResults>> StiffenerResults::list() {
    using R = StiffenerResults;
    static constexpr NamedResult<R> all[] = {
        {"UCmax", &R::UCmax},   {"UCcomp", &R::UCcomp},  {"UCtens", &R::UCtens}, {"LBweb", &R::LBweb},
        {"LBffla", &R::LBffla}, {"LBbfla", &R::LBbfla},  {"gammam", &R::gammam}, {"sigx", &R::sigx},
        {"sigy1", &R::sigy1},   {"sigy2", &R::sigy2},    {"tauxy", &R::tauxy},   {"beta1", &R::beta1},
        {"beta2", &R::beta2},   {"Cx1", &R::Cx1},        {"Cx2", &R::Cx2},       {"Cy1", &R::Cy1},
        {"Cy2", &R::Cy2},       {"Ctau", &R::Ctau},      {"be1", &R::be1},       {"be2", &R::be2},
        {"Ae", &R::Ae},         {"zs", &R::zt},          {"zp", &R::zp},         {"Iez", &R::Iez},
        {"Iz", &R::Iz},         {"ie", &R::ie},          {"Wep", &R::Wep},       {"Wes", &R::Wet},
        {"fe", &R::fe},         {"ks", &R::ks},          {"fTi", &R::fTi},       {"lambdaT", &R::lambdaT},
        {"fkT", &R::fkT},       {"lambda", &R::lambda},  {"fk", &R::fk},         {"sigg", &R::sigg},
        {"taucrg", &R::taucrg}, {"taucrl", &R::taucrl},  {"Nx", &R::Nx},         {"siga", &R::siga},
        {"sigbp", &R::sigbp},   {"sigbs", &R::sigbt},    {"Mbend", &R::Mbend},   {"ms", &R::ms},
        {"Rhwtw", &R::Rhwtw},   {"etaweb", &R::etaweb},  {"Rfftf", &R::Rfftf},   {"etaffla", &R::etaffla},
        {"Rbaftf", &R::Rbaftf}, {"etabfla", &R::etabfla}};
    return all;
}

std::span<const NamedResult<GirderResults>> GirderResults::list() {
    using R = GirderResults;
    static constexpr NamedResult<R> all[] = {
        {"UCmax", &R::UCmax},     {"UCcomp", &R::UCcomp}, {"UCtens", &R::UCtens},   {"LBweb", &R::LBweb},
        {"LBffla", &R::LBffla},   {"LBbfla", &R::LBbfla}, {"gammam", &R::gammam},   {"sigx1", &R::sigx1},
        {"sigx2", &R::sigx2},     {"sigy", &R::sigy},     {"tauxy", &R::tauxy},     {"ae1", &R::be1},
        {"ae2", &R::be2},         {"beta", &R::beta},     {"Cx", &R::Cx},           {"Ae", &R::Ae},
        {"zp", &R::zp},           {"zf", &R::zt},         {"Iez", &R::Iez},         {"Iz", &R::Iz},
        {"ie", &R::ie},           {"wep", &R::Wep},       {"wef", &R::Wet},         {"P0", &R::P0},
        {"Pe", &R::Pe},           {"siga", &R::siga},     {"sigbp", &R::sigbp},     {"sigbf", &R::sigbt},
        {"Mbend", &R::Mbend},     {"fe", &R::fe},         {"lambda", &R::lambda},   {"fTi", &R::fTi},
        {"lambdaT", &R::lambdaT}, {"fkT", &R::fkT},       {"fk", &R::fk},           {"Rhwtw", &R::Rhwtw},
        {"etaweb", &R::etaweb},   {"Rfftf", &R::Rfftf},   {"etaffla", &R::etaffla}, {"Rbaftf", &R::Rbaftf},
        {"etabfla", &R::etabfla}};
    return all;
}

} // namespace quav::npd
