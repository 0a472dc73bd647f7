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
#include <numeric>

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
/// @param canTurn whether the machine has rotary axes; without them, directions go straight from one to the other
vxExtendedPostedMove BlendExtendedData(const vxExtendedPostedMove& from, const vxExtendedPostedMove& to, double part,
                                       bool canTurn)
{
    vxExtendedPostedMove data;
    data.secondPoint = canTurn ? from.secondPoint : Point{0, 0, 1};
    data.valueB = to.valueB;
    data.isInserted = true;
    if (!from.isFirstPointSet || !to.isFirstPointSet)
        return data;
    data.isFirstPointSet = true;
    data.firstPoint = BlendPoints(from.firstPoint, to.firstPoint, part);
    data.valueA = from.valueA == to.valueA ? from.valueA : 0;
    if (!canTurn)
    {
        data.secondPoint = BlendPoints(from.secondPoint, to.secondPoint, part);
        return data;
    }
    const bool haveDirections =
        GetLength(from.secondPoint) > cadcam::Rounding && GetLength(to.secondPoint) > cadcam::Rounding;
    if (haveDirections)
        data.secondPoint =
            BlendDirections(cadcam::GetNormalized(from.secondPoint), cadcam::GetNormalized(to.secondPoint), part);
    return data;
}

/// Points the tool, and its saw, between the directions that it has in two steps.
void PointBetween(const PostedStep& previous, const PostedStep& next, double part, PostedStep& step)
{
    const Point tool = BlendDirections(previous.GetToolOrientation(), next.GetToolOrientation(), part);
    step.SetToolOrientation(tool);
    if (!next.HasSawOrientation() || !previous.HasSawOrientation())
        return;
    const auto getAcross = [&tool](const Point& direction)
    { return cadcam::GetNormalized(direction - Dot(direction, tool) * tool); };
    // Where the saw lies nearly along the tool, rounding has tilted what is left of it.
    step.SetSawOrientation(
        getAcross(getAcross(BlendPoints(previous.GetSawOrientation(), next.GetSawOrientation(), part))));
}

/// Both ways to hold the tool as a step has it.
PoseSolver::Candidate SolveAgain(const PostedStep& step, const PoseSolver& solver, const SolveHints& hints = {})
{
    const cadcam::vx5axMove move{cadcam::vxCNCMove(step.GetToolpathPoint(), step.GetToolOrientation())};
    return step.HasSawOrientation() ? solver.Solve(cadcam::vx6axMove(move, step.GetSawOrientation()), {}, hints)
                                    : solver.Solve(move, {}, hints);
}

/// Finds the angles for where a step has the tool, as they go on from the step before.
void PostAfter(const PostedStep& previous, const PoseSolver& solver, PostedStep& step)
{
    auto candidate = SolveAgain(step, solver, {.previousAngle = previous.GetAngles()[0]});
    for (PostedStep& each : candidate)
        solver.ApplyPreferredStartAngle(each);
    const auto [solution, areInside, turnsOver] =
        ChooseSolution(previous, candidate[0], candidate[1], solver.GetMachine(), solver.GetParameters());
    PostedStep& chosen = candidate[static_cast<std::size_t>(solution)];
    solver.ResolveFreeAngle(previous, chosen);
    std::ranges::copy(std::as_const(chosen).GetAngles(), step.GetAngles().begin());
    step.SetPoint(chosen.GetPoint());
    step.SetAngleState(chosen.GetAngleState());
    step.SetPole(chosen.GetPole());
    step.SetSolution(static_cast<std::size_t>(solution), areInside[0] != areInside[1]);
    step.SetTurnsOver(turnsOver);
}

double GetDistance(const PostedStep& from, const PostedStep& to)
{
    return GetLength(to.GetToolpathPoint() - from.GetToolpathPoint());
}

/// By which an axis turns the most. One that may stand anywhere doesn't count: it turns at the pole.
double GetRotaryChange(const PostedStep& from, const PostedStep& to, const PoseSolver& solver)
{
    std::array<double, 3> start{};
    std::array<double, 3> end{};
    std::ranges::copy(from.GetAngles(), start.begin());
    std::ranges::copy(to.GetAngles(), end.begin());
    const auto turnFreeAxis = [&solver](const PostedStep& step, auto& angles, const auto& others)
    {
        const std::size_t axis = step.GetPole() == AngleState::SecondAngleFree ? 1 : 0;
        if (step.GetPole() != AngleState::Determined)
            solver.TurnFreeAxis(angles, axis, others[axis]);
    };
    turnFreeAxis(from, start, end);
    turnFreeAxis(to, end, start);
    double largest = 0;
    for (std::size_t axis = 0; axis < start.size(); ++axis)
        largest = std::max(largest, misc::AngleDistance(start[axis], end[axis]));
    return largest;
}

