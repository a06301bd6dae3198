/*
 * Satisfies the linker for the catalogue, key, record and field routines with bodies that read no
 * argument and do nothing but pass their own name to not_built.
 */
#include "database/fields.h"
#include "database/keyorders.h"
#include "database/keys.h"
#include "database/layout.h"
#include "database/records.h"
#include "database/tables.h"
#include "platform/not_built.h"

namespace quav {
// The signatures here repeat those of tables.h, and tables.cpp defines the same functions, so a
// program can link one of the two sources but not both.
void DSTAB(int&, TextIn, int, TextIn) {
    not_built("DSTAB");
}
void DSFLD(int&, TextIn, int, ByMode<int>, int, int, int, TextIn) {
    not_built("DSFLD");
}
void DEFDYN(int&, TextIn, int, TextIn) {
    not_built("DEFDYN");
}
// No return statement stands behind the call, so a function with a result, such as this one,
// depends on not_built not coming back; if it did, the behavior would be undefined.
int dynamic_kind(int) {
    not_built("dynamic_kind");
}
void clear_dynamic_kinds() {
    not_built("clear_dynamic_kinds");
}
void DSFLDL(int, int, int, int&, int&, int&, int&) {
    not_built("DSFLDL");
}
std::span<std::int32_t> DSFLDA(int, int, int) {
    not_built("DSFLDA");
}
void DSKLEN(int, int&, int&) {
    not_built("DSKLEN");
}
void DSICTB(Expect, int, int&) {
    not_built("DSICTB");
}
void DSICFL(Expect, int, int&) {
    not_built("DSICFL");
}
void DSICAD(int, int, int&) {
    not_built("DSICAD");
}
void DSICKY(int, int, int, bool, int, int&) {
    not_built("DSICKY");
}
void DSRECN(int, int&, int&) {
    not_built("DSRECN");
}
void DSRECV(int, int, std::span<const int>, std::span<const int>, int&, int&) {
    not_built("DSRECV");
}
void DSRECD(int, int) {
    not_built("DSRECD");
}
void DSADAD(int, int, int&) {
    not_built("DSADAD");
}
void DSADIX(int, int, int, int, int&) {
    not_built("DSADIX");
}
void DSFNDC(int, int, TextIn, int&, int&) {
    not_built("DSFNDC");
}
void DSFNDI(int, int, int, int&, int&) {
    not_built("DSFNDI");
}
void DSKIA1(int, int, int, std::span<const int>, int, int&, int&) {
    not_built("DSKIA1");
}
void DSSORT(int, int, int, int) {
    not_built("DSSORT");
}
void store_key_orders(Directory&) {
    not_built("store_key_orders");
}
bool catalogue_is_sound(Directory&) {
    not_built("catalogue_is_sound");
}
} // namespace quav
