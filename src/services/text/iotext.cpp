#include "services/text/iotext.h"

#include "platform/not_built.h"

namespace quav {

void IOSTXT(int, TextOut) {
    not_built("IOSTXT");
}
void INTWPS(TextOut, int, int, int) {
    not_built("INTWPS");
}
void TXPACK(std::span<int>, TextIn, int) {
    not_built("TXPACK");
}
void TXUNPK(TextOut, std::span<const int>, int) {
    not_built("TXUNPK");
}

} // namespace quav
