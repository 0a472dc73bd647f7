/*
 * Cuts sets of lines and arcs at the places where they meet and checks the pieces, first against
 * fixed lists and then by rules that must hold for random input. The rules are that closed
 * outlines stay closed to the last bit, that the pieces cover the same ground as the curves, and
 * that pieces touch only near their ends. Split returns the pieces together with the distinct
 * points, and its tolerance is scaled with the coordinates where these vary in size.
 */
#include <cadcam/contours/vxSplitGeometries.h>
#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/measuring/extrema.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <utility>

namespace
{

using cadcam::vxSplitGeometries::Curves;
using cadcam::vxSplitGeometries::Split;
using Arc = cadcam::vx2dArc<double>;
using Curve = cadcam::vx2dGeometry<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

// Copies curves of different kinds into one list. The cast to the base type lets a single
// CopyGeometry call serve each kind.
template <class... Kinds>
Curves MakeCurves(const Kinds&... kinds)
{
    return {cadcam::CopyGeometry<boost::shared_ptr>(static_cast<const Curve&>(kinds))...};
}

TEST(SplitGeometries, CutsWhereCurvesMeet)
{
    const Arc turned({0, 0}, 1, 30, 90);
    // Some cases show more than plain crossings. Lines that overlap from 1 to 2 are also cut at
    // the middle, 1.5. A full circle is cut into quarters. Points and lines without length give no
    // pieces but still count as points. Near 1e9 neighbouring doubles are about 1e-7 apart, so
    // adding a tolerance of 1e-9 changes nothing there.
    const struct
    {
        const char* name;
        Curves curves;
        std::vector<std::pair<Point, Point>> pieces;
        std::size_t points;
    } cases[] = {
        {"crossing",
         MakeCurves(Line({0, 0}, {2, 2}), Line({0, 2}, {2, 0})),
         {{{0, 0}, {1, 1}}, {{1, 1}, {2, 2}}, {{0, 2}, {1, 1}}, {{1, 1}, {2, 0}}},
         5},
        {"overlap",
         MakeCurves(Line({0, 0}, {2, 0}), Line({1, 0}, {3, 0})),
         {{{0, 0}, {1, 0}},
          {{1, 0}, {1.5, 0}},
          {{1.5, 0}, {2, 0}},
          {{1, 0}, {1.5, 0}},
          {{1.5, 0}, {2, 0}},
          {{2, 0}, {3, 0}}},
         5},
        {"end on a line that runs to the left",
         MakeCurves(Line({1, 0}, {0, 0}), Line({0.5, 0}, {0.5, 1})),
         {{{0.5, 0}, {0, 0}}, {{1, 0}, {0.5, 0}}, {{0.5, 0}, {0.5, 1}}},
         4},
        {"quarter", MakeCurves(Arc({0, 0}, 1, 0, 90)), {{{1, 0}, {0, 1}}}, 2},
        {"circle",
         MakeCurves(Arc({0, 0}, 1, 0, 360)),
         {{{1, 0}, {0, 1}}, {{0, 1}, {-1, 0}}, {{-1, 0}, {0, -1}}, {{0, -1}, {1, 0}}},
         4},
        {"arcs that share a part",
         MakeCurves(Arc({0, 0}, 1, 0, 90), turned),
         {{turned.GetStartPoint(), {0, 1}},
          {{1, 0}, turned.GetStartPoint()},
          {{0, 1}, turned.GetEndPoint()},
          {turned.GetStartPoint(), {0, 1}}},
         4},
        {"points", MakeCurves(cadcam::vx2dPoint<double>(Point{3, 4}), Line({1, 1}, {1, 1})), {}, 2},
        {"tolerance below the step between numbers",
         MakeCurves(Line({1e9, 1e9}, {2e9, 1e9})),
         {{{1e9, 1e9}, {2e9, 1e9}}},
         2},
    };
    for (const auto& c : cases)
    {
        const auto [curves, points] = Split(c.curves, 1e-9);
        std::vector<std::pair<Point, Point>> pieces;
        for (const auto& curve : curves)
            pieces.emplace_back(curve->GetStartPoint(), curve->GetEndPoint());
        // Order and direction both count: the line that runs to the left has its left piece listed
        // first, yet each piece still runs left.
        EXPECT_EQ(pieces, c.pieces) << c.name;
        EXPECT_EQ(points.size(), c.points) << c.name;
    }
    EXPECT_THAT([] { (void)Split(MakeCurves(cadcam::vx2dPolyLine<double>({{0, 0}, {1, 0}})), 1e-9); },
                tests::Raises(0, u"Not implemented"));
}

// Whoever puts the pieces together again relies on that.
TEST(SplitGeometries, LeavesOutlinesClosed)
{
    constexpr double Tolerance = 1e-7;
    tests::PlaneCurves random(9, 10);
    for (int turn = 0; turn < 2000; ++turn)
    {
        // Some points are hardly further apart than the tolerance.
        std::vector<Point> points;
        for (std::size_t corner = 3 + random.Choose(4); corner > 0; --corner)
        {
            points.push_back(random.MakePoint());
            // The extra points lie one tolerance higher than the one before and up to four to the
            // side, so some of the edges are about as short as the tolerance.
            for (std::size_t count = random.Choose(4); count > 0; --count)
                points.push_back(points.back() + Point{random.MakeNumber(-4, 4) * Tolerance, Tolerance});
        }
        Curves curves;
        // The modulo joins the last point to the first, which closes the outline.
        for (std::size_t i = 0; i < points.size(); ++i)
            curves.push_back(std::make_unique<Line>(points[i], points[(i + 1) % points.size()]));

        // Each piece adds one at its start and takes one away at its end, so a closed outline
        // comes to zero at every point. The keys are exact coordinates: if one piece ended a
        // rounding error beside the start of the next, one point would keep 1 and the other -1.
        std::map<std::pair<double, double>, int> leaving;
        for (const auto& piece : Split(curves, Tolerance).curves)
        {
            ++leaving[{piece->GetStartPoint().x, piece->GetStartPoint().y}];
            --leaving[{piece->GetEndPoint().x, piece->GetEndPoint().y}];
        }
        for (const auto& [point, surplus] : leaving)
            ASSERT_EQ(surplus, 0) << turn << ": " << point.first << ", " << point.second;
    }
}

// The distance to the nearest curve, or infinity if there are none. The lower bound of zero keeps
// a slightly negative square from becoming no number.
double GetDistance(const Point& point, const Curves& curves)
{
    double distance = HUGE_VAL;
    for (const auto& curve : curves)
        distance = std::min(distance, cadcam::vxMinSquaredDistance::Calculate(point, *curve).squaredDistance);
    return std::sqrt(std::max(0.0, distance));
}

/// How far the curves come away from the others.
double GetDeviation(const Curves& curves, const Curves& others)
{
    double deviation = 0;
    for (const auto& curve : curves)
        for (double parameter = 0; parameter <= 1; parameter += 1.0 / 16)
            deviation = std::max(
                deviation, GetDistance(cadcam::vxGeometryEvaluator::GetPointFromParameter(*curve, parameter), others));
    return deviation;
}

void ExpectMeetingAtEnds(const Curve& a, const Curve& b, double tolerance)
{
    const auto isNearEnd = [&](const Point& point, const Curve& curve)
    { return std::min(GetLength(point - curve.GetStartPoint()), GetLength(point - curve.GetEndPoint())) <= tolerance; };
    for (const auto& meeting : cadcam::vxIsIntersect::GetIntersections(a, b))
        EXPECT_TRUE(isNearEnd(meeting.point, a) && isNearEnd(meeting.point, b));
}

TEST(SplitGeometries, LeavesPiecesThatMeetOnlyAtTheirEnds)
{
    for (const double scale : {1e-3, 1.0, 1e5})
    {
        const double deviation = 2e-6 * std::max(1.0, scale); // arcs that hardly bend become lines
        tests::PlaneCurves random(5, scale);
        // HasFailure ends the loop after the first bad set, which SCOPED_TRACE names by scale and
        // number.
        for (int i = 0; i < 2000 && !HasFailure(); ++i)
        {
            SCOPED_TRACE(testing::Message() << "scale " << scale << ", number " << i);
            const Curves curves = MakeCurves(random.MakeLine(), random.MakeArc(), random.MakeLine(), random.MakeArc());
            const Curves pieces = Split(curves, 1e-10 * scale).curves;
            EXPECT_LE(GetDeviation(curves, pieces), deviation);
            EXPECT_LE(GetDeviation(pieces, curves), deviation);
            EXPECT_TRUE(cadcam::vxGeometryUtils::AreExtremaAtEndPoints(pieces));
            for (const auto& a : pieces)
                for (const auto& b : pieces)
                    if (a != b)
                        ExpectMeetingAtEnds(*a, *b, 1e-3 * scale);
        }
    }
}

} // namespace