/// Two steps, and what comes between them.
class MovePair
{
public:
    MovePair(const PostedStep& previous, const PostedStep& next, const PoseSolver& solver)
        : m_previous(previous),
          m_next(next),
          m_solver(solver),
          m_longest(GetLongestWays(solver.GetParameters(), next.IsRapid()))
    {
    }

    [[nodiscard]] PostedSteps Interpolate() const
    {
        const std::size_t count = CountSteps(m_next);
        if (count == 0)
            return {};
        return TurnsToolDirectly() ? InterpolateDirectly(count) : MakeEvenSteps(m_next);
    }

private:
    [[nodiscard]] PostedSteps InterpolateDirectly(std::size_t count) const
    try
    {
        PostedSteps steps = MakeDirectSteps(count);
        const PostedStep end = PostAgain(m_next, steps.back());
        const double change = GetLargestChange(steps, end);
        const auto isInside = [this](const PostedStep& step)
        { return IsWithinLimits(step, m_solver.GetMachine(), m_solver.GetParameters()); };
        if (m_next.IsRapid() && (change > m_longest.turn + cadcam::Rounding || !std::ranges::all_of(steps, isInside)))
            return MakeEvenSteps(end); // the axes turn over, or nearly so beside a pole, or can't go the direct way
        if (!IsImprovement(change, end))
            return {};
        Thin(steps, end);
        return steps;
    }
    catch (const vxPostException& error)
    {
        if (error.GetErrorCode() != codes::UnsupportedMovement && error.GetErrorCode() != codes::NoSolutionForAngles)
            throw;
        return MakeEvenSteps(m_next); // the machine can't give the tool all directions in between
    }

    /// On the shortest way. A single axis that turns goes no other way anyhow.
    [[nodiscard]] bool TurnsToolDirectly() const
    {
        if (m_solver.GetParameters().interpolationType != vxQDLParam::InterpolateVectors ||
            GetLargestTurn(m_previous, m_next) <= cadcam::Rounding)
            return false;
        if (TurnsToolRound(m_previous, m_next))
            throw vxPostException(codes::OppositeOrientations);
        return std::ranges::count(m_solver.GetMachine().GetRotaryAxes(), false, &RotaryAxis::IsLocked) > 1;
    }

    [[nodiscard]] std::size_t CountSteps(const PostedStep& end) const
    {
        const double distance = GetDistance(m_previous, end);
        const double turn = GetLargestTurn(m_previous, end);
        const std::size_t byDistance =
            distance <= m_longest.distance ? 0 : CheckStepCount(distance / m_longest.distance) + 1;
        const std::size_t byTurn =
            turn <= m_longest.turn + cadcam::Rounding ? 0 : CheckStepCount((turn + cadcam::Rounding) / m_longest.turn);
        return std::max(byDistance, byTurn);
    }

    [[nodiscard]] PostedSteps MakeEvenSteps(const PostedStep& end) const
    {
        const bool goesByAxes = m_solver.GetParameters().interpolationType == vxQDLParam::InterpolateAxes;
        const std::size_t count = CountSteps(end);
        PostedSteps steps;
        for (std::size_t number = 1; number <= count; ++number)
        {
            const double part = static_cast<double>(number) / static_cast<double>(count + 1);
            PostedStep step = MakeBlendedStep(m_previous, end, part, m_solver);
            if (goesByAxes)
            {
                step.SetPoint(BlendPoints(m_previous.GetPoint(), end.GetPoint(), part));
                m_solver.TurnAtRest(step, step.GetAngles());
            }
            steps.push_back(std::move(step));
        }
        return steps;
    }

    /// Halves the way again and again where an axis would turn too far: near a pole, it does most of its turn on a
    /// small part of the way.
    [[nodiscard]] PostedSteps MakeDirectSteps(std::size_t count) const
    {
        const auto pieces = static_cast<double>(count + 1);
        PostedSteps steps;
        for (double piece = 0; piece < pieces; ++piece)
            AddDirectSteps(piece / pieces, (piece + 1) / pieces, steps);
        steps.pop_back(); // the next step itself
        return steps;
    }

    /// @param from a part of the way, up to which the steps lead
    void AddDirectSteps(double from, double to, PostedSteps& steps, int halvings = 0) const
    {
        constexpr int MostHalvings = 30; // by then the axes turn over, or one jumps
        constexpr std::size_t MostSteps = 10'000;
        const PostedStep& previous = steps.empty() ? m_previous : steps.back();
        PostedStep step = MakeBlendedStep(m_previous, m_next, to, m_solver);
        PointBetween(m_previous, m_next, to, step);
        PostAfter(previous, m_solver, step);
        const bool isNear = GetChange(previous, step) < m_longest.turn - cadcam::Rounding;
        if (isNear || halvings == MostHalvings || steps.size() > MostSteps)
        {
            steps.push_back(std::move(step));
            return;
        }
        const double middle = std::midpoint(from, to);
        AddDirectSteps(from, middle, steps, halvings + 1);
        AddDirectSteps(middle, to, steps, halvings + 1);
    }

