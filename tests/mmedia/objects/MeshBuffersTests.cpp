/*
 * Builds small meshes and checks the vertices, triangles, lines and closedness that
 * MakeSmoothBuffers and MakeFlatBuffers derive from them. Most checks count: a corner shared by
 * smoothly joined faces is one vertex, and a side becomes a line where the surface ends or bends
 * enough. The smoothing angle is 20 degrees throughout, and the last argument of MakeSmoothBuffers
 * asks for the lines.
 */
#include <mmedia/objects/MeshBuffers.h>
#include <mmedia/objects/normals.h>

#include <tests/support/Meshes.h>

#include <misc/numbers/angles.h>

#include <gtest/gtest.h>

namespace
{

using mmedia::MeshBuffers;
using Mesh = MeshBuffers::Mesh;
using Point = MeshBuffers::Point;

constexpr float RoundingOfFloats = 1e-5f;

// The normals of the triangles are computed here, so the meshes of the tests already have them
// when buffers are made.
Mesh MakeMesh(std::vector<Point> points, std::vector<cadcam::MeshTriangle<float>> triangles)
{
    Mesh mesh(std::move(points), std::move(triangles), Mesh::Units::Metric);
    mesh.ComputeTriangleNormals();
    return mesh;
}

/// Two triangles on both sides of the x axis, of which the second is bent down by so many degrees.
Mesh MakeFold(double angle)
{
    const double tilt = misc::RadiansPerDegree * angle;
    const Point bent = {0.5f, static_cast<float>(std::cos(tilt)), static_cast<float>(-std::sin(tilt))};
    // The common side runs from 1 to 0 in the first triangle and from 0 to 1 in the second, so
    // both face the same way. Their normals are {0, 0, 1} and {0, sin, cos} of the angle, which is
    // therefore the angle between the faces.
    return MakeMesh({{0, 0, 0}, {1, 0, 0}, {0.5f, -1, 0}, bent},
                    {tests::Triangle<float>(1, 0, 2), tests::Triangle<float>(0, 1, 3)});
}

// Follows the order of the corners in the buffers, not the stored normals. The result isn't
// normalized: its length is twice the area, and it is zero for a triangle without one.
Point GetFront(const MeshBuffers& buffers, std::size_t triangle)
{
    const auto& [a, b, c] = buffers.triangles[triangle];
    const Point& corner = buffers.vertices[a].position;
    return Cross(buffers.vertices[b].position - corner, buffers.vertices[c].position - corner);
}

TEST(MeshBuffersTest, HasVerticesAndLinesWhereFacesMeetAtAnAngle)
{
    const struct
    {
        const char* name;
        Mesh mesh;
        // A cube has 6 * 4 = 24, as no two of its faces share a corner. The fold has 4 while it is
        // smooth and 6 once both ends of the common side are doubled.
        std::size_t vertices;
        // The fold has 4 outer sides, and the common side makes the fifth. At exactly 20 degrees
        // that side is already a line although its vertices are still shared; folded back by 170
        // degrees it is none.
        std::size_t lines;
    } cases[] = {
        {"cube", tests::Cube<float>(), 24, 12},
        {"flat", MakeFold(0), 4, 4},
        {"nearly flat", MakeFold(10), 4, 4},
        {"at the smoothing angle", MakeFold(20), 4, 5},
        {"folded", MakeFold(30), 6, 5},
        {"folded back", MakeFold(170), 6, 4},
        {"nothing", Mesh(Mesh::Units::Metric), 0, 0},
    };
    for (const auto& one : cases)
    {
        const MeshBuffers buffers = mmedia::MakeSmoothBuffers(one.mesh, 20, true);
        EXPECT_EQ(buffers.triangles.size(), one.mesh.GetNumberOfTriangles()) << one.name;
        EXPECT_EQ(buffers.vertices.size(), one.vertices) << one.name;
        EXPECT_EQ(buffers.lines.size(), one.lines) << one.name;
        EXPECT_TRUE(mmedia::MakeSmoothBuffers(one.mesh, 20, false).lines.empty()) << one.name;
    }
}

/// A cone whose steps are smaller than the smoothing angle, though its sides are not.
TEST(MeshBuffersTest, LooksRoundStepByStep)
{
    // Neighbouring sides differ by 10 degrees around the axis, which on this slope is about 7
    // degrees between their normals, while opposite sides differ by 90. Comparing all the sides at
    // the tip with one another would split it; comparing neighbours leaves one vertex there and
    // one for each step on the rim.
    constexpr std::uint32_t Steps = 36;
    std::vector<Point> points = {{0, 0, 1}};
    std::vector<cadcam::MeshTriangle<float>> triangles;
    for (std::uint32_t step = 0; step < Steps; ++step)
    {
        const double angle = misc::RadiansPerDegree * 360 / Steps * step;
        points.push_back({static_cast<float>(std::cos(angle)), static_cast<float>(std::sin(angle)), 0});
        // The remainder leads the last step back to the first point of the rim; without it the
        // cone would have a gap and an index past the end.
        triangles.push_back(tests::Triangle<float>(0, 1 + step, 1 + (step + 1) % Steps));
    }
    const MeshBuffers buffers = mmedia::MakeSmoothBuffers(MakeMesh(points, triangles), 20, true);
    EXPECT_EQ(buffers.vertices.size(), Steps + 1);
    EXPECT_EQ(buffers.lines.size(), Steps) << "the rim";
    EXPECT_LE(GetLength(buffers.vertices[buffers.triangles[0][0]].normal - Point{0, 0, 1}), RoundingOfFloats);
}

TEST(MeshBuffersTest, LeavesOutWhatIsNoSurfaceAndTurnsWhatIsTheWrongWayRound)
{
    // The last two points lie almost on the first. The one at 1e-13 counts as the same place, so a
    // triangle using both loses a side and is left out, while the one at 1e-11 still makes a
    // triangle.
    const std::vector<Point> points = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0, 1e-13f, 0}, {0, 1e-11f, 0}};
    const auto triangle = tests::Triangle<float>;
    const struct
    {
        const char* name;
        std::vector<cadcam::MeshTriangle<float>> triangles;
        std::size_t count;
        std::size_t lines;
    } cases[] = {
        {"sound", {triangle(0, 1, 2), triangle(0, 2, 3)}, 2, 4},
        {"one reversed", {triangle(0, 1, 2), triangle(0, 3, 2)}, 2, 4},
        {"the same twice", {triangle(0, 1, 2), triangle(0, 2, 3), triangle(1, 2, 0)}, 2, 4},
        {"its back, too", {triangle(0, 1, 2), triangle(0, 2, 3), triangle(2, 1, 0)}, 2, 4},
        {"without a side", {triangle(0, 1, 2), triangle(0, 2, 3), triangle(0, 4, 2)}, 2, 4},
        {"with a very short side", {triangle(0, 1, 2), triangle(0, 5, 2)}, 2, 4},
        {"corners that are hardly apart", {triangle(0, 1, 2), triangle(4, 2, 3)}, 2, 4},
    };
    for (const auto& one : cases)
    {
        const MeshBuffers buffers = mmedia::MakeSmoothBuffers(MakeMesh(points, one.triangles), 20, true);
        ASSERT_EQ(buffers.triangles.size(), one.count) << one.name;
        EXPECT_EQ(buffers.lines.size(), one.lines) << one.name;
        EXPECT_GT(GetFront(buffers, 0).z, 0) << one.name;
        // Zero is allowed because of the very short side: seen from the corner {1, 1, 0}, 1e-11 -
        // 1 rounds to -1 in floats, and the cross product vanishes.
        EXPECT_GE(GetFront(buffers, 1).z, 0) << one.name;
    }
}

