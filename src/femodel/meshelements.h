#pragma once
#include "femodel/elementgeometry.h"
#include "femodel/mesh.h"
#include "resultfile/records/record.h"
#include "services/math/points.h"
#include "services/text/text.h"

#include <array>
#include <optional>
#include <vector>

// What loads and sections ask of one element of the mesh: where a place lies in it, and what the results file tells of
// its section and material.

namespace quav {

/// 1 for beams and trusses, 2 for shells and membranes; 0 for all that carries no stress: springs, dampers, masses,
/// contact elements, solids.
int stressed_dimension(int type);

std::vector<MeshPoint> points_of(const Mesh& mesh, int element);
/// The mean of an element's nodes.
MeshPoint centre_of(const Mesh& mesh, int element);
/// Whether three axes are a mirror image of usual ones. Those of a superelement are when it stands once more on the
/// ship's other side: moments and pressures then turn and point the other way.
bool are_mirrored(std::span<const float> x, std::span<const float> y, std::span<const float> z);
/// Whether three axes have length 1 and stand at right angles, mirrored or not. Others are damage.
bool are_unit_axes(std::span<const float> x, std::span<const float> y, std::span<const float> z);
/// The side from which the element's nodes run counterclockwise in its superelement.
MeshPoint element_normal(const Mesh& mesh, int element);
/// Where a point lies in a surface element, and whether inside; none in one without area, and far outside, where what
/// the element has at its places tells nothing. In a shell folded into itself that may be on its own side.
std::optional<LocalPoint> local_coordinates(const Mesh& mesh, int element, const MeshPoint& point);
/// Where a point lies in a field with four corners.
std::optional<LocalPoint> local_coordinates(const std::array<MeshPoint, 4>& field, const MeshPoint& point);
/// Where the line from `start` to `end` meets an element (EDGISC with the model's tolerances).
/// @param longest  longest side of the field to which the line belongs, when that is not the line itself: its nodes are
///                 as far off on the short sides
std::vector<float> crossings(const Mesh& mesh, int element, const MeshPoint& start, const MeshPoint& end,
                             const MeshPoint& direction, float longest = 0);
/// The plane of a plate field or of a section.
struct MeshPlane {
    MeshPoint normal{}; ///< of length 1
    MeshPoint origin{}; ///< a point of it

    float height(const MeshPoint& p) const { return dot(p - origin, normal); }
};
/// How far above a plane's origin the own plane of a shell lies that is nearly parallel to it; none for another shell.
std::optional<float> rise_of_plane(const Mesh& mesh, int shell, const MeshPlane& plane);
/// How far above a plane's origin the plating lies: the nearest shell there that is nearly parallel to the plane. 0
/// when it is farther off than the coordinate tolerance.
float rise_of_plating(const Mesh& mesh, const MeshPlane& plane);
/// Whether an element near a plane does not reach the plating there, which is the nearest shell: in a model as large as
/// a ship a web's flange and a second plating lie within the coordinate tolerance, too. Where there is plating, slopes
/// are none of it. Beams with nodes of their own, on no shell at all, are its members wherever they lie. Any shell can
/// be the plating, be it in the current scope or not. Elements in the plane need no search.
/// @param at  where the element counts, in place of its middle
bool lies_behind_shell(const Mesh& mesh, int element, const MeshPlane& plane,
                       const std::optional<MeshPoint>& at = std::nullopt);
/// Whether an element is part of the plating in a plane, or a beam there: it has all nodes within the coordinate
/// tolerance, and neither stands upright nor lies behind another shell.
bool lies_in_plating(const Mesh& mesh, int element, const MeshPlane& plane);
/// A direction in a superelement's axes as one in global axes.
MeshPoint global_direction(const Mesh::Superelement& superelement, const MeshPoint& direction);

// What these cannot read counts as a failed read (failed_reads) and is answered like what is not there. Who keeps the
// answer compares that count.

/// A number that an element has itself or at its first node (VQFGF1: "MATNO", "GEONO", "ECCNO", "TRANSNO"); 0 for none,
/// -1 when the file has no such data of the element. Selects the element's superelement for reading.
int element_number(const Mesh& mesh, int element, TextIn option);
/// The record of a data group with a number; none when there is none.
std::optional<ResultRecord> record_of(TextIn group, int number);
/// The same for a number above 0 that another record names: that there is none is a failed read, too.
std::optional<ResultRecord> named_record(TextIn group, int number);
/// The same in a group of sections, which are found by their geometry number in value 2.
std::optional<ResultRecord> section_record(TextIn group, int geometry);
/// The area of a geometry number's beam section; 0 when the file does not tell it.
float area_of_section(int geometry);
/// A value that a record must have; none when it ends before it or has no number there.
std::optional<float> value_of(const ResultRecord& record, int position);
std::optional<int> integer_of(const ResultRecord& record, int position);

} // namespace quav
