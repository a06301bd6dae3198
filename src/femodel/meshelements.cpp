#include "femodel/meshelements.h"

#include "femodel/resultsfile.h"
#include "femodel/tolerances.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/elementtypes.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/math/points.h"
#include "services/math/vectors.h"

#include <algorithm>
#include <cmath>

namespace quav {
namespace {

/// Whether a shell is inclined to a plane by less than 25 degrees, or stands on it at more than 60.
constexpr float nearly_parallel = 0.9F;
constexpr float upright = 0.5F;
float slant(const Mesh& mesh, int element, const Vector3& normal) {
    return std::abs(dot(element_normal(mesh, element), normal));
}

/// The place of an element by which it belongs to a plating: the middle, but of a web the side on the plating.
MeshPoint foothold(const Mesh& mesh, int element, const Vector3& normal, const MeshPoint& origin) {
    const std::span<const int> nodes = mesh.nodes_of(element);
    const auto distance = [&](int n) { return std::abs(dot(mesh.node(n).at - origin, normal)); };
    float farthest = HUGE_VALF;
    if (stressed_dimension(mesh.element(element).type) == 2 && slant(mesh, element, normal) < upright) {
        const auto [least, greatest] = std::ranges::minmax(nodes, {}, distance);
        farthest = distance(least) + (distance(greatest) - distance(least)) / 4;
    }
    MeshPoint sum{};
    float count = 0;
    for (const int n : nodes) {
        if (distance(n) > farthest) continue;
        sum = sum + mesh.node(n).at;
        ++count;
    }
    return 1 / count * sum;
}

} // namespace

int stressed_dimension(int type) {
    if (type == 10 || type == 15 || type == 23) return 1;
    if (type >= 56 && type <= 58) return 0; // contact surfaces
    int dimension = 0;
    int status = 0;
    ELTDIM(type, dimension, status);
    return dimension == 2 ? 2 : 0;
}

std::vector<MeshPoint> points_of(const Mesh& mesh, int element) {
    std::vector<MeshPoint> points;
    for (const int n : mesh.nodes_of(element)) points.push_back(mesh.node(n).at);
    return points;
}

bool are_mirrored(std::span<const float> x, std::span<const float> y, std::span<const float> z) {
    MeshPoint across{};
    float along_z = 0;
    VCROSS(x, y, across);
    VDOT(across, z, 3, along_z);
    return along_z < 0;
}

bool are_unit_axes(std::span<const float> x, std::span<const float> y, std::span<const float> z) {
    constexpr float tolerance = 0.01F;
    const std::array axes = {x, y, z};
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t k = 0; k <= i; ++k) {
            float product = 0;
            VDOT(axes[i], axes[k], 3, product);
            const float off = i == k ? std::sqrt(product) - 1 : product;
            if (!(std::abs(off) <= tolerance)) return false;
        }
    return true;
}

MeshPoint element_normal(const Mesh& mesh, int element) {
    MeshPoint normal{};
    int status = 0;
    ELENRM(mesh.element(element).type, points_of(mesh, element), normal, status);
    const std::span axes(mesh.superelement(mesh.element(element).superelement).to_global);
    if (are_mirrored(axes.first(3), axes.subspan(4, 3), axes.subspan(8, 3)))
        for (float& component : normal) component = -component;
    return normal;
}

std::optional<LocalPoint> local_coordinates(const Mesh& mesh, int element, const MeshPoint& point) {
    const ModelTolerances& tolerances = model_tolerances();
    const std::vector<MeshPoint> corners = ELECRN(mesh.element(element).type, points_of(mesh, element));
    std::array<LocalPoint, 1> place{};
    int status = -1;
    if (corners.size() == 4)
        ICO4ND(corners, std::span(&point, 1), tolerances.coordinate, tolerances.angle, tolerances.parameter, place,
               status);
    else if (corners.size() == 3)
        TRILOC(corners, std::span(&point, 1), tolerances.angle, tolerances.parameter, place, status);
    return status == 0 ? std::optional(place[0]) : std::nullopt;
}

std::optional<LocalPoint> local_coordinates(const std::array<MeshPoint, 4>& field, const MeshPoint& point) {
    const ModelTolerances& tolerances = model_tolerances();
    std::array<LocalPoint, 1> place{};
    int status = 0;
    ICO4ND(field, std::span(&point, 1), tolerances.coordinate, tolerances.angle, tolerances.parameter, place, status);
    return status == 0 ? std::optional(place[0]) : std::nullopt;
}

std::vector<float> crossings(const Mesh& mesh, int element, const MeshPoint& start, const MeshPoint& end,
                             const MeshPoint& direction, float longest) {
    const float parameter = model_tolerances().parameter;
    const float near =
        std::min(coordinate_tolerance(mesh, element), parameter * std::max(longest, VDIST(3, start, end)));
    return EDGISC(start, end, direction, mesh.element(element).type, points_of(mesh, element), near, parameter);
}

bool lies_behind_shell(const Mesh& mesh, int element, const MeshPoint& normal, const MeshPoint& origin) {
    const float in_plane = 0.01F * model_tolerances().coordinate;
    const auto height = [&](const MeshPoint& at) { return dot(at - origin, normal); };
    if (std::ranges::all_of(mesh.nodes_of(element),
                            [&](int n) { return std::abs(height(mesh.node(n).at)) <= in_plane; }))
        return false;
    const MeshPoint place = foothold(mesh, element, normal, origin);
    const float off = std::abs(height(place));
    if (!(off > in_plane)) return false;
    const MeshPoint foot = place - height(place) * normal;
    const float near = 0.501F * off; // half, for rounded numbers
    const std::vector<int> others = mesh.elements_near_line(foot - near * normal, foot + near * normal, in_plane);
    return std::ranges::any_of(others, [&](int other) {
        if (other == element || stressed_dimension(mesh.element(other).type) != 2) return false;
        const MeshPoint slope = element_normal(mesh, other);
        const float along = dot(slope, normal);
        if (std::abs(along) < nearly_parallel) return false;
        const float rise = dot(mesh.node(mesh.nodes_of(other).front()).at - foot, slope) / along;
        if (std::abs(rise) > near) return false;
        const std::optional<LocalPoint> local = local_coordinates(mesh, other, foot + rise * normal);
        return local && local->inside;
    });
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
    SELSUP(mesh.superelement(found.superelement).reference, status);
    if (status != 0) return -1;
    std::array<int, 1> numbers{};
    int count = 0;
    VQFGF1(option, found.internal, 1, count, numbers, status);
    if (status < 0) return -1;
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

std::optional<float> value_of(const ResultRecord& record, int position) {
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
