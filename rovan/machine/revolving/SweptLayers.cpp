#include <rovan/machine/revolving/SweptLayers.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <span>

namespace
{

using Point = cadcam::vxTPoint3d<double>;
using Corners = std::array<Point, 3>;
using Range = SweptLayers::Range;
using Ranges = SweptLayers::Ranges;

/// What two planes leave of a triangle. It needs no memory of its own: there are millions of them.
class Polygon
{
public:
    Polygon() = default;
    explicit Polygon(const Corners& corners) : m_count(corners.size()) { std::ranges::copy(corners, m_points.begin()); }

    void Add(const Point& point) { m_points[m_count++] = point; }
    [[nodiscard]] std::span<const Point> GetPoints() const { return {m_points.data(), m_count}; }
    [[nodiscard]] std::span<Point> GetPoints() { return {m_points.data(), m_count}; }

private:
    std::array<Point, 5> m_points; ///< each plane adds one at most
    std::size_t m_count = 0;
};

Corners GetCorners(const cadcam::vxTMesh<double>& mesh, const cadcam::MeshTriangle<double>& triangle)
{
    const auto& points = mesh.GetPoints();
    return {points[triangle.points[0]], points[triangle.points[1]], points[triangle.points[2]]};
}

Range GetHeights(const Corners& corners)
{
    const auto [lowest, highest] = std::ranges::minmax_element(corners, {}, &Point::z);
    return {lowest->z, highest->z};
}

/// Where an edge comes through a plane. Both triangles at the edge get the same point, since they give the lower end
/// first.
Point CutEdge(const Point& below, const Point& above, double height)
{
    Point cut = below + (height - below.z) / (above.z - below.z) * (above - below);
    cut.z = height;
    return cut;
}

/// What lies above the plane.
Polygon CutOffBelow(const Polygon& polygon, double height)
{
    Polygon rest;
    const std::span<const Point> points = polygon.GetPoints();
    for (std::size_t index = 0; index < points.size(); ++index)
    {
        const Point& point = points[index];
        const Point& next = points[index + 1 < points.size() ? index + 1 : 0];
        if (point.z >= height)
            rest.Add(point);
        if ((point.z < height) != (next.z < height))
            rest.Add(point.z < next.z ? CutEdge(point, next, height) : CutEdge(next, point, height));
    }
    return rest;
}

Polygon TurnOver(Polygon polygon)
{
    for (Point& point : polygon.GetPoints())
        point.z = -point.z;
    return polygon;
}

Polygon CutOut(const Corners& corners, double from, double to)
{
    return TurnOver(CutOffBelow(TurnOver(CutOffBelow(Polygon(corners), from)), -to));
}

double GetSquaredDistanceToAxis(const Point& start, const Point& end)
{
    const Point way{end.x - start.x, end.y - start.y, 0};
    const double length = Dot(way, way);
    const double along = length > 0 ? std::clamp(-Dot(way, start) / length, 0.0, 1.0) : 0;
    const double x = start.x + along * way.x;
    const double y = start.y + along * way.y;
    return x * x + y * y;
}

/// How near the polygon comes to the axis, and how far away from it.
Range GetDistances(std::span<const Point> polygon)
{
    double nearest = std::numeric_limits<double>::max();
    double farthest = 0;
    bool hasLeft = false;
    bool hasRight = false;
    for (std::size_t index = 0; index < polygon.size(); ++index)
    {
        const Point& point = polygon[index];
        const Point& next = polygon[index + 1 < polygon.size() ? index + 1 : 0];
        nearest = std::min(nearest, GetSquaredDistanceToAxis(point, next));
        farthest = std::max(farthest, point.x * point.x + point.y * point.y);
        const double side = point.x * next.y - point.y * next.x;
        hasLeft |= side > 0;
        hasRight |= side < 0;
    }
    if (hasLeft != hasRight) // the axis runs through it
        nearest = 0;
    return {std::sqrt(nearest), std::sqrt(farthest)};
}

struct Triangle
{
    Corners corners;
    Range heights;
};

/// The surface in a layer.
struct Piece
{
    Range distances;
    const Corners* triangle;
};

Ranges Unite(Ranges ranges, double precision)
{
    std::ranges::sort(ranges, {}, &Range::min);
    Ranges united;
    for (const Range& range : ranges)
        if (!united.empty() && range.min <= united.back().max + precision)
            united.back().max = std::max(united.back().max, range.max);
        else
            united.push_back(range);
    return united;
}

/// Looks outwards from a place to which no surface comes, at all that encloses it.
bool IsInside(std::span<const Piece> pieces, double height, double distance,
              const cadcam::vxTPoint2d<double>& direction)
{
    int turns = 0;
    unsigned count = 0;
    for (const auto& [distances, triangle] : pieces)
    {
        if (distances.max < distance)
            continue;
        std::array<Point, 2> ends; // where the section leads through the triangle: from its rising edge to the other
        std::size_t found = 0;
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const Point& start = (*triangle)[corner];
            const Point& end = (*triangle)[(corner + 1) % 3];
            if ((start.z > height) == (end.z > height))
                continue;
            const bool rises = end.z > height;
            ends[rises ? 0 : 1] = rises ? CutEdge(start, end, height) : CutEdge(end, start, height);
            ++found;
        }
        if (found != 2)
            continue;
        const auto getSide = [&](const Point& point) { return point.y * direction.x - point.x * direction.y; };
        const double start = getSide(ends[0]);
        const double end = getSide(ends[1]);
        if ((start > 0) == (end > 0))
            continue;
        const Point meeting = ends[0] + start / (start - end) * (ends[1] - ends[0]);
        if (meeting.x * direction.x + meeting.y * direction.y <= distance)
            continue;
        turns += end > 0 ? 1 : -1;
        ++count;
    }
    return turns != 0 || count % 2 != 0;
}

