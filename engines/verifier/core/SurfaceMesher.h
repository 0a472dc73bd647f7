#pragma once

#include <engines/verifier/core/TileSurfaces.h>

namespace verifier
{

/// Makes the closed surface of what is left, facing outwards.
///
/// Every cell of the lattice through which the surface passes has a vertex, or several when it passes more than once.
/// The quads of TileSurfaces make two triangles each.
class SurfaceMesher
{
public:
    /// Remembers the vertices from one mesh to the next, and only looks at tiles that have been cut since.
    /// @param stock must outlive the mesher
    /// @param tolerance how far the mesh may run from the surface for the sake of fewer triangles. With 0 it follows as
    /// closely as the cells allow
    explicit SurfaceMesher(const Stock& stock, double tolerance = 0);

    [[nodiscard]] double GetTolerance() const noexcept { return m_surfaces.GetStyle().tolerance; }

    [[nodiscard]] cadcam::vxTMesh<float> MakeMesh(measures::vxMeasurable::Units units);

    /// The surface of one chunk alone.
    /// @param chunks of the stock as it is now
    [[nodiscard]] cadcam::vxTMesh<float> MakeChunkMesh(measures::vxMeasurable::Units units, const ChunkMap& chunks,
                                                       std::uint32_t chunk);

    /// The box around the whole surface. Takes far less time than the mesh.
    [[nodiscard]] cadcam::vx3dBoundingBox<float> FindBox();

private:
    using Point = cadcam::vxTPoint3d<float>;

    /// @param isWanted tells for a vertex in the material, by its tile and its place there, whether the surface around
    /// it counts
    [[nodiscard]] cadcam::vxTMesh<float> MakeMesh(measures::vxMeasurable::Units units, const auto& isWanted);
    void FindTriangles(std::size_t number, const std::vector<Point>& points, const auto& isWanted,
                       std::vector<std::array<std::uint32_t, 3>>& triangles) const;

    const Stock& m_stock;
    TileSurfaces m_surfaces;
    std::vector<std::uint32_t> m_firstPoints; ///< of each tile, in the mesh
};

}
