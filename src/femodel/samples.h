#pragma once
#include "resultfile/testing.h"

#include <functional>
#include <numbers>
#include <utility>

// Finite-element models with results, written to results files as an analysis leaves them.

namespace quav::testing {

using Vector = std::array<double, 3>;
inline Vector operator+(const Vector& a, const Vector& b) {
    return {a[0] + b[0], a[1] + b[1], a[2] + b[2]};
}
inline Vector operator*(double s, const Vector& v) {
    return {s * v[0], s * v[1], s * v[2]};
}
inline double dot(const Vector& a, const Vector& b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}
inline Vector cross(const Vector& a, const Vector& b) {
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}
inline Vector unit(const Vector& v) {
    return 1 / std::sqrt(dot(v, v)) * v;
}

/// Where something stands: a point and three directions.
struct Placement {
    Vector origin{};
    std::array<Vector, 3> axes{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};

    /// With x along one vector and y in the plane of both.
    static Placement along(const Vector& origin, const Vector& x, const Vector& y) {
        const Vector z = unit(cross(x, y));
        return {origin, {unit(x), cross(z, unit(x)), z}};
    }
    Vector direction(const Vector& v) const { return v[0] * axes[0] + v[1] * axes[1] + v[2] * axes[2]; }
    Vector point(const Vector& v) const { return origin + direction(v); }
};

/// One superelement with its results. Coordinates, stresses and directions are in axes of the model's own, which
/// `within` places in the superelement and `in_ship` places the superelement among the others.
struct SampleModel {
    struct Element {
        int type;
        std::vector<int> nodes; ///< positions from 0
        int geometry;
        int eccentricity = 0;          ///< number of an eccentricity below
        bool silent = false;           ///< the file has no results of it
        int direction = 0;             ///< number of a direction below: a beam's own z, for its section
        std::vector<int> geometries{}; ///< one for each node, in place of the one
        bool mild = false;             ///< made of the material "s235", all others of "s355"
    };
    struct Section {
        std::string kind; ///< "GLSEC"
        std::vector<double> dimensions;
        std::vector<double> properties; ///< AREA and what follows it
    };
    struct Load {
        int load_case;
        /// xx, yy, zz, xy, xz, yz at a place
        std::function<std::array<double, 6>(const Vector&)> stress{};
        double bending = 0; ///< added to a shell's own stresses on its upper side, taken away on the lower one
        double beam_moment = 0;
        double imaginary = 0;         ///< of a wave: all results have an imaginary part of so many times the real one
        bool beam_force = true;       ///< beams carry their part of the stress along them
        double pressure = 0;          ///< on the shells; the resultcase has its load case twice, with different factors
        double pressed_beyond = -1e9; ///< only shells that lie further along x have it
        std::vector<std::pair<int, double>> parts{}; ///< of a combination: load cases and factors
    };

    std::vector<Vector> nodes;
    std::vector<Element> elements;
    std::vector<double> thicknesses; ///< geometry numbers 1, 2, ...
    std::vector<Section> sections;   ///< geometry numbers 101, 102, ...
    std::vector<Vector> eccentricities;
    std::vector<Vector> directions;
    std::vector<Load> loads;  ///< as they stand on the file
    std::string set = "deck"; ///< an element set of all shells
    Placement within;
    Placement in_ship;
    double turned = 0;          ///< degrees by which the result points' axes are turned in the shells
    bool middle_points = false; ///< shells have two sets of result points: the first one is not used
    int left_out = 0;           ///< an internal number that no node and no element has
    int external_above = 0;     ///< external numbers are higher by this
    double yield = 3.55e8;      ///< strength of the material "s355"
    ResultsFileDamage damage{};

    /// The node at a place, made when there is none.
    int node(const Vector& at) {
        const auto near = [&](const Vector& n) {
            const Vector d = n + -1.0 * at;
            return dot(d, d) < 1e-12;
        };
        const auto found = std::find_if(nodes.begin(), nodes.end(), near);
        if (found != nodes.end()) return static_cast<int>(found - nodes.begin());
        nodes.push_back(at);
        return static_cast<int>(nodes.size()) - 1;
    }

