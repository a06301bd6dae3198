#include "services/math/functions.h"

#include "platform/not_built.h"

namespace quav {

std::span<const ExprConstant> expr_constants() {
    not_built("expr_constants");
}
std::span<const ExprFunction> expr_functions() {
    not_built("expr_functions");
}
std::span<const ExprFunction> expr_procedures() {
    not_built("expr_procedures");
}
int ExprStatus() {
    not_built("ExprStatus");
}
double ExprGamma(double) {
    not_built("ExprGamma");
}
double ExprIncGamma(double, double) {
    not_built("ExprIncGamma");
}
double ExprUniform() {
    not_built("ExprUniform");
}
double ExprRandInt(double) {
    not_built("ExprRandInt");
}
void ExprSeed(int) {
    not_built("ExprSeed");
}

} // namespace quav
