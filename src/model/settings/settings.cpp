#include "model/settings/settings.h"

#include "platform/not_built.h"

namespace quav {

void MASOPS(int, TextIn, TextByMode, ByMode<int>, ByMode<float>, int&) {
    not_built("MASOPS");
}
void MASOPL(int, TextIn, TextByMode, ByMode<int>, ByMode<float>, int&) {
    not_built("MASOPL");
}
void MASCHR(int, TextIn, TextByMode, int&) {
    not_built("MASCHR");
}
void MASREA(int, TextIn, ByMode<float>, int&) {
    not_built("MASREA");
}
void LDSFAC(int, ByMode<float>) {
    not_built("LDSFAC");
}
void LIMFAC(int, TextIn, TextIn, ByMode<int>, std::span<float>, int&) {
    not_built("LIMFAC");
}
void PHSSTP(int, int, int, std::span<float>, int&, int&) {
    not_built("PHSSTP");
}
void CURCOD(int, TextByMode, int&) {
    not_built("CURCOD");
}

} // namespace quav
