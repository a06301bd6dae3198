#include "services/output/pages.h"

#include "platform/not_built.h"

namespace quav {

void INIPRT() {
    not_built("INIPRT");
}
void INIUNI(int) {
    not_built("INIUNI");
}
void INIPAG(int, int, int, bool) {
    not_built("INIPAG");
}
void MAIHDG(TextsIn, int, bool) {
    not_built("MAIHDG");
}
void SUBHDG(TextsIn, int, bool) {
    not_built("SUBHDG");
}
void TABHDG(TextsIn, int) {
    not_built("TABHDG");
}
int GETPGL() {
    not_built("GETPGL");
}
int GETLNU() {
    not_built("GETLNU");
}
void SETLNU(int) {
    not_built("SETLNU");
}
void SETPGM(int) {
    not_built("SETPGM");
}
void WRLINE(TextIn) {
    not_built("WRLINE");
}
void WRSCR(TextIn) {
    not_built("WRSCR");
}
void CHGPAG(int) {
    not_built("CHGPAG");
}
void CHGSCR(int) {
    not_built("CHGSCR");
}
void NEWPAG(int, int) {
    not_built("NEWPAG");
}
void NEWSCR(int, int) {
    not_built("NEWSCR");
}
void PAGERR(TextIn, TextIn, int) {
    not_built("PAGERR");
}

} // namespace quav
