#pragma once
#include "codecheck/results.h"
#include "services/text/text.h"

#include <algorithm>
#include <array>
#include <bit>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

// What all checks share: the data of a capacity model, its loads at a phase angle, and the search for the angle that
// governs. Each design code has a driver for each type of capacity model. It prepares the check of one model: a
// function that answers for the loads of one phase angle.

namespace quav {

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

/// A capacity model with the data that its checks read, as the nomenclature of its parameters orders them.
struct CheckedModel {
    int record = 0;
    Text<16> name;
    std::array<float, 6> PAN{}; ///< panel
    std::array<float, 8> STF{}; ///< stiffener section
    std::array<float, 8> GIR{}; ///< girder section
    std::array<float, 9> SDA{}; ///< stiffener data
    std::array<float, 7> GDA{}; ///< girder data
    std::array<float, 4> MAT{}; ///< fy, fp, E, ny

    static CheckedModel read(int record);
};

struct CheckedResultcase {
    int record = 0;
    Text<8> name;
    bool complex = false; ///< its loads change with the phase angle
};

/// Loads at one phase angle. RED: forces per unit width; AUX: pressure and moments, with flags for those present.
struct Loads {
    std::array<float, 5> RED{};
    std::array<int, 10> flags{};
    std::array<float, 10> AUX{};

    static Loads at(int record, float angle);
};
enum Auxiliary : std::size_t {
    pressure = 0,
    dimensioning_moment = 1,
    end1_moment = 4,
    mid_moment = 5,
    end2_moment = 6
};

/// Clears the flags of the moments that do not count by the option.
void filter_moments(Loads& loads, TextIn option);

/// What a check finds at one phase angle: the values and texts of its result record.
struct Finding {
    std::array<float, 63> values{};
    std::size_t count = 0;
    std::string CCstat;
    std::string LBstat;
    bool reduced = false; ///< the web is busy with shear, the section is reduced

    /// @param results  a struct of doubles, in the order of the record
    template <typename Results>
    Finding(const Results& results, std::string CCstat_, std::string LBstat_, bool reduced_)
        : count(sizeof(Results) / sizeof(double)), CCstat(std::move(CCstat_)), LBstat(std::move(LBstat_)),
          reduced(reduced_) {
        const auto all = std::bit_cast<std::array<double, sizeof(Results) / sizeof(double)>>(results);
        std::transform(all.begin(), all.end(), values.begin(), [](double x) { return static_cast<float>(x); });
    }
    float UCmax() const { return values[0]; }
    bool is_finite() const;
};

/// The check of one capacity model. No value: refused.
using Check = std::function<std::optional<Finding>(const Loads& loads)>;

/// Prepares the check of a model; empty when its data allow none. The options must outlive it.
using Driver = Check(const CheckedModel& model, const CheckOptions& options);
Driver HKVPLT, HKVSTF, HKVGIR;

/// Factors that turn reduced loads, forces per unit width, into stresses: along the stiffeners, along the girders,
/// and in the plate alone. Stiffeners and girders count as spread out over the panel.
/// @param type     PLT, STF, GIR, USP or OSP
/// @param panel    the model's six panel values
/// @param status   -1 unknown type; -2, -3, -4 wrong number of panel, stiffener or girder values
void CCPREP(TextIn type, std::span<const float> panel, std::span<const float> stiffener, std::span<const float> girder,
            float& rx, float& ry, float& rt, int& status);

enum class Outcome { stored, stored_with_reduced_section, refused, not_stored };

/// Checks a model under a resultcase at every phase angle and stores the results of the governing one.
/// @param loads  the pair's load record
/// @param table  where the result record goes; the pair has none in it yet
/// @param name   the check's name in the parameter dictionary
Outcome check_pair(const CheckedModel& model, const CheckedResultcase& resultcase, int loads, const Check& check,
                   const CheckOptions& options, const ResultTable& table, TextIn name);

} // namespace quav
