/*
 * Each test types a whole session into the program, from materials to the printed summary, and
 * compares the usage factors found on the screen with expected texts. Factors are looked up by
 * part and result case, as in "DECKG1 SAG". Some tests share one deck, which run() surrounds with
 * an option, two result cases and the closing commands; the others type a model of their own. The
 * order of commands matters: models and result cases come before the loads that name them, and the
 * analysis comes before the printing. As the expected values have two decimals, a drift that
 * rounds away goes unnoticed.
 */
#include "shell/testing.h"

#include <gtest/gtest.h>
#include <utility>

// The road from a typed value to a printed usage factor. No two neighbouring parts of this deck are alike, so that a
// value which takes a wrong turning changes a result. The expected values come from a second computation that shares
// nothing with this program.

using quav::testing::printed_usage_factors;
using quav::testing::run_program;

namespace {

// The literal has to begin and end with a line break: the first ends the result case command that
// run() puts before it, and the last lets further commands start on a line of their own. The
// numbers have to agree with each other: 3.2 + 2.8 gives the 6.0 of the assembly, and both 0.8 +
// 0.7 + 0.6 and 1.1 + 1.0 give its 2.1. One girder, three stiffeners and five plates make nine
// parts, hence nine materials.
constexpr const char* deck = R"(
CREATE MATERIAL S235 LIMITED-ELASTIC 2.1E11 0.3 2.35E8 1.41E8
CREATE MATERIAL S355 LIMITED-ELASTIC 2.06E11 0.3 3.55E8 2.13E8
CREATE SECTION L200 L 0.2 0.01 0.09 0.014
CREATE SECTION L160 L 0.16 0.009 0.08 0.012
CREATE SECTION T500 I 0.5 0.016 0 0 0.2 0.02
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

/// The usage factors under one option, which is typed before the deck.
struct Column {
    // Has no line break at its end, as run() adds one; an empty option just leaves a blank first
    // line.
    const char* option;
    // Goes into both result cases and changes with the selected code: NORMAL with API, ULS with
    // NPD.
    const char* limit_state;
    std::vector<const char*> SAG; ///< in the order of `parts`
    std::vector<const char*> HOG; ///< the plates have no loads; empty where nothing is known
};
// The HOG lists use the same index as the SAG lists, so the girder and the stiffeners, the parts
// with HOG loads in the deck, must keep the first four places.
const char* const parts[] = {"DECKG1",   "DECKS1.1", "DECKS1.2", "DECKS2.1", "DECKP1.1",
                             "DECKP1.2", "DECKP1.3", "DECKP2.1", "DECKP2.2"};

// clang-format off
const Column columns[] = {
    {"", "NONE",
     {"0.81", "0.67", "0.86", "0.80", "0.40", "0.21", "0.25", "0.24", "0.23"}, {"1.39", "0.77", "0.82", "0.68"}},
    {"SELECT CODE HKV-WO-UCSHR05", "NONE",
     {"0.81", "0.67", "0.86", "0.58", "0.40", "0.21", "0.25", "0.24", "0.23"}, {"1.39", "0.77", "0.82", "0.68"}},
    {"DEFINE CODE-CHECK-OPTION HKV-GIRDER-METHOD METHOD-2", "NONE",
     {"0.88", "0.66", "0.79", "0.80", "0.40", "0.21", "0.25", "0.24", "0.23"}, {"1.08", "0.73", "0.77", "0.67"}},
    {"DEFINE CODE-CHECK-OPTION MATERIAL-COEFF 1.0", "NONE",
     {"0.72", "0.58", "0.76", "0.70", "0.35", "0.19", "0.22", "0.21", "0.20"}, {"1.20", "0.67", "0.71", "0.59"}},
    {"SELECT CODE API", "NORMAL",
     {"1.03", "0.90", "1.57", "0.88", "2.30", "0.93", "0.97", "1.78", "1.59"}, {}},
    {"SELECT CODE NPD", "ULS",
     {"0.58", "0.45", "0.60", "0.37", "0.71", "0.36", "0.43", "0.52", "0.36"}, {}},
};
// clang-format on

/// Runs the deck and what follows it, and prints the results.
auto run(const std::string& option, const std::string& limit_state, const std::string& more = "") {
    // Both result cases get the same type and limit state, so that SAG and HOG differ only in
    // their loads.
    const std::string kind = " STATIC " + limit_state + " BASIC";
    // The text in `more` lands after the deck, where it can refer to the deck's parts, and before
    // the analysis, so that it still affects the results. It must end with a line break, or RUN
    // would join its last command.
    return run_program({"-L", "/STATUS=NEW", "/NAME=DECK"},
                       option + "\nCREATE RESULTCASE SAG 'Sagging'" + kind + "\nCREATE RESULTCASE HOG 'Hogging'" +
                           kind + deck + more + "RUN CODE-CHECK-ANALYSIS\nPRINT CODE-CHECK-RESULTS SUMMARY\nEXIT\n");
}

} // namespace

