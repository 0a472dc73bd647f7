#include <cadcam/solidmeshes/revolvedmesh.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/mesh/checkcoordinates.h>
#include <cadcam/polygons/chordtolerance.h>
#include <cadcam/values/tolerances.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>
#include <stdexcept>
#include <utility>
#include <vector>

// Each point of the profile becomes a ring of mesh points, one in each direction from the axis. The facets between two
// neighbouring directions are a slice of the solid. All slices are the first one turned, which joins their edges by
// itself: the mesh is closed because the profile is.

namespace cadcam
{
namespace
{

using std::numbers::pi;
using ProfilePoint = vxTPoint2d<double>; ///< x is the distance from the axis, y the height

double GetLargest(const std::vector<ProfilePoint>& points, double ProfilePoint::* coordinate)
{
    double largest = 0;
    for (const ProfilePoint& point : points)
        largest = std::max(largest, std::abs(point.*coordinate));
    return largest;
}

void CheckCoordinates(const std::vector<ProfilePoint>& points)
{
    for (const ProfilePoint& point : points)
        if (!(std::abs(point.x) <= LargestCoordinate<double> && std::abs(point.y) <= LargestCoordinate<double>))
            ThrowInfiniteCoordinates();
}

/// Leads an open profile down to the axis at both ends. The way back along the axis encloses nothing more.
void CloseAlongAxis(std::vector<ProfilePoint>& points, double distance)
{
    if (GetLength(points.back() - points.front()) <= distance)
        return;
    points.insert(points.begin(), {0, points.front().y});
    points.push_back({0, points.back().y});
}

/// Leaves out points so close to the one before that they could fall together in the mesh. A point on the axis is never
/// taken for one beside it: the profile would then not reach the axis.
void RemoveRepetitions(std::vector<ProfilePoint>& loop, double distance)
{
    const auto isRepeated = [distance](const ProfilePoint& point, const ProfilePoint& next)
    { return (point.x == 0) == (next.x == 0) && GetLength(next - point) <= distance; };
    loop.erase(std::unique(loop.begin(), loop.end(), isRepeated), loop.end());
    while (loop.size() > 1 && isRepeated(loop.back(), loop.front()))
        loop.pop_back();
}

/// Leaves out points of the axis that no facet would use.
void RemoveWaysAlongAxis(std::vector<ProfilePoint>& loop)
{
    std::vector<ProfilePoint> kept;
    for (std::size_t index = 0; index < loop.size(); ++index)
    {
        const ProfilePoint& before = loop[(index + loop.size() - 1) % loop.size()];
        const ProfilePoint& after = loop[(index + 1) % loop.size()];
        if (before.x != 0 || loop[index].x != 0 || after.x != 0)
            kept.push_back(loop[index]);
    }
    loop = std::move(kept);
}

/// The profile without its last line, which leads back to the first point.
template <class T>
std::vector<ProfilePoint> MakeLoop(std::vector<ProfilePoint> points)
{
    constexpr double Precision = vxTMesh<T>::DefaultPrecision;
    for (ProfilePoint& point : points)
        if (std::abs(point.x) <= Precision)
            point.x = 0;

    const double largest = std::max(GetLargest(points, &ProfilePoint::x), GetLargest(points, &ProfilePoint::y));
    const double distance = std::max(Precision, 2 * largest * double(std::numeric_limits<T>::epsilon()));
    CloseAlongAxis(points, distance);
    RemoveRepetitions(points, distance);
    RemoveWaysAlongAxis(points);
    return points;
}

/// Five times as many steps as the tolerance needs, since people look at the mesh, too; but none shorter than it.
std::size_t CountSteps(double radius, double tolerance)
{
    const double smooth = 5 * std::trunc(2 * pi / GetArcSegmentAngle(tolerance, radius));
    const double most = std::trunc(2 * pi * radius / tolerance);
    return static_cast<std::size_t>(std::clamp(std::min(smooth, most), 10.0, 360.0));
}

/// Cosine and sine of each step.
std::vector<vxTPoint2d<double>> MakeDirections(std::size_t count)
{
    std::vector<vxTPoint2d<double>> directions(count);
    for (std::size_t step = 0; step < count; ++step)
    {
        const double angle = static_cast<double>(step) * (2 * pi / static_cast<double>(count));
        directions[step] = {std::cos(angle), std::sin(angle)};
    }
    return directions;
}

vxTPoint3d<double> Turn(const vxTPoint3d<double>& vector, const vxTPoint2d<double>& direction)
{
    return {vector.x * direction.x - vector.y * direction.y, vector.x * direction.y + vector.y * direction.x, vector.z};
}

/// The mesh points that one point of the profile becomes.
struct Ring
{
    ProfilePoint profilePoint;
    std::uint32_t firstPoint;

