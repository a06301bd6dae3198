/*
 * Checks ENTHCK against a small results file and EPTHCK against plain numbers. The file is
 * written, opened and its superelement selected before the first lookup, as ENTHCK reads from the
 * selection. Its elements refer to thicknesses by one number, by a number for each node, and in
 * ways that must fail with different statuses.
 */
#include "femodel/thickness.h"

#include "femodel/testing.h"
#include "resultfile/records/opening.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using Reals = std::vector<float>;

TEST(ShellThickness, IsKnownInEachCorner) {
    testing::ReadModel database;
    testing::ResultsFileWriter file;
    file.result_set(1);
    file.group("GELTH", 21);
    // Geometry i is i / 100 thick, so an expected value shows which geometry was used: 0.03 comes
    // from number 3.
    for (int i = 1; i <= 8; ++i) file.record({static_cast<double>(i), i / 100.0});
    file.record({9, 0});
    file.group("GELREF1", 21);
    // The ninth value is the element's geometry; the references of the nodes begin at the
    // thirteenth.
    file.record({1, 1, 0, 0, 0, 0, 0, 0, 3, 0, 0, 0});                          // one for the element
    file.record({2, 1, 0, 0, 0, 0, 0, 0, -1, 0, 0, 0, 1, 2, 3, 4});             // one for each node
    file.record({3, 1, 0, 0, 0, 0, 0, 0, -1, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8}); // corners and middles of sides
    file.record({4, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    file.record({5, 1, 0, 0, 0, 0, 0, 0, -7, 0, 0, 0});
    file.record({6, 1, 0, 0, 0, 0, 0, 0, 99, 0, 0, 0});
    file.record({7, 1, 0, 0, 0, 0, 0, 0, 9, 0, 0, 0});
    file.save("SHELLS.VQN");
    Text<7> opened = "READ";
    OPEN73(1, "", "SHELLS", ".VQN", opened);
    int set = 1;
    int status = 0;
    CSEL73(set, status);
    ASSERT_EQ(status, 0);

    // The status is the test's own variable, so a check of it concerns the latest call only.
    const auto corners = [&](int element, int type) {
        Reals thicknesses;
        ENTHCK(element, type, thicknesses, status);
        return thicknesses;
    };
    EXPECT_EQ(corners(1, 24), Reals(4, 0.03F));
    EXPECT_EQ(corners(2, 24), (Reals{0.01F, 0.02F, 0.03F, 0.04F}));
    EXPECT_EQ(corners(3, 28), (Reals{0.01F, 0.03F, 0.05F, 0.07F})); // numbered round the element
    EXPECT_EQ(corners(3, 8), (Reals{0.01F, 0.02F, 0.03F, 0.04F}));  // corners first
    EXPECT_EQ(corners(3, 26), (Reals{0.01F, 0.02F, 0.03F}));
    EXPECT_EQ(status, thickness_found);
    EXPECT_EQ(corners(4, 24), Reals(4));
    EXPECT_EQ(status, thickness_none);
    corners(5, 24);
    EXPECT_EQ(status, thickness_illegal);
    corners(6, 24);
    EXPECT_GT(status, thickness_none); // what the file answers: there is no such record
    corners(7, 24);
    EXPECT_LT(status, thickness_found); // a thickness of 0
}

TEST(ShellThickness, IsInterpolatedBetweenTheCorners) {
    EXPECT_FLOAT_EQ(EPTHCK(Reals{1, 2, 3, 4}, 0, 0), 2.5F);
    EXPECT_FLOAT_EQ(EPTHCK(Reals{1, 2, 3, 4}, -1, -1), 1);
    EXPECT_FLOAT_EQ(EPTHCK(Reals{1, 2, 3, 4}, -1, 1), 4);
    EXPECT_FLOAT_EQ(EPTHCK(Reals{1, 2, 6}, 0, 1), 6);
    // The centroid of the triangle lies at eta = -1/3, where the corners weigh the same: (1 + 2 +
    // 6) / 3 = 3.
    EXPECT_FLOAT_EQ(EPTHCK(Reals{1, 2, 6}, 0, -1.0F / 3), 3);
}

} // namespace
} // namespace quav
