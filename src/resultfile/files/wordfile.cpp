/*
 * Gives block files an addressing in 8-byte words. CioOpen picks the way of opening and tells the
 * length; CioWrite and CioRead turn word positions into byte positions, answer the number of words
 * moved or -1, and leave the status in error.
 */
#include "resultfile/files/wordfile.h"

#include <algorithm>

namespace quav {
namespace {

constexpr std::int64_t word_bytes = 8;
// As bytes this is 2147450880, just below 2^31.
constexpr std::size_t most_words = 0xffff000; ///< that one call moves; callers go on from there

void turn_round(std::span<std::byte> bytes) {
    // Each 4-byte half turns by itself and the halves keep their order: 1 2 3 4 5 6 7 8 becomes 4
    // 3 2 1 8 7 6 5.
    for (std::size_t i = 0; i + 4 <= bytes.size(); i += 4) std::reverse(bytes.begin() + i, bytes.begin() + i + 4);
}

} // namespace

int CioOpen(int mode, WordFile& file, std::int64_t& size, TextIn name) {
    using Mode = BlockFile::Mode;
    size = 0;
    file.swapped = false;
    int status = io_bad_keyword;
    switch (mode) {
    case status_new:
        status = file.blocks.open(name.trimmed(), Mode::create);
        break;
    case status_old:
        status = file.blocks.open(name.trimmed(), Mode::open);
        break;
    case status_unknown:
        status = file.blocks.open(name.trimmed(), Mode::open);
        // Only a missing file is created; other failures to open it stand.
        if (status == io_not_found) status = file.blocks.open(name.trimmed(), Mode::create);
        break;
    case status_scratch:
        status = file.blocks.open({}, Mode::scratch);
        break;
    case status_read:
        status = file.blocks.open(name.trimmed(), Mode::read_only);
        break;
    default:
        break;
    }
    if (status != 0) return status;
    std::int64_t bytes;
    if ((status = file.blocks.size(bytes)) != 0) {
        file.blocks.close();
        return status;
    }
    // An incomplete word at the end does not count: 20 bytes are 2 words.
    size = bytes / word_bytes;
    return 0;
}

int CioClose(WordFile& file) {
    return file.blocks.close();
}

int CioCommit(WordFile& file) {
    return file.blocks.sync();
}

std::int64_t CioWrite(WordFile& file, std::int64_t position, std::span<const std::int64_t> words, int& error) {
    words = words.first(std::min(words.size(), most_words));
    error = file.blocks.write(position * word_bytes, std::as_bytes(words));
    return error == 0 ? static_cast<std::int64_t>(words.size()) : -1;
}

std::int64_t CioRead(const WordFile& file, std::int64_t position, std::span<std::int64_t> words, int& error) {
    words = words.first(std::min(words.size(), most_words));
    error = file.blocks.read(position * word_bytes, std::as_writable_bytes(words));
    if (error == io_end_of_file) {
        std::int64_t bytes;
        if ((error = file.blocks.size(bytes)) != 0) return -1;
        // The read is repeated with only the words that are there: 20 words at 90 in a file of 100
        // give 10, and a position at or beyond the end gives 0.
        const std::int64_t left = std::clamp<std::int64_t>(bytes / word_bytes - position, 0, std::ssize(words));
        words = words.first(static_cast<std::size_t>(left));
        error = file.blocks.read(position * word_bytes, std::as_writable_bytes(words));
    }
    if (error != 0) return -1;
    if (file.swapped) turn_round(std::as_writable_bytes(words));
    return static_cast<std::int64_t>(words.size());
}

} // namespace quav
