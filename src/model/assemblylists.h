#pragma once
#include "model/capacitymodel.h"
#include "model/materials.h"
#include "model/sections/dimensions.h"
#include "model/tables/fields.h"
#include "model/tables/places.h"

#include <array>
#include <span>
#include <vector>

// Table CMA keeps an assembly: a field, divided by girders and stiffeners into plates. What it knows of these members
// stands in lists, one for each thing, members in their order through the whole assembly. This is the one place that
// knows how a list keeps a member.

namespace quav {

/// A list with N numbers for each member.
template <std::size_t N>
class NumberList {
public:
    using Member = std::array<int, N>;
    explicit constexpr NumberList(const char* field) : field_(field) {}

    std::vector<Member> read(int record) {
        const std::vector<int> numbers = field_.integers(record);
        std::vector<Member> members(numbers.size() / N);
        for (std::size_t i = 0; i < members.size() * N; ++i) members[i / N][i % N] = numbers[i];
        return members;
    }
    void add(int record, const Member& member) { field_.add(record, member); }
    /// Members that replace those of the list.
    void put(int record, const std::vector<Member>& members) {
        std::vector<int> numbers;
        for (const Member& member : members) numbers.insert(numbers.end(), member.begin(), member.end());
        field_.put(record, numbers);
    }

private:
    NamedField field_;
};

/// A list with some values of a T for each member.
template <typename T>
class ValueList {
public:
    constexpr ValueList(const char* field, std::span<const ArrayPlace<T>> places) : field_(field), places_(places) {}

    std::vector<T> read(int record) {
        const std::vector<float> values = field_.reals(record);
        std::vector<T> members(values.size() / places_.size());
        for (std::size_t i = 0; i < members.size() * places_.size(); ++i)
            places_[i % places_.size()].put(members[i / places_.size()], values[i]);
        return members;
    }
    void add(int record, const T& member) { field_.add(record, reals({&member, 1})); }
    /// Members that replace those of the list.
    void put(int record, const std::vector<T>& members) { field_.put(record, reals(members)); }

private:
    std::vector<float> reals(std::span<const T> members) const {
        std::vector<float> values;
        for (const T& member : members)
            for (const ArrayPlace<T>& place : places_) values.push_back(place.get(member));
        return values;
    }

    NamedField field_;
    std::span<const ArrayPlace<T>> places_;
};

struct MaterialLists {
    NumberList<2> reference; ///< a `MaterialReference`
    ValueList<ModelMaterial> values;
};
/// Of girders or of stiffeners.
struct MemberLists {
    NumberList<3> section_reference; ///< superelement, geometry number, flange option
    ValueList<MemberSection> section;
    /// Where the FE model tells the bending moment: kind of element (0 when the user described the member), then the
    /// sections at start, middle and end.
    NumberList<4> moment;
    /// Sections in the FE shells at its start, in its middle looking along and against it, and at its end; -1 for none.
    NumberList<4> refined;
    MaterialLists material;
};
struct PlateLists {
    NamedField thickness;
    ValueList<DesignParameters> parameters;
    MaterialLists material;
};

struct AssemblyFields {
    AssemblyFields();

    NamedField name{"CMA.NAME"};
    NamedField corners{"CMA.LOC.XYZ"};
    NamedField lengths{"CMA.LOC.LXY"}; ///< along x and y
    NamedField girder_field_count{"CMA.GIR.NGS"};
    NamedField girder_spacings{"CMA.GIR.GSP"};
    NamedField stiffener_spacings{"CMA.STF.SSP"};
    MemberLists girders;
    MemberLists stiffeners;
    PlateLists plates;

    /// Number of plates in each girder field.
    std::vector<int> plate_counts(int record);
    void put_plate_counts(int record, const std::vector<int>& counts);

private:
    NamedField counts_{"CMA.STF.NSS"}; ///< their total, then the counts
};

} // namespace quav
