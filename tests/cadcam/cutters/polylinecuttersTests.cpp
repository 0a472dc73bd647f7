/*
 * Checks whether a curve stays within a tolerance of a polyline over its whole length, first on
 * chosen cases, then against distances measured point by point on generated curves. The measured
 * distance bounds the answer from both sides: a little above it must give yes, a little below it
 * no. A null cutter must be refused.
 */
#include <cadcam/cutters/polylinecutters.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace intersect
{
namespace
{

using Line = cadcam::vx2dLine<double>;
using Arc = cadcam::vx2dArc<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;

TEST(IsGeometryNearPolyLine, HoldsTheToleranceAlongTheWholeCurve)
{
    const PolyLine straight({{0, 0}, {10, 0}});
    const PolyLine corner({{0, 0}, {5, 0}, {5, 0}, {5, 5}}); // one of its points comes twice
    const PolyLine slanted({{-1, -0.5}, {0.5, -1}});
    const PolyLine single({{3, 3}});
    struct Case
    {
        const char* name;
        misc::vxAutoPointer<cadcam::vx2dGeometry<double>> curve;
        const PolyLine& polyLine;
        double tolerance;
        bool isNear;
    };
    // The askew line is 0.05 off at its far end. The arc reaches a distance of 0.2 outside the
    // corner, between the tolerances 0.21 and 0.19. The slanted case starts at the end of the
    // polyline and leaves along the flat end of the band about it, since (1.5, -0.5) and (0.5,
    // 1.5) are perpendicular.
    const Case cases[] = {
        {"slightly askew", misc::MakeAutoPointer<Line>(Line({0, 0}, {10, 0.05})), straight, 0.1, true},
        {"too much askew", misc::MakeAutoPointer<Line>(Line({0, 0}, {10, 0.05})), straight, 0.01, false},
        {"round the corner", misc::MakeAutoPointer<Arc>(Arc({5, 0}, 0.2, 180, -270)), corner, 0.21, true},
        {"too far round it", misc::MakeAutoPointer<Arc>(Arc({5, 0}, 0.2, 180, -270)), corner, 0.19, false},
        {"away from the end at a right angle",
         misc::MakeAutoPointer<Line>(Line({0.5, -1}, {1, 0.5})),
         slanted,
         0.5,
         false},
        {"near a single point", misc::MakeAutoPointer<Line>(Line({3, 3}, {3, 3.1})), single, 0.2, true},
    };
    for (const Case& tested : cases)
        EXPECT_EQ(IsGeometryNearPolyLine(*tested.curve, tested.polyLine, tested.tolerance), tested.isNear)
            << tested.name;
}

TEST(IsGeometryNearPolyLine, AgreesWithTheFarthestPointOfTheCurve)
{
    tests::PlaneCurves curves(5);
    int near = 0;
    for (int turn = 0; turn < 4000; ++turn)
    {
        const PolyLine polyLine = curves.MakePolyLine(1 + curves.Choose(6));
        const Line line = curves.MakeLine();
        const Arc arc = curves.MakeArc();
        const cadcam::vx2dGeometry<double>& curve =
            curves.Choose(2) == 0 ? static_cast<const cadcam::vx2dGeometry<double>&>(line) : arc;

        constexpr int Steps = 200;
        double farthest = 0;
        for (int i = 0; i <= Steps; ++i)
        {
            const auto point =
                cadcam::vxGeometryEvaluator::GetPointFromParameter(curve, static_cast<double>(i) / Steps);
            farthest = std::max(farthest, cadcam::vxMinSquaredDistance::Calculate(point, polyLine).squaredDistance);
        }
        farthest = std::max(std::sqrt(farthest), 1e-3); // smaller discs lose much of themselves to rounding
        // Along the curve, no point is farther than this from a sample, so the true maximum
        // exceeds the sampled one by no more.
        const double betweenSteps = curve.GetLength() / Steps / 2;
        ASSERT_TRUE(IsGeometryNearPolyLine(curve, polyLine, farthest + betweenSteps + 1e-9)) << turn;
        // At the floor of 1e-3 the samples may all be nearer than that, so a no isn't certain.
        ASSERT_FALSE(farthest > 1e-3 && IsGeometryNearPolyLine(curve, polyLine, farthest - 1e-9)) << turn;
        near += farthest < 0.3;
    }
    // Makes sure that the generated curves aren't nearly all far away.
    EXPECT_GT(near, 100);
}

TEST(IsGeometryCoveredByCutters, RefusesANullCutter)
{
    EXPECT_THROW((void)IsGeometryCoveredByCutters(Line({0, 0}, {1, 0}), {nullptr}), misc::vxException);
}

} // namespace
} // namespace intersect
