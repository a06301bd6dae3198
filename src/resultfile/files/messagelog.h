#pragma once
#include "services/text/text.h"

#include <cstdint>
#include <span>

// The library's message log, KELDOR.MLG in the current folder. It is kept only when a unit is set for it, which this
// program does not do; its lines then go to the library's print unit.

namespace quav {

/// Unit on which the log is written; 0: there is none.
inline int message_log_unit = 0;

/// Records an error text of the file routines, dated.
void CMSG00(TextIn TEXT);
/// The same for a text in 8-byte words, of which each holds four characters in its first half.
/// @param NCH  characters, at most 60
void CMSG00(std::span<const std::int64_t> TEXT, int NCH);
/// Records a text without a date.
void MSGA00(TextIn TEXT);
/// Does nothing but say so. Programs that use the library may still call it.
void MSGW00();

} // namespace quav
