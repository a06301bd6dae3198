#pragma once
#include "capacity/loads/loads.h"
#include "capacity/testing.h"
#include "femodel/testing.h"
#include "model/modelload.h"
#include "model/resultcases.h"
#include "model/settings/settings.h"
#include "model/tables/loadkey.h"

#include <gtest/gtest.h>

// What tests of loads begin with: a field whose loads are made from a sample results file, typed loads, combinations.

namespace quav::testing {

inline constexpr std::array<Vector, 4> panel_corners = {{{0, 0, 0}, {3.2, 0, 0}, {3.2, 2.8, 0}, {0, 2.8, 0}}};
inline constexpr std::array<Vector, 4> girder_corners = {{{0, 0, 0}, {4, 0, 0}, {4, 2.4, 0}, {0, 2.4, 0}}};

/// An engineer's way from a results file to the loads of a plate field.
class LoadedField {
public:
    /// @param code  API has whole panels, too
    explicit LoadedField(const SampleModel& model, const std::array<Vector, 4>& corners = panel_corners,
                         const char* code = "HKV")
        : database(model) {
        int status = 0;
        CURCOD(Access::store, code, status);
        Panel panel;
        for (const Vector& corner : corners) {
            const int node = SampleModel(model).node(corner) + 1;
            panel.nodes.push_back(1);
            panel.nodes.push_back(model.left_out > 0 && node >= model.left_out ? node + 1 : node);
        }
        EXPECT_TRUE(panel.create()) << database.messages();
        create_loads();
    }
    static void create_loads() {
        Arguments().text("METHOD", "ALL");
        CRECML("CREATE");
    }
    static int record(TextIn model, TextIn resultcase) {
        int found = -1;
        FNDPAR("CML", model, resultcase, found);
        return found;
    }
    /// The values of a load; all 0 when there is none.
    LoadValues load(TextIn model, TextIn resultcase) {
        const int found = record(model, resultcase);
        EXPECT_NE(found, -1) << model.str() << ' ' << resultcase.str() << '\n' << database.messages();
        return found == -1 ? LoadValues{} : ModelLoad::read(found).parts[0].values;
    }

    ReadModel database;
};

inline void expect_near(const LoadValues& found, const std::vector<float>& expected) {
    for (std::size_t i = 0; i < expected.size(); ++i)
        EXPECT_NEAR(found[i], expected[i], 2e-5F * std::abs(expected[i]) + 20) << "component " << i;
}

/// A resultcase of the user's own, with the parts of a combination.
inline void create_case(const char* name, const std::vector<Text<8>>& parts = {},
                        const std::vector<float>& factors = {}, const char* type = "STATIC",
                        const std::vector<float>& phases = {}) {
    int count = 0;
    int status = 0;
    Arguments()
        .text("NAMRES", name)
        .text("CPXRES", type)
        .integer("NBCRES", static_cast<int>(parts.size()))
        .reals("BRFACT", factors)
        .reals("BRPHAS", phases.empty() ? std::vector<float>(factors.size()) : phases);
    if (!parts.empty()) XSPTVC("BRNAMS", parts, static_cast<int>(parts.size()), count, status);
    CRERES("CREATE");
}

} // namespace quav::testing