TEST(MeshBuffersTest, KnowsWhatIsClosed)
{
    const auto join = [](const Mesh& first, const Mesh& second)
    {
        Mesh both = first;
        both.Append(second);
        return both;
    };
    // Takes its mesh by value, so the cube it is given stays as it was. Swapping two corners turns
    // a triangle round without opening the surface, so only the direction of the faces can make
    // these cases fail.
    const auto turnInsideOut = [](Mesh mesh)
    {
        for (auto& triangle : mesh.EditTriangles())
            std::swap(triangle.points[0], triangle.points[1]);
        return mesh;
    };
    const Mesh cube = tests::Cube<float>();
    const Mesh otherCube = tests::Cube<float>({5, 0, 0});
    Mesh open = cube;
    open.EditTriangles().pop_back();
    const struct
    {
        const char* name;
        Mesh mesh;
        bool isClosed;
    } cases[] = {
        {"cube", cube, true},
        {"two cubes", join(cube, otherCube), true},
        {"with a hole", open, false},
        {"inside out", turnInsideOut(cube), false},
        {"one inside out", join(cube, turnInsideOut(otherCube)), false},
        {"nothing", Mesh(Mesh::Units::Metric), false},
    };
    for (const auto& one : cases)
        EXPECT_EQ(mmedia::MakeSmoothBuffers(one.mesh, 20, false).isClosed, one.isClosed) << one.name;
}

/// Also far from the origin, where many tell one place from another by sums of coordinates.
TEST(MeshBuffersTest, KeepsTheNormalsThatAMeshBrings)
{
    for (const float distance : {0.0f, 5000.0f})
    {
        Mesh fold = MakeFold(60);
        for (Point& point : fold.EditPoints())
            point = point + Point{distance, distance, distance};
        // These normals are only stored here; until the triangles refer to them by index, the
        // faces decide and the bend of 60 degrees gives a fifth line.
        fold.EditNormals() = {{0, 0, 2}, {0, 1, 0}};
        EXPECT_EQ(mmedia::MakeSmoothBuffers(fold, 20, true).lines.size(), 5) << "the normals of the faces";

        for (auto& triangle : fold.EditTriangles())
            triangle.normals = {0, 0, 0};
        // Now all corners use the first normal, so the fold looks round in spite of its bend, and
        // {0, 0, 2} arrives with length 1.
        const MeshBuffers round = mmedia::MakeSmoothBuffers(fold, 20, true);
        EXPECT_EQ(round.vertices.size(), 4);
        EXPECT_EQ(round.vertices.front().normal, Point(0, 0, 1));
        EXPECT_EQ(round.lines.size(), 4);

        // The middle corner of the second triangle is point 1, where the first triangle still has
        // the other normal. A difference at one end is enough for a line.
        fold.EditTriangles()[1].normals = {0, 1, 0}; // at one end of the common side
        EXPECT_EQ(mmedia::MakeSmoothBuffers(fold, 20, true).lines.size(), 5);
    }
}

TEST(MeshBuffersTest, FlatFacesShareNothing)
{
    // A bend of 10 degrees would be smoothed by the other function; here each triangle keeps three
    // vertices of its own, 2 * 3 = 6.
    const MeshBuffers buffers = mmedia::MakeFlatBuffers(MakeFold(10));
    EXPECT_EQ(buffers.vertices.size(), 6);
    for (std::size_t triangle = 0; triangle < 2; ++triangle)
        for (const std::uint32_t vertex : buffers.triangles[triangle])
            EXPECT_LE(GetLength(buffers.vertices[vertex].normal - mmedia::MakeNormal(GetFront(buffers, triangle))),
                      RoundingOfFloats);
}

} // namespace
