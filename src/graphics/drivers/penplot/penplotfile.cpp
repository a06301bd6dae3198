/*
 * Collects steps word by word in a buffer of 200 reals and writes it whenever it is full, even in
 * the middle of a step. An end step fills the last record with zeros and adds the trailers. Unit
 * and buffer are kept from plot to plot, so opening the same unit again simply goes on.
 */
#include "graphics/drivers/penplot/penplotfile.h"

#include "services/system/units.h"
#include "services/text/editing.h"

namespace quav {

void PenPlotFile::open(int unit) {
    constexpr int opening = 6;
    constexpr int output_unit = 6;
    if (unit == unit_) return;
    if (!ended_) {
        write_line(output_unit, " **IRREGULAR OPEN CALL ENCOUNTERED TO PLOT FILE:" + edit_integer(unit, 5));
        put(0, 0, end);
    }
    unit_ = unit;
    filled_ = 0;
    ended_ = false;
    put(0, static_cast<float>(unit), opening);
}

void PenPlotFile::put(float x, float y, int code) {
    constexpr int highest_step = 31;
    for (const float word : {x, y, static_cast<float>(code)}) put_word(word);
    if (code <= highest_step) return;
    while (filled_ > 0) put_word(0);
    put_trailer();
    put_trailer();
    backspace_unit(unit_); // a plot that follows keeps one of the two
    // This has to come after the trailers, since each full record in `put_word` clears the flag.
    ended_ = true;
}

bool PenPlotFile::failed() const {
    return write_failure(unit_) != 0;
}

void PenPlotFile::put_word(float word) {
    record_[filled_++] = word;
    if (filled_ < record_.size()) return;
    write_record(unit_, std::as_bytes(std::span(record_))); // a failure is remembered for `failed`
    filled_ = 0;
    ended_ = false;
}

void PenPlotFile::put_trailer() {
    for (std::size_t i = 1; i <= record_.size(); ++i) put_word(-static_cast<float>(i));
}

} // namespace quav
