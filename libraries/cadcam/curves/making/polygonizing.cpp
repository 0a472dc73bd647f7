/*
 * Turns curves into chains of points, with arcs cut into equal steps of angle. Flat curves go
 * through one Polygonizer, whose list of points grows from element to element, so that a joint
 * shared by two neighbours appears once; a closed contour is closed again after its last element.
 * Arcs in space are swept by turning their start vector about the normal. Both ways get their
 * number of lines from GetArcSegmentCount, and GetSafeSegmentCount refuses too large a number
 * before any points are made.
 */
#include <cadcam/curves/making/polygonizing.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <string_view>
#include <type_traits>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;

/// @throws misc::vxException for more lines than anybody has memory for, or a number of them that is none
template <class T>
std::uint64_t GetSafeSegmentCount(T tolerance, T radius, T sweep, std::u16string_view operation)
{
    // 67,108,864 lines; with two doubles of 8 bytes for each point, that is 1 GiB.
    constexpr std::uint64_t MostLines = 1 << 26;
    const std::uint64_t count = GetArcSegmentCount(tolerance, radius, sweep);
    // This also catches the largest 64-bit number, which GetArcSegmentCount returns when the count
    // doesn't fit or is no number.
    if (count > MostLines)
        ThrowAt(operation, u"Polygonized arc size exceeded 1Gb memory.Polygonization tolerance is too small");
    return count;
}

/// Collects the points of one curve after the other.
class Polygonizer
{
public:
    explicit Polygonizer(double tolerance) : m_tolerance(tolerance) {}

    // Contours call this again for each of their elements, so nested ones end up in the same list
    // and the last point so far is known to whatever comes next.
    void Append(const vx2dGeometry<double>& curve)
    {
        VisitGeometry(curve, [this](const auto& known) { AppendKnown(known); });
    }

    /// Ends exactly where the points began, for a curve that does so.
    void Close()
    {
        // Needs at least one point, as front and back of an empty vector are undefined.
        if (m_points.front() == m_points.back())
            return;
        // Points that nearly repeat the first one go, so that the exact copy doesn't add a tiny
        // line at the end. When all of them lie in one place, a single point is left and nothing
        // is closed.
        while (m_points.size() > 1 && IsSamePlace(m_points.front(), m_points.back()))
            m_points.pop_back();
        if (m_points.size() > 1)
            m_points.push_back(Point(m_points.front()));
    }

    // Gives the list away, so it can only be called on a polygonizer that is given up, as with
    // std::move in PolygonizeGeometry.
    [[nodiscard]] std::vector<Point> GetPoints() && noexcept { return std::move(m_points); }

private:
    void AppendKnown(const vx2dPoint<double>& point) { AppendDistinct(m_points, point.GetPoint()); }

    void AppendKnown(const vx2dLine<double>& line)
    {
        AppendDistinct(m_points, line.GetStartPoint());
        AppendDistinct(m_points, line.GetEndPoint());
    }

    /// Whoever made the polyline wanted its points, however close they are. Only its beginning may repeat what is
    /// there.
    void AppendKnown(const vx2dPolyLine<double>& polyLine)
    {
        auto first = polyLine.GetPoints().begin();
        const auto end = polyLine.GetPoints().end();
        // Only the leading points that repeat the end of the previous element are skipped; the
        // rest goes in unfiltered, unlike the points of lines and arcs.
        if (!m_points.empty())
            first =
                std::find_if_not(first, end, [&](const Point& point) { return IsSamePlace(point, m_points.back()); });
        m_points.insert(m_points.end(), first, end);
    }

