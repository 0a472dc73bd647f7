/*
 * Cuts the motion of a tool into sweeps, pieces short enough that its bodies move nearly straight,
 * each with axes, a way and a box. Motion turns two frames into a straight way of the tip and a
 * steady turn, and tells how many steps that takes. For a stock that turns about a line, shapes
 * are instead seen in the plane of height along the line and distance from it. LocalSweep prepares
 * a sweep for the surroundings of one place and picks out simple cases. Sweeps point to outlines
 * and solids they do not own, which must outlive them.
 */
#include <engines/verifier/core/Sweep.h>

#include <engines/collision/core/Tree.h>
#include <engines/verifier/core/foldplate.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace verifier
{
namespace
{

/// A tilting sweep turns by no more than this, so that its axis moves nearly straight.
constexpr double LargestTurn = 0.02;

/// While a tool plunges and tilts, its side bulges where it passes a place. A sweep does so by no more than this
/// length, so that it can be taken for convex.
constexpr double LargestBulge = 0.001;

constexpr double Still = 1e-7; ///< axes that differ by less are the same

constexpr double LargestLean = 1e-4; ///< of a tool that is still taken to lie along the line of a turning stock

using cadcam::GetNormalized;
using Pose = Motion::Pose;

/// A unit vector across the axis, along the direction as far as that goes.
Vector GetAcross(const Vector& axis, const Vector& direction)
{
    const Vector across = direction - Dot(direction, axis) * axis;
    if (GetLength(across) > 1e-9)
        return GetNormalized(across);
    // The direction runs along the axis or is 0, so any vector across will do. X is taken unless
    // the axis lies close to it, then Y; either way enough is left after the projection to
    // normalize.
    const Vector other = std::abs(axis.x) < 0.7 ? Vector{1, 0, 0} : Vector{0, 1, 0};
    return GetNormalized(other - Dot(other, axis) * axis);
}

// The first column of the frame's rotation matrix for 0, and the third for any other number.
// Normalizing makes up for a quaternion whose length is not exactly 1.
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
    // Between two poses an end follows an arc, not the chord. With a reach of 100 and axes that
    // differ by 0.02 this adds 0.02 * 0.02 * 100 / 4 = 0.01, about twice the height of that arc.
    const double bulge = GetLength(to.axis - from.axis) * LargestTurn * reach / 4;
    for (const auto axis : cadcam::Axes<Vector>)
    {
        // A disc across the axis extends along a coordinate by its radius times the sine of the
        // angle between the two: not at all along its own axis, and by the full radius at right
        // angles to it. LargestTurn is added for the axes between the two poses.
        const auto getSpread = [&](const Pose& pose)
        { return std::sqrt(std::max(0.0, 1 - pose.axis.*axis * pose.axis.*axis)); };
        const double margin =
            body.radius * std::min(1.0, std::max(getSpread(from), getSpread(to)) + LargestTurn) + bulge;
        box.min.*axis -= margin;
        box.max.*axis += margin;
    }
    return box;
}

// Whether what is left is a round end whose centre lies on the axis, with a straight flank of the
// same radius. Since exactly one line and one arc are expected, a flat top has to be taken off
// before asking.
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

// Whether the outline is a flat end, a rounded edge and a straight side, and the way leads
// sideways by more than a thousandth of its rise. For a radius of 10, an edge of 2 and the end at
// height 0, the centre of the edge has to be at radius 8 and height 2. Relies on hasTwoLines, so
// that has to be set first.
bool IsCylinder(const LocalSweep& sweep) noexcept
{
    if (!sweep.hasTwoLines || sweep.arcs.size() != 1 || sweep.way[0] <= 1e-3F * std::abs(sweep.way[2]))
        return false;
    constexpr float rounding = 1e-6F;
    const ConvexOutline::Line& end = sweep.lines[0];
    const ConvexOutline::Line& side = sweep.lines[1];
    const ConvexOutline::Arc& edge = sweep.arcs.front();
    return end.normal.radius == 0 && end.normal.height == -1 && side.normal.radius == 1 && side.normal.height == 0 &&
           std::abs(edge.centre.radius + edge.radius - side.offset) <= rounding * side.offset &&
           std::abs(edge.centre.height - edge.radius + end.offset) <= rounding * side.offset &&
           std::abs(edge.firstNormal.radius) < rounding && std::abs(edge.lastNormal.height) < rounding;
}

/// Whether neither the flat top of a body nor its rim can be what is nearest to a place on its way, or to others within
/// the margin. Where the side faces downwards at the rim, as on a cone or the lower part of a ball, the rim is nearest
/// to places far below it, too, if they lie far enough beside the body.
/// @param start, end of that way, seen from the tip
bool IsBelowTop(const ConvexOutline& outline, const Vector& start, const Vector& end, double margin) noexcept
{
    const ConvexOutline::Arc& rim = outline.arcs.back();
    const ConvexOutline::Direction& side = rim.firstNormal;
    // With the top at 50, the way up to 30 and a margin of 5, 15 are left below the top. A side
    // facing (0.8, -0.6) then passes for places 10 beside the rim, as 0.8 * 15 - 0.6 * 10 = 6, but
    // not for 30 beside it, where the sum is -6.
    const double below = outline.top - std::max(start.z, end.z) - margin;
    if (below <= 0 || side.height >= 0)
        return below > 0;
    const double radius = std::max(std::hypot(start.x, start.y), std::hypot(end.x, end.y));
    const double beside = radius + margin - rim.centre.radius;
    return side.radius * below + side.height * beside > 0;
}

/// The distance changes by normal.radius * way.x * (part of the radius that lies along the way), less what the rise
/// takes away. It is least where both are equal.
LineTiming GetTiming(const ConvexOutline::Direction& normal, const Vector& way) noexcept
{
    const double outwards = normal.radius * way.x;
    const double upwards = normal.height * way.z;
    // The rise outweighs the rest all along the way, so the distance only grows or only shrinks,
    // and the nearest moment is one of the ends: 1 if it shrinks, otherwise 0. The small factor
    // also keeps the root below away from 0.
    if (outwards <= std::abs(upwards) * (1 + 1e-6))
        return {0, true, upwards > 0 ? 1.0F : 0.0F};
    const double part = upwards / outwards;
    // From the part of the radius along the way to the ratio between the lengths along and beside
    // it: 0.6 becomes 0.6 / 0.8 = 0.75.
    return {static_cast<float>(part / std::sqrt(1 - part * part)), false, 0};
}

/// Counter-clockwise.
bool IsBefore(const ConvexOutline::Direction& normal, const ConvexOutline::Direction& next) noexcept
{
    return normal.radius * next.height - normal.height * next.radius > 0;
}

// Describes the way and the tilt in axes that belong to the sweep: x across the tool's axis
// towards where it goes, and z along the axis, or midway between both axes when it tilts. The way
// therefore has no y, apart from rounding that is removed below. The sweep keeps a pointer to the
// body.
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
    // The difference of two unit vectors is at right angles to their sum, so the tilt has no part
    // along the middle axis.
    if (isTilting)
        sweep.tilt = {Dot(tilt, x), Dot(tilt, y), 0};
    sweep.box = GetBox(body, from, to);
    return sweep;
}

