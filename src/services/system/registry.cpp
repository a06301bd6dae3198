/*
 * Keeps a list of routines under names and calls them with checked signatures. CBREG fills the
 * list, and the CBC... functions go through the template call, which finds the entry, compares the
 * stored type with the wanted one and leaves a status for CBSTAT. GETVRS and CbGetVersionText
 * build on this to fetch one text of a version routine. At the end stand two functions that run
 * shell commands and do not use the list.
 */
#include "services/system/registry.h"

#include "platform/characters.h"
#include "services/system/identity.h"
#include "services/text/helpers.h"

#include <cstdio>
#include <cstdlib>
#include <vector>

namespace quav {
namespace {

constexpr int called = 0;
constexpr int not_called = 1;
// Names that agree in their first 95 characters are the same name, although an entry stores its
// name at full length.
constexpr int significant_characters = 95;

struct Entry {
    std::string name;
    RegisteredRoutine routine;
};

struct Registry {
    std::vector<Entry> entries;
    int last_status = 0;
    int versions = 0;
};
Registry registry;

// The pointer leads into the vector, so it holds only until the next new name is registered.
Entry* find(TextIn name) {
    for (Entry& entry : registry.entries)
        if (StrNEqualNoCase(entry.name, name.trimmed(), significant_characters)) return &entry;
    return nullptr;
}

/// Calls the routine when it takes exactly these arguments, and records whether it did.
template <typename Signature, typename... Arguments>
bool call(TextIn name, Arguments&&... arguments) {
    // get_if gives null when the entry holds another signature, and a stored null pointer counts
    // as not called too.
    const Entry* entry = find(name);
    const Signature* routine = entry != nullptr ? std::get_if<Signature>(&entry->routine) : nullptr;
    const bool found = routine != nullptr && *routine != nullptr;
    if (found) (*routine)(arguments...);
    // Set after the routine has returned, so calls that the routine itself makes do not leave
    // their status behind.
    registry.last_status = found ? called : not_called;
    return found;
}

} // namespace

void CBREG(RegisteredRoutine routine, TextIn name, int& status) {
    status = name.blank() ? 1 : 0;
    if (status != 0) return;
    // The replacement may have another signature; calls with the old one then report not called.
    if (Entry* entry = find(name))
        entry->routine = routine;
    else
        registry.entries.push_back({name.str(), routine});
}

void CBRVER(RegisteredRoutine routine) {
    int status = 0;
    CBREG(routine, "VERSION_" + std::to_string(registry.versions), status);
    ++registry.versions;
}

void CBFIND(TextIn name, RegisteredRoutine& routine, int& status) {
    const Entry* entry = find(name);
    routine = entry != nullptr ? entry->routine : RegisteredRoutine();
    status = entry != nullptr ? 0 : 1;
}

void CBCALL(TextIn name) {
    call<PlainRoutine>(name);
}
void CBCTXT(TextIn name, TextOut text) {
    call<TextRoutine>(name, text);
}
void CBCTV1(TextIn name, TextOut text, int& value) {
    call<TextValueRoutine>(name, text, value);
}
void CBCTV2(TextIn name, TextOut text, int& value1, int& value2) {
    call<TextTwoValuesRoutine>(name, text, value1, value2);
}

void CBCTX6(TextIn name, TextOut t1, TextOut t2, TextOut t3, TextOut t4, TextOut t5, TextOut t6) {
    if (call<SixTextsRoutine>(name, t1, t2, t3, t4, t5, t6)) return;
    // Reached for a routine of another signature too. GETVRS relies on it: its texts are blank,
    // not undefined, when nothing was called.
    for (const TextOut& text : {t1, t2, t3, t4, t5, t6}) text = "";
}

void CBSTAT(int mode, int& status) {
    // Other modes change neither the status nor the record.
    if (mode == 1) status = registry.last_status;
    if (mode == 2) registry.last_status = status;
}

void GETVRS(TextIn name, TextIn key, TextOut text) {
    Text<20> program;
    Text<255> subtitle;
    Text<20> version;
    Text<20> update;
    Text<100> further;
    Text<20> date;
    CBCTX6(name, program, subtitle, version, update, further, date);
    // Only capitals are recognised; another first letter returns the error text as if it were the
    // result.
    switch (key.at(1)) {
    case 'P':
        text = program;
        break;
    case 'S':
        text = subtitle;
        break;
    case 'V':
        text = version;
        break;
    case 'I':
        text = update;
        break;
    case 'R':
        text = further;
        break;
    case 'D':
        text = date;
        break;
    default:
        text = "Error in GETVRS";
        break;
    }
}

std::optional<std::string> CbGetVersionText(std::string_view name, std::string_view key) {
    // Asked first because GETVRS would return a blank text for an unknown name, which looks the
    // same as a version text that is empty.
    if (find(name) == nullptr) return std::nullopt;
    Text<255> text;
    GETVRS(name, key, text);
    return text.str();
}

void SHLCMD(TextIn command) {
    ShellCommand(command.trimmed(), false);
}

void ShellCommand(std::string_view command, bool asynchronous) {
    if (asynchronous) {
        start_shell(command);
        return;
    }
    // Output still in the buffer would otherwise appear after that of the command.
    std::fflush(stdout);
    // A result of -1 means that no shell could be started or waited for; the command's own exit
    // status is not passed on.
    if (std::system(to_utf8(command).c_str()) == -1) std::perror("sh");
}

} // namespace quav
