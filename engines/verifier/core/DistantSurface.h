#pragma once

#include <engines/verifier/core/TileSurfaces.h>

#include <array>
#include <optional>
#include <vector>

namespace verifier
{

/// The surface as it is shown from far away: with a single point for each cube of some cells. It is found right from
/// the lattice, one tile after the other.
///
/// The quads around all crossed edges of the lattice are closed, whatever their points are. Those within a cube have no
/// area. So only edges on the lines between cubes need a look, and nothing gets lost, however thin it is.
class DistantSurface
{
public:
    /// @param style for pictures. Its labels must outlive this, as the stock
    /// @param cubeSize in cells: 4, 8 or 16
    DistantSurface(const Stock& stock, const SurfaceStyle& style, int cubeSize);

    using Point = TileSurfaces::Point;
    using PointPlace = TileSurfaces::PointPlace;
    using Quad = TileSurfaces::Quad;

    /// Calls for each quad of the tile that may have an area. What it names can be asked for until the next call.
    void ForEachQuad(std::size_t tile, const auto& function)
    {
        Build(m_lattice.GetTile(tile));
        for (const Quad& quad : m_quads)
            function(quad);
    }

    [[nodiscard]] Point GetPoint(const PointPlace& place) const;
    [[nodiscard]] Point GetNormal(const PointPlace& place) const;
    [[nodiscard]] const EdgeLook& GetLook(std::size_t /*tile*/, const Quad& quad) const { return m_looks[quad.look]; }
    [[nodiscard]] std::uint32_t GetLabel(std::uint32_t cause) const { return m_style.GetLabel(cause); }

private:
    /// The tile, or one of those around it.
    struct Part
    {
        Index tile{};
        Region region{};
        std::optional<Field::Reader> reader; ///< when its blocks matter
        std::optional<UncutPlane> plane;     ///< that is all of its surface, and has a single point
        bool isPlaneKnown = false;
    };

    /// The sums of what is known of the crossed edges around it.
    struct Cube
    {
        Vector places;
        Vector normals;
        int count = 0;
    };

    void Build(const Index& tile);
    [[nodiscard]] bool ReadMaterial();
    [[nodiscard]] std::uint64_t FindMaterial(const Index& block);
    void LookAlong(std::size_t axis, const Index& line);
    void AddCrossing(std::size_t axis, const Index& first, bool isMaterial);
    [[nodiscard]] Crossing FindCrossing(std::size_t axis, const Index& first);

    [[nodiscard]] std::size_t GetPart(const Index& vertex) const noexcept;
    [[nodiscard]] const std::optional<UncutPlane>& FindPlane(std::size_t part);
    [[nodiscard]] const Field::Reader& GetReader(Part& part) const;
    [[nodiscard]] Vector GetPlace(const Index& vertex) const noexcept;
    [[nodiscard]] std::size_t GetBlock(const Index& block) const noexcept;
    [[nodiscard]] std::size_t GetCube(const Index& cube) const noexcept;

    const Stock& m_stock;
    const Lattice& m_lattice;
    SurfaceStyle m_style;
    int m_cubeSize;
    int m_cubeCount;  ///< along each axis: those of the tile, and one before them
    int m_firstBlock; ///< the one with the first vertex of these cubes
    int m_blockCount; ///< along each axis, up to the first vertices of the next tiles
    Index m_tile{};
    std::array<Part, 27> m_parts;
    std::vector<std::uint64_t> m_material; ///< of those blocks that have lines between cubes
    std::vector<Cube> m_cubes;
    std::vector<Quad> m_quads;
    std::vector<EdgeLook> m_looks;
};

}
