/*
 * Unites the points of a mesh that round to the same multiple of the precision, and checks places,
 * numbers and triangles afterwards. WeldMeshPoints keeps the place of the first point used and
 * numbers the points in the order in which triangles use them. A large random mesh is compared
 * with a simple map. PointWelder, which gives the numbers, is also asked directly about a point
 * that is no number.
 */
#include <cadcam/mesh/PointWelder.h>
#include <cadcam/mesh/welding.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <map>
#include <random>
#include <tuple>

namespace
{

using Mesh = cadcam::vxTMesh<float>;
using Point = Mesh::Point;

Mesh MakeMesh(std::vector<Point> points, std::vector<Mesh::Triangle> triangles)
{
    return {std::move(points), std::move(triangles), Mesh::Units::Metric};
}

TEST(WeldMeshPoints, KeepsTheFirstPlaceAndNumbersPointsAsTheyAreUsed)
{
    const Point a{1e-7F, 0, 0};
    const Point likeA{-4e-7F, 4e-7F, -0.0F};
    const Point b{1, 0, 0};
    const Point c{0, 1, 0};
    const Point notA{6e-7F, 0, 0}; // nearer to the next multiple than to that of a, though a is close
    const Point unused{9, 9, 9};
    Mesh mesh =
        MakeMesh({unused, c, b, a, likeA, notA}, {tests::Triangle<float>(3, 2, 1), tests::Triangle<float>(5, 1, 4)});
    const Mesh copy = mesh;

    cadcam::WeldMeshPoints(mesh, Mesh::DefaultPrecision);
    // The first triangle uses a, b, c, which become 0, 1, 2. The second uses notA, a new 3, then c
    // and likeA, which are found as 2 and 0. The unused point drops out.
    EXPECT_EQ(mesh, MakeMesh({a, b, c, notA}, {tests::Triangle<float>(0, 1, 2), tests::Triangle<float>(3, 2, 0)}));
    // The copy must not feel the change of the mesh it was made from.
    EXPECT_EQ(copy.GetPoints().size(), 6U);
}

TEST(WeldMeshPoints, UnitesOnlyEqualPointsWithoutPrecision)
{
    const Point a{0, 0, 0};
    const Point likeA{0, -0.0F, 0};
    const Point notA{1e-30F, 0, 0};
    Mesh mesh = MakeMesh({a, likeA, notA}, {tests::Triangle<float>(0, 1, 2)});
    cadcam::WeldMeshPoints(mesh, 0);
    // The triangle stays although two of its corners are now the same point.
    EXPECT_EQ(mesh, MakeMesh({a, notA}, {tests::Triangle<float>(0, 0, 1)}));
}

TEST(WeldMeshPoints, FindsEveryPairAmongManyPoints)
{
    constexpr std::uint32_t Count = 60'000;
    constexpr float Precision = 0.25F; // so that halves of it are floats, too
    std::mt19937 random(1);
    // Eighths are half the precision, so every odd one lies exactly between two multiples. The
    // points fall on 81 places along each axis, few enough for thousands of pairs among 60,000
    // points.
    std::uniform_int_distribution<int> eighths(-80, 80);
    std::vector<Point> points;
    std::vector<Mesh::Triangle> triangles;
    for (std::uint32_t index = 0; index < Count; ++index)
        points.push_back({float(eighths(random)) / 8, float(eighths(random)) / 8, float(eighths(random)) / 8});
    for (std::uint32_t index = 0; index < Count; index += 3)
        triangles.push_back(tests::Triangle<float>(index, index + 1, index + 2));

    const auto round = [](float coordinate) { return std::round(coordinate / Precision); }; // halves away from zero
    std::map<std::tuple<float, float, float>, std::uint32_t> numbers;
    std::vector<Point> expected;
    // An entry that exists is left alone, so the first point of a place gives both the number and
    // the coordinates. The triangles use the points in order, which makes this also the order of
    // first use.
    for (const Point& point : points)
        if (numbers.try_emplace({round(point.x), round(point.y), round(point.z)}, expected.size()).second)
            expected.push_back(point);

    Mesh mesh = MakeMesh(points, triangles);
    cadcam::WeldMeshPoints(mesh, Precision);
    EXPECT_EQ(mesh.GetPoints(), expected);
    for (std::uint32_t index = 0; index < Count; ++index)
    {
        const Point& point = points[index];
        // Point number index is corner index % 3 of triangle index / 3, so 7 is the second corner
        // of the third triangle.
        ASSERT_EQ(mesh.GetTriangles()[index / 3].points[index % 3],
                  numbers.at({round(point.x), round(point.y), round(point.z)}));
    }
}

/// Were each of them a new point, looking one up would take longer and longer.
TEST(PointWelder, NumbersWhatIsNoNumberOnce)
{
    const Point nowhere{std::numeric_limits<float>::quiet_NaN(), 0, 0};
    cadcam::PointWelder welder(Mesh::DefaultPrecision);
    // NaN differs from itself, so a plain comparison would not find the first one again.
    EXPECT_EQ(welder.GetIndices(std::vector{nowhere, Point{}, nowhere}), (std::vector<std::uint32_t>{0, 1, 0}));
}

} // namespace
