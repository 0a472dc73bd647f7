/*
 * Checks the arc given by centre, radius, start angle and sweep in degrees, where a negative sweep
 * runs clockwise. Many comparisons are exact on purpose, since neighbouring curves have to share
 * their end points bit for bit. Much of it concerns arcs that were reversed, because setters,
 * offset and end points must then work with the reversed values. The rest covers the limits of the
 * values, the construction from given end points, the bounding box and the length.
 */
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/codes.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <limits>
#include <numbers>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Point = cadcam::vxTPoint2d<double>;
using Box = cadcam::vx2dBoundingBox<double>;

constexpr double Tolerance = 1e-15; // a few units in the last place of 1

void ExpectNear(const Point& actual, const Point& expected)
{
    EXPECT_NEAR(actual.x, expected.x, Tolerance);
    EXPECT_NEAR(actual.y, expected.y, Tolerance);
}

// Exact, as angles must come back just as they were given.
void ExpectAngles(const Arc& arc, double start, double sweep)
{
    EXPECT_EQ(arc.GetStartAngle(), start);
    EXPECT_EQ(arc.GetSweepAngle(), sweep);
}

// Takes a copy, so a test can reverse an arc in the middle of an expression and keep the original.
Arc Reversed(Arc arc)
{
    arc.Reverse();
    return arc;
}

// Plain std::cos gives about 6e-17 for a quarter turn instead of 0. Five times that, added to the
// centre's 1, would already change the last bit and fail here.
TEST(vx2dArc, EndsExactlyOnQuarterTurns)
{
    const struct
    {
        double start = 0;
        double sweep = 0;
        Point startPoint;
        Point endPoint;
    } cases[] = {
        {0, 90, {6, 2}, {1, 7}},
        {270, 180, {1, -3}, {1, 7}}, // past a full turn
        {90, -180, {1, 7}, {1, -3}}, // past 0
        {0, 360, {6, 2}, {6, 2}},
        {90, -360, {1, 7}, {1, 7}},
    };
    for (const auto& [start, sweep, startPoint, endPoint] : cases)
    {
        const Arc arc({1, 2}, 5, start, sweep);
        EXPECT_EQ(arc.GetStartPoint(), startPoint) << start << ", " << sweep;
        EXPECT_EQ(arc.GetEndPoint(), endPoint) << start << ", " << sweep;
    }
}

// The arc goes from angle to angle - 2 * angle = -angle, the mirror image below the x axis. Both
// ends must match to the last bit.
TEST(vx2dArc, EndsAtMirroredPointsForMirroredAngles)
{
    for (int angle = 1; angle < 180; ++angle)
    {
        const Arc arc({0, 0}, 1, angle, -2 * angle);
        EXPECT_EQ(arc.GetEndPoint(), (Point{arc.GetStartPoint().x, -arc.GetStartPoint().y})) << angle;
    }
}

TEST(vx2dArc, RunsTheOtherWayWhenReversed)
{
    const Arc arc({0, 0}, 1, 350, 20);
    const Arc reversed = Reversed(arc);
    // The old end, 350 + 20 = 370, is brought back into one turn and becomes the start at 10.
    ExpectAngles(reversed, 10, -20);
    EXPECT_TRUE(reversed.IsClockwise());
    EXPECT_EQ(reversed.GetStartPoint(), arc.GetEndPoint());
    EXPECT_EQ(reversed.GetEndPoint(), arc.GetStartPoint());
    EXPECT_EQ(reversed.GetLength(), arc.GetLength());
    EXPECT_EQ(reversed.GetBoundingBox(), arc.GetBoundingBox());

    const Arc odd({0, 0}, 1, 0.1, 0.2); // 0.1 + 0.2 - 0.2 is not 0.1
    // Reversing twice must restore the exact angles, so the start can't simply be calculated back
    // from the end.
    ExpectAngles(Reversed(Reversed(odd)), 0.1, 0.2);
    ExpectAngles(Reversed(Arc({0, 0}, 1, 0.1, 360)), 0.1, -360); // nor is 0.1 + 360 - 360
}

