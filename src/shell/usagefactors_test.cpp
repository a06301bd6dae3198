#include "shell/testing.h"

#include <gtest/gtest.h>
#include <map>
#include <sstream>

// The road from a typed value to a printed usage factor. No two neighbouring parts of this deck are alike, so that a
// value which takes a wrong turning changes a result. The expected values come from a second computation that shares
// nothing with this program.

using quav::testing::run_program;

namespace {

constexpr const char* deck = R"(
CREATE MATERIAL S235 LIMITED-ELASTIC 2.1E11 0.3 2.35E8 1.41E8
CREATE MATERIAL S355 LIMITED-ELASTIC 2.06E11 0.3 3.55E8 2.13E8
CREATE SECTION L200 L 0.2 0.01 0.09 0.014
CREATE SECTION L160 L 0.16 0.009 0.08 0.012
CREATE SECTION T500 I 0.5 0.016 0 0 0.2 0.02
CREATE RESULTCASE SAG 'Sagging' STATIC NONE BASIC
CREATE RESULTCASE HOG 'Hogging' STATIC NONE BASIC
CREATE ASSEMBLY-OF-CAPACITY-MODELS DECK UNLOCATED 6.0 2.1
  GIRDERS MANUAL 1 3.2 2.8 T500
  STIFFENERS MANUAL 2 0.8 0.7 0.6 1 1.1 1.0 L200 L160 L200
  PLATES MANUAL 0.012 0.014 0.012 0.016 0.018
  MATERIALS MANUAL S355 S355 S235 S355 S235 S355 S355 S355 S235
CREATE LOAD-ON-CAPACITY-MODEL MANUAL DECKG* SAG FX1 -6E5 FX2 -5E5 FY1 -1.2E6 FXY 3E5 PLAT 6E4 END
CREATE LOAD-ON-CAPACITY-MODEL MANUAL DECKS* SAG FX1 -1.1E6 FY1 -2E5 FY2 -2.5E5 FXY 3E5 PLAT 6E4 END
CREATE LOAD-ON-CAPACITY-MODEL MANUAL DECKP* SAG FX1 -7E5 FX2 -6E5 FY1 -2E5 FY2 -2.5E5 FXY 3E5 PLAT 6E4 END
CREATE LOAD-ON-CAPACITY-MODEL MANUAL DECKG* HOG FX1 -8E5 FX2 -6E5 FY1 -1.6E6 FXY 2E5 END
CREATE LOAD-ON-CAPACITY-MODEL MANUAL DECKS* HOG FX1 -1.8E6 FY1 -1E5 FY2 -1.5E5 FXY 2E5 END
)";

/// Every UCmax of the printed summary, by part and resultcase: "DECKG1 SAG".
std::map<std::string, std::string> printed_usage_factors(const std::string& screen) {
    std::map<std::string, std::string> factors;
    std::istringstream lines(screen);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::vector<std::string> row;
        for (std::string word; words >> word;) row.push_back(word);
        if (!line.starts_with("OK-") && !line.starts_with("**-")) continue;
        // status, UCmax, perhaps a local-buckling status, resultcase, limit state, capacity model, type
        factors[row[row.size() - 2] + " " + row[row.size() - 4]] = row[1];
    }
    return factors;
}

/// The usage factors under one option, which is typed before the deck.
struct Column {
    const char* option;
    std::vector<const char*> SAG; ///< in the order of `parts`
    std::vector<const char*> HOG; ///< the plates have no loads
};
const char* const parts[] = {"DECKG1",   "DECKS1.1", "DECKS1.2", "DECKS2.1", "DECKP1.1",
                             "DECKP1.2", "DECKP1.3", "DECKP2.1", "DECKP2.2"};

// clang-format off
const Column columns[] = {
    {"",
     {"0.81", "0.67", "0.86", "0.80", "0.40", "0.21", "0.25", "0.24", "0.23"}, {"1.39", "0.77", "0.82", "0.68"}},
    {"SELECT CODE HKV-WO-UCSHR05",
     {"0.81", "0.67", "0.86", "0.58", "0.40", "0.21", "0.25", "0.24", "0.23"}, {"1.39", "0.77", "0.82", "0.68"}},
    {"DEFINE CODE-CHECK-OPTION HKV-GIRDER-METHOD METHOD-2",
     {"0.88", "0.66", "0.79", "0.80", "0.40", "0.21", "0.25", "0.24", "0.23"}, {"1.08", "0.73", "0.77", "0.67"}},
    {"DEFINE CODE-CHECK-OPTION MATERIAL-COEFF 1.0",
     {"0.72", "0.58", "0.76", "0.70", "0.35", "0.19", "0.22", "0.21", "0.20"}, {"1.21", "0.67", "0.71", "0.59"}},
};
// clang-format on

} // namespace

TEST(UsageFactors, ArePrintedAsASecondComputationFindsThem) {
    const quav::testing::TemporaryFolder folder;
    for (const Column& column : columns) {
        const auto result = run_program({"-L", "/STATUS=NEW", "/NAME=DECK"},
                                        std::string(column.option) + deck +
                                            "RUN CODE-CHECK-ANALYSIS\nPRINT CODE-CHECK-RESULTS SUMMARY\nEXIT\n");
        EXPECT_EQ(result.status, 0);
        auto factors = printed_usage_factors(result.screen);
        EXPECT_EQ(factors.size(), column.SAG.size() + column.HOG.size()) << result.screen;
        for (std::size_t i = 0; i < column.SAG.size(); ++i)
            EXPECT_EQ(factors[std::string(parts[i]) + " SAG"], column.SAG[i]) << parts[i] << " " << column.option;
        for (std::size_t i = 0; i < column.HOG.size(); ++i)
            EXPECT_EQ(factors[std::string(parts[i]) + " HOG"], column.HOG[i]) << parts[i] << " " << column.option;
    }
}
