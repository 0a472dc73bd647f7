/*
 * Checks length, box and reversal of the spatial line, polyline and arc. The arc cases give start
 * and end as vectors from the centre, and the normal decides which way round the arc runs between
 * them.
 */
#include <cadcam/curves/vx3dArc.h>
#include <cadcam/curves/vx3dLine.h>
#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <numbers>
#include <vector>

namespace
{

using Arc = cadcam::vx3dArc<float>;
using Point = cadcam::vxTPoint3d<float>;

TEST(vx3dLine, HasABoxAndALength)
{
    cadcam::vx3dLine<double> line({0, 0, 0}, {1, 2, 2});
    line.Reverse();
    EXPECT_EQ(line.GetStartPoint(), (cadcam::vxTPoint3d<double>{1, 2, 2}));
    EXPECT_EQ(line.GetLength(), 3);
    EXPECT_EQ(line.GetBoundingBox(), (cadcam::vx3dBoundingBox<double>{{0, 0, 0}, {1, 2, 2}}));
}

TEST(vx3dPolyLine, HasABoxThatFollowsItsPoints)
{
    cadcam::vx3dPolyLine<double> polyLine({{0, 0, 0}, {0, 3, 4}});
    EXPECT_EQ(polyLine.GetLength(), 5);
    const auto& box = polyLine.GetBoundingBox();
    polyLine.GetPoints().push_back({9, 0, 0});
    EXPECT_EQ(polyLine.GetBoundingBox().max, (cadcam::vxTPoint3d<double>{9, 3, 4}));
    // A reference taken earlier stays good: the polyline keeps one box and refreshes it when
    // asked.
    EXPECT_EQ(&box, &polyLine.GetBoundingBox());
}

TEST(vx3dArc, TurnsAboutItsNormal)
{
    constexpr float Pi = std::numbers::pi_v<float>;
    constexpr float Tolerance = 1e-6F; // some units in the last place of 5
    // The normal need not have unit length, but its side counts. From (1, 0, 0) to (0, 1, 0) it is
    // 90 degrees about (0, 0, 1), but 270 about (0, 0, -3), by way of -y and -x, so that box
    // reaches down to 4 and -1.
    const struct
    {
        Point end;
        Point normal;
        float sweep = 0;
        float length = 0;
        cadcam::vx3dBoundingBox<float> box;
    } cases[] = {
        {{0, 1, 0}, {0, 0, 1}, 90, Pi / 2, {{5, 0, 0}, {6, 1, 0}}},
        {{0, 1, 0}, {0, 0, -3}, 270, Pi * 3 / 2, {{4, -1, 0}, {6, 1, 0}}},
        {{-1, 0, 0}, {0, 0, 1}, 180, Pi, {{4, 0, 0}, {6, 1, 0}}},
        {{0, 0, -1}, {0, 1, 0}, 90, Pi / 2, {{5, 0, -1}, {6, 0, 0}}},
    };
    for (const auto& [end, normal, sweep, length, box] : cases)
    {
        SCOPED_TRACE(sweep);
        Arc arc({5, 0, 0}, {1, 0, 0}, end, normal);
        // The second start belongs to the reversed arc, so the reversal has to come last in the
        // body.
        for (const Point& start : {Point{6, 0, 0}, Point{5, 0, 0} + end})
        {
            EXPECT_EQ(arc.GetStartPoint(), start);
            EXPECT_EQ(arc.GetSweepAngle(), sweep);
            EXPECT_NEAR(arc.GetLength(), length, Tolerance);
            for (const auto axis : cadcam::Axes<Point>)
            {
                EXPECT_NEAR(arc.GetBoundingBox().min.*axis, box.min.*axis, Tolerance);
                EXPECT_NEAR(arc.GetBoundingBox().max.*axis, box.max.*axis, Tolerance);
            }
            arc.Reverse(); // all but the ends stay the same
        }
    }
    // A null normal gives no plane to turn in.
    EXPECT_THAT([] { (void)Arc({0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 0}).GetBoundingBox(); },
                tests::Raises(cadcam::codes::NullVector));
}

} // namespace
