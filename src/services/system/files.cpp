/*
 * Opens files for numbered units by status words and keeps a backup where a new file takes an old
 * one's name. Sequential files are left to connect_unit; direct-access files are opened here as a
 * BlockFile, handed to their unit and fetched back from it for each record. Both ways call
 * set_aside when the status asks for a new file, and both are closed through close_unit.
 */
#include "services/system/files.h"

#include "platform/filenames.h"
#include "services/system/blockfile.h"
#include "services/system/identity.h"
#include "services/system/locks.h"
#include "services/system/units.h"
#include "services/text/helpers.h"

#include <cctype>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace quav {
namespace {

constexpr int end_of_records = -3;
constexpr int unknown_mode = -999;
// Size of one element of the array in DARDWR, and of one word in the record length of DAOPEN.
constexpr int word_bytes = 4;

// `good` is false when what stands behind the "=" is no number; without a "=" the record length
// stays 0.
struct FormWord {
    TextIn form;
    int record_length = 0;
    bool good = true;
};

/// Takes "UNFORMATTED=512" apart.
FormWord form_of(TextIn word) {
    const std::string_view text = word.trimmed();
    const std::size_t equals = text.find('=');
    FormWord result{text.substr(0, equals)};
    if (equals != std::string_view::npos)
        result.good = StrToInt(std::string(text.substr(equals + 1)), result.record_length) != 0;
    if (result.form == "IEEE-UNFORMATTED") result.form = "UNFORMATTED";
    return result;
}

// Removes the folder and its contents when static objects are destroyed at the end of the run. A
// forked child has a copy of this object, and `owner` keeps it from removing its parent's folder.
// `path` stays empty when no folder was made.
struct RunFolder {
    std::string path;
    std::string name;
    pid_t owner = 0;

    ~RunFolder() {
        std::error_code ignored;
        if (!path.empty() && owner == getpid()) std::filesystem::remove_all(path, ignored);
    }
};
RunFolder run_folder;

} // namespace

std::string file_name(TextIn directory, TextIn name, TextIn extension) {
    std::string full(directory.trimmed());
    full += name.trimmed();
    full += extension.trimmed();
    return full;
}

void FILNAM(TextIn directory, TextIn name, TextIn extension, TextOut full_name) {
    full_name = file_name(directory, name, extension);
}

void FILOPN(int unit, TextIn directory, TextIn name, TextIn extension, TextIn status, TextIn form, int& iostat) {
    const std::string full = real_name(file_name(directory, name, extension));
    const FormWord word = form_of(form);
    UnitAccess access;
    if (status == "OLD") {
        access = UnitAccess::old;
    } else if (status == "READ") {
        access = UnitAccess::read_only;
    } else if (status == "APPEND") {
        access = UnitAccess::append;
    } else if (status == "NEW" || status == "PRINT") {
        access = UnitAccess::create;
    } else if (status == "SCRATCH") {
        access = UnitAccess::scratch;
    } else if (status == "UNKNOWN") {
        access = UnitAccess::unknown;
    } else {
        iostat = io_bad_keyword;
        return;
    }
    // Both words are checked before set_aside, so that a misspelt form does not move the existing
    // file away.
    if (!word.good || (word.form != "FORMATTED" && word.form != "UNFORMATTED")) {
        iostat = io_bad_keyword;
        return;
    }
    if (access == UnitAccess::create && (iostat = set_aside(full)) != 0) return;
    iostat = connect_unit(unit, full, access, word.form == "FORMATTED" ? UnitForm::text : UnitForm::records,
                          word.record_length);
}

// A backup that this run wrote is first set aside itself: "hull.lis.bak" becomes
// "hull.lis.bak.bak" before "hull.lis" takes its name. That inner call passes no ending, so it
// adds ".bak" even when the outer one was given another.
int set_aside(TextIn file, std::string_view ending) {
    const std::string path = real_name(file.view());
    struct stat status;
    // Nothing to move is a success. stat follows links, so a link to a device counts as the
    // device.
    if (stat(path.c_str(), &status) != 0 || !S_ISREG(status.st_mode)) return 0;
    // An open file keeps its name, also when it is somebody else's, which we may only read.
    BlockFile guard;
    int in_use = guard.open(path, BlockFile::Mode::open);
    // A write-protected file may be in use as well; opening it to read also asks for the lock and
    // so finds out.
    if (in_use == io_no_access) in_use = guard.open(path, BlockFile::Mode::read_only);
    if (in_use != 0) return in_use;
    // An empty file, which another run may have begun in this moment, takes no backup's place.
    std::int64_t length = 0;
    if (guard.size(length) == 0 && length == 0) return guard.remove();
    // `guard` stays open until the return, so nobody can open the file for writing between the
    // check and the rename.
    const std::string backup = path + std::string(ending);
    if (written_by_this_run(backup))
        if (const int kept = set_aside(backup)) return kept;
    return std::rename(path.c_str(), backup.c_str()) == 0 ? 0 : io_status(errno);
}

