#pragma once
#include "femodel/mesh.h"

namespace quav {

/// Reads the mesh of the open results file, whose elements and nodes the database must have. Damaged elements and those
/// of unknown types are left out.
Mesh read_mesh();

} // namespace quav
