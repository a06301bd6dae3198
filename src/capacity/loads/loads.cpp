#include "capacity/loads/loads.h"

#include "platform/not_built.h"

namespace quav {

void CRECML(TextIn) {
    not_built("CRECML");
}

void EDTCML(TextIn, int, int, TextsIn, std::span<float>, std::span<float>, std::span<float>) {
    not_built("EDTCML");
}

} // namespace quav
