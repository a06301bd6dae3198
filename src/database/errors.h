#pragma once
#include "services/text/text.h"

#include <initializer_list>

// The numbered errors of the database: one catalogue of texts, five classes.

namespace quav {

/// Reports an error. A programming error or an internal one writes the diagnostic dump, closes the database files and
/// stops the run; after an internal one nothing is saved, since memory or file were found wrong.
/// @param ROUTIN  name of the reporting routine
/// @param IPAR    numbers for the "$"-fields of the error's texts, in order
/// @param TEXT    a file or argument name, where the texts have a place for one
void DSERRO(int IERR, TextIn ROUTIN, std::initializer_list<int> IPAR = {}, TextIn TEXT = {});

/// The same for errors that always stop the run.
[[noreturn]] void DSSTOP(int IERR, TextIn ROUTIN, std::initializer_list<int> IPAR = {}, TextIn TEXT = {});

} // namespace quav
