/*
 * Checks prisms and flat meshes made of polygons that lie across one of the three axes. Meshes
 * have to face outwards whichever way the extrusion runs, so upward, downward and slanting heights
 * are tried along the axes. Grid areas with holes and islands supply harder outlines, and heights
 * of zero or beyond any usable range mark the limits.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/solidmeshes/prism.h>

#include <tests/support/Exceptions.h>
#include <tests/support/GridAreas.h>
#include <tests/support/Solids.h>

#include <cmath>
#include <limits>

namespace
{

using cadcam::CreatePrismMesh;
using cadcam::Extrusion;
using cadcam::ExtrusionAxis;
using Box = cadcam::vx3dBoundingBox<double>;
using Polygons = std::vector<cadcam::vx2dPolyLine<double>>;

constexpr auto Metric = measures::vxMeasurable::Units::Metric;

// A clockwise outline of 3 by 2, closed by repeating its first corner. Its area of 6 is the base
// of the expected volumes and normals below.
const Polygons Rectangle = {cadcam::vx2dPolyLine<double>({{1, 2}, {1, 4}, {4, 4}, {4, 2}, {1, 2}})};

TEST(CreatePrismMesh, FacesOutwardsAlongEveryAxis)
{
    const struct
    {
        const char* name;
        Extrusion extrusion;
        Box box;
    } cases[] = {
        {"up along z", {ExtrusionAxis::Z, 5, 9}, {{1, 2, 5}, {4, 4, 9}}},
        {"down along z", {ExtrusionAxis::Z, 5, 1}, {{1, 2, 1}, {4, 4, 5}}},
        {"up along y", {ExtrusionAxis::Y, 5, 9}, {{1, 5, 2}, {4, 9, 4}}},
        {"down along y", {ExtrusionAxis::Y, 5, 1}, {{1, 1, 2}, {4, 5, 4}}},
        {"up along x", {ExtrusionAxis::X, 5, 9}, {{5, 1, 2}, {9, 4, 4}}},
        {"down along x", {ExtrusionAxis::X, 5, 1}, {{1, 1, 2}, {5, 4, 4}}},
        {"slanting", {ExtrusionAxis::Y, 5, 9, {10, -1}}, {{1, 5, 1}, {14, 9, 4}}},
    };
    for (const auto& c : cases)
    {
        const cadcam::vxTMesh<double> mesh = CreatePrismMesh(Rectangle, c.extrusion, Metric);
        EXPECT_TRUE(tests::IsSolid(mesh, 24, 1e-12)) << c.name;
        EXPECT_EQ(mesh.GetBoundingBox(), c.box) << c.name;
    }
}

TEST(CreatePrismMesh, KeepsHolesAndIslands)
{
    for (std::uint32_t seed = 0; seed < 200; ++seed)
    {
        const tests::GridArea maze = tests::MakeGridArea(seed, 0);
        // The seeds pass through all pairs of axis and direction. Both heights lie 3 away from
        // 0.1, and the shift slants the prism without changing its volume of 3 times the area.
        const Extrusion extrusion{static_cast<ExtrusionAxis>(seed % 3), 0.1, seed % 2 == 0 ? 3.1 : -2.9, {0.3, 7}};
        const double volume = 3 * maze.area;
        ASSERT_TRUE(tests::IsSolid(CreatePrismMesh(maze.outlines, extrusion, Metric), volume, 1e-11 * volume))
            << "seed " << seed;
    }
}

TEST(CreatePrismMesh, MakesTwoFacesWithoutAHeight)
{
    // Equal heights leave out the side walls: two triangles for each face, a surface of 2 * 6 = 12
    // and no volume.
    const cadcam::vxTMesh<double> mesh = CreatePrismMesh(Rectangle, {ExtrusionAxis::Z, 1, 1}, Metric);
    EXPECT_EQ(mesh.GetNumberOfTriangles(), 4);
    EXPECT_EQ(tests::GetSurface(mesh), 12);
    EXPECT_EQ(tests::GetVolume(mesh), 0);
}

TEST(CreateFlatMesh, LiesAcrossAnyAxis)
{
    const struct
    {
        ExtrusionAxis axis;
        Box box;
        cadcam::vxTPoint3d<double> normal; ///< all triangles together
    } cases[] = {
        {ExtrusionAxis::Z, {{1, 2, 5}, {4, 4, 5}}, {0, 0, 12}},
        {ExtrusionAxis::Y, {{1, 5, 2}, {4, 5, 4}}, {0, -12, 0}},
        {ExtrusionAxis::X, {{5, 1, 2}, {5, 4, 4}}, {12, 0, 0}},
    };
    for (const auto& [axis, box, expected] : cases)
        for (const bool isTurnedOver : {false, true})
        {
            const cadcam::vxTMesh<double> mesh = cadcam::CreateFlatMesh(Rectangle, {axis, 5, isTurnedOver}, Metric);
            cadcam::vxTPoint3d<double> normal;
            for (const auto& triangle : mesh.GetTriangles())
                normal = normal + triangle.normal;
            EXPECT_EQ(normal, (isTurnedOver ? -1 : 1) * expected);
            EXPECT_EQ(mesh.GetBoundingBox(), box);
            EXPECT_TRUE(tests::HasRightNormals(mesh));
        }
}

TEST(CreatePrismMesh, RefusesHeightsWithoutAPlace)
{
    // The last height is finite as a double, but larger than a float can hold, and is refused like
    // infinity.
    for (const double height : {std::nan(""), std::numeric_limits<double>::infinity(), 1e39})
        EXPECT_THAT([&] { (void)CreatePrismMesh(Rectangle, {ExtrusionAxis::Z, 0, height}, Metric); },
                    tests::Raises(cadcam::codes::InfiniteCoordinates));
}

} // namespace
