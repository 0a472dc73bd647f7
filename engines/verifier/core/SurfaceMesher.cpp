/*
 * Joins the surface points that TileSurfaces keeps for each tile into one list and cuts the quads
 * between them into triangles. A full pass brings the tiles up to date, records in m_firstPoints
 * where the points of each tile begin, and only then looks for triangles, because a quad may use
 * points of other tiles. Corners are found in batches of tiles on several threads and get their
 * normals afterwards. The mesh of a chunk takes the same path with a filter and then drops unused
 * points. The box needs no triangles and reads the points of the outermost tiles with a surface.
 */
#include <engines/verifier/core/SurfaceMesher.h>

#include <engines/verifier/core/parallel.h>

#include <numeric>

namespace verifier
{
namespace
{

using MeshPoint = cadcam::vxTPoint3d<float>;
using Triangle = cadcam::MeshTriangle<float>;
using Corners = std::array<std::uint32_t, 3>;

// The order of the corners decides which way the normal points, so swapping two of them turns the
// triangle round. Corners with different numbers may still lie in one place or on one line; the
// bound of 1e-30 then prevents a division by zero, and the normal stays at or near 0.
Triangle MakeTriangle(const Corners& corners, const std::vector<MeshPoint>& points)
{
    Triangle triangle;
    triangle.points = corners;
    const Vector start(points[corners[0]]);
    const Vector normal = Cross(Vector(points[corners[1]]) - start, Vector(points[corners[2]]) - start);
    triangle.normal = MeshPoint(1 / std::max(GetLength(normal), 1e-30) * normal);
    return triangle;
}

/// Unless it has no area.
void AppendTriangle(std::vector<Corners>& triangles, const Corners& corners)
{
    // Compares numbers, not places. When two neighbouring corners of a quad are the same point,
    // one of its two triangles is dropped here and the other remains.
    if (corners[0] != corners[1] && corners[1] != corners[2] && corners[2] != corners[0])
        triangles.push_back(corners);
}

void AppendTriangles(std::vector<Triangle>& triangles, std::span<const std::vector<Corners>> parts,
                     const std::vector<MeshPoint>& points, unsigned threadCount)
{
    // Where each part begins in the joined list, with the new size at the end: 10 triangles so far
    // and parts of 4, 0 and 3 give 10, 14, 14, 17. The ranges do not overlap, so threads can fill
    // them without locks once the list has grown.
    std::vector<std::size_t> starts = {triangles.size()};
    for (const std::vector<Corners>& part : parts)
        starts.push_back(starts.back() + part.size());
    GrowInParallel(triangles, starts.back() - triangles.size(), threadCount);
    const auto make = [&](std::size_t i)
    {
        std::ranges::transform(parts[i],
                               triangles.begin() + static_cast<std::ptrdiff_t>(starts[i]),
                               [&](const Corners& corners) { return MakeTriangle(corners, points); });
    };
    ForEachInParallel(parts.size(), threadCount, [&] { return make; });
}

cadcam::vxTMesh<float> WithoutLoosePoints(const cadcam::vxTMesh<float>& mesh)
{
    constexpr std::uint32_t unused = ~std::uint32_t{0};
    // The new number of each point, given out in order of first use: a triangle with corners 7, 2,
    // 5 becomes 0, 1, 2 if it is the first. The triangles are a copy, so the given mesh stays as
    // it is.
    std::vector<std::uint32_t> places(mesh.GetPoints().size(), unused);
    std::vector<MeshPoint> points;
    std::vector<Triangle> triangles = mesh.GetTriangles();
    for (Triangle& triangle : triangles)
        for (std::uint32_t& corner : triangle.points)
        {
            if (places[corner] == unused)
            {
                places[corner] = static_cast<std::uint32_t>(points.size());
                points.push_back(mesh.GetPoints()[corner]);
            }
            corner = places[corner];
        }
    return {std::move(points), std::move(triangles), mesh.GetUnits()};
}

} // namespace

SurfaceMesher::SurfaceMesher(const Stock& stock, double tolerance)
    : m_stock(stock),
      m_surfaces(stock.GetField().GetLattice(), {.tolerance = tolerance}),
      m_firstPoints(stock.GetField().GetLattice().GetTileCount())
{
}

cadcam::vxTMesh<float> SurfaceMesher::MakeMesh(measures::vxMeasurable::Units units)
{
    return MakeMesh(units, [](const Index&, const Index&) { return true; });
}

cadcam::vxTMesh<float> SurfaceMesher::MakeChunkMesh(measures::vxMeasurable::Units units, const ChunkMap& chunks,
                                                    std::uint32_t chunk)
{
    // This filter is called from several threads at once, so the map must not change before the
    // mesh is done.
    const auto isWanted = [&](const Index& tile, const Index& vertex) { return chunks.Find(tile, vertex) == chunk; };
    return WithoutLoosePoints(MakeMesh(units, isWanted));
}

/// From each side, it is enough to look at the first tiles that have a surface.
cadcam::vx3dBoundingBox<float> SurfaceMesher::FindBox()
{
    const Field& field = m_stock.GetField();
    const Index last = field.GetLattice().GetTileCounts();
    cadcam::vx3dBoundingBox<float> box;
    const auto look = [&](const Index& from, const Index& to)
    {
        std::vector<std::size_t> tiles;
        const auto add = [&](const Index& tile)
        {
            if (MayHaveSurface(field, tile))
                tiles.push_back(field.GetLattice().GetNumber(tile));
        };
        ForEachIndex(from, to, add);
        m_surfaces.Update(m_stock, tiles);
        bool hasSurface = false;
        for (const std::size_t tile : tiles)
            for (const MeshPoint& point : m_surfaces.Get(tile).points)
            {
                box.Extend(point);
                hasSurface = true;
            }
        return hasSurface;
    };
    // Six searches, two for each axis, and each ends at the first layer with a surface point.
    // Without any surface they go through all layers, and the box is returned without ever having
    // been extended.
    for (std::size_t axis = 0; axis < 3; ++axis)
        for (const bool isFromEnd : {false, true})
            for (int layer = 0; layer < last[axis]; ++layer)
            {
                Index from = {};
                Index to = {last[0] - 1, last[1] - 1, last[2] - 1};
                from[axis] = to[axis] = isFromEnd ? last[axis] - 1 - layer : layer;
                if (look(from, to))
                    break;
            }
    return box;
}

cadcam::vxTMesh<float> SurfaceMesher::MakeMesh(measures::vxMeasurable::Units units, const auto& isWanted)
{
    // First the list of all tiles to bring up to date, then emptied and used again for those with
    // cells, which are the only ones asked for triangles.
    std::vector<std::size_t> tiles(m_firstPoints.size());
    std::iota(tiles.begin(), tiles.end(), std::size_t{0});
    m_surfaces.Update(m_stock, tiles);
    tiles.clear();
    std::vector<std::span<const MeshPoint>> pointParts;
    std::uint32_t pointCount = 0;
    std::size_t quadCount = 0;
    for (std::size_t number = 0; number < m_firstPoints.size(); ++number)
    {
        const TileSurface& surface = m_surfaces.Get(number);
        // A running sum: tiles with 5, 0 and 3 points begin at 0, 5 and 5. It has to be complete
        // before the first call of FindTriangles.
        m_firstPoints[number] = pointCount;
        pointCount += static_cast<std::uint32_t>(surface.points.size());
        pointParts.emplace_back(surface.points);
        if (!surface.cells.empty())
            tiles.push_back(number);
        for (const SurfaceCell& cell : surface.cells)
            quadCount += CountFirstCrossings(cell.material);
    }
    const cadcam::MeshList<MeshPoint> pointList(JoinInParallel<MeshPoint>(pointParts, m_stock.GetThreadCount()));
    m_surfaces.UsePoints(pointList); // once they are enough, be there millions of them
    const std::vector<MeshPoint>& points = pointList.Read();

    std::vector<Triangle> triangles;
    platform::ReserveInLargePages(triangles, 2 * quadCount); // fewer where the surface is flat
    constexpr std::size_t atATime = 64;                      // so that lists of corners take the same memory again
    // One list for each tile of a batch. 100 tiles make batches of 64 and 36; of the second, only
    // the first 36 lists may be read, since the others still hold corners of the batch before.
    std::vector<std::vector<Corners>> parts(std::min(atATime, tiles.size()));
    for (std::size_t first = 0; first < tiles.size(); first += atATime)
    {
        const std::size_t count = std::min(atATime, tiles.size() - first);
        const auto makeFinder = [&]
        {
            return [&, corners = std::vector<Corners>()](std::size_t i) mutable
            {
                FindTriangles(tiles[first + i], points, isWanted, corners);
                std::swap(corners, parts[i]); // which lie side by side: writing there would slow down other threads
            };
        };
        ForEachInParallel(count, m_stock.GetThreadCount(), makeFinder);
        // Appending by batch, and by tile within it, keeps the order of the triangles the same
        // however many threads work.
        AppendTriangles(triangles, std::span(parts).first(count), points, m_stock.GetThreadCount());
    }
    cadcam::vxTMesh<float> mesh(units);
    mesh.SetPointsAndTriangles(pointList, cadcam::MeshList<Triangle>(std::move(triangles)));
    return mesh;
}

/// Two triangles for each crossed edge that begins at a vertex of the tile, unless they have no area.
void SurfaceMesher::FindTriangles(std::size_t number, const std::vector<MeshPoint>& points, const auto& isWanted,
                                  std::vector<Corners>& triangles) const
{
    triangles.clear();
    const auto add = [&](const TileSurfaces::Quad& quad)
    {
        if (!isWanted(quad.materialTile, quad.materialVertex))
            return;
        std::array<std::uint32_t, 4> corners{};
        std::array<MeshPoint, 4> places;
        for (std::size_t i = 0; i < 4; ++i)
        {
            // From the place in a tile to the place in the mesh: point 2 of a tile that begins at
            // 5 is number 7.
            corners[i] = m_firstPoints[quad.corners[i].tile] + quad.corners[i].point;
            places[i] = points[corners[i]];
        }
        // Has to be 0 or 1, because two places after it are used without wrapping round. 0 gives
        // the triangles 0, 1, 2 and 0, 2, 3, while 1 gives 1, 2, 3 and 1, 3, 0. Both keep the
        // direction of the quad, and so the side it faces.
        const std::size_t first = ChooseDiagonal(places, quad.crossing);
        AppendTriangle(triangles, {corners[first], corners[first + 1], corners[first + 2]});
        AppendTriangle(triangles, {corners[first], corners[first + 2], corners[(first + 3) % 4]});
    };
    m_surfaces.ForEachQuad(number, add);
}

}
