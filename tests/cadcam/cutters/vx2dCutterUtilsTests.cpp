/*
 * Trims plane contours with cutters and checks the remains in two ways: random contours against a
 * measured distance to an obstacle, and a plain line against pieces worked out by hand. Surround
 * turns an obstacle into cutters, a CutterTree takes them, and TrimContourWithCutters returns the
 * remaining pieces as one contour. Refused input is recognised by its exception.
 */
#include <cadcam/cutters/vx2dCutterUtils.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/cutters/vx2dCutterFactory.h>
#include <cadcam/errors/vxcadcamException.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <cmath>

namespace intersect
{
namespace
{

using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using tests::MakeContour;
using vx2dCutterUtils::CutterTree;

/// All that is no further from the contour than the half width.
Cutters Surround(const Contour& contour, double halfWidth)
{
    Cutters cutters = vx2dCutterUtils::CreateCutters(std::vector{contour}, halfWidth);
    // Near an end or an outward corner the closest place on the contour is the vertex itself, so
    // there a circle about the vertex bounds the region.
    for (auto& disc : vx2dCutterUtils::CreateVertexCutters({contour}, halfWidth))
        cutters.push_back(std::move(disc));
    return cutters;
}

TEST(TrimContourWithCutters, KeepsWhatLiesOutsideAllOfThem)
{
    tests::PlaneCurves curves(31);
    int kept = 0;
    int removed = 0;
    for (int turn = 0; turn < 1000; ++turn)
    {
        const Contour obstacle = curves.MakeContour(1 + curves.Choose(5));
        const Contour contour = curves.MakeContour(1 + curves.Choose(5));
        const double halfWidth = curves.MakeNumber(0.05, 0.5);
        const Contour trimmed =
            vx2dCutterUtils::TrimContourWithCutters(contour, CutterTree(Surround(obstacle, halfWidth)));
        for (int i = 0; i < 50; ++i)
        {
            // The parameters are 0.01, 0.03 and so on up to 0.99, so the ends of the contour are
            // not sampled.
            const auto point = cadcam::vxGeometryEvaluator::GetPointFromParameter(contour, (i + 0.5) / 50);
            const auto getDistance = [&](const Contour& other)
            { return std::sqrt(cadcam::vxMinSquaredDistance::Calculate(point, other).squaredDistance); };
            const double toObstacle = getDistance(obstacle);
            // So close to the border of a cutter, rounding may decide either way.
            if (std::abs(toObstacle - halfWidth) < 1e-6)
                continue;
            // A contour without elements has no distance to measure, hence the order of the two
            // conditions. The 1e-9 can't mistake a removed point for a kept one, as those left by
            // the check above are 1e-6 or more from the border.
            const bool isKept = !trimmed.GetElements().empty() && getDistance(trimmed) < 1e-9;
            ++(isKept ? kept : removed);
            ASSERT_EQ(isKept, toObstacle > halfWidth) << turn << ", " << point.x << ", " << point.y;
        }
    }
    // Of at most 50,000 points both outcomes need a fair share, or the comparison above would
    // prove little.
    EXPECT_GT(kept, 5000);
    EXPECT_GT(removed, 5000);
}

TEST(TrimContourWithCutters, KeepsOrderAndRefusesOtherCurves)
{
    const Contour line = MakeContour(Line({0, 0}, {10, 0}));
    // The discs cover 6 to 8 and 2 to 4, given against the direction of the line. The pieces must
    // still follow it: 0 to 2, 4 to 6, 8 to 10.
    const Cutters discs = vx2dCutterUtils::CreateCircleCutters({{7, 0}, {3, 0}}, 1);
    const Contour pieces = vx2dCutterUtils::TrimContourWithCutters(line, CutterTree(discs));
    ASSERT_EQ(pieces.GetElements().size(), 3U);
    EXPECT_NEAR(pieces.GetElements()[1]->GetStartPoint().x, 4, 1e-12);
    EXPECT_NEAR(pieces.GetElements()[1]->GetEndPoint().x, 6, 1e-12);

    // The discs reach to 1 and from 1 + 1e-12, which leaves a gap too short to count as a piece.
    const Cutters touching = vx2dCutterUtils::CreateCircleCutters({{0, 0}, {2 + 1e-12, 0}}, 1);
    EXPECT_TRUE(vx2dCutterUtils::TrimContourWithCutters(MakeContour(Line({0, 0}, {2, 0})), CutterTree(touching))
                    .GetElements()
                    .empty())
        << "a sliver between two cutters";

    const Contour polyLine = MakeContour(PolyLine({{0, 0}, {1, 0}}));
    EXPECT_THAT([&] { (void)vx2dCutterUtils::TrimContourWithCutters(polyLine, {}); },
                tests::Raises(0, u"Not implemented"));
    EXPECT_THAT([&] { (void)vx2dCutterUtils::CreateCutters(polyLine, 1); }, tests::Raises(0, u"Not implemented"));
    EXPECT_THAT([] { (void)vx2dCutterUtils::CreateVertexCutters({Contour()}, 1); },
                tests::Raises<vxcadcamException>(cadcam::codes::NoContourEnds));
}

} // namespace
} // namespace intersect
