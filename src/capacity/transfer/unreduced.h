#pragma once
#include "capacity/transfer/loadpoints.h"
#include "model/combinations.h"
#include "model/modelload.h"

#include <optional>

namespace quav {

/// The load of a model in a resultcase of the results file: the stresses along its edges, pressure and moments, but not
/// yet the values that the checks take. None when a point has no results, which the user is told.
std::optional<ModelLoad> CMLUNR(const Mesh& mesh, const CapacityModel& model, const ModelPlace& place,
                                const LoadPoints& points, const ResultCase& resultcase);

} // namespace quav
