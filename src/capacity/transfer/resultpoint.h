#pragma once
#include "femodel/mesh.h"
#include "femodel/resultpoints.h"

#include <array>
#include <optional>
#include <vector>

// A place inside a finite element at which its results are asked for: where the edge of a capacity model crosses the
// mesh, or on a line of a section. It knows how the values at the element's result points make the one at this place,
// in axes of its own.

namespace quav {

struct ResultPoint {
    int superelement = 0; ///< reference in the results file
    int element = 0;      ///< internal number
    int type = 0;
    /// The results are multiplied by it, as by the thickness of a plate.
    float factor = 1;
    /// Of a line element, for one whose results are stresses and no forces; 0 when it is not known.
    float area = 0;

    /// One for each set of result points of the element.
    struct Set {
        int layers = 0;
        int points = 0;                  ///< in each layer
        std::array<float, 2> zeta{};     ///< of the first and the last layer
        std::vector<int> corners;        ///< the points that count, by their numbers within a layer
        std::vector<float> coefficients; ///< by which they count
        std::vector<Matrix3> turns;      ///< first and last layer: from this point's axes to those of the results
    };
    std::vector<Set> sets;
};

/// Unit vectors of x, y and z in global axes.
using Axes = std::array<MeshPoint, 3>;

/// The result point of an element at its local coordinates; none when the element has no results.
std::optional<ResultPoint> result_point(const Mesh& mesh, int element, float xi, float eta, const Axes& axes);

/// Components xx, yy, zz, xy, xz, yz.
using Tensor = std::array<float, 6>;
struct PointResults {
    Tensor real{};
    Tensor imaginary{}; ///< 0 in a static resultcase
};
enum class ResultKind {
    forces, ///< stresses of a surface element, forces of a line element
    moments ///< of a line element
};

/// The results of a resultcase at a point, in the middle of the thickness, times the point's factor. None when the file
/// does not have them; the user is told once for each element. `resultcase` is the number that the file gives it.
std::optional<PointResults> STRPNT(const ResultPoint& point, ResultKind kind, int resultcase, bool complex);
/// Forgets the results that were read and what was told: a new command begins, perhaps with another file.
void forget_results();

/// Makes a record of the table PNT; -1 when the database has no room.
int store_point(const ResultPoint& point);
/// None when the record does not hold a point.
std::optional<ResultPoint> read_point(int record);

} // namespace quav
