#include "services/system/locks.h"

#include <cerrno>
#include <set>
#include <sys/file.h>
#include <sys/stat.h>
#include <utility>

namespace quav {
namespace {

std::set<std::pair<dev_t, ino_t>> written; // by this run, also under other names by now

} // namespace

bool lock_file(int descriptor, const std::string& path, bool alone) {
    struct stat file;
    if (fstat(descriptor, &file) != 0 || !S_ISREG(file.st_mode)) return true;
    if (flock(descriptor, (alone ? LOCK_EX : LOCK_SH) | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
    // Between opening and locking, another run may have set it aside.
    struct stat named;
    if (stat(path.c_str(), &named) == 0 && named.st_dev == file.st_dev && named.st_ino == file.st_ino) return true;
    errno = EWOULDBLOCK;
    return false;
}

bool lock_to_write(int descriptor, const std::string& path) {
    if (!lock_file(descriptor, path, true)) return false;
    struct stat file;
    if (fstat(descriptor, &file) == 0) written.emplace(file.st_dev, file.st_ino);
    return true;
}

bool written_by_this_run(const std::string& path) {
    struct stat file;
    return stat(path.c_str(), &file) == 0 && written.contains({file.st_dev, file.st_ino});
}

} // namespace quav
