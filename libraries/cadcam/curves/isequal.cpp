/*
 * Compares two curves by kind first and then number by number. IsEqual lets VisitPair bring out
 * the kinds, and an overload of IsSame compares their values; for contours that leads back to
 * IsEqual for the pairs of elements. A reversed match is tried only after the direct one has
 * failed.
 */
#include <cadcam/curves/isequal.h>

#include <cadcam/curves/visitgeometry.h>

#include <algorithm>

namespace cadcam
{
namespace
{

bool IsSame(const vx2dPoint<double>& a, const vx2dPoint<double>& b)
{
    return a.GetPoint() == b.GetPoint();
}

bool IsSame(const vx2dLine<double>& a, const vx2dLine<double>& b)
{
    return a.GetStartPoint() == b.GetStartPoint() && a.GetEndPoint() == b.GetEndPoint();
}

bool IsSame(const vx2dArc<double>& a, const vx2dArc<double>& b)
{
    return a.GetStartAngle() == b.GetStartAngle() && a.GetSweepAngle() == b.GetSweepAngle() &&
           a.GetRadius() == b.GetRadius() && a.GetCenter() == b.GetCenter();
}

bool IsSame(const vx2dPolyLine<double>& a, const vx2dPolyLine<double>& b)
{
    return a.GetPoints() == b.GetPoints();
}

bool IsSame(const vx2dContour<double>& a, const vx2dContour<double>& b)
{
    // IsEqual is called without ignoreDirection, so a contour can match when turned round as a
    // whole, but not with single elements turned.
    return std::ranges::equal(a.GetElements(),
                              b.GetElements(),
                              [](const auto& first, const auto& second) { return IsEqual(*first, *second); });
}

// Takes b by value because Reverse changes it; the caller's curve stays as it is.
template <class Kind>
bool IsSameBackwards(const Kind& a, Kind b)
{
    b.Reverse();
    return IsSame(a, b);
}

bool IsSameBackwards(const vx2dPoint<double>&, const vx2dPoint<double>&)
{
    return false; // they have no direction
}

} // namespace

bool IsEqual(const vx2dGeometry<double>& a, const vx2dGeometry<double>& b, bool ignoreDirection)
{
    return VisitPair(
        a,
        b,
        [&]<class Kind>(const Kind& first, const Kind& second)
        { return IsSame(first, second) || (ignoreDirection && IsSameBackwards(first, second)); },
        [](const vx2dGeometry<double>&, const vx2dGeometry<double>&) { return false; });
}

} // namespace cadcam
