#include <cadcam/solidmeshes/triangulating.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solidmeshes/exactturn.h>
#include <cadcam/solidmeshes/vxWMException.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <map>
#include <numeric>
#include <tuple>

// A line sweeps over the plane from left to right and stops at every corner. (Among corners with the same x the lower
// one comes first, as if the line were tilted by a trace.) It knows the edges that it crosses, from below to above:
// they are in turn the floor and the ceiling of a filled area.
//
//         ceiling  ____________ . . .
//                 /    |             The front of an area is the chain of corners from the left end of its floor to
//       filled   |   front           the left end of its ceiling. What lies left of it is filled with triangles. To the
//                 \    |             right, the front bends nowhere inwards: else a triangle would have been cut off.
//           floor  \___|_______ . . .
//
// A new corner is joined to the front of its area, and the triangles that it sees are cut off. So every corner costs
// only a search among the edges under the line.
//
// Edges that cross are neighbours under the line before they do, and a corner that lies on an edge is found when the
// line comes to it. So the order of the edges is right up to there, and nothing that touches or crosses gets past.
// This holds as the turns are exact.

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using Polygon = vx2dPolyLine<double>;
using Triangle = std::array<std::uint32_t, 3>;

constexpr std::uint32_t None = std::numeric_limits<std::uint32_t>::max();

[[noreturn]] void Refuse()
{
    throw vxWMException(7053);
}

struct Corner
{
    Point point;
    std::array<std::uint32_t, 2> neighbours; ///< indices of the corners that edges lead to
};

enum Side : std::size_t
{
    Below = 0,
    Above = 1
};

/// A place in the front of an area. One corner may have several, in the fronts of different areas.
struct FrontPlace
{
    std::uint32_t corner;
    std::array<std::uint32_t, 2> next; ///< places in the same front, by their side
};

/// Between corners, given by their places in the order of the sweep.
struct Edge
{
    std::uint32_t left;
    std::uint32_t right;
};

struct Border
{
    bool isFloor;
    std::uint32_t frontEnd;           ///< the place of the edge's left end in the front
    std::uint32_t latestPlace = None; ///< of the rightmost corner in the front; only floors know it
};

/// Orders the edges that a sweep line crosses, and corners on that line among them.
struct IsBelow
{
    using is_transparent = void;

    [[nodiscard]] int GetSide(const Edge& edge, std::uint32_t corner) const noexcept
    {
        const std::vector<Corner>& all = *corners;
        return GetTurn(all[edge.left].point, all[edge.right].point, all[corner].point);
    }

    bool operator()(const Edge& edge, std::uint32_t corner) const noexcept { return GetSide(edge, corner) > 0; }
    bool operator()(const Edge& a, const Edge& b) const noexcept
    {
        if (a.left == b.left)
            return GetSide(a, b.right) > 0;
        return a.left < b.left ? GetSide(a, b.left) > 0 : GetSide(b, a.left) < 0;
    }

    const std::vector<Corner>* corners;
};

class Sweep
{
public:
    /// @param corners from left to right
    explicit Sweep(const std::vector<Corner>& corners) : m_corners(corners), m_borders(IsBelow{&corners})
    {
        m_places.reserve(corners.size() * 2);
        m_area.triangles.reserve(corners.size());
        m_area.edges.reserve(corners.size());
    }

    [[nodiscard]] PlaneArea Run() &&
    {
        for (std::uint32_t corner = 0; corner < m_corners.size(); ++corner)
            Visit(corner);
        m_area.points.reserve(m_corners.size());
        std::ranges::transform(m_corners, std::back_inserter(m_area.points), &Corner::point);
        return std::move(m_area);
    }

private:
    using Borders = std::map<Edge, Border, IsBelow>;
    using Place = Borders::iterator;

    void Visit(std::uint32_t corner)
    {
        const auto [near, far] = SortNeighbours(corner);
        Place above = m_borders.lower_bound(corner);
        if (near > corner)
            Open(corner, {corner, near}, {corner, far}, above);
        else if (far > corner)
            Continue(corner, {corner, far}, above);
        else
            Close(corner, above);
    }

    /// Ended edges first; of two that start here, the lower one.
    [[nodiscard]] std::array<std::uint32_t, 2> SortNeighbours(std::uint32_t corner) const
    {
        auto [a, b] = m_corners[corner].neighbours;
        if (a < corner || b < corner)
            return {std::min(a, b), std::max(a, b)};
        const int turn = GetTurn(m_corners[corner].point, m_corners[a].point, m_corners[b].point);
        if (turn == 0)
            Refuse(); // they lie on each other
        return turn > 0 ? std::array{a, b} : std::array{b, a};
    }

