/*
 * Drives the view, display, label, set and scope dialogues with typed lines and compares the
 * actions that they name, in order, with the parameters listed when the Dialogue is made. Where a
 * dialogue needs a result from an action, the test registers a function with answer that puts it
 * into the parameter store. Defaults outlive a single run, so the order of the runs within a test
 * matters. Screen and journal are checked where a question is repeated or an answer is recorded in
 * another form.
 */
#include "shell/dialogues/testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;
using quav::testing::shows;

TEST(ViewDialogue, GivesPositionsAnglesAndPickedPoints) {
    Dialogue view({"ROTAOPT", "ZOOMOPT", "XMODEL", "YMODEL", "ZMODEL", "RX", "RY", "RZ", "ANGLE", "XNDC1", "YNDC1",
                   "XNDC2", "YNDC2"});
    // The empty line accepts the first question's default, and z-axis 30 answers the next one. The
    // view changes before the picture is drawn again.
    EXPECT_EQ(view.run(MCVIEW, "\nz-axis 30\n"),
              (Answers{"QUAV+VIEW+ROTA ROTAOPT=Z-AXIS ANGLE=30.0", "QUAV+DISP+CURR ROTAOPT=Z-AXIS ANGLE=30.0"}));
    // The empty line takes 0.0 as the angle, not the 30 given for Z-AXIS.
    EXPECT_EQ(view.run(MCVIEW, "rotate up\n\n")[0], "QUAV+VIEW+ROTA ROTAOPT=UP ANGLE=0.0"); // another question
    EXPECT_EQ(view.run(MCVIEW, "\nto 90 0 .5\n")[0], "QUAV+VIEW+ROTA ROTAOPT=TO RX=90.0 RY=0.0 RZ=0.5");
    EXPECT_EQ(view.run(MCVIEW, "pos 1 2 3\n")[0], "QUAV+VIEW+ROTA ROTAOPT=POSITION XMODEL=1.0 YMODEL=2.0 ZMODEL=3.0");
    EXPECT_EQ(view.run(MCVIEW, "frame\n")[0], "QUAV+VIEW+ZOOM ZOOMOPT=FRAME");
    // One coordinate of three was read before the end, and that must not reach an action.
    EXPECT_EQ(view.run(MCVIEW, "pos 1 ..\n"), Answers{});

    // Nobody can point at a picture that is not there.
    EXPECT_EQ(view.run(MCVIEW, "zoom in\n"), Answers{"MIRT+PICK+NDC"});
    // Each pick moves on by 0.25, because next is static: the first gives 0.25 and 1.25, the
    // second 0.5 and 1.5. Two equal corners would not show whether they were mixed up.
    view.answer("MIRT+PICK+NDC", [] {
        static float next = 0;
        next += 0.25F;
        int status = 0;
        XSPREA("XNDC", next, status);
        XSPREA("YNDC", next + 1, status);
    });
    // The two picks come first, at 0 and 1, so the zoom itself is at 2.
    EXPECT_EQ(view.run(MCVIEW, "zoom out\n")[2],
              "QUAV+VIEW+ZOOM ZOOMOPT=OUT XNDC1=0.25 YNDC1=1.25 XNDC2=0.5 YNDC2=1.5");
}

TEST(DisplayDialogue, AsksAgainWithoutAResultsFile) {
    Dialogue display({"BCMNAM"});
    // MESH is refused without a results file and names no action. The question comes again and the
    // second line answers it, which is why only CAPACITY-MODELS is in the journal.
    EXPECT_EQ(display.run(MCDISP, "mesh\ncap\n"),
              (Answers{"QUAV+DISP+ON", "QUAV+HIDD+OFF", "QUAV+DISP+CMA BCMNAM=ALL"}));
    EXPECT_TRUE(shows(display.screen(), "Have you remembered to use READ VQN-DIRECT-ACCESS ??"));
    EXPECT_EQ(display.journal(), " CAPACITY-MODELS\n");
    Dialogue::set_results_file(true);
    EXPECT_EQ(display.run(MCDISP, "mesh\n"), (Answers{"QUAV+DISP+ON", "QUAV+HIDD+OFF", "QUAV+DISP+MESH"}));
}

