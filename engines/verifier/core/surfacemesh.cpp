/*
 * Turns the stock's surface into one mesh. The constructor of Surfaces picks the tiles that may
 * have surface, builds each one's cells and points on several threads, and strings all points
 * together, noting where each tile's begin. Only then can MakeTriangles run, as it looks up
 * vertices in neighbouring tiles too; it changes nothing, so many threads may call it at once. The
 * points are handed over last, since triangles are shaped by them.
 */
#include <engines/verifier/core/surfacemesh.h>

#include <engines/verifier/core/TileSurface.h>
#include <engines/verifier/core/cellloops.h>
#include <engines/verifier/core/parallel.h>

namespace verifier
{
namespace
{

/// In cells: how far the surface may run from a plane that takes its place.
constexpr double Flatness = 0.05;

constexpr int Size = Lattice::TileSize;

using Point = cadcam::vxTPoint3d<float>;
using Triangle = cadcam::MeshTriangle<float>;

class Surfaces
{
public:
    explicit Surfaces(const Stock& stock) : m_lattice(stock.GetField().GetLattice()), m_places(m_lattice.GetTileCount())
    {
        for (std::size_t number = 0; number < m_places.size(); ++number)
        {
            const Index tile = m_lattice.GetTile(number);
            // The place in m_tiles that the tile is about to get, so this has to come before the
            // push.
            m_places[number] =
                MayHaveSurface(stock.GetField(), tile) ? static_cast<std::uint32_t>(m_tiles.size()) : None;
            if (m_places[number] != None)
                m_tiles.push_back(tile);
        }

        m_surfaces.resize(m_tiles.size());
        const double flatness = Flatness * m_lattice.GetCell();
        const auto makeWorker = [&]
        {
            // Each thread keeps one builder for all of its tiles and writes only to the surface of
            // the tile at hand, so no lock is needed.
            return [&, builder = TileSurfaceBuilder(stock, flatness)](std::size_t i) mutable
            { m_surfaces[i] = builder.Build(m_tiles[i]); };
        };
        ForEachInParallel(m_tiles.size(), stock.GetThreadCount(), makeWorker);

        for (const TileSurface& surface : m_surfaces)
        {
            // Points are numbered within their tile. Adding this start gives their number in the
            // whole mesh.
            m_firstPoints.push_back(m_points.size());
            m_points.insert(m_points.end(), surface.points.begin(), surface.points.end());
        }
    }

    [[nodiscard]] std::size_t GetCount() const noexcept { return m_tiles.size(); }
    // Leaves no points behind, so all triangles must have been made before.
    [[nodiscard]] std::vector<Point> TakePoints() noexcept { return std::move(m_points); }
    [[nodiscard]] const std::vector<Point>& GetPoints() const noexcept { return m_points; }

    /// Two triangles for each crossed edge that begins at a vertex of the tile, unless they have no area.
    [[nodiscard]] std::vector<Triangle> MakeTriangles(std::size_t place) const
    {
        std::vector<Triangle> triangles;
        const Index& tile = m_tiles[place];
        for (const SurfaceCell& cell : m_surfaces[place].cells)
        {
            const Index corner = {cell.number % Size, cell.number / Size % Size, cell.number / Size / Size};
            for (std::size_t axis = 0; axis < 3; ++axis)
            {
                // Bit 0 stands for the cell's first corner, bits 1, 2 and 4 for the next one along
                // x, y and z. With a material of 3, the edge along x is inside and those along y
                // and z are crossed.
                const bool isMaterial = (cell.material & 1) != 0;
                if (isMaterial == ((cell.material >> (1U << axis) & 1) != 0))
                    continue;
                // Counter-clockwise for who looks against the axis.
                constexpr std::array<std::array<int, 2>, 4> around = {{{1, 1}, {0, 1}, {0, 0}, {1, 0}}};
                std::array<std::uint32_t, 4> corners{};
                for (std::size_t i = 0; i < 4; ++i)
                    corners[isMaterial ? i : 3 - i] = GetVertex(tile, corner, axis, around[i]);
                // Where material begins instead of ending along the axis, the order was turned
                // round, so that the triangles face out of the material either way.
                AppendQuad(triangles, corners, GetCrossing(tile, corner, axis, cell.crossings[axis]));
            }
        }
        return triangles;
    }

private:
    static constexpr std::uint32_t None = ~std::uint32_t{0};

