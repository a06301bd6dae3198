#include "model/sections/properties.h"

#include "platform/not_built.h"

namespace quav {

void SPLSEC(std::span<const float>, std::span<float>) {
    not_built("SPLSEC");
}
void SPIORH(std::span<const float>, std::span<float>) {
    not_built("SPIORH");
}
void SPBARM(std::span<const float>, std::span<float>) {
    not_built("SPBARM");
}
void SPBOX(std::span<const float>, std::span<float>) {
    not_built("SPBOX");
}

} // namespace quav
