#include "model/sections/beamrecords.h"

#include "platform/not_built.h"

namespace quav {

void SECDSC(TextIn, int, TextOut, TextOut, TextsOut, TextsOut, int&, int&) {
    not_built("SECDSC");
}
void SECFLD(TextIn, int, std::span<int>, std::span<int>, int&, int&) {
    not_built("SECFLD");
}

} // namespace quav
