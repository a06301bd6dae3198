#include "services/store/parameters.h"

#include "platform/not_built.h"

namespace quav {

void TBRSET() {
    not_built("TBRSET");
}
void XSPTXT(TextIn, TextIn, int&) {
    not_built("XSPTXT");
}
void XSPTXW(TextIn, TextIn, int&) {
    not_built("XSPTXW");
}
void XSPINT(TextIn, int, int&) {
    not_built("XSPINT");
}
void XSPREA(TextIn, float, int&) {
    not_built("XSPREA");
}
void XSPIVC(TextIn, std::span<const int>, int, int&, int&) {
    not_built("XSPIVC");
}
void XSPRVC(TextIn, std::span<const float>, int, int&, int&) {
    not_built("XSPRVC");
}
void XSPTVC(TextIn, TextsIn, int, int&, int&) {
    not_built("XSPTVC");
}
void XSGTXT(TextIn, TextOut, int&) {
    not_built("XSGTXT");
}
void XSGTXW(TextIn, TextOut, int&) {
    not_built("XSGTXW");
}
void XSGINT(TextIn, int&, int&) {
    not_built("XSGINT");
}
void XSGREA(TextIn, float&, int&) {
    not_built("XSGREA");
}
void XSGIVC(TextIn, std::span<int>, int, int&, int&) {
    not_built("XSGIVC");
}
void XSGRVC(TextIn, std::span<float>, int, int&, int&) {
    not_built("XSGRVC");
}
void XSGTVC(TextIn, TextsOut, int, int&, int&) {
    not_built("XSGTVC");
}
void TBUNDF(TextIn, int&) {
    not_built("TBUNDF");
}
void TBDEFK(TextIn) {
    not_built("TBDEFK");
}
bool TbIsDefined(TextIn) {
    not_built("TbIsDefined");
}
void XSSAFL(TextIn, int&) {
    not_built("XSSAFL");
}
void XSCAFL(TextIn, int&) {
    not_built("XSCAFL");
}
void XSSAST(TextIn, int&) {
    not_built("XSSAST");
}
void XSCAST(TextIn, int&) {
    not_built("XSCAST");
}
int TBSTAT() {
    not_built("TBSTAT");
}

} // namespace quav
