#pragma once
#include "resultfile/pages/mdfiles.h"

#include <vector>

namespace quav {

/// All MD-files by number, set up once by `OPEN00`.
extern std::vector<MdFile> md_files;

/// Writes the control directory of a new file by the status word with which it is opened, which becomes "EMPTY".
void write_directory(std::int64_t number, std::int64_t IUNIT, TextIn NAME, TextOut STATUS);

} // namespace quav
