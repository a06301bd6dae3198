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
    CONCBR(3, "A;B", "SAG;1", key);
    CONCBR(2, "A;B", resultcase, key);
    EXPECT_EQ(resultcase.str(), "SAG;1");
    EXPECT_EXIT(CONCBR(4, model, resultcase, key), ::testing::ExitedWithCode(1), "");
}

TEST(PairKey, ModelsThatShareItKeepTheirOwnRecords) {
    testing::ModelDatabase database;
    NamedField owner("CML.BCM");
    int record = 0;
    int status = 0;
    for (const char* table : {"CML", "CCH"}) {
        int ten = 0, hundred = 0;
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

TEST(LoadsAtAPhase, JoinStaticAndComplexParts) {
    testing::ModelDatabase database;
    int record = 0;
    int status = 0;
    FOCPAR("CML", "PLT1", "LC1", 0, 0, record, status);
    NamedField("CML.RED").put(record, std::array{1.F, 2.F, 3.F, 4.F, 5.F});
    NamedField("CML.REDR").put(record, std::array{10.F, 20.F, 30.F, 40.F, 50.F});
    NamedField("CML.REDI").put(record, std::array{100.F, 200.F, 300.F, 400.F, 500.F});
    NamedField("CML.AUX.FLG").put(record, std::array{1, 0, 1});
    NamedField("CML.AUX.VAL").put(record, std::array{7.F, 8.F, 9.F});
    NamedField("CML.AUX.VALI").put(record, std::array{70.F, 80.F, 90.F});

    const struct {
        int complex_flag;
        float angle, second_reduced, third_auxiliary;
    } cases[] = {{0, 90, 2, 9}, {1, 0, 20, 0}, {1, 90, -200, -90}, {2, 0, 22, 9}, {2, 90, -198, -81}};
    for (const auto& c : cases) {
        SCOPED_TRACE(std::to_string(c.complex_flag) + " at " + std::to_string(c.angle));
        NamedField("CML.CPX").put(record, c.complex_flag);
        std::array<int, 10> flags{};
        std::array<float, 5> reduced{};
        std::array<float, 10> auxiliary{};
        int complex_flag = -1;
        CMLVAL(record, c.angle, complex_flag, 5, 10, flags, reduced, auxiliary);
        EXPECT_EQ(complex_flag, c.complex_flag);
        EXPECT_NEAR(reduced[1], c.second_reduced, 1e-4);
        EXPECT_NEAR(auxiliary[2], c.third_auxiliary, 1e-4);
        EXPECT_EQ(auxiliary[1], 0) << "its flag is off";
        EXPECT_EQ(flags[2], 1);
    }
}

} // namespace
} // namespace quav
