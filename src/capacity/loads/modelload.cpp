/*
 * Moves a model's load between a record of table CML and a ModelLoad, and derives some of its
 * values from others. The record keeps the values of all edges in one flat list for each quantity,
 * with the number of points of each edge beside them; reading cuts these lists up and writing
 * joins them again. The load's kind decides which of the static, real and imaginary parts take
 * part, so it is read before them. The remaining functions work on a load in memory and leave the
 * table alone.
 */
#include "capacity/loads/modelload.h"

#include "model/tables/fields.h"

#include <algorithm>
#include <cmath>

// A record of table CML:
//
//   CPX      kind                         RED, REDR, REDI              the five stresses of each part
//   UPD      changes by hand              AUX.VAL, AUX.VALR, AUX.VALI  its auxiliary values
//   AUX.FLG  which of these there are     UNR.SIG, SIGR, SIGI          normal stresses at all points of the edges
//   UNR.INT  4, points of each edge       UNR.TAU, TAUR, TAUI          shear stresses there
//   UNR.PAR  their places

namespace quav {
namespace {

struct PartFields {
    NamedField reduced, auxiliary, normal, shear;
};

// The order of the three parts is that of ModelLoad::parts and of has_part: static, real,
// imaginary. One index serves all three, so they must be changed together.
struct {
    NamedField updates{"CML.UPD"};
    NamedField kind{"CML.CPX"};
    NamedField edges{"CML.UNR.INT"};
    NamedField parameters{"CML.UNR.PAR"};
    NamedField flags{"CML.AUX.FLG"};
    std::array<PartFields, 3> parts{{
        {NamedField("CML.RED"), NamedField("CML.AUX.VAL"), NamedField("CML.UNR.SIG"), NamedField("CML.UNR.TAU")},
        {NamedField("CML.REDR"), NamedField("CML.AUX.VALR"), NamedField("CML.UNR.SIGR"), NamedField("CML.UNR.TAUR")},
        {NamedField("CML.REDI"), NamedField("CML.AUX.VALI"), NamedField("CML.UNR.SIGI"), NamedField("CML.UNR.TAUI")},
    }};
} fields;

/// Cuts a list of all edges' values into edges; values that it lacks are 0.
EdgeValues cut(std::span<const float> list, const std::array<std::size_t, 4>& points) {
    // With 2 points on each edge and a list of 3 values, the first edge gets two values, the
    // second gets the third value and a 0, and the last two edges get zeros. An empty list gives
    // zeros throughout.
    EdgeValues values;
    for (std::size_t k = 0; k < values.size(); ++k) {
        const std::size_t held = std::min(points[k], list.size());
        values[k].assign(list.begin(), list.begin() + static_cast<std::ptrdiff_t>(held));
        values[k].resize(points[k]);
        // The next edge begins behind the values just taken. The view is never moved past its end,
        // because held is at most its size.
        list = list.subspan(held);
    }
    return values;
}

std::vector<float> joined(const EdgeValues& edges) {
    std::vector<float> list;
    for (const std::vector<float>& edge : edges) list.insert(list.end(), edge.begin(), edge.end());
    return list;
}

// Copies as many values as both have room for. What the list lacks keeps the value that the array
// had before, which is 0 in a new load.
template <typename List, typename Array>
void copy_into(const List& list, Array& array) {
    std::copy_n(list.begin(), std::min(list.size(), array.size()), array.begin());
}

} // namespace

ModelLoad ModelLoad::read(int record) {
    ModelLoad load;
    load.kind = fields.kind.integer(record);
    copy_into(fields.updates.integers(record), load.updates);
    copy_into(fields.flags.integers(record), load.flags);
    const std::vector<int> edges = fields.edges.integers(record);
    const std::vector<float> parameters = fields.parameters.reals(record);
    std::array<std::size_t, 4> points{};
    // The first number is the count of edges, so the points of edge k stand at k + 1. Negative
    // counts become 0, and none may exceed the number of places stored, which bounds the memory
    // that a damaged record can ask for.
    for (std::size_t k = 0; k < points.size() && k + 1 < edges.size(); ++k)
        points[k] = std::min(static_cast<std::size_t>(std::max(edges[k + 1], 0)), parameters.size());
    load.parameters = cut(parameters, points);
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        // A part that the kind lacks keeps zero values and empty edges, so its edges may be
        // shorter than the parameters.
        if (!has_part(load.kind, p)) continue;
        Part& part = load.parts[p];
        const std::vector<float> reduced = fields.parts[p].reduced.reals(record);
        const std::vector<float> auxiliary = fields.parts[p].auxiliary.reals(record);
        std::copy_n(reduced.begin(), std::min(reduced.size(), load_stresses), part.values.all.begin());
        std::copy_n(auxiliary.begin(), std::min(auxiliary.size(), auxiliary_values),
                    part.values.all.begin() + load_stresses);
        // Cut with the same counts as the places, so that normal[k][i] and shear[k][i] belong to
        // parameters[k][i].
        part.normal = cut(fields.parts[p].normal.reals(record), points);
        part.shear = cut(fields.parts[p].shear.reals(record), points);
    }
    return load;
}

