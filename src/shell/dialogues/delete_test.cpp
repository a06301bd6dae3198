#include "shell/dialogues/dialogue_testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;

TEST(DeleteDialogue, NeverTakesALongerNameForAll) {
    Dialogue remove({"DELMOD", "CMANAM", "BCMNAM", "RESNAM"});
    EXPECT_EQ(remove.run(MCDELE, "ass;\n"), Answers{"QUAV+DEL+CMA DELMOD=ALL CMANAM="});
    EXPECT_EQ(remove.run(MCDELE, "ass alley\n"), Answers{"QUAV+DEL+CMA DELMOD=SINGLE CMANAM=ALLEY"});
    EXPECT_EQ(remove.journal(), " ASSEMBLY-OF-CAPACITY-MODELS ALLEY\n");
    EXPECT_EQ(remove.run(MCDELE, "code deckp1.1;\n"), Answers{"QUAV+DEL+CCR BCMNAM=DECKP1.1 RESNAM=ALL"});
    EXPECT_EQ(remove.run(MCDELE, "code deckp1.1\n..\n"), Answers{});
}
