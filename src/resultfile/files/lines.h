#pragma once
#include "services/text/editing.h"

#include <cstdint>
#include <string>
#include <string_view>

// What the library prints on its own unit.

namespace quav {

/// Writes a line on the library's print unit; without a text an empty one.
void library_line(std::string_view line = {});
/// The block that ends a failed call: " *** ERROR RETURN FROM ..." and the error flag in so many columns.
void error_return(std::string_view routine, std::int64_t flag, int width);
/// Tells of an error in the library's message log and, marked, on the page that the program prints.
void report_error(std::string line);
/// The same with the text of an I/O status.
void report_io_error(int iostat);

} // namespace quav
