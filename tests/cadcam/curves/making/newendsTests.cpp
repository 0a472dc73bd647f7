/*
 * Checks how a curve is rebuilt between two given end points. A table pairs old curves with the
 * expected new ones, both ends being replaced at once, and a contour is refused.
 */
#include <cadcam/curves/making/newends.h>

#include <cadcam/curves/isequal.h>
#include <cadcam/curves/vx2dContour.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

TEST(ReconstructGeometry, MovesEnds)
{
    const Point start{1, 0};
    const Point end{3, 0};
    // Arcs are led by their old middle point. The half circle from {3, 0} to {1, 0} has its middle
    // at {2, 1}; running through it from {1, 0} to {3, 0} means clockwise, 180 by -180. If the
    // middle is already on the straight way between the new ends, as {2, 0} is for the arc around
    // {2, 5}, a line comes out.
    const struct
    {
        const char* name;
        misc::vxAutoPointer<cadcam::vx2dGeometry<double>> curve;
        // Equal to start where a circle must close or the curve has no length; the start is the
        // same in each case.
        Point end;
        misc::vxAutoPointer<cadcam::vx2dGeometry<double>> expected;
    } cases[] = {
        {"line", misc::MakeAutoPointer<Line>(), end, misc::MakeAutoPointer<Line>(start, end)},
        {"line without length", misc::MakeAutoPointer<Line>(), start, misc::MakeAutoPointer<Line>(start, start)},
        {"arc through its middle",
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 1, 0, 180),
         end,
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 1, 180, -180)},
        {"circle",
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 1, 180, 360),
         start,
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 1, 180, 360)},
        {"clockwise arc becomes a circle",
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 1, 170, -340),
         start,
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 1, 180, -360)},
        {"arc without length",
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 2, 0, 0),
         start,
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 1, 180, 0)},
        {"arc that is flat",
         misc::MakeAutoPointer<Arc>(Point{2, 0}, 1, 0, 1e-3),
         end,
         misc::MakeAutoPointer<Line>(start, end)},
        {"arc that gets flat",
         misc::MakeAutoPointer<Arc>(Point{2, 5}, 5, 225, 90),
         end,
         misc::MakeAutoPointer<Line>(start, end)},
        {"arc with its middle left behind",
         misc::MakeAutoPointer<Arc>(Point{1, 0}, 0.1, 45, 90),
         end,
         misc::MakeAutoPointer<Line>(start, end)},
    };
    for (const auto& c : cases)
        EXPECT_TRUE(cadcam::IsEqual(*cadcam::ReconstructGeometry(*c.curve, start, c.end), *c.expected)) << c.name;

    EXPECT_THAT([&] { return cadcam::ReconstructGeometry(Contour(), start, end); },
                tests::Raises(0, u"Not implemented"));
}

} // namespace
