/*
 * Covers solids made by moving flat outlines along a vector, and the repair that closes such
 * outlines. A solid keeps its profile as given and beside it polygons of those outlines that cover
 * an area, and both must change together or not at all. The tests look at the position in space,
 * the polygons, a failed change and equality. RepairOutlines is then tested on its own with gaps
 * of different widths.
 */
#include <cadcam/solids/vxExtrudedSolidDefinition.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/repairoutlines.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using namespace cadcam;
using tests::MakeContour;

using Arc = vx2dArc<double>;
using Box = vx3dBoundingBox<double>;
using Line = vx2dLine<double>;
using Outline = vx2dContour<double>;
using Points = std::vector<vxTPoint2d<double>>;
using Units = measures::vxUnitsFactory::Units;

TEST(ExtrudedSolid, LiesAcrossTheAxisOfItsPlane)
{
    const Outline outline(Points{{1, 2}, {4, 2}, {4, 6}, {1, 2}});
    const struct
    {
        // The outline lies at offset 10 along this axis, and the vector is read in the plane's own
        // directions: its third number runs along the axis, from 10 to 7, and its first widens the
        // outline from 4 to 4.5. The opposite axis gives the same box. An axis that is not of
        // length 1 gives an empty one.
        vxTPoint3d<double> planeAxis;
        Box box;
    } cases[] = {
        {{1, 0, 0}, {{7, 1, 2}, {10, 4.5, 6}}},
        {{0, 1, 0}, {{1, 7, 2}, {4.5, 10, 6}}},
        {{0, 0, 1}, {{1, 2, 7}, {4.5, 6, 10}}},
        {{0, -1, 0}, {{1, 7, 2}, {4.5, 10, 6}}},
        {{0, 0.5, 0}, {}},
    };
    for (const auto& c : cases)
    {
        const vxExtrudedSolidDefinition solid({{outline}, 10, c.planeAxis}, {0.5, 0, -3}, Units::Metric);
        const Box box = solid.GetBoundingBox();
        EXPECT_EQ(box.min, c.box.min);
        EXPECT_EQ(box.max, c.box.max);
    }
}

TEST(ExtrudedSolid, KeepsPolygonsOfWhatCoversAnArea)
{
    const Outline triangle(Points{{0, 0}, {1, 0}, {0, 1}, {0, 0}});
    const Outline openTriangle(Points{{0, 0}, {1, 0}, {0, 1}});
    const Outline line(Points{{0, 0}, {1, 0}});
    const Outline circle = MakeContour(Arc({0, 0}, 1, 0, 360));
    vxExtrudedSolidDefinition solid(
        {{triangle, Outline(), openTriangle, line, circle}, 1, {0, 0, 1}}, {0, 0, 1}, Units::Inch);
    solid.SetUnits(Units::Metric); // the polygons go with the outlines

    // The profile keeps all five outlines. Only three become polygons, as the empty outline and
    // the single line cover nothing, and the open triangle is closed on the way.
    EXPECT_EQ(solid.GetProfile().elements.size(), 5);
    const auto& polygons = solid.GetPolygons();
    EXPECT_EQ(polygons.planeOffset, 25.4);
    // A direction and not a length, so it must not be scaled with the offset.
    EXPECT_EQ(polygons.planeAxis, (vxTPoint3d<double>{0, 0, 1}));
    EXPECT_EQ(solid.GetExtrusionVector(), (vxTPoint3d<double>{0, 0, 25.4}));
    ASSERT_EQ(polygons.elements.size(), 3);
    EXPECT_EQ(polygons.elements[0].GetPoints(), (Points{{0, 0}, {25.4, 0}, {0, 25.4}, {0, 0}}));
    EXPECT_EQ(polygons.elements[1].GetPoints(), polygons.elements[0].GetPoints());
    EXPECT_TRUE(polygons.elements[2].IsClosed());
    // The middle of a chord is its nearest point to the centre. It may fall short of the radius by
    // 0.0001 times the diagonal of the box around the circle, which is sqrt(8) for a radius of 1.
    // In millimetres that leaves at least 25.3928 of 25.4.
    for (const auto& side : polygons.elements[2].GetLines())
        EXPECT_GE(GetLength(0.5 * (side.GetStartPoint() + side.GetEndPoint())), 25.4 * (1 - 0.0001 * std::sqrt(8)));
}

