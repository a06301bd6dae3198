#include "services/output/logqueue.h"

#include "platform/not_built.h"

namespace quav {

void TBLOGM(int, TextIn) {
    not_built("TBLOGM");
}
void TbLogLines(int, std::string_view) {
    not_built("TbLogLines");
}
void TbLogEntry(int, std::string_view, int) {
    not_built("TbLogEntry");
}
const std::deque<LogEntry>& log_entries() {
    not_built("log_entries");
}

} // namespace quav
