#include <cadcam/curves/isequal.h>
#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/offset/repairloopjunctions.h>

#include <tests/support/Contours.h>

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

using cadcam::vx2dContourOffsetterImpl::RepairLoopJunctions;
using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

/// Whether an element crosses the next one anywhere but at their common end.
bool HasCrossingNeighbours(const Contour& loop)
{
    const auto& elements = loop.GetElements();
    for (std::size_t i = 0; i < elements.size(); ++i)
    {
        const Point joint = elements[i]->GetEndPoint();
        const auto crossings =
            cadcam::vxIsIntersect::GetIntersections(*elements[i], *elements[(i + 1) % elements.size()]);
        if (std::ranges::any_of(crossings, [&](const auto& found) { return GetLength(found.point - joint) > 1e-9; }))
            return true;
    }
    return false;
}

TEST(RepairLoopJunctions, ShortensWhatCrossesItsNeighbour)
{
    const Arc quarter({0, 0}, 1, 0, 90);
    const Point justBefore = quarter.GetPointAtAngle(89.5);
    const Point beyond = Point{0, 1} + 3.0 * (justBefore - Point{0, 1});
    const Line back({2, 2}, {1, 0});
    const Contour overshootingArc = tests::MakeContour(quarter, Line({0, 1}, beyond), Line(beyond, {2, 2}), back);
    Contour overshootingLine = overshootingArc;
    overshootingLine.Reverse();
    const Point centre = -1.0 * quarter.GetPointAtAngle(89.75);
    const Arc widerArc(centre, {0, 1}, Arc(centre, GetLength(justBefore - centre), 40, 0).GetStartPoint(), true);
    const Contour arcs =
        tests::MakeContour(quarter, widerArc, Line(widerArc.GetEndPoint(), {3, 0}), Line({3, 0}, {1, 0}));

    for (const Contour& crossing : {overshootingArc, overshootingLine, arcs})
    {
        ASSERT_TRUE(HasCrossingNeighbours(crossing));
        for (const double tolerance : {0.01, 0.001}) // with the smaller one it takes several steps
        {
            Contour loop(crossing);
            RepairLoopJunctions(loop, tolerance);
            EXPECT_FALSE(HasCrossingNeighbours(loop)) << tolerance;
            EXPECT_TRUE(loop.IsClosed());
            EXPECT_EQ(loop.GetElements().size(), crossing.GetElements().size());
            EXPECT_NEAR(loop.GetLength(), crossing.GetLength(), 0.03);
        }
    }
}

TEST(RepairLoopJunctions, MakesNoCirclesOfShortArcs)
{
    constexpr double Tolerance = 0.001;
    const Arc shorter({4, 0.1}, 0.1, 270, 0.1); // than the tolerance
    const Arc flat = cadcam::CreateArcThroughThreePoints(shorter.GetEndPoint(), {2, -0.002}, {0, 0});
    Contour loop = tests::MakeContour(Line({0, 0}, {4, 0}), shorter, flat);
    const double length = loop.GetLength();
    RepairLoopJunctions(loop, Tolerance);
    EXPECT_NEAR(loop.GetLength(), length, 50 * Tolerance);
}

TEST(RepairLoopJunctions, LeavesOtherLoopsAlone)
{
    const Contour slot = tests::MakeContour(Line({0, 0}, {10, 0}),
                                            Arc({10, 2}, {10, 0}, {10, 4}, false),
                                            Line({10, 4}, {0, 4}),
                                            Arc({0, 2}, {0, 4}, {0, 0}, false));
    const Contour lens = tests::MakeContour(Arc({0, 0}, 1, 0, 90), Line({0, 1}, {1, 0}));
    for (const Contour& loop : {slot, lens})
    {
        Contour repaired(loop);
        RepairLoopJunctions(repaired, 0.01);
        EXPECT_TRUE(cadcam::IsEqual(repaired, loop));
    }
}

} // namespace
