#include "shell/startup.h"

#include "graphics/picwin/deviceslots.h"
#include "platform/desktop.h"
#include "services/output/boxes.h"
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
#include <sys/stat.h>
#include <unistd.h>
#include <utility>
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

/// A channel that the caller closed leads nowhere: the first file opened would take its place, and what is meant for
/// the screen would be written into it.
void connect_closed_channels() {
    for (const int channel : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        if (fcntl(channel, F_GETFD) == -1) open("/dev/null", O_RDWR); // the lowest free descriptor is this one
}

/// Options that the command line does not give have these values.
std::string default_options() {
    return "/NOHEADER /PREFIX /INTERFACE=PICK /NOFORCED /STATUS=OLD /NAME=" + std::string(program.name);
}

/// The run ends as by a fatal stop, with the database as after the last command.
void stop_without_display() {
    close_text_windows();
    std::fputs("QUAVERTON: the display is lost\n", stderr);
    EXITST(1);
}

/// Windows are for those who sit in front of them. A run that is fed with its commands has none.
void settle_desktop() {
    struct stat input {};
    const bool fed = fstat(STDIN_FILENO, &input) == 0 && (S_ISFIFO(input.st_mode) || S_ISREG(input.st_mode));
    if (fed || option_is("RUN-MODE", "BATCH") || option_is("INTERFACE", "COMMAND") || option_is("FORCED-EXIT", "ON"))
        return;
    if (auto display = open_display(stop_without_display))
        use_desktop(std::move(display));
    else if (isatty(STDIN_FILENO) == 1)
        SETDST(display_not_opened); // the first picture tells it
}

/// Without windows, commands are lines: typed, piped or from a file.
void settle_interface() {
    if ((!option_is("INTERFACE", "PICK") && !option_is("INTERFACE", "WINDOWS")) || desktop().attended()) return;
    const bool somebody_looks = isatty(STDIN_FILENO) == 1 && !option_is("RUN-MODE", "BATCH");
    if (somebody_looks) std::fputs("QUAVERTON: no display, commands are read line by line\n", stderr);
    ArgParseOne("/INTERFACE=LINE");
}

void AppStart(std::span<char* const> arguments) {
    std::vector<std::string> values = {std::string(program.name), default_options()};
    for (const char* argument : arguments) values.push_back(quoted_argument(argument));
    ArgParse(program.name, values);
    settle_desktop();
    settle_interface();
    if (option_is("INTERFACE", "PICK") || option_is("INTERFACE", "WINDOWS"))
        open_text_windows(std::string(program.name) + "  " + std::string(program.version));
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