TEST(DisplayDialogue, AsksThePhaseAngleOfAComplexLoadOnly) {
    Dialogue display({"RMODE", "BCMNAM", "RESNAM", "CMLCMP", "CMLANG"});
    // The function below holds this by reference, so setting it to 1 later changes the answer
    // without registering another.
    int complex_load = 0;
    display.answer("QUAV+READ+CML", [&] {
        int status = 0;
        XSPINT("CMLCPX", complex_load, status);
    });
    // The load is not complex, so the phase angle is not asked for: the typed 45 is not used and
    // the default 0.0 is passed. SHEAR is passed as component 2.
    EXPECT_EQ(
        display.run(MCDISP, "load plt1 r1 shear 45\n"),
        (Answers{"QUAV+READ+CML RMODE=READ BCMNAM=PLT1 RESNAM=R1", "QUAV+DISP+ON RMODE=READ BCMNAM=PLT1 RESNAM=R1",
                 "QUAV+DISP+CML BCMNAM=PLT1 RESNAM=R1 CMLCMP=2 CMLANG=0.0"}));
    complex_load = 1;
    // Now the same line has its 45 read as the phase angle.
    EXPECT_EQ(display.run(MCDISP, "load plt1 r1 shear 45\n").back(),
              "QUAV+DISP+CML BCMNAM=PLT1 RESNAM=R1 CMLCMP=2 CMLANG=45.0");
}

TEST(DisplayDialogue, OffersTheParametersOfTheCodeCheck) {
    Dialogue display({"DEFOPT", "RESNAM", "PARNAM"});
    display.answer("MIRT+DEF", [] {
        TBRSET();
        // Ie and ie differ only in case, so an exact match has to win. The abbreviation ufp fits
        // UFPLT but not UFTOT.
        static const Text<10> names[] = {"UFTOT", "UFPLT", "Ie", "ie"};
        int stored = 0;
        int status = 0;
        XSPTVC("PARNAM", names, 4, stored, status);
    });
    EXPECT_EQ(display.run(MCDISP, "code all ufp\n").back(), "QUAV+DISP+CCR RESNAM=ALL PARNAM=UFPLT");
    // The second input leaves the parameter open, and position 4, remembered from the first, is
    // offered as the default. This pass therefore depends on the one before it.
    for (const char* typed : {"code all ie\n", "code all\n\n"}) {
        EXPECT_EQ(display.run(MCDISP, typed).back(), "QUAV+DISP+CCR RESNAM=ALL PARNAM=ie");
        EXPECT_TRUE(display.journal().ends_with(" ie\n"));
    }
}

TEST(LabelDialogue, SwitchesOneKindOfLabel) {
    Dialogue label({"LBLTYP", "LBLFLG"});
    // The semicolon accepts the defaults of both questions.
    EXPECT_EQ(label.run(MCLABL, ";\n"), Answers{"QUAV+LABL LBLTYP=ELEMENT-NUMBER LBLFLG=ON"});
    EXPECT_EQ(label.run(MCLABL, "node off\n"), Answers{"QUAV+LABL LBLTYP=NODE-NUMBER LBLFLG=OFF"});
}

TEST(SetDialogue, GivesFilesAndSettings) {
    Dialogue set(
        {"PRTALT", "PRTDES", "PRTPFX", "PRTNAM", "PRTPAG", "PLOALT", "PLOPFX", "PLONAM", "DISPLAY", "LEFT", "TOP"});
    int unit = -81;
    // MCSET takes the unit by reference, so it is wrapped to be called without arguments.
    const auto dialogue = [&] { MCSET(unit); };
    EXPECT_EQ(set.run(dialogue, "print dest screen\n"), Answers{"MIRT+SET+PRT PRTALT=DESTINATION PRTDES=SCREEN"});
    EXPECT_EQ(set.run(dialogue, "print file 'out/' report\n"),
              Answers{"MIRT+SET+PRT PRTALT=FILE PRTPFX=OUT/ PRTNAM=REPORT"});
    EXPECT_EQ(set.run(dialogue, "print page port\n"), Answers{"MIRT+SET+PRT PRTALT=PAGE-ORIENTATION PRTPAG=PORTRAIT"});
    // A quoted empty text is an answer: the prefix becomes empty and deck is still read as the
    // name.
    EXPECT_EQ(set.run(dialogue, "plot file '' deck\n"), Answers{"MIRT+SET+PLO PLOALT=FILE PLOPFX= PLONAM=DECK"});
    EXPECT_EQ(set.run(dialogue, "plot file ..\n"), Answers{});
    EXPECT_EQ(set.run(dialogue, "disp work 10 90 5 95\n"),
              Answers{"MIRT+SET+DIS DISPLAY=WORKSTATION-WINDOW LEFT=10 TOP=95"});
    // Graphic input is settled without an action; the screen shows that ON was the default
    // offered.
    EXPECT_EQ(set.run(dialogue, "graph input\noff\n"), Answers{});
    EXPECT_TRUE(shows(set.screen(), "SET GRAPHIC INPUT? /ON/ "));
    EXPECT_EQ(set.run(dialogue, "com '' nothing\n"), Answers{});
    // A file that cannot be found must leave the unit as it was, negative for none open.
    EXPECT_EQ(unit, -81);
    EXPECT_TRUE(shows(set.screen(), "602:FILE NOT FOUND"));
    EXPECT_TRUE(shows(set.screen(), "Command input file: NOTHING.JNL"));
}

