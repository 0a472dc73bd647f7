/*
 * Feeds chains of arcs to MergeContourArcs, which gets no tolerance here, and to MergeArcs, which
 * does, and checks what comes back. Small contours are compared by the letters of their kinds, A
 * for an arc and L for a line. The larger inputs are generated: an arc cut into pieces must come
 * back whole, while spirals and wobbling circles must shrink and still pass within the tolerance
 * of points on the arcs they were made from.
 */
#include <cadcam/contours/vx2dArcMerger.h>

#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/making/subgeometry.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <tests/support/Contours.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <cmath>
#include <utility>

namespace cadcam::vx2dArcMerger
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using tests::GetKinds;
using tests::MakeContour;

TEST(vx2dArcMerger, MergesOnlyPiecesOfOneCircle)
{
    struct Case
    {
        const char* name;
        Contour contour;
        std::string kinds;
    };
    // Centres 1e-9 apart already count as two circles. The arc of radius 2 round (0, 1) starts at
    // (0, 3), just where its neighbour ends, so meeting ends alone are not enough. Sweeps of 270
    // and 180 degrees would add up to 450, more than a full turn. The line in the last case has no
    // length and still keeps its neighbours apart.
    const Case cases[] = {
        {"quarters", MakeContour(Arc({1, 2}, 3, 0, 90), Arc({1, 2}, 3, 90, 90)), "A"},
        {"there and back", MakeContour(Arc({1, 2}, 3, 0, 90), Arc({1, 2}, 3, 90, -90)), "AA"},
        {"another centre", MakeContour(Arc({0, 0}, 3, 0, 90), Arc({0, 1e-9}, 3, 90, 90)), "AA"},
        {"another radius", MakeContour(Arc({0, 0}, 3, 0, 90), Arc({0, 1}, 2, 90, 90)), "AA"},
        {"an arc left out", MakeContour(Arc({0, 0}, 3, 0, 90), Arc({0, 0}, 3, 100, 90)), "AA"},
        {"more than a circle", MakeContour(Arc({0, 0}, 3, 0, 270), Arc({0, 0}, 3, 270, 180)), "AA"},
        {"a line between", MakeContour(Arc({0, 0}, 3, 0, 90), Line({0, 3}, {0, 3}), Arc({0, 0}, 3, 90, 90)), "ALA"},
    };
    for (const Case& tested : cases)
        EXPECT_EQ(GetKinds(MergeContourArcs(tested.contour, ClosingJoint::Kept)), tested.kinds) << tested.name;
}

TEST(vx2dArcMerger, RestoresTheArcThatWasCut)
{
    tests::PlaneCurves curves(3, 10);
    for (int turn = 0; turn < 2000; ++turn)
    {
        const Arc arc = curves.MakeArc();
        if (std::abs(arc.GetSweepAngle()) < 1) // its pieces count as lines
            continue;
        Curves pieces;
        double from = 0;
        // The exchange returns the previous cut as the start of this piece and stores the new one
        // for the next, so the pieces join up: 0 to 0.2, on to the random cut, on to 0.8, and on
        // to 1.
        for (const double to : {0.2, curves.MakeNumber(0.3, 0.7), 0.8, 1.0})
            pieces.push_back(intersect::GetSubGeometry(arc, std::exchange(from, to), to));

        const Curves merged = MergeArcs(pieces, 1e-9);
        ASSERT_EQ(merged.size(), 1U) << turn << " " << arc.GetRadius() << " " << arc.GetSweepAngle() << " "
                                     << GetKinds(Contour(pieces)) << GetKinds(Contour(merged));
        const auto& restored = dynamic_cast<const Arc&>(*merged.front());
        // The ends must match exactly, while sweep and radius are worked out anew from rounded
        // pieces and may differ slightly.
        EXPECT_EQ(restored.GetStartPoint(), arc.GetStartPoint());
        EXPECT_EQ(restored.GetEndPoint(), arc.GetEndPoint());
        EXPECT_NEAR(restored.GetSweepAngle(), arc.GetSweepAngle(), 1e-5) << turn;
        EXPECT_NEAR(restored.GetRadius(), arc.GetRadius(), 1e-6 * arc.GetRadius()) << turn;
    }
}