/// The foot of such a body goes round with the tool, so that the steps have to be shorter.
void AppendPlacedSweeps(std::vector<Sweep>& sweeps, const ConvexOutline& body, const Motion& motion,
                        const TimeSpan& time, std::uint32_t cause)
{
    constexpr double largestTurn = LargestTurn / 3;
    const double length = time.end - time.start;
    // Counts the whole turn, even one about the tool's own axis, since that moves a foot beside it
    // as well. A turn of 0.05 makes 0.05 * 3 / 0.02 = 7.5, so 8 steps.
    const int count = std::max(1, static_cast<int>(std::ceil(length * GetLength(motion.GetTurn()) / largestTurn)));
    for (int i = 0; i < count; ++i)
        sweeps.push_back(MakeSweep(body,
                                   motion.GetPose(time.start + i * length / count, body.axis),
                                   motion.GetPose(time.start + (i + 1) * length / count, body.axis),
                                   cause));
}

/// The corners of a box around the solid, and how far they are from the tip at most.
struct SolidBox
{
    explicit SolidBox(const collision::Tree& tree)
    {
        // An empty tree has no first node to read; it leaves no corners and a reach of 0.
        if (tree.IsEmpty())
            return;
        // The first node serves as the box around the whole solid. Its half sizes are enlarged by
        // a hundred-thousandth against rounding, and the third axis follows from the other two.
        const collision::BoxNode& node = tree.GetNodes().front();
        const auto get = [](const auto& rows) { return Vector{rows[0][0], rows[1][0], rows[2][0]}; };
        const Vector first = get(node.axes[0]);
        const Vector second = get(node.axes[1]);
        const Vector size = (1 + 1e-5) * get(node.halfSize);
        for (const double x : {-size.x, size.x})
            for (const double y : {-size.y, size.y})
                for (const double z : {-size.z, size.z})
                    corners.push_back(tree.GetCentre() + get(node.centre) + x * first + y * second +
                                      z * Cross(first, second));
        for (const Vector& corner : corners)
            reach = std::max(reach, GetLength(corner));
    }

