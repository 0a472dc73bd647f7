#include <mmedia/arena/EdgePicker.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace mmedia
{

namespace
{

using Point = EdgePicker::Point;
using Pixel = cadcam::vxTPoint3d<double>;
using Matrix = cadcam::vxMatrix<double, 4, 4>;
using ClipPoint = std::array<double, 4>; ///< x, y, z and w as OpenGL clips them: what is seen lies in -w to w

/// The depth buffer can't tell an edge from its surface when they are this close.
constexpr double DepthStep = 1.0 / (1 << 24);

Matrix FromColumns(const std::array<double, 16>& columns)
{
    Matrix matrix(columns);
    matrix.Transpose();
    return matrix;
}

template <class Values>
Values Mix(const Values& start, const Values& end, double share)
{
    Values values;
    for (std::size_t i = 0; i < values.size(); ++i)
        values[i] = std::lerp(start[i], end[i], share);
    return values;
}

Pixel Mix(const Pixel& start, const Pixel& end, double share)
{
    return {std::lerp(start.x, end.x, share), std::lerp(start.y, end.y, share), std::lerp(start.z, end.z, share)};
}

/// The part of a line that lies on the positive side of some borders, as shares of its length.
struct Part
{
    double begin = 0;
    double end = 1;

    /// Both are the distances of the line's ends from the border.
    void Cut(double atStart, double atEnd)
    {
        if (atStart < 0 && atEnd < 0)
            end = -1;
        else if (atStart < 0)
            begin = std::max(begin, atStart / (atStart - atEnd));
        else if (atEnd < 0)
            end = std::min(end, atStart / (atStart - atEnd));
    }
    [[nodiscard]] bool IsEmpty() const { return begin > end; }
};

Pixel ToPixel(const ClipPoint& point, const std::array<std::int32_t, 4>& viewport)
{
    const auto& [x, y, z, w] = point;
    return {(x / w + 1) / 2 * viewport[2] + viewport[0], (y / w + 1) / 2 * viewport[3] + viewport[1], (z / w + 1) / 2};
}

double GetDistance(const Pixel& left, const Pixel& right)
{
    return std::hypot(left.x - right.x, left.y - right.y);
}

} // namespace

std::int32_t EdgePicker::GetLargestDistance(float pixelSize) noexcept
{
    if (pixelSize > 0.03f)
        return 10;
    return pixelSize > 0.003f ? 25 : 40;
}

/// Where two edges of a line meet, the shorter one is harder to point at.
bool EdgePicker::Rank::IsBetterThan(const Rank& other) const noexcept
{
    if (distance != other.distance)
        return distance < other.distance;
    if (std::abs(depth - other.depth) > DepthStep)
        return depth < other.depth;
    return squaredLength < other.squaredLength;
}

/// A line that runs along a surface is drawn through the middles of pixels, where it may lie a little deeper. It is
/// seen where a pixel shows its depth.
/// @param slope how much deeper the line gets within a pixel
bool EdgePicker::IsSeen(const Pixel& pixel, double slope) const
{
    const std::int32_t distance = m_surroundings.distance;
    const auto column = static_cast<std::int32_t>(std::floor(pixel.x)) - m_surroundings.x + distance;
    const auto row = static_cast<std::int32_t>(std::floor(pixel.y)) - m_surroundings.y + distance;
    const std::int32_t size = 2 * distance + 1;
    for (std::int32_t y = std::max(row - 1, 0); y <= std::min(row + 1, size - 1); ++y)
        for (std::int32_t x = std::max(column - 1, 0); x <= std::min(column + 1, size - 1); ++x)
        {
            const double depth = m_surroundings.depths[static_cast<std::size_t>(y * size + x)];
            const bool isThere = x == column && y == row;
            if (std::abs(pixel.z - depth) <= slope + DepthStep || (isThere && pixel.z <= depth))
                return true;
        }
    return false;
}

/// The nearest place that isn't hidden counts.
std::optional<EdgePicker::Rank> EdgePicker::Judge(const Stroke& stroke) const
{
    const Pixel target{m_surroundings.x + 0.5, m_surroundings.y + 0.5, 0};
    const double reach = m_surroundings.distance;
    const auto& [start, end] = stroke;
    Part part;
    part.Cut(start.x - target.x + reach, end.x - target.x + reach);
    part.Cut(target.x + reach - start.x, target.x + reach - end.x);
    part.Cut(start.y - target.y + reach, end.y - target.y + reach);
    part.Cut(target.y + reach - start.y, target.y + reach - end.y);
    if (part.IsEmpty())
        return {};

    const Pixel way = end - start;
    const double squaredLength = way.x * way.x + way.y * way.y;
    const double foot =
        squaredLength > 0 ? ((target.x - start.x) * way.x + (target.y - start.y) * way.y) / squaredLength : 0;
    const double nearest = std::clamp(foot, part.begin, part.end);
    const double step = squaredLength > 1 ? 1 / std::sqrt(squaredLength) : 1; // of a pixel
    const double slope = std::abs(way.z) * step;
    for (double offset = 0; nearest - offset >= part.begin || nearest + offset <= part.end; offset += step)
        for (const double share : {nearest - offset, nearest + offset})
        {
            if (share < part.begin || share > part.end)
                continue;
            const Pixel pixel = Mix(start, end, share);
            const double distance = GetDistance(pixel, target);
            if (distance > reach || (m_best && std::llround(distance) > m_best->distance))
                return {};
            if (IsSeen(pixel, slope))
                return Rank{std::llround(distance), pixel.z, 0};
        }
    return {};
}

std::optional<EdgePicker::Edge> EdgePicker::Pick(const PolyLines& polylines, const ProjectionState& state)
{
    const auto& viewport = state.viewport;
    if (viewport[2] <= 0 || viewport[3] <= 0)
        return {};
    const Matrix toScreen = Matrix::Multiply(FromColumns(state.projection), FromColumns(state.modelView));
    const auto clip = [&toScreen](const Point& point)
    { return Matrix::Multiply(toScreen, ClipPoint{point.x, point.y, point.z, 1}); };
    const Pixel target{m_surroundings.x + 0.5, m_surroundings.y + 0.5, 0};
    const auto getDistance = [&](const ClipPoint& point)
    { return point[3] > 0 ? GetDistance(ToPixel(point, viewport), target) : std::numeric_limits<double>::infinity(); };

    std::optional<Edge> picked;
    for (const auto& polyline : polylines)
    {
        const std::vector<Point>& points = polyline->GetPoints();
        if (points.empty())
            continue;
        ClipPoint end = clip(points.front());
        for (std::size_t next = 1; next < points.size(); ++next)
        {
            const ClipPoint start = std::exchange(end, clip(points[next]));
            Part part; // between the planes that bound the view
            part.Cut(start[2] + start[3], end[2] + end[3]);
            part.Cut(start[3] - start[2], end[3] - end[2]);
            if (part.IsEmpty())
                continue;
            std::optional<Rank> rank = Judge({ToPixel(Mix(start, end, part.begin), viewport), //
                                              ToPixel(Mix(start, end, part.end), viewport)});
            if (!rank)
                continue;
            rank->squaredLength = GetSquaredLength(points[next] - points[next - 1]);
            if (m_best && !rank->IsBetterThan(*m_best))
                continue;
            m_best = rank;
            picked = getDistance(end) < getDistance(start) ? Edge{points[next], points[next - 1]}
                                                           : Edge{points[next - 1], points[next]};
        }
    }
    return picked;
}

} // namespace mmedia
