/*
 * Samples known arcs and outlines into dense runs of points, has the fitter reduce them again and
 * compares the result with the source. Most results are checked as a string with one letter per
 * element: A for an arc, L for a line, P for a point. The fitter is built from a largest radius
 * and a flag for merging straight runs, while the tolerance comes with each call. The last test
 * has no expected shape and measures distances both ways between outline and result instead.
 */
#include <cadcam/contours/vxPolyLineArcFitter.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using Arc = vx2dArc<double>;
using Line = vx2dLine<double>;
using PolyLine = vx2dPolyLine<double>;
using Contour = vx2dContour<double>;
using tests::GetKinds;

// Gives lines + 1 points at equal parameter steps, both ends included. lines must be at least 1,
// since 0 would divide zero by zero.
std::vector<Point> Sample(const vx2dGeometry<double>& curve, int lines)
{
    std::vector<Point> points;
    for (int i = 0; i <= lines; ++i)
        points.push_back(vxGeometryEvaluator::GetPointFromParameter(curve, static_cast<double>(i) / lines));
    return points;
}

TEST(vxPolyLineArcFitter, FindsTheArcsThatWereThere)
{
    const Arc quarter({10, 20}, 5, 30, 90);
    const Arc back({10, 20}, 5, 120, -200);
    const Arc circle({-3, 4}, 1000, 45, 360);
    const Arc flat({0, 0}, 5, 0, 3);
    // The tolerance grows with the radius, so the circle of radius 1000 is judged as strictly as
    // the arcs of radius 5. Ends must match exactly, but sweep and radius have some play because
    // neighbouring arcs fit the samples too.
    for (const Arc& arc : {quarter, back, circle})
    {
        const Contour fitted =
            vxPolyLineArcFitter{2000, true}.FitPolyLine(PolyLine(Sample(arc, 100)), 0.01 * arc.GetRadius());
        ASSERT_EQ(GetKinds(fitted), "A");
        const auto& found = dynamic_cast<const Arc&>(*fitted.GetElements().front());
        EXPECT_EQ(found.GetStartPoint(), arc.GetStartPoint());
        EXPECT_EQ(found.GetEndPoint(), arc.GetEndPoint());
        EXPECT_NEAR(found.GetSweepAngle(), arc.GetSweepAngle(), 2);
        EXPECT_NEAR(found.GetRadius(), arc.GetRadius(), 0.01 * arc.GetRadius());
    }
    // Over 3 degrees an arc of radius 5 rises 5 * (1 - cos 1.5°) = 0.0017 above its chord, less
    // than the tolerance of 0.01, so one line will do.
    EXPECT_EQ(GetKinds(vxPolyLineArcFitter{20, true}.FitPolyLine(PolyLine(Sample(flat, 100)), 0.01)), "L");
    EXPECT_GT(GetKinds(vxPolyLineArcFitter{2, true}.FitPolyLine(PolyLine(Sample(back, 100)), 0.01)).size(), 5U)
        << "an arc larger than allowed";
}

TEST(vxPolyLineArcFitter, LeavesShortAndStraightRunsLines)
{
    const PolyLine square({{0, 0}, {1, 0}, {1, 1}, {0, 1}});
    const PolyLine straight({{0, 0}, {1, 1}, {2, 2}, {3, 3}, {5, 5}, {9, 9}});
    const PolyLine thereAndBack({{0, 0}, {1, 0}, {5, 0}, {9, 0}, {4, 0}, {2, 0}});
    const vxPolyLineArcFitter merging{100, true};
    // The corners lie on a circle of radius 0.71 and the edges stray 0.21 from it, so the
    // tolerance alone would admit an arc. The three lines must stay all the same.
    EXPECT_EQ(GetKinds(merging.FitPolyLine(square, 0.5)), "LLL");
    EXPECT_EQ(GetKinds(merging.FitPolyLine(straight, 0.1)), "L");
    EXPECT_EQ(GetKinds(vxPolyLineArcFitter{100, false}.FitPolyLine(straight, 0.1)), "LLLLL");
    // One line from the first point to the last would end at x = 2 and lose the way out to 9,
    // which the bounding box reveals.
    EXPECT_EQ(merging.FitPolyLine(thereAndBack, 0.1).GetBoundingBox(), thereAndBack.GetBoundingBox());
    EXPECT_EQ(GetKinds(merging.FitPolyLine(PolyLine({{1, 1}}), 0.1)), "P");
    EXPECT_EQ(GetKinds(merging.FitPolyLine(PolyLine(), 0.1)), "");
}

