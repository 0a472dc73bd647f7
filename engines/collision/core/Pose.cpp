#include <engines/collision/core/Pose.h>

namespace collision
{

namespace
{

/// Two rotations that are an angle apart: 8 sin²(angle / 2), which is the sum of the squares by which they differ.
double GetSquaredChange(const Pose& from, const Pose& to) noexcept
{
    double squares = 0;
    for (std::size_t i = 0; i < 9; ++i)
        squares += (to.rotation[i] - from.rotation[i]) * (to.rotation[i] - from.rotation[i]);
    return squares;
}

} // namespace

double GetLongestWay(const Pose& from, const Pose& to, const Ball& ball) noexcept
{
    return GetLength(to.Place(ball.centre) - from.Place(ball.centre)) +
           std::sqrt(GetSquaredChange(from, to) / 2) * ball.radius;
}

double GetLongestArc(const Pose& from, const Pose& to, const Ball& ball) noexcept
{
    // An arc is longer than its chord by x / sin x for half its angle x: below 1 + sin² x / 4 for small ones, and π / 2
    // at most.
    const double squaredSine = GetSquaredChange(from, to) / 8;
    const double stretch = squaredSine < 0.1 ? 1 + squaredSine / 4 : 1.5708;
    return stretch * GetLongestWay(from, to, ball);
}

Pose Combine(const Pose& outer, const Pose& inner) noexcept
{
    return {cadcam::vxMatrix<double, 3, 3>::Multiply(outer.rotation, inner.rotation), outer.Place(inner.position)};
}

Pose GetInverse(const Pose& pose) noexcept
{
    Pose inverse = pose;
    inverse.rotation.Transpose();
    inverse.position = -pose.TurnBack(pose.position);
    return inverse;
}

} // namespace collision
