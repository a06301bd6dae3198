#pragma once

namespace quav {

/// Makes the loads of one assembly, or of all ("METHOD", "CMANAM" in the parameter store), in all selected resultcases:
/// from the stresses when a results file is open, and the sums of loads that there are. What is not made anew stays.
void create_loads();

} // namespace quav
