#include "model/tables/nomenclature.h"

#include "platform/not_built.h"

namespace quav {

void BCMNOM(TextIn, TextIn, int, int&, TextsOut, TextsOut, TextsOut, int&) {
    not_built("BCMNOM");
}

} // namespace quav
