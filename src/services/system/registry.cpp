#include "services/system/registry.h"
#include "platform/not_built.h"

namespace quav {
void CBREG(Routine, TextIn, int&) {
    not_built("CBREG");
}
void CBRVER(Routine) {
    not_built("CBRVER");
}
void CBFIND(TextIn, Routine&, int&) {
    not_built("CBFIND");
}
void CBCALL(TextIn) {
    not_built("CBCALL");
}
void CBCTXT(TextIn, TextOut) {
    not_built("CBCTXT");
}
void CBCTV1(TextIn, TextOut, int&) {
    not_built("CBCTV1");
}
void CBCTV2(TextIn, TextOut, int&, int&) {
    not_built("CBCTV2");
}
void CBCTX6(TextIn, TextOut, TextOut, TextOut, TextOut, TextOut, TextOut) {
    not_built("CBCTX6");
}
void CBSTAT(int, int&) {
    not_built("CBSTAT");
}
void GETVRS(TextIn, TextIn, TextOut) {
    not_built("GETVRS");
}
std::optional<std::string> CbGetVersionText(std::string_view, std::string_view) {
    not_built("CbGetVersionText");
}
void SHLCMD(TextIn) {
    not_built("SHLCMD");
}
void ShellCommand(std::string_view, bool) {
    not_built("ShellCommand");
}
} // namespace quav
