/*
 * Converts loads between records of table CML and ModelLoad, and works out what a check needs from
 * them: values at a phase angle, stresses along the edges, and moments or pressures without a
 * place of their own. The load's kind decides which of the static, real and imaginary parts are
 * read, written or combined, so it must be known before the parts are touched. Reading and writing
 * mirror each other and must be changed together. PhasedLoad is the compact form, made once from a
 * load and then evaluated at many angles.
 */
#include "model/modelload.h"

#include "database/fields.h"
#include "database/names.h"
#include "database/records.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/fatal.h"

#include <cmath>
#include <limits>

// A record of table CML:
//
//   CPX      kind                         RED, REDR, REDI              the stresses of each part
//   UPD      see below                    AUX.VAL, AUX.VALR, AUX.VALI  its auxiliary values
//   AUX.FLG  which of these there are     UNR.SIG, SIGR, SIGI          normal stresses at all points of the edges
//   UNR.INT  4, points of each edge       UNR.TAU, TAUR, TAUI          shear stresses there
//   UNR.PAR  their places
//
// UPD of a typed load is the number of changes by hand and 1, of all others minus their origin and the number of
// changes. The first number of UNR.INT is 4 for four edges. In a member's sum it is `nothing_apart` and the number of
// pressures and moments that it keeps apart, which stand behind the normal stresses.

