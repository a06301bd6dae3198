/*
 * Draws the finite element mesh as element outlines with numbers and types as labels. ShownMesh
 * takes every node through the current view once and notes which window edges it lies beyond, so
 * later steps work in window coordinates. MeshPicture reads the label settings when it is made,
 * then walks the elements, skips those outside the picture or the scope, and writes each label
 * where it fits. PLOMSH ties this to the graphics kernel. LBLSET changes a label setting, then
 * either draws labels over the present picture or has DSPMAI draw it anew.
 */
#include "display/meshpicture.h"

#include "display/hardcopy.h"
#include "display/outlines.h"
#include "display/pictures.h"
#include "display/texts.h"
#include "graphics/kernel/graphics.h"
#include "model/settings/settings.h"
#include "services/store/parameters.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace quav {

namespace {

// Each word that "LBLTYP" may hold, with the setting it switches. A word that is not here switches
// nothing and counts as off.
constexpr std::pair<const char*, const char*> labels[] = {
    {"ELEMENT-NUMBER", "LBL-ELE-NOS"}, {"ELEMENT-TYPE", "LBL-ELE-TYP"}, {"NODE-NUMBER", "LBL-NOD-NOS"}};

/// Draws elements, in window coordinates.
class MeshPicture {
public:
    // Must run while the model's view is still set, because shown_ reads the view and the window
    // here.
    MeshPicture(const Mesh& mesh, MeshParts parts) : mesh_(mesh), shown_(mesh), monochrome_(monochrome_picture()) {
        std::array<float, 6> window{};
        DATWIN(window);
        // Half the gap between the two lines of a beam: a window 200 wide gives 0.2 to each side.
        beam_width_ = 0.001F * (window[1] - window[0]);
        std::array<float, 2> letters{};
        DATCHR({}, 0, letters, 2);
        line_ = letters[1];
        outlines_ = parts == MeshParts::all && integer_setting("LBL-ELE-EDG") == 1;
        element_numbers_ = integer_setting("LBL-ELE-NOS");
        element_types_ = integer_setting("LBL-ELE-TYP");
        node_numbers_ = integer_setting("LBL-NOD-NOS");
    }

    void draw() {
        for (int e = 0; e < static_cast<int>(mesh_.elements().size()); ++e) {
            const Mesh::Element& element = mesh_.element(e);
            if (!shown_.in_picture(e) || !in_scope(element.record)) continue;
            if (outlines_) draw_outline(e, element.type);
            if (element_numbers_ == 1 || element_types_ == 1) write_element(shown_.middle(e), element);
            // Nodes with an external number of zero or less get no label.
            if (node_numbers_ == 1)
                for (const int n : mesh_.nodes_of(e))
                    if (mesh_.node(n).external > 0) write(5, shown_.at(n), mesh_.node(n).external);
        }
    }

private:
    void use_colour(int colour) {
        // Replaced before the comparison, so a monochrome picture sets its colour once.
        if (monochrome_) colour = 1;
        if (colour != colour_) COTIND(colour);
        colour_ = colour;
    }

    /// Writes a number at a place, or as near as the picture shows it whole: there. Nothing when it is left out.
    std::optional<MeshPoint> write(int colour, MeshPoint p, int number) {
        const std::string text = std::to_string(number);
        // Tested before the colour is set, so a number that is left out changes nothing in the
        // kernel. The call may shift p, and the caller gets the shifted place back.
        if (!move_into_picture(text, p)) return {};
        use_colour(colour);
        LINE3(p[0], p[1], p[2], 0);
        PLTTXT(text);
        return p;
    }

    /// The type stands below the number, or above it at the lower edge.
    void write_element(const MeshPoint& middle, const Mesh::Element& element) {
        // Follows the number to where it was really written. If the number was left out, the type
        // is left out too.
        std::optional<MeshPoint> place = middle;
        if (element_numbers_ == 1) place = write(7, middle, element.external);
        if (element_types_ != 1 || !place) return;
        if (element_numbers_ == 1) {
            const MeshPoint below = {(*place)[0], (*place)[1] - line_, (*place)[2]};
            MeshPoint shown = below;
            // A trial with a copy: if the text had to be shifted up or down, there is no room
            // below. With the number at y = 10 and a line of 2, the type goes to 8, or to 12 when
            // 8 does not fit.
            const bool fits = move_into_picture(std::to_string(element.type), shown) && shown[1] == below[1];
            (*place)[1] += fits ? -line_ : line_;
        }
        write(2, *place, element.type);
    }

    void draw_outline(int e, int type) {
        const Outline& outline = outline_of(type);
        const std::span<const int> nodes = mesh_.nodes_of(e);
        for (const std::vector<int>& path : outline.paths) {
            use_colour(3);
            // The first point of each path gets code 0 and the later ones 1, so that separate
            // paths are not joined.
            int code = 0;
            const MeshPoint* last = nullptr;
            for (const int i : path) {
                // An element may have fewer nodes than the path of its type names; the path then
                // ends early.
                if (static_cast<std::size_t>(i) >= nodes.size()) break;
                const MeshPoint& p = shown_.at(nodes[static_cast<std::size_t>(i)]);
                if (!outline.line)
                    LINE3(p[0], p[1], p[2], code);
                else if (last)
                    draw_beam(*last, p);
                code = 1;
                // Stays valid, since at() refers into a vector that does not change after
                // construction.
                last = &p;
            }
        }
    }

