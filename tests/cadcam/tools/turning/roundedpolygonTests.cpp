/*
 * Checks that a list of corners becomes a closed outline with an arc of the given radius at each
 * corner, and which lists are refused. The number of arcs and of all elements shows the structure,
 * and the total length shows that the pieces have the right size.
 */
#include <cadcam/tools/turning/roundedpolygon.h>

#include <cadcam/curves/visitgeometry.h>
#include <cadcam/errors/vxcadcamException.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using Points = std::vector<vxTPoint2d<double>>;

std::size_t CountArcs(const vx2dContour<double>& outline)
{
    std::size_t count = 0;
    // The overload for the base class catches whatever isn't an arc and adds 0.
    for (const auto& element : outline.GetElements())
        count += VisitGeometry(
            *element, [](const vx2dArc<double>&) { return 1U; }, [](const vx2dGeometry<double>&) { return 0U; });
    return count;
}

TEST(RoundedPolygon, HasAnArcAtEachCorner)
{
    const Points square = {{0, 0}, {2, 0}, {2, 2}, {0, 2}, {0, 0}};
    const Points clockwiseSquare(square.rbegin(), square.rend());
    // For a side of 2 and a radius of 0.5, each line shrinks to 1 and the four quarter arcs add up
    // to pi, hence 4 + pi. With a radius of 1 the lines vanish. A radius of 1e-13 counts as none.
    const struct
    {
        const char* name;
        Points corners;
        double radius;
        std::size_t arcs;
        std::size_t lines;
        double length;
    } cases[] = {
        {"square", square, 0.5, 4, 4, 4 + std::numbers::pi},
        {"clockwise", clockwiseSquare, 0.5, 4, 4, 4 + std::numbers::pi},
        {"circle", square, 1, 4, 0, 2 * std::numbers::pi},
        {"sharp", square, 1e-13, 0, 4, 8},
        {"not closed, with a double corner", {{0, 0}, {0, 0}, {2, 0}, {2, 2}, {0, 2}}, 0.5, 4, 4, 4 + std::numbers::pi},
        {"with a corner that goes inwards",
         {{0, 0}, {4, 0}, {4, 4}, {2, 4}, {2, 2}, {0, 2}},
         0.5,
         6,
         6,
         16 - 6 + 1.5 * std::numbers::pi},
        // Here the arcs meet only but for the last bits.
        {"circle elsewhere", {{0.1, 0.3}, {0.8, 0.3}, {0.8, 1.0}, {0.1, 1.0}}, 0.35, 4, 0, 0.7 * std::numbers::pi},
    };
    for (const auto& c : cases)
    {
        const vx2dContour<double> outline = MakeRoundedPolygon(c.corners, c.radius);
        EXPECT_TRUE(outline.IsClosed()) << c.name;
        EXPECT_EQ(CountArcs(outline), c.arcs) << c.name;
        // Finds lines of no length left between touching arcs, which the total length wouldn't
        // show.
        EXPECT_EQ(outline.GetElements().size(), c.arcs + c.lines) << c.name;
        EXPECT_NEAR(outline.GetLength(), c.length, 1e-12) << c.name;
    }
}

TEST(RoundedPolygon, RefusesCornersThatDontTurn)
{
    // The corner at (1, 0) lies on a straight line, so no arc fits there. Without a radius the
    // same points are accepted.
    const Points straightOn = {{0, 0}, {1, 0}, {2, 0}, {0, 2}};
    EXPECT_THAT([&] { (void)MakeRoundedPolygon(straightOn, 0.1); },
                tests::Raises(0, u"Polyline2dCornerSmoother::Build: Unexpected arc found."));
    EXPECT_EQ(MakeRoundedPolygon(straightOn, 0).GetElements().size(), 4);
    // Two equal points are a single place, which can't be closed to a polygon.
    EXPECT_THAT([&] { (void)MakeRoundedPolygon(Points{{1, 1}, {1, 1}}, 0.1); },
                tests::Raises<vxcadcamException>(codes::CantClosePolyLine));
}

} // namespace
