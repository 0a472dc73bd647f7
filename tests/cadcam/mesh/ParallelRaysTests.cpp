/*
 * Intersects lines with triangle meshes and compares two ways of doing so.
 * CalculateRayMeshIntersections takes origin, direction and mesh at once, while ParallelRays is
 * built for one mesh and direction and then asked for many origins. Both must give equal hits in
 * equal order. Small cases fix the expected hits by hand, and random ones on a ball and on a heap
 * of triangles compare the two.
 */
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/mesh/ParallelRays.h>
#include <cadcam/solidmeshes/revolvedmesh.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace
{

using Point = cadcam::vxTPoint3d<float>;
using Hits = std::vector<cadcam::RayMeshHit>;

TEST(CalculateRayMeshIntersections, FindsWhatLiesOnTheLine)
{
    // A roof of two triangles at z = 1 with a common edge from (0, 0) to (1, 1), and a wall below.
    const cadcam::vxTMesh<float> mesh(
        {{0, 0, 1}, {1, 0, 1}, {1, 1, 1}, {0, 1, 1}, {0, 0, 0}, {1, 0, 0}},
        {{.points = {0, 1, 2}, .normals = {}, .normal = {0, 0, 3}},
         {.points = {0, 3, 2}, .normals = {}, .normal = {0, 0, -2e-4F}}, // clockwise, and too small for its square
         {.points = {4, 5, 1}, .normals = {}, .normal = {0, -1, 0}}},
        measures::vxMeasurable::Units::Metric);
    // The hits carry normals of length 1, though the triangles store (0, 0, 3) and (0, 0, -2e-4).
    constexpr Point Up{0, 0, 1};
    constexpr Point Down{0, 0, -1};
    // The whole line counts, also behind the origin, and the length of the direction does not
    // matter. A line through a common edge hits both triangles, in their order in the mesh, but
    // one within the plane of a triangle doesn't hit it. The line along the roof misses the wall
    // too, which at x = 0.75 reaches up to z = 0.75 and not to 1.
    const struct
    {
        const char* name;
        Point origin;
        Point direction;
        Hits hits;
    } cases[] = {
        {"inside one", {0.75F, 0.25F, 5}, {0, 0, -7}, {{{0.75F, 0.25F, 1}, Up}}},
        {"behind the origin", {0.25F, 0.75F, 5}, {0, 0, 0.01F}, {{{0.25F, 0.75F, 1}, Down}}},
        {"common edge", {0.5F, 0.5F, -5}, {0, 0, 1}, {{{0.5F, 0.5F, 1}, Up}, {{0.5F, 0.5F, 1}, Down}}},
        {"common corner, along the wall", {0, 0, 5}, {0, 0, 1}, {{{0, 0, 1}, Up}, {{0, 0, 1}, Down}}},
        {"beside", {1.1F, 0.5F, 5}, {0, 0, 1}, {}},
        {"along the roof", {0.75F, 5, 1}, {0, 1, 0}, {}},
        {"through the wall", {0.75F, 5, 0.5F}, {0, 1, 0}, {{{0.75F, 0, 0.5F}, {0, -1, 0}}}},
    };
    for (const auto& [name, origin, direction, hits] : cases)
    {
        EXPECT_EQ(cadcam::CalculateRayMeshIntersections(origin, direction, mesh), hits) << name;
        EXPECT_EQ(cadcam::ParallelRays(mesh, direction).CalculateIntersections(origin), hits) << name;
    }
}

TEST(CalculateRayMeshIntersections, RefusesDirectionsWithoutLength)
{
    const auto mesh = tests::Cube<float>();
    // A length of 0.01 is accepted above, 0.0009 is not. NaN needs care, as every ordered
    // comparison with it is false.
    for (const float length : {0.F, 0.0009F, std::nanf(""), std::numeric_limits<float>::infinity()})
    {
        const Point direction{0, length, 0};
        const auto refuses = tests::Raises(0, u"Can`t use zero ray vector");
        EXPECT_THAT([&] { (void)cadcam::CalculateRayMeshIntersections({}, direction, mesh); }, refuses);
        // The constructor itself must refuse, before an origin is given.
        EXPECT_THAT([&] { cadcam::ParallelRays(mesh, direction); }, refuses);
    }
}

TEST(ParallelRays, HitLikeSingleOnesAndNeverSlipThrough)
{
    // The half circle runs from (0, 10) through (20, 30) to (0, 50), so both ends lie on the axis
    // and the ball is closed.
    const cadcam::vx2dArc<double> halfCircle({0, 30}, 20, 270, 180);
    const auto ball = cadcam::CreateRevolvedMesh<float>(halfCircle, 0.5, measures::vxMeasurable::Units::Metric);
    std::mt19937 random;
    std::uniform_real_distribution<float> place(-9, 9);
    // Such a point is at most 9 times the root of 3, about 15.6, from the centre, well within the
    // radius of 20.
    const auto getInnerPoint = [&] { return Point{place(random), place(random), 30 + place(random)}; };
    for (int turn = 0; turn < 100; ++turn)
    {
        const Point inside = getInnerPoint();
        const Point corner = ball.GetPoints()[random() % ball.GetPoints().size()];
        const Point neighbour = ball.GetTriangleVertex(random() % ball.GetNumberOfTriangles(), 1);
        // The second direction leads through a point of the mesh where several triangles meet, the
        // place where a line could slip between them.
        const Point directions[] = {{0, 0, -1}, corner - inside, getInnerPoint() - inside};
        for (const Point& direction : directions)
        {
            const cadcam::ParallelRays rays(ball, direction);
            // The second origin is on the same line as the first, but far outside the ball.
            for (const Point& origin : {inside, inside - 100.F * direction, getInnerPoint(), corner, neighbour})
            {
                const Hits hits = rays.CalculateIntersections(origin);
                ASSERT_EQ(hits, cadcam::CalculateRayMeshIntersections(origin, direction, ball));
            }
            const Hits hits = rays.CalculateIntersections(inside);
            // The normals point outwards, so a hit against the normal enters the ball. A line
            // through an inner point must both enter and leave.
            const auto enters = [&](const cadcam::RayMeshHit& hit) { return Dot(hit.normal, direction) < 0; };
            EXPECT_GT(std::ranges::count_if(hits, enters), 0);
            EXPECT_GT(std::ranges::count_if(hits, std::not_fn(enters)), 0);
        }
    }
}

TEST(ParallelRays, ManageLargeTrianglesOverEachOther)
{
    std::mt19937 random;
    std::uniform_real_distribution<float> place(-10, 10);
    const auto getPoint = [&] { return Point{place(random), place(random), place(random)}; };
    // The first triangle has a corner without a place, which must not disturb the search for the
    // others.
    std::vector<Point> points = {{std::nanf(""), 0, 0}};
    std::vector<cadcam::MeshTriangle<float>> triangles = {tests::Triangle<float>(0, 1, 2)};
    while (triangles.size() < 5000)
    {
        const Point corner = getPoint();
        // Large and small triangles take turns: the corners of one lie up to 10 from its first
        // corner in each coordinate, those of the next up to 0.1.
        const float size = triangles.size() % 2 == 0 ? 1 : 0.01F;
        const auto first = static_cast<std::uint32_t>(points.size());
        points.insert(points.end(), {corner, corner + size * getPoint(), corner + size * getPoint()});
        triangles.push_back(tests::Triangle<float>(first, first + 1, first + 2));
    }
    cadcam::vxTMesh<float> mesh(points, triangles, measures::vxMeasurable::Units::Metric);
    // The hits contain normals, so these must be there before the rays are calculated.
    mesh.ComputeTriangleNormals();

    const Point direction = getPoint();
    const cadcam::ParallelRays rays(mesh, direction);
    std::size_t count = 0;
    for (int turn = 0; turn < 300; ++turn)
    {
        // Every third origin is drawn from a range a hundred times as wide, so most of these lie
        // far outside the mesh.
        const Point origin = (turn % 3 == 0 ? 100.F : 1.F) * getPoint();
        const Hits hits = rays.CalculateIntersections(origin);
        EXPECT_EQ(hits, cadcam::CalculateRayMeshIntersections(origin, direction, mesh));
        count += hits.size();
    }
    // More than three hits for a line on average, so that the comparison is not one of empty
    // lists.
    EXPECT_GT(count, 1000);

    const cadcam::vxTMesh<float> empty(measures::vxMeasurable::Units::Metric);
    EXPECT_EQ(cadcam::ParallelRays(empty, direction).CalculateIntersections({1, 2, 3}), Hits());
}

} // namespace
