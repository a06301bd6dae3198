#pragma once
#include "services/text/text.h"

// The members of an assembly, given property by property. Girders stand along y and divide it into girder fields,
// stiffeners run along x and divide a girder field into plate fields. Members are numbered through the whole assembly,
// field by field, and are given in this order.
//
// The method is "MANUAL", "NONE" (girders and stiffeners), "CONSTANT" (stiffeners: all girder fields are as the first)
// or "AUTOMATIC" (from the FE model). What the user typed comes from the parameter store. `status` is -1 when the user
// was told why a member cannot be as asked for.

namespace quav {

/// "GIRDERS" divides the assembly into girder fields, "GIRDSEC" gives the next girder its section.
void CMAP3G(TextIn assembly, TextIn property, TextIn method, int& status);

/// "STIFFENERS" divides the girder fields into plate fields, "STFSEC" gives the next stiffener its section.
void CMAP3S(TextIn assembly, TextIn property, TextIn method, int& status);

/// Whether the next girder or stiffener without a section can have this one; tells the user why not.
bool fits_next_member(TextIn assembly, bool girder, TextIn section);

/// Gives all plate fields their thickness.
void CMAP3P(TextIn assembly, TextIn method, int& status);

/// Gives the next member of a kind its material.
void CMAP3M(TextIn assembly, TextIn method, int& status);

} // namespace quav
