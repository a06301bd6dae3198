#pragma once
#include "femodel/mesh.h"
#include "femodel/resultpoints.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

// A place inside a finite element at which its results are asked for: where the edge of a capacity model crosses the
// mesh, or on a line of a section. It knows how the values at the element's result points make the one at this place,
// in axes of its own.

namespace quav {

/// The components of a tensor that loads are made of.
namespace in_plane {
enum { xx, yy, xy };
}
using InPlane = std::array<float, 3>;
struct PointResults {
    InPlane real{};
    InPlane imaginary{}; ///< 0 in a static resultcase
};
enum class ResultKind {
    forces, ///< stresses of a surface element, forces of a line element
    moments ///< of a line element
};

/// Unit vectors of x, y and z in global axes.
using Axes = std::array<MeshPoint, 3>;

/// An element's grids of result points, seen in somebody's axes. Points of the element share them.
struct ResultCorners {
    /// What STRPNT found there last, in the middle of the thickness.
    struct Results {
        int resultcase = 0;
        ResultKind kind{};
        bool complex = false;
        bool forces = false; ///< of a line element, not stresses
        int set = 0;         ///< that has results; 0: none, or the file lacks some
        std::array<InPlane, ResultGrid::most> real;
        std::array<InPlane, ResultGrid::most> imaginary;
    };
    Results results;
    Axes axes{};
    std::vector<ResultGrid> sets; ///< their `axes` are the ones above, seen in those of the results
};

struct ResultPoint {
    int superelement = 0; ///< reference in the results file
    int element = 0;      ///< internal number
    int type = 0;
    float xi = 0;
    float eta = 0;
    /// The results are multiplied by it, as by the thickness of a plate.
    float factor = 1;
    /// Of a line element, for one whose results are stresses and no forces; 0 when it is not known.
    float area = 0;
    std::shared_ptr<ResultCorners> corners;
};

/// The result point of an element at its local coordinates; none when the element has no results.
std::optional<ResultPoint> result_point(const Mesh& mesh, int element, float xi, float eta, const Axes& axes);

/// The results of a resultcase at a point, in the middle of the thickness, times the point's factor. None when the file
/// does not have them; the user is told once for each element. `resultcase` is the number that the file gives it.
std::optional<PointResults> STRPNT(const ResultPoint& point, ResultKind kind, int resultcase, bool complex);
/// Forgets the results that were read and what was told: a new command begins, perhaps with another file.
void forget_results();

/// Makes a record of the table PNT; -1 when the database has no room.
int store_point(const ResultPoint& point);
/// The point of a record, with what the open results file tells of it: a later analysis may have its results in other
/// axes or at other places of the element. None when the record or the file has none.
std::optional<ResultPoint> read_point(int record);

} // namespace quav
