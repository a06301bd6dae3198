#pragma once
#include "model/capacitymodel.h"
#include "services/text/text.h"

#include <span>

// A stiffener or girder of a capacity model is a web, or two, with one free flange.

namespace quav {

/// A stiffener or girder as an assembly keeps it: the profile that its section gives, and what it begins with.
struct MemberSection : Profile, DesignParameters {
    float length = 0; ///< of the member; its assembly tells it
};

enum class SectionLookup { by_name, by_reference };

/// Member data from a section of the database.
/// @param reference  superelement, geometry number, flange option (1 keeps the bottom flange, 2 the top one, 3 the
///                   smaller one); the lookup by name sets it
/// @param status     -1 when there is no such section, or its record gives no web
void SECDIM(SectionLookup lookup, TextByMode name, std::span<int> reference, MemberSection& member, int& status);

/// A profile as a panel keeps it, which knows neither second webs nor eccentric flanges.
Profile profile_in_panel(const Profile& profile);

/// Whether a web is thinner than the plates beside it are wide; 0 is a plate that is not there. Else the lengths have
/// different units, and every check would pass.
bool web_fits(const Profile& profile, std::span<const float> widths);

/// The profile from a section's kind, general properties (a leading 0, AREA, IX, IY, ...) and own dimensions.
/// @param option  flange option; any other than 1, 2 or 3 becomes 3
/// @param status  0 done, 1 an equivalent bar stands for the section, -1 the option was none
void SECKND(TextIn kind, std::span<const float> general, std::span<const float> specific, int& option, Profile& profile,
            int& status);

} // namespace quav
