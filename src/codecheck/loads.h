#pragma once
#include "model/capacitymodel.h"
#include "model/modelload.h"
#include "model/settings/momentoptions.h"
#include "services/text/text.h"

#include <optional>

// The loads of a capacity model as its check sees them: at one phase angle, and as stresses. Compression is negative.

namespace quav {

/// By the word of the setting; any other word means all.
MomentOption moment_option(TextIn word);

/// The given bending moments that count, 0 in place of the others. A dimensioning moment that is alone stands for all
/// places along the member.
struct Moments {
    /// The dimensioning moment is among them: they replace the bending from the pressure. Else they count beside it: at
    /// each place that has one, the larger governs.
    bool replace_pressure = false;
    float dimensioning = 0, end1 = 0, mid = 0, end2 = 0;
    bool anywhere = false; ///< the dimensioning moment is larger than those beside it, and may act at any place
};

struct Loads {
    float sigx1 = 0, sigx2 = 0; ///< along the stiffeners
    float sigy1 = 0, sigy2 = 0; ///< along the girders
    float tau = 0;
    std::optional<float> pressure; ///< no value: none is given
    std::optional<float> plate_deflection, plate_bending;
    Moments moments;

    bool has_stress() const { return sigx1 != 0 || sigx2 != 0 || sigy1 != 0 || sigy2 != 0 || tau != 0; }
};

/// Factors that turn forces per unit width into stresses: along the stiffeners, along the girders, and in the plate
/// alone. Stiffeners and girders count as spread out over the panel.
/// @param status  -1 for a type that there is not
void CCPREP(const CapacityModel& model, float& rx, float& ry, float& rt, int& status);

/// Turns the loads of one model into stresses.
class LoadReader {
public:
    LoadReader(const CapacityModel& model, MomentOption option);
    Loads at(const PhasedLoad& loads, float angle) const;

private:
    MomentOption option_;
    float rx_ = 0, ry_ = 0, rt_ = 0;
};

} // namespace quav
