#pragma once

#include <engines/verifier/core/TileSurface.h>

#include <memory>
#include <optional>
#include <vector>

namespace verifier
{

/// Where the surface crosses the lines between cubes of some cells, kept from one change of the stock to the next. All
/// that is shown of it from far away follows from that: see DistantSurface.
class CubeLines
{
public:
    /// @param style for pictures. Its labels must outlive this
    /// @param cubeSize in cells: 4, 8 or 16
    CubeLines(const Lattice& lattice, SurfaceStyle style, int cubeSize);

    [[nodiscard]] const Lattice& GetLattice() const noexcept { return m_lattice; }
    [[nodiscard]] const SurfaceStyle& GetStyle() const noexcept { return m_style; }
    [[nodiscard]] int GetCubeSize() const noexcept { return m_cubeSize; }

    /// Looks at these tiles again, as far as they have been cut since. They must be right before anything is asked
    /// about a tile, and those of all that touch it, too.
    /// @param stock always the same one, or what it was at some moment
    void Update(const Stock& stock, std::span<const std::size_t> tiles);

    /// The style is another one there.
    void Forget(std::size_t tile) noexcept { m_entries[tile].isKnown = false; }

    /// An edge of the lattice between material and air.
    struct Edge
    {
        std::uint16_t vertex; ///< where it begins: x + 32 y + 1024 z within the tile
        std::uint8_t axis;
        bool isMaterial; ///< at its beginning
        float place;     ///< from there to where it is crossed, in cells
        EdgeLook look;
    };

    struct Point
    {
        cadcam::vxTPoint3d<float> place;
        cadcam::vxTPoint3d<float> normal;
    };

    struct Part
    {
        std::vector<Edge> edges;        ///< that begin in the tile
        std::optional<Point> onlyPoint; ///< of all its surface, when that is a plane
    };
    [[nodiscard]] const Part& Get(std::size_t tile) const noexcept
    {
        const auto& part = m_entries[tile].part;
        return part ? *part : m_none;
    }

private:
    class Finder;

    struct Entry
    {
        std::unique_ptr<const Part> part; ///< null for one that is empty
        std::uint32_t change = 0;         ///< up to which it is right
        bool isKnown = false;
    };

    Lattice m_lattice;
    SurfaceStyle m_style;
    int m_cubeSize;
    std::vector<Entry> m_entries; ///< one for each tile
    Part m_none;
};

}
