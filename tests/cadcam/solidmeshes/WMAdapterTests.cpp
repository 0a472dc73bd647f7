/*
 * Checks the geometric helpers behind solid meshes: intersections of lines with segments, planes
 * and boxes, and convex hulls of point clouds. The intersection tests compare small tables of
 * exact results, including the order of the points. The hull test builds random clouds from a
 * fixed seed, turns each hull into a welded mesh and checks that it is closed and holds its cloud.
 * Degenerate input gets an empty result or an exception with a numeric code, depending on the
 * function.
 */
#include <cadcam/solidmeshes/WMAdapter.h>

#include <cadcam/mesh/welding.h>
#include <cadcam/solidmeshes/vxWMException.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>
#include <tests/support/Solids.h>

#include <cmath>
#include <random>

namespace
{

using WMAdapter::HullArithmetic;
using WMAdapter::IntersectionType;
using WMAdapter::LineExtent;
using Line = cadcam::vx3dLine<float>;
using Point = cadcam::vxTPoint3d<float>;
using Point2d = cadcam::vxTPoint2d<double>;

TEST(WMAdapter, IntersectsSegmentsInThePlane)
{
    // For lines of the same direction on one carrier the answer is "not crossing" together with
    // both ends of this first line, even if the segments lie apart. So isCrossing has to be read
    // before the points. The limit is a slope of about 1e-8: 3e-8 / 4 = 7.5e-9 counts as the same
    // direction, 5e-8 / 4 = 1.25e-8 as a crossing.
    const cadcam::vx2dLine<double> line({0, 0}, {4, 0});
    const struct
    {
        const char* name;
        cadcam::vx2dLine<double> other;
        bool isCrossing;
        std::vector<Point2d> points;
    } cases[] = {
        {"crossing", {{1, -1}, {1, 1}}, true, {{1, 0}}},
        {"ending on the line", {{1, 0}, {1, 1}}, true, {{1, 0}}},
        {"crossing when longer", {{5, -1}, {5, 1}}, false, {}},
        {"parallel", {{0, 1}, {4, 1}}, false, {}},
        {"overlapping", {{3, 0}, {9, 0}}, false, {{0, 0}, {4, 0}}},
        {"on the same line, but apart", {{7, 0}, {9, 0}}, false, {{0, 0}, {4, 0}}},
        {"turned by less than a hundred millionth", {{8, 0}, {12, 3e-8}}, false, {{0, 0}, {4, 0}}},
        {"turned by more than that", {{0, 0}, {4, 5e-8}}, true, {{0, 0}}},
    };
    for (const auto& c : cases)
    {
        const auto [isCrossing, points] = WMAdapter::IntersectSegments2d(line, c.other);
        EXPECT_EQ(isCrossing, c.isCrossing) << c.name;
        // Has to stop the test on a mismatch, because the loop below indexes both lists by the
        // size of the first.
        ASSERT_EQ(points.size(), c.points.size()) << c.name;
        for (std::size_t i = 0; i < points.size(); ++i)
            EXPECT_LE(GetLength(points[i] - c.points[i]), 1e-15) << c.name;
    }
}

TEST(WMAdapter, IntersectsLinesWithPlanes)
{
    // The plane z = 3, given by a normal that is not of unit length. Lines count as endless here:
    // the one that ends at z = 1 still gets the point at z = 3. A line in the plane gets its own
    // start point back.
    const cadcam::vxPlane<float> plane({0, 0, 2}, {7, 7, 3});
    const struct
    {
        const char* name;
        Line line;
        IntersectionType type;
        std::vector<Point> points;
    } cases[] = {
        {"through it", {{1, 2, 0}, {1, 2, 5}}, IntersectionType::Point, {{1, 2, 3}}},
        {"ending before it", {{1, 2, 0}, {1, 2, 1}}, IntersectionType::Point, {{1, 2, 3}}},
        {"beside it", {{1, 2, 0}, {5, 2, 0}}, IntersectionType::None, {}},
        {"in it", {{1, 2, 3}, {5, 2, 3}}, IntersectionType::Line, {{1, 2, 3}}},
    };
    for (const auto& c : cases)
    {
        const auto [type, points] = WMAdapter::IntersectLinePlane(c.line, plane);
        EXPECT_EQ(type, c.type) << c.name;
        EXPECT_EQ(points, c.points) << c.name;
    }
    // A line whose two ends coincide has no direction, and this raises instead of returning None.
    EXPECT_THAT([&] { (void)WMAdapter::IntersectLinePlane({{1, 1, 1}, {1, 1, 1}}, plane); }, tests::Raises(2189));
}

TEST(WMAdapter, IntersectsLinesWithBoxes)
{
    const cadcam::vx3dBoundingBox<float> box{{0, 0, 0}, {2, 2, 2}};
    // Points come in the direction of the line, so reversing it swaps them. A segment that ends
    // inside contributes its own end, and a line that runs within a side of the box still counts
    // as passing through.
    const struct
    {
        const char* name;
        Line line;
        LineExtent extent;
        std::vector<Point> points;
    } cases[] = {
        {"a segment through it", {{-1, 1, 1}, {5, 1, 1}}, LineExtent::Segment, {{0, 1, 1}, {2, 1, 1}}},
        {"one that runs the other way", {{5, 1, 1}, {-1, 1, 1}}, LineExtent::Segment, {{2, 1, 1}, {0, 1, 1}}},
        {"one that ends inside", {{-1, 1, 1}, {1, 1, 1}}, LineExtent::Segment, {{0, 1, 1}, {1, 1, 1}}},
        {"one that ends before it", {{-3, 1, 1}, {-1, 1, 1}}, LineExtent::Segment, {}},
        {"the line on which it lies", {{-3, 1, 1}, {-1, 1, 1}}, LineExtent::Endless, {{0, 1, 1}, {2, 1, 1}}},
        {"a line beside it", {{-3, 5, 1}, {-1, 5, 1}}, LineExtent::Endless, {}},
        {"a line along a side", {{0, -1, 1}, {0, 1, 1}}, LineExtent::Endless, {{0, 0, 1}, {0, 2, 1}}},
    };
    for (const auto& c : cases)
    {
        const auto [type, points] = WMAdapter::IntersectLineBox(c.line, box, c.extent);
        EXPECT_EQ(points, c.points) << c.name;
        // The values of the type equal the number of points found, and this line holds them to
        // that.
        EXPECT_EQ(static_cast<std::size_t>(type), c.points.size()) << c.name;
    }
}

/// Points inside, on sides and in the same place are part of most clouds.
TEST(WMAdapter, WrapsPointsIntoClosedHulls)
{
    // The engine yields the same numbers on every platform, and taking remainders instead of using
    // a standard distribution keeps the clouds the same too. A failing index can therefore be
    // reproduced.
    std::mt19937 random(1);
    // Grid coordinates are whole numbers from 0 to 3, which makes equal points and points on
    // common planes frequent. The others lie between 0 and 3 in steps of 3e-5.
    const auto getCoordinate = [&](bool isOnGrid)
    { return isOnGrid ? static_cast<float>(random() % 4) : static_cast<float>(random() % 100000) * 3e-5F; };
    for (int i = 0; i < 2000; ++i)
    {
        // These four corners span a tetrahedron, so no cloud is flat and each must have a hull.
        std::vector<Point> points = {{0, 0, 0}, {3, 0, 0}, {0, 3, 0}, {0, 0, 3}};
        const bool isOnGrid = i % 2 == 0;
        for (std::size_t count = random() % 40; count > 0; --count)
            points.push_back({getCoordinate(isOnGrid), getCoordinate(isOnGrid), getCoordinate(isOnGrid)});
        // Multiples of 20 are even, so exact arithmetic meets only clouds on the grid.
        const HullArithmetic arithmetic = i % 20 == 0 ? HullArithmetic::Exact : HullArithmetic::Fast;
        const std::vector<Point> corners = WMAdapter::ComputeConvexHull(points, 1e-6F, arithmetic);

        // The hull comes as a plain list of corners, three for each triangle, without shared
        // indices.
        std::vector<cadcam::MeshTriangle<float>> triangles;
        for (std::uint32_t corner = 0; corner < corners.size(); corner += 3)
            triangles.push_back(tests::Triangle<float>(corner, corner + 1, corner + 2));
        cadcam::vxTMesh<float> hull(corners, triangles, measures::vxMeasurable::Units::Metric);
        // Joins equal corners, so that neighbouring triangles refer to the same points before the
        // mesh is tested for being closed.
        cadcam::WeldMeshPoints(hull, 0);
        hull.ComputeTriangleNormals();
        ASSERT_TRUE(tests::IsClosed(hull)) << i;
        for (std::size_t index = 0; index < hull.GetNumberOfTriangles(); ++index)
        {
            const Point& normal = hull.GetTriangles()[index].normal;
            // The limit is scaled by the length of the normal, so no point may lie more than 1e-4
            // outside the plane of a triangle.
            for (const Point& point : points)
                ASSERT_LE(Dot(normal, point - hull.GetTriangleVertex(index, 0)), 1e-4F * GetLength(normal)) << i;
        }
    }
}

TEST(WMAdapter, GivesFlatCloudsNoHull)
{
    EXPECT_TRUE(WMAdapter::ComputeConvexHull({}, 1e-6F).empty());
    EXPECT_TRUE(WMAdapter::ComputeConvexHull(std::vector<Point>(5, {1, 2, 3}), 1e-6F).empty());
    EXPECT_TRUE(WMAdapter::ComputeConvexHull({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}}, 1e-6F).empty());
    EXPECT_TRUE(WMAdapter::ComputeConvexHull({{0, 0, 1}, {1, 0, 1}, {1, 1, 1}, {0, 1, 1}}, 1e-6F).empty());
    // The smallest hull with a volume: four triangles of three corners each.
    EXPECT_EQ(WMAdapter::ComputeConvexHull({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, 1e-6F).size(), 12);
    EXPECT_THAT([] { (void)WMAdapter::ComputeConvexHull(std::vector<Point>(5, {NAN, 2, 3}), 1e-6F); },
                tests::Raises(3514));
}

TEST(vxWMException, HasATextForEachKnownCode)
{
    EXPECT_EQ(vxWMException(7051).GetMessage(), u"Division by zero in polynom");
    EXPECT_EQ(vxWMException(5).GetMessage(), u"");
}

} // namespace
