#pragma once
#include "services/text/text.h"

#include <string_view>

// One pending status: a routine that fails puts its message lines into the message buffer and sets the status; its
// caller decides whether the lines are shown (MSGSRP) or dropped.

namespace quav {

enum StatusKind : int { status_ok = 0, status_warning = 1, status_error = 2 };

/// Sets the pending status; it replaces the one before.
void MSGSST(TextIn module, TextIn routine, int code, int kind);
/// Whether the pending status is an error.
bool MSGSER();
void MSGSGT(int& code, int& kind);
void MSGSNM(TextOut module, TextOut routine);
/// Issues the buffered lines with the severity of the pending status and clears it. Level -1 drops the lines, a high
/// level (above 2 for an error, above 1 for a warning, any but 0 otherwise) shows no box.
void MSGSRP(int level);

/// With the trace switch on, puts a line into the buffer; MSGSST does the same for every status.
void MSGTRC(TextIn module, TextIn routine, TextIn text);
/// Set and get the trace switch (0: off); the mode is "S".
void MSGTST(TextIn mode, int value);
void MSGTGT(TextIn mode, int& value);

void MsgSetStatus(std::string_view module, std::string_view routine, int code, int kind);
int MsgStatusCode();
int MsgStatusKind();
void MsgReportStatus(int level);
void MsgTrace(std::string_view module, std::string_view routine, std::string_view text);

} // namespace quav
