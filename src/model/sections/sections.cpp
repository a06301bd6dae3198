#include "model/sections/sections.h"

#include "platform/not_built.h"

namespace quav {

void MANSEC(TextIn, TextIn, TextByMode, int, ByMode<int>, std::span<float>, int&) {
    not_built("MANSEC");
}
void UTSECT(TextIn) {
    not_built("UTSECT");
}

} // namespace quav
