#pragma once

namespace quav {

/// The tolerances with which points, lines and angles of the model are compared. They last for the run.
struct ModelTolerances {
    /// Where the coordinate tolerance comes from.
    enum class Source { start, model, user };

    float coordinate = 0.001F; ///< a thousandth of the model's diagonal once a model was read
    float angle = 0.00392F;
    float parameter = 0.001F;
    Source source = Source::start;
};
ModelTolerances& model_tolerances();

/// Sets them for the model that the display window shows.
void MODTOL();
/// The three tolerances as they are now.
void GETTOL(float& coordinate, float& angle, float& parameter);

class Mesh;
/// Of a beam its length; sides of length 0 do not count.
float shortest_side(const Mesh& mesh, int element);
/// The coordinate tolerance for what is compared with one element: at most half its shortest side, unless the user
/// defined it. In a large model webs would else count as plating.
float coordinate_tolerance(const Mesh& mesh, int element);

} // namespace quav
