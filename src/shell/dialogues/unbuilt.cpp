/*
 * Answers six main commands, from CHANGE to SELECT, with nothing but the message that they are not
 * implemented.
 */
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"

namespace quav {

void MCCHNG() {
    tell_not_implemented("CHANGE");
}
void MCCREA() {
    tell_not_implemented("CREATE");
}
void MCDEFI() {
    tell_not_implemented("DEFINE");
}
void MCDELE() {
    tell_not_implemented("DELETE");
}
void MCPRNT() {
    tell_not_implemented("PRINT");
}
void MCSLCT() {
    tell_not_implemented("SELECT");
}

} // namespace quav
