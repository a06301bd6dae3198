/*
 * Keeps the state of the printer and its devices, and looks after the files they print to. PTDDEV
 * defines a device, PTDFIL directs it to a file and PTSDEV makes it current; the file itself is
 * opened in open_print_file. Closing a file records its name and write time, so that a later
 * opening in the same run can go on at its end and not start it anew. The state is one object
 * behind printer(), in which devices and tables are numbered from 1 and 0 stands for none.
 */
#include "reports/printer/printer.h"
#include "reports/printer/state.h"

#include "platform/filenames.h"
#include "services/output/pages.h"
#include "services/run/journals.h"
#include "services/run/program.h"
#include "services/system/units.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <filesystem>

namespace quav {

namespace {

constexpr int widest_device = 1310;

int check_device_name(TextIn name) {
    const std::size_t n = name.trimmed().size();
    if (n == 0) return no_device_name;
    return n > 10 ? device_name_too_long : printer_ok;
}

PrintDevice* device_of(int number) {
    auto& devices = printer().devices;
    return number >= 1 && number <= static_cast<int>(devices.size()) ? &devices[static_cast<std::size_t>(number - 1)]
                                                                     : nullptr;
}

// True also when nothing is open on the unit. The file name is fetched before the unit is closed,
// and the write time after it, when the last output is in the file.
bool close_file(const PrintDevice& device) {
    if (!unit_is_open(device.unit)) return true;
    const std::string file = unit_file(device.unit);
    int iostat = 0;
    PRTCLS(device.unit, iostat);
    std::error_code ignored;
    if (iostat != 0)
        printer().file_lost = true;
    else
        printer().complete_files.emplace_back(file, std::filesystem::last_write_time(file, ignored));
    return iostat == 0;
}

/// Whether a file is as this run left it, complete. It then counts as open, until it is closed again.
bool take_complete_file(const std::string& file) {
    std::error_code ignored;
    const auto written = std::filesystem::last_write_time(file, ignored);
    // Both tests are needed: equivalent finds the file under another spelling of its path, and the
    // time shows whether it was written since it was closed.
    return std::erase_if(printer().complete_files, [&](const auto& left) {
               return left.second == written && std::filesystem::equivalent(left.first, file, ignored);
           }) > 0;
}

/// Whether a device is directed to the very file that is open on its unit, and that is complete so far.
bool goes_on_in(const PrintDevice& device) {
    std::error_code ignored;
    return write_failure(device.unit) == 0 &&
           std::filesystem::equivalent(real_name(device.full_name()), unit_file(device.unit), ignored);
}

} // namespace

Printer& printer() {
    static Printer state;
    return state;
}

PrintDevice& active_device() {
    // With no active device the index wraps to a huge number, and at() throws instead of reading
    // outside the list.
    return printer().devices.at(static_cast<std::size_t>(printer().active.device - 1));
}

Table* Printer::table(int number) {
    if (number < 1 || number > maximum_tables) return nullptr;
    auto& slot = tables[static_cast<std::size_t>(number - 1)];
    return slot ? &*slot : nullptr;
}

int Printer::find_table(TextIn name) const {
    for (int i = 0; i < maximum_tables; ++i)
        if (const auto& slot = tables[static_cast<std::size_t>(i)]; slot && TextIn(slot->name) == name) return i + 1;
    return 0;
}

int Printer::find_device(TextIn name) const {
    for (std::size_t i = 0; i < devices.size(); ++i)
        if (TextIn(devices[i].name) == name) return static_cast<int>(i + 1);
    return 0;
}

void PTINIT(int dump_unit, int& status) {
    // Drops devices, tables, heading and the list of complete files together, so numbers handed
    // out before are void.
    printer() = {};
    printer().dump_unit = dump_unit;
    status = printer_ok;
}

void PTHEAD(TextIn family, TextIn program_name, TextIn title, TextIn version, TextIn text5, TextIn text6, TextIn date,
            int extra_count, TextsIn extra_lines, int& status) {
    // At most four extra lines are taken. A refusal leaves the earlier heading as it was.
    if (extra_count >= 5) {
        status = too_many_program_lines;
        return;
    }
    // The letters mark the places that are filled in. Positions count from 1 and include both
    // ends: the eight S stand at 10 to 17.
    Text<60> line = "PROGRAM: SSSSSSSS PPPPPPPPP VV.V-VV DD-MMM-YYYY";
    line.sub(10, 17) = family;
    line.sub(19, 27) = program_name;
    line.sub(29, 35) = version;
    line.sub(37, 47) = date;
    ProgramHeading& heading = printer().heading;
    heading = {{line.str(), ""}, family.str(), program_name.str(), title.str(),
               version.str(),    text5.str(),  text6.str(),        date.str()};
    for (int i = 0; i < extra_count; ++i)
        heading.lines.push_back(Text<60>(extra_lines[static_cast<std::size_t>(i)]).str());
    status = printer_ok;
}

void PTDDEV(TextIn name, int unit, int type, int& number, int& status) {
    Printer& state = printer();
    status = check_device_name(name);
    if (status != printer_ok) return;
    if (type < device_file || type > device_separated) {
        status = bad_device_type;
        return;
    }
    // A name that is taken still yields its number, along with the status device_exists, so a
    // caller can go on with that device.
    if (const int existing = state.find_device(name); existing != 0) {
        number = existing;
        status = device_exists;
        return;
    }
    if (state.devices.size() >= Printer::maximum_devices) {
        status = too_many_devices;
        return;
    }
    PrintDevice device;
    device.name = name.str();
    device.unit = unit;
    device.type = type;
    if (type == device_screen) {
        SCRNLN(device.lines);
        if (device.lines < 1) device.lines = 24;
        device.width = 79;
    } else {
        device.lines = GETPGL();
        device.width = 131;
    }
    state.devices.push_back(device);
    number = static_cast<int>(state.devices.size());
}

void PTDSIZ(int number, int lines, int width, int& status) {
    PrintDevice* device = device_of(number);
    status = device != nullptr ? printer_ok : no_such_device_number;
    if (device == nullptr) return;
    // Zero or a negative size leaves the old value; a width of 2000 becomes 1310.
    if (width > 0) device->width = std::min(width, widest_device);
    if (lines > 0) device->lines = lines;
}

void PTDFIL(TextIn name, TextIn prefix, TextIn file, int& status) {
    PrintDevice* device = device_of(printer().find_device(name));
    if (device == nullptr)
        status = no_such_device;
    else if (device->on_screen())
        status = device_is_no_file;
    else if (file.blank())
        status = no_file_name;
    else {
        // Works on a copy, so the device keeps its old file and names if that file cannot be
        // closed.
        PrintDevice directed = *device;
        directed.prefix = without_leading_blanks(prefix.trimmed());
        directed.file = without_leading_blanks(file.trimmed());
        directed.suffix = device->type == device_separated ? ".csv" : ".LIS";
        // A device directed again to the file it has open simply goes on printing; for another
        // file the old one is closed first. After A, then B, then A again, A is found among the
        // complete files and continued, if nothing else wrote to it.
        directed.opened = device->opened && goes_on_in(directed);
        status = device->opened && !directed.opened && !close_file(*device) ? file_not_closed : printer_ok;
        if (status == printer_ok) *device = directed;
    }
}

void PTSDEV(TextIn name, int& number, int& status) {
    status = check_device_name(name);
    if (status != printer_ok) return;
    const int found = printer().find_device(name);
    status = found != 0 ? printer_ok : no_such_device;
    // An unknown name leaves both the current device and `number` unchanged.
    if (found != 0) printer().current_device = number = found;
}

void PTCLOS(bool all, int number, int& status) {
    status = printer_ok;
    if (!all) {
        const PrintDevice* device = device_of(number);
        // An unknown number or a screen has no file to close and counts as success.
        if (device != nullptr && !device->on_screen() && !close_file(*device)) status = file_not_closed;
        return;
    }
    // After the first failure the remaining files are not closed.
    for (const PrintDevice& device : printer().devices)
        if (status == printer_ok && !device.on_screen() && device.opened && !close_file(device))
            status = file_not_closed;
}

void PTPAGE() {
    Printer& state = printer();
    const PrintDevice* device = device_of(state.current_device);
    const int width = device != nullptr ? device->width : 0;
    if (device != nullptr && device->on_screen()) SETLNU(state.page_top = 0);
    // The mode follows from the width alone: 131 gives 1, 79 gives 2, and so does 0 when there is
    // no current device.
    SETPGM(width > 132 ? 3 : width > 80 ? 1 : 2);
    state.restart_sub_pages = true;
    state.page_mode = 0; // a report that was ended early may have left another one
}

std::string print_file_name() {
    const PrintDevice* device = device_of(printer().current_device);
    return device != nullptr && !device->on_screen() ? device->full_name() : "";
}

int print_file_failure() {
    const PrintDevice* device = device_of(printer().current_device);
    // PTCLOS leaves `opened` set, so the unit is asked as well.
    if (device == nullptr || device->on_screen() || !device->opened || !unit_is_open(device->unit)) return 0;
    // Flushing comes first, so that a failure of output still in the buffer shows up. A recorded
    // write failure takes precedence over the result of the flush.
    const int flushed = flush_unit(device->unit);
    const int failed = write_failure(device->unit);
    return failed != 0 ? failed : flushed;
}

bool print_file_lost() {
    return printer().file_lost;
}

void open_print_file(PrintDevice& device, TextIn banner, int& status) {
    int iostat = 0;
    const auto open = [&](TextIn access) {
        PRTOPN(device.unit, device.prefix, device.file, device.suffix, access, iostat);
        return iostat == 0;
    };
    // Goes on in a file that this run left complete; if it is not one, or appending fails, the
    // file is opened as new. The entry leaves the list in either case.
    const bool goes_on = take_complete_file(real_name(device.full_name())) && open("APPEND");
    device.opened = goes_on || open("NEW");
    status = device.opened ? printer_ok : file_not_opened;
    if (!device.opened) {
        printer().file_lost = true;
        // The code is that of the last attempt, the one with NEW.
        printer().open_failure = iostat;
        return;
    }
    // The form feed puts the banner of the continued file on a new page.
    if (goes_on) write_line(device.unit, "\f");
    const ProgramHeading& heading = printer().heading;
    BANNER(device.unit, heading.program, heading.title, heading.version, heading.text5, heading.text6, heading.date,
           banner);
}

} // namespace quav
