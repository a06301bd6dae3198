#include "shell/dialogues/testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;
using quav::testing::shows;

namespace {

void put(const char* key, TextIn text) {
    int status = 0;
    XSPTXT(key, text, status);
}

// N must be written at the call, as in put<30>, because it cannot be deduced from a braced list of
// literals; M is deduced from the number of entries and becomes the count that is stored.
template <std::size_t N, std::size_t M>
void put(const char* key, const Text<N> (&texts)[M]) {
    int stored = 0;
    int status = 0;
    XSPTVC(key, texts, M, stored, status);
}

/// Stands for the capacity models DECK: what the dialogue asks for, and the values that they have.
class Models {
public:
    Models() {
        dialogue_.answer("QUAV+CHNG+BCM", [this] {
            Text<8> option;
            int status = 0;
            // The option has to be read before TBRSET, which clears the arguments along with the
            // rest of the store.
            XSGTXT("CHGOPT", option, status);
            TBRSET();
            XSPINT("ISTAT", 0, status);
            if (option == "GHEADS") {
                put<30>("HEADS", {"MATERIAL", "STIFFENER-SECTION", "STIFFENER-PARAMETERS", "MOMENT-CORRECTION"});
                // One letter for each heading above: M and S lead straight to a new name, while H
                // makes the dialogue go on to GPNAMS.
                put<1>("HTYPS", {"M", "S", "H", "H"});
            } else if (option == "GPNAMS") {
                put<30>("PNAMS", {"Length", "Fields", "SEND", "SHAPE", "COMBINATION"});
                put<1>("PTYPS", {"R", "I", "C", "C", "C"});
                put<72>("PTXTS", {"Length", "Number of fields", "End support", "Shape", "Combination"});
            } else if (option == "GPVALS") {
                XSPINT("DIFFER", differ, status);
                put("CVALUE", "SNIPED");
                XSPREA("RVALUE", 3.2F, status);
                XSPINT("IVALUE", 4, status);
            } else if (option == "GACM") {
                int stored = 0;
                XSPINT("DIFFER", differ, status);
                put("CVALUE", word);
                XSPINT("IVALUE", reals, status);
                // The vector is left out when IVALUE is 0, the case in which the dialogue does not
                // ask for it either.
                if (reals > 0) XSPRVC("RVECTOR", std::array{0.5F, 0.25F, 0.0F}, 3, stored, status);
            }
        });
    }
    /// The last thing that the action was asked for.
    std::string change(const std::string& typed) {
        // Cuts "QUAV+CHNG+BCM " (14 characters) and "CHGOPT=" (7), so that the result begins with
        // the option, such as PMAT.
        return dialogue_.run(MCCHNG, "cap deck " + typed).back().substr(21);
    }
    const std::string& screen() const { return dialogue_.screen(); }

    const char* word = "NONE";
    int reals = 0;
    int differ = 0;

private:
    // Keys that are shown in the text of an action, in this order. BCMNAM and PHEAD are sent too
    // but are not listed, so the expected texts lack them.
    Dialogue dialogue_{{"CHGOPT", "PNAM", "NAME", "RVALUE", "IVALUE", "CVALUE", "RVECTOR"}};
};

} // namespace

TEST(ChangeDialogue, ChangesWhatWasAnsweredAnew) {
    Models models;
    EXPECT_EQ(models.change("mat s355\n"), "PMAT PNAM= NAME=S355");
    EXPECT_EQ(models.change("stiffener-s l250\n"), "PSSCT PNAM= NAME=L250");
    // Length is real, so 4 replaces 3.2 while the integer and the word go back as they were read.
    EXPECT_EQ(models.change("stiffener-p len 4\n"), "PPVALS PNAM=Length RVALUE=4.0 IVALUE=4 CVALUE=SNIPED");
    EXPECT_EQ(models.change("stiffener-p fields 5\n"), "PPVALS PNAM=Fields RVALUE=3.2 IVALUE=5 CVALUE=SNIPED");
    EXPECT_EQ(models.change("stiffener-p send con\n"), "PPVALS PNAM=SEND RVALUE=3.2 IVALUE=4 CVALUE=CONTINOUS");
    // The semicolon accepts the present SNIPED. Nothing has changed, so the reading action GPVALS
    // stays the last one.
    EXPECT_EQ(models.change("stiffener-p send;\n"), "GPVALS PNAM=SEND");
    EXPECT_TRUE(shows(models.screen(), "No change in parameter value, command ignored"));
}