void ModelLoad::write(int record) const {
    fields.kind.put(record, kind);
    fields.updates.put(record, updates);
    fields.flags.put(record, flags);
    // Laid out as read expects it: the number of edges, then the points of each. Two points on
    // every edge give 4, 2, 2, 2, 2.
    std::vector<int> edges = {static_cast<int>(parameters.size())};
    for (const std::vector<float>& edge : parameters) edges.push_back(static_cast<int>(edge.size()));
    fields.edges.put(record, edges);
    fields.parameters.put(record, joined(parameters));
    for (std::size_t p = 0; p < parts.size(); ++p) {
        // Nothing is put into the fields of a part that the kind lacks.
        if (!has_part(kind, p)) continue;
        const std::span<const float> values = parts[p].values.all;
        fields.parts[p].reduced.put(record, values.first(load_stresses));
        fields.parts[p].auxiliary.put(record, values.subspan(load_stresses));
        fields.parts[p].normal.put(record, joined(parts[p].normal));
        fields.parts[p].shear.put(record, joined(parts[p].shear));
    }
}

std::array<float, 2> stresses_at_ends(const LoadValues& v, std::size_t edge) {
    // Edges 2 and 3 run back against edges 0 and 1, so their ends are swapped. Edge 0 goes from
    // fy1 to fy2, edge 2 from fy2 to fy1.
    constexpr std::array<std::array<Stress, 2>, 4> ends = {{{fy1, fy2}, {fx1, fx2}, {fy2, fy1}, {fx2, fx1}}};
    return {v[ends[edge][0]], v[ends[edge][1]]};
}

void select_largest_moment(ModelLoad& load) {
    auto& [fixed, real, imaginary] = load.parts;
    // Compares the magnitudes of x and y taken together but copies the values with their signs.
    // Real and imaginary moments of 3 and 4 (magnitude 5) win over 4.5 and 0, and both come from
    // the same place. Of equal magnitudes the earlier place stays.
    const auto select = [](LoadValues& x, LoadValues& y) {
        Auxiliary largest = Mbend1;
        for (const Auxiliary moment : {Mbmid, Mbend2})
            if (std::hypot(x[moment], y[moment]) > std::hypot(x[largest], y[largest])) largest = moment;
        x[Mbend] = x[largest];
        y[Mbend] = y[largest];
    };
    // Zeros stand in for the imaginary values of the static part, so its magnitude is the absolute
    // value: of 3, -5 and 4 the -5 is taken.
    LoadValues none{};
    select(fixed.values, none);
    select(real.values, imaginary.values);
}

void spread_over_edges(ModelLoad& load) {
    // Replaces whatever points the edges had. Each part that the kind has must then get two
    // stresses on every edge to match.
    load.parameters.fill({0, 1});
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        if (!has_part(load.kind, p)) continue;
        ModelLoad::Part& part = load.parts[p];
        for (std::size_t k = 0; k < part.normal.size(); ++k) {
            const auto [first, last] = stresses_at_ends(part.values, k);
            part.normal[k] = {first, last};
            // The shear stress is the same at both ends, as a load has only one value of it.
            part.shear[k] = {part.values[fxy], part.values[fxy]};
        }
    }
}

} // namespace quav