// A setter on a reversed arc changes one value and keeps the others as they are after reversing,
// not as they were given at first.
TEST(vx2dArc, KeepsTheOtherValuesWhenOneIsSet)
{
    Arc withSweep = Reversed(Arc({0, 0}, 1, 350, 20));
    // The start stays at 10, the start of the reversed arc, and does not fall back to 350.
    withSweep.SetSweepAngle(30);
    ExpectAngles(withSweep, 10, 30);

    Arc withStart = Reversed(Arc({0, 0}, 1, 350, 20));
    withStart.SetStartAngle(0);
    ExpectAngles(withStart, 0, -20);
    EXPECT_EQ(withStart.GetStartPoint(), (Point{1, 0}));

    Arc withRadius = Reversed(Arc({0, 0}, 1, 0, 90));
    // The reversed arc runs from 90 to 0 degrees, so with radius 2 it starts at (0, 2). The end
    // points must follow the new radius.
    withRadius.SetRadius(2);
    ExpectAngles(withRadius, 90, -90);
    EXPECT_EQ(withRadius.GetStartPoint(), (Point{0, 2}));
    EXPECT_EQ(withRadius.GetEndPoint(), (Point{2, 0}));

    Arc circle = Reversed(Arc({0, 0}, 1, 0, 360));
    circle.SetStartAngle(90);
    ExpectAngles(circle, 90, -360);
}

// The ends of the ranges are allowed themselves: 360 as start, -360 as sweep, 0 and 1e308 as
// radius.
TEST(vx2dArc, RefusesValuesOutOfRange)
{
    using Exception = misc::vxRangeException<double>;
    Arc arc = Reversed(Arc({0, 0}, 1, 350, 20));
    EXPECT_THROW(arc.SetRadius(-0.1), Exception);
    EXPECT_THROW(arc.SetStartAngle(360.5), Exception);
    EXPECT_THROW(arc.SetSweepAngle(-361), Exception);
    // Every comparison with NaN is false, so a check that only asks whether a value is too small
    // or too large would let it pass.
    EXPECT_THROW(arc.SetSweepAngle(std::numeric_limits<double>::quiet_NaN()), Exception);
    EXPECT_THROW(Arc({0, 0}, 1.1e308, 0, 0), Exception);
    // The failed calls must leave the arc as it was.
    EXPECT_EQ(arc.GetRadius(), 1);
    ExpectAngles(arc, 10, -20);

    EXPECT_NO_THROW(Arc({0, 0}, 0, 360, -360));
    EXPECT_NO_THROW(Arc({0, 0}, 1e308, 0, 0));
}

// The given ends are 1e-13 off the calculated ones, (1, 0) and (0, 1), and are kept unchanged,
// also by Reverse.
TEST(vx2dArc, KeepsGivenEndPointsBitForBit)
{
    const Point start{1 + 1e-13, 0};
    const Point end{-1e-13, 1};
    EXPECT_EQ(Arc({0, 0}, 1, 0, 90, start, end).GetStartPoint(), start);
    EXPECT_EQ(Reversed(Arc({0, 0}, 1, 0, 90, start, end)).GetStartPoint(), end);
    EXPECT_EQ(Arc({0, 0}, start, end, false).GetEndPoint(), end);

    // At radius 1, a deviation of 1e-13 is accepted and one of 1e-11 refused, so the limit for
    // double lies in between. For float, 1e-5 is too much.
    EXPECT_THAT([&] { Arc({0, 0}, 1, 0, 90, start, {0, 1 + 1e-11}); },
                tests::Raises(0, u"cadcam::vx2dArc<double>::vx2dArc: Arc end points are in conflict with other data."));
    EXPECT_THAT([] { cadcam::vx2dArc<float>({0, 0}, 1, 0, 90, {1, 0}, {0, 1.00001F}); },
                tests::Raises(0, u"cadcam::vx2dArc<float>::vx2dArc: Arc end points are in conflict with other data."));
    EXPECT_THAT(
        [&] { Arc({0, 0}, start, {0, 1.1}, false); },
        tests::Raises(0, u"Provided start/end points to Arc constructor are in different distance from center."));
}