    void save(const std::filesystem::path& path) const;
    /// Adds what the superelement consists of to the file's last result set.
    void write(ResultsFileWriter& file) const;
    /// Nodes and elements alone.
    void write_structure(ResultsFileWriter& file) const;

private:
    int internal(std::size_t position) const {
        const int number = static_cast<int>(position) + 1;
        return left_out > 0 && number >= left_out ? number + 1 : number;
    }
    /// A vector's components as a record's values.
    static std::vector<double> joined(std::initializer_list<double> first, const Vector& v) {
        std::vector<double> values(first);
        values.insert(values.end(), v.begin(), v.end());
        return values;
    }
    const Vector& corner(const Element& e, std::size_t i) const {
        const std::size_t step = e.type == 28 ? 2 : 1;
        return nodes[static_cast<std::size_t>(e.nodes[i * step])];
    }
    static constexpr std::array pressure_factors = {1.5, 1.0}; ///< of the load case in its resultcase
    /// Places of a shell's result points in its thickness, -1 to 1.
    static constexpr double lower_layer = -1;
    static constexpr double upper_layer = 0.5;
    static bool is_truss(const Element& e) { return e.type == 10; } ///< its results are stresses, a beam's are forces
    static bool is_beam(const Element& e) { return e.type == 15 || is_truss(e); }
    static bool is_triangle(const Element& e) { return e.type == 25; }
    /// A shell's x runs along its first side and z along its normal; a beam's z is the model's.
    std::array<Vector, 3> own_axes(const Element& e) const {
        const Vector x = unit(corner(e, 1) + -1.0 * corner(e, 0));
        if (is_beam(e)) return {x, cross({0, 0, 1}, x), {0, 0, 1}};
        return Placement::along({}, x, corner(e, 2) + -1.0 * corner(e, 0)).axes;
    }
    /// Axes of an element's result points.
    std::array<Vector, 3> result_axes(const Element& e) const {
        const std::array<Vector, 3> own = own_axes(e);
        if (is_beam(e)) return own;
        const double angle = turned * std::numbers::pi / 180;
        const Vector x = std::cos(angle) * own[0] + std::sin(angle) * own[1];
        return {x, cross(own[2], x), own[2]};
    }
    Vector place(const Element& e, double xi, double eta) const {
        if (is_beam(e)) return (1 - xi) / 2 * corner(e, 0) + (1 + xi) / 2 * corner(e, 1);
        if (is_triangle(e)) {
            const double top = (1 + eta) / 2;
            return (1 - top - xi) / 2 * corner(e, 0) + (1 - top + xi) / 2 * corner(e, 1) + top * corner(e, 2);
        }
        return (1 - xi) * (1 - eta) / 4 * corner(e, 0) + (1 + xi) * (1 - eta) / 4 * corner(e, 1) +
               (1 + xi) * (1 + eta) / 4 * corner(e, 2) + (1 - xi) * (1 + eta) / 4 * corner(e, 3);
    }
    /// The points of one layer, row by row.
    static std::vector<std::pair<double, double>> result_points(const Element& e) {
        constexpr double g = 0.57735;
        if (is_beam(e)) return {{-g, 0}, {g, 0}};
        if (is_triangle(e)) return {{-0.5, -2.0 / 3}, {0.5, -2.0 / 3}, {0, 1.0 / 3}};
        return {{-g, -g}, {g, -g}, {-g, g}, {g, g}};
    }
    void write_properties(ResultsFileWriter& file) const;
    void write_result_points(ResultsFileWriter& file) const;
    void write_resultcases(ResultsFileWriter& file) const;
    /// Stresses or forces in all result points of an element.
    std::vector<double> result_values(const Element& e, const Load& load) const;
    void write_results(ResultsFileWriter& file) const;
    void write_loads(ResultsFileWriter& file) const;
};

inline void SampleModel::write_structure(ResultsFileWriter& file) const {
    // Axes and origin as rows: what takes a point of the ship into the superelement.
    file.group("RSUPTRAN", 21);
    std::vector<double> matrix = {1};
    for (std::size_t column = 0; column < 3; ++column) {
        for (const Vector& axis : in_ship.axes) matrix.push_back(axis[column]);
        matrix.push_back(0);
    }
    for (const Vector& axis : in_ship.axes) matrix.push_back(-dot(axis, in_ship.origin));
    matrix.push_back(1);
    file.record(matrix);

    file.group("GNODE", 31);
    for (std::size_t n = 0; n < nodes.size(); ++n)
        file.record({static_cast<double>(internal(n) + external_above), static_cast<double>(internal(n)), 6, 123456});
    file.group("GCOORD", 21);
    for (std::size_t n = 0; n < nodes.size(); ++n)
        file.record(joined({static_cast<double>(internal(n))}, within.point(nodes[n])));
    file.group("GELMNT1", 31);
    for (std::size_t e = 0; e < elements.size(); ++e) {
        std::vector<double> record = {static_cast<double>(internal(e) + external_above),
                                      static_cast<double>(internal(e)), static_cast<double>(elements[e].type), 0};
        for (const int n : elements[e].nodes) record.push_back(internal(static_cast<std::size_t>(n)));
        file.record(record);
    }
    file.group("GELREF1", 21);
    for (std::size_t e = 0; e < elements.size(); ++e) {
        const Element& element = elements[e];
        std::vector<double> record = {static_cast<double>(internal(e)),
                                      element.mild ? 2.0 : 1.0,
                                      0,
                                      0,
                                      0,
                                      0,
                                      0,
                                      0,
                                      element.geometries.empty() ? element.geometry : -1.0,
                                      0,
                                      static_cast<double>(element.eccentricity),
                                      static_cast<double>(element.direction)};
        record.insert(record.end(), element.geometries.begin(), element.geometries.end());
        file.record(record);
    }
}

inline void SampleModel::write_properties(ResultsFileWriter& file) const {
    file.group("GELTH", 21);
    for (std::size_t i = 0; i < thicknesses.size(); ++i) file.record({static_cast<double>(i + 1), thicknesses[i]});
    if (!eccentricities.empty()) file.group("GECCEN", 21);
    for (std::size_t i = 0; i < eccentricities.size(); ++i)
        file.record(joined({static_cast<double>(i + 1)}, within.direction(eccentricities[i])));

    if (!directions.empty()) file.group("GUNIVEC", 21);
    for (std::size_t i = 0; i < directions.size(); ++i)
        file.record(joined({static_cast<double>(i + 1)}, within.direction(directions[i])));

    const auto write_sections = [&](const std::string& kind) {
        file.group(kind, 20);
        for (std::size_t i = 0; i < sections.size(); ++i) {
            const Section& section = sections[i];
            std::vector<double> record = {static_cast<double>(i + 101)};
            if (kind == "GBEAMG") {
                record.push_back(0);
                record.insert(record.end(), section.properties.begin(), section.properties.end());
            } else if (kind == section.kind) {
                record.insert(record.end(), section.dimensions.begin(), section.dimensions.end());
            } else {
                continue;
            }
            file.record(record);
        }
    };
    std::vector<std::string> kinds;
    for (const Section& s : sections)
        if (std::find(kinds.begin(), kinds.end(), s.kind) == kinds.end()) kinds.push_back(s.kind);
    if (!kinds.empty()) write_sections("GBEAMG");
    for (const std::string& kind : kinds) write_sections(kind);

    file.group("MISOSEL", 20);
    const bool mild = std::any_of(elements.begin(), elements.end(), [](const Element& e) { return e.mild; });
    file.record({1, 2.1e11, 0.3, 7850, 0, 0, 1, yield});
    if (mild) file.record({2, 2.1e11, 0.3, 7850, 0, 0, 1, 2.35e8});
    file.text_group("TDMATER");
    file.text_record(1, "s355");
    if (mild) file.text_record(2, "s235");

    file.group("GSETMEMB", 3);
    std::vector<double> members = {1, 1, 2, 0};
    for (std::size_t e = 0; e < elements.size(); ++e)
        if (!is_beam(elements[e]) && !elements[e].silent) members.push_back(internal(e));
    file.record(members);
    file.text_group("TDSETNAM");
    file.text_record(1, set, {"All shells"});
}

inline void SampleModel::write_result_points(ResultsFileWriter& file) const {
    file.group("RDPOINTS", 22);
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const Element& e = elements[i];
        if (e.silent) continue;
        const std::vector<std::pair<double, double>> points = result_points(e);
        const int layers = is_beam(e) ? 1 : 2;
        const int count = layers * static_cast<int>(points.size());
        const int grid = is_beam(e) ? 10102 : is_triangle(e) ? 20203 : 20202;
        const int coordinates = is_beam(e) ? 1 : is_triangle(e) ? 3 : 2;
        // One matrix for all points unless the axes are turned; then one for each.
        const int matrices = turned == 0 || is_beam(e) ? 1 : count;
        const bool second = middle_points && !is_beam(e);
        if (second)
            file.record(
                {1, static_cast<double>(internal(i)), 4, static_cast<double>(e.type), 1, 10101, 0, 0, 1, 0, 0, 0});
        std::vector<double> record = {second ? 2.0 : 1.0,
                                      static_cast<double>(internal(i)),
                                      static_cast<double>(coordinates),
                                      static_cast<double>(e.type),
                                      static_cast<double>(count),
                                      static_cast<double>(grid),
                                      static_cast<double>(matrices),
                                      0};
        const auto add_point = [&](int number) {
            record.push_back(number);
            if (number > 0) record.insert(record.end(), {0, 0, 0});
        };
        for (int layer = 0; layer < layers; ++layer) {
            const int before = layer * static_cast<int>(points.size());
            if (is_triangle(e)) { // two points, and one between them in the next row
                for (const int number : {1, 0, 2, 0, 3, 0}) add_point(number == 0 ? 0 : before + number);
            } else {
                for (int p = 1; p <= static_cast<int>(points.size()); ++p) add_point(before + p);
            }
        }
        const std::array<Vector, 3> axes = result_axes(e);
        for (int m = 0; m < matrices; ++m)
            for (const Vector& axis : axes) {
                const Vector d = within.direction(axis);
                record.insert(record.end(), d.begin(), d.end());
            }
        file.record(record);
    }
    constexpr double g = 0.57735;
    file.group("RDIELCOR", 21);
    file.record({1, 0, 0, 0, -g, g});
    file.record({2, 0, lower_layer, upper_layer, -g, g, -g, g});
    file.record({3, 0, lower_layer, upper_layer, -2.0 / 3, 1.0 / 3, -0.5, 0, 0.5});
    file.record({4, 0, 0, 0, 0});
}

