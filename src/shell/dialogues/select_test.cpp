/*
 * Runs MCSLCT commands in a fixed order on one Dialogue object. The order matters, because the
 * dialogue offers its last answers again and later lines rely on ON or OFF from earlier ones.
 * Expected arguments follow the order of the keys listed here, not the one in which the dialogue
 * adds them.
 */
#include "shell/dialogues/testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;
using quav::testing::shows;

TEST(SelectDialogue, NamesModelsCasesAndCodes) {
    Dialogue select({"SELTYP", "SELMOD", "NAME", "GROUP", "ON-OFF", "CODE"});
    const auto selects = [&select](const std::string& typed, const std::string& expected) {
        EXPECT_EQ(select.run(MCSLCT, typed), Answers{"QUAV+SLCT SELTYP=" + expected}) << typed;
    };
    selects(";\n", "RESULTCASE SELMOD=ALL ON-OFF=ON");
    selects("res lc1 off\n", "RESULTCASE SELMOD=SINGLE NAME=LC1 ON-OFF=OFF");
    // Step 0 is refused and 2 is taken; the empty line then accepts OFF from the command before.
    selects("res group 1 9 0\n2\n\n", "RESULTCASE SELMOD=GROUP GROUP=1 9 2 ON-OFF=OFF");
    selects("cap assembly deck on\n", "CAPACITY-MODEL SELMOD=ASSEMBLY NAME=DECK ON-OFF=ON");
    selects("cap deck* off\n", "CAPACITY-MODEL SELMOD=SINGLE NAME=DECK* ON-OFF=OFF");
    selects("cap all-stiffeners;\n", "CAPACITY-MODEL SELMOD=ALL-STIFFENERS ON-OFF=OFF");
    selects("code;\n", "CODE CODE=HKV");
    selects("code hkv-wo\n", "CODE CODE=HKV-wo-UCSHR05");

    // A name given last time is no offer.
    selects("res lc1;\n", "RESULTCASE SELMOD=SINGLE NAME=LC1 ON-OFF=OFF");
    // After LC1 the word is blank, so the empty line selects nothing and no action runs.
    EXPECT_EQ(select.run(MCSLCT, "res\n\n..\n"), Answers{});
    EXPECT_TRUE(shows(select.screen(), " Enter (wildcard) resultcase name, or alternative:? "));
}
