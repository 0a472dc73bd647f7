/*
 * Turns closed polygons into one list of corners, sorted from left to right, and has an
 * OutlineSweep fill them with triangles. Polygons are checked and tested for area one by one
 * before their corners join the list. The list is then sorted as a whole, and the triangles and
 * edges that come back refer to this sorted order, not to that of the polygons.
 */
#include <cadcam/solidmeshes/triangulating.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solidmeshes/OutlineSweep.h>
#include <cadcam/solidmeshes/exactturn.h>
#include <cadcam/solidmeshes/vxWMException.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace cadcam
{
namespace
{

using PlanePoint = vxTPoint2d<double>;
using Polygon = vx2dPolyLine<double>;

struct Corners
{
    std::vector<PlanePoint> points;
    std::vector<OutlineSweep::Corners> neighbours; ///< indices of the corners to which edges lead
};

void CheckPoints(const Polygon& polygon)
{
    if (!polygon.IsClosed())
        throw vxcadcamException(codes::OpenPolyLine);
    // The comparison is negated so that NaN, for which it is false, is refused too. SortFromLeft
    // relies on this, as NaN has no place in its order.
    for (const PlanePoint& point : polygon.GetPoints())
        if (!(std::abs(point.x) <= LargestCoordinate<double> && std::abs(point.y) <= LargestCoordinate<double>))
            throw vxWMException(codes::CantTriangulate);
}

/// Whether all points lie on one line, or as good as that on one along an axis.
bool IsFlat(const Polygon& polygon)
{
    const std::vector<PlanePoint>& points = polygon.GetPoints();
    const vx2dBoundingBox<double> box = polygon.GetBoundingBox();
    if (box.GetSizeX() <= Rounding || box.GetSizeY() <= Rounding)
        return true;
    // There is such a point, since the box is wider than Rounding both ways.
    const auto other = std::ranges::find_if(points, [&](const PlanePoint& point) { return point != points.front(); });
    return std::ranges::all_of(points,
                               [&](const PlanePoint& point) { return GetTurn(points.front(), *other, point) == 0; });
}

/// Appends the corners of a polygon, without points that repeat the one before.
void AddCorners(Corners& corners, const Polygon& polygon)
{
    const std::vector<PlanePoint>& points = polygon.GetPoints();
    const auto first = static_cast<std::uint32_t>(corners.points.size());
    // Starts at 1 because a closed polygon repeats its first point at the end: A B C A gives the
    // corners B, C, A.
    for (std::size_t i = 1; i < points.size(); ++i)
        if (points[i] != points[i - 1])
        {
            const auto index = static_cast<std::uint32_t>(corners.points.size());
            corners.points.push_back(points[i]);
            corners.neighbours.push_back({index - 1, index + 1});
        }
    // The loop left the first and the last corner with a neighbour outside this polygon; for first
    // = 0 the index even wrapped round. This ties both ends together.
    corners.neighbours[first][0] = static_cast<std::uint32_t>(corners.points.size() - 1);
    corners.neighbours.back()[1] = first;
}

/// @throws vxWMException CantTriangulate when two are in the same place
Corners SortFromLeft(const Corners& corners)
{
    std::vector<std::uint32_t> order(corners.points.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](std::uint32_t i) { return std::pair(corners.points[i].x, corners.points[i].y); });
    // The inverse of order: with 2, 0, 1 in order, old corner 2 becomes 0, old 0 becomes 1 and old
    // 1 becomes 2.
    std::vector<std::uint32_t> newIndices(order.size());
    for (std::uint32_t i = 0; i < order.size(); ++i)
        newIndices[order[i]] = i;

    Corners sorted;
    sorted.points.reserve(order.size());
    sorted.neighbours.reserve(order.size());
    for (const std::uint32_t i : order)
    {
        const auto [previous, next] = corners.neighbours[i];
        sorted.points.push_back(corners.points[i]);
        sorted.neighbours.push_back({newIndices[previous], newIndices[next]});
    }
    // Sorting by x and then y puts equal points side by side, even those of different polygons.
    if (std::ranges::adjacent_find(sorted.points) != sorted.points.end())
        throw vxWMException(codes::CantTriangulate);
    return sorted;
}

} // namespace

PlaneArea TriangulatePolygons(std::span<const Polygon> polygons)
{
    Corners corners;
    for (const Polygon& polygon : polygons)
    {
        // Comes before CheckPoints, so that an open polygon of less than three points is skipped
        // and doesn't throw.
        if (polygon.GetPoints().size() < 3)
            continue;
        CheckPoints(polygon);
        if (!IsFlat(polygon))
            AddCorners(corners, polygon);
    }
    corners = SortFromLeft(corners);
    OutlineSweep sweep(corners.points, corners.neighbours);
    sweep.Run();
    return {corners.points, sweep.GetTriangles(), sweep.GetEdges()};
}

} // namespace cadcam
