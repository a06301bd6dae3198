/*
 * Turns an error number and its parameters into a message, prints it and decides whether the run
 * goes on. DSERRO looks the number up in `errors`, message builds the lines from the entry, and
 * the Class of the entry then chooses between printing with a return to the caller and ending in
 * stop. There a dump is written before the lines are printed and the databases are dealt with, and
 * the flag `stopping` catches a second fatal error raised on the way. DSSTOP is for callers that
 * cannot go on after an error for which DSERRO would return.
 */
#include "database/errors.h"

#include "database/dump.h"
#include "database/file.h"
#include "database/system.h"
#include "services/output/boxes.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace quav {
namespace {

// Decides both the first line of the message and the outcome. After information, table and field
// errors the caller goes on; programming and internal errors end the run in stop.
enum class Class { information, table, field, programming, internal };

// The text is a view, so it has to refer to storage that lasts, as the literals in the table do.
struct Error {
    int number;
    Class kind;
    /// Lines. A run of "$" takes the next parameter, "@" the caller's text, "#" what the I/O status says that is the
    /// first parameter.
    std::string_view text;
};

// DSERRO takes the first entry with a matching number, so a number must not appear twice; the
// order of the entries does not matter. Runs of "$" are filled from left to right across all lines
// of a text, which makes their order part of the agreement with the callers: -31 takes the table
// number first and the upper limit second. A run is also the width of its column, so it must be
// long enough for the largest value expected.
constexpr Error errors[] = {
    {-2, Class::internal,
     "Incorrect computed goto branching or\n"
     "other error which should not occur"},
    {-3, Class::internal, "Addressing error  $$$$$$$$$$$$  $$$$$$$$$$$$"},
    {-4, Class::internal,
     "Illegal value of parameter JNALLO = $$$$\n"
     "JNALLO*JNBYIN is not divisible by JNBYRE and JNBYDP\n"
     "JNBYIN = $$$$    JNBYRE = $$$$    JNBYDP = $$$$"},
    {-6, Class::internal,
     "JLNPAG has to be dividable by JLNFRC\n"
     "JLNPAG = $$$$$$$$ and JLNFRC = $$$$$$$$"},
    {-9, Class::information,
     "Failed to ALLOCATE space\n"
     "Requested RECORD size = $$$$$$$$$$$$ would exceed\n"
     "max. DIRECTORY size MSDIR = $$$$$$$$$$$$ integer words"},
    {-10, Class::information,
     "Failed to ALLOCATE space\n"
     "Insufficient contiguous FREE PAGES in DS COMMON block\n"
     "Size of requested area = $$$$$$$$$$$$ integer words"},
    {-11, Class::information,
     "Failed to OPEN DATABASE file\n"
     "@\n"
     "#"},
    {-12, Class::information,
     "Failed to ALLOCATE DISC SPACE for DATABASE file\n"
     "@\n"
     "#"},
    {-13, Class::information,
     "Failed to READ from DATABASE file\n"
     "@\n"
     "#"},
    {-14, Class::information,
     "Failed to WRITE to DATABASE file\n"
     "@\n"
     "#"},
    {-15, Class::information,
     "Failed to CLOSE DATABASE file\n"
     "@\n"
     "#"},
    {-16, Class::information,
     "Failed to OPEN DATABASE file\n"
     "@\n"
     "File is not a DATABASE file created by DS"},
    {-17, Class::information,
     "Failed to OPEN DATABASE file\n"
     "@\n"
     "DATABASE file has to be converted\n"
     "DATABASE file version = $$$$$$  DS version = $$$$$$"},
    {-18, Class::information,
     "Failed to OPEN DATABASE file\n"
     "@\n"
     "Illegal parameter value in DATABASE file\n"
     "Parameter:  NBYIN  NBYRE  NBYDP  NALLO  NGBTS  LNPAG\n"
     "DATABASE:   $$$$$  $$$$$  $$$$$  $$$$$  $$$$$  $$$$$\n"
     "Required:   $$$$$  $$$$$  $$$$$  $$$$$  $$$$$  $$$$$"},
    {-19, Class::information,
     "DATABASE file\n"
     "@\n"
     "has previously NOT BEEN CLOSED properly\n"
     "DATABASE file may be incorrect or incomplete\n"
     "No. times opened = $$$$$$ and closed = $$$$$$"},
    {-21, Class::programming,
     "Number of bytes per INTEGER do not correspond\n"
     "Initialization value = $$$$ and compiled value = $$$$"},
    {-22, Class::programming,
     "Number of bytes per REAL do not correspond\n"
     "Initialization value = $$$$ and compiled value = $$$$"},
    {-23, Class::programming,
     "Number of bytes per DOUBLE PRECISION do not correspond\n"
     "Initialization value = $$$$ and compiled value = $$$$"},
    {-24, Class::programming, "MCDIR = $$$$$$$$ has to be positive"},
    {-25, Class::programming,
     "MCDIR = $$$$$$$$ is too large\n"
     "Size of DS COMMON block control table = $$$$$$$$$$$$\n"
     "would exceeds size of DS COMMON block = $$$$$$$$$$$$"},
    {-26, Class::programming, "MXDIR = $$$$$$$$ has to be positive"},
    {-27, Class::programming, "Illegal value of xxSTAT = $$$$"},
    {-28, Class::programming, "DBUNI = $$$$$$$$ has to be positive"},
    {-29, Class::programming, "DBUNI = $$$$$$$$ is already in use"},
    {-30, Class::programming, "Illegal value of PARAM = $$$$"},
    {-31, Class::table, "IDTAB = $$$$$$$$ is out of range 1 to $$$$$$$$"},
    {-32, Class::table, "IDTAB = $$$$$$$$ has already been defined"},
    {-33, Class::table, "IDTAB = $$$$$$$$ is undefined"},
    {-34, Class::table,
     "Illegal value of INIST = $$$$$$$$\n"
     "IDTAB = $$$$$$$$"},
    {-35, Class::table,
     "Illegal value of @\n"
     "New value $$$$$$$$ =/ $$$$$$$$ Old value\n"
     "IDTAB = $$$$$$$$"},
    {-36, Class::programming, "IDTAB = $$$$$$$$ is out of range 1 to $$$$$$$$"},
    {-37, Class::programming, "IDTAB = $$$$$$$$ is undefined"},
    {-38, Class::programming, "Illegal value of JSORT = $$$$$$$$"},
    {-39, Class::programming,
     "Illegal value of MSDIR = $$$$$$$$$$$$\n"
     "is greater than 2**(8*JNBYIN-JNGBTS-1)\n"
     "JNBYIN = $$$$    JNGBTS = $$$$"},
    {-40, Class::programming, "Record $$$$$$$$$$ Page $$$$$$$$ is not available"},
    {-41, Class::programming, "IDFLD = $$$$$$$$ is out of range 1 to $$$$$$$$"},
    {-42, Class::programming, "IDFLD = $$$$$$$$ is undefined"},
    {-44, Class::field, "\"CALL DSTAB\" before \"CALL DSFLD\""},
    {-45, Class::field,
     "Illegal value of KDFLD = $$$$$$$$\n"
     "IDFLD = $$$$$$$$"},
    {-46, Class::field,
     "Illegal value of LBLCK = $$$$$$$$ < 2\n"
     "IDFLD = $$$$$$$$ is \"KEY\" or \"dynamic\" kind"},
    {-47, Class::field,
     "Illegal value of IKTAB = $$$$$$$$ =/ JNONE\n"
     "IDFLD = $$$$$$$$ is not \"KEY\" or \"dynamic\" kind"},
    {-48, Class::field,
     "Illegal value of LBLCK = $$$$$$$$ =/ JNONE\n"
     "IDFLD = $$$$$$$$ is not \"KEY\" or \"dynamic\" kind"},
    {-49, Class::field,
     "Illegal value of LAFLD = $$$$$$$$ < 1\n"
     "IDFLD = $$$$$$$$ is \"fixed length array\" kind"},
    {-50, Class::field,
     "Illegal value of LAFLD = $$$$$$$$ =/ JNONE\n"
     "IDFLD = $$$$$$$$ is not \"fixed length array\" kind"},
    {-51, Class::field,
     "LSFLD = $$$$$$$$ is out of range 1 to $$$$$$$$\n"
     "IDFLD = $$$$$$$$ is \"character string KEY\" kind"},
    {-52, Class::field,
     "Illegal value of LSFLD = $$$$$$$$ < 1\n"
     "IDFLD = $$$$$$$$ is \"fixed length character\" kind"},
    {-53, Class::field,
     "Illegal value of LSFLD = $$$$$$$$ =/ JNONE\n"
     "IDFLD = $$$$$$$$ is not \"fixed length character\" kind"},
    {-54, Class::field,
     "Illegal value of @\n"
     "New value $$$$$$$$ =/ $$$$$$$$ Old value\n"
     "IDFLD = $$$$$$$$"},
    {-55, Class::field, "IDFLD = $$$$$$$$ is out of range 1 to $$$$$$$$"},
    {-56, Class::field, "IDFLD = $$$$$$$$ has already been defined"},
    {-57, Class::field, "IDFLD = $$$$$$$$ is undefined"},
    {-59, Class::field,
     "Variable length FIELD must be last in TABLE\n"
     "Detected at IDFLD = $$$$$$$$"},
    {-60, Class::information,
     "$$$$$$ TABLE and FIELD description errors detected\n"
     "DIRECTORY DBUNI = $$$$$$$$ and IDDIR = $$$$$$$$ CLOSED"},
    {-61, Class::programming,
     "DIRECTORY DBUNI = $$$$$$$$ and IDDIR = $$$$$$$$\n"
     "DIRECTORY ALREADY defined on DATABASE file"},
    {-62, Class::programming,
     "DIRECTORY DBUNI = $$$$$$$$ and IDDIR = $$$$$$$$\n"
     "IDDIR = $$$$$$$$ is out of range 1 to $$$$$$$$"},
    {-63, Class::programming,
     "DIRECTORY DBUNI = $$$$$$$$ and IDDIR = $$$$$$$$\n"
     "DIRECTORY NOT defined on DATABASE file"},
    {-64, Class::programming,
     "Creating DIRECTORY DBUNI = $$$$$$$$ and IDDIR = $$$$$$$$\n"
     "Too many DIRECTORIES in COMMON maximum is $$$$$$$$"},
    {-65, Class::programming,
     "No DIRECTORY to be processed\n"
     "on DATABASE file DBUNI = $$$$$$$$"},
    {-66, Class::programming,
     "DIRECTORY DBUNI = $$$$$$$$ and IDDIR = $$$$$$$$\n"
     "DIRECTORY is already OPEN"},
    {-67, Class::programming,
     "DIRECTORY DBUNI = $$$$$$$$ and IDDIR = $$$$$$$$\n"
     "DIRECTORY is NOT OPEN"},
    {-69, Class::programming, "Sorry - DIRECTORY copying not implemented"},
    {-71, Class::programming,
     "No current DIRECTORY\n"
     "Use \"CALL DSDIRO\" or \"CALL DSDIRC\" first"},
    {-72, Class::programming, "IAREC = $$$$$$$$$$$$$$$$ is out of range"},
    {-74, Class::programming,
     "Attempt to access deleted RECORD\n"
     "IDTAB = $$$$$$$$ and IAREC = $$$$$$$$$$$$"},
    {-75, Class::programming,
     "No RECORD with this address\n"
     "IDTAB = $$$$$$$$ and IAREC = $$$$$$$$$$$$"},
    {-76, Class::programming,
     "IDTAB = $$$$$$$$ and IAREC = $$$$$$$$$$$$ mismatch\n"
     "RECORD at given address has IDTAB = $$$$$$$$"},
    {-81, Class::programming,
     "Use \"CALL DSRECV\"\n"
     "IDTAB = $$$$$$$$ is \"variable length\" kind"},
    {-82, Class::programming,
     "Use \"CALL DSRECN\"\n"
     "IDTAB = $$$$$$$$ is \"fixed length\" kind"},
    {-83, Class::programming, "IDFLD = $$$$$$$$ is not \"variable length\" kind"},
    {-84, Class::programming, "IDFLD = $$$$$$$$ does not belong to IDTAB = $$$$$$"},
    {-85, Class::programming,
     "Illegal value of ASZFLD($$) = $$$$$$$$\n"
     "IDFLD = $$$$$$$$"},
    {-86, Class::programming, "$$$$ is incorrect value of NVFLD - should be $$$$"},
    {-87, Class::programming,
     "IDFLD = $$$$$$$$ is repeated\n"
     "in location $$ and $$ of AIDFLD array"},
    {-89, Class::programming, "Illegal value of JDIRCT = $$$$$$$$"},
    {-90, Class::programming, "Illegal value of JKSIGN = $$$$$$$$"},
    {-91, Class::programming,
     "IXKEY = $$$$$$$$ is out of range 1 to $$$$$$$$\n"
     "IDTAB = $$$$$$$$"},
    {-92, Class::programming, "IDFLD = $$$$$$$$ is not a KEY"},
    {-93, Class::programming, "IDFLD = $$$$$$$$ is not an integer KEY"},
    {-94, Class::programming, "IDFLD = $$$$$$$$ is not a character KEY"},
    {-95, Class::programming, "IDFLD = $$$$$$$$ is not an integer array KEY"},
    {-96, Class::programming,
     "Length of used character KEY variable = $$$$$$$$\n"
     "is less than declared character KEY length = $$$$$$$$\n"
     "IDTAB = $$$$$$$$ and IDFLD = $$$$$$$$"},
    {-97, Class::programming,
     "Length of used integer KEY array = $$$$$$$$ is\n"
     "less than declared integer KEY array length = $$$$$$$$\n"
     "IDTAB = $$$$$$$$ and IDFLD = $$$$$$$$"},
    {-98, Class::programming, "KEY IDFLD = $$$$$$$$ is not sorted"},
    {-101, Class::programming, "\"CALL DSXXXX\" is illegal"},
    {-102, Class::programming,
     "Entry point $$$$\n"
     "Illegal value of JXXX = $$$$$$$$"},
    {-103, Class::programming,
     "Argument of entry point = $$$$ is of wrong kind\n"
     "IDFLD = $$$$$$$$ cannot be accessed"},
    {-104, Class::programming,
     "Illegal array length\n"
     "Input length = $$$$$$$$ is out of range $ to $$$$$$$$\n"
     "IDTAB = $$$$$$$$ and IDFLD = $$$$$$$$"},
    {-106, Class::programming,
     "Illegal character string length\n"
     "Input length = $$$$$$$$ is out of range $ to $$$$$$$$\n"
     "IDTAB = $$$$$$$$ and IDFLD = $$$$$$$$"},
    {-110, Class::programming,
     "FIELD kind = $$$$$$$$ is not implemented\n"
     "IDFLD = $$$$$$$$ cannot be accessed"},
};

// Used when the number is not in the table; DSERRO then passes that number as the parameter. Four
// columns just hold -105, while -1000 would be shown as "****".
constexpr Error illegal_number{0, Class::internal, "Illegal error number = $$$$"};

// Column at which message text starts. The header of an information message has 16 characters, so
// the first line of its text fits behind it on the same line.
constexpr std::size_t indent = 18;
// Together with the indent this leaves 79 - 18 = 61 characters for the text of a line; the rest is
// cut off.
constexpr std::size_t line_length = 79;

/// Writes the parameters into the runs of "$", each right-justified.
std::string filled(std::string_view text, const std::vector<int>& parameters) {
    // Works on a copy and leaves its length unchanged. With too few parameters the remaining runs
    // stay visible as "$", and surplus parameters are ignored.
    std::string result(text);
    auto parameter = parameters.begin();
    std::size_t first = result.find('$');
    while (first != std::string::npos && parameter != parameters.end()) {
        // A run that reaches the end of the text gives npos, which is the largest size_t, so the
        // minimum turns it into the end of the string.
        const std::size_t last = std::min(result.find_first_not_of('$', first), result.size());
        const std::string number = std::to_string(*parameter++);
        const std::size_t width = last - first;
        // A number that does not fit is replaced by asterisks as wide as the run, so the columns
        // after it keep their places. With a run of 8, the value 42 becomes six blanks and "42",
        // and a value of nine digits becomes eight asterisks.
        result.replace(first, width,
                       number.size() > width ? std::string(width, '*')
                                             : std::string(width - number.size(), ' ') + number);
        // The replacement has the width of the run, so `last` still points just behind it and the
        // search can go on from there.
        first = result.find('$', last);
    }
    return result;
}

std::string status_text(const Error& error, int status) {
    // Status -1 while reading gets its own wording; any other pair of error and status is left to
    // IOSTXT.
    if (error.number == -13 && status == -1) return "DATABASE file is empty or incomplete";
    Text<72> text;
    IOSTXT(status, text);
    return text.str();
}

// Gives the first line of a message. An information message does not name the routine, since it
// reports a condition and not a wrong call.
std::string header(Class kind, TextIn routine) {
    const std::string name(routine.view());
    switch (kind) {
    case Class::information:
        return "%DS--------INFO:";
    case Class::table:
        return "%DS--------ERROR: TABLE description ERROR detected in " + name;
    case Class::field:
        return "%DS--------ERROR: FIELD description ERROR detected in " + name;
    case Class::programming:
        return "%DS--------FATAL: PROGRAMMING ERROR detected in " + name;
    // Leads to the return behind the switch, which also gives the function a result on every path.
    case Class::internal:
        break;
    }
    return "%DS--------FATAL: INTERNAL DS ERROR detected in " + name;
}

// Builds the finished lines: the header first, then the text of the entry, split at its line
// breaks and indented. The numbers go in before the split and the caller's text after it, so a "$"
// or a line break in that text is not interpreted.
std::vector<std::string> message(const Error& error, TextIn routine, const std::vector<int>& parameters, TextIn text) {
    std::vector<std::string> lines{header(error.kind, routine)};
    // Tells whether the next text line needs a line of its own. It starts as false for information
    // messages alone, whose first text line is joined to the header.
    bool below = error.kind != Class::information;
    const std::string all = filled(error.text, parameters);
    for (std::size_t begin = 0; begin < all.size();) {
        const std::size_t end = std::min(all.find('\n', begin), all.size());
        std::string line = all.substr(begin, end - begin);
        // Skips the line break. After the last line this is one past the size, which ends the
        // loop.
        begin = end + 1;
        // The mark counts only when it is the whole line. The status is the first parameter, or 0
        // if the caller gave none; it is read directly, not used up like the values for "$".
        if (line == "#") line = status_text(error, parameters.empty() ? 0 : parameters.front());
        // The mark is recognised at the end of a line, which covers both a line with nothing else
        // and "Illegal value of @".
        if (line.ends_with('@')) line.replace(line.size() - 1, 1, text.view());

        if (below) lines.emplace_back();
        below = true;
        // Pads either a new empty line or the header of an information message to 18 columns. The
        // longer headers are not touched by this, as `below` has already added a line under them.
        lines.back().resize(indent, ' ');
        lines.back() += line.substr(0, line_length - indent);
    }
    return lines;
}

void print(const std::vector<std::string>& lines) {
    for (const std::string& line : lines) {
        MSGPUT(line);
        MSGUSE(0);
    }
}

/// Set when the first fatal error is handled; the run then ends.
bool stopping = false;

// Ends the run after a programming or internal error. As it is declared not to return, EXITST must
// not come back either.
[[noreturn]] void stop(Class kind, const std::vector<std::string>& lines) {
    // Sets the flag and tests its old value in one step. The dump and the calls that follow it may
    // themselves report a fatal error and so arrive here again; this branch leaves out the dump
    // and DSDBFS, so the same failure cannot repeat without end.
    if (std::exchange(stopping, true)) {
        MSGPUT("%DS--------FATAL: Recursive CALL DSERRO");
        MSGUSE(5);
        print(lines);
        forget_at_stop(release_databases);
        WALK();
        EXITST(1);
    }
    // Comes first, so that the dump shows the directories as they were at the error, before the
    // calls below deal with them. Section number 0 asks for the overall dump.
    DSDMPO(database_system().dump_unit, 0);
    print(lines);
    // After an internal error the system's own data cannot be relied on, so the databases are just
    // released. After a programming error the mistake lies with the caller, and DSDBFS is called
    // instead.
    if (kind == Class::internal) {
        release_databases();
    } else {
        // The status is not looked at, because the run ends whatever it says.
        int ISTAT = 0;
        DSDBFS(0, 0, ISTAT);
    }
    WALK();
    WINBOX(box_error, "FATAL SYSTEM ERROR FROM DSERRO");
    EXITST(1);
}

} // namespace

