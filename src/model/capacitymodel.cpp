#include "model/capacitymodel.h"

#include "model/tables/fields.h"
#include "services/math/integers.h"

#include <algorithm>

// A record of table BCM:
//
//   NAME  its name                      XYZ  3 points of a member, 4 corners of a plate or panel
//   CMA   the assembly's name           CRN  4 corners of the plating
//   TYP   the type                      TRN  3 unit vectors
//   TAG   1 for a selected model        MOM  4 references to the FE model, of members
//   RST   selection for reports         VRS  refined sections: for each of 4 edges their number, then their references
//
// and arrays of reals, whole numbers among them, under the names by which engineers know their values:
//
//               1     2     3     4     5     6     7     8     9
//   MAT         fy    fp    E     ny
//   PAN   PLT   lx    ly    t
//         STF   lx    ly1   ly2   t1    t2
//         GIR   Ly    lx1   lx2   t1    t2    lya
//         USP   Lx    Ly    lya   t
//         OSP   Lx    Ly    lxa   lya   t
//   STF         hw    tw    bf    tf    a     ef    pls   pfy            not PLT
//   GIR         hw    tw    bf    tf    a     ef    pls   pfy            GIR and OSP
//   PDA   PLT   PTYP  PSTF  PDEF  wa    wp
//   SDA   STF   Ly    Ltx   ks0   ms0   ksp   msp   SEND  STYP  SSTF
//   GDA   GIR   Lty   kg    mg    GTYP  GSTF  Lx    SEND
//   ACM         combination, shape, three moments, two factors           STF and GIR