TEST(UsageFactors, ArePrintedAsASecondComputationFindsThem) {
    const quav::testing::TemporaryFolder folder;
    for (const Column& column : columns) {
        const auto result = run(column.option, column.limit_state);
        EXPECT_EQ(result.status, 0);
        auto factors = printed_usage_factors(result.screen);
        // Nine parts have SAG loads and four have HOG loads, which makes 13 factors. This also
        // covers the columns with an empty HOG list, whose HOG values are not compared below.
        EXPECT_EQ(factors.size(), std::size(parts) + 4) << result.screen;
        for (std::size_t i = 0; i < column.SAG.size(); ++i)
            EXPECT_EQ(factors[std::string(parts[i]) + " SAG"], column.SAG[i]) << parts[i] << " " << column.option;
        // An empty HOG list makes no comparison at all.
        for (std::size_t i = 0; i < column.HOG.size(); ++i)
            EXPECT_EQ(factors[std::string(parts[i]) + " HOG"], column.HOG[i]) << parts[i] << " " << column.option;
    }
}

TEST(UsageFactors, FollowTheEndsAndSupportsOfStiffeners) {
    const quav::testing::TemporaryFolder folder;
    const std::string change = "CHANGE CAPACITY-MODEL DECKS1.2 STIFFENER-PARAMETERS ";
    // At least one entry has to be spelled std::pair, since a bare braced pair gives the compiler
    // no type to deduce.
    for (const auto& [parameter, expected] :
         {std::pair("SEND SNIPED", "1.89"), std::pair("LTX 1.0", "0.93"), {"KSP 0.9", "0.92"}}) {
        const auto result = run("", "NONE", change + parameter + "\n");
        EXPECT_EQ(printed_usage_factors(result.screen)["DECKS1.2 SAG"], expected) << parameter;
    }
}

TEST(UsageFactors, FollowBothLimitStateFactorsOfAPI) {
    const quav::testing::TemporaryFolder folder;
    // The deck gives the plates no HOG loads, so this line alone produces the factor that is read
    // below. The plate is 0.012 thick, and 1.2E6 / 0.012 = 100E6.
    const char* tension = "CREATE LOAD-ON-CAPACITY-MODEL MANUAL DECKP1.1 HOG FX1 1.2E6 FX2 1.2E6 END\n"; // 100E6
    // Each pair lets another limit govern, using the last two values of S235. With 1.5 and 1.0,
    // 1.5 * 100E6 / 1.41E8 = 1.06 exceeds 1.0 * 100E6 / 2.35E8 = 0.43. With 0.5 and 3.0, 3.0 *
    // 100E6 / 2.35E8 = 1.28 exceeds 0.5 * 100E6 / 1.41E8 = 0.35. Exchanging the two factors would
    // thus change both results.
    for (const auto& [factors, expected] : {std::pair("1.5 1.0", "1.06"), {"0.5 3.0", "1.28"}}) {        // by fp, by fy
        const auto result =
            run(std::string("SELECT CODE API\nDEFINE LIMIT-STATE-FACTOR API NORMAL ") + factors, "NORMAL", tension);
        EXPECT_EQ(printed_usage_factors(result.screen)["DECKP1.1 HOG"], expected) << factors;
    }
}

