#pragma once
#include "resultfile/files/parameters.h"
#include "resultfile/records/groups.h"
#include "resultfile/records/slots.h"

#include <algorithm>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

// What all reading routines share: their own view of the transfer errors, and integers and names from a file.

namespace quav {

/// The transfers of a call that only reads. They begin without an error, also while an earlier one stands, and leave
/// the error flag as they found it: it belongs to whoever writes and looks at it at the end.
class ReadingTransfers {
public:
    ReadingTransfers() { library.IERR = 0; }
    ~ReadingTransfers() { library.IERR = before_; }
    ReadingTransfers(const ReadingTransfers&) = delete;
    ReadingTransfers& operator=(const ReadingTransfers&) = delete;

private:
    std::int64_t before_ = library.IERR;
};

/// Last address of a file, those in which it goes on included: of words, or of 4-byte items.
std::int64_t last_word(int file);
std::int64_t last_item(int file);
/// Last address by which the file counts integers: tables, headers and the blocks of result sets.
std::int64_t last_integer(int file);

/// Reads integers from an address on. Nothing is read, and false answered, when the file is too short for them.
bool read_integers(int file, std::int64_t address, std::span<std::int64_t> values);
/// Reads slots of a group's table, from the file or the CD area that holds it.
bool read_slots(const DataGroup& group, std::int64_t address, std::span<std::int64_t> slots);

/// A name at the head of a set's block or of a group's header. It is a text item of which each item takes an integer's
/// room; in a file of 8-byte integers the first four bytes of each count.
struct NameItem {
    Text<8> name;
    std::int64_t items = 0; ///< integers that it takes
};
NameItem decode_name(int file, std::span<const std::int64_t> values);
std::vector<std::int64_t> encode_name(int file, TextIn name);

/// The first n reference values of a caller, at least one: a group without any finds its records by their numbers.
inline std::span<const int> given_references(std::span<const int> IREF, int n) {
    return IREF.first(std::min(IREF.size(), static_cast<std::size_t>(std::max(n, 1))));
}

/// The address of the next record of a chain stands before each of its records.
std::int64_t read_chain(const DataGroup& group, std::int64_t address);

/// Tells and counts that a call ends with an error. Of a group's destroyed records only the first ones are shown.
/// @param IDGR  the group whose record was to be read
void failed_call(std::string_view routine, int status, TextIn IDGR = {});
inline constexpr int most_destroyed_shown = 10;
/// Whether calls are traced that are told from a debug level on. Whoever traces asks first: most runs trace nothing.
inline bool traced(int level) {
    return result_files.debug >= level;
}
/// Traces a call, and a record's first values.
void trace_call(std::string_view routine, TextIn IDGR, std::span<const int> references = {});
void trace_values(TextIn IDGR, std::span<const double> values);
/// " IDGR:" and so on: how messages name what was asked for.
std::string references_text(std::span<const std::int64_t> references);

} // namespace quav
