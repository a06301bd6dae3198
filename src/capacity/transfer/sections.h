#pragma once
#include "femodel/mesh.h"

#include <array>
#include <optional>
#include <unordered_set>
#include <vector>

// Where the finite-element model tells the forces in a member's cross-section: a beam with the plating beside it (a
// simply refined section), or a web, flange and plating of shells (a very refined one). Along a section run lines of
// result points. Each of these stands in the database under the number that the others name it by.

namespace quav {

/// What a member consists of, as its model keeps it before its moment sections: beams have simply refined ones.
namespace member_of {
enum { elements_15_or_23 = 1, other_beams = 2, shells = 3 };
}
constexpr bool has_simple_sections(int member) {
    return member == member_of::elements_15_or_23 || member == member_of::other_beams;
}

/// A straight line through shells, across the member.
struct SectionLine {
    MeshPoint begin{};
    MeshPoint end{};
    float thickness = 0;
    /// Two follow each other for each element that the line crosses: where it enters and where it leaves.
    struct Place {
        float parameter = 0; ///< 0 at the beginning, 1 at the end
        int point = -1;      ///< result point, a record of PNT
    };
    std::vector<Place> places;

    MeshPoint at(float parameter) const;
};

struct SimpleSection {
    MeshPoint start{};      ///< on the member, in the plating
    MeshPoint stop{};       ///< on the other side, away from the plating
    float centroid = 0;     ///< distance of beam and plating's common centroid from the plating, towards `stop`
    float eccentricity = 0; ///< of the beam, towards `stop`
    /// Plating on the side of n x d and on the other side (d along the member, n the plating's normal); -1: none.
    std::array<int, 2> lines{-1, -1};
    int beam = -1; ///< result point
};

struct RefinedSection {
    MeshPoint start{};  ///< on the member, in the plating
    MeshPoint stop{};   ///< the web's free edge
    float centroid = 0; ///< height above the plating; below 0 towards the free edge
    float area = 0;     ///< of plate, web and flange
    float plate = 0, web = 0, flange = 0;
    std::vector<int> lines; ///< plating against n x d and along it, web, flanges; -1 for a missing one
    int beam = -1;          ///< result point of a beam that is the flange; -1: none
};

/// Each makes a record and answers its number; -1 when the database has no room.
int store(const SectionLine& line);
int store(const SimpleSection& section);
int store(const RefinedSection& section);

/// None for a number that has no record.
std::optional<SectionLine> read_line(int record);
std::optional<SimpleSection> read_simple_section(int record);
std::optional<RefinedSection> read_refined_section(int record);

/// Deletes all sections but these, with the lines and points that no other section has.
void delete_other_sections(std::unordered_set<int> kept);

} // namespace quav
