#include "services/output/messages.h"
#include "shell/dialogues/dialogues.h"

#include <string>

namespace quav {

namespace {

void not_implemented(TextIn command) {
    MSGPUT("MIRTO-QUAVERTON; " + std::string(Text<40>(command).view()) + ", Feature is not implemented.");
    MSGUSE(2);
}

} // namespace

void MCCHNG() {
    not_implemented("CHANGE");
}
void MCCREA() {
    not_implemented("CREATE");
}
void MCDEFI() {
    not_implemented("DEFINE");
}
void MCDELE() {
    not_implemented("DELETE");
}
void MCPRNT() {
    not_implemented("PRINT");
}
void MCSCOP() {
    not_implemented("SCOPE");
}
void MCSLCT() {
    not_implemented("SELECT");
}

} // namespace quav
