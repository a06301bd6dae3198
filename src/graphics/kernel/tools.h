#pragma once
#include "graphics/kernel/routines.h"

#include <span>

// What routines for input share.

namespace quav {

struct ToolClass {
    int first;
    int last;
};
/// Entry check of a routine that works with one class of tools.
int G1TCHK(Routine routine, int tool, ToolClass tool_class);
/// Asks a tool for its present state.
void sample_tool(int tool, std::span<int> integers, std::span<float> reals);

} // namespace quav
