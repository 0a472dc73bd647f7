/*
 * Builds arcs and circles from three points, and arcs that join two lines, then compares centre,
 * radius and angles with values worked out by hand. Input that allows no arc ends in one of two
 * ways: some functions raise an error with a fixed message, others return an empty result. Angles
 * are in degrees, and a negative sweep runs clockwise.
 */
#include <cadcam/curves/making/arcs.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <tuple>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

constexpr double Tolerance = 1e-14; // some units in the last place of the coordinates

void ExpectNear(const Point& actual, const Point& expected)
{
    EXPECT_NEAR(actual.x, expected.x, Tolerance);
    EXPECT_NEAR(actual.y, expected.y, Tolerance);
}

TEST(arcs, RunThroughThreePoints)
{
    // The order of the points decides the direction. From (0, 1) over (-1, 0) to (1, 0) the arc
    // goes the long way round, from 90 by 270 degrees. If the first and third points are the same,
    // the second lies opposite and the result is a full circle.
    const struct
    {
        Point p1;
        Point p2;
        Point p3;
        Point centre;
        double radius;
        double startAngle;
        double sweepAngle;
    } cases[] = {
        {{1, 0}, {0, 1}, {-1, 0}, {0, 0}, 1, 0, 180},
        {{-1, 0}, {0, 1}, {1, 0}, {0, 0}, 1, 180, -180},
        {{0, 1}, {-1, 0}, {1, 0}, {0, 0}, 1, 90, 270},
        {{1, 0}, {3, 0}, {1, 0}, {2, 0}, 1, 0, 360}, // begins opposite to the point
    };
    for (const auto& [p1, p2, p3, centre, radius, startAngle, sweepAngle] : cases)
    {
        const Arc arc = cadcam::CreateArcThroughThreePoints(p1, p2, p3);
        ExpectNear(arc.GetCenter(), centre);
        EXPECT_NEAR(arc.GetRadius(), radius, Tolerance);
        // Angles run up to 360, so their margin is that much wider than the one for coordinates
        // near 1.
        EXPECT_NEAR(arc.GetStartAngle(), startAngle, 360 * Tolerance);
        EXPECT_NEAR(arc.GetSweepAngle(), sweepAngle, 360 * Tolerance);
        // The full circle starts at (3, 0) rather than at p1, so its ends can't be compared with
        // the given points.
        if (p1 != p3)
        {
            EXPECT_EQ(arc.GetStartPoint(), p1);
            EXPECT_EQ(arc.GetEndPoint(), p3);
        }
    }
}

TEST(arcs, NeedPointsThatBend)
{
    EXPECT_THAT([] { std::ignore = cadcam::CreateArcThroughThreePoints({1, 2}, {1, 2}, {3, 4}); },
                tests::Raises(0, "Impossible to create arc through three points where some points coincide."));
    EXPECT_THAT([] { std::ignore = cadcam::CreateArcThroughThreePoints({0, 0}, {1, 1}, {3, 3}); },
                tests::Raises(0, "GetCircleCenter trough tree points failed."));
}

TEST(arcs, BecomeLinesWhenThePointsHardlyBend)
{
    // A middle point on the line but outside the ends gives no curve at all, as neither a line
    // between the ends nor an arc would run through it.
    const struct
    {
        Point p2;
        bool isLine;
    } cases[] = {
        {{1, 0}, true},     // between the others
        {{3, 0}, false},    // outside
        {{1, 1e-4}, true},  // a radius of 5000
        {{1, 1e-13}, true}, // no bend at all but for rounding
    };
    for (const auto& [p2, isLine] : cases)
    {
        const auto curve = cadcam::CreateCurveThroughThreePoints({0, 0}, p2, {2, 0});
        ASSERT_EQ(bool(curve), isLine) << p2.x << ", " << p2.y;
        if (isLine)
        {
            ASSERT_TRUE(dynamic_cast<const Line*>(curve.Get()));
            EXPECT_EQ(curve->GetStartPoint(), Point());
            EXPECT_EQ(curve->GetEndPoint(), (Point{2, 0}));
        }
    }
    // Here the radius is (1 + 0.01) / 0.2 = 5.05, a clear bend. Equal ends with another point
    // between give an arc too, but three equal points give nothing.
    EXPECT_TRUE(dynamic_cast<const Arc*>(cadcam::CreateCurveThroughThreePoints({0, 0}, {1, 0.1}, {2, 0}).Get()));
    EXPECT_TRUE(dynamic_cast<const Arc*>(cadcam::CreateCurveThroughThreePoints({0, 0}, {1, 0}, {0, 0}).Get()));
    EXPECT_FALSE(cadcam::CreateCurveThroughThreePoints({1, 1}, {1, 1}, {1, 1}));
}

