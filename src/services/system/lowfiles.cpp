#include "services/system/lowfiles.h"
#include "platform/not_built.h"

namespace quav {
int FDOPEN(TextIn, int) {
    not_built("FDOPEN");
}
int FDWRIT(int, std::span<const std::int32_t>, int) {
    not_built("FDWRIT");
}
int FDWRIT(int, std::string_view) {
    not_built("FDWRIT");
}
int FDREAD(int, std::span<std::int32_t>, int) {
    not_built("FDREAD");
}
int FDCLOS(int) {
    not_built("FDCLOS");
}
void SLEEPM(int) {
    not_built("SLEEPM");
}
std::int32_t LOCADR(std::span<std::int32_t>) {
    not_built("LOCADR");
}
void MEMGET(int, std::int32_t&) {
    not_built("MEMGET");
}
void MEMREL(std::int32_t) {
    not_built("MEMREL");
}
void WRDMOV(std::int32_t, int, std::span<std::int32_t>, int, int) {
    not_built("WRDMOV");
}
} // namespace quav
