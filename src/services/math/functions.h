#pragma once
#include <span>
#include <string_view>

// Constants and functions for expressions that a user writes, found by name, each with a line of help.

namespace quav {

struct ExprConstant {
    std::string_view name;
    double value;
    std::string_view help;
};
struct ExprFunction {
    std::string_view name;
    double (*routine)(std::span<const double> arguments);
    std::string_view help;
};
std::span<const ExprConstant> expr_constants();
std::span<const ExprFunction> expr_functions();
/// Called for what they do; the result is the status.
std::span<const ExprFunction> expr_procedures();

/// Status that the last function left. With the first two errors the function returned infinity.
enum ExprStatusCode { expr_ok = 0, expr_wrong_count = 1000, expr_outside_domain = 1001, expr_infinite = 1002 };
int ExprStatus();

double ExprGamma(double x);
/// Upper incomplete gamma function.
double ExprIncGamma(double a, double x);
/// Random number from 0 to below 1.
double ExprUniform();
/// Random integer from 1 to x; -1 when x is below 1.
double ExprRandInt(double x);
/// Starts the random numbers from a seed; 0 takes the time.
void ExprSeed(int seed);

} // namespace quav
