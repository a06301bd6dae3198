#include "services/output/status.h"

#include "platform/not_built.h"

namespace quav {

void MSGSST(TextIn, TextIn, int, int) {
    not_built("MSGSST");
}
bool MSGSER() {
    not_built("MSGSER");
}
void MSGSGT(int&, int&) {
    not_built("MSGSGT");
}
void MSGSNM(TextOut, TextOut) {
    not_built("MSGSNM");
}
void MSGSRP(int) {
    not_built("MSGSRP");
}
void MSGTRC(TextIn, TextIn, TextIn) {
    not_built("MSGTRC");
}
void MSGTST(TextIn, int) {
    not_built("MSGTST");
}
void MSGTGT(TextIn, int&) {
    not_built("MSGTGT");
}
void MsgSetStatus(std::string_view, std::string_view, int, int) {
    not_built("MsgSetStatus");
}
int MsgStatusCode() {
    not_built("MsgStatusCode");
}
int MsgStatusKind() {
    not_built("MsgStatusKind");
}
void MsgReportStatus(int) {
    not_built("MsgReportStatus");
}
void MsgTrace(std::string_view, std::string_view, std::string_view) {
    not_built("MsgTrace");
}

} // namespace quav
