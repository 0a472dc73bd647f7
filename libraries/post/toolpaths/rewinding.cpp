#include <post/toolpaths/rewinding.h>

#include <post/moves/limits.h>
#include <post/toolpaths/RewindPlace.h>
#include <post/toolpaths/drawingback.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/insertsteps.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

constexpr double WholeTurn = 360;

bool Fits(const AngleRange& range, const AngleRange& travel) noexcept
{
    return WholeTurns(range, travel).HasAny();
}

/// The step with which an axis reaches its limit, between one that is within it and one that is beyond.
PostedStep MakeStepAtLimit(const PostedStep& previous, const PostedStep& next, std::size_t axis, double limit,
                           const PoseSolver& solver)
{
    constexpr int MostTrials = 60; // halve the way down to rounding
    const double start = previous.GetAngles()[axis];
    const double way = next.GetAngles()[axis] - start;
    const double share = std::clamp((limit - start) / way, 0.0, 1.0);
    double from = 0;
    double to = 1;
    double part = share; // where axes turn evenly, that is it
    const bool hasWay = !TurnsToolRound(previous, next);
    for (int trial = 0; hasWay && trial < MostTrials; ++trial)
    {
        PostedStep step = MakeStepBetween(previous, next, part, solver);
        double& angle = step.GetAngles()[axis];
        angle += WholeTurn * misc::GetTurnsToNearest(start, angle);
        if (std::abs(angle - limit) <= cadcam::Rounding)
        {
            angle = limit;
            solver.TurnTool(step, step.GetAngles()); // near half a turn, solutions are a little less exact
            return step;
        }
        ((angle < limit) == (way > 0) ? from : to) = part;
        part = (from + to) / 2;
    }
    // The tool may turn past a pole, where the axis doesn't turn evenly, or right round. The machine turns all axes
    // evenly between any two steps.
    PostingSetup setup = solver.GetSetup();
    setup.parameters.interpolationType = vxQDLParam::InterpolateAngles;
    PostedStep step = MakeStepBetween(previous, next, share, *MakePoseSolver(solver.GetMachine(), setup));
    step.SetToolpathPoint((1 - share) * previous.GetToolpathPoint() + share * next.GetToolpathPoint());
    for (std::size_t other = 0; other < step.GetAngles().size(); ++other)
        step.GetAngles()[other] = (1 - share) * previous.GetAngles()[other] + share * next.GetAngles()[other];
    step.GetAngles()[axis] = limit;
    solver.TurnTool(step, step.GetAngles());
    return step;
}

/// The same where linear axes have no room to keep the tip exactly on its path, such as one that stands still while a
/// table turns the part under the tool: all axes go straight on.
PostedStep MakeReachableStepAtLimit(const PostedStep& previous, const PostedStep& next, std::size_t axis, double limit,
                                    const PoseSolver& solver)
{
    constexpr double Tolerance = 1e-9; // of lengths after some turns
    PostedStep step = MakeStepAtLimit(previous, next, axis, limit, solver);
    if (!solver.GetParameters().KeepsLinearLimits() || !ExceedsLinearLimits(step, solver.GetMachine(), Tolerance))
    {
        solver.TurnAtRest(step, std::as_const(step).GetAngles()); // a slide that can't move may have left a trace
        return step;
    }
    const double start = previous.GetAngles()[axis];
    const double share = std::clamp((limit - start) / (next.GetAngles()[axis] - start), 0.0, 1.0);
    step.SetPoint((1 - share) * previous.GetPoint() + share * next.GetPoint());
    for (std::size_t other = 0; other < step.GetAngles().size(); ++other)
        step.GetAngles()[other] = std::lerp(previous.GetAngles()[other], next.GetAngles()[other], share);
    step.GetAngles()[axis] = limit;
    solver.TurnAtRest(step, step.GetAngles());
    return step;
}

/// Turns an axis back after a step, with the tool drawn back and the linear axes at rest.
/// @param turn whole turns, in degrees
void AddRewind(const PostedStep& step, const PostedStep& next, std::size_t axis, double turn, const PoseSolver& solver,
               PostedSteps& steps)
{
    PostedStep turned = DrawBack(step, next, solver);
    steps.push_back(turned);
    turned.SetMoveType(vxPostedMove::Rewind);
    const double start = std::as_const(turned).GetAngles()[axis];
    const auto turnTo = [&](double angle)
    {
        turned.GetAngles()[axis] = angle;
        solver.TurnAtRest(turned, turned.GetAngles());
        steps.push_back(turned);
    };
    const vxQDLParam& parameters = solver.GetParameters();
    const double angleStep = parameters.retractAndRewindAngleStep;
    const double tolerance = parameters.angleTolForMachineLimits;
    if (parameters.retractAndRewindAngleEnable && angleStep > std::max(tolerance, 0.0) && std::isfinite(angleStep))
    {
        const std::size_t most = CheckStepCount(std::ceil((std::abs(turn) - tolerance) / angleStep));
        for (std::size_t count = 0; count < most; ++count)
            turnTo(start + std::copysign(static_cast<double>(count) * angleStep, turn));
    }
    turnTo(start + turn);

    PostedStep approach = MakeApproach(step, next);
    approach.GetAngles()[axis] += turn;
    steps.push_back(std::move(approach));
}

