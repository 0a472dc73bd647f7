#include <cadcam/contours/vx2dArcMerger.h>

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace cadcam::vx2dArcMerger
{
namespace
{

using Arc = vx2dArc<double>;
using Point = vxTPoint2d<double>;
using vxGeometryEvaluator::GetPointFromParameter;
using vxGeometryUtils::AsArc;

std::vector<Point> GetSamples(const Arc& first, const Arc& second)
{
    return {GetPointFromParameter(first, 0.3),
            GetPointFromParameter(first, 0.6),
            GetPointFromParameter(second, 0.3),
            GetPointFromParameter(second, 0.6),
            0.5 * (first.GetEndPoint() + second.GetStartPoint())};
}

/// Of a circle through both points that passes the samples as closely as it can.
std::optional<Point> FindCentre(const std::vector<Point>& samples, const Point& a, const Point& b)
{
    Point sum;
    int count = 0;
    for (const Point& sample : samples)
        if (const auto circle = CalculateCircleThroughPoints(a, b, sample))
        {
            sum = sum + circle->centre;
            ++count;
        }
    return count == 0 ? std::nullopt : std::optional(1.0 / count * sum);
}

/// The end, or the sample furthest from the start when both ends together hardly tell where the circle runs.
Point GetPointAcross(const Point& start, const Point& end, const std::vector<Point>& samples)
{
    const auto getDistance = [&](const Point& point) { return GetLength(point - start); };
    const Point furthest = std::ranges::max(samples, {}, getDistance);
    return getDistance(end) <= 1e-4 * getDistance(furthest) ? furthest : end;
}

/// How far the arc turns that leads from one point to the other, when it is expected to turn about as far as this.
std::optional<double> FindSweep(const Point& centre, const Point& start, const Point& end, double expected)
{
    constexpr double LargestSurprise = 30;

    double sweep = GetAngleDeg(end - centre) - GetAngleDeg(start - centre);
    sweep += 360.0 * misc::GetTurnsToNearest(expected, sweep);
    if (!(std::abs(sweep - expected) <= LargestSurprise && std::abs(sweep) <= 360 + Rounding))
        return std::nullopt;
    return std::clamp(sweep, -360.0, 360.0);
}

/// @param passed other points that the arc must pass within the tolerance
std::optional<Arc> Merge(const Arc& first, const Arc& second, const std::vector<Point>& passed, double tolerance)
{
    if (first.IsClockwise() != second.IsClockwise())
        return std::nullopt;

    const Point start = first.GetStartPoint();
    const Point end = second.GetEndPoint();
    const std::vector<Point> samples = GetSamples(first, second);
    const auto centre = FindCentre(samples, start, GetPointAcross(start, end, samples));
    if (!centre)
        return std::nullopt;

    const double toStart = GetLength(start - *centre);
    const double toEnd = GetLength(end - *centre);
    const auto isNear = [&](const Point& point) { return std::abs(GetLength(point - *centre) - toStart) <= tolerance; };
    const double scale = std::max({1.0, GetScale(first), GetScale(second)});
    if (!std::ranges::all_of(samples, isNear) || !std::ranges::all_of(passed, isNear) ||
        std::abs(toStart - toEnd) > scale * RelativeRounding)
        return std::nullopt;

    const auto sweep = FindSweep(*centre, start, end, first.GetSweepAngle() + second.GetSweepAngle());
    if (!sweep)
        return std::nullopt;
    return Arc(*centre, (toStart + toEnd) / 2, GetAngleDeg(start - *centre), *sweep, start, end);
}

/// The pieces in front that belong to the arc at the end, so that the contour had better begin behind them.
struct ClosingArc
{
    std::ptrdiff_t pieces = 0;
    double tolerance = Rounding;
};

ClosingArc FindClosingArc(const Curves& curves)
{
    ClosingArc closing;
    const Arc* last = AsArc(*curves.back());
    for (const auto& curve : curves)
    {
        const Arc* const arc = AsArc(*curve);
        if (last == nullptr || arc == nullptr)
            break;
        const double tolerance = 1e-9 * std::min(arc->GetRadius(), last->GetRadius());
        closing.tolerance = std::max(closing.tolerance, tolerance);
        if (std::abs(arc->GetRadius() - last->GetRadius()) > tolerance)
            break;
        ++closing.pieces;
        last = arc;
    }
    return closing;
}

} // namespace

std::optional<Arc> MergeTwoArcs(const Arc& first, const Arc& second, double tolerance)
{
    return Merge(first, second, {}, tolerance);
}

Curves MergeArcs(const Curves& curves, double tolerance)
{
    Curves merged;
    std::vector<Point> passed; // by the arc at the end, or many small steps would lead it astray
    for (const auto& curve : curves)
    {
        const Arc* const arc = AsArc(*curve);
        const Arc* const last = merged.empty() ? nullptr : AsArc(*merged.back());
        const auto joined = arc && last ? Merge(*last, *arc, passed, tolerance) : std::nullopt;
        if (joined)
            merged.back() = misc::MakeAutoPointer<Arc>(*joined);
        else
        {
            merged.push_back(curve);
            passed.clear();
        }
        if (arc)
            passed.insert(passed.end(), {GetPointFromParameter(*arc, 0.5), arc->GetEndPoint()});
    }
    return merged;
}

vx2dContour<double> MergeContourArcs(const vx2dContour<double>& contour, ClosingJoint closingJoint)
{
    Curves curves = vx2dContour<double>(contour).GetElements();
    double tolerance = Rounding;
    if (closingJoint == ClosingJoint::Dissolved && curves.size() >= 3 && contour.IsClosed())
    {
        const ClosingArc closing = FindClosingArc(curves);
        tolerance = closing.tolerance;
        std::ranges::rotate(curves, curves.begin() + closing.pieces);
    }
    return vx2dContour<double>(MergeArcs(curves, tolerance));
}

} // namespace cadcam::vx2dArcMerger
