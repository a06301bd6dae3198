#include "resultfile/files/messagelog.h"

#include "resultfile/files/lines.h"

namespace quav {

void CMSG00(TextIn TEXT) {
    library_line(" ROUTINE CMSG00 CALLED:");
    library_line(" " + TEXT.str());
}

} // namespace quav
