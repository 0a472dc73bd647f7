/*
 * Checks that points on nearly straight stretches are dropped from polylines, and that contours
 * are simplified without leaving the tolerance. EliminateInPolyline is compared with fixed results
 * and with EliminateSlowly, a direct but costly search for the same points. Eliminate works on
 * whole contours, where lines and arcs are both reduced and must stay connected. ClosingJoint
 * decides whether the point where a closed outline begins may itself be dropped.
 */
#include <cadcam/contours/vxParallelSegmentsEliminator.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace cadcam::vxParallelSegmentsEliminator
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;
using Points = std::vector<Point>;
using PolyLine = vx2dPolyLine<double>;
using tests::GetKinds;
using tests::MakeContour;

TEST(vxParallelSegmentsEliminator, ReportsItsProgress)
{
    std::vector<double> reports;
    const PolyLine bends({{0, 0}, {1, 0}, {2, 0}, {2, 1}, {2, 2}});
    (void)EliminateInPolyline(bends, 1e-7, ClosingJoint::Kept, [&](double part) { reports.push_back(part); });
    // There are five points, and the reports are 2/5, 3/5 and 4/5: none for the first two points
    // and no final 1.
    EXPECT_EQ(reports, (std::vector<double>{0.4, 0.6, 0.8}));
}

TEST(vxParallelSegmentsEliminator, LeavesOutPointsOnStraightStretches)
{
    constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
    const Points square = {{5, 0}, {10, 0}, {10, 5}, {10, 10}, {0, 10}, {0, 0}, {5, 0}};
    struct Case
    {
        const char* name;
        Points points;
        double tolerance;
        ClosingJoint joint;
        Points expected;
    };
    // The joint of the long sides lies 0.1 off the line between its neighbours, far above 1e-6, so
    // it stays even when it may be dissolved. A height equal to the tolerance is still accepted.
    // In "there and back" the point (9, 0) is in line with the others, but 5 beyond the end of the
    // line from (0, 0) to (4, 0), so distance counts to the line's extent and not to its endless
    // continuation.
    const Case cases[] = {
        {"a square that begins within a side",
         square,
         1e-7,
         ClosingJoint::Dissolved,
         {{10, 0}, {10, 10}, {0, 10}, {0, 0}, {10, 0}}},
        {"the same with its joint",
         square,
         1e-7,
         ClosingJoint::Kept,
         {{5, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}, {5, 0}}},
        {"a long side that bends a little where it ends",
         {{0, 0}, {1000, 0.1}, {0, 1000}, {-1000, 0.1}, {0, 0}},
         1e-6,
         ClosingJoint::Dissolved,
         {{0, 0}, {1000, 0.1}, {0, 1000}, {-1000, 0.1}, {0, 0}}},
        {"as high as the tolerance", {{0, 0}, {1, 0.25}, {2, 0}}, 0.25, ClosingJoint::Kept, {{0, 0}, {2, 0}}},
        {"higher", {{0, 0}, {1, 0.25}, {2, 0}}, 0.24, ClosingJoint::Kept, {{0, 0}, {1, 0.25}, {2, 0}}},
        {"there and back", {{0, 0}, {9, 0}, {4, 0}}, 1e-7, ClosingJoint::Kept, {{0, 0}, {9, 0}, {4, 0}}},
        {"two points", {{0, 0}, {0, 0}}, 1, ClosingJoint::Dissolved, {{0, 0}, {0, 0}}},
    };
    for (const Case& tested : cases)
        EXPECT_EQ(EliminateInPolyline(PolyLine(tested.points), tested.tolerance, tested.joint).GetPoints(),
                  tested.expected)
            << tested.name;

    // One of six points goes: (1, 0) is the only inner point with numbers on both sides. A
    // distance that is no number never compares as within the tolerance, so no line may pass over
    // that place.
    const PolyLine broken({{0, 0}, {1, 0}, {2, 0}, {NaN, 0}, {3, 0}, {4, 0}});
    EXPECT_EQ(EliminateInPolyline(broken, 1, ClosingJoint::Kept).GetPoints().size(), 5U) << "keeps what is no number";
}

