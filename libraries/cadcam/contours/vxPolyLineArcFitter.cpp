/*
 * Replaces points by circles, lines and arcs, piece by piece: each piece starts at the last point
 * of the one before and takes the longest stretch that the search finds. The search first grows a
 * stretch with cheap checks, which gives an upper bound, and then shrinks it until something fits.
 * In a contour, neighbouring lines are gathered into a run, which is fitted and appended before an
 * arc is copied and once more at the end. All tries for one piece share one ArcThroughEndsFinder.
 */
#include <cadcam/contours/vxPolyLineArcFitter.h>

#include <cadcam/contours/fitarc.h>
#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/cutters/polylinecutters.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>
#include <span>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using PointSpan = std::span<const Point>;
using Arc = vx2dArc<double>;
using Line = vx2dLine<double>;
using Contour = vx2dContour<double>;

constexpr std::u16string_view Operation = u"cadcam::vxPolyLineArcFitter::Fit2dPolyline";

// Measured to the whole circle, so a point beyond the ends of the arc can still have a distance of
// 0.
double GetDistanceToCircle(const Point& point, const Arc& arc)
{
    return std::abs(GetLength(point - arc.GetCenter()) - arc.GetRadius());
}

/// The whole circle of an arc, when the points come back to where they began and lie on it.
std::optional<Arc> FitFullCircle(PointSpan points, const Arc& known, double tolerance)
{
    const Point start = points.front();
    if (start != points.back() ||
        !std::ranges::all_of(points, [&](const Point& p) { return GetDistanceToCircle(p, known) <= tolerance; }))
        return std::nullopt;

    const Point centre = known.GetCenter();
    // The first step tells which way round the points run.
    const bool isClockwise = GetSignedAngle(start - centre, points[1] - centre) < 0;
    const Arc circle(centre, known.GetRadius(), GetAngleDeg(start - centre), isClockwise ? -360 : 360, start, start);
    std::vector<Point> distinct;
    for (const Point& point : points)
        AppendDistinct(distinct, point);
    // Points on the circle are not enough, for the lines between them may cut across. The corners
    // of a square in a circle of radius 10 lie on it exactly, but its sides come within 7.07 of
    // the centre, 2.93 away from the circle.
    if (!intersect::IsGeometryNearPolyLine(circle, vx2dPolyLine<double>(std::move(distinct)), tolerance))
        return std::nullopt;
    return circle;
}

// Rounding is added so that a point right at the tolerance isn't lost to inexact arithmetic.
bool IsNearlyLine(PointSpan points, double tolerance)
{
    const auto getDistance = [&](const Point& point)
    { return std::sqrt(vxMinSquaredDistance::Calculate(point, points.front(), points.back()).squaredDistance); };
    return std::ranges::all_of(points, [&](const Point& point) { return getDistance(point) <= tolerance + Rounding; });
}

/// How many points from the first one on lie on the line through the first two.
std::size_t CountPointsOnFirstLine(PointSpan points)
{
    // With a direction of length 1 the cross product is the distance from the line. Two equal
    // points have no direction, which is where NullVector comes from.
    const Point direction = GetNormalized(points[1] - points[0]);
    const auto isBeside = [&](const Point& point) { return std::abs(Cross(point - points[0], direction)) > Rounding; };
    // The index of the first point beside the line is also the number of points before it: at
    // least 2, and all of them when none is beside.
    return static_cast<std::size_t>(std::ranges::find_if(points.subspan(2), isBeside) - points.begin());
}

/// Where to begin looking for a piece: more points than these won't fit one arc.
struct Candidate
{
    std::size_t count;
    std::optional<Arc> arc; ///< the last one found on the way
};

// Up to five points are added one at a time, whether or not an arc is found, since a short stretch
// may fail where a longer one fits. Starting from 3 of 10 points, the counts 4 to 8 are tried. If
// none gives an arc, 8 is returned without one, and the caller shrinks from there.
Candidate GrowPiece(PointSpan points, std::size_t count, double tolerance, ArcThroughEndsFinder& finder)
{
    constexpr int Attempts = 5;

    std::optional<Arc> known;
    for (int i = 0; i < Attempts && count < points.size(); ++i)
        if (const auto arc = finder.Find(++count))
            known = arc;
    if (!known)
        return {count, known};
    // A long run on one circle costs one distance for each point.
    for (; count < points.size(); ++count)
    {
        // Twice the tolerance is only a rough filter, because the known circle may be slightly off
        // for a longer stretch. A point that passes wrongly does no harm: Replace tests the
        // stretch again.
        if (GetDistanceToCircle(points[count], *known) <= 2 * tolerance)
            continue;
        const auto arc = finder.Find(count + 1);
        if (!arc)
            break;
        known = arc;
    }
    return {count, known};
}

