#pragma once
#include "femodel/mesh.h"

#include <optional>
#include <span>
#include <vector>

namespace quav {

/// What the results file tells of a shell's thickness.
enum ThicknessStatus {
    thickness_found = 0,
    thickness_none = 1,    ///< the element or one of its corners has no geometry
    thickness_illegal = -1 ///< it has an impossible one, which the user was told
};
/// The thickness of a surface element in each of its corners, which is above 0. Reads the selected superelement; a
/// record that cannot be read answers with its own status.
/// @param element  internal number
void ENTHCK(int element, int type, std::vector<float>& thicknesses, int& status);

/// The thickness by which a shell is checked and its stresses become forces: the mean of its nodes; none unless each
/// has one above 0. Selects the element's superelement for reading.
std::optional<float> shell_thickness(const Mesh& mesh, int element);
/// The same of a geometry number in the selected superelement.
std::optional<float> thickness_on_file(int geometry);
/// By what a stress in a shell is multiplied to be a force per width: its thickness, or what its layers are together; 0
/// when the file does not tell.
float shell_factor(const Mesh& mesh, int element);

/// The value at a place in a triangle or a quadrilateral, from those in its corners.
float EPTHCK(std::span<const float> corners, float xi, float eta);

} // namespace quav
