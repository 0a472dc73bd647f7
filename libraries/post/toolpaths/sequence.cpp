#include <post/toolpaths/sequence.h>

#include <post/builders/choosing.h>
#include <post/toolpaths/insertedmoves.h>

#include <misc/numbers/angles.h>

#include <algorithm>

// Most toolpaths are posted in one go, each move in the way that is nearest to the one before. Where that leads out of
// the limits, or to a jump, the whole toolpath is looked at: the way with the fewest faults is found from its end.

namespace post
{
namespace
{

using Plan = std::vector<Solution>;

constexpr std::array Solutions = {Solution::First, Solution::Second};

PoseSolver::Candidate Solve(const SourceMoves& sources, std::size_t index, const PoseSolver& solver)
{
    const SourceMove& source = sources.moves[index];
    PoseSolver::Candidate candidate = solver.Solve(*source.move, source.notes);
    for (PostedStep& step : candidate)
        step.SetSource(index);
    return candidate;
}

/// With which one a toolpath starts, as the parameters want it.
Solution GetWantedStart(const PoseSolver::Candidate& candidate, const vxQDLParam& parameters)
{
    const auto choose = [](bool isSecond) { return isSecond ? Solution::Second : Solution::First; };
    if (!parameters.autoAnglePair)
        return choose(parameters.angleSelectOtherPair);
    if (parameters.startAngleType == vxQDLParam::BetweenTwoSolutions)
        return choose(parameters.solutionForStartAngleType != vxQDLParam::UseFirstSolution);
    const std::size_t axis = parameters.startAngleType == vxQDLParam::SecondSolution ? 1 : 0;
    if (parameters.startAngleType > vxQDLParam::SecondSolution || axis >= candidate[0].GetAngles().size())
        return Solution::First;
    const auto getDistance = [&](const PostedStep& step)
    { return misc::AngleDistance(step.GetAngles()[axis], parameters.preferredStartAngle); };
    return choose(getDistance(candidate[1]) < getDistance(candidate[0]));
}

SolutionChoice ChooseStart(const PoseSolver::Candidate& candidate, const PoseSolver& solver)
{
    SolutionChoice choice =
        ChooseSolution(candidate[0], candidate[0], candidate[1], solver.GetMachine(), solver.GetParameters());
    if (choice.areInside[0] == choice.areInside[1])
        choice.solution = GetWantedStart(candidate, solver.GetParameters());
    return choice;
}

/// What has to be known of a move to find the best way through all of them.
struct Ways
{
    std::array<std::array<double, 3>, 2> angles = {};
    std::array<bool, 2> areInside = {};
    std::size_t determinedCount = 0; ///< of the axes; 0 where one may stand anywhere
    bool isRapid = false;
};

Ways GetWays(const PoseSolver::Candidate& candidate, const PoseSolver& solver)
{
    Ways ways{.areInside = ChooseStart(candidate, solver).areInside, .isRapid = candidate[0].IsRapid()};
    for (std::size_t index = 0; index < candidate.size(); ++index)
        std::ranges::copy(candidate[index].GetAngles(), ways.angles[index].begin());
    if (candidate[0].GetAngleState() == AngleState::Determined)
        ways.determinedCount = candidate[0].GetAngles().size();
    return ways;
}

/// Faults first, then how far the axes turn.
struct Cost
{
    std::size_t outside = 0;
    std::size_t jumps = 0;
    double turns = 0;

    auto operator<=>(const Cost&) const = default;
    friend Cost operator+(const Cost& left, const Cost& right) noexcept
    {
        return {left.outside + right.outside, left.jumps + right.jumps, left.turns + right.turns};
    }
};

Cost GetCost(const Ways& from, std::size_t fromWay, const Ways& to, std::size_t toWay, double largestTurn)
{
    double turn = 0;
    for (std::size_t axis = 0; axis < std::min(from.determinedCount, to.determinedCount); ++axis)
        turn = std::max(turn, misc::AngleDistance(from.angles[fromWay][axis], to.angles[toWay][axis]));
    return {.outside = 0, .jumps = !to.isRapid && turn > largestTurn ? 1U : 0U, .turns = turn};
}

/// From the last move back: for each way of a move, what is the best that can follow?
Plan FindBestPlan(const SourceMoves& sources, const PoseSolver& solver)
{
    const std::size_t count = sources.moves.size();
    std::vector<std::array<Solution, 2>> followers(count);
    std::array<Cost, 2> costs;
    Ways next;
    for (std::size_t index = count; index-- > 0;)
    {
        const Ways ways = GetWays(Solve(sources, index, solver), solver);
        std::array<Cost, 2> found;
        for (std::size_t way = 0; way < 2; ++way)
        {
            found[way].outside = ways.areInside[way] ? 0 : 1;
            if (index + 1 == count)
                continue;
            const auto getCost = [&](std::size_t follower)
            { return GetCost(ways, way, next, follower, solver.GetParameters().angleChangeLimit) + costs[follower]; };
            const std::size_t best = getCost(1) < getCost(0) ? 1 : 0;
            followers[index][way] = Solutions[best];
            found[way] = found[way] + getCost(best);
        }
        costs = found;
        next = ways;
    }
    const auto getFaults = [&](std::size_t way) { return std::pair(costs[way].outside, costs[way].jumps); };
    Solution solution = GetWantedStart(Solve(sources, 0, solver), solver.GetParameters());
    if (getFaults(0) != getFaults(1))
        solution = getFaults(0) < getFaults(1) ? Solution::First : Solution::Second;
    Plan plan;
    for (std::size_t index = 0; index < count; ++index)
    {
        plan.push_back(solution);
        solution = followers[index][static_cast<std::size_t>(solution)];
    }
    return plan;
}

struct Sequence
{
    PostedSteps steps;
    bool hasFaults = false; ///< whether a step is outside the limits, or far from the one before
};

/// @param plan empty for the nearest way each time
Sequence Follow(const SourceMoves& sources, const PoseSolver& solver, const Plan& plan)
{
    Sequence sequence;
    PostedSteps& steps = sequence.steps;
    steps.reserve(sources.moves.size());
    for (std::size_t index = 0; index < sources.moves.size(); ++index)
    {
        PoseSolver::Candidate candidate = Solve(sources, index, solver);
        const SolutionChoice choice =
            steps.empty()
                ? ChooseStart(candidate, solver)
                : ChooseSolution(steps.back(), candidate[0], candidate[1], solver.GetMachine(), solver.GetParameters());
        const auto way = static_cast<std::size_t>(plan.empty() ? choice.solution : plan[index]);
        PostedStep& step = candidate[way];
        sequence.hasFaults |= !choice.areInside[way];
        if (steps.empty())
            solver.ApplyPreferredStartAngle(step);
        else
        {
            const PostedStep previous = steps.back();
            solver.ResolveFreeAngle(previous, step);
            sequence.hasFaults |=
                !step.IsRapid() && GetLargestTurn(previous, step) > solver.GetParameters().angleChangeLimit;
            AddStepsBetween(previous, step, solver, steps);
        }
        steps.push_back(std::move(step));
    }
    return sequence;
}

} // namespace

PostedSteps PostInOrder(const SourceMoves& sources, const PoseSolver& solver)
{
    Sequence nearest = Follow(sources, solver, {});
    const bool hasChoice = solver.GetMachine().GetRotaryAxes().size() > 1 && solver.GetParameters().autoAnglePair;
    if (!nearest.hasFaults || !hasChoice)
        return std::move(nearest.steps);
    return Follow(sources, solver, FindBestPlan(sources, solver)).steps;
}

} // namespace post
