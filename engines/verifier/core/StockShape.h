#pragma once

#include <engines/verifier/core/Block.h>
#include <engines/verifier/core/Facet.h>
#include <engines/verifier/core/Lattice.h>

#include <cadcam/mesh/vxTMesh.h>

#include <span>
#include <vector>

namespace verifier
{

/// What a stretch of the stock is before anything has been cut.
enum class Region : std::uint8_t
{
    Air,
    Material,
    Surface ///< some of both, or so near the surface that it matters
};

/// The uncut stock, as closed triangles. It is asked only for what cuts come near to.
class StockShape
{
public:
    /// @throws misc::vxException for a mesh that isn't closed
    StockShape(const cadcam::vxTMesh<float>& mesh, const Lattice& lattice);

    using Corners = std::array<Vector, 3>;

    /// Takes triangles that have been part of another shape.
    StockShape(std::span<const Corners> triangles, const Lattice& lattice);

    [[nodiscard]] const std::vector<Facet>& GetFacets() const noexcept { return m_facets; }

    [[nodiscard]] Region GetRegion(std::size_t tile) const noexcept { return m_regions[tile]; }

    /// The numbers of all that come near to any cell that begins in the tile.
    [[nodiscard]] std::span<const std::uint32_t> GetNearFacets(const Index& tile) const noexcept;

    /// @param number also as it stands in a cause
    [[nodiscard]] const Facet& GetFacet(std::uint32_t number) const noexcept { return m_facets[number & ~StockCause]; }

    /// Whether a place within a cell of the tile lies inside.
    [[nodiscard]] bool IsInside(const Index& tile, const Vector& place) const { return CountAbove(tile, place) != 0; }

    using BlockRegions = std::array<Region, Lattice::BlocksPerTile>;

    /// The same for the blocks of a tile.
    [[nodiscard]] BlockRegions GetBlockRegions(const Index& tile) const;

    /// @param block within the tile
    void Fill(const Index& tile, const Index& block, Block& filled) const;

    /// A bit for each vertex of the block that lies in the material.
    [[nodiscard]] std::uint64_t FindMaterial(const Index& tile, const Index& block) const;

private:
    /// Numbers of triangles for each of many places.
    class Lists
    {
    public:
        struct Entry
        {
            std::uint32_t place;
            std::uint32_t triangle;
        };

        Lists() = default;
        Lists(std::size_t placeCount, std::span<const Entry> entries);
        [[nodiscard]] std::span<const std::uint32_t> Get(std::size_t place) const noexcept
        {
            return {m_triangles.data() + m_starts[place], m_starts[place + 1] - m_starts[place]};
        }

    private:
        std::vector<std::size_t> m_starts;
        std::vector<std::uint32_t> m_triangles; ///< in ascending order for each place
    };

    void SortTriangles();
    void FindRegions();
    [[nodiscard]] std::size_t GetColumn(const Index& tile) const noexcept;
    [[nodiscard]] int CountAbove(const Index& tile, const Vector& place) const;
    [[nodiscard]] Vector GetOrigin(const Index& tile, const Index& block) const noexcept;
    void FindNearest(const Index& tile, const Vector& origin, Block& block) const;

    Lattice m_lattice;
    std::vector<Facet> m_facets;
    Lists m_near;    ///< for each tile
    Lists m_columns; ///< for each column of tiles along z
    std::vector<Region> m_regions;
};

}
