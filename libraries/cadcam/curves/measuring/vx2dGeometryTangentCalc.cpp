/*
 * Finds the direction of a curve at a parameter by sending it to the calculation for its kind.
 * Lines and polylines answer with the difference of two points, arcs with the arm from the centre
 * turned by a quarter. A contour looks up the element at that share of its length and asks the
 * same entry function again, so contours may be nested.
 */
#include <cadcam/curves/measuring/vx2dGeometryTangentCalc.h>

#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/core/vxRangeException.h>
#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <algorithm>
#include <cmath>

namespace cadcam::vx2dGeometryTangentCalc
{
namespace
{

using Point = vxTPoint2d<double>;

bool IsNear(double parameter, double other) noexcept
{
    return std::abs(parameter - other) <= Rounding;
}

Point GetDirectionFromCentre(const vx2dArc<double>& arc, double parameter)
{
    const Point toStart = arc.GetStartPoint() - arc.GetCenter();
    if (IsNear(parameter, 1))
        return arc.GetEndPoint() - arc.GetCenter();
    if (IsNear(parameter, 0))
        return toStart;
    const auto [sine, cosine] = misc::FastSinCos(arc.GetSweepAngle() * parameter * misc::RadiansPerDegree);
    // The arm to the start, turned by the part of the sweep passed so far. Here it has length 1,
    // while the two ends above give it the length of the radius.
    return GetNormalized(Point{toStart.x * cosine - toStart.y * sine, toStart.x * sine + toStart.y * cosine});
}

Point GetArcDirection(const vx2dArc<double>& arc, double parameter)
{
    const Point outwards = GetDirectionFromCentre(arc, parameter);
    // A quarter turn to the left: the arm (1, 0) gives (0, 1), and a clockwise arc runs along (0,
    // -1) there.
    const Point counterClockwise{-outwards.y, outwards.x};
    return arc.IsClockwise() ? -counterClockwise : counterClockwise;
}

Point GetPolyLineDirection(const vx2dPolyLine<double>& polyLine, double parameter)
{
    constexpr std::u16string_view Operation = u"cadcam::vx2dGeometryTangentCalc<double>::vxDirectionCalcVisitor::Visit";
    const std::vector<Point>& points = polyLine.GetPoints();
    if (points.size() < 2)
        ThrowAt(Operation, u"Can't determine tangent for empty polyline");
    if (IsNear(parameter, 0))
        return points[1] - points[0];
    if (IsNear(parameter, 1))
        return points.back() - points[points.size() - 2];
    ThrowAt(Operation, u"Custom parameter direction is not implemented!");
}

Point GetContourDirection(const vx2dContour<double>& contour, double parameter)
{
    const auto& elements = contour.GetElements();
    if (elements.empty())
        throw misc::vxException(0, u"Can't determine tangent for empty contour");
    if (IsNear(parameter, 0))
        return GetDirection(*elements.front(), 0);
    if (IsNear(parameter, 1))
        return GetDirection(*elements.back(), 1);

    // With elements of length 2 and 6 and the parameter 0.5, 4 is left to go. The first element
    // takes 2 of it, so the second is asked at 2 / 6.
    double rest = contour.GetLength() * parameter;
    for (const auto& element : elements)
    {
        const double length = element->GetLength();
        // At a joint the earlier element answers, with the direction at its end. An element
        // without length is asked at 0, which avoids dividing by zero. A polyline reached between
        // its ends throws.
        if (length >= rest - Rounding)
            return GetDirection(*element, length > 0 ? std::clamp(rest / length, 0.0, 1.0) : 0);
        rest -= length;
    }
    throw misc::vxException(0, u"Can't reach geometry with needed param");
}

} // namespace

Point GetDirection(const vx2dGeometry<double>& curve, double parameter)
{
    // Written as a negation so that a parameter that is no number is refused as well.
    if (!(parameter >= 0 && parameter <= 1))
        throw misc::vxRangeException<double>(0, 1, parameter, 0);
    return VisitGeometry(
        curve,
        [](const vx2dLine<double>& line) { return line.GetEndPoint() - line.GetStartPoint(); },
        [&](const vx2dArc<double>& arc) { return GetArcDirection(arc, parameter); },
        [&](const vx2dPolyLine<double>& polyLine) { return GetPolyLineDirection(polyLine, parameter); },
        [&](const vx2dContour<double>& contour) { return GetContourDirection(contour, parameter); });
}

} // namespace cadcam::vx2dGeometryTangentCalc
