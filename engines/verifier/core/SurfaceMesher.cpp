#include <engines/verifier/core/SurfaceMesher.h>

#include <engines/verifier/core/cellloops.h>
#include <engines/verifier/core/parallel.h>

namespace verifier
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;
using Triangle = cadcam::MeshTriangle<float>;
using Corners = std::array<std::uint32_t, 3>;

constexpr int Size = Lattice::TileSize;

constexpr Index GetCorner(const SurfaceCell& cell) noexcept
{
    return {cell.number % Size, cell.number / Size % Size, cell.number / Size / Size};
}

/// The surface ends nowhere, unless somebody has forged a file.
[[noreturn]] void ThrowTorn()
{
    throw misc::vxException(0, u"The surface of the stock is torn");
}

Triangle MakeTriangle(const Corners& corners, const std::vector<Point>& points)
{
    Triangle triangle;
    triangle.points = corners;
    const Vector start(points[corners[0]]);
    const Vector normal = Cross(Vector(points[corners[1]]) - start, Vector(points[corners[2]]) - start);
    triangle.normal = Point(1 / std::max(GetLength(normal), 1e-30) * normal);
    return triangle;
}

/// Unless it has no area.
void AppendTriangle(std::vector<Corners>& triangles, const Corners& corners)
{
    if (corners[0] != corners[1] && corners[1] != corners[2] && corners[2] != corners[0])
        triangles.push_back(corners);
}

/// Divides it along the diagonal that passes nearer to the surface.
void AppendQuad(std::vector<Corners>& triangles, const std::vector<Point>& points,
                const std::array<std::uint32_t, 4>& corners, const Vector& crossing)
{
    const auto getDistance = [&](std::size_t a, std::size_t b)
    {
        const Vector start(points[corners[a]]);
        const Vector way = Vector(points[corners[b]]) - start;
        return GetSquaredLength(Cross(crossing - start, way)) / std::max(GetSquaredLength(way), 1e-30);
    };
    const std::size_t first = getDistance(0, 2) <= getDistance(1, 3) ? 0 : 1;
    AppendTriangle(triangles, {corners[first], corners[first + 1], corners[first + 2]});
    AppendTriangle(triangles, {corners[first], corners[first + 2], corners[(first + 3) % 4]});
}