namespace quav {
namespace {

// One more than the 4 of an ordinary load, so the number tells both that it is a member's sum and
// how many are kept apart: 7 means two. A plain 5 is a sum with an empty list, which differs from
// having no list.
constexpr int nothing_apart = 5;

struct PartFields {
    NamedField stresses, auxiliary, normal, shear;
};

struct {
    NamedField updates{"CML.UPD"};
    NamedField kind{"CML.CPX"};
    NamedField edges{"CML.UNR.INT"};
    NamedField parameters{"CML.UNR.PAR"};
    NamedField flags{"CML.AUX.FLG"};
    // Same order as ModelLoad::parts, so that one index serves both.
    std::array<PartFields, 3> parts{{
        {NamedField("CML.RED"), NamedField("CML.AUX.VAL"), NamedField("CML.UNR.SIG"), NamedField("CML.UNR.TAU")},
        {NamedField("CML.REDR"), NamedField("CML.AUX.VALR"), NamedField("CML.UNR.SIGR"), NamedField("CML.UNR.TAUR")},
        {NamedField("CML.REDI"), NamedField("CML.AUX.VALI"), NamedField("CML.UNR.SIGI"), NamedField("CML.UNR.TAUI")},
    }};
} fields;

/// Cuts a list of all edges' values into edges; values that it lacks are 0.
EdgeValues cut(std::span<const float> list, const std::array<std::size_t, 4>& points) {
    // Each edge takes its values from the front and leaves the rest to the next. With two points
    // per edge and five values, the first two edges are full, the third gets the fifth value and a
    // 0, and the fourth two zeros.
    EdgeValues values;
    for (std::size_t k = 0; k < values.size(); ++k) {
        const std::size_t held = std::min(points[k], list.size());
        values[k].assign(list.begin(), list.begin() + static_cast<std::ptrdiff_t>(held));
        values[k].resize(points[k]);
        list = list.subspan(held);
    }
    return values;
}

// Undoes `cut`, but the lengths of the edges are lost, so they have to be stored beside the list.
std::vector<float> joined(const EdgeValues& edges) {
    std::vector<float> list;
    for (const std::vector<float>& edge : edges) list.insert(list.end(), edge.begin(), edge.end());
    return list;
}

/// The place of a member's largest moment, whose imaginary part is y.
LoadComponent largest_moment(const LoadValues& x, const LoadValues& y) {
    // Compares amplitudes: a real 3 with an imaginary 4 counts as 5. Only a greater one replaces
    // the choice, so equal moments, or none at all, leave the earliest place.
    LoadComponent largest = Mbend1;
    for (const LoadComponent moment : member_moments)
        if (std::hypot(x[moment], y[moment]) > std::hypot(x[largest], y[largest])) largest = moment;
    return largest;
}

/// Whether the Mbend of a static or complex part is one of the moments beside it, or none at all.
bool has_place(const LoadValues& x, const LoadValues& y) {
    // Exact comparison is meant, as `select_largest_moment` copies the value unchanged. Real and
    // imaginary part must both agree with the same moment.
    return (x[Mbend] == 0 && y[Mbend] == 0) || std::ranges::any_of(member_moments, [&](LoadComponent moment) {
               return x[moment] == x[Mbend] && y[moment] == y[Mbend];
           });
}

/// Reads what stands behind the stresses of the edges. None: the record is damaged, and holds more or less of it.
std::optional<std::vector<Unplaced>> read_kept_apart(int record, int kind, const std::array<int, 5>& edges) {
    constexpr std::size_t length = 5;
    // The caller has checked that the number is at least `nothing_apart`; a smaller one would turn
    // into a huge unsigned count.
    const auto count = static_cast<std::size_t>(edges[0] - nothing_apart);
    std::size_t points = 0;
    for (std::size_t k = 1; k < edges.size(); ++k) points += static_cast<std::size_t>(std::max(edges[k], 0));
    std::vector<Unplaced> apart;
    for (std::size_t p = 0; p < fields.parts.size(); ++p) {
        if (!has_part(kind, p)) continue;
        const std::vector<float> list = fields.parts[p].normal.reals(record);
        // Eight points and two kept apart need 8 + 2 * 5 = 18 numbers. The check comes before the
        // resizing and the pointer arithmetic, which rely on it.
        if (list.size() != points + count * length) return std::nullopt;
        apart.resize(count);
        const float* next = list.data() + list.size() - count * length;
        for (Unplaced& one : apart) {
            // The order in which `write` appends them: pressure, moment, then the three moments.
            // Parts that the kind lacks stay 0.
            one.parts[p] = {next[0], next[1], {next[2], next[3], next[4]}};
            next += length;
        }
    }
    return apart;
}

} // namespace

// For "USP" this gives fx1 alone. The correction moments are left out for all types, since no user
// can type them.
std::vector<LoadComponent> typed_components(TextIn type) {
    std::vector<LoadComponent> own;
    for (const LoadComponentRow& row : load_components)
        if (row.typed && row.belongs_to(type)) own.push_back(row.component);
    // Also reached with a blank type, which no row belongs to; the caller then gets an empty list
    // besides the message.
    if (own.empty()) MSGSYS("CMLNMS");
    return own;
}

// Cosine and sine are worked out once here, so that applying the phase to many values costs only
// multiplications.
AtPhase::AtPhase(int kind, float angle) : kind_(kind) {
    constexpr float pi = 3.14159265F;
    const float theta = (pi + pi) * angle / 360;
    cosine_ = std::cos(theta);
    sine_ = std::sin(theta);
}

// With a static 10, a real 3 and an imaginary 4, an angle of 90 degrees gives 10 + 0 - 4 = 6. A
// static load is the same at every angle.
float AtPhase::operator()(float fixed, float real, float imaginary) const {
    if (kind_ == 1) return real * cosine_ - imaginary * sine_;
    if (kind_ == 2) return (real * cosine_ + fixed) - imaginary * sine_;
    return fixed;
}

// `typed` looks at `unplaced`, which must therefore be declared before it in the class: members
// are initialised in the order of their declaration.
PhasedLoad::PhasedLoad(const ModelLoad& load)
    : kind(load.kind), given(load.given), parts{load.parts[0].values, load.parts[1].values, load.parts[2].values},
      unplaced(load.unplaced()), typed(load.is_typed() || std::ranges::any_of(unplaced, &Unplaced::is_moment)) {
    // Only static and complex values together need these; otherwise they stay 0. The choice is
    // made on a copy because it overwrites Mbend.
    if (kind != 2) return;
    ModelLoad placed = load;
    select_largest_moment(placed);
    for (std::size_t p = 0; p < parts.size(); ++p) largest_moments[p] = placed.parts[p].values[Mbend];
}

LoadValues PhasedLoad::at(const AtPhase& at_phase) const {
    const auto& [fixed, real, imaginary] = parts;
    LoadValues out{};
    for (std::size_t c = 0; c < out.size(); ++c)
        if (given[c]) out[c] = at_phase(fixed[c], real[c], imaginary[c]);
    return out;
}

// A load with anything unplaced counts as bent whatever its size. Otherwise a moment must exceed a
// thousandth of q times the pressure: with q = 2 and a pressure of 1000, more than 2. Without
// pressure, any moment other than 0 is enough.
bool is_bent(const PhasedLoad& load, float q) {
    constexpr float rounding = 1E-3F;
    const auto largest = [&](LoadComponent c) {
        float value = 0;
        for (const LoadValues& part : load.parts) value = std::max(value, std::abs(part[c]));
        return value;
    };
    return !load.unplaced.empty() || std::ranges::any_of(member_moments, [&](LoadComponent moment) {
        return largest(moment) > rounding * q * largest(plat);
    });
}

// Convenient for a single angle. For many, make one PhasedLoad and ask that, since each call here
// builds a new one.
LoadValues ModelLoad::at(float angle) const {
    return PhasedLoad(*this).at(AtPhase(kind, angle));
}

bool Unplaced::is_pressure() const {
    return std::ranges::any_of(parts, [](const Part& part) { return part.pressure != 0; });
}

// Counts only an Mbend without a place; the moments in `given` do not matter.
bool Unplaced::is_moment() const {
    return std::ranges::any_of(parts, [](const Part& part) { return part.moment != 0; });
}

std::vector<Unplaced> ModelLoad::unplaced() const {
    // An Mbend beside nothing that is kept apart is one that the user gave for the whole sum, or has its place.
    if (kept_apart && (!given[Mbend] || !kept_apart->empty())) return *kept_apart;
    // A static load has no imaginary part, so zeros stand in for it. The real and imaginary parts
    // are judged together, and both get the same answer.
    const bool static_place = has_place(parts[0].values, LoadValues());
    const bool complex_place = has_place(parts[1].values, parts[2].values);
    Unplaced own;
    for (std::size_t p = 0; p < parts.size(); ++p) {
        const LoadValues& v = parts[p].values;
        const std::array moments = {v[Mbend1], v[Mbmid], v[Mbend2]};
        // Without an Mbend the pressure is handed on with the moments. An Mbend of 5 beside 3, 2
        // and 1 has no place and is handed on as the moment; an Mbend of 3 has one, and then a
        // typed load hands on just the three moments.
        if (!given[Mbend])
            own.parts[p] = {given[plat] ? v[plat] : 0, 0, moments};
        else if (!(p == 0 ? static_place : complex_place))
            own.parts[p] = {0, v[Mbend], moments};
        else if (is_typed() && static_place && complex_place)
            own.parts[p].given = moments;
    }
    // Nothing but zeros means that there is nothing to tell, so the list is empty.
    if (own == Unplaced()) return {};
    return {own};
}

ModelLoad ModelLoad::read_values(int record) {
    const int table = fields.kind.table();
    constexpr int stresses = load_stress_count;
    constexpr int auxiliary = auxiliary_load_count;
    ModelLoad load;
    std::array<int, auxiliary_load_count> flags{};
    int n = 0;
    // Read first, since it decides which parts are fetched below.
    DSXI(JGET, table, record, fields.kind.number(), load.kind);
    std::array<int, 2> updates{};
    std::array<int, 5> edges{};
    DSXIA3(JGET, table, record, fields.updates.number(), updates, static_cast<int>(updates.size()), n,
           fields.flags.number(), flags, auxiliary, n, fields.edges.number(), edges, static_cast<int>(edges.size()), n);
    // The sign of the first number tells the two forms apart: 3 and 1 is a typed load with three
    // changes, -12 and 2 one of origin 12 with two changes.
    load.changes = updates[updates[0] > 0 ? 0 : 1];
    // The lower bound keeps the negation from overflowing at the smallest integer; the upper one
    // gives a typed load origin 0.
    load.origin = -std::clamp(updates[0], -std::numeric_limits<int>::max(), 0);
    // Only the auxiliary values have flags; the stresses keep the `true` that they start with.
    for (std::size_t i = 0; i < flags.size(); ++i) load.given[load_stress_count + i] = flags[i] == 1;
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        if (!has_part(load.kind, p)) continue;
        const std::span<float> values = load.parts[p].values;
        DSXRA2(JGET, table, record, fields.parts[p].stresses.number(), values.first(load_stress_count), stresses, n,
               fields.parts[p].auxiliary.number(), values.subspan(load_stress_count), auxiliary, n);
    }
    if (edges[0] >= nothing_apart) {
        load.kept_apart = read_kept_apart(record, load.kind, edges);
        // What lacks a moment must not be checked: there is no result where a value is no number.
        if (!load.kept_apart)
            for (Part& part : load.parts) part.values.fill(std::numeric_limits<float>::quiet_NaN());
    }
    return load;
}

