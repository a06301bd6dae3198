#pragma once
#include "services/text/text.h"

#include <array>
#include <span>
#include <string>
#include <vector>

// One driver a design code and type of capacity model: it turns the loads of a model under a resultcase into
// stresses, checks them at every phase angle, and stores the results of the governing one.

namespace quav {

/// A selected resultcase.
struct CheckedResultcase {
    int record = 0;
    Text<8> name;
    Text<6> limit_state;
    bool complex = false; ///< its loads change with the phase angle
};

/// A capacity model under a resultcase.
struct CheckedPair {
    int model_record = 0;
    int load_record = 0;
    Text<16> model;
    const CheckedResultcase* resultcase = nullptr;
};

/// The settings that steer a run, read once.
struct CheckOptions {
    Text<24> moments;          ///< which of the given moments count
    std::vector<float> angles; ///< phase angles of complex resultcases, in degrees
    float material_factor = 1.15F;
    bool method2 = false; ///< leaves out the transverse stresses
    bool tension_field = false;
    bool half_shear_counts = true; ///< the usage of half the shear resistance enters the maximum

    /// Reads them from the database; `code` is the current design code.
    static CheckOptions current(TextIn code);
};

enum DriverStatus {
    check_done = 0,
    shear_reduced = 1, ///< the section was reduced because the web is busy with shear
    no_record = -1,
    member_refused = -2,
    plate_refused = -3
};

int HKVPLT(const CheckedPair& pair, const CheckOptions& options);
int HKVSTF(const CheckedPair& pair, const CheckOptions& options);
int HKVGIR(const CheckedPair& pair, const CheckOptions& options);

/// Factors that turn reduced loads, forces per unit width, into stresses: along the stiffeners, along the girders,
/// and in the plate alone. Stiffeners and girders count as spread out over the panel.
/// @param type     PLT, STF, GIR, USP or OSP
/// @param panel    the model's six panel values
/// @param status   -1 unknown type; -2, -3, -4 wrong number of panel, stiffener or girder values
void CCPREP(TextIn type, std::span<const float> panel, std::span<const float> stiffener, std::span<const float> girder,
            float& rx, float& ry, float& rt, int& status);

} // namespace quav
