#include "capacity/assemblies/creation.h"

#include "capacity/assemblies/assembly.h"
#include "capacity/assemblies/derivation.h"
#include "capacity/assemblies/fields.h"
#include "capacity/transfer/outdated.h"
#include "database/names.h"
#include "database/records.h"
#include "femodel/displaywindow.h"
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "femodel/tolerances.h"
#include "model/materials.h"
#include "model/sections/sections.h"
#include "model/tables/fields.h"
#include "resultfile/records/reading.h"
#include "services/math/geometry.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>

namespace quav {
namespace {

struct {
    NamedField name{"CMA.NAME"};
    NamedField text{"CMA.TEXT"};
    NamedField reference{"CMA.REF"};
    NamedField location{"CMA.LOC"};
    NamedField corner_nodes{"CMA.LOC.NOD"};
    NamedField corners{"CMA.LOC.XYZ"};
    NamedField lengths{"CMA.LOC.LXY"};
    NamedField loads{"CMA.LOAD"};
} fields;

constexpr int failed = -1;

/// The opening of the results file from which the new assembly takes its corners or members; 0: none yet.
int used_opening = 0;
/// Whether it has members, thicknesses or materials from there.
bool found_in_mesh = false;

/// Members of one assembly come from one analysis. False, after a message, when the file was written again meanwhile.
bool is_same_file() {
    follow_results_file();
    if (used_opening == 0) used_opening = results_file_openings();
    if (used_opening == results_file_openings()) return true;
    tell_lines(2, {"ERROR: The results file was written again after this assembly was begun.",
                   "       Create the assembly again."});
    return false;
}

template <std::size_t N>
std::array<float, N> stored_reals(TextIn key) {
    std::array<float, N> values{};
    int count = 0;
    int status = 0;
    XSGRVC(key, values, N, count, status);
    return values;
}

/// Makes the record of a new assembly.
int create_assembly(TextIn name) {
    Text<8> type;
    std::array<float, 1> none{};
    int status = 0;
    MANSEC("READ", "ALL", type, 0, 0, none, status); // only tells when there are none: plates need no section
    MANMAT("READ", "ALL", type, 0, 0, none, status);
    int record = -1;
    if (status == 0) {
        DEFOCR("CMA.NAME", name, record, status);
        if (status == 1) tell(1, "Capacity Model Assembly already exists.");
    }
    if (status != 0) {
        tell(0, "Capacity Model Assembly could not be created");
        return failed;
    }
    used_opening = 0;
    found_in_mesh = false;
    fields.text.put(record, "Dummy text");
    fields.reference.put(record, stored_text<16>("CMAREF"));
    return 0;
}

/// Tells the user when four corners are not quite a rectangle. False: they are none.
bool is_rectangle(const Corners& P) {
    constexpr float degrees = 5; // by which a corner may differ from a right angle
    float length_tolerance = 0, angle_tolerance = 0, parameter_tolerance = 0;
    GETTOL(length_tolerance, angle_tolerance, parameter_tolerance);
    // Without a model nothing tells the unit of length, and typed corners have few decimals.
    if (model_tolerances().source == ModelTolerances::Source::start) length_tolerance = 0.001F * distance(P[0], P[2]);
    // In a large model a narrow field is hardly wider than the tolerance. A strip of no width is still none.
    float shortest = distance(P[3], P[0]);
    for (std::size_t i = 0; i < 3; ++i) shortest = std::min(shortest, distance(P[i], P[i + 1]));
    constexpr float narrowest = 0.0005F;
    length_tolerance = std::min(length_tolerance, std::max(shortest / 2, narrowest * distance(P[0], P[2])));
    const auto refuse = [](TextIn text) {
        tell(2, text);
        return false;
    };
    constexpr const char* degenerate = "ERROR: Degenerated rectangle detected.";

    std::array<float, 4> plane{};
    bool found = false;
    PLN3PT(P[1], P[2], P[3], length_tolerance, angle_tolerance, found, plane);
    if (!found) return refuse(degenerate);
    PLN3PT(P[0], P[1], P[2], length_tolerance, angle_tolerance, found, plane);
    if (!found) return refuse(degenerate);
    Position foot{};
    float gap = 0;
    float side = 0;
    PNTPLN(P[3], plane, 3, foot, gap, side);
    if (gap > length_tolerance) return refuse("ERROR: Rectangle corners do not lie in the same plane.");

    constexpr std::array<std::size_t, 4> opposite_edges[] = {{0, 1, 2, 3}, {0, 3, 1, 2}};
    for (const auto& [a, b, c, d] : opposite_edges) {
        float t = 0;
        float u = 0;
        int status = 0;
        LINLIN(P[a], P[b], P[c], P[d], 3, length_tolerance, angle_tolerance, t, u, status);
        if (status < -1) return refuse(degenerate);
        const auto within = [](float x) { return x >= 0 && x <= 1; };
        if (status == 0 && (within(t) || within(u))) return refuse("ERROR: Rectangle edges intersect.");
    }

    constexpr float pi = std::numbers::pi_v<float>;
    for (std::size_t i = 0; i < 4; ++i) {
        const Position& next = P[(i + 1) % 4];
        const Position& last = P[(i + 3) % 4];
        float product = 0;
        for (std::size_t j = 0; j < 3; ++j) product += (next[j] - P[i][j]) * (last[j] - P[i][j]);
        const float cosine = product / (distance(next, P[i]) * distance(last, P[i]));
        if (std::abs(std::acos(std::clamp(cosine, -1.0F, 1.0F)) - pi / 2) * 180 / pi <= degrees) continue;
        tell(1, "WARNING: Rectangle corner angles are distorted.");
        break;
    }
    return true;
}

/// The corners by nodes of the mesh, each given by its superelement and its internal number there; none, after a
/// message, when one of them does not exist.
std::optional<Corners> corners_at(const std::array<int, 8>& nodes) {
    if (!is_same_file()) return std::nullopt;
    const Mesh& mesh = current_mesh();
    if (mesh.elements().empty()) {
        NOVQN();
        return std::nullopt;
    }
    Corners P{};
    for (std::size_t i = 0; i < P.size(); ++i) {
        const int superelement = mesh.find_superelement(nodes[2 * i]);
        const int node = superelement == -1 ? -1 : mesh.find_node(superelement, nodes[2 * i + 1]);
        if (node == -1) {
            tell(2, {"ERROR: Corner node", std::to_string(i + 1), "does not exist."});
            return std::nullopt;
        }
        P[i] = mesh.node(node).at;
    }
    return P;
}

/// Stores where an assembly lies.
int locate_assembly(TextIn name, TextIn method) {
    const int record = fields.name.find(name);
    if (record == -1) MSGSYS("CMAPH2");
    Corners P{};
    Lengths lengths{};
    std::array<int, 8> nodes{};
    if (method == "NODES" || method == "ARBITRARY") {
        if (method == "NODES") {
            int count = 0;
            int status = 0;
            XSGIVC("P2CN", nodes, static_cast<int>(nodes.size()), count, status);
            const std::optional<Corners> found = corners_at(nodes);
            if (!found) return failed;
            P = *found;
        } else {
            P = corners_from(stored_reals<12>("P2CXYZ"));
        }
        if (!is_rectangle(P)) return failed;
        lengths = mean_lengths(P);
        MSGPUT("Average assembly length, x-direction =");
        MSGARE(1, lengths.x, "Pretty", 0);
        MSGPUT("Average assembly length, y-direction =");
        MSGARE(1, lengths.y, "Pretty", 0);
        MSGUSE(0);
    } else if (method == "UNLOCATED") {
        const auto [Lx, Ly] = stored_reals<2>("P2LXY");
        lengths = {Lx, Ly};
        P = {{{0, 0, 0}, {Lx, 0, 0}, {Lx, Ly, 0}, {0, Ly, 0}}};
        if (Lx < 0 || Ly < 0) P = {}; // no rectangle either
        if (!is_rectangle(P)) return failed;
    } else {
        MSGSYS("CRECMA");
    }
    fields.location.put(record, method);
    fields.corners.put(record, coordinates_of(P));
    fields.lengths.put(record, std::array{lengths.x, lengths.y});
    fields.loads.put(record, 0);
    if (method == "NODES") {
        fields.corner_nodes.put(record, nodes);
        CALWIN(window_grown_by_models, scope_state());
    }
    return 0;
}

int define_members(TextIn name, TextIn property) {
    int status = failed;
    if (property == "CREBCM") {
        if (used_opening != 0 && !is_same_file()) return failed;
        BCMGEN(name, status);
        if (status == 0 && found_in_mesh) keep_file_of_assembly(fields.name.find(name));
        return status;
    }
    const Text<16> method = stored_text<16>("METHOD");
    if (method.blank()) return failed;
    const bool automatic = method == "AUTOMATIC";
    if (automatic && !is_same_file()) return failed;
    found_in_mesh = found_in_mesh || automatic;
    if (automatic) current_mesh(); // elements that it lacks were told when it was read
    const int failures = failed_reads();
    if (property == "GIRDERS" || property == "GIRDSEC")
        CMAP3G(name, property, method, status);
    else if (property == "STIFFENERS" || property == "STFSEC")
        CMAP3S(name, property, method, status);
    else if (property == "PLATES")
        CMAP3P(name, method, status);
    else if (property == "MATERIALS")
        CMAP3M(name, method, status);
    else
        MSGSYS("CRECMA");
    if (automatic && failed_reads() != failures) {
        // A member without what could not be read would stay too strong for good.
        tell(2, {"ERROR:", property, "need records of the results file that cannot be read."});
        return failed;
    }
    return status;
}

} // namespace

void CRECMA(TextIn phase) {
    const Text<8> name = stored_text<16>("CMANAM");
    int result = failed;
    if (phase == "PHASE1") {
        if (!name.blank() && TbIsDefined("CMAREF")) result = create_assembly(name);
    } else if (phase == "PHASE2") {
        const Text<16> method = stored_text<16>("CMALOC");
        if (!name.blank() && !method.blank()) result = locate_assembly(name, method);
    } else if (phase == "PHASE3") {
        const Text<16> property = stored_text<16>("CMAPRP");
        if (!name.blank() && !property.blank()) result = define_members(name, property);
    } else {
        MSGSYS("CRECMA");
    }
    if (database_full()) {
        result = failed;
        tell(2, "ERROR: The database is full. The assembly cannot be created.");
    }
    if (result == 0) return;
    int status = 0;
    XSPINT("IASTAT", result, status);
    tell(2, "Command terminated due to above error.");
}

} // namespace quav
