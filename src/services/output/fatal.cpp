#include "services/output/fatal.h"

#include "platform/not_built.h"

namespace quav {

void MSGSYS(TextIn) {
    not_built("MSGSYS");
}
void EXITST(int) {
    not_built("EXITST");
}
void SYSXIT(int) {
    not_built("SYSXIT");
}
void finish_at_stop(StopWork) {
    not_built("finish_at_stop");
}
void forget_at_stop(StopWork) {
    not_built("forget_at_stop");
}
void WINDUP() {
    not_built("WINDUP");
}
void WALK() {
    not_built("WALK");
}
void WLKUNI(int, ByMode<int>, ByMode<int>) {
    not_built("WLKUNI");
}

} // namespace quav
