#include "services/system/words.h"

#include "platform/not_built.h"

namespace quav {

void Words::outside() {
    not_built("Words");
}

} // namespace quav
