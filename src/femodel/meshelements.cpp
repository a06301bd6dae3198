/*
 * Tells how elements lie to planes, points and each other, and fetches numbers and records for
 * them from the results file. The plane questions build on one another: lies_in_plating measures
 * how far the nodes reach, then the slant, and last asks lies_behind_shell, which looks for the
 * nearest plating with nearest_shell. The limits come from the shared model_tolerances() at each
 * call, so changing these changes the answers. Functions that fetch report a failure as -1 or an
 * empty optional, except area_of_section, which gives 0.
 */
#include "femodel/meshelements.h"

#include "femodel/resultsfile.h"
#include "femodel/tolerances.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/elementtypes.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/math/vectors.h"

#include <algorithm>
#include <cmath>

namespace quav {
namespace {

/// So near a plane an element lies in it for certain.
float in_plane() {
    return 0.01F * model_tolerances().coordinate;
}

/// How far above a plane an element reaches, from its lowest node to its highest.
struct Reach {
    // Starts inside out, so that the first node sets both ends.
    float low = HUGE_VALF;
    float high = -HUGE_VALF;
    // The distance to either side: low -0.2 and high 0.05 give 0.2.
    float farthest() const { return std::max(-low, high); }
};
Reach reach_of(const Mesh& mesh, int element, const MeshPlane& plane) {
    Reach reach;
    for (const int n : mesh.nodes_of(element)) {
        const float height = plane.height(mesh.node(n).at);
        reach = {std::min(reach.low, height), std::max(reach.high, height)};
    }
    return reach;
}

/// How an element stands to a plane: a shell is inclined by less than 20 degrees, by less than 60, or by more.
enum class Slant { beam, level, leaning, upright };
Slant slant_of(const Mesh& mesh, int element, const MeshPlane& plane) {
    if (stressed_dimension(mesh.element(element).type) == 1) return Slant::beam;
    // The sign is dropped because the order of a shell's nodes may turn its normal either way. The
    // limits 0.94 and 0.5 are the cosines of 20 and 60 degrees.
    const float along = std::abs(dot(element_normal(mesh, element), plane.normal));
    return along > 0.94F ? Slant::level : along > 0.5F ? Slant::leaning : Slant::upright;
}

/// Whether a beam lies on a shell: along the free edge of a web, or in a plating.
bool lies_on_shell(const Mesh& mesh, int beam) {
    const std::span<const int> nodes = mesh.nodes_of(beam);
    const MeshPoint& first = mesh.node(nodes.front()).at;
    const MeshPoint along = mesh.node(nodes.back()).at - first;
    const MeshPoint middle = first + 0.5F * along;
    // Two per cent of the beam's length, 0.02 for a beam of 1 m. Only the middle is tested, not
    // the ends.
    const float near = 0.02F * length(along);
    return std::ranges::any_of(mesh.elements_near_box({middle, middle}, near), [&](int e) {
        // The search also returns the beam itself, whose box holds its own middle; this drops it.
        if (stressed_dimension(mesh.element(e).type) != 2) return false;
        const float off = dot(middle - mesh.node(mesh.nodes_of(e).front()).at, element_normal(mesh, e));
        const std::optional<LocalPoint> local = local_coordinates(mesh, e, middle);
        return std::abs(off) <= near && local && local->inside;
    });
}

/// A shell above or below a place, and how far above it.
struct ShellThere {
    int element;
    float rise;
};
/// The nearest shell above or below a plane's origin that is nearly parallel to the plane: its plating there. Of two as
/// near it is the upper one.
std::optional<ShellThere> nearest_shell(const Mesh& mesh, const MeshPlane& plane) {
    // The search goes one coordinate tolerance to each side of the origin.
    const MeshPoint reach = model_tolerances().coordinate * plane.normal;
    // The small shift settles ties. With a tolerance of 0.25 it is 0.00025, so rises of 0.1 and
    // -0.1 count as 0.09975 and 0.10025 and the upper wins.
    const auto distance = [](float rise) { return std::abs(rise - 0.1F * in_plane()); };
    std::optional<ShellThere> nearest;
    for (const int e : mesh.elements_near_line(plane.origin - reach, plane.origin + reach, in_plane())) {
        const std::optional<float> rise = rise_of_plane(mesh, e, plane);
        // Shells that are not level have no rise. Comparing distances first spares the local
        // coordinates for shells that could not win.
        if (!rise || (nearest && distance(*rise) >= distance(nearest->rise))) continue;
        const auto local = local_coordinates(mesh, e, plane.origin + *rise * plane.normal);
        // Only a shell that really covers the place may become the nearest; the search by boxes
        // also returns neighbours, which would otherwise hide the right one.
        if (local && local->inside) nearest = {e, *rise};
    }
    return nearest;
}

} // namespace

int stressed_dimension(int type) {
    if (type == 10 || type == 15 || type == 23) return 1;
    if (type >= 56 && type <= 58) return 0; // contact surfaces
    int dimension = 0;
    int status = 0;
    // The status is not looked at: dimension starts at 0, and whatever is not 2 counts as without
    // stresses.
    ELTDIM(type, dimension, status);
    return dimension == 2 ? 2 : 0;
}

std::vector<MeshPoint> points_of(const Mesh& mesh, int element) {
    std::vector<MeshPoint> points;
    points.reserve(mesh.nodes_of(element).size());
    for (const int n : mesh.nodes_of(element)) points.push_back(mesh.node(n).at);
    return points;
}

MeshPoint centre_of(const Mesh& mesh, int element) {
    const std::span<const int> nodes = mesh.nodes_of(element);
    MeshPoint sum{};
    for (const int n : nodes) sum = sum + mesh.node(n).at;
    // The mean of the nodes, not the centre of area; the element needs at least one node.
    return 1 / static_cast<float>(nodes.size()) * sum;
}

bool are_mirrored(std::span<const float> x, std::span<const float> y, std::span<const float> z) {
    MeshPoint across{};
    float along_z = 0;
    VCROSS(x, y, across);
    VDOT(across, z, 3, along_z);
    // Negative for left-handed axes: x and y as usual with z = (0, 0, -1) give -1.
    return along_z < 0;
}

bool are_unit_axes(std::span<const float> x, std::span<const float> y, std::span<const float> z) {
    constexpr float tolerance = 0.01F;
    const std::array axes = {x, y, z};
    // With k up to i, each pair of axes is tested once and each axis against itself for its
    // length.
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t k = 0; k <= i; ++k) {
            float product = 0;
            VDOT(axes[i], axes[k], 3, product);
            const float off = i == k ? std::sqrt(product) - 1 : product;
            // Written as a negation so that NaN fails as well.
            if (!(std::abs(off) <= tolerance)) return false;
        }
    return true;
}

