#pragma once
#include "services/text/text.h"

#include <optional>
#include <span>
#include <vector>

// The code-check parameter dictionary, table CCT: what each value of a result record means, a list for each check
// ("HKVPLT", "NPDSTF", ...). A new database receives it once and keeps it.

namespace quav {

/// The texts of a result record, in their order there.
namespace result_text {
enum { verdict, limit_state, local_buckling, count };
}

struct ResultText {
    const char* name;
    const char* text; ///< the dictionary keeps 72 characters
};
/// What the result records of a check hold.
struct CheckResults {
    const char* check;
    std::vector<ResultText> reals; ///< in the order of the records
    ResultText limit_state;        ///< one of their texts; without a name it says nothing
};

/// Writes the lists of all checks into a new database. `status` -1 when a record could not be made.
void QVCCCT(std::span<const CheckResults> checks, int& status);

struct CheckParameter {
    Text<8> name;
    Text<72> text;
    bool real = false; ///< a real value, else a text of 8 characters
    int index = 0;     ///< its place in the result record's reals or texts, from 1; 0 when the file names none
};

/// A check's parameters as the database holds them, in result order; empty when it has none of that name. Reads the
/// whole list: keep it while you go through results. A result's KID is a position in it that comes from the file: test
/// it first.
std::vector<CheckParameter> check_parameters(TextIn check);

/// The position of a name among them, from 1; 0 for none. Capitals count only where two names differ by them alone, as
/// "Ie" and "ie" do.
int position_of(TextIn name, std::span<const CheckParameter> parameters);

/// A parameter's value among the reals of a result record; none for a text, or when the record holds fewer.
std::optional<float> real_value(const CheckParameter& parameter, std::span<const float> reals);

} // namespace quav
