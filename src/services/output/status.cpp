/*
 * Keeps one pending status and a trace switch for the whole program. MSGSST stores the status, the
 * query routines read it without changing it, and MSGSRP turns its kind into a severity for the
 * buffered lines and then resets it. With the switch on, MSGSST and MSGTRC also add a line to the
 * message buffer.
 */
#include "services/output/status.h"

#include "services/output/messages.h"

namespace quav {

namespace {

struct PendingStatus {
    Text<40> module;
    Text<40> routine;
    int code = 0;
    int kind = status_ok;
};
struct StatusAndTrace {
    PendingStatus pending;
    int trace = 0;
};
StatusAndTrace state;

// A blank name is left out together with its lead words, so no line ends in a bare "in" or "set
// by".
void append_origin(TextIn module, TextIn routine) {
    if (!routine.blank()) {
        MSGAPP(1, "set by");
        MSGAPP(1, routine);
    }
    if (!module.blank()) {
        MSGAPP(1, "in");
        MSGAPP(1, module);
    }
}

} // namespace

void MSGSST(TextIn module, TextIn routine, int code, int kind) {
    if (state.trace != 0) {
        MSGPUT(kind == status_error     ? "ERROR (status"
               : kind == status_warning ? "WARNING(status"
               : kind == status_ok      ? "OK (status"
                                        : "UNKNOWN (status");
        MSGAIN(1, code);
        MSGAPP(0, ")");
        append_origin(module, routine);
    }
    state.pending = {module, routine, code, kind};
}

bool MSGSER() {
    return state.pending.kind == status_error;
}

void MSGSGT(int& code, int& kind) {
    code = state.pending.code;
    kind = state.pending.kind;
}

void MSGSNM(TextOut module, TextOut routine) {
    module = state.pending.module;
    routine = state.pending.routine;
}

// The status is cleared last because its kind selects the severity; level -1 clears it too. A kind
// outside the three is issued like status_ok.
void MSGSRP(int level) {
    const MessageLayout layout = message_layout();
    if (level == -1)
        MSGCLR();
    else if (state.pending.kind == status_error)
        MSGUSE(level > 2 ? layout.ierr : layout.ierr + severity_with_box);
    else if (state.pending.kind == status_warning)
        MSGUSE(level > 1 ? layout.iwar : layout.iwar + severity_with_box);
    else
        MSGUSE(level != 0 ? 0 : severity_with_box);
    state.pending = {};
}

void MSGTRC(TextIn module, TextIn routine, TextIn text) {
    if (state.trace == 0) return;
    MSGPUT("TRACE:");
    if (!text.blank()) MSGAPP(1, text);
    append_origin(module, routine);
}

void MSGTST(TextIn mode, int value) {
    if (mode.at(1) == 'S' || mode.at(1) == 's') state.trace = value;
}

// For a mode with another first letter, value keeps what the caller put in.
void MSGTGT(TextIn mode, int& value) {
    if (mode.at(1) == 'S' || mode.at(1) == 's') value = state.trace;
}

void MsgSetStatus(std::string_view module, std::string_view routine, int code, int kind) {
    MSGSST(module, routine, code, kind);
}

int MsgStatusCode() {
    return state.pending.code;
}

int MsgStatusKind() {
    return state.pending.kind;
}

void MsgReportStatus(int level) {
    MSGSRP(level);
}

void MsgTrace(std::string_view module, std::string_view routine, std::string_view text) {
    MSGTRC(module, routine, text);
}

} // namespace quav
