/*
 * Tells who runs the program, on which computer and system and whether in batch, finds program
 * folders and settings, renames files and starts other programs. Answers meant to hold for the
 * whole run are worked out at the first question and kept in one shared state, which
 * forget_identity empties. Programs get their arguments as a list, without a shell between; only
 * start_shell hands its command to one.
 */
#include "services/system/identity.h"

#include "platform/characters.h"
#include "platform/filenames.h"
#include "services/system/options.h"
#include "services/system/settings.h"
#include "services/system/units.h"
#include "services/text/helpers.h"

#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <pwd.h>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace quav {
namespace {

// `known` tells an identity that was worked out from an untouched one, since a blank installation
// may be a valid answer.
struct Identity {
    bool known = false;
    Text<50> installation;
    bool letter_case = false;
};

// An empty optional means not asked yet, so a blank user name or a false is kept like any other
// answer. The program name is given by PRGNAM and not worked out; once forgotten, it has to be
// given again.
struct RunState {
    Text<20> program_name;
    std::optional<bool> batch;
    Identity identity;
    std::optional<Text<20>> user;
    std::optional<Text<80>> computer;
};
RunState run;

utsname system_names() {
    // Zeroed first, so that the texts are empty if uname fails.
    utsname names{};
    uname(&names);
    return names;
}

std::string login_name() {
    // The user database comes first, by the real user number; LOGNAME serves only when no entry is
    // found there.
    if (const passwd* entry = getpwuid(getuid())) return entry->pw_name;
    const char* name = std::getenv("LOGNAME");
    return name != nullptr ? name : "";
}

bool option_is(std::string_view option, std::string_view word) {
    int status = 0;
    const std::optional<std::string> value = option_text(option, status);
    return value && StrAbbrevMatch(*value, word) != 0;
}

Identity identify() {
    Identity result;
    result.known = true;
    Text<80> computer;
    CMPNAM(computer);
    result.installation = site_text("INSTALLATION");
    const int used = TRIMLN(result.installation);
    // The computer's name follows after one blank: with 10 characters used it begins at position
    // 12. From 49 on there is no room for it, and it is left out.
    if (used + 2 <= 50) result.installation.sub(used + 2, 50) = computer;
    result.letter_case = LETCAS();
    return result;
}

// The arguments are a copy because posix_spawn wants pointers to characters that may be changed.
// The vector must not change once the pointers are taken, and a null pointer has to end the list.
bool start(const std::string& program, std::vector<std::string> arguments, pid_t& child) {
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    std::fflush(stdout); // what was said before stands before what the child says
    return posix_spawn(&child, program.c_str(), nullptr, nullptr, pointers.data(), environ) == 0;
}

// Folders usually have the right to execute as well, so only regular files count.
bool can_be_run(const std::string& path) {
    struct stat status;
    return stat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode) && access(path.c_str(), X_OK) == 0;
}

} // namespace

void forget_identity() {
    run = {};
}

void SYSIDT(TextOut installation, TextOut processor, TextOut operating_system, bool& letter_case) {
    // Only the installation and the letter case are kept; processor and system are asked for at
    // each call.
    if (!run.identity.known) run.identity = identify();
    installation = run.identity.installation;
    Text<80> text;
    CPUTXT(text);
    processor = text.sub(1, 50);
    OSVTXT(text);
    operating_system = text.sub(1, 50);
    letter_case = run.identity.letter_case;
}

void USRNAM(TextOut name) {
    if (!run.user) run.user = Text<20>(login_name());
    name = *run.user;
}

void CMPNAM(TextOut name) {
    if (!run.computer) run.computer = Text<80>(std::string_view(system_names().nodename));
    name = *run.computer;
}

void CPUTXT(TextOut text) {
    text = std::string_view(system_names().machine);
}

void OSVTXT(TextOut text) {
    const utsname names = system_names();
    unsigned major = 0;
    unsigned minor = 0;
    unsigned build = 0;
    // A release "1.2.3-x" ends as "1.2 [3]". Numbers that are missing or cannot be read stay 0.
    std::sscanf(names.release, "%u.%u.%u", &major, &minor, &build);
    text = std::string(names.sysname) + " " + std::to_string(major) + "." + std::to_string(minor) + " [" +
           std::to_string(build) + "]";
}

void SYSPID(int& id) {
    id = getpid();
}

void PRGNAM(TextIn mode, TextByMode name) {
    // Only the first letter counts, large or small: "P" stores the name, anything else fetches it.
    // A blank name does not replace the stored one.
    if (UPCHAR(mode.at(1)) != 'P')
        name.set(run.program_name);
    else if (!name.get().blank())
        run.program_name = name.get();
}

bool BATCHM() {
    // One of the four settings is enough. The answer is kept, so options changed later count only
    // after forget_identity.
    if (!run.batch)
        run.batch = option_is("INTERFACE", "LINE") || option_is("INTERFACE", "COMMAND") ||
                    option_is("RUN-MODE", "BATCH") || option_is("BATCH", "ON");
    return *run.batch;
}

void USRMOD(TextOut user_id, bool& batch) {
    USRNAM(user_id);
    batch = BATCHM();
}

void SYSREN(TextIn old_name, TextIn new_name, int& status) {
    const std::string from = real_name(old_name.view());
    const std::string to = real_name(new_name.view());
    // Lengths come first, because access also fails for a name that is too long and the answer
    // would be 1 instead of -2. PATH_MAX includes the closing zero, hence ">=".
    if (from.size() >= PATH_MAX || to.size() >= PATH_MAX)
        status = -2;
    else if (access(from.c_str(), F_OK) != 0)
        status = 1;
    else
        status = std::rename(from.c_str(), to.c_str()) == 0 ? 0 : -1;
}

