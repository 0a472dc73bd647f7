/*
 * Checks the direction that GetDirection tells for a parameter between 0 and 1 on arcs, polylines
 * and contours. A parameter of a contour is a share of its whole length, so the tests divide a way
 * along it by GetLength. Expected directions count by their sense alone, whatever their length.
 * Parameters outside the range and curves or places without a direction must raise an exception.
 */
#include <cadcam/curves/measuring/vx2dGeometryTangentCalc.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPoint.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <tuple>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Geometry = cadcam::vx2dGeometry<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using cadcam::vx2dGeometryTangentCalc::GetDirection;

/// Ends in an arc that leads on to the right and up.
Contour MakeContour()
{
    Contour contour;
    contour.PushBack(Line({0, 0}, {3, 0}));
    contour.PushBack(Line({3, 0}, {3, 7}));
    // Starts at 180 degrees, which is (3, 7), where the second line ends, and turns clockwise to
    // (13, 17), where the tangent is (1, 0).
    contour.PushBack(Arc({13, 7}, 10, 180, -90));
    return contour;
}

TEST(vx2dGeometryTangentCalc, TellsWhereTheCurveLeads)
{
    const Contour contour = MakeContour();
    const double length = contour.GetLength();
    const Arc arc({1, 1}, 2, 0, 90);
    const Arc clockwise({1, 1}, 2, 90, -90);
    const PolyLine polyLine({{0, 0}, {1, 0}, {1, 1}});
    const struct
    {
        const Geometry& curve;
        double parameter;
        // Needn't have unit length: {-1, 1} stands for the tangent halfway along a quarter circle.
        Point direction;
    } cases[] = {
        {arc, 0, {0, 1}},
        {arc, 0.5, {-1, 1}},
        {arc, 1, {-1, 0}},
        {clockwise, 0, {1, 0}},
        {clockwise, 0.5, {1, -1}},
        {polyLine, 0, {1, 0}},
        {polyLine, 1, {0, 1}},
        {contour, 0, {1, 0}},
        {contour, 2 / length, {1, 0}},
        {contour, 3 / length, {1, 0}}, // the joint still belongs to the first line
        {contour, 4 / length, {0, 1}},
        {contour, 1, {1, 0}},
    };
    for (const auto& [curve, parameter, expected] : cases)
    {
        const Point direction = GetDirection(curve, parameter);
        // The cross product grows with the length of the direction, so the tolerance has to grow
        // with it.
        const double tolerance = 1e-14 * GetLength(direction);
        EXPECT_NEAR(Cross(direction, expected), 0, tolerance) << testing::PrintToString(direction);
        // Parallel vectors may still point opposite ways, which the cross product can't tell; a
        // zero direction fails here, too.
        EXPECT_GT(Dot(direction, expected), 0) << testing::PrintToString(direction);
    }
}

TEST(vx2dGeometryTangentCalc, StaysOnTheElementDespiteRounding)
{
    const Contour contour = MakeContour();
    // The ways run from 3 - 5e-14 to 3 + 5e-14, across the joint between the two lines.
    for (int i = 0; i <= 1000; ++i) // joints lie a trace outside the element that is asked
        EXPECT_NO_THROW(std::ignore = GetDirection(contour, (3 + (i - 500) * 1e-16) / contour.GetLength()));
}

TEST(vx2dGeometryTangentCalc, RefusesWhatHasNoDirection)
{
    const std::string polyLineError = "cadcam::vx2dGeometryTangentCalc<double>::vxDirectionCalcVisitor::Visit: ";
    // The returned function keeps a reference to the curve, so a temporary curve has to be used up
    // within the same statement.
    const auto asking = [](const Geometry& curve, double parameter)
    { return [&curve, parameter] { std::ignore = GetDirection(curve, parameter); }; };
    const Line line({0, 0}, {1, 0});
    EXPECT_THAT(asking(line, 1.0000001), testing::Throws<misc::vxRangeException<double>>());
    EXPECT_THAT(asking(cadcam::vx2dPoint<double>(), 0), tests::Raises(0, "Not implemented"));
    EXPECT_THAT(asking(Contour(), 0), tests::Raises(0, "Can't determine tangent for empty contour"));
    EXPECT_THAT(asking(PolyLine({{0, 0}}), 0),
                tests::Raises(0, misc::vxstring(polyLineError + "Can't determine tangent for empty polyline")));
    EXPECT_THAT(asking(PolyLine({{0, 0}, {1, 0}}), 0.5),
                tests::Raises(0, misc::vxstring(polyLineError + "Custom parameter direction is not implemented!")));
}

} // namespace
