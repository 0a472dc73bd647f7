/*
 * Cuts stocks with simulated milling and drilling tools, turns what is left into triangle meshes
 * and compares their volume or shape with values known from geometry. Some stocks are plain cubes,
 * others are built from meshes that the helpers here join, turn inside out, disturb or revolve.
 * For a cut, a tool becomes bodies, bodies and poses become cuts, and Stock::Execute applies them
 * to the stock, so a mesh has to be made after that call to show the result. Lengths are in
 * millimetres.
 */
#include "../cuts.h"

#include <engines/verifier/core/SurfaceMesher.h>

#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSlotMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <tests/support/Meshes.h>
#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using cuts::Poses;
using cuts::Side;
using std::numbers::pi;

constexpr double Cell = 0.2;
// Volume of the uncut stock. The expected values below write the side out as 20, so they have to
// change along with Side.
constexpr double Cube = Side * Side * Side;

// Builds a new mesher on each call, so nothing from an earlier mesh can reach the result. The last
// test relies on this when it uses the function as its reference.
cadcam::vxTMesh<float> MakeMesh(const verifier::Stock& stock)
{
    return verifier::SurfaceMesher(stock).MakeMesh(measures::vxMeasurable::Units::Metric);
}

TEST(SurfaceMesher, HasTheVolumeThatIsLeft)
{
    const cadcam::vxEndMill flat(MakeMillBody(6, 25, 40));
    const cadcam::vxEndMill wide(MakeMillBody(60, 25, 40));
    const cadcam::vxDrill drill(MakeMillBody(6, 25, 40), 90);
    const cadcam::vxSpherMill ball(MakeMillBody(6, 25, 40));
    const cadcam::vxSlotMill disc(MakeMillBody(8, 2, 40), {});
    // The angle of a 3-4-5 triangle: its cosine is 0.8 and its sine 0.6, which keeps the volume of
    // the leaning slot a round number.
    const double lean = std::atan(0.75);

    struct Case
    {
        const char* name;
        // A reference, so the tools above have to outlive the list of cases.
        const cadcam::vxRevolvedTool& tool;
        Poses poses;
        // Exact volume in cubic millimetres that the sweep takes out of the cube. Zero also means
        // that Execute must report no change.
        double removed;
    };
    // The slot is 5 deep, its outline a 10 x 6 rectangle plus two half circles of radius 3. The
    // groove has 2 mm of straight wall above a half circle. The bore is 15 deep: the 90 degree tip
    // is a cone 3 high, worth 1 mm of cylinder, below 12 mm of full bore. At -5 that cone has left
    // the cube, so the full 20 count. The leaning tool has 8 mm of height above its tip centre,
    // which is 8 / 0.8 = 10 along its axis.
    const std::vector<Case> cases = {
        {"nothing", flat, {MakePose(-5, 3, 10), MakePose(-5, 15, 10)}, 0},
        {"slot", flat, {MakePose(5, 10, 15), MakePose(15, 10, 15)}, 5 * (60 + 9 * pi)},
        {"groove", ball, {MakePose(-5, 10, 15), MakePose(25, 10, 15)}, 20 * (2 * 6 + 4.5 * pi)},
        {"bore", drill, {MakePose(10, 10, 25), MakePose(10, 10, 5)}, pi * 9 * (12 + 1)},
        {"through bore", drill, {MakePose(10, 10, 25), MakePose(10, 10, -5)}, pi * 9 * 20},
        {"inner slot", disc, {MakePose(10, -6, 9), MakePose(10, 26, 9)}, 20 * 2 * 8},
        {"leaning slot", flat, {MakePose(-5, 10, 12, lean), MakePose(25, 10, 12, lean)}, 20 * 6 * 10},
        {"everything", wide, {MakePose(10, 10, 25), MakePose(10, 10, -1)}, Cube}};
    for (const Case& test : cases)
    {
        SCOPED_TRACE(test.name);
        const cuts::Bodies bodies = cuts::MakeBodies(test.tool, 0.001);
        verifier::Stock stock = cuts::MakeStock(Cell, 2);
        EXPECT_EQ(stock.Execute(cuts::MakeCuts(test.poses, bodies)).hasChanged, test.removed != 0);
        // The tolerance grows with the volume removed, about 0.18 for the bore. The constant part
        // keeps it above zero for the case that removes nothing.
        EXPECT_TRUE(tests::IsSolid(MakeMesh(stock), Cube - test.removed, 0.0005 * test.removed + 0.001));
    }
}

struct StockPart
{
    cadcam::vxTPoint3d<float> size;
    // The corner with the lowest coordinates: a size of 10 at x = 15 reaches to x = 25.
    cadcam::vxTPoint3d<float> corner;
    bool isInsideOut = false;
};

