#pragma once

namespace quav {

// The I/O statuses that the program itself gives; 0 is success. `IOSTXT` has the texts of all.
inline constexpr int io_record_overflow = 66;   ///< a line or record is longer than its file allows
inline constexpr int io_record_too_short = 67;  ///< a record holds less than was asked for
inline constexpr int io_bad_record_number = 25; ///< a record number below 1
inline constexpr int io_not_open = 26;          ///< the unit is not connected
inline constexpr int io_bad_unit = 32;          ///< a unit number below 0
inline constexpr int io_wrong_access = 31;      ///< text, records and direct access do not mix on a unit
inline constexpr int io_bad_name = 43;          ///< a file name that the system cannot have
inline constexpr int io_bad_keyword = 45;       ///< an unknown status or form word
inline constexpr int io_no_access = 600;
inline constexpr int io_exists = 601;
inline constexpr int io_not_found = 602;
inline constexpr int io_too_many_open = 603;
inline constexpr int io_bad_structure = 605; ///< the lengths around an unformatted record are wrong
inline constexpr int io_read_only = 607;     ///< read-only, or another run has the file open for writing
inline constexpr int io_disk_full = 608;
inline constexpr int io_end_of_file = 613;
inline constexpr int io_bad_number = 616;     ///< a field that holds no number
inline constexpr int io_system_errors = 1000; ///< what has no status of its own: this plus the system's number

/// The I/O status of a system error number; 0 for 0.
int io_status(int system_error);

} // namespace quav
