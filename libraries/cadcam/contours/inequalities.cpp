/*
 * Turns conditions on one number into the set of numbers that meet them. The inequalities find
 * where their expression is zero and pick the side by its signs; the radius limit takes such roots
 * as the ends of a single interval. Bounds found this way are included, and sides without a bound
 * stop at the ends of WholeLine.
 */
#include <cadcam/contours/inequalities.h>

#include <cadcam/curves/meeting/quadratic.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

using vxIsIntersect::QuadraticRoots;

vxIsIntersect::QuadraticSolution Solve(double a, double b, double c) noexcept
{
    return vxIsIntersect::SolveQuadratic(
        {.a = a, .b = b, .c = c, .absoluteError = 0, .relativeError = RelativeRounding});
}

IntervalSet GetNumbersFrom(double lower)
{
    return Interval{lower, WholeLine.upper};
}

IntervalSet GetNumbersUpTo(double upper)
{
    return Interval{WholeLine.lower, upper};
}

IntervalSet GetAllIf(bool isTrue)
{
    return isTrue ? IntervalSet(WholeLine) : IntervalSet();
}

} // namespace

IntervalSet SolveSquareInequality(double a, double b, double c)
{
    const auto [kind, x1, x2] = Solve(a, b, c);
    const auto [low, high] = std::minmax({x1, x2});
    switch (kind)
    {
    case QuadraticRoots::TwoRoots:
    {
        // A parabola that opens downwards is positive between its roots: -x^2 + 4 gives [-2, 2],
        // while x^2 - 4 gives what lies outside, with both roots.
        if (a <= 0)
            return Interval{low, high};
        IntervalSet outside = GetNumbersUpTo(low);
        outside.Unite(GetNumbersFrom(high));
        return outside;
    }
    case QuadraticRoots::DoubleRoot:
        // Without a square term the one root is that of a line: 2x - 6 holds from 3 upwards.
        // Otherwise the parabola only touches zero there.
        if (std::abs(a) <= Rounding)
            return b > 0 ? GetNumbersFrom(x1) : GetNumbersUpTo(x1);
        return a > 0 ? WholeLine : Interval{x1, x1};
    case QuadraticRoots::AnyValue:
        return WholeLine;
    case QuadraticRoots::NoRealRoots:
    case QuadraticRoots::NoSolution:
        break;
    }
    // Without a root the sign is the same everywhere, so the value at x = 0, which is c, decides.
    return GetAllIf(c >= 0);
}

IntervalSet SolveLinearInequality(double k, double m)
{
    if (std::abs(k) <= Rounding)
        return GetAllIf(m >= 0);
    return k > 0 ? GetNumbersFrom(-m / k) : GetNumbersUpTo(-m / k);
}

Interval RadiusLimitParameters(const vxTPoint2d<double>& centre, const vxTPoint2d<double>& start,
                               const vxTPoint2d<double>& direction, double distance)
{
    const vxTPoint2d<double> arm = start - centre;
    // With the start within the distance the last term isn't positive, so the roots lie on both
    // sides of t = 0 or on it.
    const auto solution =
        Solve(GetSquaredLength(direction), 2 * Dot(arm, direction), GetSquaredLength(arm) - distance * distance);
    const auto [low, high] = std::minmax({solution.x1, solution.x2});
    return {low, high};
}

} // namespace cadcam
