/*
 * Supplies what user-written expressions can call: tables of names, each with a routine over a
 * span of doubles. Table entries mostly go through one template that resets the shared status,
 * checks the argument count and then the domain, and only then computes; a refused call gives
 * infinity. The status and the three random words sit in one object for the whole program, so a
 * caller reads ExprStatus before the next call overwrites it. The Expr routines for gamma and
 * random numbers can also be called directly and then leave the status alone.
 */
#include "services/math/functions.h"

#include "services/math/integers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <ctime>
#include <limits>

namespace quav {

namespace {

using Arguments = std::span<const double>;
constexpr double infinity = std::numeric_limits<double>::infinity();
constexpr double pi = 3.141592653589793;
constexpr double normal_cut_off = 38; // beyond it the density is too small to be kept

// Until ExprSeed is called, the random words start from these fixed values, so each run of the
// program draws the same numbers.
struct State {
    int status = expr_ok;
    std::uint32_t s1 = 1043618065; // of the random numbers
    std::uint32_t s2 = 1043618066;
    std::uint32_t s3 = 1043618067;
} state;

constexpr auto everywhere = [](Arguments) { return true; };

/// A function of N arguments (0: one or more) with its domain.
template <std::size_t N, auto Formula, auto InDomain = everywhere>
double function(Arguments x) {
    // Clears what an earlier call left. Formula runs after this and may set expr_infinite itself,
    // which then stays for the caller to read.
    state.status = expr_ok;
    // The count comes before the domain because the domain checks index x without looking at its
    // size.
    if (N == 0 ? x.empty() : x.size() != N) {
        state.status = expr_wrong_count;
    } else if (!InDomain(x)) {
        state.status = expr_outside_domain;
    }
    return state.status == expr_ok ? Formula(x) : infinity;
}

/// For functions whose result may be infinite: tells it by the status.
double finite_or_told(double result) {
    if (std::isinf(result)) state.status = expr_infinite;
    return result;
}

double normal_density(double x) {
    return std::abs(x) > normal_cut_off ? 0 : std::exp(-x * x / 2) / std::sqrt(2 * pi);
}

/// Abramowitz and Stegun, 26.2.17
double normal_distribution(double x) {
    // The polynomial gives the upper tail Q for the absolute value of x, and symmetry does the
    // rest: -1.96 returns Q = 0.024998, while 1.96 returns 1 - Q = 0.975002. At 0 the formula only
    // comes near 0.5, so that value is returned directly.
    if (x > normal_cut_off) return 1;
    if (x < -normal_cut_off) return 0;
    if (x == 0) return 0.5;
    constexpr double p = 0.2316419;
    constexpr double b1 = 0.31938153, b2 = -0.356563782, b3 = 1.781477937, b4 = -1.821255978, b5 = 1.330274429;
    const double t = 1 / (1 + p * std::abs(x));
    const double Q = normal_density(x) * t * (b1 + t * (b2 + t * (b3 + t * (b4 + t * b5))));
    return x < 0 ? Q : 1 - Q;
}

/// Abramowitz and Stegun, 26.2.23
double normal_fractile(double prob) {
    if (prob == 0.5) return 0;
    constexpr double c0 = 2.515517, c1 = 0.802853, c2 = 0.010328;
    constexpr double d1 = 1.432788, d2 = 0.189269, d3 = 0.001308;
    // Works on the smaller tail, so 0.025 and 0.975 share t = 2.7162 and x = 1.9604, and only the
    // sign differs. prob must lie strictly between 0 and 1, as the logarithm of 0 would make t
    // infinite; the table's domain checks see to that.
    const double t = std::sqrt(-2 * std::log(std::min(prob, 1 - prob)));
    const double x = t - (c0 + t * (c1 + t * c2)) / (1 + t * (d1 + t * (d2 + t * d3)));
    return prob < 0.5 ? -x : x;
}

// These five comparisons are false for a NaN, which therefore counts as outside the domain.
constexpr auto within_one = [](Arguments x) { return x[0] >= -1 && x[0] <= 1; };
constexpr auto positive = [](Arguments x) { return x[0] > 0; };
constexpr auto not_negative = [](Arguments x) { return x[0] >= 0; };
constexpr auto probability = [](Arguments x) { return x[0] > 0 && x[0] < 1; };
constexpr auto has_deviation = [](Arguments x) { return x[2] > 0; };

// Written by hand because the template reads N = 0 as one or more arguments, whereas this one
// takes none.
double random(Arguments x) {
    state.status = x.empty() ? expr_ok : expr_wrong_count;
    return x.empty() ? ExprUniform() : infinity;
}

// Where truncated_integer yields no value, a positive x becomes the largest int and anything else,
// NaN included, becomes 0.
int to_integer(double x) {
    return truncated_integer(x).value_or(x > 0 ? std::numeric_limits<int>::max() : 0);
}

// The result is the status itself, so 0 means that the seed was taken; with a wrong count the
// random words stay as they were.
double set_seed(Arguments x) {
    state.status = x.size() == 1 ? expr_ok : expr_wrong_count;
    if (state.status == expr_ok) ExprSeed(to_integer(x[0]));
    return state.status;
}

constexpr ExprConstant constants[] = {
    {"pi", pi, ""},
    {"e", 2.718281828459045, ""},
    {"deg", 57.29577951308232, "Radians*deg = Degrees"},
    {"goldr", 1.618033988749895, "Golden ratio"},
};

// Lambdas without captures serve as template arguments, so each entry is a plain function pointer.
// frac uses floor and int cuts towards zero: -1.25 gives 0.75 and -1. mod takes the sign of its
// first argument: mod(7,-2) = 7 - (-2)*(-3) = 1. gamma admits 0 in its domain and reports the
// infinite result through the status.
constexpr ExprFunction functions[] = {
    {"abs", function<1, [](Arguments x) { return std::abs(x[0]); }>, "abs(x) : absolute value of x"},
    {"acos", function<1, [](Arguments x) { return std::acos(x[0]); }, within_one>,
     "acos(x) : arccosinus function for x in [-1,1], returning radians"},
    {"asin", function<1, [](Arguments x) { return std::asin(x[0]); }, within_one>,
     "asin(x) : arcsinus function for x in [-1,1], returning radians"},
    {"atan", function<1, [](Arguments x) { return std::atan(x[0]); }>,
     "atan(x) : arctangens function, returning radians"},
    {"cos", function<1, [](Arguments x) { return std::cos(x[0]); }>, "cos(x) : cosinus function at x radians"},
    {"exp", function<1, [](Arguments x) { return std::exp(x[0]); }>, "exp(x) : exponential function (or use e^x)"},
    {"frac", function<1, [](Arguments x) { return x[0] - std::floor(x[0]); }>, "frac(x) : decimal fraction"},
    {"gamma", function<1, [](Arguments x) { return finite_or_told(ExprGamma(x[0])); }, not_negative>,
     "gamma(x) : Gamma function"},
    {"ingamma", function<2, [](Arguments x) { return finite_or_told(ExprIncGamma(x[0], x[1])); }, not_negative>,
     "ingamma(a,x) : Complem. incomplete gamma fct.. gamma(a) = ingamma(a,0)"},
    {"int", function<1, [](Arguments x) { return std::trunc(x[0]); }>, "int(x) : integer part"},
    {"irnd", function<1, [](Arguments x) { return ExprRandInt(x[0]); }>,
     "irnd(x) : random integer from 1 to (integer) x"},
    {"log", function<1, [](Arguments x) { return std::log(x[0]); }, positive>, "log(x) : natural logarithm"},
    {"log10", function<1, [](Arguments x) { return std::log10(x[0]); }, positive>, "log10(x) : logarithm with base 10"},
    {"max", function<0, [](Arguments x) { return *std::max_element(x.begin(), x.end()); }>,
     "max(x1,x2,...) : the maximum of one or more values"},
    {"min", function<0, [](Arguments x) { return *std::min_element(x.begin(), x.end()); }>,
     "min(x1,x2,...) : the minimum of one or more values"},
    {"mod",
     function<2, [](Arguments x) { return x[0] - x[1] * std::trunc(x[0] / x[1]); },
              [](Arguments x) { return x[1] != 0; }>,
     "mod(x1,x2) : x1 modulus x2 = x1 - int(x1/x2) * x2"},
    {"normaldens", function<3, [](Arguments x) { return normal_density((x[0] - x[1]) / x[2]) / x[2]; }, has_deviation>,
     "normaldens(x,mean,stdv) : Density function for Normal distribution"},
    {"normaldist", function<3, [](Arguments x) { return normal_distribution((x[0] - x[1]) / x[2]); }, has_deviation>,
     "normaldist(x,mean,stdv) : Distribution function for Normal distribution"},
    {"normalinv",
     function<3, [](Arguments x) { return x[1] + x[2] * normal_fractile(x[0]); },
              [](Arguments x) { return has_deviation(x) && probability(x); }>,
     "normalinv(prob,mean,stdv) : Fractile in normal distribution"},
    {"rand", random, "rand() : random number between 0 and 1"},
    {"sin", function<1, [](Arguments x) { return std::sin(x[0]); }>, "sin(x) : sinus function at x radians"},
    {"stdnormdens", function<1, [](Arguments x) { return normal_density(x[0]); }>,
     "stdnormdens(x) : Standard normal density function"},
    {"stdnormdist", function<1, [](Arguments x) { return normal_distribution(x[0]); }>,
     "stdnormdist(x) : Standard normal distribution function"},
    {"stdnorminv", function<1, [](Arguments x) { return normal_fractile(x[0]); }, probability>,
     "stdnorminv(prob) : Fractile in standard normal distribution"},
    {"sqrt", function<1, [](Arguments x) { return std::sqrt(x[0]); }, not_negative>, "sqrt(x) : square root"},
    {"tan", function<1, [](Arguments x) { return std::tan(x[0]); }>, "tan(x) : tangens function at x radians"},
};

constexpr ExprFunction procedures[] = {
    {"setseed", set_seed, "setseed(x) : set seed for random generator to x"},
};

} // namespace

std::span<const ExprConstant> expr_constants() {
    return constants;
}

std::span<const ExprFunction> expr_functions() {
    return functions;
}

std::span<const ExprFunction> expr_procedures() {
    return procedures;
}

int ExprStatus() {
    return state.status;
}

// Moves x into 1 to 2 by the rule gamma(x+1) = x*gamma(x), collecting the factors, then applies a
// polynomial in x - 1. For 5 the factor is 4*3*2 = 24 and the polynomial at 2 gives 0.999998,
// hence 23.999952. For 0 the first division makes the factor infinite.
double ExprGamma(double x) {
    constexpr double overflow = 172;
    // Also keeps the second loop finite: at 1e300, subtracting 1 would not change x.
    if (x < 0 || x > overflow) return infinity;
    double factor = 1;
    for (; x < 1; x += 1) factor /= x;
    for (; x > 2; x -= 1) factor *= x - 1;
    constexpr std::array b = {-0.577191652, 0.988205891, -0.897056937, 0.918206857,
                              -0.756706078, 0.482199394, -0.193527818, 0.035868343};
    const double y = x - 1;
    double sum = 0;
    for (std::size_t i = b.size(); i-- > 0;) sum = (sum + b[i]) * y;
    return factor * (1 + sum);
}

double ExprIncGamma(double a, double x) {
    constexpr double no_argument = 1e-100;
    constexpr double accuracy = 1e-8;
    constexpr int most_terms = 100;
    if (std::abs(x) < no_argument) return ExprGamma(a);
    const double power = std::pow(x, a);
    if (std::isinf(std::exp(-x)) || std::isinf(power)) return infinity;

    // The continued fraction 1/(x + (1 - a)/(1 + 1/(x + (2 - a)/(1 + 2/(x + ...))))), term by term.
    double A_before = 1, A = 0, B_before = 0, B = 1;
    double fraction = 0;
    for (int n = 1; n <= most_terms; ++n) {
        // For a = 3, x = 4 the fractions run 1/4, 1/2, 5/12, 4/10, 26/64; the sixth numerator is 3
        // - 3 = 0, so nothing changes and the result is 64*exp(-4)*26/64 = 26*exp(-4).
        const double numerator = n == 1 ? 1 : n % 2 == 0 ? n / 2 - a : (n - 1) / 2;
        const double denominator = n % 2 == 1 ? x : 1;
        const double A_next = denominator * A + numerator * A_before;
        const double B_next = denominator * B + numerator * B_before;
        A_before = A;
        B_before = B;
        A = A_next;
        B = B_next;
        if (B == 0) return infinity;
        const double change = std::abs(A / B - fraction);
        fraction = A / B;
        // The change is measured relative to the fraction, or as it is when the fraction is 0. If
        // 100 terms do not settle it, the result is infinity.
        if (change <= accuracy * (fraction == 0 ? 1 : std::abs(fraction))) return power * std::exp(-x) * fraction;
    }
    return infinity;
}

double ExprUniform() {
    constexpr std::uint32_t low_part = 1U << 30;
    state.s3 = 129 * state.s3 + 907633385;
    // Splitting at bit 30 leaves room for carries within 32 bits.
    const std::uint32_t low2 = state.s2 % low_part;
    const std::uint32_t high2 = state.s2 / low_part;
    std::uint32_t low = state.s1 % low_part + low2;
    std::uint32_t high = state.s1 / low_part + high2;
    if (low >= low_part) {
        low += low2;
        high += high2;
    }
    const auto reduce_high = [&] {
        if (high < 4) return;
        // Four high units are 2^32, which is replaced by 99: high 5, low 10 become 1 and 109. A
        // carry from low can bring high back to 4, so this runs twice.
        high -= 4;
        low += 99;
    };
    reduce_high();
    if (low >= low_part) {
        low -= low_part;
        ++high;
    }
    reduce_high();
    state.s1 = state.s2;
    state.s2 = high * low_part + low;
    // The largest 32-bit value divided by 2^32 still lies below 1, and a double holds it exactly.
    return std::ldexp(static_cast<double>(state.s3 ^ state.s2), -32);
}

double ExprRandInt(double x) {
    const int n = to_integer(x);
    // For n = 3 the product lies from 0 to below 3, so floor plus 1 gives 1, 2 or 3. With n below
    // 1 no random number is used up.
    return n < 1 ? -1 : std::floor(ExprUniform() * n) + 1;
}

void ExprSeed(int seed) {
    // This reseeds the C library's generator for the whole program, and the numbers for a given
    // seed depend on that library's rand.
    std::srand(seed != 0 ? static_cast<unsigned>(seed) : static_cast<unsigned>(std::time(nullptr)));
    state.s1 = static_cast<std::uint32_t>(std::rand());
    state.s2 = static_cast<std::uint32_t>(std::rand());
    state.s3 = static_cast<std::uint32_t>(std::rand());
}

} // namespace quav