TEST(ScopeDialogue, GivesElementsAndSavesAScope) {
    Dialogue scope({"SCOPE", "CONFIRM", "APPREM", "SETNAM", "SETTXT", "ITYPE", "INDEX", "IELF", "IELL", "IELS",
                    "ELMSET", "IHREF", "IINOD", "IENOD"});
    // No step is typed, yet IELS is passed as 1.
    EXPECT_EQ(scope.run(MCSCOP, "elem incl group 2 1 10 20\n\n"),
              Answers{"QUAV+SCOPE+MODF SCOPE=INCLUDE APPREM=GROUP ITYPE=2 INDEX=1 IELF=10 IELL=20 IELS=1"});
    EXPECT_EQ(scope.run(MCSCOP, "elem excl set deck\n"),
              Answers{"QUAV+SCOPE+MODF SCOPE=EXCLUDE APPREM=SET ELMSET=DECK"});
    EXPECT_EQ(scope.run(MCSCOP, "elem conf comp\n"), Answers{"QUAV+SCOPE+CONF SCOPE=CONFIRM CONFIRM=COMPLEMENT"});
    // ALL is no valid name for a scope, so the question is repeated and fore answers it. The
    // quoted description keeps its small letters and its space.
    EXPECT_EQ(scope.run(MCSCOP, "elem save\nall\nfore\n'Fore ship'\n"),
              Answers{"QUAV+SCOPE+SAVE SCOPE=SAVE SETNAM=FORE SETTXT=Fore ship"});

    // Gives each typed node the internal number node + 100, so 11 becomes 111 and the two numbers
    // can be told apart in the result.
    scope.answer("QUAV+NOD+EXT+INT", [] {
        int node = 0;
        int status = 0;
        XSGINT("IENOD", node, status);
        TBRSET();
        XSPINT("IHREF", 7, status);
        XSPINT("IINOD", node + 100, status);
    });
    // The two empty lines keep type 3 and index 1 for the second node, and only 12 is typed. The
    // third node gives all its numbers anew: 4, 2 and 13.
    EXPECT_EQ(scope.run(MCSCOP, "elem incl plane 3 1 11\n\n\n12\n4 2 13\n").back(),
              "QUAV+SCOPE+MODF SCOPE=INCLUDE APPREM=NODE-PLANE ITYPE=3 3 4 INDEX=1 1 2 IHREF=7 7 7 IINOD=111 112 113 "
              "IENOD=11 12 13");

    Dialogue::set_results_file(true);
    // Each pick gives another node: the first has internal number 101 and user number 21, the
    // third 103 and 23.
    scope.answer("QUAV+PICK+NOD", [] {
        static int picked = 0;
        ++picked;
        int status = 0;
        TBRSET();
        XSPINT("IHREF", 7, status);
        XSPINT("ITYPE", 3, status);
        XSPINT("INDEX", 4, status);
        XSPINT("IINOD", picked + 100, status);
        XSPINT("IENOD", picked + 20, status);
    });
    EXPECT_EQ(scope.run(MCSCOP, "elem incl plane pick\n").back(),
              "QUAV+SCOPE+MODF SCOPE=INCLUDE APPREM=NODE-PLANE ITYPE=3 3 3 INDEX=4 4 4 IHREF=7 7 7 IINOD=101 102 103 "
              "IENOD=21 22 23");
    // The journal holds type, index and user number, so it can be replayed without a picture.
    for (const char* node : {"3 4 21", "3 4 22", "3 4 23"})
        EXPECT_TRUE(shows(scope.journal(), node)); // in place of PICK
    EXPECT_FALSE(shows(scope.journal(), "PICK"));
}