void FILCLS(int unit, int& iostat) {
    iostat = close_unit(unit);
}

void FILREN(TextIn old_name, TextIn new_name, int& iostat) {
    SYSREN(old_name, new_name, iostat);
}

void DAOPEN(int unit, TextIn directory, TextIn name, TextIn extension, TextIn status, int record_length, TextIn form,
            int& iostat) {
    const std::string full = real_name(file_name(directory, name, extension));
    // A length of 128 means 512 bytes for "UNFORMATTED" and 128 for any other form. The 64-bit
    // factor keeps large lengths from overflowing an int.
    const std::int64_t record_bytes =
        form == "UNFORMATTED" ? std::int64_t{word_bytes} * record_length : std::int64_t{record_length};
    // Refused before the unit is closed, so these two mistakes leave the unit as it was.
    if (unit < 0 || record_bytes < 1) {
        iostat = unit < 0 ? io_bad_unit : io_bad_keyword;
        return;
    }
    if ((iostat = close_unit(unit)) != 0) return;
    using Mode = BlockFile::Mode;
    BlockFile file;
    if (status == "SCRATCH") {
        iostat = file.open({}, Mode::scratch);
    } else if (full.empty()) {
        iostat = io_bad_name;
    } else if (status == "NEW") {
        iostat = set_aside(full);
        if (iostat == 0) iostat = file.open(full, Mode::create);
    } else if (status == "OLD") {
        iostat = file.open(full, Mode::open);
    } else if (status == "READ") {
        iostat = file.open(full, Mode::read_only);
    } else if (status == "UNKNOWN") {
        iostat = file.open(full, Mode::open);
        // Only a missing file is created; other failures, such as a file in use, are reported as
        // they are. Should somebody else create it between the two calls, the second one refuses
        // it.
        if (iostat == io_not_found) iostat = file.open(full, Mode::create);
    } else {
        iostat = io_bad_keyword;
    }
    if (iostat == 0) iostat = connect_blocks(unit, std::move(file), record_bytes);
}

void DARDWR(TextIn mode, int unit, int record_number, std::span<std::int32_t> array, int word_count, int& iostat) {
    const bool write = mode == "W";
    if (!write && mode != "R") {
        iostat = unknown_mode;
        return;
    }
    BlockFile* file = unit_blocks(unit);
    const std::int64_t record_bytes = unit_record_bytes(unit);
    if (file == nullptr) {
        iostat = io_not_open;
    } else if (record_number < 1) {
        iostat = io_bad_record_number;
    } else if (word_count < 0 || static_cast<std::size_t>(word_count) > array.size() ||
               std::int64_t{word_bytes} * word_count > record_bytes) {
        // With records of 16 bytes, 5 words (20 bytes) are too many: an overflow when writing, a
        // record too short when reading. A count beyond the array ends here too.
        iostat = write ? io_record_overflow : io_record_too_short;
    } else {
        // Records count from 1: record 3 of 16 bytes begins at (3 - 1) * 16 = 32.
        const std::int64_t offset = (record_number - 1) * record_bytes;
        const std::span<std::int32_t> words = array.first(static_cast<std::size_t>(word_count));
        iostat = write ? file->write(offset, std::as_bytes(words)) : file->read(offset, std::as_writable_bytes(words));
        // A record that the file's end cuts short counts as the end too, since BlockFile::read
        // gives the same status for it.
        if (iostat == io_end_of_file) iostat = end_of_records;
    }
}

void DACLOS(int unit, int& iostat) {
    iostat = close_unit(unit);
}

void TMPFNM(TextOut name) {
    // The name is stored even when the folder could not be made, so there is one attempt per run
    // and later calls get the same answer.
    if (run_folder.name.empty()) {
        std::string folder = scratch_template();
        if (mkdtemp(folder.data()) != nullptr) {
            run_folder.path = folder;
            run_folder.owner = getpid();
        }
        Text<20> user;
        USRNAM(user);
        std::string last = user.blank() ? "TMP" : user.str();
        // Keeps a slash or full stop in a user name out of the file name: "dev.1" becomes "dev_1".
        for (char& c : last)
            if (std::isalnum(static_cast<unsigned char>(c)) == 0) c = '_';
        // The last four digits of the process number end the name, with zeros in front: 70042
        // gives 10042 and then "0042".
        int id = 0;
        SYSPID(id);
        // Without a folder the name leads nowhere, and opening it fails: never a name that others can guess.
        run_folder.name = folder + "/" + last + std::to_string(10000 + id % 10000).substr(1);
    }
    // Half a name would be somebody else's file.
    name = run_folder.name.size() <= static_cast<std::size_t>(name.length()) ? run_folder.name : std::string();
}

} // namespace quav
