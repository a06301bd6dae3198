/*
 * Keeps two stores in one static object: named settings that the program writes and reads, and the
 * lines of the site's configuration. load_site_configuration must run before a site lookup can
 * find anything. SITCFG scans those lines and lets WRDLST cut out single words; site_text, LETCAS
 * and MEMSIZ are built on SITCFG. Slots that SITCFG leaves empty hold a comma, so its callers go
 * by the count or by the word they expect.
 */
#include "services/system/settings.h"

#include "platform/filenames.h"
#include "services/system/identity.h"
#include "services/system/units.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <string>
#include <vector>

namespace quav {
namespace {

// A new name beyond this number is dropped without a sign to the caller.
constexpr std::size_t max_settings = 100;
constexpr std::size_t max_lines_of_site = 2000;
constexpr int line_length = 70;

struct Setting {
    Text<90> name;
    std::string value; // as long as it was given: a file name must not be cut
};

struct Stores {
    std::vector<Setting> settings;
    std::vector<Text<line_length>> site;
};
Stores stores;

/// Fills `lines` from `count` on with the words of a list after its first one.
void append_words(TextIn list, TextsOut lines, int max_lines, int& count) {
    // Starting at 1 passes over the key. On a continuation line the leading blank counts as an
    // empty first word, so "   Norway" gives Norway at once. The count runs on from one line to
    // the next.
    for (int skipped = 1; count < max_lines; ++count) {
        const TextOut word = lines[static_cast<std::size_t>(count)];
        WRDLST("GET", list, skipped++, word);
        if (word.blank()) return;
    }
}

/// The value behind "KEY:", up to the next blank; up to the line's end when it begins with one.
TextIn tail(TextIn line, int colon) {
    // "HELP2: all of it" gives " all of it" with its blank, while "HELP:one two" gives just "one".
    if (line.at(colon + 1) == ' ') return line.sub(colon + 1, line_length);
    const std::string_view rest = line.sub(colon + 1, line_length).view();
    return rest.substr(0, rest.find(' '));
}

/// The size of one level: the computer's own value, else the general one.
int configured_size(const std::string& key, const std::string& computer) {
    std::array<Text<50>, 30> words;
    int count = 0;
    SITCFG("GET", key, words, static_cast<int>(words.size()), count);
    // The size of the array cannot serve as a test here, since unused words are filled with
    // commas.
    if (count == 0) return 0;
    int general = 0;
    int own = 0;
    StrToInt(words[0].trimmed(), general);
    // The last entry for this computer wins: "100 HOST=200 HOST=250" gives 250 on HOST. Clearing
    // the number first keeps an earlier entry from showing through a later one.
    for (const Text<50>& word : words) {
        const std::string_view text = word.trimmed();
        if (!text.starts_with(computer + "=")) continue;
        own = 0;
        StrToInt(text.substr(computer.size() + 1), own);
    }
    // A size of 0 counts as not configured, here and in MEMSIZ.
    return own != 0 ? own : general;
}

} // namespace

void forget_settings() {
    stores = {};
}

void SETTNG(TextIn mode, TextIn name, TextByMode value) {
    // Names are compared after being brought to 90 characters, the length in which they are
    // stored.
    const Text<90> key = name;
    const auto found = std::find_if(stores.settings.begin(), stores.settings.end(),
                                    [&](const Setting& setting) { return TextIn(setting.name) == key; });
    if (mode == "GET") {
        value.set(found == stores.settings.end() ? TextIn() : TextIn(found->value));
    } else if (mode == "PUT") {
        // Looked up before the limit is checked, so a known name can still change when the store
        // is full. Any mode other than GET and PUT, "put" included, does nothing.
        if (found != stores.settings.end())
            found->value = value.get().str();
        else if (stores.settings.size() < max_settings)
            stores.settings.push_back({key, value.get().str()});
    }
}

void load_site_configuration() {
    std::vector<std::string> lines;
    const std::string file = configuration_file("mirto.cfg");
    if (!file.empty()) read_lines(file, lines);
    lines.resize(std::min(lines.size(), max_lines_of_site));
    // Replaces the lines of an earlier load, also when no file was found: the store is then empty.
    stores.site.assign(lines.begin(), lines.end());
}

void SITCFG(TextIn mode, TextIn key, TextsOut lines, int max_lines, int& count) {
    max_lines = std::min(max_lines, static_cast<int>(lines.size()));
    for (int i = 0; i < max_lines; ++i) lines[static_cast<std::size_t>(i)] = "";
    count = 0;
    const int n = TRIMLN(key);
    // This tests the beginning only, so each mode must look at what follows. For INSTALLATION, n
    // is 12: GET wants a blank as character 13 and so passes over "INSTALLATIONS x".
    const auto begins_with_key = [&](TextIn line) { return line.sub(1, n).view() == key.sub(1, n).view(); };
    for (std::size_t i = 0; i < stores.site.size(); ++i) {
        const TextIn line = stores.site[i];
        if (!begins_with_key(line)) continue;
        if (mode == "GET" && line.at(n + 1) == ' ') {
            append_words(line, lines, max_lines, count);
            // Continuation lines belong to the key just found. The break behind them makes the
            // first matching line win over later ones with the same key.
            while (++i < stores.site.size() && stores.site[i].at(1) == ' ')
                append_words(stores.site[i], lines, max_lines, count);
            break;
        }
        // A key with nothing behind its colon is passed over, and the search goes on to later
        // lines.
        if (mode == "GET-TAIL" && line.at(n + 1) == ':' && !line.sub(n + 2, line_length).blank()) {
            if (max_lines > 0) lines[0] = tail(line, n + 1);
            count = 1;
            break;
        }
        if (mode == "IDENTS" && count < max_lines)
            lines[static_cast<std::size_t>(count++)] = line.view().substr(0, line.view().find(' '));
    }
    for (int i = 0; i < max_lines; ++i)
        if (lines[static_cast<std::size_t>(i)].blank()) lines[static_cast<std::size_t>(i)] = ",";
}

std::string site_text(TextIn key) {
    std::array<Text<line_length>, 40> words;
    int count = 0;
    SITCFG("GET", key, words, static_cast<int>(words.size()), count);
    std::string text;
    // Going by the count keeps out the commas in the unused slots.
    for (int i = 0; i < count; ++i) text += (i > 0 ? " " : "") + words[static_cast<std::size_t>(i)].str();
    return text;
}

void WRDLST(TextIn mode, TextIn list, int n, TextOut word) {
    if (mode != "GET") return;
    // In a list that begins with a blank, the words start at number 1.
    const std::string_view text = list.trimmed();
    std::size_t begin = 0;
    // Each round goes to the next blank and then to the next word. In "KEY one  two" with n = 2,
    // begin moves from 0 to 4 and then to 9, where "two" starts. When the words run out, begin
    // becomes npos and the result is blank.
    for (; n > 0 && begin != std::string_view::npos; --n)
        begin = text.find_first_not_of(' ', std::min(text.find(' ', begin), text.size()));
    word = begin == std::string_view::npos ? std::string_view() : text.substr(begin, text.find(' ', begin) - begin);
}

bool LETCAS() {
    std::array<Text<15>, 1> word;
    int count = 0;
    SITCFG("GET", "LETTER-CASE", word, 1, count);
    // Without the key the word is a comma, which gives false.
    return TextIn(word[0]) == "UPPER";
}

void MEMSIZ(TextIn buffer_name, int& size) {
    Text<20> program;
    Text<20> computer;
    PRGNAM("GET", program);
    CMPNAM(computer);
    size = 0;
    // The most specific key comes first, such as MSIZE-HULL-BUF, then MSIZE-HULL, then MSIZE. A
    // general size at one level therefore beats the computer's own size at the next.
    if (!buffer_name.blank())
        size = configured_size("MSIZE-" + program.str() + "-" + buffer_name.str(), computer.str());
    if (size == 0) size = configured_size("MSIZE-" + program.str(), computer.str());
    if (size == 0) size = configured_size("MSIZE", computer.str());
}

void ENVVAL(TextIn name, TextOut value) {
    const char* found = std::getenv(name.str().c_str());
    // A variable that is set but empty cannot be told from one that is not set.
    value = found != nullptr ? std::string_view(found) : std::string_view();
}

} // namespace quav
