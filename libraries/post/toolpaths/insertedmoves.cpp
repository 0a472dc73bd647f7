#include <post/toolpaths/insertedmoves.h>

#include <post/builders/choosing.h>
#include <post/kinematics/angles.h>
#include <post/kinematics/machinepoints.h>
#include <post/moves/limits.h>
#include <post/toolpaths/insertsteps.h>
#include <post/vxPostException.h>

#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <optional>

namespace post
{
namespace
{

using Point = vxPostedMove::Point;

Point BlendPoints(const Point& from, const Point& to, double part)
{
    return (1 - part) * from + part * to;
}

/// Turns from one direction to the other at an even speed.
/// @throws vxPostException OppositeOrientations for directions between which any way is as short
Point BlendDirections(const Point& from, const Point& to, double part)
{
    const double angle = std::atan2(GetLength(Cross(from, to)), Dot(from, to));
    if (angle <= cadcam::Rounding)
        return from;
    if (std::numbers::pi - angle <= cadcam::Rounding)
        throw vxPostException(codes::OppositeOrientations);
    return cadcam::GetNormalized(BlendPoints(from, to, ChordParameterForAngleFraction(part, angle)));
}

/// What the toolpath's creator gave both moves lies in between, too.
vxExtendedPostedMove BlendExtendedData(const vxExtendedPostedMove& from, const vxExtendedPostedMove& to, double part)
{
    vxExtendedPostedMove data;
    data.secondPoint = from.secondPoint;
    data.valueB = to.valueB;
    data.isInserted = true;
    if (!from.isFirstPointSet || !to.isFirstPointSet)
        return data;
    data.isFirstPointSet = true;
    data.firstPoint = BlendPoints(from.firstPoint, to.firstPoint, part);
    data.valueA = from.valueA == to.valueA ? from.valueA : 0;
    const bool haveDirections =
        GetLength(from.secondPoint) > cadcam::Rounding && GetLength(to.secondPoint) > cadcam::Rounding;
    if (haveDirections)
        data.secondPoint =
            BlendDirections(cadcam::GetNormalized(from.secondPoint), cadcam::GetNormalized(to.secondPoint), part);
    return data;
}

/// The same angle, in the turn that is nearest to another.
double Unwind(double angle, double near) noexcept
{
    return angle + 360.0 * misc::GetTurnsToNearest(near, angle);
}

/// Whether the tool can take any direction between two that it can take.
bool TurnsInTwoWays(const vxMachDef& machine)
{
    return std::ranges::count(machine.GetRotaryAxes(), false, &RotaryAxis::IsLocked) > 1;
}

/// How the machine gets a tool into its place on the part. Empty when it can't.
std::optional<PoseSolver::Candidate> TrySolve(const PostedStep& step, const PoseSolver& solver)
{
    const cadcam::vx5axMove move{
        cadcam::vxCNCMove(step.GetToolpathPoint(), step.GetToolOrientation(), step.GetFeedRate(), step.IsRapid())};
    const MoveNotes notes{.type = step.GetMoveType(), .hasExtendedData = false};
    try
    {
        if (solver.GetMachine().GetMachineType() != vxMachDef::ChainSaw)
            return solver.Solve(move, notes);
        return solver.Solve(cadcam::vx6axMove(move, step.GetSawOrientation()), notes);
    }
    catch (const vxPostException& error)
    {
        if (error.GetErrorCode() != codes::UnsupportedMovement && error.GetErrorCode() != codes::NoSolutionForAngles)
            throw;
        return {};
    }
}

/// The way that lies between both steps; where these go different ways, that of the first one.
const PostedStep& ChooseBetween(const PostedStep& previous, const PostedStep& next,
                                const PoseSolver::Candidate& candidate, const PoseSolver& solver)
{
    const auto [nearest, areInside] =
        ChooseSolution(previous, candidate[0], candidate[1], solver.GetMachine(), solver.GetParameters());
    if (areInside[0] != areInside[1])
        return candidate[static_cast<std::size_t>(nearest)];
    const auto getWay = [&](const PostedStep& step)
    { return std::pair(GetLargestTurn(previous, step) + GetLargestTurn(step, next), GetLargestTurn(previous, step)); };
    const auto [firstWay, toFirst] = getWay(candidate[0]);
    const auto [secondWay, toSecond] = getWay(candidate[1]);
    const bool isEqual = std::abs(firstWay - secondWay) <= cadcam::Rounding;
    return (isEqual ? toFirst <= toSecond : firstWay < secondWay) ? candidate[0] : candidate[1];
}

/// The shortest way between two directions may lead beyond the end of an axis although both ends don't.
bool LeavesLimits(const PostedStep& blended, const PostedStep& solved, const PoseSolver& solver)
{
    const double tolerance = solver.GetParameters().angleTolForMachineLimits;
    return solver.GetParameters().KeepsRotaryLimits() &&
           ExceedsRotaryLimitsModulo(solved, solver.GetMachine(), tolerance) &&
           !ExceedsRotaryLimitsModulo(blended, solver.GetMachine(), tolerance);
}

/// Points the tool, and its saw, between the directions that it has in two steps.
/// @returns false for saws that point opposite ways
bool PointBetween(const PostedStep& previous, const PostedStep& next, double part, PostedStep& step)
{
    const Point tool = BlendDirections(previous.GetToolOrientation(), next.GetToolOrientation(), part);
    step.SetToolOrientation(tool);
    if (!next.HasSawOrientation() || !previous.HasSawOrientation())
        return true;
    const Point saw = BlendPoints(previous.GetSawOrientation(), next.GetSawOrientation(), part);
    const auto getAcross = [&tool](const Point& direction) { return direction - Dot(direction, tool) * tool; };
    const Point across = getAcross(saw);
    if (GetLength(across) <= cadcam::Rounding)
        return false;
    // Where it lies nearly along the tool, rounding has tilted what is left of it.
    step.SetSawOrientation(cadcam::GetNormalized(getAcross(cadcam::GetNormalized(across))));
    return true;
}

/// Turns the tool on the shortest way from one direction to the other.
/// @param way that both steps take, if it is known
/// @param step with the angles between; an axis that may stand anywhere keeps them
/// @returns whether the machine can do that
bool TurnDirectly(const PostedStep& previous, const PostedStep& next, double part, const PoseSolver& solver,
                  const std::optional<Solution>& way, PostedStep& step)
{
    PostedStep turned = step;
    if (!PointBetween(previous, next, part, turned))
        return false;
    const auto candidate = TrySolve(turned, solver);
    if (!candidate)
        return false;
    PostedStep solved =
        way ? (*candidate)[static_cast<std::size_t>(*way)] : ChooseBetween(previous, next, *candidate, solver);
    if (LeavesLimits(step, solved, solver))
        return false;
    turned.SetAngleState(solved.GetAngleState());
    solver.ResolveFreeAngle(step, solved);
    for (std::size_t axis = 0; axis < solved.GetAngles().size(); ++axis)
        turned.GetAngles()[axis] = Unwind(solved.GetAngles()[axis], previous.GetAngles()[axis]);
    turned.SetPoint(solved.GetPoint());
    step = std::move(turned);
    return true;
}

/// A step whose axes stand between those of two others, wherever that points the tool.
PostedStep BlendSteps(const PostedStep& previous, const PostedStep& next, double part)
{
    PostedStep step(next, next.GetSource(), true);
    step.SetAngleState(AngleState::Determined);
    step.SetToolpathPoint(BlendPoints(previous.GetToolpathPoint(), next.GetToolpathPoint(), part));
    step.SetFlag1(previous.GetFlag1() && next.GetFlag1());
    if (!previous.IsExtendedDataMissing() && !next.IsExtendedDataMissing())
        step.SetExtendedData(BlendExtendedData(previous.GetExtendedData(), next.GetExtendedData(), part));
    for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
    {
        const double from = previous.GetAngles()[axis];
        step.GetAngles()[axis] = from + part * (Unwind(next.GetAngles()[axis], from) - from);
    }
    return step;
}

/// Whether the tool can be turned on the shortest way, and is to be.
bool TurnsDirectly(const PoseSolver& solver)
{
    return solver.GetParameters().interpolationType == vxQDLParam::InterpolateVectors &&
           TurnsInTwoWays(solver.GetMachine());
}

PostedStep MakeStep(const PostedStep& previous, const PostedStep& next, double part, const PoseSolver& solver,
                    const std::optional<Solution>& way)
{
    PostedStep step = BlendSteps(previous, next, part);
    if (step.GetAngles().empty())
        solver.SetAngles(step, step.GetAngles());
    else if (!TurnsDirectly(solver) || !TurnDirectly(previous, next, part, solver, way, step))
        solver.TurnTool(step, step.GetAngles());
    if (solver.GetParameters().interpolationType == vxQDLParam::InterpolateAxes)
    {
        const PostingSetup& setup = solver.GetSetup();
        step.SetPoint(BlendPoints(previous.GetPoint(), next.GetPoint(), part));
        step.SetToolpathPoint(vxMachDefUtils::GetToolpathPoint(
            solver.GetMachine(), setup.offset, setup.toolLength, step.GetPoint(), std::as_const(step).GetAngles()));
    }
    return step;
}

/// The longest ways from step to step.
struct LongestWays
{
    double distance;
    double turn;
};

LongestWays GetLongestWays(const vxQDLParam& parameters, bool isRapid)
{
    const auto get = [](bool isEnabled, double way)
    { return isEnabled && way > 0 ? way : std::numeric_limits<double>::infinity(); };
    if (isRapid)
        return {get(parameters.interpolationRapidRateDistEnable, parameters.interpolationRapidRateDist),
                get(parameters.interpolationRapidRateStepEnable, parameters.interpolationRapidRateStep)};
    return {get(parameters.interpolationDistEnable, parameters.interpolationDist),
            get(parameters.interpolationStepEnable, parameters.interpolationStep)};
}

/// Puts steps between two others, until no way is longer than it may be.
class Divider
{
public:
    Divider(const PostedStep& previous, const PostedStep& next, const std::optional<Solution>& way,
            const PoseSolver& solver, PostedSteps& steps)
        : m_next(next),
          m_way(way),
          m_solver(solver),
          m_steps(steps),
          m_first(steps.size()),
          m_longest(GetLongestWays(solver.GetParameters(), next.IsRapid()))
    {
        const double distance = GetLength(next.GetToolpathPoint() - previous.GetToolpathPoint());
        const bool isAtPole =
            previous.GetAngleState() != AngleState::Determined || next.GetAngleState() != AngleState::Determined;
        if (isAtPole && distance <= m_longest.distance)
            m_longest.turn += solver.GetParameters().GetPoleAngleTolDegree();
        const std::size_t count = std::max(CountByDistance(distance), CountByTurn(GetLargestTurn(previous, next)));
        if (count > 0)
            Divide(PostedStep(previous), count); // which may lie in the list that grows
    }

private:
    [[nodiscard]] std::size_t CountByDistance(double distance) const
    {
        return distance <= m_longest.distance ? 0 : CheckStepCount(distance / m_longest.distance) + 1;
    }

