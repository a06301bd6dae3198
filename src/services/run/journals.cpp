#include "services/run/journals.h"
#include "platform/not_built.h"

namespace quav {
void LOGOPN(TextIn, int) {
    not_built("LOGOPN");
}
void INPOPN(TextIn, int) {
    not_built("INPOPN");
}
void PRTOPN(int, TextIn, TextIn, TextIn, TextIn, int&) {
    not_built("PRTOPN");
}
void PRTCLS(int, int&) {
    not_built("PRTCLS");
}
void JNLOPN(int, TextIn, TextIn, TextIn, TextIn, int&) {
    not_built("JNLOPN");
}
void JNLHDR(int, TextIn, TextIn, TextIn, int&) {
    not_built("JNLHDR");
}
void JNLCLS(int, int&) {
    not_built("JNLCLS");
}
void IDBLCK(TextIn, TextIn, TextIn, int, TextsOut, int) {
    not_built("IDBLCK");
}
} // namespace quav
