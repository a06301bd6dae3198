/*
 * Builds three constant tables that give the fields of the plate, stiffener and girder results a
 * key and a description. A row ties its key to a pointer to member, not to a value, so one table
 * serves any number of result objects: whoever holds a result can walk the span and read each
 * field through the row's pointer. Nothing is calculated here, and the tables share no state. Some
 * keys, such as UCmax and lambda, occur in all three, so a key tells a field only together with
 * the type of result.
 */
#include "codecheck/npd/member.h"
#include "codecheck/npd/plate.h"

// The results as the records and the parameter dictionary hold them, in this order.

namespace quav::npd {

// Lists the 23 fields of PlateResults in the order of their declaration, with keys spelled like
// the fields. A field added to the struct stays out of the list until it gets a row here, and a
// row put between others moves all later ones down by one place.
std::span<const NamedResult<PlateResults>> PlateResults::list() {
    using R = PlateResults;
    // Static, since the span returned below only points at the rows: as a plain local array they
    // would be gone when the function returns. Being constexpr, they are made at compile time and
    // depend on no order of start-up.
    static constexpr NamedResult<R> all[] = {
        {"UCmax", &R::UCmax, "Maximum of all Unity Criterion factors"},
        {"UCpbs", &R::UCpbs, "Unity Criterion for plate buckling, serviceability"},
        {"UCpbu", &R::UCpbu, "Unity Criterion for plate buckling, ultimate"},
        {"UCplat", &R::UCplat, "Unity Criterion for lateral pressure"},
        {"gammam", &R::gammam, "Material coefficient"},
        {"sigx1", &R::sigx1, "Normal stress in x direction, edge 1"},
        {"sigx2", &R::sigx2, "Normal stress in x direction, edge 2"},
        {"sigy1", &R::sigy1, "Normal stress in y direction, edge 1"},
        {"sigy2", &R::sigy2, "Normal stress in y direction, edge 2"},
        {"tauxy", &R::tauxy, "Shear stress"},
        {"sigex", &R::sigex, "Elastic buckling stress, x direction"},
        {"sigey", &R::sigey, "Elastic buckling stress, y direction"},
        {"taue", &R::taue, "Elastic buckling stress, shear"},
        {"kx", &R::kx, "Buckling coefficient, x direction"},
        {"ky", &R::ky, "Buckling coefficient, y direction"},
        {"ktau", &R::ktau, "Buckling coefficient, shear"},
        {"VonMise", &R::VonMise, "Equivalent stress (Von Mises)"},
        {"lambda", &R::lambda, "Equivalent reduced slenderness"},
        {"sigke", &R::sigke, "Characteristic buckling resistance, elastic"},
        {"sigku", &R::sigku, "Characteristic buckling resistance, ultimate"},
        {"sigked", &R::sigked, "Design buckling resistance, elastic"},
        {"sigkud", &R::sigkud, "Design buckling resistance, ultimate"},
        {"platd", &R::platd, "Design lateral pressure"},
    };
    // The span takes its length from the array, 23 rows here, so no count has to be kept in step
    // by hand.
    return all;
}

// The 50 values of a stiffener: usage factors first, then stresses, effective section,
// resistances, forces, and the ratios behind the local buckling factors. There is one stress in x
// and a pair of edge values in y, the reverse of a girder. The pairs beta, Cx, Cy and be belong to
// the plates at its two sides.
std::span<const NamedResult<StiffenerResults>> StiffenerResults::list() {
    using R = StiffenerResults;
    // Three keys differ from their fields: zs reads zt, Wes reads Wet and sigbs reads sigbt. The
    // girder's table reads fields of the same names under other keys, so a search for a key does
    // not lead to all uses of the field.
    static constexpr NamedResult<R> all[] = {
        {"UCmax", &R::UCmax, "Maximum of all Unity Criterion factors"},
        {"UCcomp", &R::UCcomp, "Unity Criterion for stiffener buckling, compression side"},
        {"UCtens", &R::UCtens, "Unity Criterion for stiffener buckling, tension side"},
        {"LBweb", &R::LBweb, "Local buckling, web heigth to web thickness ratio"},
        {"LBffla", &R::LBffla, "Local buckling, free flange of stiffener"},
        {"LBbfla", &R::LBbfla, "Local buckling, box section flange"},
        {"gammam", &R::gammam, "Material coefficient"},
        {"sigx", &R::sigx, "Normal stress in x direction"},
        {"sigy1", &R::sigy1, "Normal stress in y direction, edge 1"},
        {"sigy2", &R::sigy2, "Normal stress in y direction, edge 2"},
        {"tauxy", &R::tauxy, "Shear stress"},
        {"beta1", &R::beta1, "Plate slenderness; side1"},
        {"beta2", &R::beta2, "Plate slenderness; side2"},
        {"Cx1", &R::Cx1, "Correction for compression, x-dir, side1"},
        {"Cx2", &R::Cx2, "Correction for compression, x-dir, side2"},
        {"Cy1", &R::Cy1, "Correction for compression, y-dir, side1"},
        {"Cy2", &R::Cy2, "Correction for compression, y-dir, side2"},
        {"Ctau", &R::Ctau, "Correction for shear"},
        {"be1", &R::be1, "Effective plate flange, side 1"},
        {"be2", &R::be2, "Effective plate flange, side 2"},
        {"Ae", &R::Ae, "Effective cross section"},
        {"zs", &R::zt, "Distance from neutral axis to top of stiffener"},
        {"zp", &R::zp, "Distance from neutral axis to midplane of plate"},
        {"Iez", &R::Iez, "Effective moment of inertia about z axis"},
        {"Iz", &R::Iz, "Moment of inertia about z axis"},
        {"ie", &R::ie, "Effective radius of gyration"},
        {"Wep", &R::Wep, "Effective sectional modulus, plate side"},
        {"Wes", &R::Wet, "Effective sectional modulus, stiffener side"},
        {"fe", &R::fe, "Elastic buckling resistance"},
        {"ks", &R::ks, "Buckling length factor"},
        {"fTi", &R::fTi, "Elastic torsional buckling stress"},
        {"lambdaT", &R::lambdaT, "Reduced slenderness wrt. torsional buckling"},
        {"fkT", &R::fkT, "Torsional buckling resistance"},
        {"lambda", &R::lambda, "Reduced slenderness"},
        {"fk", &R::fk, "Characteristic buckling resistance"},
        {"sigg", &R::sigg, "Elastic buckling stress in transvers direction with stiffeners removed"},
        {"taucrg", &R::taucrg, "Characteristic buckling shear resistance, global"},
        {"taucrl", &R::taucrl, "Characteristic buckling shear resistance, local"},
        {"Nx", &R::Nx, "Effective axial force"},
        {"siga", &R::siga, "Effective axial stress used in stiffener buckling check"},
        {"sigbp", &R::sigbp, "Effective bending stress, plate side"},
        {"sigbs", &R::sigbt, "Effective bending stress, stiffener side"},
        {"Mbend", &R::Mbend, "Bending moment"},
        {"ms", &R::ms, "Bending moment factor"},
        {"Rhwtw", &R::Rhwtw, "Web height to web thickness ratio"},
        {"etaweb", &R::etaweb, "Web height to web thickness ratio requirement"},
        {"Rfftf", &R::Rfftf, "Free flange to thickness of flange ratio"},
        {"etaffla", &R::etaffla, "Free flange to thickness of flange ratio requirement"},
        {"Rbaftf", &R::Rbaftf, "Box section flange to thickness of flange ratio"},
        {"etabfla", &R::etabfla, "Box section flange to thickness of flange ratio requirement"},
    };
    // Points into the static array, so the caller may keep the span for as long as the program
    // runs.
    return all;
}

// The 41 values of a girder, with the edge pair in x and a single stress in y. P0 and Pe have no
// counterpart in the stiffener's table, which in turn has sigg, taucrg, taucrl, Nx, ks and ms that
// are absent here.
std::span<const NamedResult<GirderResults>> GirderResults::list() {
    using R = GirderResults;
    // Six keys differ from their fields: ae1 and ae2 read be1 and be2, zf reads zt, wep reads Wep,
    // wef reads Wet and sigbf reads sigbt. Since wep differs by case alone and the stiffener's
    // table spells it Wep, a lookup that minds case needs the spelling of the right type.
    static constexpr NamedResult<R> all[] = {
        {"UCmax", &R::UCmax, "Maximum of all Unity Criterion factors"},
        {"UCcomp", &R::UCcomp, "Unity Criterion for girder buckling, compression side"},
        {"UCtens", &R::UCtens, "Unity Criterion for girder buckling, tension side"},
        {"LBweb", &R::LBweb, "Local buckling, web heigth to web thickness ratio"},
        {"LBffla", &R::LBffla, "Local buckling, free flange of girder"},
        {"LBbfla", &R::LBbfla, "Local buckling, box section flange"},
        {"gammam", &R::gammam, "Material coefficient"},
        {"sigx1", &R::sigx1, "Normal stress in x direction, edge 1"},
        {"sigx2", &R::sigx2, "Normal stress in x direction, edge 2"},
        {"sigy", &R::sigy, "Normal stress in y direction"},
        {"tauxy", &R::tauxy, "Shear stress"},
        {"ae1", &R::be1, "Effective plate flange, side 1"},
        {"ae2", &R::be2, "Effective plate flange, side 2"},
        {"beta", &R::beta, "Plate slenderness"},
        {"Cx", &R::Cx, "Correction parameter for compression in x direction"},
        {"Ae", &R::Ae, "Effective cross section"},
        {"zp", &R::zp, "Distance from neutral axis to midplane of plate"},
        {"zf", &R::zt, "Distance from neutral axis to top of flange"},
        {"Iez", &R::Iez, "Effective moment of inertia about z axis"},
        {"Iz", &R::Iz, "Moment of inertia about z axis"},
        {"ie", &R::ie, "Effective radius of gyration"},
        {"wep", &R::Wep, "Effective sectional modulus, plate side"},
        {"wef", &R::Wet, "Effective sectional modulus, flange side"},
        {"P0", &R::P0, "Equivalent lateral load due to longitudional stress"},
        {"Pe", &R::Pe, "Effective lateral load"},
        {"siga", &R::siga, "Effective axial stress"},
        {"sigbp", &R::sigbp, "Effective bending stress, plate side"},
        {"sigbf", &R::sigbt, "Effective bending stress, flange side"},
        {"Mbend", &R::Mbend, "Bending moment"},
        {"fe", &R::fe, "Elastic buckling resistance"},
        {"lambda", &R::lambda, "Reduced slenderness"},
        {"fTi", &R::fTi, "Elastic torsional buckling stress"},
        {"lambdaT", &R::lambdaT, "Reduced slenderness wrt. torsional buckling"},
        {"fkT", &R::fkT, "Torsional buckling resistance"},
        {"fk", &R::fk, "Characteristic buckling resistance"},
        {"Rhwtw", &R::Rhwtw, "Web height to web thickness ratio"},
        {"etaweb", &R::etaweb, "Web height to web thickness ratio requirement"},
        {"Rfftf", &R::Rfftf, "Free flange to thickness of flange ratio"},
        {"etaffla", &R::etaffla, "Free flange to thickness of flange ratio requirement"},
        {"Rbaftf", &R::Rbaftf, "Box section flange to thickness of flange ratio"},
        {"etabfla", &R::etabfla, "Box section flange to thickness of flange ratio requirement"},
    };
    return all;
}

} // namespace quav::npd
