/*
 * Tests the pair key as a text and then as the way to records. The names are chosen so that the
 * key just fits, is one character too long, or holds more than one ";".
 */
#include "model/tables/loadkey.h"
#include "model/testing.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

TEST(PairKey, IsComposedAndSplit) {
    Text<24> key;
    CONCBR(3, "PLT1", "LC1     ", key);
    EXPECT_EQ(key.str(), "LC1;PLT1");
    Text<16> model;
    CONCBR(1, model, "LC1", key);
    EXPECT_EQ(model.str(), "PLT1");
    Text<8> resultcase;
    CONCBR(2, "PLT1", resultcase, key);
    EXPECT_EQ(resultcase.str(), "LC1");

    // One character does not fit; the resultcase must still be found.
    CONCBR(3, "PANELNAMP100.100", "LOADCASE", key);
    EXPECT_EQ(key.str(), "LOADCASE;PANELNAMP100.10");
    CONCBR(2, "PANELNAMP100.100", resultcase, key);
    EXPECT_EQ(resultcase.str(), "LOADCASE");
    // The key is "SAG;1;A;B". Splitting at the first ";" would give "SAG", so the model's name has
    // to decide.
    CONCBR(3, "A;B", "SAG;1", key);
    CONCBR(2, "A;B", resultcase, key);
    EXPECT_EQ(resultcase.str(), "SAG;1");
    // Modes other than 1 to 3 end the program.
    EXPECT_EXIT(CONCBR(4, model, resultcase, key), ::testing::ExitedWithCode(1), "");
}

TEST(PairKey, ModelsThatShareItKeepTheirOwnRecords) {
    testing::ModelDatabase database;
    NamedField owner("CML.BCM");
    int record = 0;
    int status = 0;
    // A load table and a result table, since add_pair makes their records in different ways.
    for (const char* table : {"CML", "CCH"}) {
        int ten = 0, hundred = 0;
        // This key has exactly 24 characters, 8 + 1 + 15. The longer model name is cut to the same
        // key.
        FOCPAR(table, "PANELNAMP100.10", "LOADCASE", 3, 3, ten, status);
        EXPECT_EQ(status, 0);
        FNDPAR(table, "PANELNAMP100.100", "LOADCASE", record);
        EXPECT_EQ(record, -1) << "the loads of P100.10 are not those of P100.100";
        FOCPAR(table, "PANELNAMP100.100", "LOADCASE", 3, 3, hundred, status);
        EXPECT_EQ(status, 0);
        EXPECT_NE(ten, hundred);

        FNDPAR(table, "PANELNAMP100.10", "LOADCASE", record);
        EXPECT_EQ(record, ten);
        FOCPAR(table, "PANELNAMP100.100", "LOADCASE", 3, 3, record, status);
        EXPECT_EQ(status, 1);
        EXPECT_EQ(record, hundred);
    }
    EXPECT_EQ(owner.text<16>(owner.find("PANELNAMP100.100")).str(), "PANELNAMP100.100");
}

} // namespace
} // namespace quav
