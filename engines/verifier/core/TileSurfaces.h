#pragma once

#include <engines/verifier/core/TileSurface.h>
#include <engines/verifier/core/cellloops.h>

#include <cadcam/mesh/MeshList.h>

#include <algorithm>

namespace verifier
{

/// The surfaces of all tiles, kept from one change of the stock to the next.
///
/// Around each crossed edge of the lattice lie four cells, whose vertices make a quad. So all quads together are
/// closed, whatever the vertices are, also when several of them become one.
class TileSurfaces
{
public:
    /// @param style whose labels must outlive this
    TileSurfaces(const Lattice& lattice, const SurfaceStyle& style);

    [[nodiscard]] const SurfaceStyle& GetStyle() const noexcept { return m_style; }

    /// Makes the surfaces of these tiles anew, as far as they have been cut since. They must be right before anything
    /// is asked about a tile, and those of the tiles before it, too.
    /// @param stock always the same one, or what it was at some moment
    void Update(const Stock& stock, std::span<const std::size_t> tiles);

    /// The style is another one there.
    void Forget(std::size_t tile) noexcept { m_entries[tile].isKnown = false; }

    [[nodiscard]] const TileSurface& Get(std::size_t tile) const noexcept
    {
        const auto& surface = m_entries[tile].surface;
        return surface ? *surface : m_none;
    }

    using Point = cadcam::vxTPoint3d<float>;

    /// Has the points of all surfaces in this list from now on.
    /// @param points the same ones, of one tile after the other
    void UsePoints(const cadcam::MeshList<Point>& points);

    /// A point of a surface, by its tile and its place there.
    struct PointPlace
    {
        std::uint32_t tile;
        std::uint32_t point;

        bool operator==(const PointPlace&) const = default;
    };

    [[nodiscard]] const Point& GetPoint(const PointPlace& place) const noexcept
    {
        return Get(place.tile).points[place.point];
    }

    [[nodiscard]] const Point& GetNormal(const PointPlace& place) const noexcept
    {
        return Get(place.tile).normals[place.point];
    }

    struct Quad
    {
        std::array<PointPlace, 4> corners; ///< counter-clockwise, seen from the air; some may be the same
        Vector crossing;                   ///< of the edge
        std::size_t look;                  ///< in TileSurface::looks of its tile
        Index materialTile;                ///< of the end that lies in the material
        Index materialVertex;
    };

    /// Calls for each crossed edge that begins at a vertex of the tile.
    void ForEachQuad(std::size_t tile, const auto& function) const;

    [[nodiscard]] const EdgeLook& GetLook(std::size_t tile, const Quad& quad) const noexcept
    {
        return Get(tile).looks[quad.look];
    }
    [[nodiscard]] std::uint32_t GetLabel(std::uint32_t cause) const { return m_style.GetLabel(cause); }

private:
    struct Entry
    {
        std::unique_ptr<TileSurface> surface; ///< null for none, as most have it
        std::uint32_t change = 0;             ///< up to which it is right
        bool isKnown = false;
    };

    [[nodiscard]] PointPlace FindPoint(std::uint32_t entry, const SurfaceCell& cell, std::size_t edge) const;
    [[nodiscard]] PointPlace FindPointBeside(std::uint32_t entry, const Index& tile, Index cell, std::size_t axis,
                                             const std::array<int, 2>& steps) const;

    Lattice m_lattice;
    SurfaceStyle m_style;
    std::unique_ptr<ListStore> m_store = std::make_unique<ListStore>(); ///< of the surfaces
    std::unique_ptr<ListStore> m_pointStore = std::make_unique<ListStore>();
    cadcam::MeshList<Point> m_points; ///< of the last mesh, which most surfaces name
    std::vector<Entry> m_entries;     ///< one for each tile
    TileSurface m_none;
};

/// @param corners of a quad around the crossing
/// @returns the corner at which the diagonal begins that passes nearer to it: 0 or 1
[[nodiscard]] std::size_t ChooseDiagonal(const std::array<cadcam::vxTPoint3d<float>, 4>& corners,
                                         const Vector& crossing) noexcept;

void TileSurfaces::ForEachQuad(std::size_t number, const auto& function) const
{
    constexpr int size = Lattice::TileSize;
    const Index tile = m_lattice.GetTile(number);
    std::size_t look = 0;
    const TileSurface& surface = Get(number);
    for (const SurfaceCell& cell : surface.cells)
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            const bool isMaterial = (cell.material & 1) != 0;
            if (isMaterial == ((cell.material >> (1U << axis) & 1) != 0))
                continue;
            const Index corner = {cell.number % size, cell.number / size % size, cell.number / size / size};
            Quad quad = {{}, {}, look++, tile, corner};
            quad.materialVertex[axis] += isMaterial ? 0 : 1;
            if (quad.materialVertex[axis] == size)
            {
                quad.materialVertex[axis] = 0;
                ++quad.materialTile[axis];
            }
            quad.crossing = m_lattice.GetPlace(
                {tile[0] * size + corner[0], tile[1] * size + corner[1], tile[2] * size + corner[2]});
            quad.crossing.*cadcam::Axes<Vector>[axis] += surface.crossings[quad.look] / 255.0 * m_lattice.GetCell();
            const auto entry = static_cast<std::uint32_t>(number);
            const auto findBeside = [&](int u, int v) { return FindPointBeside(entry, tile, corner, axis, {u, v}); };
            // Counter-clockwise for who looks against the axis.
            quad.corners = {findBeside(1, 1), findBeside(0, 1), FindPoint(entry, cell, 4 * axis), findBeside(1, 0)};
            if (!isMaterial)
                std::ranges::reverse(quad.corners);
            function(quad);
        }
}

}