    void AppendKnown(const vx2dArc<double>& arc)
    {
        // So small a circle becomes one point, its centre, instead of a ring of lines shorter than
        // rounding.
        if (arc.GetRadius() < Rounding)
            return AppendDistinct(m_points, arc.GetCenter());

        const double sweep = arc.GetSweepAngle();
        // The count takes the size of the sweep, as GetArcSegmentCount rounds up only positive
        // numbers; the step keeps the sign. A sweep of -90 degrees with 3 lines has steps of -30,
        // with inner points at 30 and 60 degrees before the start angle.
        const std::uint64_t count = GetSafeSegmentCount(
            m_tolerance, arc.GetRadius(), std::abs(sweep), u"cadcam::vx2dGeometryPolygonizer<double>::CompileArc");
        const double start = arc.GetStartAngle();
        const double step = sweep / static_cast<double>(count);
        // Start and end come from the arc itself and not from an angle, so they match the
        // neighbouring elements bit for bit; the loop only makes the points between them.
        AppendDistinct(m_points, arc.GetStartPoint());
        for (std::uint64_t index = 1; index < count; ++index)
            AppendDistinct(m_points, arc.GetPointAtAngle(static_cast<double>(index) * step + start));
        AppendDistinct(m_points, arc.GetEndPoint());
    }

    void AppendKnown(const vx2dContour<double>& contour)
    {
        if (contour.GetElements().empty())
            return;
        // Checked for the contour as a whole, because a polyline in it would otherwise add its
        // points however close they are.
        if (contour.GetLength() <= Rounding)
            return AppendDistinct(m_points, contour.GetStartPoint());
        for (const auto& element : contour.GetElements())
            Append(*element);
    }

    double m_tolerance;
    std::vector<Point> m_points;
};

// Compares bit for bit, so a gap of rounding size leaves the contour open. The check for elements
// comes first, since an empty contour has no start point to ask for.
bool IsClosedContour(const vx2dGeometry<double>& curve)
{
    return VisitGeometry(
        curve,
        [](const vx2dContour<double>& contour)
        { return !contour.GetElements().empty() && contour.GetStartPoint() == contour.GetEndPoint(); },
        [](const vx2dGeometry<double>&) { return false; });
}

// Turns the start vector about the axis: the part along the axis stays, the rest is mixed from
// itself and the vector at right angles to it. With axis (0, 0, 1) and start (2, 0, 0), across is
// (0, 2, 0), and 90 degrees give the arm (0, 2, 0). The work is done in double, and only finished
// points are rounded to float.
std::vector<vxTPoint3d<float>> PolygonizeArc(const vx3dArc<float>& arc, float tolerance)
{
    const vxTPoint3d<double> centre(arc.GetCenter());
    const vxTPoint3d<double> start(arc.GetStartVector());
    const vxTPoint3d<double> axis = GetNormalized(vxTPoint3d<double>(arc.GetNormal()));
    const vxTPoint3d<double> across = Cross(axis, start);
    const vxTPoint3d<double> along = Dot(axis, start) * axis; // nothing, for a normal that is exact

    const std::uint64_t count = GetSafeSegmentCount(tolerance,
                                                    GetLength(arc.GetStartVector()),
                                                    arc.GetSweepAngle(),
                                                    u"cadcam::vx3dGeometryPolygonizer<float>::CompileArc");
    const double step = double(arc.GetSweepAngle()) * std::numbers::pi / 180 / static_cast<double>(count);
    std::vector<vxTPoint3d<float>> points = {arc.GetStartPoint()};
    for (std::uint64_t index = 1; index < count; ++index)
    {
        const double angle = static_cast<double>(index) * step;
        const auto arm = along + std::cos(angle) * (start - along) + std::sin(angle) * across;
        AppendDistinct(points, vxTPoint3d<float>(centre + arm));
    }
    // Computed points that fall on the end make room for the exact end point. The first point is
    // never removed, so an arc without length stays a single point: AppendDistinct then leaves out
    // the end.
    while (points.size() > 1 && IsSamePlace(points.back(), arc.GetEndPoint()))
        points.pop_back();
    AppendDistinct(points, arc.GetEndPoint());
    return points;
}

} // namespace

