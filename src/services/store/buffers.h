#pragma once
#include "services/text/text.h"

#include <optional>

// Typed values under text keys in named buffers. One buffer is current, and every operation works on it; "DEFAULT" is
// the first one. A key keeps the type of its first value: an integer, a real, a text, or a vector of these. A failure
// puts its message lines into the message buffer and sets the pending status of module "DATABUF"; nothing is shown.

namespace quav {

/// Codes of the pending status.
enum BufferStatus {
    buffer_ok = 0,
    buffer_no_key = -1,
    buffer_other_type = -2,
    buffer_bad_position = -3,
    buffer_text_cut = -4,
    buffer_texts_cut = -5
};

/// Makes the buffer of that name current and creates it when it is missing; case does not matter.
void BfSelectBuffer(TextIn name);
/// Whether the keys of the current buffer must agree in case; a new buffer does not ask for it.
void BfSetCaseFlag(bool exact);
/// Deletes one key, or all keys of the current buffer; nothing happens when there is none.
void BfDeleteKey(TextIn key);
void BfClearBuffer();

void BFPINT(TextIn key, int value);
void BFPREA(TextIn key, float value);
void BFPTXT(TextIn key, TextIn value);
/// Store n values; with n < 1 an existing key is emptied and a missing one is not created.
void BFPIVC(TextIn key, int n, std::span<const int> values);
void BFPRVC(TextIn key, int n, std::span<const float> values);
/// Stores n texts without their trailing blanks; nothing happens with n < 1.
void BFPTVC(TextIn key, int n, TextsIn values);

/// Fetch one value; 0 or blank when the key is missing or of another type.
void BFGINT(TextIn key, int& value);
void BFGREA(TextIn key, float& value);
void BFGTXT(TextIn key, TextOut value);
/// Fetch up to `maximum` values (below 1: all) from position `start` on, never more than the array holds. A single
/// value counts as a vector of one.
void BFGIVC(TextIn key, int maximum, int start, int& count, std::span<int> values);
void BFGRVC(TextIn key, int maximum, int start, int& count, std::span<float> values);
void BFGTVC(TextIn key, int maximum, int start, int& count, TextsOut values);
/// How many values the key holds; 0 when it is missing.
void BFGNVL(TextIn key, int& count);
/// What it holds: "INT", "REA", "TXT", or a vector of these, "IVC", "RVC", "TVC"; none when it is missing.
std::optional<std::string> BfKeyTypeName(TextIn key);

/// All texts of a vector, and a vector of any length, also of none.
std::vector<std::string> BfGetTvc(TextIn key);
void BfPutTvc(TextIn key, std::vector<std::string> texts);

} // namespace quav
