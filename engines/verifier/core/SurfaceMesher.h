#pragma once

#include <engines/verifier/core/TileSurface.h>

namespace verifier
{

/// Makes the closed surface of what is left, facing outwards.
///
/// Every cell of the lattice through which the surface passes has a vertex, or several when it passes more than once.
/// Around each crossed edge lie four cells, whose vertices make two triangles. So the mesh is closed, whatever the
/// vertices are, also when several of them become one.
class SurfaceMesher
{
public:
    /// Remembers the vertices from one mesh to the next, and only looks at tiles that have been cut since.
    /// @param stock must outlive the mesher
    /// @param tolerance how far the mesh may run from the surface for the sake of fewer triangles. With 0 it follows as
    /// closely as the cells allow
    explicit SurfaceMesher(const Stock& stock, double tolerance = 0);

    [[nodiscard]] double GetTolerance() const noexcept { return m_tolerance; }

    [[nodiscard]] cadcam::vxTMesh<float> MakeMesh(measures::vxMeasurable::Units units);

    /// The surface of one chunk alone.
    /// @param chunks of the stock as it is now
    [[nodiscard]] cadcam::vxTMesh<float> MakeChunkMesh(measures::vxMeasurable::Units units, const ChunkMap& chunks,
                                                       std::uint32_t chunk);

private:
    using Point = cadcam::vxTPoint3d<float>;

    struct Entry
    {
        TileSurface surface;
        std::uint32_t change = 0; ///< up to which it is right
        bool isKnown = false;
        std::size_t firstPoint = 0; ///< in the mesh
    };

    /// @param isWanted tells for a vertex in the material, by its tile and its place there, whether the surface around
    /// it counts
    [[nodiscard]] cadcam::vxTMesh<float> MakeMesh(measures::vxMeasurable::Units units, const auto& isWanted);
    void UpdateSurfaces();
    [[nodiscard]] bool IsOutdated(std::size_t number) const;
    [[nodiscard]] std::vector<std::array<std::uint32_t, 3>>
    FindTriangles(std::size_t number, const std::vector<Point>& points, const auto& isWanted) const;
    [[nodiscard]] std::uint32_t FindPoint(Index tile, Index cell, std::size_t axis,
                                          const std::array<int, 2>& steps) const;
    [[nodiscard]] Vector GetCrossing(const Index& tile, const SurfaceCell& cell, std::size_t axis) const;

    const Stock& m_stock;
    const Lattice& m_lattice;
    double m_tolerance;
    std::vector<Entry> m_entries; ///< one for each tile
};

}
