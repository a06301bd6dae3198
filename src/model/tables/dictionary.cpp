#include "model/tables/dictionary.h"

#include "platform/not_built.h"

namespace quav {

void QVCCCT(int&) {
    not_built("QVCCCT");
}
std::vector<CheckParameter> check_parameters(TextIn) {
    not_built("check_parameters");
}

} // namespace quav
