#pragma once
#include "database/fields.h"
#include "services/text/text.h"

#include <span>
#include <vector>

// Settings of a model database, one record of table MAS each.

namespace quav {

enum class Access { fetch, store };

/// What a setting holds; blank, 0 or empty when there is no such setting.
Text<80> text_setting(TextIn name);
int integer_setting(TextIn name);
float real_setting(TextIn name);
std::vector<float> reals_setting(TextIn name);
bool has_setting(TextIn name);
/// Stores one of a setting's values; the setting is made when there is none.
void put_setting(TextIn name, TextIn value);
void put_setting(TextIn name, int value);
void put_setting(TextIn name, float value);
void put_setting(TextIn name, std::span<const float> values);

/// A setting's text (24 characters), integer and real together.
/// `status` -1: no such setting, the outputs keep what they hold.
void MASOPS(Access access, TextIn name, TextByMode text, ByMode<int> integer, ByMode<float> real, int& status);

/// The same with a text of 72 characters.
void MASOPL(Access access, TextIn name, TextByMode text, ByMode<int> integer, ByMode<float> real, int& status);

/// A setting's text (24 characters) alone. `status` -1: it was never set, the text is blank.
void MASCHR(Access access, TextIn name, TextByMode text, int& status);

/// The material factor "CODE-CHECK-OPT-MATERIAL" alone; other numbers take `put_setting` and `real_setting`.
/// `status` -1: another name, or never set.
void MASREA(Access access, TextIn name, ByMode<float> value, int& status);

/// The factor by which load pictures are scaled.
void LDSFAC(Access access, ByMode<float> value);

/// The factors of a design code's limit state: stores `count` of them, fetches all. `status` -1: none stored.
void LIMFAC(Access access, TextIn code, TextIn limit_state, ByMode<int> count, ArrayByMode<float> factors, int& status);

enum class ListAccess { fetch, replace, append };
/// The phase angles at which complex loads are checked, in degrees; fetches `count` from `start`.
/// @param status  0 done; 1 `start` lies beyond the list; 2 fewer than `count` are left; -1 no list, or a damaged one
void PHSSTP(ListAccess access, int start, int count, ArrayByMode<float> angles, int& done, int& status);

/// The current design code; storing reports a change.
void CURCOD(Access access, TextByMode code, int& status);
/// The current design code: "API", "HKV", "HKV-wo-UCSHR05" or "NPD".
Text<14> design_code();

} // namespace quav