// One stiffener carries all the cases. The basic cases put moments in different fields, and the
// combinations bring them together so that they add up, cancel or stand side by side.
TEST(UsageFactors, OfSumsCountEveryMomentWhereverItActs) {
    const quav::testing::TemporaryFolder folder;
    const struct {
        const char* code;
        const char* limit_state;
        std::vector<const char*> factors; ///< in the order of `sums`
    } columns[] = {
        {"HKV",
         "NONE",
         {"1.05", "1.11", "0.94", "0.88", "1.26", "1.26", "0.84", "1.16", "0.84", "1.24", "0.84", "0.88", "0.84"}},
        {"NPD",
         "ULS",
         {"1.41", "1.36", "1.27", "1.25", "1.05", "1.05", "0.33", "0.94", "0.29", "1.05", "0.55", "1.25", "0.61"}},
        {"API",
         "NORMAL",
         {"1.98", "1.98", "1.75", "1.66", "2.37", "2.37", "0.48", "1.55", "0.48", "1.55", "0.90", "1.66", "1.03"}},
    };
    // The position here selects the expected factor, so each list above needs exactly one entry
    // per name, in this order.
    const char* const sums[] = {"A+E", "2B", "A+O", "V+W", "QS+R",    "Q+S+R", "R+X",
                                "M",   "P",  "Y+T", "K+L", "CHANGED", "Q+U"};
    for (const auto& [code, limit_state, factors] : columns) {
        // The lambda below uses this copy because a structured binding such as limit_state cannot
        // be captured before C++20.
        const std::string state = limit_state;
        std::string commands = "SELECT CODE " + std::string(code) + R"(
CREATE MATERIAL S355 LIMITED-ELASTIC 2.1E11 0.3 3.55E8 2.13E8
CREATE SECTION T300 I 0.3 0.01 0 0 0.12 0.014
CREATE ASSEMBLY D ARBITRARY 0 0 0 3 0 0 3 1.4 0 0 1.4 0 GIRDERS NONE
 STIFFENERS MANUAL 1 EVEN T300 PLATES MANUAL 0.012 0.012 MATERIALS MANUAL S355 S355 S355
)";
        // Appends one command, so the order of the calls is the order of typing: a combination has
        // to come after the cases it names.
        const auto create = [&](const char* name, const char* type, const char* parts) {
            commands += "CREATE RESULTCASE " + std::string(name) + " '-' " + type + " " + state + " " + parts + "\n";
        };
        for (const char* name : {"A", "E", "B", "O", "M", "P", "Q", "S", "R", "X", "Y", "T", "K", "L", "U"})
            create(name, "STATIC", "BASIC");
        for (const char* name : {"V", "W"}) create(name, "COMPLEX", "BASIC");
        // The moments of A and E are typed in different fields and do not cancel: 1.2E5 stands in
        // MBEND, -1.8E5 in MBEND1 and MBEND2. In A+O they share a field, and 1.2E5 - 1.5E5 leaves
        // -3E4.
        create("A+E", "STATIC", "COMBINATION A 1 0 E 1 0 END");
        create("2B", "STATIC", "COMBINATION B 2 0 END");
        create("A+O", "STATIC", "COMBINATION A 1 0 O 1 0 END");
        // The moments 1.3E5 and -1.3E5 cancel, while FX1 adds up to -1.8E6.
        create("V+W", "SCAN", "COMBINATION V 1 0 W 1 0 END");
        create("Q+S", "STATIC", "COMBINATION Q 1 0 S 1 0 END");
        // A combination of a combination. It has to give the same factor as Q+S+R, which adds the
        // three cases directly, and both are expected to be equal under every code.
        create("QS+R", "STATIC", "COMBINATION Q+S 1 0 R 1 0 END");
        create("Q+S+R", "STATIC", "COMBINATION Q 1 0 S 1 0 R 1 0 END");
        // Large moments leave a small rest: 2.1E5 - 2E5 = 1E4 at MBEND1 and MBEND2, and -2E4 + 1E4
        // = -1E4 at MBMID.
        create("R+X", "STATIC", "COMBINATION R 1 0 X 1 0 END");
        create("Y+T", "STATIC", "COMBINATION Y 1 0 T 1 0 END");
        create("K+L", "STATIC", "COMBINATION K 1 0 L 1 0 END");
        // The PLAT values 6E4 and -6E4 cancel, which leaves the FX1 of Q, -1.7E6.
        create("Q+U", "STATIC", "COMBINATION Q 1 0 U 1 0 END");
        // Made of the same cases as V+W and expected to give the same factors, although its load
        // is changed by hand afterwards.
        create("CHANGED", "SCAN", "COMBINATION V 1 0 W 1 0 END");
        // The manual loads go to the basic cases only. CREATE LOAD AUTOMATIC ALL has to follow
        // them, as the combinations get their loads from it, and the two CHANGE commands have to
        // follow that, as they alter loads of combinations.
        commands += R"(CREATE LOAD MANUAL DS* A FX1 -8E5 MBEND 1.2E5 END
CREATE LOAD MANUAL DS* E FX1 -8E5 MBEND1 -1.8E5 MBEND2 -1.8E5 END
CREATE LOAD MANUAL DS* B FX1 -8E5 MBEND 9E4 MBEND1 -8.5E4 MBEND2 -8.5E4 END
CREATE LOAD MANUAL DS* O FX1 -8E5 MBEND -1.5E5 END
CREATE LOAD MANUAL DS* M MBEND 2E5 MBEND1 -2.01E5 END
CREATE LOAD MANUAL DS* P FX1 -8E5 PLAT 2E5 MBEND 1 END
CREATE LOAD MANUAL DS* V FX1 -1.6E6 0 MBEND 1.3E5 0 END
CREATE LOAD MANUAL DS* W FX1 -2E5 0 MBEND -1.3E5 0 END
CREATE LOAD MANUAL DS* Q FX1 -1.7E6 PLAT 6E4 END
CREATE LOAD MANUAL DS* S FX1 -3E5 MBEND1 -100 MBMID 100 MBEND2 -100 END
CREATE LOAD MANUAL DS* R FX1 -1E5 MBEND1 2.1E5 MBMID -2E4 MBEND2 2.1E5 END
CREATE LOAD MANUAL DS* X FX1 -7E5 PLAT 1 MBEND1 -2E5 MBMID 1E4 MBEND2 -2E5 END
CREATE LOAD MANUAL DS* Y FX1 -8E5 PLAT 3E5 END
CREATE LOAD MANUAL DS* T FX1 -1E5 MBEND 1E5 MBEND1 1E5 MBMID -8E4 MBEND2 1E5 END
CREATE LOAD MANUAL DS* K FX1 -1E5 MBEND2 -1E5 END
CREATE LOAD MANUAL DS* L FX1 -1E5 PLAT 1E5 MBEND2 1E5 END
CREATE LOAD MANUAL DS* U PLAT -6E4 END
CREATE LOAD AUTOMATIC ALL
CHANGE LOAD MANUAL DS* K+L FX1 ADD 1 END
CHANGE LOAD MANUAL DS* CHANGED MBEND 1 ADD 0 ADD 0 END
RUN CODE-CHECK-ANALYSIS
PRINT CODE-CHECK-RESULTS SUMMARY
EXIT
)";
        const auto result = run_program({"-L", "/STATUS=NEW", "/NAME=SUMS"}, commands);
        auto found = printed_usage_factors(result.screen);
        for (std::size_t i = 0; i < std::size(sums); ++i)
            EXPECT_EQ(found[std::string("DS1.1 ") + sums[i]], factors[i]) << sums[i] << " by " << code;
    }
}

