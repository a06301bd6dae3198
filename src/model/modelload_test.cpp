/*
 * Checks how CMLVAL evaluates one load record at a phase angle. The record is filled once through
 * NamedField and only CML.CPX changes between cases, so differing results come from that flag and
 * the angle alone.
 */
#include "model/modelload.h"

#include "model/tables/loadkey.h"
#include "model/testing.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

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

    // Flag 0 gives the static part, flag 1 the complex part and flag 2 their sum. The complex part
    // is real times cosine less imaginary times sine: with flag 2 at 90 degrees the second reduced
    // value is 2 - 200 = -198 and the third auxiliary one 9 - 90 = -81.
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
