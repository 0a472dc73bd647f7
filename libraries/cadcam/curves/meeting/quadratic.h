#pragma once

namespace cadcam::vxIsIntersect
{

/// The equation a x^2 + b x + c = 0. When its numbers aren't exact, two roots that may be one count as one.
struct Quadratic
{
    double a = 0;
    double b = 0;
    double c = 0;
    double absoluteError = 0; ///< of each number
    double relativeError = 0;
};

enum class QuadraticRoots
{
    TwoRoots = 0,
    NoRealRoots = 1,
    DoubleRoot = 2, ///< or the only one of a line
    AnyValue = 3,   ///< 0 = 0
    NoSolution = 4, ///< such as 0 = 1
};

struct QuadraticSolution
{
    QuadraticRoots kind;
    double x1 = 0;
    double x2 = 0; ///< the same as the first unless there are two roots
};

[[nodiscard]] QuadraticSolution SolveQuadratic(const Quadratic& equation) noexcept;

} // namespace cadcam::vxIsIntersect
