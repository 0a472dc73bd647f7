#include <post/toolpaths/turning.h>

#include <post/kinematics/foldthirdaxis.h>
#include <post/kinematics/machinepoints.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

using Point = vxMachDef::Point;

constexpr double PlaneTolerance = 1e-6; ///< of unit vectors beside the plane

/// Empty for a vector along the axis, or without a length.
std::optional<Point> GetRadial(const Point& vector, const Point& axis)
{
    const Point radial = vector - Dot(vector, axis) * axis;
    if (GetLength(radial) <= PlaneTolerance)
        return {};
    return cadcam::GetNormalized(radial);
}

/// Counter-clockwise about the axis, in degrees.
double GetTurnBetween(const Point& from, const Point& to, const Point& axis) noexcept
{
    return std::atan2(Dot(Cross(from, to), axis), Dot(from, to)) * misc::DegreesPerRadian;
}

/// The number of the axis about which the part turns: the first one, or the second one of a table whose first one
/// stands still.
std::size_t GetTurningAxis(const vxMachDef& machine)
{
    const auto axes = machine.GetRotaryAxes();
    const auto positions = machine.GetPositions();
    if (positions.empty() || positions.size() > 2 || positions[0] == RotaryAxis::Position::Head)
        throw vxPostException(codes::NoLatheTool);
    if (positions.size() == 1 || !axes[0].IsLocked())
        return 0;
    if (positions[1] == RotaryAxis::Position::Head || axes[1].IsLocked())
        throw vxPostException(codes::UnknownTurningMachine);
    return 1;
}

/// As it lies to the part, which an axis that stands still may have turned.
RotaryAxis GetAxisOnPart(const vxMachDef& machine, std::size_t index)
{
    RotaryAxis axis = machine.GetRotaryAxes()[index];
    if (index == 0)
        return axis;
    const RotaryAxis& locked = machine.GetRotaryAxes()[0];
    const vxMachDef::Matrix turn = GetTurn(locked, -locked.minimum);
    axis.direction.Transform(turn, true);
    axis.point.Transform(turn);
    return axis;
}

/// A toolpath in the frame of the axis about which its part turns.
class TurnedToolpath
{
public:
    TurnedToolpath(const SourceMoves& sources, const RotaryAxis& axis)
        : m_sources(sources),
          m_axis(axis.direction),
          m_origin(axis.point - Dot(axis.point, axis.direction) * axis.direction)
    {
    }

    /// The direction from the axis into which the tool, and what it cuts, lies. Empty when all lies on the axis.
    [[nodiscard]] std::optional<Point> FindRadial() const
    {
        for (const SourceMove& source : m_sources.moves)
        {
            const Point orientation = GetOrientation(*source.move);
            if (const auto radial = GetRadial(GetDirection(*source.move) + orientation, m_axis))
                return radial;
            if (const auto radial = GetRadial(orientation, m_axis))
                return radial; // the tool reaches across the axis
        }
        return {};
    }

    void CheckPlane(const Point& radial) const
    {
        const Point normal = Cross(m_axis, radial);
        const auto isBeside = [&](const Point& direction) { return std::abs(Dot(direction, normal)) > PlaneTolerance; };
        for (const SourceMove& source : m_sources.moves)
            if (isBeside(GetDirection(*source.move)) || isBeside(GetOrientation(*source.move)))
                throw vxPostException(codes::NotInTurningPlane);
    }

private:
    [[nodiscard]] Point GetDirection(const cadcam::vxCNCMove& move) const
    {
        const Point position = move.GetPosition() - m_origin;
        return GetLength(position) <= PlaneTolerance ? Point() : cadcam::GetNormalized(position);
    }
    [[nodiscard]] static Point GetOrientation(const cadcam::vxCNCMove& move)
    {
        return cadcam::GetNormalized(move.GetOrientation());
    }

    const SourceMoves& m_sources;
    Point m_axis;
    Point m_origin; ///< on the axis
};

/// Of a tool that can't tilt: its direction, or where a turret holds it beside the axis when it lies along that.
/// @param axis about which the part turns, as it lies to that
/// @param locked the number of the other one
std::optional<Point> FindRadialOfTurret(const vxMachDef& machine, const Point& axis, std::size_t locked)
{
    const RotaryAxis& turret = machine.GetRotaryAxes()[locked];
    std::array<double, 2> angles{};
    angles[locked] = turret.minimum;
    const Point spindle = vxMachDefUtils::GetDirectionOnPart(machine, machine.GetSpindleDirection(), angles);
    const double cosine = std::abs(Dot(spindle, axis));
    if (cosine <= PlaneTolerance)
        return spindle;
    if (std::abs(cosine - 1) > PlaneTolerance)
        throw vxPostException(codes::UnknownTurningMachine);
    const auto& holder = machine.GetTransforms().tool;
    if (!holder || machine.GetPositions()[locked] == RotaryAxis::Position::Table)
        return {};
    const Point place = vxMachDefUtils::RotatePointAroundAxis(
        holder->GetTranslation(), turret.direction, turret.point, turret.minimum * misc::RadiansPerDegree);
    const Point foot = turret.point + Dot(place - turret.point, turret.direction) * turret.direction;
    return GetRadial(foot - place, axis);
}