ModelLoad ModelLoad::read(int record) {
    ModelLoad load = read_values(record);
    const std::vector<int> edges = fields.edges.integers(record);
    const std::vector<float> parameters = fields.parameters.reals(record);
    std::array<std::size_t, 4> points{};
    // Missing or negative numbers of points count as 0, and no edge gets more points than there
    // are parameters, which bounds what a damaged record can make `cut` allocate.
    for (std::size_t k = 0; k < points.size() && k + 1 < edges.size(); ++k)
        points[k] = std::min(static_cast<std::size_t>(std::max(edges[k + 1], 0)), parameters.size());
    load.parameters = cut(parameters, points);
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        if (!has_part(load.kind, p)) continue;
        // In a member's sum the list goes on behind the points; `cut` takes no more than the
        // points and drops the rest, which `read_values` has already fetched.
        load.parts[p].normal = cut(fields.parts[p].normal.reals(record), points);
        load.parts[p].shear = cut(fields.parts[p].shear.reals(record), points);
    }
    return load;
}

// Parts that the kind lacks are not touched in the record; the readers skip them by the same test.
void ModelLoad::write(int record) const {
    fields.kind.put(record, kind);
    fields.updates.put(record, is_typed() ? std::array{changes, 1} : std::array{-origin, changes});
    fields.flags.put(record, std::vector<int>(given.begin() + load_stress_count, given.end()));
    const std::size_t first = kept_apart ? nothing_apart + kept_apart->size() : parameters.size();
    std::vector<int> edges = {static_cast<int>(first)};
    // The lengths come from the parameters alone, so normal and shear stresses must have as many
    // points on each edge. Otherwise reading would cut them at the wrong places.
    for (const std::vector<float>& edge : parameters) edges.push_back(static_cast<int>(edge.size()));
    fields.edges.put(record, edges);
    fields.parameters.put(record, joined(parameters));
    for (std::size_t p = 0; p < parts.size(); ++p) {
        if (!has_part(kind, p)) continue;
        const std::span<const float> values = parts[p].values;
        fields.parts[p].stresses.put(record, values.first(load_stress_count));
        fields.parts[p].auxiliary.put(record, values.subspan(load_stress_count));
        std::vector<float> normal = joined(parts[p].normal);
        for (const Unplaced& one : kept_apart.value_or(std::vector<Unplaced>())) {
            const auto& [pressure, moment, given_with] = one.parts[p];
            normal.insert(normal.end(), {pressure, moment, given_with[0], given_with[1], given_with[2]});
        }
        // The edge stresses must come first: `read_kept_apart` counts back from the end and
        // compares the total length.
        fields.parts[p].normal.put(record, normal);
        fields.parts[p].shear.put(record, joined(parts[p].shear));
    }
}

