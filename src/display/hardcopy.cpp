/*
 * Keeps one hard copy open across pictures and decides by the plot settings when another must
 * begin. Storing a setting with a new value marks PLOT-STATUS as NEW, and the next OPNPLO(1) then
 * closes the old file and opens another. The file is opened here, while the device waits as a
 * negative code until the first picture initialises it. end_plot sends pictures to the display
 * again and closes a hard copy that cannot go on.
 */
#include "display/hardcopy.h"

#include "display/devices.h"
#include "graphics/kernel/device.h"
#include "graphics/kernel/errors.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/picwin.h"
#include "platform/filenames.h"
#include "services/output/messages.h"
#include "services/system/files.h"
#include "services/system/lowfiles.h"
#include "services/system/units.h"

#include <filesystem>
#include <map>
#include <string>

namespace quav {

namespace {

constexpr int room_in_database = 72;

struct {
    std::string file; // empty when the device needs none
    bool by_records = false;
    int number = 0; // its unit when it is written by records, else its descriptor
} plot;
// Stays set for the rest of the run, even when later plots succeed.
bool failed = false; // one of them

Text<72> setting(TextIn key) {
    Text<72> value;
    int ignored = 0;
    CURPLO(Access::fetch, key, value, ignored);
    return value;
}

const Driver* find_device(TextIn name) {
    const auto found =
        std::find_if(drivers().begin(), drivers().end(), [&](const Driver& d) { return name == d.name; });
    return found == drivers().end() ? nullptr : &*found;
}

/// The database keeps names without accents, so a folder would not be found by them: what was typed in this run counts.
std::map<std::string, std::pair<std::string, std::string>> typed_names; // by setting: as stored, as typed

std::string name_setting(const std::string& key) {
    const std::string stored = setting(key).str();
    const auto typed = typed_names.find(key);
    // The typed name counts while the database still holds what was stored with it; a value put
    // there by other means wins.
    return typed != typed_names.end() && typed->second.first == stored ? typed->second.second : stored;
}

/// Stores a setting that follows from others.
void note(TextIn key, TextIn value) {
    if (has_setting(key)) put_setting(key, value);
}

/// Opens the file of a device. The result is an I/O status.
int open_file(const Driver& device) {
    // Forgets the last file's number, so that file must have been closed before.
    plot = {};
    if (device.suffix.empty()) return 0;
    plot.file = plot_file_name(device.suffix);
    plot.by_records = !device.form.empty();
    int status = 0;
    if (plot.by_records) {
        plot.number = picture_devices().plot_unit;
        FILOPN(plot.number, " ", plot.file, " ", "NEW", device.form, status);
    } else {
        plot.number = G1OPNF(device.type(), plot.file);
        // G1OPNF tells a failure by a negative number: -5 gives status 5, descriptor 7 gives 0.
        status = std::max(-plot.number, 0);
    }
    return status;
}

/// Opens the hard copy that the settings ask for; false, with a message, when there can be none.
bool open_hard_copy() {
    const Text<72> format = setting("PLOT-FORMAT");
    const Driver* device = find_device(format);
    // Checked before close_hard_copy, so that a format without a device leaves the open hard copy
    // as it is.
    if (device == nullptr || device->open == nullptr || device->list != DeviceList::hard_copies) {
        tell_lines(2, {"Plot format $$$$$$$$$$$$$$$ is not available, use SET PLOT FORMAT."}, format);
        failed = true;
        return false;
    }
    close_hard_copy();
    const int status = open_file(*device);
    if (status != 0) MSGOPR(status);
    MSGPUT(status != 0         ? "Could not open $$$$$$$$$$$$$$$ plotfile:"
           : plot.file.empty() ? "Connecting $$$$$$$$$$$$$$$ for plot"
                               : "Opened new $$$$$$$$$$$$$$$ plotfile:");
    MSGFTX(format);
    if (!plot.file.empty()) MSGPUT(plot.file);
    MSGUSE(status != 0 ? 2 : 0);
    if (status != 0) {
        failed = true;
        return false;
    }
    // Closing the last hard copy left NEW, with which the next PLOT would begin yet another file.
    note("PLOT-STATUS", "OLD");
    set_open_options(picture_setup(device->code), plot.number);
    // Negative until NEWPIC initialises the device with the options just set.
    picture_devices().hard_copy = -device->code;
    return true;
}

bool incomplete() {
    if (plot.file.empty()) return false;
    return plot.by_records ? write_failure(plot.number) != 0 : write_failed(plot.number);
}

} // namespace

void CURPLO(Access access, TextIn key, TextByMode value, int& status) {
    status = 0;
    if (!has_setting(key)) {
        tell_lines(2, {"Error from CURPLO: Unknown PLOT option:", key});
        status = -2;
        return;
    }
    const Text<72> held = text_setting(key);
    if (access == Access::fetch) {
        // The value is handed over all the same; -1 tells that it does not fit.
        if (TextIn(held.trimmed()).length() > value.out().length()) status = -1;
        value.set(held);
        return;
    }
    TextIn wanted = value.get().trimmed();
    if (wanted.length() > room_in_database) {
        tell_lines(2, {"Longer than the 72 characters that the database can keep:", wanted});
        status = -1;
        return;
    }
    // A colour of RED is stored as ON, and so changes nothing where ON was held.
    if (key == "PLOT-COLOUR") wanted = wanted == "OFF" ? "OFF" : "ON";
    put_setting(key, wanted);
    typed_names[key.str()] = {text_setting(key).str(), wanted.str()};
    // Storing the held value again lets the file go on. PLOT-STATUS itself is left out, or an OLD
    // stored over NEW would become NEW at once.
    if (key != "PLOT-STATUS" && held != wanted) note("PLOT-STATUS", "NEW");
    if (key != "PLOT-FORMAT") return;
    const Driver* device = find_device(wanted);
    note("PLOT-SUFFIX", device == nullptr || device->suffix.empty() ? ".DAT" : device->suffix);
}

std::string plot_file_name(TextIn suffix) {
    return real_name(file_name(name_setting("PLOT-PREFIX"), name_setting("PLOT-NAME"), suffix));
}

void OPNPLO(int mode) {
    PictureDevices& devices = picture_devices();
    // An open hard copy goes on unless the status is NEW. While hard_copy is 0, an OLD left in the
    // database by an earlier run does not count. open_hard_copy is asked last, and its failure
    // turns plotting off.
    devices.plotting = mode == 1 && ((devices.hard_copy != 0 && setting("PLOT-STATUS") != "NEW") || open_hard_copy());
}

void end_plot() {
    PictureDevices& devices = picture_devices();
    // What follows an incomplete file's end would not be found in it; a page for the printer is complete.
    if (devices.hard_copy != 0 && (plot.file.empty() || incomplete())) close_hard_copy();
    OPNPLO(0);
    if (devices.display > 0) SELDEV(devices.display);
}

bool display_can_open() {
    const PictureDevices& devices = picture_devices();
    if (devices.display > 0 || picture_window_on()) return true;
    const std::string file = picture_setup(devices.display).file;
    if (file.empty()) return true;
    // A trial: the file is closed and removed again, since the device opens its own when a picture
    // is drawn.
    const int descriptor = G1OPNF(device_type::dummy, file);
    if (descriptor >= 0) {
        FDCLOS(descriptor);
        std::error_code ignored;
        std::filesystem::remove(file, ignored);
        return true;
    }
    MSGOPR(-descriptor);
    MSGPUT("Could not open display file:");
    MSGPUT(file);
    MSGUSE(2);
    failed = true;
    return false;
}

void close_hard_copy() {
    int& device = picture_devices().hard_copy;
    if (device == 0) return;
    // A negative code has a file, but no open device to release. The release comes before the file
    // is closed, as the driver may still have to write the end.
    if (device > 0) RLSDEV(device);
    device = 0;
    note("PLOT-STATUS", "NEW");
    if (plot.file.empty()) return;
    int status = 0;
    if (plot.by_records)
        FILCLS(plot.number, status);
    else
        status = FDCLOS(plot.number);
    if (status == 0) return;
    failed = true;
    tell(2, {"The plot file is not complete:", plot.file});
}

bool plot_failed() {
    return failed || output_lost();
}

bool monochrome_picture() {
    return picture_devices().plotting && picture_setup(picture_devices().hard_copy).black_lines &&
           setting("PLOT-COLOUR") == "OFF";
}

} // namespace quav
