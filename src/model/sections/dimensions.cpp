#include "model/sections/dimensions.h"

#include "platform/not_built.h"

namespace quav {

void SECDIM(int, int, TextByMode, std::span<int>, int&, std::span<float>, int&) {
    not_built("SECDIM");
}
void SECKND(TextIn, std::span<const float>, std::span<const float>, int&, std::span<float>, int&, int&) {
    not_built("SECKND");
}

} // namespace quav
