#pragma once
#include "model/capacitymodel.h"
#include "model/modelload.h"
#include "model/settings/momentoptions.h"
#include "services/text/text.h"

#include <algorithm>
#include <array>
#include <optional>

// The loads of a capacity model as its check sees them: at one phase angle, and as stresses. Compression is negative.

namespace quav {

/// By the word of the setting; any other word means all.
MomentOption moment_option(TextIn word);

/// The least and the most bending moment that a place can have, 0 among them.
struct MomentRange {
    float least = 0, most = 0;

    constexpr MomentRange() = default;
    /// A moment that is known.
    constexpr MomentRange(float moment) : MomentRange(std::min(moment, 0.0F), std::max(moment, 0.0F)) {}
    constexpr MomentRange(float lowest, float highest) : least(lowest), most(highest) {}
    /// The larger of both, whatever its direction.
    float size() const { return std::max(-least, most); }
};

/// The bending moments that count at a member's ends and in its middle.
struct Moments {
    bool replace_pressure = false; ///< else the bending that a code finds from the pressure counts beside them
    float rounding = 0; ///< of moments that an analysis gives, beside p s l²; 1 when it does not bend the member
    MomentRange end1{}, mid{}, end2{};
    /// The largest static moment with the largest one of a wave, which may have two places. HKV looks at places alone.
    MomentRange dimensioning{};

    float least() const { return std::min({end1.least, mid.least, end2.least, dimensioning.least}); }
    float most() const { return std::max({end1.most, mid.most, end2.most, dimensioning.most}); }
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

/// Turns the loads of one model into stresses, and finds the worst that pressure and moments do to a member.
///
/// An example: 50 kN/m² press on a stiffener 3 m long that carries 0.8 m of the plating. This bends both its ends by
/// -50 · 0.8 · 3² / 12 = -30 kNm. For the first end -20 was typed with it, and a sum adds a load with -5. There
///   - -25 are placed: known to act at this end;
///   - -20 of these were given with the pressure, and stand for as much of its -30;
///   - its other -10 come on top: the check takes -35. At the last end it takes -30.
/// A typed 5 in place of the -5 would not relieve the pressure: -30. From an analysis it would: -25.
class LoadReader {
public:
    LoadReader(const CapacityModel& model, MomentOption option);
    Loads at(const PhasedLoad& loads, float angle) const;

private:
    Moments moments(const PhasedLoad& loads, const AtPhase& at_phase) const;
    /// What bends a member at a place: 0 its first end, 1 its middle, 2 its last end.
    MomentRange moment_at(std::size_t place, const PhasedLoad& loads, const LoadValues& values,
                          const AtPhase& at_phase) const;

    MomentOption option_;
    std::array<float, 3> of_pressure_{}; ///< moments that a pressure of 1 gives a member
    float rx_ = 0, ry_ = 0, rt_ = 0;
};

} // namespace quav
