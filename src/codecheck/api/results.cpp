/*
 * Ties each result name to the record member that holds its value, with one constant table per
 * record type: plate, stiffener, girder, stiffened panel and gridded panel. A caller gets a table
 * from list() and applies its member pointers to a record of the matching type, so a single loop
 * can walk the named values without knowing the fields. The tables hold no values and don't
 * change, so list() may be called at any time and in any order. A member that is added to a record
 * stays out of its table until an entry is written here.
 */
#include "codecheck/api/member.h"
#include "codecheck/api/panel.h"
#include "codecheck/api/plate.h"

// The names that the results have in the parameter dictionary, in its order.

namespace quav::api {

// The 35 entries stand in the same order as the members of PlateResults, and each member is there
// once. Nothing enforces this: the array takes its length from the entries, so a forgotten member
// still compiles. The types don't help either, as all members are floats: {"fxs", &R::fys} would
// compile too and report the y value as fxs.
std::span<const NamedResult<PlateResults>> PlateResults::list() {
    using R = PlateResults;
    // It has to be static because the returned span holds only a pointer and a length. A plain
    // local array would end with the call and leave the caller with a dangling span. With
    // constexpr the table is a compile-time constant, so no start-up order matters.
    static constexpr NamedResult<R> all[] = {{"UCmax", &R::UCmax},
                                             {"UCinplS", &R::UCinplS},
                                             {"UCinplU", &R::UCinplU},
                                             {"UCWeWa", &R::UCWeWa},
                                             {"UCstrsS", &R::UCstrsS},
                                             {"UCplatU", &R::UCplatU},
                                             {"FSSLS", &R::FSSLS},
                                             {"FSULS", &R::FSULS},
                                             {"sigx1", &R::sigx1},
                                             {"sigx2", &R::sigx2},
                                             {"sigy1", &R::sigy1},
                                             {"sigy2", &R::sigy2},
                                             {"tauxy", &R::tauxy},
                                             {"fxe", &R::fxe},
                                             {"fye", &R::fye},
                                             {"taue", &R::taue},
                                             {"kx", &R::kx},
                                             {"ky", &R::ky},
                                             {"ktau", &R::ktau},
                                             {"feqb", &R::feqb},
                                             {"fxs", &R::fxs},
                                             {"fys", &R::fys},
                                             {"fxys", &R::fxys},
                                             {"beta", &R::beta},
                                             {"fxu", &R::fxu},
                                             {"fyu", &R::fyu},
                                             {"fxyu", &R::fxyu},
                                             {"We", &R::We},
                                             {"Wa", &R::Wa},
                                             {"fxb", &R::fxb},
                                             {"fyb", &R::fyb},
                                             {"feqt", &R::feqt},
                                             {"feqc", &R::feqc},
                                             {"platu", &R::platu},
                                             {"Wp", &R::Wp}};
    // The array converts to a span that takes its length, 35, from the array type, so there is no
    // count to adjust when an entry is added.
    return all;
}

// Member pointers belong to the type and not to one object, so this body reads no stiffener
// record. For a record s, the entry "zs" gives its value through s.*pointer, and the same entry
// serves other records of this type.
std::span<const NamedResult<StiffenerResults>> StiffenerResults::list() {
    using R = StiffenerResults;
    // Two names differ from their members: "Cx1" and "Cx2" read C1 and C2. Renaming a member
    // therefore doesn't rename the result. The last eleven entries are the two sides of the LB
    // ratios: in the first stiffener of the tests, LBpdtw is Rdtw / etapdtw = 19.5833 / 36.0381 =
    // 0.543406.
    static constexpr NamedResult<R> all[] = {{"UCmax", &R::UCmax},
                                             {"UCcbU", &R::UCcbU},
                                             {"UCbcbU", &R::UCbcbU},
                                             {"UCtfbU", &R::UCtfbU},
                                             {"UCpbU", &R::UCpbU},
                                             {"LBpdtw", &R::LBpdtw},
                                             {"LBcdtw", &R::LBcdtw},
                                             {"LBpbftf", &R::LBpbftf},
                                             {"LBcbftf", &R::LBcbftf},
                                             {"LBlasup", &R::LBlasup},
                                             {"LBsreq", &R::LBsreq},
                                             {"LBsreql", &R::LBsreql},
                                             {"FSSLS", &R::FSSLS},
                                             {"FSULS", &R::FSULS},
                                             {"sigx", &R::sigx},
                                             {"sigy1", &R::sigy1},
                                             {"sigy2", &R::sigy2},
                                             {"tauxy", &R::tauxy},
                                             {"beta1", &R::beta1},
                                             {"beta2", &R::beta2},
                                             {"Cx1", &R::C1},
                                             {"Cx2", &R::C2},
                                             {"be1", &R::be1},
                                             {"be2", &R::be2},
                                             {"Ae", &R::Ae},
                                             {"zs", &R::zs},
                                             {"zp", &R::zp},
                                             {"Iez", &R::Iez},
                                             {"re", &R::re},
                                             {"Wep", &R::Wep},
                                             {"Wes", &R::Wes},
                                             {"Wpl", &R::Wpl},
                                             {"J", &R::J},
                                             {"Cw", &R::Cw},
                                             {"Is", &R::Is},
                                             {"Ic", &R::Ic},
                                             {"P", &R::P},
                                             {"Ftw", &R::Ftw},
                                             {"Fwi", &R::Fwi},
                                             {"Mbend", &R::Mbend},
                                             {"ms", &R::ms},
                                             {"lambda", &R::lambda},
                                             {"ks", &R::ks},
                                             {"PEe", &R::PEe},
                                             {"PFu", &R::PFu},
                                             {"Mu", &R::Mu},
                                             {"B1", &R::B1},
                                             {"PTe", &R::PTe},
                                             {"PTFe", &R::PTFe},
                                             {"PTFu", &R::PTFu},
                                             {"Mup", &R::Mup},
                                             {"Fxyu", &R::Fxyu},
                                             {"Rdtw", &R::Rdtw},
                                             {"etapdtw", &R::etapdtw},
                                             {"etacdtw", &R::etacdtw},
                                             {"Rbftf", &R::Rbftf},
                                             {"etapbft", &R::etapbft},
                                             {"etacbft", &R::etacbft},
                                             {"RLb", &R::RLb},
                                             {"etaL1L2", &R::etaL1L2},
                                             {"RIs", &R::RIs},
                                             {"RIl", &R::RIl},
                                             {"etaIe", &R::etaIe}};
    // The table lives as long as the program runs, so a caller may keep the span instead of asking
    // again.
    return all;
}

// Close to the stiffener table but not a copy of it. It has sigx1, sigx2 and sigy where that one
// has sigx, sigy1 and sigy2, and it has no LBsreq, LBsreql, ms, ks, Fxyu, RIs, RIl or etaIe. An
// entry that both records need has to be added in both tables.
std::span<const NamedResult<GirderResults>> GirderResults::list() {
    using R = GirderResults;
    // C1, C2, be1 and be2 have other names here than for stiffeners: "Cy1", "Cy2", "Le1" and
    // "Le2". A lookup of "be1" in this table finds nothing, so one set of names can't serve both.
    // In the first girder of the tests, Le1 is Cy1 times b1: 0.215019 * 3200 = 688.06.
    static constexpr NamedResult<R> all[] = {{"UCmax", &R::UCmax},
                                             {"UCcbU", &R::UCcbU},
                                             {"UCbcbU", &R::UCbcbU},
                                             {"UCtfbU", &R::UCtfbU},
                                             {"UCpbU", &R::UCpbU},
                                             {"LBpdtw", &R::LBpdtw},
                                             {"LBcdtw", &R::LBcdtw},
                                             {"LBpbftf", &R::LBpbftf},
                                             {"LBcbftf", &R::LBcbftf},
                                             {"LBlasup", &R::LBlasup},
                                             {"FSSLS", &R::FSSLS},
                                             {"FSULS", &R::FSULS},
                                             {"sigx1", &R::sigx1},
                                             {"sigx2", &R::sigx2},
                                             {"sigy", &R::sigy},
                                             {"tauxy", &R::tauxy},
                                             {"beta1", &R::beta1},
                                             {"beta2", &R::beta2},
                                             {"Cy1", &R::C1},
                                             {"Cy2", &R::C2},
                                             {"Le1", &R::be1},
                                             {"Le2", &R::be2},
                                             {"Ae", &R::Ae},
                                             {"zs", &R::zs},
                                             {"zp", &R::zp},
                                             {"Iez", &R::Iez},
                                             {"re", &R::re},
                                             {"Wep", &R::Wep},
                                             {"Wes", &R::Wes},
                                             {"Wpl", &R::Wpl},
                                             {"J", &R::J},
                                             {"Cw", &R::Cw},
                                             {"Is", &R::Is},
                                             {"Ic", &R::Ic},
                                             {"P", &R::P},
                                             {"Ftw", &R::Ftw},
                                             {"Fwi", &R::Fwi},
                                             {"Mbend", &R::Mbend},
                                             {"lambda", &R::lambda},
                                             {"PEe", &R::PEe},
                                             {"PFu", &R::PFu},
                                             {"Mu", &R::Mu},
                                             {"B1", &R::B1},
                                             {"PTe", &R::PTe},
                                             {"PTFe", &R::PTFe},
                                             {"PTFu", &R::PTFu},
                                             {"Mup", &R::Mup},
                                             {"Rdtw", &R::Rdtw},
                                             {"etapdtw", &R::etapdtw},
                                             {"etacdtw", &R::etacdtw},
                                             {"Rbftf", &R::Rbftf},
                                             {"etapbft", &R::etapbft},
                                             {"etacbft", &R::etacbft},
                                             {"RLb", &R::RLb},
                                             {"etaL1L2", &R::etaL1L2}};
    return all;
}

std::span<const NamedResult<StiffenedPanelResults>> StiffenedPanelResults::list() {
    using R = StiffenedPanelResults;
    // UCubucU is the one usage beside UCmax, so the tests expect the same number in both. FSSLS is
    // listed too, although the usage follows from FSULS: 90 * 2 / 175.896 = 1.02333 in the first
    // stiffened panel of the tests.
    static constexpr NamedResult<R> all[] = {{"UCmax", &R::UCmax}, {"UCubucU", &R::UCubucU}, {"FSSLS", &R::FSSLS},
                                             {"FSULS", &R::FSULS}, {"sigx", &R::sigx},       {"lambda", &R::lambda},
                                             {"fu", &R::fu}};
    return all;
}

// Upper and lower case matter in the names. This record has "Platu", "Kx" and "Ky" where the plate
// record has "platu", "kx" and "ky", so a lookup that respects case needs the spelling of the
// right record.
std::span<const NamedResult<GriddedPanelResults>> GriddedPanelResults::list() {
    using R = GriddedPanelResults;
    // The order runs along each line and then down. An entry put in the middle shifts the ones
    // after it, which matters to whoever reads the results by position and not by name.
    static constexpr NamedResult<R> all[] = {
        {"UCmax", &R::UCmax},     {"UCinplS", &R::UCinplS}, {"UCWeWa", &R::UCWeWa},   {"UCpstrS", &R::UCpstrS},
        {"UCsstrS", &R::UCsstrS}, {"UCgstrS", &R::UCgstrS}, {"UCulatU", &R::UCulatU}, {"FSSLS", &R::FSSLS},
        {"FSULS", &R::FSULS},     {"sigx", &R::sigx},       {"sigy", &R::sigy},       {"tauxy", &R::tauxy},
        {"fxse", &R::fxse},       {"fyse", &R::fyse},       {"Kx", &R::Kx},           {"Ky", &R::Ky},
        {"eta", &R::eta},         {"betax", &R::betax},     {"betay", &R::betay},     {"Sxe", &R::Sxe},
        {"Sye", &R::Sye},         {"tx", &R::tx},           {"ty", &R::ty},           {"Ix", &R::Ix},
        {"Iy", &R::Iy},           {"Ipx", &R::Ipx},         {"Ipy", &R::Ipy},         {"feqb", &R::feqb},
        {"fxs", &R::fxs},         {"fys", &R::fys},         {"We", &R::We},           {"Wa", &R::Wa},
        {"delta", &R::delta},     {"fxbp", &R::fxbp},       {"fybp", &R::fybp},       {"fxbs", &R::fxbs},
        {"fybs", &R::fybs},       {"Platu", &R::Platu},     {"Rc", &R::Rc},           {"pc", &R::pc}};
    // NamedResult<R> is a distinct type for each R, so returning the table of another record type
    // here would not compile.
    return all;
}

} // namespace quav::api
