#include "services/run/program.h"
#include "platform/not_built.h"

namespace quav {
void QVPRID(TextOut, TextOut, TextOut, TextOut, TextOut, TextOut) {
    not_built("QVPRID");
}
void PRGSTA(TextIn, TextIn, TextIn, TextIn, TextIn, TextIn, TextIn, bool&) {
    not_built("PRGSTA");
}
void PRGEND(TextIn) {
    not_built("PRGEND");
}
void BANNER(int, TextIn, TextIn, TextIn, TextIn, TextIn, TextIn, TextIn) {
    not_built("BANNER");
}
void BLKLET(TextIn, char, TextsOut, int&, int) {
    not_built("BLKLET");
}
void SCRNLN(int&) {
    not_built("SCRNLN");
}
void NOPCMD() {
    not_built("NOPCMD");
}
void NOPDMP() {
    not_built("NOPDMP");
}
} // namespace quav
