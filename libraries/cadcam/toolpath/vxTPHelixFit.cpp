/*
 * Describes a row of moves by one helix and lets others join only between the first and the last
 * move. AddMove and AddMoveAtBegin choose an index and leave the decision to InsertMove. That one
 * asks IsOnHelix, which turns a position into an angle and compares the move with the one
 * GetMoveAt builds there. The moves given to a constructor do not go through this check.
 */
#include <cadcam/toolpath/vxTPHelixFit.h>

#include <cadcam/errors/raising.h>
#include <cadcam/toolpath/blending.h>
#include <cadcam/toolpath/comparing.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/vxTCSijkGetter.h>

#include <cmath>
#include <numbers>

namespace cadcam
{
namespace
{

using Vector = mathdef::vxTVector3<double>;

constexpr std::u16string_view Constructor = u"cadcam::vxTPHelixFit::vxTPHelixFit";

Vector ToVector(const vxCNCMove::Point& point) noexcept
{
    return {point.x, point.y, point.z};
}

const vxCNCMove& GetLastMove(const vxTPSectionFit::Moves& moves, std::u16string_view operation)
{
    if (moves.empty())
        ThrowAt(operation, u"Invalid helix fit parameters, empty list of points is not allowed");
    return *moves.back();
}

/// The point at the height of the base.
Vector GetAtHeightOf(const Vector& base, const Vector& point, const Vector& axis)
{
    return point - (Dot(axis, point) - Dot(axis, base)) * axis;
}

vxTPHelixFit::Helix FitHelix(const vxCNCMove::Point& startPoint, const vxCNCMove::Point& endPoint,
                             const vxCNCMove::Point& direction, double bulge)
{
    const Vector start = ToVector(startPoint);
    const Vector end = ToVector(endPoint);
    const Vector axis = ToVector(direction);
    // The arc is fitted in the plane through the start, so the rise is taken out of the end first.
    // With axis (0, 0, 1), start (10, 0, 0) and end (0, 10, 5) the flat end is (0, 10, 0) and the
    // rise 5.
    const Vector flatEnd = GetAtHeightOf(start, end, axis);
    const auto arc = geoDef::MakeArcCircleFromBulge(start, flatEnd, axis, bulge);
    const double rise = std::copysign((end - flatEnd).GetLength(), Dot(end - start, axis));
    // A rise of 5 over a sweep of pi / 2 gives about 3.18 per radian. For a negative sweep the
    // quotient changes its sign, so that quotient times angle still leads to the end.
    return geoDef::MakeHelixFromArc(arc, rise / arc.GetBase().sweepAngle);
}

/// From the start of the helix, in its own direction.
double GetAngle(const vxTPHelixFit::Helix& helix, const geoDef::vxTCSijkGetter<double>& axes, const Vector& point)
{
    constexpr double Tolerance = 1e-12;
    constexpr double Turn = 2 * std::numbers::pi;
    const double angle = std::atan2(Dot(axes.j, point), Dot(axes.i, point));
    // The angle gets the sign of the sweep: -90 degrees becomes 270 on a positive one. The
    // tolerance keeps a point at the start near 0, where rounding would otherwise send it a whole
    // turn on.
    if (helix.GetBase().sweepAngle < 0)
        return angle > Tolerance ? angle - Turn : angle;
    return angle < -Tolerance ? angle + Turn : angle;
}

} // namespace

vxTPHelixFit::vxTPHelixFit(const Move& start, const Helix& helix, const Tolerances& tolerances, Moves moves)
    : vxTPSectionFit(std::move(moves)), m_start(start->Clone()), m_helix(helix), m_tolerances(tolerances)
{
    // The parameter has been moved from by now, so the check must read the moves of the base.
    static_cast<void>(GetLastMove(GetMoves(), Constructor));
}

// The moves are passed on as a copy, because the fit reads their last one in the same call and the
// order of arguments is not fixed.
vxTPHelixFit::vxTPHelixFit(const Move& start, const vxCNCMove::Point& axis, double bulge, const Tolerances& tolerances,
                           Moves moves)
    : vxTPHelixFit(start, FitHelix(start->GetPosition(), GetLastMove(moves, Constructor).GetPosition(), axis, bulge),
                   tolerances, moves)
{
}

const vxTPHelixFit::Helix& vxTPHelixFit::GetHelix() const
{
    static_cast<void>(GetLastMove(GetMoves(), u"cadcam::vxTPHelixFit::GetHelix"));
    return m_helix;
}

void vxTPHelixFit::AddMove(const Move& move)
{
    // With fewer than two moves there is no place between the ends, and index 0 makes InsertMove
    // raise.
    InsertMove(GetMoveCount() > 1 ? GetMoveCount() - 1 : 0, move);
}

void vxTPHelixFit::AddMoveAtBegin(const Move& move)
{
    InsertMove(GetMoveCount() > 1 ? 1 : 0, move);
}

void vxTPHelixFit::InsertMove(std::size_t index, const Move& move)
{
    constexpr std::u16string_view Operation = u"cadcam::vxTPHelixFit::InsertMove";
    // This comes first because index - 1 below would wrap around.
    if (index == 0)
        ThrowAt(Operation, u"Moves can not be inserted before the first move of the helix");
    // An index behind the last move fails here before it is used for access. Halfway blends are
    // tested too, so neighbours too far apart are refused.
    const bool isOnHelix = index < GetMoveCount() && IsOnHelix(*move) &&
                           IsOnHelix(*BlendAt(*GetMoves()[index - 1], *move, 0.5)) &&
                           IsOnHelix(*BlendAt(*GetMoves()[index], *move, 0.5));
    if (!isOnHelix)
        ThrowAt(Operation, u"Move insertion does not approximate anymore to the helix parameters");
    Iterator position = begin();
    std::ranges::advance(position, static_cast<std::ptrdiff_t>(index));
    Insert(position, move);
}

misc::vxAutoPointer<vxCNCMove> vxTPHelixFit::GetMoveAt(double angle) const
{
    // Angle and sweep share their sign, so the share of the way is not negative: pi / 2 of a sweep
    // of pi gives 0.5. The blended position is then replaced by the one on the helix.
    auto expected = BlendAt(*m_start, *GetMoves().back(), angle / m_helix.GetBase().sweepAngle);
    const Vector point = m_helix.GetPoint(angle);
    expected->SetPosition({point.x, point.y, point.z});
    return expected;
}

bool vxTPHelixFit::IsOnHelix(const vxCNCMove& move) const
{
    geoDef::vxTCSijkGetter<double> axes;
    m_helix.GetCoordSystem().AcceptVisitor(axes);
    // Height is left out only to find the angle. The comparison below uses the whole position, so
    // a wrong height still counts as distance.
    const Vector flat = GetAtHeightOf(ToVector(m_start->GetPosition()), ToVector(move.GetPosition()), axes.k);
    const double angle = GetAngle(m_helix, axes, flat - axes.origin);
    return CompareMoves(
        move, *GetMoveAt(angle), m_tolerances.distance, std::cos(m_tolerances.angle * misc::RadiansPerDegree));
}

} // namespace cadcam
