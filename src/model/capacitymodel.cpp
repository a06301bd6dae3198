#include "model/capacitymodel.h"

#include "model/modelvalues.h"
#include "model/tables/fields.h"

#include <algorithm>

// A record of table BCM:
//
//   NAME  its name                      XYZ  3 points of a member, 4 corners of a plate or panel
//   CMA   the assembly's name           CRN  4 corners of the plating
//   TYP   the type                      TRN  3 unit vectors
//   TAG   1 for a selected model        MOM  4 references to the FE model, of members
//   RST   selection for reports         VRS  refined sections: for each of 4 edges their number, then their references
//
// and the arrays of reals whose values stand in modelvalues.cpp.

namespace quav {
namespace {

struct {
    NamedField name{"BCM.NAME"};
    NamedField assembly{"BCM.CMA"};
    NamedField type{"BCM.TYP"};
    NamedField selected{"BCM.TAG"};
    NamedField location{"BCM.XYZ"};
    NamedField corners{"BCM.CRN"};
    NamedField axes{"BCM.TRN"};
    NamedField moment{"BCM.MOM"};
    NamedField edges{"BCM.VRS"};
} fields;

/// Calls `visit(field, values, places)` for each array that models of a type have.
void for_each_array(ModelType type, auto visit) {
    static std::vector<NamedField> arrays = [] {
        std::vector<NamedField> all;
        for (const ModelArray& array : model_arrays()) all.emplace_back(array.field);
        return all;
    }();
    for (std::size_t i = 0; i < arrays.size(); ++i)
        if (const ModelValues values = model_arrays()[i].values(type); !values.empty())
            visit(arrays[i], values, model_arrays()[i].length());
}

template <std::size_t N>
std::array<Position, N> positions(NamedField& field, int record) {
    const auto values = field.first_reals<3 * N>(record);
    std::array<Position, N> points{};
    for (std::size_t i = 0; i < 3 * N; ++i) points[i / 3][i % 3] = values[i];
    return points;
}

template <std::size_t N>
void put_positions(NamedField& field, int record, const std::array<Position, N>& points) {
    std::array<float, 3 * N> values{};
    for (std::size_t i = 0; i < 3 * N; ++i) values[i] = points[i / 3][i % 3];
    field.put(record, values);
}

} // namespace

ModelType model_type(TextIn name) {
    for (const ModelType type : model_types)
        if (name == name_of(type)) return type;
    return ModelType::unknown;
}

Text<3> name_of(ModelType type) {
    static constexpr const char* names[] = {"PLT", "STF", "GIR", "USP", "OSP", ""};
    return names[static_cast<std::size_t>(type)];
}

ModelType type_of_model(int record) {
    return model_type(fields.type.text<3>(record));
}

bool is_selected_model(int record) {
    return fields.selected.integer(record) == 1;
}

CapacityModel CapacityModel::read(int record) {
    CapacityModel model;
    model.record = record;
    model.name = fields.name.text<16>(record);
    model.assembly = fields.assembly.text<8>(record);
    model.type = type_of_model(record);
    for_each_array(model.type, [&](NamedField& field, ModelValues values, std::size_t places) {
        std::vector<float> held = field.reals(record);
        held.resize(places);
        for (std::size_t i = 0; i < values.size(); ++i) values[i].place.put(model, held[i]);
    });
    return model;
}

void CapacityModel::write() const {
    fields.assembly.put(record, assembly);
    fields.type.put(record, name_of(type));
    for_each_array(type, [&](NamedField& field, ModelValues values, std::size_t places) {
        std::vector<float> held(places, is_member(type) ? 0.F : -1.F); // these stay in places that the type lacks
        for (std::size_t i = 0; i < values.size(); ++i) held[i] = values[i].place.get(*this);
        field.put(record, held);
    });
}

ModelPlace ModelPlace::read(int record) {
    ModelPlace place{positions<4>(fields.location, record),
                     positions<4>(fields.corners, record),
                     positions<3>(fields.axes, record),
                     {},
                     {}};
    const std::vector<int> moment = fields.moment.integers(record);
    std::copy_n(moment.begin(), std::min(moment.size(), place.moment.size()), place.moment.begin());
    const std::vector<int> edges = fields.edges.integers(record);
    auto next = edges.begin();
    for (std::vector<int>& edge : place.edges) {
        if (next == edges.end()) break;
        const auto count = std::clamp<std::ptrdiff_t>(*next, 0, edges.end() - next - 1);
        ++next;
        edge.assign(next, next + count);
        next += count;
    }
    return place;
}

void ModelPlace::write(int record) const {
    put_positions(fields.location, record, location);
    put_positions(fields.corners, record, corners);
    put_positions(fields.axes, record, axes);
    fields.moment.put(record, moment);
    std::vector<int> all;
    for (const std::vector<int>& edge : edges) {
        all.push_back(static_cast<int>(edge.size()));
        all.insert(all.end(), edge.begin(), edge.end());
    }
    fields.edges.put(record, all);
}

} // namespace quav
