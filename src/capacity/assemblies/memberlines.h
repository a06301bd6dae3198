#pragma once
#include "capacity/assemblies/assembly.h"
#include "femodel/meshelements.h"

#include <array>
#include <optional>
#include <vector>

// The lines of beams and webs that run across a field of plating in the finite-element model, from which its stiffeners
// and girders are made. Places across and along a field go from -1 to 1.

namespace quav {

/// A field of plating, with its plane, its own coordinates and the elements near it.
class MeshField {
public:
    enum class Among { scope, whole_model };

    explicit MeshField(const Corners& corners, Among among = Among::scope);

    const MeshPlane& plane() const { return plane_; }
    const MeshPoint& normal() const { return plane_.normal; }
    /// Positive on the side on which no members stand.
    float height(const MeshPoint& p) const { return plane_.height(p); }
    MeshPoint at(float xi, float eta) const { return CMAGEO(corners_, xi, eta); }
    MeshPoint centroid() const { return 0.25F * (corners_[0] + corners_[1] + corners_[2] + corners_[3]); }
    std::optional<LocalPoint> locate(const MeshPoint& p) const { return local_coordinates(corners_, p); }

    /// Elements with this many dimensions that may touch the field.
    std::vector<int> elements(const Mesh& mesh, int dimension) const;

private:
    Corners corners_;
    MeshPlane plane_;
    Among among_;
    MeshBox box_;
};

/// A line of elements across a field, perhaps from edge to edge.
struct MemberLine {
    /// The elements at those places of the line where a member's sections are laid; -1 where there is none.
    struct Run {
        int start = -1, middle = -1, end = -1;

        bool complete() const { return start != -1 && middle != -1 && end != -1; }
    };
    /// A beam or a web that runs along the members.
    struct Piece {
        int element;
        bool web;
        std::array<float, 2> across; ///< the members
        float low;                   ///< along them
        float high;

        float position() const { return (across[0] + across[1]) / 2; }
        float length_inside() const;
        bool is_inside() const;
        bool reaches(float place, float beyond = 0) const { return low - beyond <= place && place <= high + beyond; }
    };

    float position = 0; ///< across the member
    float low = 1;      ///< along it
    float high = -1;
    Run beams{};
    Run webs{};
    float length_inside = 0;     ///< of these together; the field is 2 long
    float web_length = 0;        ///< of the webs among them
    Run member{};                ///< what it is made of
    std::vector<Piece> pieces{}; ///< inside the field

    void add(const Piece& piece);
    bool goes_from_edge_to_edge() const;
    /// Whether there is a piece of the same kind where another one stands.
    bool has_piece_beside(const Piece& other) const;
};

/// What runs along the members of a field.
struct MemberLines {
    std::vector<MemberLine> members; ///< from edge to edge, in their order across the field
    int cut_short = 0;               ///< lines that end within the field, though they are long
    int strays = 0;                  ///< elements that belong to neither, but for flanges of frames
};

/// Webs stand on one side of the plating.
enum class WebSide { of_members, other };

/// Looks for members among beams in the plating and webs on one side of it; on the other side for webs alone.
/// @param girders  they run along y, stiffeners along x
MemberLines member_lines(const Mesh& mesh, const MeshField& field, bool girders, WebSide side);

/// Whether two places across a field are one.
bool same_place(float a, float b);

} // namespace quav