// The panel is typed after the shared deck, in the same session. Its stiffeners have 1.2E5 at
// midspan and -8.0E4 at the ends, and ONLY-MIDSPAN selects which of these moments are checked.
TEST(UsageFactors, OfWholePanelsAndOfMidspanMomentsAlone) {
    const quav::testing::TemporaryFolder folder;
    const std::string panel = R"(
CREATE MATERIAL STEEL LIMITED-ELASTIC 2.1E11 0.3 3.55E8 2.13E8
CREATE SECTION L250 L 0.25 0.012 0.09 0.015
CREATE ASSEMBLY-OF-CAPACITY-MODELS PANEL UNLOCATED 3.2 2.8
  GIRDERS NONE
  STIFFENERS MANUAL 3 EVEN L250 L250 L250
  PLATES MANUAL 0.015 0.015 0.015 0.015
  MATERIALS MANUAL STEEL STEEL STEEL STEEL STEEL STEEL STEEL
CREATE LOAD-ON-CAPACITY-MODEL MANUAL PANELS* SAG FX1 -1.0E6 PLAT 2.0E4
  MBEND 1.2E5 MBMID 1.2E5 MBEND1 -8.0E4 MBEND2 -8.0E4 END
DEFINE MOMENT-CHECK-OPTION ONLY-MIDSPAN
)";
    // Loads for each assembly as a whole, typed under API only. They must follow the panel's
    // commands, since PANELU belongs to the PANEL created there.
    const std::string whole = "CREATE LOAD-ON-CAPACITY-MODEL MANUAL DECKO SAG FX1 -7E5 FY1 -3E5 FXY 3E5 PLAT 3E4 END\n"
                              "CREATE LOAD-ON-CAPACITY-MODEL MANUAL PANELU SAG FX1 -3.0E6 END\n";
    const struct {
        const char* code;
        const char* limit_state;
        const char* stiffener;
    } cases[] = {{"HKV", "NONE", "0.86"}, {"API", "NORMAL", "1.56"}, {"NPD", "ULS", "0.58"}};
    for (const auto& [code, limit_state, stiffener] : cases) {
        const bool API = std::string(code) == "API";
        const auto result = run(std::string("SELECT CODE ") + code, limit_state, panel + (API ? whole : ""));
        auto factors = printed_usage_factors(result.screen);
        EXPECT_EQ(factors["PANELS1.1 SAG"], stiffener) << code;
        if (!API) continue;
        EXPECT_EQ(factors["DECKO SAG"], "0.37");
        EXPECT_EQ(factors["PANELU SAG"], "1.75");
        // The name and the number are searched for as one text, so the four spaces between them
        // count: a changed column width in the summary fails here even if the factor is right.
        EXPECT_NE(result.screen.find("**-OPBU    1.75"), std::string::npos);
    }
}

