/*
 * Types whole create dialogues and compares the resulting actions, screens and offers. A semicolon
 * accepts what is offered from there on and ".." leaves the dialogue, which must then give an
 * empty list of actions. The resultcase test adds handlers that say which cases exist and which
 * design code is current.
 */
#include "shell/dialogues/testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;
using quav::testing::shows;

TEST(CreateDialogue, DescribesMaterialsAndSections) {
    Dialogue create({"NAMMAT", "TYPMAT", "NMPAR", "PARMAT", "NAMSEC", "TYPSEC", "NSPAR", "PARSEC"});
    // Two names are refused before S355. The semicolon then accepts 2.1E11 and 0.3, and with them
    // the derived 3.4E8 and 2.04E8.
    EXPECT_EQ(create.run(MCCREA, "mat all\nalloy\ns355;\n"),
              Answers{"MIRT+CREA+MAT NAMMAT=S355 TYPMAT=PPLIMEL NMPAR=4 PARMAT=0.21E+12 0.3 0.34E+09 0.204E+09"});
    EXPECT_TRUE(shows(create.screen(), "Illegal or ambiguous <NAME> specification."));
    EXPECT_TRUE(shows(create.screen(), "Please re-specify <NAME>."));
    // A decimal comma ends a value; it must not make a material with E = 2.
    EXPECT_EQ(create.run(MCCREA, "mat s355 lim 2,1e11\n2.1e11 .3 -1\n3.55e8;\n"),
              Answers{"MIRT+CREA+MAT NAMMAT=S355 TYPMAT=PPLIMEL NMPAR=4 PARMAT=0.21E+12 0.3 0.355E+09 0.213E+09"});
    // A negative ratio sends the user back to Young's modulus as well, so both numbers are typed
    // twice. The limit is 0.6 of 235, which is 141.
    EXPECT_EQ(create.run(MCCREA, "mat s235 lim 2.1e5 -.1\n2.1e5 .3 235;\n"),
              Answers{"MIRT+CREA+MAT NAMMAT=S235 TYPMAT=PPLIMEL NMPAR=4 PARMAT=210000.0 0.3 235.0 141.0"});
    // E = 2 with a ratio of 0.3 passes the check, so the dialogue reaches the proportionality
    // limit, where ".." leaves it and nothing is created.
    EXPECT_EQ(create.run(MCCREA, "mat s355 lim 2 .3 3.55e8\n..\n"), Answers{});
    // Four dimensions are typed; the two shear factors of 1 and the three zeros are filled in
    // without a question.
    EXPECT_EQ(create.run(MCCREA, "sec l250 l .25 .012 .09 .015\n"),
              Answers{"MIRT+CREA+SECT NAMSEC=L250 TYPSEC=GLSEC NSPAR=9 PARSEC=0.25 0.12E-01 0.9E-01 0.15E-01 1.0 1.0 "
                      "0.0 0.0 0.0"});
    // The third dimension is accepted from the second, hence 0.01 twice.
    EXPECT_EQ(create.run(MCCREA, "sec flat bar .2 .01;\n"),
              Answers{"MIRT+CREA+SECT NAMSEC=FLAT TYPSEC=GBARM NSPAR=7 PARSEC=0.2 0.1E-01 0.1E-01 1.0 1.0 0.0 0.0"});
    EXPECT_EQ(create.run(MCCREA, "sec flat bar .2 ..\n"), Answers{});
}

TEST(CreateDialogue, AsksForDimensionsInTheOrderOfTheFormulas) {
    // No keys are listed because this test looks at the screen alone.
    Dialogue create({});
    create.run(MCCREA, "sec b400 box\n.4\n.012\n.02\n\n\n");
    // Several questions are matched as one string, so a change in their order fails the test. The
    // values between slashes are offers: the top flange repeats the bottom one and the width
    // repeats the height.
    EXPECT_TRUE(shows(create.screen(), " Height of beam? .4\n Thickness of each web? .012\n"
                                       " Thickness of bottom flange? .02\n Thickness of top flange? /0.2E-01/ \n"
                                       " Width of beam? /0.4/ \n"));
    create.run(MCCREA, "sec t400 i\n.4\n.012\n.2\n.02\n\n\n");
    // Here the bottom flange comes last and offers the width and thickness of the top flange.
    EXPECT_TRUE(shows(create.screen(), " Height of beam? .4\n Thickness of web? .012\n"
                                       " Width of top flange? .2\n Thickness of top flange? .02\n"
                                       " Width of bottom flange? /0.2/ \n Thickness of bottom flange? /0.2E-01/ \n"));
}

