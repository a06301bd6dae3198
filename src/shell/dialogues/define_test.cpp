/*
 * Runs the define command against handlers that play the stored values, and checks what is offered
 * and what is sent. One handler answers both GET and DEFINE, and the last action is the one
 * compared. The dialogues remember choices from one run to the next, so several expectations
 * depend on the runs before them.
 */
#include "model/settings/settings.h"
#include "model/testing.h"
#include "shell/dialogues/testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;
using quav::testing::shows;

namespace {

/// Puts what an action answers into the store, in place of its arguments.
template <typename... Values>
void answer(const char* key, Values... values) {
    // Needs at least one value, as an array cannot be empty, and the values must be floats, since
    // braces do not allow a double variable to be narrowed.
    const float reals[] = {values...};
    int stored = 0;
    int status = 0;
    TBRSET();
    XSPRVC(key, reals, sizeof...(values), stored, status);
}

} // namespace

TEST(DefineDialogue, ReplacesPresentValues) {
    Dialogue define({"DEFOPT", "DEFGET", "CODE", "LSNAM", "NFACT", "LSFACT", "FACTOR", "TOLTYP", "TOLVAL"});
    define.answer("QUAV+GET+CODE", [] {
        int status = 0;
        TBRSET();
        XSPTXT("CODE", "HKV-wo-UCS", status);
    });
    // Clears the arguments of DEFINE too, yet the expected text still has them: the dialogue notes
    // an action before its handler answers.
    define.answer("MIRT+DEF", [] { answer("LSFACT", 1.67F, 1.25F); });
    // The semicolon on the second line accepts both factors, 1.67 and 1.25, as they were answered.
    EXPECT_EQ(define.run(MCDEFI, "limit api storm\n;\n").back(),
              "MIRT+DEF DEFOPT=LIMIT-STATE-FACTOR DEFGET=DEFINE CODE=API LSNAM=STORM NFACT=2 LSFACT=1.67 1.25");
    EXPECT_TRUE(shows(define.screen(), "API Factor of Safety, STORM  condition (SLS)? /1.67/"));
    define.answer("MIRT+DEF", [] { answer("LSFACT", 0.6F); });
    // The empty line accepts the code offered for the current HKV-wo-UCS, which is sent as HKV.
    // The notice about limit-state factors does not stop the dialogue, and 0.8 replaces the
    // offered 0.6.
    EXPECT_EQ(define.run(MCDEFI, "limit\n\npls\n0.8\n").back(),
              "MIRT+DEF DEFOPT=LIMIT-STATE-FACTOR DEFGET=DEFINE CODE=HKV LSNAM=PLS NFACT=1 LSFACT=0.8");
    EXPECT_TRUE(shows(define.screen(), "HKV code (RP-K407)."));
    EXPECT_TRUE(shows(define.screen(), " HKV Usage Factor, (PLS)? /0.6/ "));

    // A value that nobody knows is not offered as 0.
    define.answer("MIRT+DEF", [] { TBRSET(); });
    // With nothing to offer, the empty line does not answer the question and 2 is taken from the
    // line after it.
    EXPECT_EQ(define.run(MCDEFI, "load-d\n\n2\n").back(),
              "MIRT+DEF DEFOPT=LOAD-DISPLAY-FACTOR DEFGET=DEFINE FACTOR=2.0");
    EXPECT_TRUE(shows(define.screen(), " Specify value of load display factor? "));
    define.answer("MIRT+DEF", [] {
        int status = 0;
        TBRSET();
        XSPREA("TOLVAL", 0.001F, status);
    });
    // Accepting the present 0.001 still runs DEFINE; this dialogue does not look for a change.
    EXPECT_EQ(define.run(MCDEFI, "tol ang;\n").back(),
              "MIRT+DEF DEFOPT=TOLERANCE DEFGET=DEFINE TOLTYP=ANGLE TOLVAL=0.1E-02");
}

TEST(DefineDialogue, TakesPhaseAngles) {
    Dialogue define({"STPMOD", "STPDEF"});
    // Accepts the first range of the program. It has to come before the next run, which replaces
    // the remembered angles.
    EXPECT_EQ(define.run(MCDEFI, "phase;\n"), Answers{"MIRT+DEF STPMOD=CONSTANT STPDEF=0.0 345.0 45.0"});
    EXPECT_EQ(define.run(MCDEFI, "phase const 0 1999 1\n"), Answers{"MIRT+DEF STPMOD=CONSTANT STPDEF=0.0 1999.0 1.0"});
    // The journal has the full words although "phase const" was typed.
    EXPECT_EQ(define.journal(), " PHASE-ANGLE-STEPPING CONSTANT 0.0 1999.0 1.0\n");
    // END closes the list and is not sent with the angles.
    EXPECT_EQ(define.run(MCDEFI, "phase arb 10 20 end\n"), Answers{"MIRT+DEF STPMOD=ARBITRARY STPDEF=10.0 20.0"});
    // The semicolon accepts END at the first question, so there is no angle and no action.
    EXPECT_EQ(define.run(MCDEFI, "phase arb;\n"), Answers{});
}

