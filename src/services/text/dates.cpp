#include "services/text/dates.h"

#include "platform/not_built.h"

namespace quav {

void DATTIM(TextOut) {
    not_built("DATTIM");
}
void DATTM2(TextOut) {
    not_built("DATTM2");
}
void DATTXT(TextOut) {
    not_built("DATTXT");
}
void TIMTXT(TextOut) {
    not_built("TIMTXT");
}
void DATCNV(TextIn, TextOut) {
    not_built("DATCNV");
}
void DATCAL(TextIn, TextIn, TextByMode, int&) {
    not_built("DATCAL");
}
void CTMTXT(int, std::span<int>, int&) {
    not_built("CTMTXT");
}

} // namespace quav
