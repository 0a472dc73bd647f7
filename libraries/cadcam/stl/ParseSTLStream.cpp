#include <cadcam/stl/ParseSTLStream.h>

#include <cadcam/mesh/checkcoordinates.h>
#include <cadcam/stl/vxSTLParserException.h>

#include <platform/largepages.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>
#include <span>

namespace cadcam
{
namespace
{

using Point = vxTPoint3d<float>;

/// So many corners are welded at once: enough to look them up side by side, and few enough to stay in the cache.
constexpr std::size_t BlockSize = 3 * 2048;

/// The largest of the three amounts.
float GetExtent(const Point& point) noexcept
{
    return std::max(std::max(std::abs(point.x), std::abs(point.y)), std::abs(point.z));
}

/// Whether all corners have a place at all.
/// @throws misc::vxException InfiniteCoordinates for a coordinate beyond 3e38
bool ArePlaced(const STLFacet& facet)
{
    const auto isOrdinary = [](float number) { return std::abs(number) <= 3.0e38F; }; // which "not a number" isn't
    // All numbers of the facet at once, for speed; the normal may be anything.
    int others = 0;
    for (const float number : std::bit_cast<std::array<float, sizeof facet / sizeof(float)>>(facet))
        others += isOrdinary(number) ? 0 : 1;
    if (others == 0)
        return true;

    bool arePlaced = true;
    for (const Point& vertex : facet.vertices)
        for (const float coordinate : {vertex.x, vertex.y, vertex.z})
        {
            if (!isOrdinary(coordinate) && !std::isnan(coordinate))
                ThrowInfiniteCoordinates();
            arePlaced = arePlaced && isOrdinary(coordinate);
        }
    return arePlaced;
}

bool HaveDistance(const std::array<Point, 3>& vertices, float precision) noexcept
{
    const auto& [a, b, c] = vertices;
    return GetExtent(a - b) >= precision && GetExtent(b - c) >= precision && GetExtent(c - a) >= precision;
}

/// Whether the file has given the facet a direction. Zero stands for none, and some programs write what came of a
/// division by zero.
bool IsGiven(const Point& normal) noexcept
{
    const bool isFinite = std::isfinite(normal.x) && std::isfinite(normal.y) && std::isfinite(normal.z);
    return isFinite && GetExtent(normal) > 1e-6F;
}

/// Between corners almost at the end of all numbers, components of the normal are no numbers; that is no lack of area.
bool HasArea(const Point& normal) noexcept
{
    constexpr float Least = 0x1p-63F; // the square root of the smallest normal float
    const auto isTrace = [](float component) { return std::abs(component) < Least; };
    return !isTrace(normal.x) || !isTrace(normal.y) || !isTrace(normal.z);
}

} // namespace

ParseSTLStream::ParseSTLStream(float precision, const STLReadOptions& options, std::size_t expectedFacets)
    : m_precision(precision), m_useFileNormals(options.useFileNormals)
{
    platform::ReserveInLargePages(m_triangles, expectedFacets);
    if (options.mergeVertices) // a closed mesh has half as many points as facets
        m_welder.emplace(precision, expectedFacets / 2 + expectedFacets / 16);
    platform::ReserveInLargePages(m_corners, options.mergeVertices ? BlockSize : 3 * expectedFacets);
}

void ParseSTLStream::StoreTriangle(const STLFacet& facet)
{
    if (!ArePlaced(facet) || !HaveDistance(facet.vertices, m_precision))
        return;
    const Point normal = GetNormal(facet);
    if (!HasArea(normal))
        return;

    if (m_corners.size() > std::numeric_limits<std::uint32_t>::max() - 3)
        throw vxSTLParserException(codes::InvalidTriangleCount);
    const auto first = static_cast<std::uint32_t>(m_corners.size());
    m_triangles.push_back({.points = {first, first + 1, first + 2}, .normal = normal});
    m_corners.insert(m_corners.end(), facet.vertices.begin(), facet.vertices.end());
    if (m_welder && m_corners.size() == BlockSize)
        WeldCorners(*m_welder);
}

Point ParseSTLStream::GetNormal(const STLFacet& facet) const noexcept
{
    const auto& [a, b, c] = facet.vertices;
    return m_useFileNormals && IsGiven(facet.normal) ? facet.normal : Cross(c - b, a - b);
}

void ParseSTLStream::WeldCorners(PointWelder& welder)
{
    const std::vector<std::uint32_t> indices = welder.GetIndices(m_corners);
    auto index = indices.begin();
    for (Triangle& triangle : std::span(m_triangles).last(m_corners.size() / 3))
        for (std::uint32_t& point : triangle.points)
            point = *index++;
    m_corners.clear();
}

void ParseSTLStream::InstallMesh(vxTMesh<float>& mesh)
{
    if (m_welder)
    {
        WeldCorners(*m_welder);
        m_corners = m_welder->TakePoints();
    }
    vx3dBoundingBox<float> box;
    for (const Point& point : m_corners)
        box.Extend(point);

    mesh.SetPointsAndTriangles(MeshList<Point>(std::move(m_corners)), MeshList<Triangle>(std::move(m_triangles)));
    mesh.SetBoundingBox(box);
}

} // namespace cadcam
