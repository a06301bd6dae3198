#pragma once
#include "services/text/text.h"

#include <initializer_list>

namespace quav {

/// Starts a message line and fills its first "$" fields with numbers. Unlike MSGFIN it makes a field longer that is too
/// short for its number: a large ship has more than 9999 capacity models.
void put_counts(TextIn line, std::initializer_list<int> counts);

} // namespace quav