    [[nodiscard]] std::size_t CountByTurn(double turn) const
    {
        return turn <= m_longest.turn + cadcam::Rounding ? 0
                                                         : CheckStepCount((turn + cadcam::Rounding) / m_longest.turn);
    }

    void Divide(const PostedStep& previous, std::size_t count)
    {
        const bool canBeUneven = TurnsDirectly(m_solver) && std::isfinite(m_longest.turn);
        PostedStep last = previous;
        for (std::size_t left = count + 1; left > 1; --left)
        {
            PostedStep step = MakeStep(last, m_next, 1 / static_cast<double>(left), m_solver, m_way);
            if (canBeUneven)
                Halve(last, step, MostHalvings);
            m_steps.push_back(step);
            last = std::move(step);
        }
        if (canBeUneven)
            Halve(last, m_next, MostHalvings);
        if (m_steps.size() - m_first > count)
            Thin(previous);
    }

    /// Near a pole, an axis does most of its turn on a small part of the way.
    void Halve(const PostedStep& from, const PostedStep& to, int halvings)
    {
        if (GetLargestTurn(from, to) <= m_longest.turn + cadcam::Rounding)
            return;
        if (halvings == 0)
            return TurnInPlace(from, to);
        const PostedStep middle = MakeStep(from, to, 0.5, m_solver, m_way);
        Halve(from, middle, halvings - 1);
        m_steps.push_back(middle);
        Halve(middle, to, halvings - 1);
    }

