#include "services/system/settings.h"
#include "platform/not_built.h"

namespace quav {
void SETTNG(TextIn, TextIn, TextByMode) {
    not_built("SETTNG");
}
void load_site_configuration() {
    not_built("load_site_configuration");
}
void SITCFG(TextIn, TextIn, TextsOut, int, int&) {
    not_built("SITCFG");
}
void WRDLST(TextIn, TextIn, int, TextOut) {
    not_built("WRDLST");
}
bool LETCAS() {
    not_built("LETCAS");
}
void MEMSIZ(TextIn, int&) {
    not_built("MEMSIZ");
}
void ENVVAL(TextIn, TextOut) {
    not_built("ENVVAL");
}
} // namespace quav
