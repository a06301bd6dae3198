#pragma once
#include "services/text/text.h"

#include <string>
#include <string_view>

// Message boxes, and the windows "Message" and "Print". In a run without these windows a box writes its caption and
// text to standard error and returns at once, and the lines of the "Print" window go to standard output.

namespace quav {

enum BoxKind : int { box_information = 100, box_warning = 101, box_error = 102, box_help = 110 };

/// Opens both windows; their titles begin with the caption.
void open_text_windows(const std::string& caption);
/// Forgets them: the desktop is gone.
void close_text_windows();

void WINBOX(int kind, TextIn text);

/// Sets the flag to 1 when there is a "Message" window, else to 0.
void MSGWNQ(int& flag);
/// Adds a line to the "Message" window.
void MSGWNL(TextIn text);
/// Adds the first `n` characters of a text as a line to the "Print" window.
void PRTWNL(TextIn text, int n);

/// Mode 0 queues a line, a positive mode writes the queued lines to the message unit, a negative one does nothing.
void WINLIN(int mode, TextIn text);
void MsgQueueAdd(std::string_view text);
/// Writes the queued lines to the message unit and empties the queue; a kind that is no box kind leaves them.
void MsgQueueOut(int kind);

} // namespace quav