cadcam::vxTMesh<float> WithoutLoosePoints(const cadcam::vxTMesh<float>& mesh)
{
    constexpr std::uint32_t unused = ~std::uint32_t{0};
    std::vector<std::uint32_t> places(mesh.GetPoints().size(), unused);
    std::vector<Point> points;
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
      m_lattice(stock.GetField().GetLattice()),
      m_tolerance(tolerance),
      m_entries(m_lattice.GetTileCount())
{
}

cadcam::vxTMesh<float> SurfaceMesher::MakeMesh(measures::vxMeasurable::Units units)
{
    return MakeMesh(units, [](const Index&, const Index&) { return true; });
}

cadcam::vxTMesh<float> SurfaceMesher::MakeChunkMesh(measures::vxMeasurable::Units units, const ChunkMap& chunks,
                                                    std::uint32_t chunk)
{
    const auto isWanted = [&](const Index& tile, const Index& vertex) { return chunks.Find(tile, vertex) == chunk; };
    return WithoutLoosePoints(MakeMesh(units, isWanted));
}

cadcam::vxTMesh<float> SurfaceMesher::MakeMesh(measures::vxMeasurable::Units units, const auto& isWanted)
{
    UpdateSurfaces();
    std::vector<std::span<const Point>> pointParts;
    std::vector<std::size_t> tiles;
    std::size_t pointCount = 0;
    for (std::size_t number = 0; number < m_entries.size(); ++number)
    {
        Entry& entry = m_entries[number];
        entry.firstPoint = pointCount;
        pointCount += entry.surface.points.size();
        pointParts.emplace_back(entry.surface.points);
        if (!entry.surface.cells.empty())
            tiles.push_back(number);
    }
    std::vector<Point> points = JoinInParallel<Point>(pointParts, m_stock.GetThreadCount());

    const unsigned threadCount = m_stock.GetThreadCount();
    std::vector<std::vector<Corners>> parts(tiles.size());
    const auto find = [&](std::size_t i) { parts[i] = FindTriangles(tiles[i], points, isWanted); };
    ForEachInParallel(parts.size(), threadCount, [&] { return find; });
    std::vector<std::size_t> starts = {0};
    for (const std::vector<Corners>& part : parts)
        starts.push_back(starts.back() + part.size());
    std::vector<Triangle> triangles = MakeInParallel<Triangle>(starts.back(), threadCount);
    const auto make = [&](std::size_t i)
    {
        std::ranges::transform(parts[i],
                               triangles.begin() + static_cast<std::ptrdiff_t>(starts[i]),
                               [&](const Corners& corners) { return MakeTriangle(corners, points); });
        parts[i] = {};
    };
    ForEachInParallel(parts.size(), threadCount, [&] { return make; });
    return {std::move(points), std::move(triangles), units};
}

void SurfaceMesher::UpdateSurfaces()
{
    std::vector<std::size_t> outdated;
    for (std::size_t number = 0; number < m_entries.size(); ++number)
        if (IsOutdated(number))
            outdated.push_back(number);

    const auto makeWorker = [&]
    {
        return [&, builder = TileSurfaceBuilder(m_stock, m_tolerance)](std::size_t i) mutable
        {
            const Index tile = m_lattice.GetTile(outdated[i]);
            Entry& entry = m_entries[outdated[i]];
            entry.isKnown = false;
            entry.surface = MayHaveSurface(m_stock.GetField(), tile) ? builder.Build(tile) : TileSurface();
            entry.change = m_stock.GetChangeCount();
            entry.isKnown = true;
        };
    };
    ForEachInParallel(outdated.size(), m_stock.GetThreadCount(), makeWorker);
}

/// The cells of a tile reach into the next ones.
bool SurfaceMesher::IsOutdated(std::size_t number) const
{
    const Entry& entry = m_entries[number];
    const Index tile = m_lattice.GetTile(number);
    bool isOutdated = !entry.isKnown;
    const auto look = [&](const Index& shift)
    {
        const Index next = {tile[0] + shift[0], tile[1] + shift[1], tile[2] + shift[2]};
        isOutdated |=
            m_lattice.HasTile(next) && m_stock.GetField().GetLastChange(m_lattice.GetNumber(next)) > entry.change;
    };
    ForEachIndex({0, 0, 0}, {1, 1, 1}, look);
    return isOutdated;
}

/// Two triangles for each crossed edge that begins at a vertex of the tile, unless they have no area.
std::vector<Corners> SurfaceMesher::FindTriangles(std::size_t number, const std::vector<Point>& points,
                                                  const auto& isWanted) const
{
    std::vector<Corners> triangles;
    triangles.reserve(2 * m_entries[number].surface.cells.size());
    const Index tile = m_lattice.GetTile(number);
    for (const SurfaceCell& cell : m_entries[number].surface.cells)
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            const bool isMaterial = (cell.material & 1) != 0;
            if (isMaterial == ((cell.material >> (1U << axis) & 1) != 0))
                continue;
            Index vertex = GetCorner(cell);
            vertex[axis] += isMaterial ? 0 : 1;
            Index vertexTile = tile;
            if (vertex[axis] == Size)
            {
                vertex[axis] = 0;
                ++vertexTile[axis];
            }
            if (!isWanted(vertexTile, vertex))
                continue;
            // Counter-clockwise for who looks against the axis.
            constexpr std::array<std::array<int, 2>, 4> around = {{{1, 1}, {0, 1}, {0, 0}, {1, 0}}};
            std::array<std::uint32_t, 4> corners{};
            for (std::size_t i = 0; i < 4; ++i)
                corners[isMaterial ? i : 3 - i] = FindPoint(tile, GetCorner(cell), axis, around[i]);
            AppendQuad(triangles, points, corners, GetCrossing(tile, cell, axis));
        }
    return triangles;
}

/// Of the cell that begins so many steps before the edge along the next two axes.
std::uint32_t SurfaceMesher::FindPoint(Index tile, Index cell, std::size_t axis, const std::array<int, 2>& steps) const
{
    for (std::size_t i = 0; i < 2; ++i)
    {
        const std::size_t across = (axis + 1 + i) % 3;
        cell[across] -= steps[i];
        if (cell[across] < 0)
        {
            cell[across] += Size;
            --tile[across];
        }
    }
    if (!m_lattice.HasTile(tile))
        ThrowTorn();
    const Entry& entry = m_entries[m_lattice.GetNumber(tile)];
    const auto first = static_cast<std::uint32_t>(entry.firstPoint);
    if (entry.surface.IsFlat())
        return first;
    const int number = cell[0] + Size * (cell[1] + Size * cell[2]);
    const std::vector<SurfaceCell>& cells = entry.surface.cells;
    const auto line = static_cast<std::size_t>(number / Size);
    std::size_t found = cells.empty() ? 0 : entry.surface.lines[line];
    while (found < cells.size() && cells[found].number < number)
        ++found;
    if (found == cells.size() || cells[found].number != number)
        ThrowTorn();
    const std::size_t edge = 4 * axis + static_cast<std::size_t>(steps[0] + 2 * steps[1]);
    const std::uint8_t loop = GetCellLoops(cells[found].material).loopOfEdge[edge];
    if (loop == CellLoops::None)
        ThrowTorn();
    return first + entry.surface.vertices[cells[found].firstLoop + loop];
}

Vector SurfaceMesher::GetCrossing(const Index& tile, const SurfaceCell& cell, std::size_t axis) const
{
    const Index corner = GetCorner(cell);
    Vector place =
        m_lattice.GetPlace({tile[0] * Size + corner[0], tile[1] * Size + corner[1], tile[2] * Size + corner[2]});
    place.*cadcam::Axes<Vector>[axis] += cell.crossings[axis] / 255.0 * m_lattice.GetCell();
    return place;
}

}
