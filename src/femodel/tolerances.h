#pragma once

namespace quav {

/// The tolerances with which points, lines and angles of the model are compared. They last for the run.
struct ModelTolerances {
    float coordinate = 0.001F; ///< a thousandth of the model's diagonal once a model was read
    float angle = 0.00392F;
    float parameter = 0.001F;
};
ModelTolerances& model_tolerances();

/// Sets them for the model that the display window shows.
void MODTOL();
/// The three tolerances as they are now.
void GETTOL(float& coordinate, float& angle, float& parameter);

} // namespace quav
