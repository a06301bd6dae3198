#include "model/tables/loadkey.h"

#include "platform/not_built.h"

namespace quav {

void CONCBR(int, TextByMode, TextByMode, TextByMode) {
    not_built("CONCBR");
}
void FNDPAR(TextIn, TextIn, TextIn, int&) {
    not_built("FNDPAR");
}
void FOCPAR(TextIn, TextIn, TextIn, int, int, int&, int&) {
    not_built("FOCPAR");
}
void CMLVAL(int, float, int&, int, int, std::span<int>, std::span<float>, std::span<float>) {
    not_built("CMLVAL");
}

} // namespace quav
