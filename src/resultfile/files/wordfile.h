#pragma once
#include "services/system/blockfile.h"
#include "services/text/text.h"

#include <cstdint>
#include <span>

// Direct-access files of 8-byte words, which count from 0 here. Failures are I/O statuses.

namespace quav {

/// How a file is opened, and what the catalogue answers of it.
enum FileStatus : int {
    status_without_data = 0, ///< answer: an old file that holds nothing
    status_new = 1,
    status_old = 2,
    status_unknown = 3, ///< as an answer: a file that holds data
    status_empty = 4,   ///< answer only
    status_scratch = 5,
    status_read = 6,
};

struct WordFile {
    BlockFile blocks;
    bool swapped = false; ///< written by a machine of the other byte order: what is read is turned round
};

/// Opens a file in one of the modes of `FileStatus`; `size` is its length in whole words.
int CioOpen(int mode, WordFile& file, std::int64_t& size, TextIn name);
int CioClose(WordFile& file);
/// Returns when what was written is on the disk.
int CioCommit(WordFile& file);
/// Writes or reads words from a position on: the number of words moved, fewer at the end of the file, negative for a
/// failure.
std::int64_t CioWrite(WordFile& file, std::int64_t position, std::span<const std::int64_t> words, int& error);
std::int64_t CioRead(const WordFile& file, std::int64_t position, std::span<std::int64_t> words, int& error);

} // namespace quav
