/*
 * Checks the functions that find where plane curves meet: GetIntersections with points and
 * parameters, IsIntersect with a plain yes or no, and their relatives for polylines, points and
 * infinite lines. Tables of cases worked out by hand go through ExpectIntersections, which asks in
 * both orders and holds the list against IsIntersect. Random curves are compared with a slow
 * search that walks along one curve and gives up on pairs whose answer hangs on rounding. Contours
 * are compared with the meetings of their single elements. Parameters run from 0 at a curve's
 * start to 1 at its end; only prolonged lines give values outside that range.
 */
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/errors/codes.h>

#include <cadcam/curves/making/vx2dTranslator.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <tuple>

namespace cadcam::vxIsIntersect
{

// GoogleTest finds this by argument-dependent lookup, so it has to stand in the namespace of
// IntersectionPoint; in the unnamed namespace below, failures would not be printed with it.
void PrintTo(const IntersectionPoint& intersection, std::ostream* out)
{
    *out << testing::PrintToString(intersection.point) << " at " << intersection.param1 << " and "
         << intersection.param2;
}

} // namespace cadcam::vxIsIntersect

namespace
{

using namespace cadcam::vxIsIntersect;

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Curve = cadcam::vx2dGeometry<double>;
using Intersections = std::vector<IntersectionPoint>;
using Line = cadcam::vx2dLine<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;

constexpr double Tolerance = 1e-14; // some units in the last place of the coordinates

// The tolerance is absolute and applies to each of the four numbers on its own, so it suits the
// small coordinates of the tables, not curves far out.
auto Near(const IntersectionPoint& expected)
{
    // The binding follows the order of the members, as do the braces in the tables: parameter on
    // the first curve, parameter on the second, point.
    const auto [param1, param2, point] = expected;
    return testing::AllOf(
        testing::Field(&IntersectionPoint::param1, testing::DoubleNear(param1, Tolerance)),
        testing::Field(&IntersectionPoint::param2, testing::DoubleNear(param2, Tolerance)),
        testing::Field(&IntersectionPoint::point, testing::Field(&Point::x, testing::DoubleNear(point.x, Tolerance))),
        testing::Field(&IntersectionPoint::point, testing::Field(&Point::y, testing::DoubleNear(point.y, Tolerance))));
}

/// In any order, since results aren't sorted.
auto AreNear(const Intersections& expected)
{
    std::vector<testing::Matcher<IntersectionPoint>> matchers;
    for (const IntersectionPoint& intersection : expected)
        matchers.push_back(Near(intersection));
    // Pairs the elements one to one, so the counts must agree too: a meeting that is expected
    // twice has to be found twice, and an empty list matches only an empty result.
    return testing::UnorderedElementsAreArray(matchers);
}

// Works on its own copy. It undoes the exchange of param1 and param2 that comes from passing the
// curves in the other order.
Intersections Swapped(Intersections intersections)
{
    for (IntersectionPoint& intersection : intersections)
        std::swap(intersection.param1, intersection.param2);
    return intersections;
}

/// The curves in either order.
void ExpectIntersections(const Curve& first, const Curve& second, const Intersections& expected)
{
    EXPECT_THAT(GetIntersections(first, second), AreNear(expected));
    EXPECT_THAT(Swapped(GetIntersections(second, first)), AreNear(expected));
    // The yes or no answer must agree with the list, whatever shortcuts it takes.
    EXPECT_EQ(IsIntersect(first, second), !expected.empty());
}

// Lines that cross, touch with their ends, overlap, shrink to a point or miss each other.
TEST(vxIsIntersect, FindsWhereLinesMeet)
{
    // With a length of 4 from the origin, param1 is simply x / 4: the first case meets at x = 1
    // and gives 0.25. Its other line climbs from -1 to 3 and reaches 0 after 1 of 4, which is 0.25
    // as well.
    const Line line({0, 0}, {4, 0});
    const struct
    {
        Line other;
        // Lines that share a stretch give both of its ends: {2, 0} to {6, 0} shares x from 2 to 4,
        // so (4, 0) is at 1 and 0.5, and (2, 0) at 0.5 and 0. If the stretch shrinks to one point,
        // as with {4, 0} to {6, 0}, that point still comes twice, but a line without length gives
        // it once.
        Intersections expected;
    } cases[] = {
        {{{1, -1}, {1, 3}}, {{0.25, 0.25, {1, 0}}}},
        {{{4, 0}, {5, 5}}, {{1, 0, {4, 0}}}}, // end to end
        {{{0, 0}, {5, 5}}, {{0, 0, {0, 0}}}},
        {{{3, 0}, {3, 2}}, {{0.75, 0, {3, 0}}}}, // an end on the other's middle
        {{{2, 0}, {6, 0}}, {{1, 0.5, {4, 0}}, {0.5, 0, {2, 0}}}},
        {{{4, 0}, {6, 0}}, {{1, 0, {4, 0}}, {1, 0, {4, 0}}}},
        {{{2, 0}, {2, 0}}, {{0.5, 0, {2, 0}}}}, // a point
        {{{5, 0}, {6, 0}}, {}},
        {{{0, 1}, {4, 1}}, {}},
        {{{1, 1}, {5, -1}}, {{0.75, 0.5, {3, 0}}}},
        {{{3, 1}, {7, -1}}, {}},
    };
    for (const auto& [other, expected] : cases)
    {
        SCOPED_TRACE(testing::PrintToString(other.GetStartPoint()) + testing::PrintToString(other.GetEndPoint()));
        ExpectIntersections(line, other, expected);
        // The overload for four bare points must answer as the one for curves does.
        EXPECT_EQ(IsIntersect({0, 0}, {4, 0}, other.GetStartPoint(), other.GetEndPoint()), !expected.empty());
    }
}

// Arcs against lines, against other arcs and against curves that have shrunk to a point.
TEST(vxIsIntersect, FindsWhereArcsMeetOtherCurves)
{
    const Arc upperHalf({0, 0}, 5, 0, 180);
    const Arc point({3, 4}, 0, 0, 90);
    // About 53.13 of 180 degrees, so 0.295. The mirrored point (-3, 4) is then at 1 - angle.
    const double angle = std::atan2(4, 3) / std::numbers::pi; // of (3, 4), as a part of the half circle

    ExpectIntersections(upperHalf, Line({3, 0}, {3, 8}), {{angle, 0.5, {3, 4}}});
    ExpectIntersections(upperHalf, Line({-3, 4}, {3, 4}), {{angle, 1, {3, 4}}, {1 - angle, 0, {-3, 4}}});
    ExpectIntersections(upperHalf, Line({-3, 5}, {3, 5}), {{0.5, 0.5, {0, 5}}, {0.5, 0.5, {0, 5}}}); // touches
    // This line cuts the full circle at (-3, -4) and (3, -4), but both lie on the lower half,
    // which the arc doesn't cover.
    ExpectIntersections(upperHalf, Line({-3, -4}, {3, -4}), {});
    ExpectIntersections(upperHalf, Line({0, 5}, {0, 5}), {{0.5, 0, {0, 5}}});
    // An arc of radius 0 counts as a point, and its parameter is 0 although it has a sweep of 90
    // degrees.
    ExpectIntersections(upperHalf, point, {{angle, 0, {3, 4}}});

    // The circles also cross at (3, -4), which is not on the upper half. Seen from (6, 0), the
    // point (3, 4) lies at 180 - 53.13 = 126.87 degrees, and 126.87 / 360 = 0.352 is (1 - angle) /
    // 2.
    ExpectIntersections(upperHalf, Arc({6, 0}, 5, 0, 360), {{angle, (1 - angle) / 2, {3, 4}}});
    // The other arc runs through its lowest point (0, 5) at 270 degrees, halfway along its sweep.
    // As with a line, touching counts as two meetings in the same place.
    ExpectIntersections(upperHalf, Arc({0, 10}, 5, 180, 180), {{0.5, 0.5, {0, 5}}, {0.5, 0.5, {0, 5}}});
    ExpectIntersections(upperHalf, upperHalf, {}); // arcs of one circle never meet
    ExpectIntersections(upperHalf, Arc({0, 0}, 4, 0, 360), {});

    // A line that crosses the circle of an arc without length: it has no parameters there.
    ExpectIntersections(Arc({0, 0}, 5, 0, 0), Line({0, -8}, {0, 8}), {});
    // The full circles cross at y = 2.5, away from (5, 0), the only place where the arc without
    // sweep is.
    ExpectIntersections(Arc({0, 0}, 5, 0, 0), Arc({0, 5}, 5, 0, 360), {});
}

// ---- random curves -------------------------------------------------------------------------------------------------

misc::vxAutoPointer<Curve> MakeCurve(tests::PlaneCurves& random)
{
    if (random.Choose(2) == 0)
        return misc::MakeAutoPointer<Line>(random.MakeLine());
    return misc::MakeAutoPointer<Arc>(random.MakeArc());
}

/// Where the curve is, calculated with what the standard library has.
Point GetPointAt(const Curve& curve, double parameter)
{
    // The parameter is a share of the sweep, and angles are in degrees: on an arc from 0 to 180,
    // the parameter 0.5 gives 90 degrees. A negative sweep needs no case of its own.
    if (const auto* arc = dynamic_cast<const Arc*>(&curve))
    {
        const double angle = (arc->GetStartAngle() + parameter * arc->GetSweepAngle()) * std::numbers::pi / 180;
        return arc->GetCenter() + arc->GetRadius() * Point{std::cos(angle), std::sin(angle)};
    }
    return (1 - parameter) * curve.GetStartPoint() + parameter * curve.GetEndPoint();
}

/// On which side of the line or circle the point lies, and how far.
double GetSide(const Curve& curve, const Point& point)
{
    // Only the change of sign matters to the search, not which side is positive. For a circle the
    // value is negative inside and positive outside.
    if (const auto* arc = dynamic_cast<const Arc*>(&curve))
        return GetLength(point - arc->GetCenter()) - arc->GetRadius();
    const Point direction = curve.GetEndPoint() - curve.GetStartPoint();
    // Dividing by the length turns the cross product into a distance, so that one threshold fits
    // lines of any length. The line must have a length.
    return Cross(direction, point - curve.GetStartPoint()) / GetLength(direction);
}

/// How far outside the curve's ends a point of its line or circle lies; negative inside. As a part of its length.
double GetOvershoot(const Curve& curve, const Point& point)
{
    if (const auto* arc = dynamic_cast<const Arc*>(&curve))
    {
        // Measuring from the middle of the sweep makes both ends alike, and the absolute values
        // make both directions alike. On the half circle from 0 to 180 the middle is at 90
        // degrees: a point at 0 degrees is 90 / 180 - 0.5 = 0 outside, which is exactly the end,
        // and one at 270 degrees is 0.5 outside.
        const Point middle = GetPointAt(curve, 0.5) - arc->GetCenter();
        const Point direction = point - arc->GetCenter();
        const double angle = std::abs(std::atan2(Cross(middle, direction), Dot(middle, direction)));
        return angle * 180 / std::numbers::pi / std::abs(arc->GetSweepAngle()) - 0.5;
    }
    const Point way = curve.GetEndPoint() - curve.GetStartPoint();
    // The projection gives the point's parameter. At 1.25 the result is 0.75 - 0.5 = 0.25, at 0.5
    // it is -0.5, and at either end it is 0.
    return std::abs(Dot(point - curve.GetStartPoint(), way) / Dot(way, way) - 0.5) - 0.5;
}

/// Walks along the first curve in small steps and halves those in which it changes sides. Gives up where the answer
/// hangs on rounding: at ends, and where the curves all but touch.
std::optional<std::vector<Point>> SearchIntersections(const Curve& first, const Curve& second, double scale)
{
    constexpr int Steps = 200;
    // Bounds two different things: the distance from the other curve as a part of the scale, and
    // the overshoot as a part of the curve's length.
    constexpr double Doubt = 1e-6;
    std::vector<Point> found;
    // Divided by the scale, so that the thresholds mean the same for tiny and for huge curves.
    const auto getSide = [&](double parameter) { return GetSide(second, GetPointAt(first, parameter)) / scale; };
    for (int step = 0; step < Steps; ++step)
    {
        double low = static_cast<double>(step) / Steps;
        double high = static_cast<double>(step + 1) / Steps;
        // A step that begins or ends on the other curve has no reliable sign there, and the
        // meeting could be counted in two steps or in none. The ends of the first curve are
        // covered too, as the first and last step lie at them.
        if (std::abs(getSide(low)) < Doubt || std::abs(getSide(high)) < Doubt)
            return std::nullopt;
        // The same sign at both ends means no crossing or an even number of them, which the signs
        // can't tell apart.
        if (getSide(low) * getSide(high) > 0)
        {
            // Steps are so short that only a curve near the other one can touch it in between.
            if (std::abs(getSide((low + high) / 2)) < 1e-3)
                return std::nullopt;
            continue;
        }
        // Sixty halvings shrink a step of 1/200 to below what a double can resolve, so the loop
        // needs no other condition to end.
        for (int i = 0; i < 60; ++i)
        {
            // The half that still has different signs at its ends is kept: low moves only to
            // places on its own side, so the crossing stays between low and high.
            const double middle = (low + high) / 2;
            (getSide(low) * getSide(middle) > 0 ? low : high) = middle;
        }
        const Point point = GetPointAt(first, low);
        // GetSide takes the second curve as an endless line or a full circle, so a crossing found
        // so far may lie beyond its ends.
        const double overshoot = GetOvershoot(second, point);
        if (std::abs(overshoot) < Doubt)
            return std::nullopt;
        if (overshoot < 0)
            found.push_back(point);
    }
    // An empty list is a firm answer, that the curves don't meet. It differs from nullopt, which
    // says that nothing is known.
    return found;
}

// Holds the results against a search that shares none of their formulas, over three very different
// sizes.
TEST(vxIsIntersect, FindsWhatASearchAlongTheCurveFinds)
{
    for (const double scale : {1e-3, 1.0, 1e5})
    {
        tests::PlaneCurves random(1, scale);
        int compared = 0;
        for (int i = 0; i < 4000; ++i)
        {
            const auto first = MakeCurve(random);
            const auto second = MakeCurve(random);
            const auto expected = SearchIntersections(*first, *second, scale);
            if (!expected)
                continue;
            ++compared;
            const Intersections actual = GetIntersections(*first, *second);
            // The counts come first: the checks below only ask whether each result is among the
            // expected points, so they alone wouldn't notice a missing one.
            ASSERT_EQ(actual.size(), expected->size()) << "curves " << i << " of scale " << scale;
            for (const auto& [param1, param2, point] : actual)
            {
                const auto isSame = [&](const Point& other) { return GetLength(point - other) < 1e-8 * scale; };
                EXPECT_TRUE(std::ranges::any_of(*expected, isSame)) << i;
                // Each parameter must lead back to the point on its own curve, which the search
                // itself doesn't check as it yields only points.
                EXPECT_TRUE(isSame(GetPointAt(*first, param1))) << i;
                EXPECT_TRUE(isSame(GetPointAt(*second, param2))) << i;
            }
        }
        // Without this, a search that gave up on nearly every pair would let the test pass with
        // next to nothing compared.
        EXPECT_GT(compared, 2000);
    }
}

// Equality here is exact, and the results are compared index by index: exchanging two arcs may
// change neither the last bit of a point nor the order of the results.
TEST(vxIsIntersect, GivesTheSamePointsOfArcsInEitherOrder)
{
    tests::PlaneCurves random(1, 100);
    for (int i = 0; i < 1000; ++i)
    {
        const Arc first = random.MakeArc();
        const Arc second = random.MakeArc();
        const Intersections found = GetIntersections(first, second);
        const Intersections other = GetIntersections(second, first);
        ASSERT_EQ(found.size(), other.size());
        for (std::size_t k = 0; k < found.size(); ++k)
        {
            EXPECT_EQ(found[k].point, other[k].point);
            EXPECT_EQ(found[k].param1, other[k].param2);
        }
    }
}

// ---- contours ------------------------------------------------------------------------------------------------------

TEST(vxIsIntersect, KeepsToNearlyTheSameCircles)
{
    constexpr double Between = 1e-6;
    const Arc arc({0, 0}, 25, 0, 360);
    for (const double gap : {-1e-11, 0.0, 1e-11}) // touching from inside but for rounding
    {
        // The other circle reaches furthest at x = Between + radius = 25 - gap. With a gap of
        // -1e-11 it sticks out by that much and crosses the first circle, with 1e-11 it stays
        // inside, and both must still count as meeting.
        const Arc other({Between, 0}, 25 - Between - gap, 0, 360);
        const Intersections found = GetIntersections(arc, other);
        EXPECT_FALSE(found.empty()) << gap;
        for (const IntersectionPoint& intersection : found)
        {
            // Only the distances from the centres are checked, neither the place nor the number of
            // points: with centres just 1e-6 apart, a tiny change of a radius moves the meeting
            // far around the circle.
            EXPECT_NEAR(GetLength(intersection.point), 25, 1e-10) << gap;
            EXPECT_NEAR(GetLength(intersection.point - other.GetCenter()), other.GetRadius(), 1e-10) << gap;
        }
    }
}

// The parameter of a contour is the way to the point as a part of the whole length, not of the
// number of elements.
TEST(vxIsIntersect, GivesParametersAlongTheWholeContour)
{
    // The way around is 8 long, so (1, 0) is at 1 / 8 = 0.125 and (1, 2) at 5 / 8 = 0.625. The
    // corner (0, 0) is both start and end and is found as 0 and as 1.
    const Contour square(std::vector<Point>{{0, 0}, {2, 0}, {2, 2}, {0, 2}, {0, 0}});
    // Sides of 3 and 1 show the difference: the joint is at 3 / 4 = 0.75, while counting elements
    // would give 0.5. It belongs to both sides and so comes twice.
    const Contour angle(std::vector<Point>{{0, 0}, {3, 0}, {3, 1}});

    ExpectIntersections(Line({1, -1}, {1, 3}), square, {{0.25, 0.125, {1, 0}}, {0.75, 0.625, {1, 2}}});
    ExpectIntersections(Line({-1, 1}, {1, -1}), square, {{0.5, 0, {0, 0}}, {0.5, 1, {0, 0}}});     // start and end
    ExpectIntersections(Line({2, 1}, {4, -1}), angle, {{0.5, 0.75, {3, 0}}, {0.5, 0.75, {3, 0}}}); // at the joint
    ExpectIntersections(Line({5, 5}, {6, 6}), square, {});
    ExpectIntersections(Arc({2, 2}, 1, 180, 90), square, {{0, 0.625, {1, 2}}, {1, 0.375, {2, 1}}});
    ExpectIntersections(Contour(std::vector<Point>{{1, 1}, {1, 3}, {-1, 3}}), square, {{0.25, 0.625, {1, 2}}});

    // A contour can be an element of another one. The line adds 1 to the 4 of the angle, so (2, 0)
    // is at (1 + 2) / 5 = 0.6.
    Contour nested;
    nested.PushBack(Line({-1, 0}, {0, 0}));
    nested.PushBack(angle);
    ExpectIntersections(Line({2, -1}, {2, 1}), nested, {{0.5, 0.6, {2, 0}}});
}

// A contour must give exactly as many meetings as all pairs of its elements do, however it narrows
// down the pairs to look at.
TEST(vxIsIntersect, FindsAllMeetingsOfLongContours)
{
    tests::PlaneCurves random(1);
    const auto getPoint = [&random](double size)
    { return Point{random.MakeNumber(-size, size), random.MakeNumber(-size, size)}; };
    const auto getContour = [&getPoint]
    {
        std::vector<Point> points{getPoint(10)};
        // Every point is at most 2 away from the one before in x and in y, so the contour winds
        // through a small area and crosses the other one often.
        for (int i = 0; i < 60; ++i)
            points.push_back(points.back() + getPoint(2));
        return Contour(points);
    };
    for (int i = 0; i < 20; ++i)
    {
        const Contour first = getContour();
        const Contour second = getContour();
        std::vector<Point> expected;
        for (const auto& a : first.GetElements())
            for (const auto& b : second.GetElements())
                for (const IntersectionPoint& found : GetIntersections(*a, *b))
                    expected.push_back(found.point);

        const Intersections actual = GetIntersections(first, second);
        EXPECT_EQ(actual.size(), expected.size());
        EXPECT_EQ(IsIntersect(first, second), !expected.empty());
        for (const auto& [param1, param2, point] : actual)
        {
            // The parameters are turned back into points, which shows that those of the elements
            // were converted to the whole contour correctly.
            EXPECT_LT(GetLength(cadcam::vxGeometryEvaluator::GetPointFromParameter(first, param1) - point), 1e-11);
            EXPECT_LT(GetLength(cadcam::vxGeometryEvaluator::GetPointFromParameter(second, param2) - point), 1e-11);
        }
    }
}

// A line through a joint must hit at least one of the two elements there, even if rounding has
// moved their ends a little.
TEST(vxIsIntersect, NeverSlipsThroughTheJointsOfAContour)
{
    for (const double scale : {1e-3, 1.0, 1e5})
    {
        tests::PlaneCurves random(1, scale);
        for (int i = 0; i < 2000; ++i)
        {
            Contour contour = random.MakeContour(4);
            // Closes the contour, so that the start of each element is also the end of another
            // one, including the first.
            contour.PushBack(Line(contour.GetEndPoint(), contour.GetStartPoint()));
            // Moving far out and back rounds the coordinates to the coarser steps of large
            // numbers, which leaves the ends slightly off the circles.
            if (i % 2 == 0) // after which arcs don't run exactly through their ends any more
                for (const Point& vector : {Point{3e4, 7e4}, Point{-3e4, -7e4}})
                    contour = cadcam::vx2dTranslator::Translate(contour, vector);
            for (const Contour::Element& element : contour.GetElements())
            {
                const Point joint = element->GetStartPoint();
                const Point aside = random.MakeLine().GetEndPoint();
                // The joint is the middle of the line whatever its direction, so the line's own
                // ends play no part in the meeting.
                const Line line(joint - aside, joint + aside);
                const Intersections found = GetIntersections(line, contour);
                ASSERT_TRUE(std::ranges::any_of(found,
                                                [&](const IntersectionPoint& intersection)
                                                { return GetLength(intersection.point - joint) < 1e-7 * scale; }))
                    << "contour " << i << " of scale " << scale;
                // The same line as a contour of one element, to take the way for two contours as
                // well.
                ASSERT_TRUE(IsIntersect(contour, Contour(std::vector<Point>{line.GetStartPoint(), line.GetEndPoint()})))
                    << "contour " << i << " of scale " << scale;
            }
        }
    }
}

// Polylines and single points are refused by GetIntersections on either side, while a contour
// without elements has an error code of its own.
TEST(vxIsIntersect, RefusesWhatItHasNoRuleFor)
{
    const Line line({0, 0}, {1, 0});
    EXPECT_THAT([&] { std::ignore = GetIntersections(line, PolyLine({{0, 0}, {1, 0}})); },
                tests::Raises(0, "Not implemented"));
    EXPECT_THAT([&] { std::ignore = GetIntersections(cadcam::vx2dPoint<double>(0, 0), line); },
                tests::Raises(0, "Not implemented"));
    EXPECT_THAT([&] { std::ignore = GetIntersections(Contour(), line); }, tests::Raises(cadcam::codes::EmptyContour));
}

// ---- polylines -----------------------------------------------------------------------------------------------------

TEST(vxIsIntersect, TellsWhetherPolylinesMeet)
{
    // The first case crosses the upright side at (4, 1.75). A polyline of one point meets what the
    // point lies on, and one without points meets nothing.
    const PolyLine polyLine({{0, 0}, {4, 0}, {4, 4}});
    const std::pair<PolyLine, bool> cases[] = {
        {PolyLine({{1, 1}, {5, 2}}), true},
        {PolyLine({{1, 1}, {3, 3}}), false}, // in the angle, where the boxes overlap
        {PolyLine({{4, 4}, {5, 5}}), true},
        {PolyLine({{4, 2}}), true}, // single points
        {PolyLine({{3, 2}}), false},
        {PolyLine(), false},
    };
    for (const auto& [other, expected] : cases)
    {
        EXPECT_EQ(IsIntersect(polyLine, other), expected) << other.GetPoints().size();
        EXPECT_EQ(IsIntersect(other, polyLine), expected) << other.GetPoints().size();
    }
    EXPECT_TRUE(IsIntersect(PolyLine({{1, 2}}), PolyLine({{1, 2}})));
}

// Meetings at the very end of a segment must be found in any order of the segments and of their
// ends.
TEST(vxIsIntersect, FindsSegmentsThatEndExactlyOnOthers)
{
    for (const double scale : {1e-6, 1.0, 1e5})
    {
        tests::PlaneCurves curves(1, scale);
        for (int count = 0; count < 1000; ++count)
        {
            const Point corner = curves.MakePoint();
            // Halving a double only lowers its exponent, so no rounding moves the point off the
            // segment.
            const Point half = 0.5 * corner; // exactly on the way from the corner to the origin
            const Point far = curves.MakePoint();
            EXPECT_TRUE(IsIntersect(corner, {0, 0}, far, half)) << testing::PrintToString(std::pair(corner, far));
            EXPECT_TRUE(IsIntersect(half, far, corner, {0, 0})) << testing::PrintToString(std::pair(corner, far));
        }
    }
}

// At coordinates of some 1e4 the calculated points are rounded and mostly lie a little beside the
// line, yet they must count as on it.
TEST(vxIsIntersect, FindsPointsOnSidesFarOut)
{
    const PolyLine polyLine({{-7e4, 1e4}, {1e4, 3e4}});
    for (int i = 0; i <= 100; ++i)
        EXPECT_TRUE(IsPointOnPolyline(GetPointAt(*polyLine.GetLinesBegin(), 0.01 * i), polyLine)) << i;
    // The middle of the side is (-3e4, 2e4), and a point 1e-6 above it is already too far away.
    // This bounds the tolerance from above.
    EXPECT_FALSE(IsPointOnPolyline({-3e4, 2e4 + 1e-6}, polyLine));
}

// The parameters are those on the curve, in the order of the polyline's segments, as ElementsAre
// compares the order too.
TEST(vxIsIntersect, GivesParametersWherePolylinesMeetACurve)
{
    using testing::DoubleNear;
    using testing::ElementsAre;
    const PolyLine polyLine({{1, -1}, {1, 1}, {3, 1}, {3, 0}, {2, 0}});
    const Line line({0, 0}, {4, 0});
    // The first segment crosses at x = 1, the third ends at x = 3, and the last shares x from 2 to
    // 3 with the line. For a known line that stretch gives just its middle, 2.5 / 4 = 0.625.
    EXPECT_THAT(GetIntersectionParameters(line, polyLine), ElementsAre(0.25, 0.75, 0.625));
    // As just any curve, the line also tells both ends of what it shares with the last segment.
    EXPECT_THAT(GetIntersectionParameters(static_cast<const Curve&>(line), polyLine),
                ElementsAre(0.25, 0.75, 0.75, 0.5));

    // A corner on the arc counts for both segments.
    const PolyLine roof({{-4, 3}, {0, 5}, {4, 3}});
    const auto half = DoubleNear(0.5, Tolerance);
    EXPECT_THAT(GetIntersectionParameters(Arc({0, 0}, 5, 45, 90), roof), ElementsAre(half, half));
    // A single point has no segments and so yields no parameters, even though it lies on the line.
    EXPECT_THAT(GetIntersectionParameters(line, PolyLine({{1, 0}})), ElementsAre());
}

// ---- infinite lines ------------------------------------------------------------------------------------------------

TEST(vxIsIntersect, ProlongsLinesUntilTheyMeet)
{
    const Line line({0, 0}, {2, 0});
    // They meet at (5, 0): 5 / 2 = 2.5 along the first line, and on the second, which climbs from
    // 1 to 3, half its length before its start.
    const auto crossing = IntersectInfiniteLines(line, Line({5, 1}, {5, 3}));
    ASSERT_TRUE(crossing);
    EXPECT_EQ(crossing->param1, 2.5);
    EXPECT_EQ(crossing->param2, -0.5);
    EXPECT_EQ(crossing->point, (Point{5, 0}));

    EXPECT_FALSE(IntersectInfiniteLines(line, Line({0, 1}, {2, 1})));
    // Lines on top of each other meet everywhere, and the start of the first one is given as the
    // answer.
    const auto same = IntersectInfiniteLines(line, Line({5, 0}, {7, 0}));
    ASSERT_TRUE(same);
    EXPECT_EQ(same->point, (Point{0, 0}));

    // So close to parallel that the lines are turned first.
    const auto distant = IntersectInfiniteLines(line, Line({0, 1e-9}, {2, 1e-9 - 2e-12}));
    ASSERT_TRUE(distant);
    // The second line sinks by 1e-12 per unit of x, so its height of 1e-9 is used up at x = 1000.
    EXPECT_NEAR(distant->point.x, 1000, 1);
    EXPECT_THAT([] { std::ignore = IntersectInfiniteLines(Line({0, 0}, {1e-7, 0}), Line({0, 0}, {1, 1e-6})); },
                testing::Not(testing::Throws<misc::vxException>()));
}

} // namespace
