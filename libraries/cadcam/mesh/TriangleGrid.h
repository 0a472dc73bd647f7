#pragma once

#include <cadcam/mesh/vxContainerMeshDefines.h>
#include <cadcam/values/BoundingBox.h>

#include <cstddef>
#include <cstdint>
#include <vector>

namespace cadcam
{

/// Finds the triangles of a mesh near a place of the plane in which they are seen.
///
/// They are sorted into the cells of a grid. That takes a fraction of the time of a BoxTree, which is better at finding
/// what lies in a large box.
class TriangleGrid
{
public:
    using Place = vxTPoint2d<float>;
    using Triangles = std::vector<MeshTriangle<float>>;

    /// @param places where the points of the mesh are seen
    TriangleGrid(const std::vector<Place>& places, const Triangles& triangles);

    /// Where the triangles whose boxes meet this one, and some others, stand in the mesh, in ascending order.
    [[nodiscard]] std::vector<std::uint32_t> Find(const vx2dBoundingBox<float>& box) const;

private:
    class Cells;

    [[nodiscard]] std::ptrdiff_t GetCell(float coordinate, float Place::* axis) const;

    vx2dBoundingBox<float> m_box;
    std::ptrdiff_t m_cellsEachWay;
    std::vector<std::size_t> m_starts; ///< of the cells in the list of triangles, row by row, and the end of the last
    std::vector<std::uint32_t> m_triangles;
};

} // namespace cadcam