TEST(arcs, LieOnTheCircleOfTheirPoints)
{
    const auto circle = cadcam::CalculateCircleThroughPoints({0, 0}, {2, 0}, {1, 1});
    ASSERT_TRUE(circle);
    ExpectNear(circle->centre, {1, 0});
    EXPECT_NEAR(circle->radius, 1, Tolerance);

    // The centre (1, 5) is 5 away from each point: 4 across and 3 down to the outer two, 5
    // straight up to the middle one.
    const auto uneven = cadcam::CalculateCircleThroughPoints({5, 2}, {1, 10}, {-3, 2});
    ASSERT_TRUE(uneven);
    ExpectNear(uneven->centre, {1, 5});
    EXPECT_NEAR(uneven->radius, 5, Tolerance);

    EXPECT_FALSE(cadcam::CalculateCircleThroughPoints({0, 0}, {1, 1}, {3, 3}));
    EXPECT_FALSE(cadcam::CalculateCircleThroughPoints({1, 2}, {1, 2}, {3, 4}));
}

TEST(arcs, JoinLinesSmoothly)
{
    const Line right({0, 0}, {10, 0});
    const Line up({11, 1}, {11, 10});
    // The centre lies where the perpendiculars at the two joints cross: x = 10 from the end of the
    // first line and y = 1 from the start of the second. For lines there and back these coincide,
    // and the centre is halfway between the joints.
    const struct
    {
        Line line1;
        Line line2;
        std::optional<Point> centre;
        bool allowClockwise;
        Point expectedCentre;
        double startAngle;
        double sweepAngle;
    } cases[] = {
        {right, up, std::nullopt, true, {10, 1}, 270, 90},
        {right, up, Point{10, 1}, true, {10, 1}, 270, 90},
        {right, Line({11, -1}, {11, -10}), std::nullopt, true, {10, -1}, 90, -90},
        {right, Line({11, -1}, {11, -10}), std::nullopt, false, {10, -1}, 0, 90},
        {right, Line({10, 2}, {0, 2}), std::nullopt, true, {10, 1}, 270, 180}, // there and back
    };
    for (const auto& [line1, line2, centre, allowClockwise, expectedCentre, startAngle, sweepAngle] : cases)
    {
        const auto arc = cadcam::CreateTangentArc(line1, line2, 1, 1e-12, centre, allowClockwise);
        ASSERT_TRUE(arc);
        ExpectNear(arc->GetCenter(), expectedCentre);
        EXPECT_NEAR(arc->GetStartAngle(), startAngle, 360 * Tolerance);
        EXPECT_NEAR(arc->GetSweepAngle(), sweepAngle, 360 * Tolerance);
        // An arc that may not run clockwise is built from the other end, from line2 to line1. The
        // turn downwards then starts at 0 and sweeps 90 instead of starting at 90 and sweeping
        // -90.
        EXPECT_EQ(arc->GetStartPoint(), allowClockwise ? line1.GetEndPoint() : line2.GetStartPoint());
        EXPECT_EQ(arc->GetEndPoint(), allowClockwise ? line2.GetStartPoint() : line1.GetEndPoint());
    }
    // Lines that already touch need no arc when the radius is 0, so the result is empty.
    EXPECT_FALSE(cadcam::CreateTangentArc(right, Line({10, 0}, {10, 5}), 0, 1e-12, std::nullopt, true));
}

TEST(arcs, AreNotMadeBetweenLinesThatNoneTouches)
{
    const auto joining = [](const Line& line2, double radius)
    {
        // Captures by value, because the parameters are gone by the time the matcher calls the
        // inner function.
        return [=]
        { std::ignore = cadcam::CreateTangentArc(Line({0, 0}, {10, 0}), line2, radius, 1e-12, std::nullopt, true); };
    };
    // Three ways to fail in turn. The perpendiculars x = 10 and x = 11 never cross. The centre
    // (10, 2) is 2 away from one joint but 1 from the other. The centre (10, 1) is 1 away from
    // both, but a radius of 2 was asked for.
    EXPECT_THAT(joining(Line({11, 0}, {20, 0}), 1), tests::Raises(0, "Arc creator - the center cannot be computed"));
    EXPECT_THAT(joining(Line({11, 2}, {11, 9}), 1), tests::Raises(0, "Arc creator - computed radii are different"));
    EXPECT_THAT(joining(Line({11, 1}, {11, 9}), 2),
                tests::Raises(0, "Arc creator - calculated and given radii are different"));
}

} // namespace
