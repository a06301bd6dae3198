/*
 * Works out on which side of the plating a beam stands and how far off its axis lies, from
 * directions stored in the results file. Both functions turn these from the superelement's axes
 * into global ones before comparing them with the normal n.
 */
#include "capacity/transfer/beamposition.h"

#include "femodel/meshelements.h"
#include "resultfile/records/layouts.h"

#include <cmath>

namespace quav {

std::optional<Vector3> direction_of(TextIn group, int number) {
    static_assert(GUNIVEC::vector == GECCEN::vector);
    const std::optional<ResultRecord> record = named_record(group, number);
    if (!record) return std::nullopt;
    Vector3 direction{};
    for (int i = 0; i < 3; ++i) {
        const std::optional<float> component = value_of(*record, GECCEN::vector + i);
        // A direction with a missing component counts as none, not as one with a 0.
        if (!component) return std::nullopt;
        direction[static_cast<std::size_t>(i)] = *component;
    }
    return direction;
}

int ECCVEC(int element, const Vector3& n) {
    const Mesh& mesh = current_mesh();
    const Mesh::Superelement& superelement = mesh.superelement(mesh.element(element).superelement);
    const std::optional<Vector3> u = direction_of("GUNIVEC", element_number(mesh, element, "TRANSNO"));
    const std::optional<Vector3> e = direction_of("GECCEN", element_number(mesh, element, "ECCNO"));
    if (!u) return 1;
    // The upper flange is free when the section's height points the same way as the beam's offset.
    // Without an offset the beam is taken to stand against n. A product of 0 gives 1.
    return dot(global_direction(superelement, *u), e ? global_direction(superelement, *e) : -n) > 0 ? 2 : 1;
}

float rise_of(int element, const Vector3& n) {
    const Mesh& mesh = current_mesh();
    const std::optional<Vector3> to_axis = direction_of("GECCEN", element_number(mesh, element, "ECCNO"));
    if (!to_axis) return 0;
    const Vector3 e = global_direction(mesh.superelement(mesh.element(element).superelement), *to_axis);
    // Relative to the offset's length: 0.0001 along n in an offset of 0.2 is below 0.0002 and
    // counts as sideways. The result is signed, negative against n, and is a distance only if n
    // has length 1.
    constexpr float rounding = 0.001F;
    return std::abs(dot(e, n)) > rounding * length(e) ? dot(e, n) : 0;
}

} // namespace quav