TEST(vxPolyLineArcFitter, CopiesArcsAndFitsTheRunsBetween)
{
    const Arc first({0, 0}, 5, 0, 90);
    const Arc sampled({0, 3}, 2, 90, 90);
    Contour contour;
    contour.PushBack(first);
    const PolyLine run(Sample(sampled, 50));
    // The 50 lines lead from (0, 5), where the first arc ends, to (-2, 3), where the last one
    // begins.
    for (const Line& line : run.GetLines())
        contour.PushBack(line);
    contour.PushBack(Arc({-3, 3}, 1, 0, -180));

    const vxPolyLineArcFitter fitter{10, true};
    EXPECT_EQ(GetKinds(fitter.Fit2dPolyline(contour, 0.001)), "AAA");
    EXPECT_EQ(fitter.Fit2dPolyline(contour, 0).GetElements().size(), contour.GetElements().size());

    contour.PushBack(vx2dPoint<double>(Point{-4, 3}));
    EXPECT_THAT(
        [&] { (void)fitter.Fit2dPolyline(contour, 0.001); },
        tests::Raises(0, u"cadcam::vxPolyLineArcFitter::Fit2dPolyline: Can't process anything other than arc or line"));
}

TEST(vxPolyLineArcFitter, FindsWholeCirclesHoweverFineTheyAre)
{
    for (const double tolerance : {0.1, 0.01, 0.001})
        for (int lines = 240; lines < 400; lines += 7)
        {
            // The direction alternates with the line count. With 240 lines a chord strays 0.00086
            // from the circle, just below the smallest tolerance of 0.001.
            std::vector<Point> points = Sample(Arc({3, 0}, 10, 17, lines % 2 == 0 ? 360 : -360), lines);
            // Rounding may leave the last sample beside the first; copying it closes the outline
            // exactly.
            points.back() = points.front();
            const Contour fitted = vxPolyLineArcFitter{14.2, true}.FitPolyLine(PolyLine(points), tolerance);
            EXPECT_EQ(GetKinds(fitted), "A") << lines << " lines, tolerance " << tolerance;
        }
}

/// These took minutes when each piece was tried anew from its first point on.
TEST(vxPolyLineArcFitter, CopesWithVeryFineOutlines)
{
    constexpr int Lines = 100000;
    const auto makeOval = [](double height)
    {
        std::vector<Point> points = Sample(Arc({0, 0}, 10, 0, 360), Lines);
        for (Point& point : points)
            point.y *= height;
        points.back() = points.front();
        return PolyLine(std::move(points));
    };
    PolyLine scratched(Sample(Arc({0, 0}, 10, 0, 324), Lines));
    // These neighbours lie near 162 degrees, where a shift in x is mostly radial: one moves
    // inwards and the other outwards by about 0.018, beyond the tolerance of 0.01. That may cost a
    // few elements but must not break up the rest.
    scratched.GetPoints()[Lines / 2].x += 0.019;
    scratched.GetPoints()[Lines / 2 + 1].x -= 0.019;

    const vxPolyLineArcFitter fitter{200, true};
    EXPECT_EQ(GetKinds(fitter.FitPolyLine(makeOval(1), 0.01)), "A");
    EXPECT_EQ(GetKinds(fitter.FitPolyLine(makeOval(0.9), 0.01)), "AAAAAAA");
    EXPECT_LE(GetKinds(fitter.FitPolyLine(scratched, 0.01)).size(), 5U);
}

TEST(vxPolyLineArcFitter, StaysWithinTheToleranceOfAnyOutline)
{
    for (const double scale : {1e-2, 1.0, 1e4})
    {
        tests::PlaneCurves curves(11, scale);
        for (int turn = 0; turn < 300; ++turn)
        {
            const double tolerance = scale * (curves.Choose(2) == 0 ? 0.01 : curves.MakeNumber(1e-4, 0.1));
            PolyLine outline;
            for (const auto& element : curves.MakeContour(1 + curves.Choose(4)).GetElements())
                for (const Point& point : Sample(*element, static_cast<int>(1 + curves.Choose(40))))
                    AppendDistinct(outline.GetPoints(), point);

            const vxPolyLineArcFitter fitter{3 * scale, curves.Choose(2) == 0};
            const Contour fitted = fitter.FitPolyLine(outline, tolerance);
            ASSERT_TRUE(fitted.IsValid(0)) << turn;
            ASSERT_EQ(fitted.GetStartPoint(), outline.GetStartPoint()) << turn;
            ASSERT_EQ(fitted.GetEndPoint(), outline.GetEndPoint()) << turn;
            const double limit = tolerance + 1e-9 * scale;
            const auto isNear = [limit](const Point& point, const vx2dGeometry<double>& curve)
            { return vxMinSquaredDistance::Calculate(point, curve).squaredDistance <= limit * limit; };
            for (const Point& point : outline.GetPoints())
                ASSERT_TRUE(isNear(point, fitted)) << "scale " << scale << ", turn " << turn;
            // Outline points near the result would not show an arc that bulges out between them,
            // so the result is sampled and measured against the outline too.
            for (const auto& element : fitted.GetElements())
                for (const Point& point : Sample(*element, 50))
                    ASSERT_TRUE(isNear(point, outline)) << "scale " << scale << ", turn " << turn;
        }
    }
}

} // namespace
} // namespace cadcam
