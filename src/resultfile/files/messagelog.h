#pragma once
#include "services/text/text.h"

namespace quav {

/// Records an error text of the file routines in the library's message log.
void CMSG00(TextIn TEXT);

} // namespace quav
