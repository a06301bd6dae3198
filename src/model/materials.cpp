/*
 * Creates, reads and changes material records and copies their values into capacity models. The
 * records are reached through the fields in state, which the functions share; a record number of
 * -1 means not found. Stored parameters stand in the order E, ny, fy, fp, while ModelMaterial
 * begins with fy and fp, and values_of translates. A model gets a copy, so a change made by CHGMTR
 * reaches it only through a new call of BCMMAT.
 */
#include "model/materials.h"

#include "command/alternatives.h"
#include "command/journal.h"
#include "command/values.h"
#include "database/names.h"
#include "model/tables/records.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace quav {
namespace {

struct : MaterialFields {
    int last_choice = 1; ///< the parameter that CHANGE MATERIAL offers first
} state;

/// The type of the materials that the user makes; MAT.PAR holds E, ny, fy and fp.
constexpr const char* limited_elastic = "PPLIMEL";

ModelMaterial values_of(int record) {
    const Text<8> type = state.type.text<8>(record);
    std::vector<float> parameters = state.parameters.reals(record);
    // Short records are filled up with zeros so that the four indices below exist.
    parameters.resize(4);
    if (type == limited_elastic) return {parameters[2], parameters[3], parameters[0], parameters[1]};
    // Steel as far as the results file tells nothing else; the limits go with E.
    ModelMaterial m{0, 0, 2.1E11F, 0.3F};
    if (type == "MISOSEL") {
        m.E = parameters[0];
        m.ny = parameters[1];
    }
    // With E = 2.1E11 this gives fy of about 3.4E8 and fp of about 2.04E8. Limits stored for such
    // types are not read, so changing them would have no effect; CHGMTR and MATPAR therefore write
    // them for PPLIMEL only.
    m.fy = m.E / 617.647F;
    m.fp = 0.6F * m.fy;
    return m;
}

void put_limits(int record, float fy, float fp) {
    std::vector<float> parameters = state.parameters.reals(record);
    // Longer records keep what stands behind the fourth parameter, since put gets the whole array
    // back.
    parameters.resize(std::max<std::size_t>(parameters.size(), 4));
    parameters[2] = fy;
    parameters[3] = fp;
    state.parameters.put(record, parameters);
}

int find_by_reference(std::span<const int> reference) {
    int status = 0;
    // A shorter span must not reach first(2), which requires two elements.
    if (reference.size() < 2) return -1;
    return DEFNDR("MAT.REF", 2, reference.first(2), " ", status);
}

bool create_material(TextIn name, TextIn type, std::span<const float> parameters) {
    int record = -1;
    int status = 0;
    DENREC(state.name.table(), record, status);
    // Asked before the fields are filled and once more afterwards, so that success is told only
    // when both went well.
    if (!stored_whole(state.name, record, name)) return false;
    std::array<Text<20>, 30> names;
    names.fill("<UNDEFINED>");
    // The labels follow the order in which values_of reads the parameters. For another type all 30
    // keep the filler.
    if (type == limited_elastic) {
        names[0] = "Young's modulus,  E ";
        names[1] = "Poisson's ratio,  ny";
        names[2] = "Yield strength,   fy";
        names[3] = "Pr. limit stress  fp";
    }
    state.name.put(record, name);
    // Materials made here all get the same reference, so their names have to tell them apart.
    state.reference.put(record, std::array{0, 0});
    state.type.put(record, type);
    state.parameters.put(record, parameters);
    state.parameter_names.put(record, names);
    if (!stored_whole(state.name, record, name)) return false;
    MSGPUT("New material created : $$$$$$$$");
    MSGFTX(name);
    MSGUSE(0);
    return true;
}

} // namespace

std::optional<ModelMaterial> material_values(TextIn name) {
    const int record = state.name.find(name);
    return record == -1 ? std::nullopt : std::optional(values_of(record));
}

std::optional<ModelMaterial> material_values(const MaterialReference& reference, TextOut name) {
    const int record = find_by_reference(reference);
    if (record == -1) return {};
    name = state.name.text<8>(record);
    return values_of(record);
}

void MATPAR(int mode, TextByMode name, std::span<int> reference, int& count, ArrayByMode<float> values, TextOut type,
            int& status) {
    // Mode 2 finds the material by its reference and returns the name; other modes find it by
    // name. Mode 3 then stores the first two values as fy and fp and returns; the rest read the
    // values, and those other than 2 also return the reference. When nothing is found, only status
    // is set.
    const int record = mode == 2 ? find_by_reference(reference) : state.name.find(name.get());
    status = record == -1 ? -1 : 0;
    if (record == -1) return;
    type = state.type.text<8>(record);
    if (mode == 3) {
        if (TextIn(type) == limited_elastic && values.get().size() >= 2)
            put_limits(record, values.get()[0], values.get()[1]);
        return;
    }
    if (mode == 2) {
        name.set(state.name.text<8>(record));
    } else {
        const std::vector<int> found = state.reference.integers(record);
        std::copy_n(found.begin(), std::min(found.size(), reference.size()), reference.begin());
    }
    const ModelMaterial material = values_of(record);
    // Callers get fy, fp, E, ny, not the stored order. The count is 4 even when values has room
    // for fewer.
    const std::array m = {material.fy, material.fp, material.E, material.ny};
    count = static_cast<int>(m.size());
    std::copy_n(m.begin(), std::min(m.size(), values.out().size()), values.out().begin());
}

