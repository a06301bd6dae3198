/*
 * Checks the vector and matrix routines against results worked by hand, with in-place use, empty
 * counts and input that has no solution among the cases. Outputs preset to 7 or 9 show whether a
 * routine wrote to them. Calls that must end the program run under EXPECT_EXIT, in a process of
 * their own, so the remaining checks still take place.
 */
#include "services/math/vectors.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <gtest/gtest.h>
#include <vector>

using namespace quav;

TEST(Matrices, InverseOfATransformation) {
    // A rotation of 30 degrees about z, then one of 50 about x, and a translation.
    const float c = std::cos(0.5236F);
    const float s = std::sin(0.5236F);
    const float d = std::cos(0.8727F);
    const float e = std::sin(0.8727F);
    // Each group of four is a column, the last one being the translation.
    const std::array<float, 16> a = {c, s * d, s * e, 0, -s, c * d, c * e, 0, 0, -e, d, 0, 120, -35.5F, 8, 1};
    std::array<float, 16> inverse{};
    std::array<float, 24> work{};
    std::array<int, 4> ipiv{};
    int status = 9;
    MATINV(a, 4, inverse, work, ipiv, status);
    ASSERT_EQ(status, matrix_ok);

    std::array<float, 16> product{};
    std::array<float, 16> unit{};
    MATPRD(a, inverse, product, 4, 4, 4);
    MATIDN(unit, 4, 4);
    for (std::size_t i = 0; i < 16; ++i) EXPECT_NEAR(product[i], unit[i], 2e-5) << i;
    // A rotation is inverted by transposing it: inverse[4 * j + i] is row i, column j, while a[4 *
    // i + j] is row j, column i.
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t j = 0; j < 3; ++j) EXPECT_NEAR(inverse[4 * j + i], a[4 * i + j], 1e-6); // R transposed
}

TEST(Matrices, SolversReportWhatCannotBeSolved) {
    // The first column is 0, 3, -3, so row 1 cannot supply the first pivot.
    std::array<float, 9> a = {0, 3, -3, 1, 0, 1, 2, 1, 0};
    std::array<int, 3> ipiv{};
    int status = 9;
    MATLUD(a, ipiv, 3, status);
    EXPECT_EQ(status, matrix_ok);
    EXPECT_EQ(ipiv[0], 2); // of two equal pivots the earlier one

    // Rows 1 and 2 are both 1 2 3. They go through identical arithmetic, so their difference, the
    // last pivot, is exactly 0 in spite of rounding.
    const std::array<float, 9> equal_rows = {1, 1, 5, 2, 2, 6, 3, 3, 8};
    std::array<float, 9> inverse{};
    inverse.fill(7);
    std::array<float, 15> work{};
    MATINV(equal_rows, 3, inverse, work, ipiv, status);
    EXPECT_EQ(status, matrix_singular);
    EXPECT_EQ(inverse[0], 7);
    MATINV(equal_rows, 0, inverse, work, ipiv, status);
    EXPECT_EQ(status, matrix_no_order);
    // An order of 3 needs 3 * 5 = 15 reals of work; 14 is one short.
    EXPECT_EXIT(MATINV(equal_rows, 3, inverse, std::span(work).first(14), ipiv, status), ::testing::ExitedWithCode(1),
                "");
}

TEST(Matrices, ProductsOfAnyShape) {
    const std::array<double, 6> a = {1, 2, 3, 4, 5, 6}; // 2 by 3
    const std::array<double, 3> b = {1, 0, -1};
    std::array<double, 2> c{};
    // The rows of a are 1 3 5 and 2 4 6, giving 1 - 5 = -4 and 2 - 6 = -4.
    DMATPR(a, b, c, 2, 3, 1);
    EXPECT_EQ(c, (std::array<double, 2>{-4, -4}));
    std::array<float, 6> unit{};
    unit.fill(9);
    MATIDN(unit, 2, 3);
    EXPECT_EQ(unit, (std::array<float, 6>{1, 0, 0, 1, 0, 0}));
    std::array<float, 4> square = {1, 2, 3, 4};
    MATTRN(square, 2);
    EXPECT_EQ(square, (std::array<float, 4>{1, 3, 2, 4}));
}

TEST(Vectors, ProductsAndLengths) {
    std::array<float, 3> a = {1, 2, 3};
    const std::array<float, 3> b = {-2, 0, 5};
    VCROSS(a, b, a); // in place
    EXPECT_EQ(a, (std::array<float, 3>{10, -11, 4}));
    std::array<double, 3> v = {3, 0, 4};
    DNORM(v, 3, v);
    EXPECT_DOUBLE_EQ(v[0], 0.6);
    EXPECT_DOUBLE_EQ(v[2], 0.8);
    std::array<float, 3> zero{};
    VNORM(zero, 3, zero);
    EXPECT_EQ(zero, (std::array<float, 3>{}));
    float s = 9;
    VDOT(a, b, 0, s);
    EXPECT_EQ(s, 0);
    // By now a holds the cross product, so the differences are 3 and -4.
    EXPECT_EQ(VDIST(2, a, std::array<float, 2>{7, -7}), 5);
    EXPECT_EQ(VDIST(0, a, b), 0);

    std::vector<int> words(3, 1);
    VECFIL(2, 7, words);
    EXPECT_EQ(words, (std::vector<int>{7, 7, 1}));
    // A negative count fills nothing.
    VECFL2(-1, 9, words);
    EXPECT_EQ(words[0], 7);
}

TEST(Vectors, LineThroughTwoPoints) {
    float slope = 0, intercept = 0;
    LINFIT(1, 5, 2, 4, slope, intercept);
    EXPECT_EQ(slope, 2);
    EXPECT_EQ(intercept, -3);
    LINFIT(1, 5, 2, 2, slope, intercept); // one above the other
    EXPECT_EQ(slope, 0);
    EXPECT_EQ(intercept, 3);
}

TEST(Vectors, MachineConstantsToTheBit) {
    const std::uint32_t bits[] = {0x00800001, 0x7F000000, 0x33800000, 0x34000000, 0x3E9A2099};
    // The first pattern is one step above 0x00800000, the smallest normal number, so a tolerance
    // would miss the difference.
    for (int i = 1; i <= 5; ++i) EXPECT_EQ(std::bit_cast<std::uint32_t>(MACHCN(i)), bits[i - 1]) << i;
    EXPECT_EXIT(MACHCN(6), ::testing::ExitedWithCode(1), "");
}
