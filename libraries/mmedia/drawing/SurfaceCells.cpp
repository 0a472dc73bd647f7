/*
 * Marks the cells of a grid over a mesh's box where its triangles lie, and follows ways through
 * this grid. The constructor has to find the whole box first, since Mark takes corners as shares
 * of its edges. After that the cells stay as they are, and IsMet walks through them in steps of
 * half a cell at most.
 */
#include <mmedia/drawing/SurfaceCells.h>

#include <algorithm>
#include <cmath>

using namespace mmedia;

namespace
{

using Point = SurfaceCells::Point;

constexpr float StepsPerCell = 2;

float GetLargest(const Point& vector)
{
    return std::max({std::abs(vector.x), std::abs(vector.y), std::abs(vector.z)});
}

bool IsInBox(const Point& place)
{
    return std::min({place.x, place.y, place.z}) >= 0 && std::max({place.x, place.y, place.z}) <= 1;
}

} // namespace

SurfaceCells::SurfaceCells(const MeshBuffers& buffers)
{
    for (const MeshBuffers::Vertex& vertex : buffers.vertices)
        m_box.Extend(vertex.position);
    if (!m_box.IsInitialized())
        return;
    const Point size = m_box.max - m_box.min;
    // A mesh that is flat along an axis lies at 0.5 there, which also avoids 0 / 0.
    const auto getShare = [](float distance, float length) { return length > 0 ? distance / length : 0.5F; };
    const auto getPlace = [&](std::uint32_t vertex)
    {
        const Point distance = buffers.vertices[vertex].position - m_box.min;
        return Point{getShare(distance.x, size.x), getShare(distance.y, size.y), getShare(distance.z, size.z)};
    };
    for (const auto& [a, b, c] : buffers.triangles)
        Mark({getPlace(a), getPlace(b), getPlace(c)});
}

std::size_t SurfaceCells::GetCell(const Point& place) noexcept
{
    // The place 0.5 falls into cell 16. The place 1 would give 32, one past the last, and is put
    // into cell 31.
    const auto get = [](float share)
    { return std::min(static_cast<std::size_t>(std::max(share, 0.0F) * static_cast<float>(Count)), Count - 1); };
    return (get(place.x) * Count + get(place.y)) * Count + get(place.z);
}

/// By points that lie closer together than cells.
void SurfaceCells::Mark(const std::array<Point, 3>& triangle)
{
    const Point first = triangle[1] - triangle[0];
    const Point second = triangle[2] - triangle[0];
    const float extent = std::max({GetLargest(first), GetLargest(second), GetLargest(first - second)});
    // An extent of 0.5 takes 0.5 * 2 * 32 = 32 steps, so neighbouring points are at most half a
    // cell apart along each axis.
    const auto steps = static_cast<int>(std::ceil(extent * StepsPerCell * static_cast<float>(Count)));
    // Three equal corners give no steps to divide by, so their one cell is marked directly.
    if (steps == 0)
        m_cells.set(GetCell(triangle[0]));
    for (int i = 0; i <= steps && steps > 0; ++i)
        for (int j = 0; i + j <= steps; ++j)
            m_cells.set(GetCell(triangle[0] + static_cast<float>(i) / static_cast<float>(steps) * first +
                                static_cast<float>(j) / static_cast<float>(steps) * second));
}

bool SurfaceCells::IsMet(Point place, const Point& direction) const
{
    const float largest = GetLargest(direction);
    if (!(largest > 0) || !std::isfinite(largest))
        return false;
    const Point step = 1 / (largest * StepsPerCell * static_cast<float>(Count)) * direction;
    bool hasBegun = false;
    // A marked cell counts once an empty one was passed, so a thing that touches the surface isn't
    // covered by the spot it stands on. A place outside the box ends the loop at once.
    for (; IsInBox(place); place = place + step)
        if (!m_cells.test(GetCell(place)))
            hasBegun = true;
        else if (hasBegun)
            return true;
    return false;
}
