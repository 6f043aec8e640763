/*
 * Checks the arithmetic of grid points: comparing, dividing and printing them, and finding the
 * centre and turn of a small group.
 */
#include "dungeon/point.h"

#include <gtest/gtest.h>

namespace Tessar {
namespace {

TEST(PointTest, ComparesBothCoordinatesAtOnce) {
    Point a{1, 2}, b{2, 1};
    // 1 < 2 but 2 > 1, so the points have no order and all four comparisons are false.
    EXPECT_FALSE(a > b || a < b || a >= b || a <= b);
    EXPECT_TRUE((a >= Point{0, 2}) && !(a > Point{0, 2}));
    // Division drops the fraction towards zero: -7 / 2 is -3, not -4.
    EXPECT_EQ((Point{-7, 5} / 2), (Point{-3, 2}));
    EXPECT_EQ((Point{3, -1}.ToString()), "[3,-1]");
}

TEST(PointTest, FindsTheMiddleAndTurnOfGroups) {
    using platform::Vector2;
    // `turned` is `corner` rotated half way round (0.5, 0.5), point by point. The centre is that
    // of the enclosing square; the mean of three corners would be a third.
    const Point corner[] = {{0, 0}, {1, 0}, {0, 1}}, turned[] = {{1, 1}, {0, 1}, {1, 0}};
    const Point square[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}}, many[5] = {};
    for (auto group : {std::span<const Point>(corner), std::span<const Point>(square)})
        EXPECT_EQ(Point::GetCentre(group), Vector2(0.5f, 0.5f));
    // Five points are no group it knows, which gives zero.
    EXPECT_EQ(Point::GetCentre(many), Vector2(0, 0));
    EXPECT_EQ(Point::GetThreeRotate(corner, {0.5f, 0.5f}), 0);
    EXPECT_EQ(Point::GetThreeRotate(turned, {0.5f, 0.5f}), 180);
}

} // namespace
} // namespace Tessar
