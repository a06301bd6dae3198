#include "model/tables/dictionary.h"

#include "database/records.h"
#include "model/tables/fields.h"

#include <algorithm>
#include <array>
#include <span>

namespace quav {
namespace {

// The values of each check in the order of its result record. All are reals but the last three, which are texts. A
// description holds 72 characters; longer ones end there.
struct Parameter {
    const char* name;
    const char* text;
};

// clang-format off
constexpr Parameter HKVPLT[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UClat", "Unity Criterion for lateral pressure"},
    {"UCpbx", "Unity Criterion for plate buckling, x direction"},
    {"UCpby", "Unity Criterion for plate buckling, y direction"},
    {"UCpbt", "Unity Criterion for plate buckling, shear"},
    {"UCxys", "Unity Criterion for biaxial stress and shear (interaction)"},
    {"sigx1", "Normal stress in x direction, edge 1"},
    {"sigx2", "Normal stress in x direction, edge 2"},
    {"sigy1", "Normal stress in y direction, edge 1"},
    {"sigy2", "Normal stress in y direction, edge 2"},
    {"tauxy", "Shear stress"},
    {"Platrd", "Design lateral pressure resistance"},
    {"Sxrd", "Design buckling resistance, x direction"},
    {"Fcrx", "Elastic buckling stress, x direction"},
    {"Syr", "Characteristic buckling resistance, y direction"},
    {"Syrd", "Design buckling resistance, y direction"},
    {"Lambaw", "Reduced slenderness wrt. shear buckling"},
    {"Taurdw", "Design shear buckling resistance"},
    {"Taurdxys", "Shear buckling resistance of an unstiffened plate, biaxially loaded"},
    {"CCstat", "Code Check status"},
    {"Limstat", ""},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter HKVSTF[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCpy1", "Unity Criterion for plate between stiffeners, side 1"},
    {"UCpy2", "Unity Criterion for plate between stiffeners, side 2"},
    {"UCint", "Utility criterion for axial compression with lateral pressure"},
    {"z*", "Distance from effective section's neutral axis to axial force"},
    {"IntEq", "Interaction equation number of parameter UCint"},
    {"UCshr", "Unity Criterion for shear force"},
    {"UCshr05", "Unity Criterion for shear force, half of the shear resistance"},
    {"UCweb", "Local buckling, web height to web thickness ratio"},
    {"UCfla", "Local buckling, free flange of stiffener"},
    {"sigx", "Normal stress in x direction"},
    {"sigy1", "Normal stress in y direction, edge 1"},
    {"sigy2", "Normal stress in y direction, edge 2"},
    {"tauxy", "Shear stress"},
    {"se1", "Effective plate flange, side 1"},
    {"se2", "Effective plate flange, side 2"},
    {"Cxs1", "Correction for compression, x-dir, side1"},
    {"Cys1", "Correction for compression, y-dir, side1"},
    {"Cxs2", "Correction for compression, x-dir, side2"},
    {"Cys2", "Correction for compression, y-dir, side2"},
    {"Ae", "Effective cross section"},
    {"zt", "Distance from neutral axis to top of stiffener"},
    {"zp", "Distance from neutral axis to midplane of plate"},
    {"Iz", "Moment of inertia about z axis"},
    {"Ie", "Effective moment of inertia"},
    {"ie", "Effective radius of gyration"},
    {"Wep", "Effective sectional modulus, plate side"},
    {"Wes", "Effective sectional modulus, stiffener side"},
    {"fE", "Elastic buckling resistance"},
    {"lk", "Buckling length"},
    {"Ctors", "Coefficient of torsional buckling"},
    {"fET", "Elastic torsional buckling stress"},
    {"fT", "Torsional buckling resistance"},
    {"lambdaT", "Reduced slenderness wrt. torsional buckling"},
    {"fKp", "Characteristic buckling resistance, plate side"},
    {"fKs", "Characteristic buckling resistance, stiffener side"},
    {"lambdap", "Reduced slenderness, plate side"},
    {"lambdas", "Reduced slenderness, stiffener side"},
    {"taucrg", "Critical shear buckling stress, global"},
    {"taucrl", "Critical shear buckling stress, local"},
    {"Nsd", "Design axial force"},
    {"qsdpr", "Design line load, pressure side"},
    {"qsdop", "Design line load, opposite side"},
    {"Vrd", "Design shear force resistance"},
    {"Vsd", "Design shear force"},
    {"ksp1", "Reduction factor for shear stress, side 1"},
    {"ksp2", "Reduction factor for shear stress, side 2"},
    {"sigyrd1", "Design buckling resistance of plate, y direction, side 1"},
    {"sigyrd2", "Design buckling resistance of plate, y direction, side 2"},
    {"taurdy1", "Design shear yield resistance of plate, side 1"},
    {"taurdy2", "Design shear yield resistance of plate, side 2"},
    {"taurd", "Design shear resistance of stiffened panel"},
    {"Nrd", "Design axial resistance"},
    {"Nksrd", "Design buckling resistance force, stiffener side"},
    {"NkpRd", "Design buckling resistance force, plate side"},
    {"Ms1rd", "Design bending moment resistance, stiffener side, at supports"},
    {"Ms2rd", "Design bending moment resistance, stiffener side, at midspan"},
    {"Mstrd", "Design bending moment resistance, stiffener side, tension"},
    {"Mprd", "Design bending moment resistance, plate side"},
    {"Ne", "Elastic buckling force"},
    {"CCstat", "Code Check status"},
    {"", ""},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter HKVGIR[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCint", "Utility criterion for axial compression with lateral pressure"},
    {"Z*", "Distance from effective section's neutral axis to axial force"},
    {"IntEq", "Interaction equation number of parameter UCint"},
    {"UCshr", "Unity Criterion for shear force"},
    {"UCshr05", "Unity Criterion for shear force, half of the shear resistance"},
    {"UCweb", "Local buckling, web height to web thickness ratio"},
    {"UCfla", "Local buckling, free flange of girder"},
    {"sigx1", "Normal stress in x direction, edge 1"},
    {"sigx2", "Normal stress in x direction, edge 2"},
    {"sigy", "Normal stress in y direction"},
    {"tauxy", "Shear stress"},
    {"le1", "Effective plate flange, side 1"},
    {"le2", "Effective plate flange, side 2"},
    {"Cxg1", "Correction for compression, x-dir, side1"},
    {"Cyg1", "Correction for compression, y-dir, side1"},
    {"Ctau1", "Correction for shear, side1"},
    {"Cxg2", "Correction for compression, x-dir, side2"},
    {"Cyg2", "Correction for compression, y-dir, side2"},
    {"Ctau2", "Correction for shear, side2"},
    {"Ae", "Effective cross section"},
    {"zt", "Distance from neutral axis to top of girder"},
    {"zp", "Distance from neutral axis to midplane of plate"},
    {"Iz", "Moment of inertia about z axis"},
    {"Ie", "Effective moment of inertia"},
    {"ie", "Effective radius of gyration"},
    {"Wep", "Effective sectional modulus, plate side"},
    {"Weg", "Effective sectional modulus, girder side"},
    {"fE", "Elastic buckling resistance"},
    {"ks", "Buckling length"},
    {"fET", "Elastic torsional buckling stress"},
    {"fT", "Torsional buckling resistance"},
    {"lambdaT", "Reduced slenderness wrt. torsional buckling"},
    {"fKp", "Characteristic buckling resistance, plate side"},
    {"fKg", "Characteristic buckling resistance, girder side"},
    {"lambdap", "Reduced slenderness, plate side"},
    {"lambdag", "Reduced slenderness, girder side"},
    {"fr0.4", "Torsional buckling resistance, 0.4 of the girder length"},
    {"fr0.8", "Torsional buckling resistance, 0.8 of the girder length"},
    {"taucrg", "Critical shear buckling stress, global"},
    {"taucrl", "Critical shear buckling stress, local"},
    {"Nysd", "Design axial force"},
    {"qsdpr", "Design line load, pressure side"},
    {"qsdop", "Design line load, opposite side"},
    {"Vrd", "Design shear force resistance"},
    {"Vsd", "Design shear force"},
    {"M1sd", "Design bending moment at supports"},
    {"M2sd", "Design bending moment at midspan"},
    {"Nrd", "Design axial resistance"},
    {"Nkgrd", "Design buckling resistance force, girder side"},
    {"Nkprd", "Design buckling resistance force, plate side"},
    {"Mg1rd", "Design bending moment resistance, girder side, at supports"},
    {"Mg2rd", "Design bending moment resistance, girder side, at midspan"},
    {"Mgrd", "Design bending moment resistance, girder side, tension"},
    {"Mprd", "Design bending moment resistance, plate side"},
    {"Ne", "Elastic buckling force"},
    {"CCstat", "Code Check status"},
    {"", ""},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter NPDPLT[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCpbs", "Unity Criterion for plate buckling, serviceability"},
    {"UCpbu", "Unity Criterion for plate buckling, ultimate"},
    {"UCplat", "Unity Criterion for lateral pressure"},
    {"gammam", "Material coefficient"},
    {"sigx1", "Normal stress in x direction, edge 1"},
    {"sigx2", "Normal stress in x direction, edge 2"},
    {"sigy1", "Normal stress in y direction, edge 1"},
    {"sigy2", "Normal stress in y direction, edge 2"},
    {"tauxy", "Shear stress"},
    {"sigex", "Elastic buckling stress, x direction"},
    {"sigey", "Elastic buckling stress, y direction"},
    {"taue", "Elastic buckling stress, shear"},
    {"kx", "Buckling coefficient, x direction"},
    {"ky", "Buckling coefficient, y direction"},
    {"ktau", "Buckling coefficient, shear"},
    {"VonMise", "Equivalent stress (Von Mises)"},
    {"lambda", "Equivalent reduced slenderness"},
    {"sigke", "Characteristic buckling resistance, elastic"},
    {"sigku", "Characteristic buckling resistance, ultimate"},
    {"sigked", "Design buckling resistance, elastic"},
    {"sigkud", "Design buckling resistance, ultimate"},
    {"platd", "Design lateral pressure"},
    {"CCstat", "Code Check status"},
    {"Limstat", "Limit state"},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter NPDSTF[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCcomp", "Unity Criterion for stiffener buckling, compression side"},
    {"UCtens", "Unity Criterion for stiffener buckling, tension side"},
    {"LBweb", "Local buckling, web heigth to web thickness ratio"},
    {"LBffla", "Local buckling, free flange of stiffener"},
    {"LBbfla", "Local buckling, box section flange"},
    {"gammam", "Material coefficient"},
    {"sigx", "Normal stress in x direction"},
    {"sigy1", "Normal stress in y direction, edge 1"},
    {"sigy2", "Normal stress in y direction, edge 2"},
    {"tauxy", "Shear stress"},
    {"beta1", "Plate slenderness; side1"},
    {"beta2", "Plate slenderness; side2"},
    {"Cx1", "Correction for compression, x-dir, side1"},
    {"Cx2", "Correction for compression, x-dir, side2"},
    {"Cy1", "Correction for compression, y-dir, side1"},
    {"Cy2", "Correction for compression, y-dir, side2"},
    {"Ctau", "Correction for shear"},
    {"be1", "Effective plate flange, side 1"},
    {"be2", "Effective plate flange, side 2"},
    {"Ae", "Effective cross section"},
    {"zs", "Distance from neutral axis to top of stiffener"},
    {"zp", "Distance from neutral axis to midplane of plate"},
    {"Iez", "Effective moment of inertia about z axis"},
    {"Iz", "Moment of inertia about z axis"},
    {"ie", "Effective radius of gyration"},
    {"Wep", "Effective sectional modulus, plate side"},
    {"Wes", "Effective sectional modulus, stiffener side"},
    {"fe", "Elastic buckling resistance"},
    {"ks", "Buckling length factor"},
    {"fTi", "Elastic torsional buckling stress"},
    {"lambdaT", "Reduced slenderness wrt. torsional buckling"},
    {"fkT", "Torsional buckling resistance"},
    {"lambda", "Reduced slenderness"},
    {"fk", "Characteristic buckling resistance"},
    {"sigg", "Elastic buckling stress in transvers direction with stiffeners removed"},
    {"taucrg", "Characteristic buckling shear resistance, global"},
    {"taucrl", "Characteristic buckling shear resistance, local"},
    {"Nx", "Effective axial force"},
    {"siga", "Effective axial stress used in stiffener buckling check"},
    {"sigbp", "Effective bending stress, plate side"},
    {"sigbs", "Effective bending stress, stiffener side"},
    {"Mbend", "Bending moment"},
    {"ms", "Bending moment factor"},
    {"Rhwtw", "Web height to web thickness ratio"},
    {"etaweb", "Web height to web thickness ratio requirement"},
    {"Rfftf", "Free flange to thickness of flange ratio"},
    {"etaffla", "Free flange to thickness of flange ratio requirement"},
    {"Rbaftf", "Box section flange to thickness of flange ratio"},
    {"etabfla", "Box section flange to thickness of flange ratio requirement"},
    {"CCstat", "Code Check status"},
    {"Limstat", "Limit state"},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter NPDGIR[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCcomp", "Unity Criterion for girder buckling, compression side"},
    {"UCtens", "Unity Criterion for girder buckling, tension side"},
    {"LBweb", "Local buckling, web heigth to web thickness ratio"},
    {"LBffla", "Local buckling, free flange of girder"},
    {"LBbfla", "Local buckling, box section flange"},
    {"gammam", "Material coefficient"},
    {"sigx1", "Normal stress in x direction, edge 1"},
    {"sigx2", "Normal stress in x direction, edge 2"},
    {"sigy", "Normal stress in y direction"},
    {"tauxy", "Shear stress"},
    {"ae1", "Effective plate flange, side 1"},
    {"ae2", "Effective plate flange, side 2"},
    {"beta", "Plate slenderness"},
    {"Cx", "Correction parameter for compression in x direction"},
    {"Ae", "Effective cross section"},
    {"zp", "Distance from neutral axis to midplane of plate"},
    {"zf", "Distance from neutral axis to top of flange"},
    {"Iez", "Effective moment of inertia about z axis"},
    {"Iz", "Moment of inertia about z axis"},
    {"ie", "Effective radius of gyration"},
    {"wep", "Effective sectional modulus, plate side"},
    {"wef", "Effective sectional modulus, flange side"},
    {"P0", "Equivalent lateral load due to longitudional stress"},
    {"Pe", "Effective lateral load"},
    {"siga", "Effective axial stress"},
    {"sigbp", "Effective bending stress, plate side"},
    {"sigbf", "Effective bending stress, flange side"},
    {"Mbend", "Bending moment"},
    {"fe", "Elastic buckling resistance"},
    {"lambda", "Reduced slenderness"},
    {"fTi", "Elastic torsional buckling stress"},
    {"lambdaT", "Reduced slenderness wrt. torsional buckling"},
    {"fkT", "Torsional buckling resistance"},
    {"fk", "Characteristic buckling resistance"},
    {"Rhwtw", "Web height to web thickness ratio"},
    {"etaweb", "Web height to web thickness ratio requirement"},
    {"Rfftf", "Free flange to thickness of flange ratio"},
    {"etaffla", "Free flange to thickness of flange ratio requirement"},
    {"Rbaftf", "Box section flange to thickness of flange ratio"},
    {"etabfla", "Box section flange to thickness of flange ratio requirement"},
    {"CCstat", "Code Check status"},
    {"Limstat", "Limit state"},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter APIPLT[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCinplS", "Unity Criterion for in-plane loads, serviceability"},
    {"UCinplU", "Unity Criterion for in-plane loads, ultimate"},
    {"UCWeWa", "Unity Criterion for elastic deflection, serviceability"},
    {"UCstrsS", "Unity Criterion for bending stresses, serviceability"},
    {"UCplatU", "Unity Criterion for lateral pressure, ultimate"},
    {"FSSLS", "Safety factor, serviceability limit state"},
    {"FSULS", "Safety factor, ultimate limit state"},
    {"sigx1", "Normal stress in x direction, edge 1"},
    {"sigx2", "Normal stress in x direction, edge 2"},
    {"sigy1", "Normal stress in y direction, edge 1"},
    {"sigy2", "Normal stress in y direction, edge 2"},
    {"tauxy", "Shear stress"},
    {"fxe", "Elastic buckling stress, x direction"},
    {"fye", "Elastic buckling stress, y direction"},
    {"taue", "Elastic buckling stress, shear"},
    {"kx", "Buckling coefficient, x direction"},
    {"ky", "Buckling coefficient, y direction"},
    {"ktau", "Buckling coefficient, shear"},
    {"feqb", "Equivalent elastic buckling stress"},
    {"fxs", "Buckling resistance, x direction, serviceability"},
    {"fys", "Buckling resistance, y direction, serviceability"},
    {"fxys", "Buckling resistance, shear, serviceability"},
    {"beta", "Plate slenderness"},
    {"fxu", "Buckling resistance, x direction, ultimate"},
    {"fyu", "Buckling resistance, y direction, ultimate"},
    {"fxyu", "Buckling resistance, shear, ultimate"},
    {"We", "Elastic deflection"},
    {"Wa", "Allowable elastic deflection"},
    {"fxb", "Plate bending stress, x direction"},
    {"fyb", "Plate bending stress, y direction"},
    {"feqt", "Equivalent stress, bending stresses added"},
    {"feqc", "Equivalent stress, bending stresses subtracted"},
    {"platu", "Ultimate lateral pressure"},
    {"Wp", "Allowable plastic deformation"},
    {"CCstat", "Code Check status"},
    {"Limstat", "Safety Criterion"},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter APISTF[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCcbU", "Unity Criterion for column buckling, ultimate"},
    {"UCbcbU", "Unity Criterion for beam-column buckling, ultimate"},
    {"UCtfbU", "Unity Criterion for torsional-flexural buckling, ultimate"},
    {"UCpbU", "Unity Criterion for plastic bending, ultimate"},
    {"LBpdtw", "Local buckling, web height to web thickness ratio, plastic design"},
    {"LBcdtw", "Local buckling, web height to web thickness ratio, compact section"},
    {"LBpbftf", "Local buckling, flange width to thickness ratio, plastic design"},
    {"LBcbftf", "Local buckling, flange width to thickness ratio, compact section"},
    {"LBlasup", "Local buckling, distance between lateral supports"},
    {"LBsreq", "Moment of inertia requirement of stiffener, shear"},
    {"LBsreql", "Moment of inertia requirement of stiffener, lateral support"},
    {"FSSLS", "Safety factor, serviceability limit state"},
    {"FSULS", "Safety factor, ultimate limit state"},
    {"sigx", "Normal stress in x direction"},
    {"sigy1", "Normal stress in y direction, edge 1"},
    {"sigy2", "Normal stress in y direction, edge 2"},
    {"tauxy", "Shear stress"},
    {"beta1", "Plate slenderness; side1"},
    {"beta2", "Plate slenderness; side2"},
    {"Cx1", "Correction for compression, x-dir, side1"},
    {"Cx2", "Correction for compression, x-dir, side2"},
    {"be1", "Effective plate flange, side 1"},
    {"be2", "Effective plate flange, side 2"},
    {"Ae", "Effective cross section"},
    {"zs", "Distance from neutral axis to middle of stiffener flange"},
    {"zp", "Distance from neutral axis to midplane of plate"},
    {"Iez", "Effective moment of inertia about z axis"},
    {"re", "Effective radius of gyration"},
    {"Wep", "Effective sectional modulus, plate side"},
    {"Wes", "Effective sectional modulus, stiffener side"},
    {"Wpl", "Plastic sectional modulus"},
    {"J", "Torsional constant"},
    {"Cw", "Warping constant"},
    {"Is", "Polar moment of inertia of stiffener about toe"},
    {"Ic", "Polar moment of inertia of stiffener about centroid"},
    {"P", "Effective axial force"},
    {"Ftw", "Tension field force"},
    {"Fwi", "Assumed force in stiffener"},
    {"Mbend", "Bending moment"},
    {"ms", "Bending moment factor"},
    {"lambda", "Reduced slenderness"},
    {"ks", "Buckling length factor"},
    {"PEe", "Elastic column buckling force"},
    {"PFu", "Ultimate column buckling force"},
    {"Mu", "Bending moment capacity"},
    {"B1", "Amplification factor for bending moment"},
    {"PTe", "Elastic torsional buckling force"},
    {"PTFe", "Elastic torsional-flexural buckling force"},
    {"PTFu", "Ultimate torsional-flexural buckling force"},
    {"Mup", "Plastic bending moment capacity"},
    {"Fxyu", "Ultimate shear buckling resistance of plate"},
    {"Rdtw", "Web height to web thickness ratio"},
    {"etapdtw", "Web height to web thickness ratio requirement, plastic design"},
    {"etacdtw", "Web height to web thickness ratio requirement, compact section"},
    {"Rbftf", "Flange width to flange thickness ratio"},
    {"etapbft", "Flange width to flange thickness ratio requirement, plastic design"},
    {"etacbft", "Flange width to flange thickness ratio requirement, compact section"},
    {"RLb", "Distance between lateral supports"},
    {"etaL1L2", "Distance between lateral supports requirement"},
    {"RIs", "Required moment of inertia, shear"},
    {"RIl", "Required moment of inertia, lateral support"},
    {"etaIe", "Available moment of inertia"},
    {"CCstat", "Code Check status"},
    {"Limstat", "Safety Criterion"},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter APIGIR[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCcbU", "Unity Criterion for column buckling, ultimate"},
    {"UCbcbU", "Unity Criterion for beam-column buckling, ultimate"},
    {"UCtfbU", "Unity Criterion for torsional-flexural buckling, ultimate"},
    {"UCpbU", "Unity Criterion for plastic bending, ultimate"},
    {"LBpdtw", "Local buckling, web height to web thickness ratio, plastic design"},
    {"LBcdtw", "Local buckling, web height to web thickness ratio, compact section"},
    {"LBpbftf", "Local buckling, flange width to thickness ratio, plastic design"},
    {"LBcbftf", "Local buckling, flange width to thickness ratio, compact section"},
    {"LBlasup", "Local buckling, distance between lateral supports"},
    {"FSSLS", "Safety factor, serviceability limit state"},
    {"FSULS", "Safety factor, ultimate limit state"},
    {"sigx1", "Normal stress in x direction, edge 1"},
    {"sigx2", "Normal stress in x direction, edge 2"},
    {"sigy", "Normal stress in y direction"},
    {"tauxy", "Shear stress"},
    {"beta1", "Plate slenderness; side1"},
    {"beta2", "Plate slenderness; side2"},
    {"Cy1", "Correction for compression, y-dir, side1"},
    {"Cy2", "Correction for compression, y-dir, side2"},
    {"Le1", "Effective plate flange, side 1"},
    {"Le2", "Effective plate flange, side 2"},
    {"Ae", "Effective cross section"},
    {"zs", "Distance from neutral axis to middle of girder flange"},
    {"zp", "Distance from neutral axis to midplane of plate"},
    {"Iez", "Effective moment of inertia about z axis"},
    {"re", "Effective radius of gyration"},
    {"Wep", "Effective sectional modulus, plate side"},
    {"Wes", "Effective sectional modulus, girder side"},
    {"Wpl", "Plastic sectional modulus"},
    {"J", "Torsional constant"},
    {"Cw", "Warping constant"},
    {"Is", "Polar moment of inertia of girder about toe"},
    {"Ic", "Polar moment of inertia of girder about centroid"},
    {"P", "Effective axial force"},
    {"Ftw", "Tension field force"},
    {"Fwi", "Assumed force in girder"},
    {"Mbend", "Bending moment"},
    {"lambda", "Reduced slenderness"},
    {"PEe", "Elastic column buckling force"},
    {"PFu", "Ultimate column buckling force"},
    {"Mu", "Bending moment capacity"},
    {"B1", "Amplification factor for bending moment"},
    {"PTe", "Elastic torsional buckling force"},
    {"PTFe", "Elastic torsional-flexural buckling force"},
    {"PTFu", "Ultimate torsional-flexural buckling force"},
    {"Mup", "Plastic bending moment capacity"},
    {"Rdtw", "Web height to web thickness ratio"},
    {"etapdtw", "Web height to web thickness ratio requirement, plastic design"},
    {"etacdtw", "Web height to web thickness ratio requirement, compact section"},
    {"Rbftf", "Flange width to flange thickness ratio"},
    {"etapbft", "Flange width to flange thickness ratio requirement, plastic design"},
    {"etacbft", "Flange width to flange thickness ratio requirement, compact section"},
    {"RLb", "Distance between lateral supports"},
    {"etaL1L2", "Distance between lateral supports requirement"},
    {"CCstat", "Code Check status"},
    {"Limstat", "Safety Criterion"},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter APIUSP[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCubucU", "Unity Criterion for uniaxially stiffened panel buckling, ultimate"},
    {"FSSLS", "Safety factor, serviceability limit state"},
    {"FSULS", "Safety factor, ultimate limit state"},
    {"sigx", "Normal stress in x direction"},
    {"lambda", "Reduced slenderness of stiffened panel"},
    {"fu", "Ultimate panel buckling resistance"},
    {"CCstat", "Code Check status"},
    {"Limstat", "Safety Criterion"},
    {"LBstat", "Local Buckling status"},
};

constexpr Parameter APIOSP[] = {
    {"UCmax", "Maximum of all Unity Criterion factors"},
    {"UCinplS", "Unity Criterion for in-plane loads, serviceability"},
    {"UCWeWa", "Unity Criterion for elastic deflection, serviceability"},
    {"UCpstrS", "Unity Criterion for stresses, plate side, serviceability"},
    {"UCsstrS", "Unity Criterion for stresses, stiffener side, serviceability"},
    {"UCgstrS", "Unity Criterion for stresses, girder side, serviceability"},
    {"UCulatU", "Unity Criterion for lateral load, ultimate"},
    {"FSSLS", "Safety factor, serviceability limit state"},
    {"FSULS", "Safety factor, ultimate limit state"},
    {"sigx", "Normal stress in x direction"},
    {"sigy", "Normal stress in y direction"},
    {"tauxy", "Shear stress"},
    {"fxse", "Elastic buckling stress of panel, x direction"},
    {"fyse", "Elastic buckling stress of panel, y direction"},
    {"Kx", "Buckling coefficient, x direction"},
    {"Ky", "Buckling coefficient, y direction"},
    {"eta", "Torsional coefficient"},
    {"betax", "Plate slenderness, x direction"},
    {"betay", "Plate slenderness, y direction"},
    {"Sxe", "Effective plate width, x direction"},
    {"Sye", "Effective plate width, y direction"},
    {"tx", "Effective thickness, x direction"},
    {"ty", "Effective thickness, y direction"},
    {"Ix", "Moment of inertia of stiffener with effective plate"},
    {"Iy", "Moment of inertia of girder with effective plate"},
    {"Ipx", "Moment of inertia of effective plate at stiffener"},
    {"Ipy", "Moment of inertia of effective plate at girder"},
    {"feqb", "Equivalent elastic buckling stress"},
    {"fxs", "Buckling resistance, x direction, serviceability"},
    {"fys", "Buckling resistance, y direction, serviceability"},
    {"We", "Elastic deflection"},
    {"Wa", "Allowable elastic deflection"},
    {"delta", "Deflection coefficient"},
    {"fxbp", "Panel bending stress, x direction, plate side"},
    {"fybp", "Panel bending stress, y direction, plate side"},
    {"fxbs", "Panel bending stress, x direction, stiffener side"},
    {"fybs", "Panel bending stress, y direction, girder side"},
    {"Platu", "Ultimate lateral load"},
    {"Rc", "Reaction force between stiffeners and girders"},
    {"pc", "Collapse line load"},
    {"CCstat", "Code Check status"},
    {"Limstat", "Safety Criterion"},
    {"LBstat", "Local Buckling status"},
};

constexpr struct {
    const char* name;
    std::span<const Parameter> parameters;
} checks[] = {
    {"HKVPLT", HKVPLT},
    {"HKVSTF", HKVSTF},
    {"HKVGIR", HKVGIR},
    {"NPDPLT", NPDPLT},
    {"NPDSTF", NPDSTF},
    {"NPDGIR", NPDGIR},
    {"APIPLT", APIPLT},
    {"APISTF", APISTF},
    {"APIGIR", APIGIR},
    {"APIUSP", APIUSP},
    {"APIOSP", APIOSP},
};
// clang-format on

constexpr std::size_t status_texts = 3;

struct {
    NamedField name{"CCT.NAME"};
    NamedField count{"CCT.NPA"};
    NamedField names{"CCT.PAR.NAM"};
    NamedField texts{"CCT.PAR.TXT"};
    NamedField types{"CCT.PAR.TYP"};
    NamedField indices{"CCT.PAR.IDX"};
} fields;

} // namespace

void QVCCCT(int& status) {
    status = 0;
    const std::array lists = {fields.names.number(), fields.texts.number(), fields.types.number(),
                              fields.indices.number()};
    for (const auto& check : checks) {
        const std::size_t n = check.parameters.size();
        const int count = static_cast<int>(n);
        int record = -1;
        DSRECV(fields.name.table(), 4, std::array{count, count, count, count}, lists, record, status);
        if (status != 0) {
            status = -1;
            return;
        }
        std::vector<Text<8>> names(n);
        std::vector<Text<72>> texts(n);
        std::vector<Text<8>> types(n);
        std::vector<int> indices(n);
        for (std::size_t i = 0; i < n; ++i) {
            const bool real = i < n - status_texts;
            names[i] = check.parameters[i].name;
            texts[i] = check.parameters[i].text;
            types[i] = real ? "REA" : "CHR";
            indices[i] = static_cast<int>(real ? i + 1 : i + 1 - (n - status_texts));
        }
        fields.name.put(record, TextIn(check.name));
        fields.count.put(record, count);
        fields.names.put(record, names);
        fields.texts.put(record, texts);
        fields.types.put(record, types);
        fields.indices.put(record, indices);
    }
}

std::vector<CheckParameter> check_parameters(TextIn check) {
    const int record = fields.name.find(check);
    if (record == -1) return {};
    const auto names = fields.names.texts<8>(record);
    const auto texts = fields.texts.texts<72>(record);
    const auto types = fields.types.texts<8>(record);
    const auto indices = fields.indices.integers(record);
    const auto count = static_cast<std::size_t>(std::max(fields.count.integer(record), 0));
    std::vector<CheckParameter> parameters(std::min({count, names.size(), texts.size(), types.size(), indices.size()}));
    for (std::size_t i = 0; i < parameters.size(); ++i)
        parameters[i] = {names[i], texts[i], types[i] == "REA", std::max(indices[i], 0)};
    return parameters;
}

std::optional<float> real_value(const CheckParameter& parameter, std::span<const float> reals) {
    const auto index = static_cast<std::size_t>(parameter.index);
    if (!parameter.real || index < 1 || index > reals.size()) return std::nullopt;
    return reals[index - 1];
}

} // namespace quav