/// Appends what replaces the first points, and tells how many they were.
class PieceFitter
{
public:
    PieceFitter(const vxPolyLineArcFitter& options, double tolerance) : m_options(options), m_tolerance(tolerance) {}

    std::size_t Fit(PointSpan points, Contour& fitted) const
    {
        if (points.size() == 2)
            return AddLines(points, fitted);
        const std::size_t straight = CountPointsOnFirstLine(points);
        if (straight == points.size())
            return AddLines(points, fitted);

        ArcThroughEndsFinder finder(points, m_tolerance, m_options.maxRadius);
        const auto [longest, known] = GrowPiece(points, straight, m_tolerance, finder);
        // Ends at 2 at the latest for ordinary numbers, since two points lie on the line between
        // them.
        for (std::size_t count = longest; count > 1; --count)
            if (Replace(points.first(count), known, finder, fitted))
                return count;
        ThrowAt(Operation, u"Can't fit polyline!");
    }

private:
    bool Replace(PointSpan points, const std::optional<Arc>& known, ArcThroughEndsFinder& finder, Contour& fitted) const
    {
        std::optional<Arc> arc = known ? FitFullCircle(points, *known, m_tolerance) : std::nullopt;
        // The known one may have become too inexact on its way round. An arc that ends just before the start isn't.
        if (!arc && known && points.front() == points.back())
            if (const auto nearlyRound = finder.Find(points.size() - 1))
                arc = FitFullCircle(points, *nearlyRound, m_tolerance);
        // Lines come before arcs, so a stretch that would suit both doesn't become an arc with a
        // huge radius.
        if (!arc && IsNearlyLine(points, m_tolerance))
        {
            AddLines(points, fitted);
            return true;
        }
        // The known arc was found for another number of points and may end elsewhere, so one is
        // sought that ends at the last of these.
        if (!arc)
            arc = finder.Find(points.size());
        if (arc)
            fitted.PushBack(*arc);
        return arc.has_value();
    }

    /// PointSpan on one line may still run back and forth, and then each way counts.
    std::size_t AddLines(PointSpan points, Contour& fitted) const
    {
        if (m_options.mergeLines && IsNearlyLine(points, m_tolerance))
            fitted.PushBack(Line(points.front(), points.back()));
        else
            for (std::size_t i = 1; i < points.size(); ++i)
                fitted.PushBack(Line(points[i - 1], points[i]));
        // Counts points, not lines, as Fit does.
        return points.size();
    }

    // Belongs to the caller and must outlive the fitter.
    const vxPolyLineArcFitter& m_options;
    double m_tolerance;
};

void MoveElements(Contour&& from, Contour& to)
{
    std::ranges::move(std::move(from).GetElements(), std::back_inserter(to.GetElements()));
}

} // namespace

Contour vxPolyLineArcFitter::Fit2dPolyline(const Contour& contour, double tolerance) const
{
    if (tolerance == 0)
        return contour;

    Contour fitted;
    vx2dPolyLine<double> run;
    const auto addRun = [&]
    {
        MoveElements(FitPolyLine(run, tolerance), fitted);
        // Without this the lines before an arc would be added again after it.
        run.GetPoints().clear();
    };
    for (const auto& element : contour.GetElements())
        VisitGeometry(
            *element,
            [&](const Line& line) { run.AppendGeometryEnds(line); },
            [&](const Arc& arc)
            {
                addRun();
                fitted.PushBack(arc);
            },
            [](const vx2dGeometry<double>&) { ThrowAt(Operation, u"Can't process anything other than arc or line"); });
    // No arc follows the last lines to bring them in.
    addRun();
    return fitted;
}

Contour vxPolyLineArcFitter::FitPolyLine(const vx2dPolyLine<double>& polyLine, double tolerance) const
{
    constexpr std::size_t TooFew = 4;

    PointSpan rest = polyLine.GetPoints();
    if (tolerance == 0 || rest.size() <= TooFew)
        return Contour(polyLine);

    Contour fitted;
    const PieceFitter fitter(*this, tolerance);
    // The last point of a piece is also the first of the next. If Fit takes 6 of 10 points, 5 are
    // skipped and 5 remain. Fit takes at least 2, so the rest shrinks each time until one point is
    // left.
    while (rest.size() > 1)
        rest = rest.subspan(fitter.Fit(rest, fitted) - 1);
    if (!fitted.IsValid(Rounding)) // coordinates that are no numbers
        ThrowAt(Operation, u"not continuous output contour");
    return fitted;
}

} // namespace cadcam
