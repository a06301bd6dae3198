#include "femodel/resultsfile.h"

#include "services/output/messages.h"

namespace quav {

namespace {
bool results_file_read = false;
}

void VALVQN(TextIn mode, bool& available) {
    if (mode == "INQUIRE") {
        available = results_file_read;
    } else if (mode == "SET") {
        results_file_read = available;
    } else {
        MSGPUT("Programming error detected by VALVQN");
        MSGPUT("Unrecognised option: $$$$$$$$$$$$$$$$$$$$$$$$");
        MSGFTX(mode);
        MSGUSE(2);
    }
}

void NOVQN() {
    MSGPUT("Command is interrupted because the VQN-file is not available.");
    MSGPUT("Have you remembered to use READ VQN-DIRECT-ACCESS ??");
    MSGUSE(1);
}

} // namespace quav