TEST(ChangeDialogue, OffersNoneOfSeveralValues) {
    Models models;
    models.differ = 1;
    // 3.2 equals the value that was read, yet it is sent, because the models do not all have it.
    EXPECT_EQ(models.change("stiffener-p len 3.2\n"), "PPVALS PNAM=Length RVALUE=3.2 IVALUE=4 CVALUE=SNIPED");
    EXPECT_EQ(models.change("stiffener-p send snip\n"), "PPVALS PNAM=SEND RVALUE=3.2 IVALUE=4 CVALUE=SNIPED");
    EXPECT_EQ(models.change("mom shape none\n"), "PACM PNAM=SHAPE IVALUE=0 CVALUE=NONE");
    // The empty line finds no offered value to accept, so the question comes again and ".." leaves
    // it without a PPVALS.
    EXPECT_EQ(models.change("stiffener-p fields\n\n..\n"), "GPVALS PNAM=Fields");
    EXPECT_TRUE(shows(models.screen(), "Number of fields? \n"));
}

TEST(ChangeDialogue, CorrectsMoments) {
    Models models;
    // No factors are stored, so USERSPEC offers its three usual ones and the semicolon accepts
    // them all.
    EXPECT_EQ(models.change("mom shape user;\n"),
              "PACM PNAM=SHAPE IVALUE=3 CVALUE=USERSPEC RVECTOR=-0.25E-01 0.1 -0.25E-01");
    EXPECT_EQ(models.change("mom shape;\n"), "GACM PNAM=SHAPE");
    models.word = "SCALED";
    models.reals = 2;
    // Two factors are stored and SCALED needs two, so 0.5 and 0.25 are offered and accepted, which
    // is no change.
    EXPECT_EQ(models.change("mom comb;\n"), "GACM PNAM=COMBINATION");
    EXPECT_EQ(models.change("mom comb scaled .5 1\n"), "PACM PNAM=COMBINATION IVALUE=2 CVALUE=SCALED RVECTOR=0.5 1.0");
}

TEST(ChangeDialogue, KeepsWhatIsKnownOfAResultcase) {
    Dialogue change({"NAMRES", "TXTRES", "LIMRES", "NAME", "VQNPRE", "VQNNAM"});
    change.answer("QUAV+READ+RES", [] {
        Text<8> name;
        int status = 0;
        XSGTXT("NAMRES", name, status);
        TBRSET();
        // Only LC1 exists here; LC9 gets -2 and the name is asked for again.
        XSPINT("RESERR", name == "LC1" ? 0 : -2, status);
        put("TXTRES", "Hand load 1");
        put("LIMRES", "SLS");
    });
    change.answer("QUAV+GET+CODE", [] {
        TBRSET();
        put("CODE", "HKV-wo-UCS");
    });
    EXPECT_EQ(change.run(MCCHNG, "res lc9\nlc1;\n").back(), "QUAV+CHNG+RES NAMRES=LC1 TXTRES=Hand load 1 LIMRES=SLS");
    EXPECT_TRUE(shows(change.screen(), "Enter resultcase name? // "));
    EXPECT_TRUE(shows(change.screen(), "Resultcase does not exist"));
    // The refused LC9 leaves no trace in the journal.
    EXPECT_EQ(change.journal(), " RESULTCASE LC1, , SLS\n");
    EXPECT_EQ(change.run(MCCHNG, "mat s355\n"), Answers{"QUAV+CHNG+MAT NAME=S355"});
    // The name from the run before is offered, and the semicolon takes it.
    EXPECT_EQ(change.run(MCCHNG, "mat;\n"), Answers{"QUAV+CHNG+MAT NAME=S355"});
    EXPECT_EQ(change.run(MCCHNG, "vqn '' r2\n"), Answers{"MIRT+CHNG+VQN VQNPRE= VQNNAM=R2"});
}