// Returns to the caller after information, table and field errors, so the caller must handle the
// failure itself; for the other kinds it does not return. TEXT replaces the "@" of the message and
// has no effect in an entry without one.
void DSERRO(int IERR, TextIn ROUTIN, std::initializer_list<int> IPAR, TextIn TEXT) {
    const Error* error = std::ranges::find(errors, IERR, &Error::number);
    std::vector<int> parameters(IPAR);
    if (error == std::end(errors)) {
        error = &illegal_number;
        // The caller's parameters belong to a text that was not found, so they are replaced by the
        // number itself. The substitute entry is of internal kind, which means that an unknown
        // number ends the run.
        parameters = {IERR};
    }
    const std::vector<std::string> lines = message(*error, ROUTIN, parameters, TEXT);
    // This error is of information kind and would otherwise leave no dump. It is written before
    // the message is printed, and the run then goes on.
    if (IERR == -10) DSDMPO(database_system().dump_unit, 0); // it shows what fills the memory
    // The lines are built before this point because stop needs them in both of its branches.
    if (error->kind == Class::programming || error->kind == Class::internal) stop(error->kind, lines);
    print(lines);
}

// A fatal kind already ends inside DSERRO. For the kinds that return, the run ends here with the
// message printed, but without the dump, the DSDBFS call and the error box that stop would add;
// -10 still has the dump that DSERRO writes for it.
void DSSTOP(int IERR, TextIn ROUTIN, std::initializer_list<int> IPAR, TextIn TEXT) {
    DSERRO(IERR, ROUTIN, IPAR, TEXT);
    EXITST(1);
}

} // namespace quav
