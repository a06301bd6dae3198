#include "femodel/thickness.h"

#include "femodel/meshelements.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/elementtypes.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/output/messages.h"

#include <algorithm>
#include <array>

namespace quav {

namespace {

/// The positions of a surface element's corners among its nodes.
std::vector<int> corner_positions(int type) {
    int count = 0;
    int status = 0;
    std::vector<int> ring;
    ELBNSD(type, 1, count, ring, status);
    std::vector<int> corners;
    if (status != 0) return corners;
    for (int i = 0; i < count; i += count < 6 ? 1 : 2) corners.push_back(ring[static_cast<std::size_t>(i)]);
    return corners;
}

/// The thickness of a geometry, and thickness_found; else 0 and why there is none.
float read_thickness(int geometry, int& status) {
    ResultRecord record;
    GRES73("GELTH", geometry, record, status);
    if (!has_record(status)) return 0;
    const float thickness = value_of(record, GELTH::thickness).value_or(0);
    status = record_destroyed;
    if (thickness <= 0) return 0;
    status = thickness_found;
    return thickness;
}

void tell_illegal(int element, int geometry) {
    MSGPUT("ERROR IN S/R ENTHCK, ILLEGAL VALUE DETECTED");
    MSGPUT("ON MIRTO INTERFACE FILE FOR 'GELREF1'-CARD.");
    MSGPUT("CARD REFERENCE: ELNO  = $$$$$$");
    MSGPUT("ILLEGAL VALUE : GEONO = $$$$$$");
    MSGPUT("GEONO MUST BE -1, 0 OR POSITIVE.");
    MSGFIN(element);
    MSGFIN(geometry);
    MSGUSE(2);
}

} // namespace

void ENTHCK(int element, int type, std::vector<float>& thicknesses, int& status) {
    constexpr int each_node = -1;
    const std::vector<int> corners = corner_positions(type);
    thicknesses.assign(corners.size(), 0);
    ResultRecord references;
    GRES73("GELREF1", element, references, status);
    if (!has_record(status)) return;
    status = record_destroyed;
    const std::optional<int> geometry = integer_of(references, GELREF1::geometry);
    if (!geometry) return;
    if (*geometry < each_node) {
        tell_illegal(element, *geometry);
        status = thickness_illegal;
        return;
    }

    int read = 0;
    float thickness = 0;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const std::optional<int> number =
            *geometry == each_node ? integer_of(references, GELREF1::node_numbers + corners[i] - 1) : geometry;
        if (!number) return;
        if (*number == 0) {
            status = thickness_none;
            return;
        }
        if (*number != read) {
            thickness = read_thickness(*number, status);
            if (status != thickness_found) return;
            status = record_destroyed;
        }
        read = *number;
        thicknesses[i] = thickness;
    }
    status = thickness_found;
}

std::optional<float> thickness_on_file(int geometry) {
    if (geometry < 1) return std::nullopt;
    int status = 0;
    const float thickness = read_thickness(geometry, status);
    return status == thickness_found ? std::optional(thickness) : std::nullopt;
}

std::optional<ShellThickness> shell_thickness(const Mesh& mesh, int element) {
    std::array<int, 27> geometries{};
    int count = 0;
    int status = 0;
    if (element_number(mesh, element, "GEONO") < 0) return std::nullopt;
    VQFGF1("GEONO", 0, static_cast<int>(geometries.size()), count, geometries, status);
    if (status != 0 || count == 0) return std::nullopt;
    ShellThickness shell{0, 1E30F};
    for (const int geometry : std::span(geometries).first(static_cast<std::size_t>(count))) {
        const std::optional<float> thickness = thickness_on_file(geometry);
        if (!thickness) return std::nullopt;
        shell.mean += *thickness / static_cast<float>(count);
        shell.least = std::min(shell.least, *thickness);
    }
    return shell;
}

float EPTHCK(std::span<const float> corners, float xi, float eta) {
    const float t1 = corners[0];
    const float t2 = corners[1];
    const float t3 = corners[2];
    if (corners.size() == 3) return (t2 - t1) / 2 * xi + (2 * t3 - t1 - t2) / 4 * eta + (t1 + t2 + 2 * t3) / 4;
    const float t4 = corners[3];
    return (t1 - t2 + t3 - t4) / 4 * xi * eta + (-t1 + t2 + t3 - t4) / 4 * xi + (-t1 - t2 + t3 + t4) / 4 * eta +
           (t1 + t2 + t3 + t4) / 4;
}

} // namespace quav
