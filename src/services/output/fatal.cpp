#include "services/output/fatal.h"

#include "services/output/messages.h"
#include "services/system/units.h"

#include <cstdlib>
#include <string>
#include <vector>

namespace quav {

namespace {

struct Stop {
    std::vector<StopWork> work;
    int input_unit = 5;
    int output_unit = 6;
    int exit_status = 0;
};
Stop state;

} // namespace

void MSGSYS(TextIn routine) {
    const MessageLayout layout = message_layout();
    const std::string stars(static_cast<std::size_t>(layout.nstars), '*');
    const std::string indent(static_cast<std::size_t>(layout.nstars + 1), ' ');
    MSGOUT(-1, layout.log_kind, stars + " SYSTEM ERROR IN ROUTINE: " + std::string(routine.view()) + " " + stars);
    Text<80> line;
    int length = 0;
    for (MSGGET(line, length); length >= 0; MSGGET(line, length)) MSGOUT(-1, layout.log_kind, indent + line.str());
    MSGOUT(-1, layout.log_kind, " ");
    MSGOUT(102, layout.log_kind, " ");
    WINDUP();
    WALK();
    EXITST(1);
}

void EXITST(int status) {
    if (state.exit_status == 0) state.exit_status = status; // the first failure counts
    // Work is off the list before it begins, so work that stops the run itself comes here again for the rest only.
    while (!state.work.empty()) {
        const StopWork work = state.work.back();
        state.work.pop_back();
        work();
    }
    // A run that could not write all its files has failed, whatever the caller thinks of it.
    if (close_units() != 0 && state.exit_status == 0) state.exit_status = 1;
    SYSXIT(state.exit_status);
}

void SYSXIT(int status) {
    std::exit(status);
}

void finish_at_stop(StopWork work) {
    forget_at_stop(work);
    state.work.push_back(work);
}

void forget_at_stop(StopWork work) {
    std::erase(state.work, work);
}

void WINDUP() {
    write_line(state.output_unit, " ***** WINDUP DUMMY ROUTINE CALLED");
}

void WALK() {
    for (const char* line : {"        ", "        ", " %PROGRAM WALKBACK BY AUXLIB:WALK:",
                             " _________________________________", "        ", " %NOT IMPLEMENTED"})
        write_line(state.output_unit, line);
}

void WLKUNI(int mode, ByMode<int> input_unit, ByMode<int> output_unit) {
    if (mode == 1) {
        state.input_unit = input_unit.get();
        state.output_unit = output_unit.get();
    } else if (mode == 2) {
        input_unit.set(state.input_unit);
        output_unit.set(state.output_unit);
    }
}

} // namespace quav
