#pragma once

#include <cadcam/mesh/TriangleGrid.h>
#include <cadcam/mesh/vxTMesh.h>

#include <vector>

namespace cadcam
{

/// Where a line passes through a triangle.
struct RayMeshHit
{
    vxTPoint3d<float> point;
    vxTPoint3d<float> normal; ///< of the triangle, with the length 1

    bool operator==(const RayMeshHit&) const = default;
};

/// All places where the line passes through triangles, also behind its origin, in the order of the triangles.
///
/// A line through a common edge or corner hits each triangle there; none slips through between them. A triangle that
/// lies along the line isn't hit. For many lines in one direction ParallelRays is much faster.
/// @throws misc::vxException "Can`t use zero ray vector" for a direction that is not longer than 0.001
[[nodiscard]] std::vector<RayMeshHit> CalculateRayMeshIntersections(const vxTPoint3d<float>& origin,
                                                                    const vxTPoint3d<float>& direction,
                                                                    const vxTMesh<float>& mesh);

/// A direction of length 1 and two more that span the plane across it.
struct RayFrame
{
    vxTPoint3d<float> along;
    vxTPoint3d<float> across;
    vxTPoint3d<float> upright;
};

/// Sends many lines in one direction through a mesh. It sorts the triangles by where they lie across the lines, so that
/// each line meets only a few.
class ParallelRays
{
public:
    /// Keeps the mesh as it is now.
    /// @throws misc::vxException as CalculateRayMeshIntersections
    ParallelRays(const vxTMesh<float>& mesh, const vxTPoint3d<float>& direction);

    /// The very hits of CalculateRayMeshIntersections.
    [[nodiscard]] std::vector<RayMeshHit> CalculateIntersections(const vxTPoint3d<float>& origin) const;

private:
    vxTMesh<float> m_mesh;
    RayFrame m_frame;
    float m_largestCoordinate;
    TriangleGrid m_grid;
};

} // namespace cadcam