/// Tests every point anew for every line.
Points EliminateSlowly(const Points& points, double tolerance)
{
    Points kept = {points.front()};
    // Starts at each kept point and goes as far as possible before keeping the next. The first
    // point that cannot be reached ends the search, even if a later one could be reached again.
    // Needs at least one point; a single point is returned alone.
    for (std::size_t from = 0; from + 1 < points.size();)
    {
        std::size_t to = from + 1;
        const auto canReach = [&](std::size_t end)
        {
            // Each point passed over is measured against the new line, because moving the end
            // turns the line and can push earlier points out of tolerance.
            return std::all_of(points.begin() + static_cast<std::ptrdiff_t>(from),
                               points.begin() + static_cast<std::ptrdiff_t>(end),
                               [&](const Point& point)
                               {
                                   const Line line(points[from], points[end]);
                                   return vxMinSquaredDistance::Calculate(point, line).squaredDistance <=
                                          tolerance * tolerance;
                               });
        };
        while (to + 1 < points.size() && canReach(to + 1))
            ++to;
        kept.push_back(points[to]);
        from = to;
    }
    return kept;
}

TEST(vxParallelSegmentsEliminator, SkipsAllPointsNearALine)
{
    tests::PlaneCurves curves(11, 10);
    std::size_t skipped = 0;
    for (int turn = 0; turn < 300; ++turn)
    {
        Points points = {{0, 0}};
        double direction = 0;
        while (points.size() < 300)
        {
            // Mostly small turns of up to 0.02 give long gentle bends that can be thinned out, and
            // now and then a sharp turn forces a point to be kept.
            direction += curves.Choose(30) == 0 ? curves.MakeNumber(-2, 2) : curves.MakeNumber(-0.02, 0.02);
            const double length = curves.MakeNumber(0.001, 0.1);
            points.push_back(points.back() + length * Point{std::cos(direction), std::sin(direction)});
        }
        const double tolerance = curves.MakeNumber(0.0001, 0.05);
        const Points kept = EliminateInPolyline(PolyLine(points), tolerance, ClosingJoint::Kept).GetPoints();
        // The very same points are demanded, not just a result within the tolerance.
        ASSERT_EQ(kept, EliminateSlowly(points, tolerance)) << turn;
        skipped += points.size() - kept.size();
    }
    // The 300 turns make 90000 points in all, so a good part of them must really be skipped.
    EXPECT_GT(skipped, 40000U);
}

TEST(vxParallelSegmentsEliminator, KeepsTheToleranceAcrossTheJoint)
{
    constexpr double Tolerance = 1e-3;
    tests::PlaneCurves random(5);
    int dissolved = 0;
    for (int turn = 0; turn < 1000; ++turn)
    {
        Points points;
        for (int x = 0; x <= 10; ++x)
            points.push_back({static_cast<double>(x), random.MakeNumber(-Tolerance, Tolerance)});
        // The outline begins at x = 0, in the middle of its lower side, which wobbles from x = -10
        // to 10. The joint is therefore a point that a longer line may pass over.
        points.insert(points.end(), {{10, 5}, {-10, 5}});
        for (int x = -10; x < 0; ++x)
            points.push_back({static_cast<double>(x), random.MakeNumber(-Tolerance, Tolerance)});
        points.push_back(points.front());

        const PolyLine simple = EliminateInPolyline(PolyLine(points), Tolerance, ClosingJoint::Dissolved);
        ASSERT_EQ(simple.GetStartPoint(), simple.GetEndPoint());
        // Counts the turns in which the outline no longer begins where it did, to prove below that
        // joints really were dissolved.
        dissolved += simple.GetStartPoint() != points.front();
        // Tests the original points and not the kept ones: errors allowed on either side of the
        // joint must not add up when the two lines there become one.
        for (const Point& point : points)
            ASSERT_LE(std::sqrt(vxMinSquaredDistance::Calculate(point, simple).squaredDistance), 1.001 * Tolerance)
                << turn;
    }
    EXPECT_GT(dissolved, 100);
}