inline void SampleModel::write_resultcases(ResultsFileWriter& file) const {
    file.group("RDRESREF", 21);
    for (std::size_t i = 0; i < loads.size(); ++i)
        file.record({static_cast<double>(i + 1), 1, static_cast<double>(loads[i].load_case),
                     loads[i].parts.empty() ? 0.0 : 100.0, loads[i].imaginary != 0 ? 1.0 : 0.0});
    const auto number_of = [&](int load_case) {
        const auto found =
            std::find_if(loads.begin(), loads.end(), [&](const Load& l) { return l.load_case == load_case; });
        return static_cast<double>(found - loads.begin() + 1);
    };
    file.group("RDRESCMB", 21);
    for (std::size_t i = 0; i < loads.size(); ++i) {
        if (loads[i].parts.empty()) continue;
        std::vector<double> record = {static_cast<double>(i + 1), 0, static_cast<double>(loads[i].parts.size())};
        for (const auto& [load_case, factor] : loads[i].parts)
            record.insert(record.end(), {number_of(load_case), factor, 0});
        file.record(record);
    }
}

inline std::vector<double> SampleModel::result_values(const Element& e, const Load& load) const {
    const std::array<Vector, 3> own = own_axes(e);
    const auto stress = [&](std::pair<double, double> point, const Vector& a, const Vector& b) {
        const auto [xx, yy, zz, xy, xz, yz] = load.stress(place(e, point.first, point.second));
        return dot(a, {xx * b[0] + xy * b[1] + xz * b[2], xy * b[0] + yy * b[1] + yz * b[2],
                       xz * b[0] + yz * b[1] + zz * b[2]});
    };
    std::vector<double> values;
    if (is_truss(e)) {
        for (const auto& point : result_points(e)) values.push_back(stress(point, own[0], own[0]));
        return values;
    }
    if (is_beam(e)) {
        const double area = sections[static_cast<std::size_t>(e.geometry - 101)].properties[0];
        for (const auto& point : result_points(e)) {
            values.push_back(load.beam_force ? area * stress(point, own[0], own[0]) : 0);
            values.push_back(load.beam_moment);
        }
        return values;
    }
    const double c = std::cos(turned * std::numbers::pi / 180);
    const double s = std::sin(turned * std::numbers::pi / 180);
    for (const double layer : {lower_layer, upper_layer})
        for (const auto& point : result_points(e)) {
            const double xx = stress(point, own[0], own[0]) + layer * load.bending;
            const double yy = stress(point, own[1], own[1]) + layer * load.bending;
            const double xy = stress(point, own[0], own[1]) + layer * load.bending;
            values.push_back(c * c * xx + s * s * yy + 2 * s * c * xy);
            values.push_back(s * s * xx + c * c * yy - 2 * s * c * xy);
            values.push_back(s * c * (yy - xx) + (c * c - s * s) * xy);
        }
    return values;
}