    /// Of the cell that begins so many steps before the edge along the next two axes.
    [[nodiscard]] std::uint32_t GetVertex(Index tile, Index cell, std::size_t axis,
                                          const std::array<int, 2>& steps) const
    {
        for (std::size_t i = 0; i < 2; ++i)
        {
            // The two axes after the edge's own, in turn: z and x for an edge along y.
            const std::size_t across = (axis + 1 + i) % 3;
            cell[across] -= steps[i];
            if (cell[across] < 0)
            {
                // A step before cell 0 leads to the last cell of the tile before.
                cell[across] += Size;
                --tile[across];
            }
        }
        const std::uint32_t place = m_places[m_lattice.GetNumber(tile)];
        // The place isn't compared with None: a cell beside a crossed edge has surface, so its
        // tile has to be among those picked.
        const TileSurface& surface = m_surfaces[place];
        // One point stands for the whole tile. Quads within it get the same corner four times and
        // vanish in AppendTriangle.
        if (surface.IsFlat())
            return static_cast<std::uint32_t>(m_firstPoints[place]);
        const int number = cell[0] + Size * (cell[1] + Size * cell[2]);
        // The search starts where the cell's row along x begins and has no other end than the cell
        // itself, which must be there.
        const SurfaceCell* found = &surface.cells[surface.lines[static_cast<std::size_t>(number / Size)]];
        while (found->number != number)
            ++found;
        // Each axis has four parallel edges in a cell, and the steps tell which of them this is:
        // axis 1 with steps 0 and 1 gives 4 + 2 = 6. A cell that the surface passes more than once
        // has a vertex for each loop, and the edge selects the right one.
        const std::size_t edge = 4 * axis + static_cast<std::size_t>(steps[0] + 2 * steps[1]);
        const std::uint32_t loop = found->firstLoop + GetCellLoops(found->material).loopOfEdge[edge];
        return static_cast<std::uint32_t>(m_firstPoints[place]) + surface.vertices[loop];
    }

    [[nodiscard]] Vector GetCrossing(const Index& tile, const Index& corner, std::size_t axis, std::uint8_t part) const
    {
        Vector place =
            m_lattice.GetPlace({tile[0] * Size + corner[0], tile[1] * Size + corner[1], tile[2] * Size + corner[2]});
        // The crossing is kept as a share of the edge in steps of 1/255: 51 is a fifth of a cell.
        place.*cadcam::Axes<Vector>[axis] += part / 255.0 * m_lattice.GetCell();
        return place;
    }

    void AppendQuad(std::vector<Triangle>& triangles, const std::array<std::uint32_t, 4>& corners,
                    const Vector& crossing) const
    {
        // The diagonal that passes nearer to the surface.
        const auto getDistance = [&](std::size_t a, std::size_t b)
        {
            const Vector start(m_points[corners[a]]);
            const Vector way = Vector(m_points[corners[b]]) - start;
            const Vector across = Cross(crossing - start, way);
            // Squared distance of the crossing from the line through both corners. If they
            // coincide, the product is 0 as well, and the lower bound avoids 0 / 0.
            return GetSquaredLength(across) / std::max(GetSquaredLength(way), 1e-30);
        };
        const std::size_t first = getDistance(0, 2) <= getDistance(1, 3) ? 0 : 1;
        AppendTriangle(triangles, {corners[first], corners[first + 1], corners[first + 2]});
        // Both triangles keep the direction of the quad: from 1 they are 1, 2, 3 and 1, 3, 0.
        AppendTriangle(triangles, {corners[first], corners[first + 2], corners[(first + 3) % 4]});
    }

    void AppendTriangle(std::vector<Triangle>& triangles, const std::array<std::uint32_t, 3>& points) const
    {
        // Only triangles that use a point twice are dropped. One with three different points in a
        // line stays, as its neighbours need its edges, and the bound below spares its normal a
        // division by 0.
        if (points[0] == points[1] || points[1] == points[2] || points[2] == points[0])
            return;
        Triangle triangle;
        triangle.points = points;
        const Vector start(m_points[points[0]]);
        const Vector normal = Cross(Vector(m_points[points[1]]) - start, Vector(m_points[points[2]]) - start);
        triangle.normal = Point(1 / std::max(GetLength(normal), 1e-30) * normal);
        triangles.push_back(triangle);
    }

    const Lattice& m_lattice;
    std::vector<std::uint32_t> m_places; ///< of all tiles in the lists below, or None
    std::vector<Index> m_tiles;
    std::vector<TileSurface> m_surfaces;
    std::vector<std::size_t> m_firstPoints;
    std::vector<Point> m_points;
};

} // namespace

cadcam::vxTMesh<float> MakeSurfaceMesh(const Stock& stock, measures::vxMeasurable::Units units)
{
    Surfaces surfaces(stock);
    std::vector<std::vector<Triangle>> parts(surfaces.GetCount());
    const auto makeWorker = [&] { return [&](std::size_t i) { parts[i] = surfaces.MakeTriangles(i); }; };
    ForEachInParallel(parts.size(), stock.GetThreadCount(), makeWorker);

    // Joined in the order of the tiles, whichever thread was done first.
    std::vector<Triangle> triangles;
    for (const std::vector<Triangle>& part : parts)
        triangles.insert(triangles.end(), part.begin(), part.end());
    return {surfaces.TakePoints(), std::move(triangles), units};
}

}
