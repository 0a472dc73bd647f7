/*
 * Checks cutting a part out of a curve, given by two parameters or by two points. Parts are
 * compared with the whole curve by evaluating both at matching parameters. Circles get tests of
 * their own, because the ends of a whole or nearly whole circle (almost) coincide and don't tell
 * it from an arc without length.
 */
#include <cadcam/curves/making/subgeometry.h>

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

namespace
{

using cadcam::vxGeometryEvaluator::GetPointFromParameter;
using intersect::GetSubGeometry;
using Arc = cadcam::vx2dArc<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

TEST(GetSubGeometry, RunsBetweenTheParameters)
{
    tests::PlaneCurves curves(1);
    for (int index = 0; index < 2000 && !HasFailure(); ++index)
    {
        SCOPED_TRACE(index);
        const Arc arc = curves.MakeArc();
        const Line line = curves.MakeLine();
        const double from = curves.MakeNumber(0, 1);
        // May be smaller than from; the piece then runs backwards along the curve.
        const double to = curves.MakeNumber(0, 1);
        // The list type is spelled out because pointers to an arc and to a line have no common
        // type to deduce.
        for (const cadcam::vx2dGeometry<double>* const curve :
             std::initializer_list<const cadcam::vx2dGeometry<double>*>{&arc, &line})
        {
            const auto piece = GetSubGeometry(*curve, from, to);
            for (const double part : {0.0, 0.3, 0.5, 1.0})
            {
                // From 0.8 to 0.2, the part 0.3 of the piece lies at 0.8 - 0.18 = 0.62 of the
                // curve.
                const Point expected = GetPointFromParameter(*curve, from + part * (to - from));
                const Point point = GetPointFromParameter(*piece, part);
                EXPECT_NEAR(point.x, expected.x, 1e-6); // arcs that hardly bend become lines
                EXPECT_NEAR(point.y, expected.y, 1e-6);
            }
        }
    }
}

TEST(GetSubGeometry, KeepsWholeCirclesWhole)
{
    const Arc circle({1, 2}, 3, 90, -360);
    const auto whole = GetSubGeometry(circle, 0, 1);
    EXPECT_EQ(whole->GetLength(), circle.GetLength());
    EXPECT_EQ(whole->GetStartPoint(), circle.GetStartPoint());

    // Runs the circle the other way, so a quarter of the way along is three quarters of the
    // original.
    const auto back = GetSubGeometry(circle, 1, 0);
    EXPECT_EQ(GetPointFromParameter(*back, 0.25), GetPointFromParameter(circle, 0.75));
}

TEST(GetSubGeometry, KeepsCirclesThatLackATrace)
{
    for (const double scale : {1e-2, 1.0, 1e5})
    {
        tests::PlaneCurves random(1, scale);
        // The fraction missing from the circle. Even 1 - 1e-16 is still less than 1 as a double,
        // so the smallest trace isn't lost to rounding here.
        for (const double trace : {1e-16, 1e-15, 1e-12, 1e-6, 1e-3})
            for (int i = 0; i < 100; ++i)
            {
                const double sweep = i % 2 == 0 ? 360 : -360;
                const Arc circle(
                    random.MakePoint(), scale * random.MakeNumber(0.1, 2), random.MakeNumber(0, 360), sweep);
                const auto piece = GetSubGeometry(circle, 0, 1 - trace);
                // A piece that collapsed to the tiny arc between its ends would give nearly 0 here
                // instead of nearly 1. Dividing by the whole length makes the bound independent of
                // the scale.
                EXPECT_NEAR(piece->GetLength() / circle.GetLength(), 1 - trace, 1e-9) << trace << " of " << scale;
                EXPECT_EQ(piece->GetEndPoint(), GetPointFromParameter(circle, 1 - trace));
            }
    }
}

TEST(GetSubGeometry, RunsBetweenPointsOfLinesAndArcs)
{
    // The points are given against the direction of the line, and the piece follows their order.
    const auto piece = GetSubGeometry(Line({0, 0}, {4, 0}), Point{3, 0}, Point{1, 0});
    EXPECT_TRUE(cadcam::vxGeometryUtils::IsLine(*piece));
    EXPECT_EQ(piece->GetStartPoint(), (Point{3, 0}));
    EXPECT_EQ(piece->GetEndPoint(), (Point{1, 0}));

    // {3, 1} lies 1 above the line and so has no parameter on it.
    EXPECT_THAT([] { (void)GetSubGeometry(Line({0, 0}, {4, 0}), Point{3, 1}, Point{1, 0}); },
                tests::Raises(0,
                              u"cadcam::vxGeometryEvaluator::GetParameterFromPointTemplate: "
                              u"Point is not on the given geometry."));
    EXPECT_THAT([] { (void)GetSubGeometry(cadcam::vx2dPoint<double>(), 0, 1); }, tests::Raises(0, u"Not implemented"));
}

} // namespace
