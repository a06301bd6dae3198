#include "services/text/numbers.h"

#include "platform/not_built.h"

namespace quav {

void TXTCNV(TextOut, TextIn) {
    not_built("TXTCNV");
}
void INTFMT(int, TextIn, TextOut, int, int&) {
    not_built("INTFMT");
}
void APPINT(TextOut, int, int) {
    not_built("APPINT");
}
void REAFMT(float, TextIn, TextIn, int, TextOut, int, int&) {
    not_built("REAFMT");
}
void DBLFMT(double, TextIn, TextIn, int, TextOut, int, int&) {
    not_built("DBLFMT");
}
int TXTINT(TextIn, int&) {
    not_built("TXTINT");
}
double TXTDBL(TextIn, int&) {
    not_built("TXTDBL");
}
int ABBMAT(TextIn, TextsIn, int) {
    not_built("ABBMAT");
}
void QUOTXT(TextIn, TextOut) {
    not_built("QUOTXT");
}
void INTCH4(int, TextOut) {
    not_built("INTCH4");
}
int CH4INT(TextIn) {
    not_built("CH4INT");
}
void SPLWRD(TextOut, int) {
    not_built("SPLWRD");
}

} // namespace quav
