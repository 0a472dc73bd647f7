/*
 * Solves a x^2 + b x + c = 0 for inexact numbers. Cases with a zero coefficient are settled first,
 * so that the general formula may divide by a and by q. There the discriminant is compared with
 * its own possible error before its sign is read, so that a slightly negative one still gives a
 * double root.
 */
#include <cadcam/curves/meeting/quadratic.h>

#include <algorithm>
#include <cmath>

namespace cadcam::vxIsIntersect
{
namespace
{

/// How far the difference of b^2 and 4ac may be from the truth.
double GetDiscriminantError(const Quadratic& equation, double bb, double ac4) noexcept
{
    const auto& [a, b, c, absolute, relative] = equation;
    // An error e in each number shifts b^2 by up to 2|b|e + e^2 and 4ac by up to 4(|a| + |c|)e +
    // 4e^2, which add up to this.
    const double fromAbsolute =
        (2 * std::abs(b) + 4 * std::abs(a) + 4 * std::abs(c)) * absolute + 5 * absolute * absolute;
    const double fromRelative = (std::abs(ac4) + bb) * (relative * relative + 2 * relative);
    return std::max({0.0, fromAbsolute, fromRelative});
}

QuadraticSolution MakeDoubleRoot(double x) noexcept
{
    return {QuadraticRoots::DoubleRoot, x, x};
}

QuadraticSolution SolveWithoutLinearTerm(double a, double c) noexcept
{
    if (c == 0)
        return MakeDoubleRoot(0);
    const double square = -(c / a);
    if (square < 0)
        return {QuadraticRoots::NoRealRoots};
    return {QuadraticRoots::TwoRoots, std::sqrt(square), -std::sqrt(square)};
}

} // namespace

QuadraticSolution SolveQuadratic(const Quadratic& equation) noexcept
{
    const double a = equation.a;
    const double b = equation.b;
    const double c = equation.c;
    if (a == 0 && b == 0)
        return {c == 0 ? QuadraticRoots::AnyValue : QuadraticRoots::NoSolution};
    if (a == 0)
        return MakeDoubleRoot(-(c / b));
    if (b == 0)
        return SolveWithoutLinearTerm(a, c);
    if (c == 0)
        return {QuadraticRoots::TwoRoots, -(b / a), 0};

    const double ac4 = a * 4 * c;
    const double discriminant = b * b - ac4;
    if (std::abs(discriminant) <= GetDiscriminantError(equation, b * b, ac4))
        return MakeDoubleRoot(b / (a * -2));
    if (discriminant < 0)
        return {QuadraticRoots::NoRealRoots};

    // Both terms of the sum have the same sign, so that nothing is lost; the other root follows from the product.
    const double q = (b + std::copysign(std::sqrt(discriminant), b)) * -0.5;
    // x^2 - 5x + 6 has the discriminant 1, so q = 3, x1 = 3 and x2 = 6 / 3 = 2.
    const double x1 = q / a;
    const double x2 = c / q;
    return {x1 == x2 ? QuadraticRoots::DoubleRoot : QuadraticRoots::TwoRoots, x1, x2};
}

} // namespace cadcam::vxIsIntersect
