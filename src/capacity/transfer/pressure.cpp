/*
 * Finds the largest lateral pressure on a model and turns such a pressure into member moments. For
 * each pressure point, LATPRS selects the superelement, lists the load cases that make up the
 * resultcase, sums their nodal pressures in NodalPressures and interpolates to the point with
 * value_at. LATMOM corrects the moments of a member's sections with a pressure. The superelement
 * has to be selected before its records are read.
 */
#include "capacity/transfer/pressure.h"

#include "femodel/import/import.h"
#include "femodel/meshelements.h"
#include "femodel/resultsfile.h"
#include "femodel/thickness.h"
#include "resultfile/records/elementtypes.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/output/messages.h"

#include <cmath>
#include <string>

namespace quav {
namespace {

/// Load cases of the analysis that make up a resultcase.
struct LoadCase {
    int number;
    float factor;
};
/// @param status  below 0 when the record cannot be read; the analysis may as well have none
std::vector<LoadCase> load_cases(int resultcase, int& status) {
    std::vector<LoadCase> cases;
    ResultRecord record;
    GRES73("RBLODCMB", resultcase, record, status);
    if (!has_record(status)) return cases;
    const std::optional<int> n = integer_of(record, RBLODCMB::part_count);
    if (!n || *n < 0) status = record_destroyed;
    for (int j = 0; j < n.value_or(0) && status >= 0; ++j) {
        const int at = RBLODCMB::parts + RBLODCMB::values_each * j;
        const std::optional<int> number = integer_of(record, at);
        const std::optional<float> factor = value_of(record, at + 1);
        if (number && factor)
            cases.push_back({*number, *factor});
        else
            status = record_destroyed;
    }
    return cases;
}

/// Pressures in an element's nodes, real and imaginary.
struct NodalPressures {
    std::array<std::vector<float>, 2> values;
    int ignored = 0;      ///< loads of other kinds
    bool damaged = false; ///< a load cannot be read

    explicit NodalPressures(std::size_t nodes) { values.fill(std::vector<float>(nodes)); }

