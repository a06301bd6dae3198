/*
 * Shortens names to fit an addition into 8 characters and prints how many records the import
 * transferred or left out.
 */
#include "femodel/import/records.h"

#include "model/notes.h"
#include "services/output/messages.h"

#include <algorithm>

namespace quav {

std::string name_ending_in(const std::string& name, const std::string& addition) {
    constexpr std::size_t longest = 8;
    // The name "1234567A" with the addition ".2" keeps 6 characters and gives "123456.2"; a
    // shorter name stays whole.
    return name.substr(0, longest - std::min(addition.size(), longest)) + addition;
}

void tell_transferred(int count, TextIn what) {
    if (count == 0)
        MSGPUT("No " + what.str() + "s transferred");
    else
        put_counts("Transferred $$$$ " + what.str() + "(s)", {count});
    MSGUSE(0);
}

void tell_left_out(int count, TextIn what) {
    if (count == 0) return;
    put_counts("WARNING: $$$ damaged record(s) on the results file left out:", {count});
    MSGAPP(1, what);
    MSGUSE(1);
}

} // namespace quav
