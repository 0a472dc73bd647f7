#pragma once

#include <engines/verifier/core/CubeLines.h>
#include <engines/verifier/core/TileSurfaces.h>

#include <array>
#include <vector>

namespace verifier
{

/// The surface as it is shown from far away: with a single point for each cube of some cells. It is put together from
/// what is known of the lines between cubes, one tile after the other.
///
/// The quads around all crossed edges of the lattice are closed, whatever their points are. Those within a cube have no
/// area. So only edges on the lines between cubes need a look, and nothing gets lost, however thin it is.
class DistantSurface
{
public:
    /// @param lines must outlive this
    explicit DistantSurface(const CubeLines& lines);

    using Point = TileSurfaces::Point;
    using PointPlace = TileSurfaces::PointPlace;
    using Quad = TileSurfaces::Quad;

    /// Calls for each quad of the tile that may have an area. What it names can be asked for until the next call.
    void ForEachQuad(std::size_t tile, const auto& function)
    {
        Build(tile);
        for (const Quad& quad : m_quads)
            function(quad);
    }

    [[nodiscard]] Point GetPoint(const PointPlace& place) const;
    [[nodiscard]] Point GetNormal(const PointPlace& place) const;
    [[nodiscard]] const EdgeLook& GetLook(std::size_t /*tile*/, const Quad& quad) const { return m_looks[quad.look]; }
    [[nodiscard]] std::uint32_t GetLabel(std::uint32_t cause) const { return m_lines.GetStyle().GetLabel(cause); }

private:
    /// The sums of what is known of the crossed edges around it.
    struct Cube
    {
        Vector places;
        Vector normals;
        int count = 0;
    };

    void Build(std::size_t tile);
    void AddEdge(const Index& first, const CubeLines::Edge& edge);
    [[nodiscard]] std::size_t GetCube(const Index& cube) const noexcept;

    const CubeLines& m_lines;
    const Lattice& m_lattice;
    int m_cubeSize;
    int m_cubeCount; ///< along each axis: those of the tile, and one before them
    Index m_tile{};
    std::array<const CubeLines::Part*, 27> m_parts{}; ///< the tile and those around it; null where there is none
    std::vector<Cube> m_cubes;
    std::vector<Quad> m_quads;
    std::vector<EdgeLook> m_looks;
};

}
