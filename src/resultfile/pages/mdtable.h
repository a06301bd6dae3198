#pragma once
#include "resultfile/pages/mdfiles.h"

namespace quav {

/// Writes the control directory of a new file by the status word with which it is opened, which becomes "EMPTY".
void write_directory(std::int64_t number, std::int64_t IUNIT, TextIn NAME, TextOut STATUS);

} // namespace quav
