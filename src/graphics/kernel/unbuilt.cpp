/*
 * Defines the kernel's device, transformation, drawing, colour and text routines as bodies that do
 * nothing but hand their own name to not_built. Code that calls them can so be compiled and linked
 * without their real definitions. The two sets exclude each other: a routine defined both here and
 * elsewhere in one program breaks the link. Parameter types must match the declarations exactly,
 * because a different list makes a new overload and leaves the declared routine undefined.
 */
#include "graphics/kernel/device.h"
#include "graphics/kernel/graphics.h"
#include "platform/not_built.h"

namespace quav {

// Takes the full device code, while SELDEV and RLSDEV are given only its last two digits by the
// picture window.
void NITDEV(int) {
    not_built("NITDEV");
}
void RLSDEV(int) {
    not_built("RLSDEV");
}
void SELDEV(int) {
    not_built("SELDEV");
}
void CLRDEV(int, int) {
    not_built("CLRDEV");
}
void INQDRV(int, int&) {
    not_built("INQDRV");
}
// When the picture window opens the screen, this is called before DEVOPT and NITDEV; other devices
// go straight to NITDEV.
void NITOPT(std::span<const int>, int) {
    not_built("NITOPT");
}
void DEVOPT(std::span<const int>, int, std::span<const float>, int, TextsIn, int) {
    not_built("DEVOPT");
}
void DATDEV(std::span<int>, int, std::span<float>, int) {
    not_built("DATDEV");
}
// There is no return statement, so not_built must not come back: running off the end of a function
// that has a result is undefined.
int G1OPNF(int, TextIn) {
    not_built("G1OPNF");
}
void SETFNU(int, int) {
    not_built("SETFNU");
}
void VELK() {
    not_built("VELK");
}
void BGNPIC(int) {
    not_built("BGNPIC");
}
void ENDPIC() {
    not_built("ENDPIC");
}
void WINDW(std::span<const float, 4>) {
    not_built("WINDW");
}
void WINDW3(std::span<const float, 6>) {
    not_built("WINDW3");
}
void VPORT(std::span<const float, 4>) {
    not_built("VPORT");
}
void VPORT3(std::span<const float, 6>) {
    not_built("VPORT3");
}
void DATWIN(std::span<float, 6>) {
    not_built("DATWIN");
}
void DATVP(std::span<float, 6>) {
    not_built("DATVP");
}
void CLICTL(int) {
    not_built("CLICTL");
}
void MODTRN(int) {
    not_built("MODTRN");
}
void IDEN() {
    not_built("IDEN");
}
void XLAT(float, float) {
    not_built("XLAT");
}
void XLAT3(float, float, float) {
    not_built("XLAT3");
}
void SCAL(float, int) {
    not_built("SCAL");
}
void ROTAD(float, int) {
    not_built("ROTAD");
}
void COMP(std::span<const float, 16>) {
    not_built("COMP");
}
void SAVTRN(std::span<float, 16>) {
    not_built("SAVTRN");
}
void BGNTRN() {
    not_built("BGNTRN");
}
void ENDTRN() {
    not_built("ENDTRN");
}
// The three references are left unwritten, here as in the other conversions, so no caller may
// count on a result.
void NDCWIN(float, float, float, float&, float&, float&) {
    not_built("NDCWIN");
}
void WINNDC(float, float, float, float&, float&, float&) {
    not_built("WINNDC");
}
void USRWIN(float, float, float, float&, float&, float&) {
    not_built("USRWIN");
}
void WINUSR(int, float, float, float, float&, float&, float&) {
    not_built("WINUSR");
}
void LINE(float, float, int) {
    not_built("LINE");
}
void LINE3(float, float, float, int) {
    not_built("LINE3");
}
void POLY(std::span<const float>, std::span<const float>, int, int) {
    not_built("POLY");
}
void POLY3(std::span<const float>, std::span<const float>, std::span<const float>, int, int) {
    not_built("POLY3");
}
void MARKER(int) {
    not_built("MARKER");
}
void COTIND(int) {
    not_built("COTIND");
}
void COTRGB(int, std::span<const float>, std::span<const float>, std::span<const float>, int) {
    not_built("COTRGB");
}
void COTHLS(int, std::span<const float>, std::span<const float>, std::span<const float>, int) {
    not_built("COTHLS");
}
void CHARC(TextIn) {
    not_built("CHARC");
}
void CESCAP(char) {
    not_built("CESCAP");
}
void CSIZES(float, float) {
    not_built("CSIZES");
}
void CSIZEL(float, float) {
    not_built("CSIZEL");
}
void CSHEA(float) {
    not_built("CSHEA");
}
void SOFCHA(int) {
    not_built("SOFCHA");
}
void CFONT(int) {
    not_built("CFONT");
}
void CLANG(int) {
    not_built("CLANG");
}
void DATCHR(std::span<int>, int, std::span<float>, int) {
    not_built("DATCHR");
}
void DATCXC(TextIn, float&, int&) {
    not_built("DATCXC");
}
void DATCBX(float, float, float, int, float&, float&, std::span<float, 4>, std::span<float, 4>) {
    not_built("DATCBX");
}
// No list stands behind the reference; as in G1OPNF, control must not get past not_built.
std::vector<Driver>& drivers() {
    not_built("drivers");
}

} // namespace quav
