#include "services/store/buffers.h"

#include "platform/not_built.h"

namespace quav {

void BfSelectBuffer(TextIn) {
    not_built("BfSelectBuffer");
}
void BfSetCaseFlag(bool) {
    not_built("BfSetCaseFlag");
}
void BfDeleteKey(TextIn) {
    not_built("BfDeleteKey");
}
void BfClearBuffer() {
    not_built("BfClearBuffer");
}
void BFPINT(TextIn, int) {
    not_built("BFPINT");
}
void BFPREA(TextIn, float) {
    not_built("BFPREA");
}
void BFPTXT(TextIn, TextIn) {
    not_built("BFPTXT");
}
void BFPIVC(TextIn, int, std::span<const int>) {
    not_built("BFPIVC");
}
void BFPRVC(TextIn, int, std::span<const float>) {
    not_built("BFPRVC");
}
void BFPTVC(TextIn, int, TextsIn) {
    not_built("BFPTVC");
}
void BFGINT(TextIn, int&) {
    not_built("BFGINT");
}
void BFGREA(TextIn, float&) {
    not_built("BFGREA");
}
void BFGTXT(TextIn, TextOut) {
    not_built("BFGTXT");
}
void BFGIVC(TextIn, int, int, int&, std::span<int>) {
    not_built("BFGIVC");
}
void BFGRVC(TextIn, int, int, int&, std::span<float>) {
    not_built("BFGRVC");
}
void BFGTVC(TextIn, int, int, int&, TextsOut) {
    not_built("BFGTVC");
}
void BFGNVL(TextIn, int&) {
    not_built("BFGNVL");
}

} // namespace quav
