/*
 * Measures which share of a stock, seen from above, is swept by straight tool moves. The
 * constructor cuts the rectangle into cells, Sweep marks those that a move reaches, and
 * GetCoverage divides their number by the wanted number of cells. Marks are never taken back, so
 * moves may come in any order and overlap without counting twice.
 */
#include <verifierutil/CoverageRaster.h>

#include <cadcam/values/boxrelations.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace VerifierUtil
{
namespace
{

using Point = CoverageRaster::Point;
using Box = CoverageRaster::Box;

/// What lies between both ends of a tool's way.
class Strip
{
public:
    // Both ends have to differ, since the direction is divided by the length. Sweep returns early
    // for equal ones.
    Strip(const Point& from, const Point& to, float width)
        : m_start(from), m_length(GetLength(to - from)), m_along((1 / m_length) * (to - from)), m_halfWidth(width / 2)
    {
    }

    [[nodiscard]] bool ReachesCorner(const Box& cell) const
    {
        return Contains(cell.min) || Contains({cell.max.x, cell.min.y}) || Contains(cell.max) ||
               Contains({cell.min.x, cell.max.y});
    }

private:
    static constexpr float Tolerance = 1e-6F;

    [[nodiscard]] bool Contains(const Point& point) const
    {
        // Along the unit direction, the dot product is the distance travelled and the cross
        // product the distance to the side.
        const Point way = point - m_start;
        const float distance = Dot(m_along, way);
        return distance >= -Tolerance && distance <= m_length + Tolerance &&
               std::abs(Cross(m_along, way)) <= m_halfWidth + Tolerance;
    }

    Point m_start;
    float m_length;
    Point m_along;
    float m_halfWidth;
};

} // namespace

// From 0 to 100 with a divisor of 5, cells are 20 long and 4 of them count. A divisor of 1 or less
// gives none.
CoverageRaster::Axis::Axis(float low, float high, float divisor)
    : start(low),
      size((high - low) / divisor),
      wantedCount(divisor - 1),
      count(wantedCount > 0 ? static_cast<std::size_t>(std::ceil(wantedCount)) : 0)
{
}

std::size_t CoverageRaster::Axis::Find(float place) const
{
    // The cap comes before the cast, since a float beyond the integer's range must not be
    // converted. The result can be count itself, one past the last cell, which is why Sweep also
    // compares with count.
    const float cell = (place - start) / size;
    return cell > 0 ? static_cast<std::size_t>(std::min(cell, static_cast<float>(count))) : 0;
}

CoverageRaster::CoverageRaster(const Box& stock, float columns, float rows)
    : m_x(stock.min.x, stock.max.x, columns), m_y(stock.min.y, stock.max.y, rows), m_isCovered(m_x.count * m_y.count)
{
}

void CoverageRaster::Sweep(const Point& from, const Point& to, float diameter)
{
    if (from == to)
        return;
    const Strip strip(from, to, diameter);
    const float radius = diameter / 2;
    const auto isSwept = [&](const Box& cell)
    { return IsPointNearBox(from, radius, cell) || IsPointNearBox(to, radius, cell) || strip.ReachesCorner(cell); };

    // The tool's own reach would do, but for rounding at the borders of cells.
    Box reach = GetSegmentBoundingBox(from, to);
    reach.Inflate({diameter, diameter});
    const std::size_t lastColumn = m_x.Find(reach.max.x);
    const std::size_t lastRow = m_y.Find(reach.max.y);
    for (std::size_t row = m_y.Find(reach.min.y); row <= lastRow && row < m_y.count; ++row)
        for (std::size_t column = m_x.Find(reach.min.x); column <= lastColumn && column < m_x.count; ++column)
        {
            const Point corner = {m_x.GetStart(column), m_y.GetStart(row)};
            const std::size_t cell = row * m_x.count + column;
            if (!m_isCovered[cell])
                m_isCovered[cell] = isSwept({corner, corner + Point{m_x.size, m_y.size}});
        }
}

float CoverageRaster::GetCoverage() const
{
    return static_cast<float>(std::ranges::count(m_isCovered, true)) / (m_x.wantedCount * m_y.wantedCount);
}

} // namespace VerifierUtil