namespace quav {
namespace {

struct {
    NamedField name{"BCM.NAME"};
    NamedField assembly{"BCM.CMA"};
    NamedField type{"BCM.TYP"};
    NamedField selected{"BCM.TAG"};
    NamedField material{"BCM.MAT"};
    NamedField geometry{"BCM.PAN"};
    NamedField stiffener{"BCM.STF"};
    NamedField girder{"BCM.GIR"};
    NamedField plate_parameters{"BCM.PDA"};
    NamedField stiffener_parameters{"BCM.SDA"};
    NamedField girder_parameters{"BCM.GDA"};
    NamedField correction{"BCM.ACM"};
    NamedField location{"BCM.XYZ"};
    NamedField corners{"BCM.CRN"};
    NamedField axes{"BCM.TRN"};
    NamedField moment{"BCM.MOM"};
    NamedField edges{"BCM.VRS"};
} fields;

/// The member that a place of an array holds.
template <typename T>
struct Place {
    float T::*real = nullptr;
    int T::*integer = nullptr;
    constexpr Place(float T::*member) : real(member) {}
    constexpr Place(int T::*member) : integer(member) {}
};
template <typename T>
using Layout = std::span<const Place<T>>;

using M = CapacityModel;
using S = ModelSection;
using C = MomentCorrection;

// What stands in the places of each array, in their order.
constexpr Place<ModelMaterial> MAT[] = {&ModelMaterial::fy, &ModelMaterial::fp, &ModelMaterial::E, &ModelMaterial::ny};
constexpr Place<M> PAN_of_PLT[] = {&M::length, &M::width, &M::thickness};
constexpr Place<M> PAN_of_STF[] = {&M::length, &M::spacing_before, &M::spacing_after, &M::thickness_before,
                                   &M::thickness_after};
constexpr Place<M> PAN_of_GIR[] = {&M::length,           &M::spacing_before,  &M::spacing_after,
                                   &M::thickness_before, &M::thickness_after, &M::stiffener_spacing};
constexpr Place<M> PAN_of_USP[] = {&M::length, &M::width, &M::stiffener_spacing, &M::thickness};
constexpr Place<M> PAN_of_OSP[] = {&M::length, &M::width, &M::girder_spacing, &M::stiffener_spacing, &M::thickness};
constexpr Place<S> STF_and_GIR[] = {&S::hw, &S::tw, &S::bf, &S::tf, &S::a, &S::ef, &S::plate_E, &S::plate_fy};
constexpr Place<M> PDA[] = {&M::plate_type, &M::stiffener_failure, &M::deformation, &M::elastic_deflection,
                            &M::plastic_deflection};
constexpr Place<M> SDA[] = {&M::panel_width,   &M::lateral_support,   &M::buckling_factor,
                            &M::moment_factor, &M::buckling_factor_p, &M::moment_factor_p,
                            &M::end_condition, &M::member_type,       &M::stiffener_failure};
constexpr Place<M> GDA[] = {&M::lateral_support,   &M::buckling_factor, &M::moment_factor, &M::member_type,
                            &M::stiffener_failure, &M::panel_width,     &M::end_condition};
constexpr Place<C> ACM[] = {&C::combination,      &C::shape, &C::end1, &C::middle, &C::end2, &C::fe_factor,
                            &C::correction_factor};

/// What a type keeps.
struct TypeLayout {
    const char* name;
    Layout<M> geometry;
    float filler; ///< in the places behind the geometry
    bool has_stiffener;
    bool has_girder;
    NamedField* parameters_field;
    Layout<M> parameters;
};
constexpr std::size_t most = 9; ///< places in the longest array

const TypeLayout& layout_of(ModelType type) {
    static const TypeLayout layouts[] = {
        {"PLT", PAN_of_PLT, -1, false, false, &fields.plate_parameters, PDA},
        {"STF", PAN_of_STF, 0, true, false, &fields.stiffener_parameters, SDA},
        {"GIR", PAN_of_GIR, 0, true, true, &fields.girder_parameters, GDA},
        {"USP", PAN_of_USP, -1, true, false, nullptr, {}},
        {"OSP", PAN_of_OSP, -1, true, true, nullptr, {}},
        {"", {}, 0, false, false, nullptr, {}},
    };
    return layouts[static_cast<std::size_t>(type)];
}

template <typename T>
void get(NamedField& field, int record, Layout<T> layout, T& to) {
    const auto values = field.first_reals<most>(record);
    for (std::size_t i = 0; i < layout.size(); ++i) {
        if (layout[i].real != nullptr)
            to.*layout[i].real = values[i];
        else
            to.*layout[i].integer = nearest_integer(values[i]).value_or(-1);
    }
}

template <typename T>
void put(NamedField& field, int record, Layout<T> layout, const T& from, float filler = 0) {
    std::array<float, most> values;
    values.fill(filler);
    for (std::size_t i = 0; i < layout.size(); ++i)
        values[i] = layout[i].real != nullptr ? from.*layout[i].real : static_cast<float>(from.*layout[i].integer);
    field.put(record, values);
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
    for (const ModelType type : {ModelType::PLT, ModelType::STF, ModelType::GIR, ModelType::USP, ModelType::OSP})
        if (name == layout_of(type).name) return type;
    return ModelType::unknown;
}

Text<3> name_of(ModelType type) {
    return layout_of(type).name;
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
    const TypeLayout& layout = layout_of(model.type);
    get<ModelMaterial>(fields.material, record, MAT, model.material);
    get<M>(fields.geometry, record, layout.geometry, model);
    if (layout.has_stiffener) get<S>(fields.stiffener, record, STF_and_GIR, model.stiffener);
    if (layout.has_girder) get<S>(fields.girder, record, STF_and_GIR, model.girder);
    if (layout.parameters_field != nullptr) get<M>(*layout.parameters_field, record, layout.parameters, model);
    if (is_member(model.type)) get<C>(fields.correction, record, ACM, model.correction);
    return model;
}

void CapacityModel::write() const {
    const TypeLayout& layout = layout_of(type);
    fields.assembly.put(record, assembly);
    fields.type.put(record, name_of(type));
    put<ModelMaterial>(fields.material, record, MAT, material);
    if (type != ModelType::unknown) put<M>(fields.geometry, record, layout.geometry, *this, layout.filler);
    if (layout.has_stiffener) put<S>(fields.stiffener, record, STF_and_GIR, stiffener);
    if (layout.has_girder) put<S>(fields.girder, record, STF_and_GIR, girder);
    if (layout.parameters_field != nullptr) put<M>(*layout.parameters_field, record, layout.parameters, *this);
    if (is_member(type)) put<C>(fields.correction, record, ACM, correction);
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