TEST(CreateDialogue, CombinesResultcasesThatExist) {
    Dialogue create({"NAMRES", "TXTRES", "CPXRES", "LIMRES", "NBCRES", "BRNAMS", "BRFACT", "BRPHAS"});
    // Captured by reference in the handler below, so that a later assignment changes the current
    // code for the runs that follow.
    std::string code = "HKV";
    create.answer("QUAV+READ+RES", [] {
        Text<8> name;
        int status = 0;
        XSGTXT("NAMRES", name, status);
        // These three exist and can be combined; a new resultcase needs a name outside this list.
        XSPINT("RESERR", name == "LC1" || name == "LC2" || name == "ENDSAG" ? 0 : -2, status);
    });
    create.answer("QUAV+GET+CODE", [&code] {
        int status = 0;
        TBRSET();
        XSPTXT("CODE", code, status);
    });
    // LC1 is refused because it exists. The semicolon after the text accepts STATIC, NONE and no
    // combination.
    EXPECT_EQ(create.run(MCCREA, "res lc1\nlc3 'hand load';\n").back(),
              "QUAV+CREA+RES NAMRES=LC3 TXTRES=HAND LOAD CPXRES=STATIC LIMRES=NONE NBCRES=0");
    EXPECT_TRUE(shows(create.screen(), "Resultcase already exists"));
    // LC9 does not exist and is asked for again. The semicolon after lc2 accepts factor 1, phase 0
    // and the end of the list, so ENDSAG on the last line does not become a part.
    EXPECT_EQ(create.run(MCCREA, "res c1 sum static sls comb lc1 1.3 0 lc9\nlc2;\nendsag 1;\n").back(),
              "QUAV+CREA+RES NAMRES=C1 TXTRES=SUM CPXRES=STATIC LIMRES=SLS NBCRES=2 BRNAMS=LC1 LC2 BRFACT=1.3 1.0 "
              "BRPHAS=0.0 0.0");
    EXPECT_TRUE(shows(create.screen(), "Resultcase does not exist"));
    // A notice and not a refusal: the SLS that was typed is still sent.
    EXPECT_TRUE(shows(create.screen(), "Limit-state kind not used by current"));
    // The quotes keep the two words together as one text, and the phase of 90 reaches BRPHAS.
    EXPECT_EQ(create.run(MCCREA, "res c2 'end sag' complex none comb endsag 1 90 end\n").back(),
              "QUAV+CREA+RES NAMRES=C2 TXTRES=END SAG CPXRES=COMPLEX LIMRES=NONE NBCRES=1 BRNAMS=ENDSAG BRFACT=1.0 "
              "BRPHAS=90.0");
    code = "API";
    // With this code the empty line accepts NORMAL as limit state; the next one offers ULS.
    EXPECT_EQ(create.run(MCCREA, "res lc4 storm stat\n\nbasic\n").back(),
              "QUAV+CREA+RES NAMRES=LC4 TXTRES=STORM CPXRES=STATIC LIMRES=NORMAL NBCRES=0");
    code = "NPD";
    EXPECT_EQ(create.run(MCCREA, "res lc5 wind;\n").back(),
              "QUAV+CREA+RES NAMRES=LC5 TXTRES=WIND CPXRES=STATIC LIMRES=ULS NBCRES=0");
    code = "API";
    // A combination that ends before its first part creates nothing, so the question for the code
    // remains the last action.
    EXPECT_EQ(create.run(MCCREA, "res c3 none stat storm comb end\n").back(), "QUAV+GET+CODE");
}
