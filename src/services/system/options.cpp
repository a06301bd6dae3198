/*
 * Collects options from the command line and from an argument file in one store, and answers
 * questions about them by name. ArgParse joins the arguments, ArgParseOne cuts the text into words
 * and options, set_option finds the name, SetKnownArg checks the value and keep stores it. The
 * file named by ARGFILE is read afterwards, so that it only fills gaps. The parsing functions
 * leave an error in the shared message, which ArgParseOne shows, counts and clears after each
 * piece.
 */
#include "services/system/options.h"

#include "platform/characters.h"
#include "services/system/optiontable.h"
#include "services/system/units.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <vector>

namespace quav {
namespace {

using namespace std::string_view_literals;

constexpr std::size_t max_options = 100;
// The answer of StrListResolve when several names fit; other negative answers count as no match.
constexpr int ambiguous = -1;
constexpr int store_full = -2;

// The text is kept beside the number. A number stored by store_option has no text, and a negated
// integer or real option loses its own.
struct Option {
    std::string name;
    OptionKind kind = OptionKind::free_text;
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

// Returns the option's index, or store_full. Names are compared without regard to case. On the
// command line a later value replaces an earlier one, while in a file the first one stays.
int keep(Option option) {
    auto found = std::find_if(store.options.begin(), store.options.end(),
                              [&](const Option& kept) { return StrEqualNoCase(kept.name, option.name); });
    const auto index = static_cast<int>(found - store.options.begin());
    if (found == store.options.end()) {
        if (store.options.size() >= max_options) {
            store.message = "Too many command line arguments. Max " + std::to_string(max_options) + " allowed.";
            return store_full;
        }
        // Adding may move the whole vector, so the iterator has to be taken anew; the index
        // computed above stays right.
        found = store.options.emplace(found);
    } else if (store.reading_file) {
        return index;
    }
    say(2, "     /" + option.name + " = " + option.text.value_or("(Not specified)"));
    *found = std::move(option);
    return index;
}

// The pointer leads into the store and holds only until an option is added or the store is
// cleared.
const Option* resolve(std::string_view name, int& status) {
    std::vector<std::string_view> names;
    for (const Option& option : store.options) names.push_back(option.name);
    const int index = StrListResolve(names, static_cast<int>(names.size()), name);
    // Ambiguous is negative too, so it must be tested before the general case.
    status = index == ambiguous ? option_ambiguous : index < 0 ? option_missing : option_found;
    return status == option_found ? &store.options[static_cast<std::size_t>(index)] : nullptr;
}

bool white(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}

/// Cuts one text of options into its pieces.
class OptionText {
public:
    // Only a view is kept: the text must outlive this object and the pieces it hands out.
    explicit OptionText(std::string_view text) : text_(text) {}