    std::vector<Vector> corners;
    double reach = 0;
};

cadcam::BoundingBox<Vector> GetBox(const Solid& solid, const Motion& motion, const TimeSpan& time)
{
    const SolidBox solidBox(solid.GetTree());
    constexpr double largestTurn = 0.1;
    const double length = time.end - time.start;
    const int count = std::max(1, static_cast<int>(std::ceil(length * GetLength(motion.GetTurn()) / largestTurn)));
    cadcam::BoundingBox<Vector> box;
    for (int i = 0; i <= count; ++i)
        for (const Vector& corner : solidBox.corners)
            box.Extend(motion.GetPose(time.start + i * length / count, {corner, {0, 0, 1}}).tip);
    // Between two samples a corner turns about the tip by at most 0.1, and so leaves the chord by
    // no more than 0.1 * 0.1 / 8 of its distance from the tip: 0.25 for a reach of 200. Without a
    // turn only rounding has to be covered.
    const double bulge = length * GetLength(motion.GetTurn()) > 0 ? largestTurn * largestTurn / 8 : 1e-6;
    box.Inflate(bulge * solidBox.reach * Vector{1, 1, 1});
    return box;
}

// A solid is not split for its turn: the sweep has no outline, and keeps the way and the turn of
// the whole span in the tool's axes as they are at its start.
Sweep MakeSweep(const Solid& solid, const Motion& motion, const TimeSpan& time, std::uint32_t cause)
{
    const std::array<Vector, 3> axes = motion.GetAxes(time.start);
    const auto see = [&](const Vector& v) { return Vector{Dot(v, axes[0]), Dot(v, axes[1]), Dot(v, axes[2])}; };
    const double length = time.end - time.start;
    Sweep sweep = {nullptr,
                   cause,
                   axes,
                   motion.GetPose(time.start).tip,
                   see(length * motion.GetShift()),
                   {},
                   GetBox(solid, motion, time)};
    sweep.solid = &solid;
    sweep.turn = see(length * motion.GetTurn());
    return sweep;
}

/// The tip of a tool, as seen from the foot of the line.
Vector GetTip(const vxRigidFrame& tool, const TurningLine& line) noexcept
{
    return Vector{tool.x, tool.y, tool.z} - line.GetFoot();
}

/// The same without its height along the line.
Vector GetTipAcross(const vxRigidFrame& tool, const TurningLine& line) noexcept
{
    Vector tip = GetTip(tool, line);
    tip.*cadcam::Axes<Vector>[static_cast<std::size_t>(line.axis)] = 0;
    return tip;
}

