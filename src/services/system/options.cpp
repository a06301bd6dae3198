#include "services/system/options.h"

#include "platform/characters.h"
#include "services/system/units.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <array>
#include <vector>

namespace quav {
namespace {

using namespace std::string_view_literals;

enum class Kind { toggle = 1, keyword = 2, text = 3, free_text = 4, integer = 5, real = 6 };

struct KnownOption {
    std::string_view name;
    bool negation;
    Kind kind;
    std::vector<std::string_view> values = {};
};

const std::vector<KnownOption>& known_options() {
    static const std::vector<KnownOption> table = {
        {"EXECUTABLE", false, Kind::text},
        {"HEADER", true, Kind::keyword, {"NONE", "SHORT"}},
        {"PREFIX", false, Kind::text},
        {"NAME", false, Kind::text},
        {"STATUS", false, Kind::keyword, {"OLD", "NEW", "UNKNOWN"}},
        {"ARGFILE", true, Kind::text},
        {"INTERFACE", false, Kind::keyword, {"LINE", "WINDOWS", "PICK", "COMMAND"}},
        {"COMPANY-NAME", true, Kind::free_text},
        {"DISPLAY-DEVICE", false, Kind::keyword, {"3279",
                                                  "APOLLO",
                                                  "CDC-721",
                                                  "DUMMY",
                                                  "EGA",
                                                  "SVGA-600x800",
                                                  "SVGA-1024x768",
                                                  "TDV-2200",
                                                  "TPAZ-MONO",
                                                  "TPAZ-COLOUR",
                                                  "TX4014-15-16-54",
                                                  "TX4105",
                                                  "TX4107-09-13-15",
                                                  "VT125",
                                                  "VT240",
                                                  "VT340",
                                                  "VGA",
                                                  "WESTWARD-3219",
                                                  "WESTWARD-3220",
                                                  "X-WINDOW"}},
        {"DISPLAY-COLOUR", false, Kind::keyword, {"ON", "OFF"}},
        {"PLOT-COLOUR", false, Kind::keyword, {"ON", "OFF", "GREYSCALE"}},
        {"PLOT-FORMAT",
         false,
         Kind::keyword,
         {"CGM-BINARY", "HPGL-2", "HPGL-7470", "HPGL-7550", "LN03-PLUS", "POSTSCRIPT", "MIRTO-NEUTRAL",
          "WINDOWS-PRINTER"}},
        {"PLOT-PAGE-SIZE", false, Kind::keyword, {"A0", "A1", "A2", "A3", "A4", "A5"}},
        {"PLOT-ORIENTATION", false, Kind::keyword, {"PORTRAIT", "LANDSCAPE"}},
        {"READ-SUPERELEMENT", true, Kind::integer},
        {"WRITE-SUPERELEMENT", true, Kind::integer},
        {"COMMAND-FILE", true, Kind::text},
        {"FORCED-EXIT", true, Kind::toggle},
        {"MENUFILE", true, Kind::text},
        {"HELPFILE", true, Kind::text},
        {"ARGINFO", true, Kind::keyword, {"NONE", "ERROR", "ALL"}},
        {"STRUCTURE-TYPE", false, Kind::free_text},
        {"EYEDIR-X", false, Kind::real},
        {"EYEDIR-Y", false, Kind::real},
        {"EYEDIR-Z", false, Kind::real},
        {"PROGRAM", true, Kind::free_text},
        {"VERSION", true, Kind::free_text},
        {"MODE", true, Kind::free_text},
        {"PARENT-NETADDR", false, Kind::integer},
        {"PARENT-NODE", false, Kind::free_text},
        {"NETDEBUG", true, Kind::toggle},
        {"WINDOW-SIZE", false, Kind::integer},
        {"PRINT-FORMFEED", false, Kind::keyword, {"ASCII", "FORTRAN"}},
        {"INPUT-FILE", true, Kind::text},
    };
    return table;
}

/// The names an option can be typed by: those of the table, then "NO" with those that can be negated.
struct OptionNames {
    std::vector<std::string> texts;
    std::vector<int> rows;
    std::vector<std::string_view> list;

