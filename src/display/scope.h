#pragma once
#include "services/text/text.h"

// The scope: the part of the finite-element model that pictures, sections and loads look at. Every element has a tag;
// the scope state tells which tag counts.

namespace quav {

/// Action: SCOPE CLEAR and CONFIRM, by "SCOPE" and "CONFIRM" of the parameter store.
void TAGSHO();
/// Action: SCOPE INCLUDE and EXCLUDE. The elements that the parameter store names are tagged, and marked in the
/// picture.
void TAGSET();
/// Action: SCOPE SAVE. The elements of the current scope get a name.
void SAVSCP();

/// Stores the elements of a scope state under a name, of which the first 8 characters count.
/// @param status  -1: the name exists, the scope is empty, or the database has no room
void CREGRP(TextIn name, TextIn text, int scope, int& status);

} // namespace quav
