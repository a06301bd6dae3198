#include "services/system/files.h"
#include "platform/not_built.h"

namespace quav {
void FILNAM(TextIn, TextIn, TextIn, TextOut) {
    not_built("FILNAM");
}
std::string file_name(TextIn, TextIn, TextIn) {
    not_built("file_name");
}
void FILOPN(int, TextIn, TextIn, TextIn, TextIn, TextIn, int&) {
    not_built("FILOPN");
}
void FILCLS(int, int&) {
    not_built("FILCLS");
}
void FILREN(TextIn, TextIn, int&) {
    not_built("FILREN");
}
void DAOPEN(int, TextIn, TextIn, TextIn, TextIn, int, TextIn, int&) {
    not_built("DAOPEN");
}
void DARDWR(TextIn, int, int, std::span<std::int32_t>, int, int&) {
    not_built("DARDWR");
}
void DACLOS(int, int&) {
    not_built("DACLOS");
}
void TMPFNM(TextOut) {
    not_built("TMPFNM");
}
} // namespace quav
