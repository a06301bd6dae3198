#include "services/text/editing.h"

#include "platform/not_built.h"

namespace quav {

std::string edit_integer(std::int64_t, int, int) {
    not_built("edit_integer");
}
std::string edit_fixed(double, int, int) {
    not_built("edit_fixed");
}
std::string edit_exponent(double, int, int, int, int) {
    not_built("edit_exponent");
}
std::string edit_general(double, int, int, int, int) {
    not_built("edit_general");
}
std::optional<std::string> edit_real(TextIn, double) {
    not_built("edit_real");
}
int read_real(TextIn, double&) {
    not_built("read_real");
}
int read_integer(TextIn, int&) {
    not_built("read_integer");
}

} // namespace quav
