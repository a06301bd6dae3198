#pragma once
#include "database/catalogue.h"
#include "database/pool.h"
#include "services/system/blockfile.h"

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

// A database file: pages of 4096 words of 4 bytes, little-endian, numbered from 1.
//
//     +--------+-----------------+-----------+--- - -
//     | header | directory       | pages of directories and of records,
//     | 28     | entries, 23     | in any order
//     | words  | words each      |
//     +--------+-----------------+-----------+--- - -
//     page 1 and as many more as the entries need
//
// The header, by the numbers of its words:
//
//     1       2        3   4   5       6       7     8-10  11-16   17-26   27           28
//     +-------+--------+---+---+-------+-------+-----+-----+-------+-------+------------+-----------+
//     | -13579| version| 28| 23| times | times | 4096| 0   | format| layout| number of  | last page |
//     |       | 941101 |   |   | opened| closed|     |     |       |       | directories| in use    |
//     +-------+--------+---+---+-------+-------+-----+-----+-------+-------+------------+-----------+
//
// An entry:
//
//     1           2                3          4-23
//     +-----------+----------------+----------+----------------------+
//     | first page| catalogue's    | MSDIR in | name, 80 characters, |
//     | or 0      | words but pages| words    | 4 to a word          |
//     +-----------+----------------+----------+----------------------+
//
// An entry names the first of the pages, one behind the other, that hold the catalogue of its directory. The catalogue
// names the pages that hold the directory's records. Pages that no entry leads to are free.
//
// A page that is in use is never written to. What has changed goes to free pages, and writing the entry is what makes
// it the state of the file. A run that is killed at any moment so leaves the state before its last save, or after it.

namespace quav {

struct FileHeader {
    std::int32_t code_word = -13579;
    std::int32_t version = 941101;
    std::int32_t header_words = 28;
    std::int32_t entry_words = 23;
    std::int32_t opened = 1; ///< how often; as often closed when the last run ended well
    std::int32_t closed = 0;
    std::int32_t unused[4] = {4096, 0, 0, 0};
    /// Bytes of an integer, a real, a double; allocation unit and page in words, bits of a generation.
    std::array<std::int32_t, 6> format{4, 4, 8, 2, 3, 4096};
    /// Words and characters of the parts of a directory.
    std::array<std::int32_t, 10> layout{30, 16, 72, 29, 16, 72, 31, 10, 5, 1};
    std::int32_t directories = 0;
    std::int32_t last_page = 0;
};

struct DirectoryEntry {
    std::int32_t first_page = 0; ///< 0: there is no such directory
    std::int32_t block_words = 0;
    std::int32_t size = 0; ///< of its address space, in words
    std::array<std::int32_t, 20> name{};
};

static_assert(sizeof(FileHeader) == 28 * 4 && sizeof(DirectoryEntry) == 23 * 4);

/// The words of a struct that is nothing but words.
template <typename T>
std::span<const std::int32_t> words_of(const T& value) {
    return {reinterpret_cast<const std::int32_t*>(&value), sizeof(T) / 4};
}
template <typename T>
std::span<std::int32_t> words_of(T& value) {
    return {reinterpret_cast<std::int32_t*>(&value), sizeof(T) / 4};
}

/// Lets a test see every write before it happens, and every sync as one without words. What it returns, if not 0, is
/// the status with which the write or sync then fails.
using DiskWatch = std::function<int(std::int64_t word, std::span<const std::int32_t> words)>;
void watch_disk(DiskWatch watch);

class DatabaseFile {
public:
    /// Takes a file that was just opened on a unit.
    DatabaseFile(int unit, std::string name, BlockFile& file) : unit_(unit), name_(std::move(name)), file_(file) {}

    int unit() const { return unit_; }
    const std::string& name() const { return name_; }
    void set_name(std::string name) { name_ = std::move(name); }
    const FileHeader& header() const { return header_; }
    int directories() const { return header_.directories; }
    const DirectoryEntry& entry(int IDDIR) const { return entries_[static_cast<std::size_t>(IDDIR - 1)]; }

    /// Each returns an I/O status, 0 on success.
    int create(int directories);
    int read_header();
    /// Reads the entries and finds out which pages are free. `whole` is false when the file contradicts itself.
    int read_entries(bool& whole);
    /// Notes in the header that the file is open, or was closed as it should be. Closing cuts off free pages at the
    /// end.
    int count_opening();
    int count_closing();

    int read(int page, std::span<std::int32_t> words) const;
    int write(int page, std::span<const std::int32_t> words);
    int sync();
    /// Pages that hold the catalogue of a directory.
    static int catalogue_pages(const DirectoryEntry& entry);
    /// Reads the catalogue of a directory; `whole` is false when it cannot be one.
    int read_catalogue(const DirectoryEntry& entry, Catalogue& catalogue, bool& whole) const;
    /// Makes an entry the one that counts: one write within a disk sector for the first directories of a file.
    int write_entry(int IDDIR, const DirectoryEntry& entry);

    /// First of so many free pages in a row, now in use; the file grows when there are none.
    int take_pages(int count);
    void free_pages(int first, int count);

private:
    int read_at(std::int64_t word, std::span<std::int32_t> words) const;
    int write_at(std::int64_t word, std::span<const std::int32_t> words);

    int unit_;
    std::string name_;
    BlockFile& file_;
    FileHeader header_;
    std::vector<DirectoryEntry> entries_;
    std::map<int, int> free_rows_; ///< first page and number of free pages in a row; rows never touch
    int longest_row_ = 0;          ///< no row is longer
    int last_page_ = 0;
};

} // namespace quav
