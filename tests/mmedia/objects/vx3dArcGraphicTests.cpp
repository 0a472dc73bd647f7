/*
 * Checks the points that MakeArcPolyLine places along an arc for a given tolerance, and the errors
 * for input that has no plane or no arc.
 */
#include <mmedia/objects/vx3dArcGraphic.h>

#include <tests/support/Exceptions.h>

namespace
{

using Arc = cadcam::vx3dArc<float>;
using Point = cadcam::vxTPoint3d<float>;

TEST(vx3dArcGraphicTest, GoesAlongTheArcInEqualSteps)
{
    const Arc quarter({1, 2, 3}, {10, 0, 0}, {0, 10, 0}, {0, 0, 5});
    Arc reversed = quarter;
    reversed.Reverse();
    const struct
    {
        const char* name;
        Arc arc;
        float tolerance;
        std::size_t points;
        // With radius 10 the largest step is 2 * acos(1 - 0.1 / 10) = 16.2 degrees, and 90 / (5.55
        // + 1) = 13.74. Six such steps reach only 82.5 degrees, so the last point lies short of
        // the arc's end.
        Point last;
    } cases[] = {
        // 5.55 of the largest steps fit in, so it takes steps of 13.74 degrees.
        {"quarter", quarter, 0.1f, 7, {1 + 1.311f, 2 + 9.914f, 3}},
        {"reversed", reversed, 0.1f, 7, {1 + 9.914f, 2 + 1.311f, 3}},
        {"smaller than the tolerance", quarter, 30, 0, {}},
    };
    for (const auto& one : cases)
    {
        const cadcam::vx3dPolyLine<float> polyLine = mmedia::MakeArcPolyLine(one.arc, one.tolerance);
        ASSERT_EQ(polyLine.GetPoints().size(), one.points) << one.name;
        if (one.points == 0)
            continue;
        EXPECT_EQ(polyLine.GetPoints().front(), one.arc.GetStartPoint()) << one.name;
        EXPECT_LT(GetLength(polyLine.GetPoints().back() - one.last), 0.005f) << one.name;
    }
}

TEST(vx3dArcGraphicTest, NeedsAPlane)
{
    // The start vector {0, 0, 1} and the normal {0, 0, 2} are parallel, so they span no plane to
    // turn in.
    EXPECT_THAT([] { static_cast<void>(mmedia::MakeArcPolyLine({{}, {0, 0, 1}, {0, 1, 0}, {0, 0, 2}}, 0.1f)); },
                tests::Raises(0, u"The NormalVector and the StartVector must not be collinear!"));
    EXPECT_THAT([] { mmedia::vx3dArcGraphic<float>({}, 0.1f); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

} // namespace