/// What a flat shape passes on a straight way, so that nobody has to search for the moment at which it comes nearest.
/// @param way along the tool's x and z axes; not 0
ConvexOutline MoveAlong(const ConvexOutline& shape, const ConvexOutline::Direction& way)
{
    using Direction = ConvexOutline::Direction;
    const auto multiply = [](const Direction& a, const Direction& b)
    { return a.radius * b.radius + a.height * b.height; };
    // The passed area is the shape at the start and at the end with all that lies between. A line
    // moves outwards by as much of the way as it faces: for a way of (3, 4), one facing (1, 0)
    // moves by 3 and one facing (-1, 0) stays.
    ConvexOutline passed = shape;
    passed.radius += std::abs(way.radius);
    passed.bottom += std::min(0.0F, way.height);
    passed.top += std::max(0.0F, way.height);
    for (ConvexOutline::Line& line : passed.lines)
        line.offset += std::max(0.0F, multiply(line.normal, way));

    // What faces ahead counts at the end of the way, the rest at its start. Between them lie lines along it.
    const float length = std::hypot(way.radius, way.height);
    const Direction across = {way.height / length, -way.radius / length};
    constexpr float lowest = std::numeric_limits<float>::lowest();
    // The two lines along the way, facing to either side of it: (0.8, -0.6) and (-0.8, 0.6) for a
    // way of (3, 4). Their offsets begin as low as possible and are raised below until each
    // touches the outermost arc on its side.
    std::array<ConvexOutline::Line, 2> sides = {{{across, lowest}, {{-across.radius, -across.height}, lowest}}};
    passed.arcs.clear();
    for (const auto& [centre, radius, first, last] : shape.arcs)
    {
        const Direction moved = {centre.radius + way.radius, centre.height + way.height};
        const auto add = [&](const Direction& from, const Direction& to)
        {
            const bool isAhead = multiply(from, way) + multiply(to, way) > 0;
            passed.arcs.push_back({isAhead ? moved : centre, radius, from, to});
        };
        auto& [normal, offset] = sides[multiply(first, across) + multiply(last, across) > 0 ? 0 : 1];
        // An arc that faces both ahead and back has to be divided where it faces straight across
        // the way, as its parts belong to different ends of the way. Such an arc reaches its full
        // radius towards that side; others count with whichever end faces it more.
        const bool isDivided = IsBefore(first, normal) && IsBefore(normal, last);
        const float reach = isDivided ? 1 : std::max(multiply(first, normal), multiply(last, normal));
        offset = std::max(offset, multiply(centre, normal) + radius * reach);
        add(first, isDivided ? normal : last);
        if (isDivided)
            add(normal, last);
    }
    for (const ConvexOutline::Line& side : sides)
    {
        constexpr float rounding = 1e-6F;
        const auto isAlike = [&](const Direction& normal)
        { return std::hypot(normal.radius - side.normal.radius, normal.height - side.normal.height) < rounding; };
        if (std::ranges::none_of(shape.lines, isAlike, &ConvexOutline::Line::normal)) // those overlap their neighbours
            passed.lines.push_back(side);
    }
    return passed;
}

/// On both sides of the line.
void AppendFlatSweeps(std::vector<Sweep>& sweeps, const ConvexOutline& shape, const vxRigidFrame& from,
                      const vxRigidFrame& to, const TurningLine& line, std::uint32_t cause,
                      std::deque<ConvexOutline>& folded)
{
    const Vector x = GetAxis(from, 0);
    const Vector z = GetAxis(from, 2);
    const Vector along = line.GetDirection();
    const Vector start = GetTip(from, line);
    const Vector end = GetTip(to, line);
    const Vector across = Cross(z, x);
    const ConvexOutline::Direction way = {static_cast<float>(Dot(end - start, x)),
                                          static_cast<float>(Dot(end - start, z))};
    const bool isMoving = way.radius != 0 || way.height != 0;
    // The deque keeps its elements in place when more are appended, so sweeps can point into it. A
    // shape that does not move is used as it is, so the shapes of the bodies have to live on, too.
    const ConvexOutline& passed = isMoving ? folded.emplace_back(MoveAlong(shape, way)) : shape;
    for (const double side : {1.0, -1.0})
    {
        const Vector outwards = side * Cross(across, along);
        // Places in the plane have their height along the line as x and their distance from it as
        // y. The distance is negative on the far side, which is why the shape is looked at twice,
        // with outwards turned round.
        const auto toPlane = [&](const Vector& vector) { return Vector{Dot(vector, along), Dot(vector, outwards), 0}; };
        const std::array<Vector, 3> axes = {toPlane(x), {0, 0, 1}, toPlane(z)};
        Sweep sweep = {&passed, cause, axes, toPlane(start), {}, {}, {}};
        sweep.turningLine = line;
        for (const double width : {-shape.radius, shape.radius})
            for (const double height : {shape.bottom, shape.top})
                for (const Vector& tip : {toPlane(start), toPlane(end)})
                    sweep.box.Extend(tip + width * axes[0] + height * axes[2]);
        // A shape that does not reach beyond the line on this side cuts nothing here. One that
        // lies across the line gives two sweeps.
        if (sweep.box.max.y > 0)
            sweeps.push_back(sweep);
    }
}

/// How far places on two sides of a plane may be from each other to count as one. Large machines round them to half a
/// thousandth of a millimetre.
double GetRounding(const Vector& start, const Vector& end) noexcept
{
    // Two tips at the foot of the line give 0.0005; at 100 from it each, 0.0205.
    return 1e-4 * (5 + GetLength(start) + GetLength(end));
}

