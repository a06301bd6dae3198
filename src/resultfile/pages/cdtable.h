#pragma once
#include <cstdint>
#include <vector>

namespace quav {

/// A CD area: its words, and where the next one handed out will lie.
struct CdArea {
    std::vector<std::int64_t> words;
    std::int64_t next = 1;
};
/// All CD areas by number, set up once by `OPEN00`.
extern std::vector<CdArea> cd_areas;

} // namespace quav