    void Open(std::uint32_t corner, const Edge& lower, const Edge& upper, Place above)
    {
        CheckBeside(corner, above);
        const bool isInArea = above != m_borders.begin() && std::prev(above)->second.isFloor;
        Border lowerBorder{!isInArea, None};
        Border upperBorder{isInArea, None};
        if (isInArea)
            std::tie(lowerBorder.frontEnd, upperBorder.frontEnd) = SplitFront(corner, std::prev(above), above);
        else
            lowerBorder.frontEnd = upperBorder.frontEnd = AddPlace(corner, None, None);
        (isInArea ? upperBorder : lowerBorder).latestPlace = upperBorder.frontEnd;

        const Place second = AddBorder(above, upper, upperBorder);
        CheckBelow(AddBorder(second, lower, lowerBorder));
        CheckBelow(above);
    }

    void Continue(std::uint32_t corner, const Edge& next, Place above)
    {
        const Border old = TakeEnded(corner, above);
        CheckBeside(corner, above);
        const std::uint32_t place =
            old.isFloor ? AddPlace(corner, None, old.frontEnd) : AddPlace(corner, old.frontEnd, None);
        CutOff(place, old.isFloor ? Above : Below);
        const Place border = AddBorder(above, next, {old.isFloor, place, place});
        if (!old.isFloor)
            std::prev(border)->second.latestPlace = place;
        CheckBelow(border);
        CheckBelow(above);
    }

    void Close(std::uint32_t corner, Place above)
    {
        const Border lower = TakeEnded(corner, above);
        const Border upper = TakeEnded(corner, above);
        CheckBeside(corner, above);
        if (lower.isFloor) // the end of an area
            Fill(corner, lower.frontEnd);
        else // two areas become one
        {
            const std::uint32_t place = AddPlace(corner, lower.frontEnd, upper.frontEnd);
            CutOff(place, Below);
            CutOff(place, Above);
            std::prev(above)->second.latestPlace = place;
        }
        CheckBelow(above);
    }

    Place AddBorder(Place above, const Edge& edge, const Border& border)
    {
        m_area.edges.push_back(border.isFloor ? std::array{edge.left, edge.right} : std::array{edge.right, edge.left});
        return m_borders.emplace_hint(above, edge, border);
    }

    /// Removes the lowest edge that is not below the corner. It must end there.
    [[nodiscard]] Border TakeEnded(std::uint32_t corner, Place& edge)
    {
        if (edge == m_borders.end() || edge->first.right != corner)
            Refuse();
        const Border border = edge->second;
        edge = m_borders.erase(edge);
        return border;
    }

    /// Refuses a corner that lies on the edge above it. Those below were found to be so.
    void CheckBeside(std::uint32_t corner, Place above) const
    {
        if (above != m_borders.end() && m_borders.key_comp().GetSide(above->first, corner) == 0)
            Refuse();
    }

    /// Refuses an edge that crosses the one below it further on.
    void CheckBelow(Place border) const
    {
        if (border == m_borders.end() || border == m_borders.begin())
            return;
        const Edge& upper = border->first;
        const Edge& lower = std::prev(border)->first;
        const IsBelow& order = m_borders.key_comp();
        if (lower.right < upper.right ? order.GetSide(upper, lower.right) > 0
                                      : lower.right > upper.right && order.GetSide(lower, upper.right) < 0)
            Refuse();
    }

    /// Divides the front of an area at its rightmost corner, which the new corner always sees.
    /// @returns the places of the new corner in the fronts below and above it
    [[nodiscard]] std::pair<std::uint32_t, std::uint32_t> SplitFront(std::uint32_t corner, Place floor, Place ceiling)
    {
        const std::uint32_t lowerTop = floor->second.latestPlace;
        const std::uint32_t upperBottom = AddPlace(m_places[lowerTop].corner, None, m_places[lowerTop].next[Above]);
        if (ceiling->second.frontEnd == lowerTop)
            ceiling->second.frontEnd = upperBottom;

        const std::uint32_t lower = AddPlace(corner, lowerTop, None);
        const std::uint32_t upper = AddPlace(corner, None, upperBottom);
        CutOff(lower, Below);
        CutOff(upper, Above);
        floor->second.latestPlace = lower;
        return {lower, upper};
    }

    std::uint32_t AddPlace(std::uint32_t corner, std::uint32_t below, std::uint32_t above)
    {
        const auto place = static_cast<std::uint32_t>(m_places.size());
        m_places.push_back({corner, {below, above}});
        if (below != None)
            m_places[below].next[Above] = place;
        if (above != None)
            m_places[above].next[Below] = place;
        return place;
    }