/// A flat shape beside the line, or with a thickness. Its way lies in a plane along the line, so that it passes a
/// convex area there.
/// @param height of that plane above the line
void AppendFoldedSweeps(std::vector<Sweep>& sweeps, const ConvexOutline& shape, double height, const vxRigidFrame& from,
                        const vxRigidFrame& to, const TurningLine& line, std::uint32_t cause,
                        std::deque<ConvexOutline>& folded)
{
    const Vector x = GetAxis(from, 0);
    const Vector z = GetAxis(from, 2);
    const Vector along = line.GetDirection();
    const Vector outwards = Cross(Cross(z, x), along);
    // Corners of the shape at both ends of the way. As the shape is convex and keeps its
    // direction, the hull of these is all that it passes.
    std::vector<cadcam::vxTPoint2d<double>> points;
    for (const vxRigidFrame& pose : {from, to})
        for (const auto& corner : GetCorners(shape, shape.thickness.tolerance))
        {
            const Vector place = GetTip(pose, line) + corner.x * x + corner.y * z;
            points.push_back({Dot(place, along), Dot(place, outwards)});
        }

    // Thickness is told from the plane of the shape, but folding needs it from the line: -1 to 1
    // becomes 2 to 4 for a plane at height 3.
    const ConvexOutline::Thickness seen = {
        shape.thickness.from + height, shape.thickness.to + height, shape.thickness.tolerance};
    for (const Area& area : FoldPlate(FindHull(std::move(points)), seen))
    {
        Area seenFromFirst; // since outlines are kept as floats
        for (const auto& corner : area)
            seenFromFirst.push_back(corner - area[0]);
        // An area of which no shape can be made adds no sweep.
        if (std::optional<ConvexOutline> convex = MakeFlatShape(seenFromFirst))
        {
            const ConvexOutline& kept = folded.emplace_back(std::move(*convex));
            // The shape starts at the first corner of its area, from which its outline was
            // measured. Its radius runs along the line and its height away from it, hence the
            // order of the axes.
            Sweep& sweep = sweeps.emplace_back(
                Sweep{&kept, cause, {Vector{1, 0, 0}, {0, 0, 1}, {0, 1, 0}}, {area[0].x, area[0].y, 0}, {}, {}, {}});
            sweep.turningLine = line;
            for (const auto& corner : area)
                sweep.box.Extend(Vector{corner.x, corner.y, 0});
        }
    }
}

} // namespace

// Members are initialized in the order of their declaration, and m_way and m_isTilting read
// others, so m_start and m_startAxes have to be declared before them. The second axis is filled in
// below from the other two.
Motion::Motion(const vxRigidFrame& from, const vxRigidFrame& to)
    : m_start{from.x, from.y, from.z},
      m_way(Vector{to.x, to.y, to.z} - m_start),
      m_startAxes{GetAxis(from, 0), {}, GetAxis(from)},
      m_isTilting(GetLength(GetAxis(to) - m_startAxes[2]) >= Still)
{
    m_startAxes[1] = Cross(m_startAxes[2], m_startAxes[0]);
    // Both axes have to stay for the motion to count as one without a turn. A tool that only spins
    // about its own axis does not tilt, yet still gets an angle and a pivot.
    if (!m_isTilting && GetLength(GetAxis(to, 0) - m_startAxes[0]) < Still)
        return;
    // The rotation to * from^-1.
    const double side =
        double(from.qw) * to.qw + double(from.qx) * to.qx + double(from.qy) * to.qy + double(from.qz) * to.qz;
    // A quaternion and its negative are the same rotation. Taking the one with a positive real
    // part gives the shorter way round, so that the angle is at most half a turn.
    const double sign = side < 0 ? -1 : 1;
    const Vector a = {from.qx, from.qy, from.qz};
    const Vector b = {to.qx, to.qy, to.qz};
    const Vector turn = sign * (from.qw * b - to.qw * a - Cross(b, a));
    m_angle = 2 * std::atan2(GetLength(turn), sign * side);
    m_pivot = GetNormalized(turn);
}

int Motion::CountSteps() const
{
    if (!m_isTilting)
        return 1;
    // How far the axis itself swings: nothing when the tool turns about its own axis, the full
    // angle when the pivot is at right angles to it.
    const double turn = m_angle * GetLength(Cross(m_pivot, m_startAxes[2]));
    const double alongAxis = std::abs(Dot(m_way, GetPose(0.5).axis));
    constexpr double mostForBulge = 1000; // of a way that leads far out of any stock
    // The bulge shrinks with the square of the number of steps, as each has less of both the tilt
    // and the plunge. A tilt of 0.1 with a plunge of 10 needs the root of 1 / 0.004, about 15.8,
    // so 16 steps, although 5 would do for LargestTurn.
    const double forBulge = std::min(std::sqrt(turn * alongAxis / (4 * LargestBulge)), mostForBulge);
    return static_cast<int>(std::ceil(std::max({1.0, turn / LargestTurn, forBulge})));
}

