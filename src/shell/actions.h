#pragma once
#include "services/text/text.h"

#include <functional>

namespace quav {

/// Runs the action of a name, which may be abbreviated; its arguments are in the parameter store. Errors are told to
/// the user.
void APMAIN(TextIn name);

/// A routine that is called in place of every action, so that a dialogue can be tested without them; an empty one
/// ends that.
void stand_in_for_actions(std::function<void(TextIn name)> routine);

} // namespace quav