TEST(UsageFactors, TakeTypedMomentsForTheBendingOfAPressure) {
    const quav::testing::TemporaryFolder folder;
    // SUM contains A once with factor 1, so the typed moments have to pass through a combination
    // unchanged to reach the factor read below.
    const auto typed = run_program({"-L", "/STATUS=NEW", "/NAME=TYPED"},
                                   R"(SELECT CODE NPD
CREATE MATERIAL S355 LIMITED-ELASTIC 2.1E11 0.3 3.55E8 2.13E8
CREATE SECTION T150 I 0.15 0.01 0 0 0.08 0.012
CREATE ASSEMBLY D ARBITRARY 0 0 0 3 0 0 3 1.4 0 0 1.4 0 GIRDERS NONE
 STIFFENERS MANUAL 1 EVEN T150 PLATES MANUAL 0.016 0.016 MATERIALS MANUAL S355 S355 S355
CREATE RESULTCASE A '-' STATIC ULS BASIC
CREATE RESULTCASE SUM '-' STATIC ULS COMBINATION A 1 0 END
CREATE LOAD MANUAL DP* A FX1 -4E5 FX2 -4E5 PLAT 2E5 END
CREATE LOAD MANUAL DS* A FX1 -5.5E5 PLAT 2E5 MBEND 1E4 MBEND1 -1E4 MBMID 1E4 MBEND2 -1E4 END
CREATE LOAD AUTOMATIC ALL
)"
                                   "RUN CODE-CHECK-ANALYSIS\nPRINT CODE-CHECK-RESULTS SUMMARY\nEXIT\n");
    EXPECT_EQ(printed_usage_factors(typed.screen)["DS1.1 SUM"], "0.35");
    // The whole screen is searched, so a warning about a plate fails the test as well as one about
    // the stiffener.
    EXPECT_EQ(typed.screen.find("WARNING"), std::string::npos) << typed.screen;
}