void ErrnoText(int number, TextOut text, int n) {
    // Clears the whole text, since the assignment below reaches only its first n characters.
    text = "";
    text.sub(1, n) = std::string_view(std::strerror(number));
}

std::optional<std::string> CurrentDir() {
    std::error_code failure;
    const std::filesystem::path folder = std::filesystem::current_path(failure);
    if (failure) return std::nullopt;
    return folder.string();
}

bool FileAccess(std::string_view path, std::string_view letters) {
    // F_OK is 0, so without any of the letters below only the file's existence is checked; "RW"
    // asks for both rights.
    int wanted = F_OK;
    if (letters.find_first_of("RrXx") != std::string_view::npos) wanted |= R_OK;
    if (letters.find_first_of("Ww") != std::string_view::npos) wanted |= W_OK;
    return access(real_name(path).c_str(), wanted) == 0;
}

std::optional<std::string> DirOfPath(std::string_view path) {
    // Both kinds of slash separate, and the last one stays in the result: "bin/tool" gives "bin/".
    // A name without one has no folder to return.
    const std::size_t separator = path.find_last_of("/\\");
    if (separator == std::string_view::npos) return std::nullopt;
    return std::string(path.substr(0, separator + 1));
}

std::optional<std::string> IniLookup(std::string_view section, std::string_view key, std::string_view file) {
    // A name with a folder is read as it is; for a bare one, configuration_file supplies the path.
    const bool has_folder = file.find_first_of("/\\") != std::string_view::npos;
    std::vector<std::string> lines;
    read_lines(has_folder ? std::string(file) : configuration_file(file), lines);
    const auto trimmed = [](std::string_view text) {
        const std::size_t first = text.find_first_not_of(" \t");
        if (first == std::string_view::npos) return std::string_view();
        return text.substr(first, text.find_last_not_of(" \t") - first + 1);
    };
    bool inside = false;
    for (const std::string& line : lines) {
        const std::string_view text = trimmed(line);
        if (text.starts_with('[')) {
            // In "[General]" the bracket is at 8, so 7 characters are taken from 1 on. Each
            // heading switches `inside` anew, so a section may appear in several places.
            inside = StrEqualNoCase(text.substr(1, text.find(']') - 1), section);
            continue;
        }
        const std::size_t equals = text.find('=');
        if (!inside || equals == std::string_view::npos || !StrEqualNoCase(trimmed(text.substr(0, equals)), key))
            continue;
        std::string_view value = trimmed(text.substr(equals + 1));
        // Quotes go only in pairs, and a single quote character alone is kept. Blanks within the
        // quotes survive, as trimming came before.
        if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.front() == value.back())
            value = value.substr(1, value.size() - 2);
        // This word counts as no value and ends the search, so a later line with the same key is
        // not looked at.
        if (value == "notfound") return std::nullopt;
        return std::string(value);
    }
    return std::nullopt;
}

std::optional<std::string> HomeFolder() {
    // The second file is asked only when the first has no value; an empty value is an answer too.
    if (auto folder = IniLookup("General", "ORBELINE_HOME", "orbeline.ini")) return folder;
    return IniLookup("Mirto", "MIRTO_HOME", "mirto.ini");
}

std::optional<std::string> HomeBinFolder() {
    std::optional<std::string> folder = HomeFolder();
    if (folder) *folder += "/bin/";
    return folder;
}

std::optional<std::string> FindProgram(bool use_environment, std::string_view name) {
    if (use_environment) {
        // The name goes into the variable as it was given, while the file names below are made
        // with small letters. A variable that leads to nothing runnable is passed over.
        const char* value = std::getenv(("MIRTO_" + std::string(name)).c_str());
        const std::string path = real_name(value != nullptr ? value : "");
        if (can_be_run(path)) return path;
    }
    std::error_code ignored;
    // When the link cannot be read the path is empty, DirOfPath returns nothing, and the loop goes
    // on to the home folder.
    const auto beside = DirOfPath(std::filesystem::read_symlink("/proc/self/exe", ignored).string());
    for (const std::optional<std::string>& folder : {beside, HomeBinFolder()}) {
        if (!folder) continue;
        const std::string path = real_name(*folder + StrLowerDup(name));
        if (can_be_run(path)) return path;
    }
    return std::nullopt;
}

int RunProgram(std::string_view, std::string_view path, std::string_view argument, int, int flag) {
    return SpawnQuoted(path, argument, flag);
}

int SpawnQuoted(std::string_view path, std::string_view argument, int flag) {
    if (path.empty()) return 0;
    const std::string program = real_name(path);
    pid_t child;
    // The argument arrives as a single one, blanks and quotes included, since no shell takes it
    // apart.
    if (!start(program, {program, to_utf8(argument)}, child)) return -1;
    // Without waiting, 0 says only that the program was started.
    if (flag != 0) return 0;
    int state = 0;
    // A signal may interrupt the waiting while the child still runs, so EINTR means to wait again.
    while (waitpid(child, &state, 0) < 0)
        if (errno != EINTR) return -1;
    // A child ended by signal 9 gives 128 + 9 = 137, as shells report it.
    return WIFEXITED(state) ? WEXITSTATUS(state) : 128 + WTERMSIG(state);
}

// Here blanks, quotes and "$" have their meaning for the shell. True says that the shell was
// started, not that the command succeeded.
bool start_shell(std::string_view command) {
    pid_t child;
    return start("/bin/sh", {"sh", "-c", to_utf8(command)}, child);
}

} // namespace quav
