#pragma once
#include "femodel/mesh.h"
#include "services/text/text.h"

#include <vector>

namespace quav {

/// Where the picture shows the nodes of the mesh, in window coordinates, and which elements it shows. Holds for the
/// window and the view of its making.
class ShownMesh {
public:
    explicit ShownMesh(const Mesh& mesh);
    const MeshPoint& at(int node) const { return places_[static_cast<std::size_t>(node)]; }
    /// Whether an element does not lie wholly beyond one edge of the picture.
    bool in_picture(int element) const;
    /// The mean of an element's nodes.
    MeshPoint middle(int element) const;

private:
    const Mesh& mesh_;
    std::vector<MeshPoint> places_;
    std::vector<unsigned char> beyond_; ///< a bit for each edge that a node lies beyond
};

enum class MeshParts { all, labels };
/// Draws what the label settings ask for of the scope's elements into the current picture: outlines, unless it is asked
/// for the labels alone, element numbers and types, node numbers.
void PLOMSH(MeshParts parts = MeshParts::all);

/// Whether pictures of the mesh show a label, given by its word in LABEL.
bool label_is_on(TextIn type);
/// Action: LABEL, by "LBLTYP" and "LBLFLG" of the parameter store. New labels are added to the picture; without the
/// others the mesh is drawn again.
void LBLSET();

} // namespace quav
