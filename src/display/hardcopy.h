#pragma once
#include "model/settings/settings.h"
#include "services/text/text.h"

#include <string>

// The hard copy: a plot file, or later a printer. It stays open from one PLOT to the next until a setting changes.

namespace quav {

/// Fetches or stores a plot setting of the database: "PLOT-FORMAT", "PLOT-PREFIX", "PLOT-NAME", "PLOT-COLOUR" and
/// "PLOT-STATUS", which is "NEW" when the next PLOT must begin a file.
/// @param status  -1: the value is too long for the caller's text or for the database, which then keeps its own; -2: no
///                such setting
void CURPLO(Access access, TextIn key, TextByMode value, int& status);

/// The plot file's name as the user has chosen it, with the suffix of a format.
std::string plot_file_name(TextIn suffix);

/// The next pictures go to the hard copy (1), whose file is opened if need be, or to the display (0). When there can be
/// no hard copy, the user is told and they go to the display.
void OPNPLO(int mode);

/// Pictures go to the display again, and the user learns if the plot file is not complete.
void end_plot();

/// Whether the display is open or can be. The user is told when it draws into files and cannot write them.
bool display_can_open();

/// Completes and closes the hard copy, if there is one.
void close_hard_copy();

/// Whether a picture was lost in this run: a plot file could not be opened, or a file of pictures
/// is not complete.
bool plot_failed();

/// Whether the picture being drawn must do without colours.
bool monochrome_picture();

} // namespace quav