inline void SampleModel::write_results(ResultsFileWriter& file) const {
    file.group("RDSTRESS", 21);
    file.record({1, 3, 1, 2, 4}); // xx, yy, xy
    file.record({2, 1, 1});
    file.group("RDFORCES", 21);
    file.record({1, 2, 1, 11}); // the force along the beam and the moment in its web

    for (const bool beams : {false, true}) {
        file.group(beams ? "RVFORCES" : "RVSTRESS", 22);
        for (std::size_t l = 0; l < loads.size(); ++l)
            for (std::size_t i = 0; i < elements.size(); ++i) {
                const Element& e = elements[i];
                if (!loads[l].parts.empty() || (is_beam(e) && !is_truss(e)) != beams || e.silent) continue;
                std::vector<double> record = {static_cast<double>(l + 1), static_cast<double>(internal(i)),
                                              middle_points && !is_beam(e) ? 2.0 : 1.0, is_truss(e) ? 2.0 : 1.0};
                for (const double value : result_values(e, loads[l])) {
                    record.push_back(value);
                    if (loads[l].imaginary != 0) record.push_back(loads[l].imaginary * value);
                }
                file.record(record);
            }
    }
}

inline void SampleModel::write_loads(ResultsFileWriter& file) const {
    const auto pressed = [](const Load& load) { return load.pressure != 0; };
    if (std::none_of(loads.begin(), loads.end(), pressed)) return;
    file.group("RBLODCMB", 21);
    for (std::size_t l = 0; l < loads.size(); ++l)
        if (pressed(loads[l]))
            file.record({static_cast<double>(l + 1), 0, 2, static_cast<double>(loads[l].load_case), pressure_factors[0],
                         0, static_cast<double>(loads[l].load_case), pressure_factors[1], 0});
    file.group("BEUSLO", 52);
    for (const Load& load : loads)
        for (std::size_t i = 0; i < elements.size(); ++i) {
            if (!pressed(load) || is_beam(elements[i]) || elements[i].silent) continue;
            if (corner(elements[i], 0)[0] < load.pressed_beyond - 1e-6) continue;
            std::vector<double> record = {static_cast<double>(load.load_case),
                                          1,
                                          load.imaginary != 0 ? 1.0 : 0.0,
                                          0,
                                          static_cast<double>(internal(i)),
                                          0,
                                          0,
                                          0};
            record.insert(record.end(), elements[i].nodes.size(),
                          load.pressure / (pressure_factors[0] + pressure_factors[1]));
            if (load.imaginary != 0)
                record.insert(record.end(), elements[i].nodes.size(),
                              load.imaginary * load.pressure / (pressure_factors[0] + pressure_factors[1]));
            file.record(record);
        }
}

