#pragma once
#include <cstddef>
#include <string_view>

// The frame of every public routine: entry check, range checks, error reports.

namespace quav {

/// The numbers by which an error report names the routine.
enum class Routine {
    none = 0,
    NITDEV = 1,
    RLSDEV = 2,
    SELDEV = 3,
    CLRDEV = 4,
    INQDRV = 5,
    NITOPT = 14,
    VELK = 17,
    DEVOPT = 19,
    WINDW = 20,
    WINDW3 = 21,
    CLICTL = 22,
    MODTRN = 23,
    COMP = 25,
    IDEN = 26,
    XLAT = 27,
    XLAT3 = 28,
    SCAL = 30,
    ROTAD = 33,
    SAVTRN = 34,
    BGNTRN = 35,
    ENDTRN = 36,
    VPORT = 40,
    VPORT3 = 41,
    SETFNU = 52,
    BGNPIC = 60,
    ENDPIC = 61,
    SOFCHA = 90,
    CESCAP = 91,
    LINE3 = 104,
    LINE = 106,
    POLY3 = 132,
    POLY = 134,
    CHARC = 145,
    MARKER = 146,
    CSIZES = 190,
    CSIZEL = 191,
    CSHEA = 192,
    CFONT = 196,
    CLANG = 197,
    COTIND = 200,
    COTRGB = 201,
    COTHLS = 202,
    NDCWIN = 247,
    WINNDC = 248,
    WINUSR = 249,
    USRWIN = 250,
    DATDEV = 300,
    DATVP = 305,
    DATWIN = 306,
    DATCHR = 313,
    DATCXC = 316,
    DATCBX = 317,
};

/// What must hold when a routine is called.
enum class Needs {
    nothing,
    picture,                // one is open
    device,                 // one is current
    device_without_picture, // a picture still open is closed, with a warning
    no_picture,             // the same without a device
};

// Error codes: number * 10 + severity. 1 and 2 are reported and the routine goes on; from 3 on the run stops.
constexpr int error_no_device = 43;
constexpr int error_picture_open = 72;
constexpr int error_no_picture = 82;
constexpr int error_illegal_argument = 113;
constexpr int error_illegal_device = 133;
constexpr int error_undefined_arithmetic = 152;
constexpr int error_stack = 162;
constexpr int error_string = 172;
constexpr int error_too_large_array = 183;
constexpr int error_singular_matrix = 503;
constexpr int error_too_many_vertices = 512;
constexpr int error_too_complex_polygon = 533;
constexpr int error_odd_crossings = 543;

/// Entry check. False: the routine must return at once.
bool G1ENTR(Routine routine, Needs needs);
/// Range check of an argument, named by its position in the report. Outside, the run stops.
int G1RNGE(int argument, int value, int low, int high);
/// The same for a count of elements that must also be there.
int check_count(int argument, int count, int low, int high, std::size_t there);
/// Reports an error on the program's output unit. Returns only when it is a warning.
void G1ERR(int code, int value);
/// One line of an error block: a text and a number.
void write_error_line(std::string_view text, int value);
/// Completes and closes every device; also done when the run stops for another reason.
void G1CLOS();

/// Ends the open picture.
void G1EPIC();

} // namespace quav
