#include "model/selections.h"

#include "platform/not_built.h"

namespace quav {

void SLCMAI() {
    not_built("SLCMAI");
}
void SLCBCM(TextIn, TextIn, TextIn, int&) {
    not_built("SLCBCM");
}
void SLCRES(TextIn, TextIn, std::span<const int>, TextIn, int&) {
    not_built("SLCRES");
}

} // namespace quav
