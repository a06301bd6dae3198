#pragma once
#include "services/text/text.h"

#include <cstdint>
#include <span>
#include <string_view>

// Output files of the device drivers, by the descriptors of the system, and a pause.

namespace quav {

/// Creates or empties a file for writing and reading (the first `n` characters of the name); its descriptor, or -1 with
/// `errno`: nobody else may write it.
int FDOPEN(TextIn name, int n);
/// Writes the low byte of each of the first `n` words; 0 stands for standard output. Returns `n`; a write that fails
/// is remembered for FDCLOS.
int FDWRIT(int descriptor, std::span<const std::int32_t> characters, int n);
/// The same for characters.
int FDWRIT(int descriptor, std::string_view characters);
/// Whether a write to the descriptor has failed since it was opened.
bool write_failed(int descriptor);
/// Reads up to the next line feed, stores at most `maximum` characters and returns their number; 1 stands for
/// standard input.
int FDREAD(int descriptor, std::span<std::int32_t> characters, int maximum);
/// 0, or -1 when closing or any write to the descriptor failed: the file is not complete.
int FDCLOS(int descriptor);

/// Pauses the program: 0 stands for 1000 ms, negative and above 10000 for 10000 ms.
void SLEEPM(int milliseconds);

} // namespace quav
