/*
 * Checks that arcs are cut where they reach their greatest or least x or y. Each piece then runs
 * one way in both directions, so its bounding box is that of its two ends. A table covers single
 * arcs, random contours the property itself.
 */
#include <cadcam/contours/splitatextremumpoints.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/kindofcurve.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Point = cadcam::vxTPoint2d<double>;

TEST(SplitAtExtremumPoints, CutsArcsAtQuarterTurns)
{
    // From 45 degrees, a sweep of 270 passes 90, 180 and 270 and gives four pieces. A quarter turn
    // at the very start or end makes no cut, as it would leave an empty piece. From 89.99999 the
    // first piece would be just 1.7e-7 long, below the tolerance of 1e-6, so the arc stays whole.
    const struct
    {
        double start;
        double sweep;
        double tolerance;
        std::vector<double> angles; ///< at which pieces start
    } cases[] = {
        {45, 270, 0, {45, 90, 180, 270}},
        {315, -270, 0, {315, 270, 180, 90}},
        {0, 360, 0, {0, 90, 180, 270}},
        {0, -360, 0, {0, 270, 180, 90}},
        {315, 90, 0, {315, 0}},
        {0, 90, 0, {0}},
        {89.99999, 90.00001, 1e-6, {89.99999}},
        {0, 360, 3, {0}},
    };
    for (const auto& c : cases)
    {
        const auto pieces = cadcam::SplitArcAtExtremumPoints(Arc({3, 4}, 1, c.start, c.sweep), c.tolerance);
        ASSERT_EQ(pieces.size(), c.angles.size()) << c.start << ' ' << c.sweep;
        double length = 0;
        for (std::size_t i = 0; i < pieces.size(); ++i)
        {
            EXPECT_NEAR(pieces[i].GetStartAngle(), c.angles[i], 1e-12);
            EXPECT_EQ(pieces[i].IsClockwise(), c.sweep < 0);
            length += pieces[i].GetLength();
        }
        // At radius 1 the length is the sweep in radians; a sum that fits means no part is missing
        // or doubled.
        EXPECT_NEAR(length, std::abs(c.sweep) * std::numbers::pi / 180, 1e-12);
    }
}

TEST(SplitAtExtremumPoints, LeavesPiecesWithinTheBoxesOfTheirEnds)
{
    for (const double scale : {1e-6, 1.0, 1e5})
    {
        tests::PlaneCurves curves(11, scale);
        // Stops at the first contour that fails, which the trace below names, instead of reporting
        // thousands.
        for (int i = 0; i < 5000 && !HasFailure(); ++i)
        {
            SCOPED_TRACE(testing::Message() << "scale " << scale << ", number " << i);
            const Contour contour = curves.MakeContour(4);
            const Contour split = cadcam::SplitAtExtremumPoints(contour);
            EXPECT_TRUE(split.IsValid(0));
            // Compared exactly: only inner points may be new, the contour's own ends must not be
            // rounded.
            EXPECT_EQ(split.GetStartPoint(), contour.GetStartPoint());
            EXPECT_EQ(split.GetEndPoint(), contour.GetEndPoint());
            EXPECT_NEAR(split.GetLength(), contour.GetLength(), 1e-11 * scale);
            for (const auto& element : split.GetElements())
            {
                const auto ends = GetSegmentBoundingBox(element->GetStartPoint(), element->GetEndPoint());
                const auto box = element->GetBoundingBox();
                EXPECT_LT(GetLength(box.min - ends.min) + GetLength(box.max - ends.max), 1e-11 * scale);
            }
        }
    }
}

TEST(SplitAtExtremumPoints, RefusesCurvesWithinCurves)
{
    Contour contour({{0, 0}, {1, 0}, {1, 1}});
    EXPECT_TRUE(cadcam::IsEqual(cadcam::SplitAtExtremumPoints(contour), contour));
    // Added as one element, a contour within the contour, not as its separate lines.
    contour.PushBack(Contour(contour));
    EXPECT_THAT([&] { (void)cadcam::SplitAtExtremumPoints(contour); }, tests::Raises(0, u"Not implemented"));
}

} // namespace
