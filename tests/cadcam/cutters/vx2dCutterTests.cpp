/*
 * Checks the cutters that take away the part of a curve inside a disc, a rectangle about a line or
 * a strip about an arc. GetKeptIntervals answers with the parameter intervals left over, where 0
 * to 1 is the whole curve. What touches or runs along the boundary is kept, whereas IsInside has
 * its own rule for the boundary of each shape. Chosen cases come first, then generated curves,
 * compared with outlines at the same distance and with distances measured without the cutters.
 */
#include <cadcam/curves/making/offsetline.h>
#include <cadcam/curves/measuring/vx2dGeometryTangentCalc.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/cutters/vx2dArcStripCutter.h>
#include <cadcam/cutters/vx2dCircleCutter.h>
#include <cadcam/cutters/vx2dRectangleCutter.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/vectors.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace intersect
{
namespace
{

using Point = vx2dCutter::Point;
using Line = vx2dCutter::Line;
using Arc = vx2dCutter::Arc;
using Curve = cadcam::vx2dGeometry<double>;

const ParameterIntervals Whole = {{0, 1}};

TEST(vx2dCutter, KeepsWhatLiesOutside)
{
    const vx2dCircleCutter disc({0, 0}, 1);
    const vx2dRectangleCutter rectangle(Line({0, 0}, {2, 0}), 1);
    // Spans x from 0 to 0.5 and y from -1.8 to -0.2.
    const vx2dRectangleCutter behind(Line({0.5, -1}, {0, -1}), 0.8);
    const vx2dArcStripCutter strip(Arc({0, 0}, 2, 0, 90), 0.5);
    // The half width equals the radius, so the strip reaches the centre and becomes a quarter disc
    // of radius 4.
    const vx2dArcStripCutter sector(Arc({0, 0}, 2, 90, -90), 2);
    const vx2dArcStripCutter ring(Arc({0, 0}, 2, 0, 360), 0.5);
    // Binary fractions can't hold these coordinates exactly, so the edges met below carry rounding
    // errors.
    const Point corner{2 * 0.1 + 123.4567, -98.71};
    const vx2dRectangleCutter uneven(Line(corner, {0.1 + 123.4567, -0.1 - 98.71}), 0.1);

    struct Case
    {
        const char* name;
        const vx2dCutter& cutter;
        misc::vxAutoPointer<Curve> curve;
        ParameterIntervals expected;
    };
    const auto line = [](Point a, Point b) { return misc::MakeAutoPointer<Line>(a, b); };
    const auto arc = [](Point centre, double radius, double start, double sweep)
    { return misc::MakeAutoPointer<Arc>(centre, radius, start, sweep); };
    // A line from -2 to 2 meets the disc at x = -1 and 1, so (x + 2) / 4 gives 0.25 and 0.75. At
    // height 1 the strip's arcs of radius 1.5 and 2.5 are met at sqrt(1.25) and sqrt(5.25), and (x
    // + 1) / 4 gives the parameters. The line between (1.5, 0) and (2.5, 0) lies on the end of the
    // strip and is kept, but the ring cuts it, having no ends even where it begins. A curve
    // without length is kept or cut as one point.
    const Case cases[] = {
        {"through a disc", disc, line({-2, 0}, {2, 0}), {{0, 0.25}, {0.75, 1}}},
        {"inside a disc", disc, line({-0.5, 0}, {0.5, 0}), {}},
        {"touching a disc", disc, line({-2, 1}, {2, 1}), Whole},
        {"on the circle", disc, arc({0, 0}, 1, 17, 200), Whole},
        {"beside the disc", disc, line({-2, 3}, {2, 3}), Whole},
        {"through a rectangle", rectangle, line({1, -2}, {1, 2}), {{0, 0.25}, {0.75, 1}}},
        {"on its side, backwards", rectangle, line({2, -1}, {0, -1}), Whole},
        {"nearly on its side", rectangle, line({2, -1 + 1e-9}, {0, -1 + 1e-9}), {}},
        {"touching its side", rectangle, arc({1, 2}, 1, 180, 180), Whole},
        {"touching its end half way", behind, arc({-0.5, -0.5}, 0.5, 180, 359.9999999), Whole},
        {"through a strip",
         strip,
         line({-1, 1}, {3, 1}),
         {{0, (std::sqrt(1.25) + 1) / 4}, {(std::sqrt(5.25) + 1) / 4, 1}}},
        {"on its outer arc", strip, arc({0, 0}, 2.5, 10, 30), Whole},
        {"on its inner arc", strip, arc({0, 0}, 1.5, 10, 300), Whole},
        {"within its outer arc", strip, arc({0, 0}, 2.5 - 1e-9, 45, 90), {{0.5, 1}}},
        {"on its end", strip, line({2.5, 0}, {1.5, 0}), Whole},
        {"across a ring where it begins", ring, line({1.5, 0}, {2.5, 0}), {}},
        {"up to the side, but for rounding", uneven, arc(corner, 0.1, 225, -90), {}},
        {"a point as a line in a disc", disc, line({0.5, 0}, {0.5, 0}), {}},
        {"a point as a line beside a disc", disc, line({2, 0}, {2, 0}), Whole},
        {"a point as an arc that doesn't turn, in a rectangle", rectangle, arc({1, 0}, 0.5, 90, 0), {}},
        {"a point as an arc that doesn't turn, beside a strip", strip, arc({0, 0}, 1, 45, 0), Whole},
        {"a point as an arc without radius, in a strip", strip, arc({2, 0.1}, 0, 0, 90), {}},
        {"a point as an arc without radius, beside a rectangle", rectangle, arc({1, 2}, 0, 0, 90), Whole},
        {"through a sector", sector, line({-1, 1}, {1, 1}), {{0, 0.5}}},
    };
    for (const Case& tested : cases)
    {
        SCOPED_TRACE(tested.name);
        const ParameterIntervals kept = tested.cutter.GetKeptIntervals(*tested.curve);
        // Has to stop the test on failure, since the loop below indexes both lists.
        ASSERT_EQ(kept.size(), tested.expected.size());
        for (std::size_t i = 0; i < kept.size(); ++i)
        {
            EXPECT_NEAR(kept[i].start, tested.expected[i].start, 1e-14);
            EXPECT_NEAR(kept[i].end, tested.expected[i].end, 1e-14);
        }
    }
}

TEST(vx2dCutter, KeepsTheOutlineMadeAtItsDistance)
{
    tests::PlaneCurves curves(23, 100);
    for (int turn = 0; turn < 2000; ++turn)
    {
        const double halfWidth = curves.MakeNumber(0.01, 30);
        const Line line = curves.MakeLine();
        const Arc arc = curves.MakeArc();
        const vx2dRectangleCutter rectangle(line, halfWidth);
        const vx2dArcStripCutter strip(arc, halfWidth);
        for (const double distance : {halfWidth, -halfWidth})
        {
            // The offset line lies on the side of the rectangle up to rounding, whatever its
            // direction, so no sliver may be cut from it.
            ASSERT_EQ(rectangle.GetKeptIntervals(cadcam::OffsetLine(line, distance, distance)), Whole) << turn;
            Arc moved = arc;
            moved.Offset(distance);
            // The arc moves towards its centre if distance and sweep have the same sign. Moved by
            // the radius or more, it reaches or passes the centre, where the strip has no inner
            // arc to coincide with.
            const bool isBeyondCentre = (distance > 0) == (arc.GetSweepAngle() > 0) && halfWidth >= arc.GetRadius();
            ASSERT_TRUE(isBeyondCentre || strip.GetKeptIntervals(moved) == Whole) << turn;
        }
    }
}

TEST(vx2dCutter, CountsItsBoundaryByShape)
{
    const vx2dCircleCutter disc({0, 0}, 1);
    // The disc leaves its circle out, while the rectangle and the strip count their edges in, up
    // to the corners.
    EXPECT_FALSE(disc.IsInside({0, 1}));
    EXPECT_TRUE(disc.IsInside({0, 1 - 1e-11}));

    const vx2dRectangleCutter rectangle(Line({0, 0}, {2, 0}), 1);
    EXPECT_TRUE(rectangle.IsInside({2, 1}));
    EXPECT_FALSE(rectangle.IsInside({2 + 2e-12, 0}));

    const vx2dArcStripCutter strip(Arc({0, 0}, 2, 90, -90), 0.5);
    const auto at = [](double degrees)
    { return Point{2 * std::cos(degrees / 57.29577951308232), 2 * std::sin(degrees / 57.29577951308232)}; };
    EXPECT_TRUE(strip.IsInside({0, 2.5}));
    EXPECT_TRUE(strip.IsInside({1.5, 0}));
    // At radius 2, 1e-10 degrees is about 3.5e-12, which is enough to be outside.
    EXPECT_FALSE(strip.IsInside(at(-1e-10)));
    EXPECT_FALSE(strip.IsInside(at(90 + 1e-10)));
}

TEST(vx2dCutter, RefusesWhatItCannotCut)
{
    const vx2dCircleCutter disc({0, 0}, 1);
    // A point element is refused, unlike a line of length 0, which is cut as a point.
    EXPECT_THROW((void)disc.GetKeptIntervals(cadcam::vx2dPoint<double>(Point{0, 0})), misc::vxException);
    // Without length the line gives the rectangle no direction.
    EXPECT_THROW(vx2dRectangleCutter(Line({1, 1}, {1, 1}), 1), vxcadcamException);
}

/// Whether the point lies beside the curve, no further than the half width, told by the nearest point of the curve.
/// Nothing where rounding decides.
std::optional<bool> IsBeside(const Point& point, const Curve& curve, double halfWidth, double noise)
{
    const auto nearest = cadcam::vxMinSquaredDistance::Calculate(point, curve);
    const double distance = std::sqrt(nearest.squaredDistance);
    if (distance > halfWidth + noise)
        return false;
    const Point tangent =
        cadcam::GetNormalized(cadcam::vx2dGeometryTangentCalc::GetDirection(curve, nearest.parameter));
    // From a nearest point within the curve, the way to the point is at right angles to the
    // tangent, so the product is about 0. It differs from 0 where the nearest point is an end and
    // the point lies past it.
    const bool isBeyondEnd = std::abs(Dot(point - nearest.point, tangent)) > noise;
    if (isBeyondEnd)
        return false;
    // Near an end the tangent test can fall either way, as the distance test can near the half
    // width.
    const double fromEnd = std::min(nearest.parameter, 1 - nearest.parameter) * curve.GetLength();
    if (distance > halfWidth - noise || fromEnd <= noise)
        return std::nullopt;
    return true;
}

bool IsKept(const ParameterIntervals& kept, double parameter)
{
    // The ends of an interval count as kept, like the boundary they may lie on.
    return std::ranges::any_of(kept,
                               [=](const ParameterInterval& interval)
                               { return interval.start <= parameter && parameter <= interval.end; });
}

TEST(vx2dCutter, AgreesWithTheDistancesOfAllPointsOnTheCurve)
{
    for (const double scale : {1e-3, 1.0, 1e4})
    {
        tests::PlaneCurves curves(17, scale);
        // Grows with the scale, as rounding errors do with the coordinates.
        const double noise = 1e-7 * scale;
        int decided = 0;
        for (int turn = 0; turn < 4000; ++turn)
        {
            const double halfWidth = scale * (curves.Choose(2) == 0 ? 0.5 : curves.MakeNumber(0.01, 1.5));
            const Line line = curves.MakeLine();
            const Arc arc = curves.MakeArc();
            const Line cutLine = curves.MakeLine();
            const Arc cutArc = curves.MakeArc();
            const vx2dRectangleCutter rectangle(line, halfWidth);
            const vx2dArcStripCutter strip(arc, halfWidth);
            const std::pair<const vx2dCutter&, const Curve&> shapes[] = {{rectangle, line}, {strip, arc}};
            for (const auto& [cutter, middle] : shapes)
                for (const Curve* cut : std::initializer_list<const Curve*>{&cutLine, &cutArc})
                {
                    const ParameterIntervals kept = cutter.GetKeptIntervals(*cut);
                    // Gives 37 samples, from 0.3 / 37 to about 36.3 / 37, clear of both ends of
                    // the curve.
                    for (double parameter = 0.3 / 37; parameter < 1; parameter += 1.0 / 37)
                    {
                        const Point point = cadcam::vxGeometryEvaluator::GetPointFromParameter(*cut, parameter);
                        const std::optional<bool> isInside = IsBeside(point, middle, halfWidth, noise);
                        if (!isInside)
                            continue;
                        ++decided;
                        ASSERT_EQ(IsKept(kept, parameter), !*isInside)
                            << "turn " << turn << ", scale " << scale << (&middle == &arc ? ", strip" : ", rectangle")
                            << (cut == &cutArc ? ", arc" : ", line") << " at " << parameter;
                    }
                }
        }
        // Each scale has 4000 * 2 * 2 * 37 = 592000 samples, so this ensures that most weren't
        // skipped as undecided.
        EXPECT_GT(decided, 400000);
    }
}

} // namespace
} // namespace intersect
