#pragma once

#include <mmedia/objects/MeshBuffers.h>

#include <cadcam/values/BoundingBox.h>

#include <array>
#include <bitset>

namespace mmedia
{

/// Roughly where the surface of a mesh lies within its box: enough to tell whether something stands before it or behind
/// it.
///
/// Places are shares of the box's edges, from 0 to 1.
class SurfaceCells
{
public:
    using Point = MeshBuffers::Point;

    explicit SurfaceCells(const MeshBuffers& buffers);

    [[nodiscard]] const cadcam::vx3dBoundingBox<float>& GetBox() const noexcept { return m_box; }

    /// Whether the surface is met on the way out of the box. Where the way begins, it doesn't count.
    [[nodiscard]] bool IsMet(Point place, const Point& direction) const;

private:
    static constexpr std::size_t Count = 32; ///< along each edge

    [[nodiscard]] static std::size_t GetCell(const Point& place) noexcept;
    void Mark(const std::array<Point, 3>& triangle);

    cadcam::vx3dBoundingBox<float> m_box;
    std::bitset<Count * Count * Count> m_cells;
};

} // namespace mmedia
