#include "femodel/elementgeometry.h"

#include "resultfile/records/elementtypes.h"
#include "services/math/geometry.h"
#include "services/math/vectors.h"
#include "services/output/messages.h"

#include <cmath>
#include <optional>

namespace quav {

namespace {

using Vector = std::array<double, 3>;

Vector operator-(const Vector& a, const Vector& b) {
    return {a[0] - b[0], a[1] - b[1], a[2] - b[2]};
}
double dot(const Vector& a, const Vector& b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

struct PlanePoint {
    double x;
    double y;
};

/// Coordinates in the plane through three points: x runs from the first to the second.
class PlaneAxes {
public:
    static std::optional<PlaneAxes> through(const Vector& p1, const Vector& p2, const Vector& p3,
                                            double length_tolerance, double sine_tolerance) {
        std::array<double, 4> plane;
        bool found = false;
        DPLN3P(p1, p2, p3, length_tolerance, sine_tolerance, found, plane);
        if (!found) return std::nullopt;
        PlaneAxes axes;
        DNORM(p2 - p1, 3, axes.x_);
        DCROSS(std::span(plane).first(3), axes.x_, axes.y_);
        DNORM(axes.y_, 3, axes.y_);
        return axes;
    }
    PlanePoint operator()(const Vector& v) const { return {dot(v, x_), dot(v, y_)}; }

private:
    Vector x_{};
    Vector y_{};
};

/// Takes points to the middle of some corners and to their size, so that tolerances mean the same in every model.
class Scaled {
public:
    Scaled(std::span<const MeshPoint> corners, double scale_limit) {
        MeshBox box;
        for (const MeshPoint& p : corners) {
            box.widen(p);
            for (std::size_t i = 0; i < 3; ++i) centre_[i] += double{p[i]} / static_cast<double>(corners.size());
        }
        Vector diagonal;
        for (std::size_t i = 0; i < 3; ++i) diagonal[i] = double{box.high[i]} - box.low[i];
        const double square = dot(diagonal, diagonal);
        if (scale_limit < square && scale_limit < std::sqrt(square)) scale_ = 2 / std::sqrt(square);
    }
    Vector operator()(const MeshPoint& p) const {
        Vector v;
        for (std::size_t i = 0; i < 3; ++i) v[i] = scale_ * (p[i] - centre_[i]);
        return v;
    }

private:
    Vector centre_{};
    double scale_ = 1;
};

constexpr double too_small = 1e-5;

/// x = x0 + x1 xi + x2 eta + x3 xi eta, and y likewise.
struct Bilinear {
    std::array<double, 4> a;
    std::array<double, 4> b;

    explicit Bilinear(const std::array<PlanePoint, 4>& p)
        : a(coefficients(p[0].x, p[1].x, p[2].x, p[3].x)), b(coefficients(p[0].y, p[1].y, p[2].y, p[3].y)) {}

    LocalPoint find(const PlanePoint& p, double tolerance) const {
        const double X = p.x - a[0];
        const double Y = b[0] - p.y;
        const double V = a[3] * b[2] - a[2] * b[3];
        const double Z = a[3] * Y + b[3] * X + (a[1] * b[2] - a[2] * b[1]);
        const double W = a[1] * Y + b[1] * X;
        const auto xi = [&](double eta) { return (X - a[2] * eta) / (a[1] + a[3] * eta); };
        const auto at = [&](double eta) {
            const double limit = 1 + tolerance;
            const bool inside = std::abs(xi(eta)) <= limit && std::abs(eta) <= limit;
            return LocalPoint{static_cast<float>(xi(eta)), static_cast<float>(eta), inside};
        };
        if (std::abs(V) < too_small) return at(-W / Z);

        const double D = Z * Z - 4 * V * W;
        if (D < 0) return nowhere;
        const auto root = [&](double eta) { return std::abs(a[1] + a[3] * eta) <= too_small ? nowhere : at(eta); };
        const LocalPoint first = root(-(Z + std::sqrt(D)) / (2 * V));
        const LocalPoint second = root((std::sqrt(D) - Z) / (2 * V));
        if (second.inside) return second;
        if (first.inside) return first;
        return std::hypot(second.xi, second.eta) < std::hypot(first.xi, first.eta) ? second : first;
    }

private:
    static constexpr LocalPoint nowhere{-9999, -9999, false};
    static std::array<double, 4> coefficients(double p1, double p2, double p3, double p4) {
        return {(p1 + p2 + p3 + p4) / 4, (-p1 + p2 + p3 - p4) / 4, (-p1 - p2 + p3 + p4) / 4, (p1 - p2 + p3 - p4) / 4};
    }
};

/// Positions of the nodes round a surface element; empty for another one.
std::vector<int> boundary(int type) {
    int dimension = 0;
    int status = 0;
    ELTDIM(type, dimension, status);
    if (status != 0 || dimension != 2) return {};
    int count = 0;
    std::vector<int> nodes;
    ELBNSD(type, 1, count, nodes, status);
    if (status != 0) return {};
    nodes.resize(static_cast<std::size_t>(count));
    return nodes;
}

/// Corners alone, without the nodes within the sides.
std::vector<MeshPoint> corners_of(std::span<const int> ring, std::span<const MeshPoint> nodes) {
    std::vector<MeshPoint> corners;
    for (std::size_t i = 0; i < ring.size(); i += ring.size() < 6 ? 1 : 2)
        corners.push_back(nodes[static_cast<std::size_t>(ring[i] - 1)]);
    return corners;
}

void warn_of_tolerance(float point_tolerance) {
    MSGPUT("WARNING: Coordinate tolerance too big ?");
    MSGPUT("         EPSPNT = $$$$$G$$$$$ ");
    MSGFRE(point_tolerance);
    MSGUSE(1);
}

enum LineStatus { lines_cross = 0, lines_parallel = -1 };

bool is_line(int type) {
    int dimension = 0;
    int status = 0;
    ELTDIM(type, dimension, status);
    return status == 0 && dimension == 1;
}

std::vector<float> meet_beam(const MeshPoint& start, const MeshPoint& end, const MeshPoint& direction,
                             std::span<const MeshPoint> nodes, float point_tolerance, float plane_tolerance,
                             float length_tolerance) {
    constexpr float half_window = 0.01F;
    const MeshPoint& first = nodes.front();
    const MeshPoint& last = nodes.back();
    float t = 0;
    float u = 0;
    int status = 0;
    LINLIN(start, end, first, last, 3, point_tolerance, plane_tolerance, t, u, status);
    if (status == lines_parallel) return {};
    if (status != lines_cross) {
        warn_of_tolerance(point_tolerance);
        return {};
    }
    if (t < half_window || t > 1 - half_window || u < -length_tolerance || u > 1 + length_tolerance) return {};
    if (u <= length_tolerance || u >= 1 - length_tolerance) {
        float towards = 0;
        for (std::size_t i = 0; i < 3; ++i)
            towards += ((first[i] + last[i]) / 2 - (start[i] + t * (end[i] - start[i]))) * direction[i];
        if (towards < 0) return {};
    }
    return {t - half_window, t + half_window};
}

/// Leaves one of each group of parameters that are nearly equal, and of what remains the lowest and the highest.
void reduce(std::vector<float>& parameters, float length_tolerance) {
    for (std::size_t i = 1; i < parameters.size();) {
        const auto end = parameters.begin() + static_cast<std::ptrdiff_t>(i);
        const auto equal = [&](float t) { return std::abs(t - parameters[i]) < 2 * length_tolerance; };
        if (std::any_of(parameters.begin(), end, equal)) {
            parameters[i] = parameters.back();
            parameters.pop_back();
        } else {
            ++i;
        }
    }
    if (parameters.size() < 3) return;
    const auto [low, high] = std::minmax_element(parameters.begin(), parameters.end());
    parameters = low < high ? std::vector{*low, *high} : std::vector{*high, *low};
}

std::vector<float> meet_surface(const MeshPoint& start, const MeshPoint& end, const MeshPoint& direction,
                                std::span<const int> ring, std::span<const MeshPoint> nodes, float point_tolerance,
                                float plane_tolerance, float length_tolerance) {
    std::vector<MeshPoint> corners = corners_of(ring, nodes);
    corners.erase(std::unique(corners.begin(), corners.end()), corners.end());
    if (corners.size() > 1 && corners.front() == corners.back()) corners.pop_back(); // a side without length
    if (corners.size() < 3) return {};
    const auto relative = [&](const MeshPoint& p) {
        return Vector{double{p[0]} - corners[0][0], double{p[1]} - corners[0][1], double{p[2]} - corners[0][2]};
    };
    const auto axes = PlaneAxes::through(relative(corners[0]), relative(corners[1]), relative(corners[2]),
                                         point_tolerance, plane_tolerance);
    if (!axes) return {};
    using Flat = std::array<float, 2>;
    const auto flat = [&](const PlanePoint& p) { return Flat{static_cast<float>(p.x), static_cast<float>(p.y)}; };
    const Flat from = flat((*axes)(relative(start)));
    const Flat to = flat((*axes)(relative(end)));
    Flat inward = flat((*axes)({direction[0], direction[1], direction[2]}));
    VNORM(inward, 2, inward);

    std::vector<Flat> outline;
    Flat centroid{};
    for (const int n : ring) {
        outline.push_back(flat((*axes)(relative(nodes[static_cast<std::size_t>(n - 1)]))));
        for (std::size_t i = 0; i < 2; ++i) centroid[i] += outline.back()[i] / static_cast<float>(ring.size());
    }

    std::vector<float> parameters;
    const auto on_edge = [](float t) { return t >= 0 && t <= 1; };
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Flat& a = outline[i];
        const Flat& b = outline[(i + 1) % outline.size()];
        if (a == b) continue;
        float t = 0;
        float u = 0;
        int status = 0;
        LINLIN(from, to, a, b, 2, point_tolerance, plane_tolerance, t, u, status);
        if (status == lines_cross) {
            if (on_edge(t) && u >= -length_tolerance && u <= 1 + length_tolerance) parameters.push_back(t);
            continue;
        }
        if (status != lines_parallel) {
            warn_of_tolerance(point_tolerance);
            return {};
        }
        Flat foot;
        float distance = 0;
        float t1 = 0;
        float t2 = 0;
        PNTLIN(b, from, to, 2, foot, distance, t2);
        PNTLIN(a, from, to, 2, foot, distance, t1);
        if (distance > point_tolerance) continue;
        PNTLIN(centroid, a, b, 2, foot, distance, u);
        const Flat to_centroid = {centroid[0] - foot[0], centroid[1] - foot[1]};
        float cosine = 0;
        VDOT(to_centroid, inward, 2, cosine);
        if (std::abs(cosine / distance + 1) < plane_tolerance) return {}; // it lies on the other side
        const auto [first, last] = std::minmax(t1, t2);
        // Neighbours along the line touch it with one end only; they have no part in it.
        if (first + length_tolerance / 2 > 1 || last - length_tolerance / 2 < 0) continue;
        parameters.push_back(std::clamp(first, 0.0F, 1.0F));
        parameters.push_back(std::clamp(last, 0.0F, 1.0F));
    }

    const std::array ends = {start, end};
    std::array<LocalPoint, 2> places;
    int status = 0;
    if (corners.size() == 3) {
        TRILOC(corners, ends, plane_tolerance, length_tolerance, places, status);
    } else {
        ICO4ND(corners, ends, point_tolerance, plane_tolerance, length_tolerance, places, status);
    }
    if (status == 0 && places[0].inside) parameters.push_back(0);
    if (status == 0 && places[1].inside) parameters.push_back(1);
    reduce(parameters, length_tolerance);
    return parameters;
}

} // namespace

std::vector<MeshPoint> ELECRN(int type, std::span<const MeshPoint> nodes) {
    return corners_of(boundary(type), nodes);
}

void ELENRM(int type, std::span<const MeshPoint> nodes, MeshPoint& normal, int& status) {
    const std::vector<MeshPoint> corners = ELECRN(type, nodes);
    status = corners.size() < 3 ? -1 : 0;
    if (status != 0) return;
    std::array<MeshPoint, 2> sides;
    for (std::size_t s = 0; s < 2; ++s) {
        for (std::size_t i = 0; i < 3; ++i) sides[s][i] = corners[s + 1][i] - corners[s][i];
        VNORM(sides[s], 3, sides[s]);
    }
    VCROSS(sides[0], sides[1], normal);
    VNORM(normal, 3, normal);
}

void ICO4ND(std::span<const MeshPoint> corners, std::span<const MeshPoint> points, float scale_limit,
            float plane_tolerance, float inside_tolerance, std::span<LocalPoint> places, int& status) {
    const Scaled scaled(corners, scale_limit);
    const auto axes = PlaneAxes::through(scaled(corners[0]), scaled(corners[1]), scaled(corners[2]),
                                         std::abs(inside_tolerance), plane_tolerance);
    status = -1;
    if (!axes) return;
    std::array<PlanePoint, 4> p;
    for (std::size_t i = 0; i < 4; ++i) p[i] = (*axes)(scaled(corners[i]));
    if (p[0].x == p[1].x || p[2].x == p[3].x || p[0].y == p[3].y || p[1].y == p[2].y) return;
    status = 0;
    const Bilinear map(p);
    for (std::size_t i = 0; i < points.size(); ++i) places[i] = map.find((*axes)(scaled(points[i])), inside_tolerance);
}

void TRILOC(std::span<const MeshPoint> corners, std::span<const MeshPoint> points, float plane_tolerance,
            float inside_tolerance, std::span<LocalPoint> places, int& status) {
    const Scaled centred(corners, HUGE_VAL);
    const auto axes = PlaneAxes::through(centred(corners[0]), centred(corners[1]), centred(corners[2]),
                                         std::abs(inside_tolerance), plane_tolerance);
    status = -4;
    if (!axes) return;
    std::array<PlanePoint, 3> p;
    for (std::size_t i = 0; i < 3; ++i) p[i] = (*axes)(centred(corners[i]));
    status = -1;
    if ((p[0].x == p[1].x && p[1].x == p[2].x) || (p[0].y == p[1].y && p[1].y == p[2].y)) return;
    // x = x0 + B xi + C eta, y = y0 + D xi + E eta
    const double B = (p[1].x - p[0].x) / 2;
    const double C = (2 * p[2].x - p[0].x - p[1].x) / 4;
    const double x0 = (p[0].x + p[1].x) / 4 + p[2].x / 2;
    const double D = (p[1].y - p[0].y) / 2;
    const double E = (2 * p[2].y - p[0].y - p[1].y) / 4;
    const double y0 = (p[0].y + p[1].y) / 4 + p[2].y / 2;
    const double F = C * D - B * E;
    status = -2;
    if (std::abs(F) < too_small) return;
    status = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const PlanePoint q = (*axes)(centred(points[i]));
        const double eta = (D * (q.x - x0) - B * (q.y - y0)) / F;
        const double xi = std::abs(D) > too_small ? (q.y - y0 - E * eta) / D : (q.x - x0 - C * eta) / B;
        const double L = 1.2 * inside_tolerance;
        const bool inside = eta <= 2 * (xi + L) + 1 && eta <= 1 - 2 * (xi - L) && eta >= -1 - inside_tolerance;
        places[i] = {static_cast<float>(xi), static_cast<float>(eta), inside};
    }
}

std::vector<float> EDGISC(const MeshPoint& start, const MeshPoint& end, const MeshPoint& direction, int type,
                          std::span<const MeshPoint> nodes, float point_tolerance, float plane_tolerance,
                          float length_tolerance) {
    if (is_line(type) && nodes.size() > 1)
        return meet_beam(start, end, direction, nodes, point_tolerance, plane_tolerance, length_tolerance);
    const std::vector<int> ring = boundary(type);
    if (ring.empty()) return {};
    return meet_surface(start, end, direction, ring, nodes, point_tolerance, plane_tolerance, length_tolerance);
}

} // namespace quav