    /// For two steps at the same place, with the axes elsewhere. Where the tool would sweep about on the way, and an
    /// axis turns by more than the parameters allow, nothing is added: the tool is to be drawn back there.
    void TurnInPlace(const PostedStep& from, const PostedStep& to)
    {
        const double turn = GetLargestTurn(from, to);
        const bool isAllowed = to.IsRapid() || turn <= m_solver.GetParameters().angleChangeLimit;
        if (!isAllowed && !KeepsDirection(from, to))
            return;
        const std::size_t count = CountByTurn(turn);
        for (std::size_t index = 1; index <= count; ++index)
        {
            PostedStep step = BlendSteps(from, to, static_cast<double>(index) / static_cast<double>(count + 1));
            m_solver.TurnTool(step, step.GetAngles());
            step.SetAngleState(from.GetAngleState() != AngleState::Determined ? from.GetAngleState()
                                                                              : to.GetAngleState());
            m_steps.push_back(std::move(step));
        }
    }

    [[nodiscard]] bool KeepsDirection(const PostedStep& from, const PostedStep& to) const
    {
        const double tolerance = 3 * m_solver.GetParameters().GetPoleAngleTolDegree() * misc::RadiansPerDegree;
        PostedStep halfway = BlendSteps(from, to, 0.5);
        m_solver.TurnTool(halfway, halfway.GetAngles());
        return GetLength(halfway.GetToolOrientation() - from.GetToolOrientation()) <= tolerance &&
               (!from.HasSawOrientation() || !halfway.HasSawOrientation() ||
                GetLength(halfway.GetSawOrientation() - from.GetSawOrientation()) <= tolerance);
    }

