#include "services/math/vectors.h"

#include "platform/not_built.h"

namespace quav {

void MATIDN(std::span<float>, int, int) {
    not_built("MATIDN");
}
void MATPRD(std::span<const float>, std::span<const float>, std::span<float>, int, int, int) {
    not_built("MATPRD");
}
void DMATPR(std::span<const double>, std::span<const double>, std::span<double>, int, int, int) {
    not_built("DMATPR");
}
void MATCPY(std::span<const float>, std::span<float>, int, int) {
    not_built("MATCPY");
}
void MATTRN(std::span<float>, int) {
    not_built("MATTRN");
}
void MATLUD(std::span<float>, std::span<int>, int, int&) {
    not_built("MATLUD");
}
void MATLUS(std::span<const float>, std::span<const int>, int, std::span<float>, std::span<const float>, int&) {
    not_built("MATLUS");
}
void MATINV(std::span<const float>, int, std::span<float>, std::span<float>, std::span<int>, int&) {
    not_built("MATINV");
}
void VCROSS(std::span<const float>, std::span<const float>, std::span<float>) {
    not_built("VCROSS");
}
void DCROSS(std::span<const double>, std::span<const double>, std::span<double>) {
    not_built("DCROSS");
}
void VNORM(std::span<const float>, int, std::span<float>) {
    not_built("VNORM");
}
void DNORM(std::span<const double>, int, std::span<double>) {
    not_built("DNORM");
}
void VDOT(std::span<const float>, std::span<const float>, int, float&) {
    not_built("VDOT");
}
void VDOTD(std::span<const double>, std::span<const double>, int, double&) {
    not_built("VDOTD");
}
float VDIST(int, std::span<const float>, std::span<const float>) {
    not_built("VDIST");
}
float MACHCN(int) {
    not_built("MACHCN");
}
float UNITYF() {
    not_built("UNITYF");
}

} // namespace quav
