/*
 * Checks solids made by extruding closed outlines along a vector, with arcs replaced by chords and
 * an optional offset that shrinks the body. The tables verify position, volume and box for planes
 * across each axis and for outlines with arcs. Further tests cover several outlines at once,
 * bodies that split or collapse while shrinking, and outlines that cross themselves. The last test
 * feeds in random outlines and compares each mesh with the area of the same outline turned into a
 * polygon.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/solidmeshes/extrudedmesh.h>

#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/solidmeshes/vxWMException.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>
#include <tests/support/Solids.h>

#include <cmath>
#include <numbers>

namespace
{

using cadcam::CreateExtrudedSolidMesh;
using cadcam::vxExtrudedSolidDefinition;
using Arc = cadcam::vx2dArc<double>;
using Box = cadcam::vx3dBoundingBox<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint3d<double>;

constexpr auto Metric = measures::vxMeasurable::Units::Metric;

// Runs counter-clockwise and repeats its first corner, so the contour is closed.
Contour Rectangle(const cadcam::vxTPoint2d<double>& min, const cadcam::vxTPoint2d<double>& max)
{
    return Contour({min, {max.x, min.y}, max, {min.x, max.y}, min});
}

TEST(CreateExtrudedSolidMesh, FollowsAxisAndVector)
{
    // The vector is given in the frame of the outline: its z runs along the plane axis, whichever
    // that is. Across y the body goes from 7 to 7 - 5 = 2. Across x the outline lies in y and z,
    // so the slant of 1 widens y from 3 to 4. The volume is 3 * 2 * 5 = 30 in each case, slanting
    // or not.
    const struct
    {
        const char* name;
        Point planeAxis;
        Point vector;
        Box box;
    } cases[] = {
        {"across z", {0, 0, 1}, {0, 0, 5}, {{0, 0, 7}, {3, 2, 12}}},
        {"across y, downwards", {0, 1, 0}, {0, 0, -5}, {{0, 2, 0}, {3, 7, 2}}},
        {"across x, slanting", {1, 0, 0}, {1, 0, 5}, {{7, 0, 0}, {12, 4, 2}}},
        {"across no axis, which counts as y", {0, 0.5, 0}, {0, 0, 5}, {{0, 7, 0}, {3, 12, 2}}},
    };
    for (const auto& c : cases)
    {
        const vxExtrudedSolidDefinition solid({{Rectangle({0, 0}, {3, 2})}, 7, c.planeAxis}, c.vector, Metric);
        const cadcam::vxTMesh<double> mesh = CreateExtrudedSolidMesh(solid, {.chordTolerance = 0.01});
        EXPECT_TRUE(tests::IsSolid(mesh, 30, 1e-12)) << c.name;
        EXPECT_EQ(mesh.GetBoundingBox(), c.box) << c.name;
        // Two triangles for each end and two for each of the four sides.
        EXPECT_EQ(mesh.GetNumberOfTriangles(), 12) << c.name;
    }
}

TEST(CreateExtrudedSolidMesh, FollowsArcs)
{
    // A middle part of 4 by 2 and two half circles of radius 1, hence an area of 8 + pi. Its arcs
    // add up to one full circle, so the same bound on lost volume suits both outlines.
    const Contour slot = tests::MakeContour(
        Line({0, -1}, {4, -1}), Arc({4, 0}, 1, 270, 180), Line({4, 1}, {0, 1}), Arc({0, 0}, 1, 90, 180));
    const Contour circle = tests::MakeContour(Arc({0, 0}, 1, 0, 360));
    const struct
    {
        const char* name;
        Contour outline;
        double area;
    } cases[] = {{"a slot", slot, 8 + std::numbers::pi}, {"a circle", circle, std::numbers::pi}};
    for (const auto& c : cases)
    {
        const vxExtrudedSolidDefinition solid({{c.outline}}, {0, 0, 2}, Metric);
        const double lost = 2 * 2 * std::numbers::pi * 1e-5; // no more than the height of the chords all around
        EXPECT_TRUE(tests::IsSolid(CreateExtrudedSolidMesh(solid, {.chordTolerance = 1e-5}), 2 * c.area, lost))
            << c.name;
    }
}

TEST(CreateExtrudedSolidMesh, MakesABodyOfEachOutline)
{
    // An outline inside another makes a body of its own and no hole: 16 + 1 + 1 = 18. The empty
    // contour adds nothing and does no harm.
    const vxExtrudedSolidDefinition solid(
        {{Rectangle({0, 0}, {4, 4}), Rectangle({1, 1}, {2, 2}), Contour(), Rectangle({9, 0}, {10, 1})}},
        {0, 0, 1},
        Metric);
    EXPECT_TRUE(tests::IsSolid(CreateExtrudedSolidMesh(solid, {.chordTolerance = 0.01}), 18, 1e-12));
    EXPECT_TRUE(CreateExtrudedSolidMesh(vxExtrudedSolidDefinition(Metric), {}).GetPoints().empty());
}

TEST(CreateExtrudedSolidMesh, ShrinksInEveryDirection)
{
    const Contour square = Rectangle({0, 0}, {10, 10});
    // Two squares of 4 by 4 joined by a bar only 1 wide. Moving each side in by 1 removes the bar
    // and leaves two squares of 2 by 2.
    const Contour dumbbell({{0, 0},
                            {4, 0},
                            {4, 1.5},
                            {8, 1.5},
                            {8, 0},
                            {12, 0},
                            {12, 4},
                            {8, 4},
                            {8, 2.5},
                            {4, 2.5},
                            {4, 4},
                            {0, 4},
                            {0, 0}});
    const struct
    {
        const char* name;
        Contour outline;
        double height;
        Box box;
        double leastVolume;
        double largestVolume;
    } cases[] = {
        {"a box", square, 5, {{1, 1, 1}, {9, 9, 4}}, 192, 192},
        {"one that hangs down", square, -5, {{1, 1, -4}, {9, 9, -1}}, 192, 192},
        // The places where the bar was are rounded off, and add a little to the two squares.
        {"two bodies where the bar between them vanishes", dumbbell, 5, {{1, 1, 1}, {11, 3, 4}}, 24, 26},
    };
    for (const auto& c : cases)
    {
        const vxExtrudedSolidDefinition solid({{c.outline}, 0, {0, 0, 1}}, {0, 0, c.height}, Metric);
        const cadcam::vxTMesh<double> mesh = CreateExtrudedSolidMesh(solid, {.chordTolerance = 0.001, .offset = -1});
        EXPECT_TRUE(tests::IsClosed(mesh)) << c.name;
        EXPECT_GE(tests::GetVolume(mesh), c.leastVolume - 1e-9) << c.name;
        EXPECT_LE(tests::GetVolume(mesh), c.largestVolume + 1e-9) << c.name;
        EXPECT_LE(GetLength(mesh.GetBoundingBox().min - c.box.min), 1e-9) << c.name;
        EXPECT_LE(GetLength(mesh.GetBoundingBox().max - c.box.max), 1e-9) << c.name;
    }
}

TEST(CreateExtrudedSolidMesh, KeepsAFaceOfWhatShrinksByMoreThanItsHeight)
{
    // Both ends would pass each other, the lower one moving from 2 to 5 and the upper one from 6
    // to 3. They meet halfway at z = 4 instead, while the sides still move in from 0 and 10 to 3
    // and 7.
    const vxExtrudedSolidDefinition solid({{Rectangle({0, 0}, {10, 10})}, 2, {0, 0, 1}}, {0, 0, 4}, Metric);
    const cadcam::vxTMesh<double> mesh = CreateExtrudedSolidMesh(solid, {.chordTolerance = 0.001, .offset = -3});
    EXPECT_EQ(mesh.GetBoundingBox(), (Box{{3, 3, 4}, {7, 7, 4}}));
}

TEST(CreateExtrudedSolidMesh, RefusesOutlinesThatCrossThemselves)
{
    const Contour bowTie({{0, 0}, {1, 1}, {1, 0}, {0, 1}, {0, 0}});
    // One outline that crosses itself refuses the whole solid, although the rectangle before it
    // could be extruded.
    const vxExtrudedSolidDefinition solid({{Rectangle({5, 5}, {6, 6}), bowTie}}, {0, 0, 1}, Metric);
    EXPECT_THAT([&] { (void)CreateExtrudedSolidMesh(solid, {.chordTolerance = 0.01}); },
                tests::Raises<vxWMException>(cadcam::codes::CantTriangulate));
}

/// Hosts hand in outlines unchecked.
TEST(CreateExtrudedSolidMesh, MakesSolidsOrRefusesWhateverComes)
{
    tests::PlaneCurves curves(1);
    int solids = 0;
    for (int i = 0; i < 5000; ++i)
    {
        Contour outline = curves.MakeContour(2 + curves.Choose(4));
        // Extrusion is tried on closed outlines here, so an open one gets a straight line back to
        // its start.
        if (!outline.IsClosed())
            outline.PushBack(Line(outline.GetEndPoint(), outline.GetStartPoint()));
        const vxExtrudedSolidDefinition solid({{outline}}, {0, 0, 1}, Metric);
        // Uses the same chord tolerance as the mesh, so both follow nearly the same shape. As the
        // height is 1, the area of this polygon is also the expected volume.
        const auto polygon = cadcam::PolygonizeGeometry(outline, 1e-4);
        // A refusal is accepted only as this type of exception and only for a polygon that really
        // crosses itself. An exception of another type fails the test.
        try
        {
            const cadcam::vxTMesh<double> mesh = CreateExtrudedSolidMesh(solid, {.chordTolerance = 1e-4});
            // Random outlines run either way round, and the sign of the area tells only the
            // direction.
            const double volume = std::abs(GetSignedArea(polygon));
            ASSERT_TRUE(tests::IsClosed(mesh)) << i;
            ASSERT_NEAR(tests::GetVolume(mesh), volume, 0.01) << i;
            ++solids;
        }
        catch (const vxWMException&)
        {
            ASSERT_TRUE(cadcam::vx2dSelfIntersectionChecker::HasSelfIntersection(polygon)) << i;
        }
    }
    // Keeps the test from passing when nearly all outlines are refused and hardly a mesh is
    // checked.
    EXPECT_GT(solids, 500);
}

} // namespace
