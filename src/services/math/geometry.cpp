#include "services/math/geometry.h"

#include "platform/not_built.h"

namespace quav {

void PLN3PT(std::span<const float>, std::span<const float>, std::span<const float>, float, float, bool&,
            std::span<float>) {
    not_built("PLN3PT");
}
void DPLN3P(std::span<const double>, std::span<const double>, std::span<const double>, double, double, bool&,
            std::span<double>) {
    not_built("DPLN3P");
}
void PLNNRM(std::span<const float>, std::span<const float>, float, bool&, std::span<float>) {
    not_built("PLNNRM");
}
void PNTPLN(std::span<const float>, std::span<const float>, int, std::span<float>, float&, float&) {
    not_built("PNTPLN");
}
void LINPLN(std::span<const float>, std::span<const float>, std::span<const float>, float, float, int&,
            std::span<float>, float&) {
    not_built("LINPLN");
}
void PNTLIN(std::span<const float>, std::span<const float>, std::span<const float>, int, std::span<float>, float&,
            float&) {
    not_built("PNTLIN");
}
bool LINPAR(std::span<const float>, std::span<const float>, std::span<const float>, std::span<const float>, int, float,
            float, int&) {
    not_built("LINPAR");
}
void LINLIN(std::span<const float>, std::span<const float>, std::span<const float>, std::span<const float>, int, float,
            float, float&, float&, int&) {
    not_built("LINLIN");
}
void LINLN0(std::span<const float>, std::span<const float>, std::span<const float>, std::span<const float>, int, float,
            float&, float&, int&) {
    not_built("LINLN0");
}
void PNTPRJ(std::span<const float>, std::span<const float>, float, float, std::span<float>, std::span<float>, int&) {
    not_built("PNTPRJ");
}
void PLYSHR(std::span<float>, int, float) {
    not_built("PLYSHR");
}

} // namespace quav
