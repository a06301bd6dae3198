#pragma once
#include "capacity/transfer/resultpoint.h"
#include "model/capacitymodel.h"

#include <array>
#include <map>
#include <utility>
#include <vector>

// Where a capacity model meets the finite-element mesh: the places at which loads are taken from the stresses.

namespace quav {

/// Where an edge of the model enters or leaves an element, or one side of a refined section that crosses it. What the
/// results are multiplied by makes forces per width of the edge of them.
struct EdgePoint {
    float parameter = 0; ///< 0 at the edge's beginning, 1 at its end
    ResultPoint point;   ///< in the model's axes; unless there is a section
    int section = -1;    ///< a refined section, which then gives the force
    float factor = 1;    ///< of a section
};

/// An element in which the lateral pressure is looked up.
struct PressurePoint {
    int element = -1; ///< in the mesh; -1: no element is there
    float xi = 0;
    float eta = 0;
    float sign = 0; ///< -1 where the element's normal points away from the member, as the model's z does mostly; else 1
};

struct LoadPoints {
    /// Each edge runs from its corner to the next one. Two points follow each other for each element.
    std::array<std::vector<EdgePoint>, 4> edges;
    std::array<PressurePoint, 5> pressure; ///< near the corners and in the middle
    bool touched = false;                  ///< there are elements at the edges
    bool complete = false;                 ///< each edge has points, and all elements there have results
    bool lacks_beams = false;              ///< of a member that crosses an edge: they are not in the scope
};

/// On which side of the plating a member stands: that from which the model's z points, or the other one. A beam whose
/// axis runs in the plating tells nothing, nor does a typed member.
enum class MemberSide { unknown, below, above };
MemberSide side_of_member(const ModelPlace& place);

/// Areas of beam sections by superelement and geometry number. Each is searched for in the results file only once.
using SectionAreas = std::map<std::pair<int, int>, float>;

/// Finds the load points of a model among the elements of the current scope.
/// @param turned_over  the members of the assembly stand above its plating: pressures on plates and panels turn, too
LoadPoints find_load_points(const Mesh& mesh, const CapacityModel& model, const ModelPlace& place, bool turned_over,
                            SectionAreas& areas);

} // namespace quav
