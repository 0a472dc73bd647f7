#include <rovan/verification/stock/arcs.h>

#include <engines/collision/rigidframes.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace rovan
{
namespace
{

using Vector = cadcam::vxTPoint3d<double>;

constexpr double FullTurn = 2 * std::numbers::pi;

Vector GetFramePlace(const vxRigidFrame& frame)
{
    return {frame.x, frame.y, frame.z};
}

vxQuaternion GetTurn(const vxRigidFrame& frame)
{
    return {frame.qw, frame.qx, frame.qy, frame.qz};
}

vxQuaternion Invert(const vxQuaternion& turn)
{
    return {turn[0], -turn[1], -turn[2], -turn[3]};
}

/// @param axis of length 1
vxQuaternion MakeTurn(const Vector& axis, double angle)
{
    const Vector part = std::sin(angle / 2) * axis;
    return {static_cast<float>(std::cos(angle / 2)),
            static_cast<float>(part.x),
            static_cast<float>(part.y),
            static_cast<float>(part.z)};
}

/// How far it turns, the shorter way.
double GetAngle(const vxQuaternion& turn)
{
    return 2 * std::atan2(std::hypot(turn[1], turn[2], turn[3]), std::abs(turn[0]));
}

/// A part of the turn, the shorter way.
vxQuaternion TakePart(const vxQuaternion& turn, double part)
{
    const double sign = turn[0] < 0 ? -1 : 1;
    const Vector axis = {sign * turn[1], sign * turn[2], sign * turn[3]};
    const double length = GetLength(axis);
    return length > 0 ? MakeTurn(1 / length * axis, part * GetAngle(turn)) : vxQuaternion{1, 0, 0, 0};
}

Vector GetAxis(const Arc& arc)
{
    return cadcam::GetNormalized(Vector(arc.axis));
}

/// From the axis to the place, across.
Vector GetSpoke(const Arc& arc, const Vector& place)
{
    const Vector way = place - Vector(arc.centre);
    return way - Dot(way, GetAxis(arc)) * GetAxis(arc);
}

bool IsClosed(const Arc& arc, const Vector& from, const Vector& to, double tolerance)
{
    const Vector first = GetSpoke(arc, from);
    return GetLength(GetSpoke(arc, to) - first) <= tolerance * (1 + GetLength(first));
}

} // namespace

Vector RoundWay::GetPlace(double part) const
{
    const Vector spoke = std::cos(part * angle) * first + std::sin(part * angle) * Cross(axis, first);
    return start - first + part * rise * axis + (1 + part * radiusGrowth) * spoke;
}

std::optional<RoundWay> FollowArc(const Arc& arc, const Vector& from, const Vector& to, ClosedArc closed)
{
    // By how much the two ends may be unequally far from the axis; else the arc must be another one. Programmes are
    // rounded, and controls take small arcs whose radii differ by several per cent.
    constexpr double MostGrowth = 0.1;
    if (GetLength(Vector(arc.axis)) == 0) // it only says how long the move takes
        return {};
    const bool isClosed = IsClosed(arc, from, to, closed.tolerance);
    if (isClosed && closed.way == ClosedArc::Way::None)
        return {};
    const Vector axis = GetAxis(arc);
    const Vector first = GetSpoke(arc, from);
    const Vector last = GetSpoke(arc, to);
    const double growth = GetLength(last) / GetLength(first) - 1;
    if (!(std::abs(growth) <= MostGrowth))
        return {};
    const double angle = std::atan2(Dot(Cross(first, last), axis), Dot(first, last));
    return RoundWay{from,
                    axis,
                    first,
                    growth,
                    Dot(to - from, axis),
                    isClosed    ? FullTurn
                    : angle < 0 ? angle + FullTurn
                                : angle};
}

std::optional<std::vector<vxRigidFrame>> DivideArc(const Arc& arc, const vxRigidFrame& from, const vxRigidFrame& to,
                                                   ClosedArc closed)
{
    const std::optional<RoundWay> way = FollowArc(arc, GetFramePlace(from), GetFramePlace(to), closed);
    if (!way)
        return {};

    // The tool may turn with the arc, or not. What it does beside that, it does evenly.
    const vxQuaternion first = GetTurn(from);
    const vxQuaternion standing = MultiplyQuaternions(Invert(first), GetTurn(to));
    const vxQuaternion swinging =
        MultiplyQuaternions(Invert(MultiplyQuaternions(MakeTurn(way->axis, way->angle), first)), GetTurn(to));
    const bool swings =
        way->angle == FullTurn ? closed.way == ClosedArc::Way::Swinging : GetAngle(swinging) < GetAngle(standing);
    const vxQuaternion& rest = swings ? swinging : standing;

    constexpr double LargestStep = 2.1; // a full turn has three
    const int count = static_cast<int>(way->angle / LargestStep) + 1;
    std::vector<vxRigidFrame> places;
    for (int i = 1; i < count; ++i)
    {
        const double part = static_cast<double>(i) / count;
        const cadcam::vxTPoint3d<float> place(way->GetPlace(part));
        vxQuaternion turn = MultiplyQuaternions(first, TakePart(rest, part));
        if (swings)
            turn = MultiplyQuaternions(MakeTurn(way->axis, part * way->angle), turn);
        places.push_back({place.x, place.y, place.z, turn[0], turn[1], turn[2], turn[3]});
    }
    places.push_back(to);
    return places;
}

} // namespace rovan