/// Each triangle has corners of its own, as in an STL file.
cadcam::vxTMesh<float> JoinParts(const std::vector<StockPart>& parts)
{
    std::vector<cadcam::vxTPoint3d<float>> points;
    std::vector<cadcam::MeshTriangle<float>> triangles;
    for (const StockPart& part : parts)
    {
        const auto block = tests::Block(part.size, part.corner);
        for (const auto& triangle : block->GetTriangles())
        {
            // Taken before the three corners are added, so it is the index of the first of them.
            const auto first = static_cast<std::uint32_t>(points.size());
            for (const std::uint32_t corner : triangle.points)
                points.push_back(block->GetPoints()[corner]);
            // Swapping the last two corners reverses the winding, so the facet faces the other way
            // while its points stay the same.
            triangles.push_back(part.isInsideOut ? tests::Triangle<float>(first, first + 2, first + 1)
                                                 : tests::Triangle<float>(first, first + 1, first + 2));
        }
    }
    return {std::move(points), std::move(triangles), measures::vxMeasurable::Units::Metric};
}

// Returns a copy with one more triangle. It shares no points with the rest, even where its corners
// have the same coordinates.
cadcam::vxTMesh<float> AddTriangle(const cadcam::vxTMesh<float>& mesh,
                                   const std::array<cadcam::vxTPoint3d<float>, 3>& corners)
{
    std::vector<cadcam::vxTPoint3d<float>> points = mesh.GetPoints();
    std::vector<cadcam::MeshTriangle<float>> triangles = mesh.GetTriangles();
    const auto first = static_cast<std::uint32_t>(points.size());
    points.insert(points.end(), corners.begin(), corners.end());
    triangles.push_back(tests::Triangle<float>(first, first + 1, first + 2));
    return {std::move(points), std::move(triangles), mesh.GetUnits()};
}

/// Each corner of each triangle is a little off.
cadcam::vxTMesh<float> Shake(const cadcam::vxTMesh<float>& mesh, float distance)
{
    std::vector<cadcam::vxTPoint3d<float>> points = mesh.GetPoints();
    // JoinParts stores three points per triangle, so i % 3 is the place of a corner in its
    // triangle and the shifts are 0, 1 and 2 times the distance. Corners that met before can then
    // differ slightly. With points shared between triangles, they would move together and leave no
    // gap.
    for (std::size_t i = 0; i < points.size(); ++i)
        points[i].x += static_cast<float>(i % 3) * distance;
    return {std::move(points), mesh.GetTriangles(), mesh.GetUnits()};
}

/// A slot of 6 x 5 mm along x is cut into each of them.
TEST(SurfaceMesher, TakesStocksAsFilesHoldThem)
{
    const StockPart cube = {{20, 20, 20}, {}};
    const StockPart turnedCube = {{20, 20, 20}, {}, true};
    const StockPart knob = {{10, 10, 10}, {15, 5, 12}};
    const StockPart turnedKnob = {{10, 10, 10}, {15, 5, 12}, true};
    const StockPart kernel = {{6, 6, 6}, {7, 7, 10}};
    const StockPart turnedKernel = {{6, 6, 6}, {7, 7, 10}, true};
    struct Case
    {
        const char* name;
        cadcam::vxTMesh<float> mesh;
        double volume = Cube;
        // Volume the slot removes, 20 x 6 x 5 for the plain cube.
        double slot = 600;
    };
    // The knob overlaps the cube by 5 x 10 x 8 = 400 and so adds 600. Its top is at 22, so the
    // slot takes 15 x 6 x 5 = 450 before it and 10 x 6 x 7 = 420 through it, 870 together. The
    // hollow spans z from 10 to 16, so the slot meets 6 x 6 x 1 = 36 of empty space. Winding makes
    // the difference between a kernel that changes nothing and one that is a hollow.
    const std::vector<Case> cases = {
        {"inside out", JoinParts({turnedCube})},
        {"overlapping", JoinParts({cube, knob}), Cube + 600, 870},
        {"overlapping, one inside out", JoinParts({cube, turnedKnob}), Cube + 600, 870},
        {"overlapping, both inside out", JoinParts({turnedCube, turnedKnob}), Cube + 600, 870},
        {"one within the other", JoinParts({cube, kernel})},
        {"hollow", JoinParts({cube, turnedKernel}), Cube - 216, 600 - 36},
        {"hollow, inside out", JoinParts({turnedCube, kernel}), Cube - 216, 600 - 36},
        {"stray triangle", AddTriangle(JoinParts({cube}), {{{5, 5, 25}, {8, 5, 25}, {5, 9, 25}}})},
        {"stray triangle at a corner", AddTriangle(JoinParts({cube}), {{{20, 20, 20}, {25, 20, 20}, {20, 25, 21}}})},
        {"stray triangle within", AddTriangle(JoinParts({cube}), {{{0, 0, 0}, {20, 0, 0}, {20, 20, 20}}})},
        {"triangle without area", AddTriangle(JoinParts({cube}), {{{1, 1, 3}, {4, 1, 3}, {9, 1, 3}}})},
        {"triangle with equal corners", AddTriangle(JoinParts({cube}), {{{1, 1, 3}, {4, 1, 3}, {4, 1, 3}}})},
        {"corners apart", Shake(JoinParts({cube}), 4e-6F)}};
    const cadcam::vxEndMill flat(MakeMillBody(6, 25, 40));
    const cuts::Bodies bodies = cuts::MakeBodies(flat, 0.001);
    for (const Case& test : cases)
    {
        SCOPED_TRACE(test.name);
        // The box is large enough for the cube with the knob, and the other cases use it as well.
        verifier::Stock stock(test.mesh, {{0, 0, 0}, {25, 20, 22}}, Cell, 2);
        EXPECT_TRUE(tests::IsSolid(MakeMesh(stock), test.volume, 0.01));
        // The path starts and ends more than the tool radius of 3 outside the box, so the slot is
        // open at both ends.
        stock.Execute(cuts::MakeCuts({MakePose(-5, 10, 15), MakePose(30, 10, 15)}, bodies));
        EXPECT_TRUE(tests::IsSolid(MakeMesh(stock), test.volume - test.slot, 0.5));
    }
}