    [[nodiscard]] double GetChange(const PostedStep& from, const PostedStep& to) const
    {
        return GetRotaryChange(from, to, m_solver);
    }

    [[nodiscard]] PostedStep PostAgain(const PostedStep& step, const PostedStep& previous) const
    {
        PostedStep again = step;
        PostAfter(previous, m_solver, again);
        return again;
    }

    [[nodiscard]] double GetLargestChange(const PostedSteps& steps, const PostedStep& end) const
    {
        double largest = GetChange(steps.back(), end);
        for (std::size_t index = 0; index < steps.size(); ++index)
            largest = std::max(largest, GetChange(index == 0 ? m_previous : steps[index - 1], steps[index]));
        return largest;
    }

    /// @param change the largest that is left with the steps in between
    [[nodiscard]] bool IsImprovement(double change, const PostedStep& end) const
    {
        constexpr double Difference = 1e-6;
        if (std::isfinite(m_longest.distance) && GetDistance(m_previous, end) > Difference)
            return true;
        return change < GetChange(m_previous, end) - Difference && change <= GetChange(m_previous, m_next);
    }

    /// Takes away what isn't needed beside a place where the axes have to turn fast.
    void Thin(PostedSteps& steps, const PostedStep& end) const
    {
        const auto isNear = [this](const PostedStep& from, const PostedStep& to)
        {
            return GetChange(from, to) < m_longest.turn - cadcam::Rounding &&
                   GetDistance(from, to) < m_longest.distance - cadcam::Rounding;
        };
        std::size_t kept = 0;
        for (std::size_t index = 0; index < steps.size(); ++index)
        {
            const PostedStep& last = kept == 0 ? m_previous : steps[kept - 1];
            const PostedStep& following = index + 1 < steps.size() ? steps[index + 1] : end;
            if (isNear(last, steps[index]) && isNear(last, following))
                continue;
            if (kept != index)
                steps[kept] = std::move(steps[index]);
            ++kept;
        }
        steps.resize(kept);
    }

    const PostedStep& m_previous;
    const PostedStep& m_next;
    const PoseSolver& m_solver;
    LongestWays m_longest;
};

} // namespace

LongestWays GetLongestWays(const vxQDLParam& parameters, bool isRapid) noexcept
{
    const auto get = [](bool isEnabled, double way)
    { return isEnabled && way > 0 ? way : std::numeric_limits<double>::infinity(); };
    if (isRapid)
        return {get(parameters.interpolationRapidRateDistEnable, parameters.interpolationRapidRateDist),
                get(parameters.interpolationRapidRateStepEnable, parameters.interpolationRapidRateStep)};
    return {get(parameters.interpolationDistEnable, parameters.interpolationDist),
            get(parameters.interpolationStepEnable, parameters.interpolationStep)};
}

PostedStep MakeBlendedStep(const PostedStep& previous, const PostedStep& next, double part, const PoseSolver& solver)
{
    PostedStep step(next, next.GetSource(), true);
    // Before the tool first leans, an axis stands as it will need to then.
    if (previous.GetAngleState() != next.GetAngleState())
        step.SetAngleState(AngleState::Determined);
    step.SetPole(previous.GetPole() == next.GetPole() ? next.GetPole() : AngleState::Determined);
    step.SetToolpathPoint(BlendPoints(previous.GetToolpathPoint(), next.GetToolpathPoint(), part));
    step.SetFlag1(previous.GetFlag1() && next.GetFlag1());
    if (!previous.IsExtendedDataMissing() && !next.IsExtendedDataMissing())
        step.SetExtendedData(
            BlendExtendedData(previous.GetExtendedData(), next.GetExtendedData(), part, !next.GetAngles().empty()));
    for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
    {
        const double from = previous.GetAngles()[axis];
        const double to = next.GetAngles()[axis];
        step.GetAngles()[axis] = std::lerp(from, to + 360.0 * misc::GetTurnsToNearest(from, to), part);
    }
    solver.TurnTool(step, step.GetAngles());
    return step;
}

PostedSteps InterpolateMovePair(const PostedStep& previous, const PostedStep& next, const PoseSolver& solver)
{
    return MovePair(previous, next, solver).Interpolate();
}

} // namespace post
