#pragma once
#include "database/fields.h"
#include "services/text/text.h"

// Settings of a model database, one record of table MAS each. Mode numbers differ between the routines.

namespace quav {

/// A setting's text (24 characters), integer and real together; mode 1 stores, 2 fetches.
/// `status` -1: no such setting, the outputs keep what they hold.
void MASOPS(int mode, TextIn name, TextByMode text, ByMode<int> integer, ByMode<float> real, int& status);

/// The same with a text of 72 characters.
void MASOPL(int mode, TextIn name, TextByMode text, ByMode<int> integer, ByMode<float> real, int& status);

/// A setting's text (24 characters) alone; mode 1 stores, 2 fetches. `status` -1: it was never set, the text is blank.
void MASCHR(int mode, TextIn name, TextByMode text, int& status);

/// The material factor "CODE-CHECK-OPT-MATERIAL"; mode 2 stores, any other fetches.
/// `status` -1: another name, or never set.
void MASREA(int mode, TextIn name, ByMode<float> value, int& status);

/// The factor by which load pictures are scaled; mode 2 stores, any other fetches.
void LDSFAC(int mode, ByMode<float> value);

/// The factors of a design code's limit state; mode 1 stores `count` of them, 2 fetches all.
/// `status` -1: none stored; -2: another mode.
void LIMFAC(int mode, TextIn code, TextIn limit_state, ByMode<int> count, ArrayByMode<float> factors, int& status);

/// The phase angles at which complex loads are checked, in degrees; mode 2 fetches `count` from `start`, 5 replaces
/// the list, 6 appends.
/// @param status  0 done; 1 `start` lies beyond the list; 2 fewer than `count` are left; -1 no list, or a damaged one;
/// -2 another mode
void PHSSTP(int mode, int start, int count, ArrayByMode<float> angles, int& done, int& status);

/// The current design code; mode 1 fetches, any other stores it and reports a change.
void CURCOD(int mode, TextByMode code, int& status);
/// The current design code: "API", "HKV", "HKV-wo-UCSHR05" or "NPD".
Text<14> design_code();

/// The record of a setting in table MAS; it is made when there is none.
int setting_record(TextIn name);

} // namespace quav
