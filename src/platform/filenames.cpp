/*
 * Turns a file name as typed into the spelling found on disk, looks up configuration files by way
 * of that, and makes nameless temporary files. A name is tried as it stands first. When that fails
 * it is converted to UTF-8 and rebuilt part by part, so that a folder's real spelling is known
 * before its contents are listed.
 */
#include "platform/filenames.h"

#include "platform/characters.h"

#include <algorithm>
#include <cstdlib>
#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace quav {
namespace {

char lower(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

bool equal_but_for_case(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return lower(x) == lower(y); });
}

/// The only name in a folder that differs from `part` just in its case; `part` when there is none or several.
std::string as_in_folder(const std::string& folder, const std::string& part) {
    // An empty folder means the first part of a relative name, which lies in the current folder.
    DIR* listing = opendir(folder.empty() ? "." : folder.c_str());
    if (listing == nullptr) return part;
    std::string found;
    int matches = 0;
    while (const dirent* entry = readdir(listing)) {
        if (!equal_but_for_case(entry->d_name, part)) continue;
        found = entry->d_name;
        ++matches;
    }
    closedir(listing);
    return matches == 1 ? found : part;
}

bool exists(const std::string& path) {
    struct stat status;
    // `lstat` doesn't follow links, so a symbolic link counts even when its target is gone.
    return lstat(path.c_str(), &status) == 0;
}

} // namespace

std::string real_name(std::string_view name) {
    while (!name.empty() && (name.back() == ' ' || name.back() == '\0')) name.remove_suffix(1);
    std::string path(name);
    std::replace(path.begin(), path.end(), '\\', '/');
    if (exists(path)) return path;

    path = to_utf8(path);
    std::string found;
    std::size_t begin = 0;
    while (begin < path.size()) {
        // At the last part `find` gives `npos`, which is cut to the size; `begin` then passes the
        // end and the loop stops.
        const std::size_t end = std::min(path.find('/', begin), path.size());
        const std::string part = path.substr(begin, end - begin);
        // A leading or doubled slash gives an empty part, which is kept, so "/a" stays absolute.
        found += part.empty() || exists(found + part) ? part : as_in_folder(found, part);
        if (end < path.size()) found += '/';
        begin = end + 1;
    }
    return found;
}

std::string configuration_file(std::string_view name) {
    const auto folder = [](const char* variable) {
        const char* value = std::getenv(variable);
        return std::string(value != nullptr ? value : "");
    };
    std::string home = folder("XDG_CONFIG_HOME");
    if (home.empty() && !folder("HOME").empty()) home = folder("HOME") + "/.config";
    for (const std::string& place : {home, std::string("/etc")}) {
        const std::string path = real_name(place + "/" + std::string(name));
        // Without both variables `home` is empty and the path would start at the root; the test of
        // `place` rejects it.
        if (!place.empty() && exists(path)) return path;
    }
    return {};
}

std::string scratch_template() {
    const char* folder = std::getenv("TMPDIR");
    return std::string(folder != nullptr && *folder != '\0' ? folder : "/tmp") + "/quaverton-XXXXXX";
}

int open_scratch_file() {
    std::string path = scratch_template();
    const int descriptor = mkostemp(path.data(), O_CLOEXEC);
    // The open descriptor keeps the data until it is closed, even if the program crashes.
    if (descriptor >= 0) unlink(path.c_str());
    return descriptor;
}

} // namespace quav
