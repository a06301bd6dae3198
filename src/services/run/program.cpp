#include "services/run/program.h"

#include "services/output/fatal.h"
#include "services/run/journals.h"
#include "services/system/files.h"
#include "services/system/identity.h"
#include "services/system/settings.h"
#include "services/system/units.h"

#include <csignal>
#include <string>

namespace quav {
namespace {

/// Who stops reading our output, and a file that may not grow further, do not stop the run: writing then fails, as on a
/// full disk, and is reported. An empty handler does it for this program alone; an ignored signal would stay ignored in
/// those it starts.
void outlive_failed_writes() {
    struct sigaction action {};
    action.sa_handler = [](int) {};
    action.sa_flags = SA_RESTART;
    for (const int signal : {SIGPIPE, SIGXFSZ}) sigaction(signal, &action, nullptr);
}

} // namespace

void QVPRID(TextOut name, TextOut title, TextOut version, TextOut text4, TextOut text5, TextOut date) {
    name = program.name;
    title = program.title;
    version = program.version;
    text4 = "";
    text5 = "";
    date = program.release_date;
}

void PRGSTA(TextIn name, TextIn title, TextIn program_id, TextIn implementation_update, TextIn special_notes,
            TextIn release_date, TextIn header, bool& go) {
    int input = 0;
    int output = 0;
    WLKUNI(2, input, output);
    outlive_failed_writes();
    PRGNAM("PUT", name);
    load_site_configuration();
    LOGOPN(name, output);
    INPOPN(name, input);
    BANNER(output, name, title, program_id, implementation_update, special_notes, release_date, header);
    if (const std::string site = site_text("INSTALLATION"); !site.empty())
        SETTNG("PUT", "INSTALLATION", site.substr(0, 80));
    go = true;
}

void PRGEND(TextIn) {
    int input = 0;
    int output = 0;
    WLKUNI(2, input, output);
    if (write_failure(output) != 0) EXITST(1); // which tells of the incomplete log
    int iostat = 0;
    PRTCLS(output, iostat);
    Text<80> input_file;
    SETTNG("GET", "INPFILE", input_file);
    if (!input_file.blank()) FILCLS(input, iostat);
}

void SCRNLN(int& lines) {
    lines = 0;
}
void NOPCMD() {}
void NOPDMP() {}

} // namespace quav
