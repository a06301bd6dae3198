#include "graphics/picwin/picwin.h"

// There is no picture window: every question is answered at the keyboard or by a command file.

namespace quav {

void PICWIN(int) {}

bool picture_window_on() {
    return false;
}

void PGSWAP(TextIn, bool& status) {
    status = false;
}

void SETDLG(int) {}

void PICCOM(int, TextOut, int& answer) {
    answer = 0;
}

void STALIN(TextIn, TextIn, TextIn) {}

void QSTALT(int, TextsIn, int, TextIn, int, bool, bool) {}

void QSTTXT(int, TextIn, int, TextIn) {}

void DEFSTA(int, TextIn, int, int) {}

void STAFLD(int, bool) {}

void OPTFLD(TextIn, int, int) {}

void OPTVAL(TextIn, TextIn, int) {}

void DRWOPT(int) {}

} // namespace quav