    /// Two lines side by side, as far from each other at every zoom.
    void draw_beam(const MeshPoint& p, const MeshPoint& q) const {
        const float dx = q[0] - p[0], dy = q[1] - p[1];
        const float length = std::hypot(dx, dy);
        // Points that coincide in the window plane give an offset of 0 instead of a division by
        // zero. From (0, 0) to (3, 4) with a beam_width_ of 0.5 the scale is 0.1, and the first
        // side is shifted by (-0.4, 0.3), at right angles to the line.
        const float scale = length > 0 ? beam_width_ / length : 0;
        for (const float side : {1.0F, -1.0F}) {
            const float ox = -side * scale * dy, oy = side * scale * dx;
            LINE3(p[0] + ox, p[1] + oy, p[2], 0);
            LINE3(q[0] + ox, q[1] + oy, q[2], 1);
        }
    }

    const Mesh& mesh_;
    ShownMesh shown_;
    bool monochrome_;
    float beam_width_ = 0;
    float line_ = 0; // from one line of text to the next
    bool outlines_ = true;
    int element_numbers_ = 0, element_types_ = 0, node_numbers_ = 0;
    // The colour last set; -1 matches no colour in use, so the first call sets one.
    int colour_ = -1;
};

} // namespace

// Keeps a reference to the mesh, which must outlive this object. Later changes of the view do not
// reach the stored places.
ShownMesh::ShownMesh(const Mesh& mesh) : mesh_(mesh), places_(mesh.nodes().size()), beyond_(mesh.nodes().size()) {
    std::array<float, 16> m{}; // the view, column by column
    std::array<float, 6> window{};
    SAVTRN(m);
    DATWIN(window);
    for (std::size_t n = 0; n < places_.size(); ++n) {
        const MeshPoint& p = mesh.nodes()[n].at;
        MeshPoint& w = places_[n];
        for (std::size_t i = 0; i < 3; ++i) w[i] = m[i] * p[0] + m[i + 4] * p[1] + m[i + 8] * p[2] + m[i + 12];
        // Bits 1, 2, 4 and 8 stand for left, right, below and above: a node to the left and above
        // gets 9. A node on an edge counts as inside.
        beyond_[n] = static_cast<unsigned char>((w[0] < window[0]) | (w[0] > window[1]) << 1 | (w[1] < window[2]) << 2 |
                                                (w[1] > window[3]) << 3);
    }
}

bool ShownMesh::in_picture(int element) const {
    // Keeps the bits that all nodes share. Nodes with 1 and 9 share the left edge, so the element
    // is out; 1 and 2 share none, so it may cross the picture and stays. An element without nodes
    // keeps 0xF and is not shown.
    unsigned beyond = 0xF;
    for (const int n : mesh_.nodes_of(element)) beyond &= beyond_[static_cast<std::size_t>(n)];
    return beyond == 0;
}

MeshPoint ShownMesh::middle(int element) const {
    MeshPoint sum{};
    const std::span<const int> nodes = mesh_.nodes_of(element);
    for (const int n : nodes)
        for (std::size_t i = 0; i < 3; ++i) sum[i] += at(n)[i];
    // Needs at least one node; draw() asks in_picture first, which turns away elements without
    // nodes.
    for (float& x : sum) x /= static_cast<float>(nodes.size());
    return sum;
}

void PLOMSH(MeshParts parts) {
    BGNPIC(1);
    // Made before IDEN, which replaces the view that the constructor has to read. The nodes are
    // transformed already and must not be transformed again.
    MeshPicture picture(current_mesh(), parts);
    BGNTRN();
    IDEN();
    picture.draw();
    ENDTRN();
    COTIND(1);
    ENDPIC();
}

bool label_is_on(TextIn type) {
    return std::any_of(std::begin(labels), std::end(labels),
                       [type](const auto& label) { return type == label.first && integer_setting(label.second) != 0; });
}

void LBLSET() {
    const auto type = stored_text<40>("LBLTYP");
    const bool on = stored_text<40>("LBLFLG") == "ON";
    // Stored even while pictures are off, so that the next picture follows it.
    for (const auto& [word, name] : labels)
        if (type == word) put_setting(name, on ? 1 : 0);
    if (!pictures_are_on()) return;
    // A number takes the place of the type, which the picture shows already.
    const bool type_moves = type == "ELEMENT-NUMBER" && integer_setting("LBL-ELE-TYP") == 1;
    // What is drawn cannot be taken out of a picture, so a label that goes or moves needs the
    // whole mesh again.
    if (!on || type_moves || !model_is_displayed()) return DSPMAI(Picture::mesh);
    PLOMSH(MeshParts::labels);
}

} // namespace quav
