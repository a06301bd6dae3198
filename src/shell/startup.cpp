#include "shell/startup.h"

#include "services/output/fatal.h"
#include "services/run/program.h"
#include "services/system/options.h"
#include "services/system/registry.h"
#include "services/text/helpers.h"
#include "services/text/numbers.h"
#include "shell/mainprogram.h"

#include <cstdio>
#include <fcntl.h>
#include <string>
#include <unistd.h>
#include <vector>

namespace quav {

namespace {

int exit_status = 0;

void AppMain() {
    Text<15> name;
    Text<50> title;
    Text<15> version;
    Text<15> text4;
    Text<15> text5;
    Text<15> date;
    QVPRID(name, title, version, text4, text5, date);
    Text<15> header;
    int ignored = 0;
    OPTTXT("HEADER", header, ignored);
    TXTCNV(header, "Upper");
    if (header.blank()) header = "SHORT";
    bool go = false;
    PRGSTA(name, title, version, text4, text5, date, header, go);
    if (go) exit_status = QVMAIN(name, version, date);
    PRGEND(name);
}

void QVREGS() {
    CBRVER(QVPRID);
    int ignored = 0;
    CBREG(AppMain, "AppMain", ignored);
}

bool option_is(const char* option, const char* word) {
    int ignored = 0;
    const auto value = option_text(option, ignored);
    return value && StrEqualNoCase(*value, word);
}

/// A channel that the caller closed leads nowhere: the first file opened would take its place, and what is meant for the
/// screen would be written into it.
void connect_closed_channels() {
    for (const int channel : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        if (fcntl(channel, F_GETFD) == -1) open("/dev/null", O_RDWR); // the lowest free descriptor is this one
}

/// Options that the command line does not give have these values.
std::string default_options() {
    return "/NOHEADER /PREFIX /INTERFACE=PICK /NOFORCED /STATUS=OLD /NAME=" + std::string(program.name);
}

/// Without windows, commands are lines: typed, piped or from a file.
void settle_interface() {
    if (!option_is("INTERFACE", "PICK") && !option_is("INTERFACE", "WINDOWS")) return;
    const bool somebody_looks = isatty(STDIN_FILENO) == 1 && !option_is("RUN-MODE", "BATCH");
    if (somebody_looks) std::fputs("QUAVERTON: no display, commands are read line by line\n", stderr);
    ArgParseOne("/INTERFACE=LINE");
}

void AppStart(std::span<char* const> arguments) {
    std::vector<std::string> values = {std::string(program.name), default_options()};
    for (const char* argument : arguments) values.push_back(quoted_argument(argument));
    ArgParse(program.name, values);
    settle_interface();
    store_option("HWND", 0);
    store_option("HINST", 0);
}

} // namespace

void run_program(std::span<char* const> arguments) {
    connect_closed_channels();
    QVREGS();
    AppStart(arguments);
    AppMain();
    EXITST(exit_status);
}

} // namespace quav
