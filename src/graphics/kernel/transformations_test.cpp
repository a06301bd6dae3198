/*
 * Checks how modelling steps combine, how points travel to window and viewport coordinates and
 * back, and how matrices are inverted. The fixture's tests work on state that the kernel keeps
 * between calls, so the order of calls in them matters.
 */
#include "graphics/kernel/transformations.h"

#include "graphics/kernel/graphics.h"

#include <gtest/gtest.h>

using namespace quav;

namespace {

class Transformations : public ::testing::Test {
protected:
    void SetUp() override { VELK(); }
};

std::array<float, 3> window_point(float x, float y, float z) {
    std::array<float, 3> p{};
    USRWIN(x, y, z, p[0], p[1], p[2]);
    return p;
}

void expect_point(std::array<float, 3> point, std::array<float, 3> expected, float tolerance = 1e-6F) {
    for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(point[i], expected[i], tolerance) << "axis " << i + 1;
}

} // namespace

TEST_F(Transformations, ComposeBeforeOrAfterThoseAlreadyThere) {
    for (const auto& [axis, turned] :
         {std::pair{1, std::array{1.F, -3.F, 2.F}}, {2, std::array{3.F, 2.F, -1.F}}, {3, std::array{-2.F, 1.F, 3.F}}}) {
        IDEN();
        ROTAD(90, axis);
        expect_point(window_point(1, 2, 3), turned);
    }
    IDEN();
    XLAT(1, 0);
    ROTAD(90, 3);
    // The step given last acts first: (1, 0, 0) turns to (0, 1, 0) and then moves to (1, 1, 0).
    expect_point(window_point(1, 0, 0), {1, 1, 0});
    BGNTRN();
    IDEN();
    MODTRN(1);
    XLAT(1, 0);
    ROTAD(90, 3);
    SCAL(3, 2);
    // In mode 1 the step given last acts last: (1, 0, 0) moves to (2, 0, 0), turns to (0, 2, 0)
    // and stretches to (0, 6, 0).
    expect_point(window_point(1, 0, 0), {0, 6, 0});
    ENDTRN(); // the mode comes back too
    XLAT3(0, 1, 5);
    // The origin goes to (0, 1, 5), turns to (-1, 0, 5) and moves to (0, 0, 5). If mode 1 had
    // stayed on, it would end at (1, 1, 5).
    expect_point(window_point(0, 0, 0), {0, 0, 5});
}

TEST_F(Transformations, LeadToTheViewportAndBack) {
    WINDW3(std::array{-5.F, 5.F, 0.F, 20.F, 1.F, 2.F});
    VPORT(std::array{0.13F, 1.07F, 0.01F, 0.95F});
    std::array<float, 6> view{};
    DATVP(view);
    EXPECT_FLOAT_EQ(view[1], 1.07F);
    EXPECT_NEAR(view[2], 0.01F, 1e-7F);
    std::array<float, 3> p{};
    WINNDC(5, 10, 1.5F, p[0], p[1], p[2]);
    expect_point(p, {1.07F, 0.48F, 0.5F});
    NDCWIN(p[0], p[1], p[2], p[0], p[1], p[2]);
    expect_point(p, {5, 10, 1.5F}, 1e-5F);

    XLAT3(-3, 2, 1);
    ROTAD(30, 1);
    ROTAD(-50, 2);
    SCAL(1e-7F, 0); // small models are no singular ones
    const auto image = window_point(1e7F, 2e7F, -3e7F);
    WINUSR(1, image[0], image[1], image[2], p[0], p[1], p[2]);
    expect_point(p, {1e7F, 2e7F, -3e7F}, 20);
    IDEN();
    // With 0 the inverse from the call before is used again, so the point comes back although IDEN
    // has replaced the transformation.
    WINUSR(0, image[0], image[1], image[2], p[0], p[1], p[2]);
    expect_point(p, {1e7F, 2e7F, -3e7F}, 20);
}

TEST(Matrices, AreInvertedUnlessSingular) {
    // Rows and columns must be exchanged on the way.
    const Matrix m = {0, 0, 4, 0, 3, 0, 1, 0, 0, 0.001F, 0, 2, 7, 5, 0, 1};
    Matrix inverse = m;
    ASSERT_TRUE(G1MINV(inverse));
    const Matrix product = G1MMUL(m, inverse);
    for (std::size_t i = 0; i < 16; ++i) EXPECT_NEAR(product[i], identity[i], 1e-5F) << i;
    Matrix flat = identity;
    flat[5] = 0;
    EXPECT_FALSE(G1MINV(flat));
}