TEST(vx2dArcMerger, StaysNearAllArcsOfASpiral)
{
    constexpr double Tolerance = 1e-6;
    Contour spiral;
    vxTPoint2d<double> centre;
    for (int degree = 0; degree < 300; ++degree)
    {
        const double radius = 10 + 1e-5 * degree;
        const Arc arc(centre, radius, degree, 1);
        spiral.PushBack(arc);
        // Shifting the centre by 1e-5 straight away from the arc's end lengthens the distance to
        // that end from 10 to 10.00001 after the first arc, which is the radius of the second one.
        centre = centre - 1e-5 / radius * (arc.GetEndPoint() - centre); // the next one goes on in the same direction
    }
    const Contour merged{MergeArcs(spiral.GetElements(), Tolerance)};
    // Without this bound a merger that returned its 300 arcs untouched would pass.
    EXPECT_LT(merged.GetElements().size(), 150U);
    for (const auto& arc : spiral.GetElements())
        for (const double parameter : {0.0, 0.5})
        {
            const auto point = vxGeometryEvaluator::GetPointFromParameter(*arc, parameter);
            EXPECT_LE(std::sqrt(vxMinSquaredDistance::Calculate(point, merged).squaredDistance), 1.1 * Tolerance);
        }
}

TEST(vx2dArcMerger, StaysNearTheJointsOfArcsThatWobble)
{
    constexpr double Tolerance = 1e-3;
    tests::PlaneCurves random(23);
    std::size_t merges = 0;
    for (int turn = 0; turn < 300; ++turn)
    {
        Contour wobbling;
        vxTPoint2d<double> start{10, 0};
        for (int i = 1; i <= 20; ++i)
        {
            const double radius = 10 + random.MakeNumber(-Tolerance, Tolerance);
            const vxTPoint2d<double> end = Arc({0, 0}, radius, 10 * i, 10).GetStartPoint();
            const vxTPoint2d<double> middle = Arc({0, 0}, 10, 10 * i - 5, 10).GetStartPoint();
            // The joints lie off the circle of radius 10 by up to the tolerance, but the middle
            // points lie on it, so neighbouring arcs differ in centre and radius.
            wobbling.PushBack(CreateArcThroughThreePoints(std::exchange(start, end), middle, end));
        }
        const Contour merged{MergeArcs(wobbling.GetElements(), Tolerance)};
        merges += wobbling.GetElements().size() - merged.GetElements().size();
        for (const auto& arc : wobbling.GetElements())
            ASSERT_LE(std::sqrt(vxMinSquaredDistance::Calculate(arc->GetEndPoint(), merged).squaredDistance),
                      1.001 * Tolerance)
                << turn;
    }
    // Out of 6000 arcs in all turns; this shows that the distances above were not met by merging
    // nothing.
    EXPECT_GT(merges, 1000U);
}

TEST(vx2dArcMerger, MergesAcrossTheEndsOfAClosedContour)
{
    // The last arc ends at 120 degrees, where the first begins. With that joint dissolved, all
    // three arcs become one from 0 to 180 degrees and the contour begins with the line. With it
    // kept, just the inner pair at 50 degrees merges.
    const Contour halfDisc =
        MakeContour(Arc({0, 0}, 1, 120, 60), Line({-1, 0}, {1, 0}), Arc({0, 0}, 1, 0, 50), Arc({0, 0}, 1, 50, 70));
    ASSERT_TRUE(halfDisc.IsClosed());
    EXPECT_EQ(GetKinds(MergeContourArcs(halfDisc, ClosingJoint::Dissolved)), "LA");
    EXPECT_EQ(GetKinds(MergeContourArcs(halfDisc, ClosingJoint::Kept)), "ALA");
}

} // namespace
} // namespace cadcam::vx2dArcMerger
