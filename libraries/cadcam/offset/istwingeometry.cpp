/*
 * Compares two curves by kind, then by the points that fix their course, with a tolerance that
 * grows with their size. IsTwinGeometry picks the comparison for the pair, and for contours it is
 * called again for each pair of elements, so nested contours work too.
 */
#include <cadcam/offset/istwingeometry.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

// One tolerance for a pair of curves, taken from the larger of their scales, so the order of the
// two doesn't matter. Points are compared axis by axis.
class Comparison
{
public:
    template <class Kind>
    Comparison(const Kind& a, const Kind& b) : m_tolerance(RelativeRounding * std::max(GetScale(a), GetScale(b)))
    {
    }

    [[nodiscard]] bool AreNear(const Point& a, const Point& b) const noexcept
    {
        return std::abs(a.x - b.x) <= m_tolerance && std::abs(a.y - b.y) <= m_tolerance;
    }

private:
    double m_tolerance;
};

// Starts are compared with starts and ends with ends, so a line and its reverse are no twins.
bool AreTwins(const Line& a, const Line& b)
{
    const Comparison comparison(a, b);
    return comparison.AreNear(a.GetStartPoint(), b.GetStartPoint()) &&
           comparison.AreNear(a.GetEndPoint(), b.GetEndPoint());
}

bool AreTwins(const Arc& a, const Arc& b)
{
    const Comparison comparison(a, b);
    // Two arcs can share both ends and still differ: from (1, 0) to (-1, 0) one may pass above the
    // centre and the other below. The middle tells them apart.
    const auto getMiddle = [](const Arc& arc)
    { return arc.GetPointAtAngle(arc.GetStartAngle() + arc.GetSweepAngle() / 2); };
    // Full circles with the same start also share their middle, so only the sign of the sweep
    // shows which way they run.
    const auto getSign = [](const Arc& arc) { return (arc.GetSweepAngle() > 0) - (arc.GetSweepAngle() < 0); };
    return comparison.AreNear(a.GetStartPoint(), b.GetStartPoint()) &&
           comparison.AreNear(a.GetEndPoint(), b.GetEndPoint()) && comparison.AreNear(getMiddle(a), getMiddle(b)) &&
           getSign(a) == getSign(b);
}

bool AreTwins(const Contour& a, const Contour& b)
{
    // Contours with different numbers of elements are unequal, and the same elements from another
    // starting point are too.
    return std::ranges::equal(a.GetElements(),
                              b.GetElements(),
                              [](const auto& elementOfA, const auto& elementOfB)
                              { return IsTwinGeometry(*elementOfA, *elementOfB); });
}

} // namespace

bool IsTwinGeometry(const vx2dGeometry<double>& a, const vx2dGeometry<double>& b)
{
    return VisitPair(
        a,
        b,
        []<class First, class Second>(const First& first, const Second& second)
            requires(!std::same_as<First, vx2dPolyLine<double>> && !std::same_as<Second, vx2dPolyLine<double>>)
        {
            // Curves of different kinds are no twins, even if they nearly cover each other.
            if constexpr (std::same_as<First, Second> && !std::same_as<First, vx2dPoint<double>>)
                return AreTwins(first, second);
            else
                return false;
        });
}

} // namespace cadcam
