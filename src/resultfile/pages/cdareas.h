#pragma once
#include <cstdint>
#include <span>

// The CD areas: numbered arrays of 8-byte integers in memory, from 1 to `NCDA`, whose words count from 1. An area
// grows as it is written. Room in one is handed out from its front on. All report through `IERR`.

namespace quav {

/// Write and read `NW` words of an area from `IP` on, which advances by `NW`.
void NCDW01(std::int64_t IA, std::int64_t& IP, std::int64_t NW, std::span<const std::int64_t> ARRAY);
void NCDR01(std::int64_t IA, std::int64_t& IP, std::int64_t NW, std::span<std::int64_t> ARRAY);
/// One word of an area.
std::int64_t ICDR00(std::int64_t IA, std::int64_t IP);
/// The same for runs of 4-byte integers, two to a word, counted from 1.
void NCDW73(int IA, int& IP, int NW, std::span<const std::int32_t> IARR);
void NCDR73(int IA, int& IP, int NW, std::span<std::int32_t> IARR);

/// Sorts N pairs of 4-byte integers, the keys in one area and the values in another, by key; pairs with equal keys stay
/// in their order. The scratch areas keep what they hold. -1 for a negative key: nothing is moved.
void RDXSRT(int KEYS, int VALS, int KSCR, int VSCR, int N, int& IERR);

/// Hands out `NW` words of an area and returns the first one's position; 0 words: where the next ones will be.
std::int64_t IACD03(std::int64_t IARR, std::int64_t NW);
/// Takes back the last words handed out; words further in front stay.
void RECD03(std::int64_t IARR, std::int64_t IP, std::int64_t NW);
/// How many words an area can still take from a position on.
std::int64_t CDRM01(std::int64_t IARR, std::int64_t IP);
/// Writes one value `NW` times from `IP` on, which advances.
void CDAC01(std::int64_t IARR, std::int64_t& IP, std::int64_t NW, std::int64_t ICD);

} // namespace quav
