/*
 * Writes the library's messages: plain lines and error blocks on its own print unit, and errors on
 * the message log and the program's page.
 */
#include "resultfile/files/lines.h"

#include "resultfile/files/messagelog.h"
#include "resultfile/files/parameters.h"
#include "services/output/pages.h"
#include "services/system/units.h"
#include "services/text/iotext.h"

namespace quav {

void library_line(std::string_view line) {
    write_line(static_cast<int>(library.IW), line);
}

void error_return(std::string_view routine, std::int64_t flag, int width) {
    for (int i = 0; i < 3; ++i) library_line();
    library_line(" *** ERROR RETURN FROM " + std::string(routine) + " ***");
    library_line();
    library_line("     ERROR FLAG =" + edit_integer(flag, width));
}

void report_error(std::string line) {
    CMSG00(line);
    // The mark replaces the first five characters, so callers begin with five blanks: "     INDU"
    // becomes " *** INDU".
    line.replace(0, 5, " *** ");
    WRLINE(line);
}

void report_io_error(int iostat) {
    Text<132> text;
    IOSTXT(iostat, text);
    report_error("     " + text.str());
}

} // namespace quav
