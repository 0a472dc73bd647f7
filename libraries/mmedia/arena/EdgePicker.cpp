/*
 * Projects the edges of each object to window pixels and ranks them by their distance from the
 * target pixel, then by depth, then by length. Pick cuts an edge at the near and far planes, and
 * Judge looks along the rest for the closest place that IsSeen finds not to be hidden. The best
 * rank outlives a call, so one picker serves all objects of a frame, and the last edge returned is
 * the winner.
 */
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

/// OpenGL reckons with single precision, and the depth buffer keeps 24 bits of that.
constexpr double DepthTolerance = 16.0 / (1 << 24);

// OpenGL stores its matrices column by column. Transposing makes (row, column) address the usual
// element, which BringForward and the products in Pick depend on.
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
        // The border is crossed at atStart / (atStart - atEnd): distances of -1 and 3 give begin
        // 0.25, and 3 and -1 give end 0.75. An end of -1 makes the part empty for good, as begin
        // is never below 0 and end never grows.
        if (atStart < 0 && atEnd < 0)
            end = -1;
        else if (atStart < 0)
            begin = std::max(begin, atStart / (atStart - atEnd));
        else if (atEnd < 0)
            end = std::min(end, atStart / (atStart - atEnd));
    }
    [[nodiscard]] bool IsEmpty() const { return begin > end; }
};

// Divides by w, then maps -1 to 1 onto the viewport, and the depth onto 0 to 1 as in the depth
// buffer. The middle of a viewport that is 800 wide and starts at 0 becomes 400.
Pixel ToPixel(const ClipPoint& point, const std::array<std::int32_t, 4>& viewport)
{
    const auto& [x, y, z, w] = point;
    return {(x / w + 1) / 2 * viewport[2] + viewport[0], (y / w + 1) / 2 * viewport[3] + viewport[1], (z / w + 1) / 2};
}

/// Lines that lie on a surface are drawn a little in front of it, or they would be seen in parts only. This brings them
/// farther forward still.
/// @param extent of all lines of the object
void BringForward(Matrix& projection, float extent, const std::array<std::int32_t, 4>& viewport)
{
    constexpr double Pixels = 4;
    constexpr double PartOfExtent = 0.0015;
    const auto getRowLength = [&](std::size_t row)
    { return std::hypot(projection(row, 0), projection(row, 1), projection(row, 2)); };
    const double depthPerLength = getRowLength(2);
    // With a first row of length 0.01 and a viewport 800 wide, a unit of length covers 0.01 * 800
    // / 2 = 4 pixels, so a pixel stands for the depth of a quarter unit.
    const double depthPerPixel = depthPerLength * 2 / (getRowLength(0) * viewport[2]);
    // Taking a multiple of the w row from the z row lowers z / w by the same amount at every
    // point, whatever its w is.
    for (std::size_t column = 0; column < 4; ++column)
        projection(2, column) -= Pixels * depthPerPixel * projection(3, column);
    projection(2, 3) -= PartOfExtent * extent * depthPerLength;
}

float GetExtent(const EdgePicker::PolyLines& polylines)
{
    cadcam::vx3dBoundingBox<float> box;
    for (const auto& polyline : polylines)
        for (const Point& point : polyline->GetPoints())
            box.Extend(point);
    const Point size = box.IsInitialized() ? box.max - box.min : Point();
    return std::max({size.x, size.y, size.z});
}

double GetDistance(const Pixel& left, const Pixel& right)
{
    return std::hypot(left.x - right.x, left.y - right.y);
}

} // namespace

// The limits themselves belong to the finer step: exactly 0.03f gives 25, and exactly 0.003f gives
// 40.
std::int32_t EdgePicker::GetLargestDistance(float pixelSize) noexcept
{
    if (pixelSize > 0.03f)
        return 10;
    return pixelSize > 0.003f ? 25 : 40;
}

/// Where two edges of a line meet, the shorter one is harder to point at.
bool EdgePicker::Rank::IsBetterThan(const Rank& other) const noexcept
{
    // Distances are whole pixels, so edges that differ by a fraction of one are told apart by
    // depth. Depths within the tolerance count as equal, and only then does the length decide.
    if (distance != other.distance)
        return distance < other.distance;
    if (std::abs(depth - other.depth) > DepthTolerance)
        return depth < other.depth;
    return squaredLength < other.squaredLength;
}