TEST(vxParallelSegmentsEliminator, SimplifiesContours)
{
    struct Case
    {
        const char* name;
        Contour contour;
        std::string kinds;
    };
    // The flat arc has a radius of about 1e6 and rises 0.5 * 0.5 / 2e6 = 1.25e-7 above its chord,
    // less than 1e-6, so it joins the lines on both sides. The tiny line between arcs stays, or
    // their ends would no longer meet. The loops of lines are closed and go straight through (0,
    // 0), but an arc is attached there; dissolving that joint would cut it off.
    const Case cases[] = {
        {"nothing", {}, ""},
        {"lines, arcs and lines",
         MakeContour(Line({-2, 1}, {-1, 1}),
                     Line({-1, 1}, {0, 1}),
                     Arc({0, 0}, {0, 1}, {1, 0}, true),
                     Arc({0, 0}, {1, 0}, {0, -1}, true),
                     Line({0, -1}, {-1, -1}),
                     Line({-1, -1}, {-2, -1})),
         "LAL"},
        {"a flat arc in a line",
         MakeContour(Line({-1, 0}, {0, 0}), Arc({0.5, -1e6}, {0, 0}, {1, 0}, true), Line({1, 0}, {2, 0})),
         "L"},
        {"a tiny line between arcs",
         MakeContour(Arc({0, 0}, {1, 0}, {0, 1}, false),
                     Line({0, 1}, {0, 1 + 1e-13}),
                     Arc({0, 2 + 1e-13}, {0, 1 + 1e-13}, {1, 2 + 1e-13}, false)),
         "ALA"},
        {"a loop of lines at the end of an arc",
         MakeContour(Line({0, 0}, {1, 0}),
                     Line({1, 0}, {0, 1}),
                     Line({0, 1}, {-1, 0}),
                     Line({-1, 0}, {0, 0}),
                     Arc({0, -1}, {0, 0}, {1, -1}, true)),
         "LLLLA"},
        {"the same at its start",
         MakeContour(Arc({0, -1}, {1, -1}, {0, 0}, false),
                     Line({0, 0}, {1, 0}),
                     Line({1, 0}, {0, 1}),
                     Line({0, 1}, {-1, 0}),
                     Line({-1, 0}, {0, 0})),
         "ALLLL"},
        {"a polyline within", MakeContour(PolyLine({{0, 0}, {1, 0}, {2, 0}, {2, 1}})), "LL"},
        {"hardly anything", MakeContour(Line({0, 0}, {1e-13, 0}), Line({1e-13, 0}, {0, 0})), "LL"},
    };
    for (const Case& tested : cases)
    {
        const Contour simple = Eliminate(tested.contour, 1e-6, ClosingJoint::Dissolved);
        EXPECT_EQ(GetKinds(simple), tested.kinds) << tested.name;
        // Simplifying must neither break a contour nor change whether it counts as valid with no
        // gap allowed.
        EXPECT_EQ(simple.IsValid(0), tested.contour.IsValid(0)) << tested.name;
    }
    // A gap of 1e-13 is refused although the tolerance is 1: the tolerance is for straightening,
    // not for joining ends.
    EXPECT_THAT([] { (void)Eliminate(MakeContour(Line({0, 0}, {1, 0}), Line({1 + 1e-13, 0}, {2, 0})), 1, {}); },
                tests::Raises(0,
                              u"cadcam::vxParallelSegmentsEliminator::Eliminate: Can't eliminate non continuous "
                              u"contour."));
}

TEST(vxParallelSegmentsEliminator, StaysNearTheContour)
{
    tests::PlaneCurves curves(7, 10);
    for (int turn = 0; turn < 500; ++turn)
    {
        const Contour contour = curves.MakeContour(1 + curves.Choose(8));
        const double tolerance = curves.MakeNumber(0.001, 1);
        const Contour simple = Eliminate(contour, tolerance, ClosingJoint::Dissolved);
        // No gap at all is allowed between the new elements, and both ends of the contour must
        // come back exactly.
        ASSERT_TRUE(simple.IsValid(0)) << turn;
        ASSERT_EQ(simple.GetStartPoint(), contour.GetStartPoint()) << turn;
        ASSERT_EQ(simple.GetEndPoint(), contour.GetEndPoint()) << turn;
        // Samples 201 places along the whole contour, ends included, so the insides of arcs and
        // long lines are measured as well as the joints.
        for (int i = 0; i <= 200; ++i)
        {
            const Point point = vxGeometryEvaluator::GetPointFromParameter(contour, i / 200.0);
            const double distance = std::sqrt(vxMinSquaredDistance::Calculate(point, simple).squaredDistance);
            ASSERT_LE(distance, 2.01 * tolerance) << turn; // once for a flat arc, and again for its line
        }
    }
}

} // namespace
} // namespace cadcam::vxParallelSegmentsEliminator
