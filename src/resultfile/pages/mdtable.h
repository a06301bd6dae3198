#pragma once
#include "resultfile/pages/mdfiles.h"

#include <vector>

namespace quav {

/// All MD-files by number, set up once by `OPEN00`.
extern std::vector<MdFile> md_files;

} // namespace quav
