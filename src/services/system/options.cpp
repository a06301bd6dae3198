#include "services/system/options.h"
#include "platform/not_built.h"

namespace quav {
void OPTTXT(TextIn, TextOut, int&) {
    not_built("OPTTXT");
}
std::optional<std::string> option_text(std::string_view, int&) {
    not_built("option_text");
}
void OPTINT(TextIn, int&, int&) {
    not_built("OPTINT");
}
bool option_given(std::string_view) {
    not_built("option_given");
}
void store_option(std::string_view, int) {
    not_built("store_option");
}
int ArgParse(std::string_view, std::span<const std::string>) {
    not_built("ArgParse");
}
int ArgParseOne(std::string_view) {
    not_built("ArgParseOne");
}
int SetKnownArg(int, bool, std::optional<std::string_view>) {
    not_built("SetKnownArg");
}
std::string quoted_argument(std::string_view) {
    not_built("quoted_argument");
}
} // namespace quav
