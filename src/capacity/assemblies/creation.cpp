#include "capacity/assemblies/creation.h"

#include "platform/not_built.h"

namespace quav {

void CRECMA(TextIn) {
    not_built("CRECMA");
}

void TSTXYZ(const Corners&, float, float, float, TextOut, int&) {
    not_built("TSTXYZ");
}

} // namespace quav