// Only what lies across the pivot goes round; the part along it stays. Needs a pivot of length 1,
// so callers with an angle of 0 and no pivot have to go without this.
Vector Motion::Turn(const Vector& direction, double time) const
{
    const double angle = time * m_angle;
    const Vector along = Dot(m_pivot, direction) * m_pivot;
    const Vector across = direction - along;
    return along + std::cos(angle) * across + std::sin(angle) * Cross(m_pivot, direction);
}

Pose Motion::GetPose(double time) const
{
    // A spin about the tool's own axis is left out, so that the axis stays exactly the same and
    // MakeSweep finds no tilt.
    return {m_start + time * m_way, m_isTilting ? Turn(m_startAxes[2], time) : m_startAxes[2]};
}

Pose Motion::GetPose(double time, const ConvexOutline::Axis& axis) const
{
    const auto place = [&](const Vector& inTool)
    {
        const Vector atStart = inTool.x * m_startAxes[0] + inTool.y * m_startAxes[1] + inTool.z * m_startAxes[2];
        return m_angle == 0 ? atStart : Turn(atStart, time);
    };
    // The tip goes straight while the foot circles around it. The direction is turned but not
    // moved.
    return {m_start + time * m_way + place(axis.foot), place(axis.direction)};
}

std::array<Vector, 3> Motion::GetAxes(double time) const
{
    if (m_angle == 0)
        return m_startAxes;
    return {Turn(m_startAxes[0], time), Turn(m_startAxes[1], time), Turn(m_startAxes[2], time)};
}

void AppendSweeps(std::vector<Sweep>& sweeps, const Bodies& bodies, const Motion& motion, const TimeSpan& time,
                  std::uint32_t cause)
{
    const Pose start = motion.GetPose(time.start);
    const Pose end = motion.GetPose(time.end);
    // A body on the tool's own axis gets one sweep from start to end, so the span must already be
    // short enough, as CountSteps makes it. Bodies placed elsewhere are divided further.
    for (const ConvexOutline& body : bodies.outlines)
        if (body.axis == ConvexOutline::Axis())
            sweeps.push_back(MakeSweep(body, start, end, cause));
        else
            AppendPlacedSweeps(sweeps, body, motion, time, cause);
    for (const auto& solid : bodies.solids)
        sweeps.push_back(MakeSweep(*solid, motion, time, cause));
}

void AppendSweeps(std::vector<Sweep>& sweeps, const Bodies& bodies, const Motion& motion, std::uint32_t cause)
{
    const int count = motion.CountSteps();
    for (int i = 0; i < count; ++i)
        AppendSweeps(sweeps, bodies, motion, TimeSpan::GetStep(i, count), cause);
}

Vector TurningLine::GetDirection() const noexcept
{
    Vector direction;
    direction.*cadcam::Axes<Vector>[static_cast<std::size_t>(axis)] = 1;
    return direction;
}

Vector TurningLine::GetFoot() const noexcept
{
    Vector foot;
    // The two numbers of the centre belong to the coordinates after the axis, going round: for a
    // line along y, the first is z and the second x.
    for (std::size_t i = 0; i < centre.size(); ++i)
        foot.*cadcam::Axes<Vector>[(static_cast<std::size_t>(axis) + 1 + i) % 3] = centre[i];
    return foot;
}

Vector Fold(const Vector& place, const TurningLine& line) noexcept
{
    const Vector seen = place - line.GetFoot();
    const auto first = static_cast<std::size_t>(line.axis);
    const auto get = [&](std::size_t i) { return seen.*cadcam::Axes<Vector>[(first + i) % 3]; };
    // For a line along x through the origin, (7, 3, 4) becomes (7, 5, 0).
    return {get(0), std::hypot(get(1), get(2)), 0};
}

