#include "model/resultcases.h"

#include "platform/not_built.h"

namespace quav {

void MANRES(TextIn, TextIn, TextByMode, ByMode<int>, TextByMode, ByMode<int>, int&) {
    not_built("MANRES");
}
void CRERES(TextIn) {
    not_built("CRERES");
}

} // namespace quav
