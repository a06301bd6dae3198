#include "display/picking.h"

#include "display/meshpicture.h"
#include "display/pictures.h"
#include "display/window.h"
#include "femodel/mesh.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/picwin.h"
#include "platform/desktop.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <array>
#include <cmath>
#include <optional>

namespace quav {

namespace {

/// In normalised device coordinates.
struct Place {
    float x = 0;
    float y = 0;
};

/// The cursor is a large cross while the program waits for a place.
void show_cross(bool on) {
    constexpr int cursor = 901;
    const int windows = picture_window_on() ? 7 : 1; // its panels have windows of their own
    for (int window = 1; window <= windows; ++window) ECHTOL(cursor, std::array{window, on ? 1 : 5}, 2, {}, 0);
}

/// Whether the user can point at the model; if not, the user is told why.
bool can_point() {
    if (!model_is_displayed()) {
        tell_lines(1, {"The display does not show the model.", "Please use the DISPLAY command first."});
        return false;
    }
    if (has_locator()) return true;
    tell(1, "The display has no pointer.");
    return false;
}

/// Whether the wait ended because the picture window has another size, in which it now asks again.
bool resized() {
    bool open = false;
    PGSWAP("SWAP-TO-PICT", open);
    const bool asks_again = place_asked_in_new_size();
    PGSWAP("SWAP-TO-GRAPH", open);
    return asks_again;
}

/// Where the user points; none when the user breaks the wait off.
std::optional<Place> wait_for_place() {
    constexpr int locator = 201;
    Place place;
    desktop().drop_clicks();
    show_cross(true);
    bool pointed = false;
    while (!(pointed = REQLOC(locator, place.x, place.y)) && resized()) {
    }
    show_cross(false);
    if (pointed) return place;
    drop_button_lines(); // of the button that asked for the place
    return {};
}

struct PickedNode {
    int node = -1;         ///< position in the mesh
    int superelement = -1; ///< the same
};

/// The node of the scope that the picture shows nearest to a place; none when all are too far away. Of nodes that lie
/// behind each other it is the one met first, so that all corners of a field come from the same deck.
std::optional<PickedNode> NEANOD(const ShownMesh& shown, Place place) {
    const Mesh& mesh = current_mesh();
    constexpr float rounding = 0.0001F; // what lies behind each other is not shown at quite the same place
    float nearest = 0.01F;
    std::optional<PickedNode> picked;
    for (int e = 0; e < static_cast<int>(mesh.elements().size()); ++e) {
        const Mesh::Element& element = mesh.element(e);
        if (!shown.in_picture(e) || !in_scope(element.record)) continue;
        for (const int n : mesh.nodes_of(e)) {
            const MeshPoint& p = shown.at(n);
            float x = 0, y = 0, z = 0;
            WINNDC(p[0], p[1], p[2], x, y, z);
            const float distance = std::hypot(x - place.x, y - place.y);
            if (!(distance < (picked ? nearest - rounding : nearest))) continue;
            nearest = distance;
            picked = {n, element.superelement};
        }
    }
    return picked;
}

void mark(const MeshPoint& p) {
    BGNPIC(1);
    BGNTRN();
    IDEN();
    LINE3(p[0], p[1], p[2], 0);
    COTIND(7);
    MARKER(7);
    COTIND(1);
    ENDTRN();
    ENDPIC();
}

} // namespace

void PCKPNT() {
    const std::optional<Place> place = can_point() ? wait_for_place() : std::nullopt;
    TBRSET();
    if (!place) return;
    int status = 0;
    XSPREA("XNDC", place->x, status);
    XSPREA("YNDC", place->y, status);
}

void PCKNOD() {
    const Mesh& mesh = current_mesh();
    std::optional<PickedNode> picked;
    if (can_point()) {
        const ShownMesh shown(mesh);
        while (const std::optional<Place> place = wait_for_place()) {
            picked = NEANOD(shown, *place);
            if (picked) break;
            tell(1, "No node picked, please try again");
        }
        if (picked) mark(shown.at(picked->node));
    }
    std::array<int, 5> answer = {-1, -1, -1, -1, -1};
    if (picked) {
        const Mesh::Superelement& s = mesh.superelement(picked->superelement);
        const Mesh::Node& n = mesh.node(picked->node);
        answer = {s.reference, s.type, s.index, n.internal, n.external};
    }
    int status = 0;
    TBRSET();
    XSPINT("IHREF", answer[0], status);
    XSPINT("ITYPE", answer[1], status);
    XSPINT("INDEX", answer[2], status);
    XSPINT("IINOD", answer[3], status);
    XSPINT("IENOD", answer[4], status);
}

} // namespace quav
