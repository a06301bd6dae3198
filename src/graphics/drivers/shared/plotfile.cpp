/*
 * Collects plot text in memory, hands it to the descriptor in larger pieces, and tracks the column
 * and a write failure.
 */
#include "graphics/drivers/shared/plotfile.h"

#include "graphics/kernel/errors.h"
#include "services/system/lowfiles.h"
#include "services/text/dates.h"

#include <algorithm>
#include <array>
#include <utility>

namespace quav {

int PlotFileStatus::answer(bool failed) {
    // The flag is set only on a failure, so the first one is reported and later calls give 0.
    return failed && !std::exchange(told_, true) ? error_writing : 0;
}

void PlotFile::put(std::string_view text) {
    constexpr std::size_t enough = 4096;
    waiting_ += text;
    const std::size_t line = text.rfind('\n');
    column_ =
        static_cast<int>(line == text.npos ? static_cast<std::size_t>(column_) + text.size() : text.size() - line - 1);
    if (waiting_.size() >= enough) flush();
}

void PlotFile::put_lines(std::string_view text) {
    while (!text.empty()) {
        // Without a line feed the minimum takes the whole rest.
        const std::size_t end = std::min(text.find('\n'), text.size() - 1) + 1;
        // At column 0 a line feed is dropped: "a\n\nb" becomes "a\nb".
        if (column_ > 0 || text.front() != '\n') put(text.substr(0, end));
        text.remove_prefix(end);
    }
}

void PlotFile::flush() {
    FDWRIT(descriptor_, waiting_);
    waiting_.clear();
}

std::string date_and_time() {
    std::array<int, 24> codes{};
    int n = 0;
    CTMTXT(5, codes, n);
    std::string text;
    for (int i = 0; i < n; ++i) text += static_cast<char>(codes[static_cast<std::size_t>(i)]);
    return text;
}

int PlotFile::status() {
    return status_.answer(write_failed(descriptor_));
}

} // namespace quav
