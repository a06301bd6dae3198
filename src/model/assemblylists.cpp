/*
 * Binds the lists of an assembly to their fields in table CMA and fixes the order in which each
 * member's values stand there. AssemblyFields joins these orders with the field names, and
 * ValueList then uses them both to read and to write.
 */
#include "model/assemblylists.h"

#include <numeric>

namespace quav {
namespace {

using S = MemberSection;
using P = DesignParameters;
using M = ModelMaterial;

// What stands in a list for each member, in this order.
constexpr auto girder_section =
    values_at<S, &S::hw, &S::tw, &S::bf, &S::tf, &S::a, &S::ef, &S::length, &S::buckling_factor, &S::moment_factor,
              &S::member_type, &S::stiffener_failure, &S::end_condition>;
// Fourteen values against a girder's twelve, and the last three stand in another order. ValueList
// divides by this number, so 28 reals are two stiffeners; a change here shifts every value of
// stored records.
constexpr auto stiffener_section =
    values_at<S, &S::hw, &S::tw, &S::bf, &S::tf, &S::a, &S::ef, &S::length, &S::buckling_factor, &S::moment_factor,
              &S::buckling_factor_p, &S::moment_factor_p, &S::end_condition, &S::member_type, &S::stiffener_failure>;
constexpr auto plate_parameters = values_at<P, &P::plate_type, &P::stiffener_failure, &P::deformation,
                                            &P::elastic_deflection, &P::plastic_deflection>;
constexpr auto material = values_at<M, &M::fy, &M::fp, &M::E, &M::ny>;

} // namespace

// Each ValueList keeps a span and no copy, so the places it is given must outlive it.
AssemblyFields::AssemblyFields()
    : girders{NumberList<3>("CMA.GIR.REF"),
              {"CMA.GIR.SEC", girder_section},
              NumberList<4>("CMA.GIR.MOM"),
              NumberList<4>("CMA.GIR.VRS"),
              {NumberList<2>("CMA.GIR.MRF"), {"CMA.GIR.MAT", material}}},
      stiffeners{NumberList<3>("CMA.STF.REF"),
                 {"CMA.STF.SEC", stiffener_section},
                 NumberList<4>("CMA.STF.MOM"),
                 NumberList<4>("CMA.STF.VRS"),
                 {NumberList<2>("CMA.STF.MRF"), {"CMA.STF.MAT", material}}},
      plates{NamedField("CMA.PLT"),
             {"CMA.PDA", plate_parameters},
             {NumberList<2>("CMA.PLT.MRF"), {"CMA.PLT.MAT", material}}} {}

// Drops the leading total: 10, 4, 6 gives 4, 6. An empty field stays empty.
std::vector<int> AssemblyFields::plate_counts(int record) {
    std::vector<int> counts = counts_.integers(record);
    if (!counts.empty()) counts.erase(counts.begin());
    return counts;
}

// 4, 6 is stored as 10, 4, 6. No counts are stored as a single 0, which reads back as none.
void AssemblyFields::put_plate_counts(int record, const std::vector<int>& counts) {
    std::vector<int> total_and_counts = {std::accumulate(counts.begin(), counts.end(), 0)};
    total_and_counts.insert(total_and_counts.end(), counts.begin(), counts.end());
    counts_.put(record, total_and_counts);
}

} // namespace quav