// The direction decides which way round the arc goes: from (2, 0) to (0, 2) it is 90 degrees
// counterclockwise or 270 clockwise. If both points are the same, the result is no sweep at all
// counterclockwise but a full turn clockwise.
TEST(vx2dArc, LeadsFromPointToPointInTheGivenDirection)
{
    const struct
    {
        Point start;
        Point end;
        bool isClockwise = false;
        double startAngle = 0;
        double sweepAngle = 0;
    } cases[] = {
        {{2, 0}, {0, 2}, false, 0, 90},
        {{2, 0}, {0, 2}, true, 0, -270},
        {{0, 2}, {2, 0}, false, 90, 270},
        {{0, 2}, {2, 0}, true, 90, -90},
        {{0, 2}, {0, 2}, false, 90, 0},
        {{0, 2}, {0, 2}, true, 90, -360},
        {{-2, 0}, {2, 0}, true, 180, -180},
    };
    for (const auto& [start, end, isClockwise, startAngle, sweepAngle] : cases)
    {
        const Arc arc({0, 0}, start, end, isClockwise);
        ExpectAngles(arc, startAngle, sweepAngle);
        EXPECT_EQ(arc.GetRadius(), 2);
    }
}

// Besides the two ends, the box must hold every quarter turn on the way. From 10 degrees by -100
// the arc passes 0, so the box reaches x = 1, and its top is the start at sin(10°).
TEST(vx2dArc, IsEnclosedByItsBox)
{
    const double diagonal = std::numbers::sqrt2 / 2;
    const struct
    {
        double start = 0;
        double sweep = 0;
        Box box;
    } cases[] = {
        {45, 90, {{-diagonal, diagonal}, {diagonal, 1}}},
        {45, 360, {{-1, -1}, {1, 1}}},
        {315, 90, {{diagonal, -diagonal}, {1, diagonal}}},
        {45, -90, {{diagonal, -diagonal}, {1, diagonal}}},
        {10, -100, {{0, -1}, {1, std::sin(std::numbers::pi / 18)}}},
        {90, 90, {{-1, 0}, {0, 1}}},
    };
    for (const auto& [start, sweep, expected] : cases)
    {
        SCOPED_TRACE(start);
        const Box box = Arc({0, 0}, 1, start, sweep).GetBoundingBox();
        ExpectNear(box.min, expected.min);
        ExpectNear(box.max, expected.max);
    }
}

// Positive in either direction: a full turn of radius 3 is 6 pi, and 60 degrees of it are a sixth
// of that.
TEST(vx2dArc, HasTheLengthOfItsSweep)
{
    EXPECT_DOUBLE_EQ(Arc({7, 8}, 3, 30, -360).GetLength(), 6 * std::numbers::pi);
    EXPECT_DOUBLE_EQ(Arc({7, 8}, 3, 30, 60).GetLength(), std::numbers::pi);
}

// Left of a counterclockwise arc is its centre, so an offset of 2 shrinks the radius from 5 to 3;
// left of a clockwise one is outside, which gives 7. An offset of 8 passes the centre: 5 - 8 = -3
// becomes a radius of 3 with the start turned by 180 degrees, and the sweep stays.
TEST(vx2dArc, IsOffsetToItsLeft)
{
    const struct
    {
        Arc arc;
        double distance;
        Arc expected;
    } cases[] = {
        {Arc({1, 2}, 5, 0, 90), 2, Arc({1, 2}, 3, 0, 90)},
        {Arc({1, 2}, 5, 0, -90), 2, Arc({1, 2}, 7, 0, -90)},
        {Reversed(Arc({1, 2}, 5, 0, 90)), 2, Arc({1, 2}, 7, 90, -90)},
        {Arc({1, 2}, 5, 0, 90), 8, Arc({1, 2}, 3, 180, 90)},     // beyond the centre
        {Arc({1, 2}, 5, 90, -360), 2, Arc({1, 2}, 7, 90, -360)}, // a full circle keeps its start and direction
        {Arc({1, 2}, 5, 0, 90), 5, Arc({1, 2}, 0, 0, 90)},
    };
    for (const auto& [arc, distance, expected] : cases)
    {
        Arc moved = arc;
        moved.Offset(distance);
        EXPECT_EQ(moved.GetRadius(), expected.GetRadius());
        ExpectAngles(moved, expected.GetStartAngle(), expected.GetSweepAngle());
        ExpectNear(moved.GetStartPoint(), expected.GetStartPoint());
        ExpectNear(moved.GetEndPoint(), expected.GetEndPoint());
    }

    // An offset may end at radius 0, as in the last case above, but can't begin there.
    Arc dot({1, 2}, 0, 0, 90);
    EXPECT_THAT([&] { dot.Offset(1); }, tests::Raises(cadcam::codes::NullVector));
}

} // namespace