    /// Fills the triangles between the corner at this place and what it sees of the front on that side of it.
    void CutOff(std::uint32_t place, Side side)
    {
        for (;;)
        {
            const std::uint32_t near = m_places[place].next[side];
            const std::uint32_t far = near == None ? None : m_places[near].next[side];
            if (far == None)
                return;
            Triangle triangle = {m_places[place].corner, m_places[near].corner, m_places[far].corner};
            if (side == Above)
                std::swap(triangle[1], triangle[2]);
            if (!HasArea(triangle))
                return;
            m_area.triangles.push_back(triangle);
            m_places[place].next[side] = far;
            m_places[far].next[1 - side] = place;
        }
    }

    /// Fills all that is left between a front and the last corner of its area.
    void Fill(std::uint32_t corner, std::uint32_t lowestPlace)
    {
        std::uint32_t place = lowestPlace;
        for (std::uint32_t next = m_places[place].next[Above]; next != None; next = m_places[place].next[Above])
        {
            m_area.triangles.push_back({corner, m_places[next].corner, m_places[place].corner});
            place = next;
        }
    }

    /// False when the corners run clockwise, or lie on one line but for rounding. Those may stay in the front: later
    /// corners see them better, and no triangle is so thin that it has no normal.
    [[nodiscard]] bool HasArea(const Triangle& triangle) const
    {
        constexpr double LeastSine = 1e-12;
        const Point& start = m_corners[triangle[0]].point;
        const Point first = m_corners[triangle[1]].point - start;
        const Point second = m_corners[triangle[2]].point - start;
        return Cross(first, second) > LeastSine * GetLength(first) * GetLength(second);
    }

    const std::vector<Corner>& m_corners;
    Borders m_borders;
    std::vector<FrontPlace> m_places;
    PlaneArea m_area;
};

void CheckPoints(const Polygon& polygon)
{
    constexpr double LargestCoordinate = 3e38; // of a mesh
    if (!polygon.IsClosed())
        throw vxcadcamException(2192);
    for (const Point& point : polygon.GetPoints())
        if (!(std::abs(point.x) <= LargestCoordinate && std::abs(point.y) <= LargestCoordinate))
            Refuse();
}

/// Whether all points lie on one line, or as good as that on one along an axis.
bool IsFlat(const Polygon& polygon)
{
    constexpr double Thinnest = 1e-12;
    const std::vector<Point>& points = polygon.GetPoints();
    const vx2dBoundingBox<double> box = polygon.GetBoundingBox();
    if (box.GetSizeX() <= Thinnest || box.GetSizeY() <= Thinnest)
        return true;
    const auto other = std::ranges::find_if(points, [&](const Point& point) { return point != points.front(); });
    return std::ranges::all_of(points, [&](const Point& point) { return GetTurn(points.front(), *other, point) == 0; });
}

/// Appends the corners of a polygon, without points that repeat the one before.
void AddCorners(std::vector<Corner>& corners, const Polygon& polygon)
{
    const std::vector<Point>& points = polygon.GetPoints();
    const auto first = static_cast<std::uint32_t>(corners.size());
    for (std::uint32_t i = 1; i < points.size(); ++i)
        if (points[i] != points[i - 1])
        {
            const auto index = static_cast<std::uint32_t>(corners.size());
            corners.push_back({points[i - 1], {index - 1, index + 1}});
        }
    corners[first].neighbours[0] = static_cast<std::uint32_t>(corners.size() - 1);
    corners.back().neighbours[1] = first;
}

/// Puts the corners into the order in which the sweep comes to them.
std::vector<Corner> SortFromLeft(const std::vector<Corner>& corners)
{
    std::vector<std::uint32_t> order(corners.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](std::uint32_t i) { return std::pair(corners[i].point.x, corners[i].point.y); });

    std::vector<std::uint32_t> places(corners.size());
    for (std::uint32_t place = 0; place < order.size(); ++place)
        places[order[place]] = place;

    std::vector<Corner> sorted;
    sorted.reserve(corners.size());
    for (const std::uint32_t i : order)
    {
        const auto& [point, neighbours] = corners[i];
        if (!sorted.empty() && sorted.back().point == point)
            Refuse(); // outlines touch there
        sorted.push_back({point, {places[neighbours[0]], places[neighbours[1]]}});
    }
    return sorted;
}

} // namespace

PlaneArea TriangulatePolygons(std::span<const Polygon> polygons)
{
    std::vector<Corner> corners;
    for (const Polygon& polygon : polygons)
    {
        if (polygon.GetPoints().size() < 3)
            continue;
        CheckPoints(polygon);
        if (!IsFlat(polygon))
            AddCorners(corners, polygon);
    }
    return Sweep(SortFromLeft(corners)).Run();
}

} // namespace cadcam
