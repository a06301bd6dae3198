#include "services/store/keyedrecords.h"

#include "platform/not_built.h"

namespace quav {

void KRSNEW(int&, int, int, bool, int) {
    not_built("KRSNEW");
}
void KRSFRE(int&) {
    not_built("KRSFRE");
}
void KRSPUT(int, std::span<const int>, std::span<const int>, int&) {
    not_built("KRSPUT");
}
void KRSGET(int, std::span<const int>, int&, std::span<int>, bool&) {
    not_built("KRSGET");
}
void KRSFST(int, std::span<int>, int&, std::span<int>, bool&) {
    not_built("KRSFST");
}
void KRSNXT(int, std::span<int>, int&, std::span<int>, bool&) {
    not_built("KRSNXT");
}
void KRSDEL(int, std::span<const int>, int) {
    not_built("KRSDEL");
}

} // namespace quav
