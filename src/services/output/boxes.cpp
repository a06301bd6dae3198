#include "services/output/boxes.h"

#include "platform/not_built.h"

namespace quav {

void WINBOX(int, TextIn) {
    not_built("WINBOX");
}
void MSGWNQ(int&) {
    not_built("MSGWNQ");
}
void MSGWNL(TextIn) {
    not_built("MSGWNL");
}
void PRTWNL(TextIn, int) {
    not_built("PRTWNL");
}
void WINLIN(int, TextIn) {
    not_built("WINLIN");
}
void MsgQueueAdd(std::string_view) {
    not_built("MsgQueueAdd");
}
void MsgQueueOut(int) {
    not_built("MsgQueueOut");
}

} // namespace quav
