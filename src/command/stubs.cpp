/*
 * Stands in for the command language where it is not built: each function only passes its own name
 * to not_built, so a call reports which entry point was reached. No input is read, no state is
 * kept and no output argument is set. NXTCOM, MATALT, NXTINT and others are also defined in the
 * working sources with the same signatures, so one program can link either those or these, not
 * both. A signature changed there has to be changed here as well.
 */
#include "command/alternatives.h"
#include "command/help.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/values.h"
#include "platform/not_built.h"

namespace quav {

void GETPAR(TextIn, bool&) {
    not_built("GETPAR");
}
// There is no return statement, here or in the other functions with a result. This is valid only
// as long as not_built never comes back, since running off the end of such a function is undefined
// behaviour.
TextIn ITEM() {
    not_built("ITEM");
}
void ECHPRM(int, TextIn) {
    not_built("ECHPRM");
}
void MSGLIN(TextIn) {
    not_built("MSGLIN");
}
void GETLIN(int, std::string&, bool&, int&) {
    not_built("GETLIN");
}
void FULLOG(TextIn) {
    not_built("FULLOG");
}
void PUTTXT(TextIn) {
    not_built("PUTTXT");
}
void NEWTRY(int) {
    not_built("NEWTRY");
}

void NXTCOM(int&, TextIn, TextsIn, int) {
    not_built("NXTCOM");
}
void NXTALT(int&, int, TextIn, TextsIn, int) {
    not_built("NXTALT");
}
void ALTINT() {
    not_built("ALTINT");
}
void ALTREA() {
    not_built("ALTREA");
}
void ALTTXT() {
    not_built("ALTTXT");
}
int ALTGTI() {
    not_built("ALTGTI");
}
float ALTGTR() {
    not_built("ALTGTR");
}
void ALTGTT(TextOut, int&) {
    not_built("ALTGTT");
}
void ALTDFR(float) {
    not_built("ALTDFR");
}
void NXTNDF() {
    not_built("NXTNDF");
}
void NXTSDF() {
    not_built("NXTSDF");
}
int MATALT(TextIn, TextsIn, int) {
    not_built("MATALT");
}
bool ABBCHK(TextIn, TextIn) {
    not_built("ABBCHK");
}
void PRMTXT(TextOut, int&, TextIn, TextIn, bool) {
    not_built("PRMTXT");
}

void NXTINT(int&, int, TextIn) {
    not_built("NXTINT");
}
void NXTREA(float&, float, TextIn) {
    not_built("NXTREA");
}
void NXTTXT(TextOut, int&, TextIn, TextIn) {
    not_built("NXTTXT");
}
void TXTCAS(TextIn) {
    not_built("TXTCAS");
}
double TXTNUM(TextIn, int&) {
    not_built("TXTNUM");
}
float TXTRVL(TextIn, int&) {
    not_built("TXTRVL");
}
int TXTIVL(TextIn, int&) {
    not_built("TXTIVL");
}
void REASHW(TextOut, float) {
    not_built("REASHW");
}

void JNLSET(int) {
    not_built("JNLSET");
}
void LOGON() {
    not_built("LOGON");
}
void LOGOFF() {
    not_built("LOGOFF");
}
void LOGCLS() {
    not_built("LOGCLS");
}
void LOGCOM() {
    not_built("LOGCOM");
}
void CMFOPN(int, TextIn) {
    not_built("CMFOPN");
}
void CMFSTA(int, int) {
    not_built("CMFSTA");
}
void CMFEND() {
    not_built("CMFEND");
}
bool INTRAC() {
    not_built("INTRAC");
}
bool TRMNAT() {
    not_built("TRMNAT");
}
bool FRCEXT(TextIn) {
    not_built("FRCEXT");
}
// The name is written out by hand in each body, so renaming a function means changing its string
// too.
CommandFile open_command_file(int, TextIn, TextIn, TextIn, bool, int&) {
    not_built("open_command_file");
}
bool command_file_failed() {
    not_built("command_file_failed");
}
bool person_answers() {
    not_built("person_answers");
}

void CMDINI(int, int, int, int) {
    not_built("CMDINI");
}
void HLPADD(TextIn, void (*)(TextIn), int&) {
    not_built("HLPADD");
}
void HLPMNU() {
    not_built("HLPMNU");
}
void DBFASK(TextIn, TextOut, TextOut, TextOut, bool&, int&) {
    not_built("DBFASK");
}
void StatusListLaunch(int&) {
    not_built("StatusListLaunch");
}

} // namespace quav