/// What stands between two stretches.
PostedSteps JoinStretches(const PostedSteps& steps, std::size_t axis, const TurnedStretch& from,
                          const TurnedStretch& to, const PoseSolver& solver)
{
    PostedSteps joint;
    PostedStep previous = steps[to.first - 1];
    PostedStep next = steps[to.first];
    previous.GetAngles()[axis] += WholeTurn * from.turns;
    if (LeadsThroughAir(previous, next))
        return joint;
    next.GetAngles()[axis] += WholeTurn * from.turns;
    if (to.startsAtLimit)
    {
        const RotaryAxis& limits = solver.GetMachine().GetRotaryAxes()[axis];
        const double start = std::as_const(previous).GetAngles()[axis];
        const double limit = std::as_const(next).GetAngles()[axis] > start ? limits.maximum : limits.minimum;
        if (std::abs(limit - start) > solver.GetParameters().angleTolForMachineLimits)
        {
            previous = MakeReachableStepAtLimit(previous, next, axis, limit, solver);
            joint.push_back(previous);
        }
    }
    AddRewind(previous, next, axis, WholeTurn * (to.turns - from.turns), solver, joint);
    return joint;
}

} // namespace

std::optional<std::vector<TurnedStretch>> PlanTurns(const PostedSteps& steps, std::size_t axis,
                                                    const PoseSolver& solver)
{
    const AngleRange travel = GetTravel(solver, axis);
    std::vector<TurnedStretch> stretches(1);
    AngleRange range;
    const auto settleTurns = [&]
    {
        // The first stretch lies as low as possible. After it, as little as possible is turned back.
        const WholeTurns turns(range, travel);
        const double lowest = std::isfinite(turns.fewest) ? turns.fewest : turns.most;
        const double wanted =
            stretches.size() == 1 ? lowest : static_cast<double>(stretches[stretches.size() - 2].turns);
        stretches.back().turns = static_cast<std::int32_t>(std::clamp(wanted, turns.fewest, turns.most));
    };
    RewindPlace place;
    for (std::size_t index = 0; index < steps.size(); ++index)
    {
        const double angle = steps[index].GetAngles()[axis];
        place.Advance(steps, index, axis);
        AngleRange longer = range;
        longer.Add(angle);
        if (Fits(longer, travel))
        {
            range = longer;
            continue;
        }
        if (range.IsEmpty())
            return {};
        settleTurns();
        if (place.GetNext() > stretches.back().first && Fits(place.GetRange(), travel))
        {
            stretches.push_back({.first = place.GetNext()});
            range = place.GetRange();
            continue;
        }
        const RotaryAxis& limits = solver.GetMachine().GetRotaryAxes()[axis];
        const double limit = angle > steps[index - 1].GetAngles()[axis] ? limits.maximum : limits.minimum;
        range = {};
        range.Add(limit - WholeTurn * stretches.back().turns);
        range.Add(angle);
        if (!Fits(range, travel))
            return {};
        stretches.push_back({.first = index, .startsAtLimit = true});
    }
    if (!range.IsEmpty())
        settleTurns();
    return stretches;
}

void AddTurns(PostedSteps& steps, std::size_t axis, const std::vector<TurnedStretch>& stretches,
              const PoseSolver& solver)
{
    std::vector<Insertion> joints;
    for (std::size_t index = 1; index < stretches.size(); ++index)
        joints.push_back(
            {stretches[index].first, JoinStretches(steps, axis, stretches[index - 1], stretches[index], solver)});

    for (std::size_t index = 0; index < stretches.size(); ++index)
    {
        const std::size_t end = index + 1 < stretches.size() ? stretches[index + 1].first : steps.size();
        for (std::size_t step = stretches[index].first; step < end; ++step)
            steps[step].GetAngles()[axis] += WholeTurn * stretches[index].turns;
    }
    InsertSteps(steps, std::move(joints));
}

} // namespace post
