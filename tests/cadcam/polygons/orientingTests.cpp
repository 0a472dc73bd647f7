/*
 * Checks the signed area of polygons and the turning of closed outlines into a wanted direction,
 * for polylines as well as for contours with arcs. The area's sign tells the direction, positive
 * for counterclockwise, and the tests of Orient use it to see the result. Open and empty outlines
 * must be refused with different errors.
 */
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/codes.h>
#include <cadcam/polygons/orienting.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;

TEST(GetSignedArea, IsPositiveCounterClockwise)
{
    // Half of a width of 3 times a height of 2.
    EXPECT_EQ(cadcam::GetSignedArea(PolyLine({{1, 1}, {4, 1}, {4, 3}, {1, 1}})), 3);
    EXPECT_EQ(cadcam::GetSignedArea(PolyLine({{1, 1}, {4, 3}, {4, 1}, {1, 1}})), -3);
    // A single point counts as closed with no area, whereas two different points are an open
    // polyline.
    EXPECT_EQ(cadcam::GetSignedArea(PolyLine({{1, 1}})), 0);
    EXPECT_THAT([] { (void)cadcam::GetSignedArea(PolyLine({{1, 1}, {4, 1}})); },
                tests::Raises(cadcam::codes::OpenPolyLine));
}

TEST(Orient, ReversesOnlyWhatRunsTheOtherWay)
{
    const PolyLine triangle({{1, 1}, {4, 1}, {4, 3}, {1, 1}});
    PolyLine oriented = triangle;
    cadcam::Orient(oriented, false);
    EXPECT_EQ(oriented.GetPoints(), triangle.GetPoints());
    cadcam::Orient(oriented, true);
    EXPECT_EQ(cadcam::GetSignedArea(oriented), -3);

    for (const double radius : {1e-6, 0.01, 1.0, 1e5})
        for (const double sweep : {360, -360})
            for (const bool clockwise : {true, false})
            {
                Contour circle;
                // A full circle is one arc that starts and ends at the same point, so its
                // direction can't be told from its end points, only from the arc itself.
                circle.PushBack(Arc({3, 4}, radius, 0, sweep));
                cadcam::Orient(circle, clockwise);
                // The cast to a reference throws if the element is no longer an arc.
                EXPECT_EQ(dynamic_cast<const Arc&>(*circle.GetElements()[0]).IsClockwise(), clockwise) << radius;
            }
}

TEST(Orient, RefusesOpenOutlines)
{
    PolyLine open({{1, 1}, {4, 1}, {4, 3}});
    Contour openContour(open);
    EXPECT_THAT([&] { cadcam::Orient(open, true); }, tests::Raises(0, u"Can't orient open contour."));
    EXPECT_THAT([&] { cadcam::Orient(openContour, true); }, tests::Raises(0, u"Can't orient open contour."));
    EXPECT_THAT(
        []
        {
            PolyLine empty;
            cadcam::Orient(empty, true);
        },
        tests::Raises(cadcam::codes::EmptyContour));
    EXPECT_THAT(
        []
        {
            Contour empty;
            cadcam::Orient(empty, true);
        },
        tests::Raises(cadcam::codes::EmptyContour));
}

} // namespace