bool store_load(TextIn model, TextIn resultcase, const ModelLoad& load) {
    int record = -1;
    int status = 0;
    FOCPAR("CML", model, resultcase, 0, 0, record, status);
    if (record == -1) return false;
    std::optional<ModelLoad> former;
    // The former load has to be copied before the record is overwritten, or there would be nothing
    // to put back.
    if (status == 1) former = ModelLoad::read(record);
    load.write(record);
    // `write` reports no failure itself, so the database is asked afterwards.
    if (!database_full()) return true;
    if (former) former->write(record);
    // Putting the former load back may fail as well, so it is read again and compared. A record
    // that is new or not fully restored is deleted rather than left half written.
    if (!former || ModelLoad::read(record) != *former) DEDREC(fields.kind.table(), record);
    return false;
}

// The edges run round the model, so opposite ones go in opposite directions: edge 0 goes from fy1
// to fy2, edge 2 from fy2 to fy1. `edge` must be 0 to 3; it is not checked.
std::array<float, 2> stresses_at_ends(const LoadValues& v, std::size_t edge) {
    constexpr std::array<std::array<LoadComponent, 2>, 4> ends = {{{fy1, fy2}, {fx1, fx2}, {fy2, fy1}, {fx2, fx1}}};
    return {v[ends[edge][0]], v[ends[edge][1]]};
}

