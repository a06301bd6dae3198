/*
 * Reads shell thicknesses from the results file and turns them into corner values, a mean, or a
 * factor from stress to force. A geometry number leads from an element to its GELTH record; if
 * shell_factor finds no thickness that way, it tries the layers of types 34 and 35 and adds up
 * what they contribute. Status is passed by reference through the readers, and only
 * thickness_found vouches for the value. The lookups by number need the right superelement to be
 * selected first. EPTHCK reads no file and interpolates between corner values it is given.
 */
#include "femodel/thickness.h"

#include "femodel/elementgeometry.h"
#include "femodel/meshelements.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/output/messages.h"

#include <array>

namespace quav {

namespace {

/// The thickness of a geometry, and thickness_found; else 0 and why there is none.
float read_thickness(int geometry, int& status) {
    // A failed read keeps the status that GRES73 set. Once there is a record, the status stays
    // record_destroyed unless the thickness is above 0, so a missing record and an unusable value
    // can be told apart.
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

/// For a thickness that something names and that is not there: a member must not seem to carry less.
float missing_thickness(int geometry) {
    // Numbers of 0 and below name no record, so nothing is reported for them.
    if (geometry > 0) missing_record("GELTH", geometry);
    return 0;
}

/// What a layer adds to a shell's factor; 0 when the file does not tell. What the layer names stands behind lists,
/// whose lengths it tells.
float layer_factor(int layer) {
    // An unreadable length is reported and then counts as 0.
    const auto list_length = [](const ResultRecord& record, int position) {
        const std::optional<int> length = record.count(position);
        if (!length) incomplete_record(record);
        return length.value_or(0);
    };
    const auto named_by = [](const ResultRecord& record, int position) {
        return integer_of(record, position).value_or(0);
    };
    if (const auto plate = record_of("GSLPLATE", layer)) {
        const int geometry = named_by(*plate, list_length(*plate, GSLPLATE::count) + GSLPLATE::thickness_behind_count);
        const std::optional<float> thickness = thickness_on_file(geometry);
        return thickness ? *thickness : missing_thickness(geometry);
    }
    const auto stiffener = record_of("GSLSTIFF", layer);
    if (!stiffener) {
        missing_record("GSLSTIFF", layer);
        tell(2, "QVCPNT: Error interpreting layer element.");
        return 0;
    }
    const int I = list_length(*stiffener, GSLSTIFF::count);
    const int K = list_length(*stiffener, I + GSLSTIFF::second_count_behind);
    const auto section = section_record("GBEAMG", named_by(*stiffener, I + GSLSTIFF::section_behind));
    const auto spacing = named_record("GSEPSPEC", named_by(*stiffener, I + K + GSLSTIFF::spacing_behind));
    if (!section || !spacing) return 0;
    const float area = value_of(*section, GBEAMG::area).value_or(0);
    const float width =
        value_of(*spacing, list_length(*spacing, GSEPSPEC::count) + GSEPSPEC::spacing_behind_count).value_or(0);
    // The stiffener is spread evenly over its spacing: an area of 0.002 at a spacing of 0.5 adds
    // 0.004. A width of 0 would divide by zero.
    return width > 0 ? area / width : 0;
}

} // namespace

// The vector is sized and zeroed before anything is read, so it has one entry for each corner
// after a failure too. Corners read before the failure keep their values.
void ENTHCK(int element, int type, std::vector<float>& thicknesses, int& status) {
    constexpr int each_node = -1;
    const std::vector<std::size_t> corners = corner_positions(type);
    thicknesses.assign(corners.size(), 0);
    ResultRecord references;
    GRES73("GELREF1", element, references, status);
    if (!has_record(status)) return;
    // This is the answer for the returns below that set no status of their own, where a number in
    // the record cannot be read.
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
        // The corners are positions among the element's nodes. With midside nodes they may be 0,
        // 2, 4 and 6, which picks the first, third, fifth and seventh reference.
        const std::optional<int> number =
            *geometry == each_node ? integer_of(references, GELREF1::node_numbers + static_cast<int>(corners[i]))
                                   : geometry;
        if (!number) return;
        if (*number == 0) {
            status = thickness_none;
            return;
        }
        // Neighbouring corners with the same geometry share one read. Starting from 0 is sound
        // because a number of 0 has already returned above.
        if (*number != read) {
            thickness = read_thickness(*number, status);
            if (status != thickness_found) return;
            // The successful read left thickness_found here. Without this reset, an unreadable
            // number at the next corner would return as a success.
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

std::optional<float> shell_thickness(const Mesh& mesh, int element) {
    std::array<int, 27> geometries{};
    int count = 0;
    int status = 0;
    // This call must come before VQFGF1, which is given no element and so relies on the one looked
    // up here.
    if (element_number(mesh, element, "GEONO") < 0) return std::nullopt;
    VQFGF1("GEONO", 0, static_cast<int>(geometries.size()), count, geometries, status);
    if (status != 0 || count == 0) return std::nullopt;
    float mean = 0;
    for (const int geometry : std::span(geometries).first(static_cast<std::size_t>(count))) {
        const std::optional<float> thickness = thickness_on_file(geometry);
        if (!thickness) return std::nullopt;
        // Dividing each term gives the mean directly: 0.01, 0.02, 0.03 and 0.04 give 0.025. A
        // single node without a thickness discards the whole mean.
        mean += *thickness / static_cast<float>(count);
    }
    return mean;
}

float shell_factor(const Mesh& mesh, int element) {
    if (const std::optional<float> thickness = shell_thickness(mesh, element)) return *thickness;
    const int geometry = element_number(mesh, element, "GEONO");
    const int type = mesh.element(element).type;
    // For these two types the element's geometry number may name a GSLAYER record instead of a
    // thickness.
    const auto layers = type == 34 || type == 35 ? record_of("GSLAYER", geometry) : std::nullopt;
    if (!layers) return missing_thickness(geometry);
    const int count = integer_of(*layers, GSLAYER::layer_count).value_or(0);
    float sum = 0;
    for (int i = 0; i < count; ++i) {
        const std::optional<int> layer = integer_of(*layers, GSLAYER::layers + i);
        const float factor = layer ? layer_factor(*layer) : 0;
        if (factor <= 0) return 0; // with less than all layers members would seem to carry less
        sum += factor;
    }
    return sum;
}

// A quadrilateral has its corners at (-1, -1), (1, -1), (1, 1) and (-1, 1), a triangle at (-1,
// -1), (1, -1) and (0, 1), in the order of the values. The span must hold three values, or at
// least four. For 1, 2, 6 at (0, -1/3) the terms are 0 - 0.75 + 3.75 = 3, the mean of the three.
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