bool IsOnLine(const vxRigidFrame& tool, const TurningLine& line, double cell)
{
    constexpr double furthest = 0.1; // in cells; see GetRounding
    // The axis is folded about a line through the origin, since a direction has no place; its y is
    // then the sine of the lean. The tip may be off the line by a tenth of a cell.
    return Fold(GetAxis(tool), line.axis).y <= LargestLean && Fold({tool.x, tool.y, tool.z}, line).y <= furthest * cell;
}

bool IsAlongLine(const vxRigidFrame& tool, const TurningLine& line)
{
    // Holds when the plane of the tool's x and z axes runs parallel to the line. The plane need
    // not contain it; GetHeight tells how far away it is.
    return std::abs(Dot(Cross(GetAxis(tool, 2), GetAxis(tool, 0)), line.GetDirection())) <= LargestLean;
}

bool TurnsInPlane(const vxRigidFrame& from, const vxRigidFrame& to, const TurningLine& line)
{
    const Vector across = Cross(GetAxis(from, 2), GetAxis(from, 0));
    // The turn has to be about the direction across the tool's plane, so that the plane stays. No
    // turn at all passes as well. How the tip moves is not looked at.
    return IsAlongLine(from, line) && GetLength(Cross(Motion(from, to).GetTurn(), across)) <= LargestLean;
}

double GetHeight(const vxRigidFrame& from, const vxRigidFrame& to, const TurningLine& line)
{
    const Vector start = GetTipAcross(from, line);
    const double height = Dot(start, Cross(GetAxis(from, 2), GetAxis(from, 0)));
    // Small heights become exactly 0, since AppendTurnedSweeps compares with 0 to tell flat shapes
    // through the line from folded ones.
    return std::abs(height) <= GetRounding(start, GetTipAcross(to, line)) ? 0 : height;
}

bool StaysInPlane(const vxRigidFrame& from, const vxRigidFrame& to, const TurningLine& line)
{
    const Vector x = GetAxis(from, 0);
    const Vector z = GetAxis(from, 2);
    const Vector start = GetTipAcross(from, line);
    const Vector end = GetTipAcross(to, line);
    // Three conditions: the plane runs along the line, the tool keeps its direction, and the tip
    // does not leave the plane by more than rounding.
    return IsAlongLine(from, line) && GetLength(GetAxis(to, 0) - x) <= LargestLean &&
           GetLength(GetAxis(to, 2) - z) <= LargestLean &&
           std::abs(Dot(end - start, Cross(z, x))) <= GetRounding(start, end);
}

void AppendTurnedSweeps(std::vector<Sweep>& sweeps, const Bodies& bodies, const vxRigidFrame& from,
                        const vxRigidFrame& to, const TurningLine& line, std::uint32_t cause,
                        std::deque<ConvexOutline>& folded)
{
    const double height = GetHeight(from, to, line);
    for (const ConvexOutline& shape : bodies.outlines)
    {
        const auto& [lowest, highest, tolerance] = shape.thickness;
        // Without a tolerance, or without thickness in a plane through the line, the distance from
        // the line can be read off in the plane itself. Otherwise places off that plane lie
        // further from the line, and the shape has to be folded.
        if (tolerance == 0 || (lowest + height == 0 && highest + height == 0))
            AppendFlatSweeps(sweeps, shape, from, to, line, cause, folded);
        else
            AppendFoldedSweeps(sweeps, shape, height, from, to, line, cause, folded);
    }
}

LocalSweep::LocalSweep(const Sweep& sweep, const SolidView& view) noexcept
    : solid(&view),
      cause(sweep.cause),
      question(sweep.question),
      reach(sweep.reach),
      isBlunt(sweep.isBlunt),
      turningAxis(sweep.turningLine.axis)
{
}

