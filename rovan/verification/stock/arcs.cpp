#include <rovan/verification/stock/arcs.h>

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

/// The tool's way as seen from the arc's axis.
struct RoundWay
{
    Vector axis;
    Vector first;            ///< from the axis to the start, across
    double radiusGrowth = 0; ///< as a part of the first one
    double rise = 0;
    double angle = 0;
};

/// @returns nothing when the two ends aren't equally far from the axis, as nearly as programmes are rounded
std::optional<RoundWay> FindRoundWay(const Arc& arc, const Vector& from, const Vector& to, bool isClosed)
{
    constexpr double Rounding = 0.01;
    const Vector axis = GetAxis(arc);
    const Vector first = GetSpoke(arc, from);
    const Vector last = GetSpoke(arc, to);
    const double growth = GetLength(last) / GetLength(first) - 1;
    if (!(std::abs(growth) <= Rounding))
        return {};
    const double angle = std::atan2(Dot(Cross(first, last), axis), Dot(first, last));
    return RoundWay{axis,
                    first,
                    growth,
                    Dot(to - from, axis),
                    isClosed    ? FullTurn
                    : angle < 0 ? angle + FullTurn
                                : angle};
}

bool IsClosed(const Arc& arc, const Vector& from, const Vector& to, double tolerance)
{
    const Vector first = GetSpoke(arc, from);
    return GetLength(GetSpoke(arc, to) - first) <= tolerance * (1 + GetLength(first));
}

} // namespace

std::optional<std::vector<vxRigidFrame>> DivideArc(const Arc& arc, const vxRigidFrame& from, const vxRigidFrame& to,
                                                   ClosedArc closed)
{
    const Vector start = GetFramePlace(from);
    const bool isClosed = IsClosed(arc, start, GetFramePlace(to), closed.tolerance);
    if (isClosed && closed.way == ClosedArc::Way::None)
        return {};
    const std::optional<RoundWay> way = FindRoundWay(arc, start, GetFramePlace(to), isClosed);
    if (!way)
        return {};

    // The tool may turn with the arc, or not. What it does beside that, it does evenly.
    const vxQuaternion first = GetTurn(from);
    const vxQuaternion standing = MultiplyQuaternions(Invert(first), GetTurn(to));
    const vxQuaternion swinging =
        MultiplyQuaternions(Invert(MultiplyQuaternions(MakeTurn(way->axis, way->angle), first)), GetTurn(to));
    const bool swings = isClosed ? closed.way == ClosedArc::Way::Swinging : GetAngle(swinging) < GetAngle(standing);
    const vxQuaternion& rest = swings ? swinging : standing;

    constexpr double LargestStep = 2.1; // a full turn has three
    const int count = static_cast<int>(way->angle / LargestStep) + 1;
    const Vector across = Cross(way->axis, way->first);
    std::vector<vxRigidFrame> places;
    for (int i = 1; i < count; ++i)
    {
        const double part = static_cast<double>(i) / count;
        const double angle = part * way->angle;
        const Vector spoke = (1 + part * way->radiusGrowth) * (std::cos(angle) * way->first + std::sin(angle) * across);
        const cadcam::vxTPoint3d<float> place(start - way->first + part * way->rise * way->axis + spoke);
        vxQuaternion turn = MultiplyQuaternions(first, TakePart(rest, part));
        if (swings)
            turn = MultiplyQuaternions(MakeTurn(way->axis, angle), turn);
        places.push_back({place.x, place.y, place.z, turn[0], turn[1], turn[2], turn[3]});
    }
    places.push_back(to);
    return places;
}

} // namespace rovan