    [[nodiscard]] bool IsOnAxis() const { return profilePoint.x == 0; }
};

std::vector<Ring> MakeRings(const std::vector<ProfilePoint>& loop, std::size_t steps)
{
    std::vector<Ring> rings;
    rings.reserve(loop.size());
    std::size_t count = 0;
    for (const ProfilePoint& point : loop)
    {
        rings.push_back({point, static_cast<std::uint32_t>(count)});
        count += point.x == 0 ? 1 : steps;
        if (count > std::numeric_limits<std::uint32_t>::max())
            throw std::length_error("a solid of revolution has too many points");
    }
    return rings;
}

template <class T>
std::vector<vxTPoint3d<T>> MakePoints(const std::vector<Ring>& rings, const std::vector<vxTPoint2d<double>>& directions)
{
    std::vector<vxTPoint3d<T>> points;
    points.reserve(rings.size() * directions.size());
    for (const auto& [profilePoint, firstPoint] : rings)
        if (profilePoint.x == 0)
            points.push_back({0, 0, static_cast<T>(profilePoint.y)});
        else
            for (const vxTPoint2d<double>& direction : directions)
                points.push_back({static_cast<T>(profilePoint.x * direction.x),
                                  static_cast<T>(profilePoint.x * direction.y),
                                  static_cast<T>(profilePoint.y)});
    return points;
}

/// The facets between two neighbouring directions.
class Slice
{
public:
    Slice(const std::vector<Ring>& rings, const vxTPoint2d<double>& nextDirection) : m_nextDirection(nextDirection)
    {
        m_isUpwards = IsUpwards(rings);
        m_facets.reserve(2 * rings.size());
        for (std::size_t index = 0; index < rings.size(); ++index)
            AddBand(rings[index], rings[(index + 1) % rings.size()]);
    }

    /// All slices of the solid, one after the other.
    template <class T>
    [[nodiscard]] std::vector<MeshTriangle<T>> Repeat(const std::vector<vxTPoint2d<double>>& directions) const
    {
        std::vector<MeshTriangle<T>> triangles;
        triangles.reserve(directions.size() * m_facets.size());
        for (std::size_t step = 0; step < directions.size(); ++step)
        {
            const std::array<std::size_t, 3> offsets = {0, step, (step + 1) % directions.size()};
            for (const Facet& facet : m_facets)
            {
                MeshTriangle<T>& triangle = triangles.emplace_back();
                for (std::size_t corner = 0; corner < 3; ++corner)
                    triangle.points[corner] = facet.corners[corner].firstPoint +
                                              static_cast<std::uint32_t>(offsets[facet.corners[corner].place]);
                triangle.normal = static_cast<vxTPoint3d<T>>(Turn(facet.normal, directions[step]));
            }
        }
        return triangles;
    }

private:
    enum Place : std::uint32_t
    {
        OnAxis,
        Here,
        Next
    };
    struct Corner
    {
        std::uint32_t firstPoint; ///< of its ring
        Place place;
        vxTPoint3d<double> point; ///< in the first slice
    };
    struct Facet
    {
        std::array<Corner, 3> corners;
        vxTPoint3d<double> normal; ///< in the first slice
    };

    /// Whether the profile has the solid on its left: then the volume that it sweeps is positive.
    static bool IsUpwards(const std::vector<Ring>& rings)
    {
        double volume = 0;
        for (std::size_t index = 0; index < rings.size(); ++index)
        {
            const ProfilePoint& a = rings[index].profilePoint;
            const ProfilePoint& b = rings[(index + 1) % rings.size()].profilePoint;
            volume += (b.y - a.y) * (a.x * a.x + a.x * b.x + b.x * b.x);
        }
        return volume >= 0;
    }

    [[nodiscard]] Corner MakeCorner(const Ring& ring, Place place) const
    {
        const vxTPoint3d<double> point{ring.profilePoint.x, 0, ring.profilePoint.y};
        return {
            ring.firstPoint, ring.IsOnAxis() ? OnAxis : place, place == Next ? Turn(point, m_nextDirection) : point};
    }