LocalSweep::LocalSweep(const Sweep& sweep, const Vector& place, double radius)
    : lines(sweep.outline->lines),
      arcs(sweep.outline->arcs),
      cause(sweep.cause),
      question(sweep.question),
      reach(sweep.reach),
      isBlunt(sweep.isBlunt),
      isTilting(sweep.IsTilting()),
      isLevel(!isTilting && !sweep.IsTurned() && sweep.way.z == 0),
      turningAxis(sweep.turningLine.axis),
      fromAxis{}
{
    // For a turning stock the place is folded as well, to match the plane in which the sweep was
    // made.
    const Vector seen = sweep.IsTurned() ? Fold(place, sweep.turningLine) : place;
    const Vector toPlace = seen - sweep.start;
    Vector fromTip = {Dot(toPlace, sweep.axes[0]), Dot(toPlace, sweep.axes[1]), Dot(toPlace, sweep.axes[2])};
    Vector localWay = sweep.way;

    const double length = GetLength(sweep.way);
    const double reach =
        std::hypot(std::max(std::abs(sweep.outline->bottom), std::abs(sweep.outline->top)), sweep.outline->radius) +
        radius + sweep.reach;
    // On a long way only the stretch near the place matters. With a way of 100, a reach of 10 and
    // the nearest point at 30, it runs from 0.2 to 0.4 of the way. A place far beyond either end
    // leaves a way of 0 there. A tilting sweep is kept whole, since its tilt is told for all of
    // it.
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
        const Vector spoke = place - sweep.turningLine.GetFoot();
        for (std::size_t i = 0; i < 2; ++i)
            fromAxis[i] =
                static_cast<float>(spoke.*cadcam::Axes<Vector>[(static_cast<std::size_t>(turningAxis) + 1 + i) % 3]);
    }
    origin = {static_cast<float>(fromTip.x), static_cast<float>(fromTip.y), static_cast<float>(fromTip.z)};
    way = {static_cast<float>(localWay.x), static_cast<float>(localWay.y), static_cast<float>(localWay.z)};
    tilt = {static_cast<float>(sweep.tilt.x), static_cast<float>(sweep.tilt.y)};

    const double angle = GetLength(sweep.tilt);
    turn = static_cast<float>(angle);
    // Allows for what a straight view of a tilting sweep misses: a part that grows with the square
    // of the tilt and the distance, and one for tilting while moving. A tilt of 0.02, a distance
    // of 50 with radius 0 and a way of 1 give 0.01 + 0.02. Without a tilt it is 0.
    bend = static_cast<float>(angle * angle * (GetLength(fromTip) + radius) / 2 + angle * length);

    const double margin = radius + angle * (GetLength(fromTip) + length + radius);
    // The flat top has to be the last line and its rim the last arc, as these are what is taken
    // off. The margin grows with the tilt, which moves the body relative to the place.
    if (sweep.outline->hasFlatTop && IsBelowTop(*sweep.outline, fromTip, fromTip - localWay, margin))
    {
        lines = lines.first(lines.size() - 1);
        arcs = arcs.first(arcs.size() - 1);
    }
    // Asked only after the top is gone, because it may be what leaves one line and one arc.
    isBall = IsBall(*this);
    hasTwoLines = lines.size() == 2 && lines[0].normal.radius < lines[1].normal.radius && !isLevel && !isTilting &&
                  !sweep.IsTurned();
    if (hasTwoLines)
    {
        for (std::size_t i = 0; i < timings.size(); ++i)
            timings[i] = GetTiming(lines[i].normal, localWay);
        // An arc that reaches beyond the first or last line has its own nearest moment at its
        // outer end, so the timing there is taken from the arc's normal instead of the line's.
        endTimings = timings;
        if (!arcs.empty() && IsBefore(arcs.front().firstNormal, lines[0].normal))
            endTimings[0] = GetTiming(arcs.front().firstNormal, localWay);
        if (!arcs.empty() && IsBefore(lines[1].normal, arcs.back().lastNormal))
            endTimings[1] = GetTiming(arcs.back().lastNormal, localWay);
    }
    isCylinder = IsCylinder(*this);
}

float LocalSweep::GetBend(const std::array<float, 3>& middle, float radius, float spread) const noexcept
{
    if (solid != nullptr)
        return radius; // all that is known is that distances differ by no more than places
    const float tilting = bend + turn * radius;
    if (turningAxis == TurningAxis::None)
        return tilting;
    // The distance from the axis grows faster than its tangent tells, but never by more than twice the radius.
    const auto getNearest = [&](std::size_t i)
    {
        // The least distance this coordinate can have from the axis within the spread, or 0 when
        // the spread reaches across it.
        const float place = fromAxis[i] + middle[(static_cast<std::size_t>(turningAxis) + 1 + i) % 3];
        return std::max(0.0F, std::abs(place) - spread);
    };
    const float first = getNearest(0);
    const float second = getNearest(1);
    const float distance = std::sqrt(first * first + second * second) - radius;
    // Far from the axis the curve matters little: a radius of 1 at a distance of 10 adds 0.05.
    // Once the distance is no more than the radius, that estimate no longer holds and twice the
    // radius is taken.
    return tilting + (distance > radius ? radius * radius / (2 * distance) : 2 * radius);
}

}
