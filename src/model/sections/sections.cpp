/*
 * Creates and reads the user's beam sections in the section table. UTSECT takes its arguments from
 * the parameter store and passes them to MANSEC, which looks the name up and then creates, reads
 * or refuses. Creating first calculates the general properties, and only values that give a
 * section reach the database. Each record holds the general properties, and kinds other than
 * GBEAMG also keep the dimensions they were made from. All access goes through the shared fields.
 */
#include "model/sections/sections.h"

#include "database/names.h"
#include "model/sections/beamrecords.h"
#include "model/sections/properties.h"
#include "model/tables/records.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace quav {
namespace {

SectionFields fields;

// These values go out through MANSEC's status and on to the store as SECERR, so callers depend on
// the numbers.
enum Status { done = 0, exists = -1, missing = -2, unknown_kind = -3, no_section = -4, not_stored = -5 };

constexpr std::size_t general_values = 17; ///< a leading 0 and the properties
using General = std::array<float, general_values>;

bool all_finite(std::span<const float> values) {
    return std::all_of(values.begin(), values.end(), [](float v) { return std::isfinite(v); });
}

// Negative dimensions need their own check because products and even powers can turn them into
// finite results. SECFLD tells which fields are dimensions, so other fields may be negative. A NaN
// compares false here and is left to the check of the results.
bool any_dimension_below_0(TextIn kind, const std::array<float, most_section_fields>& d) {
    std::array<BeamField, most_section_fields> field_kinds{};
    std::array<int, most_section_fields> defaults{};
    int count = 0;
    int status = 0;
    SECFLD(kind, most_section_fields, field_kinds, defaults, count, status);
    for (std::size_t i = 0; i < d.size(); ++i)
        if (field_kinds[i] == BeamField::dimension && d[i] < 0) return true;
    return false;
}

/// The general properties of a new section; the status tells why it cannot be one.
General properties(TextIn kind, std::span<const float> given, Status& status) {
    General general{};
    status = done;
    // The values given are the general properties themselves, with the leading 0, so they are
    // copied as they stand. Those not given remain 0.
    if (kind == "GBEAMG") {
        std::copy_n(given.begin(), std::min(given.size(), general.size()), general.begin());
        return general;
    }
    using Routine = void (*)(std::span<const float>, std::span<float>);
    // A new kind needs a routine here that takes its dimensions in the order in which they are
    // stored.
    const Routine routine = kind == "GBOX"    ? SPBOX
                            : kind == "GBARM" ? SPBARM
                            : kind == "GIORH" ? SPIORH
                            : kind == "GLSEC" ? SPLSEC
                                              : nullptr;
    if (routine == nullptr) {
        status = unknown_kind;
        return general;
    }
    // Padding with 0 lets a caller leave out trailing values, and the routine can read every
    // position.
    std::array<float, most_section_fields> dimensions{};
    std::copy_n(given.begin(), std::min(given.size(), dimensions.size()), dimensions.begin());
    // A plain L has no root radius: its record goes on with numbers of integration points.
    routine(std::span<const float>(dimensions).first(kind == "GLSEC" ? 7 : most_section_fields),
            std::span(general).subspan(1));
    // The routine has already run by now; division by 0 or overflow shows up as a value that is
    // not finite.
    if (any_dimension_below_0(kind, dimensions) || !all_finite(general)) status = no_section;
    return general;
}

// Both refusals come before DENREC, so a refused section leaves no record behind.
Status create_section(TextIn name, TextIn kind, std::span<const float> given) {
    Status status = done;
    const General general = properties(kind, given, status);
    if (status == unknown_kind) {
        tell_lines(2, {"ERROR: Cannot store section type $$$$$$$$ .", "       Contact your MIRTO representative."},
                   kind);
        return status;
    }
    if (status == no_section) {
        tell(2, {"Section", name, "is not created, its values do not give a section."});
        return status;
    }
    int record = -1;
    int failure = 0;
    DENREC(fields.name.table(), record, failure);
    if (failure == 0) {
        fields.name.put(record, name);
        fields.reference.put(record, std::array{0, 0});
        fields.type.put(record, kind);
        fields.general.put(record, general);
        // GBEAMG has no dimensions of its own. Reading and comparing therefore turn to the general
        // properties for this kind.
        if (kind != "GBEAMG") fields.specific.put(record, given);
    }
    // Also reached when DENREC has failed, so this one test covers both a missing record and an
    // incomplete one.
    if (!stored_whole(fields.name, record, name)) return not_stored;
    MSGPUT("New user-defined section created : $$$$$$$$");
    MSGFTX(name);
    MSGUSE(0);
    return done;
}

// Returns the status it is given, so that a caller can report and assign in one statement.
Status refuse(Status status, TextIn text, int severity = 1) {
    tell(severity, text);
    return status;
}

/// Whether a section was made of these values.
bool is_same_section(int record, TextIn kind, std::span<const float> given) {
    const std::vector<float> stored = (kind == "GBEAMG" ? fields.general : fields.specific).reals(record);
    return fields.type.text<8>(record) == kind && std::ranges::equal(stored, given);
}

} // namespace

