#pragma once
#include "services/text/text.h"

#include <vector>

// The questions of CREATE ASSEMBLY-OF-CAPACITY-MODELS. Girders divide an assembly into girder fields, stiffeners divide
// those into plate fields. What was answered is carried out at once, because the next questions are asked for each
// member that there is.

namespace quav {

/// Where an assembly lies. The method says which of the lists is given.
struct AssemblyPlace {
    Text<40> method;
    std::vector<int> nodes;     ///< of each corner: superelement and internal node number
    std::vector<float> corners; ///< x, y and z of each
    std::vector<float> lengths; ///< in x and y
};

struct NewAssembly {
    Text<8> name;
    std::vector<int> plate_fields; ///< their number in each girder field
};

/// Asks for the place. False when the command was ended.
bool ASKP2L(AssemblyPlace& place);

// Each asks for all members of a kind. False when the command was ended, or when the user was told why a member cannot
// be as asked for.
bool ASKP3G(NewAssembly& assembly); ///< girders
bool ASKP3S(NewAssembly& assembly); ///< stiffeners
bool ASKP3P(NewAssembly& assembly); ///< plates
bool ASKP3M(NewAssembly& assembly); ///< materials

} // namespace quav