    /// What a line of the profile sweeps: two facets, or one when it begins or ends on the axis.
    void AddBand(const Ring& start, const Ring& end)
    {
        if (!start.IsOnAxis())
            AddFacet({MakeCorner(start, Here), MakeCorner(start, Next), MakeCorner(end, Here)});
        if (!end.IsOnAxis())
            AddFacet({MakeCorner(start, Next), MakeCorner(end, Next), MakeCorner(end, Here)});
    }

    void AddFacet(std::array<Corner, 3> corners)
    {
        if (!m_isUpwards)
            std::swap(corners[1], corners[2]);
        const vxTPoint3d<double> normal =
            Cross(corners[1].point - corners[0].point, corners[2].point - corners[0].point);
        m_facets.push_back({corners, normal});
    }

    vxTPoint2d<double> m_nextDirection;
    bool m_isUpwards;
    std::vector<Facet> m_facets;
};

/// From where the axis is Z.
template <class T>
vxTPoint3d<T> LayAlong(RevolutionAxis axis, const vxTPoint3d<T>& vector)
{
    switch (axis)
    {
    case RevolutionAxis::X:
        return {vector.z, vector.x, vector.y};
    case RevolutionAxis::Y:
        return {vector.x, vector.z, vector.y};
    case RevolutionAxis::Z:
        return vector;
    }
    throw misc::vxException(0, u"Unknown axis of revolution");
}

template <class T>
void Place(std::vector<vxTPoint3d<T>>& points, std::vector<MeshTriangle<T>>& triangles, const Revolution& revolution)
{
    const auto [axis, place, isInsideOut] = revolution;
    const auto base = static_cast<vxTPoint3d<T>>(LayAlong<double>(axis, {place.x, place.y, 0}));
    for (vxTPoint3d<T>& point : points)
        point = base + LayAlong(axis, point);

    const bool isMirrored = axis == RevolutionAxis::Y;
    for (MeshTriangle<T>& triangle : triangles)
    {
        triangle.normal = T(isInsideOut ? -1 : 1) * LayAlong(axis, triangle.normal);
        if (isMirrored != isInsideOut)
            std::swap(triangle.points[1], triangle.points[2]);
    }
}

void CheckRevolvable(double radius, double tolerance, double precision)
{
    if (radius <= precision)
        throw misc::vxException(0, u"Profile could not be revolved. ( maxRadius = 0)");
    if (!(tolerance > precision * precision)) // also for what is no number
        throw misc::vxException(0, u"Profile could not be revolved.(tolerance = 0)");
}

} // namespace

template <class T>
vxTMesh<T> CreateRevolvedMesh(const vx2dGeometry<double>& profile, double tolerance,
                              measures::vxMeasurable::Units units, const Revolution& revolution)
{
    std::vector<ProfilePoint> points =
        PolygonizeGeometry(profile, LimitChordTolerance(tolerance, profile.GetBoundingBox())).GetPoints();
    if (revolution.axis == RevolutionAxis::X)
        for (ProfilePoint& point : points)
            std::swap(point.x, point.y);
    if (points.size() < 2)
        return vxTMesh<T>(units);
    CheckCoordinates(points);
    const double radius = GetLargest(points, &ProfilePoint::x);
    CheckRevolvable(radius, tolerance, vxTMesh<T>::DefaultPrecision);

    const std::vector<ProfilePoint> loop = MakeLoop<T>(std::move(points));
    if (loop.size() < 2)
        return vxTMesh<T>(units);
    const std::vector<vxTPoint2d<double>> directions = MakeDirections(CountSteps(radius, tolerance));
    const std::vector<Ring> rings = MakeRings(loop, directions.size());
    const Slice slice(rings, directions[1]);
    std::vector<vxTPoint3d<T>> meshPoints = MakePoints<T>(rings, directions);
    std::vector<MeshTriangle<T>> triangles = slice.Repeat<T>(directions);
    Place(meshPoints, triangles, revolution);
    return {std::move(meshPoints), std::move(triangles), units};
}

template vxTMesh<float> CreateRevolvedMesh(const vx2dGeometry<double>&, double, measures::vxMeasurable::Units,
                                           const Revolution&);
template vxTMesh<double> CreateRevolvedMesh(const vx2dGeometry<double>&, double, measures::vxMeasurable::Units,
                                            const Revolution&);

} // namespace cadcam
