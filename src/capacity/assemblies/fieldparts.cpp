/*
 * Works out where the girder fields and plate fields of a stored assembly lie, and holds the
 * checks and refusals for input about them. Spacings are turned into steps along coordinates from
 * -1 to 1, which CMAGEO maps to positions; plate_fields divides the fields that girder_fields
 * returns. The refuse functions report an error and return the same code, so a caller can return
 * their result directly.
 */
#include "capacity/assemblies/fieldparts.h"

#include "capacity/assemblies/automatic.h"
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "model/assemblylists.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <string>

namespace quav {
namespace {

AssemblyFields fields;

/// The part of a field between two places along x and two along y, told in the field's coordinates.
Corners part_of(const Corners& field, float x1, float x2, float y1, float y2) {
    return {CMAGEO(field, x1, y1), CMAGEO(field, x2, y1), CMAGEO(field, x2, y2), CMAGEO(field, x1, y2)};
}

} // namespace

Corners corners_of(int assembly) {
    return corners_from(fields.corners.reals(assembly));
}

std::vector<Corners> girder_fields(int assembly) {
    const Corners all = corners_of(assembly);
    const std::vector<float> spacings = fields.girder_spacings.reals(assembly);
    // The sum of the spacings is the length, so the last field ends at 1 apart from rounding.
    // Spacings 3, 3 and 6 give ends at -0.5, 0 and 1.
    const float Lx = std::accumulate(spacings.begin(), spacings.end(), 0.0F);
    std::vector<Corners> parts;
    float start = -1;
    for (const float spacing : spacings) {
        const float end = start + 2 * spacing / Lx;
        parts.push_back(part_of(all, start, end, -1, 1));
        start = end;
    }
    return parts;
}

std::vector<PlatePlace> plate_fields(int assembly) {
    const std::vector<int> counts = fields.plate_counts(assembly);
    const std::vector<float> spacings = fields.stiffener_spacings.reals(assembly);
    const float Ly = fields.lengths.reals(assembly)[1];
    std::vector<PlatePlace> plates;
    int f = 0;
    for (const Corners& field : girder_fields(assembly)) {
        // A field without a stored count is taken as one plate. The count is read before f moves
        // on, since f is then the index from 0 and afterwards the number from 1.
        const int n = static_cast<std::size_t>(f) < counts.size() ? counts[static_cast<std::size_t>(f)] : 1;
        ++f;
        float start = -1;
        // The spacings of the fields follow each other in one list, and the number of plates made
        // so far is the index into it. With 2 plates in field 1, plate 2 of field 2 takes index 3.
        // The loop ends early when the list runs out.
        for (int k = 1; k <= n && plates.size() < spacings.size(); ++k) {
            const float end = start + 2 * spacings[plates.size()] / Ly;
            plates.push_back({f, k, part_of(field, -1, 1, start, end)});
            start = end;
        }
    }
    return plates;
}

int assembly_record(TextIn assembly, TextIn routine) {
    const int record = fields.name.find(assembly);
    if (record == -1) MSGSYS(routine);
    return record;
}

std::vector<float> stored_reals(TextIn count_key, TextIn key) {
    // A negative count is taken as 0. The vector must have its size before the fetch and is then
    // cut to the number fetched, so no unfilled zeros remain.
    std::vector<float> values(static_cast<std::size_t>(std::max(stored_integer(count_key), 0)));
    int fetched = 0;
    int status = 0;
    XSGRVC(key, values, static_cast<int>(values.size()), fetched, status);
    values.resize(static_cast<std::size_t>(fetched));
    return values;
}

bool is_length(float value) {
    // NaN fails the first comparison, and infinity the second test.
    return value > 0 && std::isfinite(value);
}

bool method_possible(TextIn method) {
    // Only AUTOMATIC depends on the mesh, so other methods pass even when it has no elements.
    if (method != "AUTOMATIC" || !current_mesh().elements().empty()) return true;
    NOVQN();
    return false;
}

int refuse(TextIn reason, TextIn name) {
    MSGPUT(reason);
    // A blank name is left out, so a reason without a field for it can be used as well.
    if (!name.blank()) MSGFTX(name);
    MSGUSE(2);
    return refused;
}

int refuse_member(TextIn kind, std::size_t number, TextIn reason) {
    tell(2, {"ERROR:", kind, std::to_string(number), reason});
    return refused;
}

int refuse_without(TextIn lacking, TextIn kind, std::size_t number, const Corners& place) {
    // The absence of shells is told first, as it explains why something is lacking. Only where
    // shells are present does the message name what is missing.
    switch (shells_in(place)) {
    case Shells::none:
        return refuse_member(kind, number, "lies on no shell. See DEFINE TOLERANCE COORDINATE.");
    case Shells::outside_scope:
        return refuse_member(kind, number, "lies on no shell of the current scope.");
    case Shells::present:
        break;
    }
    return refuse_member(kind, number, "has no " + lacking.str() + " in the finite-element model.");
}

} // namespace quav