/// No surface comes between the ranges, so each gap is solid all around or empty. Meshes may have holes, so it takes
/// two of three looks.
Ranges FillSolidGaps(const Ranges& ranges, std::span<const Piece> pieces, double height)
{
    constexpr std::array<cadcam::vxTPoint2d<double>, 3> Directions = {{{0.96, 0.28}, {-0.8, 0.6}, {-0.28, -0.96}}};
    const auto isSolid = [&](double from, double to)
    {
        return std::ranges::count_if(Directions,
                                     [&](const auto& direction)
                                     { return IsInside(pieces, height, (from + to) / 2, direction); }) >= 2;
    };
    Ranges filled;
    for (const Range& range : ranges)
    {
        const double end = filled.empty() ? 0 : filled.back().max;
        if (range.min <= end || !isSolid(end, range.min))
            filled.push_back(range);
        else if (filled.empty())
            filled.push_back({0, range.max});
        else
            filled.back().max = range.max;
    }
    return filled;
}

/// @returns those from the lowest one up
std::vector<Triangle> GetTriangles(const cadcam::vxTMesh<double>& mesh)
{
    std::vector<Triangle> triangles;
    triangles.reserve(mesh.GetNumberOfTriangles());
    for (const auto& triangle : mesh.GetTriangles())
    {
        const Corners corners = GetCorners(mesh, triangle);
        triangles.push_back({corners, GetHeights(corners)});
    }
    std::ranges::sort(triangles, {}, [](const Triangle& triangle) { return triangle.heights.min; });
    return triangles;
}

/// Drops heights that are nearer to the one before, but neither the first nor the last.
void KeepApart(std::vector<double>& heights, double distance)
{
    const double last = heights.back();
    const auto isNear = [distance](double before, double next) { return next - before <= distance; };
    const auto dropped = std::ranges::unique(heights, isNear);
    heights.erase(dropped.begin(), dropped.end());
    if (heights.size() > 1)
        heights.back() = last;
    else
        heights.push_back(last);
}

