#include "model/materials.h"

#include "platform/not_built.h"

namespace quav {

void MATPAR(int, TextByMode, std::span<int>, int&, std::span<float>, TextOut, int&) {
    not_built("MATPAR");
}
void MANMAT(TextIn, TextIn, TextByMode, int, ByMode<int>, std::span<float>, int&) {
    not_built("MANMAT");
}
void CREMTR(TextIn) {
    not_built("CREMTR");
}
void CHGMTR() {
    not_built("CHGMTR");
}
void BCMMAT(int, TextIn) {
    not_built("BCMMAT");
}

} // namespace quav