TEST(ExtrudedSolid, StaysAsItWasWhenAnOutlineHasNoPoints)
{
    const Outline triangle(Points{{0, 0}, {1, 0}, {0, 1}, {0, 0}});
    vxExtrudedSolidDefinition solid({.elements = {triangle}}, {0, 0, 1}, Units::Metric);
    // An outline without elements is accepted in the test above, but one that holds a polyline
    // without points is an error. It comes after a good triangle here, so a change made step by
    // step would leave traces.
    EXPECT_THAT([&] { solid.SetProfile({.elements = {triangle, MakeContour(vx2dPolyLine<double>())}}); },
                tests::Raises<vxcadcamException>(codes::EmptyContour));
    EXPECT_EQ(solid.GetProfile().elements.size(), 1);
    EXPECT_EQ(solid.GetPolygons().elements.size(), 1);
}

TEST(ExtrudedSolid, EqualsWhatLiesInAnotherPlane)
{
    const auto make = [](double size, double planeOffset, double depth)
    {
        const Outline outline(Points{{0, 0}, {size, 0}, {0, 1}, {0, 0}});
        return vxExtrudedSolidDefinition({{outline}, planeOffset, {0, 1, 0}}, {0, 0, depth}, Units::Metric);
    };
    // The offset of the plane doesn't count, but outline and depth do. Sizes are compared exactly,
    // so even 1e-15 makes a difference, in contrast to the radius of a revolved solid.
    EXPECT_TRUE(make(1, 2, 3) == make(1, 5, 3));
    EXPECT_FALSE(make(1, 2, 3) == make(1 + 1e-15, 2, 3));
    EXPECT_FALSE(make(1, 2, 3) == make(1, 2, 4));
    EXPECT_FALSE(make(1, 2, 3) == vxExtrudedSolidDefinition({}, {0, 0, 3}, Units::Metric));
}

TEST(RepairOutlines, ClosesThem)
{
    constexpr double GapTolerance = 0.01;
    const Line side({0, 0}, {10, 0});
    const struct
    {
        const char* name;
        Outline outline;
        // A gap of 0.001 is below the tolerance and closes without a new line. A gap of 5 gets
        // one, which turns three lines into four. The gap of 1e-13 between end and start gets one
        // too. An outline whose lines are all shorter than the tolerance is dropped.
        std::size_t elements; ///< none when the outline is dropped
    } cases[] = {
        {"empty", {}, 0},
        {"closed", Outline(Points{{0, 0}, {10, 0}, {0, 10}, {0, 0}}), 3},
        {"ends beside its start", Outline(Points{{0, 0}, {10, 0}, {0, 10}}), 3},
        {"ends hardly beside its start", Outline(Points{{0, 0}, {10, 0}, {0, 10}, {0, 1e-13}}), 4},
        {"small gap", MakeContour(side, Line({10, 0.001}, {0, 10}), Line({0, 10}, {0, 0})), 3},
        {"wide gap", MakeContour(side, Line({10, 5}, {0, 10}), Line({0, 10}, {0, 0})), 4},
        {"smaller than its gaps", MakeContour(Line({0, 0}, {0.001, 0}), Line({0.002, 0}, {0, 0.003})), 0},
    };
    for (const auto& c : cases)
    {
        const std::vector<Outline> repaired = RepairOutlines({c.outline}, GapTolerance);
        ASSERT_EQ(repaired.size(), c.elements == 0 ? 0 : 1) << c.name;
        // A dropped outline leaves an empty list, so there is no first element to look at.
        if (c.elements == 0)
            continue;
        EXPECT_EQ(repaired[0].GetElements().size(), c.elements) << c.name;
        EXPECT_TRUE(repaired[0].IsClosed()) << c.name;
    }
}

TEST(RepairOutlines, RefusesWhatIsNoNumber)
{
    constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();
    // Any error will do for a closed outline with a corner that is no number, whereas the single
    // line below has to give the text of the failed repair.
    EXPECT_ANY_THROW((void)RepairOutlines({Outline(Points{{0, 0}, {NotANumber, 0}, {0, 10}, {0, 0}})}, 0.01));
    EXPECT_THAT([&] { (void)RepairOutlines({MakeContour(Line({0, 0}, {NotANumber, 0}))}, 0.01); },
                tests::Raises(0, u"The contour is invalid, repairing it failed!"));
}

} // namespace