/// Faces across the axis, where the section may have a step, and even layers between them. A solid with hundreds of
/// steps is like one with a slope: there, layers are hardly thinner than they have to be.
std::vector<double> FindPlanes(const std::vector<Triangle>& triangles, Range heights, double thickness,
                               double precision)
{
    constexpr std::size_t MostSteps = 200;
    std::vector<double> steps = {heights.min, heights.max};
    for (const Triangle& triangle : triangles)
        if (triangle.heights.max - triangle.heights.min <= precision)
            steps.push_back(triangle.heights.min);
    std::ranges::sort(steps);
    KeepApart(steps, precision);
    if (steps.size() > MostSteps)
        KeepApart(steps, thickness);

    std::vector<double> planes = {steps.front()};
    for (const double step : steps)
    {
        const double last = planes.back();
        if (step - last <= precision)
            continue;
        const double count = std::ceil((step - last) / thickness);
        for (double index = 1; index < count; ++index)
            planes.push_back(last + index / count * (step - last));
        planes.push_back(step);
    }
    return planes;
}

/// Goes through the layers from the lowest one up, so that only one of them has its pieces at a time.
class LayerCutter
{
public:
    LayerCutter(const std::vector<Triangle>& triangles, double precision)
        : m_triangles(triangles), m_precision(precision)
    {
    }

    [[nodiscard]] const std::vector<Piece>& Cut(const Range& layer)
    {
        for (; m_next < m_triangles.size() && m_triangles[m_next].heights.min < layer.max; ++m_next)
            m_reached.push_back(&m_triangles[m_next]);
        std::erase_if(m_reached, [&](const Triangle* triangle) { return triangle->heights.max <= layer.min; });

        m_pieces.clear();
        for (const Triangle* const triangle : m_reached)
            if (IsWithin(triangle->heights, layer))
                if (const Polygon part = CutOut(triangle->corners, layer.min, layer.max); !part.GetPoints().empty())
                    m_pieces.push_back({GetDistances(part.GetPoints()), &triangle->corners});
        return m_pieces;
    }

private:
    /// A face across the axis at the end of a layer only ends what lies on one side.
    [[nodiscard]] bool IsWithin(const Range& heights, const Range& layer) const
    {
        const double margin = (heights.max - heights.min <= m_precision ? 3 : 1) * m_precision;
        return heights.min + margin < layer.max && heights.max - margin > layer.min;
    }

    const std::vector<Triangle>& m_triangles;
    double m_precision;
    std::size_t m_next = 0;
    std::vector<const Triangle*> m_reached;
    std::vector<Piece> m_pieces;
};

bool AreEqual(const Ranges& first, const Ranges& second, double precision)
{
    return std::ranges::equal(first,
                              second,
                              [precision](const Range& a, const Range& b)
                              { return std::abs(a.min - b.min) <= precision && std::abs(a.max - b.max) <= precision; });
}

} // namespace

SweptLayers SweepMesh(const cadcam::vxTMesh<double>& mesh, double thickness, double precision)
{
    const std::vector<Triangle> triangles = GetTriangles(mesh);
    const auto& box = mesh.GetBoundingBox();
    const std::vector<double> planes = FindPlanes(triangles, {box.min.z, box.max.z}, thickness, precision);
    LayerCutter cutter(triangles, precision);
    SweptLayers swept;
    for (std::size_t layer = 0; layer + 1 < planes.size(); ++layer)
    {
        const std::vector<Piece>& pieces = cutter.Cut({planes[layer], planes[layer + 1]});
        Ranges ranges;
        for (const Piece& piece : pieces)
            ranges.push_back(piece.distances);
        ranges = FillSolidGaps(Unite(std::move(ranges), precision), pieces, (planes[layer] + planes[layer + 1]) / 2);
        if (!swept.layers.empty() && AreEqual(swept.layers.back(), ranges, precision))
            continue;
        swept.planes.push_back(planes[layer]);
        swept.layers.push_back(std::move(ranges));
    }
    swept.planes.push_back(planes.back());
    return swept;
}
