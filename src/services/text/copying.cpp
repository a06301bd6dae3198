/*
 * Formats numbers into a scratch text and hands over the used characters left-justified, and
 * copies lists of texts or integers.
 */
#include "services/text/copying.h"

#include "services/text/counted.h"
#include "services/text/numbers.h"

namespace quav {

namespace {

constexpr int work_length = 24;

void put_number(const Text<work_length>& number, int length, TextOut text) {
    // A text shorter than the number is filled with stars over its whole field; the leading digits
    // alone would read as a different number.
    const bool fits = text.length() >= length;
    text = fits ? std::string(number.view().substr(0, static_cast<std::size_t>(length)))
                : std::string(text.field().size(), '*');
}

} // namespace

void INTTXT(int value, TextOut text) {
    Text<work_length> number;
    int length = 0;
    INTFMT(value, "Left", number, work_length, length);
    put_number(number, length, text);
}

void REATXT(float value, int digits, TextOut text) {
    Text<work_length> number;
    int length = 0;
    REAFMT(value, "Left", "Pretty", digits, number, work_length, length);
    put_number(number, length, text);
}

void CPYCHR(TextsIn from, int n, TextsOut to) {
    for (int i = 0; i < n; ++i) to[static_cast<std::size_t>(i)] = from[static_cast<std::size_t>(i)].trimmed();
}

void CPYINT(std::span<const int> from, int n, std::span<int> to) {
    // `counted` yields nothing for n below 1 and stops the run when n passes the end of either
    // array.
    const auto values = counted(from, n, "CPYINT");
    std::copy(values.begin(), values.end(), counted(to, n, "CPYINT").begin());
}

} // namespace quav