inline void SampleModel::write(ResultsFileWriter& file) const {
    write_structure(file);
    write_properties(file);
    write_result_points(file);
    write_resultcases(file);
    write_results(file);
    write_loads(file);
}

inline void SampleModel::save(const std::filesystem::path& path) const {
    ResultsFileWriter file({}, damage);
    file.result_set(1);
    file.group("HIERARCH", 1);
    file.record({1, 1, 1, 1, 0, 0, 0});
    write(file);
    file.save(path);
}

/// A file of several superelements, all of type 1, with one above them that has no model of its own.
inline void save_models(const std::vector<SampleModel>& models, const std::filesystem::path& path) {
    ResultsFileWriter file;
    file.result_set(1);
    file.group("HIERARCH", 1);
    std::vector<double> top = {1, 10, 1, 0, 0, 0, static_cast<double>(models.size())};
    for (std::size_t i = 0; i < models.size(); ++i) top.push_back(static_cast<double>(i + 2));
    file.record(top);
    for (std::size_t i = 0; i < models.size(); ++i)
        file.record({static_cast<double>(i + 2), 1, static_cast<double>(i + 1), 1, 0, 0, 0});
    for (std::size_t i = 0; i < models.size(); ++i) {
        file.result_set(static_cast<int>(i + 2));
        models[i].write(file);
    }
    file.save(path);
}

