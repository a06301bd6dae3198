#pragma once

namespace quav {

/// Queues the lines of a message of the picture window; the caller issues them. A number without a message ends the
/// run.
void PICMSG(int number);

} // namespace quav
