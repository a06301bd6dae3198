#pragma once
#include "services/text/text.h"

#include <cstdint>
#include <span>

// Reading and writing runs of values of an MD-file at an address, whatever its pages. A run that the file does not
// hold is refused as a whole. All report through `IERR`, do nothing while it is negative, and advance `IPT` by `NW`
// when they succeed.

namespace quav {

/// Reads `NW` 4-byte items from an item address. Reals are copied bit for bit: they may be characters.
void MARS02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<std::int32_t> IARR);
void MARS02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<float> ARR);
/// Reads `NW` 8-byte reals from a word address.
void MARD02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<double> ARR);
/// Reads `NW` integers of the file's own precision: 4-byte items from an item address or 8-byte ones from a word
/// address. At most 1024 of 4 bytes.
void MARI02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<std::int64_t> IARR);

/// Writes `NW` 4-byte items from an item address on.
void MAWS02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<const std::int32_t> IARR);
/// Writes `NW` integers in the file's own precision, addressed as for `MARI02`.
void MAWI02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<const std::int64_t> IARR);
/// Writes one integer `NW` times. Any failure gives `IERR` -1.
void MDCI02(std::int64_t IFILE, std::int64_t& IP, std::int64_t NW, std::int64_t I);

/// Packs a text into 4-byte items (`MODE` 1) or unpacks it (2): a header 256 NCH + NWD, then four characters an item.
/// @param NCH  characters, at most 80; 0 when the items hold no text, which then is blank
/// @param NWD  items, the header included
void TXIT02(TextByMode TEXT, std::int64_t& NCH, std::span<std::int32_t> IARR, std::int64_t& NWD, int MODE);

} // namespace quav
