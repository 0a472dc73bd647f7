/*
 * Turns a fitted helix and its moves into the data that posted moves carry about their arc. The
 * helix gives centre, axis, radius, sweep and rise, while the moves show which way it turns and
 * from which side the tools look at it. Before that, moves are held against the radius, and one
 * that lies too far off ends the work with an exception that names the place. The sense of
 * rotation comes from comparing the axis on the side of the tools with the one about which the
 * moves turn.
 */
#include <post/toolpaths/arcs.h>

#include <post/kinematics/machinepoints.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/core/numbertext.h>
#include <misc/numbers/angles.h>

#include <cmath>
#include <numbers>

namespace post
{
namespace
{

using cadcam::GetNormalized;
using cadcam::ProjectPointToPlane;
using cadcam::Rounding;
using Point = vxHelixFitInfo::Point;

Point ToPoint(const mathdef::vxTVector3<double>& vector)
{
    return {vector.x, vector.y, vector.z};
}

/// A helix as one sees it in space.
struct Curve
{
    explicit Curve(const cadcam::vxTPHelixFit::Helix& helix)
        : centre(ToPoint(helix.GetCoordSystem().GetOrigin())),
          axis(ToPoint(helix.GetCoordSystem().ToGlobal({0, 0, 1})) - centre),
          radius(helix.GetBase().radius)
    {
    }

    // Has to stay declared before the axis, whose initialiser subtracts it: ToGlobal gives a point
    // in space, and only the difference to the origin is a direction.
    Point centre;
    Point axis;
    double radius;
};

/// The second one, or the third where the first two coincide.
const cadcam::vxCNCMove& GetSecondMove(const cadcam::vxTPSectionFit::Moves& moves)
{
    // Two equal points give no direction of turning, so the third move stands in. It isn't
    // compared with the first here.
    const bool coincide = moves.size() > 1 && GetLength(moves[1]->GetPosition() - moves[0]->GetPosition()) <= Rounding;
    const std::size_t second = coincide ? 2 : 1;
    if (second >= moves.size())
        throw vxPostException(codes::TooFewArcPoints);
    return *moves[second];
}

[[noreturn]] void ThrowInvalidArc(const ArcPlace& place, const char16_t* which, double distance, double radius,
                                  double tolerance)
{
    // Distance and radius may differ by very little, so they get as many decimals as it takes to
    // tell them apart, but at least two.
    const unsigned short decimals = std::max<unsigned short>(2, misc::GetDistinguishingPrecision(distance, radius));
    vxPostException error(codes::InvalidArc);
    error.SetMessage(misc::vxstring(error.GetMessage()) + u"(pass number = " + misc::ToString(place.pass) +
                     u" , slice number = " + misc::ToString(place.slice) + u" , section number = " +
                     misc::ToString(place.section) + u" , section Fit number = " + misc::ToString(place.fit) + u" )." +
                     which + misc::ToString(distance, decimals) + u", radius = " + misc::ToString(radius, decimals) +
                     u", tolerance = " + misc::ToScientificString(tolerance, 1));
    throw error;
}

/// The second move and the last but one show whether all lie on the arc: both ends may belong to its neighbours.
void CheckMoves(const cadcam::vxTPHelixFit& arc, const Curve& curve, const ArcPlace& place)
{
    constexpr double DefaultTolerance = 1e-6;
    const auto& moves = arc.GetMoves();
    if (std::abs(curve.radius) <= Rounding || moves.size() < 2)
        return;
    const double stated = arc.GetTolerances().distance;
    const double tolerance = std::abs(stated) <= Rounding ? DefaultTolerance : stated;
    const auto check = [&](std::size_t index, const char16_t* which)
    {
        // Projected along the axis into the plane of the centre, so that the rise of a helix
        // doesn't count as distance from it.
        const Point point = ProjectPointToPlane(moves[index]->GetPosition(), curve.axis, Dot(curve.centre, curve.axis));
        const double distance = GetLength(point - curve.centre);
        if (std::abs(distance - curve.radius) > tolerance)
            ThrowInvalidArc(place, which, distance, curve.radius, tolerance);
    };
    check(1, u"\ndistance from 2nd move to center = ");
    // With three moves, the last but one is the second, which has been checked already.
    if (moves.size() > 3)
        check(moves.size() - 2, u"\nDistance from penultimate move to center = ");
}

/// About which the arc turns, on the side to which the tools point.
Point FindAxis(const cadcam::vxCNCMove& first, const cadcam::vxCNCMove& second, const Point& axis, const Point& turn)
{
    const double ofFirst = Dot(GetNormalized(first.GetOrientation()), axis);
    const double ofSecond = Dot(GetNormalized(second.GetOrientation()), axis);
    // Tools that lie in the plane of the arc point to neither side. The axis of turning is then
    // returned itself, which makes the arc counterclockwise.
    if (std::abs(ofFirst) <= Rounding && std::abs(ofSecond) <= Rounding)
        return turn;
    // The second tool decides only where the first is square to the axis.
    const double side = std::abs(ofFirst) > Rounding ? ofFirst : ofSecond;
    return side < 0 ? -axis : axis;
}

} // namespace

vxHelixFitInfo DescribeArc(const cadcam::vxTPHelixFit& arc, const ArcPlace& place)
{
    const Curve curve(arc.GetHelix());
    const auto& base = arc.GetHelix().GetBase();
    const cadcam::vxCNCMove& first = *arc.GetMoves().front();
    const cadcam::vxCNCMove& second = GetSecondMove(arc.GetMoves());
    CheckMoves(arc, curve, place);

    // All seen from the centre, in the plane of the first move.
    const double height = Dot(first.GetPosition(), curve.axis);
    const auto project = [&](const Point& point) { return ProjectPointToPlane(point, curve.axis, height); };
    const Point centre = project(curve.centre);
    const auto look = [&](const Point& point) { return GetNormalized(project(point) - centre); };
    const Point toFirst = look(first.GetPosition());
    Point toSecond = look(second.GetPosition());
    // If both moves are in line with the centre, as after half a turn, their cross product
    // vanishes and tells no direction. A point of the helix at 45 degrees, with the sign of the
    // sweep, replaces the second.
    if (std::abs(std::abs(Dot(toFirst, toSecond)) - 1) <= Rounding)
        toSecond = look(ToPoint(arc.GetHelix().GetPoint(std::copysign(std::numbers::pi / 4, base.sweepAngle))));

    const Point turn = GetNormalized(Cross(toFirst, toSecond)); // about which the arc turns
    const Point axis = FindAxis(first, second, curve.axis, turn);
    const bool isCounterClockwise = Dot(axis, turn) > 0;
    // A sweep beyond 180 degrees makes the radius negative: 270 degrees at radius 10 give -10. The
    // axis is reversed for clockwise arcs, so it ends up on the side about which the moves turn,
    // whatever the tools' side.
    return {.direction = isCounterClockwise ? vxHelixFitInfo::CounterClockwise : vxHelixFitInfo::Clockwise,
            .kind = std::abs(base.risePerRadian) <= Rounding ? vxHelixFitInfo::PlanarArc : vxHelixFitInfo::Helix,
            .signedRadius = std::abs(base.sweepAngle) > std::numbers::pi + Rounding ? -base.radius : base.radius,
            .centre = curve.centre,
            .axis = isCounterClockwise ? axis : -axis,
            .rise = base.sweepAngle * base.risePerRadian,
            .sweepAngle = base.sweepAngle * misc::DegreesPerRadian};
}

} // namespace post
