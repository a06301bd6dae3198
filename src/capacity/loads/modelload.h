#pragma once
#include "model/tables/loadkey.h"

#include <array>
#include <cstddef>
#include <vector>

// The load of a capacity model in a resultcase, as table CML keeps it.

namespace quav {

/// The stresses that the code checks take, as forces per width.
enum Stress : std::size_t {
    fx1, ///< along x, at the end where y begins
    fx2, ///< and at the other
    fy1, ///< along y, at the end where x begins
    fy2,
    fxy
};
constexpr std::size_t load_stresses = fxy + 1;
constexpr std::size_t auxiliary_values = lateral_Mbend2 + 1;

/// One of a load's values: the stresses come first, then the auxiliary values.
struct LoadComponent {
    std::size_t position;
    constexpr LoadComponent(Stress s) : position(s) {}
    constexpr LoadComponent(Auxiliary a) : position(load_stresses + a) {}
    bool operator==(const LoadComponent&) const = default;
};
struct LoadValues {
    std::array<float, load_stresses + auxiliary_values> all{};
    float& operator[](LoadComponent c) { return all[c.position]; }
    float operator[](LoadComponent c) const { return all[c.position]; }
};

/// Whether loads of a kind (0 static, 1 complex, 2 both) have a part: 0 static, 1 real, 2 imaginary.
constexpr bool has_part(int kind, std::size_t part) {
    return part == 0 ? kind != 1 : kind != 0;
}

/// Stresses along the four edges, which run round the model from corner to corner: across edges 1 and 3 is y, across 2
/// and 4 x. Points follow each other in pairs, one for each element that the edge crosses.
using EdgeValues = std::array<std::vector<float>, 4>;

struct ModelLoad {
    int kind = 0;
    /// Changes by hand: 1 or more for a load that was typed; of one from FE stresses the second tells that it was
    /// changed.
    std::array<int, 2> updates{};
    std::array<int, auxiliary_values> flags{}; ///< 1 for an auxiliary value that the load has
    EdgeValues parameters;                     ///< places of the points along their edge, 0 to 1
    struct Part {
        LoadValues values{};
        EdgeValues normal;
        EdgeValues shear;
    };
    std::array<Part, 3> parts; ///< static, real, imaginary

    bool is_typed() const { return updates[0] > 0; }
    /// Whether the edges tell what the values are.
    bool has_edges() const { return updates == std::array<int, 2>{}; }

    static ModelLoad read(int record);
    /// Puts all but the record's key.
    void write(int record) const;
};

/// The normal stresses at the beginning and the end of an edge (from 0) that belong to a load's values.
std::array<float, 2> stresses_at_ends(const LoadValues& values, std::size_t edge);
/// Makes Mbend the largest of the moments at the three places, in the static and in the complex part.
void select_largest_moment(ModelLoad& load);
/// Gives the edges two points each, with the stresses that belong to the values.
void spread_over_edges(ModelLoad& load);

} // namespace quav