struct SamplePanel {
    int columns = 8; ///< shells along x
    int rows = 8;    ///< along y, a multiple of the stiffeners + 1
    int stiffeners = 3;
    int shell = 24;   ///< 28: shells of 8 nodes; 25: triangles, two in place of each
    int beyond = 0;   ///< rows and columns of shells by which the mesh goes on beyond each edge
    double below = 0; ///< how far below the plate the beams run
};

/// A plate of 3.2 by 2.8 m in z = 0, 15 mm thick, with beams along x at y = 0.7, 1.4 and 2.1, and four resultcases. The
/// shells run counterclockwise seen from +z; they and their nodes are numbered in rows along x.
inline SampleModel sample_panel(const SamplePanel& p = {}) {
    SampleModel m;
    m.thicknesses = {0.015};
    m.sections = {{"GLSEC",
                   {0.25, 0.012, 0.09, 0.015, 1, 1, 0, 0, 0},
                   {4.17e-3, 2.27521e-7, 2.7268e-5, 2.33369e-6, -4.45063e-6, 1.41734e-5, 1.72618e-4, 3.26965e-5,
                    9.16202e-4, 2.18548e-3, -0.0126259, -0.0845324, 1.49723e-4, 3.8207e-5}}};
    if (p.below != 0) m.eccentricities = {{0, 0, -p.below}};

    const int last_column = p.columns + p.beyond;
    const int last_row = p.rows + p.beyond;
    const int line = p.columns + 2 * p.beyond + 1;
    const auto place = [&](double column, double row) -> Vector {
        return {3.2 * column / p.columns, 2.8 * row / p.rows, 0};
    };
    const auto at = [&](int column, int row) { return (row + p.beyond) * line + column + p.beyond; };
    for (int row = -p.beyond; row <= last_row; ++row)
        for (int column = -p.beyond; column <= last_column; ++column) m.nodes.push_back(place(column, row));
    for (int row = -p.beyond; row < last_row; ++row)
        for (int column = -p.beyond; column < last_column; ++column) {
            const std::array<int, 4> c = {at(column, row), at(column + 1, row), at(column + 1, row + 1),
                                          at(column, row + 1)};
            if (p.shell == 25) {
                m.elements.push_back({25, {c[0], c[1], c[2]}, 1});
                m.elements.push_back({25, {c[0], c[2], c[3]}, 1});
            } else if (p.shell == 28) {
                const int below = m.node(place(column + 0.5, row));
                const int right = m.node(place(column + 1, row + 0.5));
                const int above = m.node(place(column + 0.5, row + 1));
                const int left = m.node(place(column, row + 0.5));
                m.elements.push_back({28, {c[0], below, c[1], right, c[2], above, c[3], left}, 1});
            } else {
                m.elements.push_back({p.shell, {c[0], c[1], c[2], c[3]}, 1});
            }
        }
    for (int row = p.rows / (p.stiffeners + 1); row < p.rows; row += p.rows / (p.stiffeners + 1))
        for (int column = -p.beyond; column < last_column; ++column)
            m.elements.push_back({15, {at(column, row), at(column + 1, row)}, 101, p.below != 0 ? 1 : 0});

    const auto load = [&](int load_case, std::function<std::array<double, 6>(const Vector&)> stress) {
        return SampleModel::Load{
            .load_case = load_case, .stress = std::move(stress), .bending = 10e6, .beam_moment = 1e4};
    };
    m.loads.push_back({.load_case = 10, .parts = {{1, 1.0}, {2, 0.5}}});
    m.loads.push_back(load(1, [](const Vector&) { return std::array{-143.15e6, -20e6, 0.0, 30e6, 0.0, 0.0}; }));
    m.loads.push_back(load(
        2, [](const Vector& v) { return std::array{-100e6 - 20e6 * v[1], -20e6 - 5e6 * v[0], 0.0, 30e6, 0.0, 0.0}; }));
    m.loads.push_back(
        load(3, [](const Vector& v) { return std::array{-100e6 + 12.5e6 * v[0], 0.0, 0.0, 0.0, 0.0, 0.0}; }));
    return m;
}

