#include "femodel/samples.h"
#include "shell/testing.h"

#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <string>

// An engineer runs the analysis again and goes on with the same database. Either the usage factors are those of a new
// database, or the program says which assembly is not of the results file, and what to do.

using quav::testing::printed_usage_factors;
using quav::testing::run_program;
using quav::testing::sample_panel;
using quav::testing::SampleModel;
using quav::testing::SamplePanel;

namespace {

const std::string create = R"(CREATE ASSEMBLY-OF-CAPACITY-MODELS DECK NODES 1 1 1 1 1 9 1 1 81 1 1 73
GIRDERS AUTOMATIC STIFFENERS AUTOMATIC PLATES AUTOMATIC MATERIALS AUTOMATIC
)";
const std::string make_loads = "CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC ALL\n";
const std::string check = "RUN CODE-CHECK-ANALYSIS\nPRINT CODE-CHECK-RESULTS SUMMARY\n";

const std::string other_assembly = "These assemblies are not those of the open results file:\n          DECK";
const std::string old_loads = "The loads of these assemblies are not those of the open results file:\n          DECK";

quav::testing::ProgramResult run(const std::string& commands, const std::string& status = "OLD",
                                 const std::string& name = "HULL") {
    return run_program({"-L", "/STATUS=" + status, "/NAME=" + name}, commands + "EXIT\n");
}
std::map<std::string, std::string> of_new_database() {
    const auto result = run("READ VQN-DIRECT-ACCESS '' PANEL\n" + create + make_loads + check, "NEW", "FRESH");
    return printed_usage_factors(result.screen);
}
bool has(const std::string& text, const std::string& part) {
    return text.find(part) != std::string::npos;
}

} // namespace

TEST(NewAnalysis, IsNeverCheckedWithWhatTheFormerOneHad) {
    struct Case {
        const char* name;
        std::function<void(SampleModel&)> change;
        const char* part;
        const char* factor; ///< of a new database
        bool only_loads = false;
    };
    const Case cases[] = {
        {"thinner plates", [](SampleModel& m) { m.thicknesses[0] = 0.010; }, "DECKP1.1 10", "1.44"},
        {"weaker steel",
         [](SampleModel& m) {
             for (auto& element : m.elements) element.mild = true;
         },
         "DECKP1.1 10", "1.23"},
        {"smaller stiffeners",
         [](SampleModel& m) {
             m.sections[0].dimensions[0] = 0.15;
             m.sections[0].dimensions[1] = 0.008;
         },
         "DECKS1.1 1", "1.11"},
        {"a longer field",
         [](SampleModel& m) {
             for (auto& node : m.nodes) node[0] *= 1.25;
         },
         "DECKS1.1 1", "0.85"},
        {"another combination",
         [](SampleModel& m) {
             m.loads[0].parts = {{1, 1.5}, {2, 1.0}};
         },
         "DECKP1.1 10", "1.92", true},
        {"higher stresses",
         [](SampleModel& m) {
             m.loads[1].stress = [](const auto&) { return std::array{-190e6, -20e6, 0.0, 30e6, 0.0, 0.0}; };
         },
         "DECKS1.1 1", "0.97", true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const quav::testing::TemporaryFolder folder;
        sample_panel().save("PANEL.VQN");
        EXPECT_EQ(run("READ VQN-DIRECT-ACCESS '' PANEL\n" + create + make_loads + check, "NEW").status, 0);
        SampleModel changed = sample_panel();
        c.change(changed);
        changed.save("PANEL.VQN");
        const auto fresh = of_new_database();
        EXPECT_EQ(fresh.at(c.part), c.factor);

        // Told at each start, to whoever checks, prints or displays.
        const std::string& warning = c.only_loads ? old_loads : other_assembly;
        for (const std::string& command :
             {std::string("RUN CODE-CHECK-ANALYSIS\n"), std::string("PRINT CODE-CHECK-RESULTS SUMMARY\n"),
              std::string("PRINT LOAD-ON-CAPACITY-MODEL ALL ALL\n")}) {
            const auto relied = run(command);
            EXPECT_TRUE(has(relied.screen, warning)) << command << relied.screen;
            EXPECT_EQ(relied.status, 0);
        }
        const auto loaded = run(make_loads + check);
        if (c.only_loads) {
            EXPECT_EQ(printed_usage_factors(loaded.screen), fresh);
        } else {
            EXPECT_TRUE(has(loaded.screen, other_assembly)) << loaded.screen;
            EXPECT_TRUE(has(loaded.screen, "Assembly DECK     is not that of the open results file. It gets no"));
            const auto mended = run("DELETE ASSEMBLY-OF-CAPACITY-MODELS DECK\n" + create + make_loads + check);
            EXPECT_EQ(printed_usage_factors(mended.screen), fresh) << mended.screen;
        }
        EXPECT_FALSE(has(run(check).screen, "not those of the open results file"));
    }
}