    /// Takes away what halving has added beside the uneven place.
    void Thin(const PostedStep& previous)
    {
        const auto isNear = [this](const PostedStep& from, const PostedStep& to)
        {
            return GetLargestTurn(from, to) < m_longest.turn - cadcam::Rounding &&
                   GetLength(to.GetToolpathPoint() - from.GetToolpathPoint()) < m_longest.distance - cadcam::Rounding;
        };
        std::size_t kept = m_first;
        for (std::size_t index = m_first; index < m_steps.size(); ++index)
        {
            const PostedStep& last = kept == m_first ? previous : m_steps[kept - 1];
            const PostedStep& following = index + 1 < m_steps.size() ? m_steps[index + 1] : m_next;
            if (isNear(last, m_steps[index]) && isNear(last, following))
                continue;
            if (kept != index)
                m_steps[kept] = std::move(m_steps[index]);
            ++kept;
        }
        m_steps.resize(kept);
    }

    static constexpr int MostHalvings = 16; ///< from half a turn to less than the tolerance of poles

    const PostedStep& m_next;
    std::optional<Solution> m_way;
    const PoseSolver& m_solver;
    PostedSteps& m_steps;
    std::size_t m_first;
    LongestWays m_longest;
};

} // namespace

PostedStep MakeStepBetween(const PostedStep& previous, const PostedStep& next, double part, const PoseSolver& solver)
{
    return MakeStep(previous, next, part, solver, {});
}

void AddStepsBetween(const PostedStep& previous, const PostedStep& next, const PoseSolver& solver, PostedSteps& steps)
{
    Divider(previous, next, {}, solver, steps);
}

void AddStepsOnWay(const PostedStep& previous, const PostedStep& next, Solution way, const PoseSolver& solver,
                   PostedSteps& steps)
{
    Divider(previous, next, way, solver, steps);
}

void AddBlendedSteps(const PostedStep& previous, const PostedStep& next, const PoseSolver& solver, PostedSteps& steps)
{
    PostingSetup setup = solver.GetSetup();
    setup.parameters.interpolationType = vxQDLParam::InterpolateAngles;
    AddStepsBetween(previous, next, *MakePoseSolver(solver.GetMachine(), setup), steps);
}

void AddStepsAcross(const PostedStep& previous, const PostedStep& next, const Crossing& crossing,
                    const PoseSolver& solver, PostedSteps& steps)
{
    constexpr int MostHalvings = 16;
    const PostedStep start = previous;
    double lowest = 0;
    double highest = 1;
    double part = 1;
    for (int count = 0; count < MostHalvings; ++count)
    {
        PostedStep step = BlendSteps(start, next, part);
        const auto ways = PointBetween(start, next, part, step) ? TrySolve(step, solver) : std::nullopt;
        if (!ways)
            break;
        const auto take = [&](Solution solution, PostedStep neighbour)
        {
            // At the pole, an axis may stand anywhere.
            neighbour.SetAngleState(AngleState::Determined);
            PostedStep way = (*ways)[static_cast<std::size_t>(solution)];
            solver.ResolveFreeAngle(neighbour, way);
            PostedStep taken = step;
            std::ranges::copy(std::as_const(way).GetAngles(), taken.GetAngles().begin());
            taken.SetPoint(way.GetPoint());
            return taken;
        };
        const PostedStep before = take(crossing.from, start);
        const PostedStep after = take(crossing.to, next);
        const bool isBeforeInside = IsWithinLimits(before, solver.GetMachine(), solver.GetParameters());
        if (isBeforeInside && IsWithinLimits(after, solver.GetMachine(), solver.GetParameters()))
        {
            if (part > 0)
            {
                AddStepsOnWay(start, before, crossing.from, solver, steps);
                steps.push_back(before);
            }
            if (GetLargestTurn(before, after) <= solver.GetParameters().angleChangeLimit)
                AddBlendedSteps(before, after, solver, steps);
            if (part < 1)
            {
                steps.push_back(after);
                AddStepsOnWay(after, next, crossing.to, solver, steps);
            }
            return;
        }
        (isBeforeInside ? lowest : highest) = part;
        part = count == 0 ? 0 : (lowest + highest) / 2;
    }
    AddStepsBetween(start, next, solver, steps);
}

} // namespace post