    OptionNames() {
        const auto& known = known_options();
        for (const bool negated : {false, true})
            for (std::size_t row = 0; row < known.size(); ++row) {
                if (negated && !known[row].negation) continue;
                texts.push_back((negated ? "NO" : "") + std::string(known[row].name));
                rows.push_back(static_cast<int>(row));
            }
        list.assign(texts.begin(), texts.end());
    }
};

constexpr std::size_t max_options = 100;
constexpr int ambiguous = -1;
constexpr int store_full = -2;

struct Option {
    std::string name;
    Kind kind = Kind::free_text;
    int integer = 0;
    double real = 0;
    std::optional<std::string> text;
};

struct OptionStore {
    std::vector<Option> options;
    bool reading_file = false; ///< the options of a file only fill gaps
    int message_level = 1;     ///< 0 nothing, 1 errors, 2 everything
    std::string message;       ///< of the last error, without line end
};
OptionStore store;

void say(int level, const std::string& line) {
    if (store.message_level >= level) show_line(line);
}

int keep(Option option) {
    auto found = std::find_if(store.options.begin(), store.options.end(),
                              [&](const Option& kept) { return StrEqualNoCase(kept.name, option.name); });
    const auto index = static_cast<int>(found - store.options.begin());
    if (found == store.options.end()) {
        if (store.options.size() >= max_options) {
            store.message = "Too many command line arguments. Max " + std::to_string(max_options) + " allowed.";
            return store_full;
        }
        found = store.options.emplace(found);
    } else if (store.reading_file) {
        return index;
    }
    say(2, "     /" + option.name + " = " + option.text.value_or("(Not specified)"));
    *found = std::move(option);
    return index;
}

const Option* resolve(std::string_view name, int& status) {
    std::vector<std::string_view> names;
    for (const Option& option : store.options) names.push_back(option.name);
    const int index = StrListResolve(names, static_cast<int>(names.size()), name);
    status = index == ambiguous ? option_ambiguous : index < 0 ? option_missing : option_found;
    return status == option_found ? &store.options[static_cast<std::size_t>(index)] : nullptr;
}

bool white(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}

/// Cuts one text of options into its pieces.
class OptionText {
public:
    explicit OptionText(std::string_view text) : text_(text) {}

