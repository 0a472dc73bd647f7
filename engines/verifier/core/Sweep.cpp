#include <engines/verifier/core/Sweep.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace verifier
{
namespace
{

/// A tilting sweep turns by no more than this, so that its axis moves nearly straight.
constexpr double LargestTurn = 0.02;

using cadcam::GetNormalized;
using Pose = Motion::Pose;

/// A unit vector across the axis, along the direction as far as that goes.
Vector GetAcross(const Vector& axis, const Vector& direction)
{
    const Vector across = direction - Dot(direction, axis) * axis;
    if (GetLength(across) > 1e-9)
        return GetNormalized(across);
    const Vector other = std::abs(axis.x) < 0.7 ? Vector{1, 0, 0} : Vector{0, 1, 0};
    return GetNormalized(other - Dot(other, axis) * axis);
}

Vector GetAxis(const vxRigidFrame& frame, std::size_t axis = 2)
{
    const double w = frame.qw;
    const double x = frame.qx;
    const double y = frame.qy;
    const double z = frame.qz;
    if (axis == 0)
        return GetNormalized(Vector{w * w + x * x - y * y - z * z, 2 * (x * y + w * z), 2 * (x * z - w * y)});
    return GetNormalized(Vector{2 * (x * z + w * y), 2 * (y * z - w * x), w * w - x * x - y * y + z * z});
}

cadcam::BoundingBox<Vector> GetBox(const ConvexOutline& body, const Pose& from, const Pose& to)
{
    cadcam::BoundingBox<Vector> box;
    for (const Pose& pose : {from, to})
        for (const double height : {body.bottom, body.top})
            box.Extend(pose.tip + height * pose.axis);
    // Halfway, the ends of a turning tool lie outside the box by a hair.
    const double reach = std::max(std::abs(body.bottom), std::abs(body.top));
    const double bulge = GetLength(to.axis - from.axis) * LargestTurn * reach / 4;
    for (const auto axis : cadcam::Axes<Vector>)
    {
        const auto getSpread = [&](const Pose& pose)
        { return std::sqrt(std::max(0.0, 1 - pose.axis.*axis * pose.axis.*axis)); };
        const double margin =
            body.radius * std::min(1.0, std::max(getSpread(from), getSpread(to)) + LargestTurn) + bulge;
        box.min.*axis -= margin;
        box.max.*axis += margin;
    }
    return box;
}

bool IsBall(const LocalSweep& sweep) noexcept
{
    if (sweep.isTilting || sweep.turningAxis != TurningAxis::None || sweep.lines.size() != 1 || sweep.arcs.size() != 1)
        return false;
    constexpr float rounding = 1e-6F;
    const ConvexOutline::Line& flank = sweep.lines.front();
    const ConvexOutline::Arc& end = sweep.arcs.front();
    return flank.normal.height == 0 && end.centre.radius == 0 && end.radius == flank.offset &&
           std::abs(end.firstNormal.radius) < rounding && std::abs(end.lastNormal.height) < rounding;
}

/// The distance changes by normal.radius * way.x * (part of the radius that lies along the way), less what the rise
/// takes away. It is least where both are equal.
LineTiming GetTiming(const ConvexOutline::Direction& normal, const Vector& way) noexcept
{
    const double outwards = normal.radius * way.x;
    const double upwards = normal.height * way.z;
    if (outwards <= std::abs(upwards) * (1 + 1e-6))
        return {0, true, upwards > 0 ? 1.0F : 0.0F};
    const double part = upwards / outwards;
    return {static_cast<float>(part / std::sqrt(1 - part * part)), false, 0};
}

} // namespace

Motion::Motion(const vxRigidFrame& from, const vxRigidFrame& to)
    : m_start{from.x, from.y, from.z}, m_way(Vector{to.x, to.y, to.z} - m_start), m_startAxis(GetAxis(from))
{
    if (GetLength(GetAxis(to) - m_startAxis) < 1e-7)
        return;
    // The rotation to * from^-1.
    const double side =
        double(from.qw) * to.qw + double(from.qx) * to.qx + double(from.qy) * to.qy + double(from.qz) * to.qz;
    const double sign = side < 0 ? -1 : 1;
    const Vector a = {from.qx, from.qy, from.qz};
    const Vector b = {to.qx, to.qy, to.qz};
    const Vector turn = sign * (from.qw * b - to.qw * a - Cross(b, a));
    m_angle = 2 * std::atan2(GetLength(turn), sign * side);
    m_pivot = GetNormalized(turn);
}

int Motion::CountSteps() const
{
    const double turn = m_angle * GetLength(Cross(m_pivot, m_startAxis));
    return std::max(1, static_cast<int>(std::ceil(turn / LargestTurn)));
}

Pose Motion::GetPose(double time) const
{
    const double angle = time * m_angle;
    const Vector along = Dot(m_pivot, m_startAxis) * m_pivot;
    const Vector across = m_startAxis - along;
    return {m_start + time * m_way, along + std::cos(angle) * across + std::sin(angle) * Cross(m_pivot, m_startAxis)};
}

Sweep MakeSweep(const ConvexOutline& body, const Pose& from, const Pose& to, std::uint32_t cause)
{
    const Vector way = to.tip - from.tip;
    const Vector tilt = to.axis - from.axis;
    const bool isTilting = GetLength(tilt) > 0;
    const Vector axis = isTilting ? GetNormalized(from.axis + to.axis) : from.axis;
    const Vector x = GetAcross(axis, way);
    const Vector y = Cross(axis, x);

    Sweep sweep = {&body, cause, {x, y, axis}, from.tip, {Dot(way, x), Dot(way, y), Dot(way, axis)}, {}, {}};
    // What is left by rounding would keep level moves from being exactly level.
    const double rounding = 1e-7 * (1 + GetLength(way));
    for (const auto coordinate : cadcam::Axes<Vector>)
        if (std::abs(sweep.way.*coordinate) < rounding)
            sweep.way.*coordinate = 0;
    if (isTilting)
        sweep.tilt = {Dot(tilt, x), Dot(tilt, y), 0};
    sweep.box = GetBox(body, from, to);
    return sweep;
}

void AppendSweeps(std::vector<Sweep>& sweeps, std::span<const ConvexOutline> bodies, const Motion& motion,
                  std::uint32_t cause)
{
    const int count = motion.CountSteps();
    for (int i = 0; i < count; ++i)
    {
        const Pose start = motion.GetPose(static_cast<double>(i) / count);
        const Pose end = motion.GetPose(static_cast<double>(i + 1) / count);
        for (const ConvexOutline& body : bodies)
            sweeps.push_back(MakeSweep(body, start, end, cause));
    }
}

Vector Fold(const Vector& place, TurningAxis axis) noexcept
{
    const auto first = static_cast<std::size_t>(axis);
    const auto get = [&](std::size_t i) { return place.*cadcam::Axes<Vector>[(first + i) % 3]; };
    return {get(0), std::hypot(get(1), get(2)), 0};
}

void AppendTurnedSweeps(std::vector<Sweep>& sweeps, std::span<const ConvexOutline> shapes, const vxRigidFrame& from,
                        const vxRigidFrame& to, TurningAxis axis, std::uint32_t cause)
{
    constexpr double rounding = 1e-4;
    const auto fail = []
    { throw misc::vxException(0, u"Turning is only implemented for tools that stay in a plane through the axis"); };
    const Vector x = GetAxis(from, 0);
    const Vector z = GetAxis(from, 2);
    if (GetLength(GetAxis(to, 0) - x) > rounding || GetLength(GetAxis(to, 2) - z) > rounding)
        fail();
    Vector along;
    along.*cadcam::Axes<Vector>[static_cast<std::size_t>(axis)] = 1;
    const Vector start = {from.x, from.y, from.z};
    const Vector end = {to.x, to.y, to.z};
    const Vector across = Cross(z, x);
    const double size = 1 + GetLength(start) + GetLength(end);
    if (std::abs(Dot(across, along)) > rounding || std::abs(Dot(start, across)) > rounding * size ||
        std::abs(Dot(end, across)) > rounding * size)
        fail();

    for (const double side : {1.0, -1.0})
    {
        const Vector outwards = side * Cross(across, along);
        const auto toPlane = [&](const Vector& vector) { return Vector{Dot(vector, along), Dot(vector, outwards), 0}; };
        const std::array<Vector, 3> axes = {toPlane(x), {0, 0, 1}, toPlane(z)};
        const Vector way = toPlane(end - start);
        for (const ConvexOutline& shape : shapes)
        {
            Sweep sweep = {&shape, cause, axes, toPlane(start), {Dot(way, axes[0]), 0, Dot(way, axes[2])}, {}, {}};
            sweep.turningAxis = axis;
            for (const double width : {-shape.radius, shape.radius})
                for (const double height : {shape.bottom, shape.top})
                    for (const Vector& tip : {toPlane(start), toPlane(end)})
                        sweep.box.Extend(tip + width * axes[0] + height * axes[2]);
            if (sweep.box.max.y > 0)
                sweeps.push_back(sweep);
        }
    }
}

LocalSweep::LocalSweep(const Sweep& sweep, const Vector& place, double radius)
    : lines(sweep.outline->lines),
      arcs(sweep.outline->arcs),
      cause(sweep.cause),
      question(sweep.question),
      reach(sweep.reach),
      isTilting(sweep.IsTilting()),
      isLevel(!isTilting && !sweep.IsTurned() && sweep.way.z == 0),
      turningAxis(sweep.turningAxis),
      fromAxis{}
{
    const Vector seen = sweep.IsTurned() ? Fold(place, turningAxis) : place;
    const Vector toPlace = seen - sweep.start;
    Vector fromTip = {Dot(toPlace, sweep.axes[0]), Dot(toPlace, sweep.axes[1]), Dot(toPlace, sweep.axes[2])};
    Vector localWay = sweep.way;

    const double length = GetLength(sweep.way);
    const double reach =
        std::hypot(std::max(std::abs(sweep.outline->bottom), std::abs(sweep.outline->top)), sweep.outline->radius) +
        radius + sweep.reach;
    if (!isTilting && length > 2 * reach)
    {
        const double nearest = Dot(fromTip, sweep.way) / length;
        const double first = std::clamp((nearest - reach) / length, 0.0, 1.0);
        const double last = std::clamp((nearest + reach) / length, 0.0, 1.0);
        fromTip = fromTip - first * sweep.way;
        localWay = (last - first) * sweep.way;
    }

    for (std::size_t i = 0; i < 3; ++i)
        axes[i] = {static_cast<float>(sweep.axes[i].x),
                   static_cast<float>(sweep.axes[i].y),
                   static_cast<float>(sweep.axes[i].z)};
    if (sweep.IsTurned())
    {
        // Distances from the axis are told as they are, not from the place.
        fromTip = fromTip - seen.y * Vector{sweep.axes[0].y, sweep.axes[1].y, sweep.axes[2].y};
        for (std::size_t i = 0; i < 2; ++i)
            fromAxis[i] =
                static_cast<float>(place.*cadcam::Axes<Vector>[(static_cast<std::size_t>(turningAxis) + 1 + i) % 3]);
    }
    origin = {static_cast<float>(fromTip.x), static_cast<float>(fromTip.y), static_cast<float>(fromTip.z)};
    way = {static_cast<float>(localWay.x), static_cast<float>(localWay.y), static_cast<float>(localWay.z)};
    tilt = {static_cast<float>(sweep.tilt.x), static_cast<float>(sweep.tilt.y)};

    const double angle = GetLength(sweep.tilt);
    turn = static_cast<float>(angle);
    bend = static_cast<float>(angle * angle * (GetLength(fromTip) + radius) / 2 + angle * length);

    const double highest = fromTip.z - std::min(0.0, localWay.z) + radius + angle * (GetLength(fromTip) + radius);
    if (sweep.outline->hasFlatTop && highest < sweep.outline->top)
    {
        lines = lines.first(lines.size() - 1);
        arcs = arcs.first(arcs.size() - 1);
    }
    isBall = IsBall(*this);
    hasTwoLines = lines.size() == 2 && lines[0].normal.radius < lines[1].normal.radius && !isLevel && !isTilting &&
                  !sweep.IsTurned();
    if (hasTwoLines)
        for (std::size_t i = 0; i < timings.size(); ++i)
            timings[i] = GetTiming(lines[i].normal, localWay);
}

float LocalSweep::GetBend(const std::array<float, 3>& middle, float radius) const noexcept
{
    const float tilting = bend + turn * radius;
    if (turningAxis == TurningAxis::None)
        return tilting;
    // The distance from the axis grows faster than its tangent tells, but never by more than twice the radius.
    const auto axis = static_cast<std::size_t>(turningAxis);
    const float distance =
        std::hypot(fromAxis[0] + middle[(axis + 1) % 3], fromAxis[1] + middle[(axis + 2) % 3]) - radius;
    return tilting + (distance > radius ? radius * radius / (2 * distance) : 2 * radius);
}

}