    // Adds one load case times its factor to what earlier calls left in the values. An element may
    // have several records, which are read for as long as the status says that more follow.
    void add(int load_case, int element, float factor) {
        ResultRecord record;
        int status = 0;
        GRES73("BEUSLO", {load_case, element}, record, status);
        while (has_record(status)) {
            const std::optional<int> kind = integer_of(record, BEUSLO::kind);
            const std::optional<int> complex = integer_of(record, BEUSLO::complex);
            damaged = damaged || !kind || !complex;
            if (kind == BEUSLO::normal_pressure)
                add_values(record, factor, complex == 1 ? 2 : 1);
            else
                ++ignored;
            if (status != record_more_follow) break;
            GREC73("BEUSLO", record, status);
        }
        damaged = damaged || status < 0;
    }

private:
    void add_values(const ResultRecord& record, float factor, std::size_t parts) {
        // The position runs on from the real to the imaginary values: with 4 nodes they take
        // places 0 to 3 and 4 to 7 from here.
        int position = BEUSLO::pressures;
        for (std::size_t p = 0; p < parts; ++p)
            for (float& value : values[p]) {
                const std::optional<float> pressure = value_of(record, position++);
                if (!pressure) {
                    // What was added before stays in the sums, so this flag must be checked before
                    // the values are used.
                    damaged = true;
                    return;
                }
                value += factor * *pressure;
            }
    }
};

/// The value at a place, from those in the nodes round the element: corners and middles of the sides in turn for 6 and
/// 8 nodes.
float value_at(const std::vector<float>& v, float xi, float eta) {
    if (v.size() == 3 || v.size() == 4) return EPTHCK(v, xi, eta);
    // Only the corners count here; the middles of the sides are left out.
    if (v.size() == 6) return EPTHCK(std::array{v[0], v[2], v[4]}, xi, eta);
    if (v.size() != 8) return 0;
    constexpr std::array<std::array<float, 2>, 8> places = {
        {{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}}};
    float sum = 0;
    for (std::size_t i = 0; i < 8; ++i) {
        const float x = xi * places[i][0];
        const float y = eta * places[i][1];
        // In the element's centre a corner weighs -1/4 and a middle 1/2, together 4 * -1/4 + 4 *
        // 1/2 = 1, so an even pressure comes out unchanged.
        const float weight = places[i][0] == 0   ? (1 - xi * xi) * (1 + y) / 2
                             : places[i][1] == 0 ? (1 + x) * (1 - eta * eta) / 2
                                                 : (1 + x) * (1 + y) * (x + y - 1) / 4;
        sum += weight * v[i];
    }
    return sum;
}

} // namespace

std::optional<ComplexValue> LATPRS(const Mesh& mesh, TextIn model, const std::array<PressurePoint, 5>& points,
                                   int resultcase, int& status) {
    status = pressure_known;
    std::optional<ComplexValue> largest;
    float magnitude = 0;
    int ignored = 0;
    int selected = -1;
    std::vector<LoadCase> cases;
    bool readable = true;
    for (const PressurePoint& point : points) {
        if (point.element == -1) continue;
        const Mesh::Element& element = mesh.element(point.element);
        // Successive points in the same superelement share the selection and the load cases.
        if (element.superelement != selected) {
            selected = element.superelement;
            int read = 0;
            const int superelement = mesh.superelement(selected).reference;
            SELSUP(superelement, read);
            const int number = resultcase_number(superelement, resultcase);
            const bool open = read == 0 && number > 0;
            cases = open ? load_cases(number, read) : std::vector<LoadCase>();
            readable = open && read >= 0;
        }
        // An empty list skips the point only if it was read properly; otherwise the point goes on
        // to the warning below.
        if (cases.empty() && readable) continue;

        NodalPressures nodes(mesh.nodes_of(point.element).size());
        // The sign of the point goes into the factor, so the nodal sums already have the direction
        // that the result reports.
        for (const LoadCase& load : cases) nodes.add(load.number, element.internal, point.sign * load.factor);
        ignored += nodes.ignored;
        // One unreadable element drops the whole result, even a pressure already found, since the
        // largest might be the unread one.
        if (nodes.damaged || !readable) {
            tell(2, {"WARNING: The pressures on element", std::to_string(element.external), "cannot be read."});
            status = pressure_unreadable;
            return std::nullopt;
        }
        int count = 0;
        int known = 0;
        std::vector<int> ring;
        ELBNSD(element.type, 1, count, ring, known);
        if (known != 0) continue;
        ComplexValue pressure{};
        for (std::size_t p = 0; p < 2; ++p) {
            std::vector<float> round;
            // The ring counts nodes from 1, hence the subtraction, and gives them in the order
            // round the element that value_at needs.
            for (int i = 0; i < count; ++i)
                round.push_back(nodes.values[p][static_cast<std::size_t>(ring[static_cast<std::size_t>(i)] - 1)]);
            pressure[p] = value_at(round, point.xi, point.eta);
        }
        // Compares magnitudes but keeps the sign: -3 wins over 2. Equal ones leave the first in
        // place, and a pressure of 0 is passed over, so the result can be empty with the status
        // pressure_known.
        if (std::hypot(pressure[0], pressure[1]) <= magnitude) continue;
        magnitude = std::hypot(pressure[0], pressure[1]);
        largest = pressure;
    }
    // Counted per pressure point, so a load on an element that holds two points counts twice.
    if (ignored > 0) {
        MSGPUT("WARNING: Capacity Model $$$$$$$$$$$$$$$$");
        MSGPUT("         Only normal pressure loads accepted.");
        MSGPUT("         $$$ other instances ignored.");
        MSGFTX(model);
        MSGFIN(ignored);
        MSGUSE(1);
    }
    return largest;
}

bool has_lateral_moments(const MomentCorrection& correction) {
    return correction.shape != MomentShape::unset && correction.shape != MomentShape::none;
}

// Returns the moments of the pressure alone and changes section_moments in place, so a second call
// with the same array would add them again.
ThreeMoments LATMOM(const CapacityModel& model, const ComplexValue& pressure, ThreeMoments& section_moments) {
    const MomentCorrection& correction = model.correction;
    // The factors of the user are those of a scaled combination only.
    const bool scaled = correction.combination == MomentCombination::scaled;
    const float of_section = scaled ? correction.fe_factor : 1;
    const float of_pressure = scaled ? correction.correction_factor : 1;
    const std::array<float, 3> k = [&]() -> std::array<float, 3> {
        switch (correction.shape) {
        case MomentShape::fixed_fixed:
            return {-1 / 12.0F, 1 / 24.0F, -1 / 12.0F};
        case MomentShape::pinned_pinned:
            return {0, 1 / 8.0F, 0};
        case MomentShape::user_specified:
            return {correction.end1, correction.middle, correction.end2};
        // The shapes unset and none would land here too, so has_lateral_moments has to be asked
        // beforehand.
        default: // the envelope of both
            return {-1 / 12.0F, 1 / 8.0F, -1 / 12.0F};
        }
    }();
    const float q = model.moment_of_pressure();
    ThreeMoments lateral{};
    for (std::size_t p = 0; p < 2; ++p)
        for (std::size_t i = 0; i < 3; ++i) {
            // With q times pressure at 24 and a factor of 1, fixed ends give -2, 1, -2, pinned
            // ones 0, 3, 0 and the envelope -2, 3, -2.
            lateral[p][i] = k[i] * q * of_pressure * pressure[p];
            section_moments[p][i] = lateral[p][i] + of_section * section_moments[p][i];
        }
    return lateral;
}

} // namespace quav
