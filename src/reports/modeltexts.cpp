#include "reports/modeltexts.h"

#include "platform/not_built.h"

namespace quav {

void BCMGNM(int, TextIn, std::span<int>, TextsOut, TextsOut, TextsOut, TextsOut, TextsOut) {
    not_built("BCMGNM");
}
void BCMGVL(TextIn, int, std::span<float>, std::span<float>, std::span<float>, std::span<float>, std::span<float>,
            int&) {
    not_built("BCMGVL");
}
void BCMPNM(int, TextIn, std::span<int>, TextsOut, TextsOut, TextsOut, TextsOut) {
    not_built("BCMPNM");
}
void BCMOTX(int, TextsIn, std::span<const float>, TextsOut) {
    not_built("BCMOTX");
}
void CMLTXT(int, TextIn, int&, TextsOut, TextsOut) {
    not_built("CMLTXT");
}

} // namespace quav