/// Of a head that tilts the tool, or a table that tilts the part under it: there are two ways, and the nearer one
/// within its limits is taken.
Point FindRadialOfTilt(const vxMachDef& machine, const Point& ofToolpath)
{
    const RotaryAxis& tilt = machine.GetRotaryAxes()[1];
    const Point radial = cadcam::GetNormalized(Cross(tilt.direction, machine.GetRotaryAxes()[0].direction));
    const Point axis = machine.GetPositions()[1] == RotaryAxis::Position::Head ? tilt.direction : -tilt.direction;
    const auto getTilt = [&](const Point& way) { return GetTurnBetween(machine.GetSpindleDirection(), way, axis); };
    const auto isInside = [&](double angle) { return angle >= tilt.minimum && angle <= tilt.maximum; };
    const double there = getTilt(radial);
    const double back = getTilt(-radial);
    if (isInside(there) != isInside(back))
        return isInside(there) ? radial : -radial;
    const double longer = std::abs(there) - std::abs(back);
    const bool isTie = std::abs(longer) <= PlaneTolerance;
    return (isTie ? Dot(ofToolpath, radial) > 0 : longer < 0) ? radial : -radial;
}

/// The direction from the axis into which the machine's tool reaches while that stands at 0.
/// @param index of the axis
std::optional<Point> FindRadialOfMachine(const vxMachDef& machine, const Point& axis, std::size_t index,
                                         const Point& ofToolpath)
{
    if (machine.GetMachineType() == vxMachDef::FiveAxis)
        return machine.GetRotaryAxes()[1 - index].IsLocked() ? FindRadialOfTurret(machine, axis, 1 - index)
                                                             : FindRadialOfTilt(machine, ofToolpath);
    const auto radial = GetRadial(machine.GetSpindleDirection(), axis);
    if (!radial)
        throw vxPostException(codes::UnknownTurningMachine);
    return radial;
}

} // namespace

std::optional<vxMachDef::Matrix> FindTurningAlignment(const SourceMoves& sources, const PoseSolver& solver)
{
    const std::size_t index = GetTurningAxis(solver.GetMachine());
    const RotaryAxis axis = GetAxisOnPart(solver.GetMachine(), index);
    const TurnedToolpath toolpath(sources, axis);
    const auto ofToolpath = toolpath.FindRadial();
    if (!ofToolpath)
        return {};
    const auto ofMachine = FindRadialOfMachine(solver.GetMachine(), axis.direction, index, *ofToolpath);
    if (!ofMachine)
        return {};
    toolpath.CheckPlane(*ofToolpath);
    return GetTurn(axis, GetTurnBetween(*ofToolpath, *ofMachine, axis.direction));
}

PostedSteps PostTurning(const SourceMoves& sources, const PoseSolver& solver)
{
    const std::size_t axis = GetTurningAxis(solver.GetMachine());
    const AngleState free = axis == 0 ? AngleState::FirstAngleFree : AngleState::SecondAngleFree;
    PostedSteps steps;
    for (std::size_t index = 0; index < sources.moves.size(); ++index)
    {
        const SourceMove& source = sources.moves[index];
        auto [first, second] = solver.Solve(*source.move, source.notes);
        const auto getTurn = [&](const PostedStep& step)
        { return step.GetAngleState() == free ? 0.0 : misc::AngleDistance(step.GetAngles()[axis], 0.0); };
        PostedStep& step = getTurn(first) <= getTurn(second) ? first : second;
        if (getTurn(step) > solver.GetParameters().GetPoleAngleTolDegree())
            throw vxPostException(codes::NotInTurningPlane);
        step.GetAngles()[axis] = 0;
        solver.SetAngles(step, step.GetAngles());
        step.SetAngleState(AngleState::Determined);
        step.SetSource(index);
        if (!steps.empty())
            std::ranges::move(InterpolateMovePair(steps.back(), step, solver), std::back_inserter(steps));
        steps.push_back(std::move(step));
    }
    return steps;
}

} // namespace post