TEST(DefineDialogue, SortsByAParameterOfTheCode) {
    Dialogue define({"DEFOPT", "DEFGET", "SRTOP", "CVASRT", "IVASRT", "RVASRT"});
    // Looks at the last action alone, since a reading one can come before it.
    const auto sorts = [&define](const std::string& typed, const std::string& expected) {
        EXPECT_EQ(define.run(MCDEFI, "sort " + typed).back(),
                  "MIRT+DEF DEFOPT=SORTING DEFGET=DEFINE SRTOP=" + expected);
    };
    define.answer("MIRT+DEF", [] {
        // Names of mixed case, to show that "ucl" finds UClat and that it is sent in the spelling
        // of the list.
        static const Text<8> names[] = {"UCint", "UCMAX", "UClat"};
        int stored = 0;
        int status = 0;
        TBRSET();
        XSPTVC("PARNAM", names, 3, stored, status);
    });
    // The number goes to the integer here and to the real for MIN-VALUE below; the field that is
    // not used is sent as 0.
    sorts("max-e 25\n", "MAX-ENTRIES CVASRT=VALUE IVASRT=25 RVASRT=0.0");
    sorts("max-v;\n", "MAX-VALUE CVASRT=UNLIMITED IVASRT=0 RVASRT=0.0");
    sorts("min-v .5\n", "MIN-VALUE CVASRT=VALUE IVASRT=0 RVASRT=0.5");
    // UCMAX is offered first although it is second in the list.
    sorts("par;\n", "PARAMETER CVASRT=UCMAX IVASRT=0 RVASRT=0.0");
    sorts("par ucl\n", "PARAMETER CVASRT=UClat IVASRT=0 RVASRT=0.0");
    // The same line as before now gives UClat, because the run in between chose it.
    sorts("par;\n", "PARAMETER CVASRT=UClat IVASRT=0 RVASRT=0.0");
    sorts("order dec\n", "ORDER CVASRT=DECREASING IVASRT=0 RVASRT=0.0");
    sorts("worst;\n", "WORST-RES CVASRT=ALL-RESULTS IVASRT=0 RVASRT=0.0");
    sorts("worst worst\n", "WORST-RES CVASRT=WORST-RES IVASRT=0 RVASRT=0.0");
}

TEST(DefineDialogue, OffersTheCheckOptionsThatHold) {
    // The settings that change_word looks up come from here; at the start none of those tested is
    // set.
    quav::testing::ModelDatabase database;
    Dialogue define({"DEFOPT", "CVAOPT", "CVAMOM"});
    const auto offers = [&define](const std::string& type, const std::string& expected) {
        // Compares the whole list, so each run must ask for exactly one action: present options
        // are read from the settings and not with GET. The type is printed to tell which call
        // failed.
        EXPECT_EQ(define.run(MCDEFI, type + ";\n"), Answers{"MIRT+DEF DEFOPT=" + expected}) << type;
    };
    offers("code plt", "CODE-CHECK-OPT-PLT CVAOPT=SLS-AND-ULS-CHECK");
    offers("code usp", "CODE-CHECK-OPT-USP CVAOPT=SLS-AND-ULS-CHECK");
    offers("code osp", "CODE-CHECK-OPT-OSP CVAOPT=SLS-AND-ULS-CHECK");
    offers("code hkv-alpha", "CODE-CHECK-OPT-ALPHA CVAOPT=STRESS-REDISTRIBUTION");
    // Without a type the semicolon also accepts the girder method, which is the type offered
    // first.
    offers("code", "CODE-CHECK-OPT-METHOD CVAOPT=METHOD-1");
    offers("code tension", "CODE-CHECK-OPT-TENSION CVAOPT=OFF");
    offers("moment", "MOMENT-CHECK-OPTION CVAMOM=ALL-MOMENTS");
    // Once the setting holds a word of the list, that word takes the place of the fallback OFF.
    put_setting("CODE-CHECK-OPT-TENSION", TextIn("ON"));
    offers("code tension", "CODE-CHECK-OPT-TENSION CVAOPT=ON");
}