// The sign survives: of 3, -5 and 2 it takes -5. Real and imaginary part come from the same place,
// even if another has the larger imaginary part. `given` is not changed.
void select_largest_moment(ModelLoad& load) {
    auto& [fixed, real, imaginary] = load.parts;
    fixed.values[Mbend] = fixed.values[largest_moment(fixed.values, LoadValues())];
    const LoadComponent largest = largest_moment(real.values, imaginary.values);
    real.values[Mbend] = real.values[largest];
    imaginary.values[Mbend] = imaginary.values[largest];
}

// The values must be set before, as the stresses are taken from them. Normal stresses run linearly
// between the two ends, the shear stress is the same at both.
void spread_over_edges(ModelLoad& load) {
    load.parameters.fill({0, 1});
    for (std::size_t p = 0; p < load.parts.size(); ++p) {
        if (!has_part(load.kind, p)) continue;
        ModelLoad::Part& part = load.parts[p];
        for (std::size_t k = 0; k < part.normal.size(); ++k) {
            const auto [first, last] = stresses_at_ends(part.values, k);
            part.normal[k] = {first, last};
            part.shear[k] = {part.values[fxy], part.values[fxy]};
        }
    }
}

void CMLVAL(int record, float angle, int& complex_flag, int reduced_count, int auxiliary_count, std::span<int> flags,
            std::span<float> reduced, std::span<float> auxiliary) {
    // The edge stresses are not needed here, so the shorter reading is enough.
    const ModelLoad load = ModelLoad::read_values(record);
    const LoadValues values = load.at(angle);
    complex_flag = load.kind;
    const auto copy = [](const auto& from, int count, auto to) {
        // Limits the copy to what exists, to what was asked for and to the room in the target; a
        // negative count copies nothing.
        const auto wanted = static_cast<std::size_t>(std::clamp(count, 0, static_cast<int>(from.size())));
        std::copy_n(from.begin(), std::min(wanted, to.size()), to.begin());
    };
    copy(std::span(values).first(load_stress_count), reduced_count, reduced);
    copy(std::span(load.given).subspan(load_stress_count), auxiliary_count, flags);
    copy(std::span(values).subspan(load_stress_count), auxiliary_count, auxiliary);
}

} // namespace quav
