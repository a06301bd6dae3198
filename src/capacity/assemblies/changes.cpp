#include "capacity/assemblies/changes.h"

#include "platform/not_built.h"

namespace quav {

void CHGBCM() {
    not_built("CHGBCM");
}

std::vector<int> models_named(TextIn) {
    not_built("models_named");
}

} // namespace quav
