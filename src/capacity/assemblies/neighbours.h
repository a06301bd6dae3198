#pragma once
#include "model/capacitymodel.h"
#include "model/counts.h"
#include "model/designcodes.h"
#include "services/text/text.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

// Capacity models keep data of the plates and members beside them. These routines are for whoever changes models: they
// look at the neighbours of those that were changed.

namespace quav {

/// Gives stiffeners and girders the least E and fy of the plates beside them as they are now, and deletes the results
/// of those that had others. No command changes these values, so they must follow the plates.
void update_plate_materials(std::span<const int> changed);
/// The plates whose least E and fy a stiffener or girder has; none for other models.
std::vector<int> plates_beside(const CapacityModel& member);
/// The stiffeners beside a girder, of which it has one as its own: the first.
struct StiffenersBeside {
    Profile smallest;
    std::array<float, 2> areas{}; ///< the mean one before and after the girder; 0 without stiffeners
};
/// None when none of them is smaller than the girder's own.
std::optional<StiffenersBeside> smaller_stiffeners(const CapacityModel& girder);

// Sizes and thicknesses of plates, sections and the steel of whole panels are parameters of each model, which the user
// changes himself. These tell him which models have others now than their neighbours.

/// @param parameter  the one that was changed: "t" of plates, "t1" or "t2" of the members between them
void warn_of_plate_thickness(std::span<const int> changed, TextIn parameter);
void warn_of_plate_size(std::span<const int> changed);
/// Names the selected models that a code checks and that have another thickness or size than the plates beside them,
/// with the parameters.
Note note_of_other_plates(const DesignCode& code);
void warn_of_sections(std::span<const int> changed);
/// A panel of weaker steel than its members and plates is on the safe side.
void warn_of_stronger_panels(std::span<const int> changed);

} // namespace quav
