#pragma once
#include "services/text/text.h"

#include <functional>
#include <span>
#include <string_view>

namespace quav {

/// What a dialogue asks for by name, once the arguments are in the parameter store.
struct Action {
    std::string_view name;
    void (*run)();      ///< none: not built yet
    bool draws = false; ///< the picture window shows the graph meanwhile
};

/// All actions, in their fixed order.
std::span<const Action> actions();

/// Runs the action of a name, which may be abbreviated. Errors are told to the user.
void APMAIN(TextIn name);

/// Tells the user that something is not built yet.
void tell_not_implemented(TextIn what);

/// A routine that is called in place of every action, so that a dialogue can be tested without them; an empty one
/// ends that.
void stand_in_for_actions(std::function<void(TextIn name)> routine);

} // namespace quav
