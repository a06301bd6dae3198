#pragma once

namespace quav {

/// Writes the default settings into a new database.
void QVCMAS(int& status);

/// Resets what does not outlive a run when an existing database is opened: element scope tags, number labels.
void RSTTAG(int& status);

} // namespace quav
