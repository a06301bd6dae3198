#include "graphics/drivers/shared/plotfile.h"

#include "services/system/lowfiles.h"

namespace quav {

void PlotFile::put(std::string_view text) {
    constexpr std::size_t enough = 4096;
    for (const char c : text) {
        if (c == '\n' && column_ == 0) continue;
        waiting_ += c;
        column_ = c == '\n' ? 0 : column_ + 1;
    }
    if (waiting_.size() >= enough) flush();
}

void PlotFile::flush() {
    FDWRIT(descriptor_, waiting_);
    waiting_.clear();
}

bool PlotFile::failed() const {
    return write_failed(descriptor_);
}

} // namespace quav