    // Past the end this answers a blank, so a word at the very end looks as if white space
    // followed it.
    char next() const { return at_ < text_.size() ? text_[at_] : ' '; }
    bool ended() const { return at_ >= text_.size(); }
    void skip_white() {
        while (!ended() && white(next())) ++at_;
    }
    bool take(char c) {
        // Without the test for the end, the blank that next gives there could be taken as a real
        // character.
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
            // A slash ends a plain value: /F=a/b gives the value a and then an option b. Values
            // with slashes need quotes.
            const std::string_view plain = word("/");
            return plain.empty() ? std::nullopt : std::optional(plain);
        }
        const char quote = text_[at_++];
        const std::size_t begin = at_;
        // Without a closing quote the value runs to the end of the text. An empty pair of quotes
        // gives an empty value, which is not the same as a missing one.
        at_ = std::min(text_.find(quote, begin), text_.size());
        const std::string_view quoted = text_.substr(begin, at_ - begin);
        take(quote);
        return quoted;
    }

private:
    std::string_view text_;
    std::size_t at_ = 0;
};

// Kinds other than toggle and keyword get no text when negated, so option_text reports them as
// missing.
std::optional<std::string> text_of_negated(const KnownOption& known) {
    if (known.kind == OptionKind::toggle) return "OFF";
    if (known.kind == OptionKind::keyword) return std::string(known.values.front());
    return std::nullopt;
}

/// Puts a checked value into the option. False when it is refused, with the reason in the message if it is told.
bool take_value(const KnownOption& known, std::optional<std::string_view> value, Option& option) {
    const std::string name = "/" + std::string(known.name);
    // The form used in messages: the value abc for an option SIZE reads /SIZE(=abc).
    const std::string typed = value ? name + "(=" + std::string(*value) + ")" : name;
    const auto refuse = [](const std::string& reason) {
        store.message = reason;
        return false;
    };
    switch (known.kind) {
    case OptionKind::toggle:
        option.integer = 1;
        option.text = "ON";
        return true;
    case OptionKind::keyword: {
        if (!value) return refuse(name + " must have a value.");
        const int index = StrListResolve(known.values, static_cast<int>(known.values.size()), *value);
        if (index == ambiguous) return false;
        // The position in the list of values, from 0, or -1 for an unknown word, whose text then
        // stays as typed.
        option.integer = std::max(index, -1);
        // Another word is kept for a part of the program that knows more of them.
        if (index >= 0) option.text = known.values[static_cast<std::size_t>(index)];
        return true;
    }
    case OptionKind::integer:
        // The refusal itself returns false, so a missing or unreadable value sets the message and
        // fails in one expression.
        return (value && StrToInt(*value, option.integer)) || refuse(typed + " must have an integer value.");
    case OptionKind::real:
        return (value && StrToReal(*value, option.real)) || refuse(typed + " must have a numerical value.");
    default:
        return true;
    }
}

/// Resolves an option's name and stores it.
void set_option(std::string_view name, std::optional<std::string_view> value) {
    const OptionNames& names = option_names();
    const int index = StrListResolve(names.list, static_cast<int>(names.list.size()), name);
    if (index == ambiguous) {
        store.message = "Ambiguous match: /" + std::string(name) + " has been ignored.";
    } else if (index < 0) {
        // An unknown option is stored all the same, so a part of the program that asks for it by
        // name can find it.
        keep({std::string(name), OptionKind::free_text, 0, 0, std::optional<std::string>(value)});
        // A mistyped one would make a job do nothing. A file of options is shared with other programs.
        if (!store.reading_file && !is_asked_for(name))
            say(1, "Cmd.Line: Unknown option /" + std::string(name) + " has no effect.");
    } else {
        // The list holds the plain names first and the negated ones behind them. With 10 known
        // options, index 12 is a negated name, and the rows tell which option it belongs to.
        const bool negated = static_cast<std::size_t>(index) >= known_options().size();
        SetKnownArg(names.rows[static_cast<std::size_t>(index)], negated, value);
    }
}

/// The one option without a slash, "-LINE" or "-L", when a word begins with it; else empty.
std::string_view line_switch(std::string_view word) {
    // The longer form comes first, because -L also begins -LINE and would match it.
    for (const std::string_view option : {"-LINE"sv, "-L"sv})
        if (StrEqualNoCase(word.substr(0, option.size()), option)) return option;
    return {};
}

/// Reads a word that does not begin with a slash.
void read_word(OptionText& options, int& positional) {
    const std::string_view word = options.word("/");
    const std::string_view option = line_switch(word);
    // The switch has to fill the whole word and be followed by white space or the end.
    if (!option.empty() && option.size() == word.size() && white(options.next())) {
        set_option("INTERFACE", "LINE");
    } else if (!option.empty()) {
        // Skips what is attached, so that in -L/X the X is not read as an option.
        options.word("");
        store.message = std::string(option) + " must stand by itself.";
    } else if (++positional <= 3) {
        keep({"ARG" + std::to_string(positional), OptionKind::free_text, 0, 0, std::string(word)});
    }
}

/// Reads an option behind its slash; false when its value is missing, which ends the text.
bool read_option(OptionText& options) {
    const std::string_view name = options.word("=/");
    if (name.empty()) {
        store.message = "Missing command line argument after / ";
        return true;
    }
    // White space may stand on both sides of the equals sign: /SIZE = 5 reads like /SIZE=5.
    options.skip_white();
    std::optional<std::string_view> value;
    if (options.take('=')) {
        value = options.value();
        if (!value) {
            store.message = "Missing value after /" + std::string(name) + "= ";
            // The rest of the text is dropped: after /A= /B the option B is not read.
            return false;
        }
    }
    set_option(name, value);
    return true;
}

/// Reads the sections of the program and of its family.
void read_argument_file(std::string_view section, const std::string& file) {
    std::vector<std::string> lines;
    if (read_lines(file, lines) != 0) {
        say(2, "Arg. file : " + file + " not found");
        return;
    }
    say(2, "Reading arg. file: " + file);
    // Makes keep leave existing options alone, so the command line wins over the file. It must be
    // reset at the end, or later options could no longer replace older ones.
    store.reading_file = true;
    bool taken = false;
    for (const std::string& line : lines) {
        const std::size_t first = line.find_first_not_of(" \t");
        if (first == std::string::npos) continue;
        if (line[first] == '[') {
            // Without a closing bracket the name runs to the end of the line.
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
    // The value starts as typed; take_value may replace it with the full keyword or ON.
    Option option{std::string(entry.name), entry.kind, 0, 0, std::optional<std::string>(value)};
    if (negated) {
        option.text = text_of_negated(entry);
    } else if (!take_value(entry, value, option)) {
        return -1;
    }
    const int message_level = option.integer;
    if (keep(std::move(option)) < 0) return -1;
    // Takes effect at once, so the options that follow in the same text are already reported at
    // the new level. A negative number leaves the level alone.
    if (entry.name == "ARGINFO" && message_level >= 0) store.message_level = message_level;
    return 0;
}

// Returns the number of errors, or -1 for a text without any content. An error does not stop the
// parsing unless a value is missing after an equals sign.
int ArgParseOne(std::string_view text) {
    store.message.clear();
    OptionText options(text);
    options.skip_white();
    if (options.ended()) return -1;
    int errors = 0;
    int positional = 0;
    bool complete = true;
    for (; complete && !options.ended(); options.skip_white()) {
        if (options.take('/'))
            complete = read_option(options);
        else
            read_word(options, positional);
        if (store.message.empty()) continue;
        say(1, "Cmd.Line: " + store.message);
        store.message.clear();
        ++errors;
    }
    return errors;
}

int ArgParse(std::string_view section, std::span<const std::string> values) {
    // The first value is the program itself; it is stored without being parsed.
    if (!values.empty()) keep({"EXECUTABLE", OptionKind::text, 0, 0, values.front()});
    std::string text;
    // The arguments become one text again, so a value with blanks survives only if it still has
    // quotes around it; quoted_argument adds them.
    for (std::size_t i = 1; i < values.size(); ++i) text += values[i] + " ";
    const int errors = std::max(ArgParseOne(text), 0);
    const std::string count = std::to_string(errors) + (errors == 1 ? " error" : " errors");
    if (errors > 0) say(1, count + " in parsing of command line arguments.");
    int status = 0;
    // Has to follow the command line, which may name the file. Errors in the file are shown but
    // not added to the result.
    if (const auto file = option_text("ARGFILE", status)) read_argument_file(section, *file);
    return errors;
}

std::optional<std::string> option_text(std::string_view name, int& status) {
    const Option* option = resolve(name, status);
    if (option == nullptr) return std::nullopt;
    // An option that is present but has no text counts as missing here.
    if (!option->text) status = option_missing;
    return option->text;
}

void OPTTXT(TextIn name, TextOut value, int& status) {
    const std::optional<std::string> text = option_text(name.trimmed(), status);
    value = text ? TextIn(*text) : TextIn();
    // Only the trimmed text is measured: 12 characters for a target of 10 are reported as cut.
    if (text && TextIn(*text).trimmed().size() > static_cast<std::size_t>(value.length())) status = option_cut;
}

void OPTINT(TextIn name, int& value, int& status) {
    // The value stays 0 when the option is missing or ambiguous.
    value = 0;
    const Option* option = resolve(name.trimmed(), status);
    if (option == nullptr) return;
    if (option->kind == OptionKind::integer)
        value = option->integer;
    else if (!option->text)
        status = option_missing;
    else if (!StrToInt(*option->text, value))
        status = option_no_number;
}

// Stored without a text, so OPTINT finds the number while option_text reports the option as
// missing.
void store_option(std::string_view name, int value) {
    keep({std::string(name), OptionKind::integer, value, 0, {}});
}

void forget_options() {
    // Also brings the message level back to 1.
    store = {};
}

// Prepares one argument for ArgParse: /program=A B becomes /program="A B". Texts without a leading
// slash, an equals sign or a value get no quotes.
std::string quoted_argument(std::string_view argument) {
    std::string text = to_latin1(argument);
    const std::size_t equals = text.find('=');
    if (!text.starts_with('/') || equals == std::string::npos || equals + 1 == text.size()) return text;
    const char first = text[equals + 1];
    // The length test keeps a single quote mark from passing as a pair; a value of just one double
    // quote is wrapped in single ones.
    if ((first == '\'' || first == '"') && text.size() > equals + 2 && text.back() == first) return text;
    // Parsing ends a value at the next quote of the same kind, so a value with double quotes
    // inside is put in single ones.
    const char quote = text.find('"', equals) == std::string::npos ? '"' : '\'';
    return text.substr(0, equals + 1) + quote + text.substr(equals + 1) + quote;
}

} // namespace quav
