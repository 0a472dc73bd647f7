/*
 * Checks how parameters and points of plane curves are turned into each other, and the measures
 * GetScale and IsLongerThan. Single lines and arcs are prolonged beyond [0, 1], while polylines
 * and contours allow just a trace outside. After fixed cases with known results, RandomCurves
 * measures random curves at several scales against WalkAlong, which finds points independently by
 * adding up lengths. Its second test compares the nearest point with the result of a plain search
 * along the same curve.
 */
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

namespace
{

using namespace cadcam::vxGeometryEvaluator;

using Line = cadcam::vx2dLine<double>;
using Arc = cadcam::vx2dArc<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Contour = cadcam::vx2dContour<double>;
using Geometry = cadcam::vx2dGeometry<double>;

constexpr double Tolerance = 1e-12; // that of the lengths along a contour

void ExpectNear(const Point& actual, const Point& expected, double tolerance = Tolerance)
{
    EXPECT_NEAR(actual.x, expected.x, tolerance);
    EXPECT_NEAR(actual.y, expected.y, tolerance);
}

auto RaisesFrom(const char16_t* operation, const char16_t* message)
{
    // The expected text begins with the function that raises the error, so the tests also pin down
    // which step refuses the input.
    return tests::Raises(0, misc::vxstring(u"cadcam::vxGeometryEvaluator::") + operation + u": " + message);
}

TEST(vxGeometryEvaluator, ProlongsLinesAndArcs)
{
    // Parameter 2 goes twice the way from start to end: 1 + 2 * 1 = 3 and 1 + 2 * 2 = 5.
    EXPECT_EQ(GetPointFromParameter(Line({1, 1}, {2, 3}), 2), (Point{3, 5}));
    ExpectNear(GetPointFromParameter(Arc({0, 0}, 1, 0, 90), 2), {-1, 0});
    // Backwards on a clockwise arc means counterclockwise from its start, here by 90 degrees to
    // (0, 1).
    ExpectNear(GetPointFromParameter(Arc({0, 0}, 1, 0, -90), -1), {0, 1});
    EXPECT_EQ(GetProjectionPoint(Line({0, 0}, {1, 0}), {5, 1}), (Point{5, 0}));
    // A line without length has no direction to project on, so its single point is the answer.
    EXPECT_EQ(GetProjectionPoint(Line({2, 2}, {2, 2}), {5, 1}), (Point{2, 2}));
}

TEST(vxGeometryEvaluator, TakesTheNearerEndForPointsATraceBeyondAnArc)
{
    constexpr double Trace = 5e-11; // so far from the origin the point still counts as on the arc
    for (const double sweep : {90, 270, 359, -90, -270, -359})
    {
        const Arc arc({1000, 0}, 1, 0, sweep);
        // Counted in the direction of the sweep alone, a point just before the start is almost a
        // full turn away. With a sweep of 359 degrees that would be a parameter near 360 / 359,
        // but exactly 0 is expected.
        EXPECT_EQ(GetParameterFromPoint(arc, GetPointFromParameter(arc, -Trace)), 0) << sweep;
        EXPECT_EQ(GetParameterFromPoint(arc, GetPointFromParameter(arc, 1 + Trace)), 1) << sweep;
    }
    // The point lies at 270 degrees, three sweeps of 90 degrees from the start. Projection doesn't
    // stop at the ends of the arc.
    EXPECT_NEAR(GetProjectionPointParameter(Arc({0, 0}, 1, 0, 90), {0, -1}), 3, Tolerance);
}

TEST(vxGeometryEvaluator, TakesTheEndForParametersATraceOutside)
{
    const PolyLine polyLine({{0, 0}, {1e5, 0}, {1e5, 1e5}});
    const Contour contour(polyLine);
    for (const Geometry* const curve : std::initializer_list<const Geometry*>{&polyLine, &contour})
    {
        // The whole length is 2e5, so this parameter lies 1e-7 before the start. What counts as a
        // trace is therefore measured in the parameter and not in the length.
        EXPECT_EQ(GetPointFromParameter(*curve, -5e-13), (Point{0, 0}));
        EXPECT_EQ(GetPointFromParameter(*curve, 1 + 5e-13), (Point{1e5, 1e5}));
    }

    Contour withShortPart;
    withShortPart.PushBack(Contour(std::vector<Point>{{0, 0}, {0.01, 0}}));
    withShortPart.PushBack(Line({0.01, 0}, {1, 0}));
    // The parameter ends 5e-13 behind the nested contour of length 0.01. As a share of that short
    // part it is 5e-11, a hundred times more than in the whole contour.
    ExpectNear(GetPointFromParameter(withShortPart, 0.01 + 5e-13), {0.01, 0});
}

TEST(vxGeometryEvaluator, StartsAtTheStartOfWhatIsClosed)
{
    const PolyLine triangle({{0, 0}, {1, 0}, {0, 1}, {0, 0}});
    // Start and end are the same point, so 0 and 1 would both fit; the smaller one is expected.
    EXPECT_EQ(GetParameterFromPoint(triangle, {0, 0}), 0);
    EXPECT_EQ(GetParameterFromPoint(Arc({0, 0}, 1, 0, -360), {1, 0}), 0);
}

TEST(vxGeometryEvaluator, PassesElementsWithoutLength)
{
    Contour contour;
    // Elements without length at the start and in the middle add nothing to the total of 2, and a
    // way divided by their length would have no meaning.
    contour.PushBack(cadcam::vx2dPoint<double>(0, 0));
    contour.PushBack(Line({0, 0}, {1, 0}));
    contour.PushBack(Line({1, 0}, {1, 0}));
    contour.PushBack(Line({1, 0}, {2, 0}));
    ExpectNear(GetPointFromParameter(contour, 1e-13), {0, 0});
    ExpectNear(GetPointFromParameter(contour, 0.5), {1, 0});
    EXPECT_NEAR(GetParameterFromPoint(contour, {1e-13, 0}), 0, Tolerance);
    EXPECT_NEAR(GetParameterFromPoint(contour, {1, 0}), 0.5, Tolerance);

    Contour withGaps(std::vector<Point>{{0, 0}, {1, 0}});
    withGaps.PushBack(Line({5, 5}, {5, 5}));
    withGaps.PushBack(Line({9, 0}, {9, 3}));
    // The point is reached after a length of 1 out of 1 + 0 + 3 = 4. The gaps between the elements
    // don't count as length.
    EXPECT_EQ(GetParameterFromPoint(withGaps, {5, 5}), 0.25);
}

TEST(vxGeometryEvaluator, RefusesWhatItCannotMeasure)
{
    constexpr auto NoLength = u"Impossible to evaluate zero-length geometry.";
    const Line dot({1, 2}, {1, 2});
    // Asked as a line, the dot still answers for a parameter within [0, 1], as its ends agree;
    // prolonging it to 2 is refused.
    EXPECT_EQ(GetPointFromParameter(dot, 0.5), (Point{1, 2}));
    EXPECT_EQ(GetParameterFromPoint(dot, {1, 2}), 0);
    EXPECT_THAT([&] { (void)GetPointFromParameter(dot, 2); }, RaisesFrom(u"GetPointFromParameter", NoLength));

    const cadcam::vx2dPoint<double> point(1, 2);
    const Contour empty;
    // Asked as a general geometry, the same dot is refused even for parameter 0, like a point and
    // an empty contour.
    for (const Geometry* const curve : std::initializer_list<const Geometry*>{&dot, &point, &empty})
    {
        EXPECT_THAT([&] { (void)GetPointFromParameter(*curve, 0); }, RaisesFrom(u"GetPointFromParameter", NoLength));
        EXPECT_THAT([&] { (void)GetParameterFromPoint(*curve, {1, 2}); },
                    RaisesFrom(u"GetParameterFromPoint", NoLength));
    }

    const PolyLine polyLine({{0, 0}, {1, 0}, {1, 1}});
    const Contour contour(polyLine);
    constexpr auto OutOfRange = u"Param should be within [0, 1] range";
    EXPECT_THAT([&] { (void)GetPointFromParameter(polyLine, 1.1); },
                RaisesFrom(u"GetPolyPointFromParameterFromStartOrEndTemplate", OutOfRange));
    EXPECT_THAT([&] { (void)GetPointFromParameter(contour, 1.1); },
                RaisesFrom(u"GetContPointFromParameterFromEndTemplate", OutOfRange));
    // Contours are walked from the nearer end: the error for -0.1 names the walk from the start,
    // that for 1.1 the walk from the end.
    EXPECT_THAT([&] { (void)GetPointFromParameter(contour, -0.1); },
                RaisesFrom(u"GetContPointFromParameterFromStartTemplate", OutOfRange));

    constexpr auto NotOnIt = u"Point is not on the given geometry.";
    // Only 1e-11 off, but with coordinates up to 1 that is already too far.
    const Point beside = {0.5, 1e-11};
    EXPECT_THAT([&] { (void)GetParameterFromPoint(Line({0, 0}, {1, 0}), beside); },
                RaisesFrom(u"GetParameterFromPointTemplate", NotOnIt));
    EXPECT_THAT([&] { (void)GetParameterFromPoint(polyLine, beside); },
                RaisesFrom(u"GetPolyLengthFromStartOrEndToPointTemplate", NotOnIt));
    EXPECT_THAT([&] { (void)GetParameterFromPoint(contour, beside); },
                RaisesFrom(u"GetContourLengthFromStartToPointTemplate", NotOnIt));
    EXPECT_TRUE(IsPointOnGeometry(Line({0, 1000}, {1, 1000}), {0.5, 1000 + 1e-10}, 1e-12)); // more room far out
}

TEST(GetScale, IsTheLargestCoordinateInReach)
{
    Contour contour;
    EXPECT_EQ(cadcam::GetScale(contour), 0);
    contour.PushBack(Line({1, 2}, {-4, 3}));
    EXPECT_EQ(cadcam::GetScale(contour), 4);
    // The arc of one degree stays near (-1, 1), yet the whole circle counts: 3 + 2 = 5.
    contour.PushBack(Arc({-3, 1}, 2, 0, 1));
    EXPECT_EQ(cadcam::GetScale(contour), 5);
    contour.PushBack(PolyLine({{0, 0}, {0, -6}}));
    EXPECT_EQ(cadcam::GetScale(contour), 6);
}

TEST(IsLongerThan, ComparesTheWholeLength)
{
    const Contour corner(std::vector<Point>{{0, 0}, {1, 0}, {1, 1}});
    // The ends are only about 1.41 apart, so 1.5 is exceeded by the sum of both lines and not by
    // the straight distance.
    EXPECT_TRUE(cadcam::IsLongerThan(corner, 1.5));
    EXPECT_FALSE(cadcam::IsLongerThan(corner, 2));
    // An empty contour isn't longer than anything, not even than a negative length.
    EXPECT_FALSE(cadcam::IsLongerThan(Contour(), -1));
}

/// The point after some way along the contour, found without the code under test.
Point WalkAlong(const Contour& contour, double way)
{
    for (const auto& element : contour.GetElements())
    {
        const double length = element->GetLength();
        // The last element takes whatever is left, even if rounding makes the way slightly longer
        // than the contour.
        if (way > length && element != contour.GetElements().back())
        {
            way -= length;
            continue;
        }
        if (const auto* const arc = dynamic_cast<const Arc*>(&*element))
        {
            // An arc of length way spans way / radius radians; the sign of the sweep decides on
            // which side it turns.
            const double turn = std::copysign(way / arc->GetRadius(), arc->GetSweepAngle());
            const double angle = arc->GetStartAngle() * std::numbers::pi / 180 + turn;
            return arc->GetCenter() + arc->GetRadius() * Point{std::cos(angle), std::sin(angle)};
        }
        // Everything but an arc is taken as straight between its ends, so nested contours and bent
        // polylines don't belong here. The element also needs a length, or this divides by zero.
        return element->GetStartPoint() + way / length * (element->GetEndPoint() - element->GetStartPoint());
    }
    return {};
}

class RandomCurves : public testing::TestWithParam<double>
{
protected:
    /// Hands over lines, arcs and contours, each as a contour.
    template <class Function>
    void ForEachContour(int count, Function function)
    {
        // Stops at the first failure, so that the trace names one curve instead of thousands.
        for (int index = 0; index < count && !HasFailure(); ++index)
        {
            SCOPED_TRACE(testing::Message() << "number " << index << " at scale " << m_curves.GetScale());
            Contour contour;
            if (index % 2 == 0)
                contour.PushBack(m_curves.MakeArc());
            else
                contour = m_curves.MakeContour(1 + m_curves.Choose(6));
            function(contour);
        }
    }