    char next() const { return at_ < text_.size() ? text_[at_] : ' '; }
    bool ended() const { return at_ >= text_.size(); }
    void skip_white() {
        while (!ended() && white(next())) ++at_;
    }
    bool take(char c) {
        const bool there = !ended() && next() == c;
        if (there) ++at_;
        return there;
    }
    /// Up to white space or one of `stops`.
    std::string_view word(std::string_view stops) {
        const std::size_t begin = at_;
        while (!ended() && !white(next()) && stops.find(next()) == std::string_view::npos) ++at_;
        return text_.substr(begin, at_ - begin);
    }
    /// A value in quotes or up to white space or a slash; none when it is missing.
    std::optional<std::string_view> value() {
        skip_white();
        if (next() != '\'' && next() != '"') {
            const std::string_view plain = word("/");
            return plain.empty() ? std::nullopt : std::optional(plain);
        }
        const char quote = text_[at_++];
        const std::size_t begin = at_;
        at_ = std::min(text_.find(quote, begin), text_.size());
        const std::string_view quoted = text_.substr(begin, at_ - begin);
        take(quote);
        return quoted;
    }

private:
    std::string_view text_;
    std::size_t at_ = 0;
};

/// Resolves an option's name and stores it.
void set_option(std::string_view name, std::optional<std::string_view> value) {
    static const OptionNames names;
    const int index = StrListResolve(names.list, static_cast<int>(names.list.size()), name);
    if (index == ambiguous) {
        store.message = "Ambiguous match: /" + std::string(name) + " has been ignored.";
    } else if (index < 0) {
        keep({std::string(name), Kind::free_text, 0, 0, std::optional<std::string>(value)});
    } else {
        const bool negated = static_cast<std::size_t>(index) >= known_options().size();
        SetKnownArg(names.rows[static_cast<std::size_t>(index)], negated, value);
    }
}

/// The one option without a slash, "-LINE" or "-L", when a word begins with it; else empty.
std::string_view line_switch(std::string_view word) {
    for (const std::string_view option : {"-LINE"sv, "-L"sv})
        if (StrEqualNoCase(word.substr(0, option.size()), option)) return option;
    return {};
}

std::string errors_text(int errors) {
    return (errors == 1 ? "1 error" : std::to_string(errors) + " errors") + " in parsing of command line arguments.";
}

/// Reads the sections of the program and of its family.
void read_argument_file(std::string_view section, const std::string& file) {
    std::vector<std::string> lines;
    if (read_lines(file, lines) != 0) {
        say(2, "Arg. file : " + file + " not found");
        return;
    }
    say(2, "Reading arg. file: " + file);
    store.reading_file = true;
    bool taken = false;
    for (const std::string& line : lines) {
        const std::size_t first = line.find_first_not_of(" \t");
        if (first == std::string::npos) continue;
        if (line[first] == '[') {
            const std::string name = line.substr(first + 1, line.find(']', first) - first - 1);
            taken = StrEqualNoCase(name, section) || StrEqualNoCase(name, "MIRTO");
        } else if (taken && ArgParseOne((line[first] == '/' ? "" : "/") + line.substr(first)) > 0) {
            say(1, "Cannot interpret: " + line);
        }
    }
    store.reading_file = false;
}

} // namespace

int SetKnownArg(int row, bool negated, std::optional<std::string_view> value) {
    const auto& known = known_options();
    if (row < 0 || static_cast<std::size_t>(row) >= known.size()) {
        store.message = "SetKnownArg called with illegal index: " + std::to_string(row);
        return -1;
    }
    const KnownOption& entry = known[static_cast<std::size_t>(row)];
    const std::string name = "/" + std::string(entry.name);
    Option option{std::string(entry.name), entry.kind, 0, 0, std::optional<std::string>(value)};
    const auto refuse = [](const std::string& message) {
        store.message = message;
        return -1;
    };
    if (negated) {
        option.text.reset();
        if (entry.kind == Kind::toggle) option.text = "OFF";
        if (entry.kind == Kind::keyword) option.text = entry.values.front();
    } else if (entry.kind == Kind::toggle) {
        option.integer = 1;
        option.text = "ON";
    } else if (entry.kind == Kind::keyword) {
        if (!value) return refuse(name + " must have a value.");
        option.integer = StrListResolve(entry.values, static_cast<int>(entry.values.size()), *value);
        if (option.integer == ambiguous) return -1;
        if (option.integer >= 0)
            option.text = entry.values[static_cast<std::size_t>(option.integer)];
        else
            option.integer = -1;
    } else if (entry.kind == Kind::integer || entry.kind == Kind::real) {
        const bool whole = entry.kind == Kind::integer;
        const std::string wanted = whole ? " must have an integer value." : " must have a numerical value.";
        if (!value) return refuse(name + wanted);
        if (!(whole ? StrToInt(*value, option.integer) : StrToReal(*value, option.real)))
            return refuse(name + "(=" + *option.text + ")" + wanted);
    }
    const int message_level = option.integer;
    if (keep(std::move(option)) < 0) return -1;
    if (entry.name == "ARGINFO") store.message_level = message_level;
    return 0;
}

int ArgParseOne(std::string_view text) {
    store.message.clear();
    OptionText options(text);
    options.skip_white();
    if (options.ended()) return -1;
    int errors = 0;
    const auto report = [&] {
        if (store.message.empty()) return;
        say(1, "Cmd.Line: " + store.message);
        store.message.clear();
        ++errors;
    };
    int positional = 0;
    for (; !options.ended(); options.skip_white()) {
        if (!options.take('/')) {
            const std::string_view word = options.word("/");
            const std::string_view option = line_switch(word);
            if (!option.empty() && option.size() == word.size() && white(options.next())) {
                set_option("INTERFACE", "LINE");
            } else if (!option.empty()) {
                options.word("");
                store.message = std::string(option) + " must stand by itself.";
            } else if (++positional <= 3) {
                keep({"ARG" + std::to_string(positional), Kind::free_text, 0, 0, std::string(word)});
            }
            report();
            continue;
        }
        if (white(options.next())) {
            store.message = "Missing command line argument after / ";
            report();
            continue;
        }
        const std::string_view name = options.word("=/");
        options.skip_white();
        std::optional<std::string_view> value;
        if (options.take('=')) {
            value = options.value();
            if (!value) {
                store.message = "Missing value after /" + std::string(name) + "= ";
                report();
                break;
            }
        }
        set_option(name, value);
        report();
    }
    return errors;
}

int ArgParse(std::string_view section, std::span<const std::string> values) {
    if (!values.empty()) keep({"EXECUTABLE", Kind::text, 0, 0, values.front()});
    std::string text;
    for (std::size_t i = 1; i < values.size(); ++i) text += values[i] + " ";
    const int errors = std::max(ArgParseOne(text), 0);
    if (errors > 0) say(1, errors_text(errors));
    int status = 0;
    if (const auto file = option_text("ARGFILE", status)) read_argument_file(section, *file);
    return errors;
}

std::optional<std::string> option_text(std::string_view name, int& status) {
    const Option* option = resolve(name, status);
    if (option == nullptr) return std::nullopt;
    if (!option->text) status = option_missing;
    return option->text;
}

void OPTTXT(TextIn name, TextOut value, int& status) {
    const std::optional<std::string> text = option_text(name.trimmed(), status);
    value = text ? TextIn(*text) : TextIn();
    if (text && TextIn(*text).trimmed().size() > static_cast<std::size_t>(value.length())) status = option_cut;
}

void OPTINT(TextIn name, int& value, int& status) {
    value = 0;
    const Option* option = resolve(name.trimmed(), status);
    if (option == nullptr) return;
    if (option->kind == Kind::integer)
        value = option->integer;
    else if (!option->text)
        status = option_missing;
    else if (!StrToInt(*option->text, value))
        status = option_no_number;
}

bool option_given(std::string_view name) {
    int status = 0;
    return resolve(name, status) != nullptr;
}

void store_option(std::string_view name, int value) {
    keep({std::string(name), Kind::integer, value, 0, {}});
}

void forget_options() {
    store = {};
}

std::string quoted_argument(std::string_view argument) {
    std::string text = to_latin1(argument);
    const std::size_t equals = text.find('=');
    if (!text.starts_with('/') || equals == std::string::npos || equals + 1 == text.size()) return text;
    const char first = text[equals + 1];
    if ((first == '\'' || first == '"') && text.size() > equals + 2 && text.back() == first) return text;
    const char quote = text.find('"', equals) == std::string::npos ? '"' : '\'';
    return text.substr(0, equals + 1) + quote + text.substr(equals + 1) + quote;
}

} // namespace quav
