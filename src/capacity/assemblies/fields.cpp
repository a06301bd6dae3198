/*
 * Divides an assembly into girder fields and these into plate fields, and gives the girders and
 * stiffeners between them their sections. The girder division comes first, because the stiffener
 * division reads its field count, and each division comes before the sections of its members,
 * whose lengths and neighbouring plate widths follow from the stored spacings. Results pass from
 * call to call through lists stored under the record of the assembly. The number of section
 * references stored there tells which member is next when sections are given one by one.
 */
#include "capacity/assemblies/fields.h"

#include "capacity/assemblies/automatic.h"
#include "capacity/assemblies/creators.h"
#include "capacity/assemblies/fieldparts.h"
#include "model/assemblylists.h"
#include "model/sections/dimensions.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <vector>

namespace quav {
namespace {

AssemblyFields fields;

/// A line of a report: "Number of girders              = 2".
void tell_value(TextIn text, int value) {
    tell(0, {text, std::to_string(value)});
}

void tell_value(TextIn text, float value) {
    MSGPUT(text);
    MSGARE(1, value, "Pretty", 0);
    MSGUSE(0);
}

void tell_spacings(TextIn text, int blanks, std::span<const float> spacings) {
    int i = 0;
    for (const float spacing : spacings) {
        MSGPUT(text);
        MSGAIN(1, ++i);
        MSGAPP(blanks, " =");
        MSGARE(1, spacing, "Pretty", 0);
        MSGUSE(0);
    }
}

/// Spacings are typed in any proportion. Scales them so that together they have a length, unless all are 0; gives the
/// factor, or 0 when one of them is no spacing.
float scale(std::span<float> spacings, float length) {
    const float sum = std::accumulate(spacings.begin(), spacings.end(), 0.0F);
    // Spacings 1, 2, 1 over a length of 8 give the factor 2 and become 2, 4, 2. When the sum is 0
    // the factor is 1, which avoids a division by zero and leaves zeros as they are.
    const float s = sum == 0 ? 1 : length / sum;
    for (float& spacing : spacings) spacing *= s;
    const auto possible = [](float spacing) { return spacing == 0 || is_length(spacing); };
    // A negative sum makes the factor negative, and a spacing that is neither 0 nor a length fails
    // the second test; either gives 0. The spacings are already changed by then, so the caller
    // must not keep them.
    return s > 0 && std::ranges::all_of(spacings, possible) ? s : 0;
}

/// Whether the last models of a girder field get names that the database can keep.
bool names_fit(TextIn assembly, int field, int plates) {
    // The last field and plate have the highest numbers and so the longest name; when it has at
    // most 16 characters, those before it do too.
    return BCMNMG(assembly, 'P', field, plates).size() <= 16;
}

constexpr const char* too_many = "ERROR: Too many fields: the Capacity Models would have no own names.";

/// Keeps what the FE model tells of a member.
void add_found(MemberLists& lists, int record, const FoundMember& member) {
    // The lists grow together, so that one index means the same member in each.
    lists.section_reference.add(record, member.section);
    lists.material.reference.add(record, member.material);
    lists.moment.add(record, member.moment);
    lists.refined.add(record, member.refined);
}

/// Gives members that were found in the FE model the sections that they have there.
/// @param lengths  of the members
int add_found_sections(MemberLists& lists, int record, TextIn kind, const std::vector<float>& lengths) {
    auto references = lists.section_reference.read(record);
    references.resize(lengths.size(), {-1, -1, 1});
    for (std::size_t i = 0; i < lengths.size(); ++i) {
        MemberSection section;
        Text<8> name;
        int status = 0;
        SECDIM(SectionLookup::by_reference, name, references[i], section, status);
        if (status != 0) return refuse_member(kind, i + 1, "has no section in the finite-element model.");
        section.length = lengths[i];
        lists.section.add(record, section);
    }
    return 0;
}

/// A member of which the FE model tells nothing: the user describes it.
FoundMember described(const std::array<int, 3>& section) {
    // An automatic CMAP3M takes material numbers below 1 as no reference and searches the FE model
    // instead.
    return {.section = section, .material = {-1, -1}, .moment = {0, -1, -1, -1}};
}

/// The next girder or stiffener that gets a section.
struct NextMember {
    std::size_t field = 0;         ///< of a stiffener
    std::array<float, 2> widths{}; ///< of the plates beside it
};

// The number of references already stored is the index of the next girder, which stands between
// the spacing of that index and the one after. With spacings 2, 3, 2 and one girder given, the
// next has 3 and 2 beside it; with two given none is left, which ends in MSGSYS.
NextMember next_girder(int record) {
    const std::vector<float> spacings = fields.girder_spacings.reals(record);
    const std::size_t girder = fields.girders.section_reference.read(record).size();
    if (girder + 1 >= spacings.size()) MSGSYS("CMAP3G");
    return {0, {spacings[girder], spacings[girder + 1]}};
}

// Walks the girder fields, taking the stiffeners of each full field off before and moving plate to
// the first plate of the next field. With counts 3 and 2 and two stiffeners given, field 0 is
// full, before becomes 0 and plate 3, so the next one is in field 1 between spacings 3 and 4.
NextMember next_stiffener(int record) {
    const std::vector<int> counts = fields.plate_counts(record);
    const std::vector<float> spacings = fields.stiffener_spacings.reals(record);
    std::size_t before = fields.stiffeners.section_reference.read(record).size();
    std::size_t plate = 0;
    for (std::size_t field = 0; field < counts.size(); ++field) {
        const auto plates = static_cast<std::size_t>(counts[field]);
        if (before + 1 < plates) return {field, {spacings[plate + before], spacings[plate + before + 1]}};
        // With counts of 1 or more this cannot go below 0, as before + 1 is at least plates here.
        // A field of one plate has no stiffener and is passed over.
        before -= plates - 1;
        plate += plates;
    }
    MSGSYS("CMAP3S");
}

/// Gives the next member its section.
int add_section(MemberLists& lists, int record, TextIn name, float length, const NextMember& member) {
    std::array<int, 3> reference{};
    MemberSection section;
    int status = 0;
    SECDIM(SectionLookup::by_name, name, reference, section, status);
    if (status != 0) return refuse("ERROR: Section $$$$$$$$ cannot be used.", name);
    if (!web_fits(section, member.widths)) {
        MSGPUT("ERROR: The web of section $$$$$$$$ is thicker than its plates are wide.");
        MSGPUT("All lengths have the same unit.");
        MSGFTX(name);
        MSGUSE(2);
        return refused;
    }
    section.length = length;
    lists.section.add(record, section);
    add_found(lists, record, described(reference));
    return 0;
}

// Without girders the whole length is one field. Typed and found spacings are scaled to Lx, so
// only their proportions matter, and the lists are written only after all checks have passed.
int divide_into_girder_fields(TextIn assembly, int record, TextIn method) {
    const float Lx = fields.lengths.reals(record)[0];
    std::vector<float> spacings = {Lx};
    std::vector<FoundMember> found;
    if (method == "AUTOMATIC") {
        FoundMembers girders = AUTSEC(true, corners_of(record), corners_of(record));
        girders.left_out.tell(true);
        spacings = girders.widths;
        found = std::move(girders.members);
    } else if (method != "NONE") {
        spacings = stored_reals("P3NGS", "P3GSP");
        // P3NGS counts fields, one more than girders: 1 means no girder, and less than 1 would be
        // a negative number of them.
        if (stored_integer("P3NGS") < 1) return refuse("ERROR: The number of girders cannot be negative.");
        if (static_cast<int>(spacings.size()) != stored_integer("P3NGS")) MSGSYS("CMAP3G");
    }
    const int NGS = static_cast<int>(spacings.size());
    if (!names_fit(assembly, NGS, 1)) return refuse(too_many);
    const float s = scale(spacings, Lx);
    // scale lets spacings of 0 through, even when all are 0; girder fields must have a width,
    // hence the second test.
    if (s == 0 || !std::ranges::all_of(spacings, is_length)) return refuse("ERROR: Girder spacings must be above 0.");
    tell_value("Number of girders              =", NGS - 1);
    tell_value("Girder spacing scale factor    =", s);
    tell_spacings("Girder spacing", 14, spacings);
    fields.girder_field_count.put(record, NGS);
    fields.girder_spacings.put(record, spacings);
    for (const FoundMember& girder : found) add_found(fields.girders, record, girder);
    // For typed input the count is already in the parameter store. Otherwise it is put there,
    // since a manual stiffener division compares P3NGS with the stored number of girder fields.
    if (method != "MANUAL") {
        int status = 0;
        TBRSET();
        XSPINT("P3NGS", NGS, status);
    }
    return 0;
}

int divide_into_plate_fields(TextIn assembly, int record, TextIn method) {
    const float Ly = fields.lengths.reals(record)[1];
    const int NGS = fields.girder_field_count.integer(record);
    std::vector<int> counts(static_cast<std::size_t>(NGS), 1);
    std::vector<float> spacings(counts.size(), Ly);
    std::vector<FoundMember> found;
    int status = 0;
    if (method == "AUTOMATIC") {
        spacings.clear();
        LeftOut left_out;
        counts.clear();
        for (const Corners& field : girder_fields(record)) {
            const FoundMembers stiffeners = AUTSEC(false, field, corners_of(record));
            counts.push_back(static_cast<int>(stiffeners.widths.size()));
            spacings.insert(spacings.end(), stiffeners.widths.begin(), stiffeners.widths.end());
            found.insert(found.end(), stiffeners.members.begin(), stiffeners.members.end());
            left_out.add(stiffeners.left_out);
        }
        left_out.tell(false);
    } else if (method != "NONE") {
        int fetched = 0;
        XSGIVC("P3NSS", counts, NGS, fetched, status);
        if (stored_integer("P3NGS") != NGS || fetched != NGS) MSGSYS("CMAP3S");
        if (std::ranges::min(counts) < 1) return refuse("ERROR: The number of stiffeners cannot be negative.");
        spacings = stored_reals("P3LSP", "P3SSP");
    }
    // Keeps the slices below within the list, as each count takes that many spacings off its
    // front.
    if (std::accumulate(counts.begin(), counts.end(), std::size_t{0}) != spacings.size()) MSGSYS("CMAP3S");

    std::span<float> rest(spacings);
    int f = 0;
    for (const int n : counts) {
        const std::span<float> field = rest.first(static_cast<std::size_t>(n));
        rest = rest.subspan(field.size());
        if (!names_fit(assembly, ++f, n)) return refuse(too_many);
        // field is a view into spacings, so each girder field is scaled in place and by its own
        // factor: counts 2 and 3 with spacings 1, 1, 1, 2, 1 and an Ly of 4 give 2, 2, 1, 2, 1.
        const float s = scale(field, Ly);
        if (s == 0) return refuse("ERROR: Stiffener spacings must not be below 0.");
        tell(0, {"--------- GIRDER SPACING", std::to_string(f), "--------------"});
        tell_value("Number of stiffeners           =", n - 1);
        tell_value("Stiffener spacing scale factor =", s);
        tell_spacings("Stiffener spacing", 11, field);
    }
    fields.put_plate_counts(record, counts);
    fields.stiffener_spacings.put(record, spacings);
    for (const FoundMember& stiffener : found) add_found(fields.stiffeners, record, stiffener);
    if (method == "NONE" || method == "AUTOMATIC") {
        int stored = 0;
        TBRSET();
        XSPINT("P3NGS", NGS, status);
        XSPIVC("P3NSS", counts, NGS, stored, status);
    }
    return 0;
}

/// Gives the next stiffener its section. When all fields are as the first one and this was its last stiffener, the
/// other fields get theirs.
int add_stiffener_section(int record, TextIn section, bool constant) {
    const std::vector<float> girder_spacings = fields.girder_spacings.reals(record);
    const std::vector<int> counts = fields.plate_counts(record);
    MemberLists& lists = fields.stiffeners;
    const NextMember next = next_stiffener(record);
    const int status = add_section(lists, record, section, girder_spacings[next.field], next);
    const auto given = static_cast<int>(lists.section_reference.read(record).size());
    // given includes the stiffener just added. With counts of 3 in three girder fields the copying
    // starts after the second one and ends with 6 in all.
    if (status != 0 || !constant || given < counts[0] - 1) return status;

    const std::vector<MemberSection> sections = lists.section.read(record);
    const auto references = lists.section_reference.read(record);
    for (std::size_t f = 1; f < girder_spacings.size(); ++f)
        for (std::size_t k = 0; k < sections.size(); ++k) {
            MemberSection same = sections[k];
            // A stiffener spans its girder field, so the copy has the length of the field it goes
            // to.
            same.length = girder_spacings[f];
            lists.section.add(record, same);
            add_found(lists, record, described(references[k]));
        }
    return 0;
}

} // namespace

// For sections, a manual call serves one girder and an automatic one all of them. Girders stand
// along y, so their length is Ly.
void CMAP3G(TextIn assembly, TextIn property, TextIn method, int& status) {
    const int record = assembly_record(assembly, "CMAP3G");
    status = refused;
    if (!method_possible(method)) return;
    if (method != "AUTOMATIC" && method != "NONE" && method != "MANUAL") MSGSYS("CMAP3G");
    const float Ly = fields.lengths.reals(record)[1];
    if (property == "GIRDERS")
        status = divide_into_girder_fields(assembly, record, method);
    else if (property != "GIRDSEC")
        MSGSYS("CMAP3G");
    else if (method == "MANUAL")
        status = add_section(fields.girders, record, stored_text<8>("P3GSC"), Ly, next_girder(record));
    else if (method == "NONE")
        status = 0;
    else
        status = add_found_sections(
            fields.girders, record, "Girder",
            std::vector<float>(static_cast<std::size_t>(fields.girder_field_count.integer(record) - 1), Ly));
}

void CMAP3S(TextIn assembly, TextIn property, TextIn method, int& status) {
    const int record = assembly_record(assembly, "CMAP3S");
    status = refused;
    if (!method_possible(method)) return;
    const bool constant = method == "CONSTANT";
    if (method != "AUTOMATIC" && method != "NONE" && !constant && method != "MANUAL") MSGSYS("CMAP3S");
    if (property == "STIFFENERS") {
        status = divide_into_plate_fields(assembly, record, method);
    } else if (property != "STFSEC") {
        MSGSYS("CMAP3S");
    } else if (method == "AUTOMATIC") {
        const std::vector<int> counts = fields.plate_counts(record);
        const std::vector<float> girder_spacings = fields.girder_spacings.reals(record);
        std::vector<float> lengths;
        // Plate counts 3, 1, 2 and girder spacings 2, 3, 4 give the lengths 2, 2, 4: one for each
        // stiffener, none for an undivided field.
        for (std::size_t f = 0; f < counts.size(); ++f)
            lengths.insert(lengths.end(), static_cast<std::size_t>(counts[f] - 1), girder_spacings[f]);
        status = add_found_sections(fields.stiffeners, record, "Stiffener", lengths);
    } else {
        status = method == "NONE" ? 0 : add_stiffener_section(record, stored_text<8>("P3SSC"), constant);
    }
}

// Makes the checks of add_section beforehand without storing anything. There must be a member left
// without a section, since the search for it ends in MSGSYS otherwise.
bool fits_next_member(TextIn assembly, bool girder, TextIn section) {
    const int record = assembly_record(assembly, "CMAP3G");
    std::array<int, 3> reference{};
    MemberSection member;
    int status = 0;
    SECDIM(SectionLookup::by_name, section, reference, member, status);
    if (status != 0) return false;
    if (web_fits(member, (girder ? next_girder(record) : next_stiffener(record)).widths)) return true;
    tell(1, "Its web is thicker than the plates are wide. Lengths have the same unit.");
    return false;
}

} // namespace quav
