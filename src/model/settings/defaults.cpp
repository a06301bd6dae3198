#include "model/settings/defaults.h"

#include "platform/not_built.h"

namespace quav {

void QVCMAS(int&) {
    not_built("QVCMAS");
}
void RSTTAG(int&) {
    not_built("RSTTAG");
}

} // namespace quav
