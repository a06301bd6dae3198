/*
 * Gives a group of database routines bodies that do no database work, so that code calling them
 * can be linked. A call hands the routine's own name to `not_built` and touches neither the
 * current directory nor the arguments, which is why the parameters have no names. Output arguments
 * are not assigned here, so a caller must not expect a status or a number in them. A routine that
 * gets a real body elsewhere has to lose the one here, or the program would define it twice.
 */
#include "database/directories.h"
#include "database/dump.h"
#include "database/errors.h"
#include "database/file.h"
#include "database/names.h"
#include "database/pool.h"
#include "database/sets.h"
#include "database/values.h"
#include "platform/not_built.h"

#include <cstdlib>

namespace quav {


void DENMID(TextIn, int&, int&, int&, int&) {
    not_built("DENMID");
}
void DSNREC(int, int&) {
    not_built("DSNREC");
}
void DSDSTP(int&, int&) {
    not_built("DSDSTP");
}
void DEFNDK(TextIn, TextIn, int&, int&, int&) {
    not_built("DEFNDK");
}
void DENXTK(TextIn, TextIn, int&, int&, int&) {
    not_built("DENXTK");
}
void DEFOCR(TextIn, TextIn, int&, int&) {
    not_built("DEFOCR");
}
// Nothing is returned here, so `not_built` must not come back: running off the end of a function
// that returns int is undefined in C++. The next overload depends on this too and reports the same
// name.
int DEFNDR(TextIn, int, std::span<const int>, TextIn, int&) {
    not_built("DEFNDR");
}
int DEFNDR(TextIn, int, int, TextIn, int&) {
    not_built("DEFNDR");
}
void DEITER(int, int, int, int, const RecordRoutine&, int&) {
    not_built("DEITER");
}
void DESETI(int, int, int) {
    not_built("DESETI");
}
void DENREC(int, int&, int&) {
    not_built("DENREC");
}
void DEDREC(int, int) {
    not_built("DEDREC");
}
void DEIDFT(int, int&) {
    not_built("DEIDFT");
}
void DEDIDT(int&) {
    not_built("DEDIDT");
}
void DEDCID(int&) {
    not_built("DEDCID");
}
void DEGIDT(int&) {
    not_built("DEGIDT");
}
void DEDADM(int&) {
    not_built("DEDADM");
}
void DECADM(int, TextByMode, TextByMode, ByMode<int>, TextByMode, int&) {
    not_built("DECADM");
}

void DEDYIA(int, int, int, int, int, ByMode<int>, ArrayByMode<int>) {
    not_built("DEDYIA");
}
void DEDYAR(int, int, int, int, int, ByMode<int>, ArrayByMode<float>) {
    not_built("DEDYAR");
}
void DEDYAC(int, int, int, int, int, ByMode<int>, TextsByMode) {
    not_built("DEDYAC");
}
void DEDYNV(int, int, int, int&) {
    not_built("DEDYNV");
}
void DEDYRL(int, int, int) {
    not_built("DEDYRL");
}
void DEDYIF(int, int, int, int) {
    not_built("DEDYIF");
}
void DEDYDT(int&) {
    not_built("DEDYDT");
}

void DMDEFT(TextIn) {
    not_built("DMDEFT");
}
void D1BDEF(TextIn) {
    not_built("D1BDEF");
}
void DMNEW(int&) {
    not_built("DMNEW");
}
void DMADDT(int, int, int, int) {
    not_built("DMADDT");
}
void DMFIND(TextIn, int, int&, int&) {
    not_built("DMFIND");
}
void DMADDO(int, int, int, int, int) {
    not_built("DMADDO");
}

} // namespace quav