bool EdgePicker::IsSeen(const Pixel& pixel) const
{
    // The depths form a square of 2 * distance + 1 pixels a side, 21 for a distance of 10, and
    // must all be there. Clamping keeps a place on the rim inside when rounding pushes it over.
    const std::int32_t distance = m_surroundings.distance;
    const std::int32_t last = 2 * distance;
    const auto column =
        std::clamp(static_cast<std::int32_t>(std::floor(pixel.x)) - m_surroundings.x + distance, 0, last);
    const auto row = std::clamp(static_cast<std::int32_t>(std::floor(pixel.y)) - m_surroundings.y + distance, 0, last);
    return pixel.z <= m_surroundings.depths[static_cast<std::size_t>(row * (last + 1) + column)] + DepthTolerance;
}

/// The nearest place that isn't hidden counts.
std::optional<EdgePicker::Rank> EdgePicker::Judge(const Stroke& stroke) const
{
    const Pixel target{m_surroundings.x + 0.5, m_surroundings.y + 0.5, 0};
    const double reach = m_surroundings.distance;
    const auto& [start, end] = stroke;
    Part part;
    // Keeps what lies in the square around the target, for which alone depths are known. Its
    // corners are farther away than the reach and are ruled out by the distance below.
    part.Cut(start.x - target.x + reach, end.x - target.x + reach);
    part.Cut(target.x + reach - start.x, target.x + reach - end.x);
    part.Cut(start.y - target.y + reach, end.y - target.y + reach);
    part.Cut(target.y + reach - start.y, target.y + reach - end.y);
    if (part.IsEmpty())
        return {};

    const Pixel way = end - start;
    const double squaredLength = way.x * way.x + way.y * way.y;
    // The foot of the perpendicular from the target, as a share of the line. A line seen end on
    // has no length to divide by and counts as its start.
    const double foot =
        squaredLength > 0 ? ((target.x - start.x) * way.x + (target.y - start.y) * way.y) / squaredLength : 0;
    const double nearest = std::clamp(foot, part.begin, part.end);
    const double step = squaredLength > 1 ? 1 / std::sqrt(squaredLength) : 1; // of a pixel
    // Walks away from the nearest place in both directions, about a pixel at a time: a line of 200
    // pixels is tried in steps of 0.005. The distance only grows on the way, so the first place
    // that is too far, or farther than the best edge so far, ends the search. An equal distance
    // goes on, since depth may still decide.
    for (double offset = 0; nearest - offset >= part.begin || nearest + offset <= part.end; offset += step)
        for (const double share : {nearest - offset, nearest + offset})
        {
            if (share < part.begin || share > part.end)
                continue;
            const Pixel pixel = Mix(start, end, share);
            const double distance = GetDistance(pixel, target);
            if (distance > reach || (m_best && std::llround(distance) > m_best->distance))
                return {};
            if (IsSeen(pixel))
                return Rank{std::llround(distance), pixel.z, 0};
        }
    return {};
}

std::optional<EdgePicker::Edge> EdgePicker::Pick(const PolyLines& polylines, const ProjectionState& state)
{
    const auto& viewport = state.viewport;
    if (viewport[2] <= 0 || viewport[3] <= 0)
        return {};
    Matrix projection = FromColumns(state.projection);
    BringForward(projection, GetExtent(polylines), viewport);
    const Matrix toScreen = Matrix::Multiply(projection, FromColumns(state.modelView));
    const auto clip = [&toScreen](const Point& point)
    { return Matrix::Multiply(toScreen, ClipPoint{point.x, point.y, point.z, 1}); };
    const Pixel target{m_surroundings.x + 0.5, m_surroundings.y + 0.5, 0};
    // An end with no positive w has no place on the screen. Infinity makes the other end the
    // nearer one.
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
            // The end of one edge is the start of the next, so each point is transformed once.
            const ClipPoint start = std::exchange(end, clip(points[next]));
            Part part; // between the planes that bound the view
            // Together the two cuts ask for -w <= z <= w, which leaves no negative w for ToPixel
            // to divide by. The sides of the view need no cut here, as Judge keeps to the square.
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
