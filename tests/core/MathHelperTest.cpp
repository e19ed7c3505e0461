/*
 * Pins down the number helpers: seeded and free random numbers, tolerant comparison, conversions,
 * curves, segment crossings and a box test. Nearly everything is a pure call with its expected
 * result beside it. Seeded results are compared exactly, so a change in the order of the
 * arithmetic or in its precision shows up here.
 */
#include <gtest/gtest.h>

#include "core/MathHelper.h"
#include "core/RandomHelper.h"
#include "engine/objects/SceneObject.h"

using namespace Orvane;

TEST(RandomHelper, SeededNumbersAreExact) {
    // Seed 1234 gives 2027, as the float case below shows, and 2027 % 100 is 27. A negative or too
    // large minimum answers -1, equal bounds answer that bound.
    struct {
        int32_t seed, max, min, result;
    } cases[] = {{1234, 100, 0, 27}, {5, 100, 0, 2}, {42, 10, 3, 9},   {7, 5, 6, -1},
                 {7, 5, -1, -1},     {7, 5, 5, 5},   {-500, 100, 3, 3}};
    for (auto& c : cases) EXPECT_EQ(RandomHelper::RandomIntA(c.seed, c.max, c.min), c.result) << c.seed << ' ' << c.max;
    EXPECT_EQ(RandomHelper::RandomIntA(99999999, 999, 0), 999980000 % 999);    // as a float it has nine digits
    EXPECT_EQ(RandomHelper::RandomFloatA(1234, 1, 0), 2027 * 0.0001f);
    EXPECT_EQ(RandomHelper::RandomFloatA(1, 0, 1), -0.0001f);
}

TEST(RandomHelper, StaysWithinItsRange) {
    bool seen[3] = {};
    for (int i = 0; i < 200; ++i) {
        // The upper bound comes first and is excluded: 2, 3 and 4 may appear. Missing one of them
        // in 200 draws is practically impossible.
        int value = RandomHelper::RandomInt(5, 2);
        ASSERT_TRUE(value >= 2 && value < 5);
        seen[value - 2] = true;
        float real = RandomHelper::RandomFloat(1, -1);
        ASSERT_TRUE(real >= -1 && real < 1);
    }
    EXPECT_TRUE(seen[0] && seen[1] && seen[2]);
    EXPECT_EQ(RandomHelper::RandomInt(3, 3), 3);
    EXPECT_EQ(RandomHelper::RandomFloat(1, 2), 1);
}

TEST(MathHelper, ComparesWithinATolerance) {
    EXPECT_TRUE(MathHelper::Vector3EqualNoY({0, 0, 0}, {0, 5, 0}, 0.0001f));
    EXPECT_FALSE(MathHelper::Vector3Equal({0, 0, 0}, {0, 5, 0}, 0.0001f));
    // The difference is exactly 0.5, and the tolerance itself no longer counts as equal.
    EXPECT_FALSE(MathHelper::FloatEqual(1, 1.5f, 0.5f));
    EXPECT_FALSE(MathHelper::FloatArrayEqual({1, 2}, {1}, 0.1f));
    EXPECT_TRUE(MathHelper::Vector3ArrayEqual({{1, 2, 3}}, {{1, 2, 3.01f}}, 0.1f));
}

TEST(MathHelper, ConvertsColoursAndArrays) {
    // Channels wrap like bytes: 256 becomes 0, and 511 becomes 255, which is 1. A wrong count of
    // numbers yields the default.
    EXPECT_EQ(MathHelper::ToColor({256, 511, 0, 255}), (Color{0, 1, 0, 1}));
    EXPECT_EQ(MathHelper::ToColor({1, 2, 3}), Color());
    // 0.5 * 255 is 127.5, cut to 127.
    EXPECT_EQ(MathHelper::Int4Array({1, 0.5f, 0, 1}), (std::vector<int32_t>{255, 127, 0, 255}));
    EXPECT_EQ(MathHelper::ToVector3({1, 2, 3, 4}), Vector3());
    EXPECT_FLOAT_EQ(MathHelper::PackColorToFloat(0, 1, 0, 0), 0.003921569f);
}

TEST(MathHelper, CurvesAndSegments) {
    Vector3 p0(0), p1(0, 4, 0), p2(4, 4, 0), p3(4, 0, 0);
    EXPECT_EQ(MathHelper::GetBezierPoint(p0, p1, p2, p3, -1), p0);
    EXPECT_EQ(MathHelper::GetBezierPoint(p0, p1, p2, p3, 2), p3);
    // (p0 + 3 * p1 + 3 * p2 + p3) / 8 gives x = 16 / 8 and y = 24 / 8.
    EXPECT_EQ(MathHelper::GetBezierPoint(p0, p1, p2, p3, 0.5f), Vector3(2, 3, 0));
    EXPECT_EQ(MathHelper::GetBezierVelocity(p0, p1, p2, p3, 0.5f), Vector3(6, 0, 0));

    Vector2 at;
    EXPECT_TRUE(MathHelper::LineSegmentsIntersection({0, 0}, {2, 2}, {0, 2}, {2, 0, 9}, at));
    EXPECT_EQ(at, Vector2(1, 1));
    EXPECT_TRUE(MathHelper::LineSegmentsIntersection({0, 0}, {1, 0}, {1, 0}, {1, 5, 0}, at));
    // Touching ends cross, but overlapping parallel segments have no single point to report.
    EXPECT_FALSE(MathHelper::LineSegmentsIntersection({0, 0}, {2, 0}, {1, 0}, {3, 0, 0}, at));
    // The lines would meet at x = 2, past the first segment's end at 1; the point is reset to
    // zero.
    EXPECT_FALSE(MathHelper::LineSegmentsIntersection({0, 0}, {1, 0}, {2, -1}, {2, 1, 0}, at));
    EXPECT_EQ(at, Vector2());
}

TEST(MathHelper, FindsWhatStandsInTheBox) {
    auto& box = SceneObject::Create("box")->transform;
    box.set_position({10, 0, 0});
    // The box lies ahead of its transform: 1 to the side and 4 ahead is still inside, 1.5 to the
    // side or 1 behind is not.
    struct {
        Vector3 at;
        bool isInside;
    } cases[] = {{{10, 0, 1}, true},     {{11.5f, 0, 1}, false}, {{10, -1.5f, 1}, false},
                 {{10, 1.5f, 1}, false}, {{10, 0, -1}, false},   {{9, 0.5f, 4}, true}};
    for (auto& c : cases)
        EXPECT_EQ(MathHelper::IsCollision(box, c.at, 1, 4, 2, 1), c.isInside) << c.at.x << ' ' << c.at.y;
}
