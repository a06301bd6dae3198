#include "services/text/copying.h"

#include "platform/not_built.h"

namespace quav {

void INTTXT(int, TextOut) {
    not_built("INTTXT");
}
void REATXT(float, int, TextOut) {
    not_built("REATXT");
}
void CPYCHR(TextsIn, int, TextsOut) {
    not_built("CPYCHR");
}
void CPYINT(std::span<const int>, int, std::span<int>) {
    not_built("CPYINT");
}

} // namespace quav
