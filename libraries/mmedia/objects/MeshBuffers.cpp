/*
 * Turns a mesh into a vertex list and index lists in one of three ways. A mesh that has normals
 * goes through VertexCollector, which shares a vertex between corners that agree in point and
 * normal, and FindLines then looks for visible edges in the result. A mesh without them is handed
 * to SmoothSurface, while flat buffers share no vertices at all. Collected and flat triangles keep
 * the order of the mesh, and FindLines relies on that to find the vertices of a corner.
 */
#include <mmedia/objects/MeshBuffers.h>

#include <mmedia/objects/SmoothSurface.h>
#include <mmedia/objects/normals.h>

#include <platform/largepages.h>

#include <limits>

namespace mmedia
{
namespace
{

using Mesh = MeshBuffers::Mesh;
using Point = MeshBuffers::Point;
using Triangle = Mesh::Triangle;

/// Corners are in the same place within this distance when a mesh brings its own normals.
constexpr float CornerPrecision = 1e-6f;

/// Where the normals of a corner are more than 20 and less than 160 degrees apart there is an edge to be seen.
constexpr float EdgeCosine = 0.9396926f;

// A corner may lack a normal even though the mesh has some; the face normal then stands in for it.
Point GetCornerNormal(const Mesh& mesh, const Triangle& triangle, std::size_t corner)
{
    const std::int32_t normal = triangle.normals[corner];
    return normal == Triangle::NoNormal ? triangle.normal : mesh.GetNormals()[static_cast<std::size_t>(normal)];
}

/// Makes one vertex of corners that have the same point and the same normal.
class VertexCollector
{
public:
    // The mesh is held by reference and must outlive the collector. Each point starts with None,
    // the empty chain.
    explicit VertexCollector(const Mesh& mesh) : m_mesh(mesh), m_newest(mesh.GetPoints().size(), None)
    {
        m_buffers.triangles.reserve(mesh.GetNumberOfTriangles());
    }

    void Add(const Triangle& triangle, const std::array<Point, 3>& normals)
    {
        m_buffers.triangles.push_back({GetVertex(triangle.points[0], normals[0]),
                                       GetVertex(triangle.points[1], normals[1]),
                                       GetVertex(triangle.points[2], normals[2])});
    }

    // The chains stay behind without their vertices, so nothing may be added afterwards.
    [[nodiscard]] MeshBuffers TakeBuffers() noexcept { return std::move(m_buffers); }

private:
    static constexpr std::uint32_t None = std::numeric_limits<std::uint32_t>::max();

    [[nodiscard]] std::uint32_t GetVertex(std::uint32_t point, const Point& normal)
    {
        // Neighbours mostly follow each other. Where thousands of triangles meet, a look at all would take too long.
        constexpr int Attempts = 8;
        // The vertices of a point form a chain from newest to oldest. If point 5 got vertices 0
        // and 1, m_newest[5] is 1, m_older[1] is 0 and m_older[0] is None, which ends the search.
        // A match more than eight steps back isn't found; the point then gets a second vertex with
        // the same normal, which costs memory but changes no shading.
        std::uint32_t vertex = m_newest[point];
        for (int attempt = 0; attempt < Attempts && vertex != None; ++attempt, vertex = m_older[vertex])
            if (m_buffers.vertices[vertex].normal == normal)
                return vertex;

        // The old head must be saved before it is replaced. m_older grows together with the
        // vertices, so one index serves both.
        m_older.push_back(m_newest[point]);
        m_newest[point] = static_cast<std::uint32_t>(m_buffers.vertices.size());
        m_buffers.vertices.push_back({m_mesh.GetPoints()[point], normal});
        return m_newest[point];
    }

    const Mesh& m_mesh;
    MeshBuffers m_buffers;
    std::vector<std::uint32_t> m_newest; ///< of each point, the vertex that was made last
    std::vector<std::uint32_t> m_older;  ///< of each vertex, the one that was made before it for the same point
};

std::vector<std::array<std::uint32_t, 2>> FindLines(const MeshBuffers& buffers, const Mesh& mesh)
{
    const PlacedTriangles triangles(mesh, CornerPrecision);
    using Side = PlacedTriangles::Side;
    // Triangles with two corners in one place are missing from PlacedTriangles, so its numbers may
    // differ from those in the buffers. GetSource leads back to the mesh's numbering.
    const auto getVertex = [&](const Side& side, std::uint32_t corner)
    { return buffers.triangles[triangles.GetSource(side.triangle)][corner]; };
    const auto isEdgeAt = [&](std::uint32_t left, std::uint32_t right)
    { return IsEdgeBetween(buffers.vertices[left].normal, buffers.vertices[right].normal, EdgeCosine); };

    std::vector<std::array<std::uint32_t, 2>> lines;
    triangles.ForEachEdge(
        [&](std::uint32_t, std::span<const Side> sides)
        {
            const Side& first = sides.front();
            const std::uint32_t begin = getVertex(first, first.firstCorner);
            const std::uint32_t end = getVertex(first, first.lastCorner);
            // firstCorner is at the lower place for every side of an edge, so vertices at the same
            // end are compared even when the triangles run in opposite directions. A visible
            // difference at one end is enough.
            const auto meetsFirst = [&](const Side& side)
            {
                return isEdgeAt(begin, getVertex(side, side.firstCorner)) ||
                       isEdgeAt(end, getVertex(side, side.lastCorner));
            };
            if (sides.size() == 1 || std::ranges::any_of(sides.subspan(1), meetsFirst))
                lines.push_back({begin, end});
        });
    return lines;
}

MeshBuffers MakeBuffersWithOwnNormals(const Mesh& mesh, bool withLines)
{
    VertexCollector vertices(mesh);
    // Normals get length 1 before they are compared, so that (0, 0, 2) and (0, 0, 1) can share a
    // vertex.
    for (const Triangle& triangle : mesh.GetTriangles())
        vertices.Add(triangle,
                     {MakeNormal(GetCornerNormal(mesh, triangle, 0)),
                      MakeNormal(GetCornerNormal(mesh, triangle, 1)),
                      MakeNormal(GetCornerNormal(mesh, triangle, 2))});
    MeshBuffers buffers = vertices.TakeBuffers();
    if (withLines)
        buffers.lines = FindLines(buffers, mesh);
    return buffers;
}

} // namespace

MeshBuffers MakeSmoothBuffers(const Mesh& mesh, double smoothingAngle, bool withLines)
{
    // The smoothing angle has no effect on such a mesh, because its normals already tell where it
    // looks round.
    if (!mesh.GetNormals().empty())
        return MakeBuffersWithOwnNormals(mesh, withLines);
    return SmoothSurface(mesh, smoothingAngle).MakeBuffers(withLines);
}

MeshBuffers MakeFlatBuffers(const Mesh& mesh)
{
    MeshBuffers buffers;
    platform::ReserveInLargePages(buffers.triangles, mesh.GetNumberOfTriangles());
    platform::ReserveInLargePages(buffers.vertices, 3 * mesh.GetNumberOfTriangles());
    for (const Triangle& triangle : mesh.GetTriangles())
    {
        // The first triangle takes vertices 0, 1 and 2, the second 3, 4 and 5. Neighbours can't
        // share them, as a vertex carries the normal of one face.
        const auto first = static_cast<std::uint32_t>(buffers.vertices.size());
        buffers.triangles.push_back({first, first + 1, first + 2});
        const Point normal = MakeNormal(triangle.normal);
        for (const std::uint32_t point : triangle.points)
            buffers.vertices.push_back({mesh.GetPoints()[point], normal});
    }
    return buffers;
}

} // namespace mmedia
