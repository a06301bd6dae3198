#include "services/system/identity.h"
#include "platform/not_built.h"

namespace quav {
void SYSIDT(TextOut, TextOut, TextOut, bool&) {
    not_built("SYSIDT");
}
void USRNAM(TextOut) {
    not_built("USRNAM");
}
void CMPNAM(TextOut) {
    not_built("CMPNAM");
}
void CPUTXT(TextOut) {
    not_built("CPUTXT");
}
void OSVTXT(TextOut) {
    not_built("OSVTXT");
}
void SYSPID(int&) {
    not_built("SYSPID");
}
void PRGNAM(TextIn, TextByMode) {
    not_built("PRGNAM");
}
bool BATCHM() {
    not_built("BATCHM");
}
void USRMOD(TextOut, bool&) {
    not_built("USRMOD");
}
void SYSREN(TextIn, TextIn, int&) {
    not_built("SYSREN");
}
void ErrnoText(int, TextOut, int) {
    not_built("ErrnoText");
}
std::optional<std::string> CurrentDir() {
    not_built("CurrentDir");
}
bool FileAccess(std::string_view, std::string_view) {
    not_built("FileAccess");
}
std::optional<std::string> DirOfPath(std::string_view) {
    not_built("DirOfPath");
}
std::optional<std::string> IniLookup(std::string_view, std::string_view, std::string_view) {
    not_built("IniLookup");
}
std::optional<std::string> HomeFolder() {
    not_built("HomeFolder");
}
std::optional<std::string> HomeBinFolder() {
    not_built("HomeBinFolder");
}
std::optional<std::string> FindProgram(bool, std::string_view) {
    not_built("FindProgram");
}
int RunProgram(std::string_view, std::string_view, std::string_view, int, int) {
    not_built("RunProgram");
}
int SpawnQuoted(std::string_view, std::string_view, int) {
    not_built("SpawnQuoted");
}
} // namespace quav
