#include "services/output/messages.h"

#include "platform/not_built.h"

namespace quav {

void MESSAG(int, ByMode<int>, ByMode<int>) {
    not_built("MESSAG");
}
void MSGLOG(int, int) {
    not_built("MSGLOG");
}
void MSGSEV(int, int) {
    not_built("MSGSEV");
}
void MSGLVL(TextIn, int) {
    not_built("MSGLVL");
}
void MSGPUT(TextIn) {
    not_built("MSGPUT");
}
void MSGAPP(int, TextIn) {
    not_built("MSGAPP");
}
void MSGAIN(int, int) {
    not_built("MSGAIN");
}
void MSGARE(int, float, TextIn, int) {
    not_built("MSGARE");
}
void MSGADB(int, double, TextIn, int) {
    not_built("MSGADB");
}
void MSGOPR(int) {
    not_built("MSGOPR");
}
void MSGFTX(TextIn) {
    not_built("MSGFTX");
}
void MSGFIN(int) {
    not_built("MSGFIN");
}
void MSGFRE(float) {
    not_built("MSGFRE");
}
void MSGFDB(double) {
    not_built("MSGFDB");
}
void MSGUSE(int) {
    not_built("MSGUSE");
}
void MSGCLR() {
    not_built("MSGCLR");
}
void MSGGET(TextOut, int&) {
    not_built("MSGGET");
}
void MSGICK(int) {
    not_built("MSGICK");
}
void MSGOUT(int, int, TextIn) {
    not_built("MSGOUT");
}
void WRMLIN(TextIn) {
    not_built("WRMLIN");
}
void MsgPutText(std::string_view) {
    not_built("MsgPutText");
}
void MsgAppendText(int, std::string_view) {
    not_built("MsgAppendText");
}
void MsgAppendInt(int, int) {
    not_built("MsgAppendInt");
}
MessageLayout message_layout() {
    not_built("message_layout");
}

} // namespace quav
