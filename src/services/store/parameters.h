#pragma once
#include "services/text/text.h"

// The parameter store: how the arguments of a command reach the routines that carry it out. A dialogue clears the
// store and puts the answers under short keys, the action gets them. Keys are exact in case and keep the type of
// their first value. A missing key is silent; every other failure has been shown to the user when a routine returns.
// A message that is being built stays as it is, unless such a failure is shown with it.

namespace quav {

/// Status of every put and get.
enum StoreStatus {
    store_ok = 0,
    store_no_key = 1,
    store_other_type = -2,
    store_vector_cut = -3,
    store_text_cut = -4,
    store_texts_cut = -5,
    store_other_failure = -90
};

/// Clears the store.
void TBRSET();

void XSPTXT(TextIn key, TextIn text, int& status);
void XSPTXW(TextIn key, TextIn text, int& status);
void XSPINT(TextIn key, int value, int& status);
void XSPREA(TextIn key, float value, int& status);
/// Store n values. `stored` is n, or 0 on failure.
void XSPIVC(TextIn key, std::span<const int> values, int n, int& stored, int& status);
void XSPRVC(TextIn key, std::span<const float> values, int n, int& stored, int& status);
/// Under the keys "SetAppFlag", "ClrAppFlag", "SetAppState" and "ClrAppState" each text names a flag or state to set
/// or clear.
void XSPTVC(TextIn key, TextsIn texts, int n, int& stored, int& status);

/// Get a value; 0 or blank with status 1 when the key is missing.
void XSGTXT(TextIn key, TextOut text, int& status);
void XSGTXW(TextIn key, TextOut text, int& status);
void XSGINT(TextIn key, int& value, int& status);
void XSGREA(TextIn key, float& value, int& status);
/// The same for arguments that the dialogue always gives: the value alone, 0 or blank when the key is missing.
int stored_integer(TextIn key);
float stored_real(TextIn key);
template <std::size_t N>
Text<N> stored_text(TextIn key) {
    Text<N> text;
    int ignored = 0;
    XSGTXT(key, text, ignored);
    return text;
}

/// Get at most `maximum` values (below 1: all). When more are stored the status is -3 and the user is told.
void XSGIVC(TextIn key, std::span<int> values, int maximum, int& fetched, int& status);
void XSGRVC(TextIn key, std::span<float> values, int maximum, int& fetched, int& status);
void XSGTVC(TextIn key, TextsOut texts, int maximum, int& fetched, int& status);

/// Makes a key undefined: its values go and a mark stays until the next put.
void TBUNDF(TextIn key, int& status);
/// Removes the mark.
void TBDEFK(TextIn key);
/// True when the key has a value or the mark.
bool TbIsDefined(TextIn key);

/// Set and clear a flag or a state of the application; a name stands in one list of a pair at most.
void XSSAFL(TextIn name, int& status);
void XSCAFL(TextIn name, int& status);
void XSSAST(TextIn name, int& status);
void XSCAST(TextIn name, int& status);

/// Reports the pending status, if there is one (a missing key is dropped), and gives it as a code of the store.
int TBSTAT();

} // namespace quav
