#include <mmedia/arena/EdgePicker.h>

#include <algorithm>
#include <limits>

namespace mmedia
{

namespace
{

using Point = EdgePicker::Point;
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

/// A square of the window, by the bounds it has on the screen of -1 to 1.
struct ScreenSquare
{
    double left;
    double right;
    double bottom;
    double top;

    ScreenSquare(const EdgePicker::WindowPlace& center, double size, const std::array<std::int32_t, 4>& viewport)
        : left(2 * (center.x - size / 2 - viewport[0]) / viewport[2] - 1),
          right(left + 2 * size / viewport[2]),
          bottom(2 * (center.y - size / 2 - viewport[1]) / viewport[3] - 1),
          top(bottom + 2 * size / viewport[3])
    {
    }

    /// How deep the line lies where it is nearest within the square, from 0 to 1; nothing when it passes by.
    [[nodiscard]] std::optional<double> GetDepth(const ClipPoint& start, const ClipPoint& end) const
    {
        const auto getInsides = [this](const ClipPoint& p)
        {
            const auto& [x, y, z, w] = p;
            return std::array{x - left * w, right * w - x, y - bottom * w, top * w - y, z + w, w - z};
        };
        const std::array startInsides = getInsides(start);
        const std::array endInsides = getInsides(end);
        double first = 0;
        double last = 1;
        for (std::size_t side = 0; side < startInsides.size(); ++side)
        {
            const double atStart = startInsides[side];
            const double atEnd = endInsides[side];
            if (atStart < 0 && atEnd < 0)
                return {};
            if (atStart < 0)
                first = std::max(first, atStart / (atStart - atEnd));
            else if (atEnd < 0)
                last = std::min(last, atStart / (atStart - atEnd));
        }
        if (first > last)
            return {};

        const auto getDepth = [&](double part)
        {
            const double z = part == 1 ? end[2] : start[2] + part * (end[2] - start[2]);
            const double w = part == 1 ? end[3] : start[3] + part * (end[3] - start[3]);
            return (z / w + 1) / 2;
        };
        return std::min(getDepth(first), getDepth(last));
    }
};

struct Segment
{
    std::size_t polyline;
    Point start;
    Point end;
    ClipPoint clippedStart;
    ClipPoint clippedEnd;
};

/// All that the square holds and no surface hides.
std::vector<Segment> FindSegments(const EdgePicker::PolyLines& polylines, const Matrix& toScreen,
                                  const ScreenSquare& square, double depthLimit)
{
    const auto clip = [&toScreen](const Point& point)
    { return Matrix::Multiply(toScreen, ClipPoint{point.x, point.y, point.z, 1}); };

    std::vector<Segment> found;
    for (std::size_t index = 0; index < polylines.size(); ++index)
    {
        const std::vector<Point>& points = polylines[index]->GetPoints();
        if (points.empty())
            continue;
        Segment segment{index, {}, points.front(), {}, clip(points.front())};
        for (std::size_t next = 1; next < points.size(); ++next)
        {
            segment = {index, segment.end, points[next], segment.clippedEnd, clip(points[next])};
            const std::optional<double> depth = square.GetDepth(segment.clippedStart, segment.clippedEnd);
            if (depth && *depth <= depthLimit)
                found.push_back(segment);
        }
    }
    return found;
}

/// The nearest; of several that meet there, the shortest of the first line.
const Segment* FindNearest(const std::vector<Segment>& segments, const ScreenSquare& square, double depthLimit)
{
    const Segment* nearest = nullptr;
    double nearestDepth = depthLimit;
    for (const Segment& segment : segments)
    {
        const std::optional<double> depth = square.GetDepth(segment.clippedStart, segment.clippedEnd);
        if (!depth || *depth > nearestDepth)
            continue;
        if (nearest != nullptr && *depth == nearestDepth &&
            (segment.polyline != nearest->polyline ||
             GetSquaredLength(segment.end - segment.start) >= GetSquaredLength(nearest->end - nearest->start)))
            continue;
        nearest = &segment;
        nearestDepth = *depth;
    }
    return nearest;
}

} // namespace

EdgePicker::Squares EdgePicker::Squares::Get(float pixelSize) noexcept
{
    if (pixelSize > 0.03f)
        return {5, 20};
    if (pixelSize > 0.003f)
        return {10, 50};
    return {16, 80};
}

std::optional<EdgePicker::Edge> EdgePicker::Pick(const PolyLines& polylines, const Squares& squares) const
{
    if (m_state.viewport[2] <= 0 || m_state.viewport[3] <= 0)
        return {};

    const Matrix toScreen = Matrix::Multiply(FromColumns(m_state.projection), FromColumns(m_state.modelView));
    const double depthLimit = m_place.depth + DepthStep;
    const auto getSquare = [this](double size) { return ScreenSquare(m_place, size, m_state.viewport); };
    const std::vector<Segment> candidates = FindSegments(polylines, toScreen, getSquare(squares.largest), depthLimit);

    const Segment* picked = nullptr;
    for (std::int32_t size = squares.step; picked == nullptr && size <= squares.largest; size += squares.step)
        picked = FindNearest(candidates, getSquare(size), depthLimit);
    if (picked == nullptr)
        return {};

    const auto getDistance = [this](const ClipPoint& point)
    {
        const double x = (point[0] / point[3] + 1) / 2 * m_state.viewport[2] + m_state.viewport[0];
        const double y = (point[1] / point[3] + 1) / 2 * m_state.viewport[3] + m_state.viewport[1];
        return std::hypot(x - m_place.x, y - m_place.y);
    };
    if (getDistance(picked->clippedEnd) < getDistance(picked->clippedStart))
        return Edge{picked->end, picked->start};
    return Edge{picked->start, picked->end};
}

} // namespace mmedia
