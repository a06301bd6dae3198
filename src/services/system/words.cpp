/*
 * Stops the run for `Words::at`; out of line, it keeps fatal.h out of the header.
 */
#include "services/system/words.h"

#include "services/output/fatal.h"

namespace quav {

void Words::outside() {
    MSGSYS("WORDS");
}

} // namespace quav
