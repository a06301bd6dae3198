#pragma once
#include "resultfile/files/parameters.h"
#include "resultfile/records/groups.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

// What all reading routines share: their own view of the transfer errors, and integers and names from a file.

namespace quav {

/// Keeps the errors of the transfers in one call to that call: they begin without one and leave none behind.
class Transfers {
public:
    Transfers() { library.IERR = 0; }
    ~Transfers() { library.IERR = 0; }
    Transfers(const Transfers&) = delete;
    Transfers& operator=(const Transfers&) = delete;
    bool failed() const { return library.IERR < 0; }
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

/// The address of the next record of a chain stands before each of its records.
std::int64_t read_chain(const DataGroup& group, std::int64_t address);

/// The line that ends a call with an error.
void failed_call(std::string_view routine, int status);
/// " IDGR:" and so on: how messages name what was asked for.
std::string references_text(std::span<const std::int64_t> references);

} // namespace quav
