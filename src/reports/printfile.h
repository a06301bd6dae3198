#pragma once
#include "services/text/text.h"

// Where reports go: to the screen, or to pages in the print file.

namespace quav {

/// Sets the table printer up. Reports go to the screen until the user sends them to the print file.
/// @param name  of the print file, without ".LIS"
void set_up_printing(TextIn prefix, TextIn name);

/// Carries out SET PRINT: destination, print file or the width of its pages. What the user chose comes from the
/// parameter store.
void set_print();

/// Closes the print file and tells the user if it is not complete.
void close_print_file();

} // namespace quav
