/*
 * Reduces a section of the database to the web and free flange that a capacity model works with.
 * SECDIM finds the record by name or by reference, has SECKND convert its values, reports what was
 * unusual and fills the member. SECKND itself needs no database and prints nothing. The two small
 * functions at the end adapt and check a finished profile.
 */
#include "model/sections/dimensions.h"

#include "database/names.h"
#include "model/tables/records.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>

namespace quav {
namespace {

SectionFields fields;

constexpr int keep_bottom = 1;
constexpr int keep_top = 2;
constexpr int choose = 3;

// Positions count from 1, as in the section tables, and must not be 0. One beyond the end gives 0,
// so a short or empty record yields zeros that `has_web` can turn down later.
float value(std::span<const float> values, std::size_t position) {
    return position <= values.size() ? values[position - 1] : 0;
}

struct Flange {
    float width;
    float thickness;
    float eccentricity = 0;
};

/// The web of a section with two flanges and the flange that stays free; the other one lies against the plate.
Profile with_two_flanges(float height, float web, const Flange& top, const Flange& bottom, int option) {
    // The flange with the larger area goes to the plate and the smaller one stays free: top 0.2 x
    // 0.01 against bottom 0.1 x 0.01 keeps the bottom. Equal areas keep the bottom too. `option`
    // is a copy, so the caller still sees 3.
    if (option == choose)
        option = top.width * top.thickness >= bottom.width * bottom.thickness ? keep_bottom : keep_top;
    const Flange& free = option == keep_bottom ? bottom : top;
    // Only the free flange is taken off the height; the thickness of the other one remains part of
    // the web.
    return {height - free.thickness, web, free.width, free.thickness, 0, free.eccentricity};
}

/// Whether a section can be one of a member; else it has no area, or its record is damaged.
bool has_web(const Profile& profile) {
    // An equivalent bar of a section without area comes out of a division by zero, so infinity and
    // NaN must be caught as well as 0.
    const auto usable = [](float x) { return std::isfinite(x) && x > 0; };
    return usable(profile.hw) && usable(profile.tw);
}

/// The profile of a section of the database, told nobody. Arguments and status as of SECKND.
Profile profile_of(int record, int& option, int& status) {
    const Text<8> kind = fields.type.text<8>(record);
    Profile profile;
    // The properties of a GBEAMG are all general ones, so no own dimensions are read for it.
    SECKND(kind, fields.general.reals(record), kind == "GBEAMG" ? std::vector<float>() : fields.specific.reals(record),
           option, profile, status);
    return profile;
}

} // namespace

void SECKND(TextIn kind, std::span<const float> general, std::span<const float> specific, int& option, Profile& profile,
            int& status) {
    status = 0;
    if (option < keep_bottom || option > choose) {
        option = choose;
        status = -1;
    }
    const auto given = [&](std::size_t position) { return value(specific, position); };
    const float HZ = given(1);
    profile = {};
    if (kind == "GBARM") {
        // A tapered bar becomes a web of its mean width, without a flange.
        profile = {HZ, (given(2) + given(3)) / 2};
    } else if (kind == "GBOX") {
        const float TY = given(2), TB = given(3), TT = given(4), BY = given(5);
        profile = with_two_flanges(HZ, TY, {BY, TT}, {BY, TB}, option);
        // The clear distance between the two webs: width 0.5 with webs of 0.01 gives 0.48.
        profile.a = BY - 2 * TY;
    } else if (kind == "GCHAN") {
        const float TY = given(2), BY = given(3), TZ = given(4);
        profile = {HZ - TZ, TY, BY, TZ};
    } else if (kind == "GDOBO") {
        const float TY = given(2), BY = given(3), TT = given(4), TB = given(5);
        profile = with_two_flanges(HZ, TY, {BY, TT}, {BY, TB}, option);
    } else if (kind == "GIORH") {
        const float TY = given(2), BT = given(3), TT = given(4), BB = given(5), TB = given(6);
        profile = with_two_flanges(HZ, TY, {BT, TT}, {BB, TB}, option);
    } else if (kind == "GLSEC") {
        const float TY = given(2), BY = given(3), TZ = given(4);
        // Option 2 leaves the flange at the plate, so the web has the full height and nothing at
        // its free end. Options 1 and 3 keep it; with BY 0.1 and TY 0.01 its centre lies 0.045
        // from that of the web.
        if (option == keep_top)
            profile = {HZ, TY};
        else
            profile = {HZ - TZ, TY, BY, TZ, 0, (BY - TY) / 2};
    } else if (kind == "GTONP") {
        const float TY = given(2), BT = given(3), TT = given(4), TP = given(6);
        profile = {HZ - TT - TP, TY, BT, TT};
    } else if (kind == "GUSYI") {
        const float TY = given(2), BT = given(3), B1 = given(4), TT = given(5), BB = given(6), B2 = given(7),
                    TB = given(8);
        // The eccentricity is the distance from the web to the middle of the flange: BT 0.2 with
        // B1 0.12 gives 0.02 in the positive Y direction.
        profile = with_two_flanges(HZ, TY, {BT, TT, B1 - BT / 2}, {BB, TB, B2 - BB / 2}, option);
    } else {
        // A bar with the same area and moment of inertia.
        const float AREA = value(general, 2), IY = value(general, 4);
        // Follows from area = hw * tw and inertia = tw * hw^3 / 12. For AREA 0.004 and IY
        // 1.3333E-5 the height is the root of 0.04, 0.2, and the width 0.02. Kinds without a case
        // above, such as pipes and curved sections, also end here.
        profile.hw = std::sqrt(12 * IY / AREA);
        profile.tw = AREA / profile.hw;
        // Replaces a -1 from the option, which plays no part in a bar.
        status = 1;
    }
}

void SECDIM(SectionLookup lookup, TextByMode name, std::span<int> reference, MemberSection& member, int& status) {
    status = -1;
    if (reference.size() < 3) return;
    int record = -1;
    int option = keep_bottom;
    if (lookup == SectionLookup::by_name) {
        record = fields.name.find(name.get());
    } else {
        int search = 0;
        // Superelement and geometry number make up the key; the third number is the flange option
        // and is not searched for.
        record = DEFNDR("SEC.REF", 2, std::span<const int>(reference).first(2), " ", search);
        option = reference[2];
    }
    if (record == -1) return;
    const Text<8> section = fields.name.text<8>(record);
    // The conversion changes an unknown option to 3, and the note has to quote the one that was
    // given.
    const int wanted = option;
    int conversion = 0;
    const Profile profile = profile_of(record, option, conversion);
    // Returns with status -1 and leaves `member` as it was.
    if (!has_web(profile)) return tell(1, {"Section", section, "gives no web and cannot be used."});
    if (conversion == 1) {
        MSGPUT("NOTE: Section $$$$$$$$, equivalent BAR calculated");
        MSGFTX(section);
        MSGUSE(1);
    } else if (conversion == -1) {
        MSGPUT("NOTE: Section $$$$$$$$, Unknown flange option = $");
        MSGPUT("      Default flange skip option used");
        MSGFTX(section);
        MSGFIN(wanted);
        MSGUSE(1);
    }

    if (lookup == SectionLookup::by_name) {
        const std::vector<int> found = fields.reference.integers(record);
        std::copy_n(found.begin(), std::min<std::size_t>(found.size(), 2), reference.begin());
        // States the option used for this profile, so that a later lookup by this reference gives
        // the same one.
        reference[2] = keep_bottom;
    } else {
        name.set(section);
    }
    // Overwrites the whole member, including a length set before; the assembly has to set it after
    // this call.
    member = {profile, {}, 0};
    member.buckling_factor = 1, member.moment_factor = 8;
    member.buckling_factor_p = 0.6F, member.moment_factor_p = 16;
    status = 0;
}

Profile profile_in_panel(const Profile& profile) {
    // The last two values are -1 here, not the 0 that SECKND gives a plain section.
    return {profile.hw, profile.tw, profile.bf, profile.tf, -1, -1};
}

bool web_fits(const Profile& profile, std::span<const float> widths) {
    // The web must be strictly thinner. A thickness of 12 in millimetres beside a width of 0.7 in
    // metres fails; an empty list passes.
    return std::ranges::all_of(widths, [&](float width) { return width == 0 || profile.tw < width; });
}

} // namespace quav
