/*
 * Turns solid shapes into triangles and checks the buffers by geometry: their count, the volume
 * they enclose, how far normals stray from the faces, and whether the surface is closed. The
 * helpers work from the buffers alone, so they don't rely on what the conversion says of itself.
 * The other tests cover partial surfaces, a shape without an implementation and a radius too large
 * for floats.
 */
#include <mmedia/objects/normals.h>
#include <mmedia/objects/shapebuffers.h>

#include <tests/support/Exceptions.h>

#include <cadcam/shapes/vxBox.h>
#include <cadcam/shapes/vxClosedTorus.h>
#include <cadcam/shapes/vxCone.h>
#include <cadcam/shapes/vxCylinder.h>
#include <cadcam/shapes/vxSphere.h>

#include <functional>

namespace
{

using mmedia::MeshBuffers;
using Point = MeshBuffers::Point;

// The number of steps follows from this and the radius: for a radius of 20 one step may turn by 2
// * acos(1 - 0.1 / 20) = 0.2, and 31 whole ones fit into a circle. The thin cylinder, with a
// radius below the tolerance, still gets 25.
constexpr float Tolerance = 0.1f;

misc::vxAutoPointer<cadcam::vx3dPoint<float>> At(float x, float y, float z)
{
    return misc::MakeAutoPointer<cadcam::vx3dPoint<float>>(x, y, z);
}

// Adds up the signed volumes of the tetrahedra between the origin and each triangle. Those facing
// the origin count as negative, so the origin may lie outside the shape, but the surface must be
// closed and its triangles must face outwards. Doubles keep the rounding small where large parts
// cancel.
double GetVolume(const MeshBuffers& buffers)
{
    double volume = 0;
    for (const auto& [a, b, c] : buffers.triangles)
    {
        const auto getCorner = [&](std::uint32_t vertex)
        { return cadcam::vxTPoint3d<double>(buffers.vertices[vertex].position); };
        volume += Dot(getCorner(a), Cross(getCorner(b), getCorner(c))) / 6;
    }
    return volume;
}

/// The smallest cosine between a triangle as it stands and the normals of its corners.
float GetWorstCosine(const MeshBuffers& buffers)
{
    // Without triangles the result stays 1. A normal that points to the back of its triangle makes
    // it negative.
    float worst = 1;
    for (const auto& triangle : buffers.triangles)
    {
        const auto getCorner = [&](std::size_t corner) { return buffers.vertices[triangle[corner]].position; };
        const Point front = mmedia::MakeNormal(Cross(getCorner(1) - getCorner(0), getCorner(2) - getCorner(0)));
        for (const std::uint32_t vertex : triangle)
            worst = std::min(worst, Dot(front, buffers.vertices[vertex].normal));
    }
    return worst;
}

// Builds a new mesh from bare positions, because vertices doubled at an edge for their normals
// would look like gaps if only indices were compared. The answer is then independent of the
// isClosed that came with the buffers.
bool IsWatertight(const MeshBuffers& buffers)
{
    std::vector<Point> points;
    for (const MeshBuffers::Vertex& vertex : buffers.vertices)
        points.push_back(vertex.position);
    std::vector<cadcam::MeshTriangle<float>> triangles;
    for (const auto& triangle : buffers.triangles)
        triangles.push_back({.points = triangle, .normal = {}});
    const MeshBuffers::Mesh mesh(points, triangles, MeshBuffers::Mesh::Units::Metric);
    return mmedia::MakeSmoothBuffers(mesh, 20, false).isClosed;
}

TEST(shapebuffersTest, EncloseTheShape)
{
    using cadcam::ClosedSurface;
    const cadcam::vxBox<float> box(At(1, 2, 3), 10, 20, 30, At(1, 1, 0), 40);
    const cadcam::vxCylinder<float> cylinder(At(1, 2, 3), 20, At(5, -9, 30), ClosedSurface);
    const cadcam::vxCylinder<float> upright(At(0, 0, -5), 100, At(0, 0, 5), ClosedSurface);
    const cadcam::vxCylinder<float> upsideDown(At(0, 0, 5), 0.05f, At(0, 0, -5), ClosedSurface);
    const cadcam::vxTruncatedCone<float> truncatedCone(At(0, 0, 0), 5, At(20, 1, 0), 50, ClosedSurface);
    const cadcam::vxCone<float> cone;
    const cadcam::vxSphere<float> sphere(At(1, 2, 3), 10);
    const struct
    {
        const char* name;
        const cadcam::vx3dShape<float>& shape;
        // Each step of a closed cylinder takes two triangles for the side and one for either end,
        // hence the factor 4; a cone needs one for the side and one for its base.
        std::size_t triangles;
        // A circle of n chords lacks about (2 * pi / n)² / 6 of its area: for 31 steps that is
        // 0.0068, for 25 steps 0.0105.
        double lostVolume; ///< by which part the chords make it smaller
    } cases[] = {
        {"box", box, 12, 0},
        {"cylinder", cylinder, 4 * 31, 0.007},
        {"upright cylinder", upright, 4 * 70, 0.002},
        {"thin cylinder", upsideDown, 4 * 25, 0.011},
        {"truncated cone", truncatedCone, 4 * 49, 0.003},
        {"cone", cone, 2 * 49, 0.003},
        {"sphere", sphere, 50 * 2 * 24, 0.0065},
    };
    for (const auto& one : cases)
    {
        const MeshBuffers buffers = mmedia::MakeShapeBuffers(one.shape, Tolerance);
        EXPECT_EQ(buffers.triangles.size(), one.triangles) << one.name;
        const double volume = one.shape.GetVolume();
        EXPECT_NEAR(GetVolume(buffers), volume * (1 - one.lostVolume), 0.001 * volume) << one.name;
        EXPECT_GT(GetWorstCosine(buffers), std::cos(0.26)) << one.name << ": a step and its half";
        EXPECT_TRUE(buffers.isClosed && IsWatertight(buffers)) << one.name;
    }
}

TEST(shapebuffersTest, HaveTheSurfacesThatAreWanted)
{
    const struct
    {
        std::uint32_t surfaces;
        std::size_t triangles;
    } cases[] = {
        {cadcam::LateralSurface, 50}, {cadcam::EndFace1 | cadcam::EndFace2, 50}, {cadcam::EndFace2, 25}, {0, 0}};
    for (const auto& one : cases)
    {
        const cadcam::vxCylinder<float> cylinder(At(0, 0, 0), 10, At(0, 0, 10), one.surfaces);
        const MeshBuffers buffers = mmedia::MakeShapeBuffers(cylinder, Tolerance);
        EXPECT_EQ(buffers.triangles.size(), one.triangles) << one.surfaces;
        // Both end faces without the side, or no surface at all, don't count as closed either.
        EXPECT_FALSE(buffers.isClosed) << one.surfaces;
    }
    EXPECT_THAT([] { static_cast<void>(mmedia::MakeShapeBuffers(cadcam::vxClosedTorus<float>(), Tolerance)); },
                tests::Raises(0, u"Not implemented yet"));
}

TEST(shapebuffersTest, StayFiniteForHugeShapes)
{
    const cadcam::vxCylinder<float> cylinder(At(0, 0, 0), 1e8f, At(0, 0, 10), cadcam::LateralSurface);
    // In floats 1 - 0.1 / 1e8 is 1, so a step computed from it would be zero and their number
    // infinite. The count ends at 1000 steps of two triangles.
    EXPECT_EQ(mmedia::MakeShapeBuffers(cylinder, Tolerance).triangles.size(), 2000);
}

} // namespace
