#pragma once

#include <cadcam/mesh/PointWelder.h>
#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/stl/STLReadOptions.h>

#include <array>
#include <optional>
#include <vector>

namespace cadcam
{

/// A triangle as STL files hold it, in their order.
struct STLFacet
{
    vxTPoint3d<float> normal;
    std::array<vxTPoint3d<float>, 3> vertices;
};

/// Gathers the facets of one STL file. The mesh changes only when all of them are there.
class ParseSTLStream
{
public:
    /// @param precision of the mesh: facets with two corners closer than that are left out
    /// @param expectedFacets how many may come; a wrong guess costs only time
    ParseSTLStream(float precision, const STLReadOptions& options, std::size_t expectedFacets);

    /// Takes the facet unless it has no area.
    /// @throws misc::vxException InfiniteCoordinates for a coordinate beyond 3e38
    void StoreTriangle(const STLFacet& facet);

    /// Replaces the points and triangles of the mesh; its units and vertex normals stay. Nothing is left here.
    void InstallMesh(vxTMesh<float>& mesh);

private:
    using Point = vxTPoint3d<float>;
    using Triangle = MeshTriangle<float>;

    [[nodiscard]] Point GetNormal(const STLFacet& facet) const noexcept;
    void WeldCorners(PointWelder& welder);

    float m_precision;
    bool m_useFileNormals;
    std::vector<Triangle> m_triangles;
    std::vector<Point> m_corners;        ///< three for each triangle; of the last ones only, when they are welded
    std::optional<PointWelder> m_welder; ///< unless each facet keeps points of its own
};

} // namespace cadcam
