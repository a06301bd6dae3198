#include "services/system/units.h"
#include "platform/not_built.h"

namespace quav {
int connect_unit(int, std::string_view, UnitAccess, UnitForm, int) {
    not_built("connect_unit");
}
int close_unit(int) {
    not_built("close_unit");
}
void close_units() {
    not_built("close_units");
}
bool unit_is_open(int) {
    not_built("unit_is_open");
}
bool file_is_open(std::string_view) {
    not_built("file_is_open");
}
std::string unit_file(int) {
    not_built("unit_file");
}
int write_line(int, TextIn) {
    not_built("write_line");
}
int write_text(int, TextIn) {
    not_built("write_text");
}
int read_line(int, std::string&) {
    not_built("read_line");
}
int write_record(int, std::span<const std::byte>) {
    not_built("write_record");
}
int read_record(int, std::vector<std::byte>&) {
    not_built("read_record");
}
int rewind_unit(int) {
    not_built("rewind_unit");
}
int backspace_unit(int) {
    not_built("backspace_unit");
}
int end_file(int) {
    not_built("end_file");
}
int flush_unit(int) {
    not_built("flush_unit");
}
int write_failure(int) {
    not_built("write_failure");
}
void show_unit(int, bool) {
    not_built("show_unit");
}
void show_line(TextIn) {
    not_built("show_line");
}
BlockFile* unit_blocks(int) {
    not_built("unit_blocks");
}
} // namespace quav