MeshPoint element_normal(const Mesh& mesh, int element) {
    MeshPoint normal{};
    int status = 0;
    ELENRM(mesh.element(element).type, points_of(mesh, element), normal, status);
    const std::span axes(mesh.superelement(mesh.element(element).superelement).to_global);
    // Mirroring reverses the sense in which the nodes run round the element, and with it the
    // normal computed from their global places.
    if (are_mirrored(axes.first(3), axes.subspan(4, 3), axes.subspan(8, 3)))
        for (float& component : normal) component = -component;
    return normal;
}

std::optional<LocalPoint> local_coordinates(const Mesh& mesh, int element, const MeshPoint& point) {
    constexpr float farthest = 2;
    const ModelTolerances& tolerances = model_tolerances();
    const std::vector<MeshPoint> corners = ELECRN(mesh.element(element).type, points_of(mesh, element));
    std::array<LocalPoint, 1> place{};
    // Stays -1 when the element has neither 3 nor 4 corners, and the result is then empty.
    int status = -1;
    if (corners.size() == 4)
        ICO4ND(corners, std::span(&point, 1), tolerances.coordinate, tolerances.angle, tolerances.parameter, place,
               status);
    else if (corners.size() == 3)
        TRILOC(corners, std::span(&point, 1), tolerances.angle, tolerances.parameter, place, status);
    // Places far outside the element are refused; those a little outside are returned, and callers
    // check inside.
    const bool near = std::abs(place[0].xi) <= farthest && std::abs(place[0].eta) <= farthest;
    return status == 0 && near ? std::optional(place[0]) : std::nullopt;
}

std::optional<LocalPoint> local_coordinates(const std::array<MeshPoint, 4>& field, const MeshPoint& point) {
    const ModelTolerances& tolerances = model_tolerances();
    std::array<LocalPoint, 1> place{};
    int status = 0;
    // Unlike for an element, coordinates far outside the field are returned too.
    ICO4ND(field, std::span(&point, 1), tolerances.coordinate, tolerances.angle, tolerances.parameter, place, status);
    return status == 0 ? std::optional(place[0]) : std::nullopt;
}

std::vector<float> crossings(const Mesh& mesh, int element, const MeshPoint& start, const MeshPoint& end,
                             const MeshPoint& direction, float longest) {
    const float parameter = model_tolerances().parameter;
    // The smaller of two limits: the element's own tolerance, and a share of the line's length or
    // of longest, whichever is greater.
    const float near =
        std::min(coordinate_tolerance(mesh, element), parameter * std::max(longest, VDIST(3, start, end)));
    return EDGISC(start, end, direction, mesh.element(element).type, points_of(mesh, element), near, parameter);
}

std::optional<float> rise_of_plane(const Mesh& mesh, int shell, const MeshPlane& plane) {
    // Being level also keeps the divisor below well away from zero.
    if (stressed_dimension(mesh.element(shell).type) != 2 || slant_of(mesh, shell, plane) != Slant::level)
        return std::nullopt;
    const MeshPoint own = element_normal(mesh, shell);
    // Measured along the plane's normal at its origin. A shell at z = 0.2 seen from 0.05 gives
    // 0.15 whichever way its normal points, as the sign cancels. The shell is taken as flat
    // through its first node.
    return dot(mesh.node(mesh.nodes_of(shell).front()).at - plane.origin, own) / dot(plane.normal, own);
}