/// Some facets of a bar end just before a tile whose middle their plane passes.
TEST(SurfaceMesher, FollowsBars)
{
    for (const double cell : {0.438, 0.439, 0.45})
    {
        const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 0}, {18, 0}, {18, 7.23}, {0, 7.23}, {0, 0}};
        const auto bar = cadcam::CreateRevolvedMesh<float>(cadcam::vx2dPolyLine<double>(half),
                                                           0.002,
                                                           measures::vxMeasurable::Units::Metric,
                                                           {.axis = cadcam::RevolutionAxis::X});
        const verifier::Stock stock(bar, {{0, -7.23, -7.23}, {18, 7.23, 7.23}}, cell, 2);
        // Measured on the faceted bar and not computed from the radius, so the flattening of the
        // circle does not use up the tolerance.
        const double volume = tests::GetVolume(bar);
        EXPECT_TRUE(tests::IsSolid(MakeMesh(stock), volume, 0.002 * volume)) << cell;
    }
}

/// Most triangles of a smooth bore are nearest to no vertex of the lattice.
TEST(SurfaceMesher, FollowsTrianglesNarrowerThanCells)
{
    constexpr double radius = 4.77;
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, radius}, {18, radius}, {18, 9}, {0, 9}, {0, radius}};
    const auto ring = cadcam::CreateRevolvedMesh<float>(cadcam::vx2dPolyLine<double>(half),
                                                        0.0005,
                                                        measures::vxMeasurable::Units::Metric,
                                                        {.axis = cadcam::RevolutionAxis::X});
    for (const double cell : {0.3, 0.6})
    {
        const auto mesh = MakeMesh(verifier::Stock(ring, {{0, -9, -9}, {18, 9, 9}}, cell, 2));
        double worst = 0;
        for (const auto& point : mesh.GetPoints())
            if (const double distance = std::hypot(point.y, point.z); distance < 7 && point.x > 1 && point.x < 17)
                worst = std::max(worst, std::abs(distance - radius));
        // The bound scales with the cell: 0.015 mm for 0.3 and 0.03 mm for 0.6.
        EXPECT_LT(worst, 0.05 * cell) << cell;
    }
}

// One mesher is kept while its stock is cut four times, and after each cut it must give the same
// mesh as a new one.
TEST(SurfaceMesher, LooksAgainAtWhatWasCut)
{
    const cadcam::vxSpherMill ball(MakeMillBody(6, 25, 40));
    const cuts::Bodies bodies = cuts::MakeBodies(ball, 0.001);
    verifier::Stock stock = cuts::MakeStock(Cell, 2);
    verifier::SurfaceMesher mesher(stock);
    const auto getMesh = [&] { return mesher.MakeMesh(measures::vxMeasurable::Units::Metric); };
    // Meshing before the first cut matters, as the mesher has then already seen the stock in a
    // state that the cuts change.
    EXPECT_TRUE(getMesh() == MakeMesh(stock));
    // With a radius of 3, the pass at 2 breaks through the side of the cube, those at 8 and 9
    // overlap, and the one at 16 stays apart from the others.
    for (const double y : {2.0, 8.0, 9.0, 16.0})
    {
        stock.Execute(cuts::MakeCuts({MakePose(-5, y, 15), MakePose(25, y, 12)}, bodies));
        EXPECT_TRUE(getMesh() == MakeMesh(stock)) << y;
    }
}

}
