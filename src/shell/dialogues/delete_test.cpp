/*
 * Runs the delete dialogue on typed input and compares the actions it names, with their
 * parameters, and the text of the journal. The first test types names that are longer than ALL or
 * no name at all. The second puts very short names in a database, so that an abbreviation of ALL
 * is also the name of an object.
 */
#include "model/testing.h"
#include "shell/dialogues/testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;

TEST(DeleteDialogue, NeverTakesALongerNameForAll) {
    Dialogue remove({"DELMOD", "CMANAM", "BCMNAM", "RESNAM"});
    EXPECT_EQ(remove.run(MCDELE, "ass;\n"), Answers{"QUAV+DEL+CMA DELMOD=ALL CMANAM="});
    EXPECT_EQ(remove.run(MCDELE, "ass alley\n"), Answers{"QUAV+DEL+CMA DELMOD=SINGLE CMANAM=ALLEY"});
    EXPECT_EQ(remove.journal(), " ASSEMBLY-OF-CAPACITY-MODELS ALLEY\n");
    EXPECT_EQ(remove.run(MCDELE, "code deckp1.1;\n"), Answers{"QUAV+DEL+CCR BCMNAM=DECKP1.1 RESNAM=ALL"});
    // The second question is ended, so the model name already read leads to no action.
    EXPECT_EQ(remove.run(MCDELE, "code deckp1.1\n..\n"), Answers{});
}

TEST(DeleteDialogue, DeletesEverythingForTheWholeWordOnly) {
    quav::testing::ModelDatabase database;
    // A and AL are both beginnings of ALL, and both must be found as names.
    for (const auto& [key, name] : {std::pair("CMA.NAME", "A"), std::pair("RES.NAME", "AL")}) {
        NamedField field(key);
        int record = -1;
        int status = 0;
        DENREC(field.table(), record, status);
        field.put(record, TextIn(name));
    }
    Dialogue remove({"DELMOD", "CMANAM", "BCMNAM", "RESNAM"});
    EXPECT_EQ(remove.run(MCDELE, "ass a\n"), Answers{"QUAV+DEL+CMA DELMOD=SINGLE CMANAM=A"});
    EXPECT_EQ(remove.journal(), " ASSEMBLY-OF-CAPACITY-MODELS A\n");
    EXPECT_EQ(remove.run(MCDELE, "ass al\n"), Answers{"QUAV+DEL+CMA DELMOD=SINGLE CMANAM=AL"});
    // The full word still means everything, even beside a stored name.
    EXPECT_EQ(remove.run(MCDELE, "code all al\n"), Answers{"QUAV+DEL+CCR BCMNAM=ALL RESNAM=AL"});
}
