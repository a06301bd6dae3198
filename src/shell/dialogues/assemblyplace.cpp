/*
 * Asks where an assembly lies and fills the one list of the place that belongs to the chosen
 * method: node numbers, corner coordinates or two lengths. For ARBITRARY the first answer decides
 * whether the coordinates are typed or the corners are pointed at in the plane of three nodes.
 * Both ways append x, y and z corner by corner to the same list. The caller may use the place only
 * when true is returned, since an ended command can leave a list half filled.
 */
#include "command/alternatives.h"
#include "command/journal.h"
#include "graphics/picwin/picwin.h"
#include "services/output/messages.h"
#include "shell/dialogues/assembly.h"
#include "shell/dialogues/nodes.h"
#include "shell/dialogues/picking.h"
#include "shell/dialogues/questions.h"

#include <array>

namespace quav {

namespace {

constexpr std::size_t corners = 4;

/// Nodes as the answers of `GETNOD`, one array for each kind of number.
template <std::size_t N>
struct Nodes {
    std::array<int, N> superelement, type, index, internal, external;

    /// False when the command was ended.
    bool ask() {
        GETNOD(static_cast<int>(N), superelement, type, index, internal, external);
        // GETNOD hands back only the arrays, so whether the command was ended has to be asked
        // separately.
        return !TRMNAT();
    }
};

/// Reads the y and z of a corner, and before them its x where that is still to be given.
bool ask_corner(std::vector<float>& values, bool with_x) {
    std::array<float, 3> point{};
    static constexpr const char* prompts[] = {"Enter <X-coordinate> ", "Enter <Y-coordinate> ",
                                              "Enter <Z-coordinate> "};
    for (std::size_t i = with_x ? 0 : 1; i < 3; ++i) {
        if (!ask_new(point[i], prompts[i])) return false;
        values.push_back(point[i]);
    }
    LOGCOM();
    return true;
}

/// Lets the user point at the corners in the plane of three nodes. The journal receives the coordinates instead.
bool pick_corners(std::vector<float>& values) {
    LOGOFF();
    Nodes<3> nodes;
    const bool answered = nodes.ask();
    // Comes before the return below, or the journal would stay switched off after an ended
    // command.
    LOGON();
    if (!answered) return false;
    std::array<std::array<int, 5>, 3> node;
    // Turns the arrays over: GETNOD gives one for each kind of number, the action wants the five
    // numbers of each node together.
    for (std::size_t i = 0; i < 3; ++i) {
        node[i] = {nodes.superelement[i], nodes.type[i], nodes.index[i], nodes.internal[i], nodes.external[i]};
    }
    const auto numbers = [&node](std::size_t i) { return std::span<const int>(node[i]); };
    run_action("QUAV+CALC+NOD+PLAN", {{"NODE1", numbers(0)}, {"NODE2", numbers(1)}, {"NODE3", numbers(2)}});
    std::array<float, 4> plane{};
    // All four coefficients are needed to place a picked point in the plane.
    if (take_answers("ABCD", plane) < 4) return false;

    // Each corner adds three values, so the size tells which one is next: with 6 values, corner 3
    // of 4 is asked for.
    while (values.size() < 3 * corners) {
        tell(0, "Point to ACM corner");
        ask_for_place("Point to ACM corner " + std::to_string(values.size() / 3 + 1) + " of " +
                      std::to_string(corners));
        run_action("MIRT+PICK+NDC");
        float x = 0;
        float y = 0;
        if (!take_answer("XNDC", x) || !take_answer("YNDC", y)) return false;
        std::array<float, 3> point{};
        int status = 0;
        PCKELE(x, y, plane, point[0], point[1], point[2], status);
        if (status != 0) return refuse("The plane is seen from its edge, or not at all.");
        for (const float value : point) {
            SHWREA(value);
            values.push_back(value);
        }
        LOGCOM();
    }
    return true;
}

bool ask_corners(std::vector<float>& values) {
    Word word;
    const auto ask_first = [&] {
        ALTREA();
        word = "";
        return choose(word, "Enter <X-coordinate> or PICK", {"PICK"});
    };
    // A blank word means that a number was given, which needs no results file; PICK does need one.
    if (!ask_until(ask_first, [&] { return word.blank() || results_file_there(); })) return false;
    if (word == "PICK") return pick_corners(values);
    values.push_back(ALTGTR());
    // The x of the first corner was the answer to the question above, so only its y and z are
    // still missing: 1 + 2 + 3 * 3 makes the 12 values.
    bool with_x = false;
    while (values.size() < 3 * corners) {
        if (!ask_corner(values, with_x)) return false;
        with_x = true;
    }
    return true;
}

} // namespace

bool ASKP2L(AssemblyPlace& place) {
    // Kept between commands, so the method chosen last is offered next time.
    static Word last = "NODES";
    const auto ask_method = [] {
        LOGCOM();
        return choose(last, "Define Capacity Model Assembly location by", {"NODES", "ARBITRARY", "UNLOCATED"});
    };
    if (!ask_until(ask_method, [] { return last != "NODES" || results_file_there(); })) return false;
    LOGCOM();
    place.method = last;
    if (last == "NODES") {
        Nodes<corners> nodes;
        if (!nodes.ask()) return false;
        for (std::size_t i = 0; i < corners; ++i) {
            place.nodes.push_back(nodes.superelement[i]);
            place.nodes.push_back(nodes.internal[i]);
        }
        return true;
    }
    if (last == "ARBITRARY") return ask_corners(place.corners);
    // Both entries must exist before they are asked for, and 1 is the length offered for each.
    place.lengths = {1, 1};
    const auto is_length = [](float value) {
        return check_early([value] { return value > 0; }, "A length must be above 0.");
    };
    return ask_until(place.lengths[0], "Give <Lx>, length in x direction ", is_length) &&
           ask_until(place.lengths[1], "Give <Ly>, length in y direction ", is_length);
}

} // namespace quav
