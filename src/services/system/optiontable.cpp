/*
 * Supplies the fixed data by which typed options are recognised: a table of options with their
 * kinds and words, the names derived from it, and a short list of names outside it. A row's
 * position is what identifies an option; option_names keeps it beside each name, so that a
 * resolved name leads back to its row. Table and names are built on first use and live until the
 * program ends.
 */
#include "services/system/optiontable.h"

#include "services/text/helpers.h"

#include <algorithm>

namespace quav {

const std::vector<KnownOption>& known_options() {
    using enum OptionKind;
    // The row below takes a copy of this list; the views in it point to literals, which last for
    // the whole run.
    static const std::vector<std::string_view> display_devices = {
        "3279",     "APOLLO",    "CDC-721",     "DUMMY",           "EGA",           "SVGA-600x800",    "SVGA-1024x768",
        "TDV-2200", "TPAZ-MONO", "TPAZ-COLOUR", "TX4014-15-16-54", "TX4105",        "TX4107-09-13-15", "VT125",
        "VT240",    "VT340",     "VGA",         "WESTWARD-3219",   "WESTWARD-3220", "X-WINDOW"};
    static const std::vector<std::string_view> plot_formats = {"CGM-BINARY",    "HPGL-2",         "HPGL-7470",
                                                               "HPGL-7550",     "LN03-PLUS",      "POSTSCRIPT",
                                                               "MIRTO-NEUTRAL", "WINDOWS-PRINTER"};
    // Kinds other than keyword leave the words empty. A new name that begins like another one
    // makes short abbreviations ambiguous: COM alone fits both COMPANY-NAME and COMMAND-FILE.
    static const std::vector<KnownOption> table = {
        {"EXECUTABLE", false, text},
        {"HEADER", true, keyword, {"NONE", "SHORT"}},
        {"PREFIX", false, text},
        {"NAME", false, text},
        {"STATUS", false, keyword, {"OLD", "NEW", "UNKNOWN"}},
        {"ARGFILE", true, text},
        {"INTERFACE", false, keyword, {"LINE", "WINDOWS", "PICK", "COMMAND"}},
        {"COMPANY-NAME", true, free_text},
        {"DISPLAY-DEVICE", false, keyword, display_devices},
        {"DISPLAY-COLOUR", false, keyword, {"ON", "OFF"}},
        {"PLOT-COLOUR", false, keyword, {"ON", "OFF", "GREYSCALE"}},
        {"PLOT-FORMAT", false, keyword, plot_formats},
        {"PLOT-PAGE-SIZE", false, keyword, {"A0", "A1", "A2", "A3", "A4", "A5"}},
        {"PLOT-ORIENTATION", false, keyword, {"PORTRAIT", "LANDSCAPE"}},
        {"READ-SUPERELEMENT", true, integer},
        {"WRITE-SUPERELEMENT", true, integer},
        {"COMMAND-FILE", true, text},
        {"FORCED-EXIT", true, toggle},
        {"MENUFILE", true, text},
        {"HELPFILE", true, text},
        {"ARGINFO", true, keyword, {"NONE", "ERROR", "ALL"}},
        {"STRUCTURE-TYPE", false, free_text},
        {"EYEDIR-X", false, real},
        {"EYEDIR-Y", false, real},
        {"EYEDIR-Z", false, real},
        {"PROGRAM", true, free_text},
        {"VERSION", true, free_text},
        {"MODE", true, free_text},
        {"PARENT-NETADDR", false, integer},
        {"PARENT-NODE", false, free_text},
        {"NETDEBUG", true, toggle},
        {"WINDOW-SIZE", false, integer},
        {"PRINT-FORMFEED", false, keyword, {"ASCII", "FORTRAN"}},
        {"INPUT-FILE", true, text},
    };
    return table;
}

const OptionNames& option_names() {
    static const OptionNames names = [] {
        OptionNames result;
        const auto& known = known_options();
        // Plain names come first, so name i belongs to row i for the 34 rows. From index 34 on
        // come the negated ones, beginning with NOHEADER for row 1.
        for (const bool negated : {false, true})
            for (std::size_t row = 0; row < known.size(); ++row) {
                if (negated && !known[row].negation) continue;
                result.texts.push_back((negated ? "NO" : "") + std::string(known[row].name));
                result.rows.push_back(static_cast<int>(row));
            }
        // The views may be taken only after the last push_back: a growing vector moves its
        // strings, and a short string can keep its characters inside itself. Returning the result
        // leaves the strings where they are.
        result.list.assign(result.texts.begin(), result.texts.end());
        return result;
    }();
    return names;
}

bool is_asked_for(std::string_view name) {
    // These names match in any case of letters but only at full length, while those of the table
    // may be abbreviated.
    constexpr std::string_view names[] = {"RUN-MODE", "BATCH", "PRINT-PAGESIZE"};
    return std::any_of(std::begin(names), std::end(names),
                       [&](std::string_view known) { return StrEqualNoCase(known, name); });
}

} // namespace quav
