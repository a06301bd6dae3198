#pragma once
#include <string>
#include <string_view>

// Errors of the graphics kernel and of its devices.

namespace quav {

// Error codes: number * 10 + severity. 1 and 2 are reported and the routine goes on; from 3 on the run stops.
constexpr int error_no_such_buffer = 22;
constexpr int error_no_buffer = 32;
constexpr int error_no_device = 43;
constexpr int error_no_facility = 53;
constexpr int error_picture_open = 72;
constexpr int error_no_picture = 82;
constexpr int error_no_such_picture = 92;
constexpr int error_picture_exists = 102;
constexpr int error_buffer_values = 112;
constexpr int error_illegal_argument = 113;
constexpr int error_illegal_device = 133;
constexpr int error_no_background = 142;
constexpr int error_undefined_arithmetic = 152;
constexpr int error_names = 161;
constexpr int error_stack = 162;
constexpr int error_string = 172;
constexpr int error_too_large_array = 183;
constexpr int error_system = 193;
constexpr int error_writing = 352;
constexpr int error_no_tool = 403;
constexpr int error_tool_class = 412;
constexpr int error_too_many_tools = 421;
constexpr int error_table_full = 212;
constexpr int error_singular_matrix = 503;
constexpr int error_too_many_vertices = 512;
constexpr int error_too_complex_polygon = 533;
constexpr int error_odd_crossings = 543;

/// Reports an error on the program's output unit. Returns only when it is a warning.
void G1ERR(int code, int value);
/// Whether a device could not write something in this run.
bool output_lost();
/// One line of such a report: a text and a number.
void write_error_line(std::string_view text, int value);
/// What an error number means, in one to four lines; empty for a number without a meaning.
std::string error_text(int number);

} // namespace quav
