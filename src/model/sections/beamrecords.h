#pragma once
#include "services/text/text.h"

#include <span>

// The kinds of beam section in a results file ("GIORH", "GBOX", ...) and the fields of their records.

namespace quav {

/// What a field of a section is: `orientation` that of the web, `integration` a number of integration points, `general`
/// a property of the whole section.
enum class BeamField { unused, dimension, orientation, shear_factor, integration, general };

inline constexpr int most_section_fields = 30; ///< room for those of any kind

/// Names and texts of a section kind and of its fields.
/// @param short_name  the word used in commands, "I"
/// @param status      0 done, -1 unknown kind, -2 the lists hold fewer than `count` fields and are left alone
void SECDSC(TextIn kind, int capacity, TextOut short_name, TextOut text, TextsOut names, TextsOut texts, int& count,
            int& status);

/// What each field is, and the earlier field whose value is its default, 0 for none. `status` as in SECDSC.
void SECFLD(TextIn kind, int capacity, std::span<BeamField> kinds, std::span<int> defaults, int& count, int& status);

} // namespace quav
