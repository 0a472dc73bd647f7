/*
 * Finds the constant angular and linear speed that lead from one pose to another in a unit of
 * time, and the pose at any moment between. The constructor solves for the speeds, and GetPose
 * applies them to the start for a part of the time. Both speeds belong to the outer frame, not to
 * the body.
 */
#include <engines/collision/core/Screw.h>

#include <cmath>

namespace collision
{
namespace
{

using Rotation = cadcam::vxMatrix<double, 3, 3>;

/// The axis of the rotation, as long as its angle in radians.
Vector GetRotationVector(const Rotation& r) noexcept
{
    // Through the quaternion, which stays exact for all angles.
    const double trace = r[0] + r[4] + r[8];
    // Both w and axis are the quaternion times one common factor, which the angle doesn't depend
    // on. The branches keep that factor away from 0: for half a turn about x the trace is -1, w is
    // 0 and the axis (4, 0, 0), which gives π.
    double w = 0;
    Vector axis;
    if (trace > 0)
    {
        w = 1 + trace;
        axis = {r[7] - r[5], r[2] - r[6], r[3] - r[1]};
    }
    else if (r[0] >= r[4] && r[0] >= r[8])
    {
        w = r[7] - r[5];
        axis = {1 + r[0] - r[4] - r[8], r[1] + r[3], r[2] + r[6]};
    }
    else if (r[4] >= r[8])
    {
        w = r[2] - r[6];
        axis = {r[1] + r[3], 1 - r[0] + r[4] - r[8], r[5] + r[7]};
    }
    else
    {
        w = r[3] - r[1];
        axis = {r[2] + r[6], r[5] + r[7], 1 - r[0] - r[4] + r[8]};
    }
    const double length = GetLength(axis);
    if (length == 0)
        return {};
    // A quaternion and its negative are the same rotation, so a negative w is turned round to get
    // the shorter way: length 1 and w -1 give -π/2 instead of 3π/2.
    const double angle = w < 0 ? -2 * std::atan2(length, -w) : 2 * std::atan2(length, w);
    return angle / length * axis;
}

} // namespace

Screw::Screw(const Pose& from, const Pose& to) noexcept : m_start(from), m_end(to)
{
    if (from == to)
        return;
    const Pose change = Combine(to, GetInverse(from));
    m_angular = GetRotationVector(change.rotation);
    // The end of the motion is exp(1) of its speeds, so the linear speed is what is left when the turn is taken back.
    const double angle = GetLength(m_angular);
    const Vector turned = Cross(m_angular, change.position);
    // Near 0 the closed form loses its digits and ends in 0 / 0, so its series takes over, which
    // begins with 1/12.
    const double factor =
        angle < 1e-3 ? 1.0 / 12 + angle * angle / 720 : (1 - angle / 2 / std::tan(angle / 2)) / (angle * angle);
    m_linear = change.position - 0.5 * turned + factor * Cross(m_angular, turned);
}

double Screw::GetGreatestSpeed(const Ball& ball) const noexcept
{
    return GetLength(Cross(m_angular, m_start.Place(ball.centre)) + m_linear) + GetLength(m_angular) * ball.radius;
}

Screw Screw::GetMoved(const Vector& within) const noexcept
{
    // The speeds hold for every point in the outer frame, so only the two positions change.
    Screw moved = *this;
    moved.m_start.position = m_start.Place(within);
    moved.m_end.position = m_end.Place(within);
    return moved;
}

Pose Screw::GetPose(double time) const noexcept
{
    // The ends are given back exactly as they came in, without rounding, and times outside are
    // held to them.
    if (time <= 0)
        return m_start;
    if (time >= 1)
        return m_end;
    const Vector w = time * m_angular;
    const Vector v = time * m_linear;
    const double angle = GetLength(w);
    const double squared = angle * angle;
    // For small angles these are series again, with the limits 1, 1/2 and 1/6, since the quotients
    // would divide by almost nothing.
    const double a = angle < 1e-3 ? 1 - squared / 6 : std::sin(angle) / angle;
    const double b = angle < 1e-3 ? 0.5 - squared / 24 : (1 - std::cos(angle)) / squared;
    const double c = angle < 1e-3 ? 1.0 / 6 - squared / 120 : (1 - a) / squared;
    const auto turn = [&](const Vector& x)
    {
        const Vector across = Cross(w, x);
        return x + a * across + b * Cross(w, across);
    };
    const Vector across = Cross(w, v);
    Pose pose;
    pose.position = turn(m_start.position) + v + b * across + c * Cross(w, across);
    const Rotation& r = m_start.rotation;
    // The columns are directions, so they are turned but not moved along.
    for (std::size_t column = 0; column < 3; ++column)
    {
        const Vector axis = turn({r(0, column), r(1, column), r(2, column)});
        pose.rotation(0, column) = axis.x;
        pose.rotation(1, column) = axis.y;
        pose.rotation(2, column) = axis.z;
    }
    return pose;
}

} // namespace collision