// Any mode that is not a reading one takes the creating path. A reading of a missing section
// returns before type, count and values are touched, so they keep what the caller put there.
void MANSEC(TextIn mode, TextIn name, TextByMode type, int maximum, ByMode<int> count, ArrayByMode<float> values,
            int& status) {
    const bool reading = mode == "READ" || mode == "READ-G";
    if (!reading && mode != "CREATE") MSGSYS("MANSEC");
    status = done;
    if (reading && name == "ALL") {
        if (records_in("SEC") == 0) status = refuse(missing, "WARNING: No cross sections exist.");
        return;
    }
    // A negative maximum has to become 0 before the cast, or it would turn into a huge size.
    const std::size_t room = static_cast<std::size_t>(std::max(maximum, 0));
    const int record = fields.name.find(name);
    if (!reading) {
        // The smallest of count, maximum and the array's size wins, so the span stays inside the
        // caller's values.
        const std::size_t n = std::min({static_cast<std::size_t>(std::max(count.get(), 0)), room, values.get().size()});
        const std::span<const float> given = values.get().first(n);
        // An existing section is left unchanged. The status is the same either way, but the
        // message has severity 1 when kind and values agree and 2 when they differ.
        if (record != -1)
            status = refuse(exists, "Section already exist, cannot create.",
                            is_same_section(record, type.get(), given) ? 1 : 2);
        else
            status = create_section(name, type.get(), given);
        return;
    }
    if (record == -1) {
        status = refuse(missing, "Section does not exist.");
        return;
    }
    const Text<8> kind = fields.type.text<8>(record);
    type.set(kind);
    const bool general = mode == "READ-G" || kind == "GBEAMG";
    const std::vector<float> held = general ? fields.general.reals(record) : fields.specific.reals(record);
    std::size_t n = std::min({held.size(), room, values.out().size()});
    // The count on entry limits only a reading of dimensions. With 11 values held, a count of 5
    // returns 5 and a count of 0 returns 11, if there is room.
    if (!general && count.get() > 0) n = std::min(n, static_cast<std::size_t>(count.get()));
    std::copy_n(held.begin(), n, values.out().begin());
    count.set(static_cast<int>(n));
}

// CREATE answers through messages alone, while READ also leaves its status in the store.
void UTSECT(TextIn mode) {
    const auto name = stored_text<8>("NAMSEC");
    std::array<float, most_section_fields> values{};
    int status = 0;
    if (mode == "CREATE") {
        // NSPAR may promise more values than PARSEC holds; the smaller number is used.
        int given = 0;
        XSGRVC("PARSEC", values, most_section_fields, given, status);
        MANSEC("CREATE", name, stored_text<8>("TYPSEC"), most_section_fields, std::min(stored_integer("NSPAR"), given),
               values, status);
    } else if (mode == "READ") {
        Text<8> type;
        int count = 0;
        int section_status = 0;
        MANSEC("READ", name, type, most_section_fields, count, values, section_status);
        TBRSET();
        // Stored before the return, so the caller learns of a failure. TYPSEC, NSPAR and PARSEC
        // are written only after a successful reading.
        XSPINT("SECERR", section_status, status);
        if (section_status != 0) return;
        int stored = 0;
        XSPTXT("TYPSEC", type, status);
        XSPINT("NSPAR", count, status);
        XSPRVC("PARSEC", values, count, stored, status);
    }
}

} // namespace quav