    tests::PlaneCurves m_curves{1, GetParam()};
};

TEST_P(RandomCurves, AreMeasuredAlongTheirLength)
{
    // Lengths along contours have an absolute tolerance, the rest is rounding.
    const double tolerance = 2 * Tolerance + 1e-14 * GetParam();
    ForEachContour(5000,
                   [&](const Contour& contour)
                   {
                       const double length = contour.GetLength();
                       // Both ends, places a trace inside them and the middle are chosen on
                       // purpose, as random numbers would hardly hit them. Choose has to stay
                       // below the number of entries.
                       const double parameter = std::array{
                           0.0, 1e-13, 0.25, 0.5, 1 - 1e-13, 1.0, m_curves.MakeNumber(0, 1)}[m_curves.Choose(7)];
                       const Point point = GetPointFromParameter(contour, parameter);
                       ExpectNear(point, WalkAlong(contour, parameter * length), tolerance);

                       // Another parameter is right, too, where the contour crosses itself.
                       const double found = GetParameterFromPoint(contour, point);
                       ExpectNear(GetPointFromParameter(contour, found), point, tolerance);
                   });
}

TEST_P(RandomCurves, AreNearestWhereNoOtherPointIsNearer)
{
    constexpr int Steps = 500;
    ForEachContour(500,
                   [&](const Contour& contour)
                   {
                       const Point point = m_curves.MakePoint();
                       const auto nearest = cadcam::vxMinSquaredDistance::Calculate(point, contour);

                       const double length = contour.GetLength();
                       // Clamping lets the search step over the ends without leaving the contour.
                       const auto getDistance = [&](double way)
                       { return GetLength(WalkAlong(contour, std::clamp(way, 0.0, length)) - point); };
                       double best = 0;
                       double step = length / Steps;
                       // The coarse pass takes the best of 501 evenly spaced places, so that the
                       // refinement starts near the overall minimum and not at some other dip.
                       for (int index = 0; index <= Steps; ++index)
                           if (getDistance(index * step) < getDistance(best))
                               best = index * step;
                       // Each round tries one step to both sides and then halves it, about 45
                       // times until it is lost in rounding.
                       for (; step > 1e-16 * length; step /= 2)
                           for (const double way : {best - step, best + step})
                               if (getDistance(way) < getDistance(best))
                                   best = std::clamp(way, 0.0, length);

                       const double tolerance = 1e-14 * GetParam();
                       // Distances are compared rather than places, because two places may be
                       // equally near.
                       EXPECT_NEAR(std::sqrt(nearest.squaredDistance), getDistance(best), tolerance);
                       EXPECT_NEAR(GetLength(nearest.point - point), std::sqrt(nearest.squaredDistance), tolerance);
                       // The parameter belongs to the named element and not to the whole contour.
                       const Geometry& element = *contour.GetElements()[nearest.element];
                       ExpectNear(GetPointFromParameter(element, nearest.parameter), nearest.point, tolerance);
                   });
}

INSTANTIATE_TEST_SUITE_P(Scales, RandomCurves, testing::Values(1e-6, 1, 1000, 1e5));

} // namespace
