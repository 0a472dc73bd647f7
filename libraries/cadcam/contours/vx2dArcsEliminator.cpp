#include <cadcam/contours/vx2dArcsEliminator.h>

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <vector>

namespace cadcam::vx2dArcsEliminator
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

std::vector<Arc> SplitBeyondHalfCircle(const Arc& arc)
{
    using vxGeometryEvaluator::GetPointFromParameter;
    if (std::abs(arc.GetSweepAngle()) <= 180 + 1e-9)
        return {arc};
    const Point corners[] = {arc.GetStartPoint(),
                             GetPointFromParameter(arc, 1.0 / 3),
                             GetPointFromParameter(arc, 2.0 / 3),
                             arc.GetEndPoint()};
    std::vector<Arc> pieces;
    for (int i = 0; i < 3; ++i)
        pieces.emplace_back(arc.GetCenter(), corners[i], corners[i + 1], arc.IsClockwise());
    return pieces;
}

double GetHalfTurn(const Arc& arc)
{
    return std::abs(arc.GetSweepAngle()) / 2 * misc::RadiansPerDegree;
}

/// From either end to the point where the tangents meet.
double GetDistanceToCorner(const Arc& arc)
{
    const double cosine = std::cos(GetHalfTurn(arc));
    return cosine <= Rounding ? std::numeric_limits<double>::infinity()
                              : GetLength(arc.GetEndPoint() - arc.GetStartPoint()) / 2 / cosine;
}

bool IsCornerDistant(const Arc& arc, double limit)
{
    const double distance = GetDistanceToCorner(arc);
    if (std::isinf(distance) && limit == NoLimit)
        throw misc::vxException(0, u"Parallel lines with no extension limit found");
    return distance > limit;
}

/// In the direction in which the arc runs.
Point GetTangent(const Arc& arc, const Point& end)
{
    const Point outwards = GetNormalized(end - arc.GetCenter());
    return arc.IsClockwise() ? Point{outwards.y, -outwards.x} : Point{-outwards.y, outwards.x};
}

/// The arc turns as far as the one inside, about a centre further out.
Arc MakeConnectingArc(const Arc& inner, double tangentLength, const Point& start, const Point& end)
{
    const double radius = inner.GetRadius() - tangentLength / std::tan(GetHalfTurn(inner));
    const Point outwards = GetNormalized(inner.GetStartPoint() - inner.GetCenter());
    return {start - radius * outwards, radius, inner.GetStartAngle(), inner.GetSweepAngle(), start, end};
}

void AppendTangents(const Arc& arc, double limit, Contour& result)
{
    const Point start = arc.GetStartPoint();
    const Point end = arc.GetEndPoint();
    const bool isDistant = IsCornerDistant(arc, limit);
    const double length = isDistant ? limit : GetDistanceToCorner(arc);
    const Point startCorner = start + length * GetTangent(arc, start);
    const Point endCorner = isDistant ? end - length * GetTangent(arc, end) : startCorner;

    result.PushBack(Line(start, startCorner));
    if (isDistant)
        result.PushBack(MakeConnectingArc(arc, length, startCorner, endCorner));
    result.PushBack(Line(endCorner, end));
}

} // namespace

Contour Eliminate(const Contour& contour, double extensionLimit, DistantCorner distantCorner)
{
    Contour result;
    for (const auto& curve : vx2dContourUtils::FlattenContour(contour).GetElements())
    {
        const Arc* const arc = vxGeometryUtils::AsArc(*curve);
        if (arc == nullptr)
        {
            if (vxGeometryUtils::IsLine(*curve))
                result.PushBack(curve);
            continue;
        }
        const std::vector<Arc> pieces = SplitBeyondHalfCircle(*arc);
        const auto isDistant = [&](const Arc& piece) { return IsCornerDistant(piece, extensionLimit); };
        if (std::ranges::any_of(pieces, isDistant) && distantCorner == DistantCorner::ArcKept)
            result.PushBack(curve);
        else
            for (const Arc& piece : pieces)
                AppendTangents(piece, extensionLimit, result);
    }
    return result;
}

} // namespace cadcam::vx2dArcsEliminator