vx3dPolyLine<float> Polygonize3dGeometry(const vx3dGeometry<float>& curve, float tolerance)
{
    using Points = std::vector<vxTPoint3d<float>>;
    return vx3dPolyLine<float>(VisitGeometry(
        curve,
        [](const vx3dPolyLine<float>& polyLine) { return polyLine.GetPoints(); },
        [](const vx3dLine<float>& line)
        {
            Points points = {line.GetStartPoint()};
            AppendDistinct(points, line.GetEndPoint());
            return points;
        },
        [tolerance](const vx3dArc<float>& arc) { return PolygonizeArc(arc, tolerance); }));
}

vx2dPolyLine<double> PolygonizeGeometry(const vx2dGeometry<double>& curve, double tolerance)
{
    Polygonizer polygonizer(tolerance);
    polygonizer.Append(curve);
    // Even when the contour closes exactly, its last point may have been left out as too close to
    // the one before, so the list has to be closed separately.
    if (IsClosedContour(curve))
        polygonizer.Close();
    return vx2dPolyLine<double>(std::move(polygonizer).GetPoints());
}

std::vector<vx2dPolyLine<double>> PolygonizeContours(const std::vector<vx2dContour<double>>& contours, double tolerance)
{
    std::vector<vx2dPolyLine<double>> polyLines;
    for (const vx2dContour<double>& contour : contours)
    {
        vx2dPolyLine<double> polyLine = PolygonizeGeometry(contour, tolerance);
        // The result can be shorter than the input, so an index into one list needn't fit the
        // other.
        if (polyLine.GetPoints().size() > 1)
            polyLines.push_back(std::move(polyLine));
    }
    return polyLines;
}

// A line whose ends lie on a circle of radius r and span the angle a is r (1 - cos(a / 2)) away from it in the middle.
template <class T>
T GetArcSegmentAngle(T tolerance, T radius) noexcept
{
    const T ratio = std::min(std::max(T(0), tolerance / radius), T(1)); // 0 for one that is no number
    if (tolerance >= T(1e-10) && ratio > 0 && ratio < T(1e-10)) // an almost straight arc, too flat for the cosine
        return std::max(static_cast<T>(2 * std::sqrt(2 * static_cast<double>(ratio))), RoundingOf<T>);
    // With tolerance 0.01 and radius 1 this is 2 * acos(0.99), about 0.283 or 16.2 degrees. The
    // ratio ends at 1, so the angle doesn't pass half a turn, and a full circle gets at least two
    // lines. The lower bound keeps the angle above zero, as GetArcSegmentCount divides by it.
    return std::max(static_cast<T>(2 * misc::SafeAcos<double>(1 - static_cast<double>(ratio), 1e-10)), RoundingOf<T>);
}

template <class T>
std::uint64_t GetArcSegmentCount(T tolerance, T radius, T sweep) noexcept
{
    // This is 2 to the power of 64, the first number that no longer fits the result.
    constexpr double TooMany = 18446744073709551616.0;
    const double angle = GetArcSegmentAngle(tolerance, radius);
    // With the angle 0.283 from above, 90 degrees are 1.571 / 0.283 = 5.55 and need 6 lines.
    const double count = std::abs(std::ceil(static_cast<double>(sweep) * misc::RadiansPerDegree / angle));
    // Written as a negation so that a count that is no number lands here, too; converting either
    // to an integer would be undefined.
    if (!(count < TooMany))
        return std::numeric_limits<std::uint64_t>::max();
    // A sweep of zero still counts as one line, so callers can divide by the result.
    return std::max<std::uint64_t>(static_cast<std::uint64_t>(count), 1);
}

// The templates are defined here and not in the header, so another number type needs its own lines
// here before it links.
template float GetArcSegmentAngle(float, float) noexcept;
template double GetArcSegmentAngle(double, double) noexcept;
template std::uint64_t GetArcSegmentCount(float, float, float) noexcept;
template std::uint64_t GetArcSegmentCount(double, double, double) noexcept;

} // namespace cadcam
