/*
 * Runs one MCPRNT command after another on a single Dialogue object and compares what comes back
 * with a list of exactly one action text. That text is the action name followed by the arguments
 * as KEY=value, for the keys given when the dialogue is made.
 */
#include "shell/dialogues/testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;

TEST(PrintDialogue, NamesTheReportAndItsObjects) {
    Dialogue print({"CMANAM", "CMNAM", "CCRMOD", "GRPNAM", "BCMNAM", "RESNAM", "MATNAM", "NOMALT", "SCTNAM", "SLCTYP",
                    "SUPER", "STYPE", "SINDX"});
    const auto prints = [&print](const std::string& typed, const std::string& expected) {
        EXPECT_EQ(print.run(MCPRNT, typed), Answers{"QUAV+PRNT+" + expected}) << typed;
    };
    // A bare semicolon types no word at all, so this expects what the dialogue offers by itself.
    prints(";\n", "RESUL RESNAM=CURRENT");
    prints("ass;\n", "CMA CMANAM=ALL");
    prints("cap deck*\n", "CM CMNAM=DECK*");
    prints("cap all-gir\n", "CM CMNAM=ALL-GIR"); // no short form of ALL
    prints("code full\n", "CCR CCRMOD=FULL");
    prints("code;\n", "CCR CCRMOD=FULL");
    prints("def\n", "DEF");
    prints("scope elem fore\n", "SCOPE GRPNAM=FORE");
    prints("load;\n", "CML BCMNAM=CURRENT RESNAM=CURRENT");
    prints("load deckp1.1 lc1\n", "CML BCMNAM=DECKP1.1 RESNAM=LC1");
    prints("mat s*\n", "MAT MATNAM=S*");
    prints("nom code\n", "NOM NOMALT=CODE-CHECK-RESULTS");
    prints("sec all\n", "SECT SCTNAM=ALL");
    prints("sel cap\n", "SLCT SLCTYP=CAPACITY-MODEL");
    prints("super 3 2\n", "SUPER SUPER=SINGLE STYPE=3 SINDX=2");
    // Without numbers the expected kind is ALL with zeros, where two numbers give SINGLE.
    prints("super;\n", "SUPER SUPER=ALL STYPE=0 SINDX=0");
}
