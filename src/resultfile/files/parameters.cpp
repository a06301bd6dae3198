/*
 * Lets a caller set or inquire the library's parameters by name. IDHS00 looks a name up in the
 * table by_name, whose rows point at members of the shared object library, and separately among
 * the numbered trace switches. A set value goes straight into library, where other code reads it,
 * and show prints those settings whose row asks for it. Refused calls are told in printed lines.
 */
#include "resultfile/files/parameters.h"

#include "resultfile/files/lines.h"

#include <algorithm>
#include <string>

namespace quav {
namespace {

enum Operation : std::int64_t { set_value = 1, inquire = 2 };

/// How a parameter is shown when it is set.
enum class Echo : std::uint8_t { no, always, traced };

// The member pointer names a field of LibraryParameters without tying the row to an object; IDHS00
// applies it to library.
struct Parameter {
    std::string_view name;
    std::int64_t LibraryParameters::*value;
    bool fixed = false;   ///< can only be inquired
    bool logical = false; ///< kept as -1 and 0, given as 1 and 0
    Echo echo = Echo::no;
    std::string_view title = {};
    int width = 0;
};

using P = LibraryParameters;
constexpr Parameter by_name[] = {
    {"IERR", &P::IERR, false, false, Echo::always, "Error Flag:        IERR =", 3},
    {"IW", &P::IW, false, false, Echo::always, "Print unit:        IW     =", 6},
    {"MAXSUB", &P::MAXSUB, false, false, Echo::always, "Submatrix size:    MAXSUB =", 6},
    {"NWORK", &P::NWORK, false, false, Echo::always, "Real work area:    NWORK  =", 8},
    {"NIWORK", &P::NIWORK, false, false, Echo::always, "Integer work area: NIWORK =", 8},
    {"IPSWCD", &P::IPSWCD},
    {"IPSWMD", &P::IPSWMD},
    {"IPSWAL", &P::IPSWAL},
    {"IPSWSA", &P::IPSWSA},
    {"LENGT", &P::LENGT, false, false, Echo::always, "Buffer area:       LENGT  =", 12},
    {"NWR", &P::NWR, false, false, Echo::traced, "Buffer size:       NWR    =", 6},
    {"NMDF", &P::NMDF, true},
    {"NSF", &P::NSF, true},
    {"NCDF", &P::NCDF, true},
    {"NCDA", &P::NCDA, true},
    {"NWS", &P::NWS},
    {"NIPRL", &P::NIPRL},
    {"LENEXT", &P::LENEXT, false, false, Echo::traced, "Extended buffer:   LENEXT =", 12},
    {"NBYIN", &P::NBYIN},
    {"LMASY", &P::LMASY, false, true},
    {"LASY", &P::LASY, false, true},
    {"LZERO", &P::LZERO, false, true},
    {"IZERO", &P::IZERO},
    {"DIRTRA", &P::DIRTRA, false, false, Echo::always, "Direct transfer:   IDRTRA =", 6},
    {"FSAVE", &P::FSAVE},
    {"MEMA", &P::MEMA},
    {"MEMH", &P::MEMH},
    {"MEMR", &P::MEMR},
    {"MEMP", &P::MEMP},
    {"MEMV", &P::MEMV},
};

/// "IPSW01" to "IPSW09".
std::int64_t* numbered_switch(TextIn name) {
    const std::string_view text = name.trimmed();
    // The digit turns into an index from 0: "IPSW03" gives IPSW[2]. "IPSW00" is no switch, and the
    // size is tested first so that text[5] exists.
    if (text.size() != 6 || !text.starts_with("IPSW0") || text[5] < '1' || text[5] > '9') return nullptr;
    return &library.IPSW[static_cast<std::size_t>(text[5] - '1')];
}

void show(const Parameter& parameter, std::int64_t value) {
    const std::string indent(5, ' ');
    // LZERO has lines of its own, and as its row has no echo, the test below then ends the call.
    // When it is on, the line shows IZERO, which has to be set beforehand to appear.
    if (parameter.name == "LZERO") {
        if (value != 0)
            library_line(indent + "Zeroing of files:  IZERO  =" + edit_integer(library.IZERO, 6));
        else
            library_line(indent + "Files Not cleared: LZERO  =" + std::string(7, ' ') + "F");
    }
    if (parameter.echo == Echo::no || (parameter.echo == Echo::traced && library.IPSWAL <= 2)) return;
    std::string line = indent + std::string(parameter.title) + edit_integer(value, parameter.width);
    // The value counts words of 8 bytes, and 134217728 of them are 2^30 bytes: 268435456 gives
    // 2.00 GB.
    if (parameter.name == "LENEXT")
        line += " Numbers" + edit_fixed(static_cast<double>(value) / 134217728.0, 8, 2) + " GB";
    library_line(line);
}

void refuse(const std::string& line) {
    library_line();
    library_line(line);
}

} // namespace

void IDHS00(TextIn CPAR, std::int64_t& IPAR, std::int64_t IOP) {
    const std::string name = CPAR.str();
    if (library.IPSWAL > 2) {
        library_line();
        library_line("Entering IDHS00: CPAR=" + name + " IPAR=" + edit_integer(IPAR, 10) +
                     " IOP=" + edit_integer(IOP, 4));
    }
    const auto* const found = std::find_if(std::begin(by_name), std::end(by_name),
                                           [&](const Parameter& parameter) { return parameter.name == name; });
    std::int64_t* const trace_switch = numbered_switch(name);
    // This case is told but does not return, so the leaving line is still printed when tracing.
    if (IOP != set_value && IOP != inquire) {
        refuse("Option value not recognized :" + edit_integer(IOP, 10));
    } else if (trace_switch != nullptr) {
        (IOP == set_value ? *trace_switch : IPAR) = IOP == set_value ? IPAR : *trace_switch;
    } else if (found == std::end(by_name)) {
        // An unknown name that begins with IPSW is passed over without a message, and IPAR keeps
        // its value.
        if (!name.starts_with("IPSW")) {
            if (IOP == set_value) {
                refuse("Not allowed to change parameter: " + name);
                library_line();
                library_line();
            } else {
                refuse("Parameter name not recognized :" + name);
            }
            library_line(" *** ERROR return from IDHS00 ***");
            return;
        }
    } else if (IOP == inquire) {
        // A logical kept as -1 is answered as 1.
        const std::int64_t value = library.*found->value;
        IPAR = found->logical ? (value != 0 ? 1 : 0) : value;
    } else if (found->fixed) {
        refuse("Not allowed to change parameter: " + name);
        library_line();
        library_line();
        library_line(" *** ERROR return from IDHS00 ***");
        return;
    } else if (!found->logical) {
        library.*found->value = IPAR;
        show(*found, IPAR);
    } else if (IPAR == 0 || IPAR == 1) {
        // Only 0 and 1 are taken for a logical; any other value changes nothing and is not told.
        library.*found->value = -IPAR;
        show(*found, IPAR);
    }
    // IPSWAL is read afresh, so a call that raises it to 3 prints this line without the entering
    // one.
    if (library.IPSWAL > 2)
        library_line("Leaving IDHS00: CPAR=" + name + " IPAR=" + edit_integer(IPAR) + " IOP=" + edit_integer(IOP));
}

} // namespace quav