/// A plate of 4 by 2.4 m in z = 0, 12 mm thick, on a girder of shells along y at x = 2: the web is 0.5 m high and 10 mm
/// thick, the flange 0.2 m wide and 20 mm thick. One resultcase, 1, with -80E6 along y everywhere.
/// @param beams    the flange is made of beams, which also carry a moment of 1.0E4
/// @param flanges  1: the flange has only its half towards +x
/// @param height   of the web
inline SampleModel sample_girder(bool beams = false, int flanges = 2, double height = 0.5) {
    SampleModel m;
    m.thicknesses = {0.012, 0.01, 0.02};
    if (beams) m.sections = {{"GBARM", {0.02, 0.2, 0.2, 1, 1, 0, 0}, {4e-3, 5e-7, 1.33333e-7, 1.33333e-5, 0}}};
    const auto shell = [&](const Vector& a, const Vector& b, const Vector& c, const Vector& d, int geometry) {
        m.elements.push_back({24, {m.node(a), m.node(b), m.node(c), m.node(d)}, geometry});
    };
    for (int row = 0; row < 6; ++row) {
        const double y = 0.4 * row;
        for (int column = 0; column < 8; ++column) {
            const double x = 0.5 * column;
            shell({x, y, 0}, {x + 0.5, y, 0}, {x + 0.5, y + 0.4, 0}, {x, y + 0.4, 0}, 1);
        }
        shell({2, y, 0}, {2, y + 0.4, 0}, {2, y + 0.4, -height}, {2, y, -height}, 2);
        if (beams) {
            m.elements.push_back({15, {m.node({2, y, -height}), m.node({2, y + 0.4, -height})}, 101});
            continue;
        }
        for (const double x : {2.0, 1.9})
            if (x == 2.0 || flanges == 2)
                shell({x, y, -height}, {x + 0.1, y, -height}, {x + 0.1, y + 0.4, -height}, {x, y + 0.4, -height}, 3);
    }
    m.loads.push_back({.load_case = 1,
                       .stress = [](const Vector&) { return std::array{0.0, -80e6, 0.0, 0.0, 0.0, 0.0}; },
                       .beam_moment = 1e4});
    return m;
}

} // namespace quav::testing