// The status is 0 when done, -1 when the material to create exists, -2 when there is nothing to
// read and -3 when storing failed. Reading "ALL" only tells whether there are materials and
// returns no values.
void MANMAT(TextIn mode, TextIn name, TextByMode type, int maximum, ByMode<int> count, ArrayByMode<float> values,
            int& status) {
    const bool reading = mode == "READ";
    if (!reading && mode != "CREATE") MSGSYS("MANMAT");
    status = 0;
    if (reading && name == "ALL") {
        if (records_in("MAT") > 0) return;
        status = -2;
        return tell(1, "WARNING: No materials exist.");
    }
    const int record = state.name.find(name);
    if (reading && record == -1) {
        status = -2;
        return tell(1, "Material does not exist.");
    }
    if (!reading) {
        // Negative numbers become 0 before the cast, which would otherwise make them huge.
        const std::size_t n = static_cast<std::size_t>(std::clamp(count.get(), 0, std::max(maximum, 0)));
        const std::span<const float> given = values.get().first(std::min(n, values.get().size()));
        if (record != -1) {
            status = -1;
            // The given values have the stored order, hence the indices. Creating the same
            // material again is told with severity 1, other values under a known name with 2.
            const bool same =
                given.size() >= 4 && values_of(record) == ModelMaterial{given[2], given[3], given[0], given[1]};
            return tell(same ? 1 : 2, "Material already exists, cannot create.");
        }
        const bool stored = create_material(name, type.get(), given);
        status = stored ? 0 : -3;
        return;
    }
    type.set(state.type.text<8>(record));
    const std::vector<float> parameters = state.parameters.reals(record);
    std::size_t n = std::min({parameters.size(), values.out().size(), static_cast<std::size_t>(std::max(maximum, 0))});
    // A count of 0 on entry, as CREMTR passes it, asks for all parameters that fit; a positive one
    // is a further limit.
    if (count.get() > 0) n = std::min(n, static_cast<std::size_t>(count.get()));
    std::copy_n(parameters.begin(), n, values.out().begin());
    count.set(static_cast<int>(n));
}

void CREMTR(TextIn mode) {
    const auto name = stored_text<8>("NAMMAT");
    std::array<float, 30> parameters{};
    int status = 0;
    if (mode == "CREATE") {
        int given = 0;
        XSGRVC("PARMAT", parameters, 30, given, status);
        // NMPAR may be larger than the number of values read from PARMAT; the smaller one counts.
        MANMAT("CREATE", name, stored_text<8>("TYPMAT"), 30, std::min(stored_integer("NMPAR"), given), parameters,
               status);
    } else if (mode == "READ") {
        Text<8> type;
        int count = 0;
        MANMAT("READ", name, type, 30, count, parameters, status);
        // The name was read before TBRSET and the results are stored after it; keep this order.
        TBRSET();
        XSPTXT("TYPMAT", type, status);
        XSPINT("NMPAR", count, status);
        int stored = 0;
        XSPRVC("PARMAT", parameters, count, stored, status);
    } else {
        MSGSYS("CREMTR");
    }
}

void CHGMTR() {
    const auto name = stored_text<8>("NAME");
    const int record = state.name.find(name);
    if (record == -1) return tell(2, {"Material", name, "does not exist."});
    const Text<8> type = state.type.text<8>(record);
    if (type != limited_elastic)
        return tell(
            2, {"Material", name, "can not be changed, since the type is.", type, "and not generated by QUAVERTON"});
    ModelMaterial values = values_of(record);

    constexpr std::array<Text<25>, 2> parameters = {"YIELD-STRESS", "PROPORTIONAL-LIMIT-STRESS"};
    int choice = state.last_choice;
    NXTALT(choice, state.last_choice, "Choose parameter to change: ", parameters, 2);
    if (TRMNAT()) return;
    // Remembered even when the user then stops at the value.
    state.last_choice = choice;
    const bool proportional = choice == 2;
    // This refers into values, so the assignment below changes one limit and put_limits writes it
    // together with the other, untouched one.
    float& former = proportional ? values.fp : values.fy;
    float value = 0;
    NXTREA(value, former, "Enter new value: ");
    if (TRMNAT()) return;

    if (value <= 1E-6F) return tell(2, {"Material", name, "was not modified. Stress value not accepted"});
    // An unchanged value ends without a word, so the note about capacity models does not appear
    // either.
    if (std::abs(value - former) <= 1E-6F) return;
    former = value;
    put_limits(record, values.fy, values.fp);
    tell(0, {"The", parameters[proportional ? 1 : 0], "value for material", name, "is updated."});
    tell_models_keep("material");
}

void tell_models_keep(TextIn what) {
    if (records_in("BCM") == 0) return;
    tell_lines(
        1, {"NOTE: Capacity Models keep the former value", "      until they are given the " + what.str() + " again."});
}

void BCMMAT(int record, TextIn material) {
    const Text<8> name(material);
    const std::optional<ModelMaterial> values = material_values(name);
    // The material is looked up before the model is read, so an unknown name leaves the model as
    // it was.
    if (!values) {
        tell_lines(2, {"Material $$$$$$$$ does not exist.", "Capacity Model was not changed"}, name);
        return;
    }
    CapacityModel model = CapacityModel::read(record);
    model.material = *values;
    model.write();
    tell(0, {"Material data has been changed for CM", model.name});
}

} // namespace quav