float rise_of_plating(const Mesh& mesh, const MeshPlane& plane) {
    const std::optional<ShellThere> plating = nearest_shell(mesh, plane);
    // nearest_shell searches as far as the general tolerance; here the shell's own tolerance
    // decides as well. A result of 0 means no plating near enough, or one exactly in the plane.
    return plating && std::abs(plating->rise) <= coordinate_tolerance(mesh, plating->element) ? plating->rise : 0;
}

bool lies_behind_shell(const Mesh& mesh, int element, const MeshPlane& plane, const std::optional<MeshPoint>& at) {
    Reach reach = reach_of(mesh, element, plane);
    // What lies in the plane itself cannot be behind anything.
    if (reach.farthest() <= in_plane()) return false;
    const Slant slant = slant_of(mesh, element, plane);
    if (slant == Slant::beam && !lies_on_shell(mesh, element)) return false;
    const MeshPoint place = at.value_or(centre_of(mesh, element));
    // Drops the place onto the plane along the normal, so that rises found there compare with
    // heights above the plane.
    const MeshPlane there = {plane.normal, place - plane.height(place) * plane.normal};
    const std::optional<ShellThere> plating = nearest_shell(mesh, there);
    // For a leaning element it is enough that there is plating at all, since its nodes may reach
    // to both sides of it.
    if (!plating || slant == Slant::leaning) return plating.has_value();
    // For a level shell the height at this very place replaces the reach of its nodes. If the
    // nearest plating is the element itself, both rises agree and the answer is false.
    if (const std::optional<float> rise = rise_of_plane(mesh, element, there)) reach = {*rise, *rise};
    // Nodes may be a little off their places.
    const float off_place = 0.02F * std::min(shortest_side(mesh, element), shortest_side(mesh, plating->element));
    // Behind means that the plating lies clear of the element's reach. A web from -0.2 to 0 under
    // plating at 0, seen from 0.05, reaches from -0.25 to -0.05; the plating's rise of -0.05
    // touches it, so it is not behind.
    return plating->rise < reach.low - off_place || plating->rise > reach.high + off_place;
}

bool lies_in_plating(const Mesh& mesh, int element, const MeshPlane& plane) {
    const float farthest = reach_of(mesh, element, plane).farthest();
    if (farthest <= in_plane()) return true;
    // The cheap tests stand first, as lies_behind_shell searches the mesh.
    return farthest <= coordinate_tolerance(mesh, element) && slant_of(mesh, element, plane) != Slant::upright &&
           !lies_behind_shell(mesh, element, plane);
}

MeshPoint global_direction(const Mesh::Superelement& superelement, const MeshPoint& direction) {
    MeshPoint turned{};
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t k = 0; k < 3; ++k) turned[i] += superelement.to_global[4 * k + i] * direction[k];
    return turned;
}

int element_number(const Mesh& mesh, int element, TextIn option) {
    const Mesh::Element& found = mesh.element(element);
    int status = 0;
    // Internal numbers repeat between superelements, so the right one must be selected before
    // VQFGF1 is asked.
    SELSUP(mesh.superelement(found.superelement).reference, status);
    if (status != 0) return -1;
    std::array<int, 1> numbers{};
    int count = 0;
    VQFGF1(option, found.internal, 1, count, numbers, status);
    if (status < 0) return -1;
    // 0 means that the query worked but found no number, unlike -1 for a failure.
    return count == 0 ? 0 : numbers[0];
}

std::optional<ResultRecord> record_of(TextIn group, int number) {
    if (number < 1) return std::nullopt;
    ResultRecord record;
    int status = 0;
    GRES73(group, number, record, status);
    return has_record(status) ? std::optional(record) : std::nullopt;
}

std::optional<ResultRecord> named_record(TextIn group, int number) {
    // The count tells an absent record from a failed read: missing_record is called only when no
    // read failed in between.
    const int before = failed_reads();
    std::optional<ResultRecord> record = record_of(group, number);
    if (!record && number > 0 && failed_reads() == before) missing_record(group, number);
    return record;
}

std::optional<ResultRecord> section_record(TextIn group, int geometry) {
    ResultRecord record;
    int status = 0;
    SRCREC(group, std::array{SectionKind::geometry}, std::array{geometry}, record, status);
    return status == 0 ? std::optional(record) : std::nullopt;
}

float area_of_section(int geometry) {
    const std::optional<ResultRecord> section = section_record("GBEAMG", geometry);
    // 0 stands both for a missing section and for an area without a usable value; value_of reports
    // the latter.
    return section ? value_of(*section, GBEAMG::area).value_or(0) : 0;
}

std::optional<float> value_of(const ResultRecord& record, int position) {
    // An absent value becomes NaN, so that one test covers absent and non-finite values alike.
    const auto value = static_cast<float>(record.real(position).value_or(NAN));
    if (std::isfinite(value)) return value;
    incomplete_record(record);
    return std::nullopt;
}

std::optional<int> integer_of(const ResultRecord& record, int position) {
    const std::optional<int> value = record.integer(position);
    if (!value) incomplete_record(record);
    return value;
}

} // namespace quav
